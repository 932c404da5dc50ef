/*
 * Checks the designers' tables and resource list and packs them into two bundles. MakeFightBundles
 * loads every registered table and then the list, and looks up the bundle of each listed resource
 * in the loaded tables, so the tables have to come first. Mistakes are gathered along the way and
 * thrown together, before anything is packed.
 */
#include "assets/publish/FightBundles.h"

#include <algorithm>

#include "assets/publish/DesignerTable.h"
#include "assets/publish/TableReferences.h"
#include "engine/content/Packer.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "framework/config/Registry.h"
#include "framework/config/csv/CellCheck.h"
#include "framework/config/csv/CsvBlob.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/config/stage/MapTables.h"

namespace Assets {
namespace {

// What is wrong in the designers' files, a line for each mistake.
class Mistakes {
 public:
  void Add(const std::string& place, const std::string& reason) { m_text += "\n" + place + ": " + reason; }
  void ThrowIfAny() const {
    if (!m_text.empty()) throw Engine::FormatError("The fight game's tables have mistakes:" + m_text);
  }

 private:
  std::string m_text;
};

// Names the first row that has more or fewer cells than the first one.
void AddUnevenRow(const DesignerTable& table, Mistakes& mistakes) {
  const auto widthOf = [&](size_t row) { return table.Rows()[row].cells.size(); };
  // Starting at 1 also covers a table without rows, where widthOf(0) would read past the end.
  for (size_t row = 1; row < table.Rows().size(); ++row) {
    if (widthOf(row) == widthOf(0)) continue;
    return mistakes.Add(table.PlaceOfRow(row),
                        Engine::Format("the row has {0} cells, the first one {1}", widthOf(row), widthOf(0)));
  }
}

void LoadOrComplain(MavoGame::CsvExWrapper& table, const std::string& path, Mistakes& mistakes) {
  // A missing file is no mistake: the table just stays as it was created.
  if (!Engine::Files::Exists(path)) return;
  // Reads the file a second time, only to turn the row and column indexes of the cell mistakes
  // into places.
  const DesignerTable places(path);
  // What a table refuses beside its cells, it tells only to the log.
  std::string reasons;
  const int listener = Engine::Log::AddThreadListener([&](const Engine::LogLine& line) {
    if (line.type != Engine::LogType::Log) reasons += "\n  " + line.text;
  });
  // The map table's store is shared with the game, when that runs in this process.
  auto maps = std::exchange(MavoGame::CsvMapCfg::m_dicMapInfo, {});
  bool isLoaded = false;
  // It is not passed to Load, yet its mistakes are read afterwards, so it has to exist before the
  // call.
  MavoGame::CellCheck check;
  try {
    isLoaded = table.Load(Engine::Files::ReadBytes(path));
  } catch (const Engine::Error& error) {
    reasons += "\n  " + error.Message();
  }
  // Runs after a refused load as well as after a good one, and drops whatever the load put into
  // the shared store.
  MavoGame::CsvMapCfg::m_dicMapInfo = std::move(maps);
  Engine::Log::RemoveListener(listener);
  for (const auto& [row, column, reason] : check.mistakes) mistakes.Add(places.PlaceOfCell(row, column), reason);
  // Cell mistakes count even if Load succeeded. If it failed, they are explanation enough, and the
  // collected reasons are left out.
  if (isLoaded || !check.mistakes.empty()) return;
  AddUnevenRow(places, mistakes);
  mistakes.Add(path, "the table does not load:" + (reasons.empty() ? " a header line is missing" : reasons));
}

// A misspelt file would be left out without a word.
void RefuseUnknownTables(const std::string& folder, Mistakes& mistakes) {
  for (const std::string& file : Engine::Files::ListFiles(folder)) {
    // The whole name has to match, including case, so a stray "notes.txt" in the folder is
    // reported too.
    const auto isIts = [&](const MavoGame::RegisteredTable& table) {
      return file == std::string(table.className) + ".csv";
    };
    if (std::ranges::none_of(MavoGame::RegisteredTables(), isIts)) {
      mistakes.Add(folder + "/" + file, "the fight game has no table of this name");
    }
  }
}

// "package/bundle", as DPResMgr finds it: by the two tables, else by the resource's URL.
std::string PlaceOfBundle(const MavoGame::ResInfo& info, const MavoGame::CsvMgr::Tables& tables) {
  // The casts are unchecked and the pointers are dereferenced at once: both ids have to be
  // registered with exactly these classes. The caller adds every registered table, even one
  // without a file.
  const auto& assets = static_cast<const MavoGame::CsvRes2AB&>(*tables.At(MavoGame::eAC_CsvRes2AB));
  const auto& bundles = static_cast<const MavoGame::CsvAssetBundleList&>(*tables.At(MavoGame::eAC_CsvAssetBundleList));
  const auto asset = FindRecord(&assets.m_Map, info.GetAssetPath());
  if (!asset) return MavoGame::ResInfo::PKG_NAME + '/' + info.GetAssetBundlePath();
  const auto bundle = FindRecord(&bundles.m_map, asset->ABId);
  // An ABId 17 without a record gives "17 of AssetBundleList". That has no slash, so the caller
  // cannot take it for a published bundle and names it in its message.
  return bundle ? bundle->ResPath : Engine::Format("{0} of AssetBundleList", asset->ABId);
}

MadeBundle BundleOfList(const MavoGame::ResInfo& info, Engine::Bytes bytes) {
  // The inner name is the bundle's without its extension: "list.ab" gives "list". A name without a
  // dot stays whole, as rfind then returns npos.
  const std::string name = info.GetAssetBundlePath();
  return {MavoGame::ResInfo::PKG_NAME, name,
          Engine::Packer::BundleOfFile(info.strName + ".bytes", std::move(bytes), name.substr(0, name.rfind('.')))};
}

}  // namespace

std::vector<MadeBundle> MakeFightBundles(
    const std::string& folder,
    const std::function<bool(std::string_view package, std::string_view name)>& isPublished) {
  Mistakes mistakes;
  RefuseUnknownTables(folder + "/tables", mistakes);
  MavoGame::CsvMgr::Tables tables;
  for (const MavoGame::RegisteredTable& table : MavoGame::RegisteredTables()) {
    const std::string path = folder + "/tables/" + std::string(table.className) + ".csv";
    LoadOrComplain(*tables.Add(table.id, table.create()), path, mistakes);
  }
  // It lies beside the folder "tables", so RefuseUnknownTables does not meet it.
  const std::string listPath = folder + "/resources.csv";
  MavoGame::AllResInfoCsv list;
  LoadOrComplain(list, listPath, mistakes);
  const DesignerTable places(listPath);
  // The index serves both the loaded list and the file's rows, so the list must hold one entry for
  // each row, in file order.
  for (size_t row = 0; row < list.m_lstResinfo.size(); ++row) {
    const MavoGame::ResInfo& info = *list.m_lstResinfo[row];
    // Does not skip the bundle check below, so one row can be reported twice.
    if (!MavoGame::ResType::IsKnown(info.iType)) {
      mistakes.Add(places.PlaceOfRow(row),
                   Engine::Format("the resource {0} has the unknown type \"{1}\"", info.nResID, info.iType));
    }
    // Lower case, because the publisher stores asset names that way.
    const std::string place = Engine::ToLower(PlaceOfBundle(info, tables));
    const std::vector<std::string_view> parts = Engine::Split(place, "/");
    if (parts.size() == 2 && isPublished(parts[0], parts[1])) continue;
    mistakes.Add(places.PlaceOfRow(row),
                 Engine::Format("the resource {0} needs the bundle {1}, which no source has", info.nResID, place));
  }
  mistakes.ThrowIfAny();
  std::ranges::for_each(FindSuspectRows(folder), Engine::WarnOfMistake);
  // The first bundle is made from the files themselves; the loaded tables served only the checks.
  // The second is written from the loaded list.
  return {BundleOfList(MavoGame::ResInfo::OfTables(), MavoGame::CsvBlob::FromFolder(folder + "/tables")),
          BundleOfList(MavoGame::ResInfo::OfResourceList(), MavoGame::ResourceList::Write(list.m_lstResinfo))};
}

}  // namespace Assets
