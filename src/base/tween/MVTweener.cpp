/*
 * Makes the default curve on first use and returns it ever after.
 */
#include "base/tween/MVTweener.h"

const std::shared_ptr<Engine::Curve>& DefaultAnimationCurve() {
  static const auto curve = std::make_shared<Engine::Curve>(std::vector<Engine::CurveKey>{{0, 0, 0, 1}, {1, 1, 1, 0}});
  return curve;
}
