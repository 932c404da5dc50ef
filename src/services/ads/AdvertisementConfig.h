#pragma once

#include "engine/values/TypeInfoFwd.h"

// The game's application ids with ad networks that this build doesn't have. They are in the secrets, and only scripts
// read them.
class AdvertisementConfig {
 public:
  static void Describe(Engine::TypeInfo<AdvertisementConfig>& type);
};

// The game's application ids with an ad network that this build doesn't have.
class GoogleMobileAdsConfig {
 public:
  static void Describe(Engine::TypeInfo<GoogleMobileAdsConfig>& type);
};
