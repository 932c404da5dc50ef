#include "engine/kit/KitDragRelay.h"

#include <utility>

namespace Engine {

// A node that is hidden under the finger goes on relaying: lists hide and show their items while they scroll.
void KitDragRelay::OnPress(bool isPressed) {
  if (isPressed) {
    if (!IsEnabled()) return;
    if (m_presses++ == 0) m_pressed = Draggable();
    if (m_pressed) m_pressed->OnPress(true);
  } else if (m_presses > 0) {
    const Ref<KitDraggable> target = --m_presses > 0 ? m_pressed : std::exchange(m_pressed, {});
    if (target) target->OnPress(false);
  }
}

void KitDragRelay::OnDrag(Vector2 pixels) {
  if (m_pressed) m_pressed->OnDrag(pixels);
}

void KitDragRelay::OnWheel(float notches) {
  KitDraggable* target = Draggable();
  if (target && IsEnabled()) target->OnWheel(notches);
}

// Nothing else would report the release. A target that is destroyed too doesn't need it.
void KitDragRelay::AtDestruction() {
  for (; m_presses > 0 && m_pressed && m_pressed->IsActiveAndEnabled(); --m_presses) m_pressed->OnPress(false);
}

}  // namespace Engine
