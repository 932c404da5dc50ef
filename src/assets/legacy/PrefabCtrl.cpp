/*
 * Loads prefab templates, puts copies of them under nodes, and keeps the templates in a pool and
 * the copies in a table, both by path. LoadPrefab copies a pooled or newly loaded template; if its
 * bundle isn't on the device yet, a DynamicLoadPrefab on the parent polls for it and calls
 * LoadPrefab again. DownloadPrefab hands out the template itself, and gathers the callers of one
 * path so that they share one load. The pool's hooks tie the two tables together: a template may
 * go only while none of its copies is active, and its remaining copies are destroyed with it.
 */
#include "assets/legacy/PrefabCtrl.h"

#include <algorithm>
#include <unordered_set>

#include "assets/bundles/CloseBundle.h"
#include "assets/files/AssetNames.h"
#include "assets/legacy/ResourceManager.h"
#include "assets/pools/Instances.h"
#include "assets/resources/Deliveries.h"
#include "assets/update/AssetUpdateManager.h"
#include "base/containers/ObjectPool.h"
#include "base/runtime/Debuger.h"
#include "base/runtime/GameMistakes.h"
#include "core/bus/MsgManager.h"
#include "core/scene/NodeWork.h"
#include "engine/content/Bundle.h"
#include "engine/content/Resources.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"

using Engine::Asset;
using Engine::Node;
using Engine::Ref;

namespace {

struct PrefabState {
  // The hooks are set in the constructor, so that the fresh state that Init makes has them too.
  PrefabState() {
    m_gameObject_pool.HandleRemove = &PrefabCtrl::RemovePrefab;
    m_gameObject_pool.CanRemove = &PrefabCtrl::CanRemovePrefab;
  }

  ObjectPool<std::string, Ref<Asset>> m_gameObject_pool{PrefabCtrl::m_object_pool_size};
  Engine::Dictionary<std::string, std::vector<Ref<Node>>> m_tran_hash;  // the copies of each template
  Engine::Dictionary<std::string, std::vector<PrefabCtrl::AssetCallback>> s_call_back_dict;
  std::unordered_set<std::string> s_not_exist_list;
};

PrefabState& Prefabs() {
  return Engine::FreshState<PrefabState>();
}

bool IsPrefabListed(std::string_view path) {
  return AssetUpdateManager::HasAssetKey(PrefabCtrl::m_pkg_name, Assets::BundleKey(path));
}

// Also starts the download.
bool IsPrefabMissing(std::string_view path) {
  // A path that isn't listed does not count as missing, and LoadTemplate then looks for it among
  // the built-in resources. No download is asked for in that case.
  return IsPrefabListed(path) &&
         !AssetUpdateManager::IsAssetDownloaded(PrefabCtrl::m_pkg_name, Assets::BundleKey(path));
}

// Scripts may open the bundle in our place.
Engine::Bundle* OpenPrefabBundle(const std::string& path) {
  const LuaReturn answer = MsgManager::BroadcastWithReturn("ResourceManager:LoadAssetBundle",
                                                           {{"asset_bundle_path", Assets::NameOfPath(path)}});
  if (!answer.m_is_handled) {
    return ResourceManager::LoadAssetBundleFormLocal(PrefabCtrl::m_pkg_name, Assets::BundleKey(path));
  }
  // Once a script has handled the message its answer is final: if it is no bundle, the result is
  // null and the local bundle is not tried.
  auto* bundle = dynamic_cast<Engine::Bundle*>(answer.m_ret.AsObject());
  if (!bundle) LogMistake("[Dynamic Resources Load Empty]: " + path);
  return bundle;
}

// Of a template that is on the device. Its bundle is closed again at once.
Asset* LoadTemplate(const std::string& path) {
  if (!IsPrefabListed(path)) return Engine::Resources::Load(path);
  Engine::Bundle* bundle = OpenPrefabBundle(path);
  if (!bundle) return nullptr;
  // Null stands in for a failed load, so that the bundle is still closed below. Keep leaves the
  // template usable after that.
  const Ref<Asset> original = Engine::Guarded<Asset*>(nullptr, [&] { return Assets::LoadMainAsset(*bundle); });
  Assets::CloseBundle(bundle, Assets::BundleAssets::Keep);
  return original;
}

std::vector<PrefabCtrl::AssetCallback> TakePrefabCallers(const std::string& path) {
  // The callers are taken out before the first of them is told. A callback that asks for the same
  // path again thus starts a new list instead of changing the one being walked through.
  const std::vector<PrefabCtrl::AssetCallback> callbacks = std::move(Prefabs().s_call_back_dict[path]);
  Prefabs().s_call_back_dict.Remove(path);
  return callbacks;
}

void TellPrefabCallers(const std::string& path, Ref<Asset> original) {
  for (const PrefabCtrl::AssetCallback& callback : TakePrefabCallers(path)) {
    Assets::Tell(callback, original);
  }
}

}  // namespace

void PrefabCtrl::Init() {
  // The copies that outlive a reload stay known. Its callers and its lists of content don't.
  auto copies = std::move(Prefabs().m_tran_hash);
  // The new state starts with an empty pool, whose size is read anew, and with no paths marked as
  // not existing.
  Prefabs() = {};
  Prefabs().m_tran_hash = std::move(copies);
}

bool PrefabCtrl::LoadPrefab(Node* trans_parent, std::string_view path, CopyCallback callback) {
  if (!trans_parent) return false;
  // Loading the template can run scripts, which may destroy the parent. The reference lets the
  // test after the load notice that.
  const Ref<Node> parent = trans_parent;
  const std::string key(path);
  Asset* original = Prefabs().m_gameObject_pool[key];
  const bool isPooled = original;
  if (!isPooled && IsPrefabMissing(key)) {
    // Each call adds a waiter of its own, so two calls for the same path give two copies once the
    // bundle has come. False here means "not yet".
    parent->Add<DynamicLoadPrefab>()->SetPrefab(key, std::move(callback));
    return false;
  }
  if (!isPooled) original = LoadTemplate(key);
  if (!original || !parent) return false;

  const Ref<Node> copy = InstantiateUnder(parent, original);
  std::vector<Ref<Node>>& copies = Prefabs().m_tran_hash[key];
  // The copy is listed before the template enters the pool, because both hooks look for the copies
  // by path, and CanRemovePrefab takes a path without a list as free to go.
  Assets::AddInstance(copies, copy);
  if (!isPooled) Prefabs().m_gameObject_pool.AddObject(key, original);
  // A copy of "ui/main/Panel" is called "Panel".
  copy->SetName(Assets::AfterLast(key, '/'));
  SetActive(copy, true);
  // Comes last, so the callback gets a copy that is named, active and known to the table. Without
  // a usable callback the result is still true.
  if (Assets::IsUsable(callback)) callback(copy);
  return true;
}

void PrefabCtrl::StopLoadPrefab(Node* parent_root) {
  if (!parent_root) return;
  // Ends every wait on this node, also those begun by LoadResource, and their callbacks are not
  // called.
  for (DynamicLoadPrefab* waiter : parent_root->GetAll<DynamicLoadPrefab>()) Engine::DestroyNow(waiter);
}

void PrefabCtrl::DownloadPrefab(std::string_view path, AssetCallback callback) {
  const std::string key(path);
  if (Prefabs().s_not_exist_list.contains(key)) return;
  std::vector<AssetCallback>& callbacks = Prefabs().s_call_back_dict[key];
  // Read before the callback is added, since only the first caller starts the load. If A, B and A
  // ask while the download runs, A starts it, B joins, the second A is not added, and each of them
  // is told once.
  const bool isAwaited = !callbacks.empty();
  if (std::ranges::find(callbacks, callback) == callbacks.end()) callbacks.push_back(std::move(callback));
  if (isAwaited) return;

  Asset* original = Prefabs().m_gameObject_pool[key];
  if (!original && IsPrefabMissing(key)) {
    // Runs after this call has returned, so it holds its own copy of the key. The template is
    // loaded only then.
    const auto resume = [key] { TellPrefabCallers(key, LoadTemplate(key)); };
    return DynamicLoadPrefabHelp::DownLoadPrefabPath(key, resume, m_pkg_name);
  }
  if (!original) original = LoadTemplate(key);
  if (original) return TellPrefabCallers(key, original);
  // Only a path that isn't listed is remembered as not existing. A listed one that failed to load
  // is tried again at the next call.
  if (!IsPrefabListed(key)) Prefabs().s_not_exist_list.insert(key);
  // Empties the list without telling anyone. If the callers stayed, the next call would take the
  // path for awaited and start no load.
  TakePrefabCallers(key);
}

bool PrefabCtrl::CanRemovePrefab(const std::string& path, Asset*) {
  const std::vector<Ref<Node>>* copies = Prefabs().m_tran_hash.Find(path);
  // Copies that are inactive or already destroyed don't hold the template, and neither does a path
  // without a list.
  return !copies || std::ranges::none_of(*copies, [](const Node* copy) { return copy && copy->IsActive(); });
}

void PrefabCtrl::RemovePrefab(const std::string& path, Asset*) {
  const std::vector<Ref<Node>>* copies = Prefabs().m_tran_hash.Find(path);
  if (!copies) return Debuger::LogError("[RemovePrefab error. Not exist list.]: " + path);
  // Destroys the copies that are left, which CanRemovePrefab has let pass as inactive. The
  // template itself is not unloaded here.
  for (Node* copy : *copies) Engine::Destroy(copy);
  Prefabs().m_tran_hash.Remove(path);
}

void DynamicLoadPrefab::SetPrefab(std::string_view prefab_path, PrefabCtrl::CopyCallback callback) {
  m_callback = std::move(callback);
  Poll(prefab_path, "CheckLoadPrefab");
}

void DynamicLoadPrefab::LoadResource(std::string_view prefab_path, PrefabCtrl::AssetCallback callback) {
  m_resource_callback = std::move(callback);
  Poll(prefab_path, "CheckLoadResource");
}

void DynamicLoadPrefab::Poll(std::string_view path, std::string_view check) {
  m_prefab_path = path;
  m_prefab_name = Assets::NameOfPath(path);
  // Cancels only this check, so a repeated call goes on with the new path at the same pace, ten
  // times a second, instead of ticking twice.
  CancelCalls(check);
  CallLater(check, 0.1, 0.1);
}

bool DynamicLoadPrefab::HasArrived() const {
  // The last argument is false here, unlike in IsPrefabMissing, which also starts the download:
  // this question is repeated at every tick.
  return AssetUpdateManager::IsAssetDownloaded(PrefabCtrl::m_pkg_name, Assets::BundleKey(m_prefab_path), false);
}

// These two end the component first, so that an error in the callback is not repeated at every tick.
void DynamicLoadPrefab::CheckLoadPrefab() {
  if (!HasArrived()) return;
  // Taken while the component is still on its node, as the copy goes under that node.
  Node& parent = GetNode();
  Engine::DestroyNow(this);
  PrefabCtrl::LoadPrefab(&parent, m_prefab_path, m_callback);
}

void DynamicLoadPrefab::CheckLoadResource() {
  if (!HasArrived()) return;
  Engine::DestroyNow(this);
  // Hands over the template itself: no copy is made and nothing enters the pool.
  Assets::Tell(m_resource_callback, LoadTemplate(m_prefab_path));  // ResourceManager doesn't know this package
}
