/*
 * With a duration of 2 it is back where it started every 4 seconds.
 */
#include "city/scene/TweenRotate.h"

#include "engine/motion/Tweens.h"

void TweenRotate::OnStart() {
  Engine::Tweens::RotateLocalTo(&GetNode(), endValue, duration)
      ->SetEase(Engine::Ease::Linear)
      ->SetLoops(-1, Engine::Tween::LoopStyle::BackAndForth);
}
