/*
 * Loads what scripts a stage: shots, events, guide steps, dialogue lines and factors. Describe
 * ties each record's fields to columns, and _Load files the records in a dictionary from which the
 * lookups answer. Shots and events are searched by id within their stage's list, guide steps are
 * handed out as a whole list per map, and the rest are found directly by index. The tables differ
 * in what a repeated key does: guides keep the first row, while dialogue lines and factors stop
 * reading.
 */
#include "framework/config/stage/ScriptingTables.h"

#include "framework/config/csv/Shapes.h"

namespace MavoGame {

// ---- Shots ----

void GameShotCSV::Describe(Engine::TypeInfo<GameShotCSV>& type) {
  using R = GameShotCSV;
  Columns(type).Read<&R::StageId, &R::WaveId, &R::CompleteContionalId, &R::CompleteArg, &R::StartEvents, &R::EndEvents>(
      0);
}

// A wave id counts only within its stage, so both are needed. casterResId has no influence on the
// result.
std::shared_ptr<GameShotCSV> CsvGameShotCfg::GetCSVData(int32_t stage, int32_t waveId, int32_t /*casterResId*/) const {
  return FindFirst(m_Data.Find(stage), [&](const GameShotCSV& shot) { return shot.WaveId == waveId; });
}

void CsvGameShotCfg::_Load() {
  LoadListsByKey(*this, m_Data);
}

void CsvGameShotCfg::_Save() {
  SaveStage(*this, m_Data);
}

void CsvGameShotCfg::Clear() {
  CsvExWrapper::Clear();
  // The base class knows nothing of m_Data, so the records must be dropped here as well as the
  // rows.
  m_Data.Clear();
}

void CsvGameShotCfg::Describe(Engine::TypeInfo<CsvGameShotCfg>& type) {
  using T = CsvGameShotCfg;
  // A pointer to a method does not carry its default arguments, so the 0 for casterResId is given
  // again here and must match the header.
  DescribeTable<&T::m_Data, &T::GetCSVData>(type).Defaults(0);
}

// ---- Events ----

void GameEventCSV::Describe(Engine::TypeInfo<GameEventCSV>& type) {
  using R = GameEventCSV;
  // Column 3 holds all the parameters in one cell: "7|20|left" becomes three strings. They stay
  // text, and whoever handles the GameEventType must convert them.
  Columns(type).Read<&R::StageId, &R::Id, &R::GameEventType>(0).Read<&R::EventParas>(3, {.separator = '|'});
}

std::shared_ptr<GameEventCSV> CsvGameEventCfg::GetCSVData(int32_t stageId, int32_t eventId) const {
  return FindFirst(m_Data.Find(stageId), [&](const GameEventCSV& event) { return event.Id == eventId; });
}

void CsvGameEventCfg::_Load() {
  LoadListsByKey(*this, m_Data);
}

void CsvGameEventCfg::_Save() {
  SaveStage(*this, m_Data);
}

void CsvGameEventCfg::Clear() {
  CsvExWrapper::Clear();
  m_Data.Clear();
}

void CsvGameEventCfg::Describe(Engine::TypeInfo<CsvGameEventCfg>& type) {
  using T = CsvGameEventCfg;
  DescribeTable<&T::m_Data, &T::GetCSVData>(type);
}

// ---- Guides ----

void GuideCsvData::Describe(Engine::TypeInfo<GuideCsvData>& type) {
  using R = GuideCsvData;
  Columns(type).Read<&R::Index, &R::DestroyTime>(0);
}

void CsvGuideCfg::_Load() {
  // A repeated index is reported and the earlier row stays in force.
  LoadByKey(*this, m_dicData, &GuideCsvData::Index, {RepeatedKey::FirstWins, "GuideCSV重复ID：{0}"});
}

void CsvGuideCfg::Describe(Engine::TypeInfo<CsvGuideCfg>& type) {
  using T = CsvGuideCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

// ---- The guide steps of a map ----

void MapGuideData::Describe(Engine::TypeInfo<MapGuideData>& type) {
  using R = MapGuideData;
  // Starts at column 1 because the record has no field for its map, which is known only as the key
  // of allGuideDic.
  Columns(type).Read<&R::guideIndex, &R::targetPos, &R::radius, &R::delayTime>(1);
}

void CsvMapGuideCfg::_Load() {
  // Sorting by guideIndex makes the order of rows in the table irrelevant: steps 3, 1, 2 are
  // handed out as 1, 2, 3.
  LoadSortedListsByKey(*this, allGuideDic, &MapGuideData::guideIndex);
}

void CsvMapGuideCfg::Clear() {
  CsvExWrapper::Clear();
  allGuideDic.Clear();
}

void CsvMapGuideCfg::Describe(Engine::TypeInfo<CsvMapGuideCfg>& type) {
  using T = CsvMapGuideCfg;
  DescribeTable<&T::allGuideDic>(type).Raw("GetGuideDataList", EntryLookup<T, &T::allGuideDic>);
}

// ---- The guide steps of an exploration map ----

void ExploreMapGuideData::Describe(Engine::TypeInfo<ExploreMapGuideData>& type) {
  using R = ExploreMapGuideData;
  Columns(type).Read<&R::guideIndex, &R::targetPos, &R::angle, &R::RequireType, &R::RequireValue>(1);
}

void CsvExploreMapGuideCfg::_Load() {
  LoadSortedListsByKey(*this, allGuideDic, &ExploreMapGuideData::guideIndex);
}

void CsvExploreMapGuideCfg::Clear() {
  CsvExWrapper::Clear();
  allGuideDic.Clear();
}

void CsvExploreMapGuideCfg::Describe(Engine::TypeInfo<CsvExploreMapGuideCfg>& type) {
  using T = CsvExploreMapGuideCfg;
  DescribeTable<&T::allGuideDic>(type).Raw("GetGuideDataList", EntryLookup<T, &T::allGuideDic>);
}

// ---- Dialogue lines ----

void ChatCsvData::Describe(Engine::TypeInfo<ChatCsvData>& type) {
  using R = ChatCsvData;
  Columns(type)
      .Read<&R::Index, &R::NamePosX, &R::NamePosY, &R::NameStr, &R::NameStrIndex>(0)
      .Read<&R::ChatPosX, &R::ChatPosY, &R::ChatStr, &R::ChatStrIndex, &R::SoundId>(5)
      .Read<&R::CharacterPosX, &R::CharacterPosY, &R::AriseDir, &R::CharacterRes, &R::PlaySpeed>(10);
}

void CsvChatCfg::_Load() {
  // Unlike in CsvGuideCfg, a repeated index ends the reading, so lines further down the table are
  // absent too.
  LoadByKey(*this, m_dicData, &ChatCsvData::Index, {RepeatedKey::StopReading, "CsvChatCfg表中有重复字段:{0}"});
}

void CsvChatCfg::Describe(Engine::TypeInfo<CsvChatCfg>& type) {
  using T = CsvChatCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

// ---- Combat factors ----

float CsvFactorCfg::GetData(int32_t index) const {
  const float* factor = m_dicData.Find(index);
  // An absent factor gives 0, not 1, so a product that uses it comes to 0.
  return factor ? *factor : 0;
}

void CsvFactorCfg::_Load() {
  // The values are bare floats without a record type, so the rows are read by hand: index from
  // column 0, factor from column 1.
  constexpr RepeatedKey repeated{RepeatedKey::StopReading, "CsvFactorCfg表中有重复字段:{0}"};
  for (int32_t number = 0; number < GetFileNums(); ++number) {
    const CsvRow row = RowAt(number);
    const int32_t index = row.Int(0);
    // When Report answers false, loading ends and the factors so far stay. Indexes 0, 1, 1, 2
    // would then leave 0 and 1, without 2.
    if (m_dicData.Contains(index) && !repeated.Report(row, index)) return;
    m_dicData.Add(index, CellAs<float>(row.Text(1)));
  }
}

void CsvFactorCfg::Describe(Engine::TypeInfo<CsvFactorCfg>& type) {
  using T = CsvFactorCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

}  // namespace MavoGame
