/*
 * Finds the colliders under a pointer and ranks them by how they are drawn. The enabled event
 * cameras are kept in one list, highest depth first, which ForLayer walks. AddHits casts a ray
 * through its camera, drops what is clipped, not shown or masked out, and gives each remaining hit
 * a place in the drawing order. HitAt and HitOf get their hits from ScreenHits; FirstOf takes the
 * first that belongs to the kit and remembers it for LastHit.
 */
#include "engine/kit/KitEventCamera.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/kit/KitPanel.h"
#include "engine/kit/KitPointers.h"
#include "engine/kit/KitWidget.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/scene/ReusableList.h"
#include "engine/scene/TreeOrder.h"

namespace Engine {
namespace {

std::vector<KitEventCamera*> cameras;  // the enabled ones, in the order of hit testing
struct KitHitState {
  KitHit last;
};
KitHitState& KitHits() {
  return FreshState<KitHitState>();
}

float DepthOf(const KitEventCamera* camera) {
  const Camera* own = camera->GetNode().Get<Camera>();
  return own ? own->depth : 0;
}

// Widgets that no panel draws count as zones of their depth.
DrawPlace PlaceOf(const KitWidget& widget, const CameraView& view) {
  const KitPanel* panel = widget.GetPanel();
  const std::optional<DrawPlace> drawn = panel && panel->IsActiveAndEnabled() ? panel->FindPlace(view) : std::nullopt;
  // Depth and tree order are filled in either way, so widgets without a panel can still be told
  // apart.
  DrawPlace place = drawn.value_or(CameraReceiver::kWithoutPicture);
  place.partDepth = widget.Depth();
  place.partTree = TreeOrder::Of(widget.GetNode());
  return place;
}

DrawPlace PlaceOf(const Node& node, const CameraView& view) {
  const KitWidget* own = node.Get<KitWidget>();
  // A widget of its own that is not shown does not count; then the shown ones below decide.
  if (own && own->IsShown()) return PlaceOf(*own, view);
  ReusableList<KitWidget> widgets;
  node.GetAllBelow(*widgets);
  std::optional<DrawPlace> hindmost;
  for (const KitWidget* widget : widgets) {
    if (!widget->IsShown()) continue;
    const DrawPlace place = PlaceOf(*widget, view);
    if (!hindmost || place < *hindmost) hindmost = place;
  }
  return hindmost.value_or(CameraReceiver::kWithoutPicture);
}

// Widgets are shown and tapped with their panel, whatever their own layer is.
bool IsWithinPanel(const RayHit& hit, const KitPanel& panel) {
  if (!panel.IsActiveAndEnabled()) return false;
  // The visible region is in the panel's own space, so the hit is converted first. A panel without
  // a region does not clip.
  const Vector3 point = panel.GetNode().ToLocal(hit.point);
  const std::optional<Rectangle> region = panel.VisibleRegion();
  return !region || region->Contains({point.x, point.y});
}

}  // namespace

void KitEventCamera::OnEnabled() {
  KitPointers::Join();
  cameras.push_back(this);
  SortByDepth();
}
void KitEventCamera::OnDisabled() {
  // Taking one out leaves the others in order, so no new sort is needed.
  std::erase(cameras, this);
}

void KitEventCamera::SortByDepth() {
  // The sort is stable, so among equal depths the one already ahead stays ahead: depths 2 and 0
  // with a new 2 become 2, new 2, 0.
  std::ranges::stable_sort(cameras, std::greater(), DepthOf);
}

Camera* KitEventCamera::ForLayer(int32_t layer) {
  for (const KitEventCamera* camera : cameras) {
    auto* own = camera->GetNode().Get<Camera>();
    if (own && own->IsEnabled() && own->Shows(layer)) return own;
  }
  return Camera::ForLayer(layer);
}

void KitEventCamera::AddHits(const CameraView& view, Vector2 screenPoint, std::vector<ScreenHit>& hits) const {
  const Camera& camera = view.camera;
  for (const RayHit& met : Rays::All(camera.ScreenRay(screenPoint), camera.farPlane - camera.nearPlane)) {
    const KitPanel* panel = KitPanel::Of(met.node);
    if (panel && !IsWithinPanel(met, *panel)) continue;
    const int32_t layer = panel ? panel->GetNode().Layer() : met.node->Layer();
    // The shift binds before the and: with mask 5, layer 2 gives 1 and passes, layer 1 gives 0 and
    // is skipped.
    if (!camera.Shows(layer) || !(eventMask >> layer & 1)) continue;
    ScreenHit& hit = hits.emplace_back(ScreenHit::From(met, camera, screenPoint));
    hit.taker = ScreenHit::Taker::Kit;
    hit.place = PlaceOf(*met.node, view);
  }
}

KitHit KitEventCamera::FirstOf(const std::vector<ScreenHit>& hits) {
  const std::vector<ScreenHit> own = ScreenHits::Of(ScreenHit::Taker::Kit, hits);
  // An empty result leaves the remembered hit as it was, so LastHit may be older than this call.
  if (own.empty()) return {};
  const ScreenHit& front = own.front();
  return KitHits().last = {{front.node, front.collider, front.worldPosition, front.worldNormal, front.distance},
                           front.camera};
}

KitHit KitEventCamera::HitAt(Vector2 screenPoint) {
  return FirstOf(ScreenHits::At(screenPoint));
}

KitHit KitEventCamera::HitOf(int32_t pointerId, Vector2 screenPoint) {
  return FirstOf(ScreenHits::Under(pointerId, screenPoint));
}

const KitHit& KitEventCamera::LastHit() {
  return KitHits().last;
}

}  // namespace Engine
