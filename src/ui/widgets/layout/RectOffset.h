#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"

// A padding: whole units on each side of a rectangle.
struct RectOffset {
  int32_t left = 0, right = 0, top = 0, bottom = 0;

  float Horizontal() const { return static_cast<float>(left) + static_cast<float>(right); }
  float Vertical() const { return static_cast<float>(top) + static_cast<float>(bottom); }
  bool operator==(const RectOffset&) const = default;

  static void Describe(Engine::TypeInfo<RectOffset>& type);
};
