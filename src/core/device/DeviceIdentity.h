#pragma once

#include <string>

#include "base/runtime/PluggedIn.h"

// The device's advertising identifier; empty when the player or the device has none.
class DeviceIdentity : public PluggedIn<DeviceIdentity> {
 public:
  virtual ~DeviceIdentity() = default;
  virtual std::string GetIdfa() { return {}; }
};
