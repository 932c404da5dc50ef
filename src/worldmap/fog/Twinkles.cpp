/*
 * Blends the two colours of a twinkle by the time since it began, and picks the colours that
 * belong to a twinkle type.
 */
#include "worldmap/fog/Twinkles.h"

#include <cmath>

#include "engine/device/ContentMistakes.h"
#include "engine/values/Curve.h"
#include "engine/values/Numbers.h"

Engine::Colour TwinColor::At(const Engine::Curve* curve, float beginTime, float now) const {
  const float cycles = (now - beginTime) / speed;
  // Five seconds at speed 2 are 2.5 cycles, so the phase is 0.5. Speed 0 makes the quotient
  // infinite or NaN, which becomes phase 0.
  const float phase = std::isfinite(cycles) ? cycles - std::trunc(cycles) : 0;
  return Engine::Colour::Lerp(start_color, end_color, curve ? curve->At(phase) : 0);
}

std::optional<TwinColor> WorldMap::ColoursOfTwinkle(const std::vector<TwinColor>& list, int32_t type) {
  const size_t entry = type >= 1 && type <= 3 ? type : 0;
  if (entry < list.size()) return list[entry];
  Engine::ReportMistake("The fog's color_list has no entry for the twinkle type " + Engine::ToText(type) + ".");
  return std::nullopt;
}
