#pragma once

#include "framework/config/combat/HeroTables.h"
#include "framework/config/combat/SkillTables.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/config/stage/MapTables.h"
#include "framework/config/stage/MonsterTables.h"
#include "framework/config/stage/PlacementTables.h"
#include "framework/config/stage/ScriptingTables.h"

namespace MavoGame {

// The tables of one stage: copies of the registry's stores, which share their records. So a reload or a script that
// empties a table takes no row from a stage, and plain pointers to rows are good as long as the stage is.
class StageTables {
 public:
  static std::shared_ptr<StageTables> FromRegistry();

  // In the registry, for those who have no stage. A missing table, and missing skill data, are logged.
  static std::shared_ptr<SkillCsvInfo> GetCSVSkill(int32_t skillId);
  static std::shared_ptr<SkillDataCsvInfo> GetCSVSkillData(int32_t dataId);

  // Indexes the tables that are plain lists. The stage calls it.
  void BuildIndexes();

  // Each is null when there is no such row.
  const SkillCsvInfo* Skill(int32_t skillId) const { return RowOf(skills.m_fileInfoCSV, skillId); }
  const SkillDataCsvInfo* SkillData(int32_t dataId) const { return RowOf(skillData.m_skillDataCSV, dataId); }
  const SkillDataCsvInfo* SkillDataOrLog(int32_t dataId) const;
  const SkillShowCsvData* Show(int32_t showId) const { return RowOf(shows.m_dicData, showId); }
  const CImpactBuffCsvInfo* Impact(int32_t typeId) const { return RowOf(m_impactsById, typeId); }
  const HeroCsvData* Hero(int32_t heroId) const { return RowOf(heroes.m_dicData, heroId); }
  const MonsterCSV* Monster(int32_t monsterId) const { return RowOf(monsters.m_monsterCSV, monsterId); }

  // In the order of the table.
  std::span<const SkillShowStepCsvData* const> Steps(int32_t showId) const;
  std::vector<const PlayerInitSkillCsvInfo*> InitialSkills(int32_t heroId) const;
  template <class Row>
  static std::vector<const Row*> Rows(const RecordList<Row>* list) {
    std::vector<const Row*> rows;
    for (size_t index = 0; list && index < list->size(); ++index) {
      if ((*list)[index]) rows.push_back((*list)[index].get());
    }
    return rows;
  }

  RecordsByKey<MapListCsvInfo> maps;
  CsvSceneCfg scenes;
  CsvMapMonCfg placements;
  CsvMapAreaCfg areas;
  CsvPointsCfg patrolPoints;
  CsvGameShotCfg shots;
  CsvGameEventCfg events;
  CsvMonsterSpawnerCfg spawners;

  CsvPlayerCfg heroes;
  CsvPlayerInitSkillCfg initialSkills;
  CsvPlayerLevelPropCfg levels;
  CsvPlayerExtraCfg stars;
  CsvPlayerAIOperationCfg operations;

  CsvMonsterCfg monsters;
  CsvMonsterAICfg monsterAis;
  CsvBossInfoCfg bosses;
  CsvBossSkillSequence rotations;
  CsvPassLevelCfg passLevels;

  CsvSkillCfg skills;
  CsvSkillDataCfg skillData;
  CsvAttrSkillCfg attributeSkills;
  CsvStdImpactCfg impacts;
  CsvSkillShowCfg shows;
  CsvSkillShowStepCfg showSteps;
  CsvFactorCfg factors;

 private:
  template <class Row>
  static const Row* RowOf(const RecordsByKey<Row>& store, int32_t key) {
    const std::shared_ptr<Row>* row = store.Find(key);
    return row ? row->get() : nullptr;
  }

  RecordsByKey<CImpactBuffCsvInfo> m_impactsById;
  Engine::Dictionary<int32_t, std::vector<const SkillShowStepCsvData*>> m_stepsByShow;
};

}  // namespace MavoGame
