/*
 * Checks how strong a unit counts, how a stronger enemy shifts the balance between the sides, and
 * which battle types are played against the game. These are calculations on plain data, so no
 * battle is read or started.
 */
#include "cardbattle/sim/battle/Battle.h"

using BattleForceTest = Battle;

// The tables count 10000 for a point of attack and defence and 1000 for one of health: 1, 1 and 0.1.
TEST_F(BattleForceTest, AStrongerEnemyPressesThePlayer) {
  const auto unit = [](int32_t hp, int32_t attack, int32_t magic) {
    RPGBattleDataStruct data;
    // All other values stay zero, so the force comes from the three entries set below.
    data.a = std::vector<int32_t>(36);
    data.a[5] = hp;
    data.a[6] = attack;
    data.a[7] = magic;
    return data;
  };
  const RPGBattleDataStruct player = unit(0, 1000, 7);
  // Attack 1000 and magic 7 make 1000 and not 1007: the larger of the two counts. The next line
  // has them the other way round.
  EXPECT_EQ(LogicBattleManager::GetBattleForce(player), fp(1000));
  EXPECT_EQ(LogicBattleManager::GetBattleForce(unit(0, 7, 1000)), fp(1000));

  // The waves add up. The player's 1000 meets 1000 in the first case and 1000 + 500 in the second,
  // although no single wave is stronger than the player.
  const std::vector<RPGBattleInputWaveMonster> equal = {{{player}}}, stronger = {{{player}}, {{unit(0, 500, 0)}}};
  // Equal forces give an empty list, so a caller must not expect two ratios.
  EXPECT_TRUE(LogicBattleManager::CalBattleForceSuppressRatio({&player, 1}, equal).empty());
  const std::vector<fp> ratios = LogicBattleManager::CalBattleForceSuppressRatio({&player, 1}, stronger);
  ASSERT_EQ(ratios.size(), 2u);
  // About 0.643 for the player and 1.455 for the enemy: the weaker side falls below 1 and the
  // stronger one rises above it.
  EXPECT_NEAR(ratios[0].AsDouble(), 0.9 / 1.4, 0.001);
  EXPECT_NEAR(ratios[1].AsDouble(), 1 + 0.5 / 1.1, 0.001);
}

TEST_F(BattleForceTest, SomeBattlesWithoutAPlainMapAreAgainstTheGameToo) {
  using enum EnumRPGBattleType;
  for (const auto& [type, is_pve] : {std::pair(Campaign, true),
                                     {Tower, true},
                                     {UndergroundTitan, true},
                                     {Arena, false},
                                     {UndergroundAutoAttack, false},
                                     {ChampionBattle, false},
                                     {Expedition, true}}) {
    // A new manager for each type, so the flag cannot be left over from the type before.
    LogicBattleManager some;
    some.m_battle_type = type;
    some.SetIsPVE();
    EXPECT_EQ(some.m_is_pve, is_pve) << static_cast<int>(type);
  }
}
