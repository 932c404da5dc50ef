// The scripted moves of CameraMgr.
#include <cmath>
#include <utility>

#include "core/device/CameraControl.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/values/Curve.h"
#include "fightgame/view/camera/CameraMgr.h"
#include "fightgame/view/views/Placement.h"

namespace MavoGame {
namespace {

using Engine::Vector3;

void KillAndForget(Engine::TweenHandle& tween) {
  if (const Engine::TweenHandle running = std::exchange(tween, nullptr)) running->Kill();
}

// Where the node's forward ray meets the ground. A level ray never does, and gives the point one unit ahead.
Vector3 GroundPointAhead(const Engine::Node& node) {
  const Vector3 position = node.Position(), forward = node.Forward();
  if (std::abs(forward.y) < 1e-5f) return position + forward;
  return position - forward * (position.y / forward.y);
}

}  // namespace

// The kill comes first, because the end of a move back to the hero locks the camera.
void CameraMgr::UnLockPlayer() {
  KillAndForget(playTweener);
  IsLockPlayer = false;
}

// Each scripted move ends the one before, of either kind.
void CameraMgr::BeginMove() {
  UnLockPlayer();
  KillAndForget(moveTweener);
}

void CameraMgr::StopAllTween() {
  for (Engine::TweenHandle* tween : {&moveTweener, &playTweener, &shootTweener, &shakeTweener}) KillAndForget(*tween);
}

void CameraMgr::SetPos(Vector3 pos) {
  KillAndForget(moveTweener);
  KillAndForget(playTweener);
  if (m_CameraRoot && IsFinite(pos)) m_CameraRoot->SetPosition(pos);
}

void CameraMgr::PlayMoveToPoint(Vector3 movePoint, float duration, Engine::Ease ease) {
  BeginMove();
  if (!HasRig() || !IsFinite(movePoint)) return;
  const auto step = [this, start = CurrentPose().root, movePoint](float part) {
    if (m_CameraRoot) m_CameraRoot->SetPosition(Vector3::LerpUnclamped(start, movePoint, part));
  };
  moveTweener = Engine::Tweens::Count(0, 1, duration, step)->SetEase(std::move(ease));
}

void CameraMgr::SetToPoint(Vector3 point, bool ignore_y) {
  BeginMove();
  if (!HasRig()) return;
  Vector3 position = point + m_cameraOffset;
  if (ignore_y) position.y = m_CameraRoot->Position().y;
  if (IsFinite(position)) m_CameraRoot->SetPosition(position);
}

void CameraMgr::SetCameraPos(Vector3 rootPos, Vector3 offsetPos) {
  BeginMove();
  StopShake();
  if (!HasRig()) return;
  const Pose pose{rootPos, offsetPos, m_cam->fieldOfView, rootPos};
  ShowPose(pose, pose, 1);
}

void CameraMgr::PlayCardAnim(Vector3 rootPos, float targetFOV, Vector3 lookat, Vector3 targetPosition, float duration) {
  BeginMove();
  StopShake();
  if (!HasRig()) return;
  const Pose target{rootPos, targetPosition, targetFOV, lookat};
  if (!(duration > 0)) return ShowPose(target, target, 1);
  PlayCurve(1, duration, false, [this, start = CurrentPose(), target](float part) { ShowPose(start, target, part); });
}

void CameraMgr::PlayBackToTPS(float targetFOV, Vector3 targetPosition, float duration, float percent) {
  BeginMove();
  StopShake();
  if (!HasRig()) return;
  if (!(duration > 0)) {
    const Pose pose{m_CameraRoot->Position(), targetPosition, targetFOV, GetViewPos()};
    return ShowPose(pose, pose, 1);
  }
  PlayCurve(percent, duration, percent >= 1, [=, this, start = CurrentPose()](float part) {
    const Vector3 hero = GetViewPos();
    ShowPose(start, {hero, targetPosition, targetFOV, hero}, part);
  });
}

void CameraMgr::TweenBackToPlayer(float duration) {
  BeginMove();
  if (!(duration > 0)) {
    if (HasRig()) m_CameraParentTrans->LookAt(GetViewPos());
    return LockPlayer();
  }
  if (!HasRig()) return;
  PlayCurve(1, duration, true, [this, start = Follower().Position()](float part) {
    const Vector3 position = Vector3::LerpUnclamped(start, FollowerTarget(), part);
    if (IsFinite(position)) Follower().SetPosition(position);
  });
}

// A move starts from the point that the root follows, not from the root itself.
CameraMgr::Pose CameraMgr::CurrentPose() const {
  return {m_CameraRoot->Position() - m_cameraOffset, m_CameraParentTrans->LocalPosition(), m_cam->fieldOfView,
          GroundPointAhead(*m_CameraParentTrans)};
}

void CameraMgr::ShowPose(const Pose& from, const Pose& to, float part) {
  const Pose pose{Vector3::LerpUnclamped(from.root, to.root, part),
                  Vector3::LerpUnclamped(from.parent, to.parent, part),
                  from.fieldOfView + (to.fieldOfView - from.fieldOfView) * part,
                  Vector3::LerpUnclamped(from.lookPoint, to.lookPoint, part)};
  if (!IsFinite(pose.root + pose.parent + pose.lookPoint) || !std::isfinite(pose.fieldOfView)) return;
  m_CameraRoot->SetPosition(pose.root);
  m_cam->fieldOfView = pose.fieldOfView;
  m_CameraParentTrans->SetLocalPosition(pose.parent);
  CameraParentOffset = pose.parent;  // where a shake that began before will leave it
  m_CameraParentTrans->LookAt(pose.lookPoint);
}

// Runs a value from 0 to `end` through the curve of the CameraControl. A control without a curve is a straight one.
void CameraMgr::PlayCurve(float end, float duration, bool locksAtEnd, Engine::Callback<void(float)> step) {
  const auto* control = m_CameraParentTrans->Get<CameraControl>();
  if (!control) return;
  playTweener = Engine::Tweens::Count(0, end, duration, [this, curve = control->curve, step](float value) {
    if (HasRig()) step(curve ? curve->At(value) : value);
  });
  if (locksAtEnd) playTweener->OnEnd({this, &CameraMgr::LockPlayer});
}

}  // namespace MavoGame
