#pragma once

#include "ui/facade/tweens/Channels.h"
#include "ui/root/paths/Rows.h"

// Fades of sprites, renderers, particles and the whole screen. Each keeps to what was below the node at the call.

namespace UiFacade {

// Of the active sprite renderers. A start value is shown at once, also before a delay. Each ends the node's fade before
// it, unless that one was handed out.
void SetSpritesAlpha(Engine::Node& node, float alpha);
Engine::TweenHandle FadeSpritesEased(Engine::Node& node, float start, float end, float duration, Engine::Ease ease);
void FadeSprites(Engine::Node& node, float start, float end, float duration);
void FadeSpritesLater(Engine::Node& node, float start, float end, float duration, float delay);
TweenList FadeEachSprite(Engine::Node& node, float end, float duration);

// These take hidden ones too.
Engine::TweenHandle FadeParticles(Engine::Node& node, float start, float end, float duration, Engine::Ease ease);
Engine::TweenHandle FadeRenderers(Engine::Node& node, float start, float end, float duration, Engine::Ease ease);
// Only those whose material has the property "_Color".
Engine::TweenHandle FadeColouredRenderers(Engine::Node& node, float start, float end, float duration,
                                          Engine::Ease ease);

}  // namespace UiFacade

namespace MVUINew {

// Sets how opaque the active sprites on and below the node are, from 0 to 1. It ends a fade of TweenSpriteRendererAlpha
// on the node; one that has given a tween goes on until you end that.
inline constexpr On<UiFacade::SetSpritesAlpha> SetSpriteRendererAlpha;
// Fades the active sprites on and below the node from `start` to `end` (0 to 1) within `duration` seconds. It ends the
// fade of its kind before it.
inline constexpr On<UiFacade::FadeSprites> TweenSpriteRendererAlpha;
// Like TweenSpriteRendererAlpha with an ease, and returns the tween. Later fades don't end it.
inline constexpr On<UiFacade::FadeSpritesEased> TweenSpriteRendererAlphaWithEase;
// Like TweenSpriteRendererAlpha, `delay` seconds later. The start value is shown at once.
inline constexpr On<UiFacade::FadeSpritesLater> TweenSpriteRendererAlphaWithDelay;
// Fades each active sprite on and below the node from its own alpha to `end`. Returns a tween for each.
inline constexpr On<UiFacade::FadeEachSprite> BeginTweenSpriteRendererAlpha;
// Fades a sprite to `alpha` (0 to 1) within `duration` seconds. With `restart` it first becomes white and invisible.
// Nil gives nil.
Engine::TweenHandle DOFade(Engine::SpriteRenderer* sprite, float alpha, float duration, bool restart = false);

// Fades the particles that all effects on and below the node give off, hidden ones too, from `start` to `end` (0 to 1).
inline constexpr At<UiFacade::FadeParticles> TweenAllParticlesAlpha;
// Fades all that is drawn in the scene on and below the node, hidden ones too, where the material has a "_Color", from
// `start` to `end` (0 to 1).
inline constexpr At<UiFacade::FadeColouredRenderers> TweenAllRendererAlpha;

// Fades the whole picture of the scene and the UI in from black or out to it, within `duration` seconds: the cameras
// from depth 1000 up, and the highest group of ten depths below them. A tenth of a second later all is seen again.
void PlayScreenFade(bool fadeIn, float duration);

}  // namespace MVUINew

namespace MVUI {

inline constexpr On<UiFacade::SetSpritesAlpha, "SetSpriteRendererAlpha trans null"> SetSpriteRendererAlpha;
inline constexpr On<UiFacade::FadeSprites, "TweenSpriteRendererAlpha trans null"> TweenSpriteRendererAlpha;
inline constexpr On<UiFacade::FadeSpritesEased, "TweenSpriteRendererAlphaWithEase trans null">
    TweenSpriteRendererAlphaWithEase;
inline constexpr On<UiFacade::FadeSpritesLater, "TweenSpriteRendererAlphaWithDelay trans null">
    TweenSpriteRendererAlphaWithDelay;
inline constexpr On<UiFacade::FadeEachSprite, "BeginTweenSpriteRendererAlpha trans null"> BeginTweenSpriteRendererAlpha;
Engine::TweenHandle DOFade(Engine::SpriteRenderer* sprite, float alpha, float duration, bool restart = false);

inline constexpr At<UiFacade::FadeParticles, "TweenParticlesAlpha trans null"> TweenAllParticlesAlpha;
inline constexpr At<UiFacade::FadeRenderers, "TweenAllRendererAlpha trans null"> TweenAllRendererAlpha;

using MVUINew::PlayScreenFade;

}  // namespace MVUI
