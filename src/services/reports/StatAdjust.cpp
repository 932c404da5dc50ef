/*
 * Sends game actions, custom events and purchases to the attribution service. The three methods
 * that build an event go through WhenEnabled, which asks the service whether it is enabled and
 * does the work inside the answer, so callers get no result. An action name is resolved to its
 * token before that question, the custom event's token only after it. The token dictionary and the
 * device id live in one shared state object, and the id stays empty until the service has answered
 * InitAdjustDid.
 */
#include "services/reports/StatAdjust.h"

#include "core/account/UtilUserData.h"
#include "core/cipher/Secrets.h"
#include "core/clocks/TimerManager.h"
#include "core/json/SecretMask.h"
#include "core/settings/Const.h"
#include "engine/device/Log.h"
#include "engine/phone/Attribution.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"
#include "services/CaughtException.h"
#include "services/Once.h"
#include "services/ParsedOrText.h"
#include "services/purchases/IapPurchaseInfo.h"
#include "services/reports/StatFacebook.h"
#include "telemetry/Log4NetManager.h"
#include "telemetry/LogUtil.h"

using Engine::Attribution;
using Engine::AttributionEvent;

namespace {

// Both are optional, so that "not read yet" or "not told yet" differs from an empty text.
struct AdjustState {
  std::optional<StatAdjust::Texts> tokens;  // read at their first use
  std::optional<std::string> _adid;
};

// Only exceptions derived from std::exception end here; anything else passes through to the
// caller. The operation is the name under which the error is logged.
void ReportingErrors(const char* operation, const std::function<void()>& work) {
  try {
    work();
  } catch (const std::exception& error) {
    Log4NetManager::LogSDKException("Adjust", operation, Services::ExceptionText(error));
  }
}

// There are two guards because the answer may come after this function has returned, when the
// outer try is no longer on the stack: the outer one covers the asking, the inner one the work.
// The operation is kept as a bare pointer, so pass a string literal. When the service is disabled,
// the work is dropped without a log line.
void WhenEnabled(const char* operation, const std::function<void()>& work) {
  ReportingErrors(operation, [&] {
    Attribution::Current().askEnabled(Services::Once<bool>([operation, work](bool isEnabled) {
      if (isEnabled) ReportingErrors(operation, work);
    }));
  });
}

std::string PlayerText() {
  return std::to_string(UtilUserData::NumberOnServer(UtilUserData::GetUserId()));
}

// The player's number goes out under two names, "mavo_uid" and "uid". Number and time are read
// when the event is built, after the enabled answer, and not when the Track method was called.
AttributionEvent EventOfPlayer(const std::string& token) {
  const std::string user = PlayerText();
  return {token, {{"mavo_uid", user}, {"uid", user}, {"time", std::to_string(TimerManager::GameTime())}}};
}

// Gives null for an unknown name, after logging it. The callers pass the text on at once, and the
// Track methods copy it into their work, so the pointer is not kept.
const std::string* FindEventToken(const std::string& actionName) {
  const std::string* token = StatAdjust::tokenDict().Find(actionName);
  if (!token) Engine::Log::Error("Not Found Token, actionName = " + actionName);
  return token;
}

// Serves the log line only: the event itself carries the values as the caller gave them, without
// MaskSecrets.
std::string LoggedParameters(const StatAdjust::Texts& parameters) {
  const JSONObject json(JSONObject::Type::OBJECT);
  for (const auto& [name, value] : parameters) json.AddField(name, Services::ParsedOrText(value));
  return MaskSecrets("", json.print());
}

}  // namespace

void StatAdjust::Init() {
  ReportingErrors("Init", [] {
    // Production needs both a release build and a player who is not on the white list: a release
    // build with IsWhiteListUser set gives false. The flag is read here, so it must be set before
    // Init.
    Attribution::Current().initialise({.appToken = GetAppToken(),
                                       .isProduction = Const::IS_RELEASE && !IsWhiteListUser,
                                       .isVerbose = true,
                                       .mayHideLog = false,
                                       .sendsInBackground = true,
                                       .opensDeferredLinks = true,
                                       .socialAppId = StatFacebook::GetFacebookAppId()});
    // Shares the guard with the start, so the id is not asked for when initialise has thrown.
    InitAdjustDid();
  });
}

void StatAdjust::InitAdjustDid() {
  // The state is looked up when the answer arrives and not captured beforehand. Until then
  // GetAdjustDid gives what was there before.
  Attribution::Current().askDeviceId([](const std::string& id) { Engine::FreshState<AdjustState>()._adid = id; });
}

std::string StatAdjust::GetAppToken() {
  return Secrets::Get("identifiers.attribution.appToken");
}

std::optional<std::string> StatAdjust::GetAdjustDid() {
  return Engine::FreshState<AdjustState>()._adid;
}

StatAdjust::Texts& StatAdjust::tokenDict() {
  // Filled at the first call and then kept. The result is a reference to the shared dictionary, so
  // a caller's change to it affects later events.
  std::optional<Texts>& tokens = Engine::FreshState<AdjustState>().tokens;
  if (!tokens) {
    tokens = Texts{{"Purchase", Secrets::Get("identifiers.attribution.purchaseEvent")},
                   {CustomEvent, Secrets::Get("identifiers.attribution.customEvent")}};
  }
  return *tokens;
}

void StatAdjust::TrackActionName(const std::string& actionName, std::optional<Texts> params) {
  if (const std::string* token = FindEventToken(actionName)) TrackTokenName(*token, std::move(params));
}

void StatAdjust::TrackTokenName(const std::string& token, std::optional<Texts> dictParam) {
  // The work owns its token and texts, since it may run after the caller's are gone.
  WhenEnabled("TrackTokenName", [token, parameters = std::move(dictParam)] {
    AttributionEvent event = EventOfPlayer(token);
    // The caller's texts are appended after the player's and nothing merges them: a text named
    // "uid" makes a second entry of that name.
    for (const auto& [name, value] : parameters.value_or(Texts())) event.parameters.push_back({name, value});
    Attribution::Current().track(event);
    LogUtil::OperateLog("TrackMATAction[Adjust]token:, param:" + (parameters ? LoggedParameters(*parameters) : ""));
  });
}

void StatAdjust::TrackCustomEvent(const Engine::Table& param) {
  // The table is copied now, so a script may change its own before the service answers. A missing
  // table counts as an empty one.
  WhenEnabled("TrackCustomEvent", [parameters = param ? param.Copy() : Engine::Table()] {
    AttributionEvent event = EventOfPlayer(tokenDict().At(CustomEvent));
    event.parameters.push_back({"abtest", Const::IsBVersion() ? "1" : "0"});
    std::string line = "TrackMATAction[Adjust]CustomEvent:";
    for (const auto& [name, value] : parameters.Items()) {
      event.parameters.push_back({name, value.Text()});
      line += MaskSecrets(name, value.Text()) + ",";
    }
    Attribution::Current().track(event);
    LogUtil::OperateLog(line);
  });
}

void StatAdjust::TrackRevenueAction(int32_t /*gemNum*/, double amount, const std::string& currency,
                                    const IapPurchaseInfo& purchase_info) {
  if (const std::string* token = FindEventToken("Purchase")) {
    TrackRevenueToken(*token, amount, currency, purchase_info.m_transaction_id, purchase_info.m_product_id);
  }
}

void StatAdjust::TrackRevenueToken(const std::string& token, double amount, const std::string& currency,
                                   const std::string& certificate, const std::string& productID) {
  // Captures by value, which also copies the texts that came in as references; the work may
  // outlive them.
  WhenEnabled("TrackRevenueToken", [=] {
    const std::string user = PlayerText();
    // Does not use EventOfPlayer, so a purchase has "mavo_uid" but neither "uid" nor "time". The
    // certificate goes out twice, as a parameter and as the event's own transaction id.
    Attribution::Current().track(
        {.token = token,
         .parameters = {{"productID", productID}, {"transactionID", certificate}, {"mavo_uid", user}},
         .revenue = amount,
         .currency = currency,
         .transactionId = certificate});
    LogUtil::OperateLog("TrackMATAction[Adjust]iap:" + Engine::ToText(amount));
  });
}
