#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

#include "base/runtime/Shortcuts.h"
#include "engine/values/Error.h"

namespace MavoGame {

// Items in ascending order. They are a window in the storage, so that taking the smallest one moves nothing: the window
// starts one slot later, and the next small item finds room before it.
template <class T>
class FastSorter {
 public:
  // Negative, 0 or positive when the first sorts before, beside or after the second.
  using SortCompare = std::function<int32_t(const T&, const T&)>;
  SortCompare Comparer;

  FastSorter() : FastSorter(CompareWithIComparable) {}
  explicit FastSorter(SortCompare comparer) : Comparer(std::move(comparer)), m_slots(kDefaultCapacity) {}

  static int32_t CompareWithIComparable(const T& source, const T& other) {
    if constexpr (requires { source < other; }) {
      return (other < source) - (source < other);
    } else {
      throw Engine::InvalidCast();
    }
  }

  int32_t Count() const { return m_count; }

  // Inserts after the first equal item that the search meets. Which one that is follows from the steps of the search,
  // and the order of equal items is seen, so the steps stay as they are.
  void Add(T item) {
    int32_t min = 0;
    int32_t max = m_count;
    while (min < max) {
      const int32_t probe = min + (max - min) / 2;
      const int32_t order = Comparer(item, m_slots[m_offset + probe]);
      if (order < 0) {
        max = probe;
      } else {
        min = probe + 1;
        if (order == 0) break;
      }
    }
    Insert(std::move(item), min);
  }

  const T& PeekMin() const { return m_slots[IndexOf(0)]; }
  const T& PeekMax() const { return m_slots[IndexOf(m_count - 1)]; }
  T PopMin() {
    T item = std::exchange(m_slots[IndexOf(0)], T());
    ++m_offset;
    Shrink();
    return item;
  }
  T PopMax() {
    T item = std::exchange(m_slots[IndexOf(m_count - 1)], T());
    Shrink();
    return item;
  }

  // A fast clear leaves the items in their slots until they are overwritten.
  void Clear(bool fast) {
    if (!fast) std::fill_n(m_slots.begin() + m_offset, m_count, T());
    m_count = m_offset = 0;
  }

 private:
  static constexpr int32_t kDefaultCapacity = 4;

  int32_t IndexOf(int32_t place) const {
    if (m_count == 0) throw Engine::RangeError("the sorter is empty");
    return m_offset + place;
  }
  void Shrink() {
    if (--m_count == 0) m_offset = 0;
  }

  void Insert(T item, int32_t place) {
    const int32_t index = place + m_offset;
    const int32_t end = m_offset + m_count;
    bool isEndFull = end >= static_cast<int32_t>(m_slots.size());
    if (isEndFull && m_offset == 0) {
      m_slots.resize(2 * m_slots.size());
      isEndFull = false;
    }
    const bool isNearFront = m_count - place >= place + 1;
    if (isEndFull || (m_offset > 0 && isNearFront)) {
      Shortcuts::Shift(m_slots, m_offset, index, -1);
      --m_offset;
    } else {
      Shortcuts::Shift(m_slots, index, end, 1);
    }
    m_slots[m_offset + place] = std::move(item);
    ++m_count;
  }

  std::vector<T> m_slots;
  int32_t m_count = 0;
  int32_t m_offset = 0;  // of the first item
};

}  // namespace MavoGame
