/*
 * Moves all enabled animated components once in each frame's motion stage. A component enters the
 * list when it is enabled and leaves an empty place when it is disabled; the gaps are closed after
 * a run. Each component remembers its place, which must match its index in the list.
 */
#include "engine/animation/AnimatedComponent.h"

#include <algorithm>
#include <vector>

#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/SceneControl.h"

namespace Engine {

class AnimationStage {
 public:
  static void Add(AnimatedComponent& component) {
    Join();
    component.m_place = s_components.size();
    s_components.push_back(&component);
  }
  static void Remove(AnimatedComponent& component) {
    // The place is emptied and not erased, because Run may be going through the list by index just
    // now.
    s_components[component.m_place] = nullptr;
    s_hasGaps = true;
  }

 private:
  static void Join() {
    static bool hasJoined = false;
    if (hasJoined) return;
    hasJoined = true;
    s_fixedTime = Clock::FixedTime();
    FrameLoop::Add(FrameStage::Motion, Run);
    // Otherwise the first difference after a reset would be measured from a time before it.
    SceneControl::AtReset([] { s_fixedTime = 0; });
  }

  static void Run() {
    const double fixedTime = Clock::FixedTime();
    // Two fixed steps of 0.02 since the last run give 0.04; a frame without a step gives 0.
    const FrameTimes times{Clock::Delta(), fixedTime - s_fixedTime, Clock::UnscaledDelta()};
    s_fixedTime = fixedTime;
    // What is enabled meanwhile begins with the next frame.
    const size_t count = s_components.size();
    for (size_t place = 0; place < count; ++place) {
      // Read anew at each place, since an earlier Move may have disabled this component or made
      // the list grow.
      AnimatedComponent* component = s_components[place];
      if (component) Guarded([&] { component->Move(times); });
    }
    if (s_hasGaps) CloseGaps();
  }

  static void CloseGaps() {
    std::erase(s_components, nullptr);
    for (size_t place = 0; place < s_components.size(); ++place) s_components[place]->m_place = place;
    s_hasGaps = false;
  }

  static inline std::vector<AnimatedComponent*> s_components;
  static inline bool s_hasGaps = false;
  static inline double s_fixedTime = 0;
};

void AnimatedComponent::OnEnabled() {
  AnimationStage::Add(*this);
}
void AnimatedComponent::OnDisabled() {
  AnimationStage::Remove(*this);
}

}  // namespace Engine
