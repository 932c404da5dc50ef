#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// Which bundles there are, what each of them needs from others, and a hash of its content. It is a text: a line for
// each bundle with its name, its hash and the bundles that its own assets name, separated by tabs.
class Manifest final : public Asset {
 public:
  static void Describe(TypeInfo<Manifest>& type);
  static constexpr std::string_view kName = "AssetBundleManifest";  // of the asset that callers ask for

  struct Entry {
    std::string name, hash;
    std::vector<std::string> dependencies;  // direct ones
  };
  const std::vector<Entry>& Entries() const { return m_entries; }
  void SetEntries(std::vector<Entry> entries);

  std::vector<std::string> BundleNames() const;
  // The transitive dependencies of a bundle, without the bundle itself.
  std::vector<std::string> DependenciesOf(std::string_view name) const;
  std::string HashOf(std::string_view name) const;  // empty for an unknown one

  static std::string Write(const std::vector<Entry>& entries);
  static Asset* Load(AssetFile file);

 private:
  const Entry* Find(std::string_view name) const;

  std::vector<Entry> m_entries;
};

}  // namespace Engine
