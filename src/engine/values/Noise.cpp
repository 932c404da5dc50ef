#include "engine/values/Noise.h"

#include <cmath>
#include <cstdint>

#include "engine/values/Numbers.h"

namespace Engine {
namespace {

// The slope of a lattice point, one of eight directions, times the offset from that point.
float NoiseSlope(uint32_t column, uint32_t row, float dx, float dy) {
  static constexpr float kGradients[8][2] = {{1, 1}, {-1, 1}, {1, -1}, {-1, -1}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}};
  uint32_t hash = column * 0x9E3779B1u + row * 0x85EBCA77u;
  hash = (hash ^ hash >> 15) * 0x2C1B3C6Du;
  hash = (hash ^ hash >> 12) * 0x297A2D39u;
  const float* gradient = kGradients[hash >> 29];
  return gradient[0] * dx + gradient[1] * dy;
}

// From a to b, with a first and second derivative of 0 at both ends.
float NoiseBlend(float a, float b, float t) {
  return a + (b - a) * (t * t * t * (t * (t * 6 - 15) + 10));
}

}  // namespace

float GradientNoise(float x, float y) {
  if (!std::isfinite(x) || !std::isfinite(y)) return 0.5f;
  const float left = std::floor(x), bottom = std::floor(y), dx = x - left, dy = y - bottom;
  const auto column = static_cast<uint32_t>(ToInteger(left)), row = static_cast<uint32_t>(ToInteger(bottom));
  const float lower = NoiseBlend(NoiseSlope(column, row, dx, dy), NoiseSlope(column + 1, row, dx - 1, dy), dx);
  const float upper =
      NoiseBlend(NoiseSlope(column, row + 1, dx, dy - 1), NoiseSlope(column + 1, row + 1, dx - 1, dy - 1), dx);
  return 0.5f + 0.5f * NoiseBlend(lower, upper, dy);
}

}  // namespace Engine
