/*
 * Wraps the ad-mediation service for starting it and for loading and showing interstitials. Init
 * comes first: it queues its callback, sets the options and starts the service, whose event then
 * runs the waiting callbacks. The interstitial methods check that the service is initialised, and
 * otherwise log an error and do nothing more.
 */
#include "services/ads/MaxSDKUtil.h"

#include "core/cipher/Secrets.h"
#include "core/settings/Const.h"
#include "engine/device/Guarded.h"
#include "engine/phone/AdMediation.h"
#include "engine/values/TypeInfo.h"
#include "services/ProcessRecord.h"

using Engine::AdMediation;

namespace {

struct MediationState {
  std::vector<Engine::Callback<void()>> waiting;  // one for each call of Init, also an empty one
};

void OnMediationInitialised() {
  // The list is emptied before the loop, so a callback that calls Init again can't change the list
  // being walked, and a repeated event finds nothing to call twice. Step 100 is recorded once for
  // each waiting call.
  for (const auto& callback : std::exchange(Engine::FreshState<MediationState>().waiting, {})) {
    Engine::Log::Info("MaxSDKUtil: the ad-mediation service is initialised");
    Services::RecordStep(SDK_LOG_PROCESS::MAXSDK_INIT, 100);
    Engine::Guarded(callback);
  }
}

bool IsMediationReady() {
  if (AdMediation::Current().isInitialised()) return true;
  Engine::Log::Error("MaxSDKUtil: the ad-mediation service is not initialised");
  return false;
}

// The service's events outlive the scripts of every reload.
template <class Event>
void AddInPlaceOfDead(Event& event, typename Event::Listener listener) {
  // Removes only listeners whose script state has ended; live ones stay beside the new one.
  event.ForEach([&](const auto& present) {
    if (present.IsDead()) event.Remove(present);
  });
  event.Add(std::move(listener));
}

}  // namespace

std::string MaxSDKUtil::MaxSdkKey() {
  return Secrets::Get("identifiers.adMediation.sdkKey");
}

std::string MaxSDKUtil::InterstitialAdUnitId() {
  return Secrets::Get("identifiers.adMediation.interstitial");
}

// Records step 0 when a start begins and step 200 when the service was initialised already; in
// that case the callback runs inside this call, and extraParams is not used.
void MaxSDKUtil::Init(Engine::Callback<void()> callback,
                      const Engine::Dictionary<std::string, std::string>& extraParams) {
  AdMediation& service = AdMediation::Current();
  if (service.isInitialised()) {
    callback();
    return Services::RecordStep(SDK_LOG_PROCESS::MAXSDK_INIT, 200);
  }
  Engine::Log::Error("MaxSDKUtil Init -----");
  Services::RecordStep(SDK_LOG_PROCESS::MAXSDK_INIT, 0);
  // Queued and subscribed before initialise, so that the callback is not missed even if the event
  // comes during that call.
  Engine::FreshState<MediationState>().waiting.push_back(std::move(callback));
  service.initialised.AddOnce(&OnMediationInitialised);

  // The key and the options are set before the service starts.
  service.setKey(MaxSdkKey());
  service.setCreativeDebugger(false);
  if (!Const::IS_RELEASE) service.setVerbose(true);
  for (const auto& [key, value] : extraParams) service.setExtraParameter(key, value);
  service.initialise();
}

void MaxSDKUtil::SetUserId(const std::string& userId) {
  Engine::Log::Error("MaxSDKUtil SetUserId: " + userId);
  AdMediation::Current().setUserId(userId);
}

void MaxSDKUtil::SetInterstitialAdCallback(UnitCallback loadedCallback, ErrorCallback loadFailedCallback,
                                           ErrorCallback failedToDisplayCallback, UnitCallback dismissCallback) {
  // Before initialisation the four callbacks are dropped, not kept for later, so this has to
  // follow the callback of Init.
  if (!IsMediationReady()) return;
  AdMediation& service = AdMediation::Current();
  AddInPlaceOfDead(service.interstitialLoaded, std::move(loadedCallback));
  AddInPlaceOfDead(service.interstitialLoadFailed, std::move(loadFailedCallback));
  AddInPlaceOfDead(service.interstitialDisplayFailed, std::move(failedToDisplayCallback));
  AddInPlaceOfDead(service.interstitialHidden, std::move(dismissCallback));
}

void MaxSDKUtil::LoadInterstitial() {
  if (IsMediationReady()) AdMediation::Current().loadInterstitial(InterstitialAdUnitId());
}

// The callback runs only when the service is initialised but has no interstitial ready. Without
// initialisation there is just the logged error, and the caller hears nothing.
void MaxSDKUtil::ShowInterstitialAd(const Engine::Callback<void()>& noReadyCallback) {
  if (!IsMediationReady()) return;
  const std::string unit = InterstitialAdUnitId();
  AdMediation::Current().isInterstitialReady(unit) ? AdMediation::Current().showInterstitial(unit) : noReadyCallback();
}
