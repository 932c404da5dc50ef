/*
 * Checks buffs that take something from a unit at intervals, pass it on or weaken others by it.
 * The buff is given with an amount, a duration and an interval; Step lets it tick, and the blows,
 * heals, energy, factors and seed left behind show what a tick did.
 */
#include "cardbattle/buffs/timed/TimedBattle.h"

using enum EnumBSMBuffType::Id;
using Numbers = std::vector<int32_t>;

namespace {

struct Drain : TimedBattle {};

}  // namespace

TEST_F(Drain, WhatTheHolderSuffersComesOnceMore) {
  GiveTicking(MagicFlag, 5000, 600, 60);
  for (const int32_t suffered : {10000, 0, 1000}) {
    battle->m_statistics.StatusAddDamage(giver, holder, suffered);
    Step(60);
  }
  // Only what was added since the last tick counts: half of 10000, nothing, then half of 1000,
  // which comes out as 499.
  EXPECT_EQ(DamageDealt(), (Numbers{5000, 499}));
}

TEST_F(Drain, BloodHealsTheGiverAndItsWeakestFriend) {
  SetFactors({0, 5000, 1, 2000});
  Impact(giver).addContinousDamageAndSuckDamage = 10000;
  Impact(giver).be_affected_buff.insert(ContinousDamageAndSuck);
  calculator->targets = {Right(1)};
  GiveTicking(ContinousDamageAndSuck, 20000, 120, 60);
  // The friend was picked when the buff was given, so this change does not move the second heal.
  calculator->targets = {Right(2)};
  Step(60);
  EXPECT_EQ(DamageDealt(), Numbers{20000});
  EXPECT_EQ(Heals(), (Numbers{10000, 4000}));
  EXPECT_EQ(calculator->heals[1].target, Right(1));
}

TEST_F(Drain, AnEvilDrawsOneNumberAtEachBlowAndJumpsFromTheDead) {
  Impact(giver).evil_atk_interval_decrease_to = 20;
  Impact(giver).increase_evil_duration = 10;
  Impact(giver).evil_atk_decrease_energy = 100;
  holder->m_card->m_cur_energy = 500;
  BSMBuffBase* buff = GiveTicking(Evil, 70, 50, 30);
  RandomGeneraotr generator = battle->m_random_generator;
  for (int tick = 0; tick < 2; ++tick) generator.RandRangeInt(0, 10000);
  // The interval is cut to 20 and the duration grows to 60, so 59 frames hold two blows and leave
  // the buff alive to be removed.
  Step(59);
  EXPECT_EQ(DamageDealt(), (Numbers{70, 70}));
  EXPECT_EQ(Seed(), generator.m_seed);
  EXPECT_EQ(holder->m_card->m_cur_energy, 300);

  Impact(giver).evil_select_target_again = true;
  calculator->targets = {Left(2)};
  holder->m_card->is_dead = true;
  Remove(buff);
  ASSERT_EQ(Left(2)->m_card->buff_list.size(), 1u);
  EXPECT_EQ(Left(2)->m_card->buff_list[0]->effect_id, Evil);
}

TEST_F(Drain, EvilsWeakenTheEnemiesInLayers) {
  calculator->targets = {Right(1), Right(2)};
  SetFactors({0, 2000, 3});
  GiveTicking(DecreaseAttackAndCureByEvilCount, 1000, 600, 60);
  std::vector<BSMBuffBase*> evils;
  std::swap(holder, giver);
  for (int i = 0; i < 5; ++i) {
    BSMEffect* effect = Effect(Evil);
    effect->is_accumulation_with_same_skill = true;
    evils.push_back(Give(effect, 0, Right(1 + i % 2)));
  }
  std::swap(holder, giver);
  Step(60);
  // The five evils are counted over both enemies and held to 3 layers. Right(1) loses 3 times 1000
  // of attack, and Right(2) 3 times 2000 of healing though it bears only two.
  EXPECT_EQ(Impact(Right(1)).m_magic_attack, fp::_1 - fp(3000) / fp::_10000);
  EXPECT_EQ(Impact(Right(2)).m_add_hp_increase_factor, fp::_1 - fp(6000) / fp::_10000);
  for (BSMBuffBase* evil : evils) Remove(evil);
  Step(60);
  EXPECT_EQ(Impact(Right(1)).m_magic_attack, fp::_1);
}
