/*
 * Lets outside code drive one layer of an animator. Each steering enters itself in the animator's
 * list for as long as it lives, and the place in that list decides who has the layer.
 */
#include "engine/animation/LayerSteering.h"

#include <algorithm>

#include "engine/animation/ClipCursor.h"

namespace Engine {

LayerSteering::LayerSteering(Animator& animator, int32_t layer) : m_animator(&animator), m_layer(layer) {
  animator.m_steerings.push_back(this);
}
LayerSteering::~LayerSteering() {
  if (m_animator) std::erase(m_animator->m_steerings, this);
}

bool LayerSteering::HasLayer() const {
  if (!m_animator) return false;
  const auto& steerings = m_animator->m_steerings;
  // Searched from the back, so the newest wins. This steering is in the list itself, so something
  // is found.
  return *std::ranges::find(steerings.rbegin(), steerings.rend(), m_layer, &LayerSteering::Layer) == this;
}

void LayerSteering::PlayFrom(std::string_view state, double seconds) {
  if (!m_animator) return;
  m_animator->Play(state, m_layer, 0);
  if (!m_animator->IsActiveAndEnabled()) return;
  PassedEvents passed = m_animator->AdvanceSteered(m_layer, seconds);
  // Only a start at practically 0 calls the events passed; starting at 3 seconds drops them.
  if (seconds < ClipCursor::kClose) passed.Call(*m_animator);
}

void LayerSteering::Advance(double seconds) {
  if (m_animator && m_animator->IsActiveAndEnabled()) m_animator->AdvanceSteered(m_layer, seconds).Call(*m_animator);
}

}  // namespace Engine
