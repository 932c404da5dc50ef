#pragma once

#include <functional>
#include <vector>

#include "engine/motion/Tweens.h"
#include "ui/root/paths/Subtree.h"

// How the facades set and tween a value of many objects. A channel says which value; the functions below carry it.
//
// Targets are held by reference, and destroyed ones are passed over. All work is done in the tweens' setters, because
// whoever is handed a tween may put his own step and completion callbacks on it.

namespace Engine {
class CanvasGroup;
class Graphic;
class KitPanel;
class KitWidget;
class ParticleSystem;
class Renderer;
class SpriteRenderer;
}  // namespace Engine

namespace UiFacade {

using TweenList = std::vector<Engine::TweenHandle>;

template <class TargetClass, class ValueType>
struct Channel {
  using Target = TargetClass;
  using Value = ValueType;
  std::function<Value(Target&)> get;
  std::function<void(Target&, Value)> set;
};

Channel<Engine::CanvasGroup, float> GroupAlpha();
Channel<Engine::KitPanel, float> PanelAlpha();
Channel<Engine::KitWidget, float> WidgetAlpha();
Channel<Engine::Graphic, Engine::Colour> GraphicColour();
Channel<Engine::KitWidget, Engine::Colour> WidgetColour();
Channel<Engine::SpriteRenderer, Engine::Colour> SpriteColour();
Channel<Engine::ParticleSystem, Engine::Colour> ParticleColour();  // of the particles that are born from now on
Channel<Engine::Renderer, Engine::Colour> OwnMaterialColour();     // a renderer without a material is left alone

// The alpha of a colour; red, green and blue stay as they are at each step.
template <class Target>
Channel<Target, float> AlphaOf(Channel<Target, Engine::Colour> colour) {
  return {[colour](Target& target) { return colour.get(target).a; },
          [colour](Target& target, float alpha) {
            Engine::Colour changed = colour.get(target);
            changed.a = alpha;
            colour.set(target, changed);
          }};
}

template <class T>
std::vector<Engine::Ref<T>> Gather(const Engine::Node& node, UiRoot::Scope scope) {
  Engine::ReusableList<T> found;
  UiRoot::Collect(node, scope, *found);
  return {found.begin(), found.end()};
}

template <class T, class C>
void SetAll(const std::vector<Engine::Ref<T>>& targets, const C& channel, const typename C::Value& value) {
  for (T* target : targets) {
    if (target) channel.set(*target, value);
  }
}

// From the value that it has when the tween begins. It is the tween's target, so killing its tweens finds this one.
template <class C>
Engine::TweenHandle TweenOne(typename C::Target& object, const C& channel, const typename C::Value& end, float duration,
                             Engine::Ease ease = {}) {
  using Value = typename C::Value;
  const Engine::Ref<typename C::Target> target = &object;
  const auto get = [target, channel] { return target ? channel.get(*target) : Value(); };
  const auto set = [target, channel](Value value) {
    if (target) channel.set(*target, value);
  };
  return Engine::Tweens::To<Value>(get, set, end, duration)->SetTarget(target)->SetEase(std::move(ease));
}

// A tween for each target, from its own value.
template <class T, class C>
TweenList TweenEach(const std::vector<Engine::Ref<T>>& targets, const C& channel, const typename C::Value& end,
                    float duration, Engine::Ease ease = {}) {
  TweenList tweens;
  for (T* target : targets) {
    if (target) tweens.push_back(TweenOne(*target, channel, end, duration, ease));
  }
  return tweens;
}

// One tween that writes the same value to all targets.
template <class T, class C>
Engine::TweenHandle TweenTogether(std::vector<Engine::Ref<T>> targets, const C& channel, const typename C::Value& start,
                                  const typename C::Value& end, float duration, Engine::Ease ease = {}) {
  using Value = typename C::Value;
  const auto set = [targets = std::move(targets), channel](Value value) { SetAll(targets, channel, value); };
  return Engine::Tweens::To<Value>([start] { return start; }, set, end, duration)->SetEase(std::move(ease));
}

}  // namespace UiFacade
