#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/phone/Service.h"

namespace Engine {

// What the player has done in the consent dialog.
enum class ConsentInteraction : int32_t { AcceptAll, DenyAll, Granular, NoInteraction };

// How the consent service is started.
struct ConsentOptions {
  std::string settingsId{};
  bool mediates = false;  // tells the other services what the player said
  bool isDebug = false;

  static void Describe(TypeInfo<ConsentOptions>& type);
};

// Whether the player has to be asked for a consent.
struct ConsentNeed {
  bool shouldCollect = false;
  std::string countryCode{};  // where the player is

  static void Describe(TypeInfo<ConsentNeed>& type);
};

// What the player said about one kind of service, which is known by its template.
struct ServiceConsent {
  std::string templateId{};
  bool isGranted = false;

  static void Describe(TypeInfo<ServiceConsent>& type);
};

// What the player has said, for each service.
struct ConsentAnswer {
  ConsentInteraction interaction = ConsentInteraction::NoInteraction;
  std::vector<ServiceConsent> services{};

  static void Describe(TypeInfo<ConsentAnswer>& type);
};

// Asks the player which services may use their data.
struct ConsentDialog : OutsideService<ConsentDialog> {
  using Ready = Callback<void(ConsentNeed)>;
  using Failed = Callback<void(std::string message)>;

  ServiceOperation<bool()> isInitialised{"ConsentDialog.isInitialised"};
  ServiceOperation<void(const ConsentOptions&, const Ready&, const Failed&)> initialise{"ConsentDialog.initialise"};
  ServiceOperation<void(const Callback<void(ConsentAnswer)>& dismissed)> showFirstLayer{"ConsentDialog.showFirstLayer"};
  ServiceOperation<std::vector<ServiceConsent>()> consents{"ConsentDialog.consents"};  // as they were given last
};

}  // namespace Engine
