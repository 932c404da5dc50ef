#include <algorithm>

#include "engine/motion/Rays.h"
#include "engine/pointer/Pointers.h"
#include "engine/pointer/Receivers.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"

namespace Engine {

ColliderReceiver::ColliderReceiver() {
  Pointers::Join();
}

void ColliderReceiver::AddHits(Vector2 screenPoint, std::vector<PointerHit>& hits) const {
  Camera* camera = GetNode().Get<Camera>();
  // Points of the screen mean nothing to a camera that renders into a texture.
  if (!camera || camera->Target() || !camera->PixelRectangle().Contains(screenPoint)) return;
  std::vector<RayHit> found = Rays::All(camera->ScreenRay(screenPoint), camera->farPlane - camera->nearPlane,
                                        camera->cullingMask & camera->eventMask);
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
