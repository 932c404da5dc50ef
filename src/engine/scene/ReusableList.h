#pragma once

#include <utility>
#include <vector>

namespace Engine {

// A pool of empty vectors for each item type, so that per-frame code allocates nothing. Main thread only.
template <class Item>
class ListPool {
 public:
  static std::vector<Item> Take() {
    if (Lists().empty()) return {};
    std::vector<Item> list = std::move(Lists().back());
    Lists().pop_back();
    return list;
  }
  static void GiveBack(std::vector<Item> list) {
    list.clear();
    Lists().push_back(std::move(list));
  }

 private:
  static std::vector<std::vector<Item>>& Lists() {
    static std::vector<std::vector<Item>> lists;
    return lists;
  }
};

// A list of pointers from the pool for the length of a scope:
//
//   ReusableList<Graphic> graphics;
//   node.GetAllBelow(*graphics);
//   for (Graphic* graphic : graphics) ...
template <class T>
class ReusableList {
 public:
  ReusableList() : m_items(ListPool<T*>::Take()) {}
  ~ReusableList() { ListPool<T*>::GiveBack(std::move(m_items)); }
  ReusableList(const ReusableList&) = delete;
  ReusableList& operator=(const ReusableList&) = delete;

  std::vector<T*>& operator*() { return m_items; }
  std::vector<T*>* operator->() { return &m_items; }
  auto begin() const { return m_items.begin(); }
  auto end() const { return m_items.end(); }

 private:
  std::vector<T*> m_items;
};

}  // namespace Engine
