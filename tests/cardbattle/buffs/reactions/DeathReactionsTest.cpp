/*
 * Lets units die, revive or kill, and looks at what buffs make of it: attributes, energy, marks,
 * cover or speed. Deaths come through Kill or straight through HandleBuffOnDead, revivals and
 * kills through their own handlers. The tests pair events that count with others that must not,
 * such as the death of a unit on the wrong side or in the wrong place.
 */
#include "cardbattle/buffs/reactions/ReactionBattle.h"

using enum EnumBSMBuffType::Id;
using DeathReactions = ReactionBattle;

TEST_F(DeathReactions, TheHolderInheritsFromItsFriends) {
  for (int i = 1; i < 3; ++i) Left(i)->m_card->m_real_magic_attack = Right(i)->m_card->m_real_magic_attack = 1000;
  Left(2)->m_card->is_summon_hero = true;
  Give(ImproveMagicalAttackBaseDeadCharacter, 1000);
  Kill(Right(1));
  Kill(Left(2));
  // Neither the enemy nor the summoned friend leaves anything.
  EXPECT_EQ(Impact().m_magic_attack_value, 0);
  Kill(Left(1));
  // A tenth of the friend's 1000 is 100 by plain arithmetic; fp rounding makes it 99.
  EXPECT_EQ(Impact().m_magic_attack_value, 99);
}

TEST_F(DeathReactions, EveryDeathGivesEnergy) {
  calculator->targets = {Left(1)};
  BSMEffect* effect = Effect(DeadFriendAddEnergy);
  effect->affect_range = EnumBSMTargetType::OneselfCamp;
  Give(effect, 10);
  Left(1)->m_card->m_max_energy = 1000;
  Left(1)->m_card->m_cur_energy = 0;
  // One death on each side, and both count: 10 + 10.
  for (LogicCharacter* dead : {Right(1), Left(2)}) BSMBuffUtil::HandleBuffOnDead(dead);
  EXPECT_EQ(Left(1)->m_card->m_cur_energy, 20);
}

TEST_F(DeathReactions, OnlyTheDeathOfAnEnemyOfTheGiverFires) {
  // The mark shows whether the trigger fired. The holder's friends are the giver's enemies, so
  // Left(1) sets it off and Right(1) does not.
  AddPassiveEffect(skill, BSMEffectTriggerCondition::BuffTigger, Foxfire);
  Give(EnemyDeathTrigger, 0);
  Kill(Right(1));
  EXPECT_FALSE(holder->HasBuff(Foxfire));
  Kill(Left(1));
  EXPECT_TRUE(holder->HasBuff(Foxfire));
}

TEST_F(DeathReactions, TheFrontRowCoversThoseBehind) {
  // Positions 1 to 5. The first two are the front row, and Left(3) at position 4 stands behind it.
  for (int i = 0; i < 5; ++i) Left(i)->m_card->m_pos = i + 1;
  const fp covered = fp::_1 * (fp::_1 - fp(2000) / fp(10000));
  const auto reduction = [this] { return Impact(Left(3)).damage_reduction; };
  // The holder stands behind as well, so the buff outlives the deaths in front.
  holder = Left(4);
  BSMBuffBase* cover = Give(SpecifyPosCardAliveOtherTeammateDecreaseDamage, 2000);
  EXPECT_EQ(reduction(), covered);
  EXPECT_EQ(Impact(Left(1)).damage_reduction, fp::_1);
  Kill(Left(0));
  // Position 3 is no part of the front row. Left(1) at position 2 still lives and keeps the cover
  // up.
  Kill(Left(2));
  Kill(Right(0));
  EXPECT_EQ(reduction(), covered);
  Kill(Left(1));
  const fp lifted = reduction();
  // The cover is lifted by a division, which need not lead back to exactly 1 in fp. Later checks
  // compare with this result for the same reason.
  EXPECT_EQ(lifted, covered / (fp::_1 - fp(2000) / fp(10000)));
  BSMBuffUtil::HandleBuffOnRevive(Right(1));
  BSMBuffUtil::HandleBuffOnRevive(Left(2));
  EXPECT_EQ(reduction(), lifted);
  BSMBuffUtil::HandleBuffOnRevive(Left(1));
  EXPECT_LT(reduction(), lifted);
  Remove(cover);
  EXPECT_EQ(reduction(), lifted);
}

TEST_F(DeathReactions, WithoutAFrontRowThereIsNoCover) {
  // Positions 3 to 7 leave the front row empty, so the buff ends as soon as it is given.
  for (int i = 0; i < 5; ++i) Left(i)->m_card->m_pos = i + 3;
  const BSMBuffBase* cover = Give(SpecifyPosCardAliveOtherTeammateDecreaseDamage, 2000);
  EXPECT_TRUE(cover->to_be_deleted);
  EXPECT_EQ(Impact(Left(3)).damage_reduction, fp::_1);
}

TEST_F(DeathReactions, EachKillBringsAFreshSpeedUp) {
  SetFactors({0, 3});  // seconds
  giver = holder;
  Give(KillEnemyIncreareSpeed, 500);
  const auto kill = [this] {
    BSMBuffUtil::HandleAttackerBuffOnKillEnemy(holder, ultimate);
    return holder->GetBuff(SpeedUpSkill)->duration;
  };
  EXPECT_EQ(kill(), 180);
  Step(100);
  EXPECT_LT(holder->GetBuff(SpeedUpSkill)->duration, 100);
  // The second kill starts the three seconds, 180 frames, anew. It neither adds to the rest nor
  // stacks another 500.
  EXPECT_EQ(kill(), 180);
  EXPECT_EQ(Count(holder, SpeedUpSkill), 1);
  EXPECT_EQ(Impact().m_skill_speed_increase_value, 500);
}
