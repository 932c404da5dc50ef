/*
 * Turns presses, drags and wheel notches into scrolling that glides on after the release. OnPress
 * counts the fingers, OnDrag scrolls at once and adds up the movement, and OnFrame makes a speed
 * of that sum while pressed and lets the speed fade afterwards. With MomentumAndSpring the bounds
 * are applied at the release and during the glide, with the other effects at each step.
 */
#include "engine/kit/KitDraggable.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/device/Screen.h"
#include "engine/kit/KitPointers.h"
#include "engine/render/Camera.h"

namespace Engine {
namespace {

constexpr float kFriction = 4;      // how much of the speed goes in a second
constexpr float kLeastSpeed = 10;   // pixels a second; anything slower stops
constexpr float kFollowing = 15;    // how fast the speed follows that of the pointer
constexpr float kNotchPart = 0.1f;  // of the screen's height

}  // namespace

void KitDraggable::OnPress(bool isPressed) {
  if (isPressed) {
    // Further fingers are counted but don't restart the drag.
    if (!IsEnabled() || m_presses++ > 0) return;
    StopSpring();
    m_speed = m_moved = {};
    m_hasDragStarted = false;
    m_pressed(true);
    return;
  }
  // A press while switched off wasn't counted, so its release is ignored.
  if (m_presses == 0) return;
  const std::optional<int32_t> pointer = KitPointers::CurrentPointer();
  // Whoever held it may have been destroyed under any finger.
  if (!pointer || m_presses == 1) m_pointer = {};
  if (pointer) m_pointer.Release(*pointer);
  if (--m_presses > 0) return;
  m_pressed(false);
  if (effect == KitDragEffect::None) m_speed = {};
  if (effect == KitDragEffect::MomentumAndSpring && ConstrainToBounds(false)) m_speed = {};
}

void KitDraggable::OnDrag(Vector2 pixels) {
  if (!IsPressing() || !IsEnabled()) return;
  if (const auto pointer = KitPointers::CurrentPointer(); pointer && !m_pointer.Take(*pointer)) return;
  m_hasDragStarted = true;
  m_moved = m_moved + pixels;
  ScrollWithinEnds(pixels);
  m_dragged();
}

void KitDraggable::OnWheel(float notches) {
  if (!IsEnabled()) return;
  StopSpring();
  m_speed = {};
  // On a screen 600 pixels high, one notch scrolls by 60.
  const float pixels = notches * kNotchPart * static_cast<float>(Screen::current.height);
  // Up and to the left are the same way.
  Scroll({pixels, -pixels});
  ConstrainToBounds(true);
}

void KitDraggable::ScrollWithinEnds(Vector2 pixels) {
  Scroll(pixels);
  if (effect != KitDragEffect::MomentumAndSpring) ConstrainToBounds(true);
}

void KitDraggable::OnFrame() {
  const float seconds = Clock::UnscaledDelta();
  if (seconds <= 0) return;
  if (IsPressing()) {
    const Vector2 pointerSpeed = std::exchange(m_moved, {}) / seconds;
    // At 60 frames a second the speed covers a quarter of the difference per frame. The limit of 1
    // prevents overshooting in frames longer than 1/15 second. A finger that rests adds no
    // movement, so the speed sinks before the release.
    m_speed = m_speed + (pointerSpeed - m_speed) * std::min(1.0f, kFollowing * seconds);
  } else if (m_speed != Vector2()) {
    // The exponential makes the fading independent of the frame rate: 1000 pixels a second fall to
    // about 18 in one second.
    m_speed = m_speed * std::exp(-kFriction * seconds);
    if (m_speed.Length() < kLeastSpeed) m_speed = {};
    ScrollWithinEnds(m_speed * seconds);
    if (effect == KitDragEffect::MomentumAndSpring && ConstrainToBounds(false)) m_speed = {};
  }
}

Vector3 KitDraggable::InWorld(Vector2 pixels, Vector3 at) const {
  const Camera* camera = ViewedBy();
  if (!camera) return pixels;
  const float distance = camera->WorldToScreen(at).z;
  // The difference of two points gives a movement without the camera's position. The distance
  // matters in a perspective view, where a pixel spans more the farther away it is.
  return camera->ScreenToWorld({pixels.x, pixels.y, distance}) - camera->ScreenToWorld({0, 0, distance});
}

}  // namespace Engine
