/*
 * Loads the tables that say where a fight takes place: maps, scenes, scene events, card-battle
 * fields and the waves of an exploration. Most cells are bound to fields by column number, while a
 * leave point and the fog distances go through small readers of their own. Maps are special in
 * that their dictionary is static and existing records are overwritten rather than replaced.
 * Exploration waves are kept as a list for each map, the others as one record for each id.
 */
#include "framework/config/stage/MapTables.h"

#include "engine/device/ContentMistakes.h"
#include "framework/config/csv/Shapes.h"

namespace MavoGame {
namespace {

void ReadLeavePoint(std::string_view text, MapListCsvInfo& map) {
  // An empty cell leaves LeavePoint as it was, without a complaint.
  if (text.empty()) return;
  // The id comes from the record, so column 0 must be read before this cell. The text is held in a
  // local so that it lives until ReadCell is done.
  const std::string complaint = "maplist LeavePoint配置错误，id: " + std::to_string(map.m_MapId);
  ReadCell(text, {.keepsEmptyParts = true, .complaint = complaint}, map.LeavePoint);
}

void ReadFogDistances(std::string_view text, CsvSceneInfo& scene) {
  // One cell carries both distances: a pair of 10 and 60 starts the fog at 10 and ends it at 60.
  const auto distances = CellAs<Engine::Vector2>(text, {.isStrict = true, .keepsEmptyParts = true});
  scene.m_fogDistanceStart = distances.x;
  scene.m_fogDistanceEnd = distances.y;
}

}  // namespace

// ---- Maps ----

void MapListCsvInfo::Describe(Engine::TypeInfo<MapListCsvInfo>& type) {
  using R = MapListCsvInfo;
  // Column numbers count on from the first field of each list, so mini map values fill columns 8
  // to 12 and TimelineId is column 22. A createPos may be missing, but one that is malformed draws
  // the complaint.
  Columns(type)
      .Read<&R::m_MapId, &R::m_CId>(0)
      .Note<&R::m_Name>(2)
      .Read<&R::m_MonsterPath, &R::m_MapWidth, &R::m_MapHight>(3)
      .Read<&R::m_createPos>(6, {.keepsEmptyParts = true, .isOptional = true, .complaint = "maplist CreatePos配置错误"})
      .Read<&R::m_createDir, &R::Mini_ResId, &R::Mini_MinPosX, &R::Mini_MinPosY, &R::Mini_SizeX, &R::Mini_SizeY>(7)
      .Read<&R::isMasterLockHP, &R::ShowWeakGuide, &R::LoadingBG, &R::MasterCanMoveShoot, &R::ShowBossHPByTL>(13)
      .Read<&R::RedBorder, &R::GreenBorder>(18)
      .ReadBy<ReadLeavePoint>(20)
      .Also<&R::LeavePoint>()
      .Read<&R::AutoPolyline, &R::TimelineId>(21);
}

void CsvMapCfg::_Load() {
  ForEachRow(*this, [](const CsvRow& row) {
    // The lambda needs no capture because the dictionary is static. Reading into the existing
    // object keeps pointers that were handed out earlier up to date; a new object would leave
    // their holders with old values. A repeated id within one file is overwritten by its later
    // row.
    std::shared_ptr<MapListCsvInfo>& map = m_dicMapInfo[row.Int(0)];
    if (!map) map = std::make_shared<MapListCsvInfo>();
    Columns<MapListCsvInfo>::Layout().Read(row, map.get());
  });
}

void CsvMapCfg::Describe(Engine::TypeInfo<CsvMapCfg>& type) {
  using T = CsvMapCfg;
  DescribeTable<&T::m_dicMapInfo, &T::GetMapInfoCSV>(type);
}

// ---- Scenes ----

void CsvSceneInfo::Describe(Engine::TypeInfo<CsvSceneInfo>& type) {
  using R = CsvSceneInfo;
  // Column 2 is read twice, as raw text into m_Size and as a vector into m_vSize. Column 10 is not
  // bound to a field: the four numbers from 6 end at 9, and the strict id lists take 11 to 14.
  Columns(type)
      .Read<&R::m_SceneID, &R::m_ResID, &R::m_Size>(0)
      .Read<&R::m_vSize>(2, kUnderscoreVector)
      .Read<&R::m_LightMap, &R::m_FogColor>(3)
      .ReadBy<ReadFogDistances>(5)
      .Also<&R::m_fogDistanceStart, &R::m_fogDistanceEnd>()
      .Read<&R::m_bgm, &R::m_SceneType, &R::m_staticData, &R::m_heightData>(6)
      .Read<&R::m_reLoadMonsterId, &R::m_ReLoadTimeLineResId, &R::m_ReLoadEffectResId, &R::m_ReLoadSoundResId>(
          11, {.isStrict = true});
}

std::shared_ptr<CsvSceneInfo> CsvSceneCfg::GetSceneInfo(uint32_t sceneID) const {
  std::shared_ptr<CsvSceneInfo> scene = FindRecord(&m_SceneDict, sceneID);
  // The miss is reported, but null is still returned, so callers have to check the result.
  if (!scene) Engine::ReportMistake("获取无效场景数据：" + std::to_string(sceneID));
  return scene;
}

void CsvSceneCfg::_Load() {
  LoadByKey(*this, m_SceneDict, &CsvSceneInfo::m_SceneID, {RepeatedKey::Error});
}

void CsvSceneCfg::Clear() {
  CsvExWrapper::Clear();
  // Without this, scenes of an earlier load would still be found by GetSceneInfo.
  m_SceneDict.Clear();
}

void CsvSceneCfg::Describe(Engine::TypeInfo<CsvSceneCfg>& type) {
  using T = CsvSceneCfg;
  DescribeTable<&T::m_SceneDict, &T::GetSceneInfo>(type);
}

// ---- Scene events ----

void SceneEventCSV::Describe(Engine::TypeInfo<SceneEventCSV>& type) {
  using R = SceneEventCSV;
  Columns(type).Read<&R::Id, &R::GameName, &R::Type, &R::Para>(0);
}

void CsvSceneEventCfg::_Load() {
  LoadByKey(*this, m_CSV, &SceneEventCSV::Id, {RepeatedKey::Error});
}

void CsvSceneEventCfg::Clear() {
  CsvExWrapper::Clear();
  m_CSV.Clear();
}

void CsvSceneEventCfg::Describe(Engine::TypeInfo<CsvSceneEventCfg>& type) {
  using T = CsvSceneEventCfg;
  // Lets scripts leave out the second argument of GetCSV, which the lookup ignores anyway.
  DescribeTable<&T::m_CSV, &T::GetCSV>(type).Defaults(0);
}

// ---- Card-battle fields ----

void CardBattleFieldData::Describe(Engine::TypeInfo<CardBattleFieldData>& type) {
  using R = CardBattleFieldData;
  Columns(type).Read<&R::index, &R::ResId, &R::CenterPos>(0);
}

void CsvCardBattleFieldCfg::_Load() {
  LoadByKey(*this, dataDict, &CardBattleFieldData::index, {RepeatedKey::Error});
}

void CsvCardBattleFieldCfg::Describe(Engine::TypeInfo<CsvCardBattleFieldCfg>& type) {
  using T = CsvCardBattleFieldCfg;
  DescribeTable<&T::dataDict, &T::GetData>(type);
}

// ---- Exploration waves ----

void MapExploreConfig::Describe(Engine::TypeInfo<MapExploreConfig>& type) {
  using R = MapExploreConfig;
  // SelfPos and EnemyPos have rules of their own, so that a malformed cell is reported under the
  // name of its column.
  Columns(type)
      .Read<&R::MapID, &R::WaveID, &R::CenterPos, &R::BattleFieldDir>(0)
      .Read<&R::SelfPos>(4, {.keepsEmptyParts = true, .complaint = "MapExplore SelfPos配置错误"})
      .Read<&R::EnemyPos>(5, {.keepsEmptyParts = true, .complaint = "MapExplore EnemyPos配置错误"})
      .Read<&R::RebornPos, &R::RebornDir, &R::WinRebonDir, &R::IsBoss, &R::CardBattleCenterPos>(6);
}

void CsvMapExploreCfg::_Load() {
  // Rows with the same map id are waves of one map and so no mistake; they are gathered in one
  // list.
  LoadListsByKey(*this, m_ConfigDict);
}

void CsvMapExploreCfg::Clear() {
  CsvExWrapper::Clear();
  m_ConfigDict.Clear();
}

void CsvMapExploreCfg::Describe(Engine::TypeInfo<CsvMapExploreCfg>& type) {
  using T = CsvMapExploreCfg;
  // The C++ lookup returns a plain pointer into the dictionary, valid only until Clear or another
  // change removes the entry. Scripts get theirs through EntryLookup under the same name.
  DescribeTable<&T::m_ConfigDict>(type).Raw("GetMapExploreConfigs", EntryLookup<T, &T::m_ConfigDict>);
}

}  // namespace MavoGame
