#pragma once

#include <vector>

#include "base/math/Hash.h"
#include "engine/values/Callback.h"
#include "fightgame/sim/map/CMap.h"

namespace MavoGame {

struct MonsterSpawnerCSV;

// Which spawner is to work, and for which shot.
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
  bool IsCanSpawn() const;  // with IsSingle, only while no killable monster of its spawner lives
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

  // Starts the spawner of that id, and calls the function when it has put all its monsters on the map, or is removed
  // before. nil, with an error in the log, when the stage has no such spawner.
  Group* SpawnGroup(const SpawnMonsterGroupInfo& info, OnComplete complete);
  // Starts the spawner of that id at another place of the scene. nil when the stage has no such spawner.
  Group* SpawnGroupByPos(const SpawnMonsterGroupInfo& info, Engine::Vector3 pos, float dir, OnComplete complete);
  // Makes the spawner of that id ready, without starting it. nil when the stage has no such spawner.
  Group* CreateGroup(const SpawnMonsterGroupInfo& info, OnComplete complete);

  // With position and direction zero they take the spawner's own. Null when no monster came.
  CMonster* SpawnMonsterByType(const SpawnMonsterInfo& info, int32_t spawnType, Engine::Vector3 pos, float dir);
  // Puts one monster of a spawner on the map at once. With zero for position and direction it takes the spawner's own.
  // nil when no monster came.
  CMonster* SpawnMonster(const SpawnMonsterInfo& info, Engine::Vector3 pos, float dir);
  // Puts one police car of a spawner on the map at once; nil when none came.
  CMonster* SpawnPoliceCar(const SpawnMonsterInfo& info, Engine::Vector3 pos, float dir);

  void Tick();
  // The spawner goes at the start of the next step.
  void AddDeleteGroup(Group& group);
  // Ends a spawner now. Its function is called.
  void DestoryGroup(Group* group);
  // Ends the spawners of a shot. Their monsters stay.
  void UnSpawnMonsterGroupByShot(int32_t shotId);
  // Ends all spawners. Their monsters stay.
  void ClearAllGrounp();
  // Kills the monsters of a shot that can be killed, and its police cars.
  void UnSpawnMonsterByShot(int32_t shotId) { Kill(shotId); }
  // Kills all monsters that can be killed, and all police cars.
  void ClearAllMonster() { Kill(std::nullopt); }
  // Ends all spawners, and kills all monsters that can be killed, whoever brought them, and all police cars.
  void ClearData();
  void Destroy();  // drops the groups without a report

  // Whether a spawner still works.
  bool IsExistGroup() const { return !shotGroupsDic.IsEmpty(); }
  // Whether a spawner of that shot still works.
  bool IsExistGroupInShot(int32_t shotId) const { return shotGroupsDic.Contains(shotId); }
  // Whether that spawner still works.
  bool IsExistGroupById(int32_t groupId) const { return HasGroup({}, groupId, {}); }
  // Whether a spawner still works whose monsters are of that camp.
  bool IsExistGroupByGamp(int32_t campType) const { return HasGroup({}, {}, campType); }
  // Whether a spawner of that shot still works whose monsters are of that camp.
  bool IsExistGroupInShotAndCamp(int32_t shotId, int32_t campType) const { return HasGroup(shotId, {}, campType); }
  // Whether that spawner of that shot still works, and its monsters are of that camp.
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
