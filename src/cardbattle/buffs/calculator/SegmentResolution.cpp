/*
 * Resolves one segment of a cast from start to finish. CalculateSkillSegment opens a Resolution
 * guard, packs its arguments into a Cast and hands that to Damage, Cure or ApplyAtOnce according
 * to the damage type. These ask FilterSegAllList for the entries, send effects out through
 * ApplyEffects, and get amounts from CalculateDamage or CalculateCure to pass to DoDamage or
 * TakeCure. Buffs called on the way may start another resolution on the same calculator, so the
 * state they share is saved and restored.
 */
#include <utility>

#include "cardbattle/buffs/calculator/DamageFactors.h"
#include "cardbattle/buffs/calculator/RPGBattleCalculator.h"
#include "cardbattle/buffs/calculator/TargetRules.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"

// What a segment does to its targets. The lists of targets are worked out before anybody is hit, immediate effects come
// before the blows and lasting ones after them.

struct RPGBattleCalculator::Cast {
  // Damage and Hit unpack these members by position, so a change of their order has to be made
  // there too.
  LogicCharacter* attacker;
  RPGBattleSkill* skill;
  BSMSkillSegment* segment;
  SegmentTargets& targets_dict;
  const DisPlaySkillExtraData* data;
  int32_t displayer_id;
};

// Buffs resolve segments while another one is being resolved. The outer one's history is restored afterwards.
class RPGBattleCalculator::Resolution {
 public:
  // The exchange returns the old flag, which is true only while another resolution is running.
  // weak_from_this yields a usable pointer only if a shared_ptr owns the dictionary, and the
  // calculator does not keep it alive.
  Resolution(RPGBattleCalculator& calculator, SegmentTargets& one_targets)
      : m_calculator(calculator),
        m_isInner(std::exchange(calculator.m_isResolving, true)),
        m_outerHistory(std::exchange(calculator.m_skill_segment_one_targets_dict, one_targets.weak_from_this())) {}
  ~Resolution() {
    m_calculator.m_isResolving = m_isInner;
    // The outermost resolution leaves its own history in place, so it can still be read after the
    // call.
    if (m_isInner) m_calculator.m_skill_segment_one_targets_dict = m_outerHistory;
  }
  Resolution(const Resolution&) = delete;
  Resolution& operator=(const Resolution&) = delete;

 private:
  RPGBattleCalculator& m_calculator;
  const bool m_isInner;
  const std::weak_ptr<const SegmentTargets> m_outerHistory;
};

CharacterList RPGBattleCalculator::CalculateSkillSegment(BSMSkillSegment* segment, LogicCharacter* attacker,
                                                         RPGBattleSkill* skill, SegmentTargets& targets_dict,
                                                         const DisPlaySkillExtraData* data, int32_t displayer_id,
                                                         SegmentTargets& one_targets_dict) {
  // Once the wave has ended nothing is resolved, and the buffs are not told of the segment either.
  if (mLogicBattleManager->m_wave_end) return {};
  const Resolution resolution(*this, one_targets_dict);
  const Cast cast{attacker, skill, segment, targets_dict, data, displayer_id};
  CharacterList targets;
  switch (segment->skill_damage->damage_type) {
    case EnumBSMDamageType::Attack:
      targets = Damage(cast);
      break;
    case EnumBSMDamageType::Cure:
      targets = Cure(cast);
      break;
    case EnumBSMDamageType::None:
    case EnumBSMDamageType::Resurgence:
      targets = ApplyAtOnce(cast);
      break;
  }
  // Runs while the guard is still open, so a segment resolved from here counts as an inner one. It
  // is reached for a failed skill as well.
  BSMBuffUtil::HandleBuffOnSkillSegmentUsed(attacker, skill, segment);
  return targets;
}

namespace {

bool IsMissed(EnumBSMAttackEffect attack_effect) {
  return attack_effect == EnumBSMAttackEffect::NoHit || attack_effect == EnumBSMAttackEffect::Immune;
}

void ApplyEffects(const AtkOnSkillSegment& attack, bool is_no_hit = false) {
  BSMBuffUtil::TriggerSkillUsed(attack.attacker, attack.target, attack.skill_seg.effect_list, is_no_hit);
}

void PlayHitSound(LogicCharacter* attacker, const RPGBattleSkill& skill) {
  attacker->mLogicBattleManager->View().PlaySound(BattleSound::SkillHit, attacker, skill.skill_index);
}

// Some effects live through one segment only.
void ClearAllCardBuffInSkillSegment(const LogicBattleManager& battle) {
  battle.ForEachAlive(BSMBuffUtil::ClearNoRoundCardBuff);
}

}  // namespace

// -- Attacks

CharacterList RPGBattleCalculator::Damage(const Cast& cast) {
  const auto& [attacker, skill, segment, targets_dict, data, displayer_id] = cast;
  LogicBattleManager& battle = *mLogicBattleManager;
  const BuffEvent event{.attacker = attacker, .skill = skill, .seg = segment, .displayer_id = displayer_id};
  // Has to precede the lists, because buffs may alter the segment that the lists are built from.
  BSMBuffUtil::HandleBuffOnSegDamageBefore(event);
  const Attacks immediate = FilterSegAllList(attacker, segment, targets_dict, BSMEffectDurationType::Immediate,
                                             BSMEffectDurationType::None, true);
  const Attacks lasting = FilterSegAllList(attacker, segment, targets_dict, BSMEffectDurationType::Delay,
                                           BSMEffectDurationType::Persistent, true);
  // Clears leftovers before the immediate effects go on; the next clearing here waits until the
  // blows and lasting effects are done.
  ClearAllCardBuffInSkillSegment(battle);

  // A failed skill applies no effects and deals no blows; its units only get the cue.
  if (skill->is_failure) {
    const auto show = [&battle](const AtkOnSkillSegment& attack) {
      battle.View().Play(attack.target, UnitCue::SkillFailureHud);
    };
    for (const AtkOnSkillSegment& attack : immediate) show(attack);
    for (const AtkOnSkillSegment& attack : lasting) {
      if (attack.have_skill_damage) show(attack);
    }
    // Buffs have changed the segment for this blow and now take that back.
    BSMBuffUtil::HandleBuffOnSegDamageAfter(event);
    return {};
  }
  for (const AtkOnSkillSegment& attack : immediate) ApplyEffects(attack);

  // All outcomes are known before the first blow falls. A unit that is listed twice has one, that of its last roll.
  const auto& infos = segment->skill_damage->damage_info_list;
  // The first entry's mode decides immunity and dodging for the whole segment. With None, dodging
  // and the immunities to magic or physical damage do not apply.
  const auto mode = infos.empty() ? EnumBSMDamageCalculateMode::None : infos.front().damage_calculate_mode;
  Engine::Dictionary<int32_t, EnumBSMAttackEffect> outcomes;
  CharacterList targets;
  for (const AtkOnSkillSegment& attack : lasting) {
    if (!attack.have_skill_damage) continue;
    LogicCharacter* target = attack.target;
    // Duplicates stay in the list, so a unit listed twice takes two blows. If it rolled Critical
    // and then Normal, both fall as Normal.
    targets.push_back(target);
    const EnumBSMAttackEffect outcome = CalculateAttackSpecial(attacker, target, mode);
    outcomes[target->m_card->id] = outcome;
    BSMBuffUtil::HandleBuffOnAttackSpeical(outcome, attacker, target, skill);
  }
  const bool is_single_damage = IsSingleAttack(segment->skill_damage->target_type, attacker);
  // Set before the first Hit, so code that runs during the blows can find the full list.
  segment->segment_targets = targets;
  for (LogicCharacter* target : targets) Hit(cast, target, outcomes.At(target->m_card->id), is_single_damage);
  BSMBuffUtil::HandleBuffOnSegDamageAfter(event);

  for (const AtkOnSkillSegment& attack : lasting) {
    if (attack.target->m_card->is_dead) continue;
    // A unit that gets effects but no blow has no outcome and counts as not missed.
    const EnumBSMAttackEffect* outcome = outcomes.Find(attack.target->m_card->id);
    ApplyEffects(attack, outcome && IsMissed(*outcome));
  }
  ClearAllCardBuffInSkillSegment(battle);
  return targets;
}

void RPGBattleCalculator::Hit(const Cast& cast, LogicCharacter* target, EnumBSMAttackEffect attack_effect,
                              bool is_single_damage) {
  const auto& [attacker, skill, segment, targets_dict, data, displayer_id] = cast;
  int32_t damage = CalculateDamage(attacker, target, segment, attack_effect, skill);
  // The percentage is in ten-thousandths, and 0 means no scaling: 5000 turns 301 into 150, the
  // fraction being dropped.
  if (data && data->damage_percent != 0) {
    damage = static_cast<int32_t>(int64_t{damage} * data->damage_percent / 10000);  // fp would wrap for large blows
  }
  // Recorded before DoDamage, so whatever reacts to the damage can tell which segment and skill it
  // came from.
  target->m_card->m_damage_skill_segment_idx = segment->index;
  target->m_card->m_damage_skill_idx = skill->skill_index;
  // A missed blow goes through here too, with a damage of 0; only the attack buffs below are
  // withheld. They get what DoDamage returns, which need not be the calculated amount.
  const int32_t lost = DoDamage(attacker, target, damage, true, attack_effect, skill->calc_mode, segment, skill, true);
  if (!IsMissed(attack_effect)) {
    BSMBuffUtil::HandleBuffOnAttack({.attacker = attacker,
                                     .target = target,
                                     .skill = skill,
                                     .damage = lost,
                                     .attack_effect = attack_effect,
                                     .calc_mode = skill->calc_mode,
                                     .is_single_damage = is_single_damage,
                                     .displayer_id = displayer_id,
                                     .data = data});
    if (attack_effect == EnumBSMAttackEffect::Critical) BSMBuffUtil::HandleBuffOnCriticalStrike(attacker, target);
  }
  PlayHitSound(attacker, *skill);
}

// -- Heals, revivals and summons

void RPGBattleCalculator::TakeCureOf(const Cast& cast, LogicCharacter* target, bool force) {
  TakeCure(cast.attacker, target, CalculateCure(cast.attacker, target, cast.skill, cast.segment), force);
  PlayHitSound(cast.attacker, *cast.skill);
}

CharacterList RPGBattleCalculator::Cure(const Cast& cast) {
  ClearAllCardBuffInSkillSegment(*mLogicBattleManager);
  const Attacks immediate = FilterSegAllList(cast.attacker, cast.segment, cast.targets_dict,
                                             BSMEffectDurationType::Immediate, BSMEffectDurationType::None, true);
  const Attacks lasting = FilterSegAllList(cast.attacker, cast.segment, cast.targets_dict, BSMEffectDurationType::Delay,
                                           BSMEffectDurationType::Persistent, true);
  CharacterList targets;
  for (const AtkOnSkillSegment& attack : immediate) {
    targets.push_back(attack.target);
    ApplyEffects(attack);
  }
  // All heals land after the immediate effects and before the first lasting one. In this type of
  // segment the flag marks the units to heal.
  for (const AtkOnSkillSegment& attack : lasting) {
    if (attack.have_skill_damage) TakeCureOf(cast, attack.target, false);
  }
  for (const AtkOnSkillSegment& attack : lasting) ApplyEffects(attack);
  ClearAllCardBuffInSkillSegment(*mLogicBattleManager);
  return targets;
}

// Revivals and summons: each unit gets all its effects in one go.
CharacterList RPGBattleCalculator::ApplyAtOnce(const Cast& cast) {
  const bool is_revival = cast.segment->skill_damage->damage_type == EnumBSMDamageType::Resurgence;
  const Attacks attacks = FilterSegAllList(cast.attacker, cast.segment, cast.targets_dict, BSMEffectDurationType::All,
                                           BSMEffectDurationType::All, true);
  ClearAllCardBuffInSkillSegment(*mLogicBattleManager);
  CharacterList targets;
  for (const AtkOnSkillSegment& attack : attacks) {
    targets.push_back(attack.target);
    ApplyEffects(attack);
    // Segments of type None stop here, as do entries that carry effects only.
    if (!is_revival || !attack.have_skill_damage) continue;
    // Its passive effects act as soon as it rises, and may cost it HP.
    attack.target->SetIsReviving(true);
    // The heal comes before Revive, so its HP is there when those passives start.
    TakeCureOf(cast, attack.target, true);
    attack.target->Revive();
  }
  ClearAllCardBuffInSkillSegment(*mLogicBattleManager);
  return targets;
}
