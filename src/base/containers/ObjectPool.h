#pragma once

#include <string>
#include <string_view>

#include "base/containers/KeyedPool.h"

// A pool that evicts objects when there are more than its size.
//
// Without a test the least recently used one is evicted, one for each object added. With a test all that pass it go,
// the longest unused first, until the pool fits; when none passes, the pool stays larger than its size. Objects that
// came from one bundle leave together, and only the first of them is handed to HandleRemove, which unloads the bundle.
template <class K, class V>
class ObjectPool : public KeyedPool<K, V> {
 public:
  using HandleFunc = Engine::Callback<void(const K&, const V&)>;
  using MatchFunc = Engine::Callback<bool(const K&, const V&)>;
  HandleFunc HandleRemove;  // the pool owns nothing: this destroys what is evicted
  MatchFunc CanRemove;

  explicit ObjectPool(int32_t size) : KeyedPool<K, V>(size) {}

  void AddObject(K cur_key, const V& cur_object, std::string_view asset_bundle_path = "") {
    this->Put(cur_key, cur_object);
    if (!asset_bundle_path.empty() && !IsSameAssetBundle(cur_key, asset_bundle_path)) {
      m_assetbundleKeys[asset_bundle_path].push_back(cur_key);
    }
    if (this->GetUsedSize() <= m_pool_size) return;
    if (CanRemove) {
      ForceCheckDel(cur_key, asset_bundle_path);
    } else {
      DeleteObject(m_key_list.front());
    }
  }

  void DeleteObject(K key) {
    const std::optional<V> object = this->Take(key);
    if (object && HandleRemove) HandleRemove(key, *object);
  }

  // Evicts all that pass the test, the last used first.
  void ClearObjList() {
    for (int32_t index = this->GetUsedSize() - 1; index >= 0; --index) {
      if (index >= this->GetUsedSize()) continue;  // a callback took more out
      const K key = m_key_list[index];
      if (!CanRemove || CanRemove(key, m_obj_hash.At(key))) DeleteObject(key);
    }
  }

  // Makes room after this key was added. What goes stays in the pool while its callback runs, so adding it again there
  // does not keep it.
  void ForceCheckDel(const K& cur_key, std::string_view asset_bundle_key) {
    std::vector<K> leaving;
    const auto isStillFull = [&] { return this->GetUsedSize() - static_cast<int32_t>(leaving.size()) > m_pool_size; };
    for (int32_t index = 0; index < this->GetUsedSize() && (index == 0 || isStillFull()); ++index) {
      const K key = m_key_list[index];
      const V object = m_obj_hash.At(key);
      if (!CanRemove(key, object) || key == cur_key || IsSameAssetBundle(key, asset_bundle_key)) continue;
      for (const K& mate : GetSameAssetBundleKeyList(key)) {
        // The key may have come from this bundle before it was last evicted.
        if (mate != cur_key) leaving.push_back(mate);
      }
      if (HandleRemove) HandleRemove(key, object);
    }
    for (const K& key : leaving) this->Take(key);
  }

  bool IsSameAssetBundle(const K& key, std::string_view asset_bundle_path) const {
    const std::vector<K>* keys = m_assetbundleKeys.Find(asset_bundle_path);
    return keys && Holds(*keys, key);
  }
  // The key itself included.
  std::vector<K> GetSameAssetBundleKeyList(const K& key) const {
    for (const auto& [path, keys] : m_assetbundleKeys) {
      if (Holds(keys, key)) return keys;
    }
    return {key};
  }

 protected:
  using KeyedPool<K, V>::m_pool_size;

 private:
  using KeyedPool<K, V>::m_obj_hash;
  using KeyedPool<K, V>::m_key_list;

  static bool Holds(const std::vector<K>& keys, const K& key) {
    return std::find(keys.begin(), keys.end(), key) != keys.end();
  }

  // By path. It only grows, so it may name keys that have left.
  Engine::Dictionary<std::string, std::vector<K>> m_assetbundleKeys;
};
