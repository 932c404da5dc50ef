/*
 * Sends a ray from a point on the screen into a camera's view and appends a hit for each collider
 * that Rays::All returns, the nearest first. Place and sorting come from renderers, since a
 * collider itself has no picture.
 */
#include <algorithm>

#include "engine/physics/Rays.h"
#include "engine/pointer/Pointers.h"
#include "engine/pointer/Receivers.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"
#include "engine/scene/ReusableList.h"

namespace Engine {
namespace {

// That of its own renderer, else of the hindmost one below it.
DrawPlace PlaceOf(const Node& node, const CameraView& view) {
  ReusableList<Renderer> renderers;
  node.GetAll(*renderers);
  // Looks below only if the node has no renderer at all; a disabled one of its own still keeps the
  // search from going down, and the node then counts as without picture.
  if (renderers->empty()) node.GetAllBelow(*renderers);
  std::optional<DrawPlace> hindmost;
  for (const Renderer* renderer : renderers) {
    const std::optional<DrawPlace> place = renderer->IsEnabled() ? renderer->FindPlace(view) : std::nullopt;
    if (place && (!hindmost || *place < *hindmost)) hindmost = place;
  }
  return hindmost.value_or(CameraReceiver::kWithoutPicture);
}

}  // namespace

ColliderReceiver::ColliderReceiver() {
  Pointers::Join();
}

void ColliderReceiver::AddHits(const CameraView& view, Vector2 screenPoint, std::vector<ScreenHit>& hits) const {
  const Camera& camera = view.camera;
  // Distances count from the near plane, so planes at 0.5 and 100 give a ray of 99.5. Only bits
  // set in both masks remain.
  std::vector<RayHit> found = Rays::All(camera.ScreenRay(screenPoint), camera.farPlane - camera.nearPlane,
                                        camera.cullingMask & camera.eventMask);
  std::ranges::stable_sort(found, {}, &RayHit::distance);
  for (const RayHit& met : found) {
    ScreenHit& hit = hits.emplace_back(ScreenHit::From(met, camera, screenPoint));
    hit.place = PlaceOf(*met.node, view);
    if (const auto* renderer = met.node->Get<Renderer>()) {
      hit.sortingLayer = renderer->SortingLayer();
      hit.sortingOrder = renderer->SortingOrder();
    }
  }
}

}  // namespace Engine
