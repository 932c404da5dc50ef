#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/media/SkeletonPlayer.h"
#include "engine/motion/AnimatedComponent.h"

namespace Engine {

// A skeleton in a canvas, whose animations run in game time.
class SkeletonGraphic final : public Graphic, public SkeletonPlayer, public Animated {
 public:
  static void Describe(TypeInfo<SkeletonGraphic>& type);

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  void BuildMesh(MeshBuilder&) override {}  // its images are on the bone nodes

 private:
  void Move(const FrameTimes& times) override;
};

}  // namespace Engine
