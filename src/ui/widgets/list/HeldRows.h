#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

#include "engine/scene/Node.h"
#include "engine/values/Value.h"
#include "ui/widgets/list/OperationQueue.h"

// What all lists and grids do about a row that the player holds: under a finger, or by a text field that he types into.
// It keeps its node, which nobody else gets, for as long as its item is in the list.
namespace Widgets {

bool IsHeld(const Engine::Node* row);
bool IsAnythingHeld();
// The list may have moved the row away from the finger, whose tap reaches it all the same.
void KeepHold(Engine::Node& row);
// The row's item has gone: no handler in the row hears more of the finger than that it went up. That runs scripts.
void EndHold(Engine::Node& row);

// An item as a refresh sees it.
struct ListedItem {
  std::string_view itemName;  // its template
  std::string_view hash;      // empty without one
  const Engine::Value* data;
  Engine::Ref<Engine::Node>* node;  // where its record has the node
};
bool IsSameItem(const ListedItem& a, const ListedItem& b);
// Whether it may be a table or the like, which scripts often make anew for each refresh.
bool IsMadeAnew(const Engine::Value& data);

struct ListedItems {
  int32_t count;
  std::function<ListedItem(int32_t index)> at;
};

// The index that an item of one generation has in the next, or -1 when it has gone. Its hash tells, else its value, and
// of a table that was made anew the numbers and texts in it. Of several the nearest is meant.
int32_t FindAgain(int32_t index, const ListedItems& before, const ListedItems& now);
// The same for an item that FindAgain hasn't found, but that says nothing of itself but its place: one by index, or a
// table that was made anew with other numbers and texts. HeldByPlace tells afterwards whether the guess was right.
int32_t GuessAgain(int32_t index, const ListedItems& before, const ListedItems& now);
// Whether the item's new index is in doubt: guessed, or found by a number that is only its place.
bool IsKnownByPlace(int32_t index, const ListedItems& before, const ListedItems& now);

// Before a refresh: the nodes that the player holds go over to the next generation, in which their indices are
// returned. The holds whose items have gone end, and their nodes stay with the old records.
using HandOver = std::function<void(int32_t before, int32_t now)>;
std::vector<int32_t> HandOverHeld(const ListedItems& before, const ListedItems& now, OperationQueue& operations,
                                  const HandOver& handOver = {});

}  // namespace Widgets
