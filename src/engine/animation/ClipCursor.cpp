/*
 * Tracks how far a clip has played and collects the events on the way. Move shifts the time first,
 * then PassEvents gathers what lies between `passed` and the new time, and Call runs it later.
 */
#include "engine/animation/ClipCursor.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Component.h"
#include "engine/values/Repeats.h"

namespace Engine {

void PassedEvents::Call(const Component& player) {
  if (m_events.empty()) return;
  std::ranges::stable_sort(m_events, {}, &Event::moment);
  for (const Event& event : m_events) {
    // Checked before each event, since a receiver may destroy the player.
    if (player.IsDestroyed()) return;
    event.call.Run(player.GetNode());
  }
}

void ClipCursor::Move(double seconds, double length, bool isLooping) {
  time += seconds;
  if (seconds >= 0) return;
  // With a length of 2, a looping clip at -0.5 goes on at 1.5.
  if (time < 0) time = isLooping ? length + std::fmod(time, length) : 0;
  passed = time;
}

void ClipCursor::PassEvents(const AnimationClip& clip, bool isLooping, double rate, double moment,
                            PassedEvents& events) {
  const double from = passed, to = time + kClose;
  if (to <= from) return;
  passed = to;
  const double length = std::max<double>(clip.length, kClose);
  for (const ClipEvent& event : clip.events) {
    const double first = std::clamp<double>(event.time, 0, length);
    // The first pass in which the event comes after `from`.
    const double pass = isLooping ? std::max(0.0, std::floor((from - first) / length) + 1) : 0;
    // With a length of 2, an event at 0.5 and `from` at 3, the pass is floor(1.25) + 1 = 2, so it
    // comes next at 4.5.
    double at = first + pass * length;
    for (int left = kMostRepeats; at <= to && left > 0; at += length, --left) {
      if (at > from) events.Add(moment - (time - at) / rate, event);
      if (!isLooping) break;
    }
  }
}

}  // namespace Engine
