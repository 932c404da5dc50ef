/*
 * Stateless helpers that move soldiers toward their slots, place UI nodes by what a camera shows,
 * and convert or set a node's position and rotation. The soldier methods work out the slot's place
 * in the world and leave the arrival test and the pace to SoldierStep.h. The setters write one
 * space, local or world, and read back the other, which saves the caller a second call.
 */
#include "worldmap/march/WorldMarchRoadUtil.h"

#include "engine/canvas/Canvas.h"
#include "engine/device/Log.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "worldmap/march/SoldierStep.h"

namespace {

Engine::Vector3 FailedMarchConversion() {
  Engine::Log::Error("WorldMarchUtil转换坐标错误!!!");
  return Engine::Vector3::One;
}

}  // namespace

bool WorldMarchRoadUtil::UpdateSoldierPos(Vector3 slot, Node& centre, Node& soldier, bool isMoving, float speed,
                                          float deltaTime, float offsetRatio, float distanceScale) {
  Vector3 position, localPosition;
  // The node itself carries the result, so both positions that come back are dropped.
  return UpdateSoldierPosNew(slot, centre, soldier.Position(), isMoving, speed, deltaTime, offsetRatio, distanceScale,
                             &soldier, position, localPosition);
}

bool WorldMarchRoadUtil::UpdateSoldierPosNew(Vector3 slot, Node& centre, Vector3 position, bool isMoving, float speed,
                                             float deltaTime, float offsetRatio, float distanceScale, Node* soldier,
                                             Vector3& newPosition, Vector3& newLocalPosition) {
  // The slot is an offset that turns with the centre. With the centre unrotated at (10, 0, 10),
  // slot (0, 0, 2) and ratio 0.5 give (10, 0, 11).
  const Vector3 target = centre.Position() + centre.Rotation() * slot * (offsetRatio >= 0 ? offsetRatio : 1);
  if (!isMoving && WorldMap::IsSameSpot(position, target, distanceScale)) return true;
  // At a scale of 0, a soldier 0.5 away moves at 5 times the speed, at 0.05 away 1.8 times, and at
  // 0.005 away at the plain speed.
  newPosition = WorldMap::StepSoldier(position, target, speed, deltaTime, 1, distanceScale);
  if (soldier) soldier->SetPosition(newPosition);
  newLocalPosition = soldier ? soldier->LocalPosition() : Vector3();
  return false;
}

bool WorldMarchRoadUtil::IsTwoPosApproximate(Vector3 a, Vector3 b, float distanceScale) {
  return WorldMap::IsSameSpot(a, b, distanceScale);
}

void WorldMarchRoadUtil::UpdateBattleAvatarPosition(Engine::Camera& camera, Vector3 centre, Vector3 target,
                                                    Node& avatar, Node& line, float lineLength) {
  // Taken on the screen, with the depth dropped, so that the portrait is opposite the enemy as the
  // player sees it, however the camera is turned.
  const Engine::Vector2 away(camera.WorldToScreen(centre) - camera.WorldToScreen(target));
  const Vector3 offset = away.Normalized() * lineLength;
  avatar.SetLocalPosition(offset);
  // The portrait must have moved by now, as the line's middle is halfway between it and the army.
  line.SetPosition((avatar.Position() + centre) / 2);
  const float angle = Vector3::Angle(offset, Vector3::Right);
  // Angle is only 0 to 180, so the sign of y picks the half of the circle. The added 180 points
  // the line back to the army: a portrait straight above gives 270, one straight below 450, which
  // is 90.
  line.SetLocalEuler({0, 0, (offset.y >= 0 ? angle : 360 - angle) + 180});
}

void WorldMarchRoadUtil::UpdateItem2ScreenPos(const std::vector<Engine::Ref<Node>>& items, Engine::Camera& camera,
                                              Node& root) {
  const Vector3 point = camera.WorldToScreen(root.Position());
  for (Node* item : items) {
    if (!item) continue;
    // Only below a canvas without a camera are pixels the world's units.
    const Engine::Canvas* canvas = Engine::Canvas::Of(*item);
    const Engine::Camera* shownBy = canvas ? canvas->Root().GetCamera() : nullptr;
    // The item keeps its own depth before the canvas's camera and moves only across the screen.
    const float depth = shownBy ? shownBy->WorldToScreen(item->Position()).z : 0;
    item->SetPosition(shownBy ? shownBy->ScreenToWorld({point.x, point.y, depth}) : point);
  }
}

Engine::Vector3 WorldMarchRoadUtil::TransformLocal2WorldPos(Node* node, float x, float y, float z) {
  return node ? node->ToWorld({x, y, z}) : FailedMarchConversion();
}

Engine::Vector3 WorldMarchRoadUtil::TransformWorld2LocalPos(Node* node, float x, float y, float z) {
  return node ? node->ToLocal({x, y, z}) : FailedMarchConversion();
}

Engine::Array<float> WorldMarchRoadUtil::SetTransPos(Node* node, float x, float y, float z, bool isLocal) {
  Vector3 other;
  SetTransPosNew(node, x, y, z, isLocal, other.x, other.y, other.z);
  return {other.x, other.y, other.z};
}

void WorldMarchRoadUtil::SetTransPosNew(Node* node, float x, float y, float z, bool isLocal, float& otherX,
                                        float& otherY, float& otherZ) {
  Vector3 other;
  if (node) {
    isLocal ? node->SetLocalPosition({x, y, z}) : node->SetPosition({x, y, z});
    // Read after the write, so it is the new place: local (1, 0, 0) under an unturned, unscaled
    // parent at (10, 0, 0) gives (11, 0, 0).
    other = isLocal ? node->Position() : node->LocalPosition();
  }
  otherX = other.x, otherY = other.y, otherZ = other.z;
}

Engine::Array<float> WorldMarchRoadUtil::SetTransRot(Node* node, float x, float y, float z, float w, bool isLocal) {
  Engine::Quaternion other;
  if (node) {
    isLocal ? node->SetLocalRotation({x, y, z, w}) : node->SetRotation({x, y, z, w});
    other = isLocal ? node->Rotation() : node->LocalRotation();
  }
  return {other.x, other.y, other.z, other.w};
}
