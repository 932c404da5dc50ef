/*
 * Small status overlays that draw in OnGui. ShowFPS and ShowLuaMemory gather their values in
 * OnFrame at intervals and keep them for drawing, while ShowNetwork and DebugInfo read the current
 * state whenever they draw. The components share no state with each other.
 */
#include "devtools/overlays/StatusLines.h"

#include "core/lua/LuaManager.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "engine/device/Screen.h"
#include "engine/kit/KitPanel.h"
#include "engine/render/PipelineSettings.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "net/driver/NetSocketProtocol.h"

using Engine::Colour;
using Engine::Gui;

namespace {

constexpr int32_t kLuaMemoryFrames = 30;
constexpr int32_t kDrawCallLineHeight = 45;

std::string ReachabilityText(Engine::Reachability reachability) {
  switch (reachability) {
    case Engine::Reachability::None:
      return "网络：NULL";
    case Engine::Reachability::MobileData:
      return "网络：4G/5G";
    case Engine::Reachability::LocalNetwork:
      return "网络：WIFI";
  }
  // Reached only by a value outside the cases above; the line is then empty.
  return {};
}

}  // namespace

void ShowFPS::OnStart() {
  // The cast gives null when the current pipeline is of another type. OnFrame then leaves the
  // resolution text as it is.
  URPAssets = dynamic_cast<Engine::PipelineSettings*>(Engine::RenderPipeline::Current());
  instance = this;
  m_meter.Restart();
}

void ShowFPS::OnFrame() {
  // CountFrame has to stand first in the condition: it counts every frame, so the rate stays right
  // even without pipeline settings. The resolution changes only when a sample ends.
  if (!m_meter.CountFrame(f_UpdateInterval) || !URPAssets) return;
  f_Resoultion = Engine::Format("{0}*{1}", URPAssets->CurrentWidth(), URPAssets->CurrentHeight());
}

void ShowFPS::OnGui() {
  Gui::Label({0, 50, 300, 300}, Engine::Format("FPS:{0:F2} T:{1}", m_meter.rate, Engine::Clock::TargetFrameRate()),
             style_FPS);
  Gui::Label({0, 100, 300, 300}, f_Resoultion, style_FPS);
}

void ShowLuaMemory::OnFrame() {
  // Between readings, or while there are no game scripts, the last value stays on screen.
  if (Engine::Clock::FrameNumber() % kLuaMemoryFrames != 0) return;
  if (const Engine::ScriptState* scripts = LuaManager::GameLua())
    m_lua_memory = static_cast<float>(scripts->Kilobytes());
}

void ShowLuaMemory::OnGui() {
  Gui::Label({0, 100, 300, 300}, "LuaMem:" + Engine::ToText(m_lua_memory), {Colour::Red, 25});
}

void ShowNetwork::OnGui() {
  const auto height = static_cast<float>(Engine::Screen::current.height);
  // Text and positions scale with the screen. A height of 1000 gives font size 22, the first line
  // at y 150 and the second at 150 + 22 * 1.2 = 176.4.
  const int32_t fontSize = Engine::ToInteger(height * 0.022f);
  const auto drawLine = [fontSize](float y, const std::string& text, bool isFine) {
    Gui::Label({12, y, 200, 30}, text, {isFine ? Colour::White : Colour::Red, fontSize});
  };
  const Engine::Reachability reachability = Engine::Application::current.reachability;
  const bool isConnected = NetSocketProtocol::IsConnected();
  const float top = height * 0.15f;
  drawLine(top, ReachabilityText(reachability), reachability != Engine::Reachability::None);
  drawLine(top + static_cast<float>(fontSize) * 1.2f, isConnected ? "TCP：已连接" : "TCP：已断开", isConnected);
}

void DebugInfo::OnCreated() {
  if (Const::IS_RELEASE) Engine::DestroyNow(this);
}

void DebugInfo::OnGui() {
  // Both dictionaries serve as sets of names and are rebuilt on each call, so names that are gone
  // do not linger.
  active_hash.Clear();
  inactive_hash.Clear();
  for (const std::string& name : Engine::KitPanel::ActiveDrawCallNames()) active_hash[name] = true;
  int32_t y = Engine::Screen::current.height * 3 / 20;
  for (const std::string& name : Engine::KitPanel::IdleDrawCallNames()) {
    // Moves on for skipped names too, so each idle entry keeps its own slot. At height 1080 the
    // slots are at 207, 252 and 297; if the second is skipped, its place stays blank.
    y += kDrawCallLineHeight;
    if (active_hash.Contains(name) || inactive_hash.Contains(name)) continue;
    inactive_hash[name] = true;
    Gui::Label({100, static_cast<float>(y), 100, 40}, name, {Colour::Red, Gui::style.fontSize});
  }
}
