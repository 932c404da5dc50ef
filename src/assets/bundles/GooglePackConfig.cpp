/*
 * Answers in which file of the install pack an asset lies and at which range. The constructor
 * registers the large packages with empty asset tables, the JSON index fills those tables, and the
 * place of a package's file is looked up once needed and then kept. The static methods share the
 * one instance from self(). UsePackIfInstalled sets the switch that HasPackage and
 * PreloadDependData obey; GetAssetInfoAndLocation does not look at it.
 */
#include "assets/bundles/GooglePackConfig.h"

#include <algorithm>
#include <utility>

#include "engine/content/BundleHead.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Characters.h"
#include "engine/values/RecordJson.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"

using Engine::InstallPacks;

namespace {

constexpr std::string_view kLargePackages[] = {"3dui", "dyn_resource_icon", "music", "spriteatlas", "ui", "fightgame"};

}  // namespace

GooglePackConfig::GooglePackConfig() {
  for (const std::string_view package : kLargePackages) {
    // The key drops underscores but the folder keeps them: "dyn_resource_icon" is registered as
    // "dynresourceicon" under AssetSvr/Android/dyn_resource_icon.
    RegPack("", package, std::string("AssetSvr/Android/").append(package));
  }
}

// Compares the name exactly, whereas HasPackage normalizes it first: "UI" is not large here, yet
// HasPackage can find it.
bool GooglePackConfig::IsLarge(Text pkgName) {
  return std::ranges::find(kLargePackages, pkgName) != std::end(kLargePackages);
}

GooglePackConfig* GooglePackConfig::self() {
  struct Instance : GooglePackConfig {};
  return &Engine::FreshState<Instance>();
}

void GooglePackConfig::UsePackIfInstalled() {
  // The presence of the index alone decides; its content is not read here.
  self()->m_useGooglePack = InstallPacks::Find(TargetPackName, AssetsConfig).has_value();
}

// Tells of registration only and reads no index, so true does not promise that a given asset will
// be found.
bool GooglePackConfig::HasPackage(Text tag, Text pkgName) {
  return self()->m_useGooglePack && self()->m_packInfoDict.Contains(GetPackName(tag, pkgName));
}

bool GooglePackConfig::GetAssetInfoAndLocation(Text tag, Text pkgName, Text assetPath, AssetInfo& assetInfo,
                                               Engine::FileRange& location) {
  const std::string name = GetPackName(tag, pkgName);
  // Has to run before the asset is looked up, because the tables are empty until then.
  self()->ReadConfigOnce();
  GpkgInfo* pack = self()->m_packInfoDict.Find(name);
  const AssetInfo* asset = pack ? pack->assetInfoDict.Find(Engine::ToLower(assetPath)) : nullptr;
  if (!asset) {
    Engine::Log::Error(std::string("[GAP] GetAssetInfo Failed, can not find ") + (pack ? "asset" : "pack") +
                       " info, packName=" + name + ", assetPath=" + std::string(assetPath));
    return false;
  }
  // Only a found location is kept, so after a miss the next call asks again. That miss returns
  // false without a log line and leaves both outputs untouched.
  if (!pack->packLocation) pack->packLocation = InstallPacks::Find(TargetPackName, name);
  if (!pack->packLocation) return false;
  assetInfo = *asset;
  location = *pack->packLocation;
  return true;
}

void GooglePackConfig::ReadConfigOnce() {
  // The flag is set before the read, so an index that is absent or throws is not tried again by
  // later lookups.
  if (!std::exchange(m_isReadConfig, true)) ReadAssetsConfig();
}

void GooglePackConfig::ReadAssetsConfig() {
  const std::optional<Engine::FileRange> index = InstallPacks::Find(TargetPackName, AssetsConfig);
  if (!index) return Engine::Log::Error("[GAP] Load google_assets_config.txt failed");
  const std::vector<uint8_t> text = Engine::ReadRange(index->path, index->offset, index->size);
  for (const AssetPack& listed :
       Engine::FromJson<AssetConfig>(Engine::WithoutByteOrderMark(Engine::TextOf(text))).packs) {
    // The listed name is used as it stands, so the index has to spell the normalized key. Packs
    // that were not registered are skipped, and so are null assets.
    GpkgInfo* pack = self()->m_packInfoDict.Find(listed.name);
    for (const auto& asset : listed.assets) {
      // Stored in lower case to match the lookup, which lowers the asked path too.
      if (pack && asset) pack->assetInfoDict.Set(Engine::ToLower(asset->path), *asset);
    }
  }
}

void GooglePackConfig::PreloadDependData() {
  if (!self()->m_useGooglePack) return;
  self()->ReadConfigOnce();
  for (auto& [name, pack] : self()->m_packInfoDict) {
    if (!pack.packLocation) pack.packLocation = InstallPacks::Find(TargetPackName, name);
  }
}

void GooglePackConfig::RegPack(Text tag, Text pkgName, Text pkgDir) {
  m_packInfoDict.Set(GetPackName(tag, pkgName), {GetPackRootDirEditor().append("/").append(pkgDir), {}, {}});
}

std::string GooglePackConfig::GetPackName(Text tag, Text pkgName) {
  // Underscores go from the package name only; those in the tag stay.
  return Engine::ToLower(std::string(tag) + Engine::Replace(pkgName, "_", ""));
}

std::string GooglePackConfig::GetPackRootDirEditor() {
  // In a project the data lie in its folder "Assets".
  const std::string& data = Engine::Application::current.dataPath;
  // Cuts the six letters of "Assets": "/work/game/Assets" becomes "/work/game/AssetGoogle". The
  // min keeps the unsigned subtraction from wrapping for a shorter path.
  return data.substr(0, data.size() - std::min<size_t>(data.size(), 6)) + PackFolder;
}

std::vector<std::string> GooglePackConfig::SearchFilesFormFolder(const std::string& packDir) {
  std::vector<std::string> files;
  for (const std::string& file : Engine::Files::ListFilesBelow(packDir)) {
    if (file.ends_with(".meta") || file.ends_with(".DS_Store")) continue;
    files.push_back(Engine::Replace(packDir + "/" + file, "\\", "/"));
  }
  return files;
}
