/*
 * Keeps the settings as one JSON tree in memory and in a file. Init or the first reader loads the
 * tree, and defaults fill its gaps. A change goes into the tree and then through Save, which
 * writes the whole tree. While the file cannot be read, changes are also recorded apart and
 * nothing is written; each Save tries the file again and, once it is readable, merges the record
 * into its content.
 */
#include "core/settings/ConfigUtil.h"

#include "core/account/LoginModel.h"
#include "core/account/UrlReplaceModel.h"
#include "core/account/UtilUserData.h"
#include "core/device/DevicePaths.h"
#include "core/files/GuardedFiles.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/device/KeptFiles.h"
#include "engine/device/Log.h"
#include "engine/device/SettingsFiles.h"
#include "engine/scene/FreshState.h"
#include "engine/values/EnumInfo.h"

using Engine::KeptFiles;
using Engine::SettingsFiles;

namespace {

// As JSON, in the order of ConfigType. Those without a text are made when they are needed.
constexpr const char* kDefaults[] = {
    "-1",     // DeviceType
    "0",      // DeviceConfigVersion
    "true",   // SoundOn
    "true",   // MusicOn
    nullptr,  // LanguageId
    "0",      // URL_TYPE
    "1.0",    // VERSION
    R"({"email":"","password":"","rid":"","register_time":0})",
    "false",  // IsAccountReplaced
    "false",  // USE_QUICK_LOGIN
    "0",      // QUICK_LOGIN_KEY
    "0",      // LastUid
    nullptr,  // MetaVersion
    nullptr,  // MetaVersionDict
    R"("")",  // AccountUsername
    "0",      // AccUid
    R"("")",  // PU
    R"("")",  // LoginFlag
    "true",   // NewAccountSysTem
    R"({"account_type":0,"account_id":""})",
    "false",  // PrivacyNotify
    R"("")",  // UiSettingChoose
    "0",      // ConsentFlowEnabled
    "{}",     // DeepLink
    "false",  // HasShownCmp
    "0",      // LastShowCmpTime
    nullptr,  // LocalHostPortString, which has none
    "{}",     // CmpAnswer
};

struct State {
  // Null until the first load and again after DeleteFile; Settings loads when it finds null.
  JSONObject json = nullptr;
  // Changes made while the file could not be read; they are applied to its content once it can be.
  JSONObject changes = nullptr;
};

State& GetState() {
  return Engine::FreshState<State>();
}

constexpr int64_t kMostBytes = 256 << 10;  // each change prints and saves them all, which are 1 KB as a rule

// Decides what may happen to the file: after Missing or Damaged it may be written anew, after
// Failed its content is unknown and must stay, and Done gives a usable object.
enum class Reading { Missing, Failed, Damaged, Done };

Reading ReadSettings(JSONObject& json) {
  const std::string path = ConfigUtil::GetConfigFullPath();
  std::optional<std::string> text;
  // Checked before the text, because a failed read also leaves the text empty and would pass for a
  // missing file, which Save may replace.
  if (GuardedFiles::FileAction([&] { text = SettingsFiles::Read(path, kMostBytes); }) != 0) return Reading::Failed;
  if (!text) return Reading::Missing;
  json = JSONObject(*text);
  if (JSONObject::IsObject(json)) return Reading::Done;
  GuardedFiles::FileAction([&] { KeptFiles::SetAside(path); });
  json = nullptr;
  return Reading::Damaged;
}

// The settings as they were before a power failure damaged the file, or null.
JSONObject ReadCopy() {
  std::optional<std::string> text;
  GuardedFiles::FileAction([&] { text = SettingsFiles::ReadCopy(ConfigUtil::GetConfigFullPath(), kMostBytes); });
  const JSONObject json = text ? JSONObject(*text) : nullptr;
  // The copy must pass the same test as the file; otherwise Load begins with an empty object.
  return JSONObject::IsObject(json) ? json : nullptr;
}

void AddDefaults(const JSONObject& json) {
  for (const auto& [enumeration, name, number] : Engine::EnumOf<ConfigType>().Members()) {
    // Only absent keys are filled. A stored value of the wrong kind stays, and the typed readers
    // answer for it with 0, false or an empty text.
    if (!json.HasField(name)) json.AddField(name, ConfigUtil::GetDefaultField(static_cast<ConfigType>(number)));
  }
}

void Load() {
  State& state = GetState();
  state = {};
  const Reading reading = ReadSettings(state.json);
  // An empty object, unlike null, marks the file's content as unknown: ModifyField records into it
  // and Save holds back.
  if (reading == Reading::Failed) state.changes = JSONObject::Type::OBJECT;
  if (reading == Reading::Damaged) state.json = ReadCopy();
  // Reached with null after Missing and Failed, and after Damaged without a usable copy; the
  // defaults then make up the whole tree.
  if (!state.json) state.json = JSONObject::Type::OBJECT;
  AddDefaults(state.json);
}

const JSONObject& Settings() {
  if (!GetState().json) Load();
  return GetState().json;
}

// Whether the file's content is known, so that it may be replaced.
bool CatchUpWithFile() {
  State& state = GetState();
  if (!state.changes) return true;
  JSONObject json = nullptr;
  const Reading reading = ReadSettings(json);
  if (reading == Reading::Failed) return false;
  if (reading == Reading::Done) {
    // The file's values replace the defaults in memory, and the recorded changes go on top. If the
    // file says MusicOn false and SoundOn was switched off meanwhile, both end up false, although
    // memory had MusicOn true.
    json.MergeTotalField(state.changes);
    AddDefaults(json);
    state.json = json;
  }
  // After Missing or Damaged the tree in memory is what gets written. It already has the changes,
  // so the record can go.
  state.changes = nullptr;
  return true;
}

void Save() {
  if (!CatchUpWithFile()) return;
  // Taken after catching up, which may have put another tree in place.
  const std::string text = Settings().print();
  // A tree that cannot be printed, or a NaN, would lose all settings.
  if (!JSONObject::IsObject(JSONObject(text))) {
    return Engine::Log::Error("The settings cannot be written as JSON; the file stays as it is.");
  }
  GuardedFiles::FileAction([&] { SettingsFiles::Save(ConfigUtil::GetConfigFullPath(), text + "\n", kMostBytes); });
}

JSONObject NumberField(ConfigType type) {
  const JSONObject field = ConfigUtil::GetField(type);
  return field.IsNumber() ? field : JSONObject(0);
}

JSONObject VersionOfEachEnvironment() {
  const JSONObject versions = JSONObject::Type::OBJECT;
  for (const Engine::EnumMember& environment : Engine::EnumOf<BACKSTAGE_SELECT_TYPE>().Members()) {
    // Uses META_VERSION as it is at this moment. Entries already made don't follow when
    // Const::SetContent changes it later.
    versions.AddField(environment.name, JSONObject::StringJson(Const::META_VERSION));
  }
  return versions;
}

}  // namespace

void ConfigUtil::Init() {
  // Reads the file even when settings are in memory already; the Save after it writes the added
  // defaults.
  Load();
  Save();
}

void ConfigUtil::DeleteFile() {
  GuardedFiles::FileAction([] { SettingsFiles::Delete(GetConfigFullPath()); });
  // With the state empty, the next reader loads again and, the file being gone, gets the defaults.
  GetState() = {};
}

JSONObject ConfigUtil::GetField(ConfigType type) {
  return Settings().GetField(GetConfigKey(type));
}

int32_t ConfigUtil::GetIntField(ConfigType type) {
  // Keeps the low 32 bits: 4294967297 reads as 1, so larger numbers need GetLongField.
  return static_cast<int32_t>(GetLongField(type));
}

int64_t ConfigUtil::GetLongField(ConfigType type) {
  return NumberField(type).l();
}

float ConfigUtil::GetFloatField(ConfigType type) {
  return NumberField(type).AsFloat();
}

std::string ConfigUtil::GetStringField(ConfigType type) {
  return GetField(type).TextOr("");
}

bool ConfigUtil::GetBoolField(ConfigType type) {
  const JSONObject field = GetField(type);
  return field.IsBool() && field.b();
}

bool ConfigUtil::HasField(ConfigType type) {
  JSONObject json = nullptr;
  // Defaults that are only in memory don't count, nor does a stored null. Since ReadSettings does
  // the work, a damaged file is set aside here, too.
  return ReadSettings(json) == Reading::Done && !json.GetField(GetConfigKey(type)).IsNull();
}

void ConfigUtil::ModifyField(std::string_view key, const JSONObject& value) {
  Settings().AddField(key, value);
  // Must precede Save, whose catching up may replace the tree just changed; only what is recorded
  // here is carried over. A null value isn't recorded.
  if (const JSONObject& changes = GetState().changes; changes && value) changes.AddField(key, value);
  Save();
}

void ConfigUtil::ResetUserConfig() {
  const int32_t user = UtilUserData::GetUserId();
  // The comparison saves writing the file when the user is the same.
  if (GetIntField(ConfigType::LastUid) != user) ModifyField(ConfigType::LastUid, user);
}

void ConfigUtil::SetMetaVersion(std::string_view version) {
  JSONObject versions = GetField(ConfigType::MetaVersionDict);
  if (!versions.IsTable()) versions = JSONObject::Type::OBJECT;
  // Never read as JSON: version 1.10 would become the number 1.1.
  versions.SetField(UrlReplaceModel::GetEnvName(), JSONObject::StringJson(version));
  ModifyField(ConfigType::MetaVersionDict, versions);
}

std::string ConfigUtil::GetMetaVersion() {
  const JSONObject version = GetField(ConfigType::MetaVersionDict).GetField(UrlReplaceModel::GetEnvName());
  if (version.IsString()) return version.str();
  // A version stored without quotes is a number and is turned back into text.
  if (version.IsNumber()) return version.print();
  // Without a usable entry the default is stored, so this reader may write the file.
  SetMetaVersion(Const::META_VERSION);
  return Const::META_VERSION;
}

std::string ConfigUtil::GetConfigFullPath() {
  return GetPersistentDataPath() + "/config.json";
}

std::string ConfigUtil::GetConfigKey(ConfigType type) {
  return Engine::NameOf(type);
}

JSONObject ConfigUtil::GetDefaultField(ConfigType type) {
  switch (type) {
    case ConfigType::LanguageId:
      return LoginModel::GetLangId(Engine::Application::current.systemLanguage);
    case ConfigType::MetaVersion:
      return JSONObject::StringJson(Const::META_VERSION);
    case ConfigType::MetaVersionDict:
      return VersionOfEachEnvironment();
    default:
      break;
  }
  // A negative number from a script becomes a huge unsigned one and fails the range check below.
  const auto number = static_cast<size_t>(type);
  // The text becomes JSON on return. A null entry, as for LocalHostPortString, ends in the error
  // below like an unknown number.
  if (number < std::size(kDefaults) && kDefaults[number]) return kDefaults[number];
  Engine::Log::Error("Your param type no default!!!" + GetConfigKey(type));
  return nullptr;
}

bool ConfigUtil::HasConfigFile() {
  return Engine::Files::Exists(GetConfigFullPath());
}
