/*
 * Turns queued sizes into positions inside a fixed area and takes positions back. PackRectangles
 * hands each size to Place, which picks a free area, cuts the free list around the new rectangle
 * and records it; ReturnArea undoes this and merges the free room again. Both change m_freeAreas,
 * whose order is not kept, so an index into it holds only until the next removal and longer work
 * goes by id. The fill total grows and shrinks by the same padded area.
 */
#include "ui/widgets/atlas/RectanglePacker.h"

#include <algorithm>
#include <ranges>

namespace DynamicAtlas {
namespace {

bool SpansHorizontally(const IntegerRectangle& outer, const IntegerRectangle& inner) {
  return outer.x <= inner.x && inner.right() <= outer.right();
}

bool SpansVertically(const IntegerRectangle& outer, const IntegerRectangle& inner) {
  return outer.y <= inner.y && inner.bottom() <= outer.bottom();
}

bool Encloses(const IntegerRectangle& outer, const IntegerRectangle& inner) {
  return SpansHorizontally(outer, inner) && SpansVertically(outer, inner);
}

// A shared edge or corner is enough: an area that ends at x 101 touches one that begins there, if
// they also meet in y.
bool Touches(const IntegerRectangle& a, const IntegerRectangle& b) {
  return a.right() >= b.x && a.x <= b.right() && a.bottom() >= b.y && a.y <= b.bottom();
}

int64_t AreaOf(const IntegerRectangle& rect) {
  return int64_t{rect.width} * rect.height;
}

// The order is lost, but a walk from the back misses nothing, since the entry that moves down has
// already been seen.
void ReplaceByLast(std::vector<IntegerRectangle>& areas, size_t index) {
  areas[index] = areas.back();
  areas.pop_back();
}

}  // namespace

void RectanglePacker::Reset(int32_t width, int32_t height, int32_t padding) {
  m_width = width;
  m_height = height;
  m_padding = std::max(padding, 0);
  m_packedWidth = m_packedHeight = 0;
  m_curFillArea = 0;
  m_insertList.clear();
  m_insertedRectangles.clear();
  m_freeAreas.clear();
  AddFreeArea({0, 0, width, height});
}

float RectanglePacker::GetFillRate() const {
  const int64_t whole = AreaOf({0, 0, m_width, m_height});
  return whole > 0 ? static_cast<float>(m_curFillArea) / static_cast<float>(whole) : 0;
}

int32_t RectanglePacker::PackRectangles(bool sort) {
  // Ascending, because the loop below runs from the back. Only widths count, and of equal ones the
  // last queued goes first.
  if (sort) std::ranges::stable_sort(m_insertList, {}, &SortableSize::width);
  for (const SortableSize& size : m_insertList | std::views::reverse) Place(size);
  m_insertList.clear();
  return RectangleCount();
}

void RectanglePacker::Place(const SortableSize& size) {
  if (size.width < 1 || size.height < 1 || size.width > m_width || size.height > m_height) return;
  const int32_t index = GetFreeAreaIndex(size.width, size.height);
  if (index < 0) return;
  // Copied out before the next call, which removes this area from the list.
  const IntegerRectangle target{m_freeAreas[index].x, m_freeAreas[index].y, size.width, size.height, size.id};
  GenerateNewFreeAreas(target);
  m_insertedRectangles.push_back(target);
  m_curFillArea += AreaOf(WithPadding(target));
  m_packedWidth = std::max(m_packedWidth, target.right());
  m_packedHeight = std::max(m_packedHeight, target.bottom());
}

// The leftmost area that holds the size, or at once one that it fills along the shorter side.
int32_t RectanglePacker::GetFreeAreaIndex(int32_t width, int32_t height) const {
  int32_t best = -1, bestX = m_width + 1;
  for (auto index = static_cast<int32_t>(m_freeAreas.size()) - 1; index >= 0; --index) {
    const IntegerRectangle& area = m_freeAreas[index];
    // Beyond all that was placed there is no neighbour to keep away from.
    const int32_t padding = area.x < m_packedWidth || area.y < m_packedHeight ? m_padding : 0;
    const int32_t neededWidth = width + padding, neededHeight = height + padding;
    // Of areas with the same x, the one nearest the end of the list wins, because it is met first.
    if (area.x >= bestX || neededWidth > area.width || neededHeight > area.height) continue;
    // With a padding of 1, a width of 50 needs 51. An area 51 wide and 200 high is then taken at
    // once, even if another lies further left, unless it ends at the right edge of the whole.
    if (neededWidth == area.width && area.width <= area.height && area.right() < m_width) return index;
    if (neededHeight == area.height && area.height <= area.width) return index;
    best = index;
    bestX = area.x;
  }
  return best;
}

// In an empty 2048 square with a padding of 1, placing 100 x 50 at the origin makes a divider of
// 101 x 51. What stays free is the right piece from x 101, 1947 wide and full height, and the
// bottom piece from y 51, full width and 1997 high. They overlap in the corner.
void RectanglePacker::GenerateNewFreeAreas(const IntegerRectangle& target) {
  const IntegerRectangle divider{target.x, target.y, target.width + m_padding, target.height + m_padding};
  Areas pieces;
  for (size_t index = m_freeAreas.size(); index-- > 0;) {
    const IntegerRectangle& area = m_freeAreas[index];
    // An area that only meets the divider's right or bottom edge is taken too. It comes back whole
    // as a piece, so that the filter can drop smaller pieces inside it.
    if (divider.x >= area.right() || divider.right() < area.x) continue;
    if (divider.y >= area.bottom() || divider.bottom() < area.y) continue;
    GenerateDividedAreas(divider, area, pieces);
    ReplaceByLast(m_freeAreas, index);
  }
  FilterSelfSubAreas(pieces);
  // Added only after the loop, so that new pieces are not cut a second time.
  for (const IntegerRectangle& piece : pieces | std::views::reverse) AddFreeArea(piece);
}

void RectanglePacker::GenerateDividedAreas(const IntegerRectangle& divider, const IntegerRectangle& area,
                                           Areas& results) {
  IntegerRectangle right = area, left = area, bottom = area, top = area;
  right.SetLeft(divider.right());
  left.SetRight(divider.x);
  bottom.SetTop(divider.bottom());
  top.SetBottom(divider.y);
  for (const IntegerRectangle& piece : {right, left, bottom, top}) {
    if (piece.width > 0 && piece.height > 0) results.push_back(piece);
  }
}

void RectanglePacker::FilterSelfSubAreas(Areas& areas) {
  for (size_t index = areas.size(); index-- > 0;) {
    const IntegerRectangle& area = areas[index];
    const auto holdsIt = [&](const IntegerRectangle& other) { return &other != &area && Encloses(other, area); };
    // Of two equal pieces one survives: the later is dropped, and the earlier then has no twin
    // left.
    if (std::ranges::any_of(areas, holdsIt)) ReplaceByLast(areas, index);
  }
}

// The room that a placed rectangle takes.
IntegerRectangle RectanglePacker::WithPadding(IntegerRectangle rect) const {
  // Padding beyond the edge of the whole does not exist, so it is not counted as filled.
  rect.SetRight(std::min(rect.right() + m_padding, m_width));
  rect.SetBottom(std::min(rect.bottom() + m_padding, m_height));
  return rect;
}

int32_t RectanglePacker::AddFreeArea(IntegerRectangle area) {
  area.id = ++m_lastFreeId;
  m_freeAreas.push_back(area);
  return area.id;
}

void RectanglePacker::ReturnArea(IntegerRectangle rect) {
  // The comparison includes the id, so the caller must pass the rectangle just as GetRectangle
  // gave it.
  if (std::erase(m_insertedRectangles, rect) == 0) return;
  rect = WithPadding(rect);
  m_curFillArea -= AreaOf(rect);
  std::vector<int32_t> growing;
  for (const IntegerRectangle& area : m_freeAreas) {
    if (Touches(area, rect)) growing.push_back(area.id);
  }
  // The returned room grows first. Ids are kept instead of indices, because CombineRect erases
  // entries during the loop below.
  growing.insert(growing.begin(), AddFreeArea(rect));
  for (const int32_t id : growing) {
    const auto area = std::ranges::find(m_freeAreas, id, &IntegerRectangle::id);
    if (area == m_freeAreas.end()) continue;  // one that grew before it has swallowed it
    ExpandRect(*area);
    CombineRect(*area);
  }
}

// Lets a free area grow into each other one that lies along a whole side of it.
void RectanglePacker::ExpandRect(IntegerRectangle& area) const {
  // Each step starts from what the last one reached. If 101 x 51 at the origin returns beside the
  // free areas from y 51 and from x 101, it first grows down to 2048, then right to 2048, and
  // CombineRect drops both neighbours.
  for (const IntegerRectangle& other : m_freeAreas) {
    if (other.id == area.id) continue;
    if (Encloses(other, area)) return;
    if (SpansHorizontally(other, area)) {
      if (other.y < area.y && area.y <= other.bottom()) {
        area.SetTop(other.y);
      } else if (other.y <= area.bottom() && area.bottom() < other.bottom()) {
        area.SetBottom(other.bottom());
      }
    } else if (SpansVertically(other, area)) {
      if (other.x < area.x && area.x <= other.right()) {
        area.SetLeft(other.x);
      } else if (other.x <= area.right() && area.right() < other.right()) {
        area.SetRight(other.right());
      }
    }
  }
}

// The area comes by value, because erasing moves the entries of the list that it was read from.
void RectanglePacker::CombineRect(IntegerRectangle area) {
  std::erase_if(m_freeAreas,
                [&](const IntegerRectangle& other) { return other.id != area.id && Encloses(area, other); });
}

}  // namespace DynamicAtlas
