#pragma once

#include <cstddef>
#include <memory_resource>
#include <vector>

// A copy of a list of pointers, which usually fits on the stack.
template <class T>
class StackList {
 public:
  StackList() = default;
  StackList(const StackList&) = delete;
  StackList& operator=(const StackList&) = delete;

  void Reserve(size_t count) { m_items.reserve(count); }
  void Add(T* item) { m_items.push_back(item); }
  auto begin() const { return m_items.begin(); }
  auto end() const { return m_items.end(); }

 private:
  static constexpr size_t kRoom = 32;
  alignas(T*) std::byte m_room[kRoom * sizeof(T*)];
  std::pmr::monotonic_buffer_resource m_memory{m_room, sizeof m_room};
  std::pmr::vector<T*> m_items{&m_memory};
};
