/*
 * Describes the effect classes to the engine, so that their fields, properties and methods can be
 * reached by name. Each Describe fills in the TypeInfo of its class, and DescribeWorldEffects adds
 * the classes to the registry. Field, State, Property and Method take the name as a string, which
 * stays the same when the C++ member is renamed; DescribeFields is given the members alone. As
 * static members, the Describe functions can also name private fields.
 */
#include "worldmap/module.h"

#include "engine/content/PartReader.h"
#include "engine/content/Template.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "worldmap/effects/AnimatorEffects.h"
#include "worldmap/effects/CameraEffects.h"
#include "worldmap/effects/DataHolders.h"
#include "worldmap/effects/DeviceLevelEffects.h"
#include "worldmap/effects/NodeEffects.h"
#include "worldmap/effects/ParticleIgnoreTimeScale.h"
#include "worldmap/effects/ParticleSystemUnscaledTime.h"
#include "worldmap/effects/PrefabLighting.h"
#include "worldmap/effects/RandomMovers.h"
#include "worldmap/effects/RendererEffects.h"
#include "worldmap/effects/ScriptHooks.h"
#include "worldmap/effects/WaterPlane.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

void ParticleSystemUnscaledTime::Describe(Engine::TypeInfo<ParticleSystemUnscaledTime>& type) {
  using Self = ParticleSystemUnscaledTime;
  // The two settings are described twice. "Speed" and "UseUnscaledTime" go through the setters and
  // reach the particle systems and animators at once; the fields "m_speed" and
  // "m_use_unscaled_time" are the bare values, which take effect with the next Refresh.
  type.Base<Engine::Component>()
      .Field<&Self::m_speed>("m_speed")
      .Field<&Self::m_use_unscaled_time>("m_use_unscaled_time")
      .Property<&Self::Speed, &Self::SetSpeed>("Speed")
      .Property<&Self::UseUnscaledTime, &Self::SetUseUnscaledTime>("UseUnscaledTime")
      .Method<&Self::Reset>("Reset")
      .Method<&Self::Refresh>("Refresh")
      .Method<&Self::OnNcAttachPrefabCreateGameObject>("OnNcAttachPrefabCreateGameObject");
}

void ScreenFadeController::Describe(TypeInfo<ScreenFadeController>& type) {
  using C = ScreenFadeController;
  // The fields take a second statement because DescribeFields is a function that receives the
  // description, not a member that could be chained.
  type.Base<Engine::Component>();
  DescribeFields<&C::duration, &C::fade_in>(type);
}

void CameraShake::Describe(TypeInfo<CameraShake>& type) {
  using C = CameraShake;
  // Only the two calls are described, no fields.
  type.Base<Engine::Component>().Method<&C::Shake>("Shake").Method<&C::StopShake>("StopShake");
}

void FixedRenderCamera::Describe(TypeInfo<FixedRenderCamera>& type) {
  using C = FixedRenderCamera;
  type.Base<Engine::Component>().Method<&C::Render>("Render");
  DescribeFields<&C::FPS>(type);
}

void AnimationRandom::Describe(TypeInfo<AnimationRandom>& type) {
  // The base alone: no member of its own can be reached by name.
  type.Base<Engine::Component>();
}

void AnimatorTransLoopActive::Describe(TypeInfo<AnimatorTransLoopActive>& type) {
  type.Base<Engine::Component>();
}

void AnimatorActionIgnoreTimeScale::Describe(TypeInfo<AnimatorActionIgnoreTimeScale>& type) {
  type.Base<Engine::Component>();
  DescribeFields<&AnimatorActionIgnoreTimeScale::ApplyToAllAction>(type);
}

void OptimizeAnimator::Describe(TypeInfo<OptimizeAnimator>& type) {
  using C = OptimizeAnimator;
  type.Base<Engine::Component>().Method<&C::Init>("Init").Method<&C::Clear>("Clear").Method<&C::UpdateAnimator>(
      "UpdateAnimator");
  DescribeFields<&C::UpdateIntervalFrame>(type);
}

void ParticleIgnoreTimeScale::Describe(TypeInfo<ParticleIgnoreTimeScale>& type) {
  // The last time and the list of particle systems are left out, since the component works them
  // out itself when it is created, enabled and run.
  type.Base<Engine::Component>();
}

void RenderQueue::Describe(TypeInfo<RenderQueue>& type) {
  type.Base<Engine::Component>();
  DescribeFields<&RenderQueue::num>(type);
}

void LoadMaterial::Describe(TypeInfo<LoadMaterial>& type) {
  type.Base<Engine::Component>();
  DescribeFields<&LoadMaterial::materialName>(type);
}

void SortLayerOrder::Describe(TypeInfo<SortLayerOrder>& type) {
  using C = SortLayerOrder;
  type.Base<Engine::Component>();
  // The renderer it holds is left out, because OnEnabled looks it up on the node each time.
  DescribeFields<&C::layer, &C::order>(type);
}

void ShaderSetGlobalVector::Describe(TypeInfo<ShaderSetGlobalVector>& type) {
  type.Base<Engine::Component>();
  DescribeFields<&ShaderSetGlobalVector::use_real_time>(type);
}

void ShaderUtil::Describe(TypeInfo<ShaderUtil>& type) {
  // Both functions are static and the class has no base: it is no component, and its functions are
  // called without an object.
  type.Method<&FixDragonModel>("FixDragonModel").Method<&FixDragonFence>("FixDragonFence");
}

void LeveledAsset::Describe(TypeInfo<LeveledAsset>& type) {
  // It has no settings, as the names of the children it looks for are fixed.
  type.Base<Engine::Component>();
}

void MipmapBiasByDeviceLevel::Describe(TypeInfo<MipmapBiasByDeviceLevel>& type) {
  using C = MipmapBiasByDeviceLevel;
  type.Base<Engine::Component>();
  DescribeFields<&C::high_mipmapbias, &C::medium_mipmapbias, &C::low_mipmapbias>(type);
}

void PrefabLightmapData::RendererInfo::Describe(TypeInfo<RendererInfo>& type) {
  // A plain value without a base. It is described because the field m_RendererInfo of
  // PrefabLightmapData consists of such values, and it has no line of its own in
  // DescribeWorldEffects.
  DescribeFields<&RendererInfo::renderer, &RendererInfo::lightmapIndex, &RendererInfo::lightmapOffsetScale>(type);
}

void PrefabLightmapData::Describe(TypeInfo<PrefabLightmapData>& type) {
  using C = PrefabLightmapData;
  // The class has no getter for its lightmaps, so a lambda serves as the method and hands them out
  // as an Engine::Array.
  type.Base<Engine::Component>()
      .Extension<[](const C& data) { return Engine::Array<Engine::Ref<Engine::Texture>>(data.m_Lightmaps); }>(
          "GetLightmaps");
  DescribeFields<&C::m_RendererInfo, &C::m_Lightmaps>(type);
}

void PrefabSceneSettingsData::Describe(TypeInfo<PrefabSceneSettingsData>& type) {
  using C = PrefabSceneSettingsData;
  type.Base<Engine::Component>();
  // On the low resource level OnCreated sets fog to false, so whoever reads it by name after that
  // gets false, even if the template says true.
  DescribeFields<&C::fog, &C::fogColor, &C::fogDensity, &C::fogMode, &C::fogStartDistance, &C::fogEndDistance>(type);
}

void BehaviourEventCallback::Describe(TypeInfo<BehaviourEventCallback>& type) {
  using C = BehaviourEventCallback;
  // The callbacks are private, so these names are the way to set them from outside. "OnStart" here
  // means the callback m_onStart, not the method OnStart that calls it, and "OnUpdate" is called
  // from OnFrame.
  type.Base<Engine::Component>()
      .State<&C::m_onAwake>("OnAwake")
      .State<&C::m_onStart>("OnStart")
      .State<&C::m_onUpdate>("OnUpdate")
      .State<&C::m_onLateUpdate>("OnLateUpdate")
      .State<&C::m_onDestroy>("OnDestroyCb");
}

void ColliderTriggerListener::Describe(TypeInfo<ColliderTriggerListener>& type) {
  using C = ColliderTriggerListener;
  type.Base<Engine::Component>().State<&C::onEnter>("onEnter").State<&C::onExit>("onExit");
}

void WarmShader::Describe(TypeInfo<WarmShader>& type) {
  type.Base<Engine::Component>();
  DescribeFields<&WarmShader::shader_variants>(type);
}

void SortLayerOrderSetting::Describe(TypeInfo<SortLayerOrderSetting>& type) {
  using C = SortLayerOrderSetting;
  type.Base<Engine::Component>();
  DescribeFields<&C::IsAbsolute, &C::Layer, &C::Order>(type);
}

void GrassPainterConfig::Describe(TypeInfo<GrassPainterConfig>& type) {
  using C = GrassPainterConfig;
  // An asset, not a component: it is not attached to a node but loaded by the kind that
  // DescribeWorldEffects adds at its end.
  type.Base<Engine::Asset>();
  DescribeFields<&C::grassPresets, &C::grassQuad>(type);
}

void Animatior2DSceneScript::Describe(TypeInfo<Animatior2DSceneScript>& type) {
  using C = Animatior2DSceneScript;
  type.Base<Engine::Component>();
  DescribeFields<&C::show, &C::characterpath, &C::Prefab_Content, &C::Animationclip_Content, &C::P_button, &C::A_button,
                 &C::path>(type);
}

void AttachPrefab::Describe(TypeInfo<AttachPrefab>& type) {
  using C = AttachPrefab;
  // The copy is known as "go" and the timer as "timer", not by their member names. If "go" is
  // already filled when the component is created, OnFrame uses that node and makes no other.
  type.Base<Engine::Component>().Field<&C::m_instance>("go").State<&C::m_timer>("timer");
  DescribeFields<&C::prefab, &C::delaytime, &C::lifetime, &C::isStartKey>(type);
}

void Follow::Describe(TypeInfo<Follow>& type) {
  type.Base<Engine::Component>();
  // While Target is null, the node stays where it is.
  DescribeFields<&Follow::Target>(type);
}

void WaterPlane::Describe(TypeInfo<WaterPlane>& type) {
  using C = WaterPlane;
  type.Base<Engine::Component>();
  // If baseVertices is set, it must have as many entries as the mesh has vertices, or the waves
  // stop at the first frame. The mesh is left out, since OnStart fetches it from the renderer.
  DescribeFields<&C::scale, &C::sinSpeedX, &C::sinSpeedZ, &C::perlinSpeedX, &C::perlinSpeedZ, &C::baseVertices,
                 &C::recalculateNormals, &C::isSin, &C::isPerlin>(type);
}

void RandomMovement::Describe(TypeInfo<RandomMovement>& type) {
  using C = RandomMovement;
  type.Base<Engine::Component>();
  // The speeds, ranges and turn rate are read anew for each stretch of the way, so a change shows
  // from the next one on; destroy_time and fire_prefab are read once, in OnStart. The start
  // position is left out, as OnStart takes it from the node.
  DescribeFields<&C::range_x_min, &C::range_x_max, &C::range_y_min, &C::range_y_max, &C::range_z_min, &C::range_z_max,
                 &C::speed_min, &C::speed_max, &C::fire_interval_min, &C::fire_interval_max,
                 &C::next_destination_least_distance, &C::curve_control_point_offset, &C::destroy_time,
                 &C::rotate_speed, &C::ease, &C::fire_prefab>(type);
}

void RandomSpawn::Describe(TypeInfo<RandomSpawn>& type) {
  using C = RandomSpawn;
  type.Base<Engine::Component>();
  // The limits are read once per enabling, when the number of copies is drawn. The ranges and
  // intervals are read for each copy, so changing them affects a run that is under way.
  DescribeFields<&C::spawn_prefab, &C::spawn_lower_limit, &C::spawn_upper_limit, &C::local_origin,
                 &C::spawn_range_x_min, &C::spawn_range_x_max, &C::spawn_range_y_min, &C::spawn_range_y_max,
                 &C::spawn_range_z_min, &C::spawn_range_z_max, &C::spawn_interval_min, &C::spawn_interval_max>(type);
}

// A new effect class needs a line here besides its Describe, or this registry isn't told of it.
void DescribeWorldEffects(Engine::ClassRegistry& registry) {
  registry.Add<ParticleSystemUnscaledTime>();
  registry.Add<ScreenFadeController>();
  registry.Add<CameraShake>();
  registry.Add<FixedRenderCamera>();
  registry.Add<AnimationRandom>();
  registry.Add<AnimatorTransLoopActive>();
  registry.Add<AnimatorActionIgnoreTimeScale>();
  registry.Add<OptimizeAnimator>();
  registry.Add<ParticleIgnoreTimeScale>();
  registry.Add<RenderQueue>();
  registry.Add<LoadMaterial>();
  registry.Add<SortLayerOrder>();
  registry.Add<ShaderSetGlobalVector>();
  registry.Add<LeveledAsset>();
  registry.Add<MipmapBiasByDeviceLevel>();
  registry.Add<PrefabLightmapData>();
  registry.Add<PrefabSceneSettingsData>();
  registry.Add<BehaviourEventCallback>();
  registry.Add<ColliderTriggerListener>();
  registry.Add<WarmShader>();
  registry.Add<SortLayerOrderSetting>();
  registry.Add<GrassPainterConfig>();
  registry.Add<Animatior2DSceneScript>();
  registry.Add<AttachPrefab>();
  registry.Add<Follow>();
  registry.Add<WaterPlane>();
  registry.Add<RandomMovement>();
  registry.Add<RandomSpawn>();
  registry.Add<ShaderUtil>();
  // Being an asset, GrassPainterConfig also needs a kind: an entry that ties its class and the
  // name "grass" to a loader for its fields.
  Engine::AssetKinds::Add(
      {&Engine::ClassOf<GrassPainterConfig>, "grass", Engine::PartReader::LoadFields<GrassPainterConfig>});
}
