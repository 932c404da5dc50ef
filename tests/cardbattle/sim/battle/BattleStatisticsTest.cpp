/*
 * Checks the sums of damage and healing that a battle keeps for its units. The tests enter the
 * figures directly, without a fight, so the totals come from these calls alone.
 */
#include "cardbattle/sim/battle/BattleStatistics.h"

#include "cardbattle/sim/battle/Battle.h"

using BattleStatisticsTest = Battle;

TEST_F(BattleStatisticsTest, SummonsAreNotCounted) {
  SetUp("duel");
  Right()->m_card->is_summon_hero = true;
  // The victim's sustained damage counts although the attacker is a summon. The summon itself gets
  // no entry, neither for harm nor for healing.
  battle->m_statistics.StatusAddDamage(Right(), Left(), 300);
  battle->m_statistics.AddCure(Left(), 20);
  battle->m_statistics.AddCure(Right(), 20);
  EXPECT_EQ(battle->m_statistics.GetSustainDamage(Left()->m_card), 300);
  EXPECT_EQ(battle->m_statistics.Left().At(0).cure, 20);
  EXPECT_TRUE(battle->m_statistics.Right().IsEmpty());
}

TEST_F(BattleStatisticsTest, FiguresStopAtTheLargestNumber) {
  SetUp("duel");
  for (int i = 0; i < 3; ++i) {
    // Three times 2000000000 is more than 32 bits hold, already at the second addition. The sum
    // must stay at the maximum instead of turning negative.
    battle->m_statistics.StatusAddDamage(Right(), Left(), 2000000000);
    battle->m_statistics.AddCure(Left(), 2000000000);
  }
  EXPECT_EQ(battle->m_statistics.Left().At(0).sustain, 2147483647);
  EXPECT_EQ(battle->m_statistics.Left().At(0).cure, 2147483647);
  EXPECT_EQ(battle->m_statistics.Right().At(1).harm, 2147483647);
}
