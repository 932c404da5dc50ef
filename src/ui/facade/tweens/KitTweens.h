#pragma once

#include <cstdint>
#include <vector>

#include "engine/kit/KitPlayTween.h"
#include "engine/kit/KitTween.h"
#include "engine/scene/Scene.h"
#include "ui/root/paths/Rows.h"
#include "ui/root/paths/Subtree.h"

// Motions of a node, and the tween components of the older kit, which live on their nodes and play by themselves.

namespace UiFacade {

Engine::TweenHandle ShakeNode(Engine::Node& node, float duration, Engine::Vector3 strength, int32_t vibrato);

// All active alpha tweens of the subtree, between 0 and 1.
void PlayKitFades(Engine::Node& node, bool forward, float duration);
// An endless swelling of the node, one second each way whatever the duration is.
void SetPulsing(Engine::Node& node, bool pulses, float duration);

inline void DestroyPositionTween(Engine::KitPositionTween& tween) {
  Engine::DestroyNow(&tween);
}
template <class Kind>
void DestroyKitTweens(Engine::Node& node) {
  UiRoot::ForEach<Kind>(node, UiRoot::Scope::Active, [](Kind& tween) { Engine::DestroyNow(&tween); });
}

}  // namespace UiFacade

namespace MVUINew {

// Shakes the node around its place for `duration` seconds, by up to `strength` in each direction and `vibrato` times a
// second.
inline constexpr At<UiFacade::ShakeNode> DOShakePosition;

// Plays the tweens that a template's KitPlayTween names, forward or back.
inline constexpr At<&Engine::KitPlayTween::Play> BeginPlayTween;
// Fades widgets of the older kit in (`forward`) or out, by the alpha tweens that stand on and below the node, within
// `duration` seconds.
inline constexpr On<UiFacade::PlayKitFades> SetFade;
// Lets the node swell and shrink without end, one second each way, or stops that. `duration` has no effect.
inline constexpr On<UiFacade::SetPulsing> CreateOrDestroytween;
// The pace of a template's tween as a curve with a key for each time from 0 to 1. A list that is shorter than the times
// is an error.
void SetUITweenerAnimationCurve(Engine::KitTween* tween, const std::vector<float>& times,
                                const std::vector<float>& values, const std::vector<float>& inTangents,
                                const std::vector<float>& outTangents);
// Removes the node's position tween, and with it the movement.
inline constexpr At<UiFacade::DestroyPositionTween> RemoveTweenPosition;
// Removes the colour tweens of the template on and below the node, where they are active.
inline constexpr On<UiFacade::DestroyKitTweens<Engine::KitColourTween>> DestroyAllTweenColor;
// Removes all tweens of the template on and below the node, where they are active, and the one of CreateOrDestroytween.
// Others that MVUINew has started go on.
inline constexpr On<UiFacade::DestroyKitTweens<Engine::KitTween>> DestroyAllUITweener;

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiFacade::ShakeNode, "DOShakePosition trans null"> DOShakePosition;

inline constexpr At<&Engine::KitPlayTween::Play, "BeginPlayTween trans null", "BeginPlayTween UIPlayTween null">
    BeginPlayTween;
using MVUINew::SetFade;
inline constexpr On<UiFacade::SetPulsing, "CreateOrDestroytween trans null"> CreateOrDestroytween;
using MVUINew::SetUITweenerAnimationCurve;
inline constexpr At<UiFacade::DestroyPositionTween, "RemoveTweenPosition trans null"> RemoveTweenPosition;
inline constexpr On<UiFacade::DestroyKitTweens<Engine::KitColourTween>, "Destroy Tween Color, but parent is null">
    DestroyAllTweenColor;
inline constexpr On<UiFacade::DestroyKitTweens<Engine::KitTween>, "DestroyAllUITweener, but parent is null">
    DestroyAllUITweener;

}  // namespace MVUI
