/*
 * Runs the consent step of the loading with faked phone services and compares the codes that it
 * records, in order. The decision itself is first checked as a plain table of facts and prompts.
 * The fixture then plays the whole routine frame by frame. Since each run makes a new controller,
 * what differs between two runs of one test comes from the settings that the earlier run stored or
 * the test changed.
 */
#include <gmock/gmock.h>

#include <optional>
#include <string>

#include "core/settings/Const.h"
#include "data/servertables/BinDatabase.h"
#include "engine/phone/AdMediation.h"
#include "engine/phone/ConsentDialog.h"
#include "engine/phone/FriendlyServices.h"
#include "engine/values/TypeInfo.h"
#include "services/reports/StatAdjust.h"
#include "startup/WindowTest.h"
#include "startup/loading/ConsentDecision.h"
#include "startup/loading/LoadingCtl.h"

using Startup::ConsentFacts;
using Startup::ConsentPrompt;

namespace {

TEST(ConsentDecision, IsDialogNoticeOrNothing) {
  using enum ConsentPrompt;
  // The region is optional, and unknown differs from outside: with the switch on, unknown gives
  // Dialog and false gives Notice. A consent dialog already shown returns when it has expired
  // inside the region or when a tester forces it, but an expired one outside the region does not.
  const std::pair<ConsentFacts, ConsentPrompt> cases[] = {
      {{}, Notice},
      {{.hasShownNotice = true}, Nothing},
      {{.isForcedByTester = true}, Notice},
      {{.cmpSwitch = true}, Dialog},
      {{.cmpSwitch = true, .isInEu = true}, ForcedDialog},
      {{.cmpSwitch = true, .isInEu = false}, Notice},
      {{.cmpSwitch = true, .hasShownCmp = true}, Nothing},
      {{.cmpSwitch = true, .hasShownCmp = true, .isExpired = true, .isInEu = true}, ForcedDialog},
      {{.cmpSwitch = true, .hasShownCmp = true, .isExpired = true, .isInEu = false}, Nothing},
      {{.cmpSwitch = true, .hasShownCmp = true, .isForcedByTester = true}, ForcedDialog},
  };
  // The printed number is the index of the failing case, got from its distance to the start of the
  // array.
  for (const auto& each : cases) EXPECT_EQ(Startup::DecideConsent(each.first), each.second) << &each - cases;
}

class ConsentStep : public WindowTest {
 protected:
  explicit ConsentStep(bool hasNotice = true) {
    Engine::UseFriendlyServices();
    Const::IS_RELEASE = false;
    Const::APP_ID = "app";
    // The entry is filed under the same "app" that APP_ID holds. Its extra_info is JSON inside a
    // JSON string, hence the second level of quotes.
    SetTable("op_client_conf", R"({"app": {"extra_info": "{\"show_cmp\": {\"android\": 1}}"}})");
    if (hasNotice) SetTable("op_client_doc_privacy_policy", R"({"ui2_title":"T","ui2_content":"C","ui2_button":"B"})");
  }
  static void SetTable(const std::string& name, std::string_view json) {
    BinDatabase::AddTable(name, 0, {json.begin(), json.end()}, 1, 0);
  }

  // The steps that it has recorded.
  std::string Run(bool initMax = true) {
    auto* controller = world.Make("loading")->Add<LoadingCtl>();
    const Engine::RoutineHandle step = controller->StartRoutine(controller->IdfaShowAndMaxInit(initMax, true, true));
    // Frames of 0.1 seconds keep the waiting measurable in `seconds`. The limit of 20 makes a step
    // that hangs fail the check below rather than block the test.
    for (seconds = 0; step.IsRunning() && seconds < 20; seconds += 0.1) world.Step(1, 0.1);
    EXPECT_FALSE(step.IsRunning());
    // Without this extra frame the last step would be missing from the list.
    world.Step();
    return TakeLoadingSteps();
  }
  bool HasLogged(std::string_view words) const {
    return Engine::Join(world.log.Texts(), "\n").find(words) != words.npos;
  }

  double seconds = 0;
};

TEST_F(ConsentStep, OutsideTheRegionTheNoticeIsShownOnce) {
  EXPECT_EQ(Run(), "500 551 700");
  EXPECT_TRUE(StatAdjust::IsWhiteListUser);
  EXPECT_THAT(operationLog,
              testing::Contains("[GDPR_TRACKING][UiSettingInfo]platform=android, AppTrackingStatus=Authorized"));
  EXPECT_EQ(Run(), "500 552 800");
}

struct ConsentStepWithoutNotice : ConsentStep {
  ConsentStepWithoutNotice() : ConsentStep(false) {}
};

TEST_F(ConsentStepWithoutNotice, WhatNobodyHasSeenIsDueAgain) {
  // There is no text for the notice, so it cannot appear and must not be stored as shown. Once the
  // table exists, the next run shows it as if for the first time, and the run after that does not.
  EXPECT_EQ(Run(), "500 551 552 800");
  SetTable("op_client_doc_privacy_policy", R"({"ui2_title":"T","ui2_content":"C","ui2_button":"B"})");
  EXPECT_EQ(Run(), "500 551 700");
  EXPECT_EQ(Run(), "500 552 800");
}

TEST_F(ConsentStep, InsideTheRegionTheDialogIsShownOnceUnlessATesterForcesIt) {
  Engine::AdMediation::Current().region = [] { return std::optional(Engine::ConsentRegion::Gdpr); };
  EXPECT_EQ(Run(), "500 550 600");
  EXPECT_EQ(Run(), "500 552 800");
  Const::ForceShowCmp = true;
  EXPECT_EQ(Run(), "500 550 600");
}

TEST_F(ConsentStep, ASilentAdServiceIsAwaitedOnce) {
  // The service starts but does not report back, so the step has to give up by itself, here after
  // about 5.5 seconds.
  Engine::AdMediation::Current().initialise = [] {};
  for (int run = 0; run < 2; ++run) {
    // The consent service finds no need for its dialog, and skips it.
    EXPECT_EQ(Run(), run == 0 ? "550 551 700" : "550 552 800");
    EXPECT_NEAR(seconds, 5.5, 0.6);
    // Makes the consent dialog due again for the second run, while the notice stays marked as
    // shown.
    ConfigUtil::ModifyField(ConfigType::HasShownCmp, false);
    world.Write("MailCache/mail", "the install is no longer new");
  }
  EXPECT_TRUE(HasLogged("Max SDK 初始化超时"));
}

TEST_F(ConsentStep, AFailedDialogGivesNoConsentAndIsDueAgain) {
  // Kept so that the working dialog can be put back at the end of the test.
  const auto initialise = Engine::ConsentDialog::Current().initialise;
  Engine::ConsentDialog::Current().initialise = [](const auto&, const auto&, const auto& failed) { failed("offline"); };
  Engine::ServiceRecord record;
  EXPECT_EQ(Run(false), "550 551 700");
  // With the ad service left out and a dialog that fails at once, there is nothing to wait for.
  EXPECT_LT(seconds, 1);
  EXPECT_EQ(Run(false), "550 552 800");
  const auto consent = testing::Contains(testing::StartsWith("Attribution.share"));
  EXPECT_THAT(record.Take(), testing::Not(consent));
  // A stored answer is passed on even though the dialog still fails, and a refusal is passed on
  // just like a consent.
  ConfigUtil::ModifyField(ConfigType::CmpAnswer, JSONObject(R"({"eea": true, "granted": false})"));
  EXPECT_EQ(Run(false), "550 552 800");
  EXPECT_THAT(record.Take(), consent) << "he refused, and left before that was applied";
  Engine::ConsentDialog::Current().initialise = initialise;
  Run(false);
  EXPECT_THAT(record.Take(), consent);
}

}  // namespace
