#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

#include "base/containers/SlotWalk.h"

namespace MavoGame {

// A growable list that shows its storage: the items are the first `size` slots of `buffer`, so a loop over them needs
// neither calls nor copies. Reading and writing by index reach every slot, items or not.
template <class T>
class BetterList {
 public:
  std::vector<T> buffer;
  int32_t size = 0;

  int32_t Count() const { return size; }

  const T& operator[](int32_t index) {
    GrowFor(index);
    return SlotAt(buffer, index);
  }
  // Setting a slot past the last item makes the list one longer, however far past it is.
  void Set(int32_t index, T value) {
    GrowFor(index);
    T& slot = SlotAt(buffer, index);
    if (index >= size) ++size;
    slot = std::move(value);
  }

  void Clear() { size = 0; }
  void Release() {
    buffer = {};
    size = 0;
  }

  void Add(T item) {
    GrowFor(size);
    buffer[size++] = std::move(item);
  }
  // Appends when the index is out of range.
  void Insert(int32_t index, T item) {
    Add(std::move(item));
    if (index >= 0 && index < size - 1) {
      std::rotate(buffer.begin() + index, buffer.begin() + size - 1, buffer.begin() + size);
    }
  }

  int32_t IndexOf(const T& item) const { return FindSlot(buffer, size, item); }
  bool Contains(const T& item) const { return IndexOf(item) >= 0; }

  bool Remove(const T& item) {
    const int32_t index = IndexOf(item);
    RemoveAt(index);
    return index >= 0;
  }
  // Returns the new size, also when there was no such item.
  int32_t RemoveAt(int32_t index) {
    if (index < 0 || index >= size) return size;
    std::move(buffer.begin() + index + 1, buffer.begin() + size, buffer.begin() + index);
    buffer[--size] = T();
    return size;
  }
  T Pop() { return size > 0 ? std::exchange(buffer[--size], T()) : T(); }

  // The storage itself, cut to the items.
  std::vector<T>& ToArray() {
    buffer.resize(size);
    return buffer;
  }

  // Keeps the order of equal items. Comparers may have effects of their own, so the sequence of comparisons is part of
  // what the list promises: a pass begins two positions before the first swap of the one before it.
  template <class Comparer>
  void Sort(const Comparer& comparer) {
    int32_t start = 0;
    for (bool changed = true; changed;) {
      changed = false;
      for (int32_t index = start; index < size - 1; ++index) {
        if (comparer(buffer[index], buffer[index + 1]) > 0) {
          std::swap(buffer[index], buffer[index + 1]);
          changed = true;
        } else if (!changed) {
          start = std::max(index - 1, 0);
        }
      }
    }
  }

  SlotWalk<T> begin() { return {buffer, size}; }
  typename SlotWalk<T>::End end() { return {}; }

 private:
  void GrowFor(int32_t index) {
    const auto length = static_cast<int32_t>(buffer.size());
    if (index >= length || size == length) buffer.resize(std::max(2 * length, 32));
  }
};

}  // namespace MavoGame
