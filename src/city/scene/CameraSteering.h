#pragma once

#include "engine/scene/Ref.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Camera;
}
class SceneCamera;

namespace City {

// Pans and zooms an orthographic camera within a scene by the events of its SceneCamera (CameraRules.h).
class CameraSteering {
 public:
  // `scene` is in the space of the camera's parent.
  CameraSteering(SceneCamera& input, Engine::Camera& camera, const Engine::Bounds& scene);

  void OnDragStart();
  void OnDrag();
  void OnDragEnd();
  void OnScaleStart(Engine::Vector2 screenPoint);
  void Zoom(float pixels);
  void SpringBack();  // every frame

 private:
  Engine::Vector3 InCameraSpace(Engine::Vector2 screenPoint) const;
  Engine::Vector3 ValidCameraPos(Engine::Vector3 position) const;
  void CheckCameraCenter();

  Engine::Ref<SceneCamera> m_input;
  Engine::Ref<Engine::Camera> m_camera;
  Engine::Bounds m_scene;
  bool m_isDragging = false;
  Engine::Vector3 m_lastDragPoint, m_lastDragSpeed;
  Engine::Vector3 m_zoomCentreInWorld;
  Engine::Vector2 m_zoomCentreOnScreen;
};

}  // namespace City
