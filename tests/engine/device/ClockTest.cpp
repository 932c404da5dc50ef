/*
 * Moves the clock by hand through ClockControl and checks what Clock then reports. BeginFrame
 * takes the scaled and the real length of a frame, while BeginLiveFrame measures the real time
 * since the last one; fixed steps are then begun until none is due. The clock is one state for the
 * whole process, so the fixture resets it before and after each test.
 */
#include "engine/device/Clock.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

#include "engine/device/ClockControl.h"
#include "engine/scene/SceneControl.h"

using namespace Engine;

namespace {

class ClockTest : public testing::Test {
 protected:
  ClockTest() { SceneControl::Reset(); }
  ~ClockTest() override { SceneControl::Reset(); }

  static int FixedSteps() {
    int steps = 0;
    while (ClockControl::BeginFixedStep()) ++steps;
    return steps;
  }
};

TEST_F(ClockTest, FramesHoldAsManyFixedStepsAsTheirScaledTimeDoes) {
  std::vector<int> steps;
  for (int frame = 0; frame < 4; ++frame) {
    ClockControl::BeginFrame(0.25, 0.25);
    steps.push_back(FixedSteps());
  }
  // At a step of 0.063 the time of 0.25 holds 3 steps, 0.5 holds 7, 0.75 holds 11 and 1.0 holds
  // 15. The rest of a frame carries over, which makes 3, 4, 4 and 4.
  EXPECT_EQ(steps, (std::vector{3, 4, 4, 4}));
  EXPECT_FLOAT_EQ(Clock::FixedTime(), 15 * 0.063f);
  EXPECT_EQ(Clock::FrameNumber(), 4);

  // One step a frame must not lose or gain one by rounding, however long it goes on.
  Clock::SetFixedStep(0.063f);
  // Uses up what is still due, so the count of one step a frame starts even.
  FixedSteps();
  for (int frame = 0; frame < 100000; ++frame) {
    ClockControl::BeginFrame(ClockControl::PreciseFixedStep(), 0.1);
    // An assertion that stops at the first wrong frame, instead of reporting up to 100000 of them.
    ASSERT_EQ(FixedSteps(), 1) << "in frame " << frame;
  }
}

TEST_F(ClockTest, StandsStillAtTimeScaleZero) {
  ClockControl::BeginFrame(0.25, 0.25);
  // Set after the frame has begun: steps that were already due must not begin either.
  Clock::SetTimeScale(0);
  EXPECT_EQ(FixedSteps(), 0);
}

TEST_F(ClockTest, AStallIsCutOutOfTheScaledTimeOnly) {
  ClockControl::SetRealTime(10);
  ClockControl::BeginLiveFrame();
  ClockControl::SetRealTime(15);
  ClockControl::BeginLiveFrame();
  // Of the 5 seconds only a third of a second reaches the scaled time; the unscaled time keeps
  // them all.
  EXPECT_FLOAT_EQ(Clock::Delta(), 1 / 3.0f);
  EXPECT_FLOAT_EQ(Clock::UnscaledDelta(), 5);

  Clock::SetTimeScale(0.5f);
  ClockControl::SetRealTime(15.1);
  ClockControl::BeginLiveFrame();
  // A tenth of a second is below the cut, so only the scale works on it: 0.1 * 0.5 = 0.05.
  EXPECT_FLOAT_EQ(Clock::Delta(), 0.05f);
  EXPECT_FLOAT_EQ(Clock::UnscaledDelta(), 0.1f);
}

TEST_F(ClockTest, LiveFramesKeepToTheTargetFrameRate) {
  Clock::SetTargetFrameRate(1000);
  ClockControl::BeginLiveFrame();
  for (int frame = 0; frame < 5; ++frame) {
    ClockControl::WaitForLiveFrame();
    ClockControl::BeginLiveFrame();
    // At 1000 frames per second a frame lasts at least 0.001 seconds; the bound is slightly lower
    // to allow for rounding.
    EXPECT_GE(Clock::UnscaledDelta(), 0.000999f);
  }
}

TEST_F(ClockTest, RealTimeIsReadLive) {
  const double before = Clock::PreciseRealTime();
  // Ends only because each call reads the time anew; a value kept for the frame would hold the
  // loop forever.
  while (Clock::PreciseRealTime() == before) {
  }
  EXPECT_GT(Clock::PreciseRealTime(), before);
}

TEST_F(ClockTest, ClocksSetByHandGoOnWithTheFrames) {
  ClockControl::SetRealTime(100);
  ClockControl::SetUtcMilliseconds(1'700'000'000'000);
  ClockControl::SetUtcOffsetSeconds(-3600);
  EXPECT_EQ(Clock::PreciseRealTime(), 100);
  // A frame without scaled time still moves both clocks on, by its real quarter of a second, which
  // is 250 milliseconds.
  ClockControl::BeginFrame(0, 0.25);
  EXPECT_EQ(Clock::PreciseRealTime(), 100.25);
  EXPECT_EQ(Clock::UtcMilliseconds(), 1'700'000'000'250);
  EXPECT_EQ(Clock::UtcOffsetSeconds(1'700'000'000), -3600);
}

TEST_F(ClockTest, TheTimeAwayCountsInRealTimeOnly) {
  for (const bool isByHand : {true, false}) {
    SceneControl::Reset();
    if (isByHand) ClockControl::SetRealTime(100);
    ClockControl::BeginLiveFrame();
    const double awake = Clock::AwakeTime(), real = Clock::PreciseRealTime();
    const int64_t utc = Clock::UtcMilliseconds();

    EXPECT_FALSE(ClockControl::HasSlept());
    ClockControl::Sleep(8 * 3600);
    // Asking also clears the answer, so one sleep is reported once.
    EXPECT_TRUE(ClockControl::HasSlept());
    EXPECT_FALSE(ClockControl::HasSlept());
    ClockControl::SetPaused(true);
    const double pausedAt = Clock::AwakeTime();
    ClockControl::Sleep(3600);
    if (isByHand) ClockControl::SetRealTime(Clock::PreciseRealTime() + 60);  // without a sleep
    // Neither the hour of sleep nor the minute added by hand counts while paused.
    EXPECT_EQ(Clock::AwakeTime(), pausedAt);
    ClockControl::SetPaused(false);

    EXPECT_NEAR(Clock::AwakeTime(), awake, 1);
    // Two sleeps of 8 hours and 1 hour make the 9, with the added minute on top for the clock set
    // by hand.
    EXPECT_GE(Clock::PreciseRealTime(), real + 9 * 3600 + (isByHand ? 60 : 0));
    EXPECT_GE(Clock::UtcMilliseconds(), utc + 9 * 3600 * 1000);
    ClockControl::BeginLiveFrame();
    // The hours away must not turn up as one huge frame after the return.
    EXPECT_LT(Clock::UnscaledDelta(), 1);
  }
}

TEST_F(ClockTest, ANewTimeZoneIsNoticed) {
  const char* before = std::getenv("TZ");
  // Copied at once, because setenv may invalidate the text that getenv returned.
  const std::string zone = before ? before : "";
  setenv("TZ", "Europe/London", 1);
  // This moment falls in November, when London keeps winter time and is level with UTC.
  EXPECT_EQ(Clock::UtcOffsetSeconds(1'700'000'000), 0);
  setenv("TZ", "Asia/Tokyo", 1);
  EXPECT_EQ(Clock::UtcOffsetSeconds(1'700'000'000), 9 * 3600);
  before ? setenv("TZ", zone.c_str(), 1) : unsetenv("TZ");
}

TEST_F(ClockTest, DoublesKeepWhatSingleFloatsLose) {
  ClockControl::BeginFrame(18 * 3600, 18 * 3600);
  ClockControl::BeginFrame(0.001, 0.001);
  EXPECT_DOUBLE_EQ(Clock::PreciseTime(), 64800.001);
  // Near 64800 neighbouring floats lie about 0.004 apart, so the added 0.001 is lost in a float
  // and kept in a double.
  EXPECT_EQ(Clock::Time(), 64800);
  ClockControl::SceneLoaded();
  ClockControl::BeginFrame(0.001, 0.001);
  EXPECT_NEAR(Clock::TimeSinceSceneLoaded(), 0.001, 1e-6);
}

}  // namespace
