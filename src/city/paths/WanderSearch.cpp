/*
 * Spreads over the grid through a queue that is never shortened: the cells before `taken` are
 * done, and the parent indexes lead back from the last of them to the start.
 */
#include "city/paths/WanderSearch.h"

#include <algorithm>

namespace City {

namespace {

// The four axis steps have to stay in front, since kWanderAxes is a view of them.
constexpr Cell kWanderSteps[] = {{1, 0}, {-1, 0}, {0, -1}, {0, 1}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}};
constexpr std::span<const Cell> kWanderAxes(kWanderSteps, 4);
constexpr int32_t kMostEscapeSteps = 64;

}  // namespace

std::optional<CellRoute> WanderSearch::Run(const WanderRequest& request) {
  if (!IsListed(request.start)) return std::nullopt;
  Begin();
  Enqueue(request.start, -1);

  const std::span<const Cell> steps = request.usesDiagonals ? kWanderSteps : kWanderAxes;
  int32_t escapesLeft = request.escapes ? kMostEscapeSteps : 0;
  int32_t taken = 0;
  for (; taken < request.budget && taken < std::ssize(m_queue); ++taken) {
    const size_t queued = m_queue.size();
    // As soon as an ordinary spread adds a cell, escaping ends for the rest of the search.
    if (!Spread(taken, steps, request.area, false)) return std::nullopt;
    if (m_queue.size() > queued) escapesLeft = 0;
    if (escapesLeft == 0) continue;
    --escapesLeft;
    if (!Spread(taken, kWanderAxes, request.area, true)) return std::nullopt;
  }

  CellRoute route;
  // With a budget of 0 nothing is taken, and the route is empty rather than missing.
  for (int32_t index = taken - 1; index >= 0; index = m_queue[index].parent) route.push_back(m_queue[index].cell);
  std::ranges::reverse(route);
  return route;
}

void WanderSearch::Begin() {
  m_queue.clear();
  if (++m_stamp != kUnlisted) return;
  // The counter has reached the mark for unlisted cells. Old stamps are wiped so that none matches
  // a new search, but those marks must survive.
  for (uint32_t& stamp : m_stamps) {
    if (stamp != kUnlisted) stamp = 0;
  }
  m_stamp = 1;
}

void WanderSearch::Enqueue(Cell cell, int32_t parent) {
  // Stamped on entry, not when taken, so that no cell is queued twice.
  m_stamps[m_grid.IndexOf(cell)] = m_stamp;
  m_queue.push_back({cell, parent});
}

bool WanderSearch::Spread(int32_t from, std::span<const Cell> steps, const Engine::IntRectangle& area,
                          bool crossesWalls) {
  const Cell cell = m_queue[from].cell;
  for (const Cell step : steps) {
    const Cell next = cell + step;
    // Comes first, so that cells beyond the area are skipped and don't fail the search.
    if (!area.Contains(next)) continue;
    if (!IsListed(next)) return false;
    if (m_stamps[m_grid.IndexOf(next)] != m_stamp && (crossesWalls || m_grid.IsFree(next))) Enqueue(next, from);
  }
  return true;
}

}  // namespace City
