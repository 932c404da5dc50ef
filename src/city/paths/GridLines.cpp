/*
 * Traces straight lines over a FlagGrid by four different rules, and thins out routes with one of
 * them. WalkStraightLine, LineTest3 and CheckLineLegal put their line into MajorAxisLine, which
 * makes steep and flat lines one case: a step along the longer axis and an offset across it.
 * Linecast moves from cell to cell by its own count, and LinearizePath relies on it through
 * FarthestVisible.
 */
#include "city/paths/GridLines.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/values/Numbers.h"

namespace City {

namespace {

// A line in the coordinates of its longer axis. With equal lengths that is y.
struct MajorAxisLine {
  MajorAxisLine(Cell from, int64_t dx, int64_t dy)
      : from(from), isAlongX(std::abs(dx) > std::abs(dy)), major(isAlongX ? dx : dy), minor(isAlongX ? dy : dx) {}
  // Widened before subtracting, because two 32-bit coordinates can lie further apart than int32_t
  // holds.
  MajorAxisLine(Cell from, Cell to) : MajorAxisLine(from, int64_t{to.x} - from.x, int64_t{to.y} - from.y) {}

  Cell At(int32_t along, int32_t across) const { return from + (isAlongX ? Cell{along, across} : Cell{across, along}); }

  Cell from;
  // Has to be declared before major and minor, whose initializers read it.
  bool isAlongX;
  int64_t major, minor;
};

int32_t SignOfStep(int64_t distance) {
  return (distance > 0) - (distance < 0);
}

// The offset of the farthest cell found that can be seen from the route's first one: gallop, then bisect.
size_t FarthestVisible(const FlagGrid& grid, std::span<const Cell> route) {
  // `clear` is an offset that counts as visible, `blocked` one that isn't or the end of the route.
  // Offset 1 is taken without a test, so the result is at least 1. If offsets up to 5 of 10 cells
  // are visible, 2 and 4 pass, 8 and 6 fail, 5 passes, and 5 is returned.
  size_t clear = 1, blocked = 2;
  while (blocked < route.size() && !Linecast(grid, route[0], route[blocked])) {
    clear = blocked;
    blocked *= 2;
  }
  blocked = std::min(blocked, route.size());
  while (clear + 1 < blocked) {
    const size_t middle = (clear + blocked) / 2;
    (Linecast(grid, route[0], route[middle]) ? blocked : clear) = middle;
  }
  return clear;
}

}  // namespace

bool WalkStraightLine(const FlagGrid& grid, Cell from, Cell to, CellRoute& cells) {
  const MajorAxisLine line(from, to);
  // How far the line has drifted from the current row, in units of 1 / |major|. From half a cell
  // on, `across` moves: an offset of (5, 2) gives 0, 0, 1, 1, 2, 2.
  int64_t error = 0;
  for (int32_t along = 0, across = 0;; along += SignOfStep(line.major)) {
    // Added before the test, so a blocked line ends with the blocking cell and `cells` is never
    // empty afterwards.
    cells.push_back(line.At(along, across));
    if (!grid.IsFree(cells.back())) return false;
    if (along == line.major) return true;
    error += std::abs(line.minor);
    if (2 * error >= std::abs(line.major)) {
      across += SignOfStep(line.minor);
      error -= std::abs(line.major);
    }
  }
}

bool LineTest3(const FlagGrid& grid, Cell from, Cell to, CellRoute& cells) {
  const MajorAxisLine line(from, to);
  const auto major = static_cast<float>(line.major), minor = static_cast<float>(line.minor);
  for (int32_t along = 0;; along += SignOfStep(line.major)) {
    const auto steps = static_cast<float>(along);
    float across = 0;
    // Computed from the start at each step, so rounding doesn't add up. An offset of (5, 2) gives
    // 0, 0, 0, 1, 1, 2, which lags behind Bresenham's line. Without the test a flat line along y
    // would divide by zero.
    if (line.minor != 0) across = line.isAlongX ? steps * (minor / major) : steps / (major / minor);
    const Cell cell = line.At(along, Engine::ToInteger(across));
    if (!grid.IsFree(cell)) return false;
    cells.push_back(cell);
    if (along == line.major) return true;
  }
}

bool CheckLineLegal(const FlagGrid& grid, Engine::Vector2 from, Engine::Vector2 to) {
  const Cell start = CellAt(from), end = CellAt(to), offset = CellAt(to - from);
  if (!grid.Contains(start) || !grid.Contains(end)) return false;
  const MajorAxisLine line({0, 0}, offset.x, offset.y);
  // Swapping the ends makes `major` positive, so this recurses once at most and the loop below
  // only counts upward.
  if (line.major < 0) return CheckLineLegal(grid, to, from);

  const int32_t firstAlong = line.isAlongX ? start.x : start.y;
  const int32_t lastAcross = line.isAlongX ? end.y : end.x;
  const int32_t firstAcross = line.minor == 0 ? lastAcross : (line.isAlongX ? start.y : start.x);
  // Keeps the band between the rows of the two ends. On a diagonal the last column would otherwise
  // reach one row too far.
  const auto bandEdge = [&](float across) {
    return std::clamp(Engine::ToInteger(std::floor(across)), std::min(firstAcross, lastAcross),
                      std::max(firstAcross, lastAcross));
  };

  const float slope = line.minor == 0 ? 0 : static_cast<float>(line.minor) / static_cast<float>(line.major);
  // Where the segment enters and leaves the first column, with the centre of a cell at + 0.5. For
  // an offset of (2, 1) from (0, 0) the columns span 0.25 to 0.75, 0.75 to 1.25 and 1.25 to 1.75,
  // so (0, 0), (1, 0), (1, 1) and (2, 1) are tested.
  float entry = static_cast<float>(firstAcross) - slope / 2 + 0.5f;
  float exit = static_cast<float>(firstAcross) + slope / 2 + 0.5f;
  for (int32_t step = 0; step <= line.major; ++step) {
    const int32_t a = bandEdge(entry), b = bandEdge(exit);
    for (int32_t across = std::min(a, b); across <= std::max(a, b); ++across) {
      if (!grid.IsFree(line.At(firstAlong + step, across))) return false;
    }
    entry = exit;
    exit += slope;
  }
  return true;
}

bool Linecast(const FlagGrid& grid, Cell from, Cell to) {
  const int64_t dx = int64_t{to.x} - from.x, dy = int64_t{to.y} - from.y;
  const Cell step{SignOfStep(dx), SignOfStep(dy)};
  // Positive when the segment leaves the cell through its edge in x first, negative in y, 0 through the corner.
  int64_t side = std::abs(dx) - std::abs(dy);
  for (Cell cell = from; cell != to;) {
    // Both are read before `side` changes, so that a corner moves in both axes at once.
    const bool movesInX = side >= 0, movesInY = side <= 0;
    if (movesInX) {
      cell.x += step.x;
      side -= 2 * std::abs(dy);
    }
    if (movesInY) {
      cell.y += step.y;
      side += 2 * std::abs(dx);
    }
    const bool isInner = cell.x > 0 && cell.x < grid.Width() - 1 && cell.y > 0 && cell.y < grid.Height() - 1;
    if (!isInner || !grid.IsFree(cell)) return true;
  }
  return false;
}

CellRoute LinearizePath(const FlagGrid& grid, std::span<const Cell> route) {
  CellRoute anchors;
  // FarthestVisible stays below the remaining length until one cell is left, so the last cell
  // becomes an anchor too.
  for (size_t index = 0; index < route.size(); index += FarthestVisible(grid, route.subspan(index))) {
    anchors.push_back(route[index]);
  }
  return anchors;
}

}  // namespace City
