#include "assets/publish/FightBundles.h"

#include "engine/content/Packer.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "framework/config/Registry.h"
#include "framework/config/csv/CsvBlob.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/config/stage/MapTables.h"

namespace Assets {
namespace {

void LoadOrRefuse(MavoGame::CsvExWrapper& table, const std::string& path) {
  // A text that does not parse tells its rows only to the log.
  std::string reasons;
  const int listener =
      Engine::Log::AddThreadListener([&](const Engine::LogLine& line) { reasons += "\n  " + line.text; });
  // The map table's store is shared with the game, when that runs in this process.
  auto maps = std::exchange(MavoGame::CsvMapCfg::m_dicMapInfo, {});
  bool isLoaded = false;
  try {
    isLoaded = table.Load(Engine::Files::ReadBytes(path));
  } catch (const Engine::Error& error) {
    reasons += "\n  " + error.Message();
  }
  MavoGame::CsvMapCfg::m_dicMapInfo = std::move(maps);
  Engine::Log::RemoveListener(listener);
  if (!isLoaded)
    throw Engine::FormatError(path + " does not load:" + (reasons.empty() ? " a header line is missing" : reasons));
}

// "package/bundle", as DPResMgr finds it: by the two tables, else by the resource's URL.
std::string PlaceOfBundle(const MavoGame::ResInfo& info, const MavoGame::CsvMgr::Tables& tables) {
  const auto& assets = static_cast<const MavoGame::CsvRes2AB&>(*tables.At(MavoGame::eAC_CsvRes2AB));
  const auto& bundles = static_cast<const MavoGame::CsvAssetBundleList&>(*tables.At(MavoGame::eAC_CsvAssetBundleList));
  const auto asset = FindRecord(&assets.m_Map, info.GetAssetPath());
  if (!asset) return MavoGame::ResInfo::PKG_NAME + '/' + info.GetAssetBundlePath();
  const auto bundle = FindRecord(&bundles.m_map, asset->ABId);
  return bundle ? bundle->ResPath : Engine::Format("{0} of AssetBundleList", asset->ABId);
}

MadeBundle BundleOfList(const MavoGame::ResInfo& info, Engine::Bytes bytes) {
  const std::string name = info.GetAssetBundlePath();
  return {MavoGame::ResInfo::PKG_NAME, name,
          Engine::Packer::BundleOfFile(info.strName + ".bytes", std::move(bytes), name.substr(0, name.rfind('.')))};
}

}  // namespace

std::vector<MadeBundle> MakeFightBundles(
    const std::string& folder,
    const std::function<bool(std::string_view package, std::string_view name)>& isPublished) {
  MavoGame::CsvMgr::Tables tables;
  for (const MavoGame::RegisteredTable& table : MavoGame::RegisteredTables()) {
    LoadOrRefuse(*tables.Add(table.id, table.create()), folder + "/tables/" + std::string(table.className) + ".csv");
  }
  const std::string listPath = folder + "/resources.csv";
  MavoGame::AllResInfoCsv list;
  LoadOrRefuse(list, listPath);
  for (size_t row = 0; row < list.m_lstResinfo.size(); ++row) {
    const MavoGame::ResInfo& info = *list.m_lstResinfo[row];
    const std::string place = Engine::ToLower(PlaceOfBundle(info, tables));
    const std::vector<std::string_view> parts = Engine::Split(place, "/");
    if (parts.size() == 2 && isPublished(parts[0], parts[1])) continue;
    throw Engine::FormatError(
        Engine::Format("{0}, data row {1}: the resource {2} needs the bundle {3}, which no source has", listPath, row,
                       info.nResID, place));
  }
  return {BundleOfList(MavoGame::ResInfo::OfTables(), MavoGame::CsvBlob::FromFolder(folder + "/tables")),
          BundleOfList(MavoGame::ResInfo::OfResourceList(), MavoGame::ResourceList::Write(list.m_lstResinfo))};
}

}  // namespace Assets
