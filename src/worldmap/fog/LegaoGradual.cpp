/*
 * Answers questions about a single brick from constant tables, so that rules and triggers need to
 * be written for the unturned shape only. A cell is first made relative to the brick's corner,
 * then mapped to a relative index, by which visibility and growth are looked up. The tables are
 * indexed without checks, so type and rotation must be valid and the cell must lie in the brick.
 * TransferLegaoFromPatternToReal and GetMirror place the bricks of patterns by turning and
 * flipping them.
 */
#include "worldmap/fog/LegaoGradual.h"

#include <initializer_list>

namespace {

// The family of each type: corners, edges, and bricks that are the same all over. The next tables are by family and
// rotation.
constexpr int32_t legaoImageType[] = {0, 0, 1, 2, 2};

// A flip swaps the corner rotations 0 with 3 and 1 with 2. For edges it swaps 0 with 2 and leaves
// 1 and 3 alone.
constexpr int32_t legaoMirrorImageRotate[3][4] = {{3, 2, 1, 0}, {2, 1, 0, 3}, {}};

// The last index is the cell's y * 4 + x. Some cells share a relative index and thus a trigger: in
// an unturned corner, cell 7 counts as 6 and cell 13 as 9. In a plain brick all 16 cells count as
// 0.
constexpr uint8_t legaoGridIndexToRelativeIndex[3][4][16] = {{{0, 1, 2, 3, 4, 5, 6, 6, 8, 9, 10, 11, 12, 9, 14, 15},
                                                              {3, 6, 11, 15, 2, 6, 10, 14, 1, 5, 9, 9, 0, 4, 8, 12},
                                                              {15, 14, 9, 12, 11, 10, 9, 8, 6, 6, 5, 4, 3, 2, 1, 0},
                                                              {12, 8, 4, 0, 9, 9, 5, 1, 14, 10, 6, 2, 15, 11, 6, 3}},
                                                             {{1, 1, 2, 3, 1, 1, 2, 3, 1, 1, 2, 3, 1, 1, 2, 3},
                                                              {3, 3, 3, 3, 2, 2, 2, 2, 1, 1, 1, 1, 1, 1, 1, 1},
                                                              {3, 2, 1, 1, 3, 2, 1, 1, 3, 2, 1, 1, 3, 2, 1, 1},
                                                              {1, 1, 1, 1, 1, 1, 1, 1, 2, 2, 2, 2, 3, 3, 3, 3}},
                                                             {}};

constexpr Engine::IntVector2 legaoShaderGradualCof[3][4] = {
    {{1, 1}, {1, 1}, {1, 1}, {1, 1}}, {{1, 0}, {0, 1}, {1, 0}, {0, 1}}, {{0, 0}, {0, 0}, {0, 0}, {0, 0}}};
constexpr Engine::IntVector2 legaoShaderGradualStart[3][4] = {
    {{0, 0}, {0, 4}, {4, 4}, {4, 0}}, {{0, 5}, {5, 4}, {4, 5}, {5, 0}}, {{5, 5}, {5, 5}, {5, 5}, {5, 5}}};

// The indices 0, 1 and 4 give 1 + 2 + 16 = 19.
constexpr uint32_t BrickCellBits(std::initializer_list<int> indices) {
  uint32_t bits = 0;
  for (const int index : indices) bits |= 1u << index;
  return bits;
}

// By type, a bit for each relative index.
constexpr uint32_t legaoRelativeIndexToVisible[] = {BrickCellBits({10, 11, 14, 15}), ~BrickCellBits({0, 1, 4}),
                                                    BrickCellBits({2, 3, 6, 7, 10, 11, 14, 15}), 0, ~0u};

// The rows of the rotation matrix of each direction.
constexpr Engine::IntVector2 matrics[4][2] = {
    {{1, 0}, {0, 1}}, {{0, 1}, {-1, 0}}, {{-1, 0}, {0, -1}}, {{0, -1}, {1, 0}}};

struct BrickTrigger {
  int32_t type, relativeIndex, direction;
};
// Directions are those of the unturned brick. No pair of type and index occurs twice, so the order
// doesn't matter. Clear bricks need no entry, as none of their cells is hidden.
constexpr BrickTrigger triggerDefaultMoveDir[] = {{0, 6, 2}, {0, 9, 3}, {1, 1, 3}, {1, 4, 2}, {2, 1, 3}, {3, 0, 0}};

}  // namespace

bool LegaoGradual::Equals(const LegaoGradual& other) const {
  return type == other.type && gridPos == other.gridPos && (rotate == other.rotate || type >= kFogged);
}

int32_t LegaoGradual::GetRelativeIndex(Point cell) const {
  const Point local = cell - minPos();
  return legaoGridIndexToRelativeIndex[legaoImageType[type]][rotate][local.y * width + local.x];
}

bool LegaoGradual::IsPosVisible(int32_t relativeIndex) const {
  return legaoRelativeIndexToVisible[type] >> relativeIndex & 1;
}

LegaoGradual::Point LegaoGradual::GetShaderGradualOffset(Point cell) const {
  const Point local = cell - minPos(), factor = legaoShaderGradualCof[legaoImageType[type]][rotate];
  // A factor of 0 keeps that coordinate constant along the brick. For an edge with rotation 2, the
  // local cell (3, 1) gives (4 - 3, 5 - 0) = (1, 5).
  return legaoShaderGradualStart[legaoImageType[type]][rotate] - Point{factor.x * local.x, factor.y * local.y};
}

// The direction must be 0 to 3, as it picks the matrix. Direction 1 turns the offset (1, 0) into
// (0, -1), so on a brick at (5, 5) the part lands at (5, 4).
LegaoGradual LegaoGradual::TransferLegaoFromPatternToReal(int32_t direction, const LegaoGradual& patternBrick,
                                                          Point relativeOffset) const {
  const Point offset = patternBrick.gridPos + relativeOffset;
  const auto times = [&](Point row) { return row.x * offset.x + row.y * offset.y; };
  return {patternBrick.type, (direction + patternBrick.rotate) % 4,
          gridPos + Point{times(matrics[direction][0]), times(matrics[direction][1])}};
}

LegaoGradual LegaoGradual::GetMirror(int32_t patternWidth) const {
  // Only x is flipped: in a pattern 3 bricks wide, column 0 becomes column 2.
  return {type, legaoMirrorImageRotate[legaoImageType[type]][rotate], {patternWidth - 1 - gridPos.x, gridPos.y}};
}

std::optional<int32_t> LegaoGradual::TriggerDefaultMoveDir(int32_t type, int32_t relativeIndex) {
  for (const BrickTrigger& trigger : triggerDefaultMoveDir) {
    if (trigger.type == type && trigger.relativeIndex == relativeIndex) return trigger.direction;
  }
  return std::nullopt;
}
