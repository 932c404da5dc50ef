#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/content/AssetKinds.h"

namespace Engine {

// The assets that a file named while it was loaded.
struct AssetUses {
  std::vector<Ref<Asset>> found;
  bool lacksSome = false;
};

// Files that become assets on demand, each once for each kind. Names match without case: the whole
// path, or the bare name where the store allows it. Of several files with one name the asked class decides; when any
// will do, templates come first, then the extensions in their order.
class AssetStore {
 public:
  using Reader = std::function<std::vector<uint8_t>(size_t place)>;
  enum class Names : uint8_t { Paths, PathsAndBareNames };
  // Files are identified by their index in the list.
  AssetStore(std::vector<std::string> files, Names names, Reader read);

  const std::vector<std::string>& Files() const { return m_files; }
  bool Has(std::string_view name) const { return !Find(name).empty(); }
  // Null when there is none of that class. Throws FormatError when it is damaged.
  Asset* Load(std::string_view name, const ClassInfo& wanted);
  // All of a class in stored order, or those in a folder and below.
  std::vector<Asset*> LoadAll(const ClassInfo& wanted, std::string_view folder = {});
  // The assets that are loaded and not destroyed, in stored order.
  std::vector<Asset*> Loaded() const;
  // The files have changed. An asset is loaded anew when it is next asked for if its own file has changed, or if it was
  // made with another asset that has changed or is gone. Whoever holds the old one keeps it; that has no path any more.
  // A template that has lost something is destroyed, since nobody can make whole copies of it.
  void Renew(std::vector<std::string> files, const std::function<bool(const std::string& file)>& isChanged);

 private:
  using Key = std::pair<size_t, int32_t>;  // a file and the number of a class
  struct Entry {
    Ref<Asset> asset;
    AssetUses uses;
  };

  void IndexNames();
  std::vector<size_t> Find(std::string_view name) const;
  Asset* LoadFile(size_t file, const AssetKind& kind, const ClassInfo& wanted);
  Asset* LoadFile(size_t file, const AssetKind& kind);
  void EndLoading();

  std::vector<std::string> m_files;
  const Names m_names;
  Reader m_read;
  std::unordered_map<std::string, std::vector<size_t>> m_byPath, m_byBareName;  // in lower case, without extension
  std::map<Key, Entry> m_loaded;
  std::vector<Key> m_loading;    // nested loads; a sprite loads its own file again, as a texture
  std::vector<Key> m_forOneRun;  // loaded by nested loads; forgotten when the outermost one ends
};

// Resolves a template's asset path: first in the template's own store, then in the open bundles, then in the built-in
// resources. "Atlas/Common#btn_red" names a sub-asset; then `uses` gets the whole one.
Asset* FindAsset(std::string_view path, const ClassInfo& wanted, AssetStore* nearest = nullptr,
                 AssetUses* uses = nullptr);

}  // namespace Engine
