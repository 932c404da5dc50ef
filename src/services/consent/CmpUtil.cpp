/*
 * Asks the player for consent, keeps the outcome in the settings and passes it to attribution and
 * analytics. At a start that handles the dialog, InitCmp asks the consent service what it needs,
 * then shows the dialog or skips it. LateApplyConsent must come after that, because it reads the
 * flag in ConsentState that InitCmp's path has set. ApplyStoredConsent works from the stored
 * answer instead, and the dialog from the settings applies its answer at once. Whatever the path,
 * the services are told through TellServicesOfConsent, which stores the answer first.
 */
#include "services/consent/CmpUtil.h"

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "core/cipher/Secrets.h"
#include "core/device/DeviceTexts.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "data/tables/DataOp.h"
#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/phone/AdMediation.h"
#include "engine/phone/Attribution.h"
#include "engine/phone/ConsentDialog.h"
#include "engine/phone/JavaObject.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"
#include "services/Once.h"
#include "services/consent/Tcf.h"
#include "services/reports/FirebaseUtil.h"
#include "telemetry/LogManager.h"
#include "telemetry/LogUtil.h"

using Engine::ConsentDialog;

namespace {

constexpr const char* kConsentTag = "[GDPR_TRACK][CMP]";
constexpr const char* kAppliedLine = "Apply consent to attribution: {0}";
constexpr std::string_view kGoogleAdsTemplate = "kaTiq9cRW";
// The 27 states of the EU with Iceland, Liechtenstein and Norway. The codes must stay in upper
// case, because IsEea turns its input into upper case before it compares.
constexpr std::string_view EeaCountries[] = {"AT", "BE", "BG", "CY", "CZ", "DE", "DK", "EE", "ES", "FI",
                                             "FR", "GR", "HR", "HU", "IE", "IS", "IT", "LI", "LT", "LU",
                                             "LV", "MT", "NL", "NO", "PL", "PT", "RO", "SE", "SI", "SK"};

struct ConsentState {
  bool isEea = false;  // the player's answers apply
};

// Gives a reference, so the same call reads and sets the flag. It starts as false, which
// LateApplyConsent takes as "outside the EEA" and answers by granting everything, so InitCmp has
// to settle it first.
bool& DoAnswersApply() {
  return Engine::FreshState<ConsentState>().isEea;
}

// Empty content is dropped here, so callers need not check. A line from the settings reads
// "[GDPR_TRACK][CMP][Setting] show cmp from setting".
void TrackConsent(const std::string& prefix, const std::string& content) {
  if (content.empty()) return;
  const std::string line = prefix + " " + content;
  LogUtil::OperateLog(line);
  LogManager::CBLog(CB_LOG_TYPE::LOADING, line, "", true);
  Debuger::LogError(line);
}

// The configured id wins if it has at least 9 bytes and isn't blank; otherwise the platform's
// built-in one is used. The second test is needed because the length is taken before trimming:
// nine spaces would pass the first.
std::string ConsentSettingsId() {
  constexpr size_t kShortestId = 9;
  const std::string given = DataOp::GetCmpSettingID().value_or("");
  if (given.size() >= kShortestId && !Engine::Trim(given).empty()) return given;
  return Secrets::Get(IsIOS() ? "identifiers.consent.ios" : "identifiers.consent.android");
}

// The first answer counts: what the service needs, or nothing after a failure.
void StartConsentService(bool isFirstCmp, std::function<void(std::optional<Engine::ConsentNeed>)> then) {
  using Need = std::optional<Engine::ConsentNeed>;
  // Both callbacks below share this one object, so a late error after a success is dropped, and so
  // is the reverse. A failure is tracked here, before `then` runs, so callers needn't log it.
  const auto answer = Services::Once<Need, std::string>([=](const Need& need, const std::string& error) {
    if (!need) CmpUtil::CmpTrackLog("Init Failed: " + error, isFirstCmp);
    then(need);
  });
  ConsentDialog::Current().initialise(
      {.settingsId = ConsentSettingsId(), .mediates = true, .isDebug = !Const::IS_RELEASE},
      [answer](const Engine::ConsentNeed& need) { answer(need, ""); },
      [answer](const std::string& error) { answer(std::nullopt, error); });
}

// "de" matches as "DE". An empty or unknown code counts as outside the EEA.
bool IsEea(const std::string& countryCode) {
  return std::ranges::count(EeaCountries, Engine::ToUpper(countryCode)) > 0;
}

// What the player said about advertising, if the consent service knows it.
std::optional<bool> FindAnswer(const std::vector<Engine::ServiceConsent>& services) {
  // This one service's grant stands for every value that is sent on. An empty list, or one without
  // the service, gives no answer, which is not the same as a refusal.
  const auto found = std::ranges::find(services, kGoogleAdsTemplate, &Engine::ServiceConsent::templateId);
  return found == services.end() ? std::nullopt : std::optional(found->isGranted);
}

// The services are told anew at each start, because analytics may start only after the player has left.
void StoreAnswer(bool isEea, std::optional<bool> isGranted) {
  // Without a known answer "granted" is left out. ApplyStoredConsent then finds the record
  // incomplete and asks the consent service instead of taking it for a refusal.
  const JSONObject answer(JSONObject::Type::OBJECT);
  answer.AddField("eea", isEea);
  if (isGranted) answer.AddField("granted", *isGranted);
  // ApplyStoredConsent comes through here with the values it has just read, so comparing the
  // printed forms spares a write when nothing has changed.
  if (ConfigUtil::GetField(ConfigType::CmpAnswer).print() != answer.print())
    ConfigUtil::ModifyField(ConfigType::CmpAnswer, answer);
}

// Attribution gets the region and the grant apart, analytics only the grant. For isEea = false and
// isGranted = true, attribution receives "0", "1", "1", and all four analytics kinds become
// Granted.
void TellServicesOfConsent(bool isEea, bool isGranted) {
  StoreAnswer(isEea, isGranted);
  const std::string granted = isGranted ? "1" : "0";
  Engine::Attribution::Current().share({{"google_dma", "eea", isEea ? "1" : "0"},
                                        {"google_dma", "ad_personalization", granted},
                                        {"google_dma", "ad_user_data", granted}});
  using enum Engine::AnalyticsConsent;
  const auto status = isGranted ? Engine::ConsentStatus::Granted : Engine::ConsentStatus::Denied;
  FirebaseUtil::SetConsent(
      {{AdStorage, status}, {AnalyticsStorage, status}, {AdUserData, status}, {AdPersonalization, status}});
}

// With no known answer it returns before anything is stored, sent or logged, so what the services
// were told earlier stays in force. The `line` needs a "{0}" for the grant.
void ApplyAnswers(const std::vector<Engine::ServiceConsent>& services, const char* line, bool isEea = true) {
  const std::optional<bool> isGranted = FindAnswer(services);
  if (!isGranted) return;
  TellServicesOfConsent(isEea, *isGranted);
  CmpUtil::CmpTrackLog(Engine::Format(line, *isGranted));
}

// Only records the answer; telling the services is left to LateApplyConsent. The flag, the answer
// and the time are all set before `finish`, because the caller may go on to LateApplyConsent from
// there.
void ShowStartDialog(const CmpUtil::Finished& finish) {
  ConsentDialog::Current().showFirstLayer(
      Services::Once<Engine::ConsentAnswer>([finish](const Engine::ConsentAnswer& answer) {
        CmpUtil::CmpTrackLog("consent result: interaction=" + Engine::NameOf(answer.interaction));
        DoAnswersApply() = true;
        // The player may leave before the answer is applied, and an earlier one must not come back.
        StoreAnswer(true, FindAnswer(ConsentDialog::Current().consents()));
        CmpUtil::SaveLastShowCmpTime();
        finish(CmpUtil::ShowCmpState::Succeed);
      }));
}

// Unlike the dialog of the start, this one tells the services itself and notes that the dialog was
// shown, since no LateApplyConsent follows it. Both notes are made even if the answer lacks the
// service that FindAnswer looks for.
void ShowSettingsDialog(const CmpUtil::Finished& finish) {
  ConsentDialog::Current().showFirstLayer(
      Services::Once<Engine::ConsentAnswer>([finish](const Engine::ConsentAnswer& answer) {
        CmpUtil::CmpTrackLog("setting consent result from setting: interaction=" + Engine::NameOf(answer.interaction),
                             false);
        ApplyAnswers(answer.services, "Apply consent from setting to attribution: {0}");
        CmpUtil::SetHasShownCmp();
        CmpUtil::SaveLastShowCmpTime();
        finish(CmpUtil::ShowCmpState::Succeed);
      }));
}

}  // namespace

// ---- Whether the dialog is due ----

bool CmpUtil::NeedShowCmp() {
  // Each call tracks a line, also when it comes from CanReShowCmp.
  const bool isOn = DataOp::GetCmpSwitch();
  CmpTrackLog(Engine::Format("cmp switch = {0}", isOn));
  return isOn;
}

bool CmpUtil::GetHasShownCmp() {
  return ConfigUtil::GetBoolField(ConfigType::HasShownCmp);
}

void CmpUtil::SetHasShownCmp() {
  ConfigUtil::ModifyField(ConfigType::HasShownCmp, true);
}

bool CmpUtil::IsInEu() {
  return Engine::AdMediation::Current().region() == Engine::ConsentRegion::Gdpr;
}

// The switch comes first: when it is off, neither an earlier dialog nor the region matters.
bool CmpUtil::CanReShowCmp() {
  return NeedShowCmp() && (GetHasShownCmp() || IsInEu());
}

// An age of exactly EXPIRE_TIME counts as expired. Without a stored time the age starts at 60
// days, so the first expiry is 379 - 60 = 319 days away.
bool CmpUtil::IsConsentExpired() {
  const Engine::DateTime last = GetLastShowCmpTime();
  const std::string text = last.Text("MM/dd/yyyy HH:mm:ss");
  Engine::Log::Info("Last Shown Cmp Time ====== " + text);
  if (Engine::Clock::UtcMilliseconds() - DateTimeToUnixMs(last) < EXPIRE_TIME) return false;
  Engine::Log::Info("Consent Expired! last consent updateTime = " + text);
  return true;
}

Engine::DateTime CmpUtil::GetLastShowCmpTime() {
  // This is 5,184,000,000, more than 32 bits hold, so the product must start as int64_t.
  constexpr int64_t kSixtyDays = int64_t{60} * 24 * 3600 * 1000;
  int64_t last = ConfigUtil::GetLongField(ConfigType::LastShowCmpTime);
  if (last <= 0) {
    last = Engine::Clock::UtcMilliseconds() - kSixtyDays;
    // Stored so that the age grows from now on. Otherwise each call would find 60 days again and
    // the consent would never expire.
    ConfigUtil::ModifyField(ConfigType::LastShowCmpTime, last);
  }
  return UnixMsToDateTime(last);
}

void CmpUtil::SaveLastShowCmpTime() {
  ConfigUtil::ModifyField(ConfigType::LastShowCmpTime, Engine::Clock::UtcMilliseconds());
}

// ---- Dialogs ----

void CmpUtil::InitCmp(bool forceShowCmp, Finished finishCallback) {
  Engine::Log::Info("begin init");
  const double begin = Engine::Clock::AwakeTime();
  StartConsentService(true, [=](const std::optional<Engine::ConsentNeed>& need) {
    // After a failure neither the flag nor the time is touched.
    if (!need) return finishCallback(ShowCmpState::Failed);
    CmpTrackLog(Engine::Format("Init Succeed: cost={0}ms shouldCollectConsent={1}, forceShow={2}",
                               Engine::ToInteger<int64_t>((Engine::Clock::AwakeTime() - begin) * 1000),
                               need->shouldCollect, forceShowCmp));
    const bool isInEea = IsEea(need->countryCode);
    Engine::Log::Info(Engine::Format("Dma location = {0}, isEEA = {1}", need->countryCode, isInEea));
    if (need->shouldCollect || forceShowCmp) return ShowStartDialog(finishCallback);
    // No new answer was needed. In the EEA the answers that the service already holds will be
    // applied, elsewhere everything is granted.
    DoAnswersApply() = isInEea;
    // A skipped dialog also starts the expiry period anew.
    SaveLastShowCmpTime();
    finishCallback(ShowCmpState::Skipped);
  });
}

void CmpUtil::ReShowCmp(Finished callback) {
  CmpTrackLog("show cmp from setting", false);
  if (ConsentDialog::Current().isInitialised()) return ShowSettingsDialog(callback);
  Engine::Log::Info("begin Re init");
  // Only whether the service has started matters here. The player opened the dialog himself, so it
  // is shown even if the service says that no answer must be collected.
  StartConsentService(false, [callback](const std::optional<Engine::ConsentNeed>& need) {
    if (!need) return;
    CmpTrackLog("Init from setting Succeed", false);
    ShowSettingsDialog(callback);
  });
}

// ---- Passing the answer on ----

void CmpUtil::LateApplyConsent() {
  if (DoAnswersApply()) {
    ApplyAnswers(ConsentDialog::Current().consents(), kAppliedLine);
    Engine::Log::Info("Late Apply Consent");
  } else {
    SetSDKNonEea();
  }
  SetHasShownCmp();  // last, so that the answer is stored by then
}

void CmpUtil::ApplyStoredConsent() {
  // Both fields must be true booleans. A record such as {"eea": true}, left when the answer wasn't
  // known, goes on to the consent service. If that finds an answer, ApplyAnswers stores it, and
  // the next start needs no question.
  const JSONObject answer = ConfigUtil::GetField(ConfigType::CmpAnswer);
  const JSONObject isEea = answer.GetField("eea"), isGranted = answer.GetField("granted");
  if (isEea.IsBool() && isGranted.IsBool()) return TellServicesOfConsent(isEea.b(), isGranted.b());
  // Older programs have stored none.
  StartConsentService(true, [](const std::optional<Engine::ConsentNeed>& need) {
    if (need) ApplyAnswers(ConsentDialog::Current().consents(), kAppliedLine, IsEea(need->countryCode));
  });
}

// Stored as eea = false and granted = true, so ApplyStoredConsent repeats the same at later
// starts.
void CmpUtil::SetSDKNonEea() {
  TellServicesOfConsent(false, true);
  CmpTrackLog("Set SDK non-EEA");
}

void CmpUtil::SetSDKAllConsent() {
  TellServicesOfConsent(true, true);
  Engine::Log::Info("Set SDK All Consent");
}

// ---- Lines ----

void CmpUtil::CmpTrackLog(const std::string& content, bool isFirstCmp) {
  TrackConsent(std::string(kConsentTag) + (isFirstCmp ? "" : "[Setting]"), content);
}

void CmpUtil::PrivacyTrackLog(const std::string& content) {
  TrackConsent("[GDPR_TRACK][Privacy]", content);
}

void CmpUtil::CmpLog(const std::string& content) {
  // The inner parentheses make a std::string first; two plain C strings cannot be added.
  if (!Const::IS_RELEASE && !content.empty()) Debuger::LogError(kConsentTag + (" " + content));
}

// ---- The consent string ----

std::optional<std::string> CmpUtil::GetNativeTcString() {
  using Engine::JavaObject;
  if (IsIOS()) return {};
  try {
    const JavaObject preferences = JavaObject::From(JavaObject::Class("android.preference.PreferenceManager")
                                                        .Call("getDefaultSharedPreferences", {JavaObject::Activity()}));
    // The "" is the default for a missing key, so a player without a consent string gives "" and
    // not a failure.
    return preferences.Call("getString", {PREF_KEY_TC_STRING, ""}).Text();
  } catch (const std::exception& error) {
    Engine::Log::Error(std::string("GetAndroidTcString Failed: ") + error.what());
    return {};
  }
}

bool CmpUtil::GetConsentLastUpdatedTime(Engine::DateTime& time) {
  // A failure to read the string is treated like an empty one: the result is false and the time
  // 1970.
  const std::string tcString = GetNativeTcString().value_or("");
  Engine::Log::Info("Get TCString = " + tcString);
  return GetConsentLastUpdatedTime(tcString, time);
}

bool CmpUtil::GetConsentLastUpdatedTime(std::string_view tcString, Engine::DateTime& time) {
  constexpr int32_t kVersionBits = 6, kTimeBits = 36;
  // Set before anything can fail, so each return of false leaves the start of 1970.
  time = OriginDateTime();
  if (tcString.empty()) return false;
  try {
    // Only the part before the first "." holds the times. Without a "." find gives npos, and
    // substr takes the whole string.
    const std::string coreSegment(tcString.substr(0, tcString.find('.')));
    MV::Tcf::ConsentBitReader reader(MV::Tcf::BriefBase64Converter::Decode(coreSegment));
    // Version and creation time are read only to move on to the update time. The three numbers
    // take 6 + 36 + 36 = 78 bits, so the decoded part needs at least 10 bytes.
    reader.ReadInt(kVersionBits);
    reader.ReadLong(kTimeBits);  // when it was created
    const int64_t tenths = reader.ReadLong(kTimeBits);
    // The reader gives zeros behind the data, so a cut string would otherwise yield a wrong time
    // that looks valid. The error is caught below.
    if (reader.IsPastEnd()) throw Engine::FormatError("The consent string is too short.");
    // The string counts tenths of a second: 17,000,000,000 becomes 1,700,000,000,000 milliseconds.
    time = UnixMsToDateTime(tenths * 100);
    return true;
  } catch (const Engine::FormatError& error) {
    Engine::Log::Error("GetConsentLastUpdatedTime Error: " + error.Message());
    return false;
  }
}
