/*
 * Starts the first animation on enabling and advances the tracks by game time.
 */
#include "engine/media/SkeletonAnimation.h"

namespace Engine {

void SkeletonAnimation::OnEnabled() {
  AnimatedComponent::OnEnabled();
  StartFirstAnimation();
}

void SkeletonAnimation::Move(const FrameTimes& times) {
  Advance(static_cast<float>(times.game));
}

}  // namespace Engine
