/*
 * Keeps a byte of flags for each cell of a grid. Cells outside count as having whichever flag is
 * asked for, and writes to them are ignored.
 */
#include "city/paths/FlagGrid.h"

#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

namespace City {

Cell CellAt(Engine::Vector2 position) {
  return {Engine::ToInteger(position.x), Engine::ToInteger(position.y)};
}

FlagGrid::FlagGrid(int32_t width, int32_t height) : m_width(width), m_height(height) {
  if (width < 0 || width > kMaxSide || height < 0 || height > kMaxSide) {
    throw Engine::RangeError("A side of a path grid must be 0 to " + Engine::ToText(kMaxSide) + " cells.");
  }
  m_flags.resize(CellCount());
}

void FlagGrid::ChangeToWalk(int32_t x, int32_t y) {
  // Clears the cell's flags together, not just one.
  if (Contains({x, y})) m_flags[IndexOf({x, y})] = 0;
}

bool FlagGrid::Has(Cell cell, GridSatus flag) const {
  // Flags stored as 5, binary 101, hold the flags numbered 0 and 2.
  return !Contains(cell) || (m_flags[IndexOf(cell)] >> static_cast<int>(flag) & 1);
}

void FlagGrid::Set(Cell cell, GridSatus flag, bool value) {
  if (!Contains(cell)) return;
  const int bit = 1 << static_cast<int>(flag);
  uint8_t& flags = m_flags[IndexOf(cell)];
  flags = static_cast<uint8_t>(value ? flags | bit : flags & ~bit);
}

}  // namespace City
