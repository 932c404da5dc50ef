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
// extension calls for. All happens in the constructor. A listed asset that is not on the device gives nothing this
// time, and its download is queued.
//
//   Engine::Bundle* bundle = Load("ui", "ui%shop.assetbundle", true).assetBundle();
class Load {
 public:
  using Bytes = std::vector<uint8_t>;

  // Only bundles can be loaded asynchronously.
  Load(std::string_view pkg_name, std::string_view asset_name, bool is_syn);

  // Always true, even while a bundle is still being loaded.
  bool isDone() const { return true; }
  // Set when the asset is missing, or a bundle that wasn't loaded at once. Else nil, even for a damaged picture.
  std::optional<std::string> error() const;
  std::optional<Bytes> bytes() const;  // of the other kinds, the file as it is stored
  // The content of a text asset; "" for other kinds.
  const std::string& text() const { return m_text; }
  // nil unless the asset is a bundle that was loaded at once.
  Engine::Bundle* assetBundle() const { return m_asset_bundle; }
  // The running load of a bundle; nil unless it was asked for asynchronously.
  std::shared_ptr<Engine::LoadRequest> assetbundleRequest() const { return m_assetbundle_request; }
  // Whether the asset may be missing.
  bool IsOption() const;
  // Has no effect.
  void FixLuaBug() {}

  // Unscrambles the file that lies at the asset's path, and queues no download. "" when there is none. It doesn't
  // unzip: only `bytes` reads a published script.
  static std::string ForceLoadLua(std::string_view pkg_name, std::string_view asset_name);
  // Reads the file that lies at the asset's path, and queues no download. nil when there is none.
  static std::optional<Bytes> ForceLoadBytes(std::string_view pkg_name, std::string_view asset_name);
  // Reads the text that lies at the asset's path, and queues no download. "" when there is none.
  static std::string ForceLoadFile(std::string_view pkg_name, std::string_view asset_name);
  // Loads a bundle at once, by its name without ".assetbundle"; nil when it is not on the device.
  static Engine::Bundle* LoadAssetPrefab(std::string_view package, std::string_view asset);

  Engine::Ref<Engine::Bundle> m_asset_bundle;
  std::optional<Bytes> m_bytes;
  std::string m_text;
  // A picture that is no bundle.
  Engine::Ref<Engine::Texture2D> m_texture;
  AssetType m_asset_type = AssetType::NONE;
  std::shared_ptr<Engine::LoadRequest> m_assetbundle_request;
  std::string m_pkg_name;
  std::string m_asset_name;  // in lower case, with its extension
  std::string m_full_name;   // the path that was read
  // What the package's list says of the asset; nil for one that is not listed.
  AssetInfoPtr m_asset_info;

  static void Describe(Engine::TypeInfo<Load>& type);

 private:
  void OpenBundle(bool is_syn);
  void ReadTexture();
};

// Has no members. Scripts may make one.
class MainLua {
 public:
  static void Describe(Engine::TypeInfo<MainLua>& type);
};
