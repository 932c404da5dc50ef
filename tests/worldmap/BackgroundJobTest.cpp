/*
 * Checks that tasks run on a worker and come back to a callback on the main thread, unless their
 * job was restarted, abandoned or destroyed meanwhile.
 */
#include "worldmap/BackgroundJob.h"

#include <gmock/gmock.h>

#include <future>
#include <optional>

#include "engine/device/Work.h"
#include "engine/device/WorkControl.h"
#include "engine/values/Error.h"
#include "support/World.h"

namespace {

// The shared gate keeps every task from finishing until the test opens it, so jobs are replaced
// and dropped while their tasks are still pending.
struct GatedTask {
  std::shared_future<void> gate;
  int number = 0;
  bool ranOnWorker = false;

  void Run() {
    gate.wait();
    ranOnWorker = !Engine::IsMainThread();
    if (number < 0) throw Engine::RangeError("negative");
  }
};

TEST(BackgroundJob, HandsTasksBackEvenAfterAnErrorAndDropsThoseThatNobodyAwaits) {
  World world;
  std::promise<void> gate;
  const std::shared_future<void> opened = gate.get_future();
  std::vector<int> done;
  const auto note = [&](GatedTask& task) {
    EXPECT_TRUE(task.ranOnWorker && Engine::IsMainThread());
    done.push_back(task.number);
  };
  BackgroundJob replaced, failing, abandoned;
  std::optional<BackgroundJob> gone(std::in_place);
  replaced.Start(GatedTask{opened, 1}, note);
  replaced.Start(GatedTask{opened, 2}, note);
  failing.Start(GatedTask{opened, -3}, note);
  abandoned.Start(GatedTask{opened, 4}, note);
  gone->Start(GatedTask{opened, 5}, note);
  abandoned.Abandon();
  gone.reset();
  world.Step();
  EXPECT_TRUE(replaced.IsRunning());

  gate.set_value();
  Engine::WorkControl::WaitForWorkers();
  world.Step();
  // 1 was replaced by 2, 4 was abandoned and 5 lost its job. -3 comes back in spite of its error.
  // Workers may finish in any order.
  EXPECT_THAT(done, testing::UnorderedElementsAre(2, -3));
  EXPECT_FALSE(replaced.IsRunning() || failing.IsRunning());
  EXPECT_EQ(world.log.Texts(Engine::LogType::Exception).size(), 1u);
}

}  // namespace
