#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/values/Value.h"
#include "ui/widgets/list/ListedItems.h"

namespace Widgets {

// What may tell the items of a list apart: a field of their tables, or what a label of their rows shows.
struct ItemField {
  bool isId = false;                                     // taken to name the items, unless it only counts them
  std::function<Engine::Value(const ListedItem&)> read;  // null in items that lack it
  std::vector<Engine::Value> before, now;                // of the neighbours
};

// Whether most items have a value of their own, unlike a state or a mark that goes from one to the next.
bool TellsMost(const ItemField& field, const std::vector<ItemField>& fields);

// Where an item has gone in a refresh: its index, kHasGone, or kIsUnnamed when the fields don't tell.
//
// Which field names the items is learned from the items themselves: when those before and after are matched by it, more
// of their other fields are as they were than with any other. Times that count down a second apart match, too, but each
// item with the values of the next, of which hardly any are the same. An id is preferred and needs no such proof, and a
// field that only counts the items names none.
int32_t FindByFields(const Neighbours& neighbours, const std::vector<ItemField>& fields, const ListedItems& now);

}  // namespace Widgets
