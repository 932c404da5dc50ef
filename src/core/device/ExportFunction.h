#pragma once

#include <cstdint>
#include <string>

#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// Calls into native platform code. On the systems for which this build is made most of it has nothing to do.
class ExportFunction {
 public:
  static std::string GetUniqDeviceId() { return {}; }
  static void SetUniqDeviceId(const std::string&) {}
  static bool HasUniqDeviceId() { return false; }
  static std::string GetIdfa() { return {}; }
  static void CleanCacheIdfa() {}
  static std::string AdvertiseId();
  static float GetOSVersion() { return 0; }
  static void SafeExit();  // ends the program after this frame
  // Nothing is sent; the callback is only stored.
  static void SkAdUpdateConversionValue(int32_t, Engine::Callback<void(int32_t)> callback) {
    _skAdUpdateConversionValueCallback = std::move(callback);
  }
  static void OpenUrl(const std::string&) {}

  static inline Engine::Callback<void(int32_t)> _skAdUpdateConversionValueCallback;

  static void Describe(Engine::TypeInfo<ExportFunction>& type);
};
