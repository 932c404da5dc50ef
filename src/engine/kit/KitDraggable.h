#pragma once

#include <cstdint>

#include "engine/pointer/FollowedPointer.h"
#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Camera;

// What the content does when the player lets go of it.
enum class KitDragEffect : int32_t {
  None,              // stops with the pointer
  Momentum,          // glides on
  MomentumAndSpring  // and may be pulled past its ends, from where it springs back
};

// Base of what the player scrolls by dragging: it hears of drags itself or through the relays of other nodes. Several
// fingers may hold it, but only one of them moves it; when that one goes, the next one goes on.
class KitDraggable : public Component {
 public:
  static void Describe(TypeInfo<KitDraggable>& type);

  KitDragEffect effect = KitDragEffect::MomentumAndSpring;

  // A pointer holds it now, moved or not.
  bool IsPressing() const { return m_presses > 0; }
  bool HasDragStarted() const { return m_hasDragStarted; }  // since the last press
  bool IsDragging() const { return IsPressing() && m_hasDragStarted; }
  // At a release it is told before anything springs back, so that listeners can still measure how far it was pulled.
  Listeners<bool>& Pressed() { return m_pressed; }
  // At each step of a drag, after the content has moved.
  Listeners<>& Dragged() { return m_dragged; }

  // Moves the content back within its limits, at once or by a spring. Returns whether it has begun to: false when it
  // lies within them, or when the spring that was to do it is already running, which keeps its target.
  virtual bool ConstrainToBounds(bool immediate) = 0;

  void OnPress(bool isPressed);
  // Moves the content, while it is pressed.
  void OnDrag(Vector2 pixels);
  // Moves the content as the mouse wheel does.
  void OnWheel(float notches);
  void OnFrame() override;
  void OnDisabled() override { m_speed = {}; }

 protected:
  virtual void Scroll(Vector2 pixels) = 0;  // as if the content was moved by that
  virtual void StopSpring() = 0;
  virtual const Camera* ViewedBy() const = 0;
  // Converts a movement on the screen into world units at that point.
  Vector3 InWorld(Vector2 pixels, Vector3 at) const;

 private:
  void ScrollWithinEnds(Vector2 pixels);

  int32_t m_presses = 0;
  FollowedPointer m_pointer;
  bool m_hasDragStarted = false;
  Vector2 m_speed, m_moved;  // in pixels: each second, and in this frame
  Listeners<bool> m_pressed;
  Listeners<> m_dragged;
};

}  // namespace Engine
