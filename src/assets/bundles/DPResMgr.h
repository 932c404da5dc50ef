#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/update/AssetInfo.h"
#include "engine/content/Bundle.h"
#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

namespace Assets {
class DependencyPanel;
}

// One bundle as DPResMgr knows it. It is found by its id and by its key until it is given up.
struct ABPackageInfo {
  static constexpr int32_t kNoId = -1;  // of a bundle that "AssetBundleList" doesn't have

  std::string pkg_name;
  std::string obj_Path;  // its key in the package, with ".assetbundle"
  int32_t ABId = kNoId;
  bool isDestoryed = false;

  static std::shared_ptr<ABPackageInfo> Make(std::string_view pkg_name, std::string_view obj_Path, int32_t abId);
  static std::shared_ptr<ABPackageInfo> GetPackgeById(int32_t abId);
  static std::shared_ptr<ABPackageInfo> GetPackageByAssetName(std::string_view asset_name);
  void Destory();
};

// The handle of one load of DPResMgr. Making it starts the load.
class ABDPCreateRequest {
 public:
  ABDPCreateRequest(std::shared_ptr<ABPackageInfo> info, bool is_syn);

  // The bundle and all that it depends on are there, or one of them has failed: then there is no bundle.
  bool isDone() const;
  Engine::Bundle* GetAssetBundle() const;
  const std::shared_ptr<ABPackageInfo>& GetPackageInfo() const { return packageInfo; }

 private:
  std::shared_ptr<ABPackageInfo> packageInfo;
};

// Loads the fight game's bundles together with the bundles that they depend on, counts the users of each, and closes a
// bundle when its last user gives it back, unless it is still being loaded. The tables "Res2AB" and "AssetBundleList"
// say where a resource lies and what its bundle needs. Every LoadInFightgame wants one UnLoadInFightGame, also when the
// load failed.
class DPResMgr final : public Engine::Component {
 public:
  using Text = std::string_view;
  using Package = std::shared_ptr<ABPackageInfo>;

  static constexpr size_t MaxLoadCount = 5;
  static constexpr Text DPPrefabPkg = "prefabbundles", DPBaseAssetPkg = "basebundles";

  static DPResMgr* GetInstance();  // on a node of its own that outlives scenes, as its bundles do
  void Init();                     // ends only once Const::IS_DOWNLOAD_FINISH is set

  // Null before Init has ended.
  std::shared_ptr<ABDPCreateRequest> LoadInFightgame(Text pkg_name, Text resPath, Text asset_name, bool is_syn);
  void UnLoadInFightGame(Text resPath, Text asset_name);
  bool isABDPRequestDone(const ABDPCreateRequest* request) const;
  Engine::Bundle* GetABDPRequestAssetBundle(const ABDPCreateRequest* request) const;
  int32_t GetABIdByAssetPath(Text assetPath) const;

  void LoadPackage(const Package& packageInfo, bool is_syn, bool isDPPackage);
  void UnloadPackage(const Package& packageInfo);
  int32_t GetRefCount(Text asset_name) const;  // 0 for a bundle without an entry

  bool Load(Text /*objPath*/, Engine::Object* /*obj*/, Engine::Callback<void()> /*call_back*/, bool /*is_syn*/) {
    return false;
  }
  void OnReload() {}
  // Closes every bundle, whoever still holds a use of it. Their requests are done, without a bundle.
  void CloseAll();
  // Shows and hides the panel of counts by the Delete key or three fingers. Nothing calls it by itself.
  void UpdateDebugShow();

  void OnFrame() override;

  static void Describe(Engine::TypeInfo<DPResMgr>& type);

 private:
  struct DPBundleInfo {
    enum class State : uint8_t { Downloading, Loading, Loaded, Failed };

    Package package;
    Engine::Ref<Engine::Bundle> assetBundle;
    int32_t refCount = 0;
    State state = State::Failed;
    AssetInfoPtr awaited;  // the record whose download it started; null while it waits for the base check
    bool hasCountedDependencies = false;
    std::vector<Package> dependencies;  // those that it holds one use of
  };
  struct LoadAssetInfo {
    Package packageInfo;
    std::shared_ptr<Engine::LoadRequest> ABCreateRequest;
  };

  Package FindPackage(Text pkg_name, Text resPath, Text asset_name);
  void CountDependencies(DPBundleInfo& entry, bool is_syn);
  void Fetch(DPBundleInfo& entry, bool is_syn);
  void RestartCancelledDownloads();
  void Arrive(const ABPackageInfo& package, Engine::Bundle* bundle);
  bool HasFailed(const DPBundleInfo& entry) const;

  std::deque<Package> ABLoadQueue;
  std::vector<LoadAssetInfo> loadingList;
  Engine::Dictionary<const ABPackageInfo*, DPBundleInfo> allDPBundleDic;
  bool isInitFinish = false;
  std::shared_ptr<Assets::DependencyPanel> m_panel;
};
