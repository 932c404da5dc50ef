/*
 * Casts rays through screen points and hands back the nearest point, all hits, or a reused list of
 * hits. Both versions of GetRaycastHitListNonAlloc go through FillHitBuffer, each with the list in
 * its own namespace's State(). UpdateSceneCameraPosition compares the hits under the last and the
 * current touch to move a dragged camera; the MVUI version reports missing parts first and then
 * uses the same calculation.
 */
#include "ui/facade/scene/RayCasts.h"

#include <cmath>

#include "ui/root/TouchCamera.h"
#include "ui/root/paths/FacadeState.h"

using Engine::Camera;
using Engine::Node;
using Engine::RayHit;
using Engine::Rays;
using Engine::Vector3;

namespace {

std::vector<RayHit>& FillHitBuffer(UiRoot::FacadeState& state, const Engine::Ray& ray, int32_t layerMask,
                                   int32_t& hits) {
  constexpr size_t kMostHits = 6;
  state.raycastHits.resize(kMostHits);  // each time: scripts can change the list that they were given
  hits = Rays::Fill(state.raycastHits, ray, Rays::kUnlimited, layerMask);
  return state.raycastHits;
}

}  // namespace

Vector3 MVUINew::GetRayCastPoint(Camera& camera, Engine::Vector2 screenPoint) {
  return Rays::Nearest(camera.ScreenRay(screenPoint)).point;
}

Vector3 MVUINew::GetRayCastLocalPoint(Camera& camera, Engine::Vector2 screenPoint) {
  const Vector3 point = GetRayCastPoint(camera, screenPoint);
  const Node* parent = camera.GetNode().Parent();
  // A camera without a parent has its local space in the world, so the point stays as it is.
  return parent ? parent->ToLocal(point) : point;
}

Engine::Array<RayHit> MVUINew::GetRaycastHitList(Camera& camera, Vector3 screenPoint) {
  return Rays::All(camera.ScreenRay(screenPoint));
}

std::vector<RayHit>& MVUINew::GetRaycastHitListNonAlloc(Camera& camera, Vector3 screenPoint, int32_t& hits) {
  // The mask -1 has every bit set, so no layer is left out.
  return FillHitBuffer(State(), camera.ScreenRay(screenPoint), -1, hits);
}

std::vector<RayHit>& MVUI::GetRaycastHitListNonAlloc(Camera& camera, Vector3 screenPoint, int32_t& hits,
                                                     int32_t layerMask) {
  return FillHitBuffer(State(), camera.ScreenRay(screenPoint), layerMask, hits);
}

RayHit MVUINew::GetRayCastHitListVector(Vector3 origin, Vector3 direction) {
  return Rays::Nearest({origin, direction.Normalized()});
}

Vector3 MVUINew::UpdateSceneCameraPosition(Node* cameraNode) {
  const auto* camera = Locate<Camera>(cameraNode, {});
  const auto* touches = Locate<TouchCamera>(cameraNode, {});
  if (!camera || !touches) return {};
  const RayHit last = Rays::Nearest(camera->ScreenRay(touches->lastTouchPosition));
  const RayHit current = Rays::Nearest(camera->ScreenRay(touches->curTouchPosition));
  const Vector3 place = cameraNode->LocalPosition(), radians = cameraNode->LocalEuler() * Engine::kRadians;
  const float slope = std::tan(radians.x);
  // If either touch misses, or the camera looks level, it stays where it is. A slope of 0 must not
  // reach the division below.
  if (!last || !current || slope == 0) return place;

  // The camera keeps its height, so a difference in height between the two points is made up along its heading.
  const Vector3 shift = last.point - current.point;
  // Sliding the camera along its line of sight cancels the height. With a pitch of 45 degrees the
  // slope is 1, so a shift.y of 2 gives 2 ahead; at a heading of 0 that goes wholly into z.
  const float ahead = shift.y / slope;
  return {place.x + shift.x + ahead * std::sin(radians.y), place.y, place.z + shift.z + ahead * std::cos(radians.y)};
}

Vector3 MVUI::UpdateSceneCameraPosition(Node* cameraNode) {
  // The second check has no text for a null node, since the first one already stops there.
  const bool isComplete =
      Require<Camera>(cameraNode, "UpdateSceneCameraPosition trans null", "UpdateSceneCameraPosition camera null") &&
      Require<TouchCamera>(cameraNode, {}, "UpdateSceneCameraPosition SceneCamera null");
  return isComplete ? MVUINew::UpdateSceneCameraPosition(cameraNode) : Vector3();
}
