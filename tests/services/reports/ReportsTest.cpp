/*
 * Checks what the game passes on to crash reporting, analytics, push, attribution and social
 * services, and what it holds back or drops. The fixture keeps the answer to the dependency check
 * in endCheck, so each test chooses whether and when the services become available. Scripts or
 * direct calls then act on the managers, and the tests compare the calls collected in record, the
 * notes of the scripts and the logs. Taking the record empties it, so each comparison covers what
 * came since the last one.
 */
#include <gmock/gmock.h>

#include <thread>

#include "core/account/UtilUserData.h"
#include "engine/device/ClockControl.h"
#include "engine/phone/Attribution.h"
#include "engine/phone/CrashReports.h"
#include "engine/phone/Notifications.h"
#include "engine/phone/SocialNetwork.h"
#include "engine/values/TypeInfo.h"
#include "services/ServiceWorld.h"
#include "services/reports/CrashReportAgentManager.h"
#include "services/reports/CrashReportManager.h"
#include "services/reports/FirebaseUtil.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
using testing::StartsWith;

namespace {

struct ReportsTest : testing::Test {
  // The hook must be in place before FirebaseUtil::Init, because it catches the callback that the
  // tests call later. Until then the check stays open.
  ReportsTest() {
    Engine::Analytics::Current().checkDependencies = [this](const auto& answer) { endCheck = answer; };
    FirebaseUtil::Init();
    CrashReportAgentManager::InitWithInfo({{ReportAgentType::FirebaseCrashlytics}});
  }
  // Also discards the calls that the end of the check sets off, so a test sees just its own.
  void MakeAvailable() {
    endCheck(Engine::DependencyStatus::Available);
    record.Take();
  }
  // Empties the whole record: calls with another beginning are thrown away, not left for a later
  // look.
  std::vector<std::string> Calls(std::string_view beginning) {
    std::vector<std::string> calls = record.Take();
    std::erase_if(calls, [&](const std::string& call) { return !call.starts_with(beginning); });
    return calls;
  }

  ServiceWorld world;
  Engine::ServiceRecord record;
  Engine::Callback<void(Engine::DependencyStatus)> endCheck;
};

TEST_F(ReportsTest, TheLastLinesAndThenTheKeysWaitForTheCheck) {
  world.Run(
      "for i = 1, 250 do CrashReportAgentManager.PrintLog('line {0}', {i}) end "
      "CrashReportAgentManager.SetUserId('ann')");
  EXPECT_THAT(Calls("CrashReports"), IsEmpty());
  endCheck(Engine::DependencyStatus::Available);
  const std::vector<std::string> calls = Calls("CrashReports");
  ASSERT_THAT(calls, SizeIs(2 + 200 + 8 + 1));
  EXPECT_EQ(calls[2], "CrashReports.log line 51");
  EXPECT_EQ(calls[201], "CrashReports.log line 250");
  EXPECT_EQ(calls[202], "CrashReports.setCustomKey Environment dev");
  // The test clock stands at 1,600,000,000 seconds after the start of 1970, which is this time in
  // UTC.
  EXPECT_EQ(calls[204], "CrashReports.setCustomKey Init Time 09/13/2020 12:26:40 (UTC+00:00)");
  EXPECT_EQ(calls.back(), "CrashReports.setUserId ann");

  // A second start and a second end of the check must not send the kept lines or the keys again.
  CrashReportAgentManager::InitWithInfo({{ReportAgentType::Bugly}});
  endCheck(Engine::DependencyStatus::Available);
  EXPECT_THAT(record.Take(), IsEmpty());
}

TEST_F(ReportsTest, AFailedCheckDropsEverything) {
  world.Run("FirebaseUtil.CanLogEvent = true FirebaseUtil.GetTokenId(note)");
  FirebaseUtil::SetConsent({});
  // Clears what was recorded before the answer, so that the final look shows only what a failed
  // check lets through.
  record.Take();
  endCheck(Engine::DependencyStatus::Missing);
  world.Run("CrashReportAgentManager.PrintLog('{late}') FirebaseUtil.LogLogin()");
  world.Step();
  EXPECT_THAT(record.Take(), IsEmpty());
  // CanLogEvent is true here, so it is the failed check and not the switch that stops the login
  // event.
  EXPECT_THAT(world.operationLog, ElementsAre("[Firebase]:LogEvent not Available"));
  EXPECT_THAT(world.StepsOf(5), ElementsAre("0", "failed 1"));
}

TEST_F(ReportsTest, ThreadsKeepTheirOrderAndTheServiceMayCallBack) {
  std::mutex mutex;
  std::vector<int> lines;
  Engine::CrashReports::Current().log = [&](const std::string& line) {
    // Calls back into the manager while it hands over the waiting lines; a plain lock held during
    // that call would hang here. Returning also keeps the word away from std::stoi, which would
    // throw.
    if (line == "first") return CrashReportAgentManager::SetUserId("from inside");
    std::this_thread::yield();
    const std::scoped_lock lock(mutex);
    lines.push_back(std::stoi(line));
  };
  CrashReportAgentManager::PrintLog("first");
  std::atomic<int> written = 0;
  std::thread worker([&] {
    // written rises after PrintLog returns, so at 50 at least that many lines wait when the check
    // ends, and the others race with the handover. With "first" there are 191 lines, below the 200
    // that are kept, so none may be missing.
    for (; written < 190; ++written)
      CrashReportAgentManager::PrintLog(std::to_string(written)), std::this_thread::yield();
  });
  while (written < 50) std::this_thread::yield();
  endCheck(Engine::DependencyStatus::Available);
  worker.join();
  EXPECT_THAT(lines, SizeIs(190));
  EXPECT_TRUE(std::ranges::is_sorted(lines));
  EXPECT_THAT(record.Take(), Contains("CrashReports.setUserId from inside"));
}

TEST_F(ReportsTest, TitlesAndLuaErrorsBecomeTheFirstFrames) {
  MakeAvailable();
  world.Run(R"(local M = CrashReportAgentManager
               M.ReportException('IconCtl: missing!', 'm', 's')
               M.ReportException('', 'm', 's')
               M.ReportException(('x'):rep(150), 'm', 's')
               M.ReportExceptionCallback = function() note('asked') end
               M.ReportException(M.GetLuaException('a.lua:x ui/main.lua:12: bad\r\n  at f [0x00000] in <' .. ('0'):rep(32) .. '>:0'), 't')
               note(M.GetLuaException('[string "a/b"]:1 [string "ui/login"]:7: bad').StackTrace)
               note(M.GetLuaException(('[string /a'):rep(26000)).StackTrace, #M.GetLuaException(('w'):rep(260000)).Message))");
  // A title loses its punctuation and is cut to 100 characters; an empty one adds no frame. For a
  // Lua error the place with a line number counts: a.lua:x is skipped and ui/main.lua:12 becomes
  // Lua_main_Line12. The address and the zero hash disappear from the trace.
  EXPECT_THAT(record.Take(),
              ElementsAre("CrashReports.report m Ex.Ex_IconCtl_missing\ns", "CrashReports.report m s",
                          "CrashReports.report m Ex.Ex_" + std::string(100, 'x') + "\ns",
                          "CrashReports.report a.lua:x ui/main.lua:12: bad Ex.Ex_t\nLua.Lua_main_Line12()\n  at f "));
  // Each of the four GetLuaException calls asks the callback once, and ReportException does not
  // add to that. The long texts, 26,000 times ten characters and 260,000 letters, must neither
  // yield a frame nor be shortened: an empty trace, then the length.
  EXPECT_THAT(world.TakeNotes(), ElementsAre("asked", "asked", "Lua.Lua_login_Line7()\n", "asked", "asked", " 260000"));
}

TEST_F(ReportsTest, TheInboxLimitsNumberTypeAndRate) {
  MakeAvailable();
  CrashReportManager::Init();
  const auto add = [](const char* type, const char* message = "") {
    CrashReportManager::AddException(Engine::Error(type, message));
  };
  add("Z", "in WebConnectionStream");
  // The error from WebConnectionStream, the second A and G are left out. The other six, A to F,
  // arrive as three reports and three more after a longer wait.
  for (const char* type : {"A", "A", "B", "C", "D", "E", "F", "G"}) add(type, type);
  world.Step(90);
  EXPECT_THAT(Calls("CrashReports"), SizeIs(3));
  world.Step(300);
  EXPECT_THAT(
      Calls("CrashReports"),
      ElementsAre(testing::_, testing::_, StartsWith("CrashReports.report F Ex.Ex_catch_a_exception_in_new_thread\n")));

  // Type A was reported already and is still held back, so this message is lost. After StepFor(23)
  // the same type passes again.
  add("A", "too soon");
  Engine::ClockControl::SetUtcMilliseconds(0);  // a calendar that is set back changes nothing
  world.StepFor(23);
  add("A", "again");
  world.Step(60);
  EXPECT_THAT(Calls("CrashReports"), ElementsAre(StartsWith("CrashReports.report again")));
}

TEST_F(ReportsTest, AnalyticsTakesTypedParametersOnceItIsSwitchedOn) {
  MakeAvailable();
  world.Run(R"(FirebaseUtil.LogEvent('off')
               FirebaseUtil.CanLogEvent = true
               FirebaseUtil.LogEvent('alone', {a = true})
               FirebaseUtil.LogEvent('plain', nil)
               FirebaseUtil.LogEvent('mixed', {a = true, b = 'x', c = 3, d = 3.0})
               FirebaseUtil.AnalyticsMeasurementWithEmail('ann@example.com', 'Google'))");
  // 'off' comes before the switch. Booleans are not sent, and 'alone', which has nothing else, is
  // dropped entirely, whereas 'plain' goes out with an empty list. The integer 3 and the float 3.0
  // keep their difference.
  EXPECT_THAT(
      record.Take(),
      ElementsAre(
          "Analytics.logEvent plain []",
          R"(Analytics.logEvent mixed [{"name":"b","value":"x"},{"name":"c","value":3},{"name":"d","value":3.0}])",
          "Analytics.measureEmail ann@example.com"));
  EXPECT_THAT(world.EverythingLogged(), Not(HasSubstr("ann@")));
}

TEST_F(ReportsTest, OnlyTheLastWaiterGetsThePushToken) {
  // Answers three times to each question. The empty text and the repeated token must not reach the
  // waiter, so the two rounds below give one note each.
  Engine::Notifications::Current().askToken = [](const auto& answer) {
    answer(""), answer("push-token"), answer("push-token");
  };
  world.Run("NotificationUtil.ServerNotification(error) NotificationUtil.ServerNotification(note)");
  MakeAvailable();
  world.Run("NotificationUtil.ServerNotification(note)");
  EXPECT_THAT(world.TakeNotes(), ElementsAre("push-token", "push-token"));
  EXPECT_THAT(world.EverythingLogged(), Not(HasSubstr("push-token")));
}

TEST_F(ReportsTest, EverybodyHearsTheEndOfTheCheck) {
  // `error` is Lua's own function and raises when called. Whatever becomes of it, the second
  // callback has to note the end exactly once.
  world.Run(
      "FirebaseUtil.SetReportAgentCallback(error) FirebaseUtil.SetReportAgentCallback(function() note('ended') end)");
  CrashReportAgentManager::SetUserId("7");
  endCheck(Engine::DependencyStatus::Available);
  EXPECT_THAT(world.TakeNotes(), ElementsAre("ended"));
  EXPECT_THAT(Calls("CrashReports.setUserId"), SizeIs(1));
}

TEST_F(ReportsTest, AttributionEventsNameThePlayer) {
  UtilUserData::SetUserId(7);
  bool isEnabled = false;
  // Reads isEnabled at every question, so changing the variable later switches on a service that
  // has already started. The double answer must not double an event.
  Engine::Attribution::Current().askEnabled = [&](const auto& answer) { answer(isEnabled), answer(isEnabled); };
  world.Run("StatAdjust.IsWhiteListUser = true StatAdjust.Init() StatAdjust.TrackTokenName('off')");
  EXPECT_THAT(Calls("Attribution"), ElementsAre(HasSubstr(R"("isProduction":false)"), testing::_, testing::_));
  isEnabled = true;
  world.Run(R"(StatAdjust.TrackActionName('Unknown')
               StatAdjust.TrackTokenName('tok001', nil)
               StatAdjust.TrackActionName('Purchase', {email = 'a@b', level = '5'})
               StatAdjust.TrackCustomEvent({a = 5, b = 'x'})
               StatAdjust.TrackRevenueToken('tok002', 0.99, 'USD', 'secret', '100gems14'))");
  // The operation log masks the email and shows the price but not the transaction id. The unknown
  // action appears with an empty token.
  EXPECT_THAT(world.operationLog,
              ElementsAre("TrackMATAction[Adjust]token:, param:",
                          R"(TrackMATAction[Adjust]token:, param:{"email":"***","level":5})",
                          "TrackMATAction[Adjust]CustomEvent:5,x,", "TrackMATAction[Adjust]iap:0.99"));
  EXPECT_THAT(
      Calls("Attribution.track"),
      ElementsAre(
          HasSubstr(R"([{"name":"mavo_uid","value":"7"},{"name":"uid","value":"7"},{"name":"time","value":"0"}])"),
          HasSubstr("buy001"), HasSubstr(R"({"name":"abtest","value":"0"},{"name":"a","value":"5"})"),
          HasSubstr(R"("revenue":0.99,"currency":"USD","transactionId":"secret")")));
}

TEST_F(ReportsTest, SocialEventsWaitForNoStart) {
  bool isReady = false;
  Engine::SocialNetwork& network = Engine::SocialNetwork::Current();
  network.isInitialised = [&] { return isReady; };
  // isReady is set before done(), so whoever is told of the start already finds the network
  // initialised.
  network.initialise = [&](const auto& done) { isReady = true, done(); };
  world.Run(
      "StatFacebook.LogEvent('early') StatFacebook.Init() StatFacebook.Init() StatFacebook.LogPurchase(0.99, 'USD', "
      "{gems = 5})");
  world.Step();
  EXPECT_THAT(world.StepsOf(4), ElementsAre("0", "100", "200", "0", "failed 1", "200"));
  // The early event is not kept for later, and the second Init does not repeat the purchase.
  EXPECT_THAT(world.operationLog, ElementsAre("TrackMATAction[Facebook]:Purchase:0.99"));
}

}  // namespace
