/*
 * Loads bundles with the bundles that they depend on and counts the uses of each. A load finds or
 * makes the package of a bundle and adds a use to its entry in allDPBundleDic; Fetch then takes
 * the entry through download and disk load until Arrive stores the bundle or marks a failure.
 * OnFrame starts and finishes the queued loads. Packages are registered in shared state outside
 * the manager, by id and by key, while entries are found by the package's address.
 */
#include "assets/bundles/DPResMgr.h"

#include <algorithm>
#include <optional>

#include "assets/bundles/BundleTables.h"
#include "assets/bundles/CloseBundle.h"
#include "assets/bundles/DependencyPanel.h"
#include "assets/files/AssetNames.h"
#include "assets/resources/DynamicLoadHelp.h"
#include "assets/update/AssetUpdateManager.h"
#include "assets/update/Load.h"
#include "core/settings/Const.h"
#include "engine/content/LoadRequest.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/values/Text.h"

using Engine::Log;

namespace {

using Package = DPResMgr::Package;

struct DependencyState {
  Engine::Ref<DPResMgr> instance;
  // These outlive the instance.
  Engine::Dictionary<int32_t, Package> id2PkgDic;
  Engine::Dictionary<std::string, Package> path2PkgDic;
};

DependencyState& Dependencies() {
  return Engine::FreshState<DependencyState>();
}

struct ListedBundle {
  std::string package, key;
};

// Where "AssetBundleList" says that a bundle lies. Nothing, with an error line, when it cannot say.
std::optional<ListedBundle> FindListedBundle(int32_t abId) {
  const auto row = Assets::BundleRow(abId);
  if (!row) {
    Engine::ReportMistake("DPResMgr AssetBundleList 查不到id:" + std::to_string(abId));
    return std::nullopt;
  }
  // ResPath has the form "package/key". With "a/b/c" the mistake is reported, yet a and b are
  // still used; with "a" alone there is no key, and nothing is returned.
  const std::vector<std::string_view> parts = Engine::Split(row->ResPath, "/");
  if (parts.size() != 2) Engine::ReportMistake("AssetBundleList 中的ResPath有问题:" + row->ResPath);
  if (parts.size() < 2) return std::nullopt;
  return ListedBundle{std::string(parts[0]), std::string(parts[1])};
}

// One package for each bundle, whichever of its resources is asked for.
Package PackageOfId(int32_t abId) {
  if (Package known = ABPackageInfo::GetPackgeById(abId)) return known;
  const std::optional<ListedBundle> listed = FindListedBundle(abId);
  if (!listed) return nullptr;
  // FindPackage may have made this bundle's package by key alone, with kNoId. Taking that one
  // keeps a single entry and a single count.
  const Package named = ABPackageInfo::GetPackageByAssetName(listed->key);
  return named ? named : ABPackageInfo::Make(listed->package, listed->key, abId);
}

bool IsBuiltWithDependencies(const ABPackageInfo& package) {
  return package.pkg_name == DPResMgr::DPPrefabPkg || package.pkg_name == DPResMgr::DPBaseAssetPkg;
}

}  // namespace

// Registers the package under its key and, unless that is kNoId, under its id. A duplicate is
// logged and leaves the older registration in place; the new package is returned all the same, but
// lookups go on finding the older one.
DPResMgr::Package ABPackageInfo::Make(std::string_view pkg_name, std::string_view obj_Path, int32_t abId) {
  const auto package =
      std::make_shared<ABPackageInfo>(ABPackageInfo{std::string(pkg_name), std::string(obj_Path), abId});
  if (GetPackgeById(abId)) {
    Log::Error("DPResMgr ABPackageInfo 重复创建  已存在id:" + std::to_string(abId) + " objPath:" + package->obj_Path);
  } else if (abId != kNoId) {
    Dependencies().id2PkgDic.Add(abId, package);
  }
  if (GetPackageByAssetName(obj_Path)) {
    Log::Error("DPResMgr ABPackageInfo 重复创建 已存在下载路径pkg:" + package->obj_Path);
  } else {
    Dependencies().path2PkgDic.Add(package->obj_Path, package);
  }
  return package;
}

DPResMgr::Package ABPackageInfo::GetPackgeById(int32_t abId) {
  const Package* package = Dependencies().id2PkgDic.Find(abId);
  return package ? *package : nullptr;
}

DPResMgr::Package ABPackageInfo::GetPackageByAssetName(std::string_view asset_name) {
  const Package* package = Dependencies().path2PkgDic.Find(asset_name);
  return package ? *package : nullptr;
}

void ABPackageInfo::Destory() {
  // Handles may still hold the package; the mark lets isABDPRequestDone end their wait after the
  // entry is gone.
  isDestoryed = true;
  const Package byId = GetPackgeById(ABId), byName = GetPackageByAssetName(obj_Path);  // they may be its last holders
  // A registration is removed only if it is this package's own, since a duplicate from Make must
  // not take away the older one's.
  if (byId.get() == this) Dependencies().id2PkgDic.Remove(ABId);
  if (byName.get() == this) Dependencies().path2PkgDic.Remove(obj_Path);
}

ABDPCreateRequest::ABDPCreateRequest(Package info, bool is_syn) : packageInfo(std::move(info)) {
  DPResMgr::GetInstance()->LoadPackage(packageInfo, is_syn, false);
}

bool ABDPCreateRequest::isDone() const {
  return DPResMgr::GetInstance()->isABDPRequestDone(this);
}

Engine::Bundle* ABDPCreateRequest::GetAssetBundle() const {
  return DPResMgr::GetInstance()->GetABDPRequestAssetBundle(this);
}

DPResMgr* DPResMgr::GetInstance() {
  Engine::Ref<DPResMgr>& instance = Dependencies().instance;
  if (!instance) {
    instance = Engine::Node::Make("DPResMgr")->Add<DPResMgr>();
    Engine::Scene::KeepThroughScenes(instance->GetNode());
  }
  instance->Init();
  return instance;
}

void DPResMgr::Init() {
  // Once true it stays true, even if the constant is reset later.
  isInitFinish = isInitFinish || Const::IS_DOWNLOAD_FINISH;
}

std::shared_ptr<ABDPCreateRequest> DPResMgr::LoadInFightgame(Text pkg_name, Text resPath, Text asset_name,
                                                             bool is_syn) {
  Init();
  if (!isInitFinish) {
    Log::Error("加载fightgame资源时 初始化未完成");
    return nullptr;
  }
  const Package package = FindPackage(pkg_name, resPath, asset_name);
  return package ? std::make_shared<ABDPCreateRequest>(package, is_syn) : nullptr;
}

DPResMgr::Package DPResMgr::FindPackage(Text pkg_name, Text resPath, Text asset_name) {
  if (Package known = ABPackageInfo::GetPackageByAssetName(asset_name)) return known;
  const auto resource = Assets::ResourceRow(resPath);
  return resource ? PackageOfId(resource->ABId) : ABPackageInfo::Make(pkg_name, asset_name, ABPackageInfo::kNoId);
}

void DPResMgr::LoadPackage(const Package& packageInfo, bool is_syn, bool isDPPackage) {
  if (!packageInfo) return;
  // A first use creates the entry, whose default state Failed lets Fetch begin. The reference is
  // used again after CountDependencies has added further entries, so it relies on inserts leaving
  // references into the dictionary valid.
  DPBundleInfo& entry = allDPBundleDic[packageInfo.get()];
  entry.package = packageInfo;
  ++entry.refCount;
  if (!isDPPackage) CountDependencies(entry, is_syn);
  Fetch(entry, is_syn);
}

// An entry holds one use of each dependency from its first direct load on. Later loads only retry those that failed.
void DPResMgr::CountDependencies(DPBundleInfo& entry, bool is_syn) {
  // The mark is set and its old value read in one step. Three direct loads thus give the entry a
  // count of 3 but add only 1 to each dependency, which matches the single use given back when the
  // entry ends.
  if (std::exchange(entry.hasCountedDependencies, true)) {
    for (const Package& dependency : entry.dependencies) {
      if (DPBundleInfo* known = allDPBundleDic.Find(dependency.get())) Fetch(*known, is_syn);
    }
    return;
  }
  const auto row = Assets::BundleRow(entry.package->ABId);
  if (!row) return;
  for (const int32_t id : row->DependentIds) {
    // A bundle that lists itself would hold a use of itself: one load would count 2, one unload
    // would leave 1, and it would not close.
    if (id == entry.package->ABId) continue;
    entry.dependencies.push_back(PackageOfId(id));  // null stands for one that cannot be found
    // The last argument keeps LoadPackage from following the dependency's own DependentIds, so
    // only the ids in this row are loaded.
    LoadPackage(entry.dependencies.back(), is_syn, true);
  }
}

// Starts whatever the entry lacks, unless its bundle is there or on its way from the disk.
void DPResMgr::Fetch(DPBundleInfo& entry, bool is_syn) {
  using State = DPBundleInfo::State;
  // Downloading doesn't stop here, since the download's callback and RestartCancelledDownloads
  // come back with that state. A synchronous call on an entry that is Loading returns without
  // waiting.
  if (entry.state == State::Loading || entry.assetBundle) return;
  const Package package = entry.package;
  const AssetInfoPtr asset = AssetUpdateManager::GetAssetInfo(package->pkg_name, package->obj_Path);
  if (AssetUpdateManager::AwaitsBaseCheck()) {
    // With awaited null, RestartCancelledDownloads takes this entry up again once the check is
    // over.
    entry.state = State::Downloading;
    entry.awaited = nullptr;
  } else if (!asset) {
    Engine::ReportMistake("DPResMgr: the package \"" + package->pkg_name + "\" doesn't list \"" + package->obj_Path +
                          "\".");
    entry.state = State::Failed;
  } else if (!AssetUpdateManager::IsAssetDownloaded(package->pkg_name, package->obj_Path)) {
    entry.state = State::Downloading;
    entry.awaited = asset;
    // The captured package keeps its address from being reused, so the lookup can't hit another
    // bundle's entry. An entry that CloseAll has removed, or that has moved on, is left alone.
    const auto resume = [this, package, is_syn] {
      Log::Error("下载完回调");
      DPBundleInfo* waiting = allDPBundleDic.Find(package.get());
      if (waiting && waiting->state == State::Downloading) Fetch(*waiting, is_syn);
    };
    DynamicLoadHelp::DownLoadPrefabPath(package->pkg_name, Assets::BeforeLast(package->obj_Path, '.'), {this, resume});
  } else if (is_syn) {
    // The leading :: is needed, because the member Load would be found first, and that only
    // returns false.
    Arrive(*package, ::Load(package->pkg_name, package->obj_Path, true).assetBundle());
  } else {
    // Loading covers the time in the queue as well as the load itself, so a second request doesn't
    // queue the bundle twice.
    entry.state = State::Loading;
    ABLoadQueue.push_back(package);
  }
}

// This manager outlives a reload, which cancels all downloads and makes the catalogue's records anew.
void DPResMgr::RestartCancelledDownloads() {
  for (auto& [package, entry] : allDPBundleDic) {
    if (entry.state != DPBundleInfo::State::Downloading) continue;
    // An unchanged record means that its download still counts. With a null or different one the
    // entry goes through Fetch again, asynchronously even if the load was a synchronous one.
    if (!entry.awaited || entry.awaited != AssetUpdateManager::GetAssetInfo(package->pkg_name, package->obj_Path)) {
      Fetch(entry, false);
    }
  }
}

void DPResMgr::Arrive(const ABPackageInfo& package, Engine::Bundle* bundle) {
  DPBundleInfo* entry = allDPBundleDic.Find(&package);
  if (!entry) {
    Log::Error("DPResMgr ab包dic中找不到包信息:" + package.obj_Path);
    return Assets::CloseBundle(bundle, Assets::BundleAssets::Unload);
  }
  entry->assetBundle = bundle;
  entry->state = bundle ? DPBundleInfo::State::Loaded : DPBundleInfo::State::Failed;
  if (!bundle) AssetUpdateManager::AssetReDownload(package.pkg_name, package.obj_Path);  // for a later load
}

void DPResMgr::OnFrame() {
  for (size_t index = 0; index < loadingList.size();) {
    // Copied, because the element is erased before Arrive uses the package. A null request counts
    // as finished and ends as a failure.
    const LoadAssetInfo load = loadingList[index];
    if (load.ABCreateRequest && !load.ABCreateRequest->IsDone()) {
      ++index;
      continue;
    }
    loadingList.erase(loadingList.begin() + index);
    Arrive(*load.packageInfo, Assets::BundleOf(load.ABCreateRequest.get()));
  }
  if (AssetUpdateManager::AwaitsBaseCheck()) return;
  RestartCancelledDownloads();
  // With 3 loads running and 4 waiting, 2 start now and 2 stay queued.
  while (loadingList.size() < MaxLoadCount && !ABLoadQueue.empty()) {
    const Package package = std::move(ABLoadQueue.front());
    ABLoadQueue.pop_front();
    loadingList.push_back({package, ::Load(package->pkg_name, package->obj_Path, false).assetbundleRequest()});
  }
}

// Missing entries count as failed ones do, and a null dependency has no entry. Only for the two
// packages built with dependencies does a lost dependency fail the bundle as well.
bool DPResMgr::HasFailed(const DPBundleInfo& entry) const {
  const auto isLost = [this](const Package& package) {
    const DPBundleInfo* known = allDPBundleDic.Find(package.get());
    return !known || known->state == DPBundleInfo::State::Failed;
  };
  return isLost(entry.package) ||
         (IsBuiltWithDependencies(*entry.package) && std::ranges::any_of(entry.dependencies, isLost));
}

bool DPResMgr::isABDPRequestDone(const ABDPCreateRequest* request) const {
  if (!request) {
    Log::Error("DPResMgr isABDPRequestDone 传入的request为null");
    return false;
  }
  const auto isLoaded = [this](const Package& package) {
    const DPBundleInfo* known = allDPBundleDic.Find(package.get());
    return known && known->state == DPBundleInfo::State::Loaded;
  };
  const Package& package = request->GetPackageInfo();
  const DPBundleInfo* entry = allDPBundleDic.Find(package.get());
  // True here means that the wait is over without a bundle. After CloseAll there is no entry left,
  // so without the destroyed mark isLoaded would keep the caller waiting.
  if ((package && package->isDestoryed) || (entry && HasFailed(*entry))) return true;
  if (!isLoaded(package)) return false;
  // isLoaded is false for null, so from here on both package and entry are there.
  if (!IsBuiltWithDependencies(*package)) return true;

  const auto row = Assets::BundleRow(package->ABId);
  if (!row) {
    Log::Error("DPResMgr AssetBundleList 查不到id:" + std::to_string(package->ABId));
    return false;
  }
  if (row->DependentIds.empty()) Log::Error("DPResMgr AssetBundleList 数据没有依赖包:" + std::to_string(package->ABId));
  return std::ranges::all_of(entry->dependencies, isLoaded);
}

Engine::Bundle* DPResMgr::GetABDPRequestAssetBundle(const ABDPCreateRequest* request) const {
  if (!request || !request->GetPackageInfo()) return nullptr;
  const ABPackageInfo& package = *request->GetPackageInfo();
  const DPBundleInfo* entry = allDPBundleDic.Find(&package);
  // A bundle that is there is still withheld if a needed dependency has failed. Dependencies that
  // are merely on their way don't hold it back, so callers need to ask isDone first.
  if (entry && entry->assetBundle && !HasFailed(*entry)) return entry->assetBundle;
  Log::Error((entry ? "DPResMgr GetABDPRequestAssetBundle 返回结果为null : "
                    : "DPResMgr GetABDPRequestAssetBundle 找不到对应的bundleInfo:") +
             package.obj_Path);
  return nullptr;
}

int32_t DPResMgr::GetABIdByAssetPath(Text assetPath) const {
  if (const auto resource = Assets::ResourceRow(assetPath)) return resource->ABId;
  Log::Error("DPResMgr 获取ABId失败  assetPath为:" + std::string(assetPath));
  return ABPackageInfo::kNoId;
}

void DPResMgr::UnLoadInFightGame(Text resPath, Text asset_name) {
  const auto resource = Assets::ResourceRow(resPath);
  const std::optional<ListedBundle> listed = resource ? FindListedBundle(resource->ABId) : std::nullopt;
  const std::string key = listed ? listed->key : std::string(asset_name);
  const Package package = ABPackageInfo::GetPackageByAssetName(key);
  if (!package) return Log::Error("DPResMgr 卸载资源失败 资源未加载:" + key);
  UnloadPackage(package);
}

void DPResMgr::UnloadPackage(const Package& packageInfo) {
  if (!packageInfo) return;
  DPBundleInfo* entry = allDPBundleDic.Find(packageInfo.get());
  if (!entry) return Log::Error("DPResMgr 卸载AB包失败 未找到AB包:" + packageInfo->obj_Path);
  // Held at zero, since an entry on its way outlives its last use: a surplus unload would
  // otherwise leave -1, and the next load would only bring it to 0.
  entry->refCount = std::max(entry->refCount - 1, 0);
  // An entry whose bundle is on its way stays, and keeps the bundle for the next load.
  const bool isOnItsWay =
      entry->state == DPBundleInfo::State::Loading || entry->state == DPBundleInfo::State::Downloading;
  if (entry->refCount > 0 || isOnItsWay) return;

  // Entry and registrations go before the bundle closes, so that a listener that asks for the same
  // bundle gets a new package and entry. The moved copy keeps the package and the dependency list
  // for the steps below.
  const DPBundleInfo ended = std::move(*entry);
  allDPBundleDic.Remove(ended.package.get());
  ended.package->Destory();
  Assets::CloseBundle(ended.assetBundle, Assets::BundleAssets::Unload);
  // Gives back the one use of each dependency that CountDependencies took; null ones are skipped.
  for (const Package& dependency : ended.dependencies) UnloadPackage(dependency);
}

void DPResMgr::CloseAll() {
  ABLoadQueue.clear();
  for (const LoadAssetInfo& load : std::exchange(loadingList, {})) Assets::CloseWhenLoaded(load.ABCreateRequest);
  // The dictionary is emptied before the loop, so that unload listeners that call back don't
  // change what is being iterated.
  for (const auto& [key, entry] : std::exchange(allDPBundleDic, {})) {
    entry.package->Destory();
    Assets::CloseBundle(entry.assetBundle, Assets::BundleAssets::Unload);
  }
}

int32_t DPResMgr::GetRefCount(Text asset_name) const {
  const DPBundleInfo* entry = allDPBundleDic.Find(ABPackageInfo::GetPackageByAssetName(asset_name).get());
  return entry ? entry->refCount : 0;
}

void DPResMgr::UpdateDebugShow() {
  if (!m_panel) m_panel = std::make_shared<Assets::DependencyPanel>();
  if (!m_panel->FollowInput()) return;
  std::vector<int32_t> ids;
  for (const auto& [package, entry] : allDPBundleDic) ids.push_back(package->ABId);
  m_panel->Show(loadingList.size(), ABLoadQueue.size(), ids);
}
