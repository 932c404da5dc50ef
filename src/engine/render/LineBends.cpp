#include "engine/render/LineBends.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Engine {
namespace {

// What rounding may have moved a point by whose coordinates were computed step by step.
float RoundingOf(std::span<const Vector3> points) {
  float largest = 0;
  for (const Vector3 point : points)
    largest = std::max({largest, std::abs(point.x), std::abs(point.y), std::abs(point.z)});
  return largest * 1e-6f;
}

}  // namespace

std::vector<uint32_t> BendsOf(std::span<const Vector3> points) {
  std::vector<uint32_t> bends;
  if (points.empty()) return bends;
  const float tolerance = RoundingOf(points), squaredTolerance = tolerance * tolerance;
  bends.push_back(0);
  // Pieces that are still to be looked at, the first one last. A piece that isn't straight is cut where it is furthest
  // from being so.
  std::vector<std::pair<uint32_t, uint32_t>> pieces = {{0, static_cast<uint32_t>(points.size()) - 1}};
  while (!pieces.empty()) {
    const auto [first, last] = pieces.back();
    pieces.pop_back();
    const Vector3 step = (points[last] - points[first]) / static_cast<float>(std::max(last - first, 1u));
    float furthest = squaredTolerance;
    uint32_t cut = first;
    for (uint32_t i = first + 1; i < last; ++i) {
      const float distance = (points[first] + step * static_cast<float>(i - first) - points[i]).SquaredLength();
      if (distance <= furthest) continue;
      furthest = distance;
      cut = i;
    }
    if (cut == first) {
      if (last > first) bends.push_back(last);
    } else {
      pieces.emplace_back(cut, last);
      pieces.emplace_back(first, cut);
    }
  }
  return bends;
}

}  // namespace Engine
