#pragma once

#include "base/runtime/Singleton.h"
#include "core/device/DeviceManager.h"
#include "engine/render/PropertyValues.h"

namespace MavoGame {

// The switches of the scene's looks that depend on the device. The scripts create it.
class SceneQualityMgr : public ServerSingleton<SceneQualityMgr> {
 public:
  static inline Engine::Ref<Engine::PipelineSettings> URPAssets;  // for the scripts

  void Init() override { SetDeviceQuality(); }
  void SetDeviceQuality() {
    DeviceManager::PerformanceSettings();
    openPlanarShadow = DeviceManager::IsHighLevel();
  }
  void SetPlannerShadow(bool flag) { openPlanarShadow = flag; }
  void SetSwingState(bool flag) { SetKeyword("_SWING_DISABLE", !flag); }
  void SetShadowSwingState(bool flag) { SetKeyword("_SHADOW_SWING_DISABLE", !flag); }
  void SetLowState(bool flag) { SetKeyword("_LOWDEVICE_ON", flag); }

  static void Describe(Engine::TypeInfo<SceneQualityMgr>& type);

  bool openPlanarShadow = true;

 private:
  static void SetKeyword(const std::string& keyword, bool isOn) {
    Engine::Keywords& keywords = Engine::ShaderGlobals::Switches();
    isOn ? keywords.Enable(keyword) : keywords.Disable(keyword);
  }
};

}  // namespace MavoGame
