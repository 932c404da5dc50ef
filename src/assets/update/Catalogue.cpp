#include "assets/update/Catalogue.h"

#include "engine/scene/FreshState.h"
#include "engine/values/Text.h"

namespace Assets {

Catalogue& Catalogue::Current() {
  struct Instance : Catalogue {};
  return Engine::FreshState<Instance>();
}

AssetInfoPtr Catalogue::Find(std::string_view package, std::string_view name) const {
  const auto* files = m_asset_dict.Find(package);
  if (!files) return nullptr;
  const AssetInfoPtr* asset = files->Find(name);
  if (!asset) {
    const std::string lower = Engine::ToLower(name);
    asset = files->Find(lower);
    if (!asset && !m_mixedNames.empty()) {
      const auto mixed = m_mixedNames.find(std::string(package) + "/" + lower);
      if (mixed != m_mixedNames.end()) asset = files->Find(mixed->second);
    }
  }
  return asset ? *asset : nullptr;
}

AssetInfoPtr Catalogue::Add(AssetInfo asset) {
  AssetInfoPtr& known = m_asset_dict[asset.m_pkg_name][asset.m_asset_name];
  if (!known) {
    known = std::make_shared<AssetInfo>(std::move(asset));
    const std::string lower = Engine::ToLower(known->m_asset_name);
    if (lower != known->m_asset_name) m_mixedNames.emplace(known->m_pkg_name + "/" + lower, known->m_asset_name);
  }
  return known;
}

void Catalogue::Clear() {
  m_asset_dict.Clear();
  m_mixedNames.clear();
}

std::string Catalogue::KeyOf(const AssetInfo& asset) const {
  const AssetInfoPtr known = Find(asset.m_pkg_name, asset.m_asset_name);
  return known ? known->m_asset_key : std::string();
}

}  // namespace Assets
