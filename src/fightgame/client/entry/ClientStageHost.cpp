/*
 * Connects the running stage with the rest of the client in both directions. Calls from the stage
 * go out to the screens, the clock, the statistics, the connection and the event bus; the events
 * named in Listen come back from the bus through HandOnToStage. Since the stage also raises events
 * on that bus, RaiseEvent marks its own parameter so that they are not handed back to it. The
 * shared StageHostState holds this mark, the statistics, the result timer and the ended flag;
 * LoadScene resets the statistics and the flag, and ReleaseScene cancels the timer.
 */
#include "fightgame/client/entry/ClientStageHost.h"

#include "base/runtime/FG_EventSystemMgr.h"
#include "base/runtime/TimeScaleMgr.h"
#include "engine/device/Clock.h"
#include "engine/values/Conversion.h"
#include "fightgame/client/ClientNeighbours.h"
#include "fightgame/client/FightScreens.h"
#include "fightgame/client/connection/BattleNetRunTime.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/client/entry/StageStatistics.h"
#include "fightgame/client/entry/Stat.h"
#include "fightgame/client/story/FrameTimer.h"
#include "fightgame/client/story/GameArchiveMgr.h"
#include "fightgame/sim/creatures/CMasterData.h"
#include "fightgame/sim/map/CThing.h"
#include "fightgame/sim/stage/FightStage.h"
#include "fightgame/sim/stage/SpecialCases.h"
#include "framework/runtime/stage/MaskMgr.h"
#include "framework/runtime/stage/SceneMgr.h"

namespace MavoGame {
namespace {

struct StageHostState {
  // The parameter of the event that the stage itself is raising. Its address tells that event from those which the
  // listeners raise meanwhile.
  const Engine::Value* ownParameter = nullptr;
  StageStatistics statistics;
  FrameTimer result;
  bool isEndedByServer = false;
};

StageHostState& HostState() {
  return Engine::FreshState<StageHostState>();
}

// Returns a shared_ptr so that the stage survives the handler, even if the handler makes the
// manager let go of it. It is null while the manager is not running.
std::shared_ptr<FightStage> RunningStage() {
  const GameServerManager& manager = *GameServerManager::Instance();
  return manager.IsRunning() ? manager.Stage()->shared_from_this() : nullptr;
}

// The parameter is the list [show, area].
void HandOnMapAreaGuard(FightStage& stage, const Engine::Value& parameter) {
  // The area is optional: [true] or a second item that is no record gives a null area. An empty
  // list throws, because there is no show flag to read.
  const auto items = Engine::Conversion<std::vector<Engine::Value>>::From(parameter);
  if (items.empty()) throw Engine::ArgumentError("MapAreaGuard needs the list [show, area]");
  const bool hasThing = items.size() > 1 && items[1].Is<Engine::Record>();
  const CThing* area = hasThing ? Engine::Conversion<CThing*>::From(items[1]) : nullptr;
  // An area that belongs to another stage is passed as null, so the stage never receives a thing
  // that is not its own.
  stage.OnMapAreaGuard(Engine::Conversion<bool>::From(items[0]), area && &area->Stage() == &stage ? area : nullptr);
}

// The event is a template argument because a listener is given only the parameter; each
// instantiation thus knows which event it serves.
template <FG_GameEvent Event>
void HandOnToStage(const Engine::Value& parameter) {
  const std::shared_ptr<FightStage> stage = RunningStage();
  // Compares addresses, not contents: a script that raises an equal value during the stage's own
  // event is still heard.
  if (!stage || &parameter == HostState().ownParameter) return;
  // Handled ahead of the solo test, so the area guard also works in a room with other peers.
  if (Event == FG_GameEvent::MapAreaGuard) return HandOnMapAreaGuard(*stage, parameter);
  // The other peers of a room don't hear this bus.
  if (!stage->IsSolo()) return;
  if (Event == FG_GameEvent::BossDead) stage->Map().OnBossDead();
  if (Event == FG_GameEvent::PlayerDead) stage->Map().OnPlayerDead();
  // A parameter that does not read as a number becomes event id 0.
  if (Event == FG_GameEvent::EventID) stage->OnEventId(Engine::ToInteger(parameter.AsDouble().value_or(0)));
  if (Event == FG_GameEvent::PlayerAIReScan) stage->OnPlayerAIReScan(Engine::Conversion<int64_t>::From(parameter));
}

template <FG_GameEvent... Events>
void HandOnEvents() {
  (FG_EventSystemMgr::Instance()->AddListener(Events, HandOnToStage<Events>), ...);
}

void OnSceneLoaded(const std::weak_ptr<FightStage>& asker) {
  const std::shared_ptr<FightStage> stage = RunningStage();
  // The running stage may have changed while the scene was loading; an answer meant for an earlier
  // one is ignored.
  if (!stage || stage != asker.lock()) return;
  const SceneMgr* scenes = SceneMgr::Instance();
  const Engine::Bytes none;
  // Without a scene manager, or without the data, the stage still gets its MapLoaded call, with
  // empty bytes.
  stage->MapLoaded(scenes ? scenes->GetStaticData().value_or(none) : none,
                   scenes ? scenes->GetHeightData().value_or(none) : none);
  constexpr int32_t kEditorCells = 128;
  const EditClient* editor = EditClient::Instance();
  if (editor && editor->showCell) ClientNeighbours::Current().InitCityCells(kEditorCells, kEditorCells);
}

void ShowResultAfter(int32_t milliseconds) {
  // Set at once and not when the timer fires, so IsEndedByServer is already true while the result
  // screen is pending.
  HostState().isEndedByServer = true;
  HostState().result.Start(milliseconds, [] { FightScreens::Current().ShowResult(); });
}

}  // namespace

ClientStageHost& ClientStageHost::Instance() {
  static ClientStageHost& host = *new ClientStageHost();
  return host;
}

void ClientStageHost::Listen() {
  using enum FG_GameEvent;
  HandOnEvents<MapAreaGuard, BossDead, PlayerDead, EventID, PlayerAIReScan>();
}

void ClientStageHost::SendMessage(std::shared_ptr<NetMessage> message) {
  if (BattleNetRunTime* connection = BattleNetRunTime::Instance()) connection->SendMessage(std::move(message));
}

void ClientStageHost::RaiseEvent(FG_GameEvent event, const Engine::Value& parameter) {
  // The copy gives this raise an address of its own, even when the caller passes on a reference
  // that it got from another event.
  const Engine::Value own = parameter;
  // Raises can nest: if a listener makes the stage raise B during A, the mark points to B and then
  // back to A. It must be put back before returning, because it points to a local.
  const Engine::Value* outer = std::exchange(HostState().ownParameter, &own);
  Engine::Guarded([&] { FG_EventSystemMgr::Instance()->DispatchEvent(event, own); });
  HostState().ownParameter = outer;
}

void ClientStageHost::LoadScene(const SceneRequest& request) {
  HostState().statistics.BeginStage();
  HostState().isEndedByServer = false;
  // The callback holds the stage weakly, so a slow load neither prolongs its life nor reaches its
  // successor.
  FightScreens::Current().LoadScene(request, [stage = std::weak_ptr(RunningStage())] { OnSceneLoaded(stage); });
}

void ClientStageHost::ReleaseScene() {
  // Otherwise a pending result screen could still appear after its scene is gone.
  HostState().result.Cancel();
  FightScreens::Current().ReleaseScene();
}

bool ClientStageHost::IsEndedByServer() const {
  return HostState().isEndedByServer;
}

void ClientStageHost::SetTimeScale(float scale) {
  Engine::Clock::SetTimeScale(scale);
}

void ClientStageHost::PlaySlowMotion(float scale, float seconds, float delay) {
  TimeScaleMgr& time = *TimeScaleMgr::CreateInstance(false);
  // The scale drops at once; the tween then brings it back to 1. With scale 0.2, seconds 1 and
  // delay 0.5, time runs at 0.2 for the delay and then rises linearly for a second.
  time.SetTimeScale(scale);
  time.TweenTimeScale(1, seconds, delay, Engine::Ease::Linear);
}

void ClientStageHost::OnStartRecord(const FspPlayerData& message) {
  GameServerManager::Instance()->StartByRecord(message);
}

void ClientStageHost::OnRoomCreated(int32_t roomId) {
  FightScreens::Current().SetRoomId(roomId);
}

int32_t ClientStageHost::GetLocalActorId() {
  return CMasterData::CreateInstance(false)->GetPropNum(CREATURE_PROPID_ACTORID);
}

void ClientStageHost::OnLoadingProgress(float progress) {
  FightScreens::Current().SetSilderProcess(progress);
}

void ClientStageHost::OnControlStart() {
  const bool isOpening = GameServerManager::Instance()->Context()->param.mapId == SpecialCases::kOpeningMap;
  if (EditClient* editor = EditClient::Instance()) editor->Procedure = EditClient::ProcedureType::Combat;
  Engine::Guarded([] { FightScreens::Current().OnStartGame(); });
  // The opening map reports the end of loading and gets neither the fade nor the music from here;
  // other maps get both.
  if (isOpening) {
    Stat::TrackFacebookEvent(StatEvent::LOADING_END);
  } else {
    MaskMgr::CreateInstance(false)->ShowFadeOutEffect([] { MaskMgr::Required().HideMask(); }, 1);
    FightScreens::Current().SetBgm(true);
  }
  const Client* client = Client::Inst();
  GameArchiveMgr* archive = GameArchiveMgr::Instance();
  // Only a count of 0 is raised, so in test mode repeated starts do not add to it again.
  if (client && client->isTestMode && archive && archive->LoadCount == 0) archive->AddLoadCount();
  if (EditClient* editor = EditClient::Instance()) editor->OnMapLoaded();
}

void ClientStageHost::OnGameEnd() {
  // The server's end leaves 5000 milliseconds before the result screen, against 3000 in
  // OnGameResult, and also stops the music.
  ShowResultAfter(5000);
  FightScreens::Current().SetBgm(false);
}

void ClientStageHost::OnGameResult() {
  ShowResultAfter(3000);
}

void ClientStageHost::OnFrameDone(int32_t frameIndex) {
  GameServerManager& manager = *GameServerManager::Instance();
  // The shared timer keeps pace with the stage's own.
  for (int step = 0; step < 2 && manager.Stage()->Context().isBeignControl; ++step) {
    Engine::Guarded([] { CFrameTimeMgr::Required().Step(); });
  }
  // Listeners are told about each frame, even when the stage is not under control and the timer
  // stood still. Control is tested before each of the two steps, so a first step that ends it
  // prevents the second.
  Engine::TellAll(manager.OnFrameDone, frameIndex);
}

void ClientStageHost::OnMonsterDied(const CMonster& monster) {
  HostState().statistics.OnMonsterDied(monster);
}

void ClientStageHost::OnSkillReleased(const CCreature& caster, int32_t skillId) {
  HostState().statistics.OnSkillReleased(caster, skillId);
}

void ClientStageHost::OnEnergyFilled() {
  Stat::TrackFacebookEvent(StatEvent::RPG_ENERGY_FULL);
}

}  // namespace MavoGame
