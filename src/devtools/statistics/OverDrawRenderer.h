#pragma once

#include "engine/render/Material.h"
#include "engine/render/RenderPass.h"
#include "engine/values/TypeInfoFwd.h"

// Draws the renderers of one range of queues with one material, and the windows with the transparent ones. The scene
// view keeps their own materials.
class OverDrawRenderPass final : public Engine::RenderPass {
 public:
  OverDrawRenderPass(Engine::DrawOrder order, Engine::RenderQueueRange queues);

  void Execute(Engine::RenderContext& context, const Engine::RenderingData& data) override;

  Engine::Ref<Engine::Material> m_OverDrawMaterial;

 private:
  Engine::DrawSettings m_settings;
};

// Shows how often each pixel is drawn: in place of the usual picture, everything is drawn with two faint materials that
// add up where things overlap. A pipeline file names it instead of PipelineRenderer ("DevTools/Overdraw").
class OverDrawRenderer final : public Engine::PipelineRenderer {
 public:
  static void Describe(Engine::TypeInfo<OverDrawRenderer>& type);

  Engine::Ref<Engine::Material> overDrawQuad;  // for opaque things
  Engine::Ref<Engine::Material> overDrawTransparent;

  void SetUp(Engine::PassQueue& queue, const Engine::RenderingData& data) override;

 private:
  OverDrawRenderPass m_OverDrawRenderQuadPass{Engine::DrawOrder::Opaque, Engine::RenderQueueRange::Opaque()};
  OverDrawRenderPass m_OverDrawRenderTransparentPass{Engine::DrawOrder::Transparent,
                                                     Engine::RenderQueueRange::Transparent()};
};
