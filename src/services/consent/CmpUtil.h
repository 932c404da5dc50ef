#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/values/Callback.h"
#include "engine/values/DateTime.h"
#include "engine/values/TypeInfoFwd.h"

// Asks the player which services may use his data, remembers what he answered and when, and passes the answer on to
// attribution and analytics at each start. The loading sequence decides whether the dialog is due; the settings screen
// can open it again.
class CmpUtil {
 public:
  // How the dialog for the player's consent has ended.
  enum class ShowCmpState : int32_t { Succeed, Skipped, Failed };
  using Finished = Engine::Callback<void(ShowCmpState)>;

  static constexpr const char* PREF_KEY_TC_STRING = "IABTCF_TCString";
  static constexpr int64_t EXPIRE_TIME = 32'745'600'000;  // 379 days, in milliseconds

  // ---- Whether the dialog is due ----

  static bool NeedShowCmp();  // the operators' switch
  // The player has answered the dialog before, or the consent service has found that he needs none.
  static bool GetHasShownCmp();
  // Notes that the dialog is settled, so it is due again only when that has expired.
  static void SetHasShownCmp();
  static bool IsInEu();  // as the ad-mediation service sees it; false before its start
  // Whether the settings should offer the dialog again.
  static bool CanReShowCmp();
  // The answer is so old that the dialog is due again.
  static bool IsConsentExpired();
  static Engine::DateTime GetLastShowCmpTime();  // without a stored one: 60 days ago, which is then stored
  // Notes that the dialog was settled just now.
  static void SaveLastShowCmpTime();

  // ---- Dialogs ----

  // The dialog of the start. The callback runs once; it waits for the service without a limit.
  static void InitCmp(bool forceShowCmp, Finished finishCallback);
  // The dialog from the settings screen, which applies its answer itself. No callback comes when the service fails.
  static void ReShowCmp(Finished callback);
  // The privacy notice. The callback runs once, on the main thread, also when the notice cannot be shown: then the
  // result is false.
  static bool ShowPolicyPop(Engine::Callback<void()> callback);

  // ---- Passing the answer on ----

  static void LateApplyConsent();  // after InitCmp has succeeded or skipped
  // At the starts after that: tells the services again what was applied or answered last. Where that isn't known, the
  // consent service is asked, without a dialog.
  static void ApplyStoredConsent();
  static void SetSDKNonEea();  // grants everything
  // Tells the services that the player allows everything.
  static void SetSDKAllConsent();

  // ---- Lines with the tag "[GDPR_TRACK]" ----

  // Sends a line about the dialog to the game server and the collector, and writes it to the log.
  static void CmpTrackLog(const std::string& content, bool isFirstCmp = true);
  // Sends a line about the privacy notice to the game server and the collector, and writes it to the log.
  static void PrivacyTrackLog(const std::string& content);
  static void CmpLog(const std::string& content);  // only to the console, and not in a release

  // ---- The consent string ----

  // The player's answer in the form that advertisers read; "" when there is none, nil after a failure.
  static std::optional<std::string> GetNativeTcString();
  // False, with the start of 1970, for a string that cannot be read.
  static bool GetConsentLastUpdatedTime(Engine::DateTime& time);
  static bool GetConsentLastUpdatedTime(std::string_view tcString, Engine::DateTime& time);

  static Engine::DateTime OriginDateTime() { return UnixMsToDateTime(0); }
  static int64_t DateTimeToUnixMs(Engine::DateTime time) { return time.UnixMilliseconds(); }
  static Engine::DateTime UnixMsToDateTime(int64_t milliseconds) {
    return Engine::DateTime::FromUnixMilliseconds(milliseconds);
  }

  static void Describe(Engine::TypeInfo<CmpUtil>& type);
};
