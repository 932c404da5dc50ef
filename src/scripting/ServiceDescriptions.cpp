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
  type.Method<&InitSdk>("InitSdk")
      .Method<[](Text name, Text number) { StatFacebook::LogEvent(name, Engine::ReadFloat(number).value_or(0)); }>(
          "TrackFaceBookEvent")
      .Method<[](float price, Text currency, int32_t gems) {
        StatFacebook::LogPurchase(price, currency, {{"gems", gems}});
      }>("TrackFacebookPurchase")
      .Method<Engine::Pick<void(Text, const Engine::Table&)>(&FirebaseUtil::LogEvent)>("LogFirebaseEvent")
      .Defaults(nullptr)
      .Method<[](bool canLog) { FirebaseUtil::CanLogEvent = canLog; }>("SetFirebaseCanLogEvent");

  type.Method<&TrackAdjustEventOfTable>("TrackAdjustEvent")
      .Method<&StatAdjust::TrackTokenName>("TrackAdjustEvent")
      .Method<&StatAdjust::TrackCustomEvent>("TrackAdjustEvent")
      .Method<&StatAdjust::TrackCustomEvent>("TrackAdjustCustomEvent")
      .Method<&StatAdjust::TrackRevenueToken>("TrackRevenueToken");

  type.Method<&FirebaseUtil::GetFirebaseAppId>("GetFirebaseAppId")
      .Method<&StatFacebook::GetFacebookAppId>("GetFacebookAppId")
      .Method<&StatFacebook::GetFacebookClientToken>("GetFacebookClientToken")
      .Method<&StatAdjust::GetAppToken>("GetAdjustAppToken");

  type.Method<&NotificationUtil::ServerNotification>("ServerNotification")
      .Method<&NotificationUtil::ResetBadgeNumber>("ResetNotification")
      .Method<&CmpUtil::CanReShowCmp>("IsShowCmpSetting")
      .Method<[] { CmpUtil::ReShowCmp({}); }>("OpenCmpPop");
}
