#pragma once

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// Turns a drag on its node into a swipe to the left or right: one that is longer than a distance, and more sideways
// than up or down.
class MVDrag final : public Engine::Component {
 public:
  using Action = Engine::Callback<void()>;

  static void Describe(Engine::TypeInfo<MVDrag>& type);

  // Called after a swipe to that side.
  Action DragLeftCallback, DragRightCallback;
  // So many pixels a drag has to be long to count as a swipe.
  float CanCallBackDistance = 10;

  // Calls `left` or `right` after a swipe to that side that was longer than `distance` pixels.
  void SetCallback(Action left, Action right, float distance);

  // The node's events call it, as OnDrag.
  void OnPress(bool isPressed);
  void OnDrag(Engine::Vector2 delta) { m_detla_pos = m_detla_pos + delta; }

 private:
  Engine::Vector2 m_detla_pos;  // since the press
};
