/*
 * Keeps loaded assets, their bundles and the nodes that use them in step, and releases whole
 * bundles when the pool grows too large. A caller first links asset and bundle with
 * UpdateAbObjHash, then asks for a load; synchronous ones finish on the spot, asynchronous ones
 * pass through a LoadStage that MoveLoads advances. Both ways end in AddAssetBundle or AddObject
 * before the callbacks run. Releases go through DeleteObj, which checks use, white list and
 * running loads before RemoveObj clears the entries. Callbacks may reenter the pool, hence the
 * many copies of lists and the entries removed ahead of calls.
 */
#include "assets/pools/ObjectPoolPro.h"

#include <algorithm>

#include "assets/bundles/CloseBundle.h"
#include "assets/files/AssetNames.h"
#include "assets/resources/PoolType.h"
#include "assets/update/AssetUpdateManager.h"
#include "assets/update/Load.h"
#include "base/containers/Stream.h"
#include "base/runtime/Debuger.h"
#include "base/runtime/GameMistakes.h"
#include "core/settings/Const.h"
#include "engine/content/Resources.h"
#include "engine/device/Guarded.h"
#include "engine/media/AudioSource.h"
#include "engine/media/VideoClip.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/values/Text.h"

using Assets::BundleAssets;
using Engine::ClassOf;

namespace {

// What a synchronous load asks a bundle for. Asynchronous and built-in loads know fewer of these classes.
const Engine::ClassInfo& ClassOfPool(std::string_view key) {
  if (key == POOL_TYPE::Texture || key == POOL_TYPE::CityBubble) return ClassOf<Engine::Sprite>();
  if (key == POOL_TYPE::SpriteAtlas) return ClassOf<Engine::SpriteAtlas>();
  if (key == POOL_TYPE::Video) return ClassOf<Engine::VideoClip>();
  return ClassOf<Engine::Asset>();
}

}  // namespace

ObjectPoolPro::ObjectPoolPro(std::string pool_key, std::string pkg_name, int32_t max_size, bool can_remove,
                             int32_t rate)
    : m_pool_key(std::move(pool_key)),
      m_pkg_name(std::move(pkg_name)),
      m_max_size(max_size),
      m_min_size(max_size / 2),
      m_can_remove(can_remove),
      m_update_rate(rate),
      m_obj_pool(max_size) {}

void ObjectPoolPro::AddObject(const std::string& name, Asset* obj) {
  m_obj_pool.AddObject(name, obj);
  // The counter also rises while the pool is below its maximum. With a rate of 10 and a maximum of
  // 100, the addition that brings the pool to 101 starts a pass at once, but the nine after it
  // start none.
  ++cur_update_seq;
  if (!m_can_remove || cur_update_seq < m_update_rate || GetUsedSize() <= m_max_size) return;
  cur_update_seq = 0;
  // Throws for an asset that UpdateAbObjHash never linked to a bundle; the asset is in the pool by
  // then.
  UpdatePoolObjSize(GetAbNameByObjName(name));
}

std::string ObjectPoolPro::GetAbNameByObjName(Text obj_path) const {
  if (const std::string* bundle = obj_assetbundle_hash.Find(obj_path)) return *bundle;
  throw Engine::KeyMissing("The pool \"" + m_pool_key + "\" knows no bundle of \"" + std::string(obj_path) + "\".");
}

void ObjectPoolPro::UpdateAbObjHash(Text ab_path, Text obj_path) {
  // Creates an empty list of users even if no node ever comes. ClearObj and UnInit walk these
  // keys, and RemoveObj refuses a path without one.
  m_trans_hash[ab_path];
  std::vector<std::string>& objects = assetbundle_obj_hash[ab_path];
  if (std::ranges::find(objects, obj_path) != objects.end()) return;
  objects.emplace_back(obj_path);
  if (!obj_assetbundle_hash.Contains(obj_path)) obj_assetbundle_hash.Add(std::string(obj_path), std::string(ab_path));
}

void ObjectPoolPro::AddTrans(Text path, Engine::Node* obj) {
  // The key is put in lower case here, while the other methods look a path up as given, so they
  // find this entry only by its lower-case form.
  if (obj) m_trans_hash[Engine::ToLower(path)].Add(*obj);
}

void ObjectPoolPro::RemoveTrans(Text path, Engine::Node* obj) {
  if (Assets::InstanceList* instances = m_trans_hash.Find(path); instances && obj) instances->Remove(*obj);
}

void ObjectPoolPro::AddWhiteList(const std::string& ab_path) {
  if (std::ranges::find(ab_white_list, ab_path) == ab_white_list.end()) ab_white_list.push_back(ab_path);
}

bool ObjectPoolPro::DefaultCheckRemove(const std::string&, const Instances& tran_list) {
  // Null entries don't count as shown, and a bundle without users passes.
  return std::ranges::none_of(tran_list, [](const Engine::Node* node) { return node && node->IsActiveInHierarchy(); });
}

void ObjectPoolPro::DefaultRemoveTrans(const std::string&, const Instances& tran_list) {
  for (Engine::Node* node : tran_list) {
    if (!node) continue;
    Engine::Destroy(node);
    // The node is still touched after Destroy, so the tag marks it for whoever meets it before it
    // is gone.
    node->SetTag(Const::TagToDestroyed);
  }
}

bool ObjectPoolPro::CanRemove(const std::string& path) {
  ++CheckCanRemoveCount;
  Assets::InstanceList* instances = m_trans_hash.Find(path);
  // A path without a list of users is removable, and this is decided before the white list is
  // looked at.
  if (!instances) return true;
  if (std::ranges::find(ab_white_list, path) != ab_white_list.end()) return false;
  // The fallback is false, so a check that fails keeps the bundle.
  return Engine::Guarded(false, [&] { return check_can_remove(path, instances->All()); });
}

bool ObjectPoolPro::ObjInRequest(Text ab_path) const {
  if (m_bundleLoads.Has(ab_path)) return true;
  // An asset on its way counts for its bundle, whether it waits or is in flight; releasing the
  // bundle now would pull it from under the load.
  const std::vector<std::string>* objects = assetbundle_obj_hash.Find(ab_path);
  const auto isLoading = [this](const std::string& path) {
    return m_assetLoads.Has(path) || m_resourceLoads.Has(path);
  };
  return objects && std::ranges::any_of(*objects, isLoading);
}

void ObjectPoolPro::DeleteObj(const std::string& ab_path, bool showDebug) {
  if (!CanRemove(ab_path) || ObjInRequest(ab_path)) return;
  const std::vector<std::string>* known = assetbundle_obj_hash.Find(ab_path);
  // A copy, since the listeners told at the end may load again and change the list behind `known`.
  // The link between assets and bundle itself outlives the release.
  const std::vector<std::string> objects = known ? *known : std::vector<std::string>();
  // All leave before anybody hears of it: a listener may load one of them again, and that one must stay.
  for (const std::string& object : objects) m_obj_pool.DeleteObject(object);
  RemoveObj(ab_path);
  if (showDebug) Engine::Log::Error("移除资源:" + ab_path);
  for (const std::string& object : objects) Engine::TellAll(OnObjectDeleted, object);
}

void ObjectPoolPro::RemoveObj(const std::string& path) {
  Assets::InstanceList* known = m_trans_hash.Find(path);
  if (!known) return Debuger::LogError("[RemovePrefab error. Not exist list.]: " + path);
  // Users and bundle are fetched before their entries go, and the entries go before remove_func
  // runs, so a callback that asks the pool finds the path already released. The guard lets the
  // bundle be closed even if remove_func fails, and closing comes after the nodes were handed over
  // for destruction.
  const Instances instances = known->All();
  const Engine::Ref<Engine::Bundle> bundle = GetAssetBundle(path);
  m_trans_hash.Remove(path);
  m_assetbundle_dic.Remove(path);
  Engine::Guarded([&] { remove_func(path, instances); });
  Assets::CloseBundle(bundle, BundleAssets::Unload);
}

// Shown windows and sounds that are heard may be unloaded by their path, so the checks of their pools allow it. Sweeps
// for what is unused spare them.
bool ObjectPoolPro::IsNeeded(const std::string& path) {
  if (m_pool_key == POOL_TYPE::View) {
    Assets::InstanceList* windows = m_trans_hash.Find(path);
    return windows && !DefaultCheckRemove(path, windows->All());
  }
  // In the music pool the path is looked up among the assets, and a sound is needed while an
  // enabled audio source has it as its clip. For other pools `sound` stays null and the answer is
  // false.
  const Engine::Ref<Asset>* sound = m_pool_key == POOL_TYPE::Music ? m_obj_pool.GetObjectHash().Find(path) : nullptr;
  return sound && *sound && std::ranges::any_of(Engine::AudioSource::Enabled(), [sound](const auto* player) {
           return player->clip.Get() == sound->Get();
         });
}

void ObjectPoolPro::UpdatePoolObjSize(const std::string& add_path) {
  ++UpdateSizeCount;
  // The bundle of the asset just added is spared, as its caller has had no chance yet to register
  // a node for it.
  ReleaseDownTo(m_max_size, &add_path, false);
}

void ObjectPoolPro::ClearAllUnusedObj() {
  ReleaseDownTo(m_min_size, nullptr, true);
}

// Walks a copy of the keys, so that it ends whatever the listeners add.
void ObjectPoolPro::ReleaseDownTo(int32_t size, const std::string* spared, bool showDebug) {
  for (const std::string& object : std::vector(m_obj_pool.KeyList())) {
    if (GetUsedSize() <= size) return;
    // An earlier round may have released this asset together with its bundle. Since whole bundles
    // go, the pool can end below the size: at 103 assets and a size of 100, releasing a bundle of
    // 5 leaves 98.
    if (!ContainsObj(object)) continue;
    const std::string bundle = GetAbNameByObjName(object);
    if ((!spared || bundle != *spared) && !IsNeeded(bundle)) DeleteObj(bundle, showDebug);
  }
}

void ObjectPoolPro::ClearObj() {
  for (const std::string& path : m_trans_hash.Keys()) {
    // Callbacks of an earlier release may have removed the path. Without the Contains check,
    // CanRemove would accept the unknown path and RemoveObj would log an error.
    if (m_trans_hash.Contains(path) && !IsNeeded(path)) DeleteObj(path, false);
  }
}

void ObjectPoolPro::UnInit() {
  // The white list goes first, or CanRemove would still honour it. Unlike ClearObj, this doesn't
  // ask IsNeeded, but a bundle with a running load stays.
  ab_white_list.clear();
  for (const std::string& path : m_trans_hash.Keys()) {
    if (m_trans_hash.Contains(path)) DeleteObj(path, false);
  }
}

void ObjectPoolPro::Abandon() {
  // The loads and bundles are moved out before anything is closed, so the pool no longer offers
  // them. Waiting bundle loads are simply dropped, but those in flight will still open a bundle,
  // which has to be closed once it arrives.
  const Assets::LoadStage bundleLoads = std::exchange(m_bundleLoads, {});
  const auto bundles = std::exchange(m_assetbundle_dic, {});
  m_assetLoads = m_resourceLoads = {};
  m_bundleWaiters.Clear();
  m_objectWaiters.Clear();
  for (const auto& load : bundleLoads.InFlight()) Assets::CloseWhenLoaded(load.request);
  for (const auto& [path, bundle] : bundles) Assets::CloseBundle(bundle, BundleAssets::Keep);
}

Engine::Bundle* ObjectPoolPro::GetAssetBundle(Text path) const {
  const Engine::Ref<Engine::Bundle>* bundle = m_assetbundle_dic.Find(path);
  return bundle ? bundle->Get() : nullptr;
}

void ObjectPoolPro::DiscardDamagedBundle(Text pkg_name, Text path) {
  // The pointer is taken before its entry is removed. The bundle is closed before its file is
  // fetched again.
  Engine::Bundle* bundle = GetAssetBundle(path);
  m_assetbundle_dic.Remove(path);
  Assets::CloseBundle(bundle, BundleAssets::Keep);
  AssetUpdateManager::AssetReDownload(pkg_name, Assets::BundleKey(path));
}

void ObjectPoolPro::UpdateAssetBundle(Text pkg_name, const std::string& path, bool is_syn, Action call_back) {
  if (!is_syn) {
    // Queue ignores a path that is already in the stage, but the callback is added in any case, so
    // several callers share one load.
    m_bundleLoads.Queue({path, std::string(pkg_name)});
    AddAbCallBack(path, std::move(call_back));
  } else if (Engine::Bundle* bundle = Load(pkg_name, Assets::BundleKey(path), true).assetBundle()) {
    AddAssetBundle(path, bundle);
    call_back();
  }
}

void ObjectPoolPro::UpdateObjPoolFromAssetbundle(Engine::Bundle* ab, const std::string& obj_path, bool is_syn,
                                                 Action call_back) {
  if (!ab) throw Engine::NullReference("There is no bundle to load \"" + obj_path + "\" from.");
  const std::string_view name = Assets::AfterLast(obj_path, '/');
  // Leaves before anything is queued, so no callback stays behind for an asset that the bundle
  // lacks.
  if (!ab->Has(name)) return;
  if (is_syn) return TakeLoaded(obj_path, ab->Load(name, ClassOfPool(m_pool_key)), call_back);
  m_assetLoads.Queue({obj_path, {}, ab});
  AddObjCallBack(obj_path, std::move(call_back));
}

void ObjectPoolPro::UpdateObjPoolFromResource(const std::string& obj_path, bool is_syn, Action call_back) {
  if (is_syn) {
    // Only these two pools ask for their own class here; the rest, sprite atlases included, ask
    // for any asset.
    const bool isTyped = m_pool_key == POOL_TYPE::Video || m_pool_key == POOL_TYPE::Texture;
    const Engine::ClassInfo& wanted = isTyped ? ClassOfPool(m_pool_key) : ClassOf<Asset>();
    return TakeLoaded(obj_path, Engine::Resources::Load(obj_path, wanted), call_back);
  }
  m_resourceLoads.Queue({obj_path});
  AddObjCallBack(obj_path, std::move(call_back));
}

void ObjectPoolPro::TakeLoaded(const std::string& obj_path, Asset* object, const Action& call_back) {
  if (!object) return LogMistake(obj_path + " load failed,please check assets !");
  // The asset enters the pool first, so that the callback can find it there.
  AddObject(obj_path, object);
  call_back();
}

void ObjectPoolPro::AddCreateAssetBundleReq(const ABCreate& data) {
  if (m_bundleLoads.IsInFlight(data.path)) return;
  const Load load(data.pkg_name, Assets::BundleKey(data.path), false);
  m_bundleLoads.PutInFlight({data.path, data.pkg_name, {}, load.assetbundleRequest()});
}

void ObjectPoolPro::AddAssetBundleReq(const std::string& obj_path, Engine::Bundle* ab) {
  if (m_assetLoads.IsInFlight(obj_path)) return;
  const Engine::ClassInfo& wanted = m_pool_key == POOL_TYPE::Texture ? ClassOf<Engine::Sprite>() : ClassOf<Asset>();
  // The bundle may have gone while the load waited. The entry then has no request, so TakeDone
  // returns it at once and EndObjectLoad treats it as failed.
  m_assetLoads.PutInFlight({obj_path, {}, ab, ab ? ab->LoadLater(Assets::AfterLast(obj_path, '/'), wanted) : nullptr});
}

void ObjectPoolPro::AddResourceReq(const std::string& obj_path) {
  if (m_resourceLoads.IsInFlight(obj_path)) return;
  m_resourceLoads.PutInFlight({obj_path, {}, {}, Engine::Resources::LoadLater(obj_path)});
}

// The limit holds for each of the three kinds separately, so 5 allows up to 15 loads in flight.
// Starting comes before ending: an asset load queued by a bundle callback in the first loop can
// still start in this call, while one queued by the ending loops waits for the next.
void ObjectPoolPro::MoveLoads(int32_t mostInFlight) {
  // What the callbacks of this loop queue waits for the next frame.
  for (size_t left = m_bundleLoads.WaitingCount(); left > 0; --left) {
    const auto load = m_bundleLoads.TakeNext(mostInFlight);
    if (!load) break;
    // A synchronous load may have opened the bundle while this one waited; the callbacks are then
    // called without a second load.
    HasAssetBundle(load->path) ? m_bundleWaiters.Call(load->path)
                               : AddCreateAssetBundleReq({load->package, load->path});
  }
  while (const auto load = m_assetLoads.TakeNext(mostInFlight)) AddAssetBundleReq(load->path, load->bundle);
  while (const auto load = m_resourceLoads.TakeNext(mostInFlight)) AddResourceReq(load->path);

  while (const auto load = m_bundleLoads.TakeDone()) EndBundleLoad(*load);
  while (const auto load = m_assetLoads.TakeDone()) EndObjectLoad(*load, false);
  while (const auto load = m_resourceLoads.TakeDone()) EndObjectLoad(*load, true);
}

void ObjectPoolPro::EndBundleLoad(const Assets::LoadStage::Entry& load) {
  Engine::Bundle* bundle = Assets::BundleOf(load.request.get());
  if (HasAssetBundle(load.path)) {
    // A synchronous load was faster, and its objects may be in use.
    Assets::CloseBundle(bundle, BundleAssets::Unload);
  } else if (bundle) {
    AddAssetBundle(load.path, bundle);
  } else {
    Engine::Log::Error("get assete bundle error path = " + load.path);
    // The file is requested again before Fail calls the waiters, who may queue the path once more
    // right away.
    DiscardDamagedBundle(load.package, load.path);
    return m_bundleWaiters.Fail(load.path);
  }
  m_bundleWaiters.Call(load.path);
}

void ObjectPoolPro::EndObjectLoad(const Assets::LoadStage::Entry& load, bool isBuiltIn) {
  if (Asset* object = load.request ? load.request->Result() : nullptr) {
    // AddObject may throw, for example when the asset has no known bundle. The guard makes sure
    // that the waiters are called all the same.
    Engine::Guarded([&] { AddObject(load.path, object); });
    return m_objectWaiters.Call(load.path);
  }
  // A missing built-in asset is logged as a plain message, a missing one from a bundle as an
  // error; the count of failures is the same for both.
  if (isBuiltIn) {
    Debuger::Log("get obj from resources error path = " + load.path);
  } else {
    Engine::Log::Error("get obj from assetbundle error path = " + load.path);
  }
  m_objectWaiters.Fail(load.path);
}

std::string ObjectPoolPro::Report() {
  std::string text = "\n池子名:" + m_pool_key + "\n";
  for (const auto& [path, object] : m_obj_pool.GetObjectHash()) text += "\tprefab名字:" + path + "\n";
  // The heading ends with the pool's key; the numbers of nodes follow per path.
  text += "存储的transform数量:" + m_pool_key + "\n";
  for (auto& [path, instances] : m_trans_hash) {
    text += "\ttrans名字: " + path + " 数量为: " + std::to_string(instances.All().size()) + "\n";
  }
  text += "AssetBundle列表:" + m_pool_key + "\n";
  for (const auto& [path, bundle] : m_assetbundle_dic) text += "\t 包名为 :" + path + "\n";
  return text;
}

void ObjectPoolPro::PrintPoolData(MavoGame::Stream& fs) {
  fs.Write(Engine::BytesOf(Report()));
}
