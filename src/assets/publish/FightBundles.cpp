#include "assets/publish/FightBundles.h"

#include <algorithm>

#include "engine/content/Packer.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/values/Characters.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "framework/config/Registry.h"
#include "framework/config/csv/CellCheck.h"
#include "framework/config/csv/CsvBlob.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/config/stage/MapTables.h"

namespace Assets {
namespace {

constexpr std::string_view kKindsOfResources[] = {
    MavoGame::ResType::None,
    MavoGame::ResType::ManifestResource,
    MavoGame::ResType::ResInfosResource,
    MavoGame::ResType::CsvListResource,
    MavoGame::ResType::PanelResource,
    MavoGame::ResType::EffectResource,
    MavoGame::ResType::IconResource,
    MavoGame::ResType::ModelResource,
    MavoGame::ResType::SceneCfgResource,
    MavoGame::ResType::LightMapResource,
    MavoGame::ResType::SceneDataResource,
    MavoGame::ResType::BoneResource,
    MavoGame::ResType::ShaderResource,
    MavoGame::ResType::SoundResource,
    MavoGame::ResType::PreloadShaderResource,
    MavoGame::ResType::TimelineResource,
    MavoGame::ResType::TextureResource,
    MavoGame::ResType::SpineResource,
    MavoGame::ResType::SpriteAnimation,
};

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

// Where a table's data rows and columns stand in its file, as an editor counts them.
class TablePlaces {
 public:
  explicit TablePlaces(const std::string& path) : m_path(path) {
    const std::string text = Engine::Replace(Engine::Files::ReadText(path), "\r\n", "\n");
    constexpr size_t headerLines = 3;
    size_t number = 0;
    for (const std::string_view line : Engine::Split(Engine::WithoutByteOrderMark(text), "\n")) {
      const std::vector<std::string_view> cells = Engine::Split(line, ",");
      if (++number == 1) m_keys.assign(cells.begin(), cells.end());
      if (number <= headerLines) continue;
      if (line.empty()) break;
      if (Engine::Trim(cells[0], " ").empty()) continue;  // no data row
      m_lines.push_back(number);
      m_widths.push_back(cells.size());
    }
  }

  std::string OfRow(size_t row) const {
    return row < m_lines.size() ? Engine::Format("{0}:{1}", m_path, m_lines[row]) : m_path;
  }
  std::string OfCell(size_t row, size_t column) const {
    const std::string place = Engine::Format("{0}, column {1}", OfRow(row), column + 1);
    return column < m_keys.size() ? place + " (" + m_keys[column] + ")" : place;
  }
  // Names the first row that has more or fewer cells than the first one.
  void AddUnevenRow(Mistakes& mistakes) const {
    const auto other = std::ranges::find_if(m_widths, [&](size_t width) { return width != m_widths[0]; });
    if (other == m_widths.end()) return;
    mistakes.Add(OfRow(other - m_widths.begin()),
                 Engine::Format("the row has {0} cells, the first one {1}", *other, m_widths[0]));
  }

 private:
  std::string m_path;
  std::vector<std::string> m_keys;
  std::vector<size_t> m_lines, m_widths;
};

void LoadOrComplain(MavoGame::CsvExWrapper& table, const std::string& path, Mistakes& mistakes) {
  if (!Engine::Files::Exists(path)) return;
  const TablePlaces places(path);
  // What a table refuses beside its cells, it tells only to the log.
  std::string reasons;
  const int listener = Engine::Log::AddThreadListener([&](const Engine::LogLine& line) {
    if (line.type != Engine::LogType::Log) reasons += "\n  " + line.text;
  });
  // The map table's store is shared with the game, when that runs in this process.
  auto maps = std::exchange(MavoGame::CsvMapCfg::m_dicMapInfo, {});
  bool isLoaded = false;
  MavoGame::CellCheck check;
  try {
    isLoaded = table.Load(Engine::Files::ReadBytes(path));
  } catch (const Engine::Error& error) {
    reasons += "\n  " + error.Message();
  }
  MavoGame::CsvMapCfg::m_dicMapInfo = std::move(maps);
  Engine::Log::RemoveListener(listener);
  for (const auto& [row, column, reason] : check.mistakes) mistakes.Add(places.OfCell(row, column), reason);
  if (isLoaded || !check.mistakes.empty()) return;
  places.AddUnevenRow(mistakes);
  mistakes.Add(path, "the table does not load:" + (reasons.empty() ? " a header line is missing" : reasons));
}

// A misspelt file would be left out without a word.
void RefuseUnknownTables(const std::string& folder, Mistakes& mistakes) {
  for (const std::string& file : Engine::Files::ListFiles(folder)) {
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
  Mistakes mistakes;
  RefuseUnknownTables(folder + "/tables", mistakes);
  MavoGame::CsvMgr::Tables tables;
  for (const MavoGame::RegisteredTable& table : MavoGame::RegisteredTables()) {
    const std::string path = folder + "/tables/" + std::string(table.className) + ".csv";
    LoadOrComplain(*tables.Add(table.id, table.create()), path, mistakes);
  }
  const std::string listPath = folder + "/resources.csv";
  MavoGame::AllResInfoCsv list;
  LoadOrComplain(list, listPath, mistakes);
  const TablePlaces places(listPath);
  for (size_t row = 0; row < list.m_lstResinfo.size(); ++row) {
    const MavoGame::ResInfo& info = *list.m_lstResinfo[row];
    if (std::ranges::find(kKindsOfResources, info.iType) == std::end(kKindsOfResources)) {
      mistakes.Add(places.OfRow(row),
                   Engine::Format("the resource {0} has the unknown type \"{1}\"", info.nResID, info.iType));
    }
    const std::string place = Engine::ToLower(PlaceOfBundle(info, tables));
    const std::vector<std::string_view> parts = Engine::Split(place, "/");
    if (parts.size() == 2 && isPublished(parts[0], parts[1])) continue;
    mistakes.Add(places.OfRow(row),
                 Engine::Format("the resource {0} needs the bundle {1}, which no source has", info.nResID, place));
  }
  mistakes.ThrowIfAny();
  return {BundleOfList(MavoGame::ResInfo::OfTables(), MavoGame::CsvBlob::FromFolder(folder + "/tables")),
          BundleOfList(MavoGame::ResInfo::OfResourceList(), MavoGame::ResourceList::Write(list.m_lstResinfo))};
}

}  // namespace Assets
