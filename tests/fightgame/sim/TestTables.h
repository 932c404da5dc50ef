#pragma once

#include "fightgame/sim/skills/CImpactLogic.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {

// Tables written in C++. Each function gives the row of that id, and makes a plain one first when there is none.
//
// At the start: map 1, where hero 1 (1000 HP, attack 100, speed 6) stands at (20, 20) facing along y with skill 1;
// monster 1 (1000 HP, defence 50, no AI); one shot that waits for a trigger.
class TestTables {
 public:
  static constexpr int32_t kHit = 1;  // the skill, and its impact: 59 damage to monster 1, once a second

  TestTables() {
    tables->factors.m_dicData = {{0, 1.0f}, {1, 0.2f}};
    Map();
    Hero(1);
    Monster(1);
    Impact(kHit, CImpactLogic::kDamage);
    Learn(1, Skill(kHit).Id, 0);
    Shot(1, ConditionalTypeId::WaitTrigger);
  }

  MapListCsvInfo& Map() {
    RowIn(tables->scenes.m_SceneDict, 1u, [](CsvSceneInfo&) {});
    return RowIn(tables->maps, mapId, [&](MapListCsvInfo& row) {
      row.m_MapId = mapId;
      row.m_CId = 1;
      row.m_createPos = {20, 20};
    });
  }

  HeroCsvData& Hero(int32_t id) {
    return RowIn(tables->heroes.m_dicData, id, [&](HeroCsvData& row) {
      row.Id = id;
      row.SkinID = 100 + id;
      row.Speed = 600;
      row.CriticalRate = -1;
      row.EnergyMax = 1000;
      row.ScanDis = 30;
      row.ToFollowDis = 10;
      for (int32_t level : {1, 2}) {
        Append(tables->levels.m_map[id]) = {id, level, 1, 1000 * level, 0, 100 * level, 0, 0, 0, 0, 3};
      }
      tables->stars.m_dicData[id];
    });
  }

  PlayerInitSkillCsvInfo& Learn(int32_t heroId, int32_t skillId, int32_t slot) {
    return RowIn(tables->initialSkills.m_mapOccupationInitSkills[heroId], skillId, [&](PlayerInitSkillCsvInfo& row) {
      row.nOccuId = heroId;
      row.nSkillId = skillId;
      row.nSkillIndx = slot;
    });
  }

  MonsterCSV& Monster(int32_t id) {
    return RowIn(tables->monsters.m_monsterCSV, id, [&](MonsterCSV& row) {
      row.ID = id;
      row.Type = 1;
      row.lCamp = 2;
      row.lMaxHp = 1000;
      row.lMoveSpeed = 200;
      row.Attack = 10;
      row.Defence = 50;
      row.CriticalRate = -1;
      row.DieLeaveTime = 1000;
      row.lSkill = {kHit};
    });
  }

  MonsterCSV& Boss(int32_t id) {
    RowIn(tables->bosses.m_dicData, id, [](BossInfoCsvData&) {});
    Monster(id).IsBoss = true;
    return Monster(id);
  }

  // Gives the monster an AI that chases.
  MonsterAICSV& Ai(int32_t monsterId) {
    Monster(monsterId).lai = monsterId;
    return RowIn(tables->monsterAis.m_monsterAICSV, monsterId, [](MonsterAICSV& row) { row.ResetTargetDist = 200; });
  }

  // Instant, at one creature within 5 units. Its data and its show have its id.
  SkillCsvInfo& Skill(int32_t id) {
    return RowIn(tables->skills.m_fileInfoCSV, id, [&](SkillCsvInfo& row) {
      row.Id = row.ShowId = row.CdId = row.SkillLv[0] = id;
      row.MaxLevel = 1;
      row.CommonCdType = -1;
      row.Type = Type_Launch;
      row.ClickType = Select_Creature;
      row.TargetingLogic = Target_SpecificUnit;
      row.MaxRange = 5;
      Data(id);
      Show(id);
    });
  }

  // Aimed at its caster, with that impact or none.
  SkillCsvInfo& SelfSkill(int32_t id, int32_t impactId = 0) {
    Skill(id).ClickType = Select_Self;
    Skill(id).TargetingLogic = Target_Self;
    Data(id).Param[0] = impactId;
    return Skill(id);
  }

  SkillDataCsvInfo& Data(int32_t id) {
    return RowIn(tables->skillData.m_skillDataCSV, id, [&](SkillDataCsvInfo& row) {
      row.Id = id;
      row.CdTime = 1000;
      row.DamageFactor = 100;
      row.Param = {kHit, 0, 0, 0, 0, 0};
    });
  }

  SkillShowCsvData& Show(int32_t id) {
    return RowIn(tables->shows.m_dicData, id, [](SkillShowCsvData& row) { row.lifeTime = 2000; });
  }

  // One more flying object for the skill; the speed is in map units.
  SkillShowStepCsvData& Flight(int32_t skillId, int32_t speed) {
    Skill(skillId).isFlySub = true;
    SkillShowStepCsvData& step = Append(tables->showSteps.m_dicData);
    step.skillID = skillId;
    step.server_needFly = true;
    step.flySpeed = speed / 2;
    return step;
  }

  // With a time it is a lasting one.
  CImpactBuffCsvInfo& Impact(int32_t id, int32_t logicId, std::vector<int32_t> params = {}, int32_t time = 0) {
    CImpactBuffCsvInfo& row = Append(tables->impacts.m_skillBuffCSV);
    row.Id = id;
    row.LogicId = logicId;
    row._params = std::move(params);
    row.IsCont = time != 0;
    row.ContinuanceTime = time;
    return row;
  }

  // Replaces a shot of that id.
  GameShotCSV& Shot(int32_t id, ConditionalTypeId condition, std::vector<int32_t> startEvents = {}) {
    std::erase_if(tables->shots.m_Data[mapId], [&](const auto& row) { return row->WaveId == id; });
    return Append(tables->shots.m_Data[mapId]) = {
               mapId, id, static_cast<int32_t>(condition), "", std::move(startEvents), {}};
  }

  void Event(int32_t id, GameEventType type, std::vector<std::string> parameters) {
    Append(tables->events.m_Data[mapId]) = {mapId, id, static_cast<int32_t>(type), std::move(parameters)};
  }

  // With the event of the same id that starts it. The place is in map units.
  MonsterSpawnerCSV& Spawner(int32_t id, int32_t monsterId, int32_t count, float x = 40, float y = 40) {
    Event(id, GameEventType::SpawnMonster, {std::to_string(id)});
    return Append(tables->spawners.m_Data[mapId]) = {mapId, id, monsterId, 0, {x / 2, 0, y / 2}, 0, count};
  }

  // A square of 4 × 4 units.
  void Area(int32_t id, float x, float y) {
    Append(tables->areas.m_Data[mapId]) = {mapId, id, 0, {x / 2, 0, y / 2}, {2, 1, 2}, 0, {}};
  }

  void Place(int32_t monsterId, float x, float y) {
    CSVSceneMon& row = Append(tables->placements.m_map[mapId]);
    row.nMonsterID = monsterId;
    row.pos = {x, 0, y};
  }

  template <class Row>
  static Row& Append(RecordList<Row>& list) {
    return *list.emplace_back(std::make_shared<Row>());
  }

  const std::shared_ptr<StageTables> tables = std::make_shared<StageTables>();
  int32_t mapId = 1;

 private:
  template <class Row, class Key, class Fill>
  static Row& RowIn(RecordsByKey<Row, Key>& store, Key key, const Fill& fill) {
    if (!store.Contains(key)) fill(*store.Add(key, std::make_shared<Row>()));
    return *store.At(key);
  }
};

inline PlayerData PlayerOf(int64_t userId, int32_t heroId = 1, bool isRobot = false) {
  PlayerData player;
  player.userId = userId;
  player.occ = heroId;
  player.bRobot = isRobot;
  return player;
}

// Room 0 is solo.
inline PVPStartParam StartRecord(std::vector<PlayerData> players, int32_t roomId = 0, int32_t mapId = 1) {
  PVPStartParam record;
  record.gameParam = {roomId, mapId, 1, 1, 1};
  record.playerCount = static_cast<int32_t>(players.size());
  record.players = std::move(players);
  return record;
}

}  // namespace MavoGame
