#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"

// Objects under keys, with the order in which the keys were last used. The common part of the two pools that the game
// has; they differ in who decides on eviction.
//
// An object that was destroyed stays until somebody looks it up, which finds nothing and drops it.
// Callbacks may use the pool that calls them.
template <class K, class V>
class KeyedPool {
 public:
  using HandleAddFunc = Engine::Callback<void()>;
  HandleAddFunc HandlePreAddCallback;  // before each object that is added

  void SetMaxPoolSize(int32_t size) { m_pool_size = size; }  // drops nothing by itself
  int32_t GetUsedSize() const { return static_cast<int32_t>(m_key_list.size()); }
  int32_t GetObjectSize() const { return GetUsedSize(); }
  bool ContainsKey(const K& key) const { return m_obj_hash.Contains(key); }
  Engine::Dictionary<K, V>& GetObjectHash() { return m_obj_hash; }

  // Empties the pool without a callback.
  void Clear() {
    m_key_list.clear();
    m_obj_hash.Clear();
  }

  V operator[](const K& key) {
    V object{};
    GetObject(key, object);
    return object;
  }
  // A destroyed object is still written to `ret`, though the result is false.
  bool GetObject(const K& cur_key, V& ret) {
    const V* object = m_obj_hash.Find(cur_key);
    if (!object) return false;
    ret = *object;
    if (ret == nullptr) {
      Take(cur_key);
      return false;
    }
    const auto place = std::find(m_key_list.begin(), m_key_list.end(), cur_key);
    std::rotate(place, place + 1, m_key_list.end());
    return true;
  }

 protected:
  explicit KeyedPool(int32_t size) : m_pool_size(size) {}

  // These two take copies: what they are given often refers into the pool's own lists.
  //
  // An object that had the key before is dropped without a callback.
  void Put(K key, V object) {
    if (HandlePreAddCallback) HandlePreAddCallback();
    Take(key);
    m_key_list.push_back(key);
    m_obj_hash.Add(std::move(key), std::move(object));
  }

  std::optional<V> Take(K key) {
    const V* object = m_obj_hash.Find(key);
    if (!object) return std::nullopt;
    std::optional<V> taken = *object;
    m_key_list.erase(std::find(m_key_list.begin(), m_key_list.end(), key));
    m_obj_hash.Remove(key);
    return taken;
  }

  Engine::Dictionary<K, V> m_obj_hash;
  std::vector<K> m_key_list;  // the least recently used first
  int32_t m_pool_size;
};
