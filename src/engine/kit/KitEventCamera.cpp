#include "engine/kit/KitEventCamera.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <tuple>
#include <vector>

#include "engine/kit/KitPanel.h"
#include "engine/kit/KitPointers.h"
#include "engine/kit/KitWidget.h"
#include "engine/pointer/Receivers.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/ReusableList.h"
#include "engine/scene/TreePlace.h"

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

// The sort key by which widgets are drawn; greater is further in front.
using Place = std::tuple<int32_t, int32_t, int32_t, int32_t>;
constexpr int32_t kBehindAll = std::numeric_limits<int32_t>::min();

Place PlaceOf(const KitWidget& widget) {
  const KitPanel* panel = widget.GetPanel();
  if (!panel) return {0, 0, 0, widget.Depth()};
  return {panel->SortingLayer(), panel->SortingOrder(), panel->Depth(), widget.Depth()};
}

Place PlaceOf(const Node& node) {
  const KitWidget* own = node.Get<KitWidget>();
  if (own && own->IsShown()) return PlaceOf(*own);
  ReusableList<KitWidget> widgets;
  node.GetAllBelow(*widgets);
  Place hindmost{kBehindAll, 0, 0, 0};
  for (const KitWidget* widget : widgets) {
    const Place place = PlaceOf(*widget);
    if (std::get<0>(hindmost) == kBehindAll || place < hindmost) hindmost = place;
  }
  return hindmost;
}

bool IsCutOff(const RayHit& hit) {
  for (const KitPanel* panel = KitPanel::Of(hit.node); panel; panel = KitPanel::Of(panel->GetNode().Parent())) {
    if (panel->Clipping() == KitClipping::None || !panel->IsEnabled()) continue;
    const Vector3 point = panel->GetNode().ToLocal(hit.point);
    const Vector4 region = panel->FinalRegion();
    if (std::abs(point.x - region.x) > region.z / 2 || std::abs(point.y - region.y) > region.w / 2) return true;
  }
  return false;
}

}  // namespace

void KitEventCamera::OnEnabled() {
  KitPointers::Join();
  cameras.push_back(this);
  SortByDepth();
}
void KitEventCamera::OnDisabled() {
  std::erase(cameras, this);
}

void KitEventCamera::SortByDepth() {
  std::ranges::stable_sort(cameras, std::greater(), DepthOf);
}

Camera* KitEventCamera::ForLayer(int32_t layer) {
  for (const KitEventCamera* camera : cameras) {
    auto* own = camera->GetNode().Get<Camera>();
    if (own && own->IsEnabled() && own->Shows(layer)) return own;
  }
  return Camera::ForLayer(layer);
}

KitHit KitEventCamera::Hit(Vector2 screenPoint) const {
  auto* camera = GetNode().Get<Camera>();
  if (!camera || !camera->IsEnabled()) return {};
  std::vector<RayHit> hits = ColliderReceiver::FindColliders(*camera, screenPoint, eventMask);
  std::erase_if(hits, IsCutOff);
  if (hits.empty()) return {};
  if (hits.size() == 1) return {hits.front(), camera};

  // Equal ones are drawn in the order of the tree.
  const auto front = [](const RayHit& hit) {
    return std::tuple(PlaceOf(*hit.node), -hit.distance, PlaceInTree(*hit.node));
  };
  return {*std::ranges::max_element(hits, {}, front), camera};
}

KitHit KitEventCamera::HitAt(Vector2 screenPoint) {
  for (const KitEventCamera* camera : cameras) {
    if (KitHit hit = camera->Hit(screenPoint)) return KitHits().last = hit;
  }
  return {};
}

const KitHit& KitEventCamera::LastHit() {
  return KitHits().last;
}

}  // namespace Engine
