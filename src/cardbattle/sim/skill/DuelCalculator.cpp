/*
 * Settles who a segment reaches and what it does to them, with no state of its own. Striking, the
 * target queries and their answers all go through one helper, which picks afresh from the field as
 * it stands at each call. Ranges, earlier targets and the cast's extra data play no part.
 */
#include "cardbattle/sim/skill/DuelCalculator.h"

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

namespace {

// Every rule but Oneself comes down to one enemy at most: of three, sorted by distance from the
// unit, the first stays. The size check matters, since resizing an empty list to 1 would add a
// null unit.
CharacterList TargetsOf(LogicCharacter* unit, EnumBSMTargetType rule) {
  if (rule == EnumBSMTargetType::Oneself) return {unit};
  CharacterList enemies = unit->mLogicBattleManager->GetEnemyCampCharacterList(unit, false);
  LogicBattleManager::SortByDistance(enemies, unit);
  if (enemies.size() > 1) enemies.resize(1);
  return enemies;
}

}  // namespace

CharacterList DuelCalculator::CalculateSkillSegment(BSMSkillSegment* segment, LogicCharacter* attacker,
                                                    RPGBattleSkill* /*skill*/, SegmentTargets& /*targets_dict*/,
                                                    const DisPlaySkillExtraData* /*data*/, int32_t /*displayer_id*/,
                                                    SegmentTargets& /*one_targets_dict*/) {
  const RPGBattleSkillDamage& damage = *segment->skill_damage;
  // Once the wave has ended nothing is struck or healed. The check for an empty list must come
  // before front() below, and later entries of that list have no effect.
  if (attacker->mLogicBattleManager->m_wave_end || damage.damage_info_list.empty()) return {};
  const int32_t strength = attacker->m_card->TotalAttack(damage.damage_info_list.front().damage_calculate_mode);
  // A cure goes to the caster, whatever target type the segment names.
  if (damage.damage_type == EnumBSMDamageType::Cure) {
    attacker->AddHP(strength, attacker, false);
    return {attacker};
  }
  if (damage.damage_type != EnumBSMDamageType::Attack) return {};
  const CharacterList targets = TargetsOf(attacker, damage.target_type);
  for (LogicCharacter* target : targets) {
    target->DecreaseHP(strength, attacker, EnumRPGBattleHudType::PhysicalDamage);
  }
  return targets;
}

CharacterList DuelCalculator::GetSkillSemgentDamageTargetList(BSMSkillSegment* segment, LogicCharacter* attacker,
                                                              SegmentTargets& /*targets_dict*/,
                                                              bool /*include_buff_target*/) {
  return TargetsOf(attacker, segment->skill_damage->target_type);
}

CharacterList DuelCalculator::GetTargetCardList(LogicCharacter* card, EnumBSMTargetType target_type,
                                                ShapeType /*range_type*/, fp /*damage_range_x*/, fp /*damage_range_y*/,
                                                SegmentTargets* /*targets_dict*/, int32_t /*cur_skill_seg_index*/,
                                                BSMSkillSegment* /*skill_seg*/, bool /*consider_range*/) {
  return TargetsOf(card, target_type);
}

int32_t DuelCalculator::DoDamage(LogicCharacter* attacker, LogicCharacter* target, int32_t damage,
                                 bool /*is_attack_damage*/, EnumBSMAttackEffect /*attack_effect*/,
                                 EnumBSMDamageCalculateMode /*calc_mode*/, BSMSkillSegment* /*segment*/,
                                 RPGBattleSkill* /*skill*/, bool /*recover_energy*/) {
  // The damage is dealt as given, without regard to mode or effect. The result of DecreaseHP
  // changes its sign: -30 is returned as 30.
  return -target->DecreaseHP(damage, attacker, EnumRPGBattleHudType::PhysicalDamage);
}
