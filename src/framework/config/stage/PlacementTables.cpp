/*
 * Gives the placement tables their columns, loads them and writes them back. Each record's
 * Describe ties fields to columns, _Load files the rows under their map or stage, and lookups
 * start from that key. Monsters and areas stay in lists, while patrol points sit in nested
 * dictionaries, so a point is reached by stage, path and index without a search.
 */
#include "framework/config/stage/PlacementTables.h"

#include "base/runtime/GameMistakes.h"
#include "framework/config/csv/Shapes.h"

namespace MavoGame {

// ---- Monsters ----

void CSVSceneMon::Describe(Engine::TypeInfo<CSVSceneMon>& type) {
  using R = CSVSceneMon;
  // An empty scale cell means natural size. This reads column 5 a second time, after the plain
  // Read, to put 1 on each axis.
  constexpr auto unscaledWhenEmpty = [](std::string_view text, R& monster) {
    if (text.empty()) monster.scale = {1, 1, 1};
  };
  Columns(type)
      .Read<&R::nSceneId, &R::nGUID, &R::nMonsterID>(0)
      .Read<&R::pos>(3, {.isStrict = true, .keepsEmptyParts = true, .isDoubled = true})
      .Read<&R::fDir>(4)
      .Read<&R::scale>(5, {.isStrict = true, .keepsEmptyParts = true})
      .ReadBy<unscaledWhenEmpty>(5)
      .Read<&R::len, &R::width, &R::SpecialId, &R::BornAnimId, &R::TeamId, &R::TeamIndex>(6);
}

void CsvMapMonCfg::_Load() {
  LoadListsByKey(*this, m_map);
}

void CsvMapMonCfg::_Save() {
  ClearCsvEx();
  // Sorted, so that the order of the saved rows does not hang on the order of the dictionary.
  std::vector<int32_t> maps = m_map.Keys();
  std::ranges::sort(maps);
  for (const int32_t map : maps) AddRows(*this, m_map.At(map));
}

void CsvMapMonCfg::Describe(Engine::TypeInfo<CsvMapMonCfg>& type) {
  using T = CsvMapMonCfg;
  DescribeTable<&T::m_map>(type).Raw("GetMonListFromSceneID", EntryLookup<T, &T::m_map>);
}

// ---- Trigger areas ----

void MapAreaCsvData::Describe(Engine::TypeInfo<MapAreaCsvData>& type) {
  using R = MapAreaCsvData;
  // Each Ground takes two columns: Pos has 3 and 4, Size has 5 and 6, so Dir follows at 7. Neither
  // is doubled, unlike the positions of monsters and points.
  Columns(type)
      .Read<&R::StageId, &R::Id, &R::ResId>(0)
      .Ground<&R::Pos>(3)
      .Ground<&R::Size>(5)
      .Read<&R::Dir, &R::EnterEvents>(7);
}

std::shared_ptr<MapAreaCsvData> CsvMapAreaCfg::GetCSVData(int32_t key, int32_t id) const {
  return FindFirst(m_Data.Find(key), [&](const MapAreaCsvData& area) { return area.Id == id; });
}

void CsvMapAreaCfg::_Load() {
  LoadListsByKey(*this, m_Data);
}

void CsvMapAreaCfg::_Save() {
  SaveStage(*this, m_Data);
}

void CsvMapAreaCfg::Describe(Engine::TypeInfo<CsvMapAreaCfg>& type) {
  using T = CsvMapAreaCfg;
  DescribeTable<&T::m_Data, &T::GetCSVData>(type);
}

// ---- Patrol points ----

void PointsCsvData::Describe(Engine::TypeInfo<PointsCsvData>& type) {
  using R = PointsCsvData;
  Columns(type).Read<&R::StageId, &R::Id, &R::Index>(0).Ground<&R::Point>(3, {.isDoubled = true}).Read<&R::Events>(5);
}

std::shared_ptr<PointsCsvData> CsvPointsCfg::GetCSVData(int32_t stageId, int32_t id, int32_t index) const {
  const auto* paths = m_Data.Find(stageId);
  return paths ? FindRecord(paths->Find(id), index) : nullptr;
}

void CsvPointsCfg::_Load() {
  ForEachRow(*this, [&](const CsvRow& row) {
    std::shared_ptr<PointsCsvData> point = ReadRecord<PointsCsvData>(row);
    // The brackets create the stage, path and slot as needed, so an empty slot means a new point.
    // A filled one keeps its first point, and the return skips just this row.
    std::shared_ptr<PointsCsvData>& filed = m_Data[point->StageId][point->Id][point->Index];
    if (filed) return LogMistake("巡逻点：", "巡逻点所以重复 stage={0} Id= {1}", {point->StageId, point->Id});
    filed = std::move(point);
  });
}

void CsvPointsCfg::_Save() {
  ClearCsvEx();
  // Writes the stage under SaveKey alone; without such a stage no rows are added.
  if (const auto* paths = m_Data.Find(SaveKey)) {
    for (const auto& [id, points] : *paths) AddRows(*this, points.Values());
  }
}

void CsvPointsCfg::Describe(Engine::TypeInfo<CsvPointsCfg>& type) {
  using T = CsvPointsCfg;
  DescribeTable<&T::m_Data, &T::GetCSVData>(type);
}

}  // namespace MavoGame
