/*
 * Looks up the operators' answers in JSON documents from the server tables. Most settings take one
 * path: the table op_client_conf, the member for this application, its text "extra_info" parsed a
 * second time, then a field whose type is checked before its value counts. That path is walked
 * anew at each call, so a newer table shows at once. Four other documents are kept in one shared
 * Documents record after they were first found. The text from GetIdfaUiSetting is made to be
 * handed to GetUiShowBySetting, which draws the prompts from it.
 */
#include "data/tables/DataOp.h"

#include "core/device/DeviceTexts.h"
#include "core/device/ExportFunction.h"
#include "core/settings/Const.h"
#include "data/servertables/Database.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

namespace {

// The name that these tables use for this build's platform.
constexpr const char* kPlatform = IsIOS() ? "ios" : "android";
// A switch is a number, not a bool: 1 turns a service on for both platforms, 2 for iOS alone and 3
// for Android alone.
constexpr int32_t kOnHere = IsIOS() ? 2 : 3;
constexpr int32_t kOnEverywhere = 1;
// The outcome when the draw gives none. The first digit stands for our own window, the second for
// the system's, so "10" on iOS shows just our own.
constexpr const char* kUsualQuestions = IsIOS() ? "10" : "00";

JSONObject ReadServerJson(std::string_view table) {
  const TableBytes bytes = Database::Newest(table);
  return bytes ? JSONObject(*bytes, false) : nullptr;
}

struct Documents {
  JSONObject privacy = nullptr, maintain = nullptr, forceUpdate = nullptr, subForceUpdate = nullptr;
};

// The member pointer picks the slot to fill. A table that isn't there leaves its slot null, so the
// next call asks the database again and a table that comes late is still found.
JSONObject ReadOnce(JSONObject Documents::*document, std::string_view table) {
  JSONObject& kept = Engine::FreshState<Documents>().*document;
  if (!kept) kept = ReadServerJson(table);
  return kept;
}

}  // namespace

JSONObject DataOp::GetOpClientConfJson() {
  return ReadServerJson("op_client_conf").GetField(Const::APP_ID);
}

JSONObject DataOp::GetOpClientExtraInfo() {
  // The member holds JSON as a string and needs its own parse. Anything but a string gives null,
  // on which callers go on with GetField to reach their defaults.
  const JSONObject info = GetOpClientConfJson().GetField("extra_info");
  return info.IsString() ? JSONObject(info.str()) : nullptr;
}

DataOp::Switches DataOp::GetConfigSdkSwitchInfo() {
  const JSONObject codes = GetOpClientExtraInfo().GetField("sdk_switch_new");
  Switches switches;
  for (const std::string& name : codes.keys()) {
    const JSONObject code = codes.GetField(name);
    // On Android the codes {"max": 2, "adjust": 3} give "max" off and "adjust" on. A code that is
    // no integer is listed too, as off.
    switches.Add(name, code.IsInt() && (code.AsInt() == kOnEverywhere || code.AsInt() == kOnHere));
  }
  return switches;
}

DataOp::Switches DataOp::GetProjectSdkInitDict() {
  Switches services = {{"max", true}, {"adjust", true}};
  for (const auto& [name, isOn] : GetConfigSdkSwitchInfo()) {
    // The server can switch these two services but not add others. With {"max": 0, "other": 1},
    // "max" goes off, "adjust" stays on because it isn't named, and "other" is ignored.
    if (bool* service = services.Find(name)) *service = isOn;
  }
  return services;
}

float DataOp::GetMaxInitLimitTime() {
  const JSONObject seconds = GetOpClientExtraInfo().GetField("max_init_limit_time");
  return seconds.IsNumber() ? seconds.AsFloat() : 5;
}

std::string DataOp::GetIdfaUiSetting() {
  const char* name = "ui_setting_android_proportion";
  if (IsIOS()) {
    // 14.5 itself counts as recent; from that version on iOS demands its own tracking prompt.
    const bool isRecent = ExportFunction::GetOSVersion() >= 14.5f;
    name = isRecent ? "ui_setting_ios_high_proportion" : "ui_setting_ios_low_proportion";
  }
  return GetOpClientExtraInfo().GetField("ui_setting_conf").GetField(name).TextOr("");
}

std::string DataOp::GetUiShowBySetting(std::string_view uiSettingStr, bool& popUiWindow, bool& popSdkWindow) {
  constexpr const char* kOutcomes[] = {"00", "01", "10", "11"};
  const auto parts = Engine::Split(uiSettingStr, ":");
  std::string questions;
  // A text without exactly four parts, the empty one among them, skips the draw and ends at
  // kUsualQuestions.
  if (parts.size() == std::size(kOutcomes)) {
    const int32_t drawn = Engine::Random::Shared().Below(0, 100);
    int32_t sum = 0;
    for (size_t i = 0; i < parts.size() && questions.empty(); ++i) {
      const auto chance = Engine::ReadInt32(parts[i]);
      if (!chance) throw Engine::FormatError("Not a number: " + std::string(parts[i]));
      sum += *chance;
      // The chances are added up until the sum passes the draw. For "25:25:50:0" and a draw of 30
      // the sums are 25 and 50, so the second outcome, "01", is taken. Parts behind the hit are
      // not read. If the sum stays too low, as with "10:10:10:10" and a draw of 40, the usual
      // outcome follows.
      if (drawn < sum) questions = kOutcomes[i];
    }
  }
  if (questions.empty()) questions = kUsualQuestions;
  popUiWindow = questions[0] == '1';
  popSdkWindow = questions[1] == '1';
  return questions;
}

bool DataOp::GetCmpSwitch() {
  const JSONObject isOn = GetOpClientExtraInfo().GetField("show_cmp").GetField(kPlatform);
  return isOn.IsInt() && isOn.AsInt() == 1;
}

std::optional<std::string> DataOp::GetCmpSettingID() {
  const JSONObject id = GetOpClientExtraInfo().GetField("cmp_setting_id").GetField(kPlatform);
  return id.IsString() ? std::optional(id.str()) : std::nullopt;
}

JSONObject DataOp::GetUserPrivacyJson() {
  // Asked before ReadOnce, which fills the slot. Afterwards a first read could not be told from a
  // later one, and the document would be logged at each call.
  const bool isFirst = !Engine::FreshState<Documents>().privacy;
  const JSONObject json = ReadOnce(&Documents::privacy, "op_client_doc_privacy_policy");
  if (isFirst && json) Engine::Log::Error("_userPrivacyJson = " + json.print());
  return json;
}

std::string DataOp::GetUserPrivacyValueByKey(std::string_view key) {
  return GetUserPrivacyJson().GetField(key).TextOr("");
}

JSONObject DataOp::GetMaintainDict() {
  return ReadOnce(&Documents::maintain, "op_new_maintain");
}
JSONObject DataOp::GetForceUpdateDict() {
  return ReadOnce(&Documents::forceUpdate, "op_force_update");
}
JSONObject DataOp::GetSubForceUpdateDict() {
  return ReadOnce(&Documents::subForceUpdate, "op_sub_force_update");
}
