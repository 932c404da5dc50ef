#pragma once

#include <string>

#include "engine/values/PluggedIn.h"

// The device's advertising identifier; empty when the player or the device has none.
class DeviceIdentity : public Engine::PluggedIn<DeviceIdentity> {
 public:
  virtual ~DeviceIdentity() = default;
  virtual std::string GetIdfa() { return {}; }
};
