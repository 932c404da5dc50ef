/*
 * Loads three tables around texts: game texts, labels that hold positions of texts, and skill
 * guides grouped by map. The first two keep one record for each row id, while the guides gather
 * all rows of a map in one record and are searched by hero type and showing. Game texts are also
 * reachable without a table object, through a static lookup that asks CsvMgr for the registered
 * table.
 */
#include "framework/config/show/TextTables.h"

#include "framework/config/csv/CsvMgr.h"
#include "framework/config/csv/Shapes.h"

namespace MavoGame {

// ---- Game texts ----

void GameTextCsvInfo::Describe(Engine::TypeInfo<GameTextCsvInfo>& type) {
  using R = GameTextCsvInfo;
  Columns(type).Read<&R::nTextId, &R::strid, &R::text>(0);
}

std::string CsvTextCfg::GetData(std::string_view strId) const {
  // The dictionary is keyed by nTextId, so a lookup by strid has to scan the values and takes
  // longer as the table grows.
  const auto found = FindFirst(&m_mapBuffInfo, [&](const GameTextCsvInfo& info) { return info.strid == strId; });
  return found ? found->text : "";
}

std::string CsvTextCfg::GetGameText(std::string_view strId) {
  // The table is fetched anew on each call. If none is registered the result is empty, just as for
  // an unknown key, so callers cannot tell the two apart.
  const std::shared_ptr<CsvTextCfg> table = CsvMgr::Instance()->GetCsv<CsvTextCfg>(eAC_CsvTextCfg);
  return table ? table->GetData(strId) : "";
}

void CsvTextCfg::_Load() {
  // A later row replaces an earlier one with the same nTextId.
  LoadByKey(*this, m_mapBuffInfo, &GameTextCsvInfo::nTextId, {RepeatedKey::LaterWins});
}

void CsvTextCfg::Clear() {
  CsvExWrapper::Clear();
  m_mapBuffInfo.Clear();
}

void CsvTextCfg::Describe(Engine::TypeInfo<CsvTextCfg>& type) {
  using T = CsvTextCfg;
  DescribeTable<&T::m_mapBuffInfo, &T::GetGameTextInfoCSV, &T::GetData, &T::GetGameText>(type);
}

// ---- Labels ----

void TextCsvData::Describe(Engine::TypeInfo<TextCsvData>& type) {
  using R = TextCsvData;
  Columns(type).Read<&R::Index, &R::DocIndex, &R::FieldIndex, &R::TextIndex>(0);
}

void CsvTextInfoCfg::_Load() {
  LoadByKey(*this, m_dicData, &TextCsvData::Index, {RepeatedKey::StopReading, "CsvTextInfoCfg表中有重复字段:{0}"});
}

void CsvTextInfoCfg::Describe(Engine::TypeInfo<CsvTextInfoCfg>& type) {
  using T = CsvTextInfoCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

// ---- Skill guides ----

void SkillGuideSingleData::Describe(Engine::TypeInfo<SkillGuideSingleData>& type) {
  using R = SkillGuideSingleData;
  // Starts at column 1, because column 0 holds the map id, which the table's _Load reads itself.
  Columns(type).Read<&R::HeroType, &R::Times, &R::StopAll, &R::GuideText, &R::TextID>(1);
}

void SkillGuideCsvData::Describe(Engine::TypeInfo<SkillGuideCsvData>& type) {
  using R = SkillGuideCsvData;
  Columns(type).Also<&R::MapId, &R::GuideDataList, &R::GetSingleData>();
}

std::shared_ptr<SkillGuideSingleData> SkillGuideCsvData::GetSingleData(int32_t heroType, int32_t times) const {
  return FindFirst(&GuideDataList, [&](const SkillGuideSingleData& guide) {
    return guide.HeroType == heroType && guide.Times == times;
  });
}

void CsvSkillGuideCfg::_Load() {
  ForEachRow(*this, [&](const CsvRow& row) {
    // The first row of a map creates an empty entry, which the next line fills. Rows of a map need
    // not be adjacent: maps 5, 6, 5 give two records, the first with two guides.
    std::shared_ptr<SkillGuideCsvData>& map = m_dicData[row.Int(0)];
    if (!map) map = std::make_shared<SkillGuideCsvData>();
    map->GuideDataList.push_back(ReadRecord<SkillGuideSingleData>(row));
  });
}

void CsvSkillGuideCfg::Describe(Engine::TypeInfo<CsvSkillGuideCfg>& type) {
  using T = CsvSkillGuideCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

}  // namespace MavoGame
