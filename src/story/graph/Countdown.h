#pragma once

#include <algorithm>
#include <cstdint>

#include "engine/values/Numbers.h"

namespace Story {

// Adds up frame times until a duration is reached. The sum has the precision of the stored duration, because its
// rounding decides the frame in which a node ends.
template <class Seconds>
struct Countdown {
  Seconds playingTime = 0;
  bool isPlaying = false;

  void Start() { *this = {0, true}; }
  void Stop() { *this = {}; }

  // True when it is playing and the duration has passed.
  bool Advance(float deltaTime, Seconds duration) {
    if (!isPlaying) return false;
    playingTime += deltaTime;
    return playingTime >= duration;
  }

  // From 0 to 100; a duration of 0 is over at once.
  int32_t Percent(Seconds duration) const {
    if (playingTime >= duration) return 100;
    return std::clamp(Engine::ToInteger(playingTime / duration * 100), 0, 100);
  }
};

}  // namespace Story
