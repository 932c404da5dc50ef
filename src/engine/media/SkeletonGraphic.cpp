/*
 * Joins the frames while enabled, starts the first animation and advances the tracks by game time.
 */
#include "engine/media/SkeletonGraphic.h"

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

}  // namespace Engine
