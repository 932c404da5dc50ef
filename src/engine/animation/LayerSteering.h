#pragma once

#include <string_view>

#include "engine/animation/Animator.h"

namespace Engine {

// For as long as it lives, one layer of an animator is advanced from outside, as by a timeline that plays a state
// there. Of several on one layer the last one has it, and the others wait until it has gone. The other layers follow
// the animator's own clock, but rest while all who steer the animator are paused.
class LayerSteering {
 public:
  LayerSteering(Animator& animator, int32_t layer);
  ~LayerSteering();
  LayerSteering(const LayerSteering&) = delete;
  LayerSteering& operator=(const LayerSteering&) = delete;

  int32_t Layer() const { return m_layer; }
  bool HasLayer() const;

  // Plays the state as it is so many seconds after its beginning. What it skips calls nothing.
  void PlayFrom(std::string_view state, double seconds);
  void Advance(double seconds);

  bool isPaused = false;

 private:
  Ref<Animator> m_animator;
  int32_t m_layer;
};

}  // namespace Engine
