/*
 * Two independent readouts of memory use. MemoryDebugger switches a panel on and off from OnFrame
 * and, while it is shown, rewrites its one label whenever a countdown runs out. ProfilerPanel
 * prepares its texts in OnFrame and only draws them in OnGui, so both of its methods test the same
 * shared switch. Both read Engine::MemoryUse in bytes and convert to megabytes, the first in whole
 * numbers and the second with fractions.
 */
#include "devtools/overlays/MemoryPanels.h"

#include <algorithm>
#include <utility>

#include "assets/bundles/GoogleAssetMgr.h"
#include "core/lua/LuaManager.h"
#include "core/scene/NodeWork.h"
#include "core/settings/Const.h"
#include "devtools/Controls.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/device/Clock.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/render/Gui.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "telemetry/ProfileMgr.h"

namespace {

constexpr int64_t kBytesPerMegabyte = 1 << 20;
constexpr int32_t kFingersThatToggle = 3;

}  // namespace

void MemoryDebugger::CreateInstance() {
  if (!instance) instance = Engine::Node::Make("MemoryDebugger")->Add<MemoryDebugger>();
}

void MemoryDebugger::DestoryInstance() {
  // Destroys the whole node that CreateInstance made, not just the component. The panel is a
  // separate copy, so OnDestroyed has to remove it.
  if (instance) Engine::Destroy(&instance->GetNode());
  instance = nullptr;
}

void MemoryDebugger::OnDestroyed() {
  Engine::Destroy(DPResPanel);
}

void MemoryDebugger::OnFrame() {
  if (!Const::PROFILE_REPORT) return;
  const auto touches = static_cast<int32_t>(Engine::Input::Touches().size());
  // The exchange comes first so that the count is stored whatever the outcome. Only a change to
  // three fingers toggles: 2 then 3 does, while 3 then 3, a touch being held, does not.
  const bool isNewTouch = std::exchange(LstTouchCount, touches) != kFingersThatToggle && touches == kFingersThatToggle;
  if (isNewTouch || Engine::Input::WentDown(Engine::Key::End)) Toggle();

  // The countdown runs only while the panel is shown. It starts at 0, so the first showing
  // refreshes at once.
  if (!showDebug || (MemRefreshRemain -= Engine::Clock::Delta()) > 0) return;
  MemRefreshRemain = MemRefreshInterval;
  Refresh();
}

void MemoryDebugger::Toggle() {
  showDebug = !showDebug;
  // The panel is created on first showing and reused afterwards. If the template does not load,
  // the next showing tries again.
  if (showDebug && !DPResPanel) {
    if (const auto* panel = Engine::Resources::Load<Engine::Template>("DPResPanel")) {
      DPResPanel = Engine::Instantiate(*panel);
      MemInfoText = DPResPanel->Find("MemInfo");
      SetActiveSelf(MemInfoText, true);
    }
  }
  SetActiveSelf(DPResPanel, showDebug);
}

void MemoryDebugger::Refresh() {
  const int32_t process = ProfileMgr::GetInstance().GetMemKB() / 1024;
  // The peak covers only the moments of a refresh. After readings of 300 and 250, PSS shows 300
  // and TotalMem 250.
  PSS_mem = std::max(PSS_mem, process);
  const Engine::ScriptState* scripts = LuaManager::GameLua();
  const Engine::MemoryUse use = Engine::MemoryUse::Read();
  std::string text = Engine::Format(
      "PSS:{0}MB \n TotalMem:{1}MB \n LuaMem:{2}MB \n MonoHeapSize:{3}MB \n MonoUsedSize:{4}MB \n "
      "TotalAllocatedMemory:{5}MB \n TotalReservedMemory:{6}MB",
      PSS_mem, process, scripts ? scripts->Kilobytes() / 1024 : 0, use.heapSize / kBytesPerMegabyte,
      use.heapUsed / kBytesPerMegabyte, use.allocated / kBytesPerMegabyte, use.reserved / kBytesPerMegabyte);
  text += Engine::Format(" \n Stream总数量:{0} \n Stream当前数量:{1} \n Request数量:{2}",
                         GoogleAssetMgr::TotalStreamCount(), GoogleAssetMgr::GetTotalStreamCount(),
                         GoogleAssetMgr::GetTotalRequestCount());
  if (scripts) text += " \n GCPause:" + Engine::ToText(scripts->CollectorPause());
  DevTools::SetLabel(MemInfoText, text);
}

void ProfilerPanel::OnFrame() {
  if (!OpenProfile) return;
  // A frame without elapsed time is left out, since CountFrame divides by it.
  if (Engine::Clock::Delta() > 0) CountFrame(Engine::Clock::Delta());
  const auto megabytes = [](int64_t bytes) { return static_cast<float>(bytes) / kBytesPerMegabyte; };
  const Engine::MemoryUse use = Engine::MemoryUse::Read();
  memory = Engine::Format(
      "TotalAllocatedMemory:{0}MB\nTotalReservedMemory:{1}MB\nTotalUnusedReservedMemory:{2}MB\nMonoHeapSize:{3}MB\n"
      "MonoUsedSize:{4}MB",
      megabytes(use.allocated), megabytes(use.reserved), megabytes(use.reserved - use.allocated),
      megabytes(use.heapSize), megabytes(use.heapUsed));
}

// Averages the rates of the single frames, unlike RateMeter, which divides frames by time. At time
// scale 1, frames of 0.01 and 0.03 seconds give (100 + 33.3) / 2 = 66.7, not 50.
void ProfilerPanel::CountFrame(float seconds) {
  timeleft -= seconds;
  accum += Engine::Clock::TimeScale() / seconds;
  frames = std::max(frames, 0) + 1;  // scripts can write it
  if (timeleft > 0) return;
  framerate = Engine::ToText(accum / static_cast<float>(frames));
  accum = 0;
  frames = 0;
  timeleft = updateInterval;
}

void ProfilerPanel::OnGui() {
  if (!OpenProfile) return;
  Engine::Gui::Label("fps:" + framerate);
  Engine::Gui::Label(memory);
}
