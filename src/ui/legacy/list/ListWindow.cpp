// The part of VirtualList that places records and keeps the window filled.
#include "ui/legacy/list/ListWindow.h"

#include <algorithm>

#include "ui/legacy/list/VirtualList.h"
#include "ui/root/paths/Measures.h"
#include "ui/widgets/older/RenderContainer.h"

namespace Legacy {

using Engine::Rectangle;
using Engine::Vector2;
using Engine::Vector3;

namespace {

// A record without a size, whose template is unknown, lies on the edge of its row. It has to count as inside, or the
// walk over the window would end there.
bool IsInWindow(const ListItem& item, const Rectangle& window) {
  return RectangleAround(item.m_position, item.m_size == Vector2() ? Vector2{1, 1} : item.m_size).Overlaps(window);
}

// Without a spacing the result is empty, not zero, so that the flow falls back to the record's own
// vertical margin.
std::optional<float> BlockSpacingOf(const ListItem& item) {
  float spacing = 0;
  if (item.m_gap_id.empty() || !MVUI::GetBlockSpacingInfo(item.m_gap_id, item.m_gap_id, spacing)) return {};
  return spacing;
}

}  // namespace

// Placement.

void VirtualList::SetVirtualItem(const ListItemPtr& item) {
  if (item->m_status != ItemStatus::UnInit) return;
  if (!m_instances.Acquire(item, m_cur_drag_forward)) {
    // No longer UnInit, so the record isn't measured again. It keeps its size, which is zero
    // unless something has set it, and SetViewRectItem asks for an instance once more when it
    // comes into the window.
    item->m_status = ItemStatus::Reusing;
    return;
  }
  item->m_trans->SetLocalPosition(kParkingPlace);
  item->m_status = ItemStatus::UnValue;
  // Sizes noted earlier for the same index spare the measuring; a zero size counts as not noted.
  if (item->m_idx < std::ssize(reuse_size_item_list) && reuse_size_item_list[item->m_idx].m_size != Vector2()) {
    static_cast<ItemMeasures&>(*item) = reuse_size_item_list[item->m_idx];
  } else {
    Measure(*item);
  }
}

void VirtualList::Measure(ListItem& item) {
  if (!item.m_is_static_size) {
    item.m_trans->SetActive(true);  // hidden widgets take no room
    m_instances.Fill(item);
    // Already filled, so SetViewRectItem can show it without a second call of the callback, as
    // long as it keeps its instance.
    item.m_status = ItemStatus::CanReuse;
  }
  ReadMeasures(item);
}

void VirtualList::ReadMeasures(ListItem& item) {
  if (!item.m_trans) return;
  const auto* container = item.m_trans->Get<RenderContainer>();
  if (!m_view.m_missing.Check(container, m_view, "RenderContainer on an item")) return;
  static_cast<ItemMeasures&>(item) = {container->m_size, container->m_margin, container->m_id};
}

FlowFrame VirtualList::CurrentFrame() const {
  FlowFrame frame{m_view_size, m_view.IsHorizontal(), m_view.m_drag_forward, m_view_size.x, {}};
  if (!frame.isForward) return frame;
  const auto* container =
      (m_traits.flowsInContentPanel ? *m_view.m_objects_panel_trans : m_view.GetNode()).Get<RenderContainer>();
  if (m_view.m_missing.Check(container, m_view, "RenderContainer")) {
    frame.width = container->m_size.x;
    frame.padding = {container->m_padding.x, container->m_padding.y};
  }
  return frame;
}

// Places records up to five past the index, and does nothing when the flow has already come that
// far. In a long forward list, index 20 places everything up to 25; a later request for 18 aims at
// 23 and returns.
void VirtualList::GenerateItemsPlace(int32_t index) {
  if (m_item_list.empty()) return;
  const int32_t target = Clamped(index + (m_view.m_drag_forward ? kLookAhead : -kLookAhead));
  int32_t& extreme = m_generate_place_item_extreme_idx;
  if (Has(extreme) && Turned(target) <= Turned(extreme)) return;
  extreme = target;
  PlaceUpTo(target);
}

// All records that have a place get a new one, as the size of one has changed.
void VirtualList::PlaceAgain() {
  // Dropping the flow makes PlaceUpTo start again from the first record. Those already measured
  // keep their measures, and the flag lets FollowView refill the window.
  m_flow.reset();
  m_hasChanged = true;
  if (Has(m_generate_place_item_extreme_idx)) PlaceUpTo(m_generate_place_item_extreme_idx);
}

void VirtualList::PlaceUpTo(int32_t index) {
  // A flow can't change its frame midway. When the view's size, direction or padding differs, a
  // new flow starts with nothing placed, and the loop below places all records again up to the
  // index.
  if (const FlowFrame frame = CurrentFrame(); !m_flow || m_flow->Frame() != frame) m_flow.emplace(frame);
  while (m_flow->PlacedCount() <= Turned(index)) {
    const ListItemPtr& item = m_item_list[Turned(m_flow->PlacedCount())];
    SetVirtualItem(item);
    item->m_position = m_flow->Place(item->m_size, item->m_margin, BlockSpacingOf(*item));
    if (item->m_trans) item->m_trans->SetLocalPosition(item->m_position);
  }
}

// Estimates the whole content from the records placed so far, assuming that the rest take as much
// room on average. If 25 of 100 records fill a height of 2500, half of it, 1250, is multiplied by
// 4 to 5000. The edge where the flow begins stays fixed, and only the far one moves as more
// records are placed.
Engine::Bounds VirtualList::CalculateItemsBounds() const {
  const int32_t extreme = m_generate_place_item_extreme_idx;
  if (!Has(extreme)) return {};
  const bool isForward = m_view.m_drag_forward;
  const ListItem &first = *m_item_list[isForward ? 0 : extreme],
                 &last = *m_item_list[isForward ? extreme : Count() - 1];
  const float left = first.m_position.x - first.m_size.x / 2 - first.m_margin.x;
  const float right = last.m_position.x + last.m_size.x / 2;
  const float top = first.m_position.y + first.m_size.y / 2;
  const float bottom = last.m_position.y - last.m_size.y / 2 - last.m_margin.y;
  Vector3 half((right - left) / 2, (top - bottom) / 2);
  (m_view.IsHorizontal() ? half.x : half.y) *=
      static_cast<float>(Count()) / static_cast<float>(last.m_idx - first.m_idx + 1);
  return {isForward ? Vector3(left + half.x, top - half.y) : Vector3(right - half.x, bottom + half.y), half};
}

// The window.

// Also places the stable area.
Rectangle VirtualList::CalculateCameraViewRect(bool isFirst) {
  const Vector3 middle = m_view.ViewMiddle();
  Vector2 windowSize = m_view_size, stableSize = m_view_size;
  Vector3 centre = middle;
  if (const bool isHorizontal = m_view.IsHorizontal(); isHorizontal || m_view.m_direction == ScrollDirction::Vertical) {
    const Vector3 ahead = isHorizontal ? Vector3(1, 0) : Vector3(0, -1);
    // The first time there is no motion to go by, so the list's own direction counts. Later the
    // motion since the last middle decides, and standing still counts as backward.
    m_cur_drag_forward = isFirst ? m_view.m_drag_forward : Vector3::Dot(middle - m_view.m_lastMiddle, ahead) > 0;
    // A vertical view 900 high gets a window of 1500 that reaches 450 past the view ahead and 150
    // behind. The stable area runs from the present middle to 300 ahead, so that turning back soon
    // leaves it.
    centre += ahead * (m_cur_drag_forward ? c_view_offset_distance : -c_view_offset_distance);
    (isHorizontal ? windowSize.x : windowSize.y) += c_view_extra_distance;
    (isHorizontal ? stableSize.x : stableSize.y) = c_view_drag_distance;
  }
  m_camera_stable_rect = RectangleAround(centre, stableSize);
  return RectangleAround(centre, windowSize);
}

void VirtualList::SetItemListByCameraPos(bool isFirst) {
  const Rectangle window = CalculateCameraViewRect(isFirst);
  // Records that have left the window are released before the new ones are looked for, as Acquire
  // takes instances only from idle holders.
  for (const ListItemPtr& item : m_instances.Holders()) {
    if (item->m_status == ItemStatus::Using && !IsInWindow(*item, window)) item->m_status = ItemStatus::CanReuse;
  }
  m_view_center_idx = Clamped(m_view_center_idx);
  if (!m_item_list.empty()) UpdateItemsView(window);
  m_instances.HideSpare();
  m_view.m_lastMiddle = m_view.ViewMiddle();
}

void VirtualList::UpdateItemsView(const Rectangle& window) {
  const int32_t centre = m_view_center_idx, last = Count() - 1;
  if (m_item_list[centre]->m_status == ItemStatus::UnInit) GenerateItemsPlace(centre);
  if (IsInWindow(*m_item_list[centre], window)) {
    // Both walks start at the centre and stop at the first record outside, or at the end of the
    // list. If they stop at 6 and 15, the next centre is 10.
    int32_t low = centre, high = centre;
    while (SetViewRectItem(window, low) && low > 0) --low;
    while (SetViewRectItem(window, high) && high < last) ++high;
    m_view_center_idx = (low + high) / 2;
    return;
  }
  // The view has jumped. The search begins at the anchored end, or it would measure every record beyond the window.
  int32_t first = -1, next = 0;
  for (; next <= last; ++next) {
    const bool isShown = SetViewRectItem(window, Turned(next));
    if (isShown && first < 0) first = next;
    if (!isShown && first >= 0) break;
  }
  m_view_center_idx = Clamped((Turned(first) + Turned(next - 1)) / 2);
}

// Shows the record when it lies in the window, and says whether it does.
bool VirtualList::SetViewRectItem(const Rectangle& window, int32_t index) {
  const ListItemPtr& item = m_item_list[index];
  // No test against the window is needed here: SetItemListByCameraPos has already changed the
  // status of the holders that lie outside.
  if (item->m_status == ItemStatus::Using && item->m_trans) return true;
  if (item->m_status == ItemStatus::UnInit) GenerateItemsPlace(index);
  if (!IsInWindow(*item, window)) return false;

  // Read before an instance is acquired, because one that comes from another record or the pool
  // has to be filled with this record's data.
  const bool isFilled = item->m_trans && item->m_status == ItemStatus::CanReuse;
  if (!item->m_trans) {
    item->m_status = ItemStatus::Reusing;
    // Still true, as the place lies in the window; false would end the walk at a record whose
    // template is unknown.
    if (!m_instances.Acquire(item, m_cur_drag_forward)) return true;
    ListInstances::ResetTransform(*item);
  }
  if (item->m_trans) item->m_trans->SetActive(true);
  if (!isFilled) {
    m_instances.Fill(*item);
    if (item->m_trans) item->m_trans->SetLocalPosition(item->m_position);
  }
  item->m_status = ItemStatus::Using;
  return true;
}

// Each round shows more records, and so gives the constraint more of the content to go by.
void VirtualList::Settle() {
  // Ends early once a round moves the middle by no more than about 0.32, the root of 0.1. The
  // limit stops a list whose estimated bounds keep shifting.
  constexpr int kMaxRounds = 10;
  for (int round = 0; round < kMaxRounds; ++round) {
    const Vector3 before = m_view.ViewMiddle();
    SetItemListByCameraPos(false);
    m_view.ImmediateConstrain();
    if ((m_view.ViewMiddle() - before).SquaredLength() <= 0.1f) return;
  }
}

void VirtualList::LateFrame() {
  if (!m_view.EnsureStarted()) return;
  m_operations.Run([this] {
    FollowView();
    if (m_animations.Advance(AnimationStage())) m_view.ConstrainToBounds(false);
  });
  // The callbacks that run in the queue may destroy the view, so it is checked before its own
  // update.
  if (!m_view.IsDestroyed()) m_view.OnUpdate();
}

void VirtualList::FollowView() {
  // The last middle is replaced only after a whole unit or a refill, so slow motion adds up: three
  // steps of 0.4 in one direction count as a move.
  const bool hasMoved = (m_view.ViewMiddle() - m_view.m_lastMiddle).SquaredLength() >= 1;
  // Cleared before the work, so that a change made during it is seen in the next frame.
  const bool hasChanged = std::exchange(m_hasChanged, false);
  m_view.FollowMotion(hasMoved);
  m_instances.KeepHolds();

  const bool hasLeft = !m_camera_stable_rect.Contains(Vector2(m_view.ViewMiddle()));
  if (hasLeft || hasChanged) SetItemListByCameraPos(false);
  if (m_view.IsTravelling()) m_view.ImmediateConstrain();  // the list may have got shorter than its target
  // Comes after the refill, so that the callback gets the new centre index.
  if (hasLeft) m_operations.Call(m_camera_leave_stable_rect_callback, m_view_center_idx);
  if (hasMoved) m_view.m_lastMiddle = m_view.ViewMiddle();
}

}  // namespace Legacy
