#pragma once

#include "ui/facade/tweens/Channels.h"
#include "ui/root/paths/Rows.h"

// Fades of sprites, renderers, particles and the whole screen. Each keeps to what was below the node at the call.

namespace UiFacade {

// Of the active sprite renderers. A start value is shown at once, also before a delay. Each ends the node's fade before it,
// unless that one was handed out.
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

inline constexpr On<UiFacade::SetSpritesAlpha> SetSpriteRendererAlpha;
inline constexpr On<UiFacade::FadeSprites> TweenSpriteRendererAlpha;
inline constexpr On<UiFacade::FadeSpritesEased> TweenSpriteRendererAlphaWithEase;
inline constexpr On<UiFacade::FadeSpritesLater> TweenSpriteRendererAlphaWithDelay;
inline constexpr On<UiFacade::FadeEachSprite> BeginTweenSpriteRendererAlpha;
// With `restart` the sprite first becomes white and invisible.
Engine::TweenHandle DOFade(Engine::SpriteRenderer* sprite, float alpha, float duration, bool restart = false);

inline constexpr At<UiFacade::FadeParticles> TweenAllParticlesAlpha;
inline constexpr At<UiFacade::FadeColouredRenderers> TweenAllRendererAlpha;

// Fades the cameras from depth 1000 up, and the highest group of ten depths below them.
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
