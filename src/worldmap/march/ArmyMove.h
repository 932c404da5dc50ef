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

// How the soldiers of an army stand.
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

// How an army moves.
enum class EnumMoveType : int32_t {
  SoldierMove,  // each soldier walks toward his slot
  CenterMove    // the soldiers' root rides with the centre, and they only walk while the formation turns
};

// One army on the march: a centre that follows way points and turns toward each leg, soldiers who keep to the slots of
// a formation around it, and a path line that dims behind it. A step moves the centre, then the soldiers, then turns.
// ArmyMoveMgr hands the moves out and steps them.
//
// Callbacks may do anything to the move, so it looks at its state again after each. Their errors are logged. Without
// its centre a move stands; all else may be missing.
class ArmyMove {
 public:
  using Node = Engine::Node;
  using Vector3 = Engine::Vector3;
  using Points = std::vector<Vector3>;
  // Both get the centre's world values, then its local ones.
  using PositionCallback = Engine::Callback<void(float, float, float, float, float, float)>;
  using RotationCallback = Engine::Callback<void(float, float, float, float, float, float, float, float)>;

  // How opaque the path is behind the army, from 0 to 1.
  static constexpr float PathStartAlpha = 0.5f;

  // `fps` is the number of steps in a second. soldierMoveEndCallback gets the soldier's index plus 1, posChangeCallback
  // the centre's position in the world and then its local one, and rotationChangeCallback its rotations likewise.
  void Init(int32_t fps, RTSBattlePath* path, float rotateSpeed, Node* centerTrans, Node* colliderRoot,
            Node* soldierRoot, RotationCallback rotationChangeCallback,
            Engine::Callback<void(int32_t)> soldierMoveEndCallback, Engine::Callback<void()> centerMoveEndCallback,
            PositionCallback posChangeCallback);
  void LeaveSoldiers();  // their root goes back to its place, and may serve another march
  void UnInit();         // as new

  // Whether the march goes on.
  void SetUpdate(bool update) { _isUpdate = update; }
  // Whether the march counts as removed.
  void SetDeleted(bool deleted) { _deleted = deleted; }
  // The march was removed, but not yet recycled.
  bool IsDeleted() const { return _deleted; }
  // Moves the army on by so many seconds. The manager does so in each frame.
  void Update(float deltaTime);
  // A step of Update: moves the centre and the soldiers.
  void UpdateMove(float deltaTime);
  // A step of Update: moves and turns the army.
  void UpdateMoveAndRotate(float deltaTime);

  // How far the centre moves in a second.
  void SetSpeed(float speed) { _speed = speed; }
  // How many degrees the army turns in a second.
  void SetRotateSpeed(float degreesPerSecond) { _rotateSpeed = degreesPerSecond; }
  // The rotation toward which the army turns, as a quaternion.
  void SetTargetRotation(float x, float y, float z, float w) { _targetRotation = {x, y, z, w}; }
  // The rotation toward which the army turns; the identity while there is none.
  void GetTargetRotation(float& x, float& y, float& z, float& w) const;
  // Sends the army along `wayPoints`, beginning with the one at `wayPointIndex`, counted from 0; that one needs another
  // before it, so the first leg is 1. `worldWayPoints` are the same points in the world, and the two lengths those of
  // the whole way and of the legs before this one: they only serve the path line.
  void StartMove(int32_t wayPointIndex, Points worldWayPoints, Points wayPoints, float movePathLength,
                 float hasMovedPathLength);
  // Stops the centre where it is. The soldiers still walk to their slots.
  void StopMove();

  // How far a soldier walks in a second at least. Away from his place he runs, up to five times as fast.
  void SetSoldierSpeed(float speed) { _soldierSpeed = speed; }
  // Whether the soldiers walk. Off, they stand, or in CenterMove only ride with the centre.
  void SetSoldierActive(bool active) { _isSoldierActive = active; }
  // Whether each soldier walks by himself, or all ride with the centre.
  void SetMoveType(EnumMoveType type);
  // Chooses the formation: its base and the formation itself, by their numbers.
  void SetCurLayout(int32_t baseLayout, int32_t layout);
  // The places of the soldiers in a formation, around the centre. A formation keeps the first ones that it gets.
  void AddLayoutFollowPoint(int32_t layout, Points slots);
  // Forgets the places of all formations.
  void ClearLayoutFollowPoint() { _layoutFollowPoints.Clear(); }

  // How many soldiers the army has. It comes before their places and models.
  void InitSoldierData(int32_t count);
  // The model of the soldier at an index from 0. He keeps the first one that he gets.
  void AddSoldierTrans(int32_t index, Node* model);
  // Forgets the soldiers, so InitSoldierData comes next. Their models stay in the scene.
  void ClearSoldierObjList();
  // Puts the soldier at an index (from 0) to a place.
  void SetSoldierPos(int32_t index, float x, float y, float z);
  // Where the soldier at an index (from 0) is in the world. In SoldierMove one that isn't there is a RangeError.
  void GetSoldierPosXYZ(int32_t index, float& x, float& y, float& z) const;
  // Where the model of the soldier at an index (from 0) is in the world; without one, his slot at the soldiers' root.
  Vector3 GetSoldierWorldPos(int32_t index) const;
  // Takes the soldiers' places from their models.
  void UpdateSoldierPosListByTrans();
  // Moves the soldiers' root without moving the soldiers.
  void SetSoldierRootPosAndKeepSoldierPos(Vector3 position);
  // Sends the soldiers to their slots. In CenterMove true lets them walk there, and false only ends such a walk, by
  // putting them there.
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
  void UpdatePathGradient();  // ten times a second
  void ShowProgress() const;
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
