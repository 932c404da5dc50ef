#pragma once

#include "base/containers/KeyedPool.h"

// A pool that never evicts anything by itself: its owner reads the order of use and decides.
template <class K, class V>
class ObjectPoolNew : public KeyedPool<K, V> {
 public:
  explicit ObjectPoolNew(int32_t size) : KeyedPool<K, V>(size) {}

  const std::vector<K>& KeyList() const { return this->m_key_list; }  // the least recently used first
  void AddObject(const K& cur_key, const V& cur_object) { this->Put(cur_key, cur_object); }
  void DeleteObject(const K& key) { this->Take(key); }
  void ClearObjList() { this->Clear(); }
};
