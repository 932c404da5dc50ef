#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// The frame's times, which stand still during a frame, and the clocks below them, which are read live on any thread.
// Kept in doubles; callers get single floats where the game's rules compute with them.
//
// How long something takes is measured by AwakeTime, which never goes back and leaves out the time away: the device's
// sleep, and the pause of a minimised game. Time-outs, waits and all that plays use it. Scripts have it as
// `unscaledTime`, as it was when the frame began. RealTime never goes back either, but goes on while the player is
// away, as the server's time does. UtcMilliseconds is for dates only, since players set that clock.
class Clock {
 public:
  // How many frames there have been.
  static int32_t FrameNumber();

  // The game's time in seconds. It runs at `timeScale` and stands still in a pause.
  static float Time();
  // Seconds of the game's time since the last frame.
  static float Delta();
  // Seconds since the start, whatever the game's speed is. It leaves out the time while the game is minimised.
  static float UnscaledTime();
  // Seconds since the last frame, whatever the game's speed is.
  static float UnscaledDelta();
  // The game's time at the last fixed step.
  static float FixedTime();
  static float FixedStep();  // seconds of game time from one fixed step to the next; 0.063 at first
  static void SetFixedStep(float seconds);
  // Seconds of the game's time since the scene was opened.
  static float TimeSinceSceneLoaded();
  static double PreciseTime();  // the same clocks without loss, for the platform's own use
  static double PreciseUnscaledTime();

  static double AwakeTime();  // since the start, without the time away
  static float RealTime();    // since the start, running on through pauses and sleep
  static double PreciseRealTime();

  // The game's speed: 1 is normal, 2 twice as fast, 0 stands still.
  static float TimeScale();
  static void SetTimeScale(float scale);
  // The most frames a second; -1 is as many as the screen shows.
  static int32_t TargetFrameRate();
  static void SetTargetFrameRate(int32_t framesPerSecond);

  // The device's calendar clock, in milliseconds since 1970.
  static int64_t UtcMilliseconds();
  // The local time's offset from UTC at that moment, in the time zone where the device is now.
  static int32_t UtcOffsetSeconds(int64_t utcSeconds);

  static void Describe(TypeInfo<Clock>& type);
};

}  // namespace Engine
