// What the platform services cost in a frame of the game in which they have nothing to do.

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "app/GameProgram.h"
#include "app/Options.h"
#include "core/bus/Manager.h"
#include "core/lua/LuaManager.h"
#include "engine/device/Log.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneControl.h"
#include "engine/script/ScriptState.h"
#include "engine/values/TypeInfo.h"
#include "net/driver/NetSocketProtocol.h"
#include "server/GameServer.h"
#include "services/reports/CrashReportManager.h"
#include "support/Allocations.h"

namespace {

// Run once as a single chunk, and only for the game with services. Whatever these calls leave
// running from frame to frame is the difference that the benchmark reports.
constexpr const char* kStartServices = R"(
  local agent = ReportAgentInitInfo()
  agent.AgentType = ReportAgentType.FirebaseCrashlytics
  CrashReportAgentManager.InitWithInfo({ agent })
  CrashReportManager.Init()
  MVUtil.InitSdk({ "facebook", "firebase" })
  StatAdjust.Init()
  MaxSDKUtil.Init()
  CmpUtil.InitCmp(false, nil)
  IapManager.Init()
  MVLoginService.LoginManager.Init(nil)
  AdvertisementUtils.GetHelper()
  AIHelpUtil.StartUnreadMessageCountPolling("1001")
)";

// Both fields start far above a real result, so the first round replaces them. MeasureGame takes
// the struct by reference and goes on lowering it over all iterations.
struct FrameCost {
  double seconds = 1e9;
  int64_t allocations = INT64_MAX;
};

// The best of several rounds, so that what else the machine does counts little.
void MeasureGame(bool hasServices, FrameCost& best) {
  // The time is divided by this count but the allocations aren't, so a single allocation in 200
  // frames still shows as 1.
  constexpr int kFrames = 200;
  const auto runFrames = [] {
    for (int frame = 0; frame < kFrames; ++frame) Engine::FrameLoop::Run(0.001, 0.001);
  };
  Options options;
  options.content = "content";
  // The process id keeps two runs at the same time from sharing a folder.
  options.data = std::filesystem::temp_directory_path() / ("services-bench-" + std::to_string(getpid()));
  options.offline = true;
  Engine::SceneControl::Reset();
  Engine::Log::SetEnabled(false);
  GameProgram::Start(options);
  while (!LuaManager::GameLua()) Engine::FrameLoop::Run(0.001, 0.001);
  // Removed from both games, before the script runs, so that the two start alike.
  Engine::DestroyNow(Manager::GetManagerObj()->Get<CrashReportHelper>());
  if (hasServices) LuaManager::GameLua()->Load(kStartServices, "services")();
  // An untimed round takes the work that is done once after the start, so the rounds below see
  // idle frames.
  runFrames();
  NetSocketProtocol::ClearRequest();  // the lines of the start, which no server takes

  for (int round = 0; round < 20; ++round) {
    const int64_t allocations = AllocationCount();
    const auto start = std::chrono::steady_clock::now();
    runFrames();
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    // Each minimum is taken by itself, so the time and the allocations may come from different
    // rounds. 200 frames in 0.1 s give 0.0005 s.
    best = {std::min(best.seconds, time.count() / kFrames),
            std::min(best.allocations, AllocationCount() - allocations)};
  }
  Manager::UnInit();
  Engine::SceneControl::Reset();
  std::filesystem::remove_all(options.data);
}

void IdleServices(benchmark::State& state) {
  FrameCost with, without;
  for (auto _ : state) {
    // The two games take turns, so a slow spell of the machine doesn't hit one of them alone.
    // After five iterations each result is the best of 100 rounds.
    MeasureGame(true, with);
    MeasureGame(false, without);
  }
  state.counters["frame (us)"] = 1e6 * with.seconds;
  state.counters["ratio (at most 1.1)"] = with.seconds / without.seconds;
  // The difference of two rounds of 200 frames, not of one frame.
  state.counters["more allocations (0)"] = static_cast<double>(with.allocations - without.allocations);
}
BENCHMARK(IdleServices)->Iterations(5)->Name("a frame with all services started and idle");

}  // namespace
