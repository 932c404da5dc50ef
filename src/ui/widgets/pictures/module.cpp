#include "ui/widgets/module.h"

#include "engine/canvas/Image.h"
#include "engine/media/ParticleSystem.h"
#include "engine/media/VideoPlayer.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "ui/widgets/pictures/AnimationHelpers.h"
#include "ui/widgets/pictures/MVModelManager.h"
#include "ui/widgets/pictures/MVUIIconDebugEvent.h"
#include "ui/widgets/pictures/PerspectiveCameraManager.h"
#include "ui/widgets/pictures/UpdateCamera.h"
#include "ui/widgets/pictures/VideoPlayers.h"
#include "ui/widgets/pictures/WeakLoadController.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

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
  type.Method<&MVModelManager::RegisterModel>("RegisterModel")
      .Method<&MVModelManager::UnRegisterModel>("UnRegisterModel")
      .Method<&MVModelManager::AdjustModelPos>("AdjustModelPos")
      .Method<&MVModelManager::GetModelOffSet>("GetModelOffSet")
      .Method<&MVModelManager::PrintModelCount>("PrintModelCount")
      .Property<&MVModelManager::model_count>("model_count");
}

void PerspectiveCameraManager::Describe(TypeInfo<PerspectiveCameraManager>& type) {
  type.Base<Component>();
}

void UpdateCamera::Describe(TypeInfo<UpdateCamera>& type) {
  type.Base<Component>();
}

void MVUIIconDebugEvent::Describe(TypeInfo<MVUIIconDebugEvent>& type) {
  DescribeFields<&MVUIIconDebugEvent::triggerTime, &MVUIIconDebugEvent::previousRaycastTarget>(type);
}

void WeakLoadController::Describe(TypeInfo<WeakLoadController>& type) {
  type.Property<&WeakLoadController::button, &WeakLoadController::SetButton>("button");
}

void DescribeWidgetPictures(Engine::ClassRegistry& registry) {
  registry.Add<AnimatedFillAmount>();
  registry.Add<MVAnimatorEvent>();
  registry.Add<MVCSharpAnimatorEvent>();
  registry.Add<SkeletonSyncWithParticle>();
  registry.Add<RotationController>();
  registry.Add<MVModelManager>();
  registry.Add<PerspectiveCameraManager>();
  registry.Add<UpdateCamera>();
  registry.Add<MVUIIconDebugEvent>();
  registry.Add<WeakLoadController>();
}
