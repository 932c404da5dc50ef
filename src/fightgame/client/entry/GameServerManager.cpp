/*
 * Holds the fight's stage as a shared pointer and turns the calls of program, scripts and
 * connection into calls on it. Starting, ending and single frames go through AfterFrame, which
 * leaves the moment to the stage. A start tears the old stage down and builds a new one; a stop
 * clears m_isRunning but keeps m_stage, so that queries still find the last fight. Hence the two
 * guards: m_isRunning where a live fight is needed, m_stage where a stopped one will do.
 */
#include "fightgame/client/entry/GameServerManager.h"

#include "base/runtime/TimeScaleMgr.h"
#include "engine/device/Clock.h"
#include "engine/values/Format.h"
#include "fightgame/client/FightScreens.h"
#include "fightgame/client/connection/BattleNetRunTime.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/ClientStageHost.h"
#include "fightgame/client/story/ChatMgr.h"
#include "fightgame/client/story/GuideMgr.h"
#include "fightgame/client/story/TimelineManager.h"
#include "fightgame/sim/stage/FightStage.h"
#include "framework/runtime/bridge/FGLua.h"

namespace MavoGame {
namespace {

// Read again before each step of the stage as well as at its start, so a switch that the client
// changes during a fight reaches it with the next step. Without a Client its three switches keep
// the defaults of StageSwitches.
StageSwitches SwitchesOfClient() {
  StageSwitches switches{.hasEditor = EditClient::Instance() != nullptr,
                         .autoPlay = FightScreens::Current().IsAutoPlay()};
  if (const Client* client = Client::Inst()) {
    switches.cooldowns = client->m_cd;
    switches.freeMode = client->m_FreeMode;
    switches.cameraUseAnimator = client->CameraUseAnimator;
  }
  return switches;
}

// What the stage has put on the screen goes with it, without what follows its normal end. What was there before stays.
void ClearScreenOfStage() {
  if (TimelineManager* timelines = TimelineManager::Instance()) Engine::Guarded([&] { timelines->EndWithStage(); });
  if (ChatMgr* chat = ChatMgr::Instance()) Engine::Guarded([&] { chat->EndWithStage(); });
  if (GuideMgr* guides = GuideMgr::Instance()) Engine::Guarded([&] { guides->EndWithStage(); });
}

}  // namespace

void GameServerManager::InitServerLogic() {
  AddSingleton("CFrameTimeMgr", CFrameTimeMgr::CreateInstance(true));
  AddSingleton("TimeScaleMgr", TimeScaleMgr::CreateInstance(false));
  Init();
  ClientStageHost::Listen();
}

void GameServerManager::FixedUpdate() {
  // Either the registry steps the shared timer or the running stage does, so that time does not
  // advance twice in one step. This has to be settled before the registry's own update below.
  if (CFrameTimeMgr* timer = CFrameTimeMgr::Instance()) timer->SetStepsByRegistry(!StepsSharedTimer());
  Engine::Guarded([this] { SingletonManager::FixedUpdate(); });
  // Checked after the registry's update, so a fight that ended in there is not stepped any more.
  if (!m_isRunning) return;
  m_stage->SetSwitches(SwitchesOfClient());
  m_stage->FixedUpdate();
}

// m_isRunning is tested before m_stage is used, here and elsewhere. That suffices without a null
// check, because the flag is set only once a stage exists and is cleared before the pointer is
// dropped.
bool GameServerManager::StepsSharedTimer() const {
  return m_isRunning && m_stage->Context().isBeignControl && !m_stage->IsPause();
}

// Without a stage the work runs at once. With one it may run after the caller has returned, so it
// must capture its arguments by value, as Start does with param.
void GameServerManager::AfterFrame(std::function<void()> work) {
  // A copy, because the work may replace the stage.
  if (const std::shared_ptr<FightStage> stage = m_stage) return stage->WhenFrameHasEnded(std::move(work));
  work();
}

void GameServerManager::Start(const PVPStartParam& param) {
  AfterFrame([this, param] { StartNow(param); });
}

void GameServerManager::StartByRecord(const FspPlayerData& message) {
  AfterFrame([this, message] {
    // The scene may be there before the start returns, and the state decides what happens then.
    m_InitGameState = message.nGameState;
    StartNow(message.startParam);
    // Only now, because StartNow first ends a fight that runs, which clears m_speedUpInLoading and
    // m_nControlFrameID. The setter also passes the state on to the new stage.
    SetGameInitState(message.nGameState);
    m_nControlFrameID = message.nControlFrameID;
  });
}

void GameServerManager::StartNow(const PVPStartParam& param) {
  const std::shared_ptr<FightStage> stage = ReplaceStage();
  // Set before the stage starts, so that whatever the start calls back finds a running fight.
  m_isRunning = true;
  // An id of 0 or less means solo: id 0 gives true, id 7 gives false.
  m_bPve = param.gameParam.id < 1;
  const StageOptions options{.localActorId = ClientStageHost::Instance().GetLocalActorId(),
                             .gameState = static_cast<GameServerState>(m_InitGameState),
                             .switches = SwitchesOfClient()};
  // The start may have led to yet another stage. Then a failure of this one must not stop its
  // successor.
  if (!stage->Start(param, options) && stage == m_stage) StopNow();
}

void GameServerManager::StartSLG() {
  AfterFrame([this] {
    // Tested inside the work, so what counts is whether a fight runs when the frame has ended, not
    // when the call was made.
    if (m_isRunning) {
      return Engine::Log::Warning(
          Engine::Format("[{0}]GameManager::Start::IsRunning When Start -> Return", m_stage->Frame()));
    }
    ReplaceStage()->StartSLG();
    m_isRunning = m_bPve = true;
  });
}

// Call it only from work that AfterFrame runs. DestroyMap acts on m_stage and must be through
// before the new stage is assigned, or it would release the new one.
std::shared_ptr<FightStage> GameServerManager::ReplaceStage() {
  DestroyMap();
  CFrameTimeMgr::CreateInstance(true)->ClearAllEvents();
  if (TimelineManager* timelines = TimelineManager::Instance()) timelines->RenewTimers();
  Engine::Clock::SetFixedStep(EGameFSP::clientFrameScTime);
  m_stage = FightStage::Create(StageTables::FromRegistry(), ClientStageHost::Instance(), StageView::Current());
  return m_stage;
}

void GameServerManager::Stop(bool isRelase) {
  if (isRelase) AfterFrame([this] { StopNow(); });
}

// May run on a stage that has already stopped, as DestroyMap does it; ReleaseGame then changes
// nothing.
void GameServerManager::StopNow() {
  if (m_stage) m_stage->Executor().Stop();
  ReleaseGame();
}

void GameServerManager::ReleaseGame() {
  AfterFrame([this] {
    // The exchange lets only the first call after a start reset the values below. m_InitGameState
    // is deliberately not among them: StartByRecord sets it before StartNow, whose teardown comes
    // through here.
    if (!std::exchange(m_isRunning, false)) return;
    m_stage->Context().currentFrameIndex = m_nControlFrameID = m_TestScenceID = 0;
    m_bPve = m_speedUpInLoading = false;
    m_IsSycOk = true;
  });
}

void GameServerManager::DestroyMap() {
  AfterFrame([this] {
    // Nobody would end its pause, and a forced one stops the time of whatever comes next.
    if (IsPause() || HasMap()) {
      // Comes before StopNow, because PauseOrResume reaches the stage only while the fight counts
      // as running.
      PauseOrResume(false);
      FGLua::IsPause = false;
    }
    StopNow();
    if (m_stage) m_stage->Release();
    ClearScreenOfStage();
  });
}

void GameServerManager::EndSession() {
  // The connection is reset at once; only the stage waits for the end of the frame.
  if (BattleNetRunTime* connection = BattleNetRunTime::Instance()) connection->Reset();
  AfterFrame([this] {
    // Must precede the reset of m_stage, because it clears m_isRunning. The other way round, the
    // flag would stand for a stage that is gone.
    DestroyMap();
    m_stage.reset();
    m_InitGameState = 0;
  });
}

void GameServerManager::EnterFrame(int32_t frameIndex) {
  AfterFrame([this, frameIndex] {
    const std::shared_ptr<FightStage> stage = m_stage;
    // With the stage at frame 41, -1 runs frame 42, while 0 or more is taken as the frame's number
    // itself.
    if (m_isRunning) stage->RunFrame(frameIndex < 0 ? stage->Frame() + 1 : frameIndex, {});
  });
}

void GameServerManager::PauseOrResume(bool isPause, bool isForce) {
  if (const std::shared_ptr<FightStage> stage = m_stage; m_isRunning) return stage->PauseOrResume(isPause, isForce);
  // With no fight running, only a forced pause stops time. An unforced one sets the scale to 1,
  // just as resuming does, and the event is raised in each case.
  ClientStageHost::Instance().SetTimeScale(isPause && isForce ? 0 : 1);
  ClientStageHost::Instance().RaiseEvent(FG_GameEvent::PauseGame, isPause);
}

bool GameServerManager::IsEndedByServer() const {
  return m_isRunning && ClientStageHost::Instance().IsEndedByServer();
}

bool GameServerManager::HasMap() const {
  return m_stage && m_stage->HasMap();
}

bool GameServerManager::IsPause() const {
  return m_stage && m_stage->IsPause();
}

bool GameServerManager::Receive(NetMessage& message) {
  const std::shared_ptr<FightStage> stage = m_isRunning ? m_stage : nullptr;
  // The message is applied without a fight too; OnRecv then gets a null stage.
  return message.OnRecv(ClientStageHost::Instance(), stage.get());
}

void GameServerManager::AddServerFrameMsg(const NetMessage& msg) {
  if (m_isRunning) m_stage->AddServerFrameMsg(msg);
}

void GameServerManager::SendMessage(std::shared_ptr<NetMessage> msg) {
  // A result message is held back even in a solo fight. The message must not be null.
  if (m_isRunning && m_bPve && msg->GetMsgId() != FspGameResult::kId) m_stage->SendMessage(std::move(msg));
}

// In a fight the connection plays no part: solo never waits, and a room waits when the executor
// has no frame. Outside a fight, being connected or connecting is enough.
bool GameServerManager::IsWaitingForFrames() const {
  BattleNetRunTime* connection = BattleNetRunTime::Instance();
  if (m_isRunning) return !m_bPve && !m_stage->Executor().HasFrameToRun();
  return connection && (connection->IsConnected() || connection->GetState() == BattleNetRunTime::NetState::Connecting);
}

std::shared_ptr<GameServerContext> GameServerManager::Context() const {
  // The pointer leads to the context but shares ownership of the whole stage, so whoever holds it
  // keeps that stage in memory after a new one has started.
  return m_stage ? std::shared_ptr<GameServerContext>(m_stage, &m_stage->Context()) : nullptr;
}

uint64_t GameServerManager::StateHash() const {
  return m_stage ? m_stage->StateHash() : 0;
}

int32_t GameServerManager::GetBattleRoomID() const {
  return m_stage ? m_stage->Context().param.id : 0;
}

// The third argument has no influence on the result.
int32_t GameServerManager::GetRand(int32_t nMin, int32_t nMax, int32_t) {
  return m_stage ? m_stage->GetRand(nMin, nMax) : nMin;
}

void GameServerManager::SetRandSeed(int32_t nRandSeed) {
  if (m_stage) m_stage->SetRandSeed(nRandSeed);
}

// The state is kept without a fight as well, because StartNow gives it to the next stage. States
// other than ControlStart leave m_speedUpInLoading as it is.
void GameServerManager::SetGameInitState(uint16_t state) {
  m_InitGameState = state;
  if (static_cast<GameServerState>(state) == GameServerState::ControlStart) m_speedUpInLoading = true;
  if (m_isRunning) m_stage->SetGameState(static_cast<GameServerState>(state));
}

FSPManager::FrameBuffer GameServerManager::GetReplayFrames() const {
  return m_stage ? m_stage->Executor().GetReplayFspFrameMap() : FSPManager::FrameBuffer();
}

void GameServerManager::SetReplayFrames(FSPManager::FrameBuffer buffer) {
  // Without a running fight the frames are dropped, so they have to be set after the start.
  if (m_isRunning) m_stage->Executor().SetReplayFspFrameMap(std::move(buffer));
}

void GameServerManager::SetReplayLockedFrame(int32_t frameId) {
  if (m_isRunning) m_stage->Executor().SetReplayLockedFrame(frameId);
}

}  // namespace MavoGame
