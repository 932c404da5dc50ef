/*
 * Computes the rectangles of list items, either in rows that wrap downwards or in one row to the
 * right. InitLayout comes first, since placing needs the panel size and padding. OnLayout then
 * advances a running end point item by item, and SetDirtyFrom restores that point from the last
 * item kept. Window queries search the placed items or rows, whose offsets ascend.
 */
#include "ui/widgets/list/ListViewLayouts.h"

#include <algorithm>
#include <span>

#include "ui/widgets/layout/Axes.h"

using Engine::Rectangle;
using Engine::Vector2;
using Widgets::Along;
using Widgets::ListItems;

void IListViewLayout::InitLayout(Vector2 panelSize, const RectVector& padding) {
  m_panelSize = panelSize;
  m_padding = padding;
  m_calculatedIdx = -1;
  ClearMaxWidth(0);
  // Comes last, because the start point is taken from the new padding.
  Restart();
}

void IListViewLayout::OnLayout(int32_t idx, MVUIListViewItem& item) {
  if (m_calculatedIdx >= idx) return;
  SetMaxWidth(idx, Place(idx, item));
  m_calculatedIdx = idx;
}

int32_t IListViewLayout::SetDirtyFrom(int32_t idx, const ListItems& itemList) {
  const int32_t count = std::clamp(idx, 0, static_cast<int32_t>(itemList.size()));
  // Nothing from this index on has been placed, so there is nothing to take back.
  if (m_calculatedIdx < count) return m_calculatedIdx;
  ClearMaxWidth(count);
  if (count == 0) {
    Restart();
  } else {
    Rewind(count, itemList);
  }
  // With items 0 to 9 placed, an idx of 4 keeps 0 to 3 and returns 3.
  return m_calculatedIdx = count - 1;
}

bool IListViewLayout::IsItemBeforeRect(const Rectangle& viewRect, int32_t idx, const MVUIListViewItem& item) const {
  // An item that is not placed may still carry an old range, so it counts as neither before nor
  // behind the window.
  return idx <= m_calculatedIdx && item.viewRange.y < Along(ScrollAxis(), viewRect.Min());
}

bool IListViewLayout::CheckVisibleItemEnd(const Rectangle& viewRect, int32_t idx, const MVUIListViewItem& item) const {
  return idx <= m_calculatedIdx && item.viewRange.x > Along(ScrollAxis(), viewRect.Max());
}

float IListViewLayout::GetAvgItemViewRange(const ListItems& itemList) const {
  const int32_t placed = PlacedCount(itemList);
  // Three rows that end at 300 give 100; the padding before the first row is included.
  return placed > 0 ? itemList[placed - 1]->viewRange.y / static_cast<float>(RowCount()) : 0;
}

int32_t IListViewLayout::PlacedCount(const ListItems& itemList) const {
  return std::min(m_calculatedIdx + 1, static_cast<int32_t>(itemList.size()));
}

void IListViewLayout::SetMaxWidth(int32_t idx, float value) {
  // Storing only growth lets an earlier maximum come back: widths 100, 80, 150 leave entries for
  // items 0 and 2, and clearing from 2 gives 100 again.
  if (value > MaxWidth()) m_maxWidthList.push_back({idx, value});
}

void IListViewLayout::ClearMaxWidth(int32_t fromIdx) {
  while (!m_maxWidthList.empty() && m_maxWidthList.back().fromIdx >= fromIdx) m_maxWidthList.pop_back();
}

// Rows

void ListViewFlowLayout::Restart() {
  m_lines.clear();
  m_curRowEnd = {m_padding.left, m_padding.top};
}

float ListViewFlowLayout::Place(int32_t idx, MVUIListViewItem& item) {
  // The limit is wider than the panel by both paddings, and existing screens are made for that.
  const bool isFull =
      item.rect.width + item.margin.x + m_curRowEnd.x > m_panelSize.x + m_padding.left + m_padding.right;
  // The column limit goes by the item's index, not by the row's length. With a limit of 3, item 3
  // starts a row even if item 2 has just wrapped.
  if (m_lines.empty() || isFull || (maxColumn > 0 && idx % maxColumn == 0)) {
    m_lines.push_back({idx, m_curRowEnd.y});
    m_curRowEnd.x = m_padding.left;
  }
  const float rowTop = m_lines.back().offset;
  item.rect.x = m_curRowEnd.x + item.margin.x;
  item.rect.y = rowTop + item.margin.y;
  m_curRowEnd = {item.rect.Max().x, std::max(m_curRowEnd.y, item.rect.Max().y)};
  // The bottom is the row's lowest so far: items 40 and 60 high, without margins, in a row at 0
  // get {0, 40} and {0, 60}.
  item.viewRange = {rowTop, m_curRowEnd.y};
  return m_curRowEnd.x + m_padding.right;
}

void ListViewFlowLayout::Rewind(int32_t count, const ListItems& itemList) {
  // Keeps the row that the last remaining item is in: of rows starting at 0, 3 and 6, a count of 4
  // drops only the last.
  m_lines.erase(std::ranges::lower_bound(m_lines, count, {}, &LineBreakInfo::startItemIdx), m_lines.end());
  const MVUIListViewItem& last = *itemList[count - 1];
  m_curRowEnd = {last.rect.Max().x, last.viewRange.y};
}

Vector2 ListViewFlowLayout::GetTotalSize() const {
  return {m_panelSize.x, std::abs(m_curRowEnd.y) + m_padding.bottom};
}

int32_t ListViewFlowLayout::GetFirstIdxForGen(const Rectangle& viewRect, const ListItems&) const {
  const auto after = std::ranges::upper_bound(m_lines, viewRect.y, {}, &LineBreakInfo::offset);
  // Takes the last row whose top is not below the window's: with tops 0, 100 and 200, a window at
  // 150 starts with the row at 100.
  return after == m_lines.begin() ? 0 : std::prev(after)->startItemIdx;
}

// One row

float ListViewHorizontalLayout::Place(int32_t, MVUIListViewItem& item) {
  item.rect.x = m_curEndPoint + item.margin.x;
  item.rect.y = m_padding.top + item.margin.y;
  m_curEndPoint = item.rect.Max().x;
  item.viewRange = {item.rect.x, m_curEndPoint};
  return m_curEndPoint;
}

void ListViewHorizontalLayout::Rewind(int32_t count, const ListItems& itemList) {
  m_curEndPoint = itemList[count - 1]->rect.Max().x;
}

int32_t ListViewHorizontalLayout::GetFirstIdxForGen(const Rectangle& viewRect, const ListItems& itemList) const {
  // Behind the placed items the x values may be old, which would break the sorted order that the
  // search needs.
  const std::span placed(itemList.data(), PlacedCount(itemList));
  const auto after = std::ranges::upper_bound(placed, viewRect.x, {}, [](const auto& item) { return item->rect.x; });
  // One step back, as the item before may reach into the window: with items at 0, 100 and 200, a
  // window at 150 gives index 1.
  return std::max(static_cast<int32_t>(after - placed.begin()) - 1, 0);
}
