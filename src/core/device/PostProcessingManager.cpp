/*
 * Keeps the state of the screen effects in static fields that scripts set and render passes read.
 * Init must run first: it finds the pipeline settings and the x-ray feature, and until then the
 * setters that need them do nothing. A blurred screenshot goes through StartGrabKawasePic,
 * CameraNeedGrab for the passes and FinishGrabKawasePic, with one callback and one number at a
 * time.
 */
#include "core/device/PostProcessingManager.h"

#include <algorithm>
#include <utility>

#include "core/device/DeviceManager.h"
#include "engine/render/Camera.h"

void PostProcessingManager::Init() {
  OpenKawaseGrab = false;
  OpenRadialGrab = false;
  universalRenderPipelineAsset = dynamic_cast<Engine::PipelineSettings*>(Engine::RenderPipeline::Current());
  if (!universalRenderPipelineAsset || universalRenderPipelineAsset->renderers.empty()) return;
  const Engine::PipelineRenderer* renderer = universalRenderPipelineAsset->renderers[0];
  if (!renderer) return;
  // Each match is switched off, so x-ray stays off until SetXRay is called; the last match is the
  // one kept.
  for (const Engine::Ref<Engine::RenderFeature>& feature : renderer->features) {
    if (!feature || feature->Name() != "RenderXray") continue;
    feature->isActive = false;
    m_RenderXray = feature;
  }
}

// The level is read only at the call, so after a change of level this has to be called again.
void PostProcessingManager::SetXRay(bool isOn) {
  if (m_RenderXray) m_RenderXray->isActive = isOn && DeviceManager::IsHighLevel();
}

void PostProcessingManager::SetOpaqueTexture(bool isOn) {
  if (!universalRenderPipelineAsset) return;
  universalRenderPipelineAsset->hasOpaqueTexture = isOn && DeviceManager::IsHighLevel();
}

void PostProcessingManager::SetMainLightMode(int32_t mode) {
  if (!universalRenderPipelineAsset) return;
  universalRenderPipelineAsset->mainLightMode = static_cast<Engine::MainLightMode>(mode);
}

bool PostProcessingManager::CameraNeedGrab(Engine::Camera* camera) {
  // A null camera is refused before the search, so it can't match an empty reference in the list.
  return camera &&
         std::ranges::find(NeedKawaseCameras, camera, &Engine::Ref<Engine::Camera>::Get) != NeedKawaseCameras.end();
}

void PostProcessingManager::StartGrabKawasePic(const std::vector<Engine::Ref<Engine::Camera>>& cameras, int32_t index,
                                               Finished callback) {
  // The old callback still gets its old number, because the index is replaced further down: with 7
  // waiting and 8 coming in, it is called with 7 and false.
  std::exchange(FinishCallback, {})(KawaseCountIndex, false);
  NeedKawaseCameras.insert(NeedKawaseCameras.end(), cameras.begin(), cameras.end());
  FinishCallback = std::move(callback);
  KawaseCountIndex = index;
  OpenKawaseGrab = true;
}

void PostProcessingManager::FinishGrabKawasePic() {
  OpenKawaseGrab = false;
  // Cleared first, because the callback may request the next screenshot.
  NeedKawaseCameras.clear();
  // The field is emptied before the call. Otherwise a callback that starts a new request would be
  // called again as unfinished.
  std::exchange(FinishCallback, {})(KawaseCountIndex, true);
}

void PostProcessingManager::StopGrabKawasePic(int32_t index) {
  // A late cancel of 7 leaves the newer request 8 alone. A cancelled callback is dropped without a
  // call.
  if (index != KawaseCountIndex) return;
  FinishCallback = {};
  OpenKawaseGrab = false;
  NeedKawaseCameras.clear();
}

void PostProcessingManager::StartCacheKawasePic(const std::string& viewName) {
  NeedCache = true;
  ViewName = viewName;
}
