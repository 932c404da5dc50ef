/*
 * Leads a blow or a heal from its raw amount to the change of HP. DoDamage scales the amount, lets
 * HandleBuffOnHurtBefore reduce it through immunity, buffs, defence, shields and shelter, and then
 * takes the HP and pays out energy and stolen life. TakeCure does the same for heals. Hooks and
 * passive skills run in between and may start further blows, so the order of the steps decides
 * what each of them sees.
 */
#include <algorithm>

#include "cardbattle/buffs/calculator/BSMBuffShield.h"
#include "cardbattle/buffs/calculator/DamageFactors.h"
#include "cardbattle/buffs/calculator/RPGBattleCalculator.h"
#include "cardbattle/buffs/core/Amounts.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffWalks.h"
#include "cardbattle/buffs/core/NestingLimit.h"
#include "cardbattle/sim/data/BattleConst.h"

// The path of every damage and heal to its target. The amount is an integer again after each step.

namespace {

int32_t Scaled(int32_t amount, fp factor) {
  return fixmath::Times(fp(amount), factor).AsInt();
}

// Each of the two works in one direction only. For a blow of 100, a factor of 0.8 leaves Raised at
// 100 and takes Lowered to 80, so a raising effect cannot weaken a blow, nor a lowering one
// strengthen it.
int32_t Raised(int32_t damage, fp factor) {
  return factor > fp::_1 ? Scaled(damage, factor) : damage;
}
int32_t Lowered(int32_t damage, fp factor) {
  return factor < fp::_1 ? Scaled(damage, factor) : damage;
}

int32_t ChangeByImpacts(int32_t damage, const BSMBuffImpact& attacker, const BSMBuffImpact& target,
                        EnumBSMDamageCalculateMode mode) {
  // The bonus needs both sides, the attacker's effect and the mark on the target. A percentage of
  // 2500 makes 125 out of 100; a received-damage factor of 1.2 then makes 150.
  if (attacker.water_mask_damage && target.is_watermarked) {
    damage = Scaled(damage, fp::_1 + fp(attacker.water_mask_damage_percent) / fp::_10000);
  }
  damage = Raised(damage, target.add_received_damage);
  damage = Lowered(damage, attacker.decrease_attaker_damage);
  if (mode == EnumBSMDamageCalculateMode::PhysicalDamage)
    damage = Lowered(damage, attacker.decrease_attacker_physical_damage);
  if (mode == EnumBSMDamageCalculateMode::MagicDamage)
    damage = Lowered(damage, attacker.decrease_attacker_magical_damage);
  return damage;
}

EnumRPGBattleHudType HudTypeOf(EnumBSMAttackEffect attack_effect, EnumBSMDamageCalculateMode mode) {
  using Hud = EnumRPGBattleHudType;
  // A miss and an immunity are shown as such whatever the mode. A critical blow that is neither
  // physical nor magical appears as plain physical damage.
  if (attack_effect == EnumBSMAttackEffect::NoHit) return Hud::Dodge;
  if (attack_effect == EnumBSMAttackEffect::Immune) return Hud::ImmuneDamage;
  const bool is_critical = attack_effect == EnumBSMAttackEffect::Critical;
  if (mode == EnumBSMDamageCalculateMode::MagicDamage) return is_critical ? Hud::MagicCritical : Hud::MagicDamage;
  return is_critical && mode == EnumBSMDamageCalculateMode::PhysicalDamage ? Hud::PhysicalCritical
                                                                           : Hud::PhysicalDamage;
}

int32_t TakeDamage(LogicCharacter* target, int32_t damage, LogicCharacter* attacker, EnumBSMAttackEffect attack_effect,
                   EnumBSMDamageCalculateMode mode) {
  // The card learns the kind of blow before its HP fall, so whatever DecreaseHP sets off can
  // already find it there. The result is negative for a loss, and DoDamage turns the sign.
  target->m_card->SetDamageInfo(attack_effect, mode);
  return target->DecreaseHP(damage, attacker, HudTypeOf(attack_effect, mode));
}

void GiveEnergyForBlow(LogicCharacter* target, const RPGBattleSkill& skill) {
  const RPGBattleCard& card = *target->m_card;
  const fp energy = fp(skill.recover_enemy_energy) * card.round_buff_impact.m_loss_hp_add_energy_rate *
                    target->mLogicBattleManager->GetEnergyRecoveryAddition() * card.mInjuryRecoveryEnergyAddition;
  target->AddEnergy(energy.AsInt(), false, EnumEnergyChangeType::General, false);
}

}  // namespace

// -- Damage

int32_t RPGBattleCalculator::DoDamage(LogicCharacter* attacker, LogicCharacter* target, int32_t damage,
                                      bool is_attack_damage, EnumBSMAttackEffect attack_effect,
                                      EnumBSMDamageCalculateMode calc_mode, BSMSkillSegment* segment,
                                      RPGBattleSkill* skill, bool recover_energy) {
  // Passive skills, shields and shelter can lead back into this method. The guard must live until
  // the return, so it needs a name; when it refuses, the blow ends before anything has happened to
  // the target.
  const NestingLimit nesting(*mLogicBattleManager, skill);
  if (!nesting) return 0;

  RPGBattleCard& card = *target->m_card;
  damage = Scaled(damage, card.GetDamageMutiple(attacker, target, segment, skill));
  // Attack damage sets off the passive skills for being attacked, while other damage is scaled by
  // the ratio between the two camps instead.
  if (is_attack_damage) {
    BSMBuffUtil::TriggerPassiveSkillEffect(target, BSMEffectTriggerCondition::BeAttacked);
  } else {
    damage = Scaled(damage, GetCampRestrainRatio(attacker, target));
  }
  damage = ChangeByImpacts(damage, attacker->m_card->round_buff_impact, card.round_buff_impact, calc_mode);
  // Judged before buffs and shields have their say. A blow of 120 at 100 HP counts here, even if a
  // shield of 50 then lets only 70 through. What the passive skill adds to the target now can
  // still help against this blow.
  if (damage >= card.m_real_cur_hp) {
    BSMBuffUtil::TriggerPassiveSkillEffect(target, BSMEffectTriggerCondition::SublethalDamage);
  }
  damage = HandleBuffOnHurtBefore(attacker, target, damage, attack_effect, calc_mode);
  const int32_t lost = -TakeDamage(target, damage, attacker, attack_effect, calc_mode);

  if (skill && lost > 0) {
    if (recover_energy) GiveEnergyForBlow(target, *skill);
    if (skill->IsActiveSkill()) target->ShineSelf();
  }
  // The share is taken from the HP really lost, not from the blow. At 2000 per ten thousand, a
  // loss of 150 heals the attacker by 30. Blows within one side heal nobody.
  const int32_t steal_ratio = attacker->m_card->StealLifeRatio();
  if (steal_ratio > 0 && attacker->m_card->is_player != card.is_player) {
    const int32_t stolen = (fp(steal_ratio) / fp::_10000 * fp(lost)).AsInt();
    if (stolen > 0) TakeCure(attacker, attacker, stolen);
  }
  return lost;
}

BattleCalculator::BuffDamage RPGBattleCalculator::CalBuffDamage(int32_t damage, LogicCharacter* attacker,
                                                                LogicCharacter* target, EnumBSMDamageCalculateMode mode,
                                                                bool consider_critical) {
  return CalculateBuffDamage(damage, attacker, target, mode, consider_critical);
}

// -- What comes between a blow and its target

namespace {

// False when a hook leaves no damage: nobody else is asked then. So a missed blow, which enters with 0, reaches one
// buff at most, of the target or else of the attacker.
bool AskBuffsBeforeAttack(const LogicCharacter* unit, LogicCharacter* attacker, int32_t& damage,
                          EnumBSMDamageCalculateMode mode) {
  for (BSMBuffBase* buff : FixedWalk(unit)) {
    damage = buff->OnBeforeAttack(attacker, damage, mode);
    if (damage == 0) return false;
  }
  return true;
}

// One after the other, as long as there is something left to take.
int32_t AbortDamage(int32_t damage, const std::vector<BSMBuffShield*>& shields) {
  // A broken shield may change the list during the walk. Shields added meanwhile are not asked for
  // this blow, and the second check keeps the index inside a list that has become shorter.
  const size_t count = shields.size();
  for (size_t i = 0; i < count && i < shields.size(); ++i) {
    damage = shields[i]->AbsorbDamage(damage);
    if (damage <= 0) break;
  }
  return std::max(damage, 0);
}

}  // namespace

int32_t RPGBattleCalculator::HandleBuffOnHurtBefore(LogicCharacter* attacker, LogicCharacter* target, int32_t damage,
                                                    EnumBSMAttackEffect attack_effect,
                                                    EnumBSMDamageCalculateMode mode) {
  if (IsImmune(attacker, target, mode)) return 0;
  // The target's buffs are asked first, and those of the attacker get what they have left.
  for (const LogicCharacter* unit : {target, attacker}) {
    if (!AskBuffsBeforeAttack(unit, attacker, damage, mode)) return 0;
  }
  RPGBattleCard& card = *target->m_card;
  if (fp(damage) / fp(card.m_real_max_hp) >= RPGBattleConst::BeforeLargeDamagePercent()) {
    BSMBuffUtil::TriggerPassiveSkillEffect(target, BSMEffectTriggerCondition::BeforeLargeDamage);
  }
  // Pure damage has passed immunity and the buff hooks by now, but it skips defence, shields and
  // shelter.
  if (attack_effect == EnumBSMAttackEffect::Pure) return damage;

  // Whatever is not physical is treated as magic from here on, both for the defence and for the
  // first list of shields.
  const bool is_physical = mode == EnumBSMDamageCalculateMode::PhysicalDamage;
  damage = Lowered(damage, is_physical ? card.TotalPhysicalDamageDecrease() : card.TotalMagicDamageDecrease());
  const BSMBuffImpact& impact = card.round_buff_impact;
  for (const auto* shields : {is_physical ? &impact.m_physical_shield_list : &impact.m_magical_shield_list,
                              &impact.m_independent_shield_list, &impact.m_universal_shield_list}) {
    damage = AbortDamage(damage, *shields);
    if (damage <= 0) return damage;
  }
  return is_physical ? TakeShelter(attacker, target, damage, attack_effect) : damage;
}

// Another unit may take a share of the physical blows aimed at the weakest of its side.
int32_t RPGBattleCalculator::TakeShelter(LogicCharacter* attacker, LogicCharacter* target, int32_t damage,
                                         EnumBSMAttackEffect attack_effect) {
  const CharacterList side = mLogicBattleManager->GetSelfCampCharacterList(target, false);
  const auto found = std::ranges::find_if(
      side, [](const LogicCharacter* unit) { return unit->m_card->round_buff_impact.shelter_hp_least_friend; });
  // Only the first sheltering unit of the side counts, and it cannot shelter itself. This also
  // ends the chain when the passed blow arrives at that unit through DoDamage.
  if (found == side.end() || *found == target) return damage;
  const CharacterList weakest =
      GetTargetCardList(target, EnumBSMTargetType::FriendMinCurrentHP, ShapeType::Rectangle, fp::_0, fp::_0);
  if (weakest.empty() || weakest.front() != target) return damage;

  const BSMBuffImpact& impact = (*found)->m_card->round_buff_impact;
  const int32_t taken = Buffs::PartsOf(damage, impact.shelter_decrease_damage_ratio);
  // The ratio is taken off the share on its way. With 400 taken from a blow of 1000 and a ratio of
  // 2500, about 300 reach the sheltering unit, and the target keeps 600.
  const int32_t passed = (fp(taken) - fp(taken) / fp::_10000 * fp(impact.shelter_transfer_damage_ratio)).AsInt();
  // The passed share goes through the whole chain again, so the sheltering unit's own buffs and
  // shields apply to it. Without a skill it brings no energy.
  DoDamage(attacker, *found, std::max(passed, 0), true, attack_effect, EnumBSMDamageCalculateMode::PhysicalDamage,
           nullptr, nullptr, true);
  return damage - taken;
}

// -- Heals

void RPGBattleCalculator::TakeCure(LogicCharacter* healer, LogicCharacter* target, int32_t amount, bool force,
                                   const DisPlaySkillExtraData* data) {
  // These hooks run even when the target cannot be healed, because the ban is checked after them.
  BSMBuffUtil::HandleBuffOnBeforeTakeCure(amount, target, data);
  if (target->m_card->round_buff_impact.is_forbidon_heal) return;
  const int32_t improved = healer->m_card->round_buff_impact.cure_improve;
  // An improvement of 2000 turns 500 into about 600. The target's buffs then change the improved
  // amount one after the other.
  if (improved > 0) amount = fixmath::Times(fp(amount) / fp::_10000, fp(improved) + fp::_10000).AsInt();
  for (BSMBuffBase* buff : LiveWalk(target, BuffHook::OnCure)) amount = buff->OnCure(healer, amount);

  // Measured before the HP rise: a heal of 50 at 80 of 100 HP overflows by 30. The amount itself
  // is not cut here. When a unit heals itself, its buffs are asked twice, once in each role.
  const int32_t overflow = amount + target->m_card->m_real_cur_hp - target->m_card->m_real_max_hp;
  if (overflow > 0) {
    for (const bool is_healer : {true, false}) {
      for (BSMBuffBase* buff : LiveWalk(is_healer ? healer : target, BuffHook::OnCureOverflow)) {
        buff->OnCureOverflow(healer, target, overflow, is_healer);
      }
    }
  }
  target->AddHP(amount, healer, force);
}
