/*
 * Asks buffs what they answer to a hit: an amount to add, through Bonus, or a factor to multiply
 * it by, through Factor. A question is not always a mere look. It may let a mark grow, take HP or
 * energy, draw a chance or raise a running factor, so the number and order of the calls are part
 * of what is tested. Rows are set before the buff is given, and shares are written in parts of
 * 10000. A buff that was only meant for one case is removed before the next, or its answer would
 * mix with the later ones.
 */
#include "cardbattle/buffs/reactions/ReactionBattle.h"

using enum EnumBSMBuffType::Id;
using DamageAnswers = ReactionBattle;

TEST_F(DamageAnswers, AMarkGrowsWithEachHitOnTheSameTarget) {
  Give(InjuryMark, 500);
  // The first question only starts the mark. Each further one adds 100 until the answer stands at
  // 500, the value given, where the seventh question finds it still.
  for (const int32_t expected : {0, 100, 200, 300, 400, 500, 500}) EXPECT_EQ(Bonus(attack, Right()), expected);
  // The ultimate neither gets a bonus nor starts a mark: the normal attack that follows on the
  // same target is still answered with 0, like a first hit.
  EXPECT_EQ(Bonus(ultimate, Right(1)), 0);
  EXPECT_EQ(Bonus(attack, Right(1)), 0);
  EXPECT_EQ(Bonus(attack, Right(1)), 100);
  // Turning to Right(1) has cost the 500 gathered on the first target, which starts from 0 again.
  EXPECT_EQ(Bonus(attack, Right()), 0);
}

TEST_F(DamageAnswers, SomeAddToSomeHits) {
  // This leaves 2500 of 10000 HP missing, and 1000 / 10000 of that is the 250 expected from
  // AdditionalInjuryBaseLifeValue. ExtraDamageBaseMaxHP takes the same share of the full 10000.
  holder->m_card->m_real_cur_hp = 7500;
  holder->m_card->m_real_physical_attack = 2000;
  for (int i = 0; i < 5; ++i) MoveTo(Right(i), 100 * (i + 1));
  MoveTo(holder, 0);
  struct Case {
    int32_t effect_id;
    int32_t to_attack, to_ultimate;
  };
  // The quotient may be rounded in fp, so the expected amount is worked out in fp as well and not
  // written down as a whole number.
  const int32_t by_attack = (fp(holder->m_card->TotalPhysicalAttack()) / fp(10000) * fp(1000)).AsInt();
  for (const Case& test :
       {Case{AdditionalInjuryBaseLifeValue, 250, 0}, Case{EnhanceSkill1PureDamage, 0, 1000},
        Case{ExtraDamage, by_attack, 0}, Case{ExtraDamageBaseMaxHP, 1000, 1000}, Case{DamageByDistance, 199, 199}}) {
    // Only the distance case is given by the holder itself; the enemy gives the others.
    giver = test.effect_id == DamageByDistance ? holder : Right();
    BSMBuffBase* buff = Give(test.effect_id, 1000);
    EXPECT_EQ(Bonus(attack, Right()), test.to_attack) << test.effect_id;
    EXPECT_EQ(Bonus(ultimate, Right()), test.to_ultimate) << test.effect_id;
    // The next case expects the amount of its own buff alone.
    Remove(buff);
  }
}

TEST_F(DamageAnswers, SomeHaveAPrice) {
  SetFactors({0, 20000});
  BSMEffect* effect = Effect(Burn2);
  effect->effect_value_type = 1;
  BSMBuffBase* burn = Give(effect, 1000);
  EXPECT_EQ(attack->skill_show_id_suffix, "enhance");
  // The bonus is twice the price, by the 20000 in the rows. The first hit costs a tenth of 10000
  // HP, 1000, and adds 2000. The second costs a tenth of the remaining 9000, which ends at 899,
  // and adds 1798. So 10000 - 1000 - 899 = 8101 HP are left.
  EXPECT_EQ(Bonus(attack, Right()), 2000);
  EXPECT_EQ(Bonus(attack, Right()), 1798);
  EXPECT_EQ(holder->m_card->m_real_cur_hp, 8101);
  Remove(burn);
  // The suffix belongs to the attack and not to the buff, so removal has to clear it.
  EXPECT_EQ(attack->skill_show_id_suffix, "");

  holder->m_card->m_max_energy = holder->m_card->m_cur_energy = 1000;
  Give(EnhanceHero7MainSkillDecreaseEnergy, 5000);
  EXPECT_EQ(Bonus(ultimate, Right()), 5000);
  EXPECT_EQ(Bonus(ultimate, Right()), 0);
  // Half of 1000 energy comes to 499 after rounding. It is missing once after two questions, so
  // the one answered with 0 took no second payment.
  EXPECT_EQ(holder->m_card->m_cur_energy, 501);
}

// The cost of a hit may kill its holder, whose buffs are gone then.
TEST_F(DamageAnswers, ThePriceMayBeTheLife) {
  SetFactors({0, 10000});
  Give(Burn2, 20000);
  // Given after Burn2, so there is one more buff to ask when the holder dies of the price. It adds
  // nothing to a normal attack in any case, which is why 20000 is Burn2's amount alone.
  Give(EnhanceSkill1PureDamage, 1000);
  EXPECT_EQ(Bonus(attack, Right()), 20000);
  EXPECT_TRUE(holder->m_card->is_dead);
}

TEST_F(DamageAnswers, FactorsMultiplyInTheOrderOfTheList) {
  ultimate->calc_mode = EnumBSMDamageCalculateMode::MagicDamage;
  Give(IncreaseMagicalDamage, 3000);
  Give(AimFlag, 5000);
  const fp first = fp::_1 + fp(3000) / fp(10000), second = fp::_1 + fp(5000) / fp(10000);
  // The holder is the target here. Its buffs give 1.3 for magic damage and 1.5 for any hit,
  // together 1.95. The normal attack below gets only the 1.5, and a hit that the holder deals gets
  // neither.
  EXPECT_EQ(Factor(holder, Right(), holder, ultimate), first * second);
  EXPECT_EQ(Factor(holder, Right(), holder, attack), second);
  EXPECT_EQ(Factor(holder, holder, Right(), ultimate), fp::_1);
}

TEST_F(DamageAnswers, EachFurtherTargetMakesTheUltimateStronger) {
  Give(AllMultipleDamageByHitCount, 2000);
  const fp step = fp::_1 + fp(2000) / fp(10000);
  EXPECT_EQ(Factor(holder, holder, Right(), ultimate), fp::_1);
  // Three targets in the segment make two further ones, so the step of 1.2 counts twice: 1.44.
  // With no targets listed, as above, the factor stays 1.
  ultimate->normal_skill.front()->segment_targets = {Right(), Right(1), Right(2)};
  EXPECT_EQ(Factor(holder, holder, Right(), ultimate), step * step);
}

TEST_F(DamageAnswers, FactorsFollowDistanceAndHealth) {
  SetFactors({10000, 2500, 30000, 7500});
  BSMBuffBase* by_distance = Give(IncrearseDamageByDistanceFromEnemy, 0);
  const fp unit_length = battle->GetUnitLength();
  const auto at = [&](int32_t distance) {
    MoveTo(holder, 0);
    Right()->SetPosition({fp(distance) * unit_length, fp::_0, fp::_0});
    return Factor(holder, holder, Right(), attack).AsFloat();
  };
  // One unit of length adds 2500 / 10000 and two add twice that. At 9 the bonus has stopped at
  // 7500, the last of the rows.
  EXPECT_NEAR(at(1), 1.25, 0.001);
  EXPECT_NEAR(at(2), 1.5, 0.001);
  EXPECT_NEAR(at(9), 1.75, 0.001);
  Remove(by_distance);

  BSMBuffBase* by_health = Give(MultipleDamageBaseTargetHP, 10000);
  // A quarter of the HP is left, so 0.75 is missing, and the value of 10000 counts that share in
  // full: 1 + 0.75.
  Right()->m_card->m_real_cur_hp = 2500;
  EXPECT_NEAR(Factor(holder, holder, Right(), attack).AsFloat(), 1.75, 0.001);
  Remove(by_health);

  // Strong units, too.
  SetFactors({0, 5000, 10000});
  Give(MultipleDamageSelfUnderHP, 1);
  holder->m_card->m_real_max_hp = 2000000;
  // One HP under half of the maximum. A product such as 999999 * 10000 does not fit into 32 bits,
  // so these numbers would expose a comparison that overflows.
  holder->m_card->m_real_cur_hp = 999999;
  EXPECT_EQ(Factor(holder, holder, Right(), ultimate), fp(1));  // a whole 1 is a factor, no bonus
  // Below a whole 1 the number is a bonus on top: 1 + 0.5.
  skill->skill_factor_list[2][2] = 5000;
  Give(MultipleDamageSelfUnderHP, 1);
  EXPECT_NEAR(Factor(holder, holder, Right(), ultimate).AsFloat(), 1.5, 0.001);
}

TEST_F(DamageAnswers, ARunningFactorStays) {
  SetFactors({0, 2});
  Give(MultipleDamageEnemyUnderHP, 5000);
  EXPECT_EQ(Factor(holder, holder, Right(), attack), fp(1));
  // 4000 of 10000 HP is under the limit of 5000. From here each hit by the holder doubles the
  // factor, first to 2, then to 4.
  Right()->m_card->m_real_cur_hp = 4000;
  EXPECT_EQ(Factor(holder, holder, Right(), attack), fp(2));
  EXPECT_EQ(Factor(holder, holder, Right(), attack), fp(4));
  // With the holder as the target the factor is still given out, but it does not grow.
  EXPECT_EQ(Factor(holder, Right(), holder, attack), fp(4));
  // A hundred more doublings would go far beyond 32 bits; the factor has to stop at INT32_MAX and
  // not wrap around.
  for (int hit = 0; hit < 100; ++hit) Factor(holder, holder, Right(), attack);
  EXPECT_EQ(Factor(holder, Right(), holder, attack), fp(INT32_MAX));
}

TEST_F(DamageAnswers, ChanceDrawsAtEachQuestion) {
  struct Case {
    int32_t effect_id;
    std::vector<int32_t> rows;
    int32_t value;
    int draws;
    float factor;
  };
  const auto ask = [this] { return Factor(holder, holder, Right(), attack).AsFloat(); };
  // A chance of 10001 is above the whole 10000, so its roll cannot miss, while 0 still costs a
  // draw. In the third case both chances are sure, yet the answer is 2 and not 3: without a debuff
  // on the target the first success does not count, and the second roll decides about the 20000.
  for (const Case& test :
       {Case{AttackMultipleDamage, {0, 20000}, 10001, 1, 2.0f}, Case{AttackMultipleDamage, {0, 20000}, 0, 1, 1.0f},
        Case{NormalAttackCriticalHit, {0, 10001, 30000, 10001}, 20000, 2, 2.0f},
        Case{NormalAttackCriticalHit, {0, 0, 30000, 0}, 20000, 2, 1.0f}}) {
    SetFactors(test.rows);
    BSMBuffBase* buff = Give(test.effect_id, test.value);
    float factor = 0;
    EXPECT_EQ(Draws([&] { factor = ask(); }), test.draws) << test.effect_id;
    EXPECT_EQ(factor, test.factor) << test.effect_id;
    Remove(buff);
  }
  // With a debuff on the target the first chance is enough.
  SetFactors({0, 0, 30000, 10001});
  Give(NormalAttackCriticalHit, 20000);
  BSMEffect* debuff = Effect(Blind);
  debuff->is_buff = false;
  ASSERT_TRUE(Give(debuff, 0, Right()));
  EXPECT_EQ(Draws([&] { EXPECT_EQ(ask(), 3.0f); }), 1);
}

TEST_F(DamageAnswers, TheThirdSkillStrikesOnceTwiceOrFourTimes) {
  RPGBattleSkill* third = holder->m_card->m_skill_list[2];
  struct Case {
    int32_t twice, four_times;
    int32_t factor;
  };
  // Weights of 0 leave the whole roll to the others.
  for (const Case& test : {Case{0, 0, 1}, Case{10000, 0, 2}, Case{0, 10000, 4}}) {
    // The value is the weight of two strikes and the second row that of four; what they leave of
    // 10000 goes to a single one.
    SetFactors({0, test.four_times});
    BSMBuffBase* buff = Give(EnhanceSkill3DamageMutilple, test.twice);
    EXPECT_EQ(Draws([&] { EXPECT_EQ(Factor(holder, holder, Right(), third), fp(test.factor)); }), 1);
    // Other skills must not even draw, or they would shift the rolls that come after them.
    EXPECT_EQ(Draws([&] { EXPECT_EQ(Factor(holder, holder, Right(), attack), fp(1)); }), 0);
    Remove(buff);
  }
}

TEST_F(DamageAnswers, AMarkedUnitIsWeakForAWhileAfterAnUltimate) {
  SetFactors({0, 10000, 0, static_cast<int32_t>(EnumBSMTargetType::OneselfCamp)});
  calculator->targets = {Right(1)};
  BSMBuffBase* mark = Give(WeaknessMark, 5000);
  EXPECT_EQ(Impact().is_weakness_marked_mute, 1);
  Right(1)->CastActiveFrame = 0;
  // The time runs on the attacker's own frames. 10000 in the rows is one second, 60 frames, so
  // frame 60 still gets the 1.5 and frame 61 does not.
  Right(1)->m_cur_frame = 60;
  EXPECT_NEAR(Factor(holder, Right(1), holder, attack).AsFloat(), 1.5, 0.001);
  Right(1)->m_cur_frame = 61;
  EXPECT_EQ(Factor(holder, Right(1), holder, attack), fp(1));
  Remove(mark);
  EXPECT_EQ(Impact().is_weakness_marked_mute, 0);
}
