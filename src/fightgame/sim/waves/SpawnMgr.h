#pragma once

#include <vector>

#include "base/math/Hash.h"
#include "engine/values/Callback.h"
#include "fightgame/sim/map/CMap.h"

namespace MavoGame {

struct MonsterSpawnerCSV;

struct SpawnMonsterGroupInfo {
  int32_t SpawnId = 0, StageId = 0, ShotId = 0;
  int32_t SerialEventId = 0;  // what its completion report carries
  bool IsSummon = false, CanFocus = false;

  static void Describe(Engine::TypeInfo<SpawnMonsterGroupInfo>& type);
};

// A row of the spawner table at work: it waits out its delay, puts its monsters on the map one at a time, and reports
// completion once: after the last of them, or when it is removed before.
class SpawnGroup : public StagePart, public std::enable_shared_from_this<SpawnGroup> {
 public:
  SpawnGroup(FightStage& stage, const MonsterSpawnerCSV& row, const SpawnMonsterGroupInfo& info,
             Engine::Callback<void(int32_t)> onComplete);

  void Start();
  void Update();
  bool IsCanSpawn() const;  // with IsSingle, only while no monster of its spawner lives
  int32_t RemainSpawnNumber() const { return EntityNumber - SpawnNumber; }
  void ReportCompletion();
  void AddTo(Hash& hash) const { hash.Add(Id, ShotId, SpawnNumber, isStart, curTime); }

  const int32_t Id, SerialEventId, ShotId, StageId;
  int32_t EntityDataId, EntityNumber, SpawnDelay, SpawnInterval, SpawnType;
  int32_t CampType = 0;
  int32_t SpawnNumber = 0;
  Engine::Vector3 RefreshPos;  // in the scene
  float Dir;
  bool IsSingle, PauseAI;

  static void Describe(Engine::TypeInfo<SpawnGroup>& type);

 private:
  friend class SpawnMgr;
  void Finish();

  Engine::Callback<void(int32_t)> OnComplete;
  int32_t curTime = 0;  // until the next monster
  bool isStart = false, m_isRemoved = false;
};

// Brings monsters onto the map: single ones at once, groups over time. It keeps the groups by shot; a finished one is
// removed at the start of the next tick.
class SpawnMgr : public StagePart {
 public:
  using Group = MavoGame::SpawnGroup;
  using OnComplete = Engine::Callback<void(int32_t serialEventId)>;

  using StagePart::StagePart;

  // Null, and an error line, when the stage has no such spawner. The first two start the group too.
  Group* SpawnGroup(const SpawnMonsterGroupInfo& info, OnComplete complete);
  Group* SpawnGroupByPos(const SpawnMonsterGroupInfo& info, Engine::Vector3 pos, float dir, OnComplete complete);
  Group* CreateGroup(const SpawnMonsterGroupInfo& info, OnComplete complete);

  // With position and direction zero they take the spawner's own. Null when no monster came.
  CMonster* SpawnMonsterByType(const SpawnMonsterInfo& info, int32_t spawnType, Engine::Vector3 pos, float dir);
  CMonster* SpawnMonster(const SpawnMonsterInfo& info, Engine::Vector3 pos, float dir);
  CMonster* SpawnPoliceCar(const SpawnMonsterInfo& info, Engine::Vector3 pos, float dir);

  void Tick();
  void AddDeleteGroup(Group& group);
  void DestoryGroup(Group* group);
  void UnSpawnMonsterGroupByShot(int32_t shotId);
  void ClearAllGrounp();
  // They kill what can be killed, and the police cars.
  void UnSpawnMonsterByShot(int32_t shotId) { Kill(shotId); }
  void ClearAllMonster() { Kill(std::nullopt); }
  void ClearData();
  void Destroy();  // drops the groups without a report

  bool IsExistGroup() const { return !shotGroupsDic.IsEmpty(); }
  bool IsExistGroupInShot(int32_t shotId) const { return shotGroupsDic.Contains(shotId); }
  bool IsExistGroupById(int32_t groupId) const { return HasGroup({}, groupId, {}); }
  bool IsExistGroupByGamp(int32_t campType) const { return HasGroup({}, {}, campType); }
  bool IsExistGroupInShotAndCamp(int32_t shotId, int32_t campType) const { return HasGroup(shotId, {}, campType); }
  bool IsExistGroupByShotAndGroupAndCamp(int32_t shotId, int32_t groupId, int32_t campType) const {
    return HasGroup(shotId, groupId, campType);
  }

  void AddTo(Hash& hash) const;

  static void Describe(Engine::TypeInfo<SpawnMgr>& type);

 private:
  using Groups = std::vector<std::shared_ptr<Group>>;
  using Filter = std::optional<int32_t>;  // nothing matches all

  const MonsterSpawnerCSV* RowOrLog(int32_t stageId, int32_t spawnId) const;
  Group* StartGroup(Group* group);
  Groups AllGroups() const;
  bool HasGroup(Filter shotId, Filter groupId, Filter campType) const;
  void RemoveQueuedGroups();
  void Kill(Filter shotId);

  Engine::Dictionary<int32_t, Groups> shotGroupsDic;
  Groups waitRemoveGroups;
};

}  // namespace MavoGame
