/*
 * Fades sprites, particles and renderers in the scene, and whole screens by camera. The subtree
 * fades gather their components and move them together by one tween, except FadeEachSprite, which
 * makes one for each. Sprite fades without a handle get a target derived from the node, and
 * SetSpritesAlpha ends them through it, so a new fade replaces the one before.
 */
#include "ui/facade/tweens/SceneFades.h"

#include <cmath>

#include "engine/media/ParticleSystem.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/values/Numbers.h"
#include "ui/root/SceneLooks.h"

using Engine::Ease;
using Engine::Node;
using Engine::SpriteRenderer;
using Engine::TweenHandle;
using UiRoot::Scope;

namespace UiFacade {

namespace {

// The target of the fades that nobody has a handle of. It is not the node itself, whose tweens scripts end at will.
Engine::TweenTarget SpriteFadesOf(const Node& node) {
  return Engine::TweenTarget::At(&node);
}

}  // namespace

void SetSpritesAlpha(Node& node, float alpha) {
  // A fade still under way would overwrite the new alpha at its next step.
  Engine::Tweens::Kill(SpriteFadesOf(node));
  UiRoot::ForEach<SpriteRenderer>(node, Scope::Active, [&](SpriteRenderer& sprite) { sprite.colour.a = alpha; });
}

TweenHandle FadeSpritesEased(Node& node, float start, float end, float duration, Ease ease) {
  // This also ends the fades without a handle, so it must come before the callers give the new
  // tween that same target.
  SetSpritesAlpha(node, start);
  return TweenTogether(Gather<SpriteRenderer>(node, Scope::Active), AlphaOf(SpriteColour()), start, end, duration,
                       ease);
}

void FadeSprites(Node& node, float start, float end, float duration) {
  FadeSpritesEased(node, start, end, duration, {})->SetTarget(SpriteFadesOf(node));
}

void FadeSpritesLater(Node& node, float start, float end, float duration, float delay) {
  // The start alpha is already set when the delay begins, so the sprites show it while they wait.
  FadeSpritesEased(node, start, end, duration, {})->SetTarget(SpriteFadesOf(node))->SetDelay(delay);
}

TweenList FadeEachSprite(Node& node, float end, float duration) {
  // Starts from each sprite's present alpha and doesn't end fades under way.
  return TweenEach(Gather<SpriteRenderer>(node, Scope::Active), AlphaOf(SpriteColour()), end, duration);
}

TweenHandle FadeParticles(Node& node, float start, float end, float duration, Ease ease) {
  return TweenTogether(Gather<Engine::ParticleSystem>(node, Scope::All), AlphaOf(ParticleColour()), start, end,
                       duration, ease);
}

TweenHandle FadeRenderers(Node& node, float start, float end, float duration, Ease ease) {
  return TweenTogether(Gather<Engine::Renderer>(node, Scope::All), AlphaOf(OwnMaterialColour()), start, end, duration,
                       ease);
}

TweenHandle FadeColouredRenderers(Node& node, float start, float end, float duration, Ease ease) {
  Channel<Engine::Renderer, float> alpha = AlphaOf(OwnMaterialColour());
  // The capture copies the old setter before it is replaced, so the new one can call it without
  // calling itself. Renderers without a material or without this property are skipped at each
  // write.
  alpha.set = [set = alpha.set](Engine::Renderer& renderer, float value) {
    const Engine::Material* material = renderer.SharedMaterial();
    if (material && material->HasProperty("_Color")) set(renderer, value);
  };
  return TweenTogether(Gather<Engine::Renderer>(node, Scope::All), alpha, start, end, duration, ease);
}

}  // namespace UiFacade

TweenHandle MVUINew::DOFade(SpriteRenderer* sprite, float alpha, float duration, bool restart) {
  if (!sprite) return nullptr;
  // Drops any tint and makes the sprite invisible, so the fade runs from 0. Without a restart it
  // goes on from the present alpha.
  if (restart) sprite->colour = {1, 1, 1, 0};
  return TweenOne(*sprite, AlphaOf(UiFacade::SpriteColour()), alpha, duration);
}

TweenHandle MVUI::DOFade(SpriteRenderer* sprite, float alpha, float duration, bool restart) {
  if (!sprite) ReportError("DOFade sp is null");
  return MVUINew::DOFade(sprite, alpha, duration, restart);
}

void MVUINew::PlayScreenFade(bool fadeIn, float duration) {
  constexpr float kOverlayDepth = 1000;
  // Puts cameras into groups of ten depths: 30 and 39.5 both give 3. The division cuts towards
  // zero, so depths from -9 to just under 10 all fall into group 0.
  const auto groupOf = [](float depth) { return Engine::ToInteger(std::floor(depth)) / 10; };
  const std::vector<Engine::Camera*> cameras = Engine::Camera::All();
  float top = 0;
  for (const Engine::Camera* camera : cameras) {
    // Overlay cameras don't count for the top, or their group would replace that of the highest
    // ordinary camera.
    if (camera->depth < kOverlayDepth) top = std::max(top, camera->depth);
  }
  for (Engine::Camera* camera : cameras) {
    // With cameras at 5, 32, 38 and 1000 the top is 38, so those at 32, 38 and 1000 fade and the
    // one at 5 does not.
    if (camera->depth >= kOverlayDepth || groupOf(camera->depth) == groupOf(top)) {
      SceneLooks::Current().FadeScreen(*camera, fadeIn, duration);
    }
  }
}
