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

// Files that become assets on demand, each once for each kind. Names match without case: the whole
// path, or the bare name where the store allows it. Of several files with one name the asked class decides; when any will
// do, templates come first, then the extensions in their order.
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

 private:
  using Key = std::pair<size_t, int32_t>;  // a file and the number of a class

  std::vector<size_t> Find(std::string_view name) const;
  Asset* LoadFile(size_t file, const AssetKind& kind, const ClassInfo& wanted);
  Asset* LoadFile(size_t file, const AssetKind& kind);
  void EndLoading();

  std::vector<std::string> m_files;
  Reader m_read;
  std::unordered_map<std::string, std::vector<size_t>> m_byPath, m_byBareName;  // in lower case, without extension
  std::map<Key, Ref<Asset>> m_loaded;
  std::vector<Key> m_loading;    // nested loads; a sprite loads its own file again, as a texture
  std::vector<Key> m_forOneRun;  // loaded by nested loads; forgotten when the outermost one ends
};

// Resolves a template's asset path: first in the template's own store, then in the open bundles, then in the built-in
// resources. "Atlas/Common#btn_red" names a sub-asset.
Asset* FindAsset(std::string_view path, const ClassInfo& wanted, AssetStore* nearest = nullptr);

}  // namespace Engine
