#pragma once

#include <vector>

#include "engine/animation/AnimationClip.h"

namespace Engine {

class Component;

// Events that a frame has passed, in the order of their time. They are called when everything has moved on, so that a
// receiver finds the state of the frame's end and may play something else.
class PassedEvents {
 public:
  void Add(double moment, const EventCall& call) { m_events.push_back({moment, call}); }
  // On the component's node, for as long as that component plays.
  void Call(const Component& player);

 private:
  struct Event {
    double moment;  // in seconds since the frame began
    EventCall call;
  };
  std::vector<Event> m_events;
};

// How far a clip has been played.
struct ClipCursor {
  // The tolerance for comparing times, since frame lengths have rounding errors.
  static constexpr double kClose = 1e-5;

  double time = 0;  // in seconds; it keeps growing through all passes of a looping clip, and past the end of others
  double passed = -kClose;  // events up to here were called

  void Jump(double to) {
    time = to;
    passed = to - kClose;
  }
  // By seconds of the clip. Backwards it calls no events; a looping clip goes on from its end, others stop at 0.
  void Move(double seconds, double length, bool isLooping);
  // The events passed since the last call. `rate` is how many of the clip's seconds pass in one of the frame, which
  // ends at `moment`.
  void PassEvents(const AnimationClip& clip, bool isLooping, double rate, double moment, PassedEvents& events);
};

}  // namespace Engine
