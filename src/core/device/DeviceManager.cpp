/*
 * Holds the device's performance level and applies it to the shaders and to the cap on the render
 * resolution. SetDeviceLevel only reads the level from the settings, while ResetDeviceLevel sets
 * one and applies it at once. The cap needs the pipeline settings that Init looks up; until then
 * the calls that change it do nothing.
 */
#include "core/device/DeviceManager.h"

#include "core/device/DeviceTexts.h"
#include "core/device/LevelFollowers.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "engine/device/Clock.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "engine/render/PropertyValues.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

using Engine::Device;

namespace {

// Unknown levels count as high.
bool IsWeak() {
  return DeviceManager::IsLowLevel() || DeviceManager::IsMediumLevel();
}

}  // namespace

void DeviceManager::SetDeviceLevel() {
  const int32_t level = ConfigUtil::GetIntField(ConfigType::DeviceType);
  // A negative number means that no level is stored: -1 gives High, 1 gives Medium.
  Devicelevel = level < 0 ? High : static_cast<DeviceType>(level);
}

void DeviceManager::ResetDeviceLevel(int32_t level) {
  // Set first, because the shader keyword and the render scale below are chosen by it.
  Devicelevel = static_cast<DeviceType>(level);
  LevelFollowers::Current().InitResourceLevel();
  PerformanceSettings();
  DynamicSetRenderScale();
}

void DeviceManager::PerformanceSettings() {
  Engine::Keywords& keywords = Engine::ShaderGlobals::Switches();
  // Both cases are needed, since the level can change while the game runs and the keyword would
  // otherwise stay on.
  IsWeak() ? keywords.Enable("_LOWDEVICE_ON") : keywords.Disable("_LOWDEVICE_ON");
}

void DeviceManager::DynamicSetRenderScale() {
  if (!URPAssets) return;
  URPAssets->limitsSize = true;
  ResetRenderScale(IsWeak() ? 1280 : 1920, IsWeak() ? 720 : 1080);
}

void DeviceManager::ResetRenderScale(int32_t width, int32_t height) {
  // Only two sides below 1 are refused. With 0 and 720 the width becomes 0 and the height 720.
  if (!URPAssets || (width < 1 && height < 1)) return;
  URPAssets->maximumWidth = width;
  URPAssets->maximumHeight = height;
}

void DeviceManager::SetFakeDeviceLevel() {
  if (Const::IS_RELEASE) return;
  constexpr int32_t kAutomatic = -2;
  const int32_t forced = Const::DEVICE_TYPE_DEBUG;
  // A value of 0 to 2 is stored as the level, -2 goes back to automatic, and others such as -1
  // change nothing.
  if (forced >= Low && forced <= High) {
    // Newer than all rules by which the scripts would choose another.
    ConfigUtil::ModifyField(ConfigType::DeviceConfigVersion, INT32_MAX);
    ConfigUtil::ModifyField(ConfigType::DeviceType, forced);
  } else if (forced == kAutomatic) {
    // Version 0 undoes the INT32_MAX of a forced level. The debug value then returns to -1, in
    // memory and in the preferences, so this branch does not run again at the next start.
    ConfigUtil::ModifyField(ConfigType::DeviceConfigVersion, 0);
    Const::DEVICE_TYPE_DEBUG = -1;
    Engine::Preferences::SetInt("offline:device_type_debug_checkbox", -1);
  }
}

void DeviceManager::ResetFrameRate(int32_t framesPerSecond) {
  if (Const::IsSetFrameRateManually) return;
  Const::FrameRate = framesPerSecond;
  Engine::Clock::SetTargetFrameRate(framesPerSecond);
}

void DeviceManager::Init() {
  // The cast gives null for another kind of pipeline, which the functions above test for.
  URPAssets = dynamic_cast<Engine::PipelineSettings*>(Engine::RenderPipeline::Current());
  Engine::Log::Error("当前配置为" + Engine::NameOf(Devicelevel) + " 帧率：" +
                     Engine::ToText(Engine::Clock::TargetFrameRate()));
  Engine::Log::Error("是否支持拷贝纹理：" + GetTextureCopy());
}

std::string DeviceManager::GetGPU() {
  std::string name = Device::current.graphicsName;
  // "Adreno (TM) 640" becomes "Adreno640".
  for (const char* ballast : {"(TM)", "™", " "}) name = Engine::Replace(name, ballast, "");
  return name;
}

std::string DeviceManager::GetCPU() {
  // Without the leading colons this would call itself without end.
  return ::GetCPU();
}

int32_t DeviceManager::GetCPUFrequency() {
  return Device::current.processorFrequency;
}

int32_t DeviceManager::GetMemorySize() {
  return Device::current.memorySize;
}
