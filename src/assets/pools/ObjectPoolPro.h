#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/pools/Instances.h"
#include "assets/pools/LoadStage.h"
#include "base/containers/ObjectPoolNew.h"
#include "engine/scene/Node.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"

namespace MavoGame {
class Stream;
}

// A bundle that waits for its load.
struct ABCreate {
  std::string pkg_name, path;

  static void Describe(Engine::TypeInfo<ABCreate>& type);
};

// One named pool of loaded assets. It keeps its objects by object path in the order of their use, the bundles that
// they came from by bundle path, and the scene objects that use each bundle. When it grows past its maximum it releases
// whole bundles, the least recently used first, as far as its removal test allows. Built-in resources count as bundles
// of their own. Asynchronous loads wait here, and DynamicLoadHelp moves them on once a frame.
//
// Its callbacks may load and unload while it works. Each is guarded by itself.
class ObjectPoolPro : public std::enable_shared_from_this<ObjectPoolPro> {
 public:
  using Text = std::string_view;
  using Asset = Engine::Asset;
  using Action = Engine::Callback<void()>;
  using Instances = Assets::InstanceList::Nodes;
  using HandFunc = Engine::Callback<void(const std::string& key, const Instances& tran_list)>;
  using CheckFunc = Engine::Callback<bool(const std::string& key, const Instances& tran_list)>;

  static inline int32_t UpdateSizeCount = 0;      // release passes started
  static inline int32_t CheckCanRemoveCount = 0;  // removal checks made

  ObjectPoolPro(std::string pool_key, std::string pkg_name, int32_t max_size, bool can_remove, int32_t rate);

  // The pool's key, such as "Prefab", and the content package that it loads from.
  std::string m_pool_key, m_pkg_name;
  // When it holds more assets it releases unused bundles; ClearAllUnusedObj leaves the second number.
  int32_t m_max_size, m_min_size;
  bool m_can_remove;      // whether adding an object may release bundles
  int32_t m_update_rate;  // additions between two release passes, at least
  // The assets that were added since the last release.
  int32_t cur_update_seq = 0;
  Engine::Listeners<std::string> OnObjectDeleted;  // with each object path of a released bundle
  // Called with a bundle's path and the nodes that use it when the bundle is released; it destroys them.
  HandFunc remove_func = &DefaultRemoveTrans;
  // Asked with a bundle's path and the nodes that use it whether it may be released. Most pools allow it when none of
  // them is shown.
  CheckFunc check_can_remove = &DefaultCheckRemove;

  // Whether the pool has the asset at that path, and the asset.
  bool GetObject(const std::string& name, Engine::Ref<Asset>& obj) { return m_obj_pool.GetObject(name, obj); }
  Asset* FindObject(const std::string& name) { return m_obj_pool[name]; }
  // Whether the pool has the asset at that path.
  bool ContainsObj(const std::string& name) const { return m_obj_pool.ContainsKey(name); }
  // How many assets the pool holds.
  int32_t GetUsedSize() const { return m_obj_pool.GetUsedSize(); }
  // All assets of the pool by their paths.
  Engine::Dictionary<std::string, Engine::Ref<Asset>> GetObjectHash() { return m_obj_pool.GetObjectHash(); }
  // Puts an asset into the pool, and releases others when it is full.
  void AddObject(const std::string& name, Asset* obj);
  // The path of the bundle that the asset belongs to. Throws KeyMissing for an asset that was never asked for.
  std::string GetAbNameByObjName(Text obj_path) const;
  // Notes that the asset belongs to that bundle. Every load begins with it.
  void UpdateAbObjHash(Text ab_path, Text obj_path);

  // Counts a node as a user of the bundle at that path, which stays while the node is active.
  void AddTrans(Text path, Engine::Node* obj);
  // The node no longer uses the bundle at that path, which is in lower case here.
  void RemoveTrans(Text path, Engine::Node* obj);
  // Never releases the bundle at that path.
  void AddWhiteList(const std::string& ab_path);
  // Lets the bundle at that path be released again.
  void RemoveWhiteList(const std::string& ab_path) { std::erase(ab_white_list, ab_path); }
  // Whether the pool releases unused bundles by itself when it is full.
  void SetCanRemove(bool can_remove) { m_can_remove = can_remove; }
  // Has no effect.
  void SetPoolMaxSize() {}
  // Whether none of the nodes is shown.
  static bool DefaultCheckRemove(const std::string& key, const Instances& tran_list);
  // Destroys the nodes.
  static void DefaultRemoveTrans(const std::string& key, const Instances& tran_list);

  // Whether the bundle at that path may be released: `check_can_remove` allows it, and it isn't on the white list.
  bool CanRemove(const std::string& path);
  // Whether that bundle or an asset of it is being loaded.
  bool ObjInRequest(Text ab_path) const;
  // Releases a bundle with all its assets, unless it is in use, protected or being loaded. `showDebug` writes it to the
  // log.
  void DeleteObj(const std::string& ab_path, bool showDebug);
  // Destroys the nodes that use a bundle and closes it, whatever uses it. DeleteObj is the one to take.
  void RemoveObj(const std::string& path);
  // Releases unused bundles until the pool is at its maximum, but not the one at that path.
  void UpdatePoolObjSize(const std::string& add_path);
  // Releases unused bundles until the pool is at its minimum.
  void ClearAllUnusedObj();
  // Releases all unused bundles.
  void ClearObj();
  // Forgets the white list and releases all bundles that CanRemove allows. The program calls it.
  void UnInit();
  // For a pool that is being replaced: drops its loads and callers, and closes the bundles that are still in use. Their
  // assets stay with those who show them.
  void Abandon();

  // Bundles.
  bool HasAssetBundle(Text path) const { return GetAssetBundle(path); }
  Engine::Bundle* GetAssetBundle(Text path) const;
  // Notes an open bundle under its path.
  void AddAssetBundle(const std::string& path, Engine::Bundle* ab) { m_assetbundle_dic.Set(path, ab); }
  // Fetches the file of a bundle that cannot be read again. The assets that it gave before stay.
  void DiscardDamagedBundle(Text pkg_name, Text path);

  // Opens a bundle, now or over several frames, then calls the function. A synchronous call that finds no bundle calls
  // nobody.
  void UpdateAssetBundle(Text pkg_name, const std::string& path, bool is_syn, Action call_back);
  // Loads an asset out of an open bundle, then calls the function. A bundle without it calls nobody, nor does a
  // synchronous call that fails.
  void UpdateObjPoolFromAssetbundle(Engine::Bundle* ab, const std::string& obj_path, bool is_syn, Action call_back);
  // Loads a built-in asset, then calls the function. A synchronous call that finds none calls nobody.
  void UpdateObjPoolFromResource(const std::string& obj_path, bool is_syn, Action call_back);
  // Has no effect.
  void UpdateObjPoolFromEditor(Text /*obj_path*/) {}

  // Starts opening a bundle over several frames, unless that is under way.
  void AddCreateAssetBundleReq(const ABCreate& data);
  // Starts loading an asset out of an open bundle, over several frames.
  void AddAssetBundleReq(const std::string& obj_path, Engine::Bundle* ab);
  // Starts loading a built-in asset, over several frames.
  void AddResourceReq(const std::string& obj_path);
  // The step of a frame: starts waiting loads while fewer than so many of their kind are in flight, and ends those that
  // are done.
  void MoveLoads(int32_t mostInFlight);
  bool HasLoads() const { return !m_bundleLoads.IsIdle() || !m_assetLoads.IsIdle() || !m_resourceLoads.IsIdle(); }

  // Calls the function when a load of the asset at that path has ended, even in vain; the fourth failure drops it.
  void AddObjCallBack(Text path, Action call_back) { m_objectWaiters.Add(path, std::move(call_back)); }
  // Calls the function when a load of the bundle at that path has ended, even in vain; the fourth failure drops it.
  void AddAbCallBack(Text path, Action call_back) { m_bundleWaiters.Add(path, std::move(call_back)); }
  // The functions that wait for the asset at that path.
  std::vector<Action> GetObjCallBack(Text path) const { return m_objectWaiters.Of(path); }
  // The functions that wait for the bundle at that path.
  std::vector<Action> GetAbCallBack(Text path) const { return m_bundleWaiters.Of(path); }
  // Drops the functions that wait for the asset at that path.
  void ClearObjCallBack(Text path) { m_objectWaiters.Drop(path); }
  // Drops the functions that wait for the bundle at that path.
  void ClearAbCallBack(Text path) { m_bundleWaiters.Drop(path); }
  // Counts a failed load of the asset at that path, and returns how many there were.
  int32_t AddRetryCount(Text obj_path) { return m_objectWaiters.CountFailure(obj_path); }
  bool MayRetryBundle(Text path) { return m_bundleWaiters.MayRetry(path); }  // counts a failure

  std::string Report();
  // Writes to a file what the pool holds.
  void PrintPoolData(MavoGame::Stream& fs);

  static void Describe(Engine::TypeInfo<ObjectPoolPro>& type);

 private:
  bool IsNeeded(const std::string& path);
  void ReleaseDownTo(int32_t size, const std::string* spared, bool showDebug);
  void TakeLoaded(const std::string& obj_path, Asset* object, const Action& call_back);
  void EndBundleLoad(const Assets::LoadStage::Entry& load);
  void EndObjectLoad(const Assets::LoadStage::Entry& load, bool isBuiltIn);
  static void DescribeLoads(Engine::TypeInfo<ObjectPoolPro>& type);

  ObjectPoolNew<std::string, Engine::Ref<Asset>> m_obj_pool;
  Engine::Dictionary<std::string, Assets::InstanceList> m_trans_hash;
  Engine::Dictionary<std::string, Engine::Ref<Engine::Bundle>> m_assetbundle_dic;
  Engine::Dictionary<std::string, std::vector<std::string>> assetbundle_obj_hash;
  Engine::Dictionary<std::string, std::string> obj_assetbundle_hash;  // the first bundle of an object stays
  std::vector<std::string> ab_white_list;

  Assets::LoadStage m_bundleLoads, m_assetLoads, m_resourceLoads;
  Assets::PathWaiters m_bundleWaiters, m_objectWaiters;
};
