#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Camera;
}

// Beside the UI camera. While it is enabled the picture of the screen is grabbed for a blurred background, and the UI
// is drawn into the rendering of every other camera, so that the grab has it too.
class UpdateCamera final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<UpdateCamera>& type);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void RenderInside(Engine::Camera* other);
};
