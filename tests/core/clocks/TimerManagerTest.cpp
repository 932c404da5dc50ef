#include "core/clocks/TimerManager.h"

#include <gmock/gmock.h>

#include "core/clocks/FunctionTimes.h"
#include "engine/device/ClockControl.h"
#include "support/GameWorld.h"

using Engine::ClockControl;
using Engine::Table;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class TimerTest : public testing::Test {
 protected:
  TimerTest() {
    Manager::MakeManagerObj();
    TimerManager::Init();
  }

  static TimerInfo Note(int64_t time, const std::string& name, int64_t type = -1, TimerInfo::Check check = {}) {
    return {time, [name](const Table&) { World::Note(name); }, type, std::move(check)};
  }
  void StepTo(double time) {
    ClockControl::SetRealTime(time);
    world.Step(1, 0, 0);
  }

  GameWorld world;
};

TEST_F(TimerTest, GameTimeGoesOnFromWhatTheServerSaid) {
  ClockControl::SetRealTime(10);
  EXPECT_EQ(TimerManager::GameTime(), 10);
  TimerManager::SetGameTime(1'700'000'000'500);
  ClockControl::SetRealTime(10.6);
  EXPECT_EQ(TimerManager::GameTime(), 1'700'000'001);
  EXPECT_EQ(TimerManager::GameTimeMs(), 1'700'000'001'100);
  EXPECT_NEAR(TimerManager::DeltaTime(), 0.6f, 1e-5f);
  StepTo(12);
  ClockControl::SetRealTime(15);
  EXPECT_EQ(TimerManager::FrameGameTime(), 1'700'000'002);
  EXPECT_EQ(TimerManager::UnixTime(), 1'600'000'000);
}

TEST_F(TimerTest, TimersAreLookedAtEverySecondOfRealTime) {
  TimerManager::AddTimer(Note(2, "two"));
  Engine::Clock::SetTimeScale(0);
  StepTo(0);
  TimerManager::AddTimer(Note(0, "late"));
  StepTo(0.9);
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  StepTo(1);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("late"));
  StepTo(9);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("two"));

  // After a long stall there is one look, then the next a second later.
  TimerManager::AddTimer(Note(0, "now"));
  StepTo(9.5);
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  StepTo(10);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("now"));

  TimerManager::AddTimer(Note(0, "never"));
  TimerManager::UnInit();
  StepTo(20);
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
}

TEST_F(TimerTest, ANewerTimerOfATypeReplacesTheOlder) {
  for (const int64_t type : {7, -1}) {
    for (const char* name : {"old", "new"}) TimerManager::AddTimer(Note(0, name, type));
  }
  TimerManager::CheckTimer();
  EXPECT_THAT(world.TakeTrace(), ElementsAre("new", "old", "new"));
  for (int i = 0; i < 2; ++i) TimerManager::AddTimer(Note(0, "untyped"));
  TimerManager::RemoveTimer(-1);
  TimerManager::CheckTimer();
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
}

TEST_F(TimerTest, CallbacksMayChangeTheList) {
  bool agrees = false;
  TimerManager::AddTimer(Note(0, "asked", 1, [&](const std::shared_ptr<TimerInfo>&) { return agrees; }));
  for (int i = 0; i < 3; ++i) TimerManager::AddTimer(Note(0, "removed", 100 + i));
  TimerManager::AddTimer({0,
                          [](const Table& parameters) {
                            World::Note("clear " + parameters.Get("what").Text());
                            for (int i = 0; i < 3; ++i) TimerManager::RemoveTimer(100 + i);
                            TimerManager::AddTimer(Note(0, "added"));
                          },
                          5});
  TimerManager::GetTimer(5)->AddParam("what", "all");
  TimerManager::CheckTimer();
  EXPECT_THAT(world.TakeTrace(), ElementsAre("clear all"));
  agrees = true;
  TimerManager::CheckTimer();
  EXPECT_THAT(world.TakeTrace(), ElementsAre("added", "asked"));
}

TEST_F(TimerTest, MeasurementsKeepTheLongest) {
  double now = 1;
  for (const double seconds : {5.0, 3.0, 4.0}) {
    ClockControl::SetRealTime(now);
    StatisticFuncTime("draw", true);
    ClockControl::SetRealTime(now += seconds);
    StatisticFuncTime("draw", false);
  }
  StatisticFuncTime("draw", false);
  const TimeInfo& info = GetFunc2TimeDic().At("draw");
  EXPECT_THAT(info.topCostTimeList, ElementsAre(50'000'000, 40'000'000, 30'000'000, 0, 0));
  EXPECT_EQ(info.calls, 4);
  PrintStatisticFuncTime();
  EXPECT_THAT(world.log.Texts(),
              ElementsAre("[StatisticFuncTime]统计错误",
                          "[函数] draw 总耗时:12000 调用次数:4 单次耗时:3000\n最高耗时:50000000\n最高耗时:40000000\n"
                          "最高耗时:30000000\n最高耗时:0\n最高耗时:0"));
}

TEST_F(TimerTest, StepsOfALongPieceOfWorkAreNumbered) {
  ClockControl::SetRealTime(3);
  EXPECT_EQ(ShowDeltaTime(0, true), 3);
  ClockControl::SetRealTime(3.5);
  EXPECT_EQ(ShowDeltaTime(0, false), 0.5);
  EXPECT_EQ(ShowDeltaTime(7, false), 0);
  EXPECT_THAT(world.log.Texts(), ElementsAre("0 === 3", "1 === 0.5", "7 === 0"));
}

}  // namespace
