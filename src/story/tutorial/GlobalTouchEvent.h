#pragma once

#include <optional>

#include "engine/pointer/FollowedPointer.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

class SceneEventListener2;

// Lies on a graphic that covers the screen behind the pop-ups. It hands a press to the building under it, on the layer
// "StoryGameObject", and then its drags, release and tap. A drag that began on nothing moves the camera.
class GlobalTouchEvent final : public Engine::Component,
                               public Engine::PointerDownHandler,
                               public Engine::PointerUpHandler,
                               public Engine::DragHandler {
 public:
  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnDrag(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;

  // The point of the ground under a point of the screen. Nil without a main camera, or along a level ray.
  static std::optional<Engine::Vector3> ScreenToPlanePos(Engine::Vector2 screenPoint);

  static void Describe(Engine::TypeInfo<GlobalTouchEvent>& type);

 private:
  Engine::FollowedPointer m_pointer;
  Engine::Ref<Engine::Node> DownSelectObject;
  Engine::Ref<SceneEventListener2> ObjectListener;
};
