#pragma once

#include <cstdint>
#include <vector>

#include "devtools/gizmos/LineDrawing.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// Makes its node and all below it the waypoints of every FlyCam, and marks them in the scene view.
class WaypointCam final : public DevTools::SceneViewDrawer {
 public:
  static void Describe(Engine::TypeInfo<WaypointCam>& type);
  static inline std::vector<Engine::Ref<Engine::Node>> waypoints;  // in the order of the tree

  Engine::Colour WaypointsColor{1, 0, 0, 1};
  bool draw = true;

  void OnCreated() override { CollectWaypoints(); }

 private:
  void CollectWaypoints();
  void DrawInSceneView() override;
};

// Flies its node round the waypoints: always forward, turning toward the next one.
class FlyCam final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<FlyCam>& type);

  int32_t currentWaypoint = 0;
  float rotateSpeed = 1;    // the share of the remaining turn in a second
  float moveSpeed = 10;     // units a second
  float magnitudeMax = 10;  // a waypoint that is nearer has been reached

  void OnFrame() override;

 private:
  const Engine::Node* FindWaypoint();
};
