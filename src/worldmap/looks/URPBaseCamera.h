#pragma once

#include "engine/render/Camera.h"

// Marks the base camera and keeps its stack of overlay cameras, which are drawn over it by depth, the lowest first.
// The newest of these components is the instance. Without one, the operations on the stack log an error.
class URPBaseCamera final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<URPBaseCamera>& type);

  static URPBaseCamera* GetInstance();
  Engine::Camera* GetCamera() const { return m_baseCamera; }

  static void AddOverlayCamera(Engine::Camera& overlayCam);
  static void RemoveOverlayCamera(Engine::Camera* overlayCam);  // the UI camera always stays
  static void UpdateOverlayCamera();                            // after a camera's depth has changed
  static void SetCameraRenderType(Engine::Camera& overlayCam, Engine::CameraRenderType renderType);
  static void CheckCameraDestroyed();

  void OnCreated() override;

 private:
  Engine::Ref<Engine::Camera> m_baseCamera;
};
