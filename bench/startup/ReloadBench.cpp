// Whether a reload gets slower, or keeps memory, when it is repeated.

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "app/GameProgram.h"
#include "app/Options.h"
#include "assets/update/AssetUpdateManager.h"
#include "core/bus/Manager.h"
#include "core/bus/MsgManager.h"
#include "engine/device/Log.h"
#include "engine/device/LogControl.h"
#include "engine/device/WebControl.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/SceneControl.h"
#include "net/driver/NetReqQueue.h"
#include "net/driver/NetSocketProtocol.h"
#include "server/GameServer.h"
#include "startup/loading/LoadingWatch.h"

namespace {

using Startup::LoadingWatch;

// Hardly any time passes while the server is working, so nothing times out.
void RunLoadingFrame() {
  // A waiting frame sleeps 100 microseconds and moves the game's clock by the same 0.0001 s, so a
  // second of game time takes 10,000 such frames. Other frames move it by 16 ms without sleeping.
  const bool isWaiting =
      NetReqQueue::HaveWaitRequest() || !NetReqQueue::Sending().empty() || AssetUpdateManager::IsBusy();
  if (isWaiting) std::this_thread::sleep_for(std::chrono::microseconds(100));
  const double step = isWaiting ? 0.0001 : 0.016;
  Engine::FrameLoop::Run(step, step);
}

// False when it has stopped at a dialog.
bool RunLoading() {
  while (!LoadingWatch::IsLoading()) RunLoadingFrame();
  while (LoadingWatch::IsLoading() && !LoadingWatch::DialogText()) RunLoadingFrame();
  // The first loop is needed because a loading may begin some frames after it was asked for;
  // without it the second would leave at once. The second also leaves at a dialog, which this
  // result tells from a real end.
  return LoadingWatch::HasEnded();
}

double HeapMegabytes() {
  // The blocks in use within the arenas and those mapped on their own are separate numbers, so
  // large blocks are missed unless both are added.
  const struct mallinfo2 heap = mallinfo2();
  return static_cast<double>(heap.uordblks + heap.hblkhd) / (1 << 20);
}

void RepeatedReloads(benchmark::State& state) {
  // The best of ten reloads at either end counts, so that what else the machine does counts little.
  constexpr int kReloads = 100, kSample = 10;
  Options options;
  options.content = "content";
  options.data = std::filesystem::temp_directory_path() / ("reload-bench-" + std::to_string(getpid()));
  Engine::SceneControl::Reset();
  // Drops every line, so that writing the log doesn't count. The former output is kept and put
  // back at the end.
  const auto output = Engine::LogControl::SetOutput([](const Engine::LogLine&) {});
  Engine::WebControl::SetFake("https://", Engine::WebAnswer());
  const std::unique_ptr<GameServer> server = GameProgram::Start(options);

  std::vector<double> seconds, megabytes;
  for (auto _ : state) {
    // The first call finishes the loading of the start, which isn't timed. A dialog makes isLoaded
    // false and ends the loop with fewer than kReloads results.
    for (bool isLoaded = RunLoading(); isLoaded && seconds.size() < kReloads;) {
      for (int frame = 0; frame < 200; ++frame) RunLoadingFrame();  // the fight mode loads after the sequence
      const auto start = std::chrono::steady_clock::now();
      // The clock runs from this message to the end of the loading that it causes.
      MsgManager::Broadcast("system:reload");
      isLoaded = RunLoading();
      seconds.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
      // Read after the time was taken, so the look at the heap isn't part of it.
      megabytes.push_back(HeapMegabytes());
    }
  }
  Manager::UnInit();
  NetSocketProtocol::ClearRequest();
  Engine::SceneControl::Reset();
  Engine::LogControl::SetOutput(output);
  std::filesystem::remove_all(options.data);
  // Checked only after the clean-up, so a stopped run leaves no folder or changed log output
  // behind. The lines below need the full number of results.
  if (seconds.size() < kReloads) return state.SkipWithError("The loading stopped at a dialog.");

  // The first reload is left out as a warm-up. Indices 1 to 10 are the 2nd to the 11th reload, and
  // the late sample is the 91st to the 100th.
  const double early = *std::min_element(seconds.begin() + 1, seconds.begin() + 1 + kSample);
  const double late = *std::min_element(seconds.end() - kSample, seconds.end());
  state.counters["reload (ms)"] = 1e3 * late;
  state.counters["ratio (at most 1.1)"] = late / early;
  // Counted from the 2nd reload too: 50 MB after it and 51.5 MB after the last give 1.5.
  state.counters["more MB (at most 2)"] = megabytes.back() - megabytes[1];
}
// One iteration holds all hundred reloads. A further one would first wait for a loading that
// nothing has asked for.
BENCHMARK(RepeatedReloads)->Iterations(1)->Name("the 100th reload beside the 2nd");

}  // namespace
