#include "engine/kit/KitDragRelay.h"

#include <utility>

#include "engine/scene/Node.h"

namespace Engine {

// A node that is hidden under the finger goes on relaying: lists hide and show their items while they scroll.
void KitDragRelay::OnPress(bool isPressed) {
  if (const Ref<KitDraggable> before = std::exchange(m_pressed, {})) before->OnPress(false);
  if (!isPressed || !IsEnabled()) return;
  m_pressed = Draggable();
  if (m_pressed) m_pressed->OnPress(true);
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
  if (m_pressed && m_pressed->IsActiveAndEnabled()) m_pressed->OnPress(false);
}

}  // namespace Engine
