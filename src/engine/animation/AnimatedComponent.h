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

// A component that moves on by itself in the motion stage of every frame while it is active and enabled. Those that
// don't play cost one call. They move in the order in which they were enabled.
class AnimatedComponent : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  virtual void Move(const FrameTimes& times) = 0;

 private:
  friend class AnimationStage;
  size_t m_place = 0;
};

}  // namespace Engine
