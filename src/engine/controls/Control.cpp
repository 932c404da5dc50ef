/*
 * Decides whether a control responds: its own switch, its active state and the canvas groups above
 * must all agree.
 */
#include "engine/controls/Control.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/pointer/PointerEvent.h"

namespace Engine {

bool Control::IsInteractable() const {
  return isInteractable && IsActiveAndEnabled() && CanvasGroup::IsInteractable(GetNode());
}

bool Control::Accepts(const PointerEvent& event) const {
  return event.button == PointerButton::Left && IsInteractable();
}

}  // namespace Engine
