/*
 * Describes the components and values of the city's scenes to the engine's type registry.
 * DescribeCityScene adds the classes, and each Describe names what is open to the outside. The
 * components have Component as their base, while LightmapInfo is a plain value with a constructor.
 */
#include "city/module.h"

#include "city/scene/AnimationEvents.h"
#include "city/scene/EntityData.h"
#include "city/scene/MainCityManager.h"
#include "city/scene/RaycastMgr.h"
#include "city/scene/SceneRecords.h"
#include "city/scene/TweenRotate.h"
#include "engine/content/Template.h"
#include "engine/render/Camera.h"
#include "engine/values/Fields.h"

using Engine::Component;
using Engine::DescribeFields;
using Engine::TypeInfo;

void EntityData::Describe(TypeInfo<EntityData>& type) {
  DescribeFields<&EntityData::Hid>(type.Base<Component>());
}

void LightmapInfo::Describe(TypeInfo<LightmapInfo>& type) {
  DescribeFields<&LightmapInfo::lightmapIndex, &LightmapInfo::lightmapOffset>(type.Constructor<>());
}

void LightData::Describe(TypeInfo<LightData>& type) {
  // The field is a LightmapInfo, which is therefore described and registered as a type of its own.
  DescribeFields<&LightData::info>(type.Base<Component>());
}

void MapObjDataManager::Describe(TypeInfo<MapObjDataManager>& type) {
  DescribeFields<&MapObjDataManager::MapName, &MapObjDataManager::CellCount>(type.Base<Component>());
}

void MainSceneAnimationEvent::Describe(TypeInfo<MainSceneAnimationEvent>& type) {
  using E = MainSceneAnimationEvent;
  type.Base<Component>()
      .State<&E::AnimAction>("AnimAction")
      .Method<&E::SetAnimCallback>("SetAnimCallback")
      .Method<&E::TriggerEvent>("TriggerEvent");
}

void MainCityAnimatorCtl::Describe(TypeInfo<MainCityAnimatorCtl>& type) {
  using C = MainCityAnimatorCtl;
  type.Base<Component>()
      .Method<&C::NearToFarOver>("NearToFarOver")
      .Method<&C::FarToNearOver>("FarToNearOver")
      .Method<&C::TimeAgeOVer>("TimeAgeOVer")
      .Method<&C::DestroyAnimator>("DestroyAnimator");
}

void TweenRotate::Describe(TypeInfo<TweenRotate>& type) {
  DescribeFields<&TweenRotate::endValue, &TweenRotate::duration>(type.Base<Component>());
}

void RaycastMgr::Describe(TypeInfo<RaycastMgr>& type) {
  using R = RaycastMgr;
  DescribeFields<&R::startPosList, &R::targetAlpha, &R::CheckInterval>(type.Base<Component>());
  // The camera's node is not among the fields, so SetCamera is the way to choose it; otherwise
  // Check takes the main camera.
  type.Method<&R::SetCamera>("SetCamera");
}

void MainCityManager::Describe(TypeInfo<MainCityManager>& type) {
  using M = MainCityManager;
  type.Base<Component>();
  // Just the references that the scene fills in are listed. The purchases and the static Init,
  // Show and Hide are left out, so they can't be reached through this description.
  DescribeFields<&M::mainCamera, &M::bgBoxColliderTrans, &M::clickBuildingEffect, &M::buyBuildingEffect>(type);
}

// A new class of this folder needs its own line here, besides its Describe, to become known to the
// registry.
void DescribeCityScene(Engine::ClassRegistry& registry) {
  registry.Add<EntityData>();
  registry.Add<LightmapInfo>();
  registry.Add<LightData>();
  registry.Add<MapObjDataManager>();
  registry.Add<MainSceneAnimationEvent>();
  registry.Add<MainCityAnimatorCtl>();
  registry.Add<TweenRotate>();
  registry.Add<RaycastMgr>();
  registry.Add<MainCityManager>();
}
