#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/widgets/list/ListedItems.h"

namespace Widgets {

// What the rows of an item and its neighbours show before a refresh, to find an item again that nothing else names.
class RowLooks {
 public:
  RowLooks(int32_t index, const ListedItems& items);
  // The index of the item, or kHasGone. Call it when the rows are filled.
  int32_t Find(const ListedItems& now) const;

 private:
  struct Look {
    std::vector<Engine::Value> words;  // of each label, and the names of pictures
    std::vector<int64_t> numbers;      // which may count
  };

  static Look Read(const ListedItem& item);
  bool HasStayed(const std::vector<Look>& now) const;

  int32_t m_index, m_count;  // in the list
  std::string m_itemName;
  Neighbours m_neighbours;
  int32_t m_place;  // among the neighbours
  std::vector<Look> m_looks;
};

}  // namespace Widgets
