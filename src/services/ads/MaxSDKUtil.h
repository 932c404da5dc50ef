#pragma once

#include <cstdint>
#include <string>

#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

// The ad-mediation service: its start, and its interstitial ads. Calls for an ad before the start has ended are refused
// with a line in the log. Nothing here has a time-out.
class MaxSDKUtil {
 public:
  using UnitCallback = Engine::Callback<void(std::string adUnitId)>;
  using ErrorCallback = Engine::Callback<void(std::string adUnitId, int32_t errorCode)>;

  static std::string MaxSdkKey();
  static std::string InterstitialAdUnitId();

  // The callback runs once, when the service is initialised: inside the call when it already is.
  static void Init(Engine::Callback<void()> callback, const Engine::Dictionary<std::string, std::string>& extraParams);
  static void UnInit() {}
  static void SetUserId(const std::string& userId);

  // Adds to those of earlier calls; an empty one adds nothing. Refused, too, before the start has ended.
  static void SetInterstitialAdCallback(UnitCallback loadedCallback, ErrorCallback loadFailedCallback,
                                        ErrorCallback failedToDisplayCallback, UnitCallback dismissCallback);
  static void LoadInterstitial();
  static void ShowInterstitialAd(const Engine::Callback<void()>& noReadyCallback);

  static void Describe(Engine::TypeInfo<MaxSDKUtil>& type);
};
