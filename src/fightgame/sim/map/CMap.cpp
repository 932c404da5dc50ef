/*
 * Holds the objects and the ground of one map, steps them frame by frame and brings the fight to
 * its result. Init names the map, CreateScene tells what to load, MapLoaded fills the grids and
 * lets heroes and monsters enter, and InitCombat starts the fight. Objects that enter wait in
 * m_addCacheObject until JoinNewObjects moves them to the lists by class, which EnterFrame walks.
 * Questions about movement combine the static grid with the listed barriers. m_phase sees to it
 * that the end of the fight is handled once.
 */
#include "fightgame/sim/map/CMap.h"

#include "base/containers/JGameStream.h"
#include "base/runtime/GameMistakes.h"
#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"
#include "fightgame/sim/ai/CAiMasterPlayer.h"
#include "fightgame/sim/creatures/CMasterPlayer.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/map/CMapAreaObj.h"
#include "fightgame/sim/skills/CImpact.h"
#include "fightgame/sim/skills/Scanners.h"
#include "fightgame/sim/skills/SkillObjects.h"
#include "fightgame/sim/stage/FightStage.h"
#include "fightgame/sim/stage/SpecialCases.h"

namespace MavoGame {
namespace {

constexpr int64_t kBarrierReach = FixedMath::Create(40);  // barriers farther away are not tested
// Bounds the search of FindEmptyPosFor: ring n has 8 * n points, so 64 rings make 16640 places.
constexpr int32_t kRingCount = 64;
constexpr int32_t kHitActionMs = 600;
constexpr int32_t kGameOverDelayMs = 2000;

std::shared_ptr<CObject> SharedObject(CObject& obj) {
  // The object must already be owned by a shared_ptr; otherwise shared_from_this throws.
  return std::static_pointer_cast<CObject>(obj.shared_from_this());
}

template <class Grid>
void LoadGrid(Grid& grid, std::span<const uint8_t> bytes) {
  // Without data the grid stays as it is.
  if (bytes.empty()) return;
  JGameStream stream(Engine::Bytes(bytes.begin(), bytes.end()));
  grid.Load(stream);
}

// A point of the square ring at this distance: first the four half sides that begin on an axis, then the four that
// begin in a corner.
Vector2d RingOffset(int32_t ring, int32_t index) {
  // The ring must be at least 1 and the index below 8 * ring. For ring 2, index 5 gives along 1
  // and halfSide 2, so (1, 2) is turned twice to (-1, -2); index 9 gives halfSide 4 and (2, 1)
  // without a turn. Each half side leaves out its far end, where another one begins, so no point
  // comes twice.
  const int32_t along = index % ring, halfSide = index / ring;
  Vector2d offset = halfSide < 4 ? Vector2d(along, ring) : Vector2d(ring, ring - along);
  for (int32_t quarter = 0; quarter < halfSide % 4; ++quarter) offset.RotateRight();
  return offset;
}

}  // namespace

void CMap::Init(int32_t mapId, int32_t difficulty) {
  m_sceneId = mapId;
  m_NormalId = difficulty;
}

std::optional<SceneRequest> CMap::CreateScene() {
  const StageTables& tables = m_stage.Tables();
  const auto row = FindRecord(&tables.maps, m_sceneId);
  if (!row) {
    Engine::Log::Write(Engine::LogType::Log, Engine::Format("找不到场景的配置:{0}", m_sceneId),
                       Engine::kContentMistake);
    // Without a row for the map, or without its scene below, there is no request, and the caller
    // has nothing to load.
    return std::nullopt;
  }
  _isMasterLockHP = row->isMasterLockHP;
  _isMasterCanMoveShoot = row->MasterCanMoveShoot;
  if (!tables.scenes.GetSceneInfo(row->m_CId)) {
    Engine::Log::Error("加載場景失敗");
    return std::nullopt;
  }
  SceneRequest request;
  request.sceneId = row->m_CId;
  for (const auto& [uid, hero] : m_stage.Players().All()) request.heroIds.push_back(hero->GetHeroID());
  // One id for each placement, so a monster that is placed three times is listed three times.
  for (const CSVSceneMon* placed : StageTables::Rows(tables.placements.GetMonListFromSceneID(m_sceneId))) {
    request.monsterIds.push_back(placed->nMonsterID);
  }
  return request;
}

void CMap::MapLoaded(std::span<const uint8_t> staticData, std::span<const uint8_t> heightData) {
  LoadGrid(m_StaticBlock, staticData);
  LoadGrid(m_heightBlock, heightData);
  for (const auto& [uid, hero] : m_stage.Players().All()) Enter(*hero);
  // With the editor only the heroes enter; the monsters of the table are left out.
  if (m_stage.Switches().hasEditor) return;
  for (const CSVSceneMon* placed : StageTables::Rows(m_stage.Tables().placements.GetMonListFromSceneID(m_sceneId))) {
    CreateMonster(placed->nMonsterID, Vector2d(placed->pos), Engine::ToInteger(placed->fDir), placed->BornAnimId, {},
                  placed->len, placed->width);
  }
}

void CMap::InitCombat() {
  for (const MapAreaCsvData* area : StageTables::Rows(m_stage.Tables().areas.m_Data.Find(m_sceneId))) {
    CreateCMapAreaObj(area->Id);
  }
  GameShotMgr& shots = m_stage.Shots();
  shots.Init(m_sceneId);
  shots.SetDefaultShots();
  if (m_stage.Switches().hasEditor) {
    // With the editor no handler is set here, so the end of the shots does not lead to
    // OnAllShotOver.
    shots.SetIsCheckCondition(false);
  } else {
    shots.SetAllShotOverHandler([this](int32_t) { OnAllShotOver(); });
  }
  // Deaths before this point do not end the fight, since OnPlayerDead and OnBossDead act only in
  // this phase.
  m_phase = Phase::Fighting;
  InitCampInfo();
}

void CMap::InitCampInfo() {
  for (const auto& [uid, shared] : m_stage.Players().All()) {
    CPlayer& hero = *shared;
    hero.SetPublicPropList();
    // Comes before the camp ids are read below, so that each hero is filed under his updated camp.
    hero.UpdateCamp();
    hero.EnableCreatureLogic(true);
    m_mapCombatCampPlayerDict[hero.getCampId()].push_back(&hero);
    if (hero.IsMaster()) m_masterCombatCamp = hero.getCampId();
  }
}

bool CMap::Enter(CObject& obj) {
  if (!IsOnSameStage(obj)) return false;
  // An object that is on the map already is not queued a second time.
  if (obj.IsOnMap()) return true;
  const std::shared_ptr<CObject> shared = SharedObject(obj);
  if (!obj.CreateRenderInterface()) return false;
  obj.EnterScene();
  // The object is only queued, so the lists do not grow while EnterFrame walks them. GetObjList
  // does not show it until the next JoinNewObjects.
  m_addCacheObject.push_back(shared);
  return true;
}

bool CMap::Leave(CObject* obj) {
  if (!obj || !IsOnSameStage(*obj)) return false;
  // Keeps the object alive to the end of the method, even if the list held the last other
  // reference.
  const std::shared_ptr<CObject> shared = SharedObject(*obj);
  Objects& list = m_dicThings[obj->GetClassId()];
  const std::shared_ptr<CObject>* listed = list.Find(obj->GetUid());
  // Compares the objects and not just the uids: while a newcomer waits in the queue, the list may
  // hold another object with its uid, which must stay.
  if (listed && *listed == shared) {
    list.Remove(obj->GetUid());
  } else {
    std::erase(m_addCacheObject, shared);
  }
  if (obj->IsOnMap()) obj->LeaveScene();
  return true;
}

const CMap::Objects& CMap::GetObjList(int32_t objType) const {
  // A class out of range gets the list of THINGCLASS_NONE and does not index past the array.
  return m_dicThings[objType > THINGCLASS_NONE && objType < THINGCLASS_MAX ? objType : THINGCLASS_NONE];
}

void CMap::JoinNewObjects() {
  // The queue is emptied before the walk, so whatever enters meanwhile goes into a fresh queue and
  // waits for the next call.
  for (const std::shared_ptr<CObject>& obj : std::exchange(m_addCacheObject, {})) {
    Objects& list = m_dicThings[obj->GetClassId()];
    // The one that it replaces must not stay behind in its zone.
    if (const std::shared_ptr<CObject>* earlier = list.Find(obj->GetUid())) {
      Leave(earlier->get());
      m_stage.AddThing(*obj);
    }
    list.Set(obj->GetUid(), obj);
  }
}

void CMap::EnterFrame(int32_t frameIndex) {
  // What entered since the last frame takes its first step now; what enters during this frame's
  // steps waits for the next.
  JoinNewObjects();
  std::vector<std::shared_ptr<CObject>> finished;
  for (const Objects& list : m_dicThings) {
    for (const auto& entry : list) {
      // A listener may take the object off the map in the middle of its step.
      std::shared_ptr<CObject> obj = entry.value;
      if (!obj->EnterFrame(frameIndex)) finished.push_back(std::move(obj));
    }
  }
  // Finished objects leave only after all lists were walked, so the others can still find them in
  // this frame.
  for (const std::shared_ptr<CObject>& obj : finished) Leave(obj.get());
  // Shots and spawners come last and so work with the state that the objects have reached in this
  // frame.
  m_stage.Shots().Tick();
  m_stage.Spawners().Tick();
}

void CMap::Destroy() {
  // Set first, so that nothing that happens while the objects leave can raise a result any more.
  m_phase = Phase::Over;
  // Brings waiting objects into the lists, so that the one loop below removes them as well.
  JoinNewObjects();
  for (const Objects& list : m_dicThings) {
    for (const std::shared_ptr<CObject>& obj : list.Values()) Leave(obj.get());
  }
  for (int32_t handle : std::exchange(m_effectEntity, {})) DestroyEffect(handle);
}

CMonster* CMap::CreateMonster(int32_t monsterId, Vector2d pos, int32_t dir, int32_t bornAnimId,
                              Engine::Callback<void(CMonster*)> onViewLoad, float len, float width,
                              const SpawnMonsterInfo& info) {
  CMonster& monster = *m_stage.Monsters().Create(monsterId);
  monster.SetPublicPropList();
  monster.Place(pos, CAlgo::DirOfAngle(dir));
  monster.SetBarrierSize(FixedMath::Create(len), FixedMath::Create(width));
  monster.m_DefaultPos = pos;
  monster.m_BornAnimId = bornAnimId;
  monster.LastRandMoveTime = m_stage.Frame();
  monster.onViewLoadEvent = std::move(onViewLoad);
  // Monsters of one spawner share its id as group and as team. NameIfBeyondMap reads the group, so
  // it must be set before that call.
  monster.SpawnGroupId = monster.TeamId = info.SpawnId;
  monster.ShotId = info.ShotId;
  monster.IsSummon = info.IsSummon;
  monster.CanFocus = info.CanFocus;
  monster.PauseAi = info.PauseAi;
  NameIfBeyondMap(monster);
  // Comes after all settings, because Enter creates the render interface and calls EnterScene on
  // the monster.
  Enter(monster);
  return &monster;
}

bool CMap::IsBeyond(Vector2d pos) const {
  return m_StaticBlock.IsBeyond(FixedMath::ToInt(pos.x), FixedMath::ToInt(pos.y));
}

// A wave that waits for its death would never end.
void CMap::NameIfBeyondMap(const CMonster& monster) const {
  // A monster that cannot be killed is not reported, as no wave can wait for its death. The others
  // are reported, but still enter the map.
  if (!IsBeyond(monster.GetPos()) || !monster.IsCanKill()) return;
  const std::string spawner = monster.SpawnGroupId == 0 ? "" : Engine::Format(" of spawner {0}", monster.SpawnGroupId);
  LogMistake("Map", "Stage {0}: the monster {1}{2} appears outside the map, where nobody can reach it.",
             {m_sceneId, monster.GetMonsterID(), spawner});
}

CMonster* CMap::CreateAreaMonster(int32_t monsterId, Vector2d pos, int32_t dir, int32_t depth,
                                  const SpawnMonsterInfo& info) {
  // Overwrites the local pos with the place it found. Without a free place no monster is made and
  // the caller gets null.
  if (!findRandomPos(pos, depth, true)) return nullptr;
  const MonsterCSV* row = m_stage.Tables().Monster(monsterId);
  return CreateMonster(monsterId, pos, dir, 0, {}, row ? row->Length : 0, row ? row->Width : 0, info);
}

CMapAreaObj* CMap::CreateCMapAreaObj(int32_t typeId) {
  CMapAreaObj* area = m_stage.Areas().Create(typeId);
  Enter(*area);
  return area;
}

void CMap::SetPropBarrier(CObject& obj, bool state) {
  // Removing it first keeps each barrier in the list once, even when it is switched on twice. The
  // list shares ownership, so a barrier lives at least until it is switched off.
  std::erase_if(m_listBarrier, [&](const std::shared_ptr<CObject>& barrier) { return barrier.get() == &obj; });
  if (state && IsOnSameStage(obj)) m_listBarrier.push_back(SharedObject(obj));
}

bool CMap::IsCanGo(Vector2d pos) const {
  for (const std::shared_ptr<CObject>& barrier : m_listBarrier) {
    // The cheap distance test spares most calls of IsContain. It measures to the barrier's
    // position, so no barrier may reach farther than 40 from there.
    if (pos.Distance(barrier->GetPos()) <= kBarrierReach && barrier->IsContain(pos)) return false;
  }
  return !m_StaticBlock.Isblock(pos.x, pos.y);
}

// A barrier blocks only when the next position lies in it and the move crosses one of its edges; a
// move inside it that crosses none is let through. The first match in the order of the list
// counts, not the nearest.
std::optional<Vector2d> CMap::FindBlockingEdge(Vector2d move, Vector2d curPos, Vector2d nextPos) const {
  for (const std::shared_ptr<CObject>& barrier : m_listBarrier) {
    if (curPos.Distance(barrier->GetPos()) > kBarrierReach || !barrier->IsContain(nextPos)) continue;
    if (Vector2d edge; barrier->IsCollision(curPos, move, edge)) return edge;
  }
  return std::nullopt;
}

bool CMap::IsCanGo(Vector2d dir, Vector2d curPos, Vector2d nextPos, Vector2d& outDir, int64_t moveDistance) const {
  const std::optional<Vector2d> edge = FindBlockingEdge(dir * moveDistance, curPos, nextPos);
  // The direction to slide has the length of the edge, so it is no unit vector. It is zero when
  // the way is free, and also when only the grid blocks it; a caller that gets false and zero has
  // nothing to slide along.
  outDir = edge ? CAlgo::caclCollisionDirMove(dir * moveDistance, *edge) : Vector2d::zero;
  return !edge && !m_StaticBlock.Isblock(nextPos.x, nextPos.y);
}

bool CMap::IsCanGoBack(Vector2d dir, Vector2d curPos, Vector2d nextPos, Vector2d& outDir, int64_t moveDistance) const {
  const std::optional<Vector2d> edge = FindBlockingEdge(dir * moveDistance, curPos, nextPos);
  // As in IsCanGo, but with the direction that bounces off the edge, which keeps the length of the
  // move.
  outDir = edge ? CAlgo::caclCollisionDir(dir * moveDistance, *edge) : Vector2d::zero;
  return !edge && !m_StaticBlock.Isblock(nextPos.x, nextPos.y);
}

// Tries up to ten places in the square that reaches depth to each side of pos, and changes pos
// only on success.
bool CMap::findRandomPos(Vector2d& pos, int32_t depth, bool fspRandom) {
  const Vector2d corner = pos - Vector2d::one * depth;
  if (depth < 1) {
    Engine::Log::Warning("_depth不能为0, may cause DivideByZeroException");
    depth = 1;
  }
  const auto draw = [&] {
    // The stage's generator advances with each draw, so the number of tries also shifts what later
    // callers draw from it. The client's generator leaves it alone.
    return FixedMath::Create(fspRandom ? m_stage.GetRand(0, 2 * depth) : m_stage.ClientRand().Below(0, 2 * depth));
  };
  for (int attempt = 0; attempt < 10; ++attempt) {
    // x is drawn in a statement of its own because C++ does not fix the order in which arguments
    // are evaluated; two draws in one call could swap x and y between compilers.
    const int64_t x = draw();
    const Vector2d candidate = corner + Vector2d(x, draw());
    if (!IsCanGo(candidate) || LeavesArena(pos, candidate)) continue;
    pos = candidate;
    return true;
  }
  return false;
}

bool CMap::LeavesArena(Vector2d from, Vector2d to) const {
  const auto isOutside = [this](Vector2d pos) {
    return m_StaticBlock.IsOutside(FixedMath::ToInt(pos.x), FixedMath::ToInt(pos.y));
  };
  // Only the step from inside to outside counts, so whoever already stands outside may move there
  // freely.
  return isOutside(to) && !isOutside(from);
}

bool CMap::FindEmptyPos(Vector2d& pos, int32_t depth) const {
  const Vector2d outside(-1, -1);  // from where every place may be reached
  return FindEmptyPosFor(outside, pos, depth);
}

bool CMap::FindEmptyPosFor(Vector2d from, Vector2d& pos, int32_t depth) const {
  const auto isFree = [&](Vector2d place) { return IsCanGo(place) && !LeavesArena(from, place); };
  if (isFree(pos)) return true;
  // Goes outward, so the nearest rings are tried first. The ring stays below depth: a depth of 3
  // tries 8 + 16 = 24 places around pos, and a depth of 1 only pos itself. On failure pos is
  // unchanged.
  for (int32_t ring = 1; ring < depth && ring <= kRingCount; ++ring) {
    for (int32_t index = 0; index < 8 * ring; ++index) {
      const Vector2d candidate = pos + RingOffset(ring, index);
      if (!isFree(candidate)) continue;
      pos = candidate;
      return true;
    }
  }
  return false;
}

CZone* CMap::GetZone(int32_t zoneId) {
  if (zoneId >= 0 && zoneId < ZoneGrid::kCount) return &m_zones[zoneId];
  Engine::Log::Info(Engine::Format("超出范围的zoneId：{0}", zoneId));
  return nullptr;
}

CCreature* CMap::ScanEnemy(CCreature& me, int64_t radius) {
  return Scan(*this, TScanEnemy{.me = &me, .radius = radius});
}

void CMap::RegisterBeSkillEvent(CSkillObjectBase* skillObject, CCreature& receiver) {
  if (receiver.IsMaster()) m_stage.Tell(&StageView::SetFirstJoyStick);
  OnBeSkillEvent(skillObject, receiver);
}

void CMap::OnBeSkillEvent(CSkillObjectBase* skillObject, CCreature& receiver) {
  if (!skillObject) return;
  // Receivers of camp 0 are neither stopped nor hit.
  if (receiver.getCampId() != 0) {
    if (!receiver.IsPlayer() && !receiver.IsBoss() && !receiver.IsCanDestroyPoliceCar()) {
      receiver.SetActionTime(kHitActionMs);
      receiver.DoStop();
    }
    // Separate from the stop above: an unbreakable receiver may be stopped, but is not hit.
    if (!receiver.isUnbreakable()) skillObject->BeHit(receiver);
  }
  if (receiver.IsMaster()) m_stage.Tell(&StageView::ShowWarning, true);
}

bool CMap::RegisterImpactEvent(CCreature& receiver, CCreature* sender, CImpact& impact) {
  if (!impact.GetLogic()) return false;
  // The caster and the player's mark are set first, so that the receiver registers a complete
  // impact.
  if (sender) impact.SetCaster(*sender);
  if (sender && sender->IsPlayer()) impact.MarkCreateByPlayerFlag();
  receiver.ImpactRegisterImpact(impact);
  return true;
}

void CMap::OnPlayerDead() {
  if (m_phase != Phase::Fighting || m_stage.Players().IsAnyAlive()) return;
  // Must be set before the jump, because OnAllShotOver passes it on as the result.
  IsWinGame = false;
  m_stage.Shots().JumpToEnd();
}

void CMap::OnBossDead() {
  if (m_phase != Phase::Fighting) return;
  // Clearing the spawners can bring this method about again; in this phase such a call returns at
  // the check above.
  m_phase = Phase::Clearing;  // more bosses may die in it
  m_stage.Spawners().ClearData();
  // Goes back only if nothing has ended the fight meanwhile, as Over must stay.
  if (m_phase == Phase::Clearing) m_phase = Phase::Fighting;
  m_stage.Shots().JumpToEnd();
}

void CMap::OnAllShotOver() {
  // Sets the phase and tells the earlier one in one step, so a second call returns without raising
  // a second result.
  if (std::exchange(m_phase, Phase::Over) == Phase::Over) return;
  m_stage.Spawners().ClearAllGrounp();
  const auto raiseGameOver = [this] { m_stage.Raise(FG_GameEvent::GameOver, IsWinGame); };
  // On this map the result is raised at once; elsewhere it waits 2000 ms in a timer that
  // HoldResult can pause. IsWinGame is read when it is raised, not when the timer starts.
  if (m_sceneId == SpecialCases::kOpeningMap) return raiseGameOver();

  const CMasterPlayer* master = m_stage.Players().GetMaster();
  if (master && !master->IsDie() && master->GetAiMaster()) master->GetAiMaster()->IsAiMode = false;
  m_stage.Players().PausePlayerAi(true);
  m_resultTimer = m_stage.Timers().RegisterEvent(kGameOverDelayMs, raiseGameOver);
}

void CMap::HoldResult(bool isHeld) {
  if (const auto timer = m_stage.Timers().GetEventData(m_resultTimer)) timer->isPause = isHeld;
}

void CMap::AddEffectLst(int32_t handle) {
  if (handle != 0) m_effectEntity.push_back(handle);
}

void CMap::DestroyEffect(int32_t& handle) {
  // Sets the caller's handle to 0, so a second call for it does nothing.
  if (handle != 0) m_stage.Tell(&StageView::DestroyEffect, std::exchange(handle, 0));
}

void CMap::AddTo(Hash& hash) const {
  hash.Add(m_phase, IsWinGame, m_addCacheObject.size());
  // The order of the barriers is part of the state, because FindBlockingEdge takes the first that
  // matches.
  for (const std::shared_ptr<CObject>& barrier : m_listBarrier) hash.Add(barrier->GetClassId(), barrier->GetUid());
  // Each object has a hash of its own, so that the processor can work on several at once.
  const auto addObject = [&hash](const CObject& obj) {
    Hash own;
    obj.AddTo(own);
    hash.Add(own.Result());
  };
  for (const Objects& list : m_dicThings) {
    for (const auto& [uid, obj] : list) addObject(*obj);
  }
  // Waiting objects are in no list yet, so they are added separately.
  for (const std::shared_ptr<CObject>& obj : m_addCacheObject) addObject(*obj);
}

}  // namespace MavoGame
