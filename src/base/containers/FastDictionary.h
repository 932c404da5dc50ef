#pragma once

#include <bitset>
#include <concepts>
#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

#include "engine/values/Error.h"

namespace MavoGame {

// A table of fixed size that allocates nothing after its construction. It knows keys by their hash alone: two keys with
// one hash are the same key. An entry lies at its hash or in one of the four slots after it; when these are taken,
// the table refuses.
template <class K, class V>
class FastDictionary {
 public:
  FastDictionary() : m_values(kPlaces), m_hashes(kPlaces) {}

  // False for a key that is there, whose value stays, and when there is no room.
  bool Add(const K& key, V value) {
    const uint32_t hash = Hash(key);
    if (FindPlace(hash) >= 0) return false;
    for (uint32_t attempt = 0; attempt < kAttempts; ++attempt) {
      const uint32_t place = (hash + attempt) % kPlaces;
      if (m_taken[place]) continue;
      m_taken[place] = true;
      m_hashes[place] = hash;
      m_values[place] = std::move(value);
      return true;
    }
    return false;
  }

  bool Remove(const K& key) {
    const int32_t place = FindPlace(Hash(key));
    if (place < 0) return false;
    m_taken[place] = false;
    m_values[place] = V();
    return true;
  }

  const V& operator[](const K& key) const {
    const int32_t place = FindPlace(Hash(key));
    if (place < 0) throw Engine::RangeError();
    return m_values[place];
  }
  bool TryGetValue(const K& key, V& output) const {
    const int32_t place = FindPlace(Hash(key));
    output = place < 0 ? V() : m_values[place];
    return place >= 0;
  }
  bool ContainsKey(const K& key) const { return FindPlace(Hash(key)) >= 0; }

 private:
  static constexpr uint32_t kPlaces = 4096;
  static constexpr uint32_t kAttempts = 5;

  static uint32_t Hash(const K& key) {
    if constexpr (std::integral<K> && sizeof(K) <= 4) {
      return static_cast<uint32_t>(key);
    } else {
      const uint64_t hash = std::hash<K>()(key);
      return static_cast<uint32_t>(hash ^ (hash >> 32));
    }
  }

  int32_t FindPlace(uint32_t hash) const {
    for (uint32_t attempt = 0; attempt < kAttempts; ++attempt) {
      const uint32_t place = (hash + attempt) % kPlaces;
      if (m_taken[place] && m_hashes[place] == hash) return static_cast<int32_t>(place);
    }
    return -1;
  }

  std::bitset<kPlaces> m_taken;
  std::vector<V> m_values;
  std::vector<uint32_t> m_hashes;
};

}  // namespace MavoGame
