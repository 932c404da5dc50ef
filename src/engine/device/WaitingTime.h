#pragma once

#include <algorithm>
#include <utility>

#include "engine/device/Clock.h"

namespace Engine {

// How long something was waited for that other threads or computers do, for time-outs. At most a second counts from one
// look to the next, because it may have come while the game stood still. So look once a frame.
class WaitingTime {
 public:
  double Seconds() {
    const double now = Clock::AwakeTime();
    return m_seconds += std::min(now - std::exchange(m_lookedAt, now), 1.0);
  }

 private:
  double m_lookedAt = Clock::AwakeTime(), m_seconds = 0;
};

}  // namespace Engine
