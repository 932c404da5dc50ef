#pragma once

#include <cstdint>
#include <vector>

#include "engine/values/IntVector2.h"

namespace City {

using Cell = Engine::IntVector2;
using CellRoute = std::vector<Cell>;

// The cell of a position in grid coordinates, truncated toward zero.
Cell CellAt(Engine::Vector2 position);

// Which cells of a rectangle can be entered, one byte a cell. Walls are buildings and obstacles, blocks are areas that
// are still locked. A cell outside counts as both, and setting it does nothing.
class FlagGrid {
 public:
  enum class GridSatus : uint8_t { isWall, isBlock };  // bit positions

  static constexpr int32_t kMaxSide = 1024;

  FlagGrid(int32_t width, int32_t height);  // throws RangeError for a side outside 0 to kMaxSide

  int32_t Width() const { return m_width; }
  int32_t Height() const { return m_height; }
  int32_t CellCount() const { return m_width * m_height; }
  bool Contains(Cell cell) const { return cell.x >= 0 && cell.x < m_width && cell.y >= 0 && cell.y < m_height; }
  int32_t IndexOf(Cell cell) const { return cell.y * m_width + cell.x; }
  Cell CellOf(int32_t index) const { return {index % m_width, index / m_width}; }

  bool IsFree(Cell cell) const { return Contains(cell) && m_flags[IndexOf(cell)] == 0; }
  // The cell is free: neither a wall nor locked.
  bool CanWalk(int32_t x, int32_t y) const { return IsFree({x, y}); }
  // A building or an obstacle stands on the cell. True outside the grid.
  bool IsWall(int32_t x, int32_t y) const { return Has({x, y}, GridSatus::isWall); }
  // The cell lies in an area that is still locked. True outside the grid.
  bool IsBlock(int32_t x, int32_t y) const { return Has({x, y}, GridSatus::isBlock); }

  // Notes that something stands on the cell, or no longer.
  void SetIsWall(int32_t x, int32_t y, bool isWall) { Set({x, y}, GridSatus::isWall, isWall); }
  // Notes that the cell is locked, or no longer.
  void SetIsBlock(int32_t x, int32_t y, bool isBlock) { Set({x, y}, GridSatus::isBlock, isBlock); }
  // Frees the cell.
  void ChangeToWalk(int32_t x, int32_t y);

 private:
  bool Has(Cell cell, GridSatus flag) const;
  void Set(Cell cell, GridSatus flag, bool value);

  int32_t m_width, m_height;
  std::vector<uint8_t> m_flags;
};

}  // namespace City
