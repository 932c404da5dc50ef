/*
 * Works out what a blow, a buff's damage or a heal amounts to before it is applied.
 * CalculateAttackSpecial settles the outcome first; CalculateDamage takes that outcome and
 * multiplies a base sum by defence, critical, camp and buff factors. CalculateBuffDamage sends a
 * ready amount through a shorter chain, and CalculateCure uses the base sum alone. Rolls come from
 * the generator of the attacker's battle, so adding, dropping or reordering a draw shifts the
 * later ones.
 */
#include "cardbattle/buffs/calculator/DamageFactors.h"

#include "cardbattle/buffs/core/SkillFactors.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/BattleConst.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

namespace {

int32_t Roll(const LogicCharacter* unit) {
  return unit->mLogicBattleManager->m_random_generator.RandRangeInt(0, 10000);
}

// Only a target whose dodge exceeds the attacker's hit can avoid the blow. A gap as large as
// DodgeFactor gives a quotient of one half. Min makes MinDodgeRate a ceiling: 0.5 under a limit of
// 0.3 leaves a chance to hit of 0.7, and rolls above 7000 miss.
bool IsDodged(const LogicCharacter* attacker, const LogicCharacter* target) {
  const fp hit(attacker->m_card->TotalHit()), dodge(target->m_card->TotalDodge());
  fp chance = fp::_1;
  if (hit < dodge) {
    chance -=
        fixmath::Min((dodge - hit) / (RPGBattleConst::DodgeFactor() + dodge - hit), RPGBattleConst::MinDodgeRate());
  }
  return fp(Roll(attacker)) / fp::_10000 > chance;  // also rolled for units that cannot miss
}

}  // namespace

// -- Outcomes

bool IsCrit(const LogicCharacter* attacker) {
  return attacker->m_card->TotalCritical() >= Roll(attacker);
}

bool IsImmune(const LogicCharacter* attacker, const LogicCharacter* target, EnumBSMDamageCalculateMode mode) {
  if (attacker->m_card->round_buff_impact.ignore_immune_damage) return false;
  const BSMBuffImpact& impact = target->m_card->round_buff_impact;
  // The attacker's line chooses between the close and the remote flag, so a blow is never tested
  // against both.
  const bool is_close = attacker->m_card->m_battle_line == BattleLine::FrontLine;
  return impact.is_immune_damage ||
         (mode == EnumBSMDamageCalculateMode::MagicDamage && impact.is_immune_magic_damage) ||
         (mode == EnumBSMDamageCalculateMode::PhysicalDamage && impact.is_immune_physical_damage) ||
         (is_close ? impact.is_immune_close_damage : impact.is_immune_remote_damage);
}

// The order of the checks sets both the priority and the number of draws. Blindness wins over
// immunity, and neither rolls. Pure returns before the rolls too, so such a blow can be neither
// dodged nor critical. A blow that cannot be dodged rolls once; a dodgeable one rolls once if
// dodged and twice otherwise.
EnumBSMAttackEffect CalculateAttackSpecial(LogicCharacter* attacker, LogicCharacter* target,
                                           EnumBSMDamageCalculateMode mode) {
  using enum EnumBSMAttackEffect;
  const BSMBuffImpact& impact = attacker->m_card->round_buff_impact;
  if (impact.is_blind) return NoHit;
  if (IsImmune(attacker, target, mode)) return Immune;
  if (impact.ignore_defence && impact.ignore_immune_damage && impact.ignore_shield) return Pure;
  const bool can_dodge = mode == EnumBSMDamageCalculateMode::PhysicalDamage && !impact.ignore_dodge &&
                         !target->m_card->round_buff_impact.cant_dodge;
  if (can_dodge && IsDodged(attacker, target)) return NoHit;
  return IsCrit(attacker) ? Critical : Normal;
}

// -- Factors

fp GetCritFactor(const LogicCharacter* attacker) {
  // A base and a card bonus that add up to 17500 make a factor of 1.75.
  return (fp(RPGBattleConst::CriticalDamageBase()) + fp(attacker->m_card->TotalCriticalDamage())) / fp::_10000;
}

bool IsCanImmuneDefense(const LogicCharacter* attacker, const RPGBattleSkill* skill) {
  // Buff damage passes no skill and therefore keeps facing the target's defence.
  if (!skill) return false;
  switch (attacker->m_card->round_buff_impact.immune_defence) {
    case EnumBSMSkillImmuneDefence::All:
      return true;
    case EnumBSMSkillImmuneDefence::Skill:
      return !skill->IsNormalAttack();
    case EnumBSMSkillImmuneDefence::NormalAttack:
      return skill->IsNormalAttack();
    default:
      return false;
  }
}

fp GetDecreaseDamageFactor(const LogicCharacter* attacker, const LogicCharacter* target,
                           EnumBSMDamageCalculateMode mode, EnumBSMAttackEffect attack_effect,
                           const RPGBattleSkill* skill) {
  const bool ignores_defense = attack_effect == EnumBSMAttackEffect::Pure || IsCanImmuneDefense(attacker, skill);
  // With a defence of 0 a positive attack gives a factor of 1. An attack of 300 against a weighted
  // defence of 100 gives 300 / 400, or 0.75.
  const fp defense(ignores_defense ? 0 : target->m_card->TotalDefense(mode));
  const fp attack(attacker->m_card->TotalAttack(mode));
  return attack / (attack + defense * RPGBattleConst::DefenseDecreaseFactor());
}

// Water puts out fire, fire eats wind, wind scatters ghosts, ghosts poison water.
int32_t GetCampRestrainFactor(const LogicCharacter* attacker, const LogicCharacter* target) {
  using enum EnumCampType;
  // Gives the camp that the argument beats. The advantage works one way: water attacking fire gets
  // the factor, while fire attacking water gets 0, which means no change.
  const auto loses_to = [](EnumCampType camp) {
    switch (camp) {
      case Water:
        return Fire;
      case Fire:
        return Wind;
      case Wind:
        return Ghost;
      case Ghost:
        return Water;
      default:
        return None;
    }
  };
  const EnumCampType weaker = loses_to(attacker->m_card->m_camp_type);
  return weaker != None && weaker == target->m_card->m_camp_type ? RPGBattleConst::BasicAttributeRestraintFactor() : 0;
}

fp GetCampRestrainRatio(const LogicCharacter* attacker, const LogicCharacter* target) {
  if (attacker->mLogicBattleManager->m_camp_restrain_off) return fp::_1;
  const int32_t factor = GetCampRestrainFactor(attacker, target);
  if (factor == 0) return fp::_1;
  // One value serves all pairings, since a nonzero factor comes from the same constant. The return
  // for 0 has to stay above this line, or a first neutral match would fix the ratio at 1. A factor
  // of 2500 gives 1.25.
  static const fp s_campRestrainRatio = (fp::_10000 + fp(factor)) / fp::_10000;
  return s_campRestrainRatio;
}

// -- Amounts

namespace {

// What a segment starts with: the sum of its kinds of damage.
fp SumUp(const LogicCharacter* attacker, const LogicCharacter* target, const RPGBattleSkill* skill,
         const BSMSkillSegment& segment) {
  fp sum;
  bool is_extra = false;
  for (const BSMDamageInfo& info : segment.skill_damage->damage_info_list) {
    sum += CalculateSkillSegmentValue(attacker, skill, segment.calc_damage_index, info.damage_calculate_mode, is_extra,
                                      target);
    is_extra = true;
  }
  return sum;
}

// The factors of the whole sides, which come last in every formula.
int32_t UnderSides(fp damage, const LogicCharacter* attacker, const LogicCharacter* target,
                   EnumBSMDamageCalculateMode mode) {
  const RPGBattleCard& card = *attacker->m_card;
  // A ratio of zero or less counts as 1, so it cannot wipe out the damage or turn it negative.
  const fp suppress = card.m_battle_for_suppress_ratio;
  return fixmath::Times(damage, suppress > fp::_0 ? suppress : fp::_1, card.GetSumDamageMultiple(mode),
                        target->m_card->GetReceiveSumDamageMultiple(mode), card.m_soldier_factor)
      .AsInt();
}

}  // namespace

int32_t CalculateDamage(LogicCharacter* attacker, LogicCharacter* target, BSMSkillSegment* segment,
                        EnumBSMAttackEffect attack_effect, RPGBattleSkill* skill) {
  using enum EnumBSMAttackEffect;
  // Leaves before the attacker's buffs are asked, so a missed blow uses up none of their random
  // numbers.
  if (attack_effect == NoHit || attack_effect == Immune) return 0;
  const fp base = SumUp(attacker, target, skill, *segment);
  const fp critical = attack_effect == Critical ? GetCritFactor(attacker) : fp::_1;
  const fp defense = GetDecreaseDamageFactor(attacker, target, skill->calc_mode, attack_effect, skill);
  // These ask the attacker's buffs, which may draw random numbers and change what the other factors read.
  const fp extra(attacker->m_card->GetExtraDamage(attacker, target, segment, skill));
  const fp multiple = attacker->m_card->GetDamageMutiple(attacker, target, segment, skill);
  const fp camp = GetCampRestrainRatio(attacker, target);
  // Extra damage joins the base before the factors and is scaled with it. A base of 100 plus 20,
  // with defence 0.75, critical 1.5 and the others at 1, hands 135 to UnderSides.
  return UnderSides(fixmath::Times(base + extra, defense, critical, camp, multiple), attacker, target,
                    skill->calc_mode);
}

BattleCalculator::BuffDamage CalculateBuffDamage(int32_t damage, const LogicCharacter* attacker,
                                                 const LogicCharacter* target, EnumBSMDamageCalculateMode mode,
                                                 bool consider_critical) {
  // The roll is skipped when criticals are not wanted, so the flag also changes how many numbers
  // are drawn.
  const bool is_critical = consider_critical && IsCrit(attacker);
  const auto attack_effect = is_critical ? EnumBSMAttackEffect::Critical : EnumBSMAttackEffect::Normal;
  const fp critical = is_critical ? GetCritFactor(attacker) : fp::_1;
  const fp defense = GetDecreaseDamageFactor(attacker, target, mode, attack_effect, nullptr);
  const fp camp = GetCampRestrainRatio(attacker, target);
  return {UnderSides(fixmath::Times(fp(damage), defense, critical, camp), attacker, target, mode), attack_effect};
}

int32_t CalculateCure(LogicCharacter* attacker, LogicCharacter* target, RPGBattleSkill* skill,
                      const BSMSkillSegment* segment) {
  return SumUp(attacker, target, skill, *segment).AsInt();
}
