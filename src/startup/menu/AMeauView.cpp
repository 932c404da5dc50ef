/*
 * Draws the debug menu and applies what the tester types into it. Opening fills the inputs and
 * check boxes from the stored configuration and the shared constants, then hides the buttons that
 * do not fit the current run. The account methods only change labels and inputs, and read the
 * saved settings because the controller has stored the new values by then. The local host address
 * and the tool boxes work differently: their methods here write the settings or switch the tools
 * themselves.
 */
#include "startup/menu/AMeauView.h"

#include <algorithm>
#include <string>
#include <vector>

#include "base/runtime/Debuger.h"
#include "core/cipher/Secrets.h"
#include "core/device/DeviceManager.h"
#include "core/device/DevicePaths.h"
#include "core/device/DeviceTexts.h"
#include "core/files/MVFileUtil.h"
#include "core/scene/NodeWork.h"
#include "core/settings/ConfigUtil.h"
#include "core/text/Times.h"
#include "engine/controls/InputField.h"
#include "engine/device/Device.h"
#include "engine/kit/KitPlayTween.h"
#include "engine/kit/KitPointers.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "startup/menu/DebugTools.h"
#include "startup/windows/Parameters.h"
#include "ui/facade/canvas/Choices.h"

using Engine::Node;
using Engine::Routine;
using Engine::Table;

namespace {

constexpr int32_t kDefaultGatewayPort = 11111;
constexpr const char* kAccountStatus = "load_status_info_lb";
constexpr const char* kUsesNewAccount = "当前使用新账号";
constexpr const char* kUsesOwnAccount = "当前走正常账号流程";

std::string QuickLoginId() {
  return Engine::ToText(ConfigUtil::GetIntField(ConfigType::QUICK_LOGIN_KEY));
}

std::string UsesQuickLogin() {
  return "当前使用UID ：" + QuickLoginId();
}

const char* DeviceTierName() {
  // Has to be asked first: below version 1 there is no device configuration to judge by, and the
  // tests below would end in a definite tier.
  if (ConfigUtil::GetIntField(ConfigType::DeviceConfigVersion) < 1) return "未知机型";
  if (DeviceManager::IsLowLevel()) return "低端机";
  return DeviceManager::IsMediumLevel() ? "中端机" : "高端机";
}

// Frequency and memory are divided by 1000 but graphics memory by 1024: 2400 becomes 2.4 GHz and
// 2048 becomes 2 GB. Casting before the division keeps the fraction.
std::string DeviceProfileLine() {
  const Engine::Device& device = Engine::Device::current;
  return Engine::Format(
      "CPU:{0:#.#}GHz  RAM:{1:#.#}GB  Graphics:{2:#.#}GB  {3}  {4}",
      static_cast<float>(device.processorFrequency) / 1000, static_cast<float>(device.memorySize) / 1000,
      static_cast<float>(device.graphicsMemorySize) / 1024, DeviceTierName(), DeviceManager::GetGPU());
}

}  // namespace

// ---- Opening and closing ----

void AMeauView::view_init(const Table&) {
  m_ui_container.Prepare({"bg_icon", "select_platform_meau"});
  // Deleted whenever the view is set up, so nothing kept in this file outlasts the next start of
  // the menu.
  const std::string leftover = GetPersistentDataPath() + "/aoe_config.json";
  if (MVFileUtil::ExistFile(leftover)) MVFileUtil::DeleteFile(leftover);
}

Routine AMeauView::view_open(Table) {
  FillInputs();
  // FillInputs shows the saved address, but local host mode stays off after each opening until
  // view_set_local_host_btn turns it on.
  Const::IsLocalHostDebugModel = false;
  for (const Startup::SwitchBox& box : Startup::kSwitchBoxes) SetChecked(box.node, *box.value);
  SetActive(&GetNode(), true);
  ShowAccountStatus();
  SetLabel("build_time", "Build Time ：" + SecToYMDHMS(Const::BUILD_VERSION_TIME()));
  SetProfileInfo();

  // The recording buttons make sense only with a test id, which CheckAutoTest of the controller
  // sets or clears.
  const bool isTestRun = !DebugTools::Current().GetTestId().empty();
  SetShown("recording_results_btn", isTestRun);
  SetShown("recording_perform_btn", isTestRun);
  SetShown("select_platform_meau", false);
  SetLabel("dev_type_root/label", Startup::kDevPlatformButtons[0].label);
  HideOtherEnvironments();
  SetShown("idfa_panel", false);
  co_return;
}

void AMeauView::FillInputs() {
  SetInput("login_uid_input", QuickLoginId());
  SetInput("rate_input", Engine::ToText(Const::FrameRate));
  std::string gateway = ConfigUtil::GetStringField(ConfigType::LocalHostPortString);
  // With nothing saved the input offers the developer server with port 11111.
  if (gateway.empty()) gateway = Secrets::Get("addresses.developerServer") + ":" + Engine::ToText(kDefaultGatewayPort);
  SetInput("local_host_input", gateway);
}

// The order decides: a replaced account hides the quick login, and the normal account flow is
// named only when neither is set.
void AMeauView::ShowAccountStatus() {
  if (ConfigUtil::GetBoolField(ConfigType::IsAccountReplaced)) return SetLabel(kAccountStatus, kUsesNewAccount);
  SetLabel(kAccountStatus, ConfigUtil::GetBoolField(ConfigType::USE_QUICK_LOGIN) ? UsesQuickLogin() : kUsesOwnAccount);
}

void AMeauView::HideOtherEnvironments() {
  // Without this test a _select_type that no button carries would hide every button and leave no
  // environment to enter.
  if (!std::ranges::count(Startup::kEnvironmentButtons, _select_type, &Startup::EnvironmentButton::value)) return;
  for (const Startup::EnvironmentButton& button : Startup::kEnvironmentButtons) {
    if (button.value != _select_type) SetShown(button.node, false);
  }
}

// Fills the lower part of the menu and puts the tools into a known state, all off, at each
// opening.
void AMeauView::SetProfileInfo() {
  SetLabel("bottom/profile_lb", DeviceProfileLine());
  SetLabel("bottom/did_lb", "GID:" + GetDeviceId());
  for (const ToolBox& box : kToolBoxes) {
    // SetChecked changes only the picture of the box and runs no action, so the tool has to be
    // switched off by its own call.
    SetChecked(box.path, false);
    (this->*box.apply)(false);
  }
  SetDeviceTypeDebugCheckBox();
}

Routine AMeauView::view_close(Table) {
  // With a tween the method ends here, and the node is not deactivated by this method; only a view
  // without one is switched off at once.
  if (m_play_tween) co_return m_play_tween->Play(false);
  Debuger::LogError("-----------view_close");
  GetNode().SetActive(false);
}

void AMeauView::view_check_version(const Table&) {
  SetShown("init_check_root", false);
  SetLabel("lbl_person_env", "");
}

// Brings up "btn_meau" when the pointer rests on "set_uid_btn" for three seconds. Without that
// node the loop does not run at all.
Routine AMeauView::view_check_force_enter(Table) {
  const Engine::Ref<Node> target = FindNode("set_uid_btn");
  while (target) {
    if (Engine::KitPointers::Hovered() != target) {
      // Gives the frame back; without a wait on this path the loop would spin and block the
      // program.
      co_await Engine::EndOfFrame();
      continue;
    }
    co_await Engine::Seconds(3);
    // The pointer is compared only before and after the three seconds, so leaving and coming back
    // in between still counts. If it is elsewhere now, the count starts anew.
    if (Engine::KitPointers::Hovered() != target) continue;
    SetShown("btn_meau", true);
    SetShown("init_check_root", false);
    break;
  }
}

// ---- Buttons ----

void AMeauView::view_dev_platform_btn(const Table& param) {
  // A missing "show_meau" counts as closed, which also turns the arrow by 180 degrees.
  const bool isShown = param.Get("show_meau").AsBool().value_or(false);
  SetShown("select_platform_meau", isShown);
  if (Node* arrow = FindNode("dev_platform_btn")) arrow->SetLocalEuler({isShown ? 0.0f : 180.0f, 0, 0});
}

void AMeauView::set_dev_type(const Table& param) {
  SetLabel("dev_type_root/label", Startup::TextOrEmpty(param, "cur_type"));
}

void AMeauView::view_set_uid_btn(const Table&) {
  SetLabel(kAccountStatus, UsesQuickLogin());
}

// The controller has stored 0 by now, so the input shows "0".
void AMeauView::view_clear_uid_btn(const Table&) {
  SetInput("login_uid_input", QuickLoginId());
  SetLabel(kAccountStatus, kUsesOwnAccount);
}

void AMeauView::view_new_account_btn(const Table&) {
  SetLabel(kAccountStatus, kUsesNewAccount);
}

void AMeauView::view_idfa_btn(const Table&) {
  Node* panel = GetNode().Find("list_meau_page/idfa_panel");
  if (!panel) return;
  DebugTools::Current().AddShowIDFA(*panel);
  SetActive(panel, true);
}

// Takes the address as host and optional port: "devbox:9000" gives port 9000, "devbox" gives
// 11111, and "devbox:abc" gives 0, since the default stands in only for a port that is left out.
// Without the input field nothing changes.
void AMeauView::view_set_local_host_btn(const Table&) {
  const Engine::InputField* input = FindInput("local_host_input");
  if (!input) return;
  const std::string text = input->GetText();
  // An empty text turns the mode off and leaves the last host and port in place.
  Const::IsLocalHostDebugModel = !text.empty();
  if (!text.empty()) {
    Debuger::LogError("local_host_str:" + text);
    const std::vector<std::string_view> parts = Engine::Split(text, ":");
    Const::s_local_debug_host = parts[0];
    Const::s_local_debug_port = parts.size() > 1 ? Engine::ReadInt32(parts[1]).value_or(0) : kDefaultGatewayPort;
    Debuger::LogError(
        Engine::Format("set local host:{0} port:{1}", Const::s_local_debug_host, Const::s_local_debug_port));
  }
  // An empty text is saved too, so FillInputs offers the default address at the next opening.
  ConfigUtil::ModifyField(ConfigType::LocalHostPortString, JSONObject::StringJson(text));
}

// ---- Check boxes ----

void AMeauView::SetDeviceTypeDebugCheckBox() {
  const int32_t forced = Const::DEVICE_TYPE_DEBUG;
  for (const Startup::DeviceTierBox& box : Startup::kDeviceTierBoxes) {
    // A box with a negative value stands for no forced tier and is checked for any negative
    // number; another box needs its exact value. With 2 forced, only the box of value 2 is
    // checked.
    SetChecked(box.node, box.value < 0 ? forced < 0 : forced == box.value);
  }
}

// The flag and the memory display are changed together, so that the report and the tool do not get
// out of step.
void AMeauView::SetShowProfileReport(bool on) {
  Const::PROFILE_REPORT = on;
  DebugTools::Current().SetShowMemoryDebugger(on);
}

void AMeauView::SetShowFPS(bool on) {
  if (Node* game = FindGameNode()) DebugTools::Current().SetShowFPS(*game, on);
}

void AMeauView::SetShowLuaMemory(bool on) {
  if (Node* game = FindGameNode()) DebugTools::Current().SetShowLuaMemory(*game, on);
}

void AMeauView::SetShowNetStatus(bool on) {
  if (Node* game = FindGameNode()) DebugTools::Current().SetShowNetwork(*game, on);
}

void AMeauView::SetSDKDebugStatus(bool on) {
  Const::SDK_DEBUG = on;
}

// ---- Nodes ----

Node* AMeauView::FindGameNode() {
  Node* game = Engine::Scene::Find("Game");
  if (!game) ReportMissing("scene's node", "Game");
  return game;
}

// The result may be null, so callers must test it before use, as SetInput does.
Engine::InputField* AMeauView::FindInput(std::string_view path) {
  return UITransform(FindNode(path)).input();
}

void AMeauView::SetInput(std::string_view path, std::string_view text) {
  if (Engine::InputField* input = FindInput(path)) input->SetText(text);
}

// A box that is not there counts as unchecked.
bool AMeauView::IsChecked(std::string_view path) {
  Node* box = FindNode(path);
  return box && MVUINew::GetCheckBox(box);
}

// Only a tap sends a box's action, so this inverts no switch.
void AMeauView::SetChecked(std::string_view path, bool isOn) {
  if (Node* box = FindNode(path)) MVUINew::SetCheckBox(isOn, box);
}
