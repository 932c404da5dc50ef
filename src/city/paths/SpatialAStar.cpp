/*
 * Puts range checks around the grid and the search: a cell outside is an error here, where
 * FlagGrid would just call it blocked or ignore the change.
 */
#include "city/paths/SpatialAStar.h"

#include "city/paths/GridLines.h"
#include "engine/values/Numbers.h"

namespace City {

template <class Rules>
CellRoute SpatialFinder<Rules>::SearchTotal(const SearchRequest& request, bool usesLineCheck) {
  RequireInside(request.start);
  RequireInside(request.end);
  CellRoute route;
  // A blocked line leaves its cells in `route`; the search clears them before it starts.
  if (!usesLineCheck || !WalkStraightLine(*this, request.start, request.end, route))
    m_search.Run(*this, request, route);
  return route;
}

template <class Rules>
bool SpatialFinder<Rules>::CheckLineLegal_DK(Cell from, Cell to, CellRoute& cells) const {
  const bool isClear = WalkStraightLine(*this, from, to, cells);
  // The line stops at the first cell that isn't free, which may be one outside. By then its cells
  // have been appended.
  RequireInside(cells.back());
  return isClear;
}

template <class Rules>
bool SpatialFinder<Rules>::TargetWalkable(int32_t x, int32_t y) const {
  RequireInside({x, y});
  return CanWalk(x, y);
}

template <class Rules>
void SpatialFinder<Rules>::ChangeNodeProperty(int32_t x, int32_t y, bool isWall, bool isBlock) {
  RequireInside({x, y});
  SetIsWall(x, y, isWall);
  SetIsBlock(x, y, isBlock);
}

template <class Rules>
void SpatialFinder<Rules>::RequireInside(Cell cell) const {
  if (Contains(cell)) return;
  throw Engine::RangeError("The cell (" + Engine::ToText(cell.x) + ", " + Engine::ToText(cell.y) +
                           ") lies outside the path grid.");
}

// The member templates are defined in this file, so each set of rules needs its instantiation
// here.
template class SpatialFinder<ShortestRouteRules>;
template class SpatialFinder<WeightedRouteRules>;

}  // namespace City
