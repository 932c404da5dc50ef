/*
 * Starts the shared service check once and releases whoever waits for its outcome. Init begins the
 * check, and OnDependenciesChecked records its end, starts analytics and messaging on success, and
 * then tells the crash agents in either case. The flags, the ids and the waiting callbacks live in
 * one FirebaseState. Events pass through MayLogEvent, which drops those that come too early
 * instead of holding them.
 */
#include "services/reports/FirebaseUtil.h"

#include "base/runtime/Debuger.h"
#include "engine/device/Guarded.h"
#include "engine/device/Log.h"
#include "engine/phone/Notifications.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfo.h"
#include "services/ProcessRecord.h"
#include "services/signin/AppleLogin.h"
#include "services/signin/GoogleLogin.h"
#include "telemetry/LogUtil.h"

using Engine::Analytics;

namespace {

// Runs a callback now when what it waits for is there, else keeps the last one until it is.
template <class... Args>
class WaitingSlot {
 public:
  // A callback that comes after the result runs before this returns. One that comes earlier
  // replaces the one already waiting, which is then never called.
  void Run(Engine::Callback<void(Args...)> callback) {
    if (m_result) {
      std::apply(callback, *m_result);
    } else {
      m_waiting = std::move(callback);
    }
  }
  void Release(Args... result) {
    // The result is stored first, so a callback that calls Run again is served at once. The
    // exchange empties the slot before the call, so a waiting callback runs only once. With nobody
    // waiting an empty Callback is called, which this code relies on being allowed.
    m_result.emplace(result...);
    std::exchange(m_waiting, {})(result...);
  }

 private:
  std::optional<std::tuple<Args...>> m_result;
  Engine::Callback<void(Args...)> m_waiting;
};

struct FirebaseState {
  bool sIsInited = false;          // the check has begun
  bool sIsInitCallbacked = false;  // and ended
  bool sIsAvailable = false;
  std::string FirebaseId;
  WaitingSlot<std::string> sTokenCallback;
  WaitingSlot<> sUserConsentCallback;
  Engine::Listeners<> reportAgentCallbacks;  // until the check has ended
};

FirebaseState& Firebase() {
  return Engine::FreshState<FirebaseState>();
}

void OnPushMessage() {
  Engine::Log::Error("FirebaseUtil messaging:OnMessageReceived: ");
}

void StartMessaging() {
  Engine::Notifications& notifications = Engine::Notifications::Current();
  notifications.messageReceived.AddOnce(&OnPushMessage);
  notifications.askToken([](const std::string& token) {
    // An empty token releases nobody: those who wait stay waiting until a real one comes.
    if (!token.empty()) Firebase().sTokenCallback.Release(token);
  });
}

void StartAnalytics() {
  // This must come first, because GetFirebaseAppId below gives an empty text while the flag is
  // false.
  Firebase().sIsAvailable = true;
  Firebase().sUserConsentCallback.Release();  // before the first event
  const std::string appId = FirebaseUtil::GetFirebaseAppId();
  Engine::Log::Error("[SDKINFO][Firebase] google_app_id = " + appId);
  Analytics::Current().logEvent("mavo_firebase_params", {{"mavo_google_app_id", appId}});
  // The id arrives by callback, so the service can count as available while GetFirebaseId is still
  // empty.
  Analytics::Current().askInstanceId([](const std::string& id) {
    Firebase().FirebaseId = id;
    Debuger::LogError("FirebaseUtil FirebaseId: " + id);
  });
  // The token may come at once and go to a script, whose error must not keep the crash agent waiting.
  Engine::Guarded(StartMessaging);
  Services::RecordStep(SDK_LOG_PROCESS::FIREBASE_INIT, 100);
}

void OnDependenciesChecked(Engine::DependencyStatus status) {
  // A second answer is ignored. The exchange marks the check as ended before anything else runs.
  if (std::exchange(Firebase().sIsInitCallbacked, true)) return;
  if (status == Engine::DependencyStatus::Available) {
    StartAnalytics();
  } else {
    Engine::Log::Error("FirebaseUtil messaging:Could not resolve all Firebase dependencies: " + Engine::NameOf(status));
    Services::RecordFailure(SDK_LOG_PROCESS::FIREBASE_INIT, 1);
  }
  // This comes after both branches, so the agents find IsAvailable settled, whether true or false.
  // The list is emptied before the calls, so each callback runs once.
  Engine::TellAll(std::exchange(Firebase().reportAgentCallbacks, {}));
}

bool MayLogEvent() {
  // Events are dropped silently while they are switched off or the check is running. Only a failed
  // check leaves a line in the logs.
  if (!FirebaseUtil::CanLogEvent || !Firebase().sIsInitCallbacked) return false;
  if (Firebase().sIsAvailable) return true;
  Engine::Log::Error("FirebaseUtil LogEvent:not Available: ");
  LogUtil::OperateLog("[Firebase]:LogEvent not Available");
  return false;
}

}  // namespace

void FirebaseUtil::Init() {
  // Both handlers stand before the guard, so each call of Init sets them again, even though the
  // check starts only once.
  MVLoginService::GoogleLogin::EmailGetCallback = &AnalyticsMeasurementWithEmail;
  MVLoginService::AppleLogin::EmailGetCallback = &AnalyticsMeasurementWithEmail;
  if (std::exchange(Firebase().sIsInited, true)) return;
  Services::RecordStep(SDK_LOG_PROCESS::FIREBASE_INIT, 0);
  Analytics::Current().checkDependencies(&OnDependenciesChecked);
}

bool FirebaseUtil::IsAvailable() {
  return Firebase().sIsAvailable;
}

bool FirebaseUtil::IsInitFinished() {
  return Firebase().sIsInitCallbacked;
}

std::string FirebaseUtil::GetFirebaseId() {
  return Firebase().FirebaseId;
}

std::string FirebaseUtil::GetFirebaseAppId() {
  return IsAvailable() ? Analytics::Current().appId() : "";
}

void FirebaseUtil::GetTokenId(Engine::Callback<void(std::string)> callback) {
  Firebase().sTokenCallback.Run(std::move(callback));
}

void FirebaseUtil::SetConsent(Consents consents) {
  // After a failed check the consent is never released and simply stays in the slot.
  Firebase().sUserConsentCallback.Run([consents = std::move(consents)] { Analytics::Current().setConsent(consents); });
}

void FirebaseUtil::SetReportAgentCallback(Engine::Callback<void()> callback) {
  // A late caller is told at once, after a failure too, and isn't added to a list that nobody will
  // walk again.
  if (IsInitFinished()) return callback();
  Firebase().reportAgentCallbacks.Add(std::move(callback));
}

void FirebaseUtil::LogEvent(const std::string& eventName) {
  if (MayLogEvent()) Analytics::Current().logEvent(eventName, {});
}

void FirebaseUtil::LogEvent(const std::string& eventName, const Engine::Table& parameters) {
  if (!parameters) return LogEvent(eventName);
  if (!MayLogEvent()) return;
  std::vector<Engine::AnalyticsParameter> typed;
  for (const auto& [name, value] : parameters.Items()) {
    // Both integer kinds are passed on as 64-bit values. A value of another kind, such as a bool,
    // is left out, but the event keeps its other parameters.
    if (value.Is<int32_t>() || value.Is<int64_t>()) typed.push_back({name, *value.AsInt64()});
    if (value.Is<std::string>() || value.Is<double>()) typed.push_back({name, value});
  }
  // One bool alone stops the event; two bools don't, and the event is then logged without
  // parameters.
  if (parameters.Count() == 1 && typed.empty()) return;
  Analytics::Current().logEvent(eventName, typed);
}

void FirebaseUtil::AnalyticsMeasurementWithEmail(std::string email, std::string type) {
  // Unlike a consent, an address that comes before the service is available is not kept for later.
  if (!IsAvailable()) return;
  Analytics::Current().measureEmail(email);
  LogManager::CBLog(CB_LOG_TYPE::OTHER, "[GoogleConversionMeasurement]mail:***, type:" + type);
}
