#pragma once

#include <span>
#include <vector>

#include "engine/values/Vectors.h"
#include "worldmap/borders/Outline.h"

// From the corners of a loop to what is drawn of it, in world units.
namespace WorldMap {

constexpr int32_t kCellsPerBlock = 3, kCellsPerWorldUnit = 10;

// Where a server map lies among the others.
struct ServerMapPlace {
  int32_t row = 0, col = 0;
};

struct OverviewMeshData {
  std::vector<Engine::Vector3> Vertices;
  std::vector<int32_t> Triangles;
  std::vector<Engine::Vector2> UV;
};

std::vector<Engine::Vector3> BorderPoints(std::span<const BorderCorner> loop, ServerMapPlace place);

// A band along the inside of the loop: a quad for each straight run, with u along it and v from the outside in. The
// closing quad shares its vertices with its neighbours, so its u is 1 throughout.
OverviewMeshData BorderBand(std::span<const BorderCorner> loop, ServerMapPlace place, float width);

}  // namespace WorldMap
