#include <algorithm>

#include "engine/physics/Rays.h"
#include "engine/pointer/Pointers.h"
#include "engine/pointer/Receivers.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"

namespace Engine {

ColliderReceiver::ColliderReceiver() {
  Pointers::Join();
}

std::vector<RayHit> ColliderReceiver::FindColliders(const Camera& camera, Vector2 screenPoint, int32_t layers) {
  // Points of the screen mean nothing to a camera that renders into a texture.
  if (camera.Target() || !camera.PixelRectangle().Contains(screenPoint)) return {};
  return Rays::All(camera.ScreenRay(screenPoint), camera.farPlane - camera.nearPlane, camera.cullingMask & layers);
}

void ColliderReceiver::AddHits(Vector2 screenPoint, std::vector<PointerHit>& hits) const {
  Camera* camera = GetNode().Get<Camera>();
  if (!camera) return;
  std::vector<RayHit> found = FindColliders(*camera, screenPoint, camera->eventMask);
  std::ranges::stable_sort(found, {}, &RayHit::distance);
  for (const RayHit& met : found) {
    PointerHit& hit = hits.emplace_back();
    hit.node = met.node;
    hit.camera = camera;
    hit.screenPosition = screenPoint;
    hit.worldPosition = met.point;
    hit.worldNormal = met.normal;
    hit.distance = met.distance;
    if (const auto* renderer = met.node->Get<Renderer>()) {
      hit.sortingLayer = renderer->SortingLayer();
      hit.sortingOrder = renderer->SortingOrder();
    }
  }
}

}  // namespace Engine
