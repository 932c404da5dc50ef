/*
 * Gives a stage its own copies of the configuration tables and answers lookups in them.
 * FromRegistry copies one store out of each registered table, and BuildIndexes then derives two
 * indexes from the copies. It has to run after the tables are filled and before Impact or Steps is
 * used, since those two read nothing but the indexes. GetCSVSkill and GetCSVSkillData bypass the
 * copies and ask the registry at each call.
 */
#include "fightgame/sim/stage/StageTables.h"

#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"
#include "framework/config/csv/CsvMgr.h"

namespace MavoGame {
namespace {

// Reports a table that isn't registered and still returns null, so callers must check the result.
template <class Table>
std::shared_ptr<Table> RegisteredTable(eAllCSV id, std::string_view errorWhenMissing) {
  std::shared_ptr<Table> table = CsvMgr::Instance()->GetCsv<Table>(id);
  if (!table) Engine::ReportMistake(errorWhenMissing);
  return table;
}

// Copies a single member of the table; whatever else the table object holds stays as constructed.
// If the table is missing, the store stays as constructed too, and loading goes on with the next
// one.
template <class Table, class Store>
void CopyStore(Table& copy, Store Table::*store, eAllCSV id, std::string_view errorWhenMissing = "csv == null") {
  if (const auto table = RegisteredTable<Table>(id, errorWhenMissing)) copy.*store = *table.*store;
}

// Shared by the registry lookup and the stage lookup, so both log the same text: for id 7,
// "GetCSVSkillData Fail dataId=7".
void LogMissingSkillData(int32_t dataId) {
  Engine::ReportMistake(Engine::Format("GetCSVSkillData Fail dataId={0}", dataId));
}

}  // namespace

std::shared_ptr<StageTables> StageTables::FromRegistry() {
  const auto tables = std::make_shared<StageTables>();
  // The map store is a static member, so it is copied without a registry lookup and no missing
  // table is reported for it.
  tables->maps = CsvMapCfg::m_dicMapInfo;
  CopyStore(tables->scenes, &CsvSceneCfg::m_SceneDict, eAC_CsvSceneCfg);
  CopyStore(tables->placements, &CsvMapMonCfg::m_map, eAC_CsvMapMonCfg);
  CopyStore(tables->areas, &CsvMapAreaCfg::m_Data, eAC_CsvMapAreaCfg);
  CopyStore(tables->patrolPoints, &CsvPointsCfg::m_Data, eAC_CsvPointsCfg);
  CopyStore(tables->shots, &CsvGameShotCfg::m_Data, eAC_CsvGameShotCfg);
  CopyStore(tables->events, &CsvGameEventCfg::m_Data, eAC_CsvGameEventCfg);
  CopyStore(tables->spawners, &CsvMonsterSpawnerCfg::m_Data, eAC_CsvMonsterSpawnerCfg);
  CopyStore(tables->heroes, &CsvPlayerCfg::m_dicData, eAC_CsvPlayerCfg);
  CopyStore(tables->initialSkills, &CsvPlayerInitSkillCfg::m_mapOccupationInitSkills, eAC_CsvPlayerInitSkillCfg);
  CopyStore(tables->levels, &CsvPlayerLevelPropCfg::m_map, eAC_CsvPlayerLevelPropCfg);
  CopyStore(tables->stars, &CsvPlayerExtraCfg::m_dicData, eAC_CsvPlayerExtraCfg);
  CopyStore(tables->operations, &CsvPlayerAIOperationCfg::m_Data, eAC_CsvPlayerAIOperationCfg);
  CopyStore(tables->monsters, &CsvMonsterCfg::m_monsterCSV, eAC_CsvMonsterCfg);
  CopyStore(tables->monsterAis, &CsvMonsterAICfg::m_monsterAICSV, eAC_CsvMonsterAICfg);
  CopyStore(tables->bosses, &CsvBossInfoCfg::m_dicData, eAC_CsvBossInfoCfg);
  CopyStore(tables->rotations, &CsvBossSkillSequence::_bossSkillSeqDict, eAC_CsvBossSkillSequence);
  CopyStore(tables->passLevels, &CsvPassLevelCfg::m_dicData, eAC_CsvPassLevelCfg);
  // Skills and impacts share the text "buff == null", so the message alone doesn't tell which of
  // the two tables is missing.
  CopyStore(tables->skills, &CsvSkillCfg::m_fileInfoCSV, eAC_CsvSkillCfg, "buff == null");
  CopyStore(tables->skillData, &CsvSkillDataCfg::m_skillDataCSV, eAC_CsvSkillDataCfg);
  CopyStore(tables->attributeSkills, &CsvAttrSkillCfg::m_fileInfoCSV, eAC_CsvAttrSkillCfg);
  CopyStore(tables->impacts, &CsvStdImpactCfg::m_skillBuffCSV, eAC_CsvStdImpactCfg, "buff == null");
  CopyStore(tables->shows, &CsvSkillShowCfg::m_dicData, eAC_CsvSkillShowCfg);
  CopyStore(tables->showSteps, &CsvSkillShowStepCfg::m_dicData, eAC_CsvSkillShowStepCfg);
  CopyStore(tables->factors, &CsvFactorCfg::m_dicData, eAC_CsvFactorCfg);
  return tables;
}

std::shared_ptr<SkillCsvInfo> StageTables::GetCSVSkill(int32_t skillId) {
  const auto table = RegisteredTable<CsvSkillCfg>(eAC_CsvSkillCfg, "buff == null");
  // Unlike GetCSVSkillData, this adds no message of its own when the table is there but has no
  // such skill.
  return table ? table->GetSkillInfo(skillId) : nullptr;
}

std::shared_ptr<SkillDataCsvInfo> StageTables::GetCSVSkillData(int32_t dataId) {
  const auto table = RegisteredTable<CsvSkillDataCfg>(eAC_CsvSkillDataCfg, "csv == null");
  // A missing table has been reported by now; returning here keeps a second message about the row
  // out of the log.
  if (!table) return nullptr;
  std::shared_ptr<SkillDataCsvInfo> row = table->GetSkillData(dataId);
  if (!row) LogMissingSkillData(dataId);
  return row;
}

void StageTables::BuildIndexes() {
  // Both indexes are cleared first, so the function can run again after the tables have changed.
  m_impactsById.Clear();
  for (const std::shared_ptr<CImpactBuffCsvInfo>& row : impacts.m_skillBuffCSV) {
    // Empty rows are skipped, and the first row with an Id wins: of rows with the Ids 5, 7, 5 the
    // third is ignored.
    if (row && !m_impactsById.Contains(row->Id)) m_impactsById.Add(row->Id, row);
  }
  m_stepsByShow.Clear();
  // Steps with the skillIDs 3, 8, 3 give show 3 the first and third step, in that order, and show
  // 8 the second. The pointers are plain: showSteps keeps the records alive, so replacing its rows
  // calls for a new BuildIndexes.
  for (const SkillShowStepCsvData* step : Rows(&showSteps.m_dicData)) m_stepsByShow[step->skillID].push_back(step);
}

// Logging doesn't replace the result: the caller still gets null for an unknown id.
const SkillDataCsvInfo* StageTables::SkillDataOrLog(int32_t dataId) const {
  const SkillDataCsvInfo* row = SkillData(dataId);
  if (!row) LogMissingSkillData(dataId);
  return row;
}

// The span looks into the index itself and is good only until BuildIndexes runs again. An unknown
// show gives an empty span, without a message.
std::span<const SkillShowStepCsvData* const> StageTables::Steps(int32_t showId) const {
  if (const auto* steps = m_stepsByShow.Find(showId)) return *steps;
  return {};
}

std::vector<const PlayerInitSkillCsvInfo*> StageTables::InitialSkills(int32_t heroId) const {
  const RecordsByKey<PlayerInitSkillCsvInfo>* bySkill = initialSkills.GetPlayerSkill(heroId);
  if (!bySkill) return {};
  // This list ends with the function, but the returned pointers stay good, because initialSkills
  // holds the same records.
  const RecordList<PlayerInitSkillCsvInfo> list = bySkill->Values();
  return Rows(&list);
}

}  // namespace MavoGame
