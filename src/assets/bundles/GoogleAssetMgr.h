#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Bundle;
class LoadRequest;
class Value;
}  // namespace Engine
namespace MavoGame {
class Stream;
}

// Opens shipped bundles straight out of the install pack, where each package is one large file and GooglePackConfig
// knows the range of each asset. A path inside a pack is the asset name with "@" for "%"; the tag is always empty.
// An asset that isn't found is an error line and null.
class GoogleAssetMgr final : public Engine::Component {
 public:
  using Text = std::string_view;
  using StreamPtr = std::shared_ptr<MavoGame::Stream>;

  static GoogleAssetMgr* self();  // on a node of its own that outlives scenes
  static bool HasPackage(Text tag, Text pkgName);

  static Engine::Bundle* LoadAssetBundle(Text tag, Text assetPackName, Text assetBundlePath);
  static std::shared_ptr<Engine::LoadRequest> LoadAssetBundleAsync(Text tag, Text assetPackName, Text assetBundlePath);
  // Callers of one bundle share its load, and all get the same bundle.
  static void LoadAssetBundle(Text tag, Text assetPackName, Text assetBundlePath,
                              Engine::Callback<void(float)> onProgress,
                              Engine::Callback<void(Engine::Bundle*)> onFinish);

  // The asset's first byte in the file at locationPath, or -1.
  static int64_t GetBundleOffset(Text tag, Text assetPackName, Text assetBundlePath, std::string& locationPath);
  static StreamPtr GetAssetStream(Text tag, Text assetPackName, Text assetBundlePath);
  static std::optional<std::vector<uint8_t>> ReadAssetBytes(Text tag, Text assetPackName, Text assetBundlePath);
  static uint32_t GetSuitBufferSize(int64_t fileSize);

  // A stream that a bundle was read from is closed when that bundle is unloaded.
  static void RecordAbWithStream(Engine::Bundle* bundle, StreamPtr stream);
  static void RecordAbWithStream(std::shared_ptr<Engine::LoadRequest> request, StreamPtr stream);
  static void MoveRequestFinishedAB();
  static void OnAssetBundleUnload(const Engine::Value& obj);
  static int32_t TotalStreamCount();      // opened in this run
  static int32_t GetTotalStreamCount();   // recorded with an open bundle
  static int32_t GetTotalRequestCount();  // recorded with a load in flight

  static void OnReload();

  static void Describe(Engine::TypeInfo<GoogleAssetMgr>& type);

 private:
  struct AssetPkg {
    std::string tag, assetPackName, assetBundlePath;
    Engine::Listeners<float> onProgress;
    Engine::Listeners<Engine::Bundle*> onFinish;
  };

  Engine::Routine CoLoadAssetPack(std::string key);
  void Finish(const std::string& key, Engine::Bundle* bundle);

  Engine::Dictionary<std::string, AssetPkg> m_loadingTask;
};
