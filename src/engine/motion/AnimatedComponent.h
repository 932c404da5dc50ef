#pragma once

#include <cstddef>

#include "engine/scene/Component.h"

namespace Engine {

// How long a frame is, by each of the clocks.
struct FrameTimes {
  double game = 0;
  double fixed = 0;  // its fixed steps together
  double unscaled = 0;
};

// Base of what is updated in the motion stage of every frame: animators, timelines, sounds, particles. Those that don't
// play cost one call. They are updated in the order of registration. What begins after that stage gets a frame of no
// length before it is drawn, so that it shows its beginning.
class Animated {
 public:
  virtual ~Animated() = default;

 protected:
  void JoinFrames();
  void LeaveFrames();
  void NoteBeginning();  // when it begins to play; joining counts as such
  virtual void Move(const FrameTimes& times) = 0;

 private:
  friend class AnimationStage;
  size_t m_place = 0;
};

// A component that is updated in the motion stage while it is active and enabled.
class AnimatedComponent : public Component, public Animated {
 public:
  void OnEnabled() override { JoinFrames(); }
  void OnDisabled() override { LeaveFrames(); }
};

}  // namespace Engine
