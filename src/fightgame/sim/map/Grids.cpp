/*
 * Reads the two grids of a scene and answers questions about their cells. Both loaders clear the
 * old grid, then check the size against the bytes left before they store a cell. A cell's index is
 * y plus x times the width. For the walking grid, a search from the edges then marks the cells
 * open to the outside, so later questions need one lookup.
 */
#include "fightgame/sim/map/Grids.h"

#include "engine/device/ContentMistakes.h"
#include "fightgame/sim/frames/Wire.h"

namespace MavoGame {

bool CStaticBlock::Load(JGameStream& stream) {
  *this = {};
  Wire wire = Wire::Reading(stream);
  int32_t half = 0;
  wire(half);
  // A byte holds four cells, in its bits 1 to 4.
  const int64_t bytes = int64_t{half} * half;
  if (!wire.IsGood() || half < 0 || bytes > wire.Rest()) {
    Engine::ReportMistake("The static grid of the scene is damaged: its size does not fit its bytes.");
    return false;
  }
  // A half of 3 means 9 bytes, so 36 cells in a grid of 6 by 6.
  mWidth = 2 * half;
  for (int64_t index = 0; index < bytes; ++index) {
    uint8_t cells = 0;
    wire(cells);
    for (int bit = 1; bit <= 4; ++bit) m_world.push_back(cells >> bit & 1);
  }
  FindOutside();
  return true;
}

// Spreads from the edges over the free cells; a step may go across a corner.
void CStaticBlock::FindOutside() {
  m_isOutside.assign(m_world.size(), false);
  std::vector<std::pair<int32_t, int32_t>> reached;
  const auto reach = [&](int32_t x, int32_t y) {
    // IsOutside is also true beyond the grid and for marked cells, so this checks the bounds and
    // lets each cell in only once, which ends the search.
    if (IsOutside(x, y) || Isblock(x, y)) return;
    m_isOutside[y + int64_t{x} * mWidth] = true;
    reached.emplace_back(x, y);
  };
  for (int32_t along = 0; along < mWidth; ++along) {
    for (const int32_t edge : {0, mWidth - 1}) {
      reach(edge, along);
      reach(along, edge);
    }
  }
  while (!reached.empty()) {
    const auto [x, y] = reached.back();
    reached.pop_back();
    for (int32_t neighbour = 0; neighbour < 9; ++neighbour) reach(x + neighbour / 3 - 1, y + neighbour % 3 - 1);
  }
}

bool CHeightBlock::Load(JGameStream& stream) {
  *this = {};
  Wire wire = Wire::Reading(stream);
  int32_t halfWidth = 0, halfHeight = 0;
  wire(halfWidth, halfHeight);
  constexpr int64_t kBytesOfFourCells = 4 * sizeof(int32_t);
  // Dividing the rest instead of multiplying the size keeps huge sizes from overflowing 64 bits.
  if (!wire.IsGood() || halfWidth < 0 || halfHeight < 0 ||
      int64_t{halfWidth} * halfHeight > wire.Rest() / kBytesOfFourCells) {
    Engine::ReportMistake("The height grid of the scene is damaged: its size does not fit its bytes.");
    return false;
  }
  mWidth = int64_t{2} * halfWidth;
  mHeight = int64_t{2} * halfHeight;
  m_world.resize(mWidth * mHeight);
  for (int32_t& height : m_world) wire(height);
  return true;
}

float CHeightBlock::GetHeight(int32_t x, int32_t y) const {
  if (x < 0 || y < 0 || x >= mWidth || y >= mHeight) return 0;
  // The stride is the width, so a grid that is wider than high lacks its last cells.
  const int64_t cell = y + x * mWidth;
  return cell < std::ssize(m_world) ? static_cast<float>(m_world[cell]) / 100 : 0;
}

}  // namespace MavoGame
