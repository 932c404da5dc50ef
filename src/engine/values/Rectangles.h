#pragma once

#include <algorithm>
#include <array>

#include "engine/values/Vectors.h"

namespace Engine {

// Bottom left, top left, top right, bottom right.
inline std::array<Vector2, 4> CornersOf(const Rectangle& rectangle) {
  const Vector2 low = rectangle.Min(), high = rectangle.Max();
  return {low, {low.x, high.y}, high, {high.x, low.y}};
}

// The intersection. An empty one has zero width or zero height.
inline Rectangle CommonPart(const Rectangle& a, const Rectangle& b) {
  const Vector2 low{std::max(a.x, b.x), std::max(a.y, b.y)};
  const Vector2 high{std::min(a.Max().x, b.Max().x), std::min(a.Max().y, b.Max().y)};
  return {low.x, low.y, std::max(0.0f, high.x - low.x), std::max(0.0f, high.y - low.y)};
}

// A rectangle of that size with its pivot at the origin. The pivot goes from (0, 0) at the bottom left to (1, 1).
inline Rectangle AroundPivot(Vector2 size, Vector2 pivot) {
  return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

}  // namespace Engine
