#pragma once

#include <string>

#include "engine/phone/Analytics.h"

// The analytics service, and the check that it shares with crash reports and push messages. Init starts the check once in
// a run. Who needs its result earlier (the push token, the consent, the crash agent) is kept until it is there; of each
// kind only the last one.
class FirebaseUtil {
 public:
  using Consents = Engine::Dictionary<Engine::AnalyticsConsent, Engine::ConsentStatus>;

  static inline bool CanLogEvent = false;  // the scripts switch events on

  static void Init();
  static bool IsAvailable();
  static bool IsInitFinished();
  static std::string GetFirebaseId();     // empty until the service has told it
  static std::string GetFirebaseAppId();  // empty unless it is available

  static void GetTokenId(Engine::Callback<void(std::string)> callback);
  static void SetConsent(Consents consents);
  static void SetReportAgentCallback(Engine::Callback<void()> callback);  // runs after a failed check too

  static void LogEvent(const std::string& eventName);
  // Only texts, integers and doubles become parameters. An event whose only value is of another kind is not logged.
  static void LogEvent(const std::string& eventName, const Engine::Table& parameters);
  static void LogLogin() { LogEvent(Engine::Analytics::kLoginEvent); }
  static void AnalyticsMeasurementWithEmail(std::string email, std::string type);

  static void Describe(Engine::TypeInfo<FirebaseUtil>& type);
};
