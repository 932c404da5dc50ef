/*
 * Brings monsters onto the map, singly or in groups that spread them over time. A group is
 * created, kept under its shot and started; its timer lets it begin after SpawnDelay, and Tick
 * then updates it until its number is reached. Finished groups are queued and leave at the next
 * Tick. Completion callbacks may add or remove groups, so loops run over copies and shared
 * pointers keep a group alive while its own code runs.
 */
#include "fightgame/sim/waves/SpawnMgr.h"

#include <algorithm>

#include "base/runtime/FightDebuger.h"
#include "base/runtime/GameMistakes.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

constexpr int32_t kPoliceCarSpawn = 1, kLastSpawnType = 3;
constexpr int32_t kSpawnAreaDepth = 3;
constexpr float kSpawnedBarrierSize = 2;

}  // namespace

// Copies the row's values, so SpawnGroupByPos can give the group another place without touching
// the table.
SpawnGroup::SpawnGroup(FightStage& stage, const MonsterSpawnerCSV& row, const SpawnMonsterGroupInfo& info,
                       Engine::Callback<void(int32_t)> onComplete)
    : StagePart(stage),
      Id(row.Id),
      SerialEventId(info.SerialEventId),
      ShotId(info.ShotId),
      StageId(info.StageId),
      EntityDataId(row.MonsterId),
      EntityNumber(row.MonsterNumber),
      SpawnDelay(row.SpawnDelay),
      SpawnInterval(row.SpawnInterval),
      SpawnType(row.SpawnType),
      RefreshPos(row.RefreshPos),
      Dir(row.Dir),
      IsSingle(row.IsSingle),
      PauseAI(row.IsPauseAi),
      OnComplete(std::move(onComplete)) {
  if (const MonsterCSV* monster = stage.Tables().Monster(row.MonsterId)) CampType = monster->lCamp;
}

void SpawnGroup::Start() {
  isStart = RemainSpawnNumber() < 1;
  if (isStart) return Finish();
  // Below zero already, so the first Update after the delay can spawn.
  curTime = -1;
  // The weak pointer lets a group that is removed during its delay go; the timer then does
  // nothing.
  m_stage.Timers().RegisterEvent(SpawnDelay, [weak = weak_from_this()] {
    if (const auto group = weak.lock()) group->isStart = true;
  });
}

void SpawnGroup::Update() {
  if (!isStart || m_isRemoved) return;
  // Comes before the interval, so a group ends on the Update after its last monster instead of
  // waiting once more.
  if (RemainSpawnNumber() < 1) return Finish();
  curTime -= kFrameMs;
  // An interval of two frames goes 1, 0, -1 and spawns on the third Update. While IsCanSpawn says
  // no, the time keeps falling, so the monster comes on the first Update that allows it.
  if (curTime >= 0 || !IsCanSpawn()) return;
  const SpawnMonsterInfo info{.SpawnId = Id, .StageId = StageId, .ShotId = ShotId, .PauseAi = PauseAI};
  if (CMonster* monster = m_stage.Spawners().SpawnMonsterByType(info, SpawnType, RefreshPos, Dir)) {
    monster->SetPropNum(CREATURE_PROPID_REALCAMP, CampType);
  }
  // Counts a failed spawn too; otherwise a group with a faulty row would try again forever.
  ++SpawnNumber;
  curTime = SpawnInterval;
}

// A group with IsSingle waits until no monster of its group id is left before it sends the next.
bool SpawnGroup::IsCanSpawn() const {
  return !IsSingle || !m_stage.Monsters().IsExistMonsterByGroupId(Id);
}

void SpawnGroup::Finish() {
  m_stage.Spawners().AddDeleteGroup(*this);
  ReportCompletion();
}

void SpawnGroup::ReportCompletion() {
  // Takes the callback out before calling it, so it runs once even though Finish and then
  // DestoryGroup both come here.
  Engine::Guarded([this] { std::exchange(OnComplete, nullptr)(SerialEventId); });
}

const MonsterSpawnerCSV* SpawnMgr::RowOrLog(int32_t stageId, int32_t spawnId) const {
  // The plain pointer doesn't keep the row alive; that is left to the table.
  const MonsterSpawnerCSV* row = m_stage.Tables().spawners.GetCSVData(stageId, spawnId).get();
  if (!row) LogMistake("Spawner", "Stage {0} has no spawner {1}.", {stageId, spawnId});
  return row;
}

SpawnGroup* SpawnMgr::CreateGroup(const SpawnMonsterGroupInfo& info, OnComplete complete) {
  const MonsterSpawnerCSV* row = RowOrLog(info.StageId, info.SpawnId);
  // The callback isn't called when the row is missing; the null result is the sign that nothing
  // will complete.
  if (!row) return nullptr;
  // The dictionary owns the group, which HasGroup finds from now on, even during its delay.
  return shotGroupsDic[info.ShotId]
      .emplace_back(std::make_shared<Group>(m_stage, *row, info, std::move(complete)))
      .get();
}

SpawnGroup* SpawnMgr::SpawnGroup(const SpawnMonsterGroupInfo& info, OnComplete complete) {
  return StartGroup(CreateGroup(info, std::move(complete)));
}

SpawnGroup* SpawnMgr::SpawnGroupByPos(const SpawnMonsterGroupInfo& info, Engine::Vector3 pos, float dir,
                                      OnComplete complete) {
  Group* group = CreateGroup(info, std::move(complete));
  if (!group) return nullptr;
  // Has to happen before the start, since Update spawns from these fields.
  group->RefreshPos = pos;
  group->Dir = dir;
  return StartGroup(group);
}

// An empty group reports at once, and whoever hears that may remove it.
SpawnGroup* SpawnMgr::StartGroup(Group* group) {
  if (!group) return nullptr;
  // Keeps the group alive through Start, even if the listener removes it. The caller then gets
  // null instead of a pointer to a group that is gone.
  const std::shared_ptr<Group> held = group->shared_from_this();
  group->Start();
  return group->m_isRemoved ? nullptr : group;
}

CMonster* SpawnMgr::SpawnMonsterByType(const SpawnMonsterInfo& info, int32_t spawnType, Engine::Vector3 pos,
                                       float dir) {
  CMonster* monster = nullptr;
  if (spawnType == kPoliceCarSpawn) {
    monster = SpawnPoliceCar(info, pos, dir);
  } else if (spawnType >= 0 && spawnType <= kLastSpawnType) {
    monster = SpawnMonster(info, pos, dir);
  }
  // A spawn that failed in SpawnMonster has logged its reason already; this line adds the type.
  // Types 0, 2 and 3 spawn alike.
  if (!monster) LogMistake("SpawnMgr", "生成怪物错误 spawn type={0}", {spawnType});
  return monster;
}

CMonster* SpawnMgr::SpawnMonster(const SpawnMonsterInfo& info, Engine::Vector3 pos, float dir) {
  const MonsterSpawnerCSV* row = RowOrLog(info.StageId, info.SpawnId);
  if (!row) return nullptr;
  if (!m_stage.Tables().Monster(row->MonsterId)) {
    LogMistake("Spawner", "Stage {0}, spawner {1}: there is no monster {2}.", {info.StageId, row->Id, row->MonsterId});
    return nullptr;
  }
  // Position zero with direction 0 means "as in the row", so a caller can't ask for exactly that
  // place and direction.
  if (dir == 0 && pos == Engine::Vector3()) {
    pos = row->RefreshPos;
    dir = row->Dir;
  }
  // Doubles the position whether it came from the caller or the row.
  const Vector2d place(pos * 2);
  const int32_t degrees = Engine::ToInteger(dir);
  CMap& map = m_stage.Map();
  if (row->SpawnArea > 0) return map.CreateAreaMonster(row->MonsterId, place, degrees, kSpawnAreaDepth, info);
  return map.CreateMonster(row->MonsterId, place, degrees, 0, nullptr, kSpawnedBarrierSize, kSpawnedBarrierSize, info);
}

CMonster* SpawnMgr::SpawnPoliceCar(const SpawnMonsterInfo& info, Engine::Vector3 pos, float dir) {
  CMonster* car = SpawnMonster(info, pos, dir);
  if (car) car->PatrolEndEvent = {car, &CMonster::OnPatrolEnd};
  return car;
}

void SpawnMgr::Tick() {
  // Must come before the updates: a finished group that is still listed would finish again and be
  // queued twice.
  RemoveQueuedGroups();
  // Works on a copy, so groups may come and go meanwhile. New ones get their first Update in the
  // next Tick, and m_isRemoved stops those already removed.
  for (const std::shared_ptr<Group>& group : AllGroups()) group->Update();
}

SpawnMgr::Groups SpawnMgr::AllGroups() const {
  Groups all;
  for (const auto& [shotId, groups] : shotGroupsDic) all.insert(all.end(), groups.begin(), groups.end());
  return all;
}

void SpawnMgr::AddDeleteGroup(Group& group) {
  const std::shared_ptr<Group> shared = group.shared_from_this();
  if (std::ranges::count(waitRemoveGroups, shared) > 0)
    return Debuger::LogError("Spawner", "AddDeleteGroup is repeat！！！");
  // Just queues it: the group stays in the dictionary, and HasGroup finds it, until
  // RemoveQueuedGroups runs.
  if (IsOnSameStage(group)) waitRemoveGroups.push_back(shared);
}

void SpawnMgr::RemoveQueuedGroups() {
  // Empties the queue before the loop, so a group that a listener queues meanwhile waits for the
  // next call.
  for (const std::shared_ptr<Group>& group : std::exchange(waitRemoveGroups, {})) DestoryGroup(group.get());
}

void SpawnMgr::DestoryGroup(Group* group) {
  if (!group) return;
  const std::shared_ptr<Group> shared = group->shared_from_this();
  group->m_isRemoved = true;
  // A group cut short reports as well, or the shot that waits for it would hang. The dictionary is
  // searched afterwards because the listener may have changed it.
  group->ReportCompletion();
  Groups* ofShot = shotGroupsDic.Find(group->ShotId);
  if (!ofShot) return;
  std::erase(*ofShot, shared);
  if (ofShot->empty()) shotGroupsDic.Remove(group->ShotId);
}

void SpawnMgr::UnSpawnMonsterGroupByShot(int32_t shotId) {
  for (const std::shared_ptr<Group>& group : AllGroups()) {
    if (group->ShotId == shotId) AddDeleteGroup(*group);
  }
}

void SpawnMgr::ClearAllGrounp() {
  for (const std::shared_ptr<Group>& group : AllGroups()) AddDeleteGroup(*group);
  RemoveQueuedGroups();
  // Drops what is still there, such as groups that listeners started during the removal, this time
  // without a report.
  Destroy();
}

void SpawnMgr::ClearData() {
  // Groups go first, so none is left to send new monsters after the clearing.
  ClearAllGrounp();
  ClearAllMonster();
}

void SpawnMgr::Destroy() {
  for (const std::shared_ptr<Group>& group : AllGroups()) {
    // A copy of the list in a running Tick can still hold the group; the mark keeps its Update
    // from spawning.
    group->m_isRemoved = true;
    group->OnComplete = nullptr;
  }
  waitRemoveGroups.clear();
  shotGroupsDic.Clear();
}

void SpawnMgr::Kill(Filter shotId) {
  std::vector<CMonster*> doomed;
  for (const auto& [uid, monster] : m_stage.Monsters().All()) {
    // Without a shot the monster's own id is compared with itself, so all shots match.
    const bool isOfShot = shotId.value_or(monster->ShotId) == monster->ShotId;
    if (isOfShot && (monster->IsCanKill() || monster->IsPoliceCar())) doomed.push_back(monster.get());
  }
  // Kills after the search, so that the list of monsters isn't changed while it is being read.
  for (CMonster* monster : doomed) monster->KillSelf();
}

bool SpawnMgr::HasGroup(Filter shotId, Filter groupId, Filter campType) const {
  // An empty filter matches any value; with all three empty the question is whether there is a
  // group at all.
  const auto matches = [](Filter filter, int32_t value) { return !filter || *filter == value; };
  return std::ranges::any_of(AllGroups(), [&](const std::shared_ptr<Group>& group) {
    return matches(shotId, group->ShotId) && matches(groupId, group->Id) && matches(campType, group->CampType);
  });
}

void SpawnMgr::AddTo(Hash& hash) const {
  hash.Add(waitRemoveGroups.size());
  for (const std::shared_ptr<Group>& group : AllGroups()) group->AddTo(hash);
}

}  // namespace MavoGame
