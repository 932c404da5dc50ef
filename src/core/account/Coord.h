#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"

// A position on a grid.
struct Coord {
  Coord(int32_t x, int32_t y) : m_x(x), m_y(y) {}

  int32_t m_x;
  int32_t m_y;

  static void Describe(Engine::TypeInfo<Coord>& type);
};
