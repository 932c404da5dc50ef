#pragma once

#include <cstdint>
#include <string>

#include "engine/render/PipelineSettings.h"
#include "engine/values/TypeInfoFwd.h"

// The device's performance level: low, medium or high. Windows, maps and effects ask for it when they are made. The
// game never judges the device itself: the scripts do, with the facts below, and store the level in the settings.
// Without a stored one it is high.
class DeviceManager {
 public:
  // How strong the device is.
  enum DeviceType : int32_t { Low, Medium, High };

  // The level that holds now.
  static inline DeviceType Devicelevel = Low;
  // The pipeline settings that cap the render resolution. Null with another pipeline; then nothing is capped.
  static inline Engine::Ref<Engine::PipelineSettings> URPAssets;

  static bool IsLowLevel() { return Devicelevel == Low; }
  static bool IsMediumLevel() { return Devicelevel == Medium; }
  static bool IsHighLevel() { return Devicelevel == High; }
  // 0 is low, 1 is medium, 2 is high.
  static int32_t GetDeviceLevel() { return Devicelevel; }

  static void SetDeviceLevel();                 // from the settings
  static void ResetDeviceLevel(int32_t level);  // until the next start or reload; the settings stay
  // Stores the level that the debug menu forces, which holds from the next start on. Not in release builds.
  static void SetFakeDeviceLevel();
  static void PerformanceSettings();    // the shaders' keyword "_LOWDEVICE_ON" as the level asks
  static void DynamicSetRenderScale();  // caps the render resolution as the level asks
  // Replaces the cap that DynamicSetRenderScale has set, until that runs again. 0 leaves that side unlimited; with both
  // 0 the old cap stays.
  static void ResetRenderScale(int32_t width, int32_t height);
  static void ResetFrameRate(int32_t framesPerSecond);  // unless the debug menu has fixed it
  // The program calls it at the start.
  static void Init();

  // The name of the graphics card, without spaces.
  static std::string GetGPU();
  // The system's line about the processor; "null_cpu" in builds for players, or when there is none.
  static std::string GetCPU();
  static int32_t GetCPUFrequency();  // MHz
  static int32_t GetMemorySize();    // MB

  static void Describe(Engine::TypeInfo<DeviceManager>& type);
};
