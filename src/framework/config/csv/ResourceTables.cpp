/*
 * Maps the columns of the asset, bundle, resource and preload tables to record fields, and files
 * the rows in maps and lists. The Describe methods give the layouts by which ReadRecord fills a
 * record and SaveRecords writes it. Loading goes row by row, while saving replaces the table's
 * rows with the records of the list, not of the map. PreLoadCsv turns names into ids through
 * ResourceList, so that list must have been read before GetData is called.
 */
#include "framework/config/csv/ResourceTables.h"

#include "base/containers/JGameStream.h"
#include "engine/device/ContentMistakes.h"
#include "engine/values/Text.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/config/csv/Shapes.h"

namespace MavoGame {

// ---- The bundle of each asset ----

void Res2ABData::Describe(Engine::TypeInfo<Res2ABData>& type) {
  using R = Res2ABData;
  // The order of the members is the order of the columns, so moving one here changes how existing
  // tables are read.
  Columns(type).Read<&R::assetName, &R::AssetType, &R::ABId>(0);
}

void CsvRes2AB::AddData(std::shared_ptr<Res2ABData> data) {
  AddToMapAndList(std::move(data), &Res2ABData::assetName, m_Map, m_list);
}

void CsvRes2AB::_Load() {
  LoadThrough(*this, &CsvRes2AB::AddData);
}

void CsvRes2AB::_Save() {
  // Rows come from the list, so an asset name that was loaded twice is also written twice,
  // although the map knows only the later record.
  SaveRecords(*this, m_list);
}

void CsvRes2AB::Clear() {
  CsvExWrapper::Clear();
  m_Map.Clear();
  m_list.clear();
}

void CsvRes2AB::Describe(Engine::TypeInfo<CsvRes2AB>& type) {
  using T = CsvRes2AB;
  DescribeTable<&T::m_Map, &T::m_list, &T::AddData>(type);
}

// ---- Bundles and their dependencies ----

void ABDependentData::Describe(Engine::TypeInfo<ABDependentData>& type) {
  using R = ABDependentData;
  // ResPath is the fifth member from column 0, hence the 4 for SaveBy. Only the written cell is in
  // lower case; the record keeps its spelling.
  Columns(type)
      .Read<&R::ABId, &R::ABName, &R::ABType, &R::DependentIds, &R::ResPath>(0)
      .SaveBy<[](const R& bundle) { return Engine::ToLower(bundle.ResPath); }>(4);
}

void CsvAssetBundleList::AddData(std::shared_ptr<ABDependentData> data) {
  AddToMapAndList(std::move(data), &ABDependentData::ABId, m_map, m_list);
}

void CsvAssetBundleList::_Load() {
  LoadThrough(*this, &CsvAssetBundleList::AddData);
}

void CsvAssetBundleList::_Save() {
  // The member itself is replaced by the sorted list, so saving also changes the order that later
  // users of m_list see. Bundles with equal ids keep their order.
  m_list = SortedBy(m_list, &ABDependentData::ABId);
  SaveRecords(*this, m_list);
}

void CsvAssetBundleList::Clear() {
  CsvExWrapper::Clear();
  m_map.Clear();
  m_list.clear();
}

void CsvAssetBundleList::Describe(Engine::TypeInfo<CsvAssetBundleList>& type) {
  using T = CsvAssetBundleList;
  DescribeTable<&T::m_map, &T::m_list, &T::AddData>(type);
}

// ---- The resource list ----

void ResInfo::Describe(Engine::TypeInfo<ResInfo>& type) {
  using R = ResInfo;
  // The name is put in lower case once the columns are read, so "Icon_A" is filed as "icon_a" in
  // the map by name. ResourceList::Read fills its records with Load and does not pass through this
  // step.
  Columns(type)
      .Read<&R::nResID, &R::strName, &R::strUrl, &R::iType, &R::m_size, &R::m_bDepend, &R::bz>(0)
      .Then<[](R& info) { info.strName = Engine::ToLower(info.strName); }>()
      .Also<&R::PKG_NAME, &R::GetAssetPath, &R::GetAssetBundlePath, &R::Save, &R::Load, &R::PrefixString2Type,
            &R::IsMainResFile>();
  type.Property<[] { return MainResPrefix; }>("MainResPrefix");
}

void AllResInfoCsv::_Load() {
  ForEachRow(*this, [&](const CsvRow& row) {
    const std::shared_ptr<ResInfo> info = ReadRecord<ResInfo>(row);
    // The later row wins here, for ids and names alike, whereas ResourceList::Read keeps the
    // first. The list still holds both rows, and so does a saved table.
    m_mapIDResInfo.Set(info->nResID, info);
    AddToMapAndList(info, &ResInfo::strName, m_mapNameResInfo, m_lstResinfo);
  });
}

void AllResInfoCsv::_Save() {
  m_lstResinfo = SortedBy(m_lstResinfo, &ResInfo::nResID);
  SaveRecords(*this, m_lstResinfo);
}

void AllResInfoCsv::Clear() {
  CsvExWrapper::Clear();
  m_mapNameResInfo.Clear();
  m_lstResinfo.clear();
}

void AllResInfoCsv::Describe(Engine::TypeInfo<AllResInfoCsv>& type) {
  using T = AllResInfoCsv;
  DescribeTable<&T::m_mapNameResInfo, &T::m_mapIDResInfo, &T::m_lstResinfo>(type);
}

// ---- Preloads ----

void PreLoadCsvData::Describe(Engine::TypeInfo<PreLoadCsvData>& type) {
  using R = PreLoadCsvData;
  Columns(type).Read<&R::bz, &R::Index, &R::Type, &R::modelResId, &R::skillResId, &R::soundResId>(0);
}

void PreLoadCsv::_Load() {
  // The row number is the key because several rows may share an Index and a Type; keyed by either,
  // they would replace one another.
  ForEachRow(*this, [&](const CsvRow& row) { m_dicData.Set(row.Number(), ReadRecord<PreLoadCsvData>(row)); });
}

// Scans all rows and adds the ids of each match in the order model, skill, sound. Nothing is
// sorted or made unique, so a resource named in two cells appears twice.
std::vector<int32_t> PreLoadCsv::GetData(int32_t csvId, int32_t type) const {
  std::vector<int32_t> list;
  for (const auto& [row, data] : m_dicData) {
    if (!data || data->Index != csvId || data->Type != type) continue;
    for (const std::string* entries : {&data->modelResId, &data->skillResId, &data->soundResId}) {
      GetList(Engine::Split(*entries, "|"), list);
    }
  }
  return list;
}

std::vector<int32_t> PreLoadCsv::GetData(const std::vector<int32_t>& csvIdList, int32_t type) const {
  std::vector<int32_t> list;
  // Each id costs a full scan of the table. The result follows the order of csvIdList, and an id
  // listed twice gives its resources twice.
  for (const int32_t csvId : csvIdList) std::ranges::copy(GetData(csvId, type), std::back_inserter(list));
  return list;
}

// Appends to the list and never clears it, which lets GetData gather three cells in one. For
// "body:hero_a|arm:hero_b" it looks up "hero_a" and "hero_b"; the labels before the colons are not
// used.
void PreLoadCsv::GetList(std::span<const std::string_view> strArray, std::vector<int32_t>& list) {
  for (const std::string_view entry : strArray) {
    if (entry.empty()) continue;
    const std::vector<std::string_view> parts = Engine::Split(entry, ":");
    // An entry such as "a:b:c" has three parts and is logged and skipped; the entries after it are
    // still read.
    if (parts.size() != 2) {
      Engine::ReportMistake("预加载资源所填格式不对：" + std::string(entry));
    } else if (const std::shared_ptr<ResInfo> info = ResourceList::GetResInfo(parts[1])) {
      list.push_back(info->nResID);
    } else {
      // GetResInfo has already logged the missing name, so a miss leaves two messages. This one
      // tells that a preload row asked for it.
      Engine::ReportMistake("预加载资源表所填资源为空：" + std::string(parts[1]));
    }
  }
}

void PreLoadCsv::Describe(Engine::TypeInfo<PreLoadCsv>& type) {
  using T = PreLoadCsv;
  using Ids = std::vector<int32_t>;
  // GetData has two forms, so Pick must state the signature of each; both go by the same name.
  DescribeTable<&T::m_dicData>(type)
      .Method<Engine::Pick<Ids(int32_t, int32_t) const>(&T::GetData)>("GetData")
      .Method<Engine::Pick<Ids(const Ids&, int32_t) const>(&T::GetData)>("GetData");
}

}  // namespace MavoGame
