#pragma once

#include <cstdint>
#include <span>

#include "engine/values/Vectors.h"

namespace Desktop {

// Which way the triangles of a closed surface turn: 1 when their corners go round anticlockwise as seen from outside,
// in a right-handed space, and -1 when they go the other way. 0 is a surface with an edge or a fold, whose inside can
// be seen. Corners at the same place count as one.
int32_t TurnOfClosedMesh(std::span<const Engine::Vector3> vertices, std::span<const int32_t> triangles);

}  // namespace Desktop
