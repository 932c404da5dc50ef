#pragma once

#include <vector>

#include "engine/scene/Ref.h"
#include "engine/values/Conversion.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Camera;
class Node;
}  // namespace Engine

// What the world map's scripts need to move marches themselves, without vectors of their own in every frame.
class WorldMarchRoadUtil {
 public:
  using Node = Engine::Node;
  using Vector3 = Engine::Vector3;

  // One step of a soldier toward his slot (SoldierStep.h). True, without a step, when he is there and the march stands.
  // A negative `offsetRatio` leaves the slot's offset as it is.
  static bool UpdateSoldierPos(Vector3 slot, Node& centre, Node& soldier, bool isMoving, float speed, float deltaTime,
                               float offsetRatio, float distanceScale);
  // One step of a soldier toward his slot, for a position that the scripts keep. True, without a step and with zeros
  // for both positions, when he is there and the march stands. Else it also gives the new position, in the world and
  // beside his siblings; the latter is zero without a model.
  static bool UpdateSoldierPosNew(Vector3 slot, Node& centre, Vector3 position, bool isMoving, float speed,
                                  float deltaTime, float offsetRatio, float distanceScale, Node* soldier,
                                  Vector3& newPosition, Vector3& newLocalPosition);
  // Whether two places are so near that a soldier counts as arrived.
  static bool IsTwoPosApproximate(Vector3 a, Vector3 b, float distanceScale);

  // The rotation of somebody at `from` who looks at `to`.
  static Engine::Quaternion LookRotationBetween(Vector3 to, Vector3 from) { return LookRotation(to - from); }
  // The rotation of somebody who looks in that direction.
  static Engine::Quaternion LookRotation(Vector3 forward) { return Engine::Quaternion::LookRotation(forward); }

  // Puts an army's portrait on the side that faces away from its enemy on the screen, with a line back to the army.
  static void UpdateBattleAvatarPosition(Engine::Camera& camera, Vector3 centre, Vector3 target, Node& avatar,
                                         Node& line, float lineLength);
  // Puts nodes of the UI where `camera` shows `root`.
  static void UpdateItem2ScreenPos(const std::vector<Engine::Ref<Node>>& items, Engine::Camera& camera, Node& root);

  // A place of the node's space in the world. A missing node logs an error and gives (1, 1, 1).
  static Vector3 TransformLocal2WorldPos(Node* node, float x, float y, float z);
  // A place of the world in the node's space. A missing node logs an error and gives (1, 1, 1).
  static Vector3 TransformWorld2LocalPos(Node* node, float x, float y, float z);

  // Sets the node's local or world position, and returns the other one; zeros for a missing node.
  static Engine::Array<float> SetTransPos(Node* node, float x, float y, float z, bool isLocal);
  // Sets the node's local or world position, and gives the other one; zeros for a missing node.
  static void SetTransPosNew(Node* node, float x, float y, float z, bool isLocal, float& otherX, float& otherY,
                             float& otherZ);
  // Sets the node's local or world rotation as a quaternion, and returns the other one.
  static Engine::Array<float> SetTransRot(Node* node, float x, float y, float z, float w, bool isLocal);

  static void Describe(Engine::TypeInfo<WorldMarchRoadUtil>& type);
};
