#include "engine/media/SkeletonAnimation.h"

#include "engine/device/Clock.h"
#include "engine/media/MediaStage.h"

namespace Engine {

void SkeletonAnimation::OnEnabled() {
  MediaStage::Join({this, &SkeletonAnimation::Step});
  StartFirstAnimation();
}

void SkeletonAnimation::OnDisabled() {
  MediaStage::Leave({this, &SkeletonAnimation::Step});
}

void SkeletonAnimation::Step() {
  Advance(Clock::Delta());
}

}  // namespace Engine
