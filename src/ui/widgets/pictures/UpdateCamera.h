#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Camera;
}

// Beside the UI camera. While it is enabled the UI is drawn once more before each other camera. It grabs no picture
// itself: PostProcessingManager::StartGrabKawasePic does that.
class UpdateCamera final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<UpdateCamera>& type);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void RenderInside(Engine::Camera* other);
};
