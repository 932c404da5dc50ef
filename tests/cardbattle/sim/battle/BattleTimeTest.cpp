#include "cardbattle/sim/battle/BattleTime.h"

#include "cardbattle/sim/battle/Battle.h"

using BattleTimeTest = Battle;

TEST_F(BattleTimeTest, TheButtonSetsTheSpeedUntilTheEnd) {
  Start("duel");
  for (const auto& [button, speed] : {std::pair(10000, fp::_1), {20000, fp::_2}, {15000, fp::_1 + fp::half}}) {
    battle->SetBtnSpeedUp(button);
    battle->ResumeSpeedUp();
    EXPECT_EQ(battle->GetCurTimeScale(), speed);
  }
  battle->StopSpeedUp();
  EXPECT_EQ(battle->GetCurTimeScale(), fp::_1);
  battle->action_end_battle();
  battle->SetTimeScale(fp::_3);
  EXPECT_EQ(battle->GetCurTimeScale(), fp::_1);
}

TEST_F(BattleTimeTest, PausesDoNotNest) {
  Start("duel");
  battle->SetTimeScale(fp::_2);
  battle->Pause();
  battle->SetTimeScale(fp::_3);
  battle->Pause();
  Step(3);
  EXPECT_EQ(battle->CurrentFrame(), 0);
  battle->Resume();
  Step(3);
  EXPECT_EQ(battle->CurrentFrame(), 3);
  EXPECT_EQ(battle->GetCurTimeScale(), fp::_2);
}

TEST_F(BattleTimeTest, EverybodyWaitsForTheLastUnitInFocus) {
  Start("two_waves");
  const auto paused = [this] {
    return std::ranges::count_if(battle->GetBothSides(), [](const LogicCharacter* unit) { return unit->is_paused; });
  };
  Left(0)->m_in_focus = Right(0)->m_in_focus = true;
  battle->PauseCharacterDisplayerNotInFocus();
  EXPECT_EQ(paused(), 8);
  Left(0)->m_in_focus = false;
  battle->ReleaseFocus();
  EXPECT_EQ(paused(), 8);
  Right(0)->m_in_focus = false;
  battle->ReleaseFocus();
  EXPECT_EQ(paused(), 0);
}
