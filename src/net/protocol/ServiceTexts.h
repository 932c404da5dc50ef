#pragma once

#include <optional>
#include <string>

#include "engine/values/PluggedIn.h"

// What the phone's services know of the player, for the servers. Each may be missing.
class ServiceTexts : public Engine::PluggedIn<ServiceTexts> {
 public:
  virtual ~ServiceTexts() = default;
  virtual std::optional<std::string> GetCountryCode() { return {}; }
  virtual std::optional<std::string> GetAdjustDid() { return {}; }   // the attribution service's name for the device
  virtual std::optional<std::string> GetFirebaseId() { return {}; }  // the analytics service's
};
