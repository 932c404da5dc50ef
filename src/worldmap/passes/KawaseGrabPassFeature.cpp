/*
 * Takes a blurred snapshot of a camera's picture and publishes it as a global texture. SetUpPasses
 * stores the camera's colour target in the pass and AddPasses queues that pass, both under the
 * same test, so Execute finds a source. SetUpCamera allocates the textures at a quarter of the
 * target's sides, Execute blurs back and forth between two of them and ends in a third, and
 * CleanUpCamera drops the two.
 */
#include "worldmap/passes/KawaseGrabPassFeature.h"

#include <utility>

#include "core/device/PostProcessingManager.h"
#include "engine/device/Guarded.h"
#include "engine/scene/Scene.h"
#include "worldmap/passes/QuarterSize.h"

using Engine::RenderTexture;

namespace {

bool IsGrabWanted(Engine::Camera& camera) {
  return camera.kind == Engine::CameraKind::Game && PostProcessingManager::OpenKawaseGrab &&
         PostProcessingManager::CameraNeedGrab(&camera);
}

}  // namespace

void KawaseGrabPass::Configure(const KawaseGrabPassSetting& setting) {
  m_setting = setting;
  event = setting.Event;
}

void KawaseGrabPass::SetUpCamera(Engine::CommandBuffer& buffer, const Engine::RenderingData& data) {
  const Engine::RenderTextureSize size = WorldMap::QuarterSize(data.targetSize.width, data.targetSize.height);
  RenderTexture::Allocate(m_TmpRT1, size, "tmpBlurRT1");
  RenderTexture::Allocate(m_TmpRT2, size, "tmpBlurRT2");
  RenderTexture::Allocate(m_FinalRT, size, "_FinalGrabTexture");
  buffer.SetTarget(m_TmpRT1);
  buffer.SetTarget(m_TmpRT2);
}

void KawaseGrabPass::Execute(Engine::RenderContext& context, const Engine::RenderingData&) {
  // The switch is read again because it may have been turned off after this pass was queued.
  if (!PostProcessingManager::OpenKawaseGrab) return;
  Engine::Material* blur = m_setting.blurMaterial;
  Engine::CommandBuffer buffer("KawaseGrab Pass");
  buffer.BeginScope(buffer.Name());
  buffer.Copy(m_source, m_TmpRT1, blur);  // with the offset that the last grab left
  // With blurPasses 4 and blueoffset 0.1 the loop runs for i = 1 and 2, with offsets 1.1 and 2.1,
  // and the copy after it uses 3.1. With 1 the loop is skipped and the last offset is 0.1.
  for (int32_t i = 1; i + 1 < m_setting.blurPasses; ++i) {
    buffer.SetGlobalFloat("_offset", m_setting.blueoffset + static_cast<float>(i));
    buffer.Copy(m_TmpRT1, m_TmpRT2, blur);
    // Swapping the references keeps the newest result in m_TmpRT1, where the next copy reads, and
    // no copy reads the texture it writes.
    std::swap(m_TmpRT1, m_TmpRT2);
  }
  buffer.SetGlobalFloat("_offset", m_setting.blueoffset + static_cast<float>(m_setting.blurPasses - 1));
  buffer.Copy(m_TmpRT1, m_FinalRT, blur);
  buffer.SetGlobalTexture(m_GrabPassName, m_FinalRT);
  buffer.EndScope(buffer.Name());
  context.Execute(buffer);
  // An error in the script's callback must not cost the rest of the camera's picture.
  Engine::Guarded(PostProcessingManager::FinishGrabKawasePic);
}

void KawaseGrabPass::CleanUpCamera(Engine::CommandBuffer&) {
  Engine::DestroyNow(m_TmpRT1);
  Engine::DestroyNow(m_TmpRT2);
}

void KawaseGrabPass::ReleaseTextures() {
  for (const auto& texture : {m_TmpRT1, m_TmpRT2, m_FinalRT}) Engine::DestroyNow(texture);
}

void KawaseGrabPassFeature::SetUpPasses(Engine::PassQueue& queue, const Engine::RenderingData& data) {
  if (IsGrabWanted(data.camera)) m_pass.SetUp(queue.CameraColour());
}

void KawaseGrabPassFeature::AddPasses(Engine::PassQueue& queue, const Engine::RenderingData& data) {
  if (IsGrabWanted(data.camera)) queue.Enqueue(m_pass);
}
