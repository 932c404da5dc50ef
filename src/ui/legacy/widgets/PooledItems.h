#pragma once

#include <string>
#include <vector>

#include "engine/scene/Node.h"
#include "engine/values/Value.h"
#include "ui/widgets/list/HeldRows.h"
#include "ui/widgets/list/ItemCallbacks.h"
#include "ui/widgets/list/OperationQueue.h"
#include "ui/widgets/older/MVItemPool.h"

namespace Legacy {

using ItemValues = std::vector<Engine::Value>;

struct PooledItem {
  int32_t m_idx = 0;
  Engine::Ref<Engine::Node> m_trans;  // once it is shown
  std::string m_name;                 // of its template
  Engine::Value m_data;
  Widgets::SetItemFunc m_set_value_func;
};

// The pending and the shown items of a widget that doesn't scroll, over a pool of their nodes. A refresh returns the
// shown nodes, takes over the pending items and fills a node for each. It runs in `operations`, so what its callbacks
// ask of the widget waits until it has ended.
template <class Item = PooledItem>
class PooledItems {
 public:
  explicit PooledItems(const Engine::Component& widget) : operations(widget) {}

  Widgets::OperationQueue operations;
  MVItemPool m_item_pool;
  std::vector<Item> m_item_list;  // shown

  // One pending item for each value; `extras` has the fields that the widget adds.
  void Add(std::string name, ItemValues values, Widgets::SetItemFunc fill, Item extras = {}) {
    extras.m_name = std::move(name);
    extras.m_set_value_func = std::move(fill);
    operations.Run([this, model = std::move(extras), values = std::move(values)] {
      for (const Engine::Value& value : values) {
        Item& item = m_item_temp_list.emplace_back(model);
        item.m_idx = static_cast<int32_t>(m_item_temp_list.size()) - 1;
        item.m_data = value;
      }
    });
  }
  void ClearPending() {
    operations.Run([this] { m_item_temp_list.clear(); });
  }

  // The children that the node has at the first call are the templates.
  void EnsurePool(Engine::Node& templates) {
    if (m_item_pool.GetParent() != &templates) m_item_pool.Init(&templates);
  }
  // Shows the pending items instead of the present ones, which are returned with their nodes. Those that the player
  // holds go over to the new items.
  std::vector<Item> TakeOverPending() {
    m_heldRows = Widgets::HeldRows(Listed(m_item_list), Listed(m_item_temp_list), operations);
    return std::exchange(m_item_list, std::exchange(m_item_temp_list, {}));
  }
  // Once all are filled.
  void SettleHolds(const std::function<void(int32_t index)>& fill) {
    m_heldRows.Settle(Listed(m_item_list), fill, operations);
  }
  void KeepHolds() const {
    for (const Item& item : m_item_list) {
      if (Widgets::IsHeld(item.m_trans)) Widgets::KeepHold(*item.m_trans);
    }
  }
  void Fill(const Item& item) {
    if (item.m_trans) operations.Call(item.m_set_value_func, item.m_trans.Get(), item.m_data, item.m_idx);
  }

 private:
  static Widgets::ListedItems Listed(std::vector<Item>& items) {
    return {static_cast<int32_t>(items.size()), [&items](int32_t index) {
              Item& item = items[index];
              return Widgets::ListedItem{item.m_name, {}, &item.m_data, &item.m_trans};
            }};
  }

  std::vector<Item> m_item_temp_list;
  Widgets::HeldRows m_heldRows;
};

}  // namespace Legacy
