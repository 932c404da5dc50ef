#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/json/JSONObject.h"

// The settings that the device keeps. Their names are the keys of "config.json". Scripts may ask by
// number, so new ones come last.
enum class ConfigType : int32_t {
  DeviceType,
  DeviceConfigVersion,
  SoundOn,
  MusicOn,
  LanguageId,
  URL_TYPE,
  VERSION,
  Account,
  IsAccountReplaced,
  USE_QUICK_LOGIN,
  QUICK_LOGIN_KEY,
  LastUid,
  MetaVersion,
  MetaVersionDict,
  AccountUsername,
  AccUid,
  PU,
  LoginFlag,
  NewAccountSysTem,
  GameLoginWay,
  PrivacyNotify,
  UiSettingChoose,
  ConsentFlowEnabled,
  DeepLink,
  HasShownCmp,
  LastShowCmpTime,
  LocalHostPortString,  // has no default
  CmpAnswer,            // {"eea": true, "granted": false}
};

// The player's settings on this device: one JSON object in the folder that the game may write. Every change is in the
// file when the call returns, or as soon as a full disk has room for it. A file that is not a JSON object is replaced
// by the defaults; one that only could not be read stays as it is: changes then live in memory and are applied to its
// content as soon as it can be read.
class ConfigUtil {
 public:
  static void Init();  // reads the file and adds what is missing
  // Forgets all settings, also those in memory.
  static void DeleteFile();

  // The setting as JSON. The other readers give 0, false or "" for one of another kind; a stored 1 is not true.
  static JSONObject GetField(ConfigType type);
  // The setting as a whole number; 0 when it is of another kind.
  static int32_t GetIntField(ConfigType type);
  // The setting as a whole number of 64 bits; 0 when it is of another kind.
  static int64_t GetLongField(ConfigType type);
  // The setting as a number; 0 when it is of another kind.
  static float GetFloatField(ConfigType type);
  // The setting as a text; "" when it is of another kind.
  static std::string GetStringField(ConfigType type);
  // The setting as true or false; false when it is of another kind, also for a stored 1.
  static bool GetBoolField(ConfigType type);
  static bool HasField(ConfigType type);  // asks the file, not the memory

  // Changes a setting. Scripts wrap the value: ModifyField(ConfigType.SoundOn, JSONObject(false)).
  static void ModifyField(ConfigType type, const JSONObject& value) { ModifyField(GetConfigKey(type), value); }
  static void ModifyField(std::string_view key, const JSONObject& value);
  static void ResetUserConfig();  // remembers the current user as the last one

  // The version for the chosen back end; each has its own.
  static void SetMetaVersion(std::string_view version);
  // The version of the content for the chosen back end; Const::META_VERSION by default.
  static std::string GetMetaVersion();

  // The path of the file.
  static std::string GetConfigFullPath();
  // The name of a setting in the file: "SoundOn".
  static std::string GetConfigKey(ConfigType type);
  // What a setting is on a new device.
  static JSONObject GetDefaultField(ConfigType type);
  // Asks the disk.
  static bool HasConfigFile();

  static void Describe(Engine::TypeInfo<ConfigUtil>& type);
};
