/*
 * Tests points and boxes against the frustum of the camera on its node, and works out the
 * frustum's corners. Each query looks the camera up anew; without one it reports that and answers
 * false or an empty list. Both tests share one outcode in clip space, while the corners come from
 * the field of view and the aspect.
 */
#include "ui/widgets/pictures/PerspectiveCameraManager.h"

#include <cmath>

#include "engine/device/Log.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/values/Numbers.h"

using Engine::Vector3;

namespace {

constexpr float kCornerSigns[] = {-1, 1};

// A bit for each plane of the frustum that the point lies outside of.
uint32_t FrustumOutcode(const Engine::Camera& camera, Vector3 point) {
  const Engine::Vector4 clip =
      camera.Projection() * camera.WorldToCamera() * Engine::Vector4{point.x, point.y, point.z, 1};
  uint32_t outcode = 0;
  // Two bits go to each axis, those of x ending up highest. For clip (0, 5, 0) with w 2, y adds 2,
  // and the shift for z makes that 8.
  for (const float coordinate : {clip.x, clip.y, clip.z}) {
    outcode = outcode << 2 | (coordinate < -clip.w ? 1 : 0) | (coordinate > clip.w ? 2 : 0);
  }
  return outcode;
}

}  // namespace

Engine::Camera* PerspectiveCameraManager::FindCamera() {
  auto* camera = GetNode().Get<Engine::Camera>();
  m_missing.Check(camera, *this, "Camera");
  return camera;
}

bool PerspectiveCameraManager::CheckPointIsInCamera(Vector3 point) {
  const Engine::Camera* camera = FindCamera();
  return camera && FrustumOutcode(*camera, point) == 0;
}

bool PerspectiveCameraManager::CheckBoundIsInCamera(const Engine::Bounds& box) {
  const Engine::Camera* camera = FindCamera();
  if (!camera) return false;
  uint32_t common = ~0u;
  for (int32_t corner = 0; corner < 8; ++corner) {
    const Vector3 signs(kCornerSigns[corner & 1], kCornerSigns[corner >> 1 & 1], kCornerSigns[corner >> 2]);
    // A bit survives only if all eight corners set it. A box wider than the view has different
    // bits on its left and right, so it counts as seen though no corner is inside.
    common &= FrustumOutcode(*camera, box.centre + Vector3::Scale(box.extents, signs));
  }
  return common == 0;
}

Vector3 PerspectiveCameraManager::GetPos(ClipPlane plane, Engine::Vector2 signs, const Engine::Camera& camera) {
  const float distance = plane == ClipPlane::Near ? camera.nearPlane : camera.farPlane;
  // Half the view's height at distance 1. With 90 degrees, aspect 2 and distance 10, a corner lies
  // 20 across, 10 up and 10 ahead.
  const float vertical = std::tan(camera.fieldOfView / 2 * Engine::kRadians);
  const float horizontal = vertical * camera.Aspect();
  Engine::Log::Info(Engine::ToText(horizontal));
  return camera.GetNode().Position() + Vector3(horizontal * signs.x, vertical * signs.y, 1) * distance;
}

std::vector<Vector3> PerspectiveCameraManager::GetPosLocation() {
  const Engine::Camera* camera = FindCamera();
  if (!camera) return {};
  std::vector<Vector3> corners;
  for (const ClipPlane plane : {ClipPlane::Near, ClipPlane::Far}) {
    for (const float x : kCornerSigns) {
      for (const float y : kCornerSigns) corners.push_back(GetPos(plane, {x, y}, *camera));
    }
  }
  return corners;
}
