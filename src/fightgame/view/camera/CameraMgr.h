#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "base/runtime/Singleton.h"
#include "engine/motion/Tween.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/values/Vectors.h"

namespace Engine {
class AudioListener;
}  // namespace Engine

namespace MavoGame {

class CViewCreature;

// What is drawn over the scene; the later ones lie in front.
enum class OverlayCameraType { Timeline, SLG_Game, UI, SLGUI, End };

// The mark that CameraMgr::AddCameraDirector puts on the scene camera. Nothing reads it.
class CameraDirector final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<CameraDirector>& type);
};

// The fight game's scene camera. Its rig is "BaseCameraRoot/CameraContorl/BaseCamera": the root follows the hero, the
// parent node carries shakes and close-up poses. After all updates of a frame the root jumps to the hero plus an
// offset, which blends between a running and a shooting pose, or is zero with UseAnimator. A scripted move unlocks the
// camera from the hero; in city mode the rig is somebody else's. Without the rig, and for a position that is not
// finite, nothing moves.
class CameraMgr : public ServerSingleton<CameraMgr> {
 public:
  using Cameras = std::vector<Engine::Ref<Engine::Camera>>;

  void Init() override;
  // Takes Client's CameraUseAnimator and, without that, its CameraOffset. The root loses its rotation.
  void SetClientConfigData();
  void LateUpdate(float fTime, float fDTime) override;

  // ---- Following ----

  // The hero whom the camera follows; nil is nobody.
  void InitCamera(std::shared_ptr<CViewCreature> hero) { m_hero = std::move(hero); }
  void SetViewType(int32_t viewType) { m_viewType = viewType; }  // with any but 0 the camera node follows, not the root
  Engine::Vector3 GetViewPos() const;                            // of the followed view; zero without one
  // Follows the hero again.
  void LockPlayer() { IsLockPlayer = true; }
  // Stays where it is, for a scripted move.
  void UnLockPlayer();
  // Leaves the camera to the city, or takes it back.
  void SwitchCamera(bool isslg);
  // Puts the root of the camera somewhere, and ends a scripted move. A locked camera goes back to the hero in the same
  // frame.
  void SetPos(Engine::Vector3 pos);
  // Where the root of the camera is.
  Engine::Vector3 GetPos() const;

  // Goes near the hero's shoulder, as when he shoots. Has no effect with `UseAnimator`.
  void PlayEnterShoot(bool immediately);
  // Goes back behind the hero. Has no effect with `UseAnimator`. The cross hair stays: it follows the mode of aiming
  // alone.
  void PlayExitShoot(bool immediately);
  void OnCameraDrag(Engine::Vector2 offset) const;  // turns the local hero by offset.x radians
  // Has no effect.
  void SetPerspective(bool /*active*/) {}

  // ---- Shakes ----

  void ShakeCamera(int32_t shakeType);  // 2 is strong, 3 weak, others are none
  void ShakeCamera(float duration, Engine::Vector3 strength, int32_t vibrato);
  // Ends a shake at once.
  void StopShake();

  // ---- Scripted moves. But for the first, those with a duration need the parent node's CameraControl. ----

  // Unlocks the camera and moves it to a point in so many seconds.
  void PlayMoveToPoint(Engine::Vector3 movePoint, float duration, Engine::Ease ease);
  // Unlocks the camera and puts it at its offset from a point. With `ignore_y` it keeps its height.
  void SetToPoint(Engine::Vector3 point, bool ignore_y);
  // Unlocks the camera and puts it at `rootPos`, moved by `offsetPos`.
  void SetCameraPos(Engine::Vector3 rootPos, Engine::Vector3 offsetPos);
  // Unlocks the camera and moves it to a close-up that looks at a point, in so many seconds.
  void PlayCardAnim(Engine::Vector3 rootPos, float targetFOV, Engine::Vector3 lookat, Engine::Vector3 targetPosition,
                    float duration);
  // Goes that part of the way to the hero, and locks again when it is the whole way. Without a duration the root stays
  // where it is, and it never locks.
  void PlayBackToTPS(float targetFOV, Engine::Vector3 targetPosition, float duration, float percent);
  // Moves back to the hero in so many seconds, and follows him again.
  void TweenBackToPlayer(float duration);
  // Ends all moves and shakes where they are. After one that was on its way back to the hero the camera jumps to him.
  void StopAllTween();

  // ---- Cameras and the listener ----

  // The camera of the fight.
  Engine::Camera* GetSceneCamera() const;
  // The camera of the windows.
  Engine::Camera* GetUICamera() const;
  // Where the player hears from. While the local hero lives, it is put back to him in each frame.
  void SetAudioListenerPos(Engine::Vector3 pos);
  // Whether the player hears with this camera.
  void SetAudioListenerEnable(bool enable);
  // Draws cameras over the scene. Those of a higher type lie in front.
  void AddOverlayCamera(int32_t type, const Cameras& cameras);
  // Takes cameras away that AddOverlayCamera was given.
  void RemoveOverlayCamera(int32_t type, const Cameras& cameras);
  // Draws the windows over what that camera shows.
  void AddUIOverlyCameraToCamera(Engine::Camera& baseCamera) const;
  // Stops drawing those cameras over the scene whose depth is 0 or less, as AddOverlayCamera gives it to type 0.
  void OnOverlayCameraChanged();
  // Marks the scene camera with a CameraDirector, which has no effect.
  void AddCameraDirector();
  // Takes the CameraDirector off the scene camera.
  void RemoveCameraDirector();

  static void Describe(Engine::TypeInfo<CameraMgr>& type);

  Engine::Ref<Engine::Camera> m_cam;
  Engine::Ref<Engine::Node> m_camTrans, m_CameraRoot, m_CameraParentTrans;

 private:
  // All that a close-up changes.
  struct Pose {
    Engine::Vector3 root, parent;
    float fieldOfView = 0;
    Engine::Vector3 lookPoint;
  };

  bool HasRig() const { return m_cam && m_camTrans && m_CameraRoot && m_CameraParentTrans; }
  void FindRig();
  Engine::Node& Follower() const { return m_viewType == 0 ? *m_CameraRoot : *m_camTrans; }
  Engine::Vector3 FollowerTarget() const;

  void OnGamePause(const Engine::Value& paused);
  void OnTweenValue(float blend);
  void OnEnterShootEnd();
  void StartShootBlend(float from, float to, float seconds, Engine::Callback<void()> onEnd);
  void ResetCameraPos();

  Pose CurrentPose() const;
  void ShowPose(const Pose& from, const Pose& to, float part);
  void BeginMove();
  void PlayCurve(float end, float duration, bool locksAtEnd, Engine::Callback<void(float)> step);

  Engine::Ref<Engine::Node> m_audioListener;
  Engine::Ref<Engine::AudioListener> _audioListener;
  Engine::Ref<Engine::Camera> m_uiCamera;
  std::array<Cameras, static_cast<size_t>(OverlayCameraType::End)> OverlayCameras;
  Engine::Dictionary<int32_t, std::string> AnimTriggerName;  // by skill id; nothing reads it

  std::shared_ptr<CViewCreature> m_hero;
  int32_t m_viewType = 0;
  bool IsLockPlayer = true;
  bool _isSLGCamera = false;
  bool UseAnimator = false;
  Engine::Vector3 m_cameraOffset, RunOffset, ShootOffset;
  Engine::Vector3 CameraParentOffset;  // where the parent node rests while it shakes
  float RotateX = 0, RotateY = 0, RotateYMax = 0;
  float shootTweenerTime = 0;  // the blend: 0 is running, 1 shooting
  Engine::TweenHandle shootTweener, shakeTweener, moveTweener, playTweener;
};

}  // namespace MavoGame
