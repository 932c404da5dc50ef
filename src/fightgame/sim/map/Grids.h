#pragma once

#include <cstdint>
#include <vector>

#include "base/math/FixedMath.h"

// The two grids that come with a scene. A cell is one map unit square. Loading a damaged one logs an error, answers
// false and leaves no grid.
namespace MavoGame {

class JGameStream;

// Which cells cannot be walked.
class CStaticBlock {
 public:
  bool Load(JGameStream& stream);
  // False outside the grid.
  bool Isblock(int32_t x, int32_t y) const {
    return x >= 0 && y >= 0 && x < mWidth && y < mWidth && m_world[y + int64_t{x} * mWidth];
  }
  bool Isblock(int64_t x, int64_t y) const { return Isblock(FixedMath::ToInt(x), FixedMath::ToInt(y)); }
  // With a grid, the cells outside it.
  bool IsBeyond(int32_t x, int32_t y) const { return mWidth > 0 && (x < 0 || y < 0 || x >= mWidth || y >= mWidth); }
  // Whether the cell lies outside the grid, or a free way leads from it out of the grid. It is false for all that a
  // closed wall surrounds.
  bool IsOutside(int32_t x, int32_t y) const {
    return x < 0 || y < 0 || x >= mWidth || y >= mWidth || m_isOutside[y + int64_t{x} * mWidth];
  }

 private:
  void FindOutside();

  std::vector<bool> m_world, m_isOutside;
  int32_t mWidth = 0;  // the grid is square
};

class CHeightBlock {
 public:
  bool Load(JGameStream& stream);
  float GetHeight(int32_t x, int32_t y) const;  // 0 outside the grid

 private:
  std::vector<int32_t> m_world;  // hundredths
  int64_t mWidth = 0, mHeight = 0;
};

}  // namespace MavoGame
