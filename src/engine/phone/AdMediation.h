#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/phone/Service.h"

namespace Engine {

// Which privacy law applies where the player is.
enum class ConsentRegion : int32_t { Unknown, Gdpr, Other };

// Shows advertisements of many networks. Ads are known by the id of their unit.
struct AdMediation : OutsideService<AdMediation> {
  ServiceOperation<bool()> isInitialised{"AdMediation.isInitialised"};
  ServiceOperation<void(const std::string& key)> setKey{"AdMediation.setKey"};
  ServiceOperation<void(bool isOn)> setCreativeDebugger{"AdMediation.setCreativeDebugger"};
  ServiceOperation<void()> showDebugger{"AdMediation.showDebugger"};  // a screen on which developers try the networks
  ServiceOperation<void(bool isOn)> setVerbose{"AdMediation.setVerbose"};
  ServiceOperation<void(const std::string& key, const std::string& value)> setExtraParameter{
      "AdMediation.setExtraParameter"};
  ServiceOperation<void()> initialise{"AdMediation.initialise"};
  ServiceOperation<std::optional<ConsentRegion>()> region{"AdMediation.region"};  // nothing before it is initialised
  ServiceOperation<void(const std::string& id)> setUserId{"AdMediation.setUserId"};

  ServiceOperation<void(const std::string& unit)> loadInterstitial{"AdMediation.loadInterstitial"};
  ServiceOperation<bool(const std::string& unit)> isInterstitialReady{"AdMediation.isInterstitialReady"};
  ServiceOperation<void(const std::string& unit)> showInterstitial{"AdMediation.showInterstitial"};

  ServiceEvent<> initialised;
  ServiceEvent<std::string> interstitialLoaded, interstitialHidden;
  ServiceEvent<std::string, int32_t> interstitialLoadFailed, interstitialDisplayFailed;  // with an error code
};

}  // namespace Engine
