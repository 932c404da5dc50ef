/*
 * Collects a tree of nodes into one static list and flies nodes along it. WaypointCam fills the
 * list at creation and again whenever it draws, and every FlyCam reads it, so the last collection
 * counts for all of them. Entries can outlive their nodes, which is why FlyCam searches for a live
 * one in each frame.
 */
#include "devtools/scene/Waypoints.h"

#include "engine/device/Clock.h"
#include "engine/scene/Node.h"

using Engine::Node;

namespace {

constexpr float kWaypointRadius = 1, kWaypointHaloRadius = 6;

// Adds a node before its children: A with children B and D, where B has a child C, gives A, B, C,
// D.
void AddWaypointsOf(Node& node) {
  WaypointCam::waypoints.emplace_back(&node);
  for (Node* child : node.Children()) AddWaypointsOf(*child);
}

}  // namespace

void WaypointCam::CollectWaypoints() {
  waypoints.clear();
  AddWaypointsOf(GetNode());
}

void WaypointCam::DrawInSceneView() {
  if (!draw) return;
  CollectWaypoints();
  for (const Node* waypoint : waypoints) {
    DevTools::DrawWireSphere(waypoint->Position(), kWaypointRadius, WaypointsColor);
    DevTools::DrawWireSphere(waypoint->Position(), kWaypointHaloRadius, WaypointsColor);
  }
}

// Moves `currentWaypoint` on to one that still exists; null when none does.
const Node* FlyCam::FindWaypoint() {
  const auto count = static_cast<int32_t>(WaypointCam::waypoints.size());
  if (currentWaypoint < 0 || currentWaypoint >= count) currentWaypoint = 0;
  // Tries each entry at most once, so the search ends even if all nodes are gone. An empty list
  // skips the loop and its division by `count`.
  for (int32_t tries = 0; tries < count; ++tries) {
    if (const Node* waypoint = WaypointCam::waypoints[currentWaypoint]) return waypoint;
    currentWaypoint = (currentWaypoint + 1) % count;
  }
  return nullptr;
}

void FlyCam::OnFrame() {
  const Node* waypoint = FindWaypoint();
  if (!waypoint) return;
  Node& node = GetNode();
  const float seconds = Engine::Clock::Delta();
  const float distance = node.ToLocal(waypoint->Position()).Length();
  if (const Engine::Vector3 way = waypoint->Position() - node.Position(); way != Engine::Vector3::Zero) {
    const Engine::Quaternion heading = Engine::Quaternion::LookRotation(way);
    // With a speed of 1, a frame of 0.02 seconds makes 2% of the remaining turn.
    node.SetRotation(Engine::Quaternion::Slerp(node.Rotation(), heading, seconds * rotateSpeed));
  }
  node.SetPosition(node.Position() + node.Forward() * (moveSpeed * seconds));
  // Wraps to the start: after index 3 of four comes 0. The list can't be empty here, since a
  // waypoint was found.
  if (distance < magnitudeMax)
    currentWaypoint = (currentWaypoint + 1) % static_cast<int32_t>(WaypointCam::waypoints.size());
}
