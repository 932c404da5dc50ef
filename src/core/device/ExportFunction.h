#pragma once

#include <cstdint>
#include <string>

#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// Calls into native platform code. On the systems for which this build is made most of it has nothing to do.
class ExportFunction {
 public:
  // Always "".
  static std::string GetUniqDeviceId() { return {}; }
  // Has no effect.
  static void SetUniqDeviceId(const std::string&) {}
  // Always false.
  static bool HasUniqDeviceId() { return false; }
  // Always "".
  static std::string GetIdfa() { return {}; }
  // Has no effect.
  static void CleanCacheIdfa() {}
  // The advertising identifier, or the device's own when there is none. May be empty.
  static std::string AdvertiseId();
  // Always 0.
  static float GetOSVersion() { return 0; }
  static void SafeExit();  // ends the program after the next frame
  // Nothing is sent; the callback is only stored.
  static void SkAdUpdateConversionValue(int32_t, Engine::Callback<void(int32_t)> callback) {
    _skAdUpdateConversionValueCallback = std::move(callback);
  }
  // Has no effect. See Engine.Application.OpenUrl.
  static void OpenUrl(const std::string&) {}

  static inline Engine::Callback<void(int32_t)> _skAdUpdateConversionValueCallback;

  static void Describe(Engine::TypeInfo<ExportFunction>& type);
};
