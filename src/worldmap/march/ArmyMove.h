#pragma once

#include <optional>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Node;
}
class RTSBattlePath;

enum class EnumMarchRoadLayout : int32_t {
  None = 0,
  Crownded = 3,  // the centre turns in the layouts up to this one
  Loose = 4,
  MoreLoose = 5,
  AttackCrownded = 103,
  SimpleMode = 1000,
  AttackSimpleMode = 1100
};
void Describe(Engine::EnumDescription<EnumMarchRoadLayout>& type);

enum class EnumMoveType : int32_t {
  SoldierMove,  // each soldier walks toward his slot
  CenterMove    // the soldiers' root rides with the centre, and they only walk while the formation turns
};

// One army on the march: a centre that follows way points and turns toward each leg, soldiers who keep to the slots of a
// formation around it, and a path line that dims behind it. A step moves the centre, then the soldiers, then turns.
// ArmyMoveMgr hands the moves out and steps them.
//
// Callbacks may do anything to the move, so it looks at its state again after each. Their errors are logged. Without its
// centre a move stands; all else may be missing.
class ArmyMove {
 public:
  using Node = Engine::Node;
  using Vector3 = Engine::Vector3;
  using Points = std::vector<Vector3>;
  // Both get the centre's world values, then its local ones.
  using PositionCallback = Engine::Callback<void(float, float, float, float, float, float)>;
  using RotationCallback = Engine::Callback<void(float, float, float, float, float, float, float, float)>;

  static constexpr float PathStartAlpha = 0.5f;

  // `fps` is the number of steps in a second. soldierMoveEndCallback gets the soldier's index plus 1.
  void Init(int32_t fps, RTSBattlePath* path, float rotateSpeed, Node* centerTrans, Node* colliderRoot,
            Node* soldierRoot, RotationCallback rotationChangeCallback,
            Engine::Callback<void(int32_t)> soldierMoveEndCallback, Engine::Callback<void()> centerMoveEndCallback,
            PositionCallback posChangeCallback);
  void LeaveSoldiers();  // their root goes back to its place, and may serve another march
  void UnInit();         // as new

  void SetUpdate(bool update) { _isUpdate = update; }
  void SetDeleted(bool deleted) { _deleted = deleted; }
  bool IsDeleted() const { return _deleted; }
  void Update(float deltaTime);
  void UpdateMove(float deltaTime);
  void UpdateMoveAndRotate(float deltaTime);

  // ---- The centre (ArmyMove.cpp) ----
  void SetSpeed(float speed) { _speed = speed; }
  void SetRotateSpeed(float degreesPerSecond) { _rotateSpeed = degreesPerSecond; }
  void SetTargetRotation(float x, float y, float z, float w) { _targetRotation = {x, y, z, w}; }
  void GetTargetRotation(float& x, float& y, float& z, float& w) const;  // the identity while there is none
  // Heads for that way point, which must have one before it. The centre moves along `wayPoints`, in its parent's space;
  // the world's points and the lengths only serve the path line.
  void StartMove(int32_t wayPointIndex, Points worldWayPoints, Points wayPoints, float movePathLength,
                 float hasMovedPathLength);
  void StopMove();

  // ---- The soldiers (ArmyMoveSoldiers.cpp) ----
  void SetSoldierSpeed(float speed) { _soldierSpeed = speed; }
  void SetSoldierActive(bool active) { _isSoldierActive = active; }
  void SetMoveType(EnumMoveType type);
  void SetCurLayout(int32_t baseLayout, int32_t layout);
  void AddLayoutFollowPoint(int32_t layout, Points slots);  // a layout keeps its first slots
  void ClearLayoutFollowPoint() { _layoutFollowPoints.Clear(); }

  void InitSoldierData(int32_t count);  // all have arrived, at the world's origin
  void AddSoldierTrans(int32_t index, Node* model);
  void ClearSoldierObjList();
  void SetSoldierPos(int32_t index, float x, float y, float z);
  void GetSoldierPosXYZ(int32_t index, float& x, float& y, float& z) const;  // throws RangeError
  Vector3 GetSoldierWorldPos(int32_t index) const;
  void UpdateSoldierPosListByTrans();
  void SetSoldierRootPosAndKeepSoldierPos(Vector3 position);
  // In CenterMove the flag says whether they walk to their slots or are put there.
  void StartSoldierMove(bool isSoldierMoveEnable);

  static void Describe(Engine::TypeInfo<ArmyMove>& type);

 private:
  struct Way {
    Points points, worldPoints;
    int32_t target = 0;               // the index of the point that the centre heads for; 0 while it stands
    float length = 0, travelled = 0;  // in the world; `travelled` counts whole legs
  };
  struct Soldier {
    Vector3 position;  // in the world
    bool hasArrived = true;
  };

  bool IsCentreMoving() const { return m_way.target > 0; }
  void MoveCentre(float deltaTime);
  void BeginNextLeg();
  void UpdateMoveRotation();
  void UpdatePathGradient();
  void UpdateRotate(float deltaTime);

  const Points* SlotsToWalkTo() const;  // null unless the soldiers walk
  std::optional<Vector3> TurnedSlot(int32_t index) const;
  void MoveSoldiers(float deltaTime);
  void PlaceSoldier(int32_t index, Vector3 position);

  bool _isUpdate = true, _deleted = false;
  float _interval = 0, _elapseTime = 0;  // an interval of 0 steps at every call

  Engine::Ref<Node> _centerTrans, _colliderRoot, _soldierRoot;
  Way m_way;
  uint32_t m_wayOrders = 0;  // counts the orders to start and stop, so that a step notices those of its callbacks
  float _speed = 0, _rotateSpeed = 0;
  std::optional<Engine::Quaternion> _targetRotation;
  Engine::Ref<RTSBattlePath> _path;
  float _nextUpdatePathGradientTime = 0;

  EnumMoveType _moveType = EnumMoveType::SoldierMove;
  int32_t _baseLayout = 0, _curLayout = 0;
  Engine::Dictionary<int32_t, Points> _layoutFollowPoints;
  Engine::Dictionary<int32_t, Engine::Ref<Node>> _soldierTransDict;
  std::vector<Soldier> m_soldiers;
  uint32_t m_soldierOrders = 0;  // the same for StartSoldierMove
  float _soldierSpeed = 0;
  bool _startSoldierMove = false, _isSoldierActive = true, _isSoldierMoveEnable = false;

  PositionCallback _posChangeCallback;
  RotationCallback _rotationChangeCallback;
  Engine::Callback<void()> _centerMoveEndCallback;
  Engine::Callback<void(int32_t)> _soldierMoveEndCallback;
};
