/*
 * Carries the centre of an army along its way points, turns it toward the current leg and dims the
 * path line behind it. Update saves up frame time and spends it on one step of moving and turning.
 * StartMove and StopMove replace the way, possibly from a callback in the middle of a step, and
 * raise m_wayOrders, which the step compares to learn whether its way is still the current one.
 * Turning sends the soldiers walking again, because their slots turn with the centre.
 */
#include "worldmap/march/ArmyMove.h"

#include <cmath>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/scene/Node.h"
#include "worldmap/march/RTSBattlePath.h"
#include "worldmap/march/SoldierStep.h"

using Engine::Quaternion;

void ArmyMove::Init(int32_t fps, RTSBattlePath* path, float rotateSpeed, Node* centerTrans, Node* colliderRoot,
                    Node* soldierRoot, RotationCallback rotationChangeCallback,
                    Engine::Callback<void(int32_t)> soldierMoveEndCallback,
                    Engine::Callback<void()> centerMoveEndCallback, PositionCallback posChangeCallback) {
  // An fps of 10 gives 0.1 seconds between steps. At the target frame rate the interval is 0, so
  // that a frame slightly shorter than 1 / fps isn't held back.
  _interval = fps == Engine::Clock::TargetFrameRate() ? 0 : 1 / static_cast<float>(fps);
  _path = path;
  _rotateSpeed = rotateSpeed;
  _centerTrans = centerTrans;
  _colliderRoot = colliderRoot;
  _soldierRoot = soldierRoot;
  _rotationChangeCallback = std::move(rotationChangeCallback);
  _soldierMoveEndCallback = std::move(soldierMoveEndCallback);
  _centerMoveEndCallback = std::move(centerMoveEndCallback);
  _posChangeCallback = std::move(posChangeCallback);
}

void ArmyMove::LeaveSoldiers() {
  // The root is forgotten before it is reset, so a second call does nothing and later steps can't
  // move a root that another march may be using.
  if (Node* root = std::exchange(_soldierRoot, nullptr)) root->SetLocalPosition({});
}

void ArmyMove::UnInit() {
  LeaveSoldiers();
  // The old state, callbacks included, lives until the end of the method, when this move is
  // already new.
  const ArmyMove old = std::exchange(*this, {});
  // The counts go on instead of returning to 0, so a step whose callback led here sees a different
  // number and stops.
  m_wayOrders = old.m_wayOrders + 1;
  m_soldierOrders = old.m_soldierOrders + 1;
}

void ArmyMove::Update(float deltaTime) {
  if (!_isUpdate) return;
  _elapseTime += deltaTime;
  // The step gets the whole time saved, with no remainder: at an interval of 0.1, frames of 0.04
  // make one step of 0.12.
  if (_elapseTime >= _interval) UpdateMoveAndRotate(std::exchange(_elapseTime, 0));
}

void ArmyMove::UpdateMove(float deltaTime) {
  if (IsCentreMoving() && _centerTrans) MoveCentre(deltaTime);
  MoveSoldiers(deltaTime);
}

void ArmyMove::UpdateMoveAndRotate(float deltaTime) {
  UpdateMove(deltaTime);
  UpdateRotate(deltaTime);
}

void ArmyMove::StartMove(int32_t wayPointIndex, Points worldWayPoints, Points wayPoints, float movePathLength,
                         float hasMovedPathLength) {
  // The leg needs the point before its target: of 3 points, 1 and 2 are accepted. Otherwise the
  // call is ignored and the former way goes on.
  if (wayPointIndex < 1 || wayPointIndex >= std::ssize(wayPoints)) return;
  m_way = {std::move(wayPoints), std::move(worldWayPoints), wayPointIndex, movePathLength, hasMovedPathLength};
  ++m_wayOrders;
  UpdateMoveRotation();
  // The path may still show the march before, or get its points after this call.
  _nextUpdatePathGradientTime = 0;
  ShowProgress();
}

void ArmyMove::StopMove() {
  m_way = {};
  ++m_wayOrders;
}

void ArmyMove::MoveCentre(float deltaTime) {
  const uint32_t orders = m_wayOrders;
  const Vector3 before = _centerTrans->LocalPosition(), target = m_way.points[m_way.target];
  const Vector3 local = Vector3::MoveTowards(before, target, _speed * deltaTime);
  _centerTrans->SetLocalPosition(local);
  const Vector3 world = _centerTrans->Position();
  if (_colliderRoot) _colliderRoot->SetPosition(world);
  Engine::Guarded([&] { _posChangeCallback(world.x, world.y, world.z, local.x, local.y, local.z); });
  if (_moveType == EnumMoveType::CenterMove && _soldierRoot) _soldierRoot->SetLocalPosition(local);
  // The callback may have replaced the way or dropped the centre, and then the target read above
  // no longer counts.
  if (orders != m_wayOrders || !_centerTrans) return;
  UpdatePathGradient();

  // By where it stood before, so it rests on each way point for one step.
  if (WorldMap::IsSameSpot(before, target)) {
    if (m_way.target + 1 < std::ssize(m_way.points)) {
      BeginNextLeg();
    } else {
      // Cleared before the callback, so that a new way started there isn't wiped out afterwards.
      m_way = {};
      Engine::Guarded(_centerMoveEndCallback);
      if (orders != m_wayOrders) return;
    }
  }
  if (!_startSoldierMove && _moveType == EnumMoveType::SoldierMove) StartSoldierMove(false);
}

void ArmyMove::BeginNextLeg() {
  const Points& world = m_way.worldPoints;
  if (m_way.target < std::ssize(world)) {
    // Counts the leg just finished, so it must run before the target moves on. With world points
    // at 0, 3 and 7 on a line and target 1, it adds 3.
    m_way.travelled += Vector3::Distance(world[m_way.target], world[m_way.target - 1]);
  }
  ++m_way.target;
  UpdateMoveRotation();
}

void ArmyMove::UpdateMoveRotation() {
  const Vector3 leg = m_way.points[m_way.target] - m_way.points[m_way.target - 1];
  // A leg between two equal points has no direction, so the former target rotation stays.
  if (leg.Normalized().SquaredLength() > 0) _targetRotation = Quaternion::LookRotation(leg);
}

void ArmyMove::UpdatePathGradient() {
  constexpr float kSecondsBetweenUpdates = 0.1f;
  const float now = Engine::Clock::Time();
  if (now < _nextUpdatePathGradientTime) return;
  _nextUpdatePathGradientTime = now + kSecondsBetweenUpdates;
  ShowProgress();
}

void ArmyMove::ShowProgress() const {
  // Callers make sure that the target is at least 1. It may equal the number of world points,
  // since only the point before it is read.
  if (!_path || !_centerTrans || m_way.target > std::ssize(m_way.worldPoints)) return;
  const float onLeg = Vector3::Distance(m_way.worldPoints[m_way.target - 1], _centerTrans->Position());
  const float ratio = (m_way.travelled + onLeg) / m_way.length;
  // A way of length 0 gives no finite ratio and leaves the line as it is. With 3 travelled, 1 on
  // the leg and a length of 8 the ratio is 0.5.
  if (std::isfinite(ratio)) _path->SetGradientAlpha(ratio, PathStartAlpha, PathStartAlpha, 1);
}

void ArmyMove::GetTargetRotation(float& x, float& y, float& z, float& w) const {
  const Quaternion target = _targetRotation.value_or(Quaternion());
  x = target.x, y = target.y, z = target.z, w = target.w;
}

void ArmyMove::UpdateRotate(float deltaTime) {
  constexpr float kAligned = 0.999999f;
  if (_baseLayout > static_cast<int32_t>(EnumMarchRoadLayout::Crownded) || !_targetRotation || !_centerTrans) return;
  const Quaternion current = _centerTrans->Rotation(), target = *_targetRotation;
  const float dot = current.x * target.x + current.y * target.y + current.z * target.z + current.w * target.w;
  // Written as a negation so that a dot product that is not a number ends the turning too. The
  // limit is about 0.16 degrees.
  if (!(dot <= kAligned)) return;
  // With the opposite sign it is the same rotation, and takes the target's sign so that the turning ends.
  const Quaternion world =
      -dot > kAligned ? target : Quaternion::RotateTowards(current, target, _rotateSpeed * deltaTime);
  _centerTrans->SetRotation(world);
  const Quaternion local = _centerTrans->LocalRotation();
  // True lets soldiers who ride in CenterMove leave their places and walk to the turned slots.
  StartSoldierMove(true);
  Engine::Guarded(
      [&] { _rotationChangeCallback(world.x, world.y, world.z, world.w, local.x, local.y, local.z, local.w); });
}
