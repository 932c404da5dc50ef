#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/phone/Service.h"

namespace Engine {

enum class DependencyStatus : int32_t { Available, Missing, Outdated, Updating, Disabled, Invalid, Refused, Failed };
// What a player may allow or refuse.
enum class AnalyticsConsent : int32_t { AdStorage, AnalyticsStorage, AdUserData, AdPersonalization };
// What a player has said to it.
enum class ConsentStatus : int32_t { Denied, Granted };

// A detail of a reported event.
struct AnalyticsParameter {
  std::string name{};
  Value value{};  // a string, a 64-bit integer or a double

  static void Describe(TypeInfo<AnalyticsParameter>& type);
};

// Logs what players do. Crash reports and push messages come from the same library: all three can be used when its
// check has succeeded.
struct Analytics : OutsideService<Analytics> {
  static constexpr const char* kLoginEvent = "login";

  ServiceOperation<void(const Callback<void(DependencyStatus)>&)> checkDependencies{"Analytics.checkDependencies"};
  ServiceOperation<std::string()> appId{"Analytics.appId"};
  ServiceOperation<void(const std::string& name, const std::vector<AnalyticsParameter>&)> logEvent{
      "Analytics.logEvent"};
  ServiceOperation<void(const Dictionary<AnalyticsConsent, ConsentStatus>&)> setConsent{"Analytics.setConsent"};
  ServiceOperation<void(const Callback<void(std::string)>& answer)> askInstanceId{"Analytics.askInstanceId"};
  ServiceOperation<void(const std::string& email)> measureEmail{"Analytics.measureEmail"};
};

}  // namespace Engine
