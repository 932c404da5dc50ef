#pragma once

#include <cstdint>
#include <optional>

#include "engine/values/IntVector2.h"

// One brick of the fog around the city: 4 x 4 cells with a shape and a number of quarter turns. The types 0 to 2 are an
// outer corner, an inner corner and an edge of the open ground. A relative index names a cell of the unturned shape.
struct LegaoGradual {
  using Point = Engine::IntVector2;
  static constexpr int32_t width = 4;
  static constexpr int32_t kFogged = 3, kClear = 4;

  int32_t type = kFogged, rotate = 0;
  Point gridPos;  // in bricks

  // Whether the tables know its type and rotation. All that follows needs that.
  bool IsValid() const { return type >= 0 && type <= kClear && rotate >= 0 && rotate < 4; }
  Point minPos() const { return {gridPos.x * width, gridPos.y * width}; }
  bool Equals(const LegaoGradual& other) const;  // full and empty bricks in any rotation

  // `cell` is a cell of the layer that lies in this brick.
  int32_t GetRelativeIndex(Point cell) const;
  bool IsPosVisible(int32_t relativeIndex) const;
  Point GetShaderGradualOffset(Point cell) const;

  // Where a brick of a pattern lands when the pattern is laid on this brick and turned.
  LegaoGradual TransferLegaoFromPatternToReal(int32_t direction, const LegaoGradual& patternBrick,
                                              Point relativeOffset) const;
  LegaoGradual GetMirror(int32_t patternWidth) const;

  // The direction in which the open ground grows when that cell is unlocked; nothing where no patch can fire.
  static std::optional<int32_t> TriggerDefaultMoveDir(int32_t type, int32_t relativeIndex);
};
