/*
 * Starts the fight game's loading and passes the engine's frame calls on to the managers that do
 * the work. A scene made only for the fight loads by itself in OnStart; elsewhere somebody calls
 * Init, as EditClient does in the tool scenes. Inst() finds the component by its node's name and
 * finishes its set-up once, then answers from m_client. The story reports run as routines on this
 * component, each waiting out its own delay.
 */
#include "fightgame/client/entry/Client.h"

#include <algorithm>

#include "base/runtime/FG_EventSystemMgr.h"
#include "base/runtime/FightDebuger.h"
#include "base/runtime/GlobleConfig.h"
#include "core/device/DeviceManager.h"
#include "core/device/DevicePaths.h"
#include "core/files/MVFileUtil.h"
#include "core/lua/LuaManager.h"
#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Screen.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "fightgame/client/ClientNeighbours.h"
#include "fightgame/client/FightScreens.h"
#include "fightgame/client/entry/ClientInit.h"
#include "fightgame/client/entry/GameClientMgr.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/client/entry/Stat.h"
#include "fightgame/client/story/GameArchiveMgr.h"
#include "framework/runtime/bridge/FGLua.h"
#include "telemetry/ProfileMgr.h"

namespace MavoGame {
namespace {

constexpr std::string_view kGameStarts = "游戏启动";

Client* FindClientInScene() {
  const Engine::Node* node = Engine::Scene::Find("FightGame");
  return node ? node->Get<Client>() : nullptr;
}

// Both parameters are taken by value, because the routine still needs them after the wait, when
// the caller has long returned.
Engine::Routine ReportAfter(StatEvent event, float seconds) {
  co_await Engine::Seconds(seconds);
  Stat::TrackFacebookEvent(event);
}

void ReportAllLater(Client& client, std::span<const Stat::Delay> delays, std::initializer_list<StatEvent> events) {
  for (const StatEvent event : events) {
    // Each event must have an entry in `delays`, since the found entry is read directly. The
    // routines start together, so each delay counts from this call and not from the event before
    // it.
    client.StartRoutine(ReportAfter(event, std::ranges::find(delays, event, &Stat::Delay::event)->seconds));
  }
}

}  // namespace

Client* Client::Inst() {
  // This return keeps the set-up below from running twice. While no client is found, each call
  // searches the scene again.
  if (m_client) return m_client;
  m_client = FindClientInScene();
  if (Client* client = m_client) {
    client->InitUI();
    client->InitDeviceLevel();
    client->InitRealtimeShadow();
  }
  Engine::Screen::current.sleepTimeout = -1;
  Engine::Log::SetEnabled(true);
  return m_client;
}

Client& Client::Required() {
  if (!Inst()) throw Engine::NullReference("the scene has no node \"FightGame\" with a MavoGame.Client");
  return *m_client;
}

void Client::Init() {
  Debuger::LogInfo("", kGameStarts);
  StartLoading();
}

void Client::OnStart() {
  if (!isFightScene) return;
  // Otherwise loading waits for Init(), which adds no script host.
  Debuger::LogError("", kGameStarts);
  StartLoading();
  AddScriptHost();
}

void Client::StartLoading() {
  ExportDefine::m_prefix = "android";
  // Stored before Init() runs, so that code called from there can already reach it through the
  // client. Another start replaces the old object.
  m_gameinit = std::make_shared<ClientInit>();
  m_gameinit->Init();
}

void Client::AddScriptHost() {
  // Takes the host that is there or adds one, so OnStart and EditClient may both ask for it.
  GetNode().GetOrAdd<LuaManager>();
}

void Client::InitUI() {
  m_uiResInit = FightScreens::Current().CreateLoadingPanel();
}

void Client::InitDeviceLevel() {
  // Low is tested first and wins if both tests hold; a device that is neither becomes Medium.
  _deviceLevel = DeviceManager::IsLowLevel()    ? EnumDeviceLevel::Low
                 : DeviceManager::IsHighLevel() ? EnumDeviceLevel::High
                                                : EnumDeviceLevel::Medium;
}

void Client::PerformanceSettings() {
  DeviceManager::PerformanceSettings();
}

void Client::ClearGameArchive() {
  GameArchiveMgr::ClearGameArchive();
}

void Client::ClearLuaFG_Config_Cache() {
  for (const char* name : {"/fg_config.json", "/maincity_fog.json"}) {
    const std::string path = GetPersistentDataPath() + name;
    if (MVFileUtil::ExistFile(path)) MVFileUtil::DeleteFile(path);
  }
}

void Client::Quit() {
  // The method is given by name. Client::Describe registers it under the same text, so a rename
  // must change both.
  CallLater("QuitApplication", 10);
}

void Client::QuitApplication() {
  Engine::Application::Quit();
}

void Client::OnFixedStep() {
  // Taken before the stage steps, so that whatever reads FrameTime() during the step gets this
  // step's time. The scripts come last and find the stage already moved on.
  frameTime = Engine::Clock::AwakeTime();
  GameServerManager::Instance()->FixedUpdate();
  FGLua::FixedUpdate();
}

void Client::OnFrame() {
  GameClientMgr::Instance()->Update(Engine::Clock::Time(), Engine::Clock::Delta());
  // The profile gets the unscaled delta, so slowed or stopped game time doesn't distort it, while
  // the line above runs on scaled time.
  ProfileMgr::GetInstance().UpdateTime(Engine::Clock::UnscaledDelta());
  ClientNeighbours::Current().UpdateArmyMoves();
}

void Client::OnLateFrame() {
  GameClientMgr::Instance()->LateUpdate(Engine::Clock::Time(), Engine::Clock::Delta());
}

void Client::OnPaused(bool paused) {
  ProfileMgr::GetInstance().OnApplicationPause(paused);
}

void Client::OnDestroyed() {
  // Nobody would step the stage any more, and its views keep it in memory until it is released.
  if (m_client == this) GameServerManager::Instance()->EndSession();
}

void Client::StatVideo1Event() {
  using enum StatEvent;
  ReportAllLater(*this, Stat::StatEventDelayTime,
                 {VIDEO1_SHOT1_MASK, VIDEO1_SHOT2_KILL, VIDEO1_SHOT3_OPEN, VIDEO1_SHOT4_CASH});
}

void Client::StatVideo2Event() {
  using enum StatEvent;
  ReportAllLater(*this, Stat::StatEventDelayTime, {VIDEO2_SHOT1_LEAVE_BANK, VIDEO2_SHOT2_GRAB_CAR});
}

void Client::StatTimeline3Event() {
  using enum StatEvent;
  ReportAllLater(*this, Stat::StatEventDelayTime, {VIDEO3_SHOT1_DRIVING_1, VIDEO3_SHOT1_DRIVING_2});
}

void Client::StatAMoveToTable() {
  ReportAllLater(*this, Stat::StatEventDelayTime, {StatEvent::VIDEO3_SHOT2_GARAGE_TALKING_1});
}

void Client::StatBMoveToTable() {
  // Same event as in the A version, but the delay comes from the B table.
  ReportAllLater(*this, Stat::BTestStatEventDelayTime, {StatEvent::VIDEO3_SHOT2_GARAGE_TALKING_1});
}

void Client::StatAWareHouseTimelineEvent() {
  using enum StatEvent;
  ReportAllLater(*this, Stat::StatEventDelayTime,
                 {BEGIN_WAREHOUSE_MEETING, WAREHOUSE_MEETING_TALKING_P1, WAREHOUSE_MEETING_TALKING_P2,
                  WAREHOUSE_MEETING_TALKING_P3, WAREHOUSE_MEETING_TALKING_P4, WAREHOUSE_MEETING_TALKING_P5,
                  WAREHOUSE_MEETING_TALKING_P6});
}

void Client::StatBWareHouseTimelineEvent() {
  using enum StatEvent;
  // This version stops after the fourth talk, where A goes on to the sixth.
  ReportAllLater(*this, Stat::BTestStatEventDelayTime,
                 {BEGIN_WAREHOUSE_MEETING, WAREHOUSE_MEETING_TALKING_P1, WAREHOUSE_MEETING_TALKING_P2,
                  WAREHOUSE_MEETING_TALKING_P3, WAREHOUSE_MEETING_TALKING_P4});
}

void Client::StatMotorPassEvent() {
  // The delay is fixed here and needs no entry in a delay table.
  StartRoutine(ReportAfter(StatEvent::MOTOR_PASSBY, 3));
}

void EditClient::OnCreated() {
  m_EditClient = this;
  // Searches directly and not through Inst(), so the loading panel and device level are not set up
  // at this point.
  Client* client = FindClientInScene();
  if (!client) return Engine::ReportMistake("EditClient needs a node \"FightGame\" with a MavoGame.Client.");
  // A fight scene starts loading in its own OnStart; calling Init() there too would start it
  // twice.
  if (!client->isFightScene) client->Init();
  if (m_EditorType == EditorType::SkillEditor) client->AddScriptHost();
}

void EditClient::OnMapLoaded() {
  FG_EventSystemMgr::Instance()->DispatchEvent(FG_GameEvent::EditClient_OnMapLoaded, {});
}

}  // namespace MavoGame
