#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// The frame's times, which stand still during a frame, and the clocks below them, which are read live on any thread.
// Kept in doubles; callers get single floats where the game's rules compute with them.
//
// How long something takes is measured by AwakeTime, which never goes back and leaves out the time away: the device's
// sleep, and the pause of a minimised game. Time-outs, waits and all that plays use it, and the unscaled frame times are
// its differences. RealTime never goes back either, but goes on while the player is away, as the server's time does.
// UtcMilliseconds is for dates only, since players set that clock.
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
  static double PreciseTime();  // the same clocks without loss, for the platform's own use
  static double PreciseUnscaledTime();

  static double AwakeTime();  // since the start, without the time away
  static float RealTime();    // since the start, running on through pauses and sleep
  static double PreciseRealTime();

  static float TimeScale();
  static void SetTimeScale(float scale);
  static int32_t TargetFrameRate();
  static void SetTargetFrameRate(int32_t framesPerSecond);

  // The device's calendar clock, in milliseconds since 1970.
  static int64_t UtcMilliseconds();
  // The local time's offset from UTC at that moment, in the time zone where the device is now.
  static int32_t UtcOffsetSeconds(int64_t utcSeconds);

  static void Describe(TypeInfo<Clock>& type);
};

}  // namespace Engine
