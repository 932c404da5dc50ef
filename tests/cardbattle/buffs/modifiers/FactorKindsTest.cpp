/*
 * Checks buffs that keep an account while they last and settle it when they are removed, and one
 * that lengthens effects inside the holder's skills for its time. Damage taken or dealt is fed in
 * by hand, the buff is removed, and the calculator's recorded blows and heals show the result.
 * Values are mostly shares of ten thousand.
 */
#include "cardbattle/buffs/BuffBattle.h"

using enum EnumBSMBuffType::Id;

namespace {

struct Accounts : BuffBattle {
  BSMEffect* AddEffect(RPGBattleSkill* to, int32_t effect_id, int32_t duration) {
    BSMEffect* effect = Effect(effect_id, duration);
    to->normal_skill.front()->effect_list.push_back(effect);
    return effect;
  }
};

}  // namespace

TEST_F(Accounts, TheHolderStrikesBackForWhatItHasTaken) {
  calculator->targets = {Right(1), Right(2)};
  SetFactors({0, 1, 20000, 30000});
  struct Case {
    int32_t effect_id, value_type, expected;
  };
  // With value type 0 the 5000 is dealt as it stands. With type 1 it is a share, half of the 400
  // lost, which comes out one short at 199.
  for (const Case& test : {Case{DamageTargetBaseSustainDamage, 0, 5000}, Case{DamageTargetBaseSustainDamage, 1, 199},
                           Case{DamageTargetRoundBaseSustainDamage, 1, 199}}) {
    BSMEffect* effect = Effect(test.effect_id);
    effect->effect_value_type = test.value_type;
    BSMBuffBase* buff = Give(effect, 5000);
    holder->DecreaseHP(400, giver, EnumRPGBattleHudType::PhysicalDamage);
    // Drops what was recorded so far, so that the two blows counted below come from the removal.
    calculator->blows.clear();
    Remove(buff);
    ASSERT_EQ(calculator->blows.size(), 2u);
    EXPECT_EQ(calculator->blows[1].attacker, holder);
    EXPECT_EQ(calculator->blows[1].target, Right(2));
    EXPECT_EQ(calculator->blows[1].damage, test.expected);
  }
}

TEST_F(Accounts, TheUltimateHealsAtTheEnd) {
  holder->m_card->AddAttackTotalDamage(1000, 1);
  BSMBuffBase* buff = Give(AddHpBaseDamage, 5000);
  holder->m_card->AddAttackTotalDamage(10000, 1);
  holder->m_card->AddAttackTotalDamage(10000, 2);
  Remove(buff);
  ASSERT_EQ(calculator->heals.size(), 1u);
  // Half of the 10000 booked under 1 since the buff came. The 1000 from before it and the 10000
  // booked under 2 do not count.
  EXPECT_EQ(calculator->heals[0].amount, 5000);
}

// One effect may stand in several segments; it is lengthened once.
TEST_F(Accounts, WatermarksMakeDizzinessLongerWhileTheyAreUsed) {
  SetFactors({0, 5000});
  RPGBattleSkill* own = MakeSkill(1);
  RPGBattleSkill* twin = MakeSkill(1);
  holder->m_card->m_skill_list = {own, MakeSkill(2)};
  holder->m_card->m_twin_skill_list = {twin};
  BSMEffect* dizzy = AddEffect(own, BSMBuffTypeDizzy, 100);
  // AddEffect also puts the Frozen effect into the first skill, behind the dizziness, which is why
  // it is read there at index 1.
  holder->m_card->m_skill_list[1]->normal_skill.front()->effect_list = {dizzy, AddEffect(own, Frozen, 100)};
  const BSMEffect* twins = AddEffect(twin, BSMBuffTypeDizzy, 100);

  BSMBuffBase* buff = Give(WatermarkDamage, 2000);
  // The second factor adds half: 100 + 50. Lengthening it for each of its two segments would give
  // more.
  EXPECT_EQ(dizzy->duration, 150);
  EXPECT_EQ(own->normal_skill.front()->effect_list[1]->duration, 100);
  EXPECT_EQ(twins->duration, 100);
  EXPECT_EQ(holder->m_card->round_buff_impact.water_mask_damage_percent, 2000);
  Remove(buff);
  EXPECT_EQ(dizzy->duration, 100);

  // The mark on the giving skill chooses the list: now the twin skills are lengthened and the
  // holder's own ones are left alone.
  skill->is_twin_skill = true;
  Give(WatermarkDamage, 2000);
  EXPECT_EQ(dizzy->duration, 100);
  EXPECT_EQ(twins->duration, 150);
}
