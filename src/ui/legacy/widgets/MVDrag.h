#pragma once

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// Turns a drag on its node into a swipe to the left or right: one that is longer than a distance, and more sideways than up or
// down.
class MVDrag final : public Engine::Component {
 public:
  using Action = Engine::Callback<void()>;

  static void Describe(Engine::TypeInfo<MVDrag>& type);

  Action DragLeftCallback, DragRightCallback;
  float CanCallBackDistance = 10;

  void SetCallback(Action left, Action right, float distance);

  void OnPress(bool isPressed);
  void OnDrag(Engine::Vector2 delta) { m_detla_pos = m_detla_pos + delta; }

 private:
  Engine::Vector2 m_detla_pos;  // since the press
};
