/*
 * Holds the scene camera's rig and moves it once per frame. Init finds the nodes and loads the
 * offsets; from then on the shoot blend only changes m_cameraOffset, and LateUpdate turns that and
 * the hero's position into a node position. Shakes work on the parent node instead, so they add to
 * the following without disturbing it. The overlay cameras, the audio listener and the director
 * mark are handled here too.
 */
#include "fightgame/view/camera/CameraMgr.h"

#include <cmath>

#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/device/ContentMistakes.h"
#include "engine/media/AudioListener.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Camera.h"
#include "engine/render/SceneSettings.h"
#include "engine/scene/Scene.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/view/hud/controls/BattleControlModule.h"
#include "fightgame/view/hud/controls/UIPanelBattleControl.h"
#include "fightgame/view/views/CViewCreature.h"
#include "framework/runtime/bridge/FGLua.h"
#include "ui/root/windows/MVUIManager.h"
#include "worldmap/looks/URPBaseCamera.h"

namespace MavoGame {
namespace {

constexpr std::string_view kCameraPath = "BaseCameraRoot/CameraContorl/BaseCamera";
constexpr float kShootBlendSeconds = 0.3f;

void ShowBattleCrossHair(bool toShow) {
  if (UIPanelBattleControl* controls = BattleControlModule::RegisteredScreen()) controls->ShowCrossHair(toShow);
}

}  // namespace

// FindRig must run before SetClientConfigData, which writes to the nodes it finds and would skip
// them without a rig.
void CameraMgr::Init() {
  m_uiCamera = MVUIManager::uiCamera();
  FindRig();
  OverlayCameras = {};
  RotateX = 0;
  SetClientConfigData();
  AnimTriggerName.Set(1000013, "skill");
  AnimTriggerName.Set(1000012, "throw");
  AnimTriggerName.Set(1000014, "reload");
  AnimTriggerName.Set(1000015, "skill02");
  FG_EventSystemMgr::Instance()->AddListener(FG_GameEvent::PauseGame, {this, &CameraMgr::OnGamePause});
}

// The nodes are found from the camera upwards: its parent carries the shakes, and the parent of
// that is the root. When the camera is absent m_cam is null, so HasRig is false and the moves do
// nothing. The "audio" child is optional and therefore comes last.
void CameraMgr::FindRig() {
  m_camTrans = Engine::Scene::Find(kCameraPath);
  m_cam = m_camTrans ? m_camTrans->Get<Engine::Camera>() : nullptr;
  if (!m_cam) return Engine::ReportMistake("CameraMgr: the scene has no camera at " + std::string(kCameraPath));
  m_cam->usesForwardPath = true;
  m_CameraParentTrans = m_camTrans->Parent();
  m_CameraRoot = m_CameraParentTrans->Parent();
  CameraParentOffset = m_CameraParentTrans->LocalPosition();
  m_audioListener = m_camTrans->Find("audio");
  if (!m_audioListener) return;
  _audioListener = m_audioListener->Get<Engine::AudioListener>();
  m_audioListener->SetLocalRotation({});
}

void CameraMgr::SetClientConfigData() {
  const Client* client = Client::Inst();
  if (!client) return;
  UseAnimator = client->CameraUseAnimator;
  // This offset holds until the first blend value, when OnTweenValue replaces it with a mix of
  // RunOffset and ShootOffset.
  m_cameraOffset = UseAnimator ? Engine::Vector3() : client->CameraOffset;
  RunOffset = {0.4f, 1.75f, -1.8f};
  ShootOffset = {0.68f, 1.65f, -1};
  RotateYMax = -9;
  RotateY = 0;
  // The numbers above are set even without a rig; only the node changes below need one.
  if (!HasRig()) return;
  if (!UseAnimator) m_CameraParentTrans->SetLocalPosition({});
  m_CameraRoot->SetRotation({});
}

// ---- Following ----

void CameraMgr::LateUpdate(float /*fTime*/, float /*fDTime*/) {
  // The city mode and a scripted move both own the rig's position, so following stops for either.
  // With a dead hero, or one without an entity, the camera stays where it last was.
  if (_isSLGCamera || !IsLockPlayer || !HasRig()) return;
  if (!m_hero || m_hero->m_bDead || !m_hero->GetEnt(0)) return;
  if (const Engine::Vector3 target = FollowerTarget(); IsFinite(target)) Follower().SetPosition(target);
}

// The camera node keeps its height, and stands back by as much.
Engine::Vector3 CameraMgr::FollowerTarget() const {
  // With a view type other than 0, a target of (3, 1, 10) and a camera height of 8 give (3, 8, 2):
  // the target's own height is dropped, and 8 is taken from z.
  const Engine::Vector3 target = GetViewPos() + m_cameraOffset;
  if (m_viewType == 0) return target;
  const float height = m_camTrans->Position().y;
  return {target.x, height, target.z - height};
}

// Zero is also a real place, so LateUpdate tests the entity itself first; otherwise the camera
// would jump to the origin.
Engine::Vector3 CameraMgr::GetViewPos() const {
  const std::shared_ptr<NewEntity> entity = m_hero ? m_hero->GetEnt(0) : nullptr;
  return entity ? entity->GetPos() : Engine::Vector3();
}

// Entering the city also locks the camera to the hero, so following resumes as soon as the flag is
// cleared. Leaving changes neither the lock nor the fog.
void CameraMgr::SwitchCamera(bool isslg) {
  _isSLGCamera = isslg;
  if (!isslg) return;
  Engine::SceneSettings::current.fog = false;
  IsLockPlayer = true;
}

Engine::Vector3 CameraMgr::GetPos() const {
  return m_CameraRoot ? m_CameraRoot->Position() : Engine::Vector3();
}

void CameraMgr::OnCameraDrag(Engine::Vector2 offset) const {
  CMasterPlayer* hero = CPlayerMgr::GetMaster();
  if (!hero || !std::isfinite(offset.x)) return;
  // The angle becomes a unit vector: 0 gives (1, 0), and a quarter turn gives (0, 1). The turn is
  // sent as a command; no node is rotated here.
  CmdFspLogicRotation turn(Vector2d(std::cos(offset.x), std::sin(offset.x)), /*isMove=*/false, /*direct=*/true);
  turn.m_needRato = true;
  hero->SendRotationMessage(turn);
}

// ---- The shoot blend ----

void CameraMgr::PlayEnterShoot(bool immediately) {
  // PlayExitShoot has no pause test, and OnGamePause relies on it when a pause begins.
  if (FGLua::IsPause || UseAnimator) return;
  if (shootTweener) shootTweener->Kill();
  if (!immediately) return StartShootBlend(0, 1, shootTweenerTime, {this, &CameraMgr::OnEnterShootEnd});
  OnTweenValue(1);
  OnEnterShootEnd();
}

void CameraMgr::OnEnterShootEnd() {
  ShowBattleCrossHair(true);
}

void CameraMgr::PlayExitShoot(bool immediately) {
  if (UseAnimator) return;
  if (shootTweener) shootTweener->Kill();
  ShowBattleCrossHair(false);
  // From the full shooting pose the start is 1 - 1 = 0, so the whole blend plays.
  immediately ? OnTweenValue(0) : StartShootBlend(1, 0, 1 - shootTweenerTime, nullptr);
}

// The callers pass the blend's value as the seconds to start from, so a blend that is a third done ends at once.
void CameraMgr::StartShootBlend(float from, float to, float seconds, Engine::Callback<void()> onEnd) {
  shootTweener = Engine::Tweens::Count(from, to, kShootBlendSeconds, {this, &CameraMgr::OnTweenValue});
  // The end handler is attached before the jump, because a jump past the blend's length finishes
  // it.
  shootTweener->OnComplete(std::move(onEnd))->GoTo(seconds);
}

// Keeps the blend so that a reversal can start from it. At 0.5 the offset is (0.54, 1.7, -1.4) and
// RotateY is -4.5. No node moves until LateUpdate reads the offset.
void CameraMgr::OnTweenValue(float blend) {
  shootTweenerTime = blend;
  m_cameraOffset = RunOffset * (1 - blend) + ShootOffset * blend;
  RotateY = RotateYMax * blend;
}

void CameraMgr::OnGamePause(const Engine::Value& paused) {
  // A value that is false or not a bool is ignored, so the end of a pause does not bring the
  // shooting pose back.
  if (const bool* isPaused = paused.Find<bool>(); isPaused && *isPaused) PlayExitShoot(false);
}

// ---- Shakes ----

void CameraMgr::ShakeCamera(int32_t shakeType) {
  constexpr int32_t kStrong = 2, kWeak = 3;
  if (shakeType != kStrong && shakeType != kWeak) return;
  const float strength = shakeType == kStrong ? 0.3f : 0.1f;
  ShakeCamera(1, {strength, strength, 0}, 200);
}

void CameraMgr::ShakeCamera(float duration, Engine::Vector3 strength, int32_t vibrato) {
  if (!HasRig() || !IsFinite(strength)) return;
  // The running shake must end before the rest position is read; otherwise a displaced position
  // would be saved, and the parent node would return to that.
  StopShake();
  CameraParentOffset = m_CameraParentTrans->LocalPosition();
  shakeTweener =
      Engine::Tweens::ShakePosition(m_CameraParentTrans, {.strength = strength, .vibrato = vibrato}, duration)
          ->OnComplete({this, &CameraMgr::ResetCameraPos});
}

void CameraMgr::StopShake() {
  // A shake that ran to its end has already put the node back through its completion handler.
  if (!shakeTweener || !shakeTweener->IsPlaying()) return;
  shakeTweener->Kill();
  ResetCameraPos();
}

void CameraMgr::ResetCameraPos() {
  if (m_CameraParentTrans) m_CameraParentTrans->SetLocalPosition(CameraParentOffset);
}

// ---- Cameras and the listener ----

Engine::Camera* CameraMgr::GetSceneCamera() const {
  return m_cam;
}

Engine::Camera* CameraMgr::GetUICamera() const {
  return m_uiCamera;
}

void CameraMgr::SetAudioListenerPos(Engine::Vector3 pos) {
  if (m_audioListener && IsFinite(pos)) m_audioListener->SetPosition(pos);
}

void CameraMgr::SetAudioListenerEnable(bool enable) {
  if (_audioListener) _audioListener->SetEnabled(enable);
}

void CameraMgr::AddOverlayCamera(int32_t type, const Cameras& cameras) {
  for (Engine::Camera* camera : cameras) {
    if (!camera) continue;
    // The type doubles as the depth by which OnOverlayCameraChanged later sorts out cameras: type
    // 0 gets depth 0 and is dropped there, type 2 gets 2 and stays.
    camera->depth = static_cast<float>(type);
    URPBaseCamera::AddOverlayCamera(*camera);
  }
}

void CameraMgr::RemoveOverlayCamera(int32_t /*type*/, const Cameras& cameras) {
  for (Engine::Camera* camera : cameras) URPBaseCamera::RemoveOverlayCamera(camera);
}

void CameraMgr::AddUIOverlyCameraToCamera(Engine::Camera& baseCamera) const {
  if (!baseCamera.hasPipelineData || !m_uiCamera) return;
  // A pooled portrait scene comes with the same camera again.
  std::erase_if(baseCamera.overlays, [&](const Engine::Camera* camera) { return camera == m_uiCamera.Get(); });
  baseCamera.overlays.push_back(m_uiCamera);
}

void CameraMgr::OnOverlayCameraChanged() {
  if (!m_cam || !m_camTrans) return;
  std::erase_if(m_cam->overlays, [](const Engine::Camera* camera) { return !camera || camera->depth <= 0; });
  for (const Cameras& ofType : OverlayCameras) {
    for (const Engine::Ref<Engine::Camera>& camera : ofType) {
      if (camera && camera->hasPipelineData) m_cam->overlays.push_back(camera);
    }
  }
}

void CameraMgr::AddCameraDirector() {
  // Removing first keeps repeated calls from stacking directors on the camera node.
  RemoveCameraDirector();
  if (m_cam) m_cam->director = m_cam->GetNode().Add<CameraDirector>();
}

void CameraMgr::RemoveCameraDirector() {
  if (m_cam) Engine::DestroyNow(m_cam->GetNode().Get<CameraDirector>());
}

}  // namespace MavoGame
