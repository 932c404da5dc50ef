/*
 * Tests the buffs that change a unit's attributes. Most tests give a buff, read the aggregate in
 * round_buff_impact or the card's own values, and remove the buff to see what is taken back. Plain
 * values return exactly, while shares are multiplied in and divided out again, so several of them
 * may leave a rounding error. SetFactors provides the numbers for kinds that take their strength
 * from the skill, and calculator->targets decides whom an aura finds.
 */
#include "cardbattle/buffs/BuffBattle.h"

using enum EnumBSMBuffType::Id;

namespace {

struct Attributes : BuffBattle {
  // The value is a share, per ten thousand.
  BSMBuffBase* GiveShare(int32_t effect_id, int32_t value) {
    BSMEffect* effect = Effect(effect_id);
    effect->effect_value_type = 1;
    effect->is_accumulation_with_same_skill = true;
    return Give(effect, value);
  }

  // The bytes of all aggregates, which buffs must leave as they have found them.
  std::string Aggregates() const {
    std::string bytes;
    for (const LogicCharacter* unit : battle->GetBothSides()) {
      const BSMBuffImpact& impact = unit->m_card->round_buff_impact;
      bytes.append(reinterpret_cast<const char*>(&impact), sizeof impact);
    }
    return bytes;
  }
};

}  // namespace

// Each kind for itself, as a share and as a plain value, on a holder with friends in reach.
TEST_F(Attributes, WhatABuffHasChangedIsTakenBack) {
  // Some kinds read their strength from this row rather than from the value they are given.
  SetFactors({0, 3000, 1, 1});
  // The holder is among those found, so a kind that reaches friends must not count it twice.
  calculator->targets = {Left(1), holder, Left(2)};
  for (const int32_t id : {IncreaseAgile,
                           IncreaseIntelligence,
                           IncreasePower,
                           IncreaseCritical,
                           IncreaseDodge,
                           IncreaseArmorPenetration,
                           IncreaseSpellPenetration,
                           EnhanceBloodSucking,
                           IncreaseArmor,
                           IncreaseArmor2,
                           IncreaseMagicDefense,
                           IncreaseMagicDefense2,
                           DecreaseArmor,
                           DecreaseMagicDefense,
                           DecreaseMagicalAttack,
                           DecreasePhysicalAttack,
                           DecreaseAttack,
                           StealPhysicalAttackOnAdded,
                           StealMagicAttackOnAdded,
                           IncreaseCriticalDamage,
                           IncreaseMaxHP,
                           IncreaseMaxHPBaseAttack,
                           IncreaseLifeAndMaxLife,
                           ImproveCure2,
                           SlowdownMoveSpeed,
                           SpeedUpSkill,
                           SlowDownSkill,
                           StealSkillSpeed,
                           AddPhysicalDamage,
                           AddMagicalDamage,
                           AddReceivePhysicalDamage,
                           AddReceiveMagicalDamage,
                           AddReceviedDamage,
                           DamageReduction,
                           AliveDecreaseDamage,
                           DecreasePhysicalDamage,
                           DecreaseMagicalDamage,
                           DecreaseDamage,
                           MultiDecreasePhysicalDamage,
                           MultiDecreaseMagicalDamage,
                           WatermarkDamage,
                           IncreaseHPRecover,
                           DecreaseHPRecover,
                           LessCure,
                           ImproveEnergyRecover,
                           DecreaseEnergyRecover,
                           AddLossHPAddEnergy,
                           AddLossHPAddEnergy2,
                           DecreaseLossHPAddEnergy,
                           BSMBuffTypeDizzy,
                           CantMove,
                           CantMoveInAnyway,
                           CantRotateInAnyway,
                           CantSelectedAndMove,
                           Twining,
                           ChangeNormalAttackTarget,
                           Taunt,
                           Blind,
                           CantDodge,
                           IgnoreDodge,
                           CantCure,
                           ForbidCure,
                           ChangeMinHp,
                           PureDamage,
                           DodgePhysicalAttacks,
                           ImmunePhyscialDamage,
                           ImmuneMagicDamage,
                           ImmuneRemoteAttack,
                           ImmuneCloseAttack,
                           ImmueControlDebuff,
                           ImmuneDefence,
                           ProbabilisticImmuneDebuffAndControll,
                           RemoveDebuff,
                           Watermark,
                           Foxfire,
                           ChangeAttackForm,
                           TotemCantBeDestroyed,
                           Frozen,
                           BlowUp,
                           Exile,
                           ImmuneDamage,
                           HighLevelCharm,
                           DecreaseEvilAttackInterval}) {
    // Names the kind in a failure. The result of Find is used unchecked, so each number in the
    // list has to be registered.
    SCOPED_TRACE(BuffRegistry::Instance().Find(id)->name);
    for (const int32_t value_type : {0, 1}) {
      const std::string before = Aggregates();
      BSMEffect* effect = Effect(id);
      effect->effect_value_type = value_type;
      BSMBuffBase* buff = Give(effect, 3000);
      // Without this check, a kind that does nothing at all would pass the comparison after the
      // removal.
      EXPECT_NE(Aggregates(), before);
      Remove(buff);
      // A single share returns exactly, since 1 * f / f is 1 again. The next test shows that two
      // of them may not.
      EXPECT_EQ(Aggregates(), before);
    }
  }
}

TEST_F(Attributes, SharesOfSeveralBuffsMayLeaveATrace) {
  BSMBuffBase* first = GiveShare(IncreaseArmor, 3000);
  BSMBuffBase* second = GiveShare(IncreaseArmor, 2000);
  // The first given is the first removed. From 1, the factors 1.3 and 1.2 are multiplied in and
  // divided out, each step cuts off a little, and one raw unit of 65536 is lost.
  Remove(first);
  Remove(second);
  EXPECT_EQ(Impact().m_physical_defense.m_rawValue, 65535);

  // The share of 10000 multiplies the attack by 1 - 1 = 0, and no later factor can bring that
  // back.
  Remove(GiveShare(DecreaseAttack, 10000));  // a factor of 0 stays
  EXPECT_EQ(Impact().m_physical_attack, fp::_0);
  EXPECT_EQ(Impact().m_magic_attack, fp::_0);
}

TEST_F(Attributes, AnAuraGoesWithThoseWhomItFoundAtItsBeginning) {
  calculator->targets = {Left(1), holder};
  BSMEffect* effect = Effect(IncreaseDodge);
  effect->affect_range = EnumBSMTargetType::OneselfCamp;
  BSMBuffBase* buff = Give(effect, 70);
  EXPECT_EQ(calculator->rules, std::vector{EnumBSMTargetType::OneselfCamp});
  EXPECT_EQ(Impact(Left(1)).m_dodge, 70);
  EXPECT_EQ(Impact().m_dodge, 70);  // once

  // If the aura looked for its targets again at its end, Left(2) would lose 70 that it never got
  // and Left(1) would keep its own. Being dead doesn't exempt a unit from the taking back either.
  calculator->targets = {Left(2)};
  Left(1)->m_card->is_dead = true;
  Remove(buff);
  EXPECT_EQ(Impact(Left(1)).m_dodge, 0);
  EXPECT_EQ(Impact(Left(2)).m_dodge, 0);
}

TEST_F(Attributes, TheAuraOfBloodOutlivesItsPeopleIfItsGiverWasReadyForThat) {
  EXPECT_TRUE(Give(EnhanceBloodSucking, 100)->removed_when_target_died);
  const int32_t ready = SuckingBloodContinueToExistWhenDie;
  BSMBuffUtil::AddBuffToTarget(giver, giver, Effect(ready), 0);
  // The buff is gone again before the aura is given, so the giver's readiness outlasts the buff
  // that brought it.
  BSMBuffUtil::RemoveBuffByType(giver, ready);
  const BSMBuffBase* aura = Give(EnhanceBloodSucking, 100);
  EXPECT_FALSE(aura->removed_when_target_died);
  EXPECT_FALSE(aura->removed_when_giver_died);
}

TEST_F(Attributes, TheTwinKindsEndWithTheirGiver) {
  for (const int32_t id : {IncreaseArmor2, IncreaseMagicDefense2, IncreasePhysicalAttack2, IncreaseMagicAttack2,
                           AddLossHPAddEnergy2, DecreasePhysicalDamage, DecreaseMagicalDamage}) {
    EXPECT_TRUE(Give(id, 1)->removed_when_giver_died) << id;
  }
  for (const int32_t id : {IncreaseArmor, IncreasePhysicalAttack}) {
    EXPECT_FALSE(Give(id, 1)->removed_when_giver_died) << id;
  }
  SetFactors({0, 100});
  // For this kind the value decides: with 0 the buff ends with its giver, with 1 it stays.
  EXPECT_TRUE(Give(AliveDecreaseDamage, 0)->removed_when_giver_died);
  EXPECT_FALSE(Give(AliveDecreaseDamage, 1)->removed_when_giver_died);
}

// In a battle of 6000 HP each.
TEST_F(Attributes, MoreHpAtMost) {
  RPGBattleCard& card = *holder->m_card;
  card.m_real_cur_hp = 3000;
  BSMBuffBase* buff = Give(IncreaseMaxHPBaseAttack, 1001);
  EXPECT_EQ(card.MaxHp(), 7001);
  // Current HP grows in proportion: 3000 * 7001 / 6000 is 3500.5, cut to 3500. The removal lowers
  // only the maximum, so the 500 gained are kept.
  EXPECT_EQ(card.m_real_cur_hp, 3500);
  Remove(buff);
  EXPECT_EQ(card.MaxHp(), 6000);
  EXPECT_EQ(card.m_real_cur_hp, 3500);

  // The maximum falls to 1, and 3500 / 6000 would be cut to 0, so the current HP is held at 1. It
  // doesn't come back with the removal.
  Remove(Give(IncreaseMaxHPBaseAttack, -5999));
  EXPECT_EQ(card.m_real_cur_hp, 1);  // nobody dies of it

  card.m_real_cur_hp = 3000;
  GiveShare(IncreaseMaxHP, 5000);
  EXPECT_EQ(card.MaxHp(), 8999);  // 0.6 is rounded before it is taken 5000 times
  // This kind raises only the maximum, whereas the next one also adds half of the current 3000.
  EXPECT_EQ(card.m_real_cur_hp, 3000);
  Give(IncreaseLifeAndMaxLife, 5000);
  EXPECT_EQ(card.MaxHp(), 11999);
  EXPECT_EQ(card.m_real_cur_hp, 4500);
}

TEST_F(Attributes, WhatIsStolenIsTheGivers) {
  holder->m_card->m_real_physical_attack = 1000;
  // A quarter of 1000 is asked for. The holder loses 249.98, which leaves 750 once cut, and the
  // giver's gain is cut to 249.
  BSMBuffBase* buff = Give(StealPhysicalAttackOnAdded, 2500);
  EXPECT_EQ(holder->m_card->TotalPhysicalAttack(), 750);
  EXPECT_EQ(Impact(giver).m_physical_attack_value, 249);  // the tenth of a thousand is rounded first
  Remove(buff);
  EXPECT_EQ(Impact(giver).m_physical_attack_value, 0);

  // Giver and holder are the same unit here, so both sides of the theft show up on it.
  BSMBuffUtil::AddBuffToTarget(giver, giver, Effect(StealSkillSpeed), 300);
  EXPECT_EQ(Impact(giver).m_skill_speed_increase_value, 300);
  EXPECT_EQ(Impact(giver).m_skill_speed_slowdown_value, 300);
}

TEST_F(Attributes, WeaknessIsAsStrongAsItsGiverAtEitherEnd) {
  SetFactors({0, 5000});
  BSMBuffUtil::AddBuffToTarget(giver, giver, Effect(WeaknessUpgrade), 2);
  BSMBuffBase* buff = Give(Weakness, 0);
  // A strength of 5000 halves the defense.
  EXPECT_EQ(Impact().m_physical_defense, fp::_0_50);
  // The strength is read again at the removal, not remembered: 0.5 is divided by 1 - 0.75, which
  // makes 2 and not 1. Whoever changes weakness_value while such a buff is active shifts the
  // defense for good.
  Impact(giver).weakness_value = 7500;
  Remove(buff);
  EXPECT_EQ(Impact().m_magic_defense, fp::_2);
}

TEST_F(Attributes, ACooldownIsFoundByTheSkillsIndex) {
  SetFactors({0, 1500});
  // The normal attack comes first and the listed skills after it, in the same order as the index
  // that the buff gets as its value.
  const auto factors = [this] {
    std::vector<int32_t> all{holder->m_card->m_normal_attack->cd_factor};
    for (const RPGBattleSkill* other : holder->m_card->m_skill_list) all.push_back(other->cd_factor);
    return all;
  };
  // The factor 1500 is taken from 10000, which leaves 8500 for the chosen skill alone. Index 3
  // belongs to no skill, so nothing changes, and the same row is what each removal must restore.
  const std::vector<std::vector<int32_t>> expected = {
      {8500, 10000, 10000}, {10000, 8500, 10000}, {10000, 10000, 8500}, {10000, 10000, 10000}};
  for (int32_t index = 0; index < 4; ++index) {
    BSMBuffBase* buff = Give(DecreaseCD, index);
    EXPECT_EQ(factors(), expected[index]);
    Remove(buff);
    EXPECT_EQ(factors(), expected[3]);
  }
}
