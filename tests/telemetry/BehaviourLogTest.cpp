/*
 * Checks how behaviour records are written, kept and delivered. Records marked as immediate wait
 * in a queue in memory and leave in batches, while the others are gathered in files of the folder
 * log_new_memory, which the sender posts file by file. The tests steer the collector through
 * answer, where an empty one means silence, and read what arrived from posts. Time passes through
 * world.Step and ClockControl, so pauses and timeouts need no real waiting.
 */
#include <algorithm>

#include "TelemetryWorld.h"
#include "core/account/UtilUserData.h"
#include "core/clocks/TimerManager.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "engine/device/ClockControl.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "support/HttpServer.h"
#include "telemetry/BehaviourQueue.h"

using Engine::ClockControl;
using Engine::Files;

namespace {

struct BehaviourLog : TelemetryWorld {
  // An ending of "" lists every file, and a folder that was not made yet counts as empty.
  std::vector<std::string> FilesOf(std::string_view ending) const {
    return Files::FolderExists(Folder()) ? Files::ListFiles(Folder(), ending) : std::vector<std::string>();
  }
  std::string Folder() const { return world.folder / "log_new_memory"; }
  void WriteFile(const std::string& name, std::string_view content) const {
    world.Write("log_new_memory/" + name, content);
  }
  // One record in the encoded form in which it lies in a file. The tests that write files put a
  // comma behind it as the separator.
  static std::string Envelope(const std::string& content) {
    return LogManager::Instance()->GenCBLogString("other", content, "", false);
  }
  // Frames of five seconds, in each of which the sender does something.
  void Turn(int turns = 1) { world.Step(turns, 5); }
};

// A real local server takes the posts here, and 120 records must be split into 50, 50 and 20. The
// frames take no time, so the counter goes on from 000 to 119 without a new second beginning.
TEST_F(BehaviourLog, ManyRecordsAtOnceLeaveInBatches) {
  HttpServer collector([](const HttpRequest&) { return HttpResponse{}; });
  LogManager::CB_URL() = collector.Address("/access/logs");
  TimerManager::SetGameTime(1'700'000'000'000);
  for (int i = 0; i < 120; ++i) LogManager::CBLog(CB_LOG_TYPE::LOADING, "step", "", true);
  while (collector.Requests().size() < 3) world.Step(1, 0);

  std::vector<std::vector<std::string>> batches;
  for (const HttpRequest& request : collector.Requests()) batches.push_back(OpenAll(request.body));
  // The posts may arrive in another order than they were sent. The counter has three digits with
  // leading zeros, so sorting it as text is sorting by number.
  std::ranges::sort(batches, {}, [](const auto& batch) { return FieldOf(batch.at(0), "cb_count"); });
  std::vector<size_t> sizes;
  int count = 0;
  for (const auto& batch : batches) {
    sizes.push_back(batch.size());
    for (const std::string& record : batch) {
      char number[8];
      snprintf(number, sizeof(number), "%03d", count++);
      EXPECT_EQ(FieldOf(record, "cb_count"), number);
    }
  }
  EXPECT_EQ(sizes, (std::vector<size_t>{50, 50, 20}));
}

// The first call shows the clean-up of the device data: "OS 11" becomes OS_11, and "Phone X,2" is
// cut at the comma and becomes Phone_X. The time is given in milliseconds and written in seconds,
// and the members of the extra object are joined to the record's own.
TEST_F(BehaviourLog, ARecordSaysWhoDidWhatWhereAndWhen) {
  Const::APP_ID = "777";
  Const::CLIENT_VERSION = 1.25f;
  Engine::Device::current.model = "Phone X,2";
  Engine::Device::current.uniqueId = "device-1";
  Engine::Device::current.operatingSystem = "OS 11";
  Engine::Application::current.version = "1.2.3";
  UtilUserData::SwitchKindom(3);
  UtilUserData::SwitchServer(4);
  UtilUserData::SetUserId(5);
  UtilUserData::SetAllianceId(6);
  metaVersion = "2.0";
  TimerManager::SetGameTime(1'700'000'000'000);

  LogManager* manager = LogManager::Instance();
  EXPECT_EQ(Open(manager->GenCBLogString("other", "say \"hi\"\n", "{\"a\":1}", false)),
            "{\"ksid\":3,\"active_sid\":4,\"uid\":5,\"aid\":6,\"timestamp\":1700000000,\"did\":\"device-1\","
            "\"os\":\"OS_11\",\"device\":\"Phone_X\",\"app_id\":\"777\",\"client_version\":\"1.25\","
            "\"platform\":\"android\",\"app_version\":\"1.2.3\",\"meta_ver\":\"2.0\",\"cb_count\":\"000\","
            "\"log_type\":\"other\",\"operate\":\"say \\\"hi\\\"\\n\",\"a\":1}");

  metaVersion.clear();
  // With true as the last argument the ids are written as 0 although they are still set. The text
  // is split at the bars: a"b is the operation, c the project id, and d is left out. An empty
  // metaVersion is written as 1.0.0.
  const std::string unnamed = Open(manager->GenCBLogString("iap", "a\"b|c|d", "{}", true));
  EXPECT_TRUE(unnamed.starts_with("{\"ksid\":0,\"active_sid\":0,\"uid\":0,\"aid\":0,")) << unnamed;
  EXPECT_TRUE(
      unnamed.ends_with("\"meta_ver\":\"1.0.0\",\"cb_count\":\"001\",\"log_type\":\"iap\","
                        "\"operate\":\"a\\\"b\",\"project_id\":\"c\"}"))
      << unnamed;
  // One second later the counter begins at 000 again, after 000 and 001 in the second before.
  TimerManager::SetGameTime(1'700'000'001'000);
  EXPECT_EQ(FieldOf(Open(Envelope("")), "cb_count"), "000");
  UtilUserData::Init();
  UtilUserData::SetUserId(0);
}

// Without a login a record that would go to a file is dropped, so no file appears, while the
// immediate one is posted as usual.
TEST_F(BehaviourLog, BeforeTheLoginOnlyImmediateRecordsCount) {
  isLoggedIn = false;
  LogManager::CBLog(CB_LOG_TYPE::OTHER, "dropped");
  LogManager::CBLog("custom", "sent", "", true);
  world.Step(2);
  EXPECT_TRUE(FilesOf("").empty());
  ASSERT_EQ(posts.size(), 1u);
  const std::vector<std::string> records = OpenAll(posts[0]);
  ASSERT_EQ(records.size(), 1u);
  EXPECT_EQ(FieldOf(records[0], "log_type"), "custom");
  EXPECT_EQ(FieldOf(records[0], "operate"), "sent");
}

// The last argument has two meanings: with success 1 it is written as step_id, with success 0 as
// fail_reason.
TEST_F(BehaviourLog, AProcessIsTold) {
  LogManager::CBLogProcess(static_cast<int32_t>(SDK_LOG_PROCESS::LOADING), 1, 100);
  LogManager::CBLogProcess(2, 0, 7);
  world.Step(3);
  ASSERT_EQ(posts.size(), 1u);
  const std::vector<std::string> records = OpenAll(posts[0]);
  ASSERT_EQ(records.size(), 2u);
  EXPECT_EQ(FieldOf(records[0], "log_type"), "sdk");
  EXPECT_EQ(FieldOf(records[0], "operate"), "{\"process_id\":7,\"is_success\":1,\"step_id\":100}");
  EXPECT_EQ(FieldOf(records[1], "operate"), "{\"process_id\":2,\"is_success\":0,\"fail_reason\":7}");
}

// Unanswered tries leave nothing in posts, so the sum counts deliveries alone: 120 means that the
// records of the failed tries came back without extra copies.
TEST_F(BehaviourLog, ASilentCollectorGetsTheRecordsAgain) {
  answer.reset();
  for (int i = 0; i < 120; ++i) LogManager::CBLog(CB_LOG_TYPE::OTHER, "", "", true);
  world.Step(5);
  // Moves the clock past the wait for an answer, so that the open requests are given up.
  ClockControl::SetRealTime(61);
  world.Step(1);
  answer = Engine::WebAnswer{};
  world.Step(10, 1);
  size_t count = 0;
  for (const std::string& post : posts) count += OpenAll(post).size();
  EXPECT_EQ(count, 120u);
}

// The hundredth record completes a file, which then ends in .txt, and record 101 begins a new one
// ending in .txt_tmp. Both are delivered, the unfinished one as a post of its own.
TEST_F(BehaviourLog, FilesHoldAHundredRecordsAndGoOutOneByOne) {
  for (int i = 0; i < 101; ++i) LogManager::CBLog(CB_LOG_TYPE::OTHER, std::to_string(i));
  EXPECT_EQ(FilesOf(".txt").size(), 1u);
  EXPECT_EQ(FilesOf(".txt_tmp").size(), 1u);

  Turn(30);  // the folder was missing when the sender looked first
  ASSERT_EQ(posts.size(), 2u);
  const std::vector<std::string> records = OpenAll(posts[0]);
  ASSERT_EQ(records.size(), 100u);
  EXPECT_EQ(FieldOf(records[99], "operate"), "99");
  EXPECT_EQ(FieldOf(OpenAll(posts[1]).at(0), "operate"), "100");
  EXPECT_TRUE(FilesOf("").empty());

  // The half-full file was taken away, so the next record begins another.
  LogManager::CBLog(CB_LOG_TYPE::OTHER, "later");
  EXPECT_EQ(FilesOf(".txt_tmp").size(), 1u);
}

TEST_F(BehaviourLog, BrokenFilesHoldUpNobody) {
  // The first 40 characters of an envelope, as a write that broke off would leave them; they can't
  // be opened.
  const std::string torn = Envelope("torn").substr(0, 40);
  WriteFile("log_1.txt", "");
  WriteFile("log_2.txt", torn);
  // The second torn piece runs into the envelope of "two" without a comma, so the reader has to
  // find the start of a whole record within a broken one.
  WriteFile("log_3.txt", Envelope("one") + "," + torn + Envelope("two") + "," + torn);
  Turn(30);  // the folder was missing when the sender looked first
  ASSERT_EQ(posts.size(), 1u);
  const std::vector<std::string> records = OpenAll(posts[0]);
  ASSERT_EQ(records.size(), 2u);
  EXPECT_EQ(FieldOf(records[0], "operate"), "one");
  EXPECT_EQ(FieldOf(records[1], "operate"), "two");
  EXPECT_TRUE(FilesOf("").empty());
}

// Three answers of 500 and a lost connection leave the file where it is, so they don't count as
// refusals. After them it takes three answers of 413 to have it deleted, and it must still be
// there before the third.
TEST_F(BehaviourLog, AFileStaysUntilItArrivedOrWasRefusedThreeTimes) {
  WriteFile("log_1.txt", Envelope("one") + ",");
  Turn(30);
  EXPECT_TRUE(FilesOf("").empty());

  WriteFile("log_1.txt", Envelope("one") + ",");
  for (const int32_t status : {500, 500, 500, 0, 413, 413, 413}) {
    EXPECT_EQ(FilesOf("").size(), 1u) << status;
    answer = Engine::WebAnswer{status, "no"};
    // The count is taken once, before the loop, so the frames go on until one more try was made
    // with the current answer.
    for (const size_t before = posts.size(); posts.size() == before;) Turn();
  }
  EXPECT_TRUE(FilesOf("").empty());
}

// The collector answers again after the timeout, so the pause alone holds the file back: it is
// still waiting after 20 turns, which are 100 seconds, and is sent within the next 50.
TEST_F(BehaviourLog, ALateUploadIsTriedAgainAfterALongPause) {
  WriteFile("log_1.txt", Envelope("one") + ",");
  answer.reset();
  Turn(2);
  ClockControl::SetRealTime(61);
  Turn(2);
  answer = Engine::WebAnswer{};
  Turn(20);
  EXPECT_TRUE(posts.empty());
  Turn(10);
  EXPECT_EQ(posts.size(), 1u);
}

// The numbers 100 to 200 make 101 files, and making the manager is enough to clear them down to
// the one whose name sorts first.
TEST_F(BehaviourLog, OfTooManyFilesTheOldestStays) {
  for (int i = 100; i < 201; ++i) WriteFile("log_" + std::to_string(i) + ".txt", "x");
  answer.reset();
  LogManager::Instance();
  EXPECT_EQ(FilesOf(""), std::vector<std::string>{"log_100.txt"});
}

TEST_F(BehaviourLog, TheLatestLinesAreKept) {
  LogManager* manager = LogManager::Instance();
  manager->AddDebugLog(1, "first");
  EXPECT_EQ(manager->GetAllLog(), "<1><0>first\n");
  // The text is held to 10240 characters and cut at its front. The earlier line, the new line's
  // prefix and one x go, which leaves 10239 x and the line break.
  manager->AddDebugLog(0, std::string(10240, 'x'));
  EXPECT_EQ(manager->GetAllLog(), std::string(10239, 'x') + "\n");
}

// The waiting record is not lost with the manager's node, and the next call makes a manager that
// sends both in one batch. The counter goes on too, or both would carry the same number.
TEST_F(BehaviourLog, ARestartGoesOnWithWhatWaits) {
  LogManager::CBLog(CB_LOG_TYPE::OTHER, "before", "", true);
  Engine::DestroyNow(&LogManager::Instance()->GetNode());
  LogManager::CBLog(CB_LOG_TYPE::OTHER, "after", "", true);
  world.Step(2);
  ASSERT_EQ(posts.size(), 1u);
  const std::vector<std::string> records = OpenAll(posts[0]);
  ASSERT_EQ(records.size(), 2u);
  EXPECT_NE(FieldOf(records[0], "cb_count"), FieldOf(records[1], "cb_count"));
}

// The statuses 429, 502, 503 and 504 mean that the collector is busy, so the batch is kept for as
// long as it takes. Any pause must grow to stay within 6 posts a minute: pauses doubling from one
// second, for example, give tries at 0, 1, 3, 7, 15 and 31 seconds.
TEST_F(BehaviourLog, AnOverloadedCollectorLosesNothingAndABatchAtWhichItFailsHoldsUpNobody) {
  const auto send = [](const char* text) { LogManager::CBLog(CB_LOG_TYPE::OTHER, text, "", true); };
  for (const int32_t status : {429, 502, 503, 504}) {
    answer = Engine::WebAnswer{status, "later"};
    send("early");
    world.Step(60, 1);
    EXPECT_LE(posts.size(), 6u);
    send("late");
    answer = Engine::WebAnswer{};
    posts.clear();
    world.Step(60, 1);
    ASSERT_EQ(posts.size(), 1u);
    const std::vector<std::string> records = OpenAll(posts[0]);
    ASSERT_EQ(records.size(), 2u);
    EXPECT_EQ(FieldOf(records[0], "operate"), "early");
    EXPECT_EQ(FieldOf(records[1], "operate"), "late");
    posts.clear();
  }

  // From here on posts holds the operation of the first record instead of the whole body.
  Engine::WebControl::SetFake("http://collector/", [this](const Engine::WebCall& call) {
    posts.push_back(FieldOf(OpenAll(call.body).at(0), "operate"));
    return Engine::WebAnswer{posts.back() == "bad" ? 500 : 200};
  });
  send("bad");
  // Lets "bad" leave in a batch of its own before "good" is added; in a common batch both would
  // share its fate.
  world.Step(2, 1);
  send("good");
  world.Step(60, 1);
  // A status of 500 is blamed on the batch, which is given up after five tries. That gives the one
  // warning, and the overload before it gave none.
  EXPECT_EQ(posts, (std::vector<std::string>{"bad", "bad", "bad", "bad", "bad", "good"}));
  EXPECT_EQ(world.log.Texts(Engine::LogType::Warning).size(), 1u);
}

TEST_F(BehaviourLog, DuringAnOutageTheNewestRecordsWait) {
  answer = Engine::WebAnswer{0, "no route"};
  // Of 1200 records the queue keeps 1000, so numbers 0 to 199 are dropped and 200 is the first to
  // arrive.
  for (int i = 0; i < 1200; ++i) LogManager::CBLog(CB_LOG_TYPE::OTHER, std::to_string(i), "", true);
  world.Step(24 * 60, 60);
  EXPECT_LT(posts.size(), 24u * 12 + 20);  // at most one in five minutes, once the pauses have grown
  EXPECT_EQ(BehaviourQueue::Get().waiting.size(), 1000u);

  posts.clear();
  answer = Engine::WebAnswer{};
  // In batches of 50 the 1000 records are 20 posts, so 40 minutes leave time for the last long
  // pause as well.
  world.Step(40, 60);
  std::vector<std::string> records;
  for (const std::string& post : posts) {
    for (std::string& record : OpenAll(post)) records.push_back(FieldOf(record, "operate"));
  }
  ASSERT_EQ(records.size(), 1000u);
  EXPECT_EQ(records.front(), "200");
  EXPECT_EQ(records.back(), "1199");
  EXPECT_TRUE(world.log.Has(Engine::LogType::Warning, "200 behaviour records were dropped, the oldest that waited."));
}

}  // namespace
