/*
 * Sets one global shader colour, at once or by a tween, and swaps the shader of characters. Each
 * way of setting the colour first kills the running tween, which would otherwise go on overwriting
 * the new value.
 */
#include "core/scene/SceneColours.h"

#include "engine/motion/Tweens.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shader.h"
#include "engine/scene/Node.h"
#include "engine/scene/ReusableList.h"
#include "engine/values/HtmlColour.h"

using Engine::Colour;

namespace {

void SetColour(Colour colour) {
  Engine::ShaderGlobals::Values().SetColour("_EnvirSystemColor", colour);
}

// The target of its tweens.
Engine::TweenTarget SceneColour() {
  // Only the address counts: being static, it is the same at each call, so Kill finds the tweens
  // that were started with it.
  static constexpr char kPlace = 0;
  return Engine::TweenTarget::At(&kPlace);
}

Colour Read(std::string_view text) {
  return Engine::ReadHtmlColour(text).value_or(Colour{0, 0, 0, 0});
}

Engine::Shader* GetRealtimeShadowShader() {
  static Engine::Ref<Engine::Shader> shader;
  if (!shader) shader = Engine::Shader::Find("NewP/Character_ShowSpec_H");
  return shader;
}

}  // namespace

void InitSceneGlobalColor() {
  Engine::Tweens::Kill(SceneColour());
  SetColour(Colour::White);
}

void SetSceneGlobalColor(std::string_view colour) {
  Engine::Tweens::Kill(SceneColour());
  SetColour(Read(colour));
}

void TweenSceneGlobalColor(std::string_view from, std::string_view to, int32_t seconds, int32_t ease) {
  Engine::Tweens::Kill(SceneColour());
  const Colour start = Read(from);
  // The getter returns the fixed start colour, so the blend begins there whatever tint is present.
  Engine::Tweens::To<Colour>([start] { return start; }, &SetColour, Read(to), static_cast<float>(seconds))
      ->SetTarget(SceneColour())
      ->SetEase(ease);
}

void EnableCharacterRealtimeShadow(Engine::Node* root) {
  Engine::Shader* shader = GetRealtimeShadowShader();
  if (!root || !shader) return;
  Engine::ReusableList<Engine::Renderer> renderers;
  root->GetAllBelow(*renderers);
  for (Engine::Renderer* renderer : renderers) {
    const Engine::Material* material = renderer->SharedMaterial();
    const Engine::Shader* current = material ? material->GetShader() : nullptr;
    // The shared material is only inspected; the new shader goes to the renderer's own one, and
    // just for renderers whose shader has exactly this name.
    if (current && current->Name() == "NewP/Character_ShowSpec") renderer->OwnMaterial()->SetShader(shader);
  }
}
