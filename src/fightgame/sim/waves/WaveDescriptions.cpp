/*
 * Fills in the descriptions through which the shot, event and spawn classes can be reached by name
 * at run time. Each Describe lists members on its TypeInfo, and DescribeWaves hands the types to
 * the registry. The managers belong to a stage, so their Instance property goes through
 * OfCurrentStage and yields the manager of whichever stage is current.
 */
#include "fightgame/sim/Describing.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/stage/CurrentStage.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

// Get is a template argument, not a parameter, so every manager gets a plain function without
// arguments, whose address can itself be a template argument of Property.
template <class Manager, Manager& (FightStage::*Get)()>
Manager* OfCurrentStage() {
  // The stage is asked for on each call and nothing is cached here, so after a change of stage the
  // next call gives the new stage's manager.
  FightStage* stage = CurrentStage::Current().Get();
  // The getter returns a reference and needs a stage to be called on, so the null test must come
  // first.
  return stage ? &(stage->*Get)() : nullptr;
}

}  // namespace

void GameShotMgr::Describe(Engine::TypeInfo<GameShotMgr>& type) {
  using T = GameShotMgr;
  DescribeMembers<&T::Init, &T::InitData, &T::SetDefaultShots, &T::SetShots, &T::SetAllShotOverHandler, &T::BeginShot,
                  &T::PlayShotWithIndex, &T::PlayShot, &T::PlayNext, &T::JumpToEnd, &T::ClearShot, &T::ClearAllShot,
                  &T::Play, &T::Stop, &T::SetIsCheckCondition, &T::SetWaitTrigger, &T::GetCurShotID, &T::GetPreShotID,
                  &T::GetShotIdByIndex>(type)
      // The newest stage's, running or over; nil before the first.
      .Property<&OfCurrentStage<T, &FightStage::Shots>>("Instance")
      .Property<&T::IsPlaying>("IsPlaying")
      .Property<&T::IsCheckCondition>("IsCheckCondition")
      .Property<&T::WaitTrigger>("WaitTrigger")
      .Property<&T::CurShotsOver>("CurShotsOver")
      .Property<&T::DurationTime>("DurationTime");
}

void GameEventMgr::Describe(Engine::TypeInfo<GameEventMgr>& type) {
  using T = GameEventMgr;
  DescribeMembers<&T::GenerateEventIndex, &T::TriggerGameEventByEventId, &T::TriggerGameEventsByEventIds,
                  &T::TriggerGameEventEventStr, &T::TriggerGameEventsByEventStr, &T::TriggerGameEventsByEventStrs>(type)
      // The newest stage's, running or over; nil before the first.
      .Property<&OfCurrentStage<T, &FightStage::Events>>("Instance");
}

void SpawnMonsterGroupInfo::Describe(Engine::TypeInfo<SpawnMonsterGroupInfo>& type) {
  using T = SpawnMonsterGroupInfo;
  DescribeMembers<&T::SpawnId, &T::StageId, &T::ShotId, &T::SerialEventId, &T::IsSummon, &T::CanFocus>(type)
      .Constructor<>();
}

// There is no constructor here: SpawnMgr hands groups out. Id, SerialEventId, ShotId and StageId
// are const members, so they can be read but not set. RemainSpawnNumber is computed at each read:
// with EntityNumber 5 and SpawnNumber 2 it gives 3.
void SpawnGroup::Describe(Engine::TypeInfo<SpawnGroup>& type) {
  using T = SpawnGroup;
  DescribeMembers<&T::Start, &T::IsCanSpawn, &T::Id, &T::SerialEventId, &T::ShotId, &T::StageId, &T::EntityDataId,
                  &T::EntityNumber, &T::SpawnDelay, &T::SpawnInterval, &T::SpawnType, &T::CampType, &T::SpawnNumber,
                  &T::RefreshPos, &T::Dir, &T::IsSingle, &T::PauseAI>(type)
      .Property<&T::RemainSpawnNumber>("RemainSpawnNumber");
}

// SpawnOilDrum and SpawnTreasureChest are further names for SpawnMonster, so a change to that
// method changes all three.
void SpawnMgr::Describe(Engine::TypeInfo<SpawnMgr>& type) {
  using T = SpawnMgr;
  DescribeMembers<&T::SpawnGroup, &T::SpawnGroupByPos, &T::CreateGroup, &T::SpawnMonsterByType, &T::SpawnMonster,
                  &T::SpawnPoliceCar, &T::AddDeleteGroup, &T::DestoryGroup, &T::UnSpawnMonsterGroupByShot,
                  &T::ClearAllGrounp, &T::UnSpawnMonsterByShot, &T::ClearAllMonster, &T::ClearData, &T::IsExistGroup,
                  &T::IsExistGroupInShot, &T::IsExistGroupById, &T::IsExistGroupByGamp, &T::IsExistGroupInShotAndCamp,
                  &T::IsExistGroupByShotAndGroupAndCamp>(type)
      // The newest stage's, running or over; nil before the first.
      .Property<&OfCurrentStage<T, &FightStage::Spawners>>("Instance")
      .Method<&T::SpawnMonster>("SpawnOilDrum")
      .Method<&T::SpawnMonster>("SpawnTreasureChest")
      .Extension<[](T&, int32_t spawnId, int32_t shotId, int32_t stageId, bool pauseAI, bool isSummon, bool canFocus) {
        return SpawnMonsterInfo{spawnId, stageId, shotId, isSummon, canFocus, pauseAI};
      }>("CreateSpawnInfo")
      .Defaults(false, false, false)
      .Extension<[](T&, int32_t spawnId, int32_t shotId, int32_t stageId, int32_t serialEventId, bool isSummon,
                    bool canFocus) {
        // The arguments come as spawner, shot, stage, but the struct holds SpawnId, StageId,
        // ShotId, so the two are swapped here. A call with 7, 2, 1 gives SpawnId 7, StageId 1,
        // ShotId 2. All are int32_t, so the compiler would not notice a wrong order.
        return SpawnMonsterGroupInfo{spawnId, stageId, shotId, serialEventId, isSummon, canFocus};
      }>("CreateSpawnGroupInfo")
      .Defaults(0, false, false);
}

void DescribeWaves(Engine::ClassRegistry& registry) {
  // A type newly described above needs its name in this list too. The last two entries have no
  // Describe among the functions above.
  RegisterAll<GameShotMgr, GameEventMgr, SpawnMonsterGroupInfo, SpawnGroup, SpawnMgr, GameEventType, ConditionalTypeId>(
      registry);
}

}  // namespace MavoGame
