#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/values/Error.h"

// A binary min-heap whose elements know their position, so that one whose priority changed is found without a search.
// An element is a small value with `Index()` and `SetIndex(position)`, which keep the position in what it stands for.
//
// Ties decide which of several equal routes a search returns: an element passes another one only when it is strictly
// less, and the left child goes before the right one.
template <class T, class Less = std::less<T>>
class PriorityQueue {
 public:
  int32_t Count() const { return static_cast<int32_t>(m_items.size()); }
  const std::vector<T>& InnerList() const { return m_items; }
  const T* Peek() const { return m_items.empty() ? nullptr : &m_items.front(); }
  void Clear() { m_items.clear(); }

  // Returns the position where the element came to rest.
  int32_t Push(T item) {
    m_items.push_back(item);
    return Rise(Count() - 1, item);
  }

  // The least element, whose index becomes -1.
  T Pop() {
    if (m_items.empty()) throw Engine::RangeError("The priority queue is empty.");
    T least = m_items.front();
    const T last = m_items.back();
    m_items.pop_back();
    if (!m_items.empty()) Sink(0, last);
    least.SetIndex(-1);
    return least;
  }

  // Gives an element that is in the queue its new priority.
  void Update(T item) { Sink(Rise(item.Index(), item), item); }

 private:
  int32_t Rise(int32_t position, const T& item) {
    while (position > 0) {
      const int32_t parent = (position - 1) / 2;
      if (!m_less(item, m_items[parent])) break;
      Place(position, m_items[parent]);
      position = parent;
    }
    Place(position, item);
    return position;
  }

  void Sink(int32_t position, const T& item) {
    const int32_t count = Count();
    for (int32_t child = 2 * position + 1; child < count; child = 2 * position + 1) {
      if (child + 1 < count) child += m_less(m_items[child + 1], m_items[child]);
      if (!m_less(m_items[child], item)) break;
      Place(position, m_items[child]);
      position = child;
    }
    Place(position, item);
  }

  void Place(int32_t position, const T& item) { (m_items[position] = item).SetIndex(position); }

  std::vector<T> m_items;
  [[no_unique_address]] Less m_less;
};
