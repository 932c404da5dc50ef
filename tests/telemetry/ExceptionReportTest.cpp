/*
 * Checks the way of an exception report from the log to a collector. Log4NetManager picks and
 * formats the reports, named loggers hand them to their appenders, and Log4NetFileManager keeps
 * each undelivered one as a line of log4net.txt. The fixture gives the loggers an appender that
 * records into lines, so the first tests need no connection. The later ones use HttpAppender
 * itself against a fake collector; it works on threads of its own, so what its handler shares with
 * the test is atomic or guarded by a mutex.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <mutex>
#include <thread>

#include "TelemetryWorld.h"
#include "core/bus/MsgManager.h"
#include "core/cipher/Secrets.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "engine/device/ClockControl.h"
#include "engine/device/Device.h"
#include "engine/values/Error.h"
#include "telemetry/HttpAppender.h"
#include "telemetry/Log4NetFileManager.h"
#include "telemetry/Log4NetManager.h"
#include "telemetry/LoggingConfiguration.h"

using Engine::LogType;

namespace {

// The first entry has no keyword and must match nothing, or "nobody" would turn up as the sdk
// name. The last has no report flag, so its keyword silences an exception.
constexpr std::string_view kKeywords = R"({"log4net_config":[
  {"report":true,"sdk_name":"nobody"},
  {"key_word":"Purchase","report":true,"sdk_name":"store","sdk_process":"buy"},
  {"key_word":"harmless"}]})";

// Refers to the caller's list instead of owning one, so the list must outlive the logger that
// holds this appender.
struct Recorder : Appender {
  std::vector<std::string>& lines;
  explicit Recorder(std::vector<std::string>& lines) : lines(lines) {}
  void Append(const std::string& text) override { lines.push_back(text); }
};

struct ExceptionReports : TelemetryWorld {
  ExceptionReports() {
    for (const char* logger : {"ExceptionLogger", "CBLogger", "CBLoggerOffline"}) {
      Logger::Get(logger).Configure(LogLevel::Debug, {std::make_shared<Recorder>(lines)});
    }
  }
  // Runs while lines still exists, since members are destroyed after the destructor's body and the
  // recorders refer to it.
  ~ExceptionReports() override { LoggingConfiguration::Close(); }

  // When no cached log can be had, this gives lines in its place. A test that expects nothing
  // cached therefore also needs lines to be empty.
  std::vector<std::string> Cached() const { return Log4NetFileManager::GetCachedLog().value_or(lines); }

  std::vector<std::string> lines;
};

TEST_F(ExceptionReports, KeywordsSayWhichExceptionsAreReported) {
  Log4NetManager::Init();
  Log4NetManager::SetNeedReportUnhandledStatus(true);
  // No keywords are loaded yet, so this exception goes unreported even though unhandled ones are
  // wanted.
  Engine::Log::Exception(Engine::ArgumentError("too early"));
  EXPECT_TRUE(lines.empty());

  Log4NetManager::UpdateLog4NetConf(kKeywords);
  // The keyword is found in the message or the stack, whatever its case. An Error is passed over
  // even when it matches, and an exception without a match is reported under UnhandledSDK, because
  // that was switched on above.
  const struct {
    const char* message;
    const char* stack;
    LogType type;
    const char* sdk;  // none when nothing is reported
  } cases[] = {
      {"the PURCHASE failed", "", LogType::Exception, "store"},
      {"it failed", "in Shop::purchase", LogType::Assert, "store"},
      {"purchase", "", LogType::Error, nullptr},
      {"Harmless", "", LogType::Exception, nullptr},
      {"something else", "", LogType::Exception, "UnhandledSDK"},
  };
  for (const auto& [message, stack, type, sdk] : cases) {
    // The first two cases have the same sdk name and process, which are reported once in 30
    // seconds, so without this step the second would be swallowed.
    world.Step(1, 30);
    lines.clear();
    Log4NetManager::Handler(message, stack, type);
    ASSERT_EQ(lines.size(), sdk ? 1u : 0u) << message;
    if (!sdk) continue;
    EXPECT_EQ(FieldOf(lines[0], "sdk_name"), sdk);
    EXPECT_EQ(FieldOf(lines[0], "exception"), std::string(message) + "\n" + stack);
  }
}

// The limit holds for the pair of name and process: "again" is dropped, while "other" passes
// because its process is init. At 29.5 seconds the pair is still blocked and at 30.5 it is free.
// Reports from other threads share the same limit.
TEST_F(ExceptionReports, OnePartIsReportedOnceInHalfAMinute) {
  Engine::Device::current.model = "Phone";
  Engine::Device::current.uniqueId = "device-1";
  Const::IS_RELEASE = true;
  Log4NetManager::Init();
  Log4NetManager::LogSDKException("store", "buy", "a \"quote\"");
  Log4NetManager::LogSDKException("store", "buy", "again");
  std::thread([] { Log4NetManager::LogSDKException("store", "init", "other"); }).join();
  world.Step(1, 29.5);
  Log4NetManager::LogSDKException("store", "buy", "too early");
  world.Step(1, 1);
  std::thread([] { Log4NetManager::LogSDKException("store", "buy", "late"); }).join();
  ASSERT_EQ(lines.size(), 3u);
  EXPECT_EQ(lines[0],
            "{\"type\":\"SDK Exception\",\"application\":\"MV5\",\"version\":\"1.0.0\",\"uid\":0,"
            "\"did\":\"device-1\",\"platform\":\"android\",\"build_time\":0,\"device\":\"Phone\","
            "\"env\":\"online\",\"ip\":\"\",\"sdk_name\":\"store\",\"sdk_process\":\"buy\","
            "\"time\":1600000000,\"exception\":\"a \\\"quote\\\"\"}");
  EXPECT_EQ(FieldOf(lines[2], "exception"), "late");
  EXPECT_EQ(Cached(), (std::vector<std::string>{lines[0], lines[1], lines[2]}));
}

// Every write to /dev/full fails for lack of space. The first report tells the listener, whose own
// report fails too and tells it a second time. Its third report repeats the pair window and open
// within half a minute and is dropped, which ends the chain at two calls and two lines.
TEST_F(ExceptionReports, WhoHearsOfAFullDiskMayReportSomethingElse) {
  Log4NetManager::Init();
  std::filesystem::create_symlink("/dev/full", world.folder / "log4net.txt");
  int told = 0;
  MsgManager::AddListener("system:action_disk_full", MsgManager::Listener([&] {
                            ++told;
                            Log4NetManager::LogSDKException("window", "open", "no room");
                          }));
  Log4NetManager::LogSDKException("store", "buy", "failed");
  EXPECT_EQ(told, 2);
  EXPECT_EQ(lines.size(), 2u);
}

TEST_F(ExceptionReports, UndeliveredReportsGoOutAgainAndExceptionsAreHeardAfterARestart) {
  // The blank line is skipped when Init sends the file's lines again.
  world.Write("log4net.txt", "one\n\ntwo\n");
  Log4NetManager::UpdateLog4NetConf(kKeywords);
  Log4NetManager::Init();
  EXPECT_EQ(lines, (std::vector<std::string>{"one", "two"}));
  Log4NetManager::UnInit();
  Engine::Log::Exception(Engine::ArgumentError("purchase"));
  EXPECT_EQ(lines.size(), 2u);
  // Init listens again but doesn't send the file a second time: the count goes from 2 to 3 through
  // the new exception alone.
  Log4NetManager::Init();
  Engine::Log::Exception(Engine::ArgumentError("purchase"));
  EXPECT_EQ(lines.size(), 3u);

  Log4NetFileManager::RemoveLine("one");
  EXPECT_EQ(Cached(), (std::vector<std::string>{"two", lines[2]}));
}

TEST_F(ExceptionReports, BehaviourRecordsAreNumberedWithinTheirKind) {
  // The index belongs to the process and may have been raised already, so the test counts from
  // where it stands.
  const int32_t before = Log4NetManager::GetCbTypeInfo(LOG4Net_CB_TYPE::PERFORMANCEDATA).Index;
  for (int i = 0; i < 2; ++i) Log4NetManager::CBLog4Net(LOG4Net_CB_TYPE::PERFORMANCEDATA, "\"", "{\"a\":1}");
  world.Step(2);
  ASSERT_EQ(lines.size(), 2u);
  const std::string record = OpenAll(lines[1]).at(0);
  EXPECT_EQ(Log4NetManager::GetCBRandomID().size(), 36u);
  // The quote is escaped in the operation, and the members of the extra object follow it at the
  // end of the record.
  EXPECT_TRUE(record.ends_with("\"cb_prefix\":\"" + Log4NetManager::GetCBRandomID() +
                               "\",\"log_type\":\"performancedata\",\"cb_index\":" + std::to_string(before + 2) +
                               ",\"operate\":\"\\\"\",\"a\":1}"))
      << record;
}

TEST_F(ExceptionReports, DeliveryIsTriedUntilTheServerTakesIt) {
  HttpAppender appender;
  appender.HttpEndpoint = "http://collector/reports";
  // Tries follow each other at once, so the test needn't move the clock.
  appender.ErrorSleepTime = 0;
  appender.UseLocalCache = true;
  Log4NetFileManager::WriteLine("report");
  int attempts = 0;
  Engine::WebControl::SetFake("http://collector/", [&](const Engine::WebCall& call) {
    EXPECT_EQ(call.body, "report");
    // Three tries get 400 and the fourth 200. Even a plain refusal is tried again, and a body that
    // isn't JSON does no harm.
    return Engine::WebAnswer{++attempts % 4 == 0 ? 200 : 400, "no JSON"};
  });
  EXPECT_TRUE(appender.SendEvents("report"));
  EXPECT_EQ(attempts, 4);
  // The line written to the file above is removed once the collector has taken the report.
  EXPECT_TRUE(Cached().empty());

  // A limit of 3 gives three tries, and a limit of 0 still gives one. None of them reaches the
  // fourth try, which would succeed.
  for (const int32_t most : {3, 0}) {
    attempts = 0;
    appender.ErrorMaxRetries = most;
    EXPECT_FALSE(appender.SendEvents("report"));
    EXPECT_EQ(attempts, std::max(1, most));
  }
  EXPECT_THAT(world.log.Texts(LogType::Error), testing::Contains(testing::HasSubstr("HTTP status 400 no JSON")));
  // An empty report counts as sent without a request; the handler would object to a body other
  // than "report".
  EXPECT_TRUE(appender.SendEvents(""));
}

TEST_F(ExceptionReports, AnOutageIsOneForAllReportsAndTheyArriveOnceAfterIt) {
  std::atomic<int> tries = 0;
  std::atomic<bool> isThere = false;
  std::mutex mutex;
  std::vector<std::string> taken;
  Engine::WebControl::SetFake("http://collector/", [&](const Engine::WebCall& call) {
    ++tries;
    if (!isThere) return Engine::WebAnswer{0, "no route"};
    std::lock_guard lock(mutex);
    taken.push_back(call.body);
    return Engine::WebAnswer{};
  });
  const auto count = [&] {
    std::lock_guard lock(mutex);
    return taken.size();
  };
  Engine::ClockControl::SetRealTime(0);
  {
    HttpAppender appender;
    appender.HttpEndpoint = "http://collector/reports";
    appender.ErrorMaxRetries = 1;
    appender.UseLocalCache = true;
    for (int i = 0; i < 20; ++i) {
      Log4NetFileManager::WriteLine(std::to_string(i));
      appender.EnqueueAsync(std::to_string(i));
    }
    // A failure is noted a little after its try, so the clock goes on until the next one comes.
    double now = 0;
    const auto passTimeUntil = [&](const auto& condition) {
      while (!condition()) {
        // A step of 400 seconds is meant to be longer than the pause between two tries, so the
        // next one is due after each step.
        Engine::ClockControl::SetRealTime(now += 400);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
      }
    };
    passTimeUntil([&] { return tries >= 5; });
    const int triesSoFar = tries;
    // Real time passes here while the game's clock stands still, so a try in this span would show
    // that the pauses follow the wrong clock.
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    EXPECT_EQ(tries, triesSoFar) << "tries follow the game's clock";
    isThere = true;
    passTimeUntil([&] { return count() == 20; });
  }
  for (int i = 0; i < 20; ++i) EXPECT_EQ(taken[i], std::to_string(i));
  EXPECT_TRUE(Cached().empty());
  // The 20 reports share one outage, so they don't log its begin and end 20 times.
  EXPECT_EQ(world.log.Texts(LogType::Log).size(), 2u) << "one line for the begin and one for the end";
}

TEST_F(ExceptionReports, ACollectorThatFailsIsAskedEverMoreRarelyAndAReportAtWhichItFailsHoldsUpNobody) {
  std::mutex mutex;
  std::vector<std::string> posts;
  Engine::WebControl::SetFake("http://collector/", [&](const Engine::WebCall& call) {
    std::lock_guard lock(mutex);
    posts.push_back(call.body);
    return Engine::WebAnswer{call.body == "bad" ? 500 : 200};
  });
  const auto count = [&] {
    std::lock_guard lock(mutex);
    return posts.size();
  };
  Engine::ClockControl::SetRealTime(0);
  HttpAppender appender;
  appender.HttpEndpoint = "http://collector/reports";
  appender.EnqueueAsync("bad");
  appender.EnqueueAsync("good");
  double now = 0;
  while (count() < 6) {
    // Small steps keep the sum honest: five tries have four pauses of 1, 2, 4 and 8 seconds
    // between them, and one large jump could pass the check below without any growth.
    Engine::ClockControl::SetRealTime(now += 0.1);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_GE(now, 1 + 2 + 4 + 8);
  EXPECT_EQ(posts, (std::vector<std::string>{"bad", "bad", "bad", "bad", "bad", "good"}));
}

// The bound is 1000 lines, and the oldest go first. Anything from 750 up is accepted, which lets a
// trim take many lines at once instead of writing the file anew for each report.
TEST_F(ExceptionReports, TheFileOfUndeliveredReportsIsBoundedAndDeliveringThemIsCheap) {
  const std::string text(2500, 'x');
  for (int i = 0; i < 3000; ++i) Log4NetFileManager::WriteLine(std::to_string(i) + text);
  std::vector<std::string> kept = Cached();
  EXPECT_LE(kept.size(), 1000u);
  EXPECT_GE(kept.size(), 750u);
  EXPECT_EQ(kept.back(), "2999" + text);
  const auto size = std::filesystem::file_size(world.folder / "log4net.txt");
  // The oldest line no longer counts as cached, yet the file keeps its size. It is emptied when
  // the last line has been removed.
  Log4NetFileManager::RemoveLine(kept[0]);
  EXPECT_EQ(std::filesystem::file_size(world.folder / "log4net.txt"), size) << "the file was written anew";
  kept.erase(kept.begin());
  EXPECT_EQ(Cached(), kept);
  for (const std::string& report : kept) Log4NetFileManager::RemoveLine(report);
  EXPECT_EQ(std::filesystem::file_size(world.folder / "log4net.txt"), 0u);
}

TEST_F(ExceptionReports, TheBuiltInConfigurationSendsThemToTheirCollectors) {
  world.UseResourcesOfGame();
  std::mutex mutex;
  std::vector<std::pair<std::string, std::string>> calls;
  Engine::WebControl::SetFake("http", [&](const Engine::WebCall& call) {
    std::lock_guard lock(mutex);
    calls.emplace_back(call.address, call.body);
    return Engine::WebAnswer{};
  });
  LoggingConfiguration::Configure();
  Log4NetManager::Fatal("exception");
  Log4NetManager::CBFatal("record");
  const auto count = [&] {
    std::lock_guard lock(mutex);
    return calls.size();
  };
  while (count() < 2) std::this_thread::yield();
  // The two loggers may deliver in either order; sorted by body, "exception" comes before
  // "record".
  std::ranges::sort(calls, {}, &std::pair<std::string, std::string>::second);
  EXPECT_EQ(calls[0].first, Secrets::Get("addresses.exceptionReports"));
  EXPECT_EQ(calls[1].first, Secrets::Get("addresses.behaviourLogs") + "/access/cblog-mv5-prod");
  // The handler refers to the mutex and the list of this test, so sending must end before they go
  // out of scope.
  LoggingConfiguration::Close();
}

}  // namespace
