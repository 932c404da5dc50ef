#include "engine/media/SkeletonGraphic.h"

#include "engine/device/Clock.h"
#include "engine/media/MediaStage.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

void SkeletonGraphic::OnEnabled() {
  Graphic::OnEnabled();
  MediaStage::Join({this, &SkeletonGraphic::Step});
  StartFirstAnimation();
}

void SkeletonGraphic::OnDisabled() {
  Graphic::OnDisabled();
  MediaStage::Leave({this, &SkeletonGraphic::Step});
}

void SkeletonGraphic::Step() {
  Advance(Clock::Delta());
}

void SkeletonGraphic::Describe(TypeInfo<SkeletonGraphic>& type) {
  type.Base<Graphic>().Base<SkeletonPlayer>();
}

}  // namespace Engine
