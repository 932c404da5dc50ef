#pragma once

#include <utility>
#include <vector>

namespace Engine {

// A list of pointers for the length of a scope, taken empty from a pool and given back to it, so that searches that run
// every frame allocate nothing:
//
//   ReusableList<Graphic> graphics;
//   node.GetAllBelow(*graphics);
//   for (Graphic* graphic : graphics) ...
//
// Main thread only, like the objects that it lists.
template <class T>
class ReusableList {
 public:
  ReusableList() : m_items(Take()) {}
  ~ReusableList() { GiveBack(std::move(m_items)); }
  ReusableList(const ReusableList&) = delete;
  ReusableList& operator=(const ReusableList&) = delete;

  std::vector<T*>& operator*() { return m_items; }
  std::vector<T*>* operator->() { return &m_items; }
  auto begin() const { return m_items.begin(); }
  auto end() const { return m_items.end(); }

  // For lists that outlive a scope.
  static std::vector<T*> Take() {
    std::vector<std::vector<T*>>& pool = Pool();
    if (pool.empty()) return {};
    std::vector<T*> list = std::move(pool.back());
    pool.pop_back();
    return list;
  }
  static void GiveBack(std::vector<T*> list) {
    list.clear();
    Pool().push_back(std::move(list));
  }

 private:
  static std::vector<std::vector<T*>>& Pool() {
    static std::vector<std::vector<T*>> pool;
    return pool;
  }
  std::vector<T*> m_items;
};

}  // namespace Engine
