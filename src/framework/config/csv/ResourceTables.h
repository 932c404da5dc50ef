#pragma once

#include "framework/config/csv/CsvExWrapper.h"
#include "framework/config/csv/ResInfo.h"

// The tables that describe resources and bundles rather than rules.
namespace MavoGame {

// The bundle in which an asset of the fight game lies.
struct Res2ABData {
  std::string assetName;
  int32_t AssetType = 0;
  int32_t ABId = 0;  // the bundle that holds the asset

  static void Describe(Engine::TypeInfo<Res2ABData>& type);
};

// The bundles in which the fight game's assets lie.
class CsvRes2AB : public CsvTable<CsvRes2AB> {
 public:
  void AddData(std::shared_ptr<Res2ABData> data);
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvRes2AB>& type);

  RecordsByKey<Res2ABData, std::string> m_Map;
  RecordList<Res2ABData> m_list;

 private:
  void _Load() override;
};

// A bundle of the fight game, and those that it needs.
struct ABDependentData {
  int32_t ABId = 0;
  std::string ABName;
  int32_t ABType = 0;
  Engine::Array<int32_t> DependentIds;
  std::string ResPath;  // "package/bundle"

  static void Describe(Engine::TypeInfo<ABDependentData>& type);
};

// The fight game's bundles.
class CsvAssetBundleList : public CsvTable<CsvAssetBundleList> {
 public:
  void AddData(std::shared_ptr<ABDependentData> data);
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvAssetBundleList>& type);

  RecordsByKey<ABDependentData> m_map;
  RecordList<ABDependentData> m_list;

 private:
  void _Load() override;
};

// The resource list as the designers edit it; not registered. Clear leaves the map by id.
class AllResInfoCsv : public CsvTable<AllResInfoCsv> {
 public:
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<AllResInfoCsv>& type);

  RecordsByKey<ResInfo, std::string> m_mapNameResInfo;
  RecordsByKey<ResInfo> m_mapIDResInfo;
  RecordList<ResInfo> m_lstResinfo;

 private:
  void _Load() override;
};

// Resources for a scene to preload: a row of PreLoadCsv.
struct PreLoadCsvData {
  std::string bz;
  int32_t Index = 0, Type = 0;
  std::string modelResId, skillResId, soundResId;  // "label:name|label:name"

  static void Describe(Engine::TypeInfo<PreLoadCsvData>& type);
};

// Resources to preload, by name. Not registered: only kept for the scripts.
class PreLoadCsv : public CsvTable<PreLoadCsv> {
 public:
  // The resource ids of all rows of that id and type. Names that the resource list lacks are logged.
  std::vector<int32_t> GetData(int32_t csvId, int32_t type) const;
  std::vector<int32_t> GetData(const std::vector<int32_t>& csvIdList, int32_t type) const;
  static void Describe(Engine::TypeInfo<PreLoadCsv>& type);

  RecordsByKey<PreLoadCsvData> m_dicData;  // by row number, from 0

 private:
  void _Load() override;
  static void GetList(std::span<const std::string_view> strArray, std::vector<int32_t>& list);
};

}  // namespace MavoGame
