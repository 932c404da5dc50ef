#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/MissingPart.h"

namespace Engine {
class Camera;
}

// Keeps a UI node over a target in the scene: the target goes into the game camera and comes out of the UI camera.
class UIFollowTarget : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<UIFollowTarget>& type);

  // The thing in the scene that the node follows.
  Engine::Ref<Engine::Node> target;
  // The camera that sees the target.
  Engine::Ref<Engine::Camera> gameCamera;
  Engine::Ref<Engine::Camera> uiCamera;  // without one, the camera that shows the node's layer
  float uiPlaneDistanceFromCamera = 0;   // the scripts' own
  bool disableIfInvisible = true;        // only for derived classes: a target outside the viewport is not visible

  void SetVisible(bool visible);  // shows or hides all children
  bool IsVisible() const { return m_isVisible; }

  void OnStart() override;
  void OnLateFrame() override;

 protected:
  virtual void OnUpdate(bool /*visible*/) {}

 private:
  bool m_isVisible = false;
  Widgets::MissingPart m_missing;
};
