/*
 * Adds up the drag between press and release, and on the release decides by the sum whether it was
 * a swipe.
 */
#include "ui/legacy/widgets/MVDrag.h"

#include <cmath>

void MVDrag::SetCallback(Action left, Action right, float distance) {
  DragLeftCallback = std::move(left);
  DragRightCallback = std::move(right);
  CanCallBackDistance = distance;
}

void MVDrag::OnPress(bool isPressed) {
  const float sideways = std::abs(m_detla_pos.x);
  if (isPressed) {
    // Each press starts a new sum. A release at (-30, 12) with distance 10 calls DragLeftCallback.
    m_detla_pos = {};
  } else if (sideways > CanCallBackDistance && sideways > std::abs(m_detla_pos.y)) {
    (m_detla_pos.x < 0 ? DragLeftCallback : DragRightCallback)();
  }
}
