// How a list view follows its scroll position: laying out items, giving nodes to those in the window, and scrolling to
// an item that may not be laid out yet.

#include <algorithm>
#include <cmath>

#include "engine/scene/NodeRectangle.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/layout/Sizing.h"
#include "ui/widgets/list/HeldRows.h"
#include "ui/widgets/list/ItemFields.h"
#include "ui/widgets/list/MVUIListView.h"

using Engine::Axis;
using Engine::Node;
using Engine::Rectangle;
using Engine::Vector2;
using Widgets::Along;
using Widgets::Times;
using Widgets::With;

namespace {

constexpr float UPDATE_DISTANCE_THRESHOLD = 2;
// Each distance is a ratio of the average row, and has a minimum.
constexpr float PRELOAD_SIZE_RATIO = 0.8f, MIN_PRELOAD_SIZE = 100;
constexpr float FORWARD_SAFE_DIS_RATIO = 0.64f, MIN_FORWARD_SAFE_DIS = 80;
constexpr float BACKUP_SIZE_RATIO = 0.25f, MIN_BACKUP_SIZE = 60;
constexpr float BACKWARD_SAFE_DIS_RATIO = 0.15f, MIN_BACKWARD_SAFE_DIS = 40;

}  // namespace

// The window

Axis MVUIListView::WindowAxis() const {
  return direction == Direction::Vertical ? Axis::Vertical : Axis::Horizontal;
}

Rectangle MVUIListView::WindowAt(float start, Vector2 viewSize) const {
  const Vector2 corner = With(WindowAxis(), start);
  const Vector2 size = viewSize + With(WindowAxis(), m_distances.preloadSize + m_distances.backupSize);
  return {corner.x, corner.y, size.x, size.y};
}

void MVUIListView::CalculateCacheDis() {
  const float average = m_layout->GetAvgItemViewRange(m_itemList);
  m_distances = {std::max(PRELOAD_SIZE_RATIO * average, MIN_PRELOAD_SIZE),
                 std::max(FORWARD_SAFE_DIS_RATIO * average, MIN_FORWARD_SAFE_DIS),
                 std::max(BACKUP_SIZE_RATIO * average, MIN_BACKUP_SIZE),
                 std::max(BACKWARD_SAFE_DIS_RATIO * average, MIN_BACKWARD_SAFE_DIS)};
}

void MVUIListView::FollowScroll() {
  const Vector2 way = ContentPosition() - m_lastScrollPos;
  const bool hasMoved = std::max(std::abs(way.x), std::abs(way.y)) > UPDATE_DISTANCE_THRESHOLD;
  if (m_layout && (hasMoved || WindowViewSize() != m_lastViewSize)) UpdateViewRect(false);
}

Vector2 MVUIListView::WindowViewSize() const {
  Vector2 size = ViewPortSize();
  if (AutoShrinkWidth) size.x = std::max(size.x, originSize.x);
  if (AutoShrinkHeight) size.y = std::max(size.y, originSize.y);
  return size;
}

void MVUIListView::UpdateViewRect(bool forceUpdate) {
  EnsureLayout();
  for (const ListItem& item : m_nodes.FindHeld()) Widgets::KeepHold(*item->trans);
  m_lastScrollPos = ContentPosition();
  const Vector2 viewSize = WindowViewSize();
  const bool isResized = viewSize != std::exchange(m_lastViewSize, viewSize);
  const float offset = ClampOffset(Along(WindowAxis(), GetScrollPos()), viewSize);
  const bool isForward = offset >= std::exchange(m_lastViewPortOffset, offset);
  if (!forceUpdate && !isResized && m_curSafeArea.x < offset && offset < m_curSafeArea.y) return;

  const CacheDistances& d = m_distances;
  m_curSafeArea = isForward ? Vector2{offset - d.backwardSafeDis, offset + d.forwardSafeDis}
                            : Vector2{offset - d.forwardSafeDis, offset + d.backwardSafeDis};
  const Rectangle window = WindowAt(offset - (isForward ? d.backupSize : d.preloadSize), viewSize);
  ReleaseOutside(window);
  const auto inView =
      std::ranges::find_if(m_nodes.Shown(), [&](const auto& item) { return item->viewRange.y > offset; });
  const ListItem top = inView == m_nodes.Shown().end() ? nullptr : *inView;
  const float place = top ? top->viewRange.x : 0;
  if (Fill(window) || forceUpdate) {
    SetPanelSize();
    CalculateCacheDis();
    FollowPreviewed();
  }
  if (top && top->viewRange.x != place && !IsAutoScrolling()) ScrollAlongWithItems(top->viewRange.x - place);
  SettleHeldRows();

  // Of a list that has become so short nothing would be seen until it has sprung back.
  const bool isPastEnd = Along(WindowAxis(), GetScrollPos()) > Along(WindowAxis(), ContentSize());
  if (!forceUpdate || !isPastEnd || IsAutoScrolling()) return;
  SetContentPosition(GetClampContentPos(ContentPosition()));
  UpdateViewRect(false);
}

// Items before the view are larger or smaller than they had been: what is seen stays where it is.
void MVUIListView::ScrollAlongWithItems(float by) {
  SetContentPosition(ContentPosition() + Times(With(WindowAxis(), by), ScrollSigns()));
  m_lastScrollPos = ContentPosition();
  m_lastViewPortOffset += by;
  UpdateViewRect(false);  // the items between them and the window's start may fill all of it
}

float MVUIListView::ClampOffset(float scrolled, Vector2 viewSize) {
  const Axis axis = WindowAxis();
  const float length = axis == Axis::Vertical ? ViewPortHeight() : viewSize.x;
  const auto limit = [&] { return std::max(Along(axis, ContentSize()) - length, length); };
  // A fast drag or a jump can pass the end of what is laid out, which is not the end of the list.
  if (scrolled > limit()) VirtualLayoutToRect(WindowAt(scrolled - m_distances.backupSize, viewSize));
  return scrolled > 0 ? std::min(scrolled, limit()) : 0;
}

void MVUIListView::ReleaseOutside(const Rectangle& window) {
  for (size_t i = 0; i < m_nodes.Shown().size();) {
    const ListItem& item = m_nodes.Shown()[i];
    if (item->rect.Overlaps(window) || item->IsAnimating()) {
      ++i;
    } else {
      m_nodes.CacheItem(item, item->displayIndex);
    }
  }
}

// Returns whether it has laid out further items.
bool MVUIListView::Fill(const Rectangle& window) {
  bool isInside = false, hasGrown = false;
  const int32_t lastPlaced = m_calculatedItemIdx;
  for (int32_t i = std::min(m_layout->GetFirstIdxForGen(window, m_itemList), m_calculatedItemIdx + 1); i < Count();
       ++i) {
    hasGrown |= OnLayoutItem(i);
    const ListItem& item = m_itemList[i];
    const bool isBefore = !isInside && m_layout->IsItemBeforeRect(window, i, *item);
    if (isBefore || m_layout->CheckVisibleItemEnd(window, i, *item)) {
      if (!item->IsAnimating()) m_nodes.CacheItem(item, i);
      if (isBefore) continue;
      break;
    }
    isInside = true;
    if (!SetItemValue(i, false)) continue;
    if (!item->hasUpdateLayout) UpdateItemLayout(*item);
    if (std::exchange(item->mayHaveGrown, false) && HasOtherSize(*item)) PlaceFrom(i);
    m_nodes.Show(item, i);
  }
  if (m_calculatedItemIdx >= lastPlaced) return hasGrown;
  // An item was not as large as it had been, and all behind it have moved.
  m_nodes.ReturnShownAfter(m_calculatedItemIdx);
  m_nodes.ReturnParkedAfter(m_calculatedItemIdx);
  VirtualLayoutToIndex(lastPlaced);
  return true;
}

bool MVUIListView::HasOtherSize(const MVUIListViewItem& item) const {
  return item.isMeasured && item.trans->Rect()->Size() != item.rect.Size();
}

void MVUIListView::PlaceFrom(int32_t idx) {
  m_itemList[idx]->isMeasured = false;
  m_calculatedItemIdx = m_layout->SetDirtyFrom(idx, m_itemList);
  OnLayoutItem(idx);
}

// Gives those that have lost their place another one, also outside the window, or ends the hold when their item has
// gone.
void MVUIListView::SettleHeldRows() {
  constexpr Vector2 kOutOfSight{100'000, 100'000};
  for (const ListItem& item : m_nodes.TakeHeld()) {
    if (!item->trans) continue;
    const auto place = std::ranges::find(m_itemList, item);
    if (place == m_itemList.end()) {
      m_operations.Call([&] { Widgets::EndHold(*item->trans); });
      m_nodes.ReturnItemTrans(item);
      continue;
    }
    if (item->isShown) continue;
    const auto idx = static_cast<int32_t>(place - m_itemList.begin());
    if (idx > m_calculatedItemIdx) item->trans->Rect()->SetAnchoredPosition(kOutOfSight);
    if (SetItemValue(idx, true)) m_nodes.CacheItem(item, idx);
  }
}

Widgets::ListedItems MVUIListView::Listed(const ListItems& items) {
  return {static_cast<int32_t>(items.size()), [&items](int32_t index) { return items[index]->Listed(); }};
}

Widgets::HeldRows MVUIListView::HandOverHeld(const ListItems& before, const ListItems& now) {
  return {Listed(before), Listed(now), m_operations,
          [&](int32_t from, int32_t to) { m_nodes.HandOver(before[from], now[to]); }};
}

void MVUIListView::Settle(const Widgets::HeldRows& heldRows) {
  const auto refill = [this](int32_t idx) {
    const ListItem& item = m_itemList[idx];
    item->hasSetItem = false;
    if (SetItemValue(idx, true) && !item->isShown) m_nodes.CacheItem(item, idx);
  };
  heldRows.Settle(Listed(m_itemList), refill, m_operations);
}

void MVUIListView::SetPanelSize() {
  content->Rect()->SetSizeDelta(m_layout->GetTotalSize());
  UpdateAutoScroll();
}

// Items

// Gives the item a node that shows its data. False when it has none after all.
bool MVUIListView::SetItemValue(int32_t idx, bool updateLayout) {
  const ListItem& item = m_itemList[idx];
  if (!m_nodes.GetItemTrans(item, idx)) return false;
  if (item->hasSetItem) return true;
  m_operations.Call(item->onSetItem, item->trans.Get(), item->data, idx);
  if (!item->trans) return false;
  item->hasSetItem = item->mayHaveGrown = true;
  item->hasUpdateLayout = false;
  if (updateLayout && !item->isStaticSize) UpdateItemLayout(*item);
  AddMaskGraphic(*item->trans);
  return true;
}

void MVUIListView::UpdateItemLayout(MVUIListViewItem& item) {
  if (MVUILayout* layout = item.trans->Get<MVUILayout>()) {
    layout->UpdateView();
  } else {
    Widgets::SizeHiddenLabels(*item.trans);
  }
  item.hasUpdateLayout = true;
}

bool MVUIListView::OnLayoutItem(int32_t idx) {
  if (m_calculatedItemIdx >= idx) return false;
  MVUIListViewItem& item = *m_itemList[idx];
  if (!item.isStaticSize && !item.isMeasured) SetItemValue(idx, true);
  const Node* model = item.trans ? item.trans.Get() : m_nodes.TemplateOf(*item.kind);
  if (!item.isMeasured) {
    item.rect = model ? model->Rect()->Rect() : Rectangle();
    item.mayHaveGrown = false;
  }
  item.isMeasured = !item.isStaticSize && model;
  item.margin = item.kind->margin;
  m_layout->OnLayout(idx, item);
  item.pos = GetItemPos(item, model ? model->Rect()->Pivot() : Vector2());
  if (item.IsAnimating()) StopAnim(item);  // on its way to the old place
  if (item.trans) item.trans->Rect()->SetAnchoredPosition(item.pos);
  m_calculatedItemIdx = idx;
  return true;
}

// The pivot's y counts as if from the top, which is right for centred items; templates are made for that.
Vector2 MVUIListView::GetItemPos(const MVUIListViewItem& item, Vector2 pivot) const {
  return Times(item.rect.Min() + Times(item.rect.Size(), pivot), -ScrollSigns());
}

void MVUIListView::SetDirtyLayoutFrom(int32_t dirtyIndex, bool updateLayoutManager) {
  if (updateLayoutManager) EnsureLayout();
  m_calculatedItemIdx = updateLayoutManager ? m_layout->SetDirtyFrom(dirtyIndex, m_itemList) : dirtyIndex - 1;
  m_nodes.ReturnShownAfter(m_calculatedItemIdx);
  m_nodes.ReturnParkedAfter(m_calculatedItemIdx);
}

// Items that a refresh leaves in the list are taken to be as large as they were, until they come into view. Most keep
// their order, so each is looked for behind the one before. Those that say nothing but their place are taken to be like
// the one that was there. Only new items have to be filled to be measured.
void MVUIListView::KeepSizes(const ListItems& previous) {
  constexpr size_t kReach = 20;
  size_t next = 0;
  const auto find = [&](MVUIListViewItem& item, size_t place) -> const MVUIListViewItem* {
    for (size_t i = next; i < std::min(next + kReach, previous.size()); ++i) {
      if (!IsSameItem(previous[i]->Listed(), item.Listed())) continue;
      next = i + 1;
      return previous[i].get();
    }
    const bool hasLike = place < previous.size() && Widgets::IsMadeAnew(item.data);
    return hasLike && previous[place]->kind == item.kind ? previous[place].get() : nullptr;
  };
  for (size_t place = 0; place < m_itemList.size(); ++place) {
    MVUIListViewItem& item = *m_itemList[place];
    const MVUIListViewItem* before = item.isStaticSize ? nullptr : find(item, place);
    if (!before || !before->isMeasured) continue;
    item.isMeasured = true;
    item.rect = before->rect;
  }
}

void MVUIListView::VirtualLayoutToIndex(int32_t idx) {
  if (m_calculatedItemIdx >= idx) return;
  for (int32_t i = m_calculatedItemIdx + 1; i <= idx; ++i) {
    OnLayoutItem(i);
    if (m_itemList[i]->trans) m_nodes.CacheItem(m_itemList[i], i);
  }
  SetPanelSize();
}

void MVUIListView::VirtualLayoutToRect(const Rectangle& rect) {
  if (m_calculatedItemIdx + 1 >= Count()) return;
  for (int32_t i = m_calculatedItemIdx + 1; i < Count(); ++i) {
    OnLayoutItem(i);
    if (m_itemList[i]->trans) m_nodes.CacheItem(m_itemList[i], i);
    if (m_layout->CheckVisibleItemEnd(rect, i, *m_itemList[i])) break;
  }
  SetPanelSize();
}

// Scrolling to items

void MVUIListView::PreviewIndex(int32_t idx, bool immediate, Action onFinish, Vector2 offset, float duration) {
  RequireFinite(offset);
  Operate([=, this] { Preview(idx, immediate, onFinish, offset, duration); });
}

void MVUIListView::Preview(int32_t idx, bool immediate, const Action& onFinish, Vector2 offset, float duration) {
  if (m_itemList.empty()) return;
  StopMovement();
  StopAutoScroll();
  EnsureLayout();
  m_previewed = m_itemList[std::clamp(idx, 0, Count() - 1)];
  m_previewOffset = offset;
  if (immediate) {
    ShowPreviewed();
    return m_operations.Call(onFinish);
  }
  const auto arrive = [=, this] {
    Operate([this] { ShowPreviewed(); });
    if (!IsDestroyed()) onFinish();
  };
  m_previewTarget = PreviewPosition();
  AutoScrollToPos(m_previewTarget, {this, arrive}, duration, true);
}

bool MVUIListView::IsPreviewedListed() const {
  return std::ranges::find(m_itemList, m_previewed) != m_itemList.end();
}

void MVUIListView::ShowPreviewed() {
  // Items that come into view may be larger or smaller than they had been.
  constexpr int32_t kMaxSteps = 10;
  for (int32_t step = 0; step < kMaxSteps && IsPreviewedListed(); ++step) {
    const Vector2 position = PreviewPosition();
    if (step > 0 && position == ContentPosition()) return;
    SetContentPosition(position);
    FollowScroll();
  }
}

// Where the content has to be for the previewed item.
Vector2 MVUIListView::PreviewPosition() {
  const auto idx = static_cast<int32_t>(std::ranges::find(m_itemList, m_previewed) - m_itemList.begin());
  VirtualLayoutToIndex(idx);
  if (m_distances.preloadSize <= 0) CalculateCacheDis();
  const Axis axis = WindowAxis();
  const float target =
      Along(axis, m_previewed->rect.Centre() - ViewPortSize() / 2 - Times(m_previewOffset, ScrollSigns()));
  VirtualLayoutToRect(WindowAt(std::max(target, 0.0f) - m_distances.backupSize, ViewPortSize()));
  return GetClampContentPos(Times(With(axis, target), ScrollSigns()));
}

// Items were placed anew during an animated preview.
void MVUIListView::FollowPreviewed() {
  if (!IsAutoScrolling() || AutoScrollTarget() != m_previewTarget) return;
  if (!IsPreviewedListed()) return;
  m_previewTarget = PreviewPosition();
  if (m_previewTarget != AutoScrollTarget()) RedirectAutoScroll(m_previewTarget);
}

// The list was refreshed during an animated preview, which goes on to the same item.
void MVUIListView::KeepPreviewed(const ListItems& previous) {
  const auto place = std::ranges::find(previous, m_previewed);
  if (!IsAutoScrolling() || place == previous.end()) return;
  const auto index = static_cast<int32_t>(place - previous.begin());
  int32_t next = Widgets::FindAgain(index, Listed(previous), Listed(m_itemList));
  if (next == Widgets::kIsUnnamed) next = index;
  m_previewed = HasIndex(next) ? m_itemList[next] : nullptr;
}

// Items were changed or removed during an animated preview: it ends where the list now does, and rows stay in view.
void MVUIListView::RedirectPreview() {
  if (!IsAutoScrolling()) return;
  const float target = Along(WindowAxis(), Times(AutoScrollTarget(), ScrollSigns()));
  VirtualLayoutToRect(WindowAt(std::max(target, 0.0f) - m_distances.backupSize, ViewPortSize()));
  KeepAutoScrollInRange();
  UpdateViewRect(false);
}

bool MVUIListView::PreviewTrans(std::string_view transName, bool immediate, Action onFinished, Vector2 offset) {
  RequireFinite(offset);
  const auto hasName = [&](const ListItem& item) { return item->trans && item->trans->Name() == transName; };
  const auto isFound = std::make_shared<bool>(m_operations.IsBusy() && std::ranges::any_of(m_nodes.Shown(), hasName));
  Operate([=, this, name = std::string(transName)] {
    const int32_t idx = FindItemNamed(name);
    *isFound = idx >= 0;
    if (*isFound) Preview(idx, immediate, onFinished, offset, -1);
  });
  return *isFound;
}

bool MVUIListView::PreviewTrans(Node* targetTrans, bool immediate, Action onFinished, Vector2 offset) {
  return targetTrans && PreviewTrans(targetTrans->Name(), immediate, std::move(onFinished), offset);
}

bool MVUIListView::PreviewTrans(std::string_view transName, bool immediate, Action onFinished, float offset) {
  return PreviewTrans(transName, immediate, std::move(onFinished), Vector2{offset, offset});
}

bool MVUIListView::PreviewTrans(Node* targetTrans, bool immediate, Action onFinished, float offset) {
  return PreviewTrans(targetTrans, immediate, std::move(onFinished), Vector2{offset, offset});
}

// Callbacks name the nodes, so only a filled node tells whether its item is meant. -1 when none is.
int32_t MVUIListView::FindItemNamed(std::string_view name) {
  if (m_itemList.empty()) return -1;
  EnsureLayout();
  bool hasGrown = false;
  int32_t found = -1;
  for (int32_t i = 0; i < Count() && found < 0; ++i) {
    hasGrown |= OnLayoutItem(i);
    const ListItem& item = m_itemList[i];
    if (!SetItemValue(i, true)) continue;
    if (item->trans->Name() == name) found = i;
    if (!item->isShown) m_nodes.CacheItem(item, i);
  }
  if (hasGrown) SetPanelSize();
  return found;
}

void MVUIListView::ScrollTo(Vector2 pos) {
  RequireFinite(pos);
  Operate([=, this] {
    StopMovement();
    StopAutoScroll();
    EnsureLayout();
    const float start = std::max(Along(WindowAxis(), pos - ViewPortSize() / 2), 0.0f);
    VirtualLayoutToRect(WindowAt(start - m_distances.backupSize, ViewPortSize()));
    SetContentPosition(Times(pos, ScrollSigns()));
    UpdateViewRect(false);
  });
}

bool MVUIListView::IsPreviewIndex(int32_t idx, Vector2 border) const {
  if (!HasIndex(idx) || idx > m_calculatedItemIdx || !m_itemList[idx]->trans) return false;
  return m_itemList[idx]->rect.Overlaps(
      Rectangle::FromMinMax(GetScrollPos(), GetScrollPos() + ViewPortSize() + border));
}

void MVUIListView::SetDragInViewCallback(int32_t idx, Engine::Callback<void(bool)> callback) {
  m_dragInViewItemIndex = idx;
  m_onDragInView = std::move(callback);
}

void MVUIListView::Dragged(Engine::PointerEvent& event) {
  MVUIScrollView::Dragged(event);
  if (!IsDestroyed()) m_onDragInView(IsPreviewIndex(m_dragInViewItemIndex));
}

void MVUIListView::SetSize(Vector2 size) {
  RequireFinite(size);
  Operate([=, this] {
    if (ViewPortSize() == size) return;
    GetNode().MakeRect().SetSizeDelta(size);
    originSize = size;
    if (m_layout) UpdateViewRect(false);
  });
}
