/*
 * Turns a closed loop of block corners into world positions, either as the points of a line or as
 * a flat band with texture coordinates. Both forms share WorldPositionOf, so they lie on the same
 * outline.
 */
#include "worldmap/borders/BorderShapes.h"

namespace WorldMap {
namespace {

Engine::Vector3 WorldPositionOf(BorderCorner corner, ServerMapPlace place) {
  const auto inUnits = [](int32_t blocks) { return static_cast<float>(blocks) * kCellsPerBlock / kCellsPerWorldUnit; };
  // Column 1 and corner 5 make 340 + 5 = 345 blocks before the scaling.
  return {inUnits(place.col * BlockDict::BidSizeX + corner.x), 0, inUnits(place.row * BlockDict::BidSizeY + corner.y)};
}

Engine::Vector3 RightOfLine(LineDirection direction) {
  // Indexed by the value of LineDirection, so the order must follow that enum.
  constexpr Engine::Vector3 kRights[] = {{1, 0, 0}, {0, 0, -1}, {-1, 0, 0}, {0, 0, 1}};
  return kRights[static_cast<int>(direction)];
}

}  // namespace

std::vector<Engine::Vector3> BorderPoints(std::span<const BorderCorner> loop, ServerMapPlace place) {
  std::vector<Engine::Vector3> points;
  points.reserve(loop.size());
  for (const BorderCorner corner : loop) points.push_back(WorldPositionOf(corner, place));
  return points;
}

OverviewMeshData BorderBand(std::span<const BorderCorner> loop, ServerMapPlace place, float width) {
  OverviewMeshData band;
  const auto addPair = [&](BorderCorner corner, float u) {
    const Engine::Vector3 outer = WorldPositionOf(corner, place);
    // At a right-angled turn the two rights add up to a diagonal: (1, 0, 0) and (0, 0, -1) with
    // width 2 move the corner by (2, 0, -2), which is 2 away from both lines.
    const Engine::Vector3 inner = outer + (RightOfLine(corner.in) + RightOfLine(corner.out)) * width;
    band.Vertices.insert(band.Vertices.end(), {outer, inner});
    band.UV.insert(band.UV.end(), {{u, 0}, {u, 1}});
  };
  // Reads the first corner unconditionally, so the loop must not be empty.
  addPair(loop[0], 1);
  for (size_t i = 1; i < loop.size(); ++i) {
    // The corner is repeated with u = 0, so that the texture runs from 0 to 1 along this piece.
    // For i = 1 the pairs start at 2 and 4, and the triangles are 4, 3, 2 and 5, 3, 4.
    addPair(loop[i - 1], 0);
    const auto outer = static_cast<int32_t>(band.Vertices.size());
    addPair(loop[i], 1);
    band.Triangles.insert(band.Triangles.end(), {outer, outer - 1, outer - 2, outer + 1, outer - 1, outer});
  }
  const auto count = static_cast<int32_t>(band.Vertices.size());
  band.Triangles.insert(band.Triangles.end(), {0, count - 1, count - 2, 1, count - 1, 0});
  return band;
}

}  // namespace WorldMap
