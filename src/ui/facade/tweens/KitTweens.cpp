/*
 * Shakes nodes and drives the kit's tween components. The shake is an engine tween with a handle,
 * whereas fades and pulses set up components that stay on their nodes.
 */
#include "ui/facade/tweens/KitTweens.h"

#include "engine/motion/Tweens.h"
#include "engine/values/Curve.h"
#include "engine/values/Error.h"

using Engine::Node;

Engine::TweenHandle UiFacade::ShakeNode(Node& node, float duration, Engine::Vector3 strength, int32_t vibrato) {
  return Engine::Tweens::ShakePosition(&node, {.strength = strength, .vibrato = vibrato}, duration);
}

void UiFacade::PlayKitFades(Node& node, bool forward, float duration) {
  UiRoot::ForEach<Engine::KitAlphaTween>(node, UiRoot::Scope::Active, [&](Engine::KitAlphaTween& fade) {
    // The ends are the same for both directions. A fade out plays them backwards, from 1 to 0.
    fade.from = 0;
    fade.to = 1;
    fade.SetDuration(duration);
    fade.Play(forward);
  });
}

void UiFacade::SetPulsing(Node& node, bool pulses, float) {
  auto* pulse = node.Get<Engine::KitScaleTween>();
  // Destroy takes effect later, so the component can still be found on the node in the meantime.
  if (!pulses) return Engine::Destroy(pulse);
  // One that was switched off earlier in this frame is about to end.
  if (pulse && Engine::IsDoomed(*pulse)) Engine::DestroyNow(pulse);
  // A running pulse is reused, so repeated calls don't stack components.
  pulse = node.GetOrAdd<Engine::KitScaleTween>();
  pulse->from = {1, 1, 1};
  pulse->to = {1.1f, 1.1f, 1.1f};
  pulse->SetDuration(1);
  pulse->SetStyle(Engine::KitTweenStyle::PingPong);
  pulse->PlayForward();
}

void MVUINew::SetUITweenerAnimationCurve(Engine::KitTween* tween, const std::vector<float>& times,
                                         const std::vector<float>& values, const std::vector<float>& inTangents,
                                         const std::vector<float>& outTangents) {
  // Checked before the tween, so short lists throw even when there is none. Three times with only
  // two tangents throw; surplus entries are ignored.
  if (std::min({values.size(), inTangents.size(), outTangents.size()}) < times.size()) {
    throw Engine::ArgumentError("A curve needs a value and two tangents for each time.");
  }
  if (!tween) return;
  std::vector<Engine::CurveKey> keys;
  for (size_t key = 0; key < times.size(); ++key) {
    keys.push_back({times[key], values[key], inTangents[key], outTangents[key]});
  }
  tween->SetCurve(std::make_shared<Engine::Curve>(std::move(keys)));
}
