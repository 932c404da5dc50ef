#pragma once

#include <functional>
#include <memory>
#include <span>
#include <tuple>
#include <type_traits>
#include <vector>

#include "base/runtime/CFrameTimeMgr.h"
#include "engine/device/Guarded.h"
#include "fightgame/sim/ai/TablSelect.h"
#include "fightgame/sim/frames/FSPManager.h"
#include "fightgame/sim/map/CMap.h"
#include "fightgame/sim/map/CObject.h"
#include "fightgame/sim/map/Registries.h"
#include "fightgame/sim/skills/CLogicMgr.h"
#include "fightgame/sim/stage/FSPRandom.h"
#include "fightgame/sim/stage/PVPStartParam.h"
#include "fightgame/sim/stage/StageHost.h"
#include "fightgame/sim/stage/StageTables.h"
#include "fightgame/sim/stage/StageView.h"
#include "fightgame/sim/waves/GameEventMgr.h"
#include "fightgame/sim/waves/GameShotMgr.h"
#include "fightgame/sim/waves/SpawnMgr.h"

namespace MavoGame {

// What a fight was started with, and which frame it has reached.
struct GameServerContext {
  GameParam param;
  FSPRandom random;
  int32_t currentFrameIndex = 0;  // while the commands of a frame run, still the frame before
  bool isBeignControl = false;

  static void Describe(Engine::TypeInfo<GameServerContext>& type);
};

// The client's switches. A room always plays with these defaults.
struct StageSwitches {
  bool cooldowns = true;
  bool freeMode = true;
  bool cameraUseAnimator = false;  // shoot combat lasts at least 250 ms, not 500
  bool hasEditor = false;          // no placed monsters, and shots neither complete nor end the stage
  bool autoPlay = false;           // read when the local hero enters
};

// What a peer adds to the start record.
struct StageOptions {
  int64_t localActorId = 0;  // none of the players may have it
  GameServerState gameState = GameServerState::None;
  StageSwitches switches = {};
};

// One stage of the fight game, from its start record to its release. It is a function of its tables, its grid, its
// start record and its frames of commands: it owns all its state, knows no clock but its frame number and talks to
// the outside through three ports (StageHost, StageView, ThingView), whose answers never reach that state.
//
//   auto stage = FightStage::Create(StageTables::FromRegistry(), host, StageView::Current());
//   stage->Start(record, {.localActorId = 7});  // asks the host for the scene
//   stage->MapLoaded(staticData, heightData);
//   stage->FixedUpdate();                       // every 63 ms
//
// A stage is solo (room id below 1) or a room. Solo, each fixed step runs one logic frame with the commands that were
// sent since the last. In a room commands go to the frame server and come back to all peers by AddServerFrameMsg.
//
// Peers differ in who is local, so the logic never asks for the local hero. It asks whether a hero is steered (solo the
// local one, in a room each one that is no robot) and for the leader, the first steered one.
class FightStage : public std::enable_shared_from_this<FightStage> {
 public:
  // The ports must last until Release, or until the stage's end when it is not released.
  static std::shared_ptr<FightStage> Create(std::shared_ptr<StageTables> tables, StageHost& host, StageView& view);
  ~FightStage();

  // A stage starts once. False, with an error line, when the map or its scene has no row.
  bool Start(const PVPStartParam& record, const StageOptions& options);
  // Solo, under control at once, without map and heroes.
  void StartSLG();
  // The answer to StageHost::LoadScene; either grid may be empty.
  void MapLoaded(std::span<const uint8_t> staticData = {}, std::span<const uint8_t> heightData = {});
  // Ends the stage, after the frame if one is running: all things leave, views and scene are told to go, and the ports
  // hear no more. Whoever still holds a part of it may go on calling that.
  void Release();
  // At once, or when the running logic frame has ended: for a stop or start that a listener asks for.
  void WhenFrameHasEnded(std::function<void()> work);

  void FixedUpdate();
  void AddServerFrameMsg(const NetMessage& message) { m_executor.AddServerFrameMsg(message); }
  // Solo into the next logic frame, in a room to the host.
  void SendMessage(std::shared_ptr<NetMessage> message);
  void PauseOrResume(bool isPause, bool isForce = false);
  bool IsPause() const { return m_executor.IsPause(); }
  void SetGameState(GameServerState state) { m_options.gameState = state; }  // it counts when the scene has loaded
  void SetSwitches(const StageSwitches& switches);                           // ignored in a room

  // All that decides how the stage goes on: equal on all peers after each logic frame.
  uint64_t StateHash() const;

  // The stage does not listen to the event bus. These are its reactions, for itself and for a host that hands on what a
  // script has raised; the other two are CMap::OnPlayerDead and CMap::OnBossDead.
  void OnEventId(int32_t eventId);
  void OnPlayerAIReScan(int64_t monsterUid);
  void OnMapAreaGuard(bool show, const CThing* area);

  bool IsRunning() const { return m_isRunning; }
  bool IsSolo() const { return m_context.param.id < 1; }
  bool IsLoaded() const { return m_isLoaded; }
  int32_t Frame() const { return m_context.currentFrameIndex; }
  GameServerContext& Context() { return m_context; }
  const StageSwitches& Switches() const { return m_options.switches; }
  const StageTables& Tables() const { return *m_tables; }

  int32_t GetRand(int32_t min, int32_t max) { return m_rand.Below(min, max); }
  void SetRandSeed(int32_t seed) { m_rand.SetSeed(seed); }
  Engine::Random& ClientRand() { return m_clientRand; }  // for what may differ between peers

  bool HasMap() const { return m_isRunning && m_map.GetSceneId() != CMap::kNoScene; }
  CMap& Map() { return m_map; }
  PlayerRegistry& Players() { return m_players; }
  MonsterRegistry& Monsters() { return m_monsters; }
  MapAreaRegistry& Areas() { return m_areas; }
  SkillObjectRegistry& SkillObjects() { return m_skillObjects; }
  GameShotMgr& Shots() { return m_shots; }
  GameEventMgr& Events() { return m_events; }
  SpawnMgr& Spawners() { return m_spawners; }
  TablSelect& TargetSelection() { return m_targetSelection; }
  CLogicMgr& Logics() { return m_logics; }
  FSPManager& Executor() { return m_executor; }
  CFrameTimeMgr& Timers() { return m_timers; }  // they advance 126 ms in a logic frame

  // The registries by class id.
  void AddThing(CThing& thing);
  void RemoveThing(int32_t classId, int64_t uid);
  CThing* GetThing(int32_t classId, int64_t uid) const;
  CCreature* GetCreature(int32_t classId, int64_t uid) const;
  CCreature* GetCreature(int64_t uid) const;  // a hero before a monster
  void CleanUpThings();

  // The rest is for the parts of the stage.

  // A thing in the arena: it lasts as long as the stage.
  template <class Thing, class... Arguments>
  Thing& Make(Arguments... arguments) {
    const auto thing = std::make_shared<Thing>(*this, arguments...);
    m_arena.push_back(thing);
    return *thing;
  }

  // A call through a port. An error behind it is logged, and gives the default of the result.
  template <class Port, class Result, class... Parameters, class... Arguments>
  Result Tell(Result (Port::*method)(Parameters...), Arguments&&... arguments) {
    const auto call = [&] { return (std::get<Port*>(m_ports)->*method)(std::forward<Arguments>(arguments)...); };
    if constexpr (std::is_void_v<Result>) {
      Engine::Guarded(call);
    } else {
      return Engine::Guarded(Result(), call);
    }
  }
  void Raise(FG_GameEvent event, const Engine::Value& parameter = {}) {
    Tell(&StageHost::RaiseEvent, event, parameter);
  }

  // Every peer runs the same AIs, so their skills are neither sent nor recorded: they lead the next logic frame.
  void QueueAiSkill(const CCreature& caster, const CmdFspLogicSendSkill& command);
  void BeginControl();
  void RunFrame(int32_t frameIndex, std::span<const std::shared_ptr<NetMessage>> commands);

 private:
  struct AiSkill {
    EThingType casterType;
    int64_t casterId;
    CmdFspLogicSendSkill command;
  };

  FightStage(std::shared_ptr<StageTables> tables, StageHost& host, StageView& view);
  bool Begin(const GameParam& param);
  void CreateHero(const PlayerData& player, const MapListCsvInfo& map);
  void RunAiSkills();
  void StepTimers();
  void ReleaseNow();

  std::shared_ptr<StageTables> m_tables;
  std::tuple<StageHost*, StageView*> m_ports;
  StageOptions m_options;
  GameServerContext m_context;
  FSPRandom m_rand;
  Engine::Random m_clientRand;
  CFrameTimeMgr m_timers;
  CLogicMgr m_logics;

  std::vector<std::shared_ptr<CObject>> m_arena;
  CMap m_map{*this};
  PlayerRegistry m_players{*this};
  MonsterRegistry m_monsters{*this};
  MapAreaRegistry m_areas{*this};
  SkillObjectRegistry m_skillObjects{*this};
  GameShotMgr m_shots{*this};
  GameEventMgr m_events{*this};
  SpawnMgr m_spawners{*this};
  TablSelect m_targetSelection{*this};
  FSPManager m_executor{*this};

  std::vector<AiSkill> m_aiSkills;
  std::vector<std::function<void()>> m_afterFrame;
  bool m_hasStarted = false, m_isRunning = false, m_isLoaded = false, m_isInFrame = false;
};

}  // namespace MavoGame
