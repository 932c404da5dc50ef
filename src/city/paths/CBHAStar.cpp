/*
 * Tries the straight line first and runs the grid search only if that is blocked, the target is
 * free and the start lies in the grid. Both write to the same route, so it is cleared in between.
 */
#include "city/paths/CBHAStar.h"

#include "city/paths/GridLines.h"

namespace MavoGame {

bool CBHAStar::FindPath(const City::SearchRequest& request, City::CellRoute& route) {
  route.clear();
  if (City::WalkStraightLine(*this, request.start, request.end, route)) return true;
  // A blocked line ends with the cell in the way, so the last free one stands before it.
  const City::Cell lastFree = route.size() > 1 ? route[route.size() - 2] : City::Cell();
  route.clear();

  if (!IsFree(request.end)) {
    // Set even when the shortened route makes the result true.
    m_nErrorType = eErrorCode::eErrParam;
    // The cell (0, 0) also stands for "none".
    if (lastFree != City::Cell()) route.push_back(lastFree);
    return !route.empty();
  }
  if (!Contains(request.start)) return Fail(eErrorCode::eErrCannotFind);

  const City::SearchEnd end = m_search.Run(*this, request, route);
  if (end == City::SearchEnd::Found) return true;
  return Fail(end == City::SearchEnd::OutOfBudget ? eErrorCode::eErrMaxTry : eErrorCode::eErrCannotFind);
}

bool CBHAStar::LineTest2(City::Cell from, City::Cell to, City::Cell& lastPos) const {
  City::CellRoute cells;
  const bool isClear = City::WalkStraightLine(*this, from, to, cells);
  if (!isClear) cells.pop_back();
  if (!cells.empty()) lastPos = cells.back();
  return isClear;
}

bool CBHAStar::Fail(eErrorCode error) {
  m_nErrorType = error;
  return false;
}

}  // namespace MavoGame
