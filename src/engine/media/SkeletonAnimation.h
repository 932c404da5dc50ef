#pragma once

#include "engine/media/SkeletonPlayer.h"
#include "engine/motion/AnimatedComponent.h"
#include "engine/values/Vectors.h"

namespace Engine {

// A skeleton in the scene, whose animations run in game time.
class SkeletonAnimation final : public AnimatedComponent, public SkeletonPlayer {
 public:
  static void Describe(TypeInfo<SkeletonAnimation>& type);

  Colour colour{1, 1, 1, 1};

  void OnEnabled() override;

 private:
  void Move(const FrameTimes& times) override;
};

}  // namespace Engine
