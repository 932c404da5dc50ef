#pragma once

#include <cstdint>

#include "engine/values/IntVector2.h"

namespace Engine {

// A rectangle of cells or pixels. It includes its lower edges and excludes its upper ones.
struct IntRectangle {
  int32_t x = 0, y = 0, width = 0, height = 0;

  bool Contains(IntVector2 point) const {
    return point.x >= x && point.x < int64_t{x} + width && point.y >= y && point.y < int64_t{y} + height;
  }
  bool operator==(const IntRectangle&) const = default;

  static void Describe(TypeInfo<IntRectangle>& type);
};

}  // namespace Engine
