/*
 * Checks buffs that rewrite skills: targets, durations, damage modes and the lists of effects. The
 * tests build small skills with known effects, give the buff and look straight into the skill's
 * first segment. Which skill is changed depends on the buff's value, on the equipment, on the twin
 * mark of the giving skill or on the effects a skill already holds. Some of these changes are
 * meant to outlast their buff.
 */
#include "cardbattle/buffs/BuffBattle.h"

using enum EnumBSMBuffType::Id;

namespace {

struct SkillChanges : BuffBattle {
  BSMEffect* AddEffect(RPGBattleSkill* to, int32_t effect_id) {
    BSMEffect* effect = Effect(effect_id, 100);
    to->normal_skill.front()->effect_list.push_back(effect);
    return effect;
  }
  size_t EffectsOf(const RPGBattleSkill* other) const { return other->normal_skill.front()->effect_list.size(); }
};

}  // namespace

TEST_F(SkillChanges, TheFifthSkillIsTheEquipmentIfThereIsAny) {
  // The second factor names the kind of effect to look for, the third the new target rule.
  SetFactors({0, Blind, static_cast<int32_t>(EnumBSMTargetType::FarestEnemy)});
  auto& skills = holder->m_card->m_skill_list;
  skills.clear();
  for (int32_t index = 1; index <= 5; ++index) skills.push_back(MakeSkill(index));
  BSMEffect* in_fifth = AddEffect(skills[4], Blind);
  RPGBattleSkill* equipment = MakeSkill(5);
  const std::vector<BSMEffect*> in_equipment = {AddEffect(equipment, Blind), AddEffect(equipment, Blind),
                                                AddEffect(equipment, Mute)};

  Give(ReplaceBuffTarget, 5);
  EXPECT_EQ(in_fifth->target_type, EnumBSMTargetType::FarestEnemy);
  // Set back by hand, so that a second change to the fifth skill would show once the equipment
  // takes its place.
  in_fifth->target_type = EnumBSMTargetType::Oneself;
  holder->m_card->mEquipSkill = equipment;
  Give(ReplaceBuffTarget, 5);
  EXPECT_EQ(in_fifth->target_type, EnumBSMTargetType::Oneself);
  // Both Blind effects in the equipment are changed, not just the first, while the Mute effect
  // keeps its target.
  EXPECT_EQ(in_equipment[1]->target_type, EnumBSMTargetType::FarestEnemy);
  EXPECT_EQ(in_equipment[2]->target_type, EnumBSMTargetType::Oneself);
  // There is no sixth skill. The call has nothing to check and merely has to return.
  Give(ReplaceBuffTarget, 6);

  Give(ExclusiveEquipAffectSkill, 2);
  EXPECT_EQ(skills[1]->skill_show_id_suffix, "equip");
}

TEST_F(SkillChanges, EffectsGetLongerWithEachBuff) {
  SetFactors({0, Blind, 5000});
  const BSMEffect* effect = AddEffect(holder->m_card->m_normal_attack, Blind);
  for (int i = 0; i < 2; ++i) Give(AddSpecifySkillSpecifyBuffDuration, 0);
  // Here 5000 is a time, half a second or 30 frames, not a share. Each buff adds it again, and the
  // value 0 stands for the normal attack.
  EXPECT_EQ(effect->duration, 100 + 2 * 30);
  // No skill has this number, so the call only has to come through.
  Give(AddSpecifySkillSpecifyBuffDuration, 9);
}

TEST_F(SkillChanges, HealsBringFurtherEffects) {
  RPGBattleSkill *ultimate = MakeSkill(1), *other = MakeSkill(2), *twin = MakeSkill(1);
  holder->m_card->m_skill_list = {ultimate, other};
  holder->m_card->m_twin_skill_list = {twin};
  for (RPGBattleSkill* healing : {ultimate, other, twin}) AddEffect(healing, Cure);
  AddEffect(skill, Blind)->trigger_condition = BSMEffectTriggerCondition::SkillUsed;
  // Has no SkillUsed condition, so it is not handed on. That is why the lists grow by one and not
  // by two.
  AddEffect(skill, Mute);

  const auto counts = [&] { return std::vector<size_t>{EffectsOf(ultimate), EffectsOf(other), EffectsOf(twin)}; };
  Give(EnhanceCure, 0);
  Give(EnhanceCure, 0);
  // Each list starts with its Cure effect, and two buffs add one Blind each. The twin waits until
  // the giving skill is marked as a twin skill.
  EXPECT_EQ(counts(), (std::vector<size_t>{3, 3, 1}));
  skill->is_twin_skill = true;
  Give(EnhanceCure, 0);
  EXPECT_EQ(counts(), (std::vector<size_t>{3, 3, 2}));
  giver->m_card->type_id = 15;
  Give(EnhanceCure, 0);
  // With a giver of type 15 the first skill and its twin both gain an effect, while the second
  // skill gains none.
  EXPECT_EQ(counts(), (std::vector<size_t>{4, 3, 3}));
  Give(EnhanceForbidCure, 0);
  // These skills hold Cure but no ForbidCure, so this buff finds nothing to extend.
  EXPECT_EQ(counts(), (std::vector<size_t>{4, 3, 3}));
}

// The segment that gives the effects may be one of those that get them.
TEST_F(SkillChanges, ASkillCanEnrichItself) {
  holder->m_card->m_skill_list = {skill};
  for (const int32_t id : {ForbidCure, Blind}) {
    AddEffect(skill, id)->trigger_condition = BSMEffectTriggerCondition::SkillUsed;
  }
  Give(EnhanceForbidCure, 0);
  // Two effects are added to the two that were there. The list is read and extended at once, so
  // the step must not go on to copy what it has just added.
  EXPECT_EQ(EffectsOf(skill), 4u);
  EXPECT_FALSE(battle->IsGivenUp());
  // If the list kept doubling, 40 more buffs would mean 2^42 effects. The list has to stay within
  // 10000 and the battle is given up instead.
  for (int i = 0; i < 40; ++i) Give(EnhanceForbidCure, 0);
  EXPECT_LE(EffectsOf(skill), 10000u);
  EXPECT_TRUE(battle->IsGivenUp());
}

TEST_F(SkillChanges, TheNormalAttackHealsOrTurnsToMagic) {
  const RPGBattleSkill* attack = holder->m_card->m_normal_attack;
  // A reference held across both buffs, so the damage has to be changed in place. A new object
  // would leave this one with its old values.
  const RPGBattleSkillDamage& damage = *attack->normal_skill[0]->skill_damage;
  Give(ChangeNormalAttackToMagicDamage, 0);
  EXPECT_EQ(attack->calc_mode, EnumBSMDamageCalculateMode::MagicDamage);
  EXPECT_EQ(damage.damage_info_list[0].damage_calculate_mode, EnumBSMDamageCalculateMode::MagicDamage);
  Give(ChangeNormalAttackToCure, 0);
  EXPECT_EQ(damage.target_type, EnumBSMTargetType::FriendMinCurrentHP);
  EXPECT_EQ(damage.damage_type, EnumBSMDamageType::Cure);
}

// They stay when their buffs have gone.
TEST_F(SkillChanges, WordsForOtherKinds) {
  SetFactors({0, 40});
  const BSMBuffImpact& impact = holder->m_card->round_buff_impact;
  for (const int32_t id : {EnhanceTotemCure, EvilSelectTargetAgain, EvilUpgrade, IncreaseEvilDuration,
                           AddContinuousDamageAndSuckDamage, WeaknessUpgrade}) {
    BSMBuffUtil::RemoveBuff(Give(id, 5000), holder);
  }
  EXPECT_EQ(impact.enhance_totem_cure_value, 5000);
  EXPECT_TRUE(impact.evil_select_target_again);
  EXPECT_EQ(impact.evil_atk_decrease_energy, 5000);
  EXPECT_EQ(impact.evil_interrupt_target_rate, 40);
  // Half a second as frames: 5000 / 10000 * 60.
  EXPECT_EQ(impact.increase_evil_duration, 30);
  EXPECT_EQ(impact.addContinousDamageAndSuckDamage, 5000);
  EXPECT_EQ(impact.buff_max_count_dict.At(Weakness), 5000);
  EXPECT_EQ(impact.weakness_value, 40);
}
