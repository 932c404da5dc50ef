/*
 * Drives the debug start menu as a user would: a test opens it by message, taps nodes by name or
 * types into fields, then reads global settings, stored preferences or a trace of tool calls. The
 * fixture plugs in tools that write trace lines, so calls can be compared as an ordered list. Many
 * of the checked values are static and outlive the window, so the order of presses and openings
 * inside a test matters, and a second opening is often the step under test.
 */
#include <gmock/gmock.h>

#include <string>
#include <tuple>
#include <vector>

#include "core/account/AccountLoginModel.h"
#include "core/bus/PluginManager.h"
#include "engine/controls/InputField.h"
#include "engine/controls/Toggle.h"
#include "engine/device/Application.h"
#include "engine/device/ApplicationControl.h"
#include "engine/device/Clock.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "startup/WindowTest.h"
#include "startup/menu/AMeauView.h"
#include "startup/menu/DebugTools.h"

using Engine::Preferences;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// The switch words in the trace equal the checkbox names without their _checkbox ending, so a
// press on fps_checkbox is expected to leave "fps on".
struct NotedTools : DebugTools {
  static void Note(const std::string& name, bool isOn) { World::Note(name + (isOn ? " on" : " off")); }
  void SetShowFPS(Engine::Node&, bool isOn) override { Note("fps", isOn); }
  void SetShowLuaMemory(Engine::Node&, bool isOn) override { Note("luamemory", isOn); }
  void SetShowNetwork(Engine::Node&, bool isOn) override { Note("netstatus", isOn); }
  void SetShowMemoryDebugger(bool isOn) override { Note("report", isOn); }
  // Notes the name of the node it is given instead of a fixed word, so a test also sees which
  // panel was handed over.
  void AddShowIDFA(Engine::Node& panel) override { World::Note(panel.Name()); }
  void StartTest(const std::string& id, const std::string& version) override { World::Note(id + " of " + version); }
  void StopTest() override { World::Note("stop"); }
};

class DebugMenu : public WindowTest {
 protected:
  DebugMenu() {
    Const::IS_RELEASE = false;
    UrlReplaceModel::BACKSTAGE_SELECT = BACKSTAGE_SELECT_TYPE::online;
    world.Make("Game");
    PluginManager::UnregisterPlugin("Loading", -1);
    SetEntry("");
  }

  // Replaces the whole configuration file. The entry is pasted into the JSON unescaped, so it must
  // hold no quote or backslash: dev gives {"common": {"ENTER_DEBUG_ENV": "dev"}}.
  void SetEntry(const std::string& entry) {
    world.Write("resources/Config/game_config.json", R"({"common": {"ENTER_DEBUG_ENV": ")" + entry + "\"}}");
  }
  void Open() {
    Send("AMeau:action_open", nullptr);
    // An opening switches the tools off and so writes to the trace itself. Dropping those lines
    // leaves a test with just the calls its own presses cause.
    world.TakeTrace();
  }
  void Press(const std::string& name) { Tap(menu, name); }
  Engine::InputField& Input(const std::string& name) { return *menu[name].Get<Engine::InputField>(); }
  // What the dialog says to that; it is closed again.
  std::string Enter(const std::string& input, const std::string& text, const std::string& button) {
    Input(input).SetText(text);
    world.Step();
    Press(button);
    // An empty result means that the press opened no dialog, which callers take as acceptance. The
    // message is copied before the tap on center_btn, because that tap closes the dialog it is
    // read from.
    if (!dialog.IsOpen()) return "";
    const std::string refusal = dialog.Text("error_desc");
    Tap(dialog, "center_btn");
    return refusal;
  }
  // Takes the name without _checkbox, whereas Press needs the full node name.
  bool IsChecked(const std::string& name) { return menu[name + "_checkbox"].Get<Engine::Toggle>()->IsOn(); }
  std::vector<std::string> OfferedEnvironments() {
    std::vector<std::string> names;
    for (const auto& button : Startup::kEnvironmentButtons) {
      // Names come in the order of the menu's own button table and may be those of a group, such
      // as dev_root, instead of a button.
      if (menu.Shows(button.node)) names.push_back(button.node);
    }
    return names;
  }
  static int Environment() { return static_cast<int>(UrlReplaceModel::BACKSTAGE_SELECT); }

  Plugged<NotedTools> tools;
  const NativeWindow menu{"AMeau"};
};

TEST_F(DebugMenu, AnEnvironmentStartsTheLoadingAndIsThenTheOnlyOne) {
  Open();
  EXPECT_EQ(OfferedEnvironments().size(), 9u);
  EXPECT_EQ(CountErrors("misses"), 0);
  for (const char* name : {"idfa_panel", "select_platform_meau", "init_check_root", "recording_results_btn"}) {
    EXPECT_FALSE(menu.Shows(name)) << name;
  }
  // The end key is listened for to prove its absence: the press removes the window entirely, and
  // no end message follows. The expected text also fixes the order, loading first and closing
  // second.
  Hear({"system:game_load", "AMeau:action_close", "AMeau_uiwindow:action_test2_use_btn:end"});
  Press("test2_use_btn");
  EXPECT_EQ(Environment(), 10);
  EXPECT_EQ(TakeHeard(), "system:game_load AMeau:action_close");
  EXPECT_EQ(menu.Root(), nullptr);
  Open();
  EXPECT_THAT(OfferedEnvironments(), ElementsAre("test2_use_btn"));
}

TEST_F(DebugMenu, EachButtonEntersItsEnvironment) {
  const std::pair<std::string, int> cases[] = {{"dev", 0}, {"test", 1}, {"num", 2},  {"prod", 7},
                                               {"sys", 8}, {"dev2", 9}, {"qat", 11}, {"art", 12}};
  for (const auto& [name, value] : cases) {
    // Without this reset the menu would open with the previous round's environment as its sole
    // offer, and the next button could not be pressed.
    AMeauView::_select_type = BACKSTAGE_SELECT_TYPE::online;
    Open();
    Press(name + "_use_btn");
    EXPECT_EQ(Environment(), value);
    EXPECT_EQ(static_cast<int>(AMeauView::_select_type), value);
  }
}

TEST_F(DebugMenu, TheDevButtonEntersTheChosenPlatform) {
  Open();
  Press("dev_platform_btn");
  Press("beta_btn");
  EXPECT_EQ(menu.Text("dev_type_root"), "beta");
  // The button toggles the list. That this press hides it shows that choosing beta had left it
  // open.
  Press("dev_platform_btn");
  EXPECT_FALSE(menu.Shows("select_platform_meau"));
  Press("dev_platform_btn");
  EXPECT_TRUE(menu.Shows("select_platform_meau"));
  Press("dev_use_btn");
  EXPECT_EQ(Environment(), 4);
  // The choice of beta made the dev button enter 4 instead of 0, but it is not kept: the next
  // opening offers dev again with the label back at base.
  Open();
  EXPECT_THAT(OfferedEnvironments(), ElementsAre("dev_root"));
  EXPECT_EQ(menu.Text("dev_type_root"), "base");
}

TEST_F(DebugMenu, TheConfigurationEntersWithoutAPress) {
  // A value of 6 means that the entry was not taken and the menu stays open. Matching is
  // case-sensitive (Dev fails, dev gives 0), and prod is refused although a prod button exists.
  // The refused entries come first because nothing in the loop sets the statics back to 6.
  const std::pair<std::string, int> cases[] = {{"Dev", 6}, {"prod", 6}, {"op", 2}, {"dev", 0}, {"test2", 10}};
  for (const auto& [entry, value] : cases) {
    SetEntry(entry);
    Open();
    EXPECT_EQ(Environment(), value) << entry;
    EXPECT_EQ(static_cast<int>(AMeauView::_select_type), value) << entry;
    EXPECT_EQ(menu.IsOpen(), value == 6) << entry;
  }
}

TEST_F(DebugMenu, AnAutomatedTestNeedsExactlyTwoParts) {
  // The text is trimmed and split at the bar. Two empty parts still count as two, so a lone bar
  // starts a test, while one or three parts stop it.
  const std::pair<std::string, std::string> cases[] = {
      {" a|2 ", "a of 2"}, {"|", " of "}, {"a", "stop"}, {"a|b|c", "stop"}, {"", "stop"}};
  for (const auto& [text, call] : cases) {
    Open();
    Enter("auto_test_input", text, "dev_use_btn");
    EXPECT_THAT(world.TakeTrace(), ElementsAre(call));
  }
  // On the desktop platform even a well-formed text neither starts nor stops a test.
  Engine::Application::current.platform = Engine::Platform::Desktop;
  Open();
  Enter("auto_test_input", "a|2", "dev_use_btn");
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
}

TEST_F(DebugMenu, QuickLoginTakesANewPositiveId) {
  Open();
  // The last text is one above the largest signed 32-bit number, so overflow is refused like zero,
  // a sign or trailing letters.
  for (const char* text : {"0", "-4", "12a", "", "2147483648"}) {
    EXPECT_EQ(Enter("login_uid_input", text, "set_uid_btn"), "输入的UID格式不正确(全数字并且大于0，不做其他验证)。")
        << text;
  }
  EXPECT_EQ(Enter("login_uid_input", "77", "set_uid_btn"), "");
  EXPECT_TRUE(ConfigUtil::GetBoolField(ConfigType::USE_QUICK_LOGIN));
  EXPECT_EQ(menu.Text("load_status_info_lb"), "当前使用UID ：77");
  // The same id is refused the second time because it equals the one just stored, not because of
  // its form.
  EXPECT_EQ(Enter("login_uid_input", "77", "set_uid_btn"), "UID没有发生变化");

  Press("clear_uid_btn");
  EXPECT_FALSE(ConfigUtil::GetBoolField(ConfigType::USE_QUICK_LOGIN));
  EXPECT_EQ(Input("login_uid_input").GetText(), "0");
  EXPECT_EQ(menu.Text("load_status_info_lb"), "当前走正常账号流程");
  Press("new_account_btn");
  EXPECT_TRUE(AccountLoginModel::m_is_new_game);
  EXPECT_EQ(menu.Text("load_status_info_lb"), "当前使用新账号");
}

TEST_F(DebugMenu, TheFrameRateLiesBetween30And60) {
  Open();
  // Each row starts from the rate the row before it left. Both limits are allowed; a refusal keeps
  // the old rate, as 29 leaves 30, but clears the manual flag.
  const std::tuple<const char*, const char*, int, bool> cases[] = {{"60", "", 60, true},
                                                                   {"fast", "", 60, true},
                                                                   {"61", "帧数输入不合法", 60, false},
                                                                   {"30", "", 30, true},
                                                                   {"29", "帧数输入不合法", 30, false}};
  for (const auto& [text, refusal, rate, isManual] : cases) {
    EXPECT_EQ(Enter("rate_input", text, "set_rate_btn"), refusal);
    EXPECT_EQ(Engine::Clock::TargetFrameRate(), rate) << text;
    EXPECT_EQ(Const::IsSetFrameRateManually, isManual) << text;
  }
}

TEST_F(DebugMenu, TheLocalGatewayIsRememberedButOffAtEachOpening) {
  Open();
  EXPECT_EQ(Input("local_host_input").GetText(), "192.168.0.10:11111");
  // An unreadable port becomes 0, while a missing one becomes 11111, the port of the address shown
  // at first.
  const std::pair<std::string, int> cases[] = {{"box:8000", 8000}, {"box:x", 0}, {"box", 11111}};
  for (const auto& [text, port] : cases) {
    Enter("local_host_input", text, "set_local_host_btn");
    EXPECT_TRUE(Const::IsLocalHostDebugModel);
    EXPECT_EQ(Const::s_local_debug_host, "box");
    EXPECT_EQ(Const::s_local_debug_port, port);
  }
  Enter("local_host_input", "123", "set_local_host_btn");
  Open();
  EXPECT_EQ(Input("local_host_input").GetText(), "123");
  EXPECT_FALSE(Const::IsLocalHostDebugModel);
}

TEST_F(DebugMenu, StoredSwitchesAreShownWithoutBeingInverted) {
  // The stored 1 must arrive as a checked box without counting as a press, which would turn it off
  // again. TrackCoroutine is set in memory alone, and the opening puts it back to false.
  Preferences::SetInt("offline:show_doc_id_checkbox", 1);
  Const::TrackCoroutine = true;
  Open();
  EXPECT_TRUE(Const::ShowDocId && IsChecked("show_doc_id"));
  EXPECT_FALSE(Const::TrackCoroutine);
  for (const char* name : {"show_doc_id", "show_icon_id", "show_cmp", "track_coroutine"}) {
    Press(name + std::string("_checkbox"));
  }
  EXPECT_TRUE(!Const::ShowDocId && Const::ShowIconId && Const::ForceShowCmp && Const::TrackCoroutine);
  // The default of -1 tells a stored 0 from a value that was never written.
  EXPECT_EQ(Preferences::GetInt("offline:show_doc_id_checkbox", -1), 0);
  EXPECT_EQ(Preferences::GetInt("track_coroutine"), 1);
}

TEST_F(DebugMenu, OneDeviceTierIsChecked) {
  Open();
  EXPECT_TRUE(IsChecked("device_auto"));
  // The second press shows that pressing the checked tier again does not uncheck it.
  for (int i = 0; i < 2; ++i) Press("device_medium_checkbox");
  EXPECT_TRUE(IsChecked("device_medium") && !IsChecked("device_auto"));
  EXPECT_EQ(Const::DEVICE_TYPE_DEBUG, 1);
  Press("device_auto_checkbox");
  EXPECT_EQ(Preferences::GetInt("offline:device_type_debug_checkbox"), -2);
  EXPECT_TRUE(IsChecked("device_auto") && !IsChecked("device_medium"));
}

TEST_F(DebugMenu, BoxesSwitchTheToolsAndAnOpeningSwitchesThemOff) {
  Open();
  for (const char* name : {"report", "fps", "luamemory", "netstatus", "sdk_debug"}) {
    Press(name + std::string("_checkbox"));
  }
  Press("idfa_btn");
  EXPECT_THAT(world.TakeTrace(), ElementsAre("report on", "fps on", "luamemory on", "netstatus on", "idfa_panel"));
  EXPECT_TRUE(Const::PROFILE_REPORT && Const::SDK_DEBUG && menu.Shows("idfa_panel"));
  // Sent directly, since Open would throw away the very lines that are checked next.
  Send("AMeau:action_open");
  EXPECT_THAT(world.TakeTrace(), ElementsAre("report off", "fps off", "luamemory off", "netstatus off"));
  EXPECT_FALSE(Const::PROFILE_REPORT || Const::SDK_DEBUG || IsChecked("fps"));
}

TEST_F(DebugMenu, TellsOfTheDeviceAndOpensTheDownloadPage) {
  Engine::Device::current.processorFrequency = 2000;
  Engine::Device::current.memorySize = 3800;
  Engine::Device::current.graphicsMemorySize = 512;
  Open();
  // Sizes are divided by 1000, not 1024, and rounded to one decimal without a leading zero: 3800
  // gives 3.8 and 512 gives .5.
  EXPECT_THAT(menu.Text("profile_lb"), StartsWith("CPU:2GHz  RAM:3.8GB  Graphics:.5GB  未知机型  "));
  Press("download_btn");
  EXPECT_THAT(Engine::ApplicationControl::OpenedAddresses(),
              ElementsAre("http://192.168.0.11:8080/free-storePackage?project=mv5"));
}

}  // namespace
