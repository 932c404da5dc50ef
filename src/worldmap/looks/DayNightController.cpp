/*
 * Turns the time of day into light once a second. UpdateCycle refreshes the cycle's length, has
 * UpdateFX show the current Daylight, then moves the time. Derived controllers add their own
 * lights through ShowLights.
 */
#include "worldmap/looks/DayNightController.h"

#include <algorithm>

#include "core/settings/Const.h"
#include "engine/render/PropertyValues.h"

using Engine::Colour;

namespace {

void PublishDayNightColour(Colour colour) {
  Engine::ShaderGlobals::Values().SetColour("_DayNightColor", colour);
}

}  // namespace

namespace WorldMap {

// Night raises the upper bound and day the lower one. With a night share of 0.25, a daytime
// minimum of 0.5 becomes 0.625.
float DayNightCycle::Daylight::Intensity(float min, float max) const {
  (isNight ? max : min) *= nightShare + 1;
  return min + blend * (max - min);
}

Colour DayNightCycle::Daylight::Light(Colour night, Colour day) const {
  Colour colour = Colour::Lerp(night, day, blend);
  colour.a = 255;
  return colour;
}

// With the default durations both shares are 60 / 240 = 0.25: time 0.2 gives a blend of 0.25, time
// 0.4 gives 0.5, and from 2/3 on the clamp holds it at 1.
DayNightCycle::Daylight DayNightCycle::Now() const {
  const auto shareOf = [&](float seconds) { return secondsInFullDay > 0 ? seconds / secondsInFullDay : 0; };
  const float time = currentTimeOfDay, night = shareOf(updateNightRateInSeconds), day = shareOf(updateDayRateInSeconds);
  const float share = time <= night ? night : time <= night + day ? day : night + day;
  return {std::clamp(time * (share + 1), 0.0f, 1.0f), night, time <= night};
}

void DayNightCycle::UpdateFX() {
  const Daylight now = Now();
  ShowLights(now);
  Engine::SceneSettings::current.ambientColour = now.Light(ambientNightColor, ambientDayColor);
  Engine::SceneSettings::current.fogColour = now.Light(fogNightColor, fogDayColor);
  PublishDayNightColour(Colour::Lerp(goNightColor, goDayColor, now.blend));
}

void DayNightCycle::UpdateCycle() {
  secondsInFullDay = updateDayRateInSeconds + updateNightRateInSeconds + updateAllDayRateInSeconds;
  UpdateFX();
  // Without a positive length there is nothing to divide by, so the time stands still.
  if (!(secondsInFullDay > 0)) return;
  // By default a step is 1/240, so one way takes about 240 steps. The time may pass an end
  // slightly before it turns.
  currentTimeOfDay += static_cast<float>(flag) / secondsInFullDay;
  if (currentTimeOfDay >= 1) flag = -1;
  if (currentTimeOfDay <= 0) flag = 1;
}

void DayNightCycle::BeginCycle() {
  m_hasBegun = true;
  UpdateCycle();
  CallLater("UpdateCycle", 1, 1);
}

void DayNightCycle::OnEnabled() {
  // Resumes the calls that OnDisabled cancelled. Before OnStart has begun the cycle, this does
  // nothing.
  if (m_hasBegun) BeginCycle();
}

}  // namespace WorldMap

void DayNightController::ShowLights(const Daylight& daylight) {
  if (sun) {
    sun->intensity = daylight.Intensity(minIntensity, maxIntensity);
    sun->colour = daylight.Light(nightColor, dayColor);
  }
  if (fillLight) {
    fillLight->intensity = daylight.Intensity(minFillIntensity, maxFillIntensity);
    fillLight->colour = daylight.Light(fillNightColor, fillDayColor);
  }
}

void DayNightControllerBaked::OnStart() {
  // The cycle isn't begun for white, so enabling the component again won't start it either.
  Const::NEED_DAYNIGHT ? BeginCycle() : PublishDayNightColour(Colour::White);
}
