#include "worldmap/borders/Outline.h"

#include <bit>

namespace WorldMap {
namespace {

// Floods one territory at a time and notes the unit lines of its outline as four bits at each corner, one for each
// direction in which a line leaves it. Chaining takes the bits away again, so nothing is cleared between territories.
class OutlineWalk {
 public:
  OutlineWalk(const BlockDict& blocks, Outline& outline) : m_blocks(blocks), m_outline(outline) {}

  void AddTerritoryOf(int32_t id) {
    if (m_isVisited[id]) return;
    Flood(id, *m_blocks.Find(id));
    // Every closed loop has an upward line, and begins with the one that was found first.
    for (const int32_t start : m_upwardLines) {
      if (!(m_lines[start] & BitOf(LineDirection::Upward))) continue;
      const auto first = static_cast<uint32_t>(m_outline.corners.size());
      Chain(start);
      const auto count = static_cast<uint32_t>(m_outline.corners.size()) - first;
      m_outline.loops.push_back({id, first, count});
    }
    m_upwardLines.clear();
  }

 private:
  static constexpr int32_t kWidth = BlockDict::BidSizeX, kHeight = BlockDict::BidSizeY;
  static constexpr int32_t kCornerStride = kWidth + 1;
  static constexpr int32_t kCornerSteps[] = {kCornerStride, 1, -kCornerStride, -1};  // by direction

  static uint8_t BitOf(LineDirection direction) { return 1 << static_cast<int>(direction); }

  void Flood(int32_t start, const BlockValue& territory) {
    const auto joins = [&](int32_t id) {
      const BlockValue* block = m_blocks.Find(id);
      if (!block || block->Aid != territory.Aid || block->displayType != territory.displayType) return false;
      if (!m_isVisited[id]) Visit(id);
      return true;
    };
    Visit(start);
    while (!m_stack.empty()) {
      const int32_t id = m_stack.back(), y = id / kWidth, x = id - y * kWidth, corner = y * kCornerStride + x;
      m_stack.pop_back();
      if (x == 0 || !joins(id - 1)) {
        m_lines[corner] |= BitOf(LineDirection::Upward);
        m_upwardLines.push_back(corner);
      }
      if (y == kHeight - 1 || !joins(id + kWidth)) m_lines[corner + kCornerStride] |= BitOf(LineDirection::Rightward);
      if (x == kWidth - 1 || !joins(id + 1)) m_lines[corner + kCornerStride + 1] |= BitOf(LineDirection::Downward);
      if (y == 0 || !joins(id - kWidth)) m_lines[corner + 1] |= BitOf(LineDirection::Leftward);
    }
  }

  void Visit(int32_t id) {
    m_isVisited[id] = true;
    m_stack.push_back(id);
  }

  // Where two lines leave a corner, the lower direction goes first. The chain can only end where it began.
  void Chain(int32_t corner) {
    LineDirection last = LineDirection::Upward;
    while (m_lines[corner]) {
      const auto next = static_cast<LineDirection>(std::countr_zero(m_lines[corner]));
      m_lines[corner] &= ~BitOf(next);
      Turn(corner, last, next);
      corner += kCornerSteps[static_cast<int>(next)];
      last = next;
    }
    Turn(corner, last, LineDirection::Upward);
  }

  void Turn(int32_t corner, LineDirection in, LineDirection out) {
    if (in == out) return;
    m_outline.corners.push_back(
        {static_cast<int16_t>(corner % kCornerStride), static_cast<int16_t>(corner / kCornerStride), in, out});
  }

  const BlockDict& m_blocks;
  Outline& m_outline;
  std::vector<uint8_t> m_isVisited = std::vector<uint8_t>(kWidth * kHeight);
  std::vector<uint8_t> m_lines = std::vector<uint8_t>(kCornerStride * (kHeight + 1));
  std::vector<int32_t> m_stack, m_upwardLines;
};

}  // namespace

Outline::Outline(const BlockDict& blocks) {
  // What a chessboard needs; growing to that size would cost more than the walk.
  loops.reserve(blocks.Count());
  corners.reserve(4 * loops.capacity());
  OutlineWalk walk(blocks, *this);
  for (const int32_t id : blocks.Order()) {
    if (id != BlockDict::kFreeSlot) walk.AddTerritoryOf(id);
  }
}

}  // namespace WorldMap
