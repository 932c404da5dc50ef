#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/InstallPacks.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

// Which shipped packages lie in the install pack, and where each asset lies in its package's file. The index is read at
// the first lookup.
class GooglePackConfig {
 public:
  using Text = std::string_view;

  static constexpr const char* PackFolder = "AssetGoogle";
  static constexpr const char* AssetsConfig = "google_assets_config.txt";
  static constexpr const char* TargetPackName = "TargetGooglePacks";

  // The records of the index.
  struct AssetInfo {
    std::string path;
    int64_t offet = 0;  // so the key is spelled
    int64_t size = 0;

    static void Describe(Engine::TypeInfo<AssetInfo>& type);
  };
  struct AssetPack {
    std::string name;
    std::vector<std::shared_ptr<AssetInfo>> assets;

    static void Describe(Engine::TypeInfo<AssetPack>& type);
  };
  struct AssetConfig {
    std::vector<AssetPack> packs;

    static void Describe(Engine::TypeInfo<AssetConfig>& type);
  };

  GooglePackConfig();
  static GooglePackConfig* self();
  // Without an installed pack all shipped bundles lie in the shipped folder.
  static void UsePackIfInstalled();

  static bool IsLarge(Text pkgName);  // whether an install pack has to hold the package
  static bool HasPackage(Text tag, Text pkgName);
  static bool GetAssetInfoAndLocation(Text tag, Text pkgName, Text assetPath, AssetInfo& assetInfo,
                                      Engine::FileRange& location);
  static void ReadAssetsConfig();  // throws for an index that cannot be read
  static void PreloadDependData();
  void RegPack(Text tag, Text pkgName, Text pkgDir);
  static std::string GetPackName(Text tag, Text pkgName);

  // For the tools that build the pack.
  static std::string GetPackRootDirEditor();
  static std::string GetTargetPackDirEditor() { return GetPackRootDirEditor() + "/" + TargetPackName; }
  static std::vector<std::string> SearchFilesFormFolder(const std::string& packDir);
  static void GeneratePackConfig() {}

  bool m_useGooglePack = true;

 private:
  struct GpkgInfo {
    std::string packPathEditor;
    std::optional<Engine::FileRange> packLocation;
    Engine::Dictionary<std::string, AssetInfo> assetInfoDict;
  };

  void ReadConfigOnce();

  Engine::Dictionary<std::string, GpkgInfo> m_packInfoDict;
  bool m_isReadConfig = false;  // or it was tried
};
