#pragma once

#include <optional>
#include <string>

#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

// Starts the social network's library and sends it app events. Events before its start has ended are dropped.
class StatFacebook {
 public:
  // Starts the library. Scripts do that by MVUtil.InitSdk.
  static void Init();
  // Runs at once when the library is initialised, else when Init has ended.
  static void SetFBLoginCallback(Engine::Callback<void()> callback);
  // The game's id with the service.
  static std::string GetFacebookAppId();
  // The game's public token with the service.
  static std::string GetFacebookClientToken();

  // Logs an event, with a number that is added up.
  static void LogEvent(const std::string& name, std::optional<float> valueToSum = {});
  // Logs that the player has paid so much, in the currency of that code.
  static void LogPurchase(float logPurchase, const std::string& currency, const Engine::Table& param);

  static void Describe(Engine::TypeInfo<StatFacebook>& type);
};
