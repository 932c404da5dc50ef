#pragma once

#include "engine/values/DateTime.h"
#include "framework/config/csv/CsvExWrapper.h"

class ObjectPoolPro;

// The tables of the asset build. None is registered, and only scripts load or save them. In the grouped ones a head row
// opens a group, and its member rows have "_" in the first column.
namespace MavoGame {

// A shader that a build has to contain.
struct BuildShaderData {
  std::string ShaderPath;

  static void Describe(Engine::TypeInfo<BuildShaderData>& type);
};

// The shaders that a build has to contain. Only kept for the scripts.
class CsvBuildShader : public CsvTable<CsvBuildShader> {
 public:
  void AddData(std::shared_ptr<BuildShaderData> data);
  void RemoveData(std::shared_ptr<BuildShaderData> data);
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvBuildShader>& type);

  RecordsByKey<BuildShaderData, std::string> m_map;
  RecordList<BuildShaderData> m_list;

 private:
  void _Load() override;
};

// The package and the name of a bundle.
struct BundlePathInfo {
  std::string pkgName, bundleName;

  static void Describe(Engine::TypeInfo<BundlePathInfo>& type);
};

// The numbers that a build has given to bundles.
class CsvBundleName2Index : public CsvTable<CsvBundleName2Index> {
 public:
  void AddData(int32_t key, std::shared_ptr<BundlePathInfo> data) { m_Map.Set(key, std::move(data)); }
  // The bundle's name and its package. An unknown index gives two empty texts.
  std::string GetAssetBundlePath(int32_t index, std::string& pkgName) const;
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvBundleName2Index>& type);

  RecordsByKey<BundlePathInfo> m_Map;

 private:
  void _Load() override;
};

// What a build knows of an asset that is downloaded later.
struct DPBundleData {
  std::string AssetName, AssetPath;
  int32_t AssetStatus = 0;
  Engine::DateTime Date;
  int32_t BundleRefCount = 0;
  Engine::Array<int32_t> AllDPBundles;

  void SetDirty();  // resets everything but the path

  static void Describe(Engine::TypeInfo<DPBundleData>& type);
};

// The assets that are downloaded later. Only kept for the scripts.
class CsvDPBundleTotal : public CsvTable<CsvDPBundleTotal> {
 public:
  void AddData(std::shared_ptr<DPBundleData> data);
  std::vector<std::string> GetAllFiles() const;  // the paths of status 1
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvDPBundleTotal>& type);

  RecordsByKey<DPBundleData, std::string> m_map;
  RecordList<DPBundleData> m_list;

 private:
  void _Load() override;
};

// A template that uses a file.
struct DPRecordDetails {
  std::string prefabPath;
  int32_t useDependent = 0;

  static void Describe(Engine::TypeInfo<DPRecordDetails>& type);
};

// When a file was changed, and the templates that use it.
struct DPFileRecord {
  Engine::DateTime changeDate;
  RecordList<DPRecordDetails> detailList;

  void RemoveRecord(std::string_view prefabPath);

  static void Describe(Engine::TypeInfo<DPFileRecord>& type);
};

// Grouped by the date of a change. Clear leaves fileDic.
class CsvDPFileRecord : public CsvTable<CsvDPFileRecord> {
 public:
  static constexpr std::string_view PlaceHolderStr = "_";

  void AddRecord(std::shared_ptr<DPFileRecord> record);
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvDPFileRecord>& type);

  MavoGame::RecordList<DPFileRecord> RecordList;
  RecordsByKey<DPFileRecord, std::string> fileDic;  // by template path

 private:
  void _Load() override;
};

// Grouped by folder.
class CsvPrefab2Bundle : public CsvTable<CsvPrefab2Bundle> {
 public:
  using BundlesByName = Engine::Dictionary<std::string, int32_t>;
  static constexpr std::string_view EmptyStr = "_";

  void AddData(std::string path, const BundlesByName& prefabDic);  // throws DuplicateKey
  int32_t GetAssetBundleIndex(std::string_view prefabPath) const;  // -1 when unknown
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvPrefab2Bundle>& type);

  Engine::Dictionary<std::string, BundlesByName> m_Map;

 private:
  void _Load() override;
};

// The templates that use an asset.
struct Res2Prefab {
  std::string AssetName;
  std::vector<std::string> AllPrefabs;

  static void Describe(Engine::TypeInfo<Res2Prefab>& type);
};

// Grouped by asset.
class CsvRes2Prefab : public CsvTable<CsvRes2Prefab> {
 public:
  static constexpr std::string_view PlaceHolderStr = "_";

  void AddData(std::shared_ptr<Res2Prefab> data);
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvRes2Prefab>& type);

  RecordList<Res2Prefab> m_list;

 private:
  void _Load() override;
};

// How often an asset is used, and its size.
struct RefData {
  std::string assetName;
  int32_t refCount = 0, resSize = 0, totalSize = 0;
  bool useDependent = false;

  static void Describe(Engine::TypeInfo<RefData>& type);
};

// How often assets are used. Only kept for the scripts.
class CsvResRefCount : public CsvTable<CsvResRefCount> {
 public:
  void AddRefData(std::shared_ptr<RefData> data);
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvResRefCount>& type);

  RecordsByKey<RefData, std::string> m_Map;
  RecordList<RefData> m_list;

 private:
  void _Load() override;
};

// How often an asset came into a pool and left it.
struct ResStatisticData {
  std::string resName;
  int32_t addTime = 0, removeTime = 0;

  static void Describe(Engine::TypeInfo<ResStatisticData>& type);
};

// What a pool held during a measurement.
struct ObjectPoolData {
  std::string poolName;
  RecordsByKey<ResStatisticData, std::string> resStatisticList;

  static void Describe(Engine::TypeInfo<ObjectPoolData>& type);
};

// Only saved, never loaded.
class CsvObjectPool : public CsvTable<CsvObjectPool> {
 public:
  void AddData(const ::ObjectPoolPro& /*pool*/) {}  // pools keep no statistics that could be taken over
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvObjectPool>& type);

  RecordsByKey<ObjectPoolData, std::string> allPoolDataDic;
};

}  // namespace MavoGame
