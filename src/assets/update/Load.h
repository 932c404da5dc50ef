#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "assets/update/AssetInfo.h"
#include "engine/content/Bundle.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class LoadRequest;
class Texture2D;
}  // namespace Engine

// Reads one asset of a content package from the store, the shipped folder or an install pack, in the form that its
// extension calls for. All happens in the constructor. A listed asset that is not on the device gives nothing this time,
// and its download is queued.
//
//   Engine::Bundle* bundle = Load("ui", "ui%shop.assetbundle", true).assetBundle();
class Load {
 public:
  using Bytes = std::vector<uint8_t>;

  // Only bundles can be loaded asynchronously.
  Load(std::string_view pkg_name, std::string_view asset_name, bool is_syn);

  bool isDone() const { return true; }
  std::optional<std::string> error() const;
  std::optional<Bytes> bytes() const;  // of the other kinds, the file as it is stored
  const std::string& text() const { return m_text; }
  Engine::Bundle* assetBundle() const { return m_asset_bundle; }
  std::shared_ptr<Engine::LoadRequest> assetbundleRequest() const { return m_assetbundle_request; }
  bool IsOption() const;
  void FixLuaBug() {}

  // These read whatever lies at the asset's path, and queue nothing.
  static std::string ForceLoadLua(std::string_view pkg_name, std::string_view asset_name);
  static std::optional<Bytes> ForceLoadBytes(std::string_view pkg_name, std::string_view asset_name);
  static std::string ForceLoadFile(std::string_view pkg_name, std::string_view asset_name);
  static Engine::Bundle* LoadAssetPrefab(std::string_view package, std::string_view asset);

  Engine::Ref<Engine::Bundle> m_asset_bundle;
  std::optional<Bytes> m_bytes;
  std::string m_text;
  Engine::Ref<Engine::Texture2D> m_texture;
  AssetType m_asset_type = AssetType::NONE;
  std::shared_ptr<Engine::LoadRequest> m_assetbundle_request;
  std::string m_pkg_name;
  std::string m_asset_name;  // in lower case, with its extension
  std::string m_full_name;   // the path that was read
  AssetInfoPtr m_asset_info;

  static void Describe(Engine::TypeInfo<Load>& type);

 private:
  void OpenBundle(bool is_syn);
  void ReadTexture();
};

class MainLua {
 public:
  static void Describe(Engine::TypeInfo<MainLua>& type);
};
