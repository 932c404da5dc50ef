#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/json/JSONObject.h"
#include "engine/values/Dictionary.h"

// What the operators tell all games by server tables of JSON text: which services to start, how to ask players for their
// consent, whether the servers are being worked on, whether a newer build is needed. Without a table the answers are no
// document, or what stands beside the function.
class DataOp {
 public:
  using Switches = Engine::Dictionary<std::string, bool>;

  // This application's settings, and the further ones in them. They are read anew at every question.
  static JSONObject GetOpClientConfJson();
  static JSONObject GetOpClientExtraInfo();

  static Switches GetConfigSdkSwitchInfo();  // of all services; empty
  static Switches GetProjectSdkInitDict();   // of those that the game has: "max" and "adjust"; on
  static float GetMaxInitLimitTime();        // in seconds; 5
  static std::string GetIdfaUiSetting();     // for GetUiShowBySetting; empty
  static bool GetCmpSwitch();                // whether the window for consent is shown; no
  static std::optional<std::string> GetCmpSettingID();
  static bool HasIdfaAd() { return false; }

  // Draws which of the two questions for tracking a player gets: "01" is only the system's. The text has the chances in
  // percent of "00", "01", "10" and "11": "25:25:50:0". Throws FormatError when one that it comes to is no number.
  static std::string GetUiShowBySetting(std::string_view uiSettingStr, bool& popUiWindow, bool& popSdkWindow);

  // These are read once: a newer table shows only after the program was started again.
  static JSONObject GetUserPrivacyJson();
  static std::string GetUserPrivacyValueByKey(std::string_view key);  // empty
  static JSONObject GetMaintainDict();
  static JSONObject GetForceUpdateDict();
  static JSONObject GetSubForceUpdateDict();

  static void Describe(Engine::TypeInfo<DataOp>& type);
};
