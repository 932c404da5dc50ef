/*
 * Computes the vertices, triangles and texture coordinates of a grid of separate tiles. Each tile
 * owns a fixed block in every array, found from its index, so a new status rewrites only four
 * texture coordinates. Build sizes the arrays and must come first; it places each tile through
 * AddSquare, which also resets it to normal through SetUvs.
 */
#include "city/cells/CellMesh.h"

#include <algorithm>

#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

namespace City {

namespace {

constexpr int32_t kTileCorners = 4;
// Two triangles that share the diagonal from corner 0 to corner 2. For tile 2 the corners start at
// 8, which gives 8, 9, 10, 10, 11, 8.
constexpr int32_t kTileTriangles[] = {0, 1, 2, 2, 3, 0};

struct StatusLook {
  Engine::Vector2 min, max;  // in the texture
  Engine::Colour colour;
};

const StatusLook& LookOfStatus(int32_t status) {
  static constexpr StatusLook kLooks[] = {{{0, 0}, {0.45f, 0.45f}, {0, 0, 0, 0}},
                                          {{0, 0.55f}, {0.45f, 1}, {0.81f, 0.855f, 0.67f, 0.5f}},
                                          {{0.55f, 0}, {1, 0.45f}, {0.325f, 0.878f, 0.176f, 0.4f}},
                                          {{0.55f, 0.55f}, {1, 1}, {0.85f, 0.337f, 0.337f, 0.5f}}};
  return kLooks[status >= 0 && status < 3 ? status : 3];
}

// Scripts may replace the arrays, so each is checked.
template <class T>
std::span<T> EntriesOfTile(std::vector<T>& array, int32_t index, size_t perTile) {
  // The division counts whole tiles only: an array of 10 entries with 4 per tile has just the
  // tiles 0 and 1.
  if (index < 0 || static_cast<size_t>(index) >= array.size() / perTile) {
    throw Engine::RangeError("The cell mesh has no tile " + Engine::ToText(index) + ".");
  }
  return std::span(array).subspan(index * perTile, perTile);
}

}  // namespace

// The sides are checked before anything changes, so a refused call keeps the old grid. The limit
// also keeps coordinates at 999 or less, because a cell's id reads 1000 and above as negative.
void CellMesh::Build(int32_t width, int32_t height, float cellSize, float gap) {
  if (width < 0 || width > kMaxSide || height < 0 || height > kMaxSide) {
    throw Engine::RangeError("A side of the edit cells must be 0 to " + Engine::ToText(kMaxSide) + " cells.");
  }
  m_width = width;
  m_height = height;
  m_cell_size = cellSize;
  // A cell of 1 with a gap of 0.96 gives 0.48, so tiles reach 0.48 to each side of their centre
  // and lie 0.04 apart.
  m_vert_offset = cellSize * gap * 0.5f;

  const int32_t tiles = width * height;
  Vertices.resize(tiles * kTileCorners);
  UV.resize(tiles * kTileCorners);
  Triangles.resize(tiles * std::size(kTileTriangles));
  for (int32_t index = 0; index < tiles; ++index) AddSquare(index, index % width, index / width);
}

void CellMesh::AddSquare(int32_t index, int32_t x, int32_t z) {
  const float centreX = static_cast<float>(x) * m_cell_size, centreZ = static_cast<float>(z) * m_cell_size;
  const float left = centreX - m_vert_offset, right = centreX + m_vert_offset;
  const float near = centreZ - m_vert_offset, far = centreZ + m_vert_offset;
  const Engine::Vector3 corners[] = {{left, 0, near}, {left, 0, far}, {right, 0, far}, {right, 0, near}};
  std::ranges::copy(corners, EntriesOfTile(Vertices, index, kTileCorners).begin());
  std::ranges::transform(kTileTriangles, EntriesOfTile(Triangles, index, std::size(kTileTriangles)).begin(),
                         [&](int32_t corner) { return index * kTileCorners + corner; });
  SetUvs(index, kNormalStatus);
}

void CellMesh::SetUvs(int32_t index, int32_t status) {
  std::ranges::copy(GetUvsByType(status), EntriesOfTile(UV, index, kTileCorners).begin());
}

void CellMesh::SetStatuses(std::span<const int32_t> ids, std::span<const int32_t> statuses) {
  if (statuses.size() < ids.size()) throw Engine::ArgumentError("The edit cells need a status for each position.");
  for (size_t i = 0; i < ids.size(); ++i) {
    const auto [x, z] = CoordOfGridId(ids[i]);
    // Both coordinates are tested, not just the index: in a grid 5 wide, id 50000 is x 5, z 0,
    // whose index 5 would repaint the tile at x 0, z 1.
    if (x >= 0 && x < m_width && z >= 0 && z < m_height) SetUvs(x + z * m_width, statuses[i]);
  }
}

// The corners come in the same order as in AddSquare, so that the picture isn't turned or mirrored
// on the tile.
std::array<Engine::Vector2, 4> CellMesh::GetUvsByType(int32_t status) {
  const StatusLook& look = LookOfStatus(status);
  return {look.min, {look.min.x, look.max.y}, look.max, {look.max.x, look.min.y}};
}

Engine::Colour CellMesh::GetColorByType(int32_t status) {
  return LookOfStatus(status).colour;
}

}  // namespace City
