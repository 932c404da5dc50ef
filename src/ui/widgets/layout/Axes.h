#pragma once

#include <cmath>

#include "engine/canvas/LayoutSource.h"
#include "engine/values/Vectors.h"

// For rules that are written once and hold along either axis.
namespace Widgets {

using Engine::Axis;

inline constexpr Axis kBothAxes[] = {Axis::Horizontal, Axis::Vertical};

inline float Along(Axis axis, Engine::Vector2 vector) {
  return axis == Axis::Horizontal ? vector.x : vector.y;
}
// The vector with another component along the axis.
inline Engine::Vector2 With(Axis axis, float component, Engine::Vector2 vector = {}) {
  (axis == Axis::Horizontal ? vector.x : vector.y) = component;
  return vector;
}
inline Engine::Vector2 Times(Engine::Vector2 a, Engine::Vector2 b) {
  return {a.x * b.x, a.y * b.y};
}
inline bool IsFinite(Engine::Vector2 vector) {
  return std::isfinite(vector.x) && std::isfinite(vector.y);
}

}  // namespace Widgets
