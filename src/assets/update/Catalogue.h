#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "assets/update/AssetInfo.h"
#include "engine/values/Dictionary.h"

namespace Assets {

// Every archive that the meta announces and every file that the server lists, by package and name, with the URLs from
// which they are fetched. Main thread only.
class Catalogue {
 public:
  struct BaseUrls {
    std::string primary, backup;
  };

  static Catalogue& Current();

  // Without case: the server's list may be written in another one than the game asks in.
  AssetInfoPtr Find(std::string_view package, std::string_view name) const;
  // The first record of a name stays: gives that one.
  AssetInfoPtr Add(AssetInfo asset);
  void Clear();
  // The key that the server knows the asset's name by; empty when it is not listed.
  std::string KeyOf(const AssetInfo& asset) const;

  Engine::Dictionary<std::string, Engine::Dictionary<std::string, AssetInfoPtr>> m_asset_dict;
  BaseUrls fileUrls;     // of the file list that came last
  BaseUrls packageUrls;  // of the meta

 private:
  // The names that are not in lower case, by QueueKey of their lower-case form.
  std::unordered_map<std::string, std::string> m_mixedNames;
};

// Names an asset in the tables of the queues.
inline std::string QueueKey(const AssetInfo& asset) {
  return asset.m_pkg_name + "/" + asset.m_asset_name;
}

}  // namespace Assets
