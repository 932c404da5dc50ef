#pragma once

#include <cstdint>
#include <optional>

#include "engine/scene/Component.h"
#include "engine/values/IntRectangle.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Camera;
}

// Tells the scripts which part of the map the camera on its node sees; they move the camera themselves. What is in view
// is found anew at each call, by casting rays from screen points against the ground. "Local" is the space of the node's
// parent, the map's root, whose x and z times ten are the map coordinates.
//
// How far the camera has to stay from the edges of the map is measured on the ground, which should reach beyond them.
// Where the screen shows no ground, as above the horizon, it is 0.
class WorldMapCamera final : public Engine::Component {
 public:
  static constexpr int32_t ExtraBounds = 1;  // map cells around the view zone
  static constexpr int32_t World2MapCoordsRatio = 10;

  static void Describe(Engine::TypeInfo<WorldMapCamera>& type);

  // The map's size in cells.
  int32_t MapCoordsXMax = 0, MapCoordsYMax = 0;
  Engine::Ref<Engine::Node> pressRoot;  // the ground: hits on other nodes don't count
  // The engine layers of the ground, with a bit for each.
  int32_t _layerMask = 0;
  float cameraScaleRate = 0;  // only kept for the scripts
  bool isTest = false;        // only kept for the scripts

  // The camera on the node.
  Engine::Camera* Cam() const;
  // Sets the map's size in cells.
  void SetMaxMapCoords(int32_t max_x, int32_t max_y);

  // The first column of ViewZoneMapCoordsRect.
  int32_t ViewZoneMapCoordsXMin() const;
  // The column behind the last one of ViewZoneMapCoordsRect.
  int32_t ViewZoneMapCoordsXMax() const;
  // The first row of ViewZoneMapCoordsRect.
  int32_t ViewZoneMapCoordsYMin() const;
  // The row behind the last one of ViewZoneMapCoordsRect.
  int32_t ViewZoneMapCoordsYMax() const;
  // The cells that are in view, with one more on each side as far as the map reaches.
  Engine::IntRectangle ViewZoneMapCoordsRect() const;

  // The part of the ground that is in view, in the space of the map's root, with a small margin except on the right: x
  // and z of what lies at the screen's bottom left and top right corner. A miss counts as the origin.
  Engine::Rectangle ViewZoneWorldPosRect() const;
  // The same in the world, without a margin.
  Engine::Rectangle WorldPosRect() const;

  // From the ground point that it looks at to the camera. One that looks at the sky counts as looking straight down.
  Engine::Vector3 CameraLookingOffset() const;

  // How far the camera has to stay from the left edge of the map.
  float CameraConstrainOffsetXMin() const;
  // How far the camera has to stay from the right edge of the map, as a negative number.
  float CameraConstrainOffsetXMax() const { return -CameraConstrainOffsetXMin(); }
  // How far the camera has to stay from the near edge of the map: half of the ground between the screen's middle and
  // its bottom.
  float CameraConstrainOffsetZMin() const;
  // How far the camera has to stay from the far edge of the map, as a negative number: half of the ground between the
  // screen's middle and its top.
  float CameraConstrainOffsetZMax() const;

  Engine::Vector3 GetRayCastHitPos(Engine::Vector2 screenPos) const;  // in the world; the origin for a miss

 private:
  enum class Hit { First, Last };
  std::optional<Engine::Vector3> WorldHit(Engine::Vector2 screenPoint, Hit which = Hit::Last) const;
  std::optional<Engine::Vector3> LocalHit(Engine::Vector2 screenPoint) const;
  // Half of the way over the ground between two points of the screen, and 0 when one of them shows none.
  Engine::Vector3 HalfGroundBetween(Engine::Vector2 from, Engine::Vector2 to) const;
};
