/*
 * Draws what carries the shadow shader tag, inside a named scope of the command stream.
 */
#include "worldmap/passes/PlanarShadowRenderFeature.h"

#include "core/device/PostProcessingManager.h"
#include "engine/device/Application.h"

void PlanarShadowRenderFeature::PlanarShadowRenderPass::Execute(Engine::RenderContext& context,
                                                                const Engine::RenderingData&) {
  Engine::CommandBuffer buffer("ShadowPlanr");
  buffer.BeginScope(buffer.Name());
  // The scope's start is submitted first because Draw goes straight to the context. Clear then
  // keeps the start from being submitted twice.
  context.Execute(buffer);
  buffer.Clear();
  if (!Engine::Application::current.isPlaying || PostProcessingManager::OpenPlannrShadow) {
    Engine::DrawSettings casters;
    casters.shaderTags = {"ShadowPlanr"};
    context.Draw(casters);
  }
  buffer.EndScope(buffer.Name());
  context.Execute(buffer);
}
