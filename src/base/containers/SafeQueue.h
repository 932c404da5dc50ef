#pragma once

#include <cstdint>
#include <deque>
#include <mutex>
#include <utility>

// A thread-safe FIFO queue. It never blocks: a reader polls again in its next round.
template <class T>
class SafeQueue {
 public:
  void Push(T t) {
    const std::scoped_lock lock(m_mutex);
    m_queue.push_back(std::move(t));
  }
  // False, and no change, when there are `max` items already.
  bool LimitPush(T t, int32_t max) {
    const std::scoped_lock lock(m_mutex);
    if (Count() >= max) return false;
    m_queue.push_back(std::move(t));
    return true;
  }
  // The empty value when there is none.
  T Pop() {
    const std::scoped_lock lock(m_mutex);
    if (m_queue.empty()) return T();
    T first = std::move(m_queue.front());
    m_queue.pop_front();
    return first;
  }
  void Clear() {
    std::deque<T> dropped;
    const std::scoped_lock lock(m_mutex);
    m_queue.swap(dropped);
  }
  int32_t Count() const {
    const std::scoped_lock lock(m_mutex);
    return static_cast<int32_t>(m_queue.size());
  }

 private:
  // Re-entrant: an item's destructor may use the queue.
  mutable std::recursive_mutex m_mutex;
  std::deque<T> m_queue;
};
