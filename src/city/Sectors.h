#pragma once

#include <cmath>

#include "engine/values/Vectors.h"

namespace City {

// Which of eight sectors holds an angle of -180 to 180 degrees: 0 is around 90, and they count clockwise. A border
// belongs to the sector with the lower number.
inline int SectorOfAngle(float degrees) {
  if (degrees > 112.5f && degrees < 157.5f) return 7;
  if (degrees >= 157.5f) return 6;
  for (int sector = 0; sector < 6; ++sector) {
    if (degrees >= 67.5f - 45.0f * static_cast<float>(sector)) return sector;
  }
  return 6;
}

inline int SectorOf(Engine::Vector2 direction) {
  return SectorOfAngle(std::atan2(direction.y, direction.x) * Engine::kDegrees);
}

}  // namespace City
