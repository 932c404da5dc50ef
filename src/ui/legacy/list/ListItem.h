#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/scene/Node.h"
#include "engine/values/Value.h"
#include "ui/widgets/list/ItemCallbacks.h"
#include "ui/widgets/list/ListedItems.h"

namespace Legacy {

enum class ItemStatus : int32_t {
  UnInit,    // not measured yet
  UnValue,   // measured; its instance is not filled
  Using,     // in the window, filled and shown
  CanReuse,  // filled, but outside the window: another record may take its instance
  Reusing,   // its instance was taken
};

enum class ItemAnimStatus : int32_t { None, New, Add, Remove, Move };

struct ItemAnimParam {
  ItemAnimStatus m_status = ItemAnimStatus::None;
  float m_start_time = 0, m_delay = 0, m_duration = 0;  // in game time
  float m_horizontal_scale_delay = 0;
  Engine::Vector3 m_position;  // of an entry, the offset that it starts from; of a move, the old place

  float m_begin_time() const { return m_start_time + m_delay; }
  float m_end_time() const { return m_begin_time() + m_duration; }
};

// What the flow needs to know of a record.
struct ItemMeasures {
  Engine::Vector2 m_size, m_margin;
  std::string m_gap_id;  // the kind of block, for the spacing table
};

// One entry of a list view. Every entry has a record; only those near the view have an instance.
struct ListItem : ItemMeasures {
  int32_t m_idx = 0;
  Engine::Ref<Engine::Node> m_trans;
  Engine::Vector3 m_position;    // its centre, in the content's space
  bool m_is_static_size = true;  // else an instance is filled to measure it
  std::string m_name;            // of its template
  Engine::Value m_data;
  Widgets::SetItemFunc m_set_value_func;
  ItemStatus m_status = ItemStatus::UnInit;
  std::optional<std::string> m_hash;  // its identity from one generation to the next
  ItemAnimParam m_anim_param;

  Widgets::ListedItem Listed() {
    const bool isFilled = m_status == ItemStatus::Using || m_status == ItemStatus::CanReuse;
    return {m_name, m_hash ? std::string_view(*m_hash) : "", &m_data, &m_trans, isFilled};
  }
};

// Shared, because the hash table and the animations know a record beyond its time in the list.
using ListItemPtr = std::shared_ptr<ListItem>;

}  // namespace Legacy
