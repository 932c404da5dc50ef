#pragma once

#include <cstdint>
#include <optional>

#include "engine/device/Clock.h"

namespace Engine {

// Controls Clock: how the frame loop moves the clocks on, and how tests set them by hand.
class ClockControl {
 public:
  // Begins a frame of these lengths, taken as given.
  static void BeginFrame(double delta, double unscaledDelta);
  // Begins a frame as long as the last one took. The scaled time is capped, so that a stall cannot cause a storm of
  // fixed steps; the unscaled time is not.
  static void BeginLiveFrame();
  // The scaled length of a frame with a fixed step of that many seconds: capped like that of a live frame, but never
  // below the step itself.
  static double ScaledLength(double step);
  // Sleeps until the next live frame is due by the target frame rate, or by the screen's when there is no target.
  static void WaitForLiveFrame();
  // Moves the fixed time on by one step while the frame's game time holds one: `while (BeginFixedStep()) ...`
  static bool BeginFixedStep();
  static double PreciseFixedStep();
  static void SceneLoaded();

  // Awake time stands still during a pause.
  static void SetPaused(bool isPaused);
  // Whether the device has slept since the last call.
  static bool HasSlept();

  // Clocks set by hand stand still, but for the unscaled length of each frame begun by hand. Without a value they are
  // the device's own again.
  static void SetRealTime(std::optional<double> seconds);
  static void SetUtcMilliseconds(std::optional<int64_t> milliseconds);
  static void SetUtcOffsetSeconds(std::optional<int32_t> seconds);
  // Moves the clocks on as a sleep of the device does, whether they are set by hand or not.
  static void Sleep(double seconds);
};

}  // namespace Engine
