/*
 * Checks the focus that the ultimate of a player's unit takes: other units and the battle's clock
 * stand still until it is given back. SetUp lets ten units fight for 90 frames and then fills
 * their energy, so that a test can cast at once. Cast asks the unit to begin its ultimate in the
 * current frame and returns whether it did.
 */
#include "cardbattle/sim/battle/Battle.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/ChangedHost.h"

// An ultimate is wound up for a second, the focus goes back after 0.2 s, and the unit shrinks back in 0.3 and 0.1 s.

namespace {

struct UnitFocusTest : Battle {
  void SetUp() override {
    Start("two_waves");
    Step(90);
    for (LogicCharacter* unit : battle->GetBothSides()) unit->m_card->m_cur_energy = unit->m_card->m_max_energy;
  }
  bool Cast(LogicCharacter* unit) { return unit->CheckCastActiveSkill(battle->CurrentFrame()); }
  int CountPaused() const { return std::ranges::count_if(battle->GetBothSides(), &LogicCharacter::is_paused); }
};

}  // namespace

TEST_F(UnitFocusTest, EverybodyElseStandsStill) {
  ASSERT_TRUE(Cast(Left()));
  EXPECT_EQ(Left()->m_card->m_cur_energy, 0);
  EXPECT_EQ(CountPaused(), 9);
  const int32_t clock = battle->mLogicCountDown.CurrentFrame();
  Step(61 + 10);
  EXPECT_EQ(CountPaused(), 9);
  EXPECT_EQ(battle->mLogicCountDown.CurrentFrame(), clock);
  Step();
  EXPECT_EQ(CountPaused(), 0);
  EXPECT_FALSE(Left()->m_in_focus);
  EXPECT_EQ(battle->mLogicCountDown.CurrentFrame(), clock + 1);
}

TEST_F(UnitFocusTest, TheNextUltimateWaitsUntilTheUnitHasShrunk) {
  ASSERT_TRUE(Cast(Left()));
  Step(62);
  Left()->StopCastCurrentSkill(EnumStopSkillType::ByForce);  // which begins the way back anew
  int frames = 0;
  for (bool has_cast = false; !has_cast; ++frames) {
    // Stopping the cast and filling the energy in every frame leaves the shrinking as the one
    // thing that can hold the next ultimate back.
    Step();
    Left()->StopCastCurrentSkill(EnumStopSkillType::ByForce);
    Left()->m_card->m_cur_energy = Left()->m_card->m_max_energy;
    has_cast = Cast(Left());
  }
  // At 60 frames a second, 0.2, 0.3 and 0.1 s are 12, 18 and 6 frames. Each part takes one less
  // here, which makes 33.
  EXPECT_EQ(frames, 11 + 17 + 5);
}

TEST_F(UnitFocusTest, TheLastFocusSetsEverybodyFree) {
  ASSERT_TRUE(Cast(Left(0)));
  Step(30);
  ASSERT_TRUE(Cast(Left(1)));
  EXPECT_EQ(CountPaused(), 8);
  Step(50);
  EXPECT_FALSE(Left(0)->m_in_focus);
  // The first caster has lost its focus but is not paused for the second one's sake, or the count
  // would rise to 9.
  EXPECT_EQ(CountPaused(), 8);
  Step(30);
  EXPECT_EQ(CountPaused(), 0);
}

TEST_F(UnitFocusTest, AFocusEndsEvenWhenTheWindUpDoesNot) {
  ASSERT_TRUE(Cast(Left()));
  // Without this event nothing reports the end of the wind-up, so the focus runs into its time
  // limit and goes back in frame 191.
  Left()->m_displayer->StopAttackForepartEndEvent();
  Step(180 + 10);
  EXPECT_TRUE(Left()->m_in_focus);
  Step();
  EXPECT_FALSE(Left()->m_in_focus);
  EXPECT_EQ(CountPaused(), 0);
}

TEST_F(UnitFocusTest, EnemiesOfThePlayerTakeNone) {
  while (Right()->IsPlayingSkill()) Step();
  ASSERT_TRUE(Cast(Right()));
  EXPECT_EQ(CountPaused(), 0);
  EXPECT_FALSE(battle->m_time.HasFocusCharacter());
}

TEST_F(UnitFocusTest, WhatAnUltimateCosts) {
  RPGBattleCard& card = *Left()->m_card;
  card.m_max_energy = 100;
  card.m_cur_energy = 80;
  card.m_twin_id = 0;  // the tables' card that needs half of its energy
  Left()->CastActiveSkill();
  EXPECT_EQ(card.m_cur_energy, 30);
  // The first cast took half of 100 from 80. With 2001 on this list the second one takes nothing,
  // so 30 stay.
  ChangedHost host(R"("follow_delay": 5000)", R"("follow_delay": 5000, "special_use_energy_card_list": [2001])");
  Left()->CastActiveSkill();
  EXPECT_EQ(card.m_cur_energy, 30);
}

TEST_F(UnitFocusTest, NoUltimateBetweenTwoWaves) {
  KillAll(*battle->m_cur_right_wave_character);
  ASSERT_TRUE(battle->m_wave_end);
  EXPECT_FALSE(Cast(Left()));
}

TEST_F(UnitFocusTest, AUnitWindsUpByItselfWhatThePlayerMayCutShort) {
  while (!Left(2)->IsPlayingSkill() || Left(2)->m_cur_skill_stage != EnumSkillStage::ForepartAttack) Step();
  Left(2)->m_card->is_auto_battle = true;
  EXPECT_FALSE(Cast(Left(2)));
  Left(2)->m_card->is_auto_battle = false;
  EXPECT_TRUE(Cast(Left(2)));
}
