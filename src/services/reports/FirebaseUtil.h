#pragma once

#include <string>

#include "engine/phone/Analytics.h"

// The analytics service, and the check that it shares with crash reports and push messages. Init starts the check once
// in a run. Who needs its result earlier is kept until it is there: all who wait for the end of the check, but only the
// last one of those who want the push token, and the last consent.
class FirebaseUtil {
 public:
  using Consents = Engine::Dictionary<Engine::AnalyticsConsent, Engine::ConsentStatus>;

  static inline bool CanLogEvent = false;  // the scripts switch events on

  // Starts the analytics service. Scripts do that by MVUtil.InitSdk.
  static void Init();
  // Whether the service has started. Events are logged only when `CanLogEvent` is true, too.
  static bool IsAvailable();
  // Whether the service has started or failed to.
  static bool IsInitFinished();
  static std::string GetFirebaseId();     // empty until the service has told it
  static std::string GetFirebaseAppId();  // empty unless it is available

  // Calls the function with the device's id for messages, when the service has told it.
  static void GetTokenId(Engine::Callback<void(std::string)> callback);
  // Tells the service what the player has agreed to, as soon as it has started.
  static void SetConsent(Consents consents);
  static void SetReportAgentCallback(Engine::Callback<void()> callback);  // runs after a failed check too

  static void LogEvent(const std::string& eventName);
  // Only texts, integers and doubles become parameters. An event whose only value is of another kind is not logged.
  static void LogEvent(const std::string& eventName, const Engine::Table& parameters);
  // Logs that the player has signed in.
  static void LogLogin() { LogEvent(Engine::Analytics::kLoginEvent); }
  // Lets the service tell which advertisement has brought the player. The address appears in no log.
  static void AnalyticsMeasurementWithEmail(std::string email, std::string type);

  static void Describe(Engine::TypeInfo<FirebaseUtil>& type);
};
