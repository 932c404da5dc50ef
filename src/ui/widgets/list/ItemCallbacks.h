#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>
#include <vector>

#include "engine/scene/Node.h"
#include "engine/values/Callback.h"
#include "engine/values/Value.h"

// What the list view, the simple list and the grid share in taking items from scripts.
namespace Widgets {

// Fills the node of an item.
using SetItemFunc = Engine::Callback<void(Engine::Node*, Engine::Value data, int32_t index)>;

// A script registers a callback once and names it by its id from then on.
template <class Function>
class CallbacksById {
 public:
  int32_t Add(Function function) {
    m_functions.push_back(std::move(function));
    return static_cast<int32_t>(m_functions.size()) - 1;
  }
  Function Get(int32_t id) const { return id >= 0 && id < std::ssize(m_functions) ? m_functions[id] : Function(); }

 private:
  std::vector<Function> m_functions;
};

// One of the parallel lists of an AddItemsByIndex.
struct ListLength {
  std::string_view name;
  size_t length;
};
// The shortest length. An error is logged when they differ.
size_t CommonLength(std::initializer_list<ListLength> lists);

// Throws ArgumentError for more items than any list can hold, before they use up the memory.
void CheckItemCount(size_t present, int32_t added);

}  // namespace Widgets
