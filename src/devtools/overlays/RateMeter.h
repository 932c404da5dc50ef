#pragma once

#include <cstdint>

#include "engine/device/Clock.h"

namespace DevTools {

// Frames per real second, averaged over samples of some length.
struct RateMeter {
  void Restart() {
    sampleStart = Engine::Clock::PreciseRealTime();
    frames = 0;
  }

  // True when this frame has ended a sample of more than `interval` seconds, and `rate` is new.
  bool CountFrame(float interval) {
    ++frames;
    const double seconds = Engine::Clock::PreciseRealTime() - sampleStart;
    if (seconds <= interval || seconds <= 0) return false;
    rate = static_cast<float>(frames / seconds);
    Restart();
    return true;
  }

  double sampleStart = 0;
  int32_t frames = 0;
  float rate = 0;
};

}  // namespace DevTools
