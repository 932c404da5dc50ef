/*
 * Finds which part of the map the camera sees by casting rays through points of the screen.
 * WorldHit keeps hits on pressRoot, and LocalHit moves the result into the space of the camera
 * node's parent. The bounds, rectangles and offsets are all computed from such hits, except
 * CameraLookingOffset, which needs only the node's height and pitch. Each query casts its rays
 * anew, so results follow the camera at once.
 */
#include "worldmap/view/WorldMapCamera.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <span>

#include "engine/device/Screen.h"
#include "engine/physics/Rays.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "ui/facade/scene/RayCasts.h"

using Engine::Vector2;
using Engine::Vector3;

namespace {

// Beyond every map, for the view zone's bounds where no ground is in view.
constexpr float kLargest = std::numeric_limits<float>::max();
constexpr Vector3 kFarBefore(-kLargest, -kLargest, -kLargest), kFarBehind(kLargest, kLargest, kLargest);

// A point by its shares of the screen's width and height.
Vector2 OnScreen(float x, float y) {
  return {static_cast<float>(Engine::Screen::current.width) * x,
          static_cast<float>(Engine::Screen::current.height) * y};
}

float MapCoordinate(float local, int32_t margin, int32_t max) {
  const float coordinate = local * WorldMapCamera::World2MapCoordsRatio + static_cast<float>(margin);
  return coordinate < 0 ? 0 : std::min(coordinate, static_cast<float>(max));
}

int32_t LowerMapBound(float local, int32_t max) {
  // The lower bound rounds down and the upper one up, so cells seen in part are included: 12.3
  // becomes 12 here and 13 there.
  return Engine::ToInteger(std::floor(MapCoordinate(local, -WorldMapCamera::ExtraBounds, max)));
}

int32_t UpperMapBound(float local, int32_t max) {
  return Engine::ToInteger(std::ceil(MapCoordinate(local, WorldMapCamera::ExtraBounds, max)));
}

}  // namespace

Engine::Camera* WorldMapCamera::Cam() const {
  return GetNode().Get<Engine::Camera>();
}

void WorldMapCamera::SetMaxMapCoords(int32_t max_x, int32_t max_y) {
  MapCoordsXMax = max_x;
  MapCoordsYMax = max_y;
}

// Throws if the node has no camera. Hits on other nodes are passed over; Hit::First stops at the
// first match in list order, otherwise the last match wins. Empty means that no ray hit pressRoot.
std::optional<Vector3> WorldMapCamera::WorldHit(Vector2 screenPoint, Hit which) const {
  Engine::Camera* camera = Cam();
  if (!camera) throw Engine::NullReference("The node \"" + GetNode().Name() + "\" of a WorldMapCamera has no camera");
  int32_t count = 0;
  const std::span<const Engine::RayHit> hits = MVUI::GetRaycastHitListNonAlloc(*camera, screenPoint, count, _layerMask);
  std::optional<Vector3> point;
  for (const Engine::RayHit& hit : hits.first(static_cast<size_t>(count))) {
    if (hit.node.Get() != pressRoot.Get()) continue;
    point = hit.point;
    if (which == Hit::First) break;
  }
  return point;
}

std::optional<Vector3> WorldMapCamera::LocalHit(Vector2 screenPoint) const {
  const std::optional<Vector3> point = WorldHit(screenPoint);
  const Engine::Node* mapRoot = GetNode().Parent();
  // Without a parent node the world position is returned unchanged.
  return point && mapRoot ? mapRoot->ToLocal(*point) : point;
}

// The rays of the view zone pass one pixel inside the screen's edges. Its top is the wider side.
int32_t WorldMapCamera::ViewZoneMapCoordsXMin() const {
  return LowerMapBound(LocalHit(OnScreen(0, 1) + Vector2{1, -1}).value_or(kFarBefore).x, MapCoordsXMax);
}

int32_t WorldMapCamera::ViewZoneMapCoordsXMax() const {
  return UpperMapBound(LocalHit(OnScreen(1, 1) + Vector2{-1, -1}).value_or(kFarBehind).x, MapCoordsXMax);
}

int32_t WorldMapCamera::ViewZoneMapCoordsYMin() const {
  // The point {1, 1} is already one pixel inside the lower left corner. The map's y runs along the
  // local z axis.
  return LowerMapBound(LocalHit({1, 1}).value_or(kFarBefore).z, MapCoordsYMax);
}

int32_t WorldMapCamera::ViewZoneMapCoordsYMax() const {
  return UpperMapBound(LocalHit(OnScreen(0, 1) + Vector2{1, -1}).value_or(kFarBehind).z, MapCoordsYMax);
}

Engine::IntRectangle WorldMapCamera::ViewZoneMapCoordsRect() const {
  // With no ground in view the lower bounds become 0 and the upper ones the map's maximum, so the
  // rectangle covers the whole map.
  const int32_t x = ViewZoneMapCoordsXMin(), y = ViewZoneMapCoordsYMin();
  return {x, y, ViewZoneMapCoordsXMax() - x, ViewZoneMapCoordsYMax() - y};
}

Engine::Rectangle WorldMapCamera::ViewZoneWorldPosRect() const {
  const Vector3 low = LocalHit(OnScreen(0, 0)).value_or(Vector3()), high = LocalHit(OnScreen(1, 1)).value_or(Vector3());
  // The right edge has no margin; the scripts are tuned to that.
  return {low.x - 0.1f, low.z - 0.1f, high.x - low.x + 0.1f, high.z - low.z + 0.2f};
}

Engine::Rectangle WorldMapCamera::WorldPosRect() const {
  // In world space and without margins. A corner that misses the ground counts as the origin.
  const Vector3 low = WorldHit(OnScreen(0, 0)).value_or(Vector3()), high = WorldHit(OnScreen(1, 1)).value_or(Vector3());
  return Engine::Rectangle::FromMinMax({low.x, low.z}, {high.x, high.z});
}

Vector3 WorldMapCamera::CameraLookingOffset() const {
  constexpr float kLevel = 1e-5f;
  const float height = GetNode().LocalPosition().y, pitch = GetNode().LocalEuler().x * Engine::kRadians;
  // Where the camera stands relative to the ground point it looks at: at height 10 and pitch 45, z
  // is -10. A level or upward view never meets the ground, so z is 0 instead of a division by
  // about 0.
  return {0, height, std::sin(pitch) > kLevel ? -height / std::tan(pitch) : 0};
}

Vector3 WorldMapCamera::HalfGroundBetween(Vector2 from, Vector2 to) const {
  const std::optional<Vector3> start = LocalHit(from), end = LocalHit(to);
  // Zero if either ray misses, so callers cannot tell a miss from two equal points.
  return start && end ? (*end - *start) * 0.5f : Vector3();
}

float WorldMapCamera::CameraConstrainOffsetXMin() const {
  return HalfGroundBetween(OnScreen(0, 0), OnScreen(1, 0)).x;
}

float WorldMapCamera::CameraConstrainOffsetZMin() const {
  return HalfGroundBetween(OnScreen(0.5f, 0), OnScreen(0.5f, 0.5f)).z;
}

float WorldMapCamera::CameraConstrainOffsetZMax() const {
  // Measured from the top edge to the centre, so the sign is opposite to that of
  // CameraConstrainOffsetZMin: ground at z 10 above and 4 in the middle gives -3.
  return HalfGroundBetween(OnScreen(0.5f, 1), OnScreen(0.5f, 0.5f)).z;
}

Vector3 WorldMapCamera::GetRayCastHitPos(Vector2 screenPos) const {
  // A miss yields the zero vector, which looks the same as a hit at the world's origin.
  return WorldHit(screenPos, Hit::First).value_or(Vector3());
}
