#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/json/JSONObject.h"
#include "engine/values/Dictionary.h"

// What the operators tell all games by server tables of JSON text: which services to start, how to ask players for
// their consent, whether the servers are under maintenance, whether a newer build is needed. Without a table the
// answers are no document, or the default noted beside the function.
class DataOp {
 public:
  using Switches = Engine::Dictionary<std::string, bool>;

  // This application's settings, read again at each call.
  static JSONObject GetOpClientConfJson();
  // The further settings, which are a text in the others' member "extra_info". Read again at each call.
  static JSONObject GetOpClientExtraInfo();

  static Switches GetConfigSdkSwitchInfo();  // of all services; default: empty
  static Switches GetProjectSdkInitDict();   // of the game's own services, "max" and "adjust"; default: on
  static float GetMaxInitLimitTime();        // in seconds; default: 5
  static std::string GetIdfaUiSetting();     // for GetUiShowBySetting; default: empty
  static bool GetCmpSwitch();                // whether the consent window is shown; default: no
  static std::optional<std::string> GetCmpSettingID();
  static bool HasIdfaAd() { return false; }

  // Picks at random which of the two tracking prompts a player gets: "01" is only the system's. The text has the
  // chances in percent of "00", "01", "10" and "11": "25:25:50:0". Throws FormatError when a chance that it reads is
  // not a number.
  static std::string GetUiShowBySetting(std::string_view uiSettingStr, bool& popUiWindow, bool& popSdkWindow);

  // The texts of the privacy notice. Read once: a newer table shows only after the program was started again.
  static JSONObject GetUserPrivacyJson();
  static std::string GetUserPrivacyValueByKey(std::string_view key);  // default: empty
  // The notice of a maintenance. Read once: a newer table shows only after the program was started again.
  static JSONObject GetMaintainDict();
  // Who has to install which new version. Read once: a newer table shows only after the program was started again.
  static JSONObject GetForceUpdateDict();
  // Which players have to install which new version. Read once: a newer table shows only after the program was started
  // again.
  static JSONObject GetSubForceUpdateDict();

  static void Describe(Engine::TypeInfo<DataOp>& type);
};
