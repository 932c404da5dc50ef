/*
 * RandomMovement repeats one cycle until its node is destroyed: draw a destination and a speed,
 * turn towards it, then move there on a bent path. RandomSpawn fills its child "root" with copies,
 * waiting a random time after each. Both run as routines, so their loops are spread over many
 * frames, and both draw from the shared random source.
 */
#include "worldmap/effects/RandomMovers.h"

#include <cmath>

#include "core/scene/NodeWork.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/device/ContentMistakes.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "ui/root/paths/Children.h"

using Engine::Node;
using Engine::Random;
using Engine::Vector3;

namespace {

// Each axis is drawn by itself, so the points fill a box.
Vector3 RandomPointBetween(Vector3 min, Vector3 max) {
  Random& random = Random::Shared();
  return {random.Between(min.x, max.x), random.Between(min.y, max.y), random.Between(min.z, max.z)};
}

Node* InstantiateInLayerOf(Node& parent, const Engine::Template& original) {
  Node* copy = Engine::Instantiate(original, &parent);
  SetLayer(copy, parent.Layer());
  return copy;
}

}  // namespace

void RandomMovement::OnStart() {
  // The start is kept because the box stays around it; taken from the current place, it would
  // drift along with the node.
  m_origin_local_pos = GetNode().LocalPosition();
  Engine::Destroy(&GetNode(), destroy_time);
  Fire();
  StartRoutine(Wander());
}

void RandomMovement::Fire() const {
  if (!fire_prefab) return;
  Node* weapon = GetNode().Find("rotate_root/weapon/m_left_weapon_01");
  if (!weapon) return Engine::ReportMistake("RandomMovement: " + GetNode().Name() + " has no weapon for its effect");
  InstantiateInLayerOf(*weapon, *fire_prefab);
}

// A small box may have no point that is far enough away; then the farthest of all draws is taken.
Vector3 RandomMovement::DrawDestination() const {
  constexpr int kMostDraws = 100;
  Vector3 farthest = GetNode().LocalPosition();
  float greatestDistance = 0;
  for (int draw = 0; draw < kMostDraws; ++draw) {
    const Vector3 point = m_origin_local_pos + RandomPointBetween({range_x_min, range_y_min, range_z_min},
                                                                  {range_x_max, range_y_max, range_z_max});
    const float distance = Vector3::Distance(point, GetNode().LocalPosition());
    // With a least distance of 2, a point 2.5 away is taken at once, while of two points 1.2 and
    // 1.8 away the second is remembered.
    if (distance > next_destination_least_distance) return point;
    if (distance > greatestDistance) {
      greatestDistance = distance;
      farthest = point;
    }
  }
  return farthest;
}

Engine::Routine RandomMovement::Wander() {
  Node& node = GetNode();
  while (true) {
    const Vector3 destination = DrawDestination();
    const float speed = Random::Shared().Between(speed_min, speed_max);
    // Both values are divisors below. Written as a negation, the test also stops on a value that
    // is not a number.
    if (!(speed > 0) || !(rotate_speed > 0)) co_return;
    // Measured along the straight line: 3 units at speed 1.5 take 2 seconds, although the bent
    // path is longer.
    const float travelTime = Vector3::Distance(destination, node.LocalPosition()) / speed;
    const auto facing = [&] { return Vector3(0, destination.x > node.LocalPosition().x ? 0 : 180, 0); };

    // A turn from 0 to 180 degrees at a rate of 10 takes 18 seconds; if the node already faces the
    // right way, it takes none.
    const float turnTime = std::abs(facing().y - node.LocalEuler().y) / rotate_speed;
    const Engine::TweenHandle turn = Engine::Tweens::RotateLocalTo(&node, facing(), turnTime)->SetEase(ease);
    co_await turn;

    // The middle of the way is shifted by up to the offset on each axis. From (0, 0, 0) to (4, 0,
    // 0) with an offset of 0.5, it lies between (2, 0, 0) and (2.5, 0.5, 0.5).
    const Vector3 bend = RandomPointBetween({}, Vector3::One * curve_control_point_offset);
    Engine::Path path{{}, Engine::PathType::CatmullRom, 10};
    path.points = {(node.LocalPosition() + destination) / 2 + bend, destination};
    Engine::Tweens::MoveLocalAlong(&node, std::move(path), travelTime)->SetEase(ease);
    node.SetLocalEuler(facing());
    // The move itself isn't awaited; this wait has the same length, so the next draw starts from
    // the destination.
    co_await Engine::Seconds(travelTime);
  }
}

void RandomSpawn::OnEnabled() {
  StartRoutine(Spawn());
}

void RandomSpawn::OnDisabled() {
  // The routine is stopped before the copies are removed, or it could add more to the emptied
  // root.
  StopAllRoutines();
  if (Node* root = GetNode().Find("root")) MVUI::DestroyAllChilds(root);
}

Engine::Routine RandomSpawn::Spawn() {
  const int32_t count = Random::Shared().Below(spawn_lower_limit, spawn_upper_limit);
  const Engine::Ref<Node> root = GetNode().Find("root");
  for (int32_t i = 0; i < count; ++i) {
    // Checked before each copy, since the root may have gone during the wait.
    if (!root || !spawn_prefab) {
      Engine::ReportMistake("RandomSpawn: " + GetNode().Name() + " lacks its template or its child \"root\"");
      co_return;
    }
    const Vector3 offset = RandomPointBetween({spawn_range_x_min, spawn_range_y_min, spawn_range_z_min},
                                              {spawn_range_x_max, spawn_range_y_max, spawn_range_z_max});
    InstantiateInLayerOf(*root, *spawn_prefab)->SetLocalPosition(local_origin + offset);
    co_await Engine::Seconds(Random::Shared().Between(spawn_interval_min, spawn_interval_max));
  }
}
