/*
 * Changes HP, heals, shields or links of units and checks how buffs answer. The calculator
 * collects the blows and heals that buffs cause, so a test reads their targets and amounts there.
 * Several buffs only gather while they last and settle at removal, which makes Remove a step of
 * the test and not just its cleanup. Amounts one below the plain result, such as 249 for half of
 * 500, come from fp rounding.
 */
#include "cardbattle/buffs/reactions/ReactionBattle.h"

using enum EnumBSMBuffType::Id;

namespace {

struct HealthReactions : ReactionBattle {
  // Goes straight to the loss of HP, with no hit around it that other buffs could answer.
  void Lose(int32_t hp) { holder->DecreaseHP(hp, giver, EnumRPGBattleHudType::PhysicalDamage); }
};

}  // namespace

TEST_F(HealthReactions, HypnosisIsPaidForAtItsEnd) {
  BSMBuffBase* hypnosis = Give(Hypnosis, 5000);
  EXPECT_TRUE(Impact().is_hypnosis);
  Lose(200);
  Lose(300);
  // What a friend loses is not added to the holder's 200 + 300.
  Left(1)->DecreaseHP(100, giver, EnumRPGBattleHudType::PhysicalDamage);
  EXPECT_TRUE(calculator->blows.empty());
  Remove(hypnosis);
  EXPECT_FALSE(Impact().is_hypnosis);
  // One blow for the whole sum, not one for each loss.
  ASSERT_EQ(calculator->blows.size(), 1u);
  EXPECT_EQ(calculator->blows[0].target, holder);
  EXPECT_EQ(calculator->blows[0].damage, 249);
  EXPECT_EQ(calculator->blows[0].attack_effect, EnumBSMAttackEffect::Pure);
}

TEST_F(HealthReactions, HealsAreSwallowedUntilOneIsLargeEnough) {
  BSMBuffBase* stop = Give(StopCure, 100);
  // The stop holds 100. 30 and 50 are swallowed and leave 20, so the 70 breaks it and passes
  // whole, not reduced by the 20. After that even 10 passes.
  for (const auto& [heal, passes] : {std::pair(30, 0), {50, 0}, {70, 70}, {10, 10}}) {
    EXPECT_EQ(stop->OnCure(giver, heal), passes);
  }
  stop = Give(StopCure, 100);
  // A heal that just equals the stop already counts as large enough.
  EXPECT_EQ(stop->OnCure(giver, 100), 100);
}

TEST_F(HealthReactions, ForbiddenHealsTurnIntoDamage) {
  BSMBuffBase* damage = Give(ForbidCureDamage, 5000);
  // Healing is not forbidden yet, so these 1000 must not count; only half of the later 500 becomes
  // damage.
  BSMBuffUtil::HandleBuffOnBeforeTakeCure(1000, holder, nullptr);
  Impact().is_forbidon_heal = true;
  BSMBuffUtil::HandleBuffOnBeforeTakeCure(500, holder, nullptr);
  Remove(damage);
  ASSERT_EQ(calculator->blows.size(), 1u);
  EXPECT_EQ(calculator->blows[0].damage, 249);
}

TEST_F(HealthReactions, TooMuchHealingBecomesAShield) {
  SetFactors({0, 5000, 30000});
  BSMBuffBase* improve = Give(ImproveCure, 1000);
  EXPECT_EQ(Impact().cure_improve, 1000);
  improve->OnCureOverflow(Left(1), holder, 300, false);
  EXPECT_EQ(Count(holder, UniversalShield), 0);
  improve->OnCureOverflow(holder, Left(1), 300, true);
  ASSERT_EQ(Count(Left(1), UniversalShield), 1);
  // Half of the 300 that were too much, for 30000 in the rows, which is three seconds or 180
  // frames.
  EXPECT_EQ(Left(1)->GetBuff(UniversalShield)->effect_value, 149);
  EXPECT_EQ(Left(1)->GetBuff(UniversalShield)->duration, 180);
  Remove(improve);
  EXPECT_EQ(Impact().cure_improve, 0);
}

TEST_F(HealthReactions, MagicalShieldsHealWhoMadeThem) {
  // Makes the holder the giver of the three shields below, though Left(1) wears them. The heal
  // goes to the giver.
  giver = holder;
  Give(ShieldAbsortDamageToLife, 5000);
  for (const int32_t type : {MagicalShield, BombMagicShield, UniversalShield}) {
    BSMBuffBase* shield = Give(Effect(type), 100, Left(1));
    shield->OnAbsorbDamage(shield, 100);
  }
  // Three shields absorb 100 each, but only one of them pays back its half.
  ASSERT_EQ(calculator->heals.size(), 1u);
  EXPECT_EQ(calculator->heals[0].target, holder);
  EXPECT_EQ(calculator->heals[0].amount, 50);
}

TEST_F(HealthReactions, AWeakHolderGainsMagicOnce) {
  SetFactors({30, 700});
  Give(IncreaseMagicAttackWhenHpLow, 0);
  // Leaves 3001 of 10000 HP, just above the 30 percent. The next HP lost reaches the limit
  // exactly, and the one after must not add another 700.
  Lose(6999);
  EXPECT_EQ(Impact().m_magic_attack_value, 0);
  Lose(1);
  Lose(1);
  EXPECT_EQ(Impact().m_magic_attack_value, 700);
}

TEST_F(HealthReactions, WhoIsLinkedSuffersWithTheHolder) {
  giver = Right();
  calculator->targets = {holder, Left(1)};
  // Kept because the defense has to return to exactly this value when the link breaks.
  const fp before = Impact(giver).m_physical_defense;
  skill->normal_skill.front()->skill_damage->target_type = EnumBSMTargetType::ClosestTwoEnemies;
  SetFactors({0, 20000});
  // This buff waits on the giver for the link: while it holds, the defense is 1.5 times as high.
  Give(Effect(LinkOrNotLink), 5000, giver);
  AddPassiveEffect(skill, BSMEffectTriggerCondition::BuffTigger, Foxfire);
  Give(LinkTwoEnemies, 5000);
  EXPECT_EQ(Impact(giver).m_physical_defense, before * (fp::_1 + fp(5000) / fp(10000)));
  // The link passes damage on from the holder only; a hit on the other end stays there.
  Hit(giver, Left(1), attack, 1000);
  EXPECT_TRUE(calculator->blows.empty());
  Hit(giver, holder, attack, 1000);
  ASSERT_EQ(calculator->blows.size(), 1u);
  EXPECT_EQ(calculator->blows[0].target, Left(1));
  EXPECT_EQ(calculator->blows[0].damage, 500);

  // The death of one end breaks the link. The defense falls back, the passive effect fires on the
  // giver, and the survivor is stunned for the two seconds in the rows, 120 frames.
  Kill(holder);
  EXPECT_EQ(Impact(giver).m_physical_defense, before);
  EXPECT_TRUE(giver->HasBuff(Foxfire));
  ASSERT_TRUE(Left(1)->HasBuff(BSMBuffTypeDizzy));
  EXPECT_EQ(Left(1)->GetBuff(BSMBuffTypeDizzy)->duration, 120);
}

TEST_F(HealthReactions, ATotemSpeedsItsSideUpOnce) {
  giver = holder;
  calculator->targets = {Left(1), Left(2)};
  Give(SpeedUpSkillWhenTotemExists, 300);
  // A second show must not add another 300, nor a second disappearance take the speed below 0.
  for (int i = 0; i < 2; ++i) BSMBuffUtil::HandleBuffOnTotemShow(holder);
  EXPECT_EQ(Impact(Left(2)).m_skill_speed_increase_value, 300);
  for (int i = 0; i < 2; ++i) BSMBuffUtil::HandleBuffOnTotemDisappear(holder);
  EXPECT_EQ(Impact(Left(2)).m_skill_speed_increase_value, 0);
}
