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
  // The index of the item when the rows are filled anew, kHasGone, or kIsUnnamed when other rows show the same words.
  int32_t FindByWords(const ListedItems& now) const;
  // Of such rows: the index that it had when all numbers around it have changed alike, as times do, else kHasGone.
  int32_t FindByNumbers(const ListedItems& now) const;

 private:
  struct Look {
    std::vector<Engine::Value> words;  // of each label, and the names of pictures
    int64_t total = 0;                 // of all numbers, which may count
  };

  static Look Read(const ListedItem& item);

  int32_t m_index, m_count;  // in the list
  std::string m_itemName;
  Neighbours m_neighbours;
  int32_t m_place;  // among the neighbours
  std::vector<Look> m_looks;
};

}  // namespace Widgets
