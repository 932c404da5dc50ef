#pragma once

#include <cstdint>
#include <string>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

enum class TextureSizes : int32_t { None, Restricted, Full };  // support for sizes that are not a power of two
enum class TextureCopy : int32_t {
  None = 0,
  Basic = 1,
  Copy3D = 2,
  DifferentTypes = 4,
  TextureToRT = 8,
  RTToTexture = 16,
};
// Whether the battery is being charged. None: there is no battery, or the device doesn't say.
enum class BatteryStatus : int32_t { None, Charging, Discharging, NotCharging, Full };

// What the game runs on. The program's start fills it in; tests replace it.
struct Device {
  // The maker's name of the device.
  std::string model;
  // A text that tells this device from all others.
  std::string uniqueId;
  // The name and version of the operating system.
  std::string operatingSystem;
  // The level of Android's interfaces that the game believes to have.
  int32_t androidSdkLevel = 30;
  // The name of the processor.
  std::string processor;
  int32_t processorFrequency = 0;  // MHz
  // How many things it can do at once.
  int32_t processorCount = 1;
  int32_t memorySize = 0;  // MB
  int32_t pointerSize = sizeof(void*);

  // The name of the graphics card; "" when nothing is drawn.
  std::string graphicsName;
  // The interface through which the game draws, such as "OpenGLES3"; "" when nothing is drawn.
  std::string graphicsApi;
  // The version of that interface as its driver names it; "" when nothing is drawn.
  std::string graphicsVersion;
  int32_t graphicsMemorySize = 0;  // MB: the card's own memory, or what it may use of the computer's when that is more
  bool supportsInstancing = false;
  bool supportsComputeShaders = false;
  bool removesHiddenSurfaces = false;
  bool supportsSparseTextures = false;
  bool supportsAstc4x4 = false;
  bool supportsEtc2Rgba8 = false;
  TextureSizes otherTextureSizes = TextureSizes::None;
  TextureCopy textureCopy = TextureCopy::None;  // a sum of flags

  float batteryLevel = 1;  // 0 to 1; 1 without a battery
  // Whether the battery is being charged.
  BatteryStatus batteryStatus = BatteryStatus::None;
  int32_t qualityLevel = 2;  // 0 for the highest level of assets, 2 for the lowest

  static Device current;
  static void Describe(TypeInfo<Device>& type);
};

// Bytes of memory that the program uses now.
struct MemoryUse {
  int64_t heapUsed = 0;
  int64_t heapSize = 0;
  int64_t allocated = 0;
  int64_t reserved = 0;

  static MemoryUse Read();
  static void Describe(TypeInfo<MemoryUse>& type);
};

}  // namespace Engine
