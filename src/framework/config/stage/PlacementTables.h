#pragma once

#include "framework/config/csv/CsvExWrapper.h"

// What stands on a stage at its start: monsters, trigger areas and patrol points. The texts hold the positions of
// monsters and points at half scale.
namespace MavoGame {

// A monster that stands on a map from the start.
struct CSVSceneMon {
  int32_t nGUID = 0, nSceneId = 0, nMonsterID = 0;
  Engine::Vector3 pos;
  float fDir = 0;
  Engine::Vector3 scale;
  float len = 0, width = 0;
  int32_t SpecialId = 0, BornAnimId = 0, TeamId = 0, TeamIndex = 0;

  static void Describe(Engine::TypeInfo<CSVSceneMon>& type);
};

// The monsters that stand on each map from the start.
class CsvMapMonCfg : public CsvTable<CsvMapMonCfg> {
 public:
  const RecordList<CSVSceneMon>* GetMonListFromSceneID(int32_t nMapID) const { return m_map.Find(nMapID); }
  void _Save() override;
  static void Describe(Engine::TypeInfo<CsvMapMonCfg>& type);

  ListsByKey<CSVSceneMon> m_map;

 private:
  void _Load() override;
};

// An area of a map for heroes to walk into: a row of CsvMapAreaCfg. docs/fights.md tells how it starts something.
struct MapAreaCsvData {
  int32_t StageId = 0, Id = 0, ResId = 0;
  Engine::Vector3 Pos;
  Engine::Vector3 Size{0, 1, 0};
  int32_t Dir = 0;
  std::optional<Engine::Array<int32_t>> EnterEvents;  // only kept for the scripts

  static void Describe(Engine::TypeInfo<MapAreaCsvData>& type);
};

// The areas of maps into which heroes walk.
class CsvMapAreaCfg : public CsvTable<CsvMapAreaCfg> {
 public:
  std::shared_ptr<MapAreaCsvData> GetCSVData(int32_t key, int32_t id) const;
  void _Save() override;
  static void Describe(Engine::TypeInfo<CsvMapAreaCfg>& type);

  ListsByKey<MapAreaCsvData> m_Data;  // by stage

 private:
  void _Load() override;
};

// A point of a patrol.
struct PointsCsvData {
  int32_t StageId = 0;
  int32_t Id = 0;  // the patrol path
  int32_t Index = 0;
  Engine::Vector2 Point;                         // in map units
  std::optional<Engine::Array<int32_t>> Events;  // only kept for the scripts

  static void Describe(Engine::TypeInfo<PointsCsvData>& type);
};

// The patrols, point by point.
class CsvPointsCfg : public CsvTable<CsvPointsCfg> {
 public:
  std::shared_ptr<PointsCsvData> GetCSVData(int32_t stageId, int32_t id, int32_t index) const;
  void _Save() override;
  static void Describe(Engine::TypeInfo<CsvPointsCfg>& type);

  // By stage, path and index.
  Engine::Dictionary<int32_t, Engine::Dictionary<int32_t, RecordsByKey<PointsCsvData>>> m_Data;

 private:
  void _Load() override;
};

}  // namespace MavoGame
