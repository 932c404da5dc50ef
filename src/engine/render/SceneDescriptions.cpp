/*
 * Registers cameras, render textures, pipelines, lights and scene settings with the type
 * information, so that their members can be reached by name. Each Describe fills the TypeInfo that
 * it is given: first the base type or the way to make an object, then plain fields, then
 * properties and methods. Quoted names are what users of the type information see, so they can
 * differ from the C++ names and must stay the same when those change.
 */
#include "engine/render/DrawFeature.h"
#include "engine/render/PipelineSettings.h"
#include "engine/render/SceneSettings.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

namespace Engine {

void Camera::Describe(TypeInfo<Camera>& type) {
  type.Base<Component>();
  // Plain fields are read and written directly, without a setter. A member that needs work on a
  // change belongs among the properties below.
  DescribeFields<&Camera::depth, &Camera::cullingMask, &Camera::eventMask, &Camera::isOrthographic,
                 &Camera::fieldOfView, &Camera::orthographicSize, &Camera::nearPlane, &Camera::farPlane,
                 &Camera::rectangle, &Camera::clear, &Camera::background, &Camera::kind, &Camera::usesOcclusion,
                 &Camera::allowsHighRange, &Camera::renderType, &Camera::overlays, &Camera::hasPipelineData,
                 &Camera::needsDepthTexture, &Camera::postProcessing, &Camera::usesForwardPath, &Camera::director>(
      type);
  // The raw reference is registered under a name of its own and hidden, while "target" goes
  // through Target() and SetTarget(), so that an assignment by name runs the setter.
  type.Field<&Camera::m_target>("storedTarget")
      .Hidden()
      .Property<&Camera::Target, &Camera::SetTarget>("target")
      .Property<&Camera::Aspect, &Camera::SetAspect>("aspect");
  // These properties have a getter but no setter: they can be read by name, not assigned.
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
  // A size can be made without arguments and filled field by field, then given to the maker of
  // RenderTexture.
  type.Constructor<>();
  DescribeFields<&RenderTextureSize::width, &RenderTextureSize::height, &RenderTextureSize::depthBits,
                 &RenderTextureSize::format, &RenderTextureSize::samples>(type);
}

void RenderTexture::Describe(TypeInfo<RenderTexture>& type) {
  // The maker calls New, as the loaders of other assets do, and reads the size at that moment.
  // Filling in the size has to come first.
  type.Base<Texture>()
      .Maker<[](const RenderTextureSize& size) { return New<RenderTexture>(size); }>()
      .Property<&RenderTexture::DepthBits>("depthBits")
      .Method<&RenderTexture::TakeTemporary>("TakeTemporary")
      .Defaults("")
      .Method<&RenderTexture::ReleaseTemporary>("ReleaseTemporary");
}

void RenderFeature::Describe(TypeInfo<RenderFeature>& type) {
  // Registered once for all features: DrawFeature names this type as its base and doesn't list the
  // field again.
  type.Base<Asset>().Field<&RenderFeature::isActive>("isActive");
}
void PipelineRenderer::Describe(TypeInfo<PipelineRenderer>& type) {
  type.Base<Asset>().Field<&PipelineRenderer::features>("features").Method<&PipelineRenderer::Find>("Find");
}
void RenderPipeline::Describe(TypeInfo<RenderPipeline>& type) {
  // Has a getter and a setter, so the pipeline in use can be replaced by name. PipelineSettings
  // builds on this type.
  type.Base<Asset>().Property<&RenderPipeline::Current, &RenderPipeline::SetCurrent>("current");
}
void PipelineSettings::Describe(TypeInfo<PipelineSettings>& type) {
  type.Base<RenderPipeline>();
  // The size limits can be assigned, whereas the current width and height below can only be read.
  DescribeFields<&PipelineSettings::limitsSize, &PipelineSettings::maximumSize, &PipelineSettings::maximumWidth,
                 &PipelineSettings::maximumHeight, &PipelineSettings::hasOpaqueTexture,
                 &PipelineSettings::mainLightMode, &PipelineSettings::renderers>(type);
  type.Property<&PipelineSettings::CurrentWidth>("currentWidth")
      .Property<&PipelineSettings::CurrentHeight>("currentHeight");
}

void Lightmap::Describe(TypeInfo<Lightmap>& type) {
  // Needs no base, being a plain value. With the constructor, entries for the `lightmaps` of
  // SceneSettings can be made and then filled.
  type.Constructor<>();
  DescribeFields<&Lightmap::colour, &Lightmap::direction, &Lightmap::shadowMask>(type);
}

void SceneSettings::Describe(TypeInfo<SceneSettings>& type) {
  // Unlike the other types, this one is described through DescribeCurrent, as its values live in
  // the one static `current`. No constructor is registered, and a new setting must be added to
  // this list to be reachable by name.
  DescribeCurrent<&SceneSettings::fog, &SceneSettings::fogColour, &SceneSettings::fogMode, &SceneSettings::fogDensity,
                  &SceneSettings::fogStart, &SceneSettings::fogEnd, &SceneSettings::ambientColour,
                  &SceneSettings::lightmaps, &SceneSettings::lightmapMode, &SceneSettings::anisotropicFiltering>(type);
}

void Light::Describe(TypeInfo<Light>& type) {
  type.Base<Component>();
  // No setter stands in between, so nothing is notified when a light changes.
  DescribeFields<&Light::kind, &Light::colour, &Light::intensity, &Light::range, &Light::cullingMask>(type);
}

void DrawFeature::Describe(TypeInfo<DrawFeature>& type) {
  type.Base<RenderFeature>();
  DescribeFields<&DrawFeature::material, &DrawFeature::layerMask, &DrawFeature::shaderTags, &DrawFeature::event>(type);
}

}  // namespace Engine
