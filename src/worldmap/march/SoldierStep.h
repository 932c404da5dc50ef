#pragma once

#include <cmath>

#include "engine/values/Vectors.h"

// How a soldier walks toward his slot in a formation. Distances are divided by `scale` when that is above 0.
namespace WorldMap {

constexpr float kSoldierCatchUpFactor = 1.8f;

// On the ground: the height doesn't count.
inline bool IsSameSpot(Engine::Vector3 a, Engine::Vector3 b, float scale = 0) {
  const float tolerance = scale > 0 ? 0.001f * scale : 0.001f;
  return std::abs(a.x - b.x) < tolerance && std::abs(a.z - b.z) < tolerance;
}

// A soldier runs while he is far from the slot and slows down in two steps, to `nearestFactor` times the speed.
inline Engine::Vector3 StepSoldier(Engine::Vector3 from, Engine::Vector3 slot, float speed, float seconds,
                                   float nearestFactor, float scale = 0) {
  const float squared = (from - slot).SquaredLength();
  const double scaled = scale > 0 ? squared / scale : squared;
  const float factor = scaled >= 0.01 ? 5 : scaled > 0.0001 ? kSoldierCatchUpFactor : nearestFactor;
  return Engine::Vector3::MoveTowards(from, slot, speed * factor * seconds);
}

}  // namespace WorldMap
