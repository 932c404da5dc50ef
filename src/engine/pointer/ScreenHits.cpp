/*
 * Lists what lies under a screen point, from front to back. At starts with the canvases that have
 * no camera, then goes through the cameras from the last drawn to the first, and FrontFirst sorts
 * the hits of each. Under keeps the list for a pointer during a frame, so that systems with
 * different takers judge the same press alike. Of then cuts such a list down to what one taker may
 * have.
 */
#include "engine/pointer/ScreenHits.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/device/Clock.h"
#include "engine/physics/Rays.h"
#include "engine/pointer/Receivers.h"
#include "engine/render/Drawing.h"
#include "engine/render/GuiControl.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/scene/TreeOrder.h"
#include "engine/values/Dictionary.h"

namespace Engine {
namespace {

struct HitsOfFrame {
  int32_t frame = -1;
  Dictionary<int32_t, std::vector<ScreenHit>> byPointer;
};

// Those before one camera, or over all of them.
void AddCanvasHits(Camera* camera, Vector2 screenPoint, std::vector<ScreenHit>& hits) {
  const std::vector<Canvas*> canvases = Canvas::All();
  // Backwards, so that the canvases at the end of the list give their hits first. A null camera
  // picks the canvases that have none.
  for (size_t i = canvases.size(); i-- > 0;) {
    // In the world, other cameras may show the canvas as well, but only one is there for its taps.
    if (canvases[i]->GetCamera() == camera && canvases[i]->IsShownBy(camera))
      CanvasReceiver::AddHits(*canvases[i], screenPoint, hits);
  }
}

// Of two areas without a picture the nearer one is in front, then the later one.
bool IsInFront(const ScreenHit& a, const ScreenHit& b) {
  // At equal places with a graphic among the two, neither is in front, and the stable sort leaves
  // them in the order in which they were added.
  if (a.place != b.place || !a.collider || !b.collider) return a.place > b.place;
  if (a.distance != b.distance) return a.distance < b.distance;
  return TreeOrder::Of(*a.node) > TreeOrder::Of(*b.node);
}

// Opaque things hide what lies farther away, whatever the order of drawing.
std::vector<ScreenHit> FrontFirst(std::vector<ScreenHit> hits, const Camera& camera) {
  // This is the depth along the camera's view, which graphics and colliders have in common, and
  // not the hit's own distance.
  const auto distance = [&](const ScreenHit& hit) { return camera.WorldToViewport(hit.worldPosition).z; };
  std::ranges::stable_sort(hits, IsInFront);
  // The search for the border needs all transparent hits ahead of the opaque ones, so it relies on
  // DrawPlace ordering them that way.
  const auto opaque = std::ranges::partition_point(hits, [](const auto& hit) { return hit.place.isTransparent; });
  std::stable_sort(opaque, hits.end(), [&](const auto& a, const auto& b) { return distance(a) < distance(b); });
  std::vector<ScreenHit> sorted;
  auto next = opaque;
  // Merges both parts while the transparent hits keep their order among themselves. With
  // transparent hits at depths 2 and 6 and an opaque one at 4, the result is 2, 4, 6. At equal
  // depth the transparent hit goes first.
  for (auto hit = hits.begin(); hit != opaque; ++hit) {
    while (next != hits.end() && distance(*next) < distance(*hit)) sorted.push_back(*next++);
    sorted.push_back(*hit);
  }
  sorted.insert(sorted.end(), next, hits.end());
  return sorted;
}

std::vector<ScreenHit> HitsThrough(Camera& camera, Vector2 screenPoint) {
  std::vector<ScreenHit> hits;
  AddCanvasHits(&camera, screenPoint, hits);
  const CameraView view(camera);
  for (const CameraReceiver* receiver : camera.GetNode().GetAll<CameraReceiver>()) {
    // A CameraReceiver has to be a Component as well, since that side tells whether it is enabled.
    if (dynamic_cast<const Component*>(receiver)->IsActiveAndEnabled()) receiver->AddHits(view, screenPoint, hits);
  }
  return FrontFirst(std::move(hits), camera);
}

}  // namespace

ScreenHit ScreenHit::From(const RayHit& met, const Camera& camera, Vector2 screenPoint) {
  ScreenHit hit;
  hit.node = met.node;
  // The hit stores a camera that can be changed, while the receivers get a constant one. Taker and
  // place keep their defaults here, so a caller that needs others sets them afterwards.
  hit.camera = const_cast<Camera*>(&camera);
  hit.screenPosition = screenPoint;
  hit.worldPosition = met.point;
  hit.worldNormal = met.normal;
  hit.distance = met.distance;
  hit.collider = met.collider;
  return hit;
}

std::vector<ScreenHit> ScreenHits::At(Vector2 screenPoint) {
  std::vector<ScreenHit> hits;
  if (GuiControl::IsPressable(screenPoint)) return hits;
  AddCanvasHits(nullptr, screenPoint, hits);
  std::vector<Camera*> cameras = Drawing::Order();
  while (!cameras.empty()) {
    Camera& camera = *cameras.back();
    // All entries of the camera go at once. The order base 1, overlay, base 2, overlay is visited
    // as overlay, base 2, base 1.
    std::erase(cameras, &camera);  // an overlay of several cameras is in front where it was drawn last
    if (!camera.IsActiveAndEnabled() || camera.Target() || !camera.PixelRectangle().Contains(screenPoint)) continue;
    std::ranges::move(HitsThrough(camera, screenPoint), std::back_inserter(hits));
    // A base camera that clears to a colour covers what was drawn before it at this point, so the
    // search ends once its own hits are in.
    if (camera.clear == CameraClear::Colour && camera.renderType == CameraRenderType::Base) break;
  }
  return hits;
}

const std::vector<ScreenHit>& ScreenHits::Under(int32_t pointerId, Vector2 screenPoint) {
  auto& state = FreshState<HitsOfFrame>();
  if (state.frame != Clock::FrameNumber()) state = {Clock::FrameNumber(), {}};
  const std::vector<ScreenHit>* known = state.byPointer.Find(pointerId);
  // The first answer of the frame stands for this pointer id, even if a later call passes another
  // point.
  return known ? *known : state.byPointer.Set(pointerId, At(screenPoint));
}

std::vector<ScreenHit> ScreenHits::Of(ScreenHit::Taker taker, const std::vector<ScreenHit>& hits) {
  std::vector<ScreenHit> own;
  std::ranges::copy_if(hits, std::back_inserter(own), [&](const ScreenHit& hit) { return hit.taker == taker; });
  const auto isOther = [&](const ScreenHit& hit) {
    return hit.taker != taker &&
           std::ranges::none_of(own, [&](const ScreenHit& mine) { return mine.node.IsSame(hit.node); });
  };
  const auto end = std::ranges::find_if(hits, isOther);
  // Keeps as many of the own hits as come before that first foreign one. Say the pointers hit A,
  // the kit hits A and B, and the pointers hit C, in that order. For the pointers, the kit's A is
  // no obstacle because A is theirs too, but B is, so A stays and C goes.
  own.resize(
      static_cast<size_t>(std::count_if(hits.begin(), end, [&](const ScreenHit& hit) { return hit.taker == taker; })));
  return own;
}

}  // namespace Engine
