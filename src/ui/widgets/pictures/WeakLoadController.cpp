/*
 * Keeps a button hidden while its own node stands in its place, and follows the button when its
 * window is rebuilt. SetButton notes name and position, the late frame compares them with the
 * buttons in the scene, and the end of the component shows the button again.
 */
#include "ui/widgets/pictures/WeakLoadController.h"

#include <algorithm>
#include <cmath>

#include "core/text/Parameters.h"
#include "engine/kit/KitButton.h"
#include "engine/kit/KitNodes.h"
#include "engine/scene/Scene.h"

Engine::Node* WeakLoadController::button() const {
  return m_button;
}

void WeakLoadController::SetButton(Engine::Node* button) {
  m_button = button;
  if (!button) return;
  m_buttonName = WithoutParamList(button->Name());
  m_buttonPosition = button->Position();
  button->SetActive(false);
}

Engine::Node* WeakLoadController::FindSameButton() const {
  constexpr float kTolerance = 0.01f;
  for (const Engine::KitButton* button : Engine::Scene::FindAll<Engine::KitButton>()) {
    Engine::Node& node = button->GetNode();
    const Engine::Vector3 apart = node.Position() - m_buttonPosition;
    // The largest difference on one axis counts: 0.005 across and 0.02 up is already too far.
    const bool isThere = std::max({std::abs(apart.x), std::abs(apart.y), std::abs(apart.z)}) <= kTolerance;
    if (isThere && WithoutParamList(node.Name()) == m_buttonName) return &node;
  }
  return nullptr;
}

void WeakLoadController::OnLateFrame() {
  // A rebuilt window shows the button again, or has destroyed it.
  if (!m_button.WasSet() || (m_button && !m_button->IsActiveInHierarchy())) return;
  Engine::Node* same = FindSameButton();
  if (!same) return Engine::Destroy(&GetNode());
  GetNode().SetPosition(same->Position());
  // The noted name and position stay those from SetButton, so small shifts don't add up over
  // several rebuilds.
  m_button = same;
  same->SetActive(false);
}

void WeakLoadController::OnDisabled() {
  Engine::Destroy(&GetNode());
}

void WeakLoadController::OnDestroyed() {
  if (m_button) Engine::SetBranchActive(*m_button, true);
}
