#pragma once

#include <cstdint>
#include <vector>

#include "ui/widgets/list/ListedItems.h"

namespace Widgets {

// What the rows of an item and its neighbours show before a refresh, to find an item again that nothing else names.
class RowLooks {
 public:
  RowLooks(int32_t index, const ListedItems& items);
  // The index of the item when the rows are filled anew, kHasGone, or kIsUnnamed when the words don't tell.
  int32_t FindByWords(const ListedItems& now) const;
  // Of such rows: the index that it had, when all numbers around it have changed alike, as times do, or none but its
  // own, as by a button that counts it up. Otherwise kHasGone.
  int32_t FindByNumbers(const ListedItems& now) const;
  // Whether the row there is the only one of its template, as the item's was, and shows the same. If it `mayCount`, its
  // numbers may have changed where it has stayed in its place.
  bool IsStillAlone(int32_t place, const ListedItems& now, bool mayCount) const;

 private:
  struct Look {
    bool isOfTemplate = false;           // of that of the item that is looked for
    std::vector<Engine::Value> words;    // of each label, and the names of icons
    std::vector<Engine::Value> sprites;  // of other images, which also show states, so they name no item
    int64_t total = 0;                   // of all numbers, which may count
  };

  static Look Read(const ListedItem& item);

  int32_t m_count;  // of the whole list
  Neighbours m_neighbours;
  std::vector<Look> m_looks;
};

}  // namespace Widgets
