#pragma once

#include <optional>
#include <span>

#include "city/paths/FlagGrid.h"
#include "engine/values/IntRectangle.h"

namespace City {

struct WanderRequest {
  Cell start;
  int32_t budget = 0;  // cells that are taken before the search ends
  Engine::IntRectangle area;
  bool usesDiagonals = true;
  bool escapes = true;  // until it has found a free cell, it spreads through the others along the axes
};

// Finds somewhere to stroll: it spreads breadth first from the start, and the route leads to the cell that it takes
// last. Cells are marked with the stamp of the search, so nothing is cleared between two searches.
class WanderSearch {
 public:
  explicit WanderSearch(const FlagGrid& grid) : m_grid(grid), m_stamps(grid.CellCount()) {}

  // For a cell that the grid's description left out.
  void MarkUnlisted(Cell cell) { m_stamps[m_grid.IndexOf(cell)] = kUnlisted; }

  // Nothing when the search meets an unlisted cell or leaves the grid.
  std::optional<CellRoute> Run(const WanderRequest& request);

 private:
  static constexpr uint32_t kUnlisted = UINT32_MAX;

  struct Visit {
    Cell cell;
    int32_t parent;  // index in the queue
  };

  void Begin();
  bool IsListed(Cell cell) const { return m_grid.Contains(cell) && m_stamps[m_grid.IndexOf(cell)] != kUnlisted; }
  void Enqueue(Cell cell, int32_t parent);
  // False when it meets a cell that isn't listed.
  bool Spread(int32_t from, std::span<const Cell> steps, const Engine::IntRectangle& area, bool crossesWalls);

  const FlagGrid& m_grid;
  std::vector<uint32_t> m_stamps;
  uint32_t m_stamp = 0;
  std::vector<Visit> m_queue;
};

}  // namespace City
