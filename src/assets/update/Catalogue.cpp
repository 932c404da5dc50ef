#include "assets/update/Catalogue.h"

#include "base/runtime/Debuger.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Text.h"

namespace Assets {
namespace {

constexpr int32_t kAttemptsOnPrimary = 4;

// Afterwards the two take turns, because either may be back by then.
bool IsForBackup(int32_t attempt) {
  return attempt > kAttemptsOnPrimary && (attempt - kAttemptsOnPrimary) % 2 == 1;
}

// Percent-encodes all but the reserved and unreserved characters of RFC 3986; so also the "%" of asset names.
std::string EscapeUrl(std::string_view url) {
  constexpr std::string_view kMarks = "-._~:/?#[]@!$&'()*+,;=";
  std::string escaped;
  for (const char character : url) {
    const bool isLetter = (character | 0x20) >= 'a' && (character | 0x20) <= 'z';
    if (isLetter || (character >= '0' && character <= '9') || kMarks.find(character) != kMarks.npos) {
      escaped += character;
    } else {
      escaped += "%" + Engine::ToUpper(Engine::ToHexadecimal(Engine::BytesOf({&character, 1})));
    }
  }
  return escaped;
}

}  // namespace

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

std::string Catalogue::GetRealUrl(const AssetInfo& asset) const {
  const BaseUrls& urls = asset.IsPackage() ? packageUrls : fileUrls;
  const std::string url =
      EscapeUrl((IsForBackup(asset.m_retry_times) ? urls.backup : urls.primary) + "/" + asset.m_pkg_name + "/" +
                (asset.IsPackage() ? asset.m_asset_name : KeyOf(asset)) + "." + std::to_string(asset.m_timestamp));
  Debuger::Log("download url = " + url);
  return url;
}

}  // namespace Assets
