#pragma once

#include <algorithm>
#include <cmath>

namespace Engine {

// The thickness of a line under or through a text. It is whole pixels, or it would be thicker in one row than in the
// next.
inline float StrokeThickness(float wanted, float unitsPerPixel) {
  return std::max(std::round(wanted / unitsPerPixel), 1.0f) * unitsPerPixel;
}

}  // namespace Engine
