/*
 * Checks buffs that move a unit, split or extend its damage, speed up its evils, or bring it back
 * from death. The tests place or kill units by hand, give the buff, and step the battle where the
 * effect needs time. Several also remove a buff to see that the others keep their share.
 */
#include "cardbattle/buffs/BuffBattle.h"

using enum EnumBSMBuffType::Id;

namespace {

struct Units : BuffBattle {};

}  // namespace

// -- Moves

TEST_F(Units, AnEnemyIsPulledNear) {
  giver->SetPosition(At(0));
  holder->SetPosition(At(8));
  Give(AttractEnemy, 0);
  EXPECT_TRUE(holder->m_card->is_force_moving);
  Step(20);
  // The pull ends 3 short of the giver at 0, not on top of it.
  EXPECT_EQ(holder->GetPosition().x, fp::_3);
  EXPECT_FALSE(holder->m_card->is_force_moving);
}

TEST_F(Units, AUnitJumpsIntoTheOtherHalfAndTurns) {
  calculator->targets = {Right(2)};
  // A copy, so drawing from it leaves the battle's own generator alone. The seeds agree only if
  // the jump draws exactly two numbers.
  RandomGeneraotr generator = battle->m_random_generator;
  for (int i = 0; i < 2; ++i) generator.GenRandNum();
  Give(TeleportToEnemyArea, 0);
  EXPECT_EQ(Seed(), generator.m_seed);
  EXPECT_EQ(calculator->rules, std::vector{EnumBSMTargetType::ClosestEnemy});
}

// -- Damage

TEST_F(Units, DamageIsSplitAmongTheEnemies) {
  for (int i : {3, 4}) Left(i)->m_card->is_dead = true;
  Give(ShareDamage, 10);
  ASSERT_EQ(calculator->blows.size(), 3u);
  // Two of the five are dead, so 10 is split three ways and the remainder is dropped.
  EXPECT_EQ(calculator->blows[2].damage, 3);
}

TEST_F(Units, TheNormalAttackHopsOnceMoreForEachBuff) {
  const RPGBattleSkill& attack = *holder->m_card->m_normal_attack;
  BSMBuffBase* first = GiveAgain(MakeNormalAttackCanEject, 4000);
  GiveAgain(MakeNormalAttackCanEject, 6000);
  ASSERT_EQ(attack.normal_skill.size(), 3u);
  const BSMSkillSegment* second = attack.normal_skill[2];
  // The later segment moves up from index 2 to 1, but has to remain the same object and still find
  // its own factor row of 6000.
  Remove(first);
  ASSERT_EQ(attack.normal_skill.size(), 2u);
  EXPECT_EQ(attack.normal_skill[1], second);
  EXPECT_EQ(second->index, 1);
  EXPECT_EQ(attack.skill_factor_list.at(second->calc_damage_index)[0], 6000);
}

TEST_F(Units, EvilsActMoreOftenForAWhile) {
  const TestKind<Buff> evils{Evil};
  giver = holder;
  BSMEffect* effect = Effect(Evil);
  effect->take_effect_interval = 120;
  const BSMBuffBase* evil = Give(effect, 0, Right(3));
  giver = Left(1);
  const BSMBuffBase* foreign = Give(effect, 0, Right(4));
  BSMBuffBase* buff = Give(DecreaseEvilAttackInterval, 5000);
  // Half a second is 30 frames. It applies to the evil that the holder itself gave. The one given
  // by Left(1) keeps its 120, although Left(1) also gave the speeding buff.
  EXPECT_EQ(evil->take_effect_interval, 30);
  EXPECT_EQ(foreign->take_effect_interval, 120);
  EXPECT_EQ(holder->m_card->round_buff_impact.evil_atk_interval_decrease_to, 30);
  Remove(buff);
  EXPECT_EQ(evil->take_effect_interval, 120);
}

// -- Revival and the wall

TEST_F(Units, AGiverBringsOneBackInAWave) {
  holder->m_card->is_dead = Left(1)->m_card->is_dead = true;
  BSMBuffBase* first = Give(Effect(DelayRevive), 0, holder);
  BSMBuffBase* second = Give(Effect(DelayRevive), 0, Left(1));
  // Both units are dead and both buffs come from the same giver, but only the first counts as a
  // revival in this wave. The types set at the end differ in the same way.
  EXPECT_TRUE(holder->Reviving());
  EXPECT_FALSE(Left(1)->Reviving());
  Remove(first);
  Remove(second);
  EXPECT_EQ(holder->m_card->round_buff_impact.m_revive_type, EnumReviveType::PlaySkillAction);
  EXPECT_EQ(Left(1)->m_card->round_buff_impact.m_revive_type, EnumReviveType::General);
}

TEST_F(Units, AWallComesAfterAWhileUnlessItsUnitIsDead) {
  const TestKind<Buff> shields{UniversalShield};
  SetFactors({3000, 5000});  // 18 frames
  holder->m_card->m_real_max_hp = 500000;
  Give(ShieldWall, 0);
  Give(Effect(ShieldWall), 0, Left(1));
  Step(17);
  // Dies one frame before the wall is due, so the unit must be looked at again when the time
  // comes.
  Left(1)->m_card->is_dead = true;
  EXPECT_TRUE(holder->m_card->m_deform.empty());
  Step(3);
  EXPECT_EQ(holder->m_card->m_deform, "deformed");
  ASSERT_TRUE(holder->HasBuff(UniversalShield));
  // The second factor's share of the maximum health: half of 500000.
  EXPECT_EQ(holder->GetBuff(UniversalShield)->effect_value, 250000);
  EXPECT_TRUE(Left(1)->m_card->m_deform.empty());
}
