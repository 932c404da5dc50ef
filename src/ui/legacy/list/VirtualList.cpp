/*
 * Carries out the refreshes, changes and previews of a list whose instances exist only near the
 * view. New records wait in m_item_temp_list until SwapGenerations makes them m_item_list and
 * ShowGeneration places and fills them. A change that may alter sizes ends in PlaceAgain, and a
 * jump of the view is followed by Settle, which brings the filled window back in line with it. The
 * calls that change records do so through m_operations, so each step finds the list as the step
 * before it left it, even when a callback asks for more in between.
 */
#include "ui/legacy/list/VirtualList.h"

#include <algorithm>
#include <ranges>

#include "engine/physics/Collider.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "ui/legacy/EditorItems.h"
#include "ui/legacy/list/ListWindow.h"
#include "ui/widgets/older/RenderContainer.h"

namespace Legacy {

using Engine::Node;
using Engine::Value;
using Engine::Vector2;
using Engine::Vector3;

void VirtualList::Start() {
  for (auto* container : m_view.GetNode().GetAllBelow<RenderContainer>(true)) container->m_is_dirty = false;
  m_view.m_move_objects_panel = false;
  m_view.m_lastMiddle = m_view.ViewMiddle();
  m_instances.Adopt(*m_view.m_objects_panel_trans);
  m_traits.curves().Load();
}

// The records stay, because an operation that is under way may still look at them.
void VirtualList::End() {
  m_instances.DestroyAll();
}

// With 5 items, 9 becomes 4 and -3 becomes 0. An empty list also gives 0, which is no valid index
// then, so Preview checks for that before it calls this.
int32_t VirtualList::Clamped(int32_t index) const {
  return std::max(0, std::min(index, Count() - 1));
}

ListAnimations::Stage VirtualList::AnimationStage() const {
  return {m_view.IsHorizontal(), m_view.m_drag_forward, m_traits.curves(), *m_view.m_objects_panel_trans};
}

// Generations.

VirtualList::Items VirtualList::MakeItems(const std::string& name, bool isStaticSize, std::span<const Value> values,
                                          const FillFunc& callback, const HashFunc& hashOf) {
  Items items;
  items.reserve(values.size());
  for (const Value& value : values) {
    ListItem& item = *items.emplace_back(std::make_shared<ListItem>());
    item.m_name = name;
    item.m_is_static_size = isStaticSize;
    item.m_data = value;
    item.m_set_value_func = callback;
    // Without a hash the record stays out of m_item_hash_dict, and an animated refresh can't match
    // it with an earlier one.
    if (hashOf) item.m_hash = hashOf(value);
  }
  return items;
}

// Numbers the records as it goes: two that join a list of three get the indices 3 and 4. The index
// is written into the shared record itself, so a record must not be in two lists at different
// places.
void VirtualList::Append(const Items& items, Items& list) {
  for (const ListItemPtr& item : items) {
    item->m_idx = static_cast<int32_t>(list.size());
    list.push_back(item);
  }
}

void VirtualList::AddItems(const std::string& name, bool is_static_size, const Values& data_list, FillFunc callback,
                           HashFunc hash_func) {
  // The records are made in the capture, so hash_func runs during this call even if another
  // operation is busy; only the append has to wait.
  m_operations.Run([this, items = MakeItems(name, is_static_size, data_list, callback, hash_func)] {
    Append(items, m_item_temp_list);
  });
}

void VirtualList::UpdateView(bool re_position, bool need_anim) {
  // The refresh callback runs outside the operation where it can, so that its previews act and answer at once.
  const bool isNested = m_operations.IsBusy();
  // When the view can't start, the staged records stay where they are for a later refresh.
  if (!m_view.EnsureStarted()) return;
  m_operations.Run([=, this] {
    m_view.WakeScrollBar();
    SwapGenerations(re_position, need_anim);
    ShowGeneration(re_position);
    if (isNested) m_operations.Call(m_view.m_on_refresh);
  });
  // Callbacks that ran in the operation may have destroyed the view, so this is checked before it
  // is used again.
  if (!isNested && !m_view.IsDestroyed()) m_view.m_on_refresh();
}

// The result refers to the vector instead of copying it, so it must not outlive it.
Widgets::ListedItems VirtualList::Listed(const Items& items) {
  return {static_cast<int32_t>(items.size()), [&items](int32_t index) { return items[index]->Listed(); }};
}

// The order matters here. Held rows are matched while both generations still exist, the old
// instances are taken out before the lists change, and Keep comes after the swap because it looks
// its indices up in the new m_item_list.
void VirtualList::SwapGenerations(bool rePosition, bool isAnimated) {
  m_heldRows = Widgets::HeldRows(Listed(m_item_list), Listed(m_item_temp_list), m_operations);
  m_animations.Retire(m_instances.TakeHolders());
  const ItemsByHash before = std::exchange(m_item_hash_dict, {});
  m_item_list = std::exchange(m_item_temp_list, {});
  Keep(m_heldRows);
  for (const ListItemPtr& item : m_item_list) {
    // When two records share a hash, the later one takes the entry.
    if (item->m_hash) m_item_hash_dict[*item->m_hash] = item;
  }
  // None of the new records has been placed, so the next placement has to start again at the
  // anchored end.
  m_flow.reset();
  m_generate_place_item_extreme_idx = -1;
  m_hasChanged = false;

  if (!isAnimated) {
    m_animations.RecycleRetired();
  } else if (rePosition) {
    m_animations.BeginEntry(m_item_list, AnimationStage());
  } else {
    m_animations.BeginChange(m_item_list, before, m_item_hash_dict);
  }
}

void VirtualList::ShowGeneration(bool rePosition) {
  m_view.SetSpringPosition(false);
  // A view size of zero means that none has been read yet, so the first refresh goes to the start
  // even if re_position is false.
  if (rePosition || m_view_size == Vector2()) {
    m_view.StopTravel();
    m_view.Reposition({});
    m_view_size = Vector2(m_view.ViewportSize());
    // The start is the anchored end: with 8 items that is index 0 in a forward list and index 7 in
    // the other kind.
    m_view_center_idx = m_view.m_drag_forward ? 0 : Count() - 1;
  }
  SetItemListByCameraPos(true);
  m_view.FitViewport();
  m_view.ImmediateConstrain();
  // A list that has shrunk pulls the view out of the window that was just filled.
  if (Vector3::Distance(m_view.ViewMiddle(), m_view.m_lastMiddle) > c_view_offset_distance) Settle();
  m_view.UpdateScrollBarLengthAndPosition();
  m_view.UpdateScrollBar();
  m_view.m_can_preview_trans = true;
  FillHeldOutOfView();
  Settle(m_heldRows);
  m_instances.KeepHolds();
  // Held rows outside the window were moved from UnValue to CanReuse by FillHeldOutOfView, which
  // keeps this loop from switching them off under the finger.
  for (const ListItemPtr& item : m_instances.Holders()) {
    if (item->m_status == ItemStatus::UnValue && item->m_trans) item->m_trans->SetActive(false);
  }
}

void VirtualList::Keep(const Widgets::HeldRows& heldRows) {
  for (const int32_t index : heldRows.Indices()) {
    if (m_item_list[index]->m_trans) m_instances.Keep(m_item_list[index]);
  }
}

void VirtualList::Settle(const Widgets::HeldRows& heldRows) {
  heldRows.Settle(
      Listed(m_item_list), [this](int32_t index) { m_instances.Fill(*m_item_list[index]); }, m_operations);
}

// The tap that is still to come needs what the fill function gives the row.
void VirtualList::FillHeldOutOfView() {
  for (const ListItemPtr& item : m_instances.Holders()) {
    // A row in use was filled with the window, so only held rows outside it are left to do.
    if (item->m_status == ItemStatus::Using || !Widgets::IsHeld(item->m_trans)) continue;
    // Such a record has no position yet, so its node waits at the parking place.
    if (item->m_status == ItemStatus::UnInit) item->m_trans->SetLocalPosition(kParkingPlace);
    m_instances.Fill(*item);
    if (item->m_status == ItemStatus::UnValue) item->m_status = ItemStatus::CanReuse;
  }
}

// Changes of the current generation.

void VirtualList::AddExtraItems(const std::string& name, bool is_static_size, const Values& data_list,
                                FillFunc callback, HashFunc hash_func) {
  m_operations.Run([this, items = MakeItems(name, is_static_size, data_list, callback, hash_func)] {
    Append(items, m_item_list);
    // A forward list grows at its far end, so the places already given stay right. Otherwise ranks
    // count from the last index: in a list of 3, index 2 has rank 0, and after 2 more items it has
    // rank 2. If nothing has been placed yet, there is nothing to redo.
    if (m_view.m_drag_forward || items.empty() || m_generate_place_item_extreme_idx < 0) return;
    PlaceAgain();  // the anchored end has moved, and with it every record that was placed
  });
}

void VirtualList::ReplaceItems(const std::vector<int32_t>& idxs, const std::string& name, bool is_static_size,
                               const Values& data_list, FillFunc callback, HashFunc hash_func) {
  // Checked before anything is changed, so a failing call leaves the list as it was.
  if (data_list.size() < idxs.size()) {
    throw Engine::ArgumentError(
        Engine::Format("ReplaceItems got {0} values for {1} indices.", data_list.size(), idxs.size()));
  }
  // Surplus values are ignored and get no record.
  Items items = MakeItems(name, is_static_size, std::span(data_list).first(idxs.size()), callback, hash_func);
  if (!m_view.EnsureStarted()) return;
  m_operations.Run([this, idxs, items = std::move(items)] {
    // This copy shares its records with m_item_list. As Replace overwrites a record in place, the
    // entry has to be pointed at the returned old state, or both lists would show the new one.
    Items before = m_item_list;
    for (size_t i = 0; i < idxs.size(); ++i) {
      if (!Has(idxs[i])) continue;
      const ListItemPtr& item = m_item_list[idxs[i]];
      const ListItemPtr replaced = Replace(*item, *items[i]);
      // For the indices 2, 2 the first round puts the original state into before[2]. In the second
      // round that entry no longer equals the record, so the state in between doesn't displace the
      // original.
      if (before[idxs[i]] == item) before[idxs[i]] = replaced;  // an index may come twice
    }
    const Widgets::HeldRows heldRows(Listed(before), Listed(m_item_list), m_operations);
    Keep(heldRows);
    for (const int32_t index : idxs) {
      if (!Has(index)) continue;
      // Held rows were compared and kept above, before any old instance goes back to the pool.
      if (before[index]->m_trans) m_instances.GiveBack(*before[index]);
      SetVirtualItem(m_item_list[index]);
    }
    PlaceAgain();
    FillHeldOutOfView();
    Settle(heldRows);
  });
}

// The record stays, as an animation may know it. Returns what it was.
ListItemPtr VirtualList::Replace(ListItem& item, ListItem replacement) {
  // Index, position and animation parameter belong to the slot and are carried over. The rest,
  // such as status and instance, comes from the replacement, while the returned record still has
  // the old instance for the caller to give back.
  replacement.m_idx = item.m_idx;
  replacement.m_position = item.m_position;
  replacement.m_anim_param = item.m_anim_param;
  return std::make_shared<ListItem>(std::exchange(item, std::move(replacement)));
}

void VirtualList::UpdateItem(int32_t idx, const Value& data, FillFunc callback, HashFunc hash_func) {
  m_operations.Run([=, this] {
    // Checked inside the operation, because the list may have become shorter while the call was
    // waiting.
    if (!Has(idx) || !m_view.EnsureStarted()) return;
    const ListItemPtr item = m_item_list[idx];
    // The old value and hash are taken out rather than just overwritten, because EndHoldOfOther
    // needs them to describe the row as it was.
    const Value before = std::exchange(item->m_data, data);
    const std::string hash = std::exchange(item->m_hash, m_operations.Call(hash_func, data)).value_or("");
    Widgets::EndHoldOfOther(idx, {item->m_name, hash, &before, &item->m_trans}, Listed(m_item_list), m_operations);
    Refill(item, callback);
  });
}

// An instance that is at hand is filled and measured on the spot. A record of variable size that
// was measured before is measured again. Any other is left alone: its size is fixed or still
// unknown, and it gets the new data when it is next filled. The rest of the list is placed again
// only if the size has changed.
void VirtualList::Refill(const ListItemPtr& item, const FillFunc& callback) {
  const Vector2 before = item->m_size;
  if (item->m_trans && (item->m_status == ItemStatus::Using || item->m_status == ItemStatus::CanReuse)) {
    item->m_status = ItemStatus::Using;
    m_instances.Fill(*item, callback);
    ReadMeasures(*item);
  } else if (!item->m_is_static_size && item->m_status != ItemStatus::UnInit) {
    // One out of view is filled to be measured, as it was before.
    item->m_status = ItemStatus::UnInit;
    SetVirtualItem(item);
    if (item->m_trans) item->m_trans->SetLocalPosition(item->m_position);
  }
  if (item->m_size != before) PlaceAgain();
}

void VirtualList::ClearAllItems() {
  m_operations.Run([this] {
    m_instances.DestroyAll();
    m_item_list.clear();
    m_flow.reset();
    m_generate_place_item_extreme_idx = -1;
    m_hasChanged = false;
  });
}

void VirtualList::SetReUseItemIdx(int32_t idx) {
  m_operations.Run([this, idx] {
    reuse_size_item_list.clear();
    // Only the measures are copied, so later changes to the records don't reach them. An idx of 5
    // in a list of 3 stores 3 entries, and 0 just clears the earlier ones.
    for (int32_t i = 0; i < std::min(idx, Count()); ++i) reuse_size_item_list.push_back(*m_item_list[i]);
  });
}

std::vector<int32_t> VirtualList::GetIdxList(std::string_view name) const {
  std::vector<int32_t> indices;
  for (const ListItemPtr& item : m_item_list) {
    if (item->m_name == name) indices.push_back(item->m_idx);
  }
  return indices;
}

void VirtualList::StageEditorItems(std::string_view text, const FillFunc& callback) {
  m_view.EnsureStarted();  // the pool takes the parameters out of the templates' names
  const std::vector<EditorItem> entries = ReadEditorItems(text, m_view.m_objects_panel_trans);
  // Clearing goes through the queue like the additions below, so that it also comes before them
  // when another operation is busy.
  m_operations.Run([this] { m_item_temp_list.clear(); });
  // For "1:3,2" this stages three records of the first template and then two of the second, all of
  // static size and with default values.
  for (const EditorItem& entry : entries) AddItems(entry.name, true, Values(entry.num), callback, {});
}

// Previews.

void VirtualList::PreviewIndex(int32_t idx, bool immediate, Action finished, Vector2 offset, float duration) {
  m_operations.Run([=, this] { Preview(idx, immediate, finished, offset, duration); });
}

// The target must be placed before its position can be read, and the start must be read before
// CentreOn moves the view. The window is filled at the target first; a movement then travels there
// from the old middle.
void VirtualList::Preview(int32_t index, bool immediate, const Action& finished, Vector2 offset, float duration) {
  if (m_item_list.empty() || !m_view.EnsureStarted()) return;
  index = m_view_center_idx = Clamped(index);
  GenerateItemsPlace(index);
  const Vector3 start = m_view.ViewMiddle();
  m_view.CentreOn(Vector2(m_item_list[index]->m_position) + offset);
  Settle();
  if (!immediate) return m_operations.Call([&] { m_view.TravelFrom(start, finished, duration); });
  m_view.UpdateScrollBar();
  if (m_traits.reportsImmediatePreview) m_operations.Call(finished);
}

bool VirtualList::PreviewTrans(std::string_view trans_name, bool immediate, Action finished, Vector2 offset) {
  // Inside another operation the search has to wait, and only the present instances can answer.
  const auto isFound = std::make_shared<bool>(std::ranges::any_of(m_instances.Holders(), [&](const ListItemPtr& item) {
    return item->m_trans && item->m_trans->Name() == trans_name;
  }));
  // A waiting operation writes its result after this method has returned, hence the shared flag
  // and the copied name. If it runs at once, the result of the search replaces the first answer.
  m_operations.Run(
      [=, this, name = std::string(trans_name)] { *isFound = SearchAndPreview(name, immediate, finished, offset); });
  return *isFound;
}

bool VirtualList::SearchAndPreview(const std::string& name, bool immediate, const Action& finished, Vector2 offset) {
  constexpr float kDuration = ScrollViewBase::kDurationByDistance;
  if (m_item_list.empty() || !m_view.EnsureStarted()) return false;
  const int32_t home = m_view_center_idx;
  const Vector3 start = m_view.ViewMiddle();
  for (const ListItemPtr& item : m_item_list) {
    // A record out of use may have no instance to compare names with, so the view jumps to it to
    // get one. The empty callback keeps these jumps from being reported.
    if (item->m_status != ItemStatus::Using) Preview(item->m_idx, true, {}, offset, kDuration);
    if (!item->m_trans || item->m_trans->Name() != name) continue;
    // Back to the item where the search began, so that a movement starts there and not where the
    // search ended.
    Preview(home, true, {}, offset, kDuration);
    Preview(item->m_idx, immediate, finished, offset, kDuration);
    return true;
  }
  // The search has scrolled to the end.
  m_view_center_idx = home;
  m_view.SetViewMiddle(start);
  Settle();
  m_view.UpdateScrollBar();
  return false;
}

bool VirtualList::IsPreviewIndex(int32_t idx, Vector2 border) const {
  if (!Has(idx) || !m_view.EnsureStarted()) return false;
  const ListItem& item = *m_item_list[idx];
  if (item.m_status != ItemStatus::Using || !item.m_trans) return false;
  // The border is added to the item instead of the view, which is the same for an overlap: with a
  // border of 20, a row of 100 counts as 120 and is still in view up to 10 units past the edge.
  return RectangleAround(item.m_trans->LocalPosition(), item.m_size + border)
      .Overlaps(RectangleAround(m_view.ViewMiddle(), Vector2(m_view.m_box_collider->Size())));
}

int32_t VirtualList::GetMaxIdxInScreen(Vector2 border) const {
  const Items holders = m_instances.Holders();
  // The first hit from the back is the greatest index only as long as Holders gives the records in
  // ascending order.
  for (const ListItemPtr& item : holders | std::views::reverse) {
    if (IsPreviewIndex(item->m_idx, border)) return item->m_idx;
  }
  return 0;
}

// Settings.

void VirtualList::SetHorizontalAnimValue(float delay, int32_t max_idx) {
  m_animations.horizontalDelay = delay;
  m_animations.maxAnimIdx = max_idx;
}

void VirtualList::SetCameraLeaveStableRectCallback(Engine::Callback<void(int32_t)> callback) {
  m_camera_leave_stable_rect_callback = std::move(callback);
}

void VirtualList::SetPressCallback(ScrollViewBase::PressListener callback) {
  // If the view can't start, the listener is dropped and not kept for later.
  if (m_view.EnsureStarted()) m_view.AddPressListener(std::move(callback));
}

// Only one item is watched at a time, and a new call replaces both index and function. An index
// outside the list is accepted and reported as not in view.
void VirtualList::WatchInView(int32_t idx, Engine::Callback<void(bool)> callback) {
  m_in_view_idx = idx;
  m_in_view_callback = std::move(callback);
}

}  // namespace Legacy
