#pragma once

#include "engine/media/SkeletonPlayer.h"
#include "engine/motion/AnimatedComponent.h"
#include "engine/values/Vectors.h"

namespace Engine {

// Shows an animated skeleton in the scene, in game time.
class SkeletonAnimation final : public AnimatedComponent, public SkeletonPlayer {
 public:
  static void Describe(TypeInfo<SkeletonAnimation>& type);

  Colour colour{1, 1, 1, 1};

  void OnEnabled() override;

 private:
  void Move(const FrameTimes& times) override;
};

}  // namespace Engine
