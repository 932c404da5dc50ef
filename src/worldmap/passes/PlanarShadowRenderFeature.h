#pragma once

#include <cstdint>

#include "engine/render/RenderPass.h"

// Draws the shader pass "ShadowPlanr" of all that a camera sees, while PostProcessingManager::OpenPlannrShadow is on.
// An editor's preview shows the shadows regardless.
class PlanarShadowRenderFeature final : public Engine::RenderFeature {
 public:
  static void Describe(Engine::TypeInfo<PlanarShadowRenderFeature>& type);

  int32_t renderPass = Engine::RenderPass::kBeforeTransparents;

  void Create() override { m_pass.event = renderPass; }
  // Every kind of camera gets it.
  void AddPasses(Engine::PassQueue& queue, const Engine::RenderingData&) override { queue.Enqueue(m_pass); }

 private:
  struct PlanarShadowRenderPass final : Engine::RenderPass {
    void Execute(Engine::RenderContext& context, const Engine::RenderingData& data) override;
  };
  PlanarShadowRenderPass m_pass;
};
