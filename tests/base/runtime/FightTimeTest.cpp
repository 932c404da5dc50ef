/*
 * Checks the timers of the fight, which count in steps and not in real time, and the tween of the
 * game's time scale. An event registered with CFrameTimeMgr gains 63 milliseconds per step, fires
 * once when its time is reached and is then gone. The tests write names into a list from the
 * callbacks and compare it after each stage.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/runtime/CFrameTimeMgr.h"
#include "base/runtime/TimeScaleMgr.h"
#include "engine/device/Clock.h"
#include "engine/values/Error.h"
#include "support/World.h"

using MavoGame::CFrameTimeMgr;
using MavoGame::TimeScaleMgr;
using testing::ElementsAre;

namespace {

struct FrameTimeTest : testing::Test {
  CFrameTimeMgr timers;
  std::vector<std::string> fired;

  int Register(int maxTime, std::string name) {
    return timers.RegisterEvent(maxTime, [this, name] { fired.push_back(name); });
  }
  // Clears the list before it returns, so the next duration starts without an old entry; -1 means
  // that nothing fired in 99 steps.
  int StepsUntilFired(int maxTime) {
    Register(maxTime, "it");
    for (int step = 1; step < 100; ++step) {
      timers.Step();
      if (!fired.empty()) return fired.clear(), step;
    }
    return -1;
  }
};

TEST_F(FrameTimeTest, FiresInTheFirstStepThatIsLateEnough) {
  // Two steps make exactly 126, so 127 needs a third; 1000 lies between 15 * 63 = 945 and 16 * 63
  // = 1008. Zero and negative times wait for the next step.
  for (const auto& [milliseconds, step] : {std::pair(126, 2), std::pair(127, 3), std::pair(63, 1), std::pair(0, 1),
                                           std::pair(-5, 1), std::pair(1000, 16)}) {
    EXPECT_EQ(StepsUntilFired(milliseconds), step) << milliseconds;
  }
}

TEST_F(FrameTimeTest, CallbacksChangeWhatIsPending) {
  // Declared ahead of the callback, which reads it by reference, because the number is known only
  // after the second registration.
  int second = 0;
  timers.RegisterEvent(0, [&] {
    fired.push_back("first");
    EXPECT_TRUE(timers.UnRegisterEvent(second));
    Register(0, "new");
  });
  second = Register(0, "second");
  timers.Step();
  // The second event was due in this step but was removed before its turn, and the new one must
  // wait for the next step.
  EXPECT_THAT(fired, ElementsAre("first"));
  timers.Step();
  EXPECT_THAT(fired, ElementsAre("first", "new"));
  EXPECT_FALSE(timers.UnRegisterEvent(second));
}

TEST_F(FrameTimeTest, APausedEventKeepsItsTime) {
  const int event = Register(126, "event");
  timers.Step();
  EXPECT_TRUE(timers.PauseEvent(event));
  for (int step = 0; step < 5; ++step) timers.Step();
  // The five steps during the pause add nothing, so after resuming a single step completes 63 + 63
  // = 126.
  EXPECT_EQ(timers.GetEventData(event)->curTime, 63);
  EXPECT_TRUE(timers.ResumeEvent(event));
  timers.Step();
  EXPECT_THAT(fired, ElementsAre("event"));
  EXPECT_EQ(timers.GetEventData(event), nullptr);
  EXPECT_FALSE(timers.PauseEvent(event));
}

TEST_F(FrameTimeTest, AFailureIsToldOnceAndHoldsNobodyUp) {
  timers.RegisterEvent(0, [] { throw Engine::KeyMissing(); });
  Register(0, "next");
  // The error comes out of Step only after the other due events have run, and the failed event is
  // dropped, so the next step is quiet.
  EXPECT_THROW(timers.Step(), Engine::KeyMissing);
  EXPECT_THAT(fired, ElementsAre("next"));
  EXPECT_NO_THROW(timers.Step());
}

TEST_F(FrameTimeTest, ClearingInACallbackStartsTheNumbersAnew) {
  timers.RegisterEvent(0, [&] {
    timers.ClearAllEvents();
    // Numbers begin at 1 again after clearing, so a number kept from before may then mean another
    // event.
    EXPECT_EQ(Register(0, "new battle"), 1);
  });
  Register(0, "old battle");
  timers.Step();
  EXPECT_THAT(fired, ElementsAre());
  timers.Step();
  EXPECT_THAT(fired, ElementsAre("new battle"));
}

TEST_F(FrameTimeTest, ARunningFightStepsByItself) {
  Register(0, "event");
  // With this off FixedUpdate leaves the timers alone, and only direct calls of Step move them.
  timers.SetStepsByRegistry(false);
  timers.FixedUpdate();
  EXPECT_THAT(fired, ElementsAre());
  timers.SetStepsByRegistry(true);
  timers.FixedUpdate();
  EXPECT_THAT(fired, ElementsAre("event"));
}

TEST(TimeScaleMgr, StopsTheGameWhileItsTweenRunsOn) {
  World world;
  TimeScaleMgr manager;
  manager.Init();
  // Goes to 0 in one second after a delay of 0.5. After four frames of 0.25 half of the way is
  // done, after six all of it; the tween must not slow down with the scale it changes.
  const Engine::TweenHandle tween = manager.TweenTimeScale(0, 1, 0.5f, Engine::Ease::Linear);
  world.Step(4, 0.25);
  EXPECT_FLOAT_EQ(Engine::Clock::TimeScale(), 0.5f);
  world.Step(2, 0.25);
  EXPECT_EQ(Engine::Clock::TimeScale(), 0);
  EXPECT_TRUE(tween->IsCompleted());
}

}  // namespace
