/*
 * Keeps the csv tables about built content: shaders, bundle indexes, dependencies, changed
 * templates, reference counts and object pools. Some tables have one record in each row. Others
 * are grouped: a head row opens a group, and the member rows below it carry
 * CsvDPFileRecord::PlaceHolderStr in column 0. Reading and writing must agree on that mark and on
 * the row order, since a member row belongs to the head above it. Tables with both a map and a
 * list fill them through one add method, so that both hold the same records.
 */
#include "framework/config/csv/BuildTables.h"

#include "engine/device/ContentMistakes.h"
#include "engine/device/Log.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "framework/config/csv/Shapes.h"

namespace MavoGame {
namespace {

// The first cell alone decides whether a row opens a group. The group that is open at the moment
// plays no part, so its parameter has no name.
bool IsNoPlaceholderRow(const CsvRow& row, const void* /*open*/) {
  return row.Text(0) != CsvDPFileRecord::PlaceHolderStr;
}

// Writes the counterpart of what IsNoPlaceholderRow recognises: the mark in column 0, the name in
// 1 and the value in 2. Tables that have only names leave the third cell empty.
void AddMemberRow(CsvExWrapper& table, const std::string& name, const std::string& value = "") {
  AddRow(table, {std::string(CsvDPFileRecord::PlaceHolderStr), name, value});
}

// A date that can't be parsed is reported, and the record stays with the changeDate it had before,
// so its details are not lost. Only a FormatError is handled here; other exceptions pass through.
void ReadChangeDate(std::string_view text, DPFileRecord& record) {
  try {
    record.changeDate = CellAs<Engine::DateTime>(text);
  } catch (const Engine::FormatError&) {
    Engine::ReportMistake("DPFileRecord 转换时间失败:" + std::string(text));
  }
}

}  // namespace

// ---- Shaders to build ----

void BuildShaderData::Describe(Engine::TypeInfo<BuildShaderData>& type) {
  using R = BuildShaderData;
  Columns(type).Read<&R::ShaderPath>(0);
}

void CsvBuildShader::AddData(std::shared_ptr<BuildShaderData> data) {
  AddToMapAndList(std::move(data), &BuildShaderData::ShaderPath, m_map, m_list);
}

// Pass the very record that was added. The map entry is found by path, but the list is searched by
// pointer, so an equal copy would not be found there.
void CsvBuildShader::RemoveData(std::shared_ptr<BuildShaderData> data) {
  if (!data) return;
  m_map.Remove(data->ShaderPath);
  if (const auto listed = std::ranges::find(m_list, data); listed != m_list.end()) m_list.erase(listed);
}

void CsvBuildShader::_Load() {
  // Rows go in through AddData, so that the map and the list are filled together.
  LoadThrough(*this, &CsvBuildShader::AddData);
}

void CsvBuildShader::_Save() {
  SaveRecords(*this, m_list);
}

void CsvBuildShader::Clear() {
  CsvExWrapper::Clear();
  m_map.Clear();
  m_list.clear();
}

void CsvBuildShader::Describe(Engine::TypeInfo<CsvBuildShader>& type) {
  using T = CsvBuildShader;
  DescribeTable<&T::m_map, &T::m_list, &T::AddData, &T::RemoveData>(type);
}

// ---- Bundle indexes ----

void BundlePathInfo::Describe(Engine::TypeInfo<BundlePathInfo>& type) {
  using R = BundlePathInfo;
  // The fields start at column 1 because column 0 holds the index. That is the key of the map and
  // no part of this record, so _Load reads it separately.
  Columns(type).Read<&R::pkgName, &R::bundleName>(1);
  type.Constructor<std::string, std::string>();
}

// For an unknown index the result is empty and pkgName keeps whatever the caller had in it, so
// check the result before using pkgName.
std::string CsvBundleName2Index::GetAssetBundlePath(int32_t index, std::string& pkgName) const {
  const std::shared_ptr<BundlePathInfo> info = FindRecord(&m_Map, index);
  if (!info) return "";
  pkgName = info->pkgName;
  return info->bundleName;
}

void CsvBundleName2Index::_Load() {
  ForEachRow(*this, [&](const CsvRow& row) { AddData(row.Int(0), ReadRecord<BundlePathInfo>(row)); });
  Engine::Log::Error("[合包测试] CsvBundleName2Index 总数据量为:" + std::to_string(m_Map.Count()));
}

void CsvBundleName2Index::_Save() {
  ClearCsvEx();
  for (const auto& [index, info] : m_Map) {
    // The index is written by hand in front of the two fields, in the order that _Load and
    // BundlePathInfo::Describe expect: columns 0, 1 and 2.
    if (info) AddRow(*this, {std::to_string(index), info->pkgName, info->bundleName});
  }
}

void CsvBundleName2Index::Clear() {
  CsvExWrapper::Clear();
  m_Map.Clear();
}

void CsvBundleName2Index::Describe(Engine::TypeInfo<CsvBundleName2Index>& type) {
  using T = CsvBundleName2Index;
  DescribeTable<&T::m_Map, &T::AddData, &T::GetAssetBundlePath>(type);
}

// ---- Dependency packages ----

void DPBundleData::Describe(Engine::TypeInfo<DPBundleData>& type) {
  using R = DPBundleData;
  Columns(type)
      .Read<&R::AssetName, &R::AssetPath, &R::AssetStatus, &R::Date, &R::BundleRefCount, &R::AllDPBundles>(0)
      .Also<&R::SetDirty>();
}

// Sets every field but the path back to its default. The exchange resets the whole record and
// hands out the old one, whose path is then put back. The path has to survive because
// CsvDPBundleTotal uses it as the key of its map.
void DPBundleData::SetDirty() {
  AssetPath = std::exchange(*this, {}).AssetPath;
}

void CsvDPBundleTotal::AddData(std::shared_ptr<DPBundleData> data) {
  AddToMapAndList(std::move(data), &DPBundleData::AssetPath, m_map, m_list);
}

std::vector<std::string> CsvDPBundleTotal::GetAllFiles() const {
  std::vector<std::string> paths;
  for (const std::shared_ptr<DPBundleData>& data : m_list) {
    // Only assets with status 1 are listed, in the order of m_list.
    if (data && data->AssetStatus == 1) paths.push_back(data->AssetPath);
  }
  return paths;
}

void CsvDPBundleTotal::_Load() {
  LoadThrough(*this, &CsvDPBundleTotal::AddData);
}

void CsvDPBundleTotal::_Save() {
  SaveRecords(*this, m_list);
}

void CsvDPBundleTotal::Clear() {
  CsvExWrapper::Clear();
  m_map.Clear();
  m_list.clear();
}

void CsvDPBundleTotal::Describe(Engine::TypeInfo<CsvDPBundleTotal>& type) {
  using T = CsvDPBundleTotal;
  DescribeTable<&T::m_map, &T::m_list, &T::AddData, &T::GetAllFiles>(type);
}

// ---- Changes of templates ----

void DPRecordDetails::Describe(Engine::TypeInfo<DPRecordDetails>& type) {
  using R = DPRecordDetails;
  // The mark in column 0 makes each detail a member row, so that loading attaches it to the record
  // above it. The fields therefore start at column 1.
  Columns(type).Label(0, CsvDPFileRecord::PlaceHolderStr).Read<&R::prefabPath, &R::useDependent>(1);
}

void DPFileRecord::Describe(Engine::TypeInfo<DPFileRecord>& type) {
  using R = DPFileRecord;
  // A record's own row has only the date. Its details are not a column but follow as rows of their
  // own, which _Load and _Save handle.
  Columns(type).Note<&R::changeDate>(0).ReadBy<ReadChangeDate>(0).Also<&R::detailList, &R::RemoveRecord>();
}

void DPFileRecord::RemoveRecord(std::string_view prefabPath) {
  const auto detail = FindFirst(&detailList, [&](const DPRecordDetails& any) { return any.prefabPath == prefabPath; });
  if (!detail) return Engine::Log::Error("DPFileRecord移除记录未找到 :" + std::string(prefabPath));
  // The search by pointer is sure to succeed, as `detail` was just taken from this list. If
  // several details have the path, only the first goes.
  detailList.erase(std::ranges::find(detailList, detail));
}

// Indexes the record under the path of each of its details, so the details must be in place before
// the call; those added later are not in fileDic. When two details have the same path, the first
// keeps the entry and the second is reported, but its record stays in RecordList.
void CsvDPFileRecord::AddRecord(std::shared_ptr<DPFileRecord> record) {
  if (!record) return;
  RecordList.push_back(record);
  for (const std::shared_ptr<DPRecordDetails>& detail : record->detailList) {
    if (!detail) continue;
    if (fileDic.Contains(detail->prefabPath)) {
      Engine::ReportMistake("解析DPFileRecord.csv文件出错 有两个相同记录:" + detail->prefabPath);
    } else {
      fileDic.Add(detail->prefabPath, record);
    }
  }
}

void CsvDPFileRecord::_Load() {
  // A row without the mark starts a record, and the marked rows after it add to its detailList.
  // AddRecord is the `file` step, and not part of readHead, because it goes through the finished
  // list of details.
  const GroupedRows<DPFileRecord> groups{
      .isHead = IsNoPlaceholderRow,
      .readHead = ReadRecord<DPFileRecord>,
      .readMember = [](const CsvRow& row,
                       DPFileRecord& record) { record.detailList.push_back(ReadRecord<DPRecordDetails>(row)); },
      .file = [&](std::shared_ptr<DPFileRecord> record) { AddRecord(std::move(record)); },
      .orphan =
          [](const CsvRow&) {
            // A member row above the first head row has no record that it could join.
            Engine::ReportMistake("CsvDPFileRecord load失败: 无changeDate信息");
            return false;
          }};
  groups.Load(*this);
}

void CsvDPFileRecord::_Save() {
  ClearCsvEx();
  // The sorted list replaces RecordList, so saving also changes the order in memory: oldest date
  // first.
  RecordList = SortedBy(RecordList, &DPFileRecord::changeDate);
  for (const std::shared_ptr<DPFileRecord>& record : RecordList) {
    // The head row has to come directly before its details, because on loading they join the last
    // head above them.
    AddRows<DPFileRecord>(*this, {record});
    AddRows(*this, record->detailList);
  }
}

void CsvDPFileRecord::Clear() {
  CsvExWrapper::Clear();
  RecordList.clear();
}

void CsvDPFileRecord::Describe(Engine::TypeInfo<CsvDPFileRecord>& type) {
  using T = CsvDPFileRecord;
  DescribeTable<&T::PlaceHolderStr, &T::RecordList, &T::fileDic, &T::AddRecord>(type);
}

// ---- The bundle of each template ----

void CsvPrefab2Bundle::AddData(std::string path, const BundlesByName& prefabDic) {
  m_Map.Add(std::move(path), prefabDic);
}

// Splits the lowered path at its last slash: "UI/Shop/Item.prefab" looks for "item.prefab" in the
// folder "ui/shop". Only the question is lowered here, so folders and names must be in lower case
// in the table to be found. A path without a slash, an unknown folder and an unknown name all give
// -1.
int32_t CsvPrefab2Bundle::GetAssetBundleIndex(std::string_view prefabPath) const {
  const std::string path = Engine::ToLower(prefabPath);
  const size_t slash = path.rfind('/');
  const BundlesByName* folder = slash == path.npos ? nullptr : m_Map.Find(path.substr(0, slash));
  const int32_t* index = folder ? folder->Find(path.substr(slash + 1)) : nullptr;
  return index ? *index : -1;
}

void CsvPrefab2Bundle::_Load() {
  // The open group is just the name of the folder. The head row puts an empty folder into m_Map at
  // once, and the member rows look it up there, so no `file` step is needed.
  const GroupedRows<std::string> folders{.isHead = IsNoPlaceholderRow,
                                         .readHead =
                                             [&](const CsvRow& row) {
                                               if (m_Map.Contains(row.Text(0))) row.RefuseKey(row.Text(0));
                                               AddData(std::string(row.Text(0)), {});
                                               return std::make_shared<std::string>(row.Text(0));
                                             },
                                         .readMember =
                                             [&](const CsvRow& row, const std::string& folder) {
                                               BundlesByName& bundles = m_Map.At(folder);
                                               // The check has to come before the assignment, which
                                               // makes no difference between a new name and one
                                               // that is already there. The same name may occur
                                               // again in another folder.
                                               if (bundles.Contains(row.Text(1))) row.RefuseKey(row.Text(1));
                                               bundles[row.Text(1)] = row.Int(2);
                                             }};
  folders.Load(*this);
  Engine::Log::Error("[合包测试] CsvPrefab2Bundle 总数据量为:" + std::to_string(m_Map.Count()));
}

void CsvPrefab2Bundle::_Save() {
  ClearCsvEx();
  for (const auto& [folder, bundles] : m_Map) {
    // The folder's row is written even when it has no bundles, so an empty folder is still there
    // after loading.
    AddRow(*this, {folder});
    for (const auto& [name, index] : bundles) AddMemberRow(*this, name, std::to_string(index));
  }
}

void CsvPrefab2Bundle::Clear() {
  CsvExWrapper::Clear();
  m_Map.Clear();
}

void CsvPrefab2Bundle::Describe(Engine::TypeInfo<CsvPrefab2Bundle>& type) {
  using T = CsvPrefab2Bundle;
  DescribeTable<&T::EmptyStr, &T::m_Map, &T::AddData, &T::GetAssetBundleIndex>(type);
}

// ---- The templates that use an asset ----

void Res2Prefab::Describe(Engine::TypeInfo<Res2Prefab>& type) {
  using R = Res2Prefab;
  // Only the asset's name is a column. Each template path has a member row of its own, with the
  // path in column 1.
  Columns(type).Read<&R::AssetName>(0).Also<&R::AllPrefabs>();
}

void CsvRes2Prefab::AddData(std::shared_ptr<Res2Prefab> data) {
  if (data) m_list.push_back(std::move(data));
}

void CsvRes2Prefab::_Load() {
  // The head row names an asset, and each member row below adds one path to AllPrefabs. Paths are
  // not compared, so a repeated one is kept twice.
  const GroupedRows<Res2Prefab> groups{
      .isHead = IsNoPlaceholderRow,
      .readHead = ReadRecord<Res2Prefab>,
      .readMember = [](const CsvRow& row, Res2Prefab& asset) { asset.AllPrefabs.emplace_back(row.Text(1)); },
      .file = [&](std::shared_ptr<Res2Prefab> asset) { AddData(std::move(asset)); },
      .orphan =
          [](const CsvRow&) {
            Engine::ReportMistake("CsvRes2Prefab 解析错误");
            return true;
          }};
  groups.Load(*this);
}

void CsvRes2Prefab::_Save() {
  ClearCsvEx();
  for (const std::shared_ptr<Res2Prefab>& asset : m_list) {
    if (!asset) continue;
    // An asset that no template uses still gets its head row.
    AddRow(*this, {asset->AssetName});
    for (const std::string& path : asset->AllPrefabs) AddMemberRow(*this, path);
  }
}

void CsvRes2Prefab::Clear() {
  CsvExWrapper::Clear();
  m_list.clear();
}

void CsvRes2Prefab::Describe(Engine::TypeInfo<CsvRes2Prefab>& type) {
  using T = CsvRes2Prefab;
  DescribeTable<&T::PlaceHolderStr, &T::m_list, &T::AddData>(type);
}

// ---- Reference counts ----

void RefData::Describe(Engine::TypeInfo<RefData>& type) {
  using R = RefData;
  Columns(type).Read<&R::assetName, &R::refCount, &R::resSize, &R::totalSize, &R::useDependent>(0);
}

void CsvResRefCount::AddRefData(std::shared_ptr<RefData> data) {
  AddToMapAndList(std::move(data), &RefData::assetName, m_Map, m_list);
}

void CsvResRefCount::_Load() {
  LoadThrough(*this, &CsvResRefCount::AddRefData);
}

void CsvResRefCount::_Save() {
  // Puts the largest total first, so sizes 10, 300 and 40 are written as 300, 40, 10. m_list
  // itself keeps the new order, while the map by name is not affected.
  m_list = SortedBy(m_list, &RefData::totalSize, std::greater());
  SaveRecords(*this, m_list);
}

void CsvResRefCount::Clear() {
  CsvExWrapper::Clear();
  m_Map.Clear();
  m_list.clear();
}

void CsvResRefCount::Describe(Engine::TypeInfo<CsvResRefCount>& type) {
  using T = CsvResRefCount;
  DescribeTable<&T::m_Map, &T::m_list, &T::AddRefData>(type);
}

// ---- Statistics of object pools ----

void ResStatisticData::Describe(Engine::TypeInfo<ResStatisticData>& type) {
  using R = ResStatisticData;
  // Column 0 has the same mark as in the other grouped tables, which sets these rows apart from
  // the line that names their pool.
  Columns(type).Label(0, CsvDPFileRecord::PlaceHolderStr).Read<&R::resName, &R::addTime, &R::removeTime>(1);
}

void ObjectPoolData::Describe(Engine::TypeInfo<ObjectPoolData>& type) {
  using R = ObjectPoolData;
  // A pool has no columns to read or write. Its head line is put together in CsvObjectPool::_Save.
  Columns(type).Also<&R::poolName, &R::resStatisticList>();
}

void CsvObjectPool::_Save() {
  ClearCsvEx();
  for (const auto& [name, pool] : allPoolDataDic) {
    if (!pool) continue;
    // Name and count share one cell: a pool "Bullet" with 3 entries gives "Bullet 数量:3". The
    // entries follow as rows of their own.
    AddRow(*this, {Engine::Format("{0} 数量:{1}", pool->poolName, pool->resStatisticList.Count())});
    AddRows(*this, pool->resStatisticList.Values());
  }
}

void CsvObjectPool::Clear() {
  CsvExWrapper::Clear();
  allPoolDataDic.Clear();
}

void CsvObjectPool::Describe(Engine::TypeInfo<CsvObjectPool>& type) {
  using T = CsvObjectPool;
  DescribeTable<&T::allPoolDataDic>(type);
}

}  // namespace MavoGame
