#pragma once

#include "engine/render/Camera.h"

// A developer's aid: outlines what a pitched camera sees of the ground with debug lines. On a phone it removes itself.
class CameraViewportEditor final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<CameraViewportEditor>& type);

  Engine::Ref<Engine::Camera> theCamera;  // that of its own node, unless it is set
  // To the ground along the top and the bottom edge of the view.
  float upperDistance = 8.5f, lowerDistance = 12;

  void OnStart() override;
  void OnFrame() override;

 private:
  // Each side is -1 or 1.
  Engine::Vector3 Corner(float distance, float horizontalSide, float verticalSide) const;
};
