/*
 * Checks buffs that change the holder's form or hold back its skills. The change lies in flags and
 * factors on the holder's impact, or in a skill's muted count, and must come off once when the
 * buff ends, whether by removal, by its time or for want of energy.
 */
#include "cardbattle/buffs/timed/TimedBattle.h"

using enum EnumBSMBuffType::Id;
using Numbers = std::vector<int32_t>;

namespace {

struct Form : TimedBattle {};

}  // namespace

TEST_F(Form, ADevilLivesOnItsEnergy) {
  SetFactors({0, 3000, 100, 5000});
  holder->m_card->m_cur_energy = 150;
  GiveTicking(DevilForm, 70, 600, 60);
  EXPECT_TRUE(Impact().change_to_twin);
  EXPECT_EQ(Impact().m_critical, 70);
  EXPECT_EQ(Impact().m_magic_attack, fp::FromRaw(98304));
  // 100 energy is taken at frame 60, which leaves 50. At frame 120 that is too little, so the form
  // ends there and not after 600 frames.
  Step(119);
  EXPECT_EQ(holder->m_card->m_cur_energy, 50);
  Step();
  EXPECT_TRUE(BuffIds(holder).empty());
  EXPECT_FALSE(Impact().disable_ultimate_skill);
  EXPECT_EQ(Impact().m_skill_speed_increase_value, 0);
  EXPECT_EQ(Impact().m_magic_attack, fp::_1);
}

TEST_F(Form, TheFireLastsAnewWhenAnEnemyDies) {
  SetFactors({0, 3000, 400});
  SetHp(holder, 10000);
  Right(1)->m_card->is_dead = true;
  GiveTicking(Burn1, 1000, 300, 0);
  EXPECT_EQ(holder->m_card->m_real_cur_hp, 9000);
  Step(199);
  Right(2)->m_card->is_dead = true;
  // The death is seen at frame 200 and the 300 frames start again, so the fire lasts through frame
  // 499. Right(1) was dead before and renews nothing.
  Step(300);
  EXPECT_EQ(Impact().m_steal_life_ratio, 400);
  Step();
  EXPECT_EQ(Impact().m_steal_life_ratio, 0);
}

TEST_F(Form, ABatBitesAndDrinksWhereverItIs) {
  SetFactors({0, 5000, 1000000, 1000000, 10000});
  SendEnemiesAway();
  BSMBuffBase* buff = GiveTicking(Bat, 10000, 600, 60);
  EXPECT_TRUE(Impact().m_forbid_selected);
  Step(60);
  EXPECT_EQ(Heals(), Numbers{0});
  Right(2)->SetPosition(holder->GetPosition());
  Step(60);
  EXPECT_EQ(DamageDealt(), Numbers{10000});
  EXPECT_EQ(Heals(), (Numbers{0, 5000}));
  Remove(buff);
  EXPECT_FALSE(Impact().is_immune_damage);
}

TEST_F(Form, ABatFliesFromEnemyToEnemy) {
  SetFactors({0, 0, 0, 0, 100000});
  MoveTo(holder, 0, 0);
  MoveTo(Right(1), 10, 0);
  MoveTo(Right(2), 10, 10);
  calculator->targets = {Right(1)};
  BSMBuffBase* buff = GiveTicking(Bat, 1, 600, 1000);
  calculator->targets = {Right(2)};
  Step(90);
  // An x of 10 means that it reached Right(1); a z above 0 that it has turned to Right(2) by then.
  EXPECT_EQ(holder->GetPosition().x, fp::_10);
  EXPECT_GT(holder->GetPosition().z, fp::_0);
  Remove(buff);
  const Vector3Fix place = holder->GetPosition();
  Step(30);
  EXPECT_EQ(holder->GetPosition(), place);
}

TEST_F(Form, ACloakFallsOnce) {
  BSMBuffBase* buff = GiveTicking(Cloaking, 0, 600, 60);
  EXPECT_TRUE(Impact().m_forbid_single_attack);
  Step(60);
  EXPECT_FALSE(Impact().m_forbid_single_attack);
  EXPECT_TRUE(Impact().is_immune_physical_damage);
  // Taken off by hand to show that the second interval does not set it again; set by hand below so
  // that removal has something to clear.
  Impact().is_immune_physical_damage = false;
  Step(60);
  EXPECT_FALSE(Impact().is_immune_physical_damage);
  Impact().is_immune_physical_damage = true;
  Remove(buff);
  EXPECT_FALSE(Impact().is_immune_physical_damage);
}

TEST_F(Form, AMutedAttackComesBackWhileTheBuffsOwnSkillIsMuted) {
  const int32_t& muted = holder->m_card->m_normal_attack->m_muted_num;
  BSMBuffBase* buff = Give(MuteSkill, 0);
  EXPECT_EQ(muted, 1);
  skill->m_muted_num = 1;
  Step(2);
  EXPECT_EQ(muted, 0);
  skill->m_muted_num = 0;
  Step(2);
  EXPECT_EQ(muted, 1);
  // The attack is free again by now, so the removal must not lower the count a second time.
  skill->m_muted_num = 1;
  Step();
  Remove(buff);
  EXPECT_EQ(muted, 0);

  buff = Give(MuteSkill, 1);
  EXPECT_EQ(holder->m_card->m_skill_list[0]->m_muted_num, 1);
  Remove(buff);
  EXPECT_EQ(holder->m_card->m_skill_list[0]->m_muted_num, 0);
  Remove(Give(MuteSkill, 9));  // there is none
}
