#pragma once

#include <cstdint>
#include <vector>

#include "engine/values/Error.h"

namespace MavoGame {

// Iterates over the first items of an array by index. The count is read again at each step, so the loop may add and
// remove.
template <class T>
class SlotWalk {
 public:
  struct End {};

  SlotWalk(std::vector<T>& slots, const int32_t& count) : m_slots(&slots), m_count(&count) {}
  T& operator*() const { return (*m_slots)[m_index]; }
  SlotWalk& operator++() {
    ++m_index;
    return *this;
  }
  bool operator!=(End) const { return m_index < *m_count; }

 private:
  std::vector<T>* m_slots;
  const int32_t* m_count;
  int32_t m_index = 0;
};

// A slot that exists, whether an item is in it or not.
template <class T>
T& SlotAt(std::vector<T>& slots, int32_t index) {
  if (index < 0 || index >= static_cast<int32_t>(slots.size())) throw Engine::RangeError();
  return slots[index];
}

template <class T>
int32_t FindSlot(const std::vector<T>& slots, int32_t count, const T& item) {
  for (int32_t index = 0; index < count; ++index) {
    if (slots[index] == item) return index;
  }
  return -1;
}

}  // namespace MavoGame
