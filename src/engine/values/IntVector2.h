#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

// A pair of integers: a size in pixels, a cell of a grid. Templates write it as "3 4".
struct IntVector2 {
  int32_t x = 0, y = 0;

  IntVector2 operator+(IntVector2 other) const { return {x + other.x, y + other.y}; }
  IntVector2 operator-(IntVector2 other) const { return {x - other.x, y - other.y}; }
  bool operator==(const IntVector2&) const = default;
  explicit operator Vector2() const { return {static_cast<float>(x), static_cast<float>(y)}; }

  static void Describe(TypeInfo<IntVector2>& type);
};

}  // namespace Engine
