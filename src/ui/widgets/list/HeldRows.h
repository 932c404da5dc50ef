#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Node.h"
#include "ui/widgets/list/ListedItems.h"
#include "ui/widgets/list/OperationQueue.h"
#include "ui/widgets/list/RowLooks.h"

// What all lists and grids do about a row that the player holds: under a finger, or by a text field that he types into.
// It keeps its node, which nobody else gets, for as long as its item is in the list.
namespace Widgets {

bool IsHeld(const Engine::Node* row);
// The list may have moved the row away from the finger, whose tap reaches it all the same.
void KeepHold(Engine::Node& row);
// The row's item has gone: no handler in the row hears more of the finger than that it went up. That runs scripts.
void EndHold(Engine::Node& row);

// An item, which was `before`, has got another value. When that is another item's, the hold ends.
void EndHoldOfOther(int32_t index, const ListedItem& before, const ListedItems& now, OperationQueue& operations);

// Takes the held rows through a refresh. A tap reaches the item that was pressed, or nobody.
//
//   HeldRows heldRows(Listed(before), Listed(now), m_operations);  // their nodes go over to the new items
//   ...                                                            // the list fills its rows
//   heldRows.Settle(Listed(now), fill, m_operations);
//
// What FindAgain can't name, such as an item by index, is taken to have stayed where it was. When the rows are filled,
// they tell whether it did: the item is the one whose row shows the same words as before. When an item was named, but
// another row now shows its words, its id or hash may only say its place, and the hold ends.
class HeldRows {
 public:
  using HandOver = std::function<void(int32_t before, int32_t now)>;

  HeldRows() = default;
  HeldRows(const ListedItems& before, const ListedItems& now, OperationQueue& operations,
           const HandOver& handOver = {});
  // The new items that have got a node.
  const std::vector<int32_t>& Indices() const { return m_indices; }
  // `fill` fills the node of the item at an index.
  void Settle(const ListedItems& now, const std::function<void(int32_t index)>& fill, OperationQueue& operations) const;

 private:
  struct Row {
    Engine::Ref<Engine::Node> node;
    std::string itemName;
    RowLooks looks;
    bool isNamed;
  };

  std::vector<int32_t> m_indices;
  std::vector<Row> m_rows;
};

}  // namespace Widgets
