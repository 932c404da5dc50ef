/*
 * Checks the statistics that ProfileMgr gathers from frames, traffic, server answers and logged
 * errors, and the reports it makes of them. The reports travel as behaviour records, so the
 * fixture has them sent at once and reads them back from posts. Run gives the world and the
 * manager the same frame time, and a report falls due after about ten seconds of play unless a
 * test changes that. The device's memory and traffic come from a fake Java class, and the fixture
 * answers as the server connection.
 */
#include "TelemetryWorld.h"
#include "engine/device/Application.h"
#include "engine/device/ClockControl.h"
#include "engine/device/Device.h"
#include "engine/device/InputControl.h"
#include "engine/phone/JavaControl.h"
#include "engine/values/Error.h"
#include "telemetry/ProfileMgr.h"
#include "telemetry/ServerLog.h"

using Engine::ClockControl;

namespace {

struct Profile : TelemetryWorld, ServerLog {
  // Start runs while manager is being initialised. The functions it registers read received, which
  // is declared earlier and so has its value by then.
  Profile() : manager(Start()) {
    manager.OpenStatistic(true);
    LogManager::ForceSendImmediately = true;
  }
  ProfileMgr& Start() {
    // The temperature can't be had.
    Engine::JavaControl::SetClass({"com.mavo.corvlib.AndroidDeviceInfo",
                                   {{"GetPSS", [](const auto&) { return 1536; }},
                                    {"GetRxBytes", [this](const auto&) { return received; }},
                                    {"GetTxBytes", [this](const auto&) { return received / 2; }}}});
    Engine::Clock::SetTargetFrameRate(60);
    return ProfileMgr::GetInstance();
  }

  int32_t GetAndClearMaxCount() override { return 7; }

  void Run(int frames, float seconds) {
    for (int i = 0; i < frames; ++i) {
      world.Step(1, seconds);
      manager.UpdateTime(seconds);
    }
  }
  // The contents of the records that went out since the last call, behind their kind: "performancedata {...}".
  std::vector<std::string> Take() {
    // The frames take no time, so the records can go out without adding to the statistic.
    world.Step(10, 0);
    std::vector<std::string> found;
    for (const std::string& post : posts) {
      for (const std::string& record : OpenAll(post)) {
        found.push_back(FieldOf(record, "log_type") + " " + FieldOf(record, "operate"));
      }
    }
    posts.clear();
    return found;
  }
  // A member of one of them: "perf.fpsAvg".
  static double NumberIn(const std::string& record, const std::string& path) {
    // The kind stands before the first brace, and the JSON begins there. The path needs exactly
    // one dot, with the group before it and the member behind it.
    JSONObject json(record.substr(record.find('{')));
    json = json.GetField(path.substr(0, path.find('.')));
    return json.GetField(path.substr(path.find('.') + 1)).AsDouble();
  }

  int64_t received = 1000;
  ProfileMgr& manager;
  ScopedPort<ServerLog> plug{this};
};

// A spike must stand out from the frames before it: 100 after a few of 60 is none, and a first
// frame of 200 has nothing to be compared with. Its own length counts too, since 80 after 16 is
// none while 100 after 16 is one. In the case with 100 and 300 the _UWA counters take both, but
// the window counters take the large one alone.
TEST_F(Profile, ALongFrameIsASpike) {
  const struct {
    std::vector<float> frames;  // in milliseconds, before the rest of 16
    int smallFrames, largeFrames, smallWindows, largeWindows;
  } cases[] = {
      {{16, 16, 200}, 0, 1, 0, 1},
      {{16, 16, 100}, 1, 0, 1, 0},
      {{60, 60, 60, 100}, 0, 0, 0, 0},
      {{16, 80}, 0, 0, 0, 0},
      {{16, 100, 16, 16, 16, 300}, 1, 1, 0, 1},
      {{200, 16}, 0, 0, 0, 0},
  };
  for (const auto& [frames, smallFrames, largeFrames, smallWindows, largeWindows] : cases) {
    Spike_Stator stator;
    for (const float frame : frames) stator.Add(frame / 1000);
    for (int i = 0; i < 10; ++i) stator.Add(0.016f);
    EXPECT_EQ(stator.spikeSmallCount_UWA, smallFrames) << frames.back();
    EXPECT_EQ(stator.spikeLargeCount_UWA, largeFrames) << frames.back();
    EXPECT_EQ(stator.spikeSmallCount, smallWindows) << frames.back();
    EXPECT_EQ(stator.spikeLargeCount, largeWindows) << frames.back();
  }
}

TEST_F(Profile, AReportComesAfterTenSecondsOfPlay) {
  Engine::Device::current.model = "Phone";
  Engine::Device::current.batteryLevel = 0.5f;
  manager.SetDeviceLv(2);
  manager.OnReload();
  // The time reaches 4.8 seconds here, 5.0 after the long frame, and 10.008 after 313 of the last
  // frames. That makes 614 frames and an average of 61.35; the remaining 17 don't fill another
  // report.
  Run(300, 0.016f);
  Run(1, 0.2f);
  Run(330, 0.016f);
  const std::vector<std::string> reports = Take();
  ASSERT_EQ(reports.size(), 1u);
  EXPECT_TRUE(
      reports[0].starts_with("performancedata {\"version\":{\"reportVersion\":800,\"protoVer\":1,\"index\":1,"
                             "\"utcTime\":637"))
      << reports[0];
  EXPECT_NE(reports[0].find("\"client\":{\"ModelName\":\"Phone\",\"screenW\":1280,\"screenH\":720,\"deviceLv\":2,"
                            "\"mapType\":null},\"perf_common\":{\"mem\":1.5,"),
            std::string::npos)
      << reports[0];
  // Several values trace back to the fixture and the lines above: the queue count 7 to
  // GetAndClearMaxCount, the battery's 50 to 0.5, and the mem of 1.5 before them to 1536 from
  // GetPSS.
  const std::pair<const char*, double> numbers[] = {
      {"perf.targetFrame", 60},           {"perf.refreshRate", 60},
      {"perf.spikeLarge_UWA", 1},         {"perf.spikeLarge", 1},
      {"perf.spikeSmall_UWA", 0},         {"perf_common.temperature", 0},
      {"perf_common.reloadCount", 1},     {"perf_common.maxReqQueueCount", 7},
      {"perf_common.BatteryVal", 50},     {"perf_common.noOperaTime", 9},
      {"perf_common.LowPowerEnabled", 2}, {"net.wifiRate", 100},
  };
  for (const auto& [path, number] : numbers) EXPECT_EQ(NumberIn(reports[0], path), number) << path;
  EXPECT_NEAR(NumberIn(reports[0], "perf.fpsAvg"), 61.3, 0.2);

  // Steady play at another rate has a statistic of its own.
  Engine::Clock::SetTargetFrameRate(32);
  // 1/32 is exact in binary, so 320 frames are ten seconds without rounding, and the average and
  // the variance can be compared exactly.
  Run(320, 1.0f / 32);
  const std::vector<std::string> next = Take();
  ASSERT_EQ(next.size(), 1u);
  EXPECT_EQ(NumberIn(next[0], "version.index"), 2);
  // The index counts the reports, while utcTime stays the same from one to the next.
  EXPECT_EQ(NumberIn(next[0], "version.utcTime"), NumberIn(reports[0], "version.utcTime"));
  EXPECT_EQ(NumberIn(next[0], "perf.fpsAvg"), 32);
  EXPECT_EQ(NumberIn(next[0], "perf.fpsVar"), 0);
}

TEST_F(Profile, TheBackgroundCountsForNothingButItsTime) {
  Run(1, 1);
  // Each round receives 100 before the pause, which counts, and 5000 during it, which doesn't.
  // With the 10 afterwards the inflow is 210, and the outflow is half of it.
  for (int i = 0; i < 2; ++i) {
    received += 100;
    manager.OnApplicationPause(true);
    received += 5000;
    ClockControl::SetRealTime(Engine::Clock::PreciseRealTime() + 15);
    manager.OnApplicationPause(false);
  }
  received += 10;
  // With the first second this makes the ten seconds of play. The two pauses of 15 seconds appear
  // as bgTime and don't bring the report forward.
  Run(9, 1);
  const std::vector<std::string> reports = Take();
  ASSERT_EQ(reports.size(), 1u);
  EXPECT_EQ(NumberIn(reports[0], "perf_common.bgTime"), 30);
  EXPECT_EQ(NumberIn(reports[0], "net.inFlow"), 210);
  EXPECT_EQ(NumberIn(reports[0], "net.outFlow"), 105);
}

TEST_F(Profile, SlowAnswersAreSpikes) {
  // The average is 359.5 / 3 = 119.83, which net.ackAvg shows as 120 and the list of commands cuts
  // to 119.
  for (const float delay : {50.5f, 149.0f, 160.0f}) manager.AddProtoData("login", delay, false);
  // An answer that timed out is counted as such, but its 9000 stays out of the average.
  manager.AddProtoData("login", 9000, true);
  // With "login" these make 120 commands, since "empty" has no size and isn't listed. They are
  // split into reports of 50, 50 and 20 behind the main one.
  for (int i = 0; i < 119; ++i) manager.RecordNetMsgInfo(0, "table" + std::to_string(i), 10);
  manager.RecordNetMsgInfo(0, "empty", 0);
  Engine::Log::Error("an error");
  Engine::Log::Exception(Engine::ArgumentError());
  Run(10, 1);
  const std::vector<std::string> reports = Take();
  ASSERT_EQ(reports.size(), 4u);
  EXPECT_EQ(NumberIn(reports[0], "net.ackAvg"), 120);
  EXPECT_EQ(NumberIn(reports[0], "net.spikeCnt"), 1);  // 160 against an average of 53
  EXPECT_EQ(NumberIn(reports[0], "crash.cnt"), 1);
  EXPECT_EQ(NumberIn(reports[0], "other.errCnt"), 1);
  const std::string first =
      "\"proto\":[{\"cmd\":\"login\",\"ack\":119,\"isTimeOut\":1,\"count\":0,\"size\":0},"
      "{\"cmd\":\"table0\",\"ack\":0,\"isTimeOut\":0,\"count\":1,\"size\":10},";
  EXPECT_NE(reports[1].find(first), std::string::npos) << reports[1];
  std::vector<int32_t> sizes;
  for (int i = 1; i < 4; ++i) {
    sizes.push_back(JSONObject(reports[i].substr(reports[i].find('{'))).GetField("proto").list_count());
  }
  EXPECT_EQ(sizes, (std::vector<int32_t>{50, 50, 20}));

  // The commands were cleared with their reports, so the next ten seconds give the main report
  // alone.
  Run(10, 1);
  EXPECT_EQ(Take().size(), 1u);
}

TEST_F(Profile, WhoDoesNotTouchTheGameForLongIsNoted) {
  // A longer period lets idle time build up within one report. The touch after 299 seconds sets it
  // back to 0, so the first report has no code; 400 seconds without a touch give the second one
  // code 2.
  manager.maxReportDuration = 400;
  Run(299, 1);
  Engine::InputControl::SetTouch(1, Engine::TouchPhase::Began, {1, 1});
  Run(1, 1);
  EXPECT_EQ(manager.GetNoOperaDuration(), 0);
  Engine::InputControl::SetTouch(1, Engine::TouchPhase::Ended, {1, 1});
  Run(100, 1);
  std::vector<std::string> reports = Take();
  ASSERT_EQ(reports.size(), 1u);
  EXPECT_EQ(NumberIn(reports[0], "perf_common.errCode"), 0);
  Run(400, 1);
  reports = Take();
  ASSERT_EQ(reports.size(), 1u);
  EXPECT_EQ(NumberIn(reports[0], "perf_common.errCode"), 2);
}

TEST_F(Profile, TheLoadingIsReportedWithTheDevice) {
  Engine::Device device;
  device.model = "Phone \"X\"";
  device.memorySize = 4096;
  // The value 5 combines two flags, which the record spells out as "Basic, DifferentTypes".
  device.textureCopy = static_cast<Engine::TextureCopy>(5);
  device.graphicsApi = "Vulkan";
  Engine::Device::current = device;
  manager.SetDeviceLv(1);
  manager.SetLoadStartTime(2);
  // The end completes the measurement and sends both records: 3.5 - 2 seconds are the 1500
  // milliseconds of loadingTime.
  manager.SetLoadEndTime(3.5f);
  EXPECT_EQ(Take(), (std::vector<std::string>{
                        "systeminfo {\"version\":800,\"-1\":\"1.0\",\"deviceLv\":\"1\",\"3\":\"None\",\"4\":\"0\","
                        "\"5\":\"0\",\"8\":\"Phone \\\"X\\\"\",\"10\":\"4096\",\"11\":\"0\",\"12\":\"\",\"13\":\"\","
                        "\"15\":\"\",\"16\":\"0\",\"17\":\"Vulkan\",\"18\":\"\",\"19\":\"0\",\"20\":\"0\","
                        "\"21\":\"1\",\"22\":\"Basic, DifferentTypes\",\"23\":\"null_cpu\"}",
                        "performanceStartInfo {\"version\":{\"reportVersion\":800,\"protoVer\":0,\"index\":0,"
                        "\"utcTime\":0},\"startInfo\":{\"deviceLv\":1,\"launchTime\":0,\"loadingTime\":1500}}"}));

  // A later loading time gives one record instead of two, and while the statistic is paused it
  // gives none.
  manager.SetIsDownLoadRes(true);
  manager.ReportLoadTime(1);
  EXPECT_EQ(Take().size(), 1u);
  manager.PauseStatistic(true);
  manager.ReportLoadTime(1);
  EXPECT_TRUE(Take().empty());
}

}  // namespace
