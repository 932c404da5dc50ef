#pragma once

#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"

// Fits the camera on its node to the screen rectangle between two corner nodes, which another camera sees.
class MVViewport final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVViewport>& type);

  // The camera that shows the two corners.
  Engine::Ref<Engine::Camera> sourceCamera;
  // The corners of the area that the node's camera fills.
  Engine::Ref<Engine::Node> topLeft, bottomRight;
  float fullSize = 1;  // the orthographic size of a camera that fills the screen

  // Looks for the node's camera again.
  void Init() { mCam = GetNode().Get<Engine::Camera>(); }
  void UpdateCam();  // nothing while the source camera or a corner is missing

  void OnLateFrame() override { UpdateCam(); }

 private:
  Engine::Ref<Engine::Camera> mCam;
};
