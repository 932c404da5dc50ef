// The lifetime of ResMgr, its pools, and the road of one request.
#include "assets/resources/ResMgr.h"

#include "assets/ManagerHelpers.h"
#include "assets/bundles/DPResMgr.h"
#include "assets/files/AssetNames.h"
#include "assets/resources/Addresses.h"
#include "assets/resources/Deliveries.h"
#include "assets/resources/DynamicLoadHelp.h"
#include "assets/resources/PoolTable.h"
#include "assets/resources/ResMgrState.h"
#include "assets/update/AssetUpdateManager.h"
#include "core/device/DeviceManager.h"
#include "engine/content/AtlasRequests.h"
#include "engine/device/Application.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/values/DateTime.h"
#include "engine/values/Text.h"
#include "telemetry/LogManager.h"

using Assets::PoolPtr;
using Assets::PoolTable;

namespace {

// Until InitResourceLevel has run, a device counts as one of the highest level.
struct ResourceLevelState {
  RESOURCE_LEVEL resource_level = RESOURCE_LEVEL::high;
};

// A request fails by being dropped, wherever that happens: its callback holds this, and so ends it.
struct FailureNotice {
  explicit FailureNotice(ResMgr::Action action) : onFailed(std::move(action)) {}
  ~FailureNotice() { Engine::Guarded(onFailed); }

  ResMgr::Action onFailed;
};

// Opens the bundle or takes the object from it, at once. The request's callback runs outside of the guard, so that an
// error of the caller's is not taken for damage.
void LoadStageNow(ObjectPoolPro& pool, std::string_view package, const std::string& path, const std::string& objectPath,
                  const ResMgr::Action& retry) {
  // Both flags are set from inside the pool's calls. The callback refers to these locals, so it is
  // valid only until this function returns.
  bool hasArrived = false, isDamaged = false;
  const ResMgr::Action arrive = [&] { hasArrived = true; };
  const auto report = [&](const Engine::Error& error) {
    isDamaged = true;
    const std::string stack = error.MadeAt().Text();
    LogManager::CBLog(CB_LOG_TYPE::OTHER, "load assetbundle has exception :" + error.Message() + stack);
    LogManager::CBLog(CB_LOG_TYPE::OTHER, "load assetbundle exception StackTrace:" + stack);
    Engine::Log::Error("The asset \"" + objectPath + "\" cannot be read: " + error.Message());
  };
  // One call does one stage: with the bundle open it takes the object, else it only opens the
  // bundle, and the retry comes back for the object.
  try {
    if (Engine::Bundle* bundle = pool.GetAssetBundle(path)) {
      pool.UpdateObjPoolFromAssetbundle(bundle, objectPath, true, arrive);
    } else {
      pool.UpdateAssetBundle(package, path, true, arrive);
      // An opening that ends without an error and without calling back counts as damage, too. An
      // object that an open bundle doesn't deliver is no damage: the request simply ends.
      isDamaged = !hasArrived;
    }
  } catch (const Engine::FormatError& error) {
    report(error);
  } catch (const Engine::InputOutputError& error) {
    report(error);
  }
  // The discard has to come before the retry, which would otherwise meet the same damaged bundle
  // again.
  if (isDamaged) pool.DiscardDamagedBundle(package, path);
  // After damage the retry finds the file missing, and waits for its download.
  if (hasArrived || (isDamaged && pool.MayRetryBundle(path))) retry();
}

}  // namespace

Assets::ResMgrState& Assets::ResMgrState::Current() {
  struct Instance : ResMgrState {};
  return Engine::FreshState<Instance>();
}

// The requests that still wait would run Load again by their pool key, and so reach the new pools;
// DynamicLoadHelp::Init drops them.
void ResMgr::Init() {
  StaticInit();
  Assets::EnsureHelper<DynamicLoadHelp>();
  DynamicLoadHelp::Init();
}

// The level comes first, because both the quality setting and the sizes of the pools are read from
// it. Each call replaces all pools, so references taken earlier point to abandoned ones.
void ResMgr::StaticInit() {
  InitResourceLevel();
  SwitchQualitySetting();
  Assets::ResMgrState::Current() = {};
  PoolTable::Current().Build(GetResourceLevel());
  m_has_init = true;
}

// Works on a copy of the list, which keeps each pool alive and the loop valid even if a callback
// rebuilds the table meanwhile.
void ResMgr::UnInit() {
  for (const PoolPtr& pool : std::vector(PoolTable::Current().Pools())) pool->UnInit();
}

void ResMgr::InitAtlas() {
  Engine::AtlasRequests::SetHandler(&RequestSpriteAtlas);
}

void ResMgr::UnInitAtlas() {
  Engine::AtlasRequests::SetHandler(nullptr);
}

// Low is asked first, so a device that answers yes to both questions counts as low.
void ResMgr::InitResourceLevel() {
  Engine::FreshState<ResourceLevelState>().resource_level = DeviceManager::IsLowLevel()      ? RESOURCE_LEVEL::low
                                                            : DeviceManager::IsMediumLevel() ? RESOURCE_LEVEL::medium
                                                                                             : RESOURCE_LEVEL::high;
}

// Turns the scale round: low is 0 and gives 2, medium gives 1, high is 2 and gives 0.
void ResMgr::SwitchQualitySetting() {
  Engine::Device::current.qualityLevel = 2 - static_cast<int32_t>(GetResourceLevel());
}

RESOURCE_LEVEL ResMgr::GetResourceLevel() {
  return Engine::FreshState<ResourceLevelState>().resource_level;
}

std::string ResMgr::GetResourceLevelPath() {
  return GetResPathByResLevel(false);
}

std::string ResMgr::StringToLower(Text up) {
  return Engine::ToLower(up);
}

// An empty old_value has no occurrence to replace, so the text comes back unchanged.
std::string ResMgr::ReplaceString(Text raw, Text old_value, Text new_value) {
  return old_value.empty() ? std::string(raw) : Engine::Replace(raw, old_value, new_value);
}

// For example, "desert_night_01" gives "desert_night".
std::string ResMgr::GetRPGBattleSceneModelNameBySceneName(Text name) {
  return std::string(Assets::BeforeLast(name, '_'));
}

std::string ResMgr::GetEffectFileName(Text effect_path) {
  return std::string(Assets::AfterLast(effect_path, '_'));
}

std::string ResMgr::GetEffectPath(Text eff_name) {
  return Assets::EffectAt(eff_name).path;
}

std::string ResMgr::GetVideoLoadPath(Text full_name) {
  return AssetUpdateManager::GetAssetLoadFullPath(PoolTable::PackageOf(POOL_TYPE::Video),
                                                  Assets::NameOfPath(full_name));
}

bool ResMgr::HasAssetKey(Text pkg_name, Text asset_name) {
  return AssetUpdateManager::HasAssetKey(pkg_name, asset_name);
}

// Makes a new dictionary at each call. Changing it leaves the table alone, but the pools in it are
// the real ones.
Engine::Dictionary<std::string, PoolPtr> ResMgr::pool_dic() {
  Engine::Dictionary<std::string, PoolPtr> pools;
  for (const PoolPtr& pool : PoolTable::Current().Pools()) pools.Set(pool->m_pool_key, pool);
  return pools;
}

ResMgr::Texts ResMgr::pool_keys() {
  return pool_dic().Keys();
}

PoolPtr ResMgr::GetPool(Text pool_key) {
  return PoolTable::Current().Find(pool_key);
}

// Zero or a negative number leaves that size as it is: (0, 5) changes only the minimum.
void ResMgr::SetPoolMaxMinSize(Text pool_key, int32_t max_size, int32_t min_size) {
  const PoolPtr pool = GetPool(pool_key);
  if (pool && max_size > 0) pool->m_max_size = max_size;
  if (pool && min_size > 0) pool->m_min_size = min_size;
}

void ResMgr::SetPoolCanRemove(Text pool_key, bool can_remove) {
  if (const PoolPtr pool = GetPool(pool_key)) pool->SetCanRemove(can_remove);
}

// A key that no pool has matches nothing, so the call does nothing; only the empty key means all.
void ResMgr::ClearAllUnusedObj(Text pool_key) {
  for (const PoolPtr& pool : std::vector(PoolTable::Current().Pools())) {
    if (pool_key.empty() || pool_key == pool->m_pool_key) pool->ClearAllUnusedObj();
  }
}

// The function belongs to the pool of this moment. StaticInit builds new pools, so it has to be
// added again afterwards.
void ResMgr::AddDeleteCallback(Text type, DeleteCallback func) {
  if (const PoolPtr pool = GetPool(type)) pool->OnObjectDeleted.Add(std::move(func));
}

void ResMgr::RemoveDeleteCallback(Text type, const DeleteCallback& func) {
  if (const PoolPtr pool = GetPool(type)) pool->OnObjectDeleted.Remove(func);
}

void ResMgr::PrintAllPoolData() {
  const std::string path = Engine::Application::current.persistentDataPath + "/ObjectPoolInfo_" +
                           Engine::DateTime::LocalNow().Text("yyyyMMddHHmmss") + ".txt";
  // The name is exact to the second, so a second report within the same second ends here instead
  // of replacing the first.
  if (Engine::Files::Exists(path)) throw Engine::InputOutputError("The file exists already: " + path);
  std::string report;
  for (const PoolPtr& pool : PoolTable::Current().Pools()) report += pool->Report();
  Engine::Files::WriteSafely(path, report);
}

// Runs a request as a loop of stages. For a bundle that isn't on the device, the first pass waits
// for the download, the second opens the bundle, the third takes the object, and the fourth finds
// it in the pool and calls back. A later request for the same object ends in the first pass, as
// long as the pool keeps it.
Engine::Asset* ResMgr::Load(Text pool_key, Text pkg_name, Text asked_path, AssetCallback call_back, bool is_syn,
                            Text asset_name) {
  DPResMgr::GetInstance();
  const PoolPtr pool = GetPool(pool_key);
  if (!pool) {
    Engine::Log::Error("load asset has not init !!");
    return nullptr;
  }
  // Pools file the users of a bundle, and look for what is unloaded, under the path in lower case.
  const std::string path = Engine::ToLower(asked_path);
  const std::string objectPath = Assets::ObjectPath(path, asset_name);
  pool->UpdateAbObjHash(path, objectPath);
  if (const Engine::Ref<Asset> object = pool->FindObject(objectPath)) {
    Assets::Tell(call_back, object);
    return object;
  }
  // Each stage that ends runs the request again from its start.
  Action retry = [key = std::string(pool_key), package = std::string(pkg_name), path, call_back = std::move(call_back),
                  is_syn, name = std::string(asset_name)] { Load(key, package, path, call_back, is_syn, name); };
  // The retry owns copies of all texts, because it may run in a later frame, when the caller's
  // views are no longer valid.
  UpdateObjPool(*pool, pkg_name, path, objectPath, std::move(retry), is_syn);
  // If the stages ended inside the call, a nested Load has already run the callback, and this only
  // fetches the return value. Null means that the request still waits or has failed.
  return pool->FindObject(objectPath);
}

Engine::Asset* ResMgr::Load(Text pool_key, Text pkg_name, Text path, AssetCallback call_back, bool is_syn,
                            Text asset_name, Action on_failed) {
  // The callback is copied into each retry. The copies share one notice, so on_failed runs when
  // the last of them is gone, not once per copy.
  const auto notice = std::make_shared<FailureNotice>(std::move(on_failed));
  const auto deliver = [notice, call_back = std::move(call_back)](Asset* object) {
    // Emptied before the caller's function runs, so that a delivered request can't report a
    // failure afterwards, even if that function throws.
    notice->onFailed = nullptr;
    Assets::Tell(call_back, object);
  };
  return Load(pool_key, pkg_name, path, deliver, is_syn, asset_name);
}

// The order of the tests matters: a path that its package doesn't list is a built-in resource and
// needs no download, and a bundle can be opened only once its file is there.
void ResMgr::UpdateObjPool(ObjectPoolPro& pool_pro, Text pkg_name, Text path, Text obj_path, Action call_back_func,
                           bool is_syn) {
  const std::string key = Assets::BundleKey(path), bundlePath(path), objectPath(obj_path);
  if (!HasAssetKey(pkg_name, key)) {
    pool_pro.UpdateObjPoolFromResource(objectPath, is_syn, std::move(call_back_func));
  } else if (!AssetUpdateManager::IsAssetDownloaded(pkg_name, key)) {
    // A synchronous request waits here as well, so is_syn doesn't promise a result inside the
    // call.
    DynamicLoadHelp::DownLoadPrefabPath(pkg_name, Assets::NameOfPath(path), std::move(call_back_func));
  } else if (is_syn) {
    LoadStageNow(pool_pro, pkg_name, bundlePath, objectPath, call_back_func);
  } else if (Engine::Bundle* bundle = pool_pro.GetAssetBundle(path)) {
    // The bundle is open already, so what is left is the object. The branch below only opens the
    // bundle, and its action leads back here through Load.
    pool_pro.UpdateObjPoolFromAssetbundle(bundle, objectPath, false, std::move(call_back_func));
  } else {
    pool_pro.UpdateAssetBundle(pkg_name, bundlePath, false, std::move(call_back_func));
  }
}

// Does just the last stage of a request, and has no retry: if the pool is unknown or the bundle
// isn't open, it returns without keeping the function for later. The path is put in lower case as
// in Load, so that a later Load looks for the object under the same name.
void ResMgr::PreLoadAssetAsyn(Text pool_key, Text pkg_name, Text asked_path, Text asset_name, Action call_back_func) {
  const PoolPtr pool = GetPool(pool_key);
  const std::string path = Engine::ToLower(asked_path);
  if (!pool || !AssetUpdateManager::IsAssetDownloaded(pkg_name, Assets::BundleKey(path))) return;
  Engine::Bundle* bundle = pool->GetAssetBundle(path);
  if (!bundle) return;
  const std::string objectPath = Assets::ObjectPath(path, asset_name);
  pool->UpdateAbObjHash(path, objectPath);
  pool->UpdateObjPoolFromAssetbundle(bundle, objectPath, false, std::move(call_back_func));
}
