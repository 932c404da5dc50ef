#include "engine/device/module.h"

#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

void Clock::Describe(TypeInfo<Clock>& type) {
  type.Property<&Clock::FrameNumber>("frameNumber")
      .Property<&Clock::Time>("time")
      .Property<&Clock::Delta>("delta")
      .Property<&Clock::UnscaledTime>("unscaledTime")
      .Property<&Clock::UnscaledDelta>("unscaledDelta")
      .Property<&Clock::FixedTime>("fixedTime")
      .Property<&Clock::FixedStep, &Clock::SetFixedStep>("fixedStep")
      .Property<&Clock::TimeSinceSceneLoaded>("timeSinceSceneLoaded")
      .Property<&Clock::RealTime>("realTime")
      .Property<&Clock::TimeScale, &Clock::SetTimeScale>("timeScale")
      .Property<&Clock::TargetFrameRate, &Clock::SetTargetFrameRate>("targetFrameRate")
      .Property<&Clock::UtcMilliseconds>("utcMilliseconds")
      .Method<&Clock::UtcOffsetSeconds>("UtcOffsetSeconds");
}

void Log::Describe(TypeInfo<Log>& type) {
  type.Method<&Log::Info>("Info")
      .Method<&Log::Warning>("Warning")
      .Method<&Log::Error>("Error")
      .Method<&Log::SetEnabled>("SetEnabled");
}

void Touch::Describe(TypeInfo<Touch>& type) {
  type.Field<&Touch::id>("id")
      .Field<&Touch::phase>("phase")
      .Field<&Touch::position>("position")
      .Field<&Touch::tapCount>("tapCount");
}

void Input::Describe(TypeInfo<Input>& type) {
  type.Method<&Input::IsHeld>("IsHeld")
      .Method<&Input::WentDown>("WentDown")
      .Method<&Input::WentUp>("WentUp")
      .Method<&Input::IsButtonHeld>("IsButtonHeld")
      .Method<&Input::ButtonWentDown>("ButtonWentDown")
      .Method<&Input::ButtonWentUp>("ButtonWentUp")
      .Method<&Input::Axis>("Axis")
      .Property<&Input::MousePosition>("mousePosition")
      .Property<&Input::Touches>("touches");
}

void Screen::Describe(TypeInfo<Screen>& type) {
  type.Field<&Screen::current.width>("width")
      .Field<&Screen::current.height>("height")
      .Field<&Screen::current.safeArea>("safeArea")
      .Field<&Screen::current.orientation>("orientation")
      .Field<&Screen::current.canTurnToPortrait>("canTurnToPortrait")
      .Field<&Screen::current.canTurnToPortraitUpsideDown>("canTurnToPortraitUpsideDown")
      .Field<&Screen::current.canTurnToLandscapeLeft>("canTurnToLandscapeLeft")
      .Field<&Screen::current.canTurnToLandscapeRight>("canTurnToLandscapeRight")
      .Field<&Screen::current.refreshRate>("refreshRate")
      .Field<&Screen::current.sleepTimeout>("sleepTimeout");
}

void Application::Describe(TypeInfo<Application>& type) {
  type.Field<&Application::current.version>("version")
      .Field<&Application::current.packageId>("packageId")
      .Field<&Application::current.engineVersion>("engineVersion")
      .Field<&Application::current.platform>("platform")
      .Field<&Application::current.isEditor>("isEditor")
      .Field<&Application::current.isPlaying>("isPlaying")
      .Field<&Application::current.dataPath>("dataPath")
      .Field<&Application::current.streamingAssetsPath>("streamingAssetsPath")
      .Field<&Application::current.persistentDataPath>("persistentDataPath")
      .Field<&Application::current.systemLanguage>("systemLanguage")
      .Field<&Application::current.reachability>("reachability")
      .Field<&Application::current.clipboard>("clipboard")
      .Method<&Application::Quit>("Quit")
      .Method<&Application::OpenUrl>("OpenUrl");
}

void Device::Describe(TypeInfo<Device>& type) {
  type.Field<&Device::current.model>("model")
      .Field<&Device::current.uniqueId>("uniqueId")
      .Field<&Device::current.operatingSystem>("operatingSystem")
      .Field<&Device::current.androidSdkLevel>("androidSdkLevel")
      .Field<&Device::current.processor>("processor")
      .Field<&Device::current.processorFrequency>("processorFrequency")
      .Field<&Device::current.processorCount>("processorCount")
      .Field<&Device::current.memorySize>("memorySize")
      .Field<&Device::current.graphicsName>("graphicsName")
      .Field<&Device::current.graphicsApi>("graphicsApi")
      .Field<&Device::current.graphicsVersion>("graphicsVersion")
      .Field<&Device::current.graphicsMemorySize>("graphicsMemorySize")
      .Field<&Device::current.batteryLevel>("batteryLevel")
      .Field<&Device::current.batteryStatus>("batteryStatus")
      .Field<&Device::current.qualityLevel>("qualityLevel");
}

void MemoryUse::Describe(TypeInfo<MemoryUse>& type) {
  type.Field<&MemoryUse::heapUsed>("heapUsed")
      .Field<&MemoryUse::heapSize>("heapSize")
      .Field<&MemoryUse::allocated>("allocated")
      .Field<&MemoryUse::reserved>("reserved")
      .Method<&MemoryUse::Read>("Read");
}

void Preferences::Describe(TypeInfo<Preferences>& type) {
  type.Method<&Preferences::Has>("Has")
      .Method<&Preferences::GetInt>("GetInt")
      .Defaults(0)
      .Method<&Preferences::GetFloat>("GetFloat")
      .Defaults(0)
      .Method<&Preferences::GetText>("GetText")
      .Defaults("")
      .Method<&Preferences::SetInt>("SetInt")
      .Method<&Preferences::SetFloat>("SetFloat")
      .Method<&Preferences::SetText>("SetText")
      .Method<&Preferences::Delete>("Delete");
}

void DescribeDevice(ClassRegistry& registry) {
  registry.Add<Clock>();
  registry.Add<Log>();
  registry.Add<Touch>();
  registry.Add<Input>();
  registry.Add<Screen>();
  registry.Add<Application>();
  registry.Add<Device>();
  registry.Add<MemoryUse>();
  registry.Add<Preferences>();

  registry.Add<Key>();
  registry.Add<TouchPhase>();
  registry.Add<ScreenOrientation>();
  registry.Add<Platform>();
  registry.Add<Reachability>();
  registry.Add<SystemLanguage>();
  registry.Add<BatteryStatus>();
}

}  // namespace Engine
