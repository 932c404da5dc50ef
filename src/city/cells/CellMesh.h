#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/values/IntVector2.h"

namespace City {

// The arrays of one flat mesh with a square tile for each cell of a grid in x and z. A tile shows its cell's status by
// which quarter of the texture it samples: 0 none, 1 normal, 2 valid, any other invalid.
class CellMesh {
 public:
  static constexpr int32_t kMaxSide = 1000;
  static constexpr int32_t kNormalStatus = 1;
  static constexpr int32_t kIdFactor = 10000, kNegativeOffset = 1000;

  std::vector<Engine::Vector3> Vertices;
  std::vector<int32_t> Triangles;
  std::vector<Engine::Vector2> UV;

  // All tiles normal. `gap` is the part of a cell's edge that its tile covers. Throws RangeError for a side outside 0
  // to kMaxSide.
  void Build(int32_t width, int32_t height, float cellSize, float gap);
  int32_t Width() const { return m_width; }
  int32_t Height() const { return m_height; }

  // Places the tile of an index, which is x + z * width. One that the grid doesn't have is an error.
  void AddSquare(int32_t index, int32_t x, int32_t z);
  // Shows another status on the tile of an index.
  void SetUvs(int32_t index, int32_t status);
  // By grid ids; those outside the grid are passed over. Throws ArgumentError when statuses are missing.
  void SetStatuses(std::span<const int32_t> ids, std::span<const int32_t> statuses);

  // The corners of the quarter of the texture that shows a status.
  static std::array<Engine::Vector2, 4> GetUvsByType(int32_t status);
  // The colour of a status.
  static Engine::Colour GetColorByType(int32_t status);

  // The id of a cell: x * 10000 + z, with a negative coordinate n written as 1000 - n.
  static int32_t GetGridIdByCoord(int32_t x, int32_t z) { return NormalToHeadNum(x) * kIdFactor + NormalToHeadNum(z); }
  static Engine::IntVector2 CoordOfGridId(int32_t id) {
    return {HeadNumToNormal(id / kIdFactor), HeadNumToNormal(id % kIdFactor)};
  }
  // A coordinate as it is written in a cell's id.
  static int32_t NormalToHeadNum(int32_t n) { return n >= 0 ? n : kNegativeOffset - n; }
  // The coordinate that is written in a cell's id.
  static int32_t HeadNumToNormal(int32_t head) { return head < kNegativeOffset ? head : kNegativeOffset - head; }

 private:
  int32_t m_width = 0, m_height = 0;
  float m_cell_size = 1;
  float m_vert_offset = 0.96f;  // half a tile's edge
};

}  // namespace City
