/*
 * Holds one city grid and answers route questions about it. The constructor checks the listed
 * cells and enters their walls into the flag grid, which lives inside the path finder and is
 * shared with the wander search. Plan opens a building's cells for a while, lets the caller's
 * function search, then trims, shortens and smooths the result and turns cells into positions.
 * Because the flags are shared, whatever is opened there is open for other searches on this grid
 * too until it is closed again.
 */
#include "city/walkers/RoutePlanner.h"

#include <ranges>
#include <utility>

#include "city/paths/GridLines.h"
#include "engine/device/Log.h"
#include "engine/values/Numbers.h"

namespace City {

namespace {

constexpr int kDrawsForFreeCell = 99;

// The cells of a building, free for as long as this object lives.
class OpenFootprint {
 public:
  // An id that names no cell is logged and skipped; the other cells are still opened.
  OpenFootprint(const RoutePlanner& planner, const std::vector<int32_t>& ids) : m_grid(planner.Grid()) {
    for (const int32_t id : ids) {
      if (const SceneGrid* record = planner.FindCell(id)) {
        Open(CellOf(*record));
      } else {
        Engine::Log::Error("格子越界, grid id: " + Engine::ToText(id));
      }
    }
  }
  OpenFootprint(const OpenFootprint&) = delete;

  // Backwards, so that a cell that was named twice ends with the flags that it had first.
  ~OpenFootprint() {
    for (const Saved& saved : m_saved | std::views::reverse) {
      m_grid.SetIsWall(saved.cell.x, saved.cell.y, saved.isWall);
      m_grid.SetIsBlock(saved.cell.x, saved.cell.y, saved.isBlock);
    }
  }

  // Tests the bounding box, not the cells themselves: with (2,2) and (4,4) opened, (3,3) counts as
  // inside. If nothing was opened, the inverted start values let no cell in.
  bool BoxContains(Cell cell) const {
    return cell.x >= m_min.x && cell.x <= m_max.x && cell.y >= m_min.y && cell.y <= m_max.y;
  }

 private:
  struct Saved {
    Cell cell;
    bool isWall, isBlock;
  };

  void Open(Cell cell) {
    // The flags must be saved before ChangeToWalk, since the destructor restores them from here.
    m_saved.push_back({cell, m_grid.IsWall(cell.x, cell.y), m_grid.IsBlock(cell.x, cell.y)});
    m_grid.ChangeToWalk(cell.x, cell.y);
    m_min = {std::min(m_min.x, cell.x), std::min(m_min.y, cell.y)};
    m_max = {std::max(m_max.x, cell.x), std::max(m_max.y, cell.y)};
  }

  FlagGrid& m_grid;
  std::vector<Saved> m_saved;
  Cell m_min{INT32_MAX, INT32_MAX}, m_max{INT32_MIN, INT32_MIN};
};

}  // namespace

RoutePlanner::RoutePlanner(BasicNpcGridInfo description, Generation generation)
    : m_generation(generation),
      m_cells(std::move(description.grid_id_2_coord_list)),
      m_finder(MakeFinder(description.size, generation)),
      m_grid(std::visit([](FlagGrid& grid) -> FlagGrid& { return grid; }, m_finder)),
      m_wander(m_grid),
      m_listIndexByCell(m_grid.CellCount(), -1) {
  if (m_cells.empty()) throw Engine::ArgumentError("the grid lists no cell");
  m_listIndexById.reserve(m_cells.size());
  for (int32_t index = 0; index < std::ssize(m_cells); ++index) ListCell(index);

  for (int32_t index = 0; index < m_grid.CellCount(); ++index) {
    if (m_listIndexByCell[index] >= 0) continue;
    // The current generation accepts gaps and marks them for the wander search; the older one
    // refuses the whole grid.
    if (generation == Generation::Older) throw Engine::ArgumentError("the grid doesn't list every cell of its square");
    m_wander.MarkUnlisted(m_grid.CellOf(index));
  }
}

RoutePlanner::Finder RoutePlanner::MakeFinder(int32_t size, Generation generation) {
  if (size < 1 || size > FlagGrid::kMaxSide) {
    throw Engine::ArgumentError("the size of the grid is not 1 to " + Engine::ToText(FlagGrid::kMaxSide));
  }
  if (generation == Generation::Older) return SpatialAStar_old(size, size);
  return MavoGame::CBHAStar(size, size);
}

void RoutePlanner::ListCell(int32_t listIndex) {
  const SceneGrid& record = m_cells[listIndex];
  const auto refuse = [&](const char* why) {
    throw Engine::ArgumentError("the cell with the id " + Engine::ToText(record.grid_id) + why);
  };
  // This test must come first, because IndexOf below needs a cell inside the grid.
  if (!m_grid.Contains(CellOf(record))) refuse(" lies outside the grid");
  if (!m_listIndexById.emplace(record.grid_id, listIndex).second) refuse(" comes twice");
  // Stores the new index and looks at the old one in one step; anything but -1 means that two
  // records share a cell.
  if (std::exchange(m_listIndexByCell[m_grid.IndexOf(CellOf(record))], listIndex) >= 0) refuse(" lies on another one");
  m_grid.SetIsWall(record.x, record.y, record.can_walk == 0);
}

const SceneGrid* RoutePlanner::FindCell(int32_t id) const {
  const auto found = m_listIndexById.find(id);
  return found == m_listIndexById.end() ? nullptr : &m_cells[found->second];
}

RoutePoint RoutePlanner::PointOf(Cell cell) const {
  const int32_t listIndex = m_grid.Contains(cell) ? m_listIndexByCell[m_grid.IndexOf(cell)] : -1;
  const Engine::Vector3 position = listIndex < 0 ? Engine::Vector3() : m_cells[listIndex].position;
  return {cell, m_generation == Generation::Older ? position : OnGround(position)};
}

Route RoutePlanner::PointsOf(const CellRoute& cells) const {
  Route points;
  points.reserve(cells.size());
  for (const Cell cell : cells) points.push_back(PointOf(cell));
  return points;
}

PathBlockNode RoutePlanner::NodeOf(Cell cell) const {
  return {cell.x, cell.y, m_grid.IsWall(cell.x, cell.y), m_grid.IsBlock(cell.x, cell.y), PointOf(cell).position};
}

CellRoute RoutePlanner::Search(const SearchRequest& request, bool usesLineCheck) {
  CellRoute route;
  if (auto* current = std::get_if<MavoGame::CBHAStar>(&m_finder)) {
    current->FindPath(request, route);
  } else if (m_grid.Contains(request.start) && m_grid.Contains(request.end)) {
    route = std::get<SpatialAStar_old>(m_finder).SearchTotal(request, usesLineCheck);
  }
  return route;
}

std::optional<PlannedRoute> RoutePlanner::Plan(const RouteOrder& order, const Searcher& search) {
  // Stays open until the function returns, so that smoothing sees the same free cells as the
  // search. Each way out closes it.
  const OpenFootprint footprint(*this, order.footprint);
  CellRoute cells = search(order.start, order.target);
  if (cells.empty()) return std::nullopt;
  while (order.stopsAtFootprint && !cells.empty() && footprint.BoxContains(cells.back())) cells.pop_back();

  PlannedRoute planned;
  std::span<const Cell> kept = cells;
  // Counted after trimming. With a threshold of 10, 4 to keep and 15 cells, cells 11 to 14 stay,
  // firstKept is cell 11 and lastCut is cell 10. If as many are to be kept as there are, nothing
  // is cut and lastCut stays empty.
  if (order.limit.threshold >= 1 && std::ssize(cells) > order.limit.threshold) {
    kept = kept.last(std::min<size_t>(std::max(order.limit.kept, 0), cells.size()));
    if (!kept.empty()) planned.firstKept = kept.front();
    if (kept.size() < cells.size()) planned.lastCut = cells[cells.size() - kept.size() - 1];
  }
  planned.points = PointsOf(LinearizePath(m_grid, kept));
  return planned;
}

const SceneGrid& RoutePlanner::FindWalkablePoint(Engine::Random& random) const {
  // Drawing from the list, not from the square, never yields an unlisted cell. The limit on draws
  // ends the loop on a grid full of walls.
  for (int draw = 0; draw < kDrawsForFreeCell; ++draw) {
    const SceneGrid& record = m_cells[random.Below(0, static_cast<int32_t>(m_cells.size()))];
    if (m_grid.IsFree(CellOf(record))) return record;
  }
  // This cell may be a wall, so callers can't rely on a free one.
  return m_cells.front();
}

}  // namespace City
