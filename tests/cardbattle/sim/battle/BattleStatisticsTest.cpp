#include "cardbattle/sim/battle/BattleStatistics.h"

#include "cardbattle/sim/battle/Battle.h"

using BattleStatisticsTest = Battle;

TEST_F(BattleStatisticsTest, SummonsAreNotCounted) {
  SetUp("duel");
  Right()->m_card->is_summon_hero = true;
  battle->StatusAddDamage(Right(), Left(), 300);
  battle->AddCure(Left(), 20);
  battle->AddCure(Right(), 20);
  EXPECT_EQ(battle->GetSustainDamage(Left()->m_card), 300);
  EXPECT_EQ(battle->m_left_battle_info.At(0).cure, 20);
  EXPECT_TRUE(battle->m_right_battle_info.IsEmpty());
}

TEST_F(BattleStatisticsTest, FiguresStopAtTheLargestNumber) {
  SetUp("duel");
  for (int i = 0; i < 3; ++i) {
    battle->StatusAddDamage(Right(), Left(), 2000000000);
    battle->AddCure(Left(), 2000000000);
  }
  EXPECT_EQ(battle->m_left_battle_info.At(0).sustain, 2147483647);
  EXPECT_EQ(battle->m_left_battle_info.At(0).cure, 2147483647);
  EXPECT_EQ(battle->m_right_battle_info.At(1).harm, 2147483647);
}

// The tables count 10000 for a point of attack and defence and 1000 for one of health: 1, 1 and 0.1.
TEST_F(BattleStatisticsTest, AStrongerEnemyPressesThePlayer) {
  const auto unit = [](int32_t hp, int32_t attack, int32_t magic) {
    RPGBattleDataStruct data;
    data.a = std::vector<int32_t>(36);
    data.a[5] = hp;
    data.a[6] = attack;
    data.a[7] = magic;
    return data;
  };
  const RPGBattleDataStruct player = unit(0, 1000, 7);
  EXPECT_EQ(BattleStatistics::GetBattleForce(player), fp(1000));
  EXPECT_EQ(BattleStatistics::GetBattleForce(unit(0, 7, 1000)), fp(1000));

  const std::vector<RPGBattleInputWaveMonster> equal = {{{player}}}, stronger = {{{player}}, {{unit(0, 500, 0)}}};
  EXPECT_TRUE(BattleStatistics::CalBattleForceSuppressRatio({&player, 1}, equal).empty());
  const std::vector<fp> ratios = BattleStatistics::CalBattleForceSuppressRatio({&player, 1}, stronger);
  ASSERT_EQ(ratios.size(), 2u);
  EXPECT_NEAR(ratios[0].AsDouble(), 0.9 / 1.4, 0.001);
  EXPECT_NEAR(ratios[1].AsDouble(), 1 + 0.5 / 1.1, 0.001);
}

TEST_F(BattleStatisticsTest, SomeBattlesWithoutAPlainMapAreAgainstTheGameToo) {
  using enum EnumRPGBattleType;
  for (const auto& [type, is_pve] : {std::pair(Campaign, true),
                                     {Tower, true},
                                     {UndergroundTitan, true},
                                     {Arena, false},
                                     {UndergroundAutoAttack, false},
                                     {ChampionBattle, false},
                                     {Expedition, true}}) {
    LogicBattleManager some;
    some.m_battle_type = type;
    some.SetIsPVE();
    EXPECT_EQ(some.m_is_pve, is_pve) << static_cast<int>(type);
  }
}
