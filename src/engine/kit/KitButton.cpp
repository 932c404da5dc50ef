/*
 * Turns press and pointer events into a look and fades the target's widget to that look's colour.
 * The events set flags, Follow picks the look from them, with pressed before hovered, and Show
 * starts the tween. Show notes the widget's colour as it leaves the normal look, so SetTarget and
 * OnDisabled first ask for that look again.
 */
#include "engine/kit/KitButton.h"

#include "engine/kit/KitWidget.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Node.h"

namespace Engine {

Node* KitButtonColour::Target() const {
  // The flag tells a target that was set to null from one that was never set, which means the own
  // node.
  return m_target.WasSet() || m_hasNoTarget ? m_target.Get() : &GetNode();
}

void KitButtonColour::SetTarget(Node* target) {
  // Must come before m_target changes, because Show colours the widget of the current target.
  Show(Look::Normal, 0);
  m_target = target;
  m_hasNoTarget = !target;
}

void KitButtonColour::OnPress(bool isPressed) {
  m_isPressed = isPressed;
  Follow();
}
void KitButtonColour::OnPointedAt(bool isPointedAt) {
  m_isPointedAt = isPointedAt;
  Follow();
}

void KitButtonColour::Follow() {
  if (!IsActiveAndEnabled()) return;
  Show(m_isPressed ? Look::Pressed : m_isPointedAt ? Look::Hovered : Look::Normal, duration);
}

void KitButtonColour::Show(Look look, float seconds) {
  const Node* target = Target();
  auto* widget = target ? target->Get<KitWidget>() : nullptr;
  if (!widget) m_look = Look::Normal;
  if (look == m_look || !widget) return;
  // While the fade back is still running, its end value is the normal colour.
  const bool isAtRest = m_look == Look::Normal && Tweens::Of(this).empty();
  if (isAtRest) m_normalColour = widget->GetColour();
  m_look = look;
  Tweens::Kill(this);
  const Colour colour = look == Look::Pressed ? pressedColour : look == Look::Hovered ? hoverColour : m_normalColour;
  if (seconds <= 0) return widget->SetColour(colour);
  Tweens::To<Colour>({widget, [widget] { return widget->GetColour(); }},
                     {widget, [widget](Colour step) { widget->SetColour(step); }}, colour, seconds)
      ->SetUnscaled()
      ->SetTarget(this);
}

// Calls Show directly, since Follow returns early for a component that is switched off.
void KitButtonColour::OnDisabled() {
  m_isPressed = m_isPointedAt = false;
  Tweens::Kill(this, true);  // others may now fade the widget
  Show(Look::Normal, 0);
}

void KitButton::OnClick() {
  if (IsActiveAndEnabled()) m_clicked();
}

}  // namespace Engine
