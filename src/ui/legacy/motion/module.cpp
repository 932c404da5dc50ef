/*
 * Adds the motion components to the engine's class registry and gives the names under which the
 * members of the label, its steps and the curve move are reached.
 */
#include "ui/legacy/module.h"

#include "engine/values/Fields.h"
#include "engine/values/TypeInfo.h"
#include "ui/legacy/motion/MVCurveMove.h"
#include "ui/legacy/motion/MVTweenLabel.h"
#include "ui/legacy/motion/NodeTweeners.h"

using Engine::TypeInfo;

void MVTweenLabel::TweenParam::Describe(TypeInfo<TweenParam>& type) {
  type.Constructor<>();
  Engine::DescribeFields<&TweenParam::text, &TweenParam::scale, &TweenParam::showTime>(type);
}

void MVTweenLabel::Describe(TypeInfo<MVTweenLabel>& type) {
  using T = MVTweenLabel;
  // Defaults belongs to the method before it: SetOnFinished without an argument passes nullptr,
  // which removes the listeners.
  type.Field<&T::tweenParams>("tweenParams")
      .State<&T::onFinished>("onFinished")
      .Method<&T::Begin>("Begin")
      .Method<&T::TweenNum>("TweenNum")
      .Method<&T::SetOnFinished>("SetOnFinished")
      .Defaults(nullptr)
      .Method<&T::EndShowTween>("EndShowTween")
      .Method<&T::FinishShowTween>("FinishShowTween");
}

void MVCurveMove::Describe(TypeInfo<MVCurveMove>& type) {
  // The nullptr is for end_callback, the last parameter of Begin.
  type.Method<&MVCurveMove::Begin>("Begin").Defaults(nullptr).Method<&MVCurveMove::Stop>("Stop");
}

void DescribeLegacyMotion(Engine::ClassRegistry& registry) {
  registry.Add<MVTweenLabel>();
  registry.Add<MVTweenPosition>();
  registry.Add<MVTweenRotation>();
  registry.Add<MVTweenScale>();
  registry.Add<MVCurveMove>();
}
