/*
 * Finds assets by name among a list of files, loads them on demand and remembers them by file and
 * class. Load picks a file and LoadFile runs its kind's loader, which asks FindAsset for the
 * assets it refers to and so may come back here for a nested load. What each load used is
 * recorded, so that Renew can drop just the assets that a changed file affects. The indices in the
 * name maps and in m_loaded refer to m_files and must change together with it.
 */
#include "engine/content/AssetStore.h"

#include <algorithm>
#include <unordered_set>

#include "engine/content/Bundle.h"
#include "engine/content/LoadControl.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/scene/Scene.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"

namespace Engine {

AssetStore::AssetStore(std::vector<std::string> files, Names names, Reader read)
    : m_files(std::move(files)), m_names(names), m_read(std::move(read)) {
  IndexNames();
}

// Files that differ only in extension or case share a key, so each key leads to a list of indices.
void AssetStore::IndexNames() {
  m_byPath.clear();
  m_byBareName.clear();
  for (size_t i = 0; i < m_files.size(); ++i) {
    m_byPath[ToLower(WithoutEnding(m_files[i]))].push_back(i);
    if (m_names == Names::PathsAndBareNames) m_byBareName[ToLower(BareName(m_files[i]))].push_back(i);
  }
}

// With "UI/bar.png" the first key finds only a file like "UI/bar.png.txt". The second, "ui/bar",
// finds every extension, and the filter then keeps the png. A full path goes before a bare name.
std::vector<size_t> AssetStore::Find(std::string_view name) const {
  // The name may include its extension, or contain a dot of its own.
  for (const std::string& key : {ToLower(name), ToLower(WithoutEnding(name))}) {
    const auto byPath = m_byPath.find(key), byBareName = m_byBareName.find(key);
    std::vector<size_t> files;
    if (byPath != m_byPath.end()) {
      files = byPath->second;
    } else if (byBareName != m_byBareName.end()) {
      files = byBareName->second;
    }
    if (key.size() < name.size()) {
      std::erase_if(files, [&](size_t file) { return !EqualsIgnoringCase(EndingOf(m_files[file]), EndingOf(name)); });
    }
    if (!files.empty()) return files;
  }
  return {};
}

Asset* AssetStore::Load(std::string_view name, const ClassInfo& wanted) {
  struct Choice {
    bool isOther;  // than a template
    std::string_view ending;
    size_t file;
    const AssetKind* kind;
  };
  std::vector<Choice> choices;
  for (const size_t file : Find(name)) {
    const AssetKind* kind = AssetKinds::Choose(m_files[file], wanted);
    if (kind) choices.push_back({&kind->classInfo() != &ClassOf<Template>(), EndingOf(m_files[file]), file, kind});
  }
  if (choices.empty()) return nullptr;
  // A template wins over other kinds, then the extension that sorts first, then the earlier file:
  // "bar.jpg" is taken before "bar.png".
  const Choice& choice = *std::ranges::min_element(choices, [](const Choice& a, const Choice& b) {
    return std::tie(a.isOther, a.ending, a.file) < std::tie(b.isOther, b.ending, b.file);
  });
  return LoadFile(choice.file, *choice.kind, wanted);
}

std::vector<Asset*> AssetStore::LoadAll(const ClassInfo& wanted, std::string_view folder) {
  std::string prefix = ToLower(folder);
  // The slash keeps "UI" from matching "UIOld/a.png". An empty folder matches every file.
  if (!prefix.empty() && !prefix.ends_with('/')) prefix += '/';
  std::vector<Asset*> assets;
  for (size_t file = 0; file < m_files.size(); ++file) {
    if (!ToLower(m_files[file]).starts_with(prefix)) continue;
    const AssetKind* kind = AssetKinds::Choose(m_files[file], wanted);
    if (Asset* asset = kind ? LoadFile(file, *kind, wanted) : nullptr) assets.push_back(asset);
  }
  return assets;
}

std::vector<Asset*> AssetStore::Loaded() const {
  std::vector<Asset*> assets;
  for (const auto& [key, entry] : m_loaded) {
    // An entry is made before its asset is loaded and stays empty when the loader throws.
    if (entry.asset) assets.push_back(entry.asset);
  }
  return assets;
}

// Takes over a new list of files and forgets each asset that is outdated: its file is gone or
// changed, it uses an outdated asset, or it missed something that a new file might supply. Those
// left stay loaded.
void AssetStore::Renew(std::vector<std::string> files, const std::function<bool(const std::string&)>& isChanged) {
  std::unordered_map<std::string_view, size_t> places;
  for (size_t i = 0; i < files.size(); ++i) places[files[i]] = i;
  // Holds views into m_files, which therefore must not be replaced before the end.
  std::unordered_set<std::string_view> outdated;  // paths without extension, as assets know theirs
  for (const std::string& file : m_files) {
    if (!places.contains(file) || isChanged(file)) outdated.insert(WithoutEnding(file));
  }
  const std::unordered_set<std::string_view> before(m_files.begin(), m_files.end());
  const bool hasNew = std::ranges::any_of(files, [&](const std::string& file) { return !before.contains(file); });

  std::vector<Ref<Asset>> broken;
  const auto isGone = [&](const Ref<Asset>& used) { return !used || std::ranges::find(broken, used) != broken.end(); };
  const auto isOutdated = [&](const auto& loaded) {
    const std::string_view path = WithoutEnding(m_files[loaded.first.first]);
    const AssetUses& uses = loaded.second.uses;
    const auto isCurrent = [&](const Ref<Asset>& used) {
      return used && !used->Path().empty() && !outdated.contains(used->Path());
    };
    const bool isKept = loaded.second.asset && !outdated.contains(path) && !(hasNew && uses.lacksSome) &&
                        std::ranges::all_of(uses.found, isCurrent);
    if (isKept) return false;
    outdated.insert(path);
    const Ref<Asset> asset = loaded.second.asset;
    // An empty path marks the asset as outdated for whatever still uses it, including assets of
    // other stores, whose own Renew checks for this.
    if (asset) asset->SetPath({});
    if (dynamic_cast<Template*>(asset.Get()) && std::ranges::any_of(uses.found, isGone)) broken.push_back(asset);
    return true;
  };
  // If A uses B, B uses C and C has changed, the first pass may look at A while B still seems
  // current. It then drops B and C, and the second pass drops A.
  while (std::erase_if(m_loaded, isOutdated) > 0) {  // until nothing that is left uses one of them
  }
  for (const Ref<Asset>& asset : broken) DestroyNow(asset);

  std::map<Key, Entry> loaded;
  // The keys hold indices into the old list, so they are translated by path while that list is
  // still there. The lookup can't fail, as assets of missing files were dropped above.
  for (auto& [key, entry] : m_loaded) loaded[{places.at(m_files[key.first]), key.second}] = std::move(entry);
  m_loaded = std::move(loaded);
  m_files = std::move(files);
  IndexNames();
}

// For a one-run kind the class is known only after loading, so a file of the wrong class is given
// up here and counts as not found.
Asset* AssetStore::LoadFile(size_t file, const AssetKind& kind, const ClassInfo& wanted) {
  Asset* asset = LoadFile(file, kind);
  if (!kind.isForOneRun || asset->Class().Is(wanted)) return asset;
  if (m_loading.empty()) DestroyNow(asset);  // in a nested load other assets may refer to it
  return nullptr;
}

Asset* AssetStore::LoadFile(size_t file, const AssetKind& kind) {
  const std::string& path = m_files[file];
  const Key key(file, kind.classInfo().Number());
  // Nested loads may add entries meanwhile; references into a std::map stay valid through that.
  auto& [place, uses] = m_loaded[key];
  if (place) return place;
  for (const std::string_view name : {std::string_view(path), WithoutEnding(path), BareName(path)}) {
    LoadControl::ThrowIfToFail(name);
  }
  // Reached only while the asset's place is still empty. A kind that fills its place early is
  // found above instead, which is how cycles are allowed.
  if (std::ranges::find(m_loading, key) != m_loading.end()) throw FormatError("\"" + path + "\" contains itself");

  struct Loading {
    AssetStore& store;
    ~Loading() { store.EndLoading(); }
  };
  m_loading.push_back(key);
  if (kind.isForOneRun) m_forOneRun.push_back(key);
  // Ends the load on an exception too, or the key would stay in m_loading and later loads would
  // seem to contain themselves.
  const Loading loading{*this};
  // An earlier load that failed, or whose asset is gone, may have left its uses here.
  uses = {};
  const AssetFinder find = [this, &uses = uses](std::string_view name, const ClassInfo& wanted) {
    return FindAsset(name, wanted, this, &uses);
  };
  Asset* asset = kind.load({path, m_read(file), find, place});
  if (asset->Name().empty()) asset->SetName(BareName(path));
  asset->SetPath(WithoutEnding(path));
  place = asset;
  return asset;
}

// One-run assets are shared within one outermost load and forgotten when it ends, so the next load
// makes new ones.
void AssetStore::EndLoading() {
  m_loading.pop_back();
  if (!m_loading.empty()) return;
  for (const Key& key : m_forOneRun) m_loaded.erase(key);
  m_forOneRun.clear();
}

// Looks in the nearest store, then in the bundles, then in Resources, and last asks for a
// placeholder. "Atlas/Common#btn_red" loads "Atlas/Common" and returns its part "btn_red".
Asset* FindAsset(std::string_view path, const ClassInfo& wanted, AssetStore* nearest, AssetUses* uses) {
  const size_t mark = path.rfind('#');
  const bool isPart = mark != path.npos;
  const std::string_view whole = path.substr(0, mark), part = isPart ? path.substr(mark + 1) : std::string_view();
  const auto findIn = [&](AssetStore& store) -> Asset* {
    // The wanted class describes the part, so the whole may be any asset.
    Asset* asset = store.Load(whole, isPart ? ClassOf<Asset>() : wanted);
    // Records the whole and not the part, since it is the whole that has a file and a path.
    if (asset && uses) uses->found.push_back(asset);
    if (asset && isPart) asset = asset->FindPart(part);
    return asset && asset->Class().Is(wanted) ? asset : nullptr;
  };
  if (nearest) {
    if (Asset* asset = findIn(*nearest)) return asset;
  }
  // A bare name is resolved only in its own store.
  if (path.find('/') != path.npos) {
    for (Bundle* bundle : Bundle::All()) {
      if (Asset* asset = findIn(bundle->Store())) return asset;
    }
  }
  if (Asset* asset = findIn(Resources::Store())) return asset;
  // Noted even if a placeholder follows, so that Renew drops the user once new files appear.
  if (uses) uses->lacksSome = true;
  const AssetKind* kind = AssetKinds::Expecting(wanted);
  return kind ? kind->expect(path) : nullptr;
}

}  // namespace Engine
