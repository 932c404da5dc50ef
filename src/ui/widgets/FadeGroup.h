/*
 * Builds a tween that reads and writes the group's alpha through its accessors, with the group
 * itself as target.
 */
#pragma once

#include "engine/canvas/CanvasGroup.h"
#include "engine/motion/Tweens.h"

namespace Widgets {

inline Engine::TweenHandle FadeGroup(Engine::CanvasGroup& group, float alpha, float seconds) {
  using Engine::CanvasGroup;
  return Engine::Tweens::To<float>({&group, &CanvasGroup::Alpha}, {&group, &CanvasGroup::SetAlpha}, alpha, seconds)
      ->SetTarget(&group);
}

}  // namespace Widgets
