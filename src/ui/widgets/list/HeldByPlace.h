#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/scene/Node.h"
#include "ui/widgets/list/HeldRows.h"

namespace Widgets {

// Some items say nothing of themselves but their place (IsKnownByPlace). Where a held one of them has gone is told by
// what the rows show before and after the refresh: a tap may get lost, but should never reach another item.
class HeldByPlace {
 public:
  HeldByPlace() = default;
  HeldByPlace(const ListedItems& before, const ListedItems& now);
  // Gives each held node to the item that shows now what it has shown. When that is nowhere to be seen and other rows
  // have moved, the hold ends. `fill` fills the node of the item at an index.
  void Correct(const ListedItems& now, const std::function<void(int32_t index)>& fill,
               OperationQueue& operations) const;

 private:
  using Names = std::set<std::string, std::less<>>;
  struct Row {
    Engine::Ref<Engine::Node> node;
    std::string content = {};  // all texts and pictures
    Names names = {};          // those of them that stay while numbers count up or down
  };
  using Rows = std::map<int32_t, Row>;  // by index, those that have a node

  static Rows ReadRows(const ListedItems& items);
  bool HasOnlyChanged(int32_t index, const Rows& rows, int32_t count) const;

  int32_t m_count = 0;
  std::vector<int32_t> m_held;
  Rows m_rows;  // empty unless one is held
};

}  // namespace Widgets
