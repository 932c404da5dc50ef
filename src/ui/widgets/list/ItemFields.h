#pragma once

#include <cstdint>
#include <vector>

#include "engine/values/Value.h"

namespace Widgets {

// A field of some neighbours in a list, before and after a refresh. It is null in items that lack it.
struct ItemField {
  bool isId = false;  // taken to name the items, unless it only counts them
  std::vector<Engine::Value> before, now;
};

constexpr int32_t kHasGone = -1, kIsUnnamed = -2;

struct FieldsAnswer {
  int32_t index;       // the one that the item has now, kHasGone, or kIsUnnamed when its fields don't tell
  int32_t field = -1;  // which has told it; none when there are ids that don't agree
};

// Where an item has gone in a refresh. `first` is the index in the list of the first neighbour.
//
// Which field names the items is learned from the items themselves: when those before and after are matched by it, more
// of their other fields are as they were than with any other. Times that count down a second apart match, too, but each
// item with the values of the next, of which hardly any are the same. An id is preferred and needs no such proof, and a
// field that only counts the items names none.
FieldsAnswer FindByFields(int32_t index, int32_t first, const std::vector<ItemField>& fields);

}  // namespace Widgets
