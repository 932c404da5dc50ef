#pragma once

#include <bit>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/values/Error.h"

namespace Engine {

// A hash table that is walked in the order of its places. A new key takes the place freed last, else the next one;
// a replaced value keeps its place; a copy has the same places and the same free ones. So where nothing is removed the
// walk goes in the order of adding, and every device that does the same steps walks in the same order.
//
// Entries never move: a reference to one holds until that entry is removed. A walk survives what its steps do to the
// table: removed entries are not met any more, an entry added meanwhile may be met or not.
template <class K, class V>
class Dictionary {
 public:
  // Texts are looked up without making a string.
  using Lookup = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, const K&>;

  struct Entry {
    const K key;
    V value;
  };

  template <class Owner, class Item>
  class Iterator {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = Entry;
    using difference_type = std::ptrdiff_t;
    using pointer = Item*;
    using reference = Item&;

    Iterator() = default;
    Iterator(Owner* owner, int32_t place) : m_owner(owner), m_place(place) { SkipFree(); }
    Item& operator*() const { return m_owner->PlaceAt(m_place).entry; }
    Item* operator->() const { return &**this; }
    Iterator& operator++() {
      ++m_place;
      SkipFree();
      return *this;
    }
    Iterator operator++(int) {
      Iterator old = *this;
      ++*this;
      return old;
    }
    // The end lies where the table ends now, not where it ended when the walk began.
    bool operator==(const Iterator& other) const { return IsEnd() ? other.IsEnd() : m_place == other.m_place; }

   private:
    bool IsEnd() const { return !m_owner || m_place >= m_owner->m_used; }
    void SkipFree() {
      while (m_place < m_owner->m_used && m_owner->PlaceAt(m_place).IsFree()) ++m_place;
    }

    Owner* m_owner = nullptr;
    int32_t m_place = 0;
  };
  using iterator = Iterator<Dictionary, Entry>;
  using const_iterator = Iterator<const Dictionary, const Entry>;

  Dictionary() = default;
  Dictionary(std::initializer_list<std::pair<K, V>> entries) {
    for (const auto& [key, value] : entries) Add(key, value);
  }
  Dictionary(const Dictionary& other) { CopyFrom(other); }
  Dictionary(Dictionary&& other) noexcept { Swap(other); }
  Dictionary& operator=(Dictionary other) noexcept {
    Swap(other);
    return *this;
  }
  ~Dictionary() { DestroyEntries(); }

  int32_t Count() const { return m_used - m_freeCount; }
  bool IsEmpty() const { return Count() == 0; }
  bool Contains(Lookup key) const { return FindPlace(key) >= 0; }

  V* Find(Lookup key) {
    const int32_t place = FindPlace(key);
    return place < 0 ? nullptr : &PlaceAt(place).entry.value;
  }
  const V* Find(Lookup key) const { return const_cast<Dictionary*>(this)->Find(key); }

  // Throws KeyMissing.
  V& At(Lookup key) {
    if (V* value = Find(key)) return *value;
    throw KeyMissing();
  }
  const V& At(Lookup key) const { return const_cast<Dictionary*>(this)->At(key); }

  // Throws DuplicateKey and leaves the table as it was.
  V& Add(K key, V value) {
    if (Contains(key)) throw DuplicateKey();
    return Insert(std::move(key), std::move(value));
  }

  V& Set(K key, V value) {
    if (V* old = Find(key)) return *old = std::move(value);
    return Insert(std::move(key), std::move(value));
  }

  // The value of the key, made afresh when there is none.
  V& operator[](Lookup key) {
    if (V* value = Find(key)) return *value;
    return Insert(K(key), V());
  }

  bool Remove(Lookup key) {
    if (m_buckets.empty()) return false;
    int32_t* link = &m_buckets[Hash(key) & (m_buckets.size() - 1)];
    while (*link >= 0) {
      Place& place = PlaceAt(*link);
      if (place.entry.key == key) {
        // The value ends when the table is in order again, because its end may call back into it.
        [[maybe_unused]] const V removed = std::move(place.entry.value);
        std::destroy_at(&place.entry);
        const int32_t index = *link;
        *link = place.next;
        place.next = kFreeMark - m_firstFree;
        m_firstFree = index;
        ++m_freeCount;
        return true;
      }
      link = &place.next;
    }
    return false;
  }

  // Starts afresh: the next key takes the first place.
  void Clear() {
    Dictionary old;
    Swap(old);
  }

  // Snapshots, for walks whose steps add and remove at will.
  std::vector<K> Keys() const {
    std::vector<K> keys;
    keys.reserve(Count());
    for (const Entry& entry : *this) keys.push_back(entry.key);
    return keys;
  }
  std::vector<V> Values() const {
    std::vector<V> values;
    values.reserve(Count());
    for (const Entry& entry : *this) values.push_back(entry.value);
    return values;
  }

  iterator begin() { return {this, 0}; }
  iterator end() { return {this, m_used}; }
  const_iterator begin() const { return {this, 0}; }
  const_iterator end() const { return {this, m_used}; }

 private:
  // `next` of a taken place is the next place of its bucket or -1; a free one has kFreeMark - the next free place,
  // which is -2 or less whether that is a place or -1.
  static constexpr int32_t kFreeMark = -3;

  struct Place {
    int32_t next;
    uint32_t hash;
    union {
      Entry entry;
    };
    Place() {}
    ~Place() {}
    bool IsFree() const { return next < -1; }
  };

  // Block 0 holds 8 places, each further one as many as all before it, so that entries need never move.
  static constexpr int kFirstBits = 3;
  static int BlockOf(int32_t place) { return std::bit_width(static_cast<uint32_t>(place) >> kFirstBits); }
  static int32_t BlockStart(int block) { return block == 0 ? 0 : 1 << (kFirstBits + block - 1); }
  static int32_t BlockSize(int block) { return block == 0 ? 1 << kFirstBits : BlockStart(block); }

  Place& PlaceAt(int32_t place) const {
    const int block = BlockOf(place);
    return m_blocks[block][place - BlockStart(block)];
  }

  static uint32_t Hash(Lookup key) {
    const uint64_t hash = std::hash<std::decay_t<Lookup>>()(key);
    return static_cast<uint32_t>((hash * 0x9E3779B97F4A7C15u) >> 32);
  }

  int32_t FindPlace(Lookup key) const {
    if (m_buckets.empty()) return -1;
    const uint32_t hash = Hash(key);
    int32_t place = m_buckets[hash & (m_buckets.size() - 1)];
    while (place >= 0) {
      const Place& candidate = PlaceAt(place);
      if (candidate.hash == hash && candidate.entry.key == key) return place;
      place = candidate.next;
    }
    return -1;
  }

  V& Insert(K key, V value) {
    if (static_cast<size_t>(m_used) == m_buckets.size() && m_firstFree < 0) Grow();
    const uint32_t hash = Hash(key);
    const bool reuse = m_firstFree >= 0;
    const int32_t index = reuse ? m_firstFree : m_used;
    Place& place = PlaceAt(index);
    const int32_t nextFree = reuse ? kFreeMark - place.next : -1;
    std::construct_at(&place.entry, std::move(key), std::move(value));
    if (reuse) {
      m_firstFree = nextFree;
      --m_freeCount;
    } else {
      ++m_used;
    }
    int32_t& bucket = m_buckets[hash & (m_buckets.size() - 1)];
    place.hash = hash;
    place.next = bucket;
    bucket = index;
    return place.entry.value;
  }

  void Grow() {
    const int block = static_cast<int>(m_blocks.size());
    m_blocks.push_back(std::make_unique<Place[]>(BlockSize(block)));
    m_buckets.assign(BlockStart(block) + BlockSize(block), -1);
    for (int32_t index = 0; index < m_used; ++index) {
      Place& place = PlaceAt(index);
      if (place.IsFree()) continue;
      int32_t& bucket = m_buckets[place.hash & (m_buckets.size() - 1)];
      place.next = bucket;
      bucket = index;
    }
  }

  void CopyFrom(const Dictionary& other) {
    while (m_buckets.size() < other.m_buckets.size()) Grow();
    m_buckets = other.m_buckets;
    for (; m_used < other.m_used; ++m_used) {
      const Place& from = other.PlaceAt(m_used);
      Place& to = PlaceAt(m_used);
      if (!from.IsFree()) std::construct_at(&to.entry, from.entry);
      to.next = from.next;
      to.hash = from.hash;
    }
    m_firstFree = other.m_firstFree;
    m_freeCount = other.m_freeCount;
  }

  void DestroyEntries() {
    for (int32_t index = 0; index < m_used; ++index) {
      Place& place = PlaceAt(index);
      if (!place.IsFree()) std::destroy_at(&place.entry);
    }
  }

  void Swap(Dictionary& other) noexcept {
    m_blocks.swap(other.m_blocks);
    m_buckets.swap(other.m_buckets);
    std::swap(m_used, other.m_used);
    std::swap(m_firstFree, other.m_firstFree);
    std::swap(m_freeCount, other.m_freeCount);
  }

  std::vector<std::unique_ptr<Place[]>> m_blocks;
  std::vector<int32_t> m_buckets;  // as many as places, a power of two
  int32_t m_used = 0;              // places handed out, free ones included
  int32_t m_firstFree = -1;
  int32_t m_freeCount = 0;
};

}  // namespace Engine
