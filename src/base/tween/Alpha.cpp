/*
 * Fades what a node shows, a canvas graphic or a renderer, with one template: the AlphaOf and
 * SetAlphaOf overloads hide how each kind keeps its alpha. Start collects the components and
 * writes the first alpha, then Show writes the value for the current progress to all of them.
 */
#include "base/tween/cctween.h"
#include "engine/canvas/Graphic.h"
#include "engine/render/Renderer.h"

namespace cctween {
namespace {

float AlphaOf(const Engine::Graphic& graphic) {
  return graphic.CanvasAlpha();
}
void SetAlphaOf(Engine::Graphic& graphic, float alpha) {
  graphic.SetCanvasAlpha(alpha);
}

float AlphaOf(Engine::Renderer& renderer) {
  const Engine::Material* material = renderer.OwnMaterial();
  return material ? material->MainColour().a : 1;
}
void SetAlphaOf(Engine::Renderer& renderer, float alpha) {
  for (const Engine::Ref<Engine::Material>& material : renderer.OwnMaterials()) {
    if (!material) continue;
    Engine::Colour colour = material->MainColour();
    colour.a = alpha;
    material->SetMainColour(colour);
  }
}

}  // namespace

template <class Shown>
void Alpha<Shown>::Start(Engine::Node* target) {
  TimedMotion::Start(target);
  // Collected once, by the first start that has a node; later starts, as in a Repeat, use the same
  // list.
  if (target && !m_hasCollected) {
    m_hasCollected = true;
    std::vector<Shown*> found;
    if (m_includeChild) {
      target->GetAllBelow(found, true);
    } else if (auto* own = target->Get<Shown>()) {
      found.push_back(own);
    }
    m_renders.assign(found.begin(), found.end());
  }
  SetAlpha(m_startAlpha);
}

template <class Shown>
void Alpha<Shown>::Show() {
  // From 1 to 0, a progress of 0.25 gives 1 + (0 - 1) * 0.25 = 0.75.
  if (m_target) SetAlpha(m_startAlpha + (m_finalAlpha - m_startAlpha) * m_progress);
}

template <class Shown>
float Alpha<Shown>::alpha() const {
  // The first component speaks for all of them; without it the answer is 1.
  return !m_renders.empty() && m_renders.front() ? AlphaOf(*m_renders.front()) : 1;
}

template <class Shown>
void Alpha<Shown>::SetAlpha(float alpha) {
  for (const Engine::Ref<Shown>& shown : m_renders) {
    if (shown) SetAlphaOf(*shown, alpha);
  }
}

template class Alpha<Engine::Graphic>;
template class Alpha<Engine::Renderer>;

}  // namespace cctween
