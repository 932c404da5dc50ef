/*
 * Checks the clock of a battle: the speed chosen by the button, pauses, and the focus that stops
 * everybody else. All three go through m_time, and their effect is read from the time scale, the
 * frame counter or the paused units.
 */
#include "cardbattle/sim/battle/BattleTime.h"

#include "cardbattle/sim/battle/Battle.h"

using BattleTimeTest = Battle;

TEST_F(BattleTimeTest, TheButtonSetsTheSpeedUntilTheEnd) {
  Start("duel");
  // The button counts in ten-thousandths, so 15000 is a speed of 1.5. ResumeSpeedUp is what puts
  // the stored speed into effect.
  for (const auto& [button, speed] :
       {std::pair(10000, fp::_1), {20000, fp::_2}, {15000, fp::_1 + fp::half}, {300000, fp(30)}}) {
    battle->m_time.SetBtnSpeedUp(button);
    battle->m_time.ResumeSpeedUp();
    EXPECT_EQ(battle->m_time.GetCurTimeScale(), speed);
  }
  battle->m_time.StopSpeedUp();
  EXPECT_EQ(battle->m_time.GetCurTimeScale(), fp::_1);
  battle->action_end_battle();
  // After the end a new speed is ignored and the scale stays at 1.
  battle->m_time.SetTimeScale(fp::_3);
  EXPECT_EQ(battle->m_time.GetCurTimeScale(), fp::_1);
}

TEST_F(BattleTimeTest, PausesDoNotNestAndTheSpeedChosenLastCounts) {
  Start("duel");
  battle->m_time.SetTimeScale(fp::_3);
  battle->m_time.Pause();
  battle->m_time.SetTimeScale(fp::_2);
  battle->m_time.Pause();
  Step(3);
  EXPECT_EQ(battle->CurrentFrame(), 0);
  // One Resume lifts both pauses. The speed of 2 chosen during the pause then applies, not the 3
  // from before it, and the steps made meanwhile have not counted.
  battle->m_time.Resume();
  Step(3);
  EXPECT_EQ(battle->CurrentFrame(), 3);
  EXPECT_EQ(battle->m_time.GetCurTimeScale(), fp::_2);
}

TEST_F(BattleTimeTest, EverybodyWaitsForTheLastUnitInFocus) {
  Start("two_waves");
  const auto paused = [this] {
    return std::ranges::count_if(battle->GetBothSides(), [](const LogicCharacter* unit) { return unit->is_paused; });
  };
  // Each side has five units, so eight of ten are paused while two are in focus.
  Left(0)->m_in_focus = Right(0)->m_in_focus = true;
  battle->m_time.PauseCharacterDisplayerNotInFocus();
  EXPECT_EQ(paused(), 8);
  Left(0)->m_in_focus = false;
  // ReleaseFocus does nothing while any unit is still in focus. The flag of a unit must be cleared
  // before the call.
  battle->m_time.ReleaseFocus();
  EXPECT_EQ(paused(), 8);
  Right(0)->m_in_focus = false;
  battle->m_time.ReleaseFocus();
  EXPECT_EQ(paused(), 0);
}
