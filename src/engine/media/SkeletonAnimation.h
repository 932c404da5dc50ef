#pragma once

#include "engine/media/SkeletonPlayer.h"
#include "engine/scene/Component.h"
#include "engine/values/Vectors.h"

namespace Engine {

// Shows an animated skeleton in the scene, in game time.
class SkeletonAnimation final : public Component, public SkeletonPlayer {
 public:
  static void Describe(TypeInfo<SkeletonAnimation>& type);

  Colour colour{1, 1, 1, 1};

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Step();
};

}  // namespace Engine
