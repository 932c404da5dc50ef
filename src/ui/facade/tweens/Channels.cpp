/*
 * Builds the channels that the tween functions read and write through, each a getter and a setter
 * for one value of one class. Where the class has methods for both, their pointers are enough;
 * plain fields and materials need lambdas.
 */
#include "ui/facade/tweens/Channels.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Graphic.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitWidget.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"

using Engine::Colour;

namespace UiFacade {

Channel<Engine::CanvasGroup, float> GroupAlpha() {
  return {&Engine::CanvasGroup::Alpha, &Engine::CanvasGroup::SetAlpha};
}

Channel<Engine::KitPanel, float> PanelAlpha() {
  return {&Engine::KitPanel::Alpha, &Engine::KitPanel::SetAlpha};
}

Channel<Engine::KitWidget, float> WidgetAlpha() {
  return {&Engine::KitWidget::Alpha, &Engine::KitWidget::SetAlpha};
}

Channel<Engine::Graphic, Colour> GraphicColour() {
  return {&Engine::Graphic::GetColour, &Engine::Graphic::SetColour};
}

Channel<Engine::KitWidget, Colour> WidgetColour() {
  return {&Engine::KitWidget::GetColour, &Engine::KitWidget::SetColour};
}

Channel<Engine::SpriteRenderer, Colour> SpriteColour() {
  // A pointer to a field can be called to read it but not to write it, so only the setter is a
  // lambda.
  return {&Engine::SpriteRenderer::colour, [](Engine::SpriteRenderer& sprite, Colour to) { sprite.colour = to; }};
}

Channel<Engine::ParticleSystem, Colour> ParticleColour() {
  return {[](Engine::ParticleSystem& particles) { return particles.startColour; },
          [](Engine::ParticleSystem& particles, Colour to) { particles.startColour = to; }};
}

Channel<Engine::Renderer, Colour> OwnMaterialColour() {
  // Reading goes through the shared material, so it doesn't give the renderer its own; the first
  // write does, and later reads then see that one. Without a material the value is a default
  // Colour.
  return {[](Engine::Renderer& renderer) {
            const Engine::Material* material = renderer.SharedMaterial();  // which is its own once it has one
            return material ? material->MainColour() : Colour();
          },
          [](Engine::Renderer& renderer, Colour to) {
            if (Engine::Material* material = renderer.OwnMaterial()) material->SetMainColour(to);
          }};
}

}  // namespace UiFacade
