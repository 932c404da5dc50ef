#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"
#include "ui/widgets/MissingPart.h"

namespace Engine {
class Camera;
}

// Answers what lies in the frustum of the camera on its node. Without a camera nothing does.
class PerspectiveCameraManager final : public Engine::Component {
 public:
  enum class ClipPlane : int32_t { Near, Far };

  static void Describe(Engine::TypeInfo<PerspectiveCameraManager>& type);

  bool CheckPointIsInCamera(Engine::Vector3 point);
  // True unless all corners lie outside the same plane of the frustum.
  bool CheckBoundIsInCamera(const Engine::Bounds& box);

  // A corner of a clip plane, by the signs of its x and y, as if the camera were not turned.
  static Engine::Vector3 GetPos(ClipPlane plane, Engine::Vector2 signs, const Engine::Camera& camera);
  std::vector<Engine::Vector3> GetPosLocation();  // all eight, the near ones first

 private:
  Engine::Camera* FindCamera();

  Widgets::MissingPart m_missing;
};
