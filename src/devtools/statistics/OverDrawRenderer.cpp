/*
 * Draws the opaque queues and then the transparent ones, each with a material of its own. SetUp
 * hands the passes their materials and queues them; Execute then draws one pass's range inside a
 * named scope.
 */
#include "devtools/statistics/OverDrawRenderer.h"

#include "engine/render/Camera.h"
#include "engine/render/CommandBuffer.h"

OverDrawRenderPass::OverDrawRenderPass(Engine::DrawOrder order, Engine::RenderQueueRange queues) {
  m_settings.shaderTags = {"SRPDefaultUnlit", "LightweightForward", "UniversalForward"};
  m_settings.order = order;
  m_settings.queues = queues;
  // Only a range that reaches beyond the last opaque queue takes the canvases along.
  m_settings.withCanvases = queues.to > Engine::RenderQueueRange::kLastOpaque;
}

void OverDrawRenderPass::Execute(Engine::RenderContext& context, const Engine::RenderingData& data) {
  constexpr std::string_view kScope = "Name";
  m_settings.overrideMaterial = data.camera.kind == Engine::CameraKind::SceneView ? nullptr : m_OverDrawMaterial.Get();
  Engine::CommandBuffer buffer(kScope);
  buffer.BeginScope(kScope);
  context.Execute(buffer);
  // The scope's beginning has been submitted by now; left in the buffer, it would be submitted
  // again with the end.
  buffer.Clear();
  context.Draw(m_settings);
  buffer.EndScope(kScope);
  context.Execute(buffer);
}

void OverDrawRenderer::SetUp(Engine::PassQueue& queue, const Engine::RenderingData&) {
  m_OverDrawRenderQuadPass.m_OverDrawMaterial = overDrawQuad;
  m_OverDrawRenderTransparentPass.m_OverDrawMaterial = overDrawTransparent;
  queue.drawsScene = false;
  queue.Enqueue(m_OverDrawRenderQuadPass);
  queue.Enqueue(m_OverDrawRenderTransparentPass);
}
