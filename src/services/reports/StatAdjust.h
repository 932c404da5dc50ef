#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

class IapPurchaseInfo;

// The attribution service, which finds out what advertisement brought a player. An event goes out when the service has
// said that it is enabled, and leaves a line in the operation log. Its errors are reported, never thrown.
class StatAdjust {
 public:
  using Texts = Engine::Dictionary<std::string, std::string>;

  static constexpr const char* CustomEvent = "CustomEvent";
  static inline bool IsWhiteListUser = false;  // a tester, whose events go to the sandbox

  // Starts the attribution service. The program calls it.
  static void Init();
  static void UnInit() {}
  static void InitAdjustDid();
  // The game's token with the service.
  static std::string GetAppToken();
  static std::optional<std::string> GetAdjustDid();  // nil until the service has told it
  static Texts& tokenDict();                         // the events' tokens by action name

  // Counts an event by its name in `tokenDict`, with texts.
  static void TrackActionName(const std::string& actionName, std::optional<Texts> params);
  // Counts an event by its token, with texts.
  static void TrackTokenName(const std::string& token, std::optional<Texts> dictParam);
  // Counts the event "CustomEvent", with the values of the table.
  static void TrackCustomEvent(const Engine::Table& param);
  // Counts an income from a purchase.
  static void TrackRevenueAction(int32_t gemNum, double amount, const std::string& currency,
                                 const IapPurchaseInfo& purchase_info);
  // The certificate is the store's transaction id.
  static void TrackRevenueToken(const std::string& token, double amount, const std::string& currency,
                                const std::string& certificate, const std::string& productID);

  static void Describe(Engine::TypeInfo<StatAdjust>& type);
};
