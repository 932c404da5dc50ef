/*
 * Checks the time limit of a battle and the actions that wait for its end. Most tests call
 * FrameUpdate on the count-down directly, so its frames pass without the battle moving. The
 * count-down runs only after StartCountDown and while neither a pause nor a focus holds it.
 */
#include "cardbattle/sim/battle/LogicCountDown.h"

#include "cardbattle/sim/RecordingView.h"
#include "cardbattle/sim/battle/Battle.h"

namespace {

// Nobody casts: the battle stands still beside its count-down.
struct LogicCountDownTest : Battle {
  void Count(int frames) {
    for (int i = 0; i < frames; ++i) battle->mLogicCountDown.FrameUpdate();
  }
};

}  // namespace

TEST_F(LogicCountDownTest, CountsFromTheFirstCastToTheLimit) {
  SetUp("duel");
  // Frames before the start are not counted, so the limit lies 5340 frames, or 89 seconds, after
  // it.
  Count(100);
  EXPECT_EQ(battle->mLogicCountDown.CurrentFrame(), 0);
  battle->StartCountDown();
  Count(5339);
  EXPECT_FALSE(battle->m_battle_end);
  Count(1);
  EXPECT_EQ(battle->m_result_type, EnumRPGBattleResult::TimeOut);
}

TEST_F(LogicCountDownTest, APauseAndAFocusHoldItIndependently) {
  SetUp("duel");
  battle->StartCountDown();
  battle->m_time.PauseCharacterDisplayerNotInFocus();
  battle->m_time.Pause();
  // Resume lifts the pause but not the hold of the focus. Further down it is the other way round:
  // the focus is released and the pause still holds.
  battle->m_time.Resume();
  Count(10);
  EXPECT_EQ(battle->mLogicCountDown.CurrentFrame(), 0);
  battle->m_time.PauseCountDown();
  battle->m_time.ReleaseFocus();
  Count(10);
  EXPECT_EQ(battle->mLogicCountDown.CurrentFrame(), 0);
  battle->m_time.Resume();
  Count(10);
  EXPECT_EQ(battle->mLogicCountDown.CurrentFrame(), 10);
}

TEST_F(LogicCountDownTest, CanFollowRealTime) {
  SetUp("duel");
  // Real time before the start is ignored as well. Afterwards half a second at double speed makes
  // 0.5 * 2 * 60 = 60 frames, give or take one for rounding.
  battle->mLogicCountDown.Update(1);
  battle->StartCountDown();
  battle->m_time.SetCountDownSpeed(2);
  battle->mLogicCountDown.Update(0.5f);
  EXPECT_NEAR(battle->mLogicCountDown.CurrentFrame(), 60, 1);
}

TEST_F(LogicCountDownTest, NothingIsLeftOfTheLimitAfterAWave) {
  Start("two_waves");
  battle->StartCountDown();
  KillAll(*battle->m_cur_right_wave_character);
  // Far beyond the 5340 frames of the first wave, and still no time-out.
  Count(10000);
  EXPECT_FALSE(battle->m_battle_end);
}

TEST_F(LogicCountDownTest, ShowsWholeSeconds) {
  struct View : RecordingView {
    void UpdateCountDown(float left_seconds) override { seconds.push_back(left_seconds); }
    std::vector<float> seconds;
  } view;
  SetUp("duel", [](RPGBattleInput& input) { input.skip_show = false; });
  battle->StartCountDown();
  // Out of 89 seconds, 88 are left after 60 frames and 87 after 120. The remaining 30 frames do
  // not fill a second, so the view hears nothing more.
  Count(150);
  EXPECT_EQ(view.seconds, (std::vector<float>{88, 87}));
}

TEST(LogicExcuteBattleEndTest, RunsWhatIsStillWaitingOnce) {
  LogicExcuteBattleEnd end;
  std::string order;
  EXPECT_EQ(end.WaitUnitlBattleEnd([&] { order += "a"; }), 1);
  const int32_t second = end.WaitUnitlBattleEnd([&] { order += "b"; });
  end.WaitUnitlBattleEnd([&] {
    order += "c";
    // The third action removes itself while it runs, which must not disturb the loop over the
    // actions.
    end.RemoveWaitUnitBattleEnd(3);
  });
  end.RemoveWaitUnitBattleEnd(second);
  // Numbers start at 1, so 0 belongs to no action and removing it changes nothing.
  end.RemoveWaitUnitBattleEnd(0);
  end.ExcuteAllWhenBattleEnd();
  // The first call has used up the actions, so the second adds no letter.
  end.ExcuteAllWhenBattleEnd();
  EXPECT_EQ(order, "ac");
}
