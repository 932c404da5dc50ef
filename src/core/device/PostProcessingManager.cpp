#include "core/device/PostProcessingManager.h"

#include <algorithm>
#include <utility>

void PostProcessingManager::Init() {
  OpenKawaseGrab = false;
  OpenRadialGrab = false;
}

bool PostProcessingManager::CameraNeedGrab(Engine::Component* camera) {
  return camera &&
         std::ranges::find(NeedKawaseCameras, camera, &Engine::Ref<Engine::Component>::Get) != NeedKawaseCameras.end();
}

void PostProcessingManager::StartGrabKawasePic(const std::vector<Engine::Ref<Engine::Component>>& cameras,
                                               int32_t index, Finished callback) {
  std::exchange(FinishCallback, {})(KawaseCountIndex, false);
  NeedKawaseCameras.insert(NeedKawaseCameras.end(), cameras.begin(), cameras.end());
  FinishCallback = std::move(callback);
  KawaseCountIndex = index;
  OpenKawaseGrab = true;
}

void PostProcessingManager::FinishGrabKawasePic() {
  OpenKawaseGrab = false;
  // Who hears it may ask for the next picture.
  NeedKawaseCameras.clear();
  std::exchange(FinishCallback, {})(KawaseCountIndex, true);
}

void PostProcessingManager::StopGrabKawasePic(int32_t index) {
  if (index != KawaseCountIndex) return;
  FinishCallback = {};
  OpenKawaseGrab = false;
  NeedKawaseCameras.clear();
}

void PostProcessingManager::StartCacheKawasePic(const std::string& viewName) {
  NeedCache = true;
  ViewName = viewName;
}
