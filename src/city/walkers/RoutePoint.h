#pragma once

#include <span>

#include "city/paths/FlagGrid.h"

namespace City {

// The current generation of walkers and managers keeps to the ground; the older one has heights.
enum class Generation : uint8_t { Current, Older };

struct RoutePoint {
  Cell cell;
  Engine::Vector3 position;  // in the space of the walker's parent
};

using Route = std::vector<RoutePoint>;

inline Engine::Vector3 OnGround(Engine::Vector3 position) {
  return {position.x, 0, position.z};
}

inline float LengthOfRoute(Engine::Vector3 from, std::span<const RoutePoint> route) {
  float length = 0;
  for (const RoutePoint& point : route) {
    length += Engine::Vector3::Distance(from, point.position);
    from = point.position;
  }
  return length;
}

}  // namespace City
