#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Curve;
}  // namespace Engine

// How the fight game's camera moves from one view to another: set in the scene, read by the camera.
class CameraControl : public Engine::Component {
 public:
  std::shared_ptr<Engine::Curve> curve;

  static void Describe(Engine::TypeInfo<CameraControl>& type);
};
