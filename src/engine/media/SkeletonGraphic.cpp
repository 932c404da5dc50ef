#include "engine/media/SkeletonGraphic.h"

#include "engine/values/TypeInfo.h"

namespace Engine {

void SkeletonGraphic::OnEnabled() {
  Graphic::OnEnabled();
  JoinFrames();
  StartFirstAnimation();
}

void SkeletonGraphic::OnDisabled() {
  Graphic::OnDisabled();
  LeaveFrames();
}

void SkeletonGraphic::Move(const FrameTimes& times) {
  Advance(static_cast<float>(times.game));
}

void SkeletonGraphic::Describe(TypeInfo<SkeletonGraphic>& type) {
  type.Base<Graphic>().Base<SkeletonPlayer>();
}

}  // namespace Engine
