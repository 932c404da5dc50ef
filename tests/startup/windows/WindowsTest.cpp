/*
 * Follows a window from a bus message to what it shows, first for windows in general and then for
 * the error dialog, the privacy prompt and the operation log. An action is announced by a begin
 * and an end key, with the view step and its own pair of keys in between, and script handlers on
 * the begin keys can stop either part. Tests name the keys with Hear, and TakeHeard returns those
 * that came, in order, and empties the list. Send also lets the world step, so tests that look
 * between message and step use Broadcast.
 */
#include <gmock/gmock.h>

#include <string>

#include "assets/update/AssetUpdateClient.h"
#include "core/settings/Const.h"
#include "data/servertables/BinDatabase.h"
#include "engine/controls/ScrollRectangle.h"
#include "engine/device/ApplicationControl.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitSlider.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/TypeInfo.h"
#include "startup/WindowTest.h"
#include "startup/loading/LoadingCtl.h"
#include "startup/windows/ErrorCtl.h"
#include "startup/windows/ErrorView.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using NativeWindows = WindowTest;

TEST_F(NativeWindows, AnOpeningIsAnnouncedInOrder) {
  Send("Error:action_close");
  Hear({"window_action_open:begin", "window_action_open:end", "Error_uiwindow:action_open:begin",
        "Error_uiwindow:action_open:end", "Error_uiwindow:view_open:begin", "Error_uiwindow:view_open:end"});
  // The view step is finished within the broadcast itself, whereas both end keys of the action
  // wait for the next step. Send would blur the two.
  MsgManager::Broadcast("Error:action_open");
  // The window is filled before anybody sees it.
  EXPECT_EQ(TakeHeard(),
            "window_action_open:begin Error_uiwindow:action_open:begin Error_uiwindow:view_open:begin "
            "Error_uiwindow:view_open:end");
  world.Step();
  EXPECT_EQ(TakeHeard(), "window_action_open:end Error_uiwindow:action_open:end");
}

TEST_F(NativeWindows, AWindowOfAScriptsPluginArrivesHidden) {
  world.Run("PluginManager.RegistPlugin('Sample', 0)");
  EXPECT_EQ(world.Run("return tostring(MVUIManager.CreateWindow('Sample', true, nil, 0).node.active)"), "false");
}

TEST_F(NativeWindows, AScriptStopsAnActionOrAViewStepButNotTheEndMessage) {
  Send("Error:action_open", {{"content", "first"}});
  // The second value a handler returns decides whether the step is stopped. It is read from a
  // global at each call, so the test can change the answer without adding another handler.
  world.Run("stopsAction = true");
  Handle("Error_uiwindow:action_open:begin", "return true, stopsAction");
  Handle("Error_uiwindow:view_open:begin", "return true, true");
  Hear({"Error_uiwindow:action_open:end", "Error_uiwindow:view_open:end"});
  Send("Error:action_open", {{"content", "second"}});
  EXPECT_EQ(TakeHeard(), "Error_uiwindow:action_open:end");
  world.Run("stopsAction = false");
  Send("Error:action_open", {{"content", "third"}});
  // This time the action runs and the view step is stopped, yet both end keys arrive. The dialog
  // still says "first", because neither later message got as far as filling it.
  EXPECT_EQ(TakeHeard(), "Error_uiwindow:view_open:end Error_uiwindow:action_open:end");
  EXPECT_EQ(dialog.Text("error_desc"), "first");
}

TEST_F(NativeWindows, ALongTextScrollsAndTheNextOneBeginsAtItsTop) {
  std::string text;
  for (int line = 1; line < 30; ++line) text += "Line " + std::to_string(line) + "\n";
  Send("Error:action_open", {{"content", text}});
  const Engine::Node& node = dialog["error_desc"];
  auto* scroll = node.Get<Engine::ScrollRectangle>();
  // The drag starts on the text and moves up by 20 a step to 100, with a world step for each
  // phase. A normalized position of 1 is the top, so scrolling down lowers it.
  const Engine::Vector2 middle(node.Position());
  EXPECT_FLOAT_EQ(scroll->NormalizedPosition().y, 1);
  const auto touch = [&](Engine::TouchPhase phase, float y) {
    Engine::InputControl::SetTouch(0, phase, middle + Engine::Vector2{0, y});
    world.Step();
  };
  touch(Engine::TouchPhase::Began, 0);
  for (int step = 1; step < 6; ++step) touch(Engine::TouchPhase::Moved, 20.0f * static_cast<float>(step));
  touch(Engine::TouchPhase::Ended, 100);
  EXPECT_LT(scroll->NormalizedPosition().y, 0.9);
  // The text differs from the first one, and the position must return to 1 instead of staying
  // where the drag left it.
  Send("Error:action_open", {{"content", text + "and one more"}});
  EXPECT_FLOAT_EQ(scroll->NormalizedPosition().y, 1);
}

TEST_F(NativeWindows, AnActionThatHidesItsWindowStillEnds) {
  Send("Error:action_open");
  // The close runs inside the button's action, so its end key comes first. Hiding the window must
  // not swallow the outer end key.
  Hear({"Error_uiwindow:action_close:end", "Error_uiwindow:action_center_btn:end"});
  Tap(dialog, "center_btn");
  EXPECT_FALSE(dialog.IsOpen());
  EXPECT_EQ(TakeHeard(), "Error_uiwindow:action_close:end Error_uiwindow:action_center_btn:end");
}

TEST_F(NativeWindows, AMessageReachesOnlyActions) {
  Send("Error:action_open");
  Hear({"Error_uiwindow:action_press_x:begin", "Error_uiwindow:action_press_x:end"});
  // An action name is announced, but the other names must have no effect when they come by
  // message; the check on HasQuit shows that none of them ends the application.
  for (const char* name : {"action_press_x", "action_execute", "action_disk_full_call_back", "CloseWindow", "Init"}) {
    Send(MsgHelper::Action("Error", name));
  }
  EXPECT_EQ(TakeHeard(), "Error_uiwindow:action_press_x:begin Error_uiwindow:action_press_x:end");
  EXPECT_FALSE(Engine::ApplicationControl::HasQuit());
}

TEST_F(NativeWindows, TheArgumentIsACopyThatNamesActionAndModule) {
  Send("Error:action_open");
  Engine::Table seen;
  MsgManager::AddListener("Error_uiwindow:action_x:begin",
                          MsgManager::TableListener([&](Engine::Table t) { seen = t; }));
  // The action name overwrites what the sender put there, while the module is filled in just when
  // it is missing: "mine" becomes action_x, but "Bag" stays. The count of 1 shows that the
  // sender's own table gained no entry.
  const Engine::Table given{{"controller_current_action", "mine"}};
  Send("Error:action_x", given);
  EXPECT_EQ(seen.Get("controller_current_action").Text(), "action_x");
  EXPECT_EQ(seen.Get("module").Text(), "Error");
  EXPECT_EQ(given.Count(), 1);
  Send("Error:action_x", {{"module", "Bag"}});
  EXPECT_EQ(seen.Get("module").Text(), "Bag");
}

TEST_F(NativeWindows, AViewStepHasTheNameOfItsAction) {
  Send("Error:action_open");
  auto& controller = *dialog.Root()->Get<ErrorCtl>();
  Hear({"Error_uiwindow:view_action:end", "Error_uiwindow:preview_open:end", "Iap:action_open"});
  // This name contains the prefix twice on purpose. Only the first is replaced, giving
  // view_action; replacing both would give view_view.
  controller.RenderView({{"controller_current_action", "action_action"}});
  controller.PreRenderView({{"controller_current_action", "action_open"}});
  Send("Error:action_gem_btn");
  EXPECT_EQ(TakeHeard(), "Error_uiwindow:view_action:end Error_uiwindow:preview_open:end Iap:action_open");

  // Without controller_current_action there is no name to derive a step from, so each of the two
  // calls logs an error.
  controller.RenderView({});
  controller.ClearParam({});
  EXPECT_EQ(CountErrors(" ERROR! Do not have action."), 2);
  // The step takes no table.
  Hear({"Error_uiwindow:LoadTexture:end"});
  // The mismatch is logged, but the end key is still sent.
  controller.RenderBase("action_open", "LoadTexture");
  EXPECT_EQ(CountErrors(" RenderView ERROR: LoadTexture"), 1);
  EXPECT_EQ(TakeHeard(), "Error_uiwindow:LoadTexture:end");
}

TEST_F(NativeWindows, AHiddenWindowCountsItsNodesAndReportsTooMany) {
  Const::IS_RELEASE = false;
  Engine::Node* window = world.Make("Big_uiwindow");
  auto* view = window->Add<WindowBaseView>();
  // The window counts itself, so 499 children make 500 nodes, which is still allowed.
  for (int i = 1; i < 500; ++i) world.Make("child", window);
  window->SetActive(false);
  EXPECT_EQ(view->TotalNodeCount(), 500);
  world.Make("one more", window);
  window->SetActive(true);
  window->SetActive(false);
  // The single entry proves both sides of the limit: hiding at 500 logged nothing, and hiding at
  // 501 logged once.
  EXPECT_THAT(operationLog, ElementsAre("PREFAB_NODE_STAT:Big_uiwindow, node:501"));
  world.Step(2);
  EXPECT_EQ(Engine::SceneControl::CallsOf(*view), 0);
}

TEST_F(NativeWindows, SlidersFindTheirPartsByName) {
  Engine::Node* window = world.Make("Old_uiwindow");
  // The parts must hang below the slider before AddSlide runs, since it looks them up by node
  // name. The spelling "backround" is one it has to recognize.
  auto* slider = world.Make("energy", window)->Add<Engine::KitSlider>();
  auto* front = world.Make("hero_energy_fg", &slider->GetNode())->Add<Engine::KitTexture>();
  auto* back = world.Make("backround", &slider->GetNode())->Add<Engine::KitTexture>();
  window->Add<WindowBaseView>()->AddSlide();
  EXPECT_EQ(slider->Foreground(), front);
  EXPECT_EQ(slider->Background(), back);
}

// ---- The error dialog ----

TEST_F(NativeWindows, EachDialogShowsItsOwnButtonsAndKeepsTheTitle) {
  Send("Error:action_open", {{"button_num", 0}, {"err_title", "Oops"}, {"has_close_btn", true}});
  EXPECT_FALSE(dialog.Shows("center_btn") || dialog.Shows("left_btn"));
  Tap(dialog, "close_btn");
  EXPECT_FALSE(dialog.IsOpen());

  // The number 2.0 from a script counts as 2, the left label falls back to Cancel, and the title
  // is left over from the dialog before, as this message brings none. A script's broadcast does
  // not wait as Send does, so the steps follow by hand.
  world.Run("MsgManager.LuaBroadcast('Error:action_open', {button_num = 2.0, left_btn_lb = '', right_btn_lb = 'Go'})");
  world.Step(3);
  EXPECT_TRUE(dialog.Shows("left_btn") && !dialog.Shows("center_btn") && !dialog.Shows("close_btn"));
  EXPECT_EQ(dialog.Text("left_btn") + dialog.Text("right_btn") + dialog.Text("title_lb"), "CancelGoOops");

  ConfigUtil::ModifyField(ConfigType::LanguageId, 4);
  // Values of the wrong type are treated as absent, not converted: the text "2" does not give two
  // buttons, 1 does not show the close button, and the center label falls back to the default for
  // language 4.
  Send("Error:action_open", {{"content", 5}, {"button_num", "2"}, {"has_close_btn", 1}, {"center_btn_lb", true}});
  EXPECT_TRUE(dialog.Shows("center_btn") && !dialog.Shows("left_btn") && !dialog.Shows("close_btn"));
  EXPECT_EQ(dialog.Text("error_desc"), "");
  EXPECT_EQ(dialog.Text("center_btn"), "Aceptar");
}

TEST_F(NativeWindows, AButtonClosesTheDialogAndThenSendsItsKey) {
  Hear({"Error_uiwindow:view_close:end", "a:left", "a:right"});
  // This handler opens a new dialog from within the callback. It stays open because the old one
  // closes before the key is sent; in the reverse order the close would hit the new dialog.
  Handle("a:ok", "MsgManager.LuaBroadcast('Error:action_open', {content = 'next', err_code = 30000})");
  for (const std::string side : {"left", "right"}) {
    Send("Error:action_open", {{"button_num", 2}, {"left_callback", "a:left"}, {"right_callback", "a:right"}});
    Tap(dialog, side + "_btn");
    EXPECT_EQ(TakeHeard(), "Error_uiwindow:view_close:end a:" + side);
  }
  Send("Error:action_open", {{"ok_callback", "a:ok"}, {"err_code", 30000}});
  Tap(dialog, "center_btn");
  EXPECT_EQ(dialog.Text("error_desc"), "next");
  EXPECT_EQ(CountErrors("CloseWindow"), 0);
  Tap(dialog, "center_btn");
  EXPECT_FALSE(dialog.IsOpen());
  // Both dialogs carry code 30000, but just the second, which has no ok_callback, leaves an error
  // naming CloseWindow.
  EXPECT_EQ(CountErrors("CloseWindow"), 1);
}

TEST_F(NativeWindows, AFullDiskOpensOneDialogThatQuits) {
  Hear({"Error_uiwindow:view_open:end"});
  for (const char* key : {"Error_uiwindow:action_init:begin", "Error_uiwindow:view_open:begin"}) {
    // Reports the full disk again while the dialog is still being set up. Such nested reports must
    // be ignored, or each opening would start another without end.
    MsgManager::AddListener(
        key, MsgManager::TableListener([](Engine::Table) { MsgManager::Broadcast("system:action_disk_full"); }));
  }
  for (int i = 0; i < 2; ++i) Send("system:action_disk_full", nullptr);
  EXPECT_EQ(TakeHeard(), "Error_uiwindow:view_open:end");
  EXPECT_EQ(dialog.Text("error_desc"), "The device has no storage left.");
  EXPECT_TRUE(AssetUpdateClient::IsDiskFull());

  // Once another dialog has replaced it, the next report counts again.
  Send("Error:action_open");
  world.Step();
  EXPECT_EQ(dialog.Text("error_desc"), "The device has no storage left.");
  Tap(dialog, "center_btn");
  EXPECT_TRUE(Engine::ApplicationControl::HasQuit());
}

TEST_F(NativeWindows, AMissingNodeIsNamedOnce) {
  // The template has to be changed before the first opening builds the window from it. The other
  // nodes are still filled, so the button shows "Fine".
  ChangeResource("prefab/ui/ui_window/Error_uiwindow.template", "error_desc", "other");
  for (int i = 0; i < 2; ++i) Send("Error:action_open", {{"center_btn_lb", "Fine"}});
  EXPECT_EQ(CountErrors("error_desc"), 1);
  EXPECT_EQ(dialog.Text("center_btn"), "Fine");
}

// ---- The privacy prompt and the operation log ----

TEST_F(NativeWindows, ThePrivacyPromptShowsTheServersTextsAndCallsBack) {
  const NativeWindow prompt{"PrivacyAsk"};
  // The content is a number instead of text, so the prompt falls back to its built-in sentence,
  // while the title is taken from the document.
  const std::string document = R"({"ui1_title": "Data", "ui1_content": 7})";
  BinDatabase::AddTable("op_client_doc_privacy_policy", 0, {document.begin(), document.end()}, 1, 0);
  int agreed = 0;
  LoadingCtl::OpenPrivacyWindow([&] { ++agreed; });
  world.Step(3);
  EXPECT_EQ(prompt.Text("title_lb"), "Data");
  EXPECT_EQ(prompt.Text("content_lb"), "Please read our privacy policy.");
  EXPECT_FALSE(ConfigUtil::GetBoolField(ConfigType::PrivacyNotify));
  Tap(prompt, "agree_tracking_btn");
  EXPECT_TRUE(ConfigUtil::GetBoolField(ConfigType::PrivacyNotify));
  EXPECT_EQ(agreed, 1);

  // The prompt closes whatever m_ok_callback holds, but only a function is called. It writes to
  // the script table that TakeHeard reads.
  for (const std::string callback : {"function() table.insert(heard, 'agreed') end", "5", "nil"}) {
    world.Run("MsgManager.LuaBroadcast('PrivacyAsk:action_open', {m_ok_callback = " + callback + "})");
    world.Step(3);
    Tap(prompt, "agree_tracking_btn");
    EXPECT_FALSE(prompt.IsOpen()) << callback;
  }
  EXPECT_EQ(TakeHeard(), "agreed");
  // Still 1: the native callback of the first opening is not kept for the later ones.
  EXPECT_EQ(agreed, 1);
}

TEST_F(NativeWindows, TheBusSendsOperationLogs) {
  Send("system:action_send_operate_log", {{"log_content", "hello"}});
  // A number or a missing table is dropped without an entry, so two of the four messages reach the
  // log.
  Send("system:action_send_operate_log", {{"log_content", 5}});
  Send("system:action_send_operate_log", nullptr);
  world.Run("MsgManager.LuaBroadcast('system:action_send_operate_log', {log_content = 'from a script'})");
  EXPECT_THAT(operationLog, ElementsAre("hello", "from a script"));
}

}  // namespace
