#pragma once

#include <string>
#include <vector>

#include "engine/phone/Service.h"

namespace Engine {

// How the service is started that knows which advertisement brought the player.
struct AttributionOptions {
  std::string appToken{};
  bool isProduction = false;  // else everything lands in the sandbox
  bool isVerbose = false;
  bool mayHideLog = false;
  bool sendsInBackground = false;
  bool opensDeferredLinks = false;
  std::string socialAppId{};

  static void Describe(TypeInfo<AttributionOptions>& type);
};

// A detail of a reported event.
struct AttributionParameter {
  std::string name{}, value{};

  static void Describe(TypeInfo<AttributionParameter>& type);
};

// An event of the game that is reported to the service.
struct AttributionEvent {
  std::string token{};
  std::vector<AttributionParameter> parameters{};  // sent on to the game's own servers
  // Of a purchase; without a currency there is none.
  double revenue = 0;
  std::string currency{}, transactionId{};

  static void Describe(TypeInfo<AttributionEvent>& type);
};

// What one partner may do with the player's data.
struct PartnerOption {
  std::string partner{}, name{}, value{};

  static void Describe(TypeInfo<PartnerOption>& type);
};

// Finds out which advertisement brought a player.
struct Attribution : OutsideService<Attribution> {
  ServiceOperation<void(const AttributionOptions&)> initialise{"Attribution.initialise"};
  ServiceOperation<void(const Callback<void(bool)>& answer)> askEnabled{"Attribution.askEnabled"};
  ServiceOperation<void(const Callback<void(std::string)>& answer)> askDeviceId{"Attribution.askDeviceId"};
  ServiceOperation<void(const AttributionEvent&)> track{"Attribution.track"};
  ServiceOperation<void(const std::vector<PartnerOption>&)> share{"Attribution.share"};
};

}  // namespace Engine
