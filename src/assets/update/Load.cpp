/*
 * Resolves a package and asset name to a path, a kind and a record through AssetUpdateManager,
 * then reads the file in the way of its kind. The constructor fills just the fields of that kind,
 * and the getters judge by the kind and by what was filled. The static functions make no Load:
 * they resolve the path and read it directly.
 */
#include "assets/update/Load.h"

#include "assets/bundles/GoogleAssetMgr.h"
#include "assets/files/AssetNames.h"
#include "assets/files/CFileUtil.h"
#include "assets/update/AssetUpdateManager.h"
#include "core/files/CrashSink.h"
#include "engine/device/Guarded.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"

Load::Load(std::string_view pkg_name, std::string_view asset_name, bool is_syn)
    : m_pkg_name(pkg_name), m_asset_name(asset_name) {
  // Fills m_full_name too, from which the readers below take the file.
  m_asset_type = AssetUpdateManager::GetAssetType(m_full_name, m_pkg_name, m_asset_name);
  m_asset_info = AssetUpdateManager::GetAssetInfo(m_pkg_name, m_asset_name);
  switch (m_asset_type) {
    case AssetType::ASSETBUNDLE:
      OpenBundle(is_syn);
      break;
    case AssetType::TEXTURE:
      ReadTexture();
      break;
    case AssetType::TEXT:
      m_text = CFileUtil::LoadDecryptString(m_full_name);
      break;
    case AssetType::BYTES:
      m_bytes = CFileUtil::LoadObject(m_full_name);
      break;
    case AssetType::LUA:
      m_bytes = CFileUtil::LoadEncryptBytes(m_full_name);
      break;
    case AssetType::NONE:
      break;
  }
}

// Fills either m_asset_bundle or m_assetbundle_request. An Engine::Error from opening doesn't
// leave the constructor: both stay empty, the asset is handed to AssetReDownload, and the caller
// learns of it from the getters.
void Load::OpenBundle(bool is_syn) {
  const bool isInPack = m_asset_info->m_is_local >= AssetInfo::kShipped && GoogleAssetMgr::HasPackage("", m_pkg_name);
  const std::string pathInPack = Assets::ShippedName(m_asset_name);
  try {
    if (is_syn) {
      m_asset_bundle =
          isInPack ? GoogleAssetMgr::LoadAssetBundle("", m_pkg_name, pathInPack) : Engine::Bundle::Open(m_full_name);
    } else {
      m_assetbundle_request = isInPack ? GoogleAssetMgr::LoadAssetBundleAsync("", m_pkg_name, pathInPack)
                                       : Engine::Bundle::OpenLater(m_full_name);
    }
  } catch (const Engine::Error& error) {
    Engine::Log::Error("The bundle \"" + m_asset_name + "\" cannot be opened: " + error.Message());
    CrashSink::Current().ReportException(error, "Asset Error!");
    AssetUpdateManager::AssetReDownload(m_pkg_name, m_asset_name);
  }
}

void Load::ReadTexture() {
  // The bytes are kept even if the picture turns out damaged, so `bytes` still gives the file.
  m_bytes = CFileUtil::LoadObject(m_full_name);
  m_texture = Engine::New<Engine::Texture2D>();
  m_texture->SetName(m_asset_name);
  if (m_bytes && m_texture->LoadPicture(*m_bytes)) return;
  Engine::Log::Error("The picture \"" + m_asset_name + "\" of package \"" + m_pkg_name + "\" is damaged.");
  Engine::DestroyNow(m_texture);
}

// For a missing "shop.png" of package "ui" this gives "asset not exist, package :[ui]shop.png".
std::optional<std::string> Load::error() const {
  const bool isBad = m_asset_type == AssetType::ASSETBUNDLE && !m_asset_bundle;
  if (!isBad && m_asset_type != AssetType::NONE) return std::nullopt;
  return std::string(isBad ? "asset is bad" : "asset not exist") + ", package :[" + m_pkg_name + "]" + m_asset_name;
}

// Kinds that keep no bytes, such as bundles and texts, are read from the path again at each call.
std::optional<Load::Bytes> Load::bytes() const {
  // The stored form of a script that could not be unzipped is of no use to anybody.
  return m_bytes || m_asset_type == AssetType::LUA ? m_bytes : CFileUtil::LoadObject(m_full_name);
}

// An asset without a record counts as one that may not be missing.
bool Load::IsOption() const {
  return m_asset_info && Assets::HasFeature(m_asset_info->m_param, Assets::FEATURE_OPTION);
}

std::string Load::ForceLoadLua(std::string_view pkg_name, std::string_view asset_name) {
  return CFileUtil::LoadEncryptString(AssetUpdateManager::GetAssetLoadFullPath(pkg_name, asset_name));
}

std::optional<Load::Bytes> Load::ForceLoadBytes(std::string_view pkg_name, std::string_view asset_name) {
  return CFileUtil::LoadObject(AssetUpdateManager::GetAssetLoadFullPath(pkg_name, asset_name));
}

std::string Load::ForceLoadFile(std::string_view pkg_name, std::string_view asset_name) {
  return CFileUtil::LoadDecryptString(AssetUpdateManager::GetAssetLoadFullPath(pkg_name, asset_name));
}

Engine::Bundle* Load::LoadAssetPrefab(std::string_view package, std::string_view asset) {
  const std::string path =
      AssetUpdateManager::GetAssetLoadFullPath(package, std::string(asset).append(Assets::kBundleExtension));
  // An error while opening becomes nullptr here, and unlike in OpenBundle no new download is asked
  // for.
  return Engine::Guarded<Engine::Bundle*>(nullptr, [&] { return Engine::Bundle::Open(path); });
}
