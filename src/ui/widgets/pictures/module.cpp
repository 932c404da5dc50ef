/*
 * Describes the picture widgets to the type system under the names by which their fields,
 * properties and methods are reached, and adds them to the class registry. The names are strings
 * of their own: renaming a C++ member leaves them as they are, and changing a string breaks
 * whoever uses it. Calls such as Defaults and Hidden follow the entry that they belong to. Each
 * Describe is a static member of its class, which lets it name private members too.
 */
#include "ui/widgets/module.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/MeshBuilder.h"
#include "engine/media/ParticleSystem.h"
#include "engine/media/VideoPlayer.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "ui/widgets/pictures/AnimationHelpers.h"
#include "ui/widgets/pictures/MVIcon.h"
#include "ui/widgets/pictures/MVModelManager.h"
#include "ui/widgets/pictures/MVUIIconDebugEvent.h"
#include "ui/widgets/pictures/MVUISceneToImage.h"
#include "ui/widgets/pictures/ModelRenderController.h"
#include "ui/widgets/pictures/PerspectiveCameraManager.h"
#include "ui/widgets/pictures/UpdateCamera.h"
#include "ui/widgets/pictures/VideoPlayers.h"
#include "ui/widgets/pictures/WeakLoadController.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

// The engine's own callbacks are listed beside the operations, so they can be called by name as
// well.
void VideoGuidePlayer::Describe(TypeInfo<VideoGuidePlayer>& type) {
  type.Method<&VideoGuidePlayer::SetVideo>("SetVideo")
      .Method<&VideoGuidePlayer::Prepare>("Prepare")
      .Method<&VideoGuidePlayer::Play>("Play")
      .Method<&VideoGuidePlayer::Pause>("Pause")
      .Method<&VideoGuidePlayer::OnCreated>("OnCreated")
      .Method<&VideoGuidePlayer::OnFrame>("OnFrame")
      .Method<&VideoGuidePlayer::OnDisabled>("OnDisabled");
}

void VideoPlayerHelp::Describe(TypeInfo<VideoPlayerHelp>& type) {
  using T = VideoPlayerHelp;
  // The three defaults stand for the callbacks at the end of Init's parameters, so a call by name
  // needs only the video. They must be kept in step with the default arguments in the header.
  type.Method<&T::Init>("Init")
      .Defaults(nullptr, nullptr, nullptr)
      .Method<&T::Prepare>("Prepare")
      .Method<&T::Play>("Play")
      .Method<&T::Pause>("Pause")
      .Method<&T::SetOnPrepareCompletedCallback>("SetOnPrepareCompletedCallback")
      .Method<&T::SetOnPlayCompleteCallback>("SetOnPlayCompleteCallback")
      .Method<&T::SetOnPlayProgressCallback>("SetOnPlayProgressCallback")
      .Method<&T::GetVideoPlayer>("GetVideoPlayer")
      .Method<&T::VideoDuration>("VideoDuration")
      .Method<&T::VideoProgress>("VideoProgress");
}

void AnimatedFillAmount::Describe(TypeInfo<AnimatedFillAmount>& type) {
  DescribeFields<&AnimatedFillAmount::fillAmount>(type);
}

void MVAnimatorEvent::Describe(TypeInfo<MVAnimatorEvent>& type) {
  type.Method<&MVAnimatorEvent::TriggerEvent>("TriggerEvent")
      .Method<&MVAnimatorEvent::SetAnimCallback>("SetAnimCallback");
}

void MVCSharpAnimatorEvent::Describe(TypeInfo<MVCSharpAnimatorEvent>& type) {
  type.Method<&MVCSharpAnimatorEvent::TriggerEvent>("TriggerEvent");
}

void SkeletonSyncWithParticle::Describe(TypeInfo<SkeletonSyncWithParticle>& type) {
  DescribeFields<&SkeletonSyncWithParticle::particle, &SkeletonSyncWithParticle::offset>(type);
}

void RotationController::Describe(TypeInfo<RotationController>& type) {
  DescribeFields<&RotationController::speedX, &RotationController::speedY, &RotationController::speedZ>(type);
}

void MVModelManager::Describe(TypeInfo<MVModelManager>& type) {
  // The count has a getter and no setter here, so through this description it can only be read.
  type.Method<&MVModelManager::RegisterModel>("RegisterModel")
      .Method<&MVModelManager::UnRegisterModel>("UnRegisterModel")
      .Method<&MVModelManager::AdjustModelPos>("AdjustModelPos")
      .Method<&MVModelManager::GetModelOffSet>("GetModelOffSet")
      .Method<&MVModelManager::PrintModelCount>("PrintModelCount")
      .Property<&MVModelManager::model_count>("model_count");
}

void ModelRenderController::Describe(TypeInfo<ModelRenderController>& type) {
  using T = ModelRenderController;
  // These entries point at the members themselves, so a write through them doesn't run
  // SetTextureTrans or SetCameraOffset. A new offset or size therefore moves nothing at once.
  type.Field<&T::m_textureTrans>("texture_trans")
      .Field<&T::m_width>("width")
      .Field<&T::m_height>("height")
      .Field<&T::m_cameraOffset>("camera_offset");
}

void PerspectiveCameraManager::Describe(TypeInfo<PerspectiveCameraManager>& type) {
  // Only the base is named. The frustum tests are for C++ callers and can't be reached through
  // this description.
  type.Base<Component>();
}

void MVUISceneToImage::Describe(TypeInfo<MVUISceneToImage>& type) {
  type.Base<Component>();
}

void UpdateCamera::Describe(TypeInfo<UpdateCamera>& type) {
  type.Base<Component>();
}

void MVIcon::Describe(TypeInfo<MVIcon>& type) {
  // Each Hidden marks the field just before it, so a field put between the two would take the mark
  // away from its neighbour.
  type.Base<MeshEffect>()
      .Field<&MVIcon::m_icon_name>("m_icon_name")
      .Hidden()
      .Field<&MVIcon::m_default_icon_name>("m_default_icon_name")
      .Hidden()
      .Field<&MVIcon::m_image>("image")
      .Hidden()
      .Field<&MVIcon::m_loadingIcon>("_loadingIcon")
      .Hidden();
  // IconName has no setter, unlike DefaultIconName: a new icon goes through SetIconName, whose
  // last two arguments may be left out and are then false. ChangeMesh is listed under another
  // name, ModifyMesh, so a search for the C++ name doesn't find its callers by name.
  type.Property<&MVIcon::IconName>("IconName")
      .Property<&MVIcon::DefaultIconName, &MVIcon::SetDefaultIconName>("DefaultIconName")
      .Method<&MVIcon::SetIconName>("SetIconName")
      .Defaults(false, false)
      .Method<&MVIcon::CleanIcon>("CleanIcon")
      .Method<&MVIcon::OnLoadLateUpdate>("OnLoadLateUpdate")
      .Method<&MVIcon::ChangeMesh>("ModifyMesh")
      .Method<&MVIcon::SetMissIconCallback>("SetMissIconCallback");
}

void MVUIIconDebugEvent::Describe(TypeInfo<MVUIIconDebugEvent>& type) {
  DescribeFields<&MVUIIconDebugEvent::triggerTime, &MVUIIconDebugEvent::previousRaycastTarget>(type);
}

void WeakLoadController::Describe(TypeInfo<WeakLoadController>& type) {
  // A property rather than a field, because an assignment must run SetButton: it notes the name
  // and position for the later search and hides the button. A bare write to the reference would
  // leave all that undone.
  type.Property<&WeakLoadController::button, &WeakLoadController::SetButton>("button");
}

void DescribeWidgetPictures(Engine::ClassRegistry& registry) {
  // Each type described above has its line here. A new widget needs both, its Describe and its
  // Add.
  registry.Add<VideoGuidePlayer>();
  registry.Add<VideoPlayerHelp>();
  registry.Add<AnimatedFillAmount>();
  registry.Add<MVAnimatorEvent>();
  registry.Add<MVCSharpAnimatorEvent>();
  registry.Add<SkeletonSyncWithParticle>();
  registry.Add<RotationController>();
  registry.Add<MVModelManager>();
  registry.Add<ModelRenderController>();
  registry.Add<PerspectiveCameraManager>();
  registry.Add<MVUISceneToImage>();
  registry.Add<UpdateCamera>();
  registry.Add<MVIcon>();
  registry.Add<MVUIIconDebugEvent>();
  registry.Add<WeakLoadController>();
}
