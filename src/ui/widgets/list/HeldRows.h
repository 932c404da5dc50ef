#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Node.h"
#include "engine/values/Value.h"
#include "ui/widgets/list/OperationQueue.h"

// What all lists and grids do about a row that the player holds: under a finger, or by a text field that he types into.
// It keeps its node, which nobody else gets, for as long as its item is in the list.
namespace Widgets {

bool IsHeld(const Engine::Node* row);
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

struct ListedItems {
  int32_t count;
  std::function<ListedItem(int32_t index)> at;
};

// The index that an item of one generation has in the next, or -1 when it has gone. Its hash tells, else its value; of
// several the nearest is meant.
int32_t FindAgain(int32_t index, const ListedItems& before, const ListedItems& now);

// Before a refresh: the nodes that the player holds go over to the next generation, in which their indices are
// returned. The holds whose items have gone end, and their nodes stay with the old records.
std::vector<int32_t> HandOverHeld(const ListedItems& before, const ListedItems& now, OperationQueue& operations);

// Some items say nothing of themselves but their place: those by index, and those whose tables are made anew for each
// refresh. Where a held one of them has gone is told by what the rows show before and after.
class HeldByPlace {
 public:
  HeldByPlace() = default;
  explicit HeldByPlace(const ListedItems& before);
  // Gives each held node to the item that shows now what it has shown, and ends the hold when rows have moved and that
  // is nowhere to be seen. `fill` fills the node of the item at an index.
  void Correct(const ListedItems& now, const std::function<void(int32_t index)>& fill,
               OperationQueue& operations) const;

 private:
  struct Row {
    Engine::Ref<Engine::Node> node;
    std::string text;
  };
  using Rows = std::map<int32_t, Row>;  // by index, those that have a node

  static Rows ReadRows(const ListedItems& items);
  bool HaveItemsMoved(const Rows& rows, int32_t count) const;

  int32_t m_count = 0;
  std::vector<int32_t> m_held;
  Rows m_rows;  // empty unless one is held
};

}  // namespace Widgets
