/*
 * Compares the value before and after the slider handles a press or drag, and reports a change by
 * the player only if the two differ. A release submits the value only when it frees the pointer
 * that was taken.
 */
#include "ui/widgets/bars/MVUIProgressBar.h"

#include "engine/pointer/PointerEvent.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"

Engine::Listeners<Engine::Node*>& MVUIProgressBar::onUserChangeValue() {
  struct AllBars {
    Engine::Listeners<Engine::Node*> onUserChangeValue;
  };
  return Engine::FreshState<AllBars>().onUserChangeValue;
}

void MVUIProgressBar::OnPointerDown(Engine::PointerEvent& event) {
  if (!m_pointer.Take(event.pointerId)) return;
  const float before = Value();
  Slider::OnPointerDown(event);
  onClick();
  TellChangeFrom(before);
}

void MVUIProgressBar::OnPointerUp(Engine::PointerEvent& event) {
  if (m_pointer.Release(event.pointerId)) onSubmit(Value());
}

void MVUIProgressBar::OnDrag(Engine::PointerEvent& event) {
  const float before = Value();
  Slider::OnDrag(event);
  TellChangeFrom(before);
}

void MVUIProgressBar::TellChangeFrom(float valueBefore) {
  // The check for destruction comes first, because a listener of onClick may have destroyed the
  // bar.
  if (!IsDestroyed() && Value() != valueBefore) onUserChangeValue()(&GetNode());
}
