#pragma once

#include "framework/config/csv/CsvExWrapper.h"

// Where a fight takes place: maps, their scenes, card-battle fields and exploration waves.
namespace MavoGame {

// A map of the fight game: its scene, its size, and where the heroes start.
struct MapListCsvInfo {
  int32_t m_MapId = 0;
  int32_t m_CId = 0;  // the scene
  std::string m_Name, m_MonsterPath;
  int32_t m_MapWidth = 0, m_MapHight = 0;
  Engine::Vector2 m_createPos;  // where the heroes start, in map units
  int32_t m_createDir = 0;
  int32_t Mini_ResId = 0;  // the mini map's sprite
  float Mini_MinPosX = 0, Mini_MinPosY = 0, Mini_SizeX = 0, Mini_SizeY = 0;
  bool isMasterLockHP = false, ShowWeakGuide = false;
  Engine::Array<int32_t> LoadingBG;
  bool MasterCanMoveShoot = false, ShowBossHPByTL = false;
  float RedBorder = 0, GreenBorder = 0;
  Engine::Vector3 LeavePoint;
  std::optional<Engine::Array<Engine::Vector2>> AutoPolyline;
  int32_t TimelineId = 0;

  static void Describe(Engine::TypeInfo<MapListCsvInfo>& type);
};

// The maps of the fight game.
class CsvMapCfg : public CsvTable<CsvMapCfg> {
 public:
  std::shared_ptr<MapListCsvInfo> GetMapInfoCSV(int32_t nScenceID) const {
    return FindRecord(&m_dicMapInfo, nScenceID);
  }
  static void Describe(Engine::TypeInfo<CsvMapCfg>& type);

  // Shared by all map tables, and so kept beyond the registry: a later load updates the records in place.
  static inline RecordsByKey<MapListCsvInfo> m_dicMapInfo;

 private:
  void _Load() override;
};

// A scene of the fight game: its model, fog and music.
struct CsvSceneInfo {
  uint32_t m_SceneID = 0, m_ResID = 0;
  std::string m_Size;
  Engine::Vector3 m_vSize;
  int32_t m_LightMap = 0;
  Engine::Colour m_FogColor{0, 0, 0, 1};
  float m_fogDistanceStart = 0, m_fogDistanceEnd = 0;
  int32_t m_bgm = 0, m_SceneType = 0, m_staticData = 0, m_heightData = 0;
  std::vector<int32_t> m_reLoadMonsterId, m_ReLoadTimeLineResId, m_ReLoadEffectResId, m_ReLoadSoundResId;

  static void Describe(Engine::TypeInfo<CsvSceneInfo>& type);
};

// The scenes of the fight game.
class CsvSceneCfg : public CsvTable<CsvSceneCfg> {
 public:
  std::shared_ptr<CsvSceneInfo> GetSceneInfo(uint32_t sceneID) const;  // logs a miss
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvSceneCfg>& type);

  RecordsByKey<CsvSceneInfo, uint32_t> m_SceneDict;

 private:
  void _Load() override;
};

// Something for a part of a scene to do at an event. Only kept for the scripts.
struct SceneEventCSV {
  int32_t Id = 0;
  std::string GameName;
  int32_t Type = 0;
  std::string Para;

  static void Describe(Engine::TypeInfo<SceneEventCSV>& type);
};

// What parts of scenes are to do at events. Only kept for the scripts.
class CsvSceneEventCfg : public CsvTable<CsvSceneEventCfg> {
 public:
  std::shared_ptr<SceneEventCSV> GetCSV(int32_t key, int32_t /*casterResId*/ = 0) const {
    return FindRecord(&m_CSV, key);
  }
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvSceneEventCfg>& type);

  RecordsByKey<SceneEventCSV> m_CSV;

 private:
  void _Load() override;
};

// A field for heroes to be lined up on. Only kept for the scripts.
struct CardBattleFieldData {
  int32_t index = 0, ResId = 0;
  Engine::Vector3 CenterPos;

  static void Describe(Engine::TypeInfo<CardBattleFieldData>& type);
};

// The fields for heroes to be lined up on. Only kept for the scripts.
class CsvCardBattleFieldCfg : public CsvTable<CsvCardBattleFieldCfg> {
 public:
  std::shared_ptr<CardBattleFieldData> GetData(int32_t index) const { return FindRecord(&dataDict, index); }
  static void Describe(Engine::TypeInfo<CsvCardBattleFieldCfg>& type);

  RecordsByKey<CardBattleFieldData> dataDict;

 private:
  void _Load() override;
};

// A fight on the way through a map: where it takes place and where everybody stands. Only kept for the scripts.
struct MapExploreConfig {
  int32_t MapID = 0, WaveID = 0;
  Engine::Vector2 CenterPos;
  int32_t BattleFieldDir = 0;
  std::optional<Engine::Array<Engine::Vector2>> SelfPos, EnemyPos;
  Engine::Vector2 RebornPos;
  int32_t RebornDir = 0, WinRebonDir = 0, IsBoss = 0;
  Engine::Vector2 CardBattleCenterPos;

  static void Describe(Engine::TypeInfo<MapExploreConfig>& type);
};

// The fights on the way through each map. Only kept for the scripts.
class CsvMapExploreCfg : public CsvTable<CsvMapExploreCfg> {
 public:
  const RecordList<MapExploreConfig>* GetMapExploreConfigs(int32_t mapID) const { return m_ConfigDict.Find(mapID); }
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvMapExploreCfg>& type);

  ListsByKey<MapExploreConfig> m_ConfigDict;

 private:
  void _Load() override;
};

}  // namespace MavoGame
