#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "worldmap/borders/BlockDict.h"

namespace WorldMap {

// With x to the right and y up.
enum class LineDirection : uint8_t { Upward, Rightward, Downward, Leftward };

// Where a border turns. (x, y) is the lower left corner of the block with these coordinates.
struct BorderCorner {
  int16_t x, y;
  LineDirection in, out;
};

// The closed borders of all territories of a store. A territory is a set of blocks of one alliance and one display type
// that hang together by their sides. It lies to the right of its loops, so the outer one runs clockwise.
struct Outline {
  struct Loop {
    int32_t block;  // the id of a block of its territory
    uint32_t firstCorner, cornerCount;
  };

  explicit Outline(const BlockDict& blocks);
  std::span<const BorderCorner> CornersOf(const Loop& loop) const {
    return std::span(corners).subspan(loop.firstCorner, loop.cornerCount);
  }

  std::vector<Loop> loops;  // territory by territory, in the store's order
  std::vector<BorderCorner> corners;
};

}  // namespace WorldMap
