// How callers give assets back to ResMgr, and how they download them ahead of need.
#include "assets/files/AssetNames.h"
#include "assets/resources/Addresses.h"
#include "assets/resources/DynamicLoadHelp.h"
#include "assets/resources/PoolTable.h"
#include "assets/resources/ResMgr.h"
#include "assets/resources/ResMgrState.h"
#include "assets/update/AssetUpdateManager.h"
#include "assets/update/Catalogue.h"
#include "core/scene/NodeWork.h"
#include "engine/values/Text.h"

using Assets::Address;
using Assets::PoolPtr;

namespace {

// An Address carries both the pool and the path, so the unloads that start from a bare name need
// no path rules of their own.
void UnLoadAt(const Address& address) {
  ResMgr::UnLoad(address.pool, address.path);
}

// The white-list twin of UnLoadAt. An effect is listed and unloaded through the same EffectAt, so
// both calls reach the same entry.
void SetWhiteListAt(const Address& address, bool add) {
  ResMgr::SetWhiteList(address.pool, address.path, add);
}

Engine::Dictionary<std::string, AssetInfoPtr>& DownloadList() {
  return Assets::ResMgrState::Current().m_pre_download_dic;
}

}  // namespace

// Only the path is lower-cased; the type goes to GetPool as it is. Without a pool for the type the
// call does nothing.
void ResMgr::UnLoad(Text type, Text path) {
  if (const PoolPtr pool = GetPool(type)) pool->DeleteObj(Engine::ToLower(path), false);
}

// The waiting handles are cancelled before the pool lets go of the asset, so none of them can
// deliver it to its caller afterwards.
void ResMgr::SafeUnload(Text type, Text path) {
  SafeLoadParam::CancelAll(type, path);
  UnLoad(type, path);
}

void ResMgr::UnLoadView(Text path) {
  UnLoad(POOL_TYPE::View, path);
}

void ResMgr::UnLoadObject(Text path) {
  UnLoad(POOL_TYPE::Prefab, path);
}

void ResMgr::UnLoadMapAsset(Text path) {
  UnLoad(POOL_TYPE::Map, path);
}

void ResMgr::UnLoadMusic(Text name) {
  UnLoadAt(Assets::MusicAt(name));
}

void ResMgr::UnLoadMaterial(Text name) {
  UnLoad(POOL_TYPE::Materials, name);
}

void ResMgr::UnLoadIcon(Text icon_name) {
  UnLoadAt(Assets::IconAt(icon_name));
}

// Hands the name to DynamicLoadHelp and touches no pool itself, whereas UnLoadIcon goes to the
// pool at once.
void ResMgr::AsynUnloadIcon(Text icon_name) {
  DynamicLoadHelp::AddUnloadIcon(icon_name);
}

void ResMgr::UnLoadEffect(Text effect_name) {
  UnLoadAt(Assets::EffectAt(effect_name));
}

void ResMgr::UnLoadDragon(Text name, bool low_level) {
  UnLoadAt(Assets::DragonAt(name, low_level));
}

void ResMgr::UnLoadLordNpc(Text name, bool low_level) {
  UnLoadAt(Assets::CharacterAt(POOL_TYPE::Charactor, name, low_level));
}

void ResMgr::UnLoadBattleScene(Text name, bool low_level) {
  UnLoadAt(Assets::BattleSceneAt(name, low_level));
}

void ResMgr::UnLoadRPGBattleScene(Text name, bool low_level) {
  UnLoadAt(Assets::RpgSceneAt(name, low_level));
}

void ResMgr::UnloadSLGCharator(Text name) {
  UnLoadAt(Assets::SlgCharacterAt(name));
}

// With add the path joins the pool's white list, without it the path leaves the list. Both use the
// lower-cased path, as UnLoad does.
void ResMgr::SetWhiteList(Text type, Text path, bool add) {
  const PoolPtr pool = GetPool(type);
  if (pool) add ? pool->AddWhiteList(Engine::ToLower(path)) : pool->RemoveWhiteList(Engine::ToLower(path));
}

void ResMgr::SetPrefabWhiteList(Text path, bool add) {
  SetWhiteList(POOL_TYPE::Prefab, path, add);
}

void ResMgr::SetWalkPeopleWhiteList(Text path, bool add) {
  SetWhiteList(POOL_TYPE::WalkPeople, path, add);
}

void ResMgr::SetEffectWhiteList(Text effect_name, bool add) {
  SetWhiteListAt(Assets::EffectAt(effect_name), add);
}

// Passes no low_level, so the default of CharacterAt decides which path is listed.
void ResMgr::SetCharacterWhiteList(Text model_name, bool add) {
  SetWhiteListAt(Assets::CharacterAt(POOL_TYPE::Charactor, model_name), add);
}

void ResMgr::ClearObjList(Text type) {
  if (const PoolPtr pool = GetPool(type)) pool->ClearObj();
}

// Users are filed under the lower-cased name, so they are removed by it, too.
void ResMgr::AddLoadIcon(Node* obj, Text icon_name) {
  // A null obj is dropped here and never reaches AddTrans.
  if (const PoolPtr pool = GetPool(POOL_TYPE::Texture); pool && obj) pool->AddTrans(icon_name, obj);
}

void ResMgr::RemoveLoadIcon(Node* obj, Text icon_name) {
  if (const PoolPtr pool = GetPool(POOL_TYPE::Texture)) pool->RemoveTrans(Engine::ToLower(icon_name), obj);
}

void ResMgr::AddLoadEffect(Node* obj, Text eff_name) {
  if (const PoolPtr pool = GetPool(POOL_TYPE::Effect); pool && obj) pool->AddTrans(eff_name, obj);
}

void ResMgr::RemoveLoadEffect(Node* obj, Text eff_name) {
  if (const PoolPtr pool = GetPool(POOL_TYPE::Effect)) pool->RemoveTrans(Engine::ToLower(eff_name), obj);
}

// The new instance is filed as a user of path. Without a pool it is still created and returned,
// but is filed nowhere.
Engine::Node* ResMgr::AddChild(Text pool_key, Text path, Node* parent, Engine::Object* obj) {
  Node* instance = InstantiateUnder(parent, obj);
  if (const PoolPtr pool = GetPool(pool_key); pool && instance) pool->AddTrans(path, instance);
  return instance;
}

// The answer of IsAssetDownloaded is dropped: the call is made for its effect. need_suffix chooses
// between the bundle key and the plain name of the path.
void ResMgr::PreDownLoadAsset(Text pkg_name, Text path, int32_t priority, bool need_suffix) {
  const std::string key = need_suffix ? Assets::BundleKey(path) : Assets::NameOfPath(path);
  AssetUpdateManager::IsAssetDownloaded(pkg_name, key, true, priority);
}

void ResMgr::PreDownLoadAssetList(Text pkg_name, const Texts& paths, int32_t priority, bool need_suffix) {
  for (const std::string& path : paths) PreDownLoadAsset(pkg_name, path, priority, need_suffix);
}

// Each address names its own package, so the caller passes none.
void ResMgr::PreDownLoadCharacterList(const Texts& names) {
  for (const std::string& name : names) {
    const Address address = Assets::CharacterAt(POOL_TYPE::Charactor, name);
    PreDownLoadAsset(address.Package(), address.path);
  }
}

// Only notes the asset in the download list, and only if the catalogue knows it and it is not
// downloaded yet. A path given twice ends under one key, so its size counts once.
void ResMgr::BeginDownLoadAsset(Text pkg_name, Text path) {
  const AssetInfoPtr asset = AssetUpdateManager::GetAssetInfo(pkg_name, Assets::NameOfPath(path));
  if (asset && !AssetUpdateManager::IsAssetDownloaded(pkg_name, asset->m_asset_name)) {
    DownloadList().Set(Assets::QueueKey(*asset), asset);
  }
}

void ResMgr::BeginDownLoadAssetBundle(Text pkg_name, Text path) {
  BeginDownLoadAsset(pkg_name, Assets::BundleKey(path));
}

// Starts a new list, while BeginDownLoadAsset and BeginDownLoadAssetBundle add to the present one.
// Size and progress then speak of this batch alone.
void ResMgr::BeginDownLoadAssetList(Text pkg_name, const Texts& paths) {
  DownloadList().Clear();
  for (const std::string& path : paths) BeginDownLoadAssetBundle(pkg_name, path);
}

void ResMgr::BeginDownLoadMultiPkgAssetList(const Texts& pkg_names, const Texts& paths) {
  // Checked before the list is cleared, so a refused call leaves the old list whole. Three
  // packages with two paths throw; two packages with three paths leave the third path unused.
  if (paths.size() < pkg_names.size()) throw Engine::RangeError("There are fewer paths than packages.");
  DownloadList().Clear();
  for (size_t index = 0; index < pkg_names.size(); ++index) BeginDownLoadAssetBundle(pkg_names[index], paths[index]);
}

void ResMgr::BeginDownLoadCharacterList(const Texts& names) {
  DownloadList().Clear();
  for (const std::string& name : names) {
    const Address address = Assets::CharacterAt(POOL_TYPE::Charactor, name);
    BeginDownLoadAssetBundle(address.Package(), address.path);
  }
}

// Entries stay in the list once they are downloaded, so this is the size of the whole batch and
// not of what remains.
int64_t ResMgr::GetDownLoadSize() {
  int64_t size = 0;
  for (const auto& [key, asset] : DownloadList()) size += asset->m_size;
  return size;
}

// Counts whole assets only. With sizes 300 and 100, of which the first is downloaded, the result
// is 300 / 400 = 0.75.
float ResMgr::GetPreDownLoadProgress() {
  int64_t done = 0;
  for (const auto& [key, asset] : DownloadList()) {
    if (AssetUpdateManager::IsAssetDownloaded(asset->m_pkg_name, asset->m_asset_name, false)) done += asset->m_size;
  }
  const int64_t total = GetDownLoadSize();
  // An empty list counts as complete, which also avoids dividing zero by zero.
  return total == 0 ? 1 : static_cast<float>(done) / static_cast<float>(total);
}

// An asset that the catalogue does not know gives 0, not an error.
int32_t ResMgr::GetAssetSize(Text pkg_name, Text path) {
  const AssetInfoPtr asset = AssetUpdateManager::GetAssetInfo(pkg_name, Assets::NameOfPath(path));
  return asset ? asset->m_size : 0;
}

ResMgr::Texts ResMgr::GetPreDownloadDynIconList() {
  std::optional<Texts>& icons = Assets::ResMgrState::Current().m_predownload_dyn_icon_list;
  if (icons) return *icons;
  const auto* files = AssetUpdateManager::GetSvrFileList().Find(Assets::PoolTable::PackageOf(POOL_TYPE::Texture));
  // Nothing is cached here, so a later call looks again.
  if (!files) return {};
  Texts found;
  bool isKnown = false;  // between the meta and the base check the catalogue has only the package's archive
  for (const auto& [name, asset] : *files) {
    // One entry that is not a package archive is enough to show that the catalogue is filled.
    isKnown = isKnown || (asset && !asset->IsPackage());
    // The name is cut where the bundle extension begins; a name without it is kept whole, since
    // find then gives npos.
    if (name.starts_with("bg_") || name.starts_with("icon_"))
      found.push_back(name.substr(0, name.find(Assets::kBundleExtension)));
  }
  // A list from the unfilled catalogue is returned but not kept; otherwise every later call would
  // repeat it.
  if (isKnown) icons = found;
  return found;
}
