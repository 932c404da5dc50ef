/*
 * Copies the feature's current fields into its single pass before queueing it, so changes count
 * from the next call.
 */
#include "engine/render/DrawFeature.h"

namespace Engine {

void DrawFeature::AddPasses(PassQueue& queue, const RenderingData&) {
  if (!material) return;
  m_pass.event = event;
  m_pass.settings.shaderTags = shaderTags;
  m_pass.settings.layerMask = layerMask;
  m_pass.settings.overrideMaterial = material;
  queue.Enqueue(m_pass);
}

}  // namespace Engine
