#pragma once

#include "base/tween/Groups.h"
#include "base/tween/Steps.h"
#include "base/tween/TweenRunner.h"

// The motions that scripts and scrolling lists use.
namespace MVTweenExtend {

// The pace of a motion.
enum class SmoothType { None, Sin, Quart, Quadratic, Expo, Back };
// In which space a motion moves the node: the world, its parent or its rectangle.
enum class PosType { World, Local, Rect };

struct Family {
  using SmoothType = MVTweenExtend::SmoothType;
  using PosType = MVTweenExtend::PosType;
  static constexpr const char* kName = "MVTweenExtend";
  static constexpr const char* kCallName = "CallFunc";
  // So a curve that overshoots ends its motion at the first moment that it reaches the end value.
  static constexpr bool kEndsWithSmoothedValue = true;
  static float Smooth(SmoothType type, float time);
};

using Motion = TweenActions::Motion<Family>;
using Sequence = TweenActions::Sequence<Family>;
using Spawn = TweenActions::Spawn<Family>;
using Repeat = TweenActions::Repeat<Family>;
using CallFunc = TweenActions::Call<Family>;
using Progress = TweenActions::Progress<Family>;
using Move = TweenActions::Move<Family>;
using Tween = TweenActions::Tween<Family>;

}  // namespace MVTweenExtend
