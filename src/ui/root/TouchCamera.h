#pragma once

#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// A scene camera that the player touches and drags, as far as the UI needs it. SceneCamera derives from it.
class TouchCamera : public Engine::Component {
 public:
  // Raised with the node that was tapped; for a tap on nothing that is SceneCamera.fallThrough. Only an
  // OnSceneEventHandle can send null.
  Engine::Listeners<Engine::Node*> onClick;
  Engine::Listeners<Engine::Node*, bool> onPress;  // true when the finger goes down
  // While the camera tells of a drag, where the touch was before this step, in pixels; afterwards `curTouchPosition`.
  Engine::Vector2 lastTouchPosition;
  // Where the camera has last seen the touch or the mouse, in pixels.
  Engine::Vector2 curTouchPosition;

  static void Describe(Engine::TypeInfo<TouchCamera>& type);
};
