#pragma once

#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"

// Fits the camera on its node to the screen rectangle between two corner nodes, which another camera sees.
class MVViewport final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVViewport>& type);

  Engine::Ref<Engine::Camera> sourceCamera;
  Engine::Ref<Engine::Node> topLeft, bottomRight;
  float fullSize = 1;  // the orthographic size of a camera that fills the screen

  void Init() { mCam = GetNode().Get<Engine::Camera>(); }
  void UpdateCam();  // nothing while the source camera or a corner is missing

  void OnLateFrame() override { UpdateCam(); }

 private:
  Engine::Ref<Engine::Camera> mCam;
};
