/*
 * Checks the two ways to hand work on: Post queues an action for the main thread's next frame, and
 * RunOnWorker runs one on a worker. WorkControl drives them as the program's loop does, BeginFrame
 * fixing which posted actions belong to the frame and RunPosted running those. The thread that
 * calls BeginFrame becomes the main thread. Tests collect what ran in trace, or in an atomic
 * counter where several workers write.
 */
#include "engine/device/Work.h"

#include <gtest/gtest.h>
#include <locale.h>

#include <atomic>
#include <future>
#include <latch>
#include <memory>
#include <stdexcept>
#include <thread>

#include "engine/device/WorkControl.h"
#include "engine/scene/SceneControl.h"
#include "support/LogCapture.h"

using namespace Engine;

namespace {

class WorkTest : public testing::Test {
 protected:
  ~WorkTest() override { SceneControl::Reset(); }

  static void Frame() {
    WorkControl::BeginFrame();
    WorkControl::RunPosted();
  }

  LogCapture log;
  std::string trace;
};

TEST_F(WorkTest, PostedActionsRunOnceInOrderInTheNextFrame) {
  Post([&] {
    trace += "a";
    // Posted while the frame's actions run, so it lands behind "c" in the queue and the second
    // frame adds "cd".
    Post([&] { trace += "d"; });
  });
  Post([&] { trace += "b"; });
  EXPECT_EQ(trace, "");
  WorkControl::BeginFrame();
  Post([&] { trace += "c"; });  // this frame has begun without it
  WorkControl::RunPosted();
  EXPECT_EQ(trace, "ab");
  Frame();
  EXPECT_EQ(trace, "abcd");
  Frame();
  EXPECT_EQ(trace, "abcd");
}

TEST_F(WorkTest, AnErrorIsLoggedAndTheNextActionRuns) {
  Post([] { throw std::runtime_error("posted"); });
  Post([&] { trace += "next"; });
  Frame();
  EXPECT_EQ(trace, "next");
  RunOnWorker([] { throw std::runtime_error("worker"); });
  WorkControl::WaitForWorkers();
  EXPECT_EQ(log.Texts(LogType::Exception),
            (std::vector<std::string>{"std::runtime_error: posted", "std::runtime_error: worker"}));
}

// Devices load the program on one thread and run its frames on another, which they may replace.
TEST_F(WorkTest, TheThreadThatRunsTheFramesIsTheMainThread) {
  EXPECT_TRUE(IsMainThread());
  std::thread([] {
    EXPECT_FALSE(IsMainThread());
    Frame();
    EXPECT_TRUE(IsMainThread());
    // A locale of its own keeps "2.25" on it when somebody calls setlocale.
    EXPECT_NE(uselocale(locale_t()), LC_GLOBAL_LOCALE);
  }).join();
  // The role does not fall back when its thread ends; it takes a new frame here to claim it.
  EXPECT_FALSE(IsMainThread());
  Frame();
  EXPECT_TRUE(IsMainThread());
}

TEST_F(WorkTest, WaitsForWorkThatWorkersStart) {
  std::atomic<int> done = 0;
  for (int action = 0; action < 100; ++action) {
    // An outer action may finish before its inner one starts, so the wait has to cover work that
    // is queued while it lasts.
    RunOnWorker([&] { RunOnWorker([&] { ++done; }); });
  }
  WorkControl::WaitForWorkers();
  EXPECT_EQ(done, 100);
}

TEST_F(WorkTest, TheEndWaitsOnlyForWhatHasBegun) {
  // The number must match the workers there are: with fewer, allBegun would wait forever, and a
  // further one would run the last action and add 100.
  constexpr int kWorkers = 4;
  std::latch allBegun(kWorkers);
  std::promise<void> forgotten;
  const std::shared_future<void> mayEnd = forgotten.get_future().share();
  std::atomic<int> done = 0;
  for (int worker = 0; worker < kWorkers; ++worker) {
    RunOnWorker([&] {
      allBegun.count_down();
      mayEnd.wait();
      ++done;
    });
  }
  allBegun.wait();
  const auto tellEnd = [&](int*) { forgotten.set_value(); };
  // All workers are blocked, so this action stays queued. A shared_ptr calls its deleter even for
  // a null pointer, so dropping the action sets the promise and lets the blocked workers end.
  // EndWorkers must therefore drop the queue before it waits.
  RunOnWorker([&, end = std::shared_ptr<int>(nullptr, tellEnd)] { done += 100; });
  WorkControl::EndWorkers();
  EXPECT_EQ(done, kWorkers);
}

TEST_F(WorkTest, WorkersCanRunInsideTheCall) {
  WorkControl::SetWorkersInline(true);
  RunOnWorker([&] { trace += IsMainThread() ? "main" : "other"; });
  // No wait is needed before this check, as the action ran on the calling thread before
  // RunOnWorker returned.
  EXPECT_EQ(trace, "main");
  WorkControl::SetWorkersInline(false);
  RunOnWorker([&] { trace += IsMainThread() ? "" : " other"; });
  WorkControl::WaitForWorkers();
  EXPECT_EQ(trace, "main other");
}

}  // namespace
