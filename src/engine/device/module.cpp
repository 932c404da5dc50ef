/*
 * Tells the type system which members of the device classes can be reached by name, and under
 * which names. Each Describe fills the TypeInfo of its own class, and DescribeDevice adds the
 * classes to a registry together with the smaller types that belong to them. The strings are the
 * names that scripts use, so changing one breaks the scripts that mention it, even though the C++
 * code still compiles.
 */
#include "engine/device/module.h"

#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/values/Fields.h"

namespace Engine {

void Clock::Describe(TypeInfo<Clock>& type) {
  // A property with one function can only be read. The fixed step, the time scale and the target
  // frame rate name a setter as well, so these three can also be written.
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
  // No names are given here. The helper has only the member pointers to go by, so renaming a field
  // in C++ may rename it for scripts, too.
  DescribeFields<&Touch::id, &Touch::phase, &Touch::position, &Touch::tapCount>(type);
}

void Input::Describe(TypeInfo<Input>& type) {
  // The queries are methods, while the mouse position and the touches are properties, which are
  // read without arguments.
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
  // A field that is added to Screen stays out of this description until it is listed here.
  DescribeCurrent<&Screen::width, &Screen::height, &Screen::safeArea, &Screen::orientation, &Screen::canTurnToPortrait,
                  &Screen::canTurnToPortraitUpsideDown, &Screen::canTurnToLandscapeLeft,
                  &Screen::canTurnToLandscapeRight, &Screen::refreshRate, &Screen::sleepTimeout>(type);
}

// The folders are read-only: a script that moved them could have the program run a file of its own.
void Application::Describe(TypeInfo<Application>& type) {
  DescribeCurrent<&Application::version, &Application::packageId, &Application::engineVersion, &Application::platform,
                  &Application::isEditor, &Application::isPlaying, &Application::systemLanguage,
                  &Application::reachability>(type);
  // The folders are described one by one because ReadOnly applies to the field named just before
  // it, while DescribeCurrent takes a whole list at once.
  type.CurrentField<&Application::dataPath>("dataPath").ReadOnly();
  type.CurrentField<&Application::streamingAssetsPath>("streamingAssetsPath").ReadOnly();
  type.CurrentField<&Application::persistentDataPath>("persistentDataPath").ReadOnly();
  type.Method<&Application::Quit>("Quit").Method<&Application::OpenUrl>("OpenUrl");
}

void Device::Describe(TypeInfo<Device>& type) {
  // The list is the same on every platform: androidSdkLevel is described on the others, too, with
  // whatever value Device holds there.
  DescribeCurrent<&Device::model, &Device::uniqueId, &Device::operatingSystem, &Device::androidSdkLevel,
                  &Device::processor, &Device::processorFrequency, &Device::processorCount, &Device::memorySize,
                  &Device::graphicsName, &Device::graphicsApi, &Device::graphicsVersion, &Device::graphicsMemorySize,
                  &Device::batteryLevel, &Device::batteryStatus, &Device::qualityLevel>(type);
}

void MemoryUse::Describe(TypeInfo<MemoryUse>& type) {
  DescribeFields<&MemoryUse::heapUsed, &MemoryUse::heapSize, &MemoryUse::allocated, &MemoryUse::reserved>(type);
  type.Method<&MemoryUse::Read>("Read");
}

void Preferences::Describe(TypeInfo<Preferences>& type) {
  // Defaults belongs to the method named just before it, so each getter has its own: GetInt
  // without its last argument takes 0 for it, and GetText takes an empty text. The setters have no
  // defaults and need all their arguments.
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
  // A new device class needs both a Describe and a line here; without the line, this function
  // leaves it unknown to the registry.
  registry.Add<Clock>();
  registry.Add<Log>();
  registry.Add<Touch>();
  registry.Add<Input>();
  registry.Add<Screen>();
  registry.Add<Application>();
  registry.Add<Device>();
  registry.Add<MemoryUse>();
  registry.Add<Preferences>();

  // These are registered in the same way as the classes, though no Describe for them stands above.
  registry.Add<Key>();
  registry.Add<TouchPhase>();
  registry.Add<ScreenOrientation>();
  registry.Add<Platform>();
  registry.Add<Reachability>();
  registry.Add<SystemLanguage>();
  registry.Add<BatteryStatus>();
}

}  // namespace Engine
