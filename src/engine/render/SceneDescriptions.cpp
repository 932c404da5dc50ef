#include "engine/render/PipelineSettings.h"
#include "engine/render/SceneSettings.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

void Camera::Describe(TypeInfo<Camera>& type) {
  type.Base<Component>()
      .Field<&Camera::depth>("depth")
      .Field<&Camera::cullingMask>("cullingMask")
      .Field<&Camera::eventMask>("eventMask")
      .Field<&Camera::isOrthographic>("isOrthographic")
      .Field<&Camera::fieldOfView>("fieldOfView")
      .Field<&Camera::orthographicSize>("orthographicSize")
      .Field<&Camera::nearPlane>("nearPlane")
      .Field<&Camera::farPlane>("farPlane")
      .Field<&Camera::rectangle>("rectangle")
      .Field<&Camera::clear>("clear")
      .Field<&Camera::background>("background")
      .Field<&Camera::kind>("kind");
  type.Field<&Camera::usesOcclusion>("usesOcclusion")
      .Field<&Camera::allowsHighRange>("allowsHighRange")
      .Field<&Camera::renderType>("renderType")
      .Field<&Camera::overlays>("overlays")
      .Field<&Camera::hasPipelineData>("hasPipelineData")
      .Field<&Camera::needsDepthTexture>("needsDepthTexture")
      .Field<&Camera::postProcessing>("postProcessing")
      .Field<&Camera::usesForwardPath>("usesForwardPath")
      .Field<&Camera::director>("director")
      .Field<&Camera::m_target>("storedTarget")
      .Hidden()
      .Property<&Camera::Target, &Camera::SetTarget>("target")
      .Property<&Camera::Aspect, &Camera::SetAspect>("aspect");
  type.Property<&Camera::PixelRectangle>("pixelRectangle")
      .Property<&Camera::PixelWidth>("pixelWidth")
      .Property<&Camera::PixelHeight>("pixelHeight")
      .Property<&Camera::WorldToCamera>("worldToCamera")
      .Property<&Camera::Projection>("projection")
      .Method<&Camera::ResetAspect>("ResetAspect")
      .Method<&Camera::WorldToScreen>("WorldToScreen")
      .Method<&Camera::ScreenToWorld>("ScreenToWorld")
      .Method<&Camera::WorldToViewport>("WorldToViewport")
      .Method<&Camera::ViewportToWorld>("ViewportToWorld")
      .Method<&Camera::ScreenToViewport>("ScreenToViewport")
      .Method<&Camera::ViewportToScreen>("ViewportToScreen")
      .Method<&Camera::ScreenRay>("ScreenRay")
      .Method<&Camera::ViewportRay>("ViewportRay")
      .Method<&Camera::Render>("Render");
  type.Method<&Camera::Main>("Main").Method<&Camera::All>("All").Method<&Camera::ForLayer>("ForLayer");
}

void RenderTextureSize::Describe(TypeInfo<RenderTextureSize>& type) {
  type.Constructor<>()
      .Field<&RenderTextureSize::width>("width")
      .Field<&RenderTextureSize::height>("height")
      .Field<&RenderTextureSize::depthBits>("depthBits")
      .Field<&RenderTextureSize::format>("format")
      .Field<&RenderTextureSize::samples>("samples");
}

void RenderTexture::Describe(TypeInfo<RenderTexture>& type) {
  type.Base<Texture>()
      .Maker<[](const RenderTextureSize& size) { return New<RenderTexture>(size); }>()
      .Property<&RenderTexture::DepthBits>("depthBits")
      .Method<&RenderTexture::TakeTemporary>("TakeTemporary")
      .Defaults("")
      .Method<&RenderTexture::ReleaseTemporary>("ReleaseTemporary");
}

void RenderFeature::Describe(TypeInfo<RenderFeature>& type) {
  type.Base<Asset>().Field<&RenderFeature::isActive>("isActive");
}
void PipelineRenderer::Describe(TypeInfo<PipelineRenderer>& type) {
  type.Base<Asset>().Field<&PipelineRenderer::features>("features").Method<&PipelineRenderer::Find>("Find");
}
void RenderPipeline::Describe(TypeInfo<RenderPipeline>& type) {
  type.Base<Asset>().Property<&RenderPipeline::Current, &RenderPipeline::SetCurrent>("current");
}
void PipelineSettings::Describe(TypeInfo<PipelineSettings>& type) {
  type.Base<RenderPipeline>()
      .Field<&PipelineSettings::limitsSize>("limitsSize")
      .Field<&PipelineSettings::maximumSize>("maximumSize")
      .Field<&PipelineSettings::maximumWidth>("maximumWidth")
      .Field<&PipelineSettings::maximumHeight>("maximumHeight")
      .Field<&PipelineSettings::hasOpaqueTexture>("hasOpaqueTexture")
      .Field<&PipelineSettings::mainLightMode>("mainLightMode")
      .Field<&PipelineSettings::renderers>("renderers")
      .Property<&PipelineSettings::CurrentWidth>("currentWidth")
      .Property<&PipelineSettings::CurrentHeight>("currentHeight");
}

void Lightmap::Describe(TypeInfo<Lightmap>& type) {
  type.Constructor<>()
      .Field<&Lightmap::colour>("colour")
      .Field<&Lightmap::direction>("direction")
      .Field<&Lightmap::shadowMask>("shadowMask");
}

void SceneSettings::Describe(TypeInfo<SceneSettings>& type) {
  type.Field<&SceneSettings::current.fog>("fog")
      .Field<&SceneSettings::current.fogColour>("fogColour")
      .Field<&SceneSettings::current.fogMode>("fogMode")
      .Field<&SceneSettings::current.fogDensity>("fogDensity")
      .Field<&SceneSettings::current.fogStart>("fogStart")
      .Field<&SceneSettings::current.fogEnd>("fogEnd")
      .Field<&SceneSettings::current.ambientColour>("ambientColour")
      .Field<&SceneSettings::current.lightmaps>("lightmaps")
      .Field<&SceneSettings::current.lightmapMode>("lightmapMode")
      .Field<&SceneSettings::current.anisotropicFiltering>("anisotropicFiltering");
}

void Light::Describe(TypeInfo<Light>& type) {
  type.Base<Component>()
      .Field<&Light::kind>("kind")
      .Field<&Light::colour>("colour")
      .Field<&Light::intensity>("intensity")
      .Field<&Light::range>("range")
      .Field<&Light::cullingMask>("cullingMask");
}

}  // namespace Engine
