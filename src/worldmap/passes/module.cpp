/*
 * Describes the fields and methods of this folder's render features, their settings and two
 * components to the engine's type system, and registers the classes. Each Describe lists the
 * members of one type, and DescribeWorldPasses adds the classes to the registry it is given.
 */
#include "worldmap/module.h"

#include "engine/values/Fields.h"
#include "worldmap/passes/CustomRefractionFeature.h"
#include "worldmap/passes/KawaseGrabPassFeature.h"
#include "worldmap/passes/KawaseMaskCacheManager.h"
#include "worldmap/passes/PlanarShadowRenderFeature.h"
#include "worldmap/passes/RadialBlur.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

void CustomRefractionFeature::FilterSettings::Describe(TypeInfo<FilterSettings>& type) {
  DescribeFields<&FilterSettings::renderQueueType, &FilterSettings::LayerMask, &FilterSettings::PassNames>(type);
}

void CustomRefractionFeature::MySetting::Describe(TypeInfo<MySetting>& type) {
  using S = MySetting;
  // The members of filterSettings are not repeated here, because its type has a Describe of its
  // own.
  DescribeFields<&S::passEvent, &S::mymat, &S::cameraLayerMask, &S::filterSettings, &S::RenderFeatherName>(type);
}

void CustomRefractionFeature::Describe(TypeInfo<CustomRefractionFeature>& type) {
  type.Base<Engine::RenderFeature>().Field<&CustomRefractionFeature::setting>("setting");
}

void KawaseGrabPassSetting::Describe(TypeInfo<KawaseGrabPassSetting>& type) {
  using S = KawaseGrabPassSetting;
  DescribeFields<&S::blurMaterial, &S::Event, &S::blurPasses, &S::blueoffset>(type);
}

void KawaseGrabPassFeature::Describe(TypeInfo<KawaseGrabPassFeature>& type) {
  // The string is independent of the member's identifier, so renaming the member leaves the
  // described name as it was. The pass works on a copy of these settings taken in Create, so a
  // later change has no effect until Create runs again.
  type.Base<Engine::RenderFeature>().Field<&KawaseGrabPassFeature::m_Setting>("m_Setting");
}

void KawaseMaskCacheManager::Describe(TypeInfo<KawaseMaskCacheManager>& type) {
  using M = KawaseMaskCacheManager;
  // Besides the dictionary, just the methods meant for callers are described. The frame callbacks
  // and the chosen size stay out.
  type.Base<Engine::Component>()
      .State<&M::m_RTCache>("m_RTCache")
      .Method<&M::SetCurMask>("SetCurMask")
      .Method<&M::ImmediateCache>("ImmediateCache")
      .Method<&M::Clear>("Clear");
}

void RadialBlurFeature::FeatureSetting::Describe(TypeInfo<FeatureSetting>& type) {
  DescribeFields<&FeatureSetting::radialBlurMaterial, &FeatureSetting::Event>(type);
}

void RadialBlurFeature::Describe(TypeInfo<RadialBlurFeature>& type) {
  // Create copies the event and the material from here into the pass, so later edits need another
  // Create.
  type.Base<Engine::RenderFeature>().Field<&RadialBlurFeature::setting>("setting");
}

void RadialBlurControl::Describe(TypeInfo<RadialBlurControl>& type) {
  using C = RadialBlurControl;
  type.Base<Engine::Component>();
  // m_applied is left out: it records what was last applied, and OnFrame finds changes by
  // comparing these fields with it.
  DescribeFields<&C::radialBlurMaterial, &C::radialBlurEffectOn, &C::radialBlurRadius, &C::raidalCenterX,
                 &C::radialCenterY>(type);
}

void PlanarShadowRenderFeature::Describe(TypeInfo<PlanarShadowRenderFeature>& type) {
  type.Base<Engine::RenderFeature>().Field<&PlanarShadowRenderFeature::renderPass>("renderPass");
}

void DescribeWorldPasses(Engine::ClassRegistry& registry) {
  // The settings structs are not added, as they occur only as members of the features.
  registry.Add<CustomRefractionFeature>();
  registry.Add<KawaseGrabPassFeature>();
  registry.Add<KawaseMaskCacheManager>();
  registry.Add<RadialBlurFeature>();
  registry.Add<RadialBlurControl>();
  registry.Add<PlanarShadowRenderFeature>();
}
