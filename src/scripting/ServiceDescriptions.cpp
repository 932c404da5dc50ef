// The scripts' short names for the outside services: analytics, attribution, notifications and consent.

#include <algorithm>

#include "core/account/UtilUserData.h"
#include "engine/device/Log.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"
#include "scripting/MVUtil.h"
#include "services/consent/CmpUtil.h"
#include "services/device/AIHelpUtil.h"
#include "services/device/NotificationUtil.h"
#include "services/reports/FirebaseUtil.h"
#include "services/reports/StatAdjust.h"
#include "services/reports/StatFacebook.h"

namespace {

void InitSdk(const std::vector<std::string>& names) {
  const auto has = [&](std::string_view name) { return std::ranges::find(names, name) != names.end(); };
  if (has("facebook")) StatFacebook::Init();
  if (has("firebase")) FirebaseUtil::Init();
  if (has("ai_help")) AIHelpUtil::InitAIHelp();
  UtilUserData::can_init_audience_network = has("audience_network");
  UtilUserData::can_init_google_ad = has("google_ad");
}

void TrackAdjustEventOfTable(const std::string& token, const Engine::ScriptTable& table) {
  if (table.IsEmpty()) return StatAdjust::TrackTokenName(token, std::nullopt);
  Engine::Log::Error("[AdjustHourTrack]luaTable.count = " + table.Get("count").Text());
  StatAdjust::Texts texts;
  for (const auto& [key, value] : table.Entries()) {
    if (key.Is<std::string>() && value.Is<std::string>()) texts.Set(key.Text(), value.Text());
  }
  StatAdjust::TrackTokenName(token, std::move(texts));
}

}  // namespace

void MVUtil::DescribeServices(Engine::TypeInfo<MVUtil>& type) {
  using Text = const std::string&;
  // Starts outside services by their names: "facebook", "firebase", "ai_help". Whether "audience_network" and
  // "google_ad" are among them is only noted in UtilUserData, for scripts.
  type.Method<&InitSdk>("InitSdk")
      // Counts an event with Facebook, with a number given as text.
      .Method<[](Text name, Text number) { StatFacebook::LogEvent(name, Engine::ReadFloat(number).value_or(0)); }>(
          "TrackFaceBookEvent")
      // Tells Facebook of a purchase: the price, its currency and the gems.
      .Method<[](float price, Text currency, int32_t gems) {
        StatFacebook::LogPurchase(price, currency, {{"gems", gems}});
      }>("TrackFacebookPurchase")
      // Counts an event with Firebase, with a table of texts and numbers.
      .Method<Engine::Pick<void(Text, const Engine::Table&)>(&FirebaseUtil::LogEvent)>("LogFirebaseEvent")
      .Defaults(nullptr)
      // Whether events go to Firebase.
      .Method<[](bool canLog) { FirebaseUtil::CanLogEvent = canLog; }>("SetFirebaseCanLogEvent");

  // Counts an event of the attribution service by its token, with a table of texts.
  type.Method<&TrackAdjustEventOfTable>("TrackAdjustEvent")
      // Counts an event of the attribution service by its token, with a table of texts.
      .Method<&StatAdjust::TrackTokenName>("TrackAdjustEvent")
      // Counts the event "CustomEvent" of the attribution service, with the values of the table.
      .Method<&StatAdjust::TrackCustomEvent>("TrackAdjustEvent")
      // Counts the event "CustomEvent" of the attribution service, with the values of the table.
      .Method<&StatAdjust::TrackCustomEvent>("TrackAdjustCustomEvent")
      // Tells the attribution service of an income: the event's token, the amount, its currency, and the store's
      // transaction and product.
      .Method<&StatAdjust::TrackRevenueToken>("TrackRevenueToken");

  // The game's id with Firebase; "" until that has started.
  type.Method<&FirebaseUtil::GetFirebaseAppId>("GetFirebaseAppId")
      // The game's id with Facebook.
      .Method<&StatFacebook::GetFacebookAppId>("GetFacebookAppId")
      // The game's token with Facebook.
      .Method<&StatFacebook::GetFacebookClientToken>("GetFacebookClientToken")
      // The game's token with the attribution service.
      .Method<&StatAdjust::GetAppToken>("GetAdjustAppToken");

  type.Method<&NotificationUtil::ServerNotification>("ServerNotification")
      // Removes the number on the game's icon.
      .Method<&NotificationUtil::ResetBadgeNumber>("ResetNotification")
      // Whether the settings should offer the dialog about personal data again.
      .Method<&CmpUtil::CanReShowCmp>("IsShowCmpSetting")
      // Opens the dialog about personal data, which applies its answer itself.
      .Method<[] { CmpUtil::ReShowCmp({}); }>("OpenCmpPop");
}
