#pragma once

#include <bit>
#include <cstdint>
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

// A hash table that iterates in the order of its slots. A new key takes the slot freed last, else the next unused one;
// a replaced value keeps its slot; a copy has the same slots and the same free list. So without removals iteration
// follows insertion order, and every device that does the same steps iterates in the same order. Entries never move: a
// reference to one is valid until that entry is removed. The table may change during iteration: removed entries are no
// longer visited, and an entry added meanwhile may or may not be.
template <class K, class V>
class Dictionary {
 public:
  // String keys are looked up without allocating a string.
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
    explicit Iterator(Owner* owner) : m_owner(owner), m_last(owner->m_used) { GoTo(0); }
    Item& operator*() const { return *m_item; }
    Item* operator->() const { return m_item; }
    Iterator& operator++() {
      ++m_item;
      if (m_item == m_stretchEnd || m_removals != m_owner->m_removals) {
        GoTo(m_afterStretch - static_cast<int32_t>(m_stretchEnd - m_item));
      } else if (!m_item) {
        __builtin_unreachable();  // spares the loop its test for the end in here
      }
      return *this;
    }
    Iterator operator++(int) {
      Iterator old = *this;
      ++*this;
      return old;
    }
    bool operator==(const Iterator& other) const { return m_item == other.m_item; }

   private:
    // Advances to the next occupied slot and finds the run of occupied slots that begins there. Within a run a step is
    // one addition, as in a vector, until something is removed.
    void GoTo(int32_t place) {
      const int32_t last = Lesser(m_last, m_owner->m_used);
      const bool hasFree = m_owner->m_freeCount > 0;
      while (hasFree && place < last && m_owner->IsFree(place)) ++place;
      m_item = nullptr;
      if (place >= last) return;
      m_removals = m_owner->m_removals;
      m_item = &m_owner->EntryAt(place);
      m_afterStretch = Lesser(last, BlockEnd(place));
      if (hasFree) {
        constexpr int32_t kLookAhead = 32;
        const int32_t most = Lesser(m_afterStretch, place + kLookAhead);
        for (m_afterStretch = place + 1; m_afterStretch < most && !m_owner->IsFree(m_afterStretch);) ++m_afterStretch;
      }
      m_stretchEnd = m_item + (m_afterStretch - place);
    }

    Item* m_item = nullptr;  // null at the end
    Item* m_stretchEnd = nullptr;
    Owner* m_owner = nullptr;
    uint32_t m_removals = 0;
    int32_t m_afterStretch = 0;
    int32_t m_last = 0;  // where the table ended when iteration began, so that a loop that adds entries terminates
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
  ~Dictionary() { Clear(); }

  int32_t Count() const { return m_used - m_freeCount; }
  bool IsEmpty() const { return Count() == 0; }
  bool Contains(Lookup key) const { return Find(key); }

  V* Find(Lookup key) { return FindHashed(key, Hash(key)); }
  const V* Find(Lookup key) const { return const_cast<Dictionary*>(this)->Find(key); }

  // Throws KeyMissing.
  V& At(Lookup key) {
    if (V* value = Find(key)) return *value;
    throw KeyMissing();
  }
  const V& At(Lookup key) const { return const_cast<Dictionary*>(this)->At(key); }

  // Throws DuplicateKey and leaves the table as it was.
  V& Add(K key, V value) {
    const uint32_t hash = Hash(key);
    if (FindHashed(key, hash)) throw DuplicateKey();
    return Insert(hash, std::move(key), std::move(value));
  }

  V& Set(K key, V value) {
    const uint32_t hash = Hash(key);
    V* old = FindHashed(key, hash);
    if (!old) return Insert(hash, std::move(key), std::move(value));
    std::swap(*old, value);  // the old value is destroyed on return, after the new one is stored
    return *old;
  }

  // The value of the key, default-constructed when the key is new.
  V& operator[](Lookup key) {
    const uint32_t hash = Hash(key);
    V* value = FindHashed(key, hash);
    return value ? *value : Insert(hash, K(key), V());
  }

  bool Remove(Lookup key) {
    if (m_buckets.empty()) return false;
    int32_t* link = &BucketOf(Hash(key));
    while (*link >= 0 && !(EntryAt(*link).key == key)) link = &m_links[*link].next;
    if (*link < 0) return false;

    const int32_t place = *link;
    Entry& entry = EntryAt(place);
    // The value is destroyed once the table is consistent again, because its destructor may use the table.
    [[maybe_unused]] const V removed = std::move(entry.value);
    std::destroy_at(&entry);
    *link = m_links[place].next;
    m_links[place].next = kFreeMark - m_firstFree;
    m_firstFree = place;
    ++m_freeCount;
    ++m_removals;
    return true;
  }

  // Starts afresh: the next key takes the first slot.
  void Clear() {
    // The values are destroyed once the table is empty, because their destructors may use the table.
    const std::vector<uintptr_t> blocks = std::exchange(m_blocks, {});
    const std::vector<Link> links = std::exchange(m_links, {});
    const int32_t used = std::exchange(m_used, 0);
    m_buckets.clear();
    m_firstFree = -1;
    m_freeCount = 0;
    ++m_removals;
    for (int32_t place = 0; place < used; ++place) {
      if (links[place].next >= -1) std::destroy_at(&EntryIn(blocks, place));
    }
    for (int32_t start = 0; start < static_cast<int32_t>(links.size()); start = BlockEnd(start)) {
      std::allocator<Entry>().deallocate(&EntryIn(blocks, start), BlockEnd(start) - start);
    }
  }

  // Snapshots, for loops that add and remove freely.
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

  iterator begin() { return iterator(this); }
  iterator end() { return {}; }
  const_iterator begin() const { return const_iterator(this); }
  const_iterator end() const { return {}; }

 private:
  // Half of the program includes this header, and <algorithm> would be much of its compile time.
  static int32_t Lesser(int32_t a, int32_t b) { return a < b ? a : b; }

  // `next` of an occupied slot is the next slot of its bucket, or -1. A free slot has kFreeMark minus the next free
  // slot, which is -2 or less whether that is a slot or -1.
  static constexpr int32_t kFreeMark = -3;
  struct Link {
    int32_t next;
    uint32_t hash;
  };

  // Block 0 holds 8 slots, each further one as many as all before it, so that entries need never move.
  static constexpr int kFirstBits = 3;
  static int BlockOf(int32_t place) {
    constexpr uint32_t kFirstPlaces = (1 << kFirstBits) - 1;
    return std::bit_width(static_cast<uint32_t>(place) | kFirstPlaces) - kFirstBits;
  }
  static int32_t BlockEnd(int32_t place) { return 1 << (kFirstBits + BlockOf(place)); }

  // Each block is stored as the address that slot 0 would have if the block began there: one addition finds an entry.
  static Entry& EntryIn(const std::vector<uintptr_t>& blocks, int32_t place) {
    return *reinterpret_cast<Entry*>(blocks[BlockOf(place)] + place * sizeof(Entry));
  }
  Entry& EntryAt(int32_t place) const { return EntryIn(m_blocks, place); }
  bool IsFree(int32_t place) const { return m_links[place].next < -1; }

  static uint32_t Hash(Lookup key) {
    const uint64_t hash = std::hash<std::decay_t<Lookup>>()(key);
    return static_cast<uint32_t>((hash * 0x9E3779B97F4A7C15u) >> 32);
  }
  // Uses the highest bits, over which the hash's multiplication spreads consecutive numbers evenly.
  int32_t& BucketOf(uint32_t hash) { return m_buckets[hash >> m_bucketShift]; }

  V* FindHashed(Lookup key, uint32_t hash) const {
    if (m_buckets.empty()) return nullptr;
    int32_t place = m_buckets[hash >> m_bucketShift];
    while (place >= 0) {
      Entry& entry = EntryAt(place);
      if (entry.key == key) return &entry.value;
      place = m_links[place].next;
    }
    return nullptr;
  }

  V& Insert(uint32_t hash, K key, V value) {
    if (m_used == Capacity() && m_firstFree < 0) Grow();
    const bool reuse = m_firstFree >= 0;
    const int32_t place = reuse ? m_firstFree : m_used;
    Entry& entry = EntryAt(place);
    std::construct_at(&entry, std::move(key), std::move(value));
    if (reuse) {
      m_firstFree = kFreeMark - m_links[place].next;
      --m_freeCount;
    } else {
      ++m_used;
    }
    LinkIn(place, hash);
    return entry.value;
  }

  void LinkIn(int32_t place, uint32_t hash) {
    int32_t& bucket = BucketOf(hash);
    m_links[place] = {bucket, hash};
    bucket = place;
  }

  int32_t Capacity() const { return static_cast<int32_t>(m_links.size()); }

  void Grow() {
    const int32_t capacity = m_links.empty() ? 1 << kFirstBits : 2 * Capacity();
    const auto block = reinterpret_cast<uintptr_t>(std::allocator<Entry>().allocate(capacity - Capacity()));
    m_blocks.push_back(block - Capacity() * sizeof(Entry));
    m_links.resize(capacity);
    m_buckets.assign(capacity, -1);
    m_bucketShift = 32 - std::countr_zero(static_cast<uint32_t>(capacity));
    for (int32_t place = 0; place < m_used; ++place) {
      if (!IsFree(place)) LinkIn(place, m_links[place].hash);
    }
  }

  void CopyFrom(const Dictionary& other) {
    while (Capacity() < other.Capacity()) Grow();
    for (; m_used < other.m_used; ++m_used) {
      m_links[m_used] = other.m_links[m_used];
      if (!IsFree(m_used)) std::construct_at(&EntryAt(m_used), other.EntryAt(m_used));
    }
    m_buckets = other.m_buckets;
    m_firstFree = other.m_firstFree;
    m_freeCount = other.m_freeCount;
  }

  void Swap(Dictionary& other) noexcept {
    m_blocks.swap(other.m_blocks);
    m_links.swap(other.m_links);
    m_buckets.swap(other.m_buckets);
    std::swap(m_bucketShift, other.m_bucketShift);
    std::swap(m_used, other.m_used);
    std::swap(m_firstFree, other.m_firstFree);
    std::swap(m_freeCount, other.m_freeCount);
    ++m_removals;
    ++other.m_removals;
  }

  std::vector<uintptr_t> m_blocks;
  std::vector<Link> m_links;       // one for each slot
  std::vector<int32_t> m_buckets;  // as many as there are slots
  int32_t m_bucketShift = 0;
  int32_t m_used = 0;  // slots handed out, free ones included
  int32_t m_firstFree = -1;
  int32_t m_freeCount = 0;
  uint32_t m_removals = 0;  // tells iterators that their cached run is stale
};

}  // namespace Engine
