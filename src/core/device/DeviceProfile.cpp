/*
 * Sorts the device into low, medium or high, and answers separate questions about its memory and
 * textures. The three profile questions go through Ask, which runs one test for Android, based on
 * hardware figures, and another for Apple, based on the model number. On other systems all three
 * are false, so a caller cannot take "not low" to mean high.
 */
#include "core/device/DeviceProfile.h"

#include "core/device/DeviceTexts.h"
#include "engine/device/Application.h"
#include "engine/device/Device.h"

using Engine::Device;
using Engine::Platform;

namespace {

// The values that an Android device must exceed to have a profile.
struct Thresholds {
  int32_t frequency;
  int32_t memory;
  int32_t graphicsMemory;
};
// All three values must be exceeded, so the weakest one decides. A device with 2500 MHz, 2800 MB
// and 2048 MB of graphics memory passes kMedium but fails kHigh by its memory, and is medium.
constexpr Thresholds kHigh = {2200, 3000, 1023}, kMedium = {1500, 2000, 1023};

// The model numbers of a family: the last low one, the medium one, the first high one.
struct Models {
  int32_t low, medium, high;
};
constexpr Models kPhones = {8, 9, 10}, kTablets = {6, 7, 7};

bool Exceeds(const Thresholds& thresholds) {
  const Device& device = Device::current;
  return device.processorFrequency > thresholds.frequency && device.memorySize > thresholds.memory &&
         device.graphicsMemorySize > thresholds.graphicsMemory;
}

// Runs the Android or the Apple test; false on every other system.
template <class Android, class Apple>
bool Ask(const Android& android, const Apple& apple) {
  if (Engine::Application::current.platform == Platform::Android) return android();
  if (Engine::Application::current.platform != Platform::Ios) return false;
  int32_t family = 0, number = 0;
  // iPods, which are family 3, and models whose number cannot be read get no table. The tests
  // receive null for them and count them as low.
  const bool isKnown = GetiOSDeviceType(family, number) && family <= 2;
  return apple(isKnown ? family == 1 ? &kPhones : &kTablets : nullptr, number);
}

}  // namespace

bool IsLowProfileDevice() {
  // The exact opposite of the medium limits. As no high limit lies below its medium one, a device
  // that passes kHigh is never low.
  return Ask([] { return !Exceeds(kMedium); },
             [](const Models* models, int32_t number) { return !models || number <= models->low; });
}

bool IsMediumProfileDevice() {
  return Ask([] { return Exceeds(kMedium) && !Exceeds(kHigh); },
             [](const Models* models, int32_t number) { return models && number == models->medium; });
}

bool IsHighProfileDevice() {
  return Ask([] { return Exceeds(kHigh); },
             [](const Models* models, int32_t number) { return models && number >= models->high; });
}

bool DeviceLowMemSize() {
  return Device::current.memorySize <= 1024;
}
bool IsLowMemSizeDevice() {
  return Device::current.memorySize <= 2048;
}
bool IsMidMemSizeDevice() {
  // Defined by the other two, so that exactly one of the three holds for any size.
  return !IsLowMemSizeDevice() && !IsHighMemSizeDevice();
}
bool IsHighMemSizeDevice() {
  return Device::current.memorySize > 3072;
}

bool CheckAdCacheCount(int32_t iosLimit, int32_t androidLimit) {
  const int32_t memory = Device::current.memorySize;
  // Ask serves only to choose the limit here; the model plays no part. A size equal to the limit
  // counts as low, and on other systems the answer is false.
  return Ask([=] { return memory <= androidLimit; }, [=](const Models*, int32_t) { return memory <= iosLimit; });
}

bool TextureSupportCompress() {
  return Device::current.supportsEtc2Rgba8;
}
