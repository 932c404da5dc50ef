/*
 * Runs the debug menu: it loads the stored switches, takes the tester's input and hands the chosen
 * back end to the loading sequence. Opening either enters the environment named in the
 * configuration or tells LoadingWatch that the menu waits for a choice. The account and device
 * tier actions store the new value before they call RenderView, because the view reads it back
 * from the settings. An automatic entry and a pressed button both end in EnterEnvironment, which
 * starts the loading and destroys the window.
 */
#include "startup/menu/AMeauCtl.h"

#include <iterator>
#include <optional>
#include <string>
#include <vector>

#include "core/account/AccountLoginModel.h"
#include "core/account/AccountUtil.h"
#include "core/bus/MsgManager.h"
#include "core/cipher/Secrets.h"
#include "core/device/Program.h"
#include "core/json/JSONObject.h"
#include "core/settings/BuiltInJson.h"
#include "core/settings/ConfigUtil.h"
#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/device/Preferences.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "startup/loading/LoadingWatch.h"
#include "startup/menu/DebugTools.h"
#include "startup/menu/MenuTables.h"
#include "startup/windows/ErrorCtl.h"
#include "startup/windows/Parameters.h"
#include "ui/facade/canvas/Windows.h"
#include "ui/root/windows/MVUIManager.h"

using Engine::Preferences;
using Engine::Routine;
using Engine::Table;

namespace {

constexpr int32_t kMinManualFrameRate = 30, kMaxManualFrameRate = 60;

// A switch without a storedKey keeps the value it has in the program. One with a key but no entry
// yet writes its current value, so the next run finds an entry.
void LoadStoredSwitches() {
  for (const Startup::SwitchBox& box : Startup::kSwitchBoxes) {
    if (!box.storedKey) continue;
    if (Preferences::Has(box.storedKey)) {
      *box.value = Preferences::GetInt(box.storedKey) == 1;
      continue;
    }
    // This default counts only until an entry exists; from then on the stored value decides, in
    // the editor too.
    if (box.isOnInEditor) *box.value = Engine::Application::current.isEditor;
    Preferences::SetInt(box.storedKey, *box.value);
  }
  if (Preferences::Has(Startup::kDeviceTierKey)) {
    Const::DEVICE_TYPE_DEBUG = Preferences::GetInt(Startup::kDeviceTierKey, -1);
  } else {
    Preferences::SetInt(Startup::kDeviceTierKey, -1);
  }
}

std::optional<size_t> RowOfAutomaticEntry(const std::string& entry) {
  for (size_t row = 0; row < std::size(Startup::kEnvironmentButtons); ++row) {
    const char* name = Startup::kEnvironmentButtons[row].automaticEntry;
    // The null test comes first because a row may have no automaticEntry, and comparing a string
    // with a null pointer is undefined.
    if (name && entry == name) return row;
  }
  return std::nullopt;
}

// A user of 0 switches quick login off; 1001 switches it on for that id. IsAccountReplaced is
// cleared as well, since the view's status line looks at it first and would otherwise go on naming
// a new account.
void StoreQuickLogin(int32_t user) {
  ConfigUtil::ModifyField(ConfigType::IsAccountReplaced, false);
  ConfigUtil::ModifyField(ConfigType::USE_QUICK_LOGIN, user != 0);
  ConfigUtil::ModifyField(ConfigType::QUICK_LOGIN_KEY, user);
}

}  // namespace

Routine AMeauCtl::action_open(Table param) {
  NoteOpening(param);
  MVUINew::RemoveReloadBackground();
  // Must come before RenderView, because view_open sets the check boxes from these values.
  LoadStoredSwitches();
  m_show_select_meau = false;
  // Row 0, whose label view_open puts on the dev button, so the label and the choice agree.
  cur_type = DEV_PLATFORM_TYPE::Base;
  RenderView(param);
  co_await Engine::NextFrame();

  const JSONObject common = ReadBuiltInJson("Config/game_config").GetField("common");
  if (const auto row = RowOfAutomaticEntry(common.GetField("ENTER_DEBUG_ENV").TextOr(""))) {
    co_await EnterEnvironment(*row, param);
    co_return;
  }
  Startup::LoadingWatch::NoteDialog(
      "the debug menu waits for a choice; \"ENTER_DEBUG_ENV\" in Config/game_config.json makes it");
  const JSONObject isPersonal = common.GetField("ENV_PERSON_VERSION");
  // A missing or non-boolean "ENV_PERSON_VERSION" counts as false.
  MsgManager::Broadcast("AMeau:action_check_version", {{"is_person_version", isPersonal.IsBool() && isPersonal.b()}});
}

Routine AMeauCtl::action_check_version(Table param) {
  AddParam(param, "is_person_version", param.Get("is_person_version").AsBool().value_or(false));
  RenderView(param);
  co_return;
}

// ---- Environments ----

Routine AMeauCtl::action_dev_platform_btn(Table param) {
  m_show_select_meau = !m_show_select_meau;
  AddParam(param, "show_meau", m_show_select_meau);
  RenderView(param);
  co_return;
}

// The row is kept as the enum's value, and EnterEnvironment casts it back to an index: row 2
// becomes beta and is read as row 2 again.
Routine AMeauCtl::ChooseDevPlatform(size_t row, Table param) {
  cur_type = static_cast<DEV_PLATFORM_TYPE>(row);
  AddParam(param, "cur_type", Startup::kDevPlatformButtons[row].label);
  RenderView(param);
  co_return;
}

Routine AMeauCtl::EnterEnvironment(size_t row, Table param) {
  const Startup::EnvironmentButton& button = Startup::kEnvironmentButtons[row];
  // A row other than dev brings its own back end, while the dev row takes the one from
  // ChooseDevPlatform. An index past kDevPlatformButtons leaves BACKSTAGE_SELECT as it was.
  if (button.value != BACKSTAGE_SELECT_TYPE::dev) {
    UrlReplaceModel::BACKSTAGE_SELECT = button.value;
  } else if (const auto platform = static_cast<size_t>(cur_type); platform < std::size(Startup::kDevPlatformButtons)) {
    UrlReplaceModel::BACKSTAGE_SELECT = Startup::kDevPlatformButtons[platform].value;
  }
  co_await CheckAutoTest(param);
  // Sent once the back end and the test are settled, so that the loading starts with both in
  // place.
  MsgManager::Broadcast("system:game_load", Table());
  // By the row, because an automatic entry comes with the argument of the opening.
  RenderBase(button.action, button.view);
  DestroyAMenu();
}

// Starts a test only on Android and only for exactly two parts: "12|7" gives StartTest("12", "7"),
// while "12", "12|7|3" or an empty text stops the test.
Routine AMeauCtl::CheckAutoTest(Table param) {
  if (Engine::Application::current.platform != Engine::Platform::Android) co_return;
  const std::string text = Startup::TextOrEmpty(param, "auto_test_id_desc");
  const std::vector<std::string_view> parts = Engine::Split(Engine::Trim(text), "|");
  if (parts.size() == 2) {
    DebugTools::Current().StartTest(std::string(parts[0]), std::string(parts[1]));
  } else {
    DebugTools::Current().StopTest();
  }
}

// action_close only renders, so the window itself has to be removed here.
void AMeauCtl::DestroyAMenu() {
  MsgManager::Broadcast(MsgHelper::Action(m_cur_plugin, "action_close"), Table());
  MVUIManager::RemoveWindow("AMeau_uiwindow");
}

// ---- The account ----

Routine AMeauCtl::action_set_uid_btn(Table param) {
  // Text that is no number becomes 0 and so gets the same message as 0 or a negative id.
  const int32_t user = Engine::ReadInt32(Startup::TextOrEmpty(param, "login_uid_desc")).value_or(0);
  if (user <= 0) {
    ErrorCtl::Show("输入的UID格式不正确(全数字并且大于0，不做其他验证)。");
  } else if (user == ConfigUtil::GetIntField(ConfigType::QUICK_LOGIN_KEY)) {
    ErrorCtl::Show("UID没有发生变化");
  } else {
    // Stored before rendering, because view_set_uid_btn shows the saved id and not the typed one.
    StoreQuickLogin(user);
    RenderView(param);
  }
  co_return;
}

Routine AMeauCtl::action_clear_uid_btn(Table param) {
  StoreQuickLogin(0);
  RenderView(param);
  co_return;
}

Routine AMeauCtl::action_new_account_btn(Table param) {
  AccountUtil::ClearUid();
  AccountUtil::ModifyGameLoginWay(0, "");
  AccountLoginModel::m_is_new_game = true;
  RenderView(param);
  co_return;
}

// ---- Switches and tools ----

Routine AMeauCtl::action_set_rate_btn(Table param) {
  const std::optional<int32_t> rate = Engine::ReadInt32(Startup::TextOrEmpty(param, "rate_value_lb"));
  if (!rate) co_return;
  // Both limits are allowed: 30 and 60 pass, 61 does not. A number out of range also ends the
  // manual setting, but leaves FrameRate and the clock's target alone; text that is no number
  // changes nothing.
  Const::IsSetFrameRateManually = *rate >= kMinManualFrameRate && *rate <= kMaxManualFrameRate;
  if (!Const::IsSetFrameRateManually) co_return ErrorCtl::Show("帧数输入不合法");
  Const::FrameRate = *rate;
  Engine::Clock::SetTargetFrameRate(*rate);
}

// Flips the value without asking the check box for its state, so the two agree only because
// view_open has drawn the box from the same value. A switch without a storedKey loses the change
// when the program ends.
Routine AMeauCtl::InvertSwitch(size_t row, Table) {
  const Startup::SwitchBox& box = Startup::kSwitchBoxes[row];
  *box.value = !*box.value;
  if (box.storedKey) Preferences::SetInt(box.storedKey, *box.value);
  co_return;
}

// LoadStoredSwitches reads the same key, so the tier stays forced in later runs.
Routine AMeauCtl::ForceDeviceTier(size_t row, Table param) {
  Const::DEVICE_TYPE_DEBUG = Startup::kDeviceTierBoxes[row].value;
  Preferences::SetInt(Startup::kDeviceTierKey, Const::DEVICE_TYPE_DEBUG);
  RenderView(param);
  co_return;
}

Routine AMeauCtl::action_download_btn(Table) {
  OpenURL("http://" + Secrets::Get("addresses.buildDownloads") + ":8080/free-storePackage?project=mv5");
  co_return;
}

Routine AMeauCtl::action_recording_results_btn(Table) {
  // Started and not awaited, so the button's action ends while the upload goes on.
  StartRoutine(DebugTools::Current().RequestRecordUpload());
  co_return;
}

Routine AMeauCtl::action_recording_perform_btn(Table) {
  StartRoutine(DebugTools::Current().RequestExecuteUpload());
  co_return;
}
