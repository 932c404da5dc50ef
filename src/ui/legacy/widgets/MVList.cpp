/*
 * Puts pending items on a panel and gives the widget the size that results. AddItems queues items,
 * and UpdateView swaps them in, fills a pooled node for each, lays out the panel and ends with
 * Finish, where MVList may shrink to its contents and MVSelect places its options. Changes to the
 * items go through m_items.operations, so a callback that asks for another change doesn't disturb
 * the refresh under way.
 */
#include "ui/legacy/widgets/MVList.h"

#include <array>

#include "engine/kit/KitBounds.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "ui/legacy/EditorItems.h"
#include "ui/widgets/older/RenderContainer.h"
#include "ui/widgets/older/UpdateView.h"

using Engine::Vector2;
using Engine::Vector3;

namespace Legacy {

void PlainList::AddItems(std::string name, ItemValues data_list, Widgets::SetItemFunc callback) {
  m_items.Add(std::move(name), std::move(data_list), std::move(callback));
}

void PlainList::UpdateView() {
  m_items.operations.Run([this] {
    // The check comes before the pending items are taken over, so without a panel they stay for a
    // later refresh.
    if (!m_missing.Check(m_objects_panel_trans, *this, "m_objects_panel_trans")) return;
    FillItems();
    LayOut();
    m_items.KeepHolds();
  });
}

void PlainList::FillItems() {
  MVItemPool& pool = m_items.m_item_pool;
  m_items.EnsurePool(*m_objects_panel_trans);
  // The old nodes go back before the loop below asks for new ones, so that they can be used again.
  for (const PooledItem& item : m_items.TakeOverPending()) pool.AddItem(item.m_trans, false, item.m_idx);
  for (PooledItem& item : m_items.m_item_list) {
    pool.AddItem(item.m_trans, true, item.m_idx);  // which it gets back at once
    item.m_trans = pool.GetItem(item.m_name, item.m_idx, true);
    if (item.m_trans) item.m_trans->SetSiblingIndex(-1);
    m_items.Fill(item);
  }
  m_items.SettleHolds([this](int32_t index) { m_items.Fill(m_items.m_item_list[index]); });
  // Only after the loop is it known which returned nodes no new item has taken.
  pool.SetOtherDeactive();
}

void PlainList::LayOut() {
  auto* content = m_objects_panel_trans->Get<RenderContainer>();
  if (!m_missing.Check(content, *this, "RenderContainer on its panel")) return;
  Widgets::LayOutContainers(*m_objects_panel_trans, true);
  if (m_items.m_item_list.empty()) content->m_size = SizeWhenEmpty(content->m_size);

  auto* own = GetNode().Get<RenderContainer>();
  if (!m_missing.Check(own, *this, "RenderContainer")) return;
  // Compared before the copy below, after which the sizes are equal and a change would go
  // unmarked.
  own->m_is_dirty |= own->m_size != content->m_size;
  own->m_size = content->m_size;
  Finish(*own, *content);
}

void PlainList::SetEditorItems(std::string_view text) {
  m_editor_item_str_list = EditorItemsOrDefault(text, m_objects_panel_trans);
}

void PlainList::UseEditorItems(Widgets::SetItemFunc callback) {
  if (m_objects_panel_trans) m_items.EnsurePool(*m_objects_panel_trans);
  const std::vector<EditorItem> entries = ReadEditorItems(m_editor_item_str_list, m_objects_panel_trans);
  m_items.ClearPending();
  // An entry with num 3 adds three items with default values.
  for (const EditorItem& entry : entries) AddItems(entry.name, ItemValues(entry.num), callback);
}

}  // namespace Legacy

// LayOut has already copied the laid-out size. With m_auto_width the measured bounds replace it,
// and the panel moves by half the difference: 300 laid out and 200 measured gives x = 50.
void MVList::Finish(RenderContainer& own, const RenderContainer& content) {
  if (!m_auto_width) return;
  const Vector2 laidOut = content.m_size;
  own.m_size = Vector2(Engine::KitBounds::InOwnSpace(*m_objects_panel_trans).Size());
  own.m_is_dirty |= own.m_size != laidOut;
  m_objects_panel_trans->SetLocalPosition({(laidOut.x - own.m_size.x) / 2, 0});
}

void MVList::ClearAllItems() {
  m_items.operations.Run([this] {
    DestroyNodes();
    m_items.m_item_list.clear();
  });
}

// Also runs when the widget is destroyed, outside the queue. The exchange empties each item's
// reference, so no item still points to a node that is about to go.
void MVList::DestroyNodes() {
  MVItemPool& pool = m_items.m_item_pool;
  for (Legacy::PooledItem& item : m_items.m_item_list) pool.AddItem(std::exchange(item.m_trans, nullptr), true);
  pool.SetOtherDeactive();  // they last until the frame ends, and would take room in a layout
  pool.ClearAllItem();
}

// Two options use index 1, offset_list_2; a count of 0 or 6 gives null.
std::vector<Vector3>* MVSelect::OffsetsFor(int64_t count) {
  const std::array lists{&offset_list_1, &offset_list_2, &offset_list_3, &offset_list_4, &offset_list_5};
  return count >= 1 && count <= std::ssize(lists) ? lists[count - 1] : nullptr;
}

void MVSelect::Finish(RenderContainer& /*own*/, const RenderContainer& /*content*/) {
  const std::vector<Vector3>* offsets = OffsetsFor(std::ssize(m_items.m_item_list));
  for (const Legacy::PooledItem& item : m_items.m_item_list) {
    if (!item.m_trans) continue;
    // An option beyond the end of its table, or without a table, gets the default position.
    item.m_trans->SetLocalPosition(offsets && item.m_idx < std::ssize(*offsets) ? (*offsets)[item.m_idx] : Vector3());
  }
}

// Replaces the whole table, which Finish reads at the next refresh. A skipped entry leaves no gap:
// "1:2:3,bad,4:5:6" gives the second option 4:5:6.
void MVSelect::SetOffsetListData(int32_t count, std::string_view text) {
  std::vector<Vector3>* offsets = OffsetsFor(count);
  if (!offsets) return;
  offsets->clear();
  for (const std::string_view entry : Engine::Split(text, ",")) {
    const std::vector<std::string_view> parts = Engine::Split(entry, ":");
    if (parts.size() != 3) continue;
    const auto x = Engine::ReadInt32(parts[0]), y = Engine::ReadInt32(parts[1]), z = Engine::ReadInt32(parts[2]);
    if (x && y && z) offsets->emplace_back(static_cast<float>(*x), static_cast<float>(*y), static_cast<float>(*z));
  }
}
