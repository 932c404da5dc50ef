/*
 * Shows a window with the frame rate, memory use and reports of the fight game's managers. OnFrame
 * keeps the frame rate up to date, while OnGui draws the switch and, when it is on, the window.
 * Sample stores the memory figures and reports as members, and DrawContents only formats what is
 * stored, so drawing doesn't gather them anew each time.
 */
#include "devtools/overlays/GameInfo.h"

#include "base/math/CustomMath.h"
#include "engine/device/Application.h"
#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/view/views/CViewObjectMgr.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/CEffectMgr.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "framework/runtime/resources/ResourceFactory.h"

using Engine::Gui;

namespace {

constexpr float kGameInfoSampleSeconds = 0.2f;

// A size that is given for a screen of 1920 by 1080, on this screen.
Engine::Vector2 ScaledToScreen(int32_t width, int32_t height) {
  const Engine::Screen& screen = Engine::Screen::current;
  // Whole numbers are multiplied before they are divided, or 1300 / 1920 would give 0. On a screen
  // 1280 wide, 1300 becomes 866, with the fraction dropped.
  return {static_cast<float>(screen.width * width / 1920), static_cast<float>(screen.height * height / 1080)};
}

// Empty until the fight game has made that manager.
template <class Manager>
std::string ReportOf(std::string (Manager::*report)() const) {
  return Manager::Instance() ? (Manager::Instance()->*report)() : std::string();
}

}  // namespace

void GameInfo::OnStart() {
  const Engine::Platform platform = Engine::Application::current.platform;
  m_style = {Engine::Colour::White,
             platform == Engine::Platform::Android || platform == Engine::Platform::Ios ? 30 : 24};
  m_meter.Restart();
}

void GameInfo::OnFrame() {
  if (m_meter.CountFrame(updateInterval)) m_fpsText = Engine::FormatNumber(m_meter.rate, "F2");
}

void GameInfo::OnGui() {
  m_openWin = Gui::Toggle({10, 10, 400, 100}, m_openWin, "打开调试界面", m_style);
  if (!m_openWin) return;

  Gui::background = Engine::Colour::Black;
  if (Engine::Application::current.platform == Engine::Platform::Editor) {
    // In the editor the height of the view can change, so the size is worked out at each call: 24
    // at a height of 1080, 16 at 720.
    m_style.fontSize = Engine::Screen::current.height * 24 / 1080;
  }
  const Engine::Vector2 size = ScaledToScreen(1300, 900);
  // Only the window's position carries over from the last call; its size follows the screen.
  windowRect = Gui::Window({windowRect.x, windowRect.y, size.x, size.y}, "开发者面板", [this] { DrawContents(); });

  // The time counts only while the window is open, so the figures stand still when it is closed.
  if (fSample > kGameInfoSampleSeconds) Sample();
  fSample += Engine::Clock::Delta();
}

void GameInfo::Sample() {
  const Engine::MemoryUse use = Engine::MemoryUse::Read();
  m_usedHeapSize = use.allocated;
  m_monoHeapSize = use.heapSize;
  m_monoUsedSize = use.heapUsed;
  m_totalReservedMemory = use.reserved;
  m_TotalAllocatedMemory = use.allocated;
  // Derived from the two figures of the same reading, so the three shown totals agree.
  m_totalUnusedReservedMenory = use.reserved - use.allocated;

  m_curLoadRes = ReportOf(&MavoGame::ResourceFactory::GetLoadResource);
  m_curUnLoadRes = ReportOf(&MavoGame::ResourceFactory::GetUnLoadResource);
  m_dynamicEntity = ReportOf(&MavoGame::EntityMgr::GetDynamicEntityInfo);
  m_cacheEntity = ReportOf(&MavoGame::EntityMgr::GetCahceEntityInfo);
  m_effectInfo = ReportOf(&MavoGame::CEffectMgr::GetEffectInfo);
  m_mtInfo = MavoGame::CViewObjectMgr::GetMtInfo();
  fSample = 0;
}

void GameInfo::DrawContents() {
  using MavoGame::CustomMath;
  // A label for each line of a list: a label that is partly scrolled out still shows its text from the beginning.
  const auto line = [this](const std::string& text) {
    for (const std::string_view row : Engine::Split(text, "\n")) Gui::Label(std::string(row), m_style);
  };
  // Shifting by 20 bits divides by 1048576 and rounds down, so 1572864 bytes show as 1MB.
  const auto megabytes = [](int64_t bytes) { return Engine::ToText(bytes >> 20) + "MB"; };

  scrollPosition = Gui::BeginScroll(ScaledToScreen(1280, 880), scrollPosition);
  line("FPS: " + m_fpsText);
  // The frame number appears only while the game server has a context.
  if (MavoGame::GameServerManager::Instance()->Context()) {
    line("帧序号：" + Engine::ToText(MavoGame::FGLua::CurrentFrameIndex));
  }
  line("应用程序使用堆大小: " + megabytes(m_usedHeapSize));
  line("mono堆栈大小: " + megabytes(m_monoHeapSize));
  line("mono托管代码使用的大小(GC TotalMemory): " + megabytes(m_monoUsedSize));
  line("");
  line("mono游戏总内存: " + CustomMath::GetSize(m_totalReservedMemory));
  line("mono已分配的内存: " + CustomMath::GetSize(m_TotalAllocatedMemory));
  line("mono未分配(临时)的内存: " + CustomMath::GetSize(m_totalUnusedReservedMenory));
  line("");
  line("正在使用的资源：" + m_curLoadRes);
  line("正在卸载的资源：" + m_curUnLoadRes);
  line("所有实体：" + m_dynamicEntity);
  line("缓存实体：" + m_cacheEntity);
  line("特效对象：" + m_effectInfo);
  line("mt对象：" + m_mtInfo);
  Gui::EndScroll();
}
