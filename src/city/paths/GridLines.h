#pragma once

#include <span>

#include "city/paths/FlagGrid.h"

// Straight lines over a grid of flags, and the smoothing of routes that rests on them.
namespace City {

// Bresenham's line. Appends its cells up to and including the first one that isn't free; true when all are free.
bool WalkStraightLine(const FlagGrid& grid, Cell from, Cell to, CellRoute& cells);

// A line by its slope in single precision, truncated toward the start. Appends the free cells before the first other
// one.
bool LineTest3(const FlagGrid& grid, Cell from, Cell to, CellRoute& cells);

// Whether every cell is free that the segment between the two centres touches, also at a corner.
bool CheckLineLegal(const FlagGrid& grid, Engine::Vector2 from, Engine::Vector2 to);

// True when the segment between the two centres is blocked. The start isn't tested; an exact corner is passed
// diagonally without a look at the cells beside it; the outermost ring of the grid always blocks.
bool Linecast(const FlagGrid& grid, Cell from, Cell to);
inline bool ValidateLine(const FlagGrid& grid, Cell from, Cell to) {
  return !Linecast(grid, from, to);
}

// Keeps the first and the last cell, and between them only those where the route has to turn.
CellRoute LinearizePath(const FlagGrid& grid, std::span<const Cell> route);

}  // namespace City
