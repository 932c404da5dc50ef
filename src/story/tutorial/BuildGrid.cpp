/*
 * Keeps a grid of building cells as one flat vector, row by row, beside a list of who holds which
 * footprint. Hold and Release change both together, while MarkAllFree and MarkCovered write to the
 * cells alone. The searches for a place read just the cells, through CanBuild, and CellsOf clips
 * footprints to the grid for readers and writers alike.
 */
#include "story/tutorial/BuildGrid.h"

#include <algorithm>
#include <ranges>

#include "engine/values/Numbers.h"

namespace Story {

// The halves are whole numbers: size 2 around 4 starts at 4 - 1 = 3 and covers cells 3 and 4.
Footprint Footprint::Around(Engine::Vector2 centre, int32_t xSize, int32_t ySize) {
  return {Engine::ToInteger(centre.x - static_cast<float>(xSize / 2)),
          Engine::ToInteger(centre.y - static_cast<float>(ySize / 2)), xSize, ySize};
}

void BuildGrid::Resize(int32_t width, int32_t height) {
  m_width = width;
  m_height = height;
  // Comes after the new sizes, because MarkAllFree takes the vector's length from them.
  Clear();
}

void BuildGrid::Clear() {
  m_holdings.clear();
  MarkAllFree();
}

std::optional<CellType> BuildGrid::At(int32_t x, int32_t y) const {
  // The index alone would not reveal a wrong x: at width 10, (10, 0) would read cell 10, which is
  // (0, 1).
  if (x < 0 || x >= m_width || y < 0 || y >= m_height) return std::nullopt;
  return At(x + y * m_width);
}

std::vector<int32_t> BuildGrid::CellsOf(const Footprint& footprint) const {
  // Added in 64 bits, so that a far-off footprint can't overflow. One with x = -1 and width 3
  // keeps the columns 0 and 1.
  const int64_t endX = std::min<int64_t>(int64_t{footprint.x} + footprint.width, m_width);
  const int64_t endY = std::min<int64_t>(int64_t{footprint.y} + footprint.height, m_height);
  std::vector<int32_t> cells;
  for (int32_t y = std::max(footprint.y, 0); y < endY; ++y) {
    for (int32_t x = std::max(footprint.x, 0); x < endX; ++x) cells.push_back(x + y * m_width);
  }
  return cells;
}

bool BuildGrid::CanBuild(const Footprint& footprint) const {
  if (footprint.width < 1 || footprint.height < 1) return true;
  const auto isFree = [this](int32_t cell) { return At(cell) != CellType::CantBuild; };
  // Clipped cells are missing from the count, so a footprint that reaches outside fails: a 2 by 2
  // one at x = -1 inside the rows has 2 cells of 4.
  return std::ranges::count_if(CellsOf(footprint), isFree) == int64_t{footprint.width} * footprint.height;
}

std::optional<Footprint> BuildGrid::FindFreeNear(const Footprint& footprint) const {
  if (CanBuild(footprint)) return footprint;
  std::optional<Footprint> nearest;
  int64_t least = 0;
  for (int32_t cell = 0; cell < CellCount(); ++cell) {
    const Footprint place{cell % m_width, cell / m_width, footprint.width, footprint.height};
    const int64_t x = int64_t{place.x} - footprint.x, y = int64_t{place.y} - footprint.y, distance = x * x + y * y;
    // Compares squared distances between corners. On a tie the lower index stays, so (5, 4) beats
    // (4, 5) for a request at (5, 5).
    if ((nearest && distance >= least) || !CanBuild(place)) continue;
    nearest = place;
    least = distance;
  }
  return nearest;
}

bool BuildGrid::HasRoomFor(const Footprint& footprint) const {
  const auto isFree = [&](int32_t cell) {
    return CanBuild({cell % m_width, cell / m_width, footprint.width, footprint.height});
  };
  return std::ranges::any_of(std::views::iota(0, CellCount()), isFree);
}

void BuildGrid::Hold(int32_t holder, const Footprint& footprint) {
  m_holdings.push_back({holder, footprint});
  Fill(footprint, CellType::CantBuild);
}

void BuildGrid::Release(int32_t holder) {
  // A holder without an entry must not touch any cell.
  if (std::ranges::find(m_holdings, holder, &Holding::holder) == m_holdings.end()) return;
  for (const Holding& holding : m_holdings) {
    if (holding.holder == holder) Fill(holding.footprint, CellType::CanBuild);
  }
  Forget(holder);
  // Footprints may overlap, so the freed cells can belong to somebody else, too. The holder is
  // forgotten before this, or its own cells would be taken again.
  for (const Holding& other : m_holdings) Fill(other.footprint, CellType::CantBuild);
}

void BuildGrid::Forget(int32_t holder) {
  std::erase_if(m_holdings, [&](const Holding& holding) { return holding.holder == holder; });
}

void BuildGrid::MarkAllFree() {
  m_cells.assign(CellCount(), CellType::CanBuild);
}

void BuildGrid::MarkCovered(const Footprint& footprint) {
  for (const int32_t cell : CellsOf(footprint)) {
    m_cells[cell] = m_cells[cell] == CellType::CantBuild ? CellType::Invalid : CellType::CantBuild;
  }
}

void BuildGrid::Fill(const Footprint& footprint, CellType type) {
  for (const int32_t cell : CellsOf(footprint)) m_cells[cell] = type;
}

}  // namespace Story
