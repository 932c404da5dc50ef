#pragma once

#include <memory>
#include <utility>

#include "engine/motion/Tweens.h"
#include "engine/scene/Component.h"
#include "engine/values/Curve.h"

// Whether a tweener begins again at its end.
enum class TweenerStyle { Once, Loop };

// What tweeners start with: a straight line from 0 to 1. It is one shared curve, so a key that is changed on one
// tweener changes all that have not got a curve of their own.
const std::shared_ptr<Engine::Curve>& DefaultAnimationCurve();

// Plays a value from start to end whenever it is enabled. Derived components say how the value is read and written.
template <class T>
class MVTweener : public Engine::Component {
 public:
  using Style = TweenerStyle;
  Style style = Style::Once;
  std::shared_ptr<Engine::Curve> animationCurve = DefaultAnimationCurve();
  T startValue{}, endValue{};
  float duration = 0;
  Engine::TweenHandle tween;

  void OnEnabled() override {
    Kill();
    valueStartSet(startValue);
    tween = Engine::Tweens::To<T>(Getter(), Setter(), endValue, duration)
                ->SetTarget(this)
                ->SetEase(Engine::Ease(animationCurve))
                ->SetLoops(style == Style::Loop ? -1 : 1);
  }
  void OnDisabled() override { Kill(); }

  template <class Info>
  static void Describe(Info& type) {
    type.template Base<Engine::Component>()
        .template Field<&MVTweener::style>("style")
        .template Field<&MVTweener::animationCurve>("animationCurve")
        .template Field<&MVTweener::startValue>("startValue")
        .template Field<&MVTweener::endValue>("endValue")
        .template Field<&MVTweener::duration>("duration");
  }

 protected:
  virtual Engine::Getter<T> Getter() = 0;
  virtual Engine::Setter<T> Setter() = 0;
  virtual void valueStartSet(const T& value) = 0;

 private:
  void Kill() {
    if (const Engine::TweenHandle running = std::exchange(tween, nullptr)) running->Kill();
  }
};
