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
  // Sets `openPlanarShadow` and the state for weak devices by the device's level.
  void SetDeviceQuality() {
    DeviceManager::PerformanceSettings();
    openPlanarShadow = DeviceManager::IsHighLevel();
  }
  // Only kept as `openPlanarShadow`, for the scripts.
  void SetPlannerShadow(bool flag) { openPlanarShadow = flag; }
  // Whether things swing: switches the keyword "_SWING_DISABLE", which none of the shipped shaders has.
  void SetSwingState(bool flag) { SetKeyword("_SWING_DISABLE", !flag); }
  // Whether shadows swing: switches the keyword "_SHADOW_SWING_DISABLE", which none of the shipped shaders has.
  void SetShadowSwingState(bool flag) { SetKeyword("_SHADOW_SWING_DISABLE", !flag); }
  // Whether to draw for weak devices: switches the keyword "_LOWDEVICE_ON", which none of the shipped shaders has.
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
