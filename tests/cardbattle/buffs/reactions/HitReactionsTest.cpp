/*
 * Sends hits through the handlers and checks what the buffs of attacker and target do with them:
 * heal, stun, steal, grow, strip a shield or pass damage on. Most tests add a hit that must change
 * nothing, with the wrong skill, direction or outcome. Heals and blows are read from the
 * calculator, while stuns and marks are counted on the units. Chances are set to 10000, so that
 * the results do not hang on luck.
 */
#include "cardbattle/buffs/reactions/ReactionBattle.h"

using enum EnumBSMBuffType::Id;
using HitReactions = ReactionBattle;
constexpr auto kCritical = EnumBSMAttackEffect::Critical;

// Who deals the hit, with what; what it heals, and whom.
TEST_F(HitReactions, SomeHeal) {
  // 6000 HP are missing, and half of that is the 3000 of AttackRecoverLoseHp. The other amounts
  // are shares of the hit's 1000.
  holder->m_card->m_real_cur_hp = 4000;
  SetFactors({0, 2500, 20000});
  struct Case {
    int32_t effect_id, value;
    // Whether the buff answers to hits its holder deals or to those it takes.
    bool is_dealt;
    int32_t by_attack, by_ultimate;
  };
  for (const Case& test :
       {Case{StealLife, 5000, true, 500, 500}, Case{AttackRecoverLoseHp, 5000, true, 3000, 3000},
        Case{AttackDamageToHP, 1, true, 0, 250}, Case{EnhanceHero18MainSkillDamage, 5000, true, 0, 500},
        Case{SuckedFlag, 5000, false, 500, 500}}) {
    BSMBuffBase* buff = Give(test.effect_id, test.value);
    for (RPGBattleSkill* with : {attack, ultimate}) {
      // The heals of earlier hits would spoil the count.
      calculator->heals.clear();
      const int32_t expected = with == attack ? test.by_attack : test.by_ultimate;
      LogicCharacter* attacker = test.is_dealt ? holder : Right(1);
      Hit(attacker, test.is_dealt ? Right(1) : holder, with);
      // The same hit the other way round must not heal, so one heal at most stands in the list.
      Hit(test.is_dealt ? Right(1) : holder, test.is_dealt ? holder : Right(1), with);
      ASSERT_EQ(calculator->heals.size(), expected ? 1u : 0u) << test.effect_id;
      if (!expected) continue;
      EXPECT_NEAR(calculator->heals[0].amount, expected, 1) << test.effect_id;
      // The attacker is healed in either case, even where the holder of the buff is the one hit.
      EXPECT_EQ(calculator->heals[0].target, attacker);
    }
    Remove(buff);
  }
}

TEST_F(HitReactions, SomeImpair) {
  SetFactors({10000, 10000});
  Give(BeAttackedAttackerDizzy, 10000);
  // Even a hit without damage stuns the attacker. The holder counts as the giver of the stun,
  // which lasts one second, 60 frames.
  Hit(Right(1), holder, attack, 0);
  ASSERT_EQ(Count(Right(1), BSMBuffTypeDizzy), 1);
  EXPECT_EQ(Right(1)->GetBuff(BSMBuffTypeDizzy)->duration, 60);
  EXPECT_EQ(Right(1)->GetBuff(BSMBuffTypeDizzy)->giver_card, holder);

  Give(Fox1SkillBlinding, 10000);
  Hit(holder, Right(2), attack);
  EXPECT_EQ(Count(Right(2), Blind), 0);
  Hit(holder, Right(2), ultimate);
  EXPECT_EQ(Count(Right(2), Blind), 1);

  Give(DizzyByNormalAttack, 0);
  // The wrong skill is turned away before the chance is drawn, so no roll is used up.
  EXPECT_EQ(Draws([this] { Hit(holder, Right(3), ultimate); }), 0);
  EXPECT_EQ(Draws([this] { Hit(holder, Right(3), attack); }), 1);
  EXPECT_EQ(Count(Right(3), BSMBuffTypeDizzy), 1);
}

TEST_F(HitReactions, EachThirdNormalAttackStuns) {
  SetFactors({0, 1000});
  Give(NormalAttackDizzy, 3);
  std::vector<int> stunning;
  for (int cast = 1; cast <= 7; ++cast) {
    BSMBuffUtil::HandleBuffOnCastSkill(holder, attack);
    Hit(holder, Right(1), attack);
    if (Count(Right(1), BSMBuffTypeDizzy)) stunning.push_back(cast);
    // A stun left over would be counted again at the next cast.
    BSMBuffUtil::RemoveBuffByType(Right(1), BSMBuffTypeDizzy);
  }
  EXPECT_EQ(stunning, (std::vector<int>{3, 6}));
}

TEST_F(HitReactions, AttributesChangeHands) {
  Right(1)->m_card->m_real_physical_attack = 1000;
  Give(StealPhysicalAttack, 1000);
  Hit(holder, Right(1), attack);
  // The thief gains an amount, a tenth of the target's 1000 after rounding, while the target loses
  // the same tenth as a share.
  EXPECT_EQ(Impact().m_physical_attack_value, 99);
  EXPECT_EQ(Impact(Right(1)).m_physical_attack, fp::_1 - fp(1000) / fp(10000));

  Give(StealIntelligence, 7);
  Hit(holder, Right(1), attack);
  EXPECT_EQ(Impact().m_intelligence, 7);
  EXPECT_EQ(Impact(Right(1)).m_intelligence, -7);
  // Being hit steals nothing, in neither direction.
  Hit(Right(2), holder, attack);
  EXPECT_EQ(Impact().m_intelligence, 7);
  EXPECT_EQ(Impact(Right(2)).m_intelligence, 0);
}

TEST_F(HitReactions, ANewTargetTakesTheGrowthBack) {
  SetFactors({0, 1000});
  const fp step = fp(1000) / fp(10000);
  BSMBuffBase* growth = Give(IncreareAttributeByNormalAttackSameTarget, 1);
  for (int i = 0; i < 3; ++i) Hit(holder, Right(1), attack);
  // Added step by step, as the buff does, so that rounding in fp comes out the same.
  EXPECT_EQ(Impact().m_physical_attack, fp::_1 + step + step + step);
  Hit(holder, Right(2), attack);
  // All three steps are taken back and the hit on the new target brings the first of its own, so
  // 1.1 is left and not 1.
  EXPECT_EQ(Impact().m_physical_attack, fp::_1 + step);
  Remove(growth);
  EXPECT_EQ(Impact().m_physical_attack, fp::_1);
}

// What was lent is taken back, but not the last HP.
TEST_F(HitReactions, GrowthOfHealthKillsNobodyWhenItGoes) {
  SetFactors({0, 5000});
  // The value chooses what grows: 1 was the physical attack above, 5 is HP. Half of 10000 is lent,
  // which makes 15000.
  BSMBuffBase* growth = Give(IncreareAttributeByNormalAttackSameTarget, 5);
  Hit(holder, Right(1), attack);
  EXPECT_EQ(holder->m_card->m_real_cur_hp, 15000);
  holder->m_card->m_real_cur_hp = 3000;
  // Taking back 5000 from 3000 would be deadly, so the holder keeps 1 HP.
  Remove(growth);
  EXPECT_EQ(holder->m_card->m_real_cur_hp, 1);
}

TEST_F(HitReactions, CriticalHitsLeaveTheirMark) {
  SetFactors({0, 2});
  Give(CriticalAddReceivedDamage, 1000);
  for (int i = 0; i < 3; ++i) BSMBuffUtil::HandleBuffOnCriticalStrike(holder, Right(1));
  const fp step = fp::_1 + fp(1000) / fp(10000);
  // The rows allow two marks; the third critical hit adds nothing, and 1.1 * 1.1 stays.
  EXPECT_EQ(Impact(Right(1)).add_received_damage, step * step);

  AddPassiveEffect(skill, BSMEffectTriggerCondition::BuffTigger, Foxfire);
  Give(SpecificSkillCriticalTriggerOtherBuff, 1);
  // Right skill without a critical hit, then a critical hit with the wrong skill. Only both
  // together fire.
  Hit(holder, Right(1), ultimate);
  Hit(holder, Right(1), attack, 1000, kCritical);
  EXPECT_EQ(Count(holder, Foxfire), 0);
  Hit(holder, Right(1), ultimate, 1000, kCritical);
  EXPECT_EQ(Count(holder, Foxfire), 1);
}

TEST_F(HitReactions, NormalAttacksMayStripShieldsEvenWhenTheyMiss) {
  Give(Effect(UniversalShield), 100, Right(1));
  Give(ProbabilisticDestoryShieldByNormalAttack, 10000);
  EXPECT_EQ(Draws([this] { Hit(holder, Right(1), ultimate); }), 0);
  EXPECT_EQ(Count(Right(1), UniversalShield), 1);
  // A miss is reported through this handler alone, so the shield has to be stripped here and not
  // with the damage.
  BSMBuffUtil::HandleBuffOnAttackSpeical(EnumBSMAttackEffect::NoHit, holder, Right(1), attack);
  EXPECT_EQ(Count(Right(1), UniversalShield), 0);
}

TEST_F(HitReactions, TheFirstHitWakesASleeper) {
  const BSMBuffBase* sleep = Give(Sleep, 0);
  EXPECT_TRUE(Impact().is_sleep);
  // The damage is 0, so it is the hit itself that wakes.
  Hit(Right(1), holder, attack, 0);
  EXPECT_FALSE(Impact().is_sleep);
  EXPECT_TRUE(sleep->to_be_deleted);
}

TEST_F(HitReactions, FriendsHaveTheirPartOfAHit) {
  SetFactors({0, 100000000, 100000000});
  // Three units remain on the side, the holder among them. Half of 900 is split between them, 150
  // each, or 149 after rounding.
  for (int i = 3; i < 5; ++i) Kill(Left(i));
  Give(CureRoundBaseDamage, 5000);
  // The ultimate does not heal; the hit with the other skill does.
  Hit(holder, Right(1), ultimate, 900);
  EXPECT_TRUE(calculator->heals.empty());
  Hit(holder, Right(1), skill, 900);
  ASSERT_EQ(calculator->heals.size(), 3u);
  EXPECT_EQ(calculator->heals[0].target, holder);
  EXPECT_EQ(calculator->heals[2].amount, 149);
}

TEST_F(HitReactions, TwoFriendsHealEachOther) {
  giver = Left(1);
  Give(MutualAid, 5000);
  // One Give puts the buff on both friends, and each heals the other.
  EXPECT_EQ(Count(holder, MutualAid), 1);
  EXPECT_EQ(Count(giver, MutualAid), 1);
  Hit(giver, Right(1), attack, 1000);
  // 500000 * 5000 is more than 32 bits hold, yet the half has to come out as 250000.
  Hit(holder, Right(1), attack, 500000);
  ASSERT_EQ(calculator->heals.size(), 2u);
  EXPECT_EQ(calculator->heals[0].target, holder);
  EXPECT_EQ(calculator->heals[0].amount, 500);
  EXPECT_EQ(calculator->heals[1].target, giver);
  EXPECT_EQ(calculator->heals[1].amount, 250000);
}

TEST_F(HitReactions, ACursedEnemySuffersWithTheGiver) {
  giver = holder;
  calculator->targets = {Right(2)};
  const BSMBuffBase* curse = Give(Curse, 5000);
  // A hit the holder deals is not passed on, one it takes is: half of it strikes the cursed enemy.
  Hit(holder, Right(1), attack, 1000);
  EXPECT_TRUE(calculator->blows.empty());
  Hit(Right(1), holder, attack, 1000);
  ASSERT_EQ(calculator->blows.size(), 1u);
  EXPECT_EQ(calculator->blows[0].target, Right(2));
  EXPECT_EQ(calculator->blows[0].damage, 499);
  EXPECT_EQ(calculator->blows[0].attack_effect, EnumBSMAttackEffect::Pure);
  // Without its victim the curse has nothing left to do and ends.
  Kill(Right(2));
  EXPECT_TRUE(curse->to_be_deleted);
}
