/*
 * Takes a fight from its start record to its teardown. Begin stores the record, seeds the
 * generators and starts the executor; Start then creates the heroes and asks for the scene, and
 * MapLoaded leads to BeginControl. Until control begins, RunFrame runs commands but steps neither
 * timers nor map. Work that would tear the stage down inside a frame waits in m_afterFrame,
 * guarded by m_isInFrame. Calls to host and view go through Tell, so an error behind a port cannot
 * break the logic.
 */
#include "fightgame/sim/stage/FightStage.h"

#include <algorithm>
#include <utility>

#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"
#include "fightgame/sim/ai/CAiMasterPlayer.h"
#include "fightgame/sim/ai/CAiPlayer.h"
#include "fightgame/sim/creatures/CMasterPlayer.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/frames/Messages.h"
#include "fightgame/sim/map/CAlgo.h"
#include "fightgame/sim/map/CMapAreaObj.h"
#include "fightgame/sim/skills/SkillObjects.h"

namespace MavoGame {

// Works only once Create has put the stage into a shared_ptr. A part's constructor runs earlier
// than that, and the call would throw std::bad_weak_ptr there.
std::shared_ptr<FightStage> StagePart::SharedStage() const {
  return m_stage.shared_from_this();
}

std::shared_ptr<FightStage> FightStage::Create(std::shared_ptr<StageTables> tables, StageHost& host, StageView& view) {
  return std::shared_ptr<FightStage>(new FightStage(std::move(tables), host, view));
}

// The seed of m_clientRand comes from a shared generator outside the stage, so it may differ
// between peers, and StateHash leaves it out. Nothing that the hash covers may depend on it.
FightStage::FightStage(std::shared_ptr<StageTables> tables, StageHost& host, StageView& view)
    : m_tables(std::move(tables)), m_ports(&host, &view), m_clientRand(Engine::Random::Shared().Below(0, INT32_MAX)) {
  m_tables->BuildIndexes();
}

FightStage::~FightStage() = default;

bool FightStage::Start(const PVPStartParam& record, const StageOptions& options) {
  // The host may drop its share of the stage during a call; this one keeps the stage alive until
  // the function returns.
  const auto self = shared_from_this();
  if (!Begin(record.gameParam)) return false;
  m_options = options;
  // IsSolo reads the room id that Begin has just stored, so this cannot move above Begin.
  if (!IsSolo()) m_options.switches = {};

  const auto map = FindRecord(&m_tables->maps, record.gameParam.mapId);
  if (!map) {
    Engine::ReportMistake(Engine::Format("场景配置找不到！sceneId:{0}", record.gameParam.mapId));
    // A failed start uses the stage up: m_hasStarted stays set, so another try needs a new stage.
    return false;
  }
  m_map.Init(map->m_MapId, record.gameParam.bAidifficult);
  // The smaller of the two counts wins: a playerCount of 5 with 3 entries creates 3 heroes, and a
  // negative one creates none.
  const int64_t count = std::min<int64_t>(record.playerCount, std::ssize(record.players));
  for (int64_t index = 0; index < count; ++index) CreateHero(record.players[index], *map);

  const std::optional<SceneRequest> scene = m_map.CreateScene();
  if (!scene) return false;
  // Set before the request, because a host may answer LoadScene at once, and MapLoaded ignores a
  // stage that is not running.
  m_isRunning = true;
  Tell(&StageHost::LoadScene, *scene);
  return true;
}

void FightStage::StartSLG() {
  if (!Begin({})) return;
  // Replaces the seed of the empty record. Control is switched on directly, as BeginControl
  // insists on a loaded map.
  m_context.random.SetSeed(1);
  SetRandSeed(1);
  m_context.isBeignControl = m_isRunning = true;
}

bool FightStage::Begin(const GameParam& param) {
  if (std::exchange(m_hasStarted, true)) {
    Engine::Log::Warning(Engine::Format("[{0}]GameManager::Start::IsRunning When Start -> Return", Frame()));
    return false;
  }
  m_context.param = param;
  // Both generators get the same seed but keep separate states, so draws from one do not shift the
  // numbers of the other.
  m_context.random.SetSeed(param.randSeed);
  SetRandSeed(param.randSeed);
  m_executor.Start(IsSolo());
  return true;
}

void FightStage::CreateHero(const PlayerData& player, const MapListCsvInfo& map) {
  const HeroCsvData* row = m_tables->Hero(player.occ);
  // Here and in commands, players above 2,147,483,647 have negative numbers. A server may name them by its own.
  const auto id = static_cast<int32_t>(player.userId);
  // A player with an unknown hero or an id already in use is logged and skipped; the others still
  // enter.
  if (!row || m_players.Get(id)) {
    const std::string why = row ? "its id is taken" : Engine::Format("there is no hero {0}", player.occ);
    Engine::Log::Error(Engine::Format("Player {0} is left out of the stage: {1}.", player.userId, why));
    return;
  }
  // The comparison uses the narrowed id: for user 3,000,000,000 localActorId has to be
  // -1,294,967,296.
  const bool isLocal = id == m_options.localActorId;
  CPlayer& hero = isLocal ? *m_players.CreateMaster(id) : *m_players.Create(id);
  hero.SetSteered(IsSolo() ? isLocal : !player.bRobot);
  hero.SetLevel(player.curLevel);
  hero.SetRobot(player.bRobot);
  hero.SetStarNum(player.starNum);
  hero.InitPropNum(CREATURE_PROPID_OCCUPATION, player.occ);
  hero.InitPropNum(CREATURE_PROPID_INDEX, player.mIndex);
  hero.InitPropNum(CREATURE_PROPID_ACTORID, id);
  hero.InitPropNum(CREATURE_PROPID_REALCAMP, 1);
  hero.SetName(player.GetName());
  hero.SetPlayerHeadIcon(player.nHeadIconID);
  hero.SetTauntRatio(row->TauntRatio);
  hero.SetSkillLv(player.skillLv);
  AddThing(hero);

  const Vector2d facing = CAlgo::DirOfAngle(map.m_createDir);
  hero.m_iniPos = Vector2d(map.m_createPos);
  // The leader stands on the map's creation point. Any other hero is shifted from it by its row's
  // FollowPos1, turned to the creation direction.
  if (&hero != m_players.GetLeader()) hero.m_iniPos.Add(CAlgo::TurnOffset(row->FollowPos1, facing));
  hero.Place(hero.m_iniPos, facing);
}

void FightStage::MapLoaded(std::span<const uint8_t> staticData, std::span<const uint8_t> heightData) {
  // HasMap is asked first, so an answer that comes too early does not use up m_isLoaded. A second
  // answer is ignored.
  if (!HasMap() || std::exchange(m_isLoaded, true)) return;
  const auto self = shared_from_this();
  // Peers finish loading in different frames, so what is placed now counts as made in frame 0.
  const int32_t frame = std::exchange(m_context.currentFrameIndex, 0);
  m_map.MapLoaded(staticData, heightData);
  m_context.currentFrameIndex = frame;

  if (m_options.gameState > GameServerState::RoundBegin) return;
  if (IsSolo()) {
    BeginControl();
  } else {
    // Peers load at different speeds, so in a room loading only sends a message; control has to
    // begin within the common frames.
    SendMessage(std::make_shared<FspControlStart>());
  }
}

void FightStage::BeginControl() {
  // The exchange stands last: a call before the map has loaded leaves the flag alone, and a later
  // one still works. InitCombat runs once at most.
  if (!m_isRunning || !m_isLoaded || std::exchange(m_context.isBeignControl, true)) return;
  m_map.InitCombat();
  if (!IsSolo()) m_shots.PlayShotWithIndex(0);
  Tell(&StageHost::OnControlStart);
}

void FightStage::Release() {
  WhenFrameHasEnded([this] { ReleaseNow(); });
}

void FightStage::ReleaseNow() {
  const auto self = shared_from_this();
  // Must be read before m_isRunning is cleared, since HasMap is false from then on.
  const bool hadScene = HasMap();
  m_isRunning = false;
  m_executor.Stop();
  m_map.Destroy();
  CleanUpThings();
  if (hadScene) Tell(&StageHost::ReleaseScene);

  static StageHost noHost;
  m_ports = {&noHost, &StageView::None()};
  m_context.currentFrameIndex = 0;
  m_aiSkills.clear();
  // Views and callbacks may hold a share of the stage, and would keep it for ever.
  m_timers.ClearAllEvents();
  m_shots.Destroy();
  m_spawners.Destroy();
  // The things are detached but stay in the arena, so references from Make remain valid until the
  // stage itself is destroyed.
  for (const std::shared_ptr<CObject>& thing : m_arena) thing->Detach();
}

void FightStage::WhenFrameHasEnded(std::function<void()> work) {
  if (m_isInFrame) {
    m_afterFrame.push_back(std::move(work));
  } else {
    work();
  }
}

void FightStage::FixedUpdate() {
  if (!m_isRunning || m_isInFrame) return;
  const auto self = shared_from_this();
  // In a solo pause the timers still advance, by one step instead of the two of a logic frame.
  // StepTimers catches errors, so the hold on the result is lifted in any case.
  if (IsSolo() && IsPause()) {
    m_map.HoldResult(true);
    StepTimers();
    m_map.HoldResult(false);
  }
  m_executor.FixedUpdate();
}

void FightStage::RunFrame(int32_t frameIndex, std::span<const std::shared_ptr<NetMessage>> commands) {
  m_isInFrame = true;
  if (m_context.isBeignControl) {
    StepTimers();
    StepTimers();
  }
  // Whatever happens, the frame has to end: a stop may be waiting for that.
  Engine::Guarded([&] {
    RunAiSkills();
    for (const std::shared_ptr<NetMessage>& command : commands) {
      // Each command has its own guard, so one that fails does not take the rest of the frame's
      // commands with it.
      Engine::Guarded([&] { command->OnRecv(*std::get<StageHost*>(m_ports), this); });
    }
    m_context.currentFrameIndex = frameIndex;
    // Asked again after the commands: if one of them has just begun control, the map steps in this
    // very frame, while the timers first move in the next.
    if (m_context.isBeignControl && HasMap()) m_map.EnterFrame(frameIndex);
  });
  Tell(&StageHost::OnFrameDone, frameIndex);
  // Cleared before the postponed work runs, so that a Release called from there acts at once. The
  // list is swapped out first and cannot change while it is walked.
  m_isInFrame = false;
  for (const std::function<void()>& work : std::exchange(m_afterFrame, {})) Engine::Guarded(work);
}

void FightStage::StepTimers() {
  Engine::Guarded([this] { m_timers.Step(); });
}

// Keeps class and uid instead of a pointer, because the caster may have left the stage by the next
// logic frame. RunAiSkills then drops the skill.
void FightStage::QueueAiSkill(const CCreature& caster, const CmdFspLogicSendSkill& command) {
  m_aiSkills.push_back({caster.GetClassId(), caster.GetUid(), command});
}

void FightStage::RunAiSkills() {
  // The list is emptied first, so a skill queued while these run waits for the following frame.
  for (const AiSkill& skill : std::exchange(m_aiSkills, {})) {
    if (CCreature* caster = GetCreature(skill.casterType, skill.casterId)) caster->PushCommand(skill.command);
  }
}

void FightStage::SendMessage(std::shared_ptr<NetMessage> message) {
  if (!message || !m_isRunning) return;
  // Even solo, the game result goes to the host; it is the one message that does not return
  // through the executor.
  if (IsSolo() && message->GetMsgId() != FspGameResult::kId) {
    m_executor.SendFSPLocal(std::move(message));
  } else {
    Tell(&StageHost::SendMessage, std::move(message));
  }
}

void FightStage::PauseOrResume(bool isPause, bool isForce) {
  m_executor.PauseOrResume(isPause);
  // Only a forced pause stops time: (true, true) gives 0, while (true, false) and (false, true)
  // give 1.
  Tell(&StageHost::SetTimeScale, isPause && isForce ? 0.0f : 1.0f);
  Raise(FG_GameEvent::PauseGame, isPause);
}

void FightStage::SetSwitches(const StageSwitches& switches) {
  if (IsSolo()) m_options.switches = switches;
}

void FightStage::OnEventId(int32_t eventId) {
  const CMasterPlayer* master = m_players.GetMaster();
  if (IsSolo() && master && master->GetAiMaster()) master->GetAiMaster()->ListenEvent(eventId);
}

void FightStage::OnPlayerAIReScan(int64_t monsterUid) {
  // The focus is one player's choice and no command, so in a room it may only move that player's aim.
  if (!IsSolo()) {
    if (CMasterPlayer* master = m_players.GetMaster()) master->ForgetAim(true);
    return;
  }
  for (const auto& [uid, hero] : m_players.All()) {
    if (hero->GetAiPlayer()) hero->GetAiPlayer()->ForceChangeEnemy(monsterUid);
    if (hero->GetAiMaster()) hero->GetAiMaster()->ForceChangeEnemy(monsterUid);
  }
}

void FightStage::OnMapAreaGuard(bool show, const CThing* area) {
  CMasterPlayer* master = m_players.GetMaster();
  if (master && master->IsOnMap()) master->OnMapAreaGuardEvent(show, area);
}

void FightStage::AddThing(CThing& thing) {
  const int64_t uid = thing.GetUid();
  // The casts trust the class id, so a thing must report the class that matches its real type.
  // Classes without a registry, such as barriers, are ignored.
  switch (thing.GetClassId()) {
    case THINGCLASS_ACTOR:
      return m_players.Add(uid, static_cast<CPlayer&>(thing));
    case THINGCLASS_MONSTER:
      return m_monsters.Add(uid, static_cast<CMonster&>(thing));
    case THINGCLASS_Skill:
      return m_skillObjects.Add(uid, static_cast<CSkillObjectBase&>(thing));
    case THINGCLASS_MAPAREA:
      return m_areas.Add(uid, static_cast<CMapAreaObj&>(thing));
    default:
      return;
  }
}

void FightStage::RemoveThing(int32_t classId, int64_t uid) {
  if (classId == THINGCLASS_ACTOR) m_players.Remove(uid);
  if (classId == THINGCLASS_MONSTER) m_monsters.Remove(uid);
  if (classId == THINGCLASS_Skill) m_skillObjects.Remove(uid);
  if (classId == THINGCLASS_MAPAREA) m_areas.Remove(uid);
}

CThing* FightStage::GetThing(int32_t classId, int64_t uid) const {
  if (classId == THINGCLASS_Skill) return m_skillObjects.Get(uid);
  if (classId == THINGCLASS_MAPAREA) return m_areas.Get(uid);
  return GetCreature(classId, uid);
}

CCreature* FightStage::GetCreature(int32_t classId, int64_t uid) const {
  if (classId == THINGCLASS_ACTOR) return m_players.Get(uid);
  return classId == THINGCLASS_MONSTER ? m_monsters.Get(uid) : nullptr;
}

// Uids are unique only within a class: if hero 7 and monster 7 both exist, this finds the hero.
// Pass the class id to reach the monster.
CCreature* FightStage::GetCreature(int64_t uid) const {
  CCreature* hero = m_players.Get(uid);
  return hero ? hero : m_monsters.Get(uid);
}

void FightStage::CleanUpThings() {
  m_players.CleanUp();
  m_monsters.CleanUp();
  m_areas.CleanUp();
  m_skillObjects.CleanUp();
}

// New state that influences later frames has to be added here, or peers could drift apart
// unnoticed.
uint64_t FightStage::StateHash() const {
  Hash hash;
  hash.Add(Frame(), m_context.isBeignControl, m_context.random.GetSeed(), m_rand.GetSeed());
  // Until control begins, the rest depends on how far this peer has loaded.
  if (!m_context.isBeignControl) return hash.Result();

  for (const auto& [id, timer] : m_timers.Events()) hash.Add(timer->curTime, timer->maxTime, timer->isPause);
  for (const auto& [casterType, casterId, command] : m_aiSkills) {
    hash.Add(casterType, casterId, command.skillId, command.targetId, command.m_targetPos, command.m_dirPos);
  }
  // The last uids count too: peers with the same things but different counters would name the next
  // one differently.
  hash.Add(m_monsters.LastUid(), m_skillObjects.LastUid());
  m_shots.AddTo(hash);
  m_spawners.AddTo(hash);
  m_map.AddTo(hash);
  return hash.Result();
}

}  // namespace MavoGame
