#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Node.h"
#include "engine/values/Value.h"

namespace Widgets {

// An item of a list or grid as a refresh sees it.
struct ListedItem {
  std::string_view itemName;  // its template
  std::string_view hash;      // empty without one
  const Engine::Value* data;
  Engine::Ref<Engine::Node>* node;  // where its record has the node
  bool isFilled = true;             // the node shows this item, and not one that had it before
  bool isByIndex = false;           // the data only says where it was added
};
bool IsSameItem(const ListedItem& a, const ListedItem& b);
// Whether it may be a table or the like, which scripts often make anew for each refresh.
bool IsMadeAnew(const Engine::Value& data);

struct ListedItems {
  int32_t count;
  std::function<ListedItem(int32_t index)> at;
};

// An item and those around it, which are enough to learn from: a list may have thousands.
struct Neighbours {
  Neighbours(int32_t itsIndex, const ListedItems& items)
      : index(itsIndex), first(std::max(index - kReach, 0)), itemName(items.at(index).itemName) {}
  // What `read` gives for each of them, or a default for those of another template.
  template <class Read>
  auto Collect(const ListedItems& items, const Read& read) const {
    std::vector<std::invoke_result_t<Read, ListedItem>> results;
    for (int32_t i = first; i < std::min(index + kReach + 1, items.count); ++i) {
      const ListedItem item = items.at(i);
      auto& result = results.emplace_back();
      if (item.itemName == itemName) result = read(item);
    }
    return results;
  }

  static constexpr int32_t kReach = 25;
  int32_t index, first;
  std::string itemName;
};

constexpr int32_t kHasGone = -1, kIsUnnamed = -2;

// The index of the only such item, kHasGone without one, and kIsUnnamed when there are several.
template <class Predicate>
int32_t FindOnly(const ListedItems& items, std::string_view itemName, const Predicate& isIt) {
  int32_t found = kHasGone;
  for (int32_t i = 0; i < items.count; ++i) {
    const ListedItem item = items.at(i);
    if (item.itemName != itemName || !isIt(item)) continue;
    if (found >= 0) return kIsUnnamed;
    found = i;
  }
  return found;
}

// The index that an item has after a refresh, by its hash, its value or the fields of its table. Otherwise kHasGone, or
// kIsUnnamed when they don't tell.
int32_t FindAgain(int32_t index, const ListedItems& before, const ListedItems& now);

}  // namespace Widgets
