// The part of LoadingCtl that starts the ad and attribution services and asks for the player's consent.

#include <memory>
#include <optional>
#include <string>

#include "core/account/LoginModel.h"
#include "core/bus/MsgManager.h"
#include "core/cipher/Secrets.h"
#include "core/device/DeviceTexts.h"
#include "core/device/ExportFunction.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "data/tables/DataOp.h"
#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/values/Conversion.h"
#include "engine/values/Format.h"
#include "engine/values/TypeInfo.h"
#include "services/ads/MaxSDKUtil.h"
#include "services/consent/AppTrackingTransparency.h"
#include "services/consent/CmpUtil.h"
#include "services/consent/PrivacyAlert.h"
#include "services/reports/StatAdjust.h"
#include "startup/loading/ConsentDecision.h"
#include "startup/loading/LoadingCtl.h"
#include "startup/loading/Marks.h"
#include "telemetry/LogUtil.h"

using Engine::Routine;
using Startup::ConsentFacts;
using Startup::ConsentPrompt;
using Startup::MarkProgress;

namespace {

// What the services have answered. They share it, because they may answer after the routine has been stopped.
struct ConsentAnswers {
  bool isMaxSDKInitFinished = false;
  // Empty until the consent service answers, which also covers a dialog that was never opened.
  // ApplyConsent relies on that difference.
  std::optional<CmpUtil::ShowCmpState> dialog;
  // Shown and closed are separate because a notice may turn out to have nothing to show, and then
  // nobody must wait for its closing.
  bool isNoticeShown = false, isNoticeClosed = false;
  bool hasTrackingAnswer = false;
};
using SharedAnswers = std::shared_ptr<ConsentAnswers>;

void StartAdMediation(const SharedAnswers& answers) {
  // The lambda holds a share of the answers, so a late start writes to living memory even if the
  // routine is gone.
  const auto onStarted = [answers] {
    answers->isMaxSDKInitFinished = true;
    MarkProgress(500);
  };
  MaxSDKUtil::Init(onStarted,
                   {{"consent_flow_enabled", "false"}, {"eifc", Secrets::Get("identifiers.adMediation.eifc")}});
}

Routine WaitForAdMediation(SharedAnswers answers) {
  // The deadline is fixed once, before the loop. Running past it cancels nothing: the service may
  // still start later, set the flag and mark 500.
  const double end = Engine::Clock::AwakeTime() + DataOp::GetMaxInitLimitTime();
  while (!answers->isMaxSDKInitFinished && Engine::Clock::AwakeTime() < end) co_await Engine::NextFrame();
}

ConsentFacts ReadConsentFacts() {
  // isInEu stays empty here, because it can only be asked for once the ad mediation has started;
  // IdfaShowAndMaxInit fills it in.
  ConsentFacts facts;
  facts.hasShownCmp = CmpUtil::GetHasShownCmp();
  facts.cmpSwitch = CmpUtil::NeedShowCmp();
  // Expiry is asked for only when the dialog is switched on and was shown before. A player who
  // never saw it has nothing that could expire.
  facts.isExpired = facts.cmpSwitch && facts.hasShownCmp && CmpUtil::IsConsentExpired();
  facts.isForcedByTester = Const::ForceShowCmp;
  facts.hasShownNotice = ConfigUtil::GetBoolField(ConfigType::PrivacyNotify);
  return facts;
}

Routine ShowConsentDialog(SharedAnswers answers, bool forceShowCmp) {
  MarkProgress(550);
  CmpUtil::CmpTrackLog(std::string("Show Cmp platform=") + GetPlatform(), true);
  // There is no deadline here, unlike the wait for the ad mediation: loading goes on only when the
  // service calls back, with whatever state.
  CmpUtil::InitCmp(forceShowCmp, [answers](CmpUtil::ShowCmpState state) { answers->dialog = state; });
  while (!answers->dialog) co_await Engine::NextFrame();
  // Any other state also ends the wait, but leaves 600 unmarked.
  if (answers->dialog == CmpUtil::ShowCmpState::Succeed) MarkProgress(600);
}

Routine ShowPrivacyNotice(SharedAnswers answers) {
  MarkProgress(551);
  CmpUtil::PrivacyTrackLog(std::string("Show Privacy Policy platform=") + GetPlatform());
  const auto onClosed = [answers] { answers->isNoticeClosed = true; };
  if (IsAndroid()) {
    // On Android the call itself tells whether a notice has appeared; on iOS that is decided by
    // the text being there.
    answers->isNoticeShown = CmpUtil::ShowPolicyPop(onClosed);
  } else if (IsIOS() && !DataOp::GetUserPrivacyValueByKey("ui2_content").empty()) {
    answers->isNoticeShown = true;
    LoadingCtl::OpenPrivacyAlert(onClosed);
  }
  // Without its text, which the server may have forgotten, it is due again at the next start.
  if (!answers->isNoticeShown) co_return;
  while (!answers->isNoticeClosed) co_await Engine::NextFrame();
  // Stored only after the player has closed the notice. If he quits while it is open, the field
  // stays unset and the notice is due again.
  MarkProgress(700);
  ConfigUtil::ModifyField(ConfigType::PrivacyNotify, true);
}

bool MustAskForTracking() {
  // The order of the tests matters: the system's tracking status is asked for only on iOS from
  // 14.5 on. Once the player has decided, the status is no longer notDetermined and he isn't asked
  // again.
  return IsIOS() && ExportFunction::GetOSVersion() >= 14.5f &&
         AppTrackingTransparency::status() == AppTrackingTransparency::AuthorizationStatus::notDetermined;
}

Routine AskForTracking(SharedAnswers answers) {
  // Which answer he gave is ignored here; the wait needs only the fact that there is one.
  AppTrackingTransparency::RequestAppTrackingAuthorization([answers](int32_t) { answers->hasTrackingAnswer = true; });
  while (!answers->hasTrackingAnswer) co_await Engine::NextFrame();
  // Comes after the answer, because that decides whether iOS gives out the real advertising
  // identifier.
  CleanCacheIdfa();
}

// Nobody gets a consent that the player hasn't given: after a failed dialog only an earlier answer is applied, perhaps
// one that he gave just before he left the game, and the dialog is due again at the next start.
void ApplyConsent(const ConsentAnswers& answers, bool hasShownCmp) {
  if (Engine::Application::current.isEditor) return;
  // Three cases: a dialog that ended in any state but Failed applies its new outcome; a failed
  // one, or none now but one at an earlier start, applies what is stored; a player who has never
  // had a dialog is set as outside the region.
  if (answers.dialog && answers.dialog != CmpUtil::ShowCmpState::Failed) {
    CmpUtil::LateApplyConsent();
  } else if (answers.dialog || hasShownCmp) {
    CmpUtil::ApplyStoredConsent();
  } else {
    CmpUtil::SetSDKNonEea();
  }
}

void ReportFirstStart() {
  const std::string line =
      Engine::Format("[GDPR_TRACKING][UiSettingInfo]platform={0}, AppTrackingStatus=Authorized", GetPlatform());
  LogUtil::OperateLog(line);
  LogManager::CBLog(CB_LOG_TYPE::LOADING, line, {}, true);
}

}  // namespace

Routine LoadingCtl::IdfaShowAndMaxInit(bool initMax, bool initAdjust, bool isWhiteListUser) {
  // Read once at the top, so that all the steps below agree on whether this is the first start.
  const bool isFirstTime = LoginModel::IsNewInstallAccount();
  const auto answers = std::make_shared<ConsentAnswers>();
  if (initMax) {
    StartAdMediation(answers);
    // A first start waits for the ad mediation in any case. Later starts go on at once and wait
    // below only if the dialog is due.
    if (isFirstTime) co_await WaitForAdMediation(answers);
    CleanCacheIdfa();
  }

  ConsentFacts facts = ReadConsentFacts();
  if (facts.IsDialogDue()) {
    if (initMax && !isFirstTime) co_await WaitForAdMediation(answers);
    // The region is read only from a service that has started. Otherwise, also when initMax is
    // false, isInEu stays empty and DecideConsent picks the plain Dialog, unless a tester forces
    // it.
    if (answers->isMaxSDKInitFinished) {
      facts.isInEu = CmpUtil::IsInEu();
    } else {
      CmpUtil::CmpLog("Max SDK 初始化超时");
    }
  }

  const ConsentPrompt prompt = Startup::DecideConsent(facts);
  if (prompt == ConsentPrompt::Dialog || prompt == ConsentPrompt::ForcedDialog) {
    co_await ShowConsentDialog(answers, prompt == ConsentPrompt::ForcedDialog);
  }
  const bool loadingHasShownCMP = answers->dialog == CmpUtil::ShowCmpState::Succeed;
  // The facts still date from before the dialog. If a first dialog fails, hasShownCmp is false and
  // the notice follows, unless it was shown earlier; if the renewal of an expired consent fails,
  // hasShownCmp is true and no notice comes.
  if (!loadingHasShownCMP && facts.IsNoticeDue()) co_await ShowPrivacyNotice(answers);
  // Neither a successful dialog nor a notice: the progress marks are set here in their place.
  if (!loadingHasShownCMP && !answers->isNoticeShown) {
    MarkProgress(552);
    MarkProgress(800);
  }

  // Asked before the attribution service starts, so that its start finds the player's answer
  // already given.
  if (MustAskForTracking()) co_await AskForTracking(answers);
  if (initAdjust) {
    // Set ahead of Init, so the value is in place when the service starts.
    StatAdjust::IsWhiteListUser = isWhiteListUser;
    StatAdjust::Init();
  }
  // hasShownCmp is the value from before this start's dialog, so it speaks only of an earlier
  // answer.
  ApplyConsent(*answers, facts.hasShownCmp);
  if (isFirstTime) ReportFirstStart();
}

void LoadingCtl::OpenPrivacyAlert(Engine::Callback<void()> callback) {
  // Both handlers are set before Show, and they replace those of an earlier alert. Only the button
  // calls back.
  PrivacyAlert::onClickButton = [callback](std::string) { callback(); };
  // Following a link dismisses the alert.
  PrivacyAlert::onClickLink = [callback](std::string) { OpenPrivacyAlert(callback); };
  PrivacyAlert::Show(DataOp::GetUserPrivacyValueByKey("ui2_title"), DataOp::GetUserPrivacyValueByKey("ui2_content"),
                     DataOp::GetUserPrivacyValueByKey("ui2_button"));
}

void LoadingCtl::OpenPrivacyWindow(Engine::Callback<void()> callback) {
  // Who quits without agreeing is asked again.
  const Engine::Callback<void()> onAgreed = [callback] {
    // Stored before the callback runs, so whatever it starts already finds the notice as agreed
    // to.
    ConfigUtil::ModifyField(ConfigType::PrivacyNotify, true);
    callback();
  };
  if (DataOp::HasIdfaAd()) {
    OpenPrivacyAlert(onAgreed);
  } else {
    // The bus carries script values, so the callback is converted. The window that answers this
    // message has to call it on agreement.
    MsgManager::Broadcast("PrivacyAsk:action_open",
                          {{"m_ok_callback", Engine::Conversion<Engine::Callback<void()>>::To(onAgreed)}});
  }
}
