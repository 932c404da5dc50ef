/*
 * Plays the press animation on a child made from a template and copies that child's scale to the
 * button in each late frame. If a needed part is missing, the component logs it and destroys
 * itself.
 */
#include "ui/legacy/handles/ButtonAnimator.h"

#include <string>

#include "engine/animation/Animator.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/device/Log.h"
#include "engine/scene/Scene.h"
#include "ui/legacy/handles/ActionHandles.h"
#include "ui/root/paths/Layers.h"
#include "ui/root/paths/Placement.h"

void ButtonAnimator::OnCreated() {
  Engine::Node& button = GetNode();
  if (!button.Get<OnClickHandle>()) return GiveUp("OnClickHandle");
  const auto* original = Engine::Resources::Load<Engine::Template>(ANIMATOR_PATH);
  if (!original) return GiveUp("animator prefab");

  Engine::Node* companion = Engine::Instantiate(*original, &button);
  companion->SetName("button_animator");
  UiRoot::Place(*companion, {}, {}, Engine::Vector3::One);
  MVUI::SetLayer(button.Layer(), companion);
  m_animator = companion->Get<Engine::Animator>();
}

void ButtonAnimator::GiveUp(std::string_view missing) {
  Engine::Log::Error("ButtonAnimator awake can't find " + std::string(missing));
  // The object is gone after this, so OnCreated has to return at once.
  Engine::DestroyNow(this);
}

void ButtonAnimator::OnPress(bool isPressed) {
  if (isPressed && m_animator) m_animator->Play(BUTTON_ON_STATE_NAME, 0, 0);
}

void ButtonAnimator::OnLateFrame() {
  if (!m_animator) return;
  const Engine::Vector3 scale = m_animator->GetNode().LocalScale();
  // This is the child's local scale, without the button's own, so the copy doesn't build up from
  // frame to frame. The button keeps its z.
  GetNode().SetLocalScale({scale.x, scale.y, GetNode().LocalScale().z});
}
