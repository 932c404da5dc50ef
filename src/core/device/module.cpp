/*
 * Lists, for the engine's type descriptions, what the device classes offer to scripts, and adds
 * these classes to a registry. Each Describe fills in the description of its own class, and
 * DescribeDevices names the classes to be added. Nothing here does device work; the entries only
 * point to functions and static fields that are defined with their classes.
 */
#include "core/module.h"
#include "core/device/CameraControl.h"
#include "core/device/DeviceManager.h"
#include "core/device/ExportFunction.h"
#include "core/device/GameUtil.h"
#include "core/device/PostProcessingManager.h"
#include "engine/render/Camera.h"
#include "engine/values/Curve.h"
#include "engine/values/Fields.h"

// The strings are the names that scripts use. They are separate from the C++ names, so renaming a
// function here leaves the scripts working, while changing a string breaks their calls.
void DeviceManager::Describe(Engine::TypeInfo<DeviceManager>& type) {
  Engine::DescribeFields<&DeviceManager::Devicelevel, &DeviceManager::URPAssets>(type);
  type.Method<&IsLowLevel>("IsLowLevel")
      .Method<&IsMediumLevel>("IsMediumLevel")
      .Method<&IsHighLevel>("IsHighLevel")
      .Method<&GetDeviceLevel>("GetDeviceLevel")
      .Method<&SetDeviceLevel>("SetDeviceLevel")
      .Method<&ResetDeviceLevel>("ResetDeviceLevel")
      .Method<&SetFakeDeviceLevel>("SetFakeDeviceLevel")
      .Method<&DynamicSetRenderScale>("DynamicSetRenderScale")
      .Method<&ResetRenderScale>("ResetRenderScale")
      .Method<&ResetFrameRate>("ResetFrameRate")
      .Method<&Init>("Init")
      .Method<&GetGPU>("GetGPU")
      .Method<&GetCPU>("GetCPU")
      .Method<&GetCPUFrequency>("GetCPUFrequency")
      .Method<&GetMemorySize>("GetMemorySize");
}

// A bare address such as &OpenUrl is clear only while the function has no overload; with a second
// one, the entry would have to say which is meant.
void ExportFunction::Describe(Engine::TypeInfo<ExportFunction>& type) {
  type.Method<&GetUniqDeviceId>("GetUniqDeviceId")
      .Method<&SetUniqDeviceId>("SetUniqDeviceId")
      .Method<&HasUniqDeviceId>("HasUniqDeviceId")
      .Method<&GetIdfa>("GetIdfa")
      .Method<&CleanCacheIdfa>("CleanCacheIdfa")
      .Method<&AdvertiseId>("AdvertiseId")
      .Method<&GetOSVersion>("GetOSVersion")
      .Method<&SafeExit>("SafeExit")
      .Method<&SkAdUpdateConversionValue>("SkAdUpdateConversionValue")
      .Method<&OpenUrl>("OpenUrl");
}

void GameUtil::Describe(Engine::TypeInfo<GameUtil>& type) {
  // A property is a pair of functions: reading it runs IsPlaying, and assigning to it runs
  // SetIsPlaying.
  type.Property<&IsPlaying, &SetIsPlaying>("IsPlaying");
}

void PostProcessingManager::Describe(Engine::TypeInfo<PostProcessingManager>& type) {
  using P = PostProcessingManager;
  // These are static fields, so their addresses are plain pointers, and scripts and render passes
  // share the same values.
  Engine::DescribeFields<&P::maxOverdraw, &P::universalRenderPipelineAsset, &P::m_RenderXray, &P::OpenKawaseGrab,
                         &P::NeedKawaseCameras, &P::KawaseCountIndex, &P::FinishCallback, &P::FinishCacheCallback,
                         &P::NeedCache, &P::ViewName, &P::OpenRadialGrab, &P::OpenPlannrShadow>(type);
  // SetOutLine and FinishCacheKawasePic do nothing, but they stay listed so that scripts which
  // call them still find them.
  type.Method<&Init>("Init")
      .Method<&SetXRay>("SetXRay")
      .Method<&SetOpaqueTexture>("SetOpaqueTexture")
      .Method<&SetOutLine>("SetOutLine")
      .Method<&SetMainLightMode>("SetMainLightMode")
      .Method<&CameraNeedGrab>("CameraNeedGrab")
      .Method<&StartGrabKawasePic>("StartGrabKawasePic")
      .Method<&FinishGrabKawasePic>("FinishGrabKawasePic")
      .Method<&StopGrabKawasePic>("StopGrabKawasePic")
      .Method<&StartCacheKawasePic>("StartCacheKawasePic")
      .Method<&FinishCacheKawasePic>("FinishCacheKawasePic");
}

void CameraControl::Describe(Engine::TypeInfo<CameraControl>& type) {
  Engine::DescribeFields<&CameraControl::curve>(type);
}

void DescribeDevices(Engine::ClassRegistry& registry) {
  registry.Add<DeviceManager>();
  // The nested type needs an entry of its own, because the description of DeviceManager doesn't
  // mention it.
  registry.Add<DeviceManager::DeviceType>();
  registry.Add<ExportFunction>();
  registry.Add<GameUtil>();
  registry.Add<PostProcessingManager>();
  registry.Add<CameraControl>();
}
