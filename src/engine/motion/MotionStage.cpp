/*
 * Hooks tweens and triggers into the frame loop: one group of tweens steps in the motion stage,
 * the other in the late one, and a scene reset clears both tweens and triggers.
 */
#include "engine/motion/MotionStage.h"

#include "engine/device/Clock.h"
#include "engine/motion/Tweens.h"
#include "engine/physics/Triggers.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/SceneControl.h"

namespace Engine {
namespace {

void Run() {
  Tweens::Step(false, Clock::Delta(), Clock::UnscaledDelta());
  // Follows the step, so that overlaps are judged by where the tweens have just put things.
  Triggers::Compare();
}
void RunLate() {
  Tweens::Step(true, Clock::Delta(), Clock::UnscaledDelta());
}

}  // namespace

void MotionStage::Join() {
  FrameLoop::Add(FrameStage::Motion, Run);
  FrameLoop::Add(FrameStage::LateMotion, RunLate);
  SceneControl::AtReset(Reset);
}

void MotionStage::Reset() {
  Tweens::Clear();
  Triggers::Clear();
}

}  // namespace Engine
