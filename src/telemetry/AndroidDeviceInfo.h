#pragma once

#include <cstdint>

#include "base/runtime/PluggedIn.h"

// What only the phone's system can tell of the running program. Whoever bridges to it plugs it in; without it all is 0.
class AndroidDeviceInfo : public PluggedIn<AndroidDeviceInfo> {
 public:
  virtual ~AndroidDeviceInfo() = default;
  virtual void RegisterTempEvent() {}     // begins to follow the temperature
  virtual void StartGetPssThread() {}     // and the memory
  virtual int32_t GetPSS() { return 0; }  // in kilobytes
  virtual float GetCPUTemp() { return 0; }
  // Bytes since the device started; they only grow.
  virtual int64_t GetRxBytes() { return 0; }
  virtual int64_t GetTxBytes() { return 0; }
};
