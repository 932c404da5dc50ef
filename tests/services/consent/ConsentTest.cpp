/*
 * Checks how the player's consent is asked for, stored and passed on to attribution and analytics,
 * along with the policy window and the readers of consent strings. The fixture fakes the consent
 * service: need decides whether it is reachable, and answers holds what the player chose. Tests
 * then read the service record through TakeApplied, which turns the calls into a short text. An
 * answer can be stored at one moment and applied at another, so some tests empty the record before
 * they look at the applying alone.
 */
#include <gmock/gmock.h>

#include <thread>

#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "data/servertables/BinDatabase.h"
#include "data/servertables/Database.h"
#include "engine/device/Clock.h"
#include "engine/phone/ConsentDialog.h"
#include "engine/phone/JavaControl.h"
#include "engine/values/TypeInfo.h"
#include "services/ServiceWorld.h"
#include "services/consent/CmpUtil.h"
#include "services/consent/Tcf.h"
#include "services/reports/FirebaseUtil.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct ConsentTest : testing::Test {
  // The service answers twice, as it may.
  ConsentTest() {
    Engine::Analytics::Current().checkDependencies = [](const auto& answer) {
      answer(Engine::DependencyStatus::Available);
    };
    // Init asks for the dependency check, so the fake answer has to be set first.
    FirebaseUtil::Init();
    Engine::ConsentDialog& dialog = Engine::ConsentDialog::Current();
    dialog.initialise = [this](const Engine::ConsentOptions& options, const auto& ready, const auto& failed) {
      settingsId = options.settingsId;
      // With a need set, success is followed by a failure, and the first answer has to win. With
      // none, the service is simply offline.
      if (need) ready(*need);
      failed("offline");
    };
    dialog.consents = [this] { return answers; };
    dialog.showFirstLayer = [this](const auto& dismissed) {
      for (int i = 0; i < 2; ++i) dismissed({Engine::ConsentInteraction::DenyAll, answers});
    };
  }

  static void SetTable(const std::string& name, std::string_view json) {
    BinDatabase::AddTable(name, 1, {json.begin(), json.end()}, 0, 1);
  }
  // What attribution and analytics have heard: "eea personalization Denied".
  std::string TakeApplied() {
    // Taking the record empties it, so the text covers what was sent since the last call, and
    // stays empty if nothing was.
    std::string applied;
    for (const std::string& call : record.Take()) {
      if (call.starts_with("Attribution.share")) {
        const JSONObject options(call.substr(call.find('[')));
        applied += options.GetListAt(0).GetField("value").str() + " " + options.GetListAt(1).GetField("value").str();
      }
      // One value of 0 in the call is enough for denied.
      if (call.starts_with("Analytics.setConsent")) applied += call.find(":0") == call.npos ? " granted" : " denied";
    }
    return applied;
  }

  ServiceWorld world;
  Engine::ServiceRecord record;
  std::optional<Engine::ConsentNeed> need;
  std::vector<Engine::ServiceConsent> answers = {{"other", true}, {"kaTiq9cRW", false}};
  std::string settingsId;
};

TEST_F(ConsentTest, TheStartDialogDecidesWhatIsApplied) {
  using enum CmpUtil::ShowCmpState;
  struct Case {
    std::optional<Engine::ConsentNeed> need;
    bool isForced;
    CmpUtil::ShowCmpState state;
    const char* applied;
  };
  // Without a need, US is applied as granted but NO as denied, with its first value 1. A forced
  // dialog is shown even without a need, and when the service is offline nothing is applied.
  const Case cases[] = {{{{true, "US"}}, false, Succeed, "1 0 denied"},
                        {{{false, "US"}}, false, Skipped, "0 1 granted"},
                        {{{false, "US"}}, true, Succeed, "1 0 denied"},
                        {{{false, "NO"}}, false, Skipped, "1 0 denied"},
                        {{}, true, Failed, ""}};
  for (const Case& each : cases) {
    need = each.need;
    std::vector<CmpUtil::ShowCmpState> states;
    CmpUtil::InitCmp(each.isForced, [&](CmpUtil::ShowCmpState state) { states.push_back(state); });
    // One state for each start, although the fake answers twice.
    EXPECT_THAT(states, ElementsAre(each.state));
    // InitCmp leaves the applying to this call, unlike ReShowCmp in the next test.
    if (each.need) CmpUtil::LateApplyConsent();
    EXPECT_EQ(TakeApplied(), each.applied);
  }
  EXPECT_TRUE(CmpUtil::GetHasShownCmp());
  EXPECT_THAT(world.operationLog, Contains("[GDPR_TRACK][CMP] consent result: interaction=DenyAll"));
}

TEST_F(ConsentTest, TheSettingsDialogAppliesItsAnswerItself) {
  Const::APP_ID = "app";
  // The row is found by APP_ID. Its settings are JSON text inside a JSON string, hence the escaped
  // quotes.
  SetTable("op_client_conf",
           R"({"app":{"extra_info":"{\"show_cmp\":{\"android\":1},\"cmp_setting_id\":{\"android\":\"123456789\"}}"}})");
  const char* show =
      "note(CmpUtil.CanReShowCmp()) CmpUtil.ReShowCmp(function(state) note(state == CmpUtil.ShowCmpState.Succeed) end)";
  world.Run(show);
  // The service is offline, so the callback leaves no note.
  EXPECT_THAT(world.TakeNotes(), ElementsAre("false"));
  need.emplace();
  world.Run(show);
  EXPECT_THAT(world.TakeNotes(), ElementsAre("false", "true"));
  EXPECT_EQ(TakeApplied(), "1 0 denied");
  EXPECT_TRUE(CmpUtil::CanReShowCmp());
  EXPECT_EQ(settingsId, "123456789");
}

// The scripts start analytics, so a player who leaves early has told only this device.
TEST_F(ConsentTest, EachStartTellsTheServicesWhatWasAnsweredLast) {
  const auto startAnew = [&] {
    // Drops the calls made so far, so the result shows what the stored answer alone brings about.
    record.Take();
    CmpUtil::ApplyStoredConsent();
    return TakeApplied();
  };
  need = {true, "GB"};
  CmpUtil::InitCmp(false, {});
  EXPECT_EQ(startAnew(), "1 0 denied") << "he has left before the answer was applied";
  // The fake dialog still reports DenyAll, so it is this entry, not the interaction, that turns
  // the result to granted.
  answers[1].isGranted = true;
  CmpUtil::ReShowCmp({});
  EXPECT_EQ(startAnew(), "1 1 granted");
  CmpUtil::SetSDKNonEea();
  EXPECT_EQ(startAnew(), "0 1 granted");

  // Older programs have stored only that the dialog was shown.
  answers[1].isGranted = false;
  for (const auto& [country, applied] : {std::pair("DE", "1 0 denied"), {"GB", "0 0 denied"}}) {
    // With the stored answer emptied, the first start has to learn from the service. The second
    // finds the service offline and repeats the result from storage.
    ConfigUtil::ModifyField(ConfigType::CmpAnswer, JSONObject::Type::OBJECT);
    need = {true, country};
    EXPECT_EQ(startAnew(), applied);
    need.reset();
    EXPECT_EQ(startAnew(), applied) << "it is stored now";
  }
}

// Does without the fixture, whose constructor would already have run FirebaseUtil::Init.
TEST(Consent, IsToldBeforeTheFirstEvent) {
  const ServiceWorld world;
  Engine::ServiceRecord record;
  Engine::Analytics::Current().checkDependencies = [](const auto& answer) {
    answer(Engine::DependencyStatus::Available);
  };
  CmpUtil::SetSDKAllConsent();
  record.Take();
  FirebaseUtil::Init();
  EXPECT_THAT(record.Take().at(1), testing::StartsWith("Analytics.setConsent")) << "behind the check";
}

TEST_F(ConsentTest, ConsentExpiresAfter379Days) {
  const int64_t now = Engine::Clock::UtcMilliseconds();
  EXPECT_FALSE(CmpUtil::IsConsentExpired());
  // With no dialog shown yet, the time reads as 60 days ago: 60 times 86'400'000 ms.
  EXPECT_EQ(ConfigUtil::GetLongField(ConfigType::LastShowCmpTime), now - 5'184'000'000);
  // The limit itself counts as expired, and one millisecond less does not. A time one second ahead
  // of the clock is not expired either.
  for (const auto& [age, isExpired] :
       {std::pair(CmpUtil::EXPIRE_TIME - 1, false), {CmpUtil::EXPIRE_TIME, true}, {-1000, false}}) {
    ConfigUtil::ModifyField(ConfigType::LastShowCmpTime, now - age);
    EXPECT_EQ(CmpUtil::IsConsentExpired(), isExpired) << age;
  }
}

TEST_F(ConsentTest, ThePolicyPopAlwaysFinishesOnceOnTheMainThread) {
  const char* show = "CmpUtil.ShowPolicyPop(function() note('closed') end)";
  world.Run(show);
  EXPECT_THAT(world.operationLog,
              ElementsAre("[GDPR_TRACK][Privacy] Error: Empty content from op_client_doc_privacy_policy"));
  // A name with an address in braces becomes the bare name, terms, while {x} has no address and
  // stays as it is.
  SetTable("op_client_doc_privacy_policy",
           R"({"ui2_title":"T","ui2_content":"See {terms@https://t} {x}.","ui2_button":"OK"})");
  record.Take();
  world.Run(show);
  EXPECT_THAT(record.Take(),
              testing::IsSupersetOf({"com.mavo.application.MVCmpUtil.SetUrl https://t",
                                     "com.mavo.application.MVCmpUtil.SetContent T See terms {x}. OK terms xxxxxx"}));
  // With no Java class there is no window to close, and the callback still has to come.
  Engine::JavaControl::RemoveClass("com.mavo.application.MVCmpUtil");
  world.Run(show);
  EXPECT_THAT(world.TakeNotes(), ElementsAre("closed", "closed", "closed"));

  const auto nothing = [](const auto&) { return Engine::Value(); };
  // Calls back twice from another thread and waits for it, so both calls are over before the
  // script goes on. The note still waits for a frame, and comes once.
  const auto closeOnThread = [](const Engine::JavaObject::Arguments& arguments) {
    const Engine::JavaObject callback = Engine::JavaObject::From(arguments[1]);
    std::thread([&] { callback.Call("OnCallback"), callback.Call("OnCallback"); }).join();
    return Engine::Value();
  };
  Engine::JavaControl::SetClass(
      {"com.mavo.application.MVCmpUtil",
       {{"SetUrl", nothing}, {"SetSDKKey", nothing}, {"SetContent", nothing}, {"ShowPolicyPop", closeOnThread}}});
  world.Run(show);
  EXPECT_THAT(world.TakeNotes(), IsEmpty());
  world.Step();
  EXPECT_THAT(world.TakeNotes(), ElementsAre("closed"));
}

TEST_F(ConsentTest, ScriptsReadConsentStringsAndLinkMarks) {
  // Twelve characters of six bits are too short to give a time, fourteen are enough, and what
  // follows the dot does no harm. The link's indices count characters, not bytes, in the text
  // before parsing: 2 is its opening brace and 16 its closing one. {b@mail} is no link and stays.
  // The encoder writes - and _ for 62 and 63, and reading 9 bits of a single byte still gives 9.
  world.Run(R"(for _, text in ipairs({'COw7tUAO5rKAAA', 'COw7tUAO5rKAAA.!', 'COw7tUAO5rKA', '?', ''}) do
                 note(CmpUtil.GetConsentLastUpdatedTime(text))
               end
               note((CmpUtil.GetConsentLastUpdatedTime()))
               local text, items = PrivacyAlert.ParseText('é {a@ https://x } {b@mail} {')
               note(text, items.Count, items[0].startIndex, items[0].endIndex, items[0].url)
               note(MV.Tcf.BriefBase64Converter.Encode('\xFB\xFF\xBF'), #MV.Tcf.ConsentBitReader('\xFF'):ReadBits(9)))");
  const std::string never = "false 01/01/1970 00:00:00";
  EXPECT_THAT(world.TakeNotes(), ElementsAre("true 09/13/2020 12:26:40", "true 09/13/2020 12:26:40", never, never,
                                             never, "false", "é a {b@mail} { 1 2 16 https://x", "-_-_ 9"));
}

// A number ends at two ones in a row, and the ones before the last stand for 1, 2, 3, 5 and so on.
// So 011 is 2, 1011 is 1 + 3 = 4, and 11, split over the two bytes, is 1. The seven zeros left
// have no end, which is a format error.
TEST(ConsentBitReader, ReadsNumbersAndEndsAtBadOnes) {
  using MV::Tcf::ConsentBitReader;
  ConsentBitReader reader({0b011'1011'1, 0b1'0000000});
  EXPECT_EQ(reader.ReadFib(), 2);
  EXPECT_EQ(reader.ReadFib(), 4);
  EXPECT_EQ(reader.ReadFib(), 1);
  EXPECT_THROW(reader.ReadFib(), Engine::FormatError);
  EXPECT_THROW(reader.ReadLong(65), Engine::RangeError);
  EXPECT_THROW(reader.ReadInt(0), Engine::RangeError);
  // The missing ninth bit reads as 0, so eight ones become 0x1FE.
  EXPECT_EQ(ConsentBitReader({0xFF}).ReadInt(9), 0x1FE);
  EXPECT_EQ(ConsentBitReader({0xFF, 0xFF, 0xFF, 0xFF}).ReadInt(32), -1);
  // 104 zero bits put the first one at the 105th place, whose Fibonacci number is far beyond 64
  // bits.
  Engine::Bytes huge(13, 0);
  huge.push_back(0xC0);
  EXPECT_THROW(ConsentBitReader(huge).ReadFib(), Engine::FormatError);
}

}  // namespace
