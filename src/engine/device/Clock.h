#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// The frame's times. They stand still during a frame, all but RealTime, which is read live.
// Kept in doubles; callers get single floats where the game's rules compute with them.
class Clock {
 public:
  static int32_t FrameNumber();

  static float Time();  // game time: scaled, stands still at time scale 0
  static float Delta();
  static float UnscaledTime();
  static float UnscaledDelta();
  static float FixedTime();
  static float FixedStep();  // 0.063 s from the start
  static void SetFixedStep(float seconds);
  static float TimeSinceSceneLoaded();
  static float RealTime();      // since the start, running on through pauses
  static double PreciseTime();  // the same clocks without loss, for the platform's own use
  static double PreciseUnscaledTime();
  static double PreciseRealTime();

  static float TimeScale();
  static void SetTimeScale(float scale);
  static int32_t TargetFrameRate();
  static void SetTargetFrameRate(int32_t framesPerSecond);

  // The device's calendar clock, in milliseconds since 1970; any thread may ask.
  static int64_t UtcMilliseconds();
  // The local time's offset from UTC at that moment.
  static int32_t UtcOffsetSeconds(int64_t utcSeconds);

  static void Describe(TypeInfo<Clock>& type);
};

}  // namespace Engine
