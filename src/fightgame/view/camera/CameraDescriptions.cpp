/*
 * Describes the camera manager, its director mark and the overlay types for access by name at run
 * time. CameraMgr's members go in through two lists, with separate entries where a member needs
 * more than its name: a nil argument, one of two overloads, or another signature.
 * DescribeFightCamera then registers the three types.
 */
#include "engine/media/AudioListener.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "fightgame/sim/Describing.h"
#include "fightgame/view/camera/CameraMgr.h"
#include "fightgame/view/views/CViewCreature.h"
#include "framework/runtime/DescribeManager.h"

namespace MavoGame {

void CameraDirector::Describe(Engine::TypeInfo<CameraDirector>& type) {
  type.Base<Engine::Component>();
}

// Being a static member of CameraMgr, this can name its private fields and methods, which the
// second list does.
void CameraMgr::Describe(Engine::TypeInfo<CameraMgr>& type) {
  using T = CameraMgr;
  // InitCamera is left out of this list because its entry must also allow nil, which stands for
  // following nobody. ShakeCamera is left out because its bare name fits two overloads; Pick
  // selects each by its parameters, and both go under one name.
  DescribeManager<&T::m_cam, &T::m_camTrans, &T::m_CameraRoot, &T::m_CameraParentTrans, &T::SetClientConfigData,
                  &T::SetViewType, &T::GetViewPos, &T::LockPlayer, &T::UnLockPlayer, &T::SwitchCamera, &T::SetPos,
                  &T::GetPos, &T::PlayEnterShoot, &T::PlayExitShoot, &T::OnCameraDrag, &T::SetPerspective,
                  &T::StopShake, &T::PlayMoveToPoint, &T::SetToPoint, &T::SetCameraPos, &T::PlayCardAnim,
                  &T::PlayBackToTPS, &T::TweenBackToPlayer, &T::StopAllTween, &T::GetSceneCamera, &T::GetUICamera,
                  &T::SetAudioListenerPos, &T::SetAudioListenerEnable, &T::AddOverlayCamera, &T::RemoveOverlayCamera,
                  &T::AddUIOverlyCameraToCamera, &T::OnOverlayCameraChanged, &T::AddCameraDirector,
                  &T::RemoveCameraDirector>(type)
      .Method<&T::InitCamera>("InitCamera")
      .AllowsNil()
      .Method<Engine::Pick<void(int32_t)>(&T::ShakeCamera)>("ShakeCamera")
      .Method<Engine::Pick<void(float, Engine::Vector3, int32_t)>(&T::ShakeCamera)>("ShakeCamera")
      .Extension<[](T& camera, Engine::Camera& baseCamera, Engine::Camera* /*UICamera*/) {
        // The second camera is accepted but not used: the manager draws its own m_uiCamera over
        // the base camera.
        camera.AddUIOverlyCameraToCamera(baseCamera);
      }>("AddOverlyCameraToCamera");
  DescribeMembers<&T::m_hero, &T::m_viewType, &T::IsLockPlayer, &T::_isSLGCamera, &T::UseAnimator, &T::m_cameraOffset,
                  &T::RunOffset, &T::ShootOffset, &T::CameraParentOffset, &T::RotateX, &T::RotateY, &T::RotateYMax,
                  &T::shootTweenerTime, &T::AnimTriggerName, &T::m_uiCamera, &T::m_audioListener, &T::_audioListener,
                  &T::shootTweener, &T::shakeTweener, &T::moveTweener, &T::playTweener, &T::OnTweenValue,
                  &T::OnEnterShootEnd, &T::OnGamePause, &T::ResetCameraPos>(type);
  // Has no effect.
  type.Extension<[](T&, Engine::Value /*skillId*/) {}>("OnCameraEvent")
      // Has no effect.
      .Extension<[](T&) {}>("OnExitShootEnd");
}

void DescribeFightCamera(Engine::ClassRegistry& registry) {
  RegisterAll<CameraMgr, CameraDirector, OverlayCameraType>(registry);
}

}  // namespace MavoGame
