// Runs that take too long for every commit. docs/extending.md tells how to start them.

#include <gtest/gtest.h>
#include <malloc.h>
#include <time.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <string_view>
#include <vector>

#include "app/tour/Environment.h"
#include "app/tour/Tour.h"

namespace {

// A line of the kernel's account of this process, such as "VmRSS:".
double StatusMegabytes(std::string_view key) {
  std::ifstream status("/proc/self/status");
  for (std::string line; std::getline(status, line);) {
    if (line.starts_with(key)) return std::stod(line.substr(key.size())) / 1024;
  }
  return 0;
}

int EntriesOf(const char* folder) {
  return static_cast<int>(std::distance(std::filesystem::directory_iterator(folder), {}));
}

struct Holdings {
  double megabytes = StatusMegabytes("VmRSS:");
  double heapMegabytes = static_cast<double>(mallinfo2().uordblks) / (1024 * 1024);  // shows small leaks sooner
  int nodes = World::NodeCount();
  int objects = World::CountOf<Engine::Object>();
  int threads = EntriesOf("/proc/self/task");
  int files = EntriesOf("/proc/self/fd");
};

TEST(LongRuns, DISABLED_ToursLeaveNothingBehind) {
  SampleGame game;
  Tour tour(game);
  int sights = 0;
  tour.onSight = [&](std::string_view) {
    ++sights;
    for (const char* wish : {"PlayMusic", "Shake", "OpenList"}) SampleGame::AskStagehand(wish, sights);
    game.Wait(1.5);
    SampleGame::AskStagehand("Close");
  };
  std::vector<Holdings> after;
  for (int round = 1; round <= NumberFromEnvironment("RUNS", 50); ++round) {
    tour.Play();
    const Holdings& now = after.emplace_back();
    std::printf("tour %d: %.1f MB (heap %.2f, peak %.1f), %d nodes, %d objects, %d threads, %d open files\n", round,
                now.megabytes, now.heapMegabytes, StatusMegabytes("VmHWM:"), now.nodes, now.objects, now.threads,
                now.files);
    std::fflush(stdout);
  }
  EXPECT_EQ(after.back().nodes, after.front().nodes);
  EXPECT_EQ(after.back().objects, after.front().objects);
  EXPECT_EQ(after.back().threads, after.front().threads);
  EXPECT_LE(after.back().files, after.front().files);
  if (after.size() > 5) {
    EXPECT_LT(after.back().megabytes, after[4].megabytes + 5);
  }
}

// The processor time of this thread, which a busy machine changes little.
double ThreadMicroseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e6 + static_cast<double>(time.tv_nsec) / 1e3;
}

// The median of nine stretches of that many frames.
double FrameMicroseconds(SampleGame& game, int frames) {
  std::vector<double> times(9);
  for (double& time : times) {
    const double start = ThreadMicroseconds();
    game.Step(frames);
    time = (ThreadMicroseconds() - start) / frames;
  }
  std::ranges::sort(times);
  return times[times.size() / 2];
}

// Idle frames are all alike, so the best of many medians is the one that other programs have disturbed least.
double IdleFrameMicroseconds(SampleGame& game) {
  std::vector<double> times(100);
  for (double& time : times) time = FrameMicroseconds(game, 100);
  return std::ranges::min(times);
}

TEST(LongRuns, DISABLED_TellsFrameTimes) {
  SampleGame game;
  Tour tour(game);
  tour.AwaitHome();
  game.Wait(10);
  const double before = IdleFrameMicroseconds(game);
  tour.Play();
  game.Wait(10);
  const double after = IdleFrameMicroseconds(game);
  std::printf("home: %.1f us a frame before a tour, %.1f us after it (%.2f x)\n", before, after, after / before);

  for (const std::string_view scene : Tour::Scenes()) {
    if (scene == "Reload") continue;
    tour.Visit(scene, [&] {
      if (scene == "Arena") game.UntilShown("BtnShoot");
      game.Wait(3);
      std::printf("%s: %.1f us a frame\n", std::string(scene).c_str(), FrameMicroseconds(game, 20));
      tour.finger.Tap("SceneBar/back");
    });
  }
}

}  // namespace
