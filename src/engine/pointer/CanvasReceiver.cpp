/*
 * Finds the graphics of a canvas that lie under a point on the screen and appends a hit for each,
 * going backwards through the canvas's list. The point becomes a ray, and a graphic is dropped at
 * the first test it fails: its own state, its rectangle, the receiver responsible for it, the way
 * it faces, its groups and filters, and the camera's planes. A hit takes its position from the
 * node's plane and its sorting from the canvas.
 */
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/CanvasPart.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/HitFilter.h"
#include "engine/canvas/ScreenPoints.h"
#include "engine/pointer/Pointers.h"
#include "engine/pointer/Receivers.h"

namespace Engine {
namespace {

// Masks and other filters of the node and those above it, up to the next canvas with its own sorting, which is not
// clipped by the masks around it either.
bool PassesFilters(const Node& hit, Vector2 screenPoint, Camera* camera) {
  for (const Node* node = &hit; node; node = node->Parent()) {
    bool isSortedAlone = false;
    for (Component* component : node->Components()) {
      if (!component->IsActiveAndEnabled()) continue;
      auto* filter = dynamic_cast<HitFilter*>(component);
      if (filter && !filter->AcceptsHit(screenPoint, camera)) return false;
      const auto* canvas = dynamic_cast<Canvas*>(component);
      isSortedAlone = isSortedAlone || (canvas && canvas->HasOwnSorting());
    }
    // Looked at only after all components of the node, so a filter beside such a canvas still
    // counts, whichever of the two comes first.
    if (isSortedAlone) return true;
  }
  return true;
}

// Beside the canvas that draws the graphic, or one between the two.
const CanvasReceiver* ReceiverOf(const Node& graphic, const Canvas& canvas) {
  for (const Node* node = &graphic; node; node = node->Parent()) {
    // A disabled receiver, or one without an enabled canvas beside it, doesn't block the graphic;
    // the search goes on upward.
    const auto* receiver = EnabledPartOf(*node, &CanvasParts::canvas) ? node->Get<CanvasReceiver>() : nullptr;
    if (receiver && receiver->IsActiveAndEnabled()) return receiver;
    // Comes after the test of the node, so the canvas that draws the graphic is the last place
    // where a receiver can be found.
    if (node == &canvas.GetNode()) break;
  }
  return nullptr;
}

bool IsReversed(const Node& node, const Camera* camera) {
  const Vector3 view = camera ? camera->GetNode().Forward() : Vector3(0, 0, 1);
  // Without a camera, a forward of (0, 0, 1) gives 1 and counts as facing the viewer, while (0, 0,
  // -1) gives -1 and is reversed. A graphic seen exactly edge-on gives 0 and is reversed too.
  return Vector3::Dot(view, node.Forward()) <= 0;
}

bool IsBetweenPlanes(Vector3 world, const Camera& camera) {
  const float distance = camera.WorldToViewport(world).z;
  return distance >= camera.nearPlane && distance <= camera.farPlane;
}

}  // namespace

CanvasReceiver::CanvasReceiver() {
  Pointers::Join();
}

void CanvasReceiver::AddHits(Canvas& canvas, Vector2 screenPoint, std::vector<ScreenHit>& hits) {
  Camera* camera = canvas.GetCamera();
  const Ray ray = ScreenRay(screenPoint, camera);
  const std::vector<Graphic*>& graphics = canvas.Graphics();
  // The index is unsigned, so it is compared before it is lowered; an empty list runs no step.
  for (size_t i = graphics.size(); i-- > 0;) {
    const Graphic& graphic = *graphics[i];
    const Node& node = graphic.GetNode();
    if (!graphic.TakesHits() || !graphic.IsActiveAndEnabled()) continue;
    if (!MeetsRectangle(node, ray, graphic.HitPadding())) continue;
    const CanvasReceiver* receiver = ReceiverOf(node, canvas);
    if (!receiver || (receiver->ignoresReversed && IsReversed(node, camera))) continue;
    if (!CanvasGroup::TakesHits(node) || !PassesFilters(node, screenPoint, camera)) continue;
    // If the ray has no meeting point with the plane, the node's local origin stands in for it.
    const Vector3 world = node.ToWorld(MeetPlane(node, ray).value_or(Vector2()));
    if (camera && !IsBetweenPlanes(world, *camera)) continue;
    ScreenHit& hit = hits.emplace_back();
    hit.node = &graphic.GetNode();
    hit.camera = camera;
    hit.screenPosition = screenPoint;
    hit.worldPosition = world;
    hit.worldNormal = -node.Forward();
    hit.distance = camera ? Vector3::Distance(camera->GetNode().Position(), hit.worldPosition) : 0;
    hit.sortingLayer = canvas.SortingLayer();
    hit.sortingOrder = canvas.SortingOrder();
    hit.place = canvas.Place();
  }
}

}  // namespace Engine
