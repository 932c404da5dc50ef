/*
 * Draws chosen objects with a material that can read a copy of the camera's picture. Create turns
 * the settings into a pass; AddPasses decides for each camera whether to queue it, and the pass
 * then allocates its texture, copies the camera's colour into it, draws the objects and frees the
 * texture.
 */
#include "worldmap/passes/CustomRefractionFeature.h"

#include "engine/scene/Scene.h"

void CustomRefractionFeature::Create() {
  using Range = Engine::RenderQueueRange;
  // The filter is copied into the pass, so a later change to it needs another Create.
  const FilterSettings& filter = setting.filterSettings;
  const bool isTransparent = filter.renderQueueType == RenderQueueType::Transparent;
  m_pass.event = setting.passEvent;
  m_pass.name = setting.RenderFeatherName;
  m_pass.objects = {.shaderTags = filter.PassNames,
                    .queues = isTransparent ? Range::Transparent() : Range::Opaque(),
                    .layerMask = filter.LayerMask,
                    .order = isTransparent ? Engine::DrawOrder::Transparent : Engine::DrawOrder::Opaque,
                    .overrideMaterial = setting.mymat};
}

void CustomRefractionFeature::AddPasses(Engine::PassQueue& queue, const Engine::RenderingData& data) {
  // The shift comes before the &. Mask 5 is binary 101, so a camera on layer 2 gets the pass and
  // one on layer 1 doesn't.
  if (!setting.mymat || !(setting.cameraLayerMask >> data.camera.GetNode().Layer() & 1)) return;
  m_pass.passSource = queue.CameraColour();
  queue.Enqueue(m_pass);
}

void CustomRefractionFeature::CustomRenderPass::SetUpCamera(Engine::CommandBuffer&, const Engine::RenderingData& data) {
  Engine::RenderTextureSize size = data.targetSize;
  // The texture only takes a copy of the colour, so it needs no depth.
  size.depthBits = 0;
  Engine::RenderTexture::Allocate(refractionRT, size, "_RefractionTex");
}

void CustomRefractionFeature::CustomRenderPass::Execute(Engine::RenderContext& context, const Engine::RenderingData&) {
  if (!objects.overrideMaterial) return;
  Engine::CommandBuffer buffer(name);
  buffer.BeginScope(name);
  buffer.Copy(passSource, refractionRT);
  buffer.SetGlobalTexture("_RefrationTex", refractionRT);
  // The copy must be issued before Draw, whose objects read it. Clear then keeps it from running
  // again with EndScope.
  context.Execute(buffer);
  buffer.Clear();
  context.Draw(objects);
  buffer.EndScope(name);
  context.Execute(buffer);
}

void CustomRefractionFeature::CustomRenderPass::CleanUpCamera(Engine::CommandBuffer&) {
  Engine::DestroyNow(refractionRT);
}
