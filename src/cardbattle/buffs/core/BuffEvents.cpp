/*
 * Carries the events of a battle to the buffs of the units concerned. Each function picks the
 * units, walks their buffs for one hook and calls the method of that name on them. Blows and casts
 * reach the units involved or the caster's camp, while deaths, revivals and HP changes go to the
 * units of the whole battle. The hook given to the walk and the method called must match, or the
 * wrong buffs would be told.
 */
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffWalks.h"

// Which buffs get each event, and in which order.

using enum BuffHook;

namespace BSMBuffUtil {

// -- Blows

void HandleBuffOnSkillSegmentUsed(LogicCharacter* attacker, RPGBattleSkill* skill, BSMSkillSegment* segment) {
  for (BSMBuffBase* buff : FixedWalk(attacker, OnSkillSegmentUsed)) buff->OnSkillSegmentUsed(skill, segment);
}

void HandleBuffOnAttackSpeical(EnumBSMAttackEffect attack_effect, LogicCharacter* attacker, LogicCharacter* target,
                               RPGBattleSkill* skill) {
  // The target's buffs answer before the attacker's, so whatever they change is in place for the
  // second round. If both are the same unit, its buffs are walked twice.
  for (const LogicCharacter* unit : {target, attacker}) {
    for (BSMBuffBase* buff : FixedWalk(unit, OnAttackSpecial)) {
      buff->OnAttackSpecial(attack_effect, attacker, target, skill);
    }
  }
}

void HandleBuffOnAttack(const BuffEvent& event) {
  for (const LogicCharacter* unit : {event.target, event.attacker}) {
    for (BSMBuffBase* buff : FixedWalk(unit, OnAttack)) buff->OnAttack(event);
  }
}

// Only the attacker's buffs are told, both here and after the damage; the target's are not walked.
void HandleBuffOnSegDamageBefore(const BuffEvent& event) {
  for (BSMBuffBase* buff : LiveWalk(event.attacker, OnSegDamageBefore)) buff->OnSegDamageBefore(event);
}

void HandleBuffOnSegDamageAfter(const BuffEvent& event) {
  for (BSMBuffBase* buff : LiveWalk(event.attacker, OnSegDamageAfter)) buff->OnSegDamageAfter(event);
}

void HandleBuffOnCriticalStrike(LogicCharacter* attacker, LogicCharacter* target) {
  const BuffEvent event{.attacker = attacker, .target = target};
  // Here the attacker's buffs come first, the reverse of HandleBuffOnAttack.
  for (const LogicCharacter* unit : {attacker, target}) {
    for (BSMBuffBase* buff : CopyWalk(unit, OnCriticalStrike)) buff->OnCriticalStrike(event);
  }
}

void HandleBuffOnBeforeTakeCure(int32_t cure, LogicCharacter* unit, const DisPlaySkillExtraData* data) {
  // The event does not name the cured unit. The cure goes in as a plain number and nothing is
  // returned, so the caller's amount stays as it was.
  const BuffEvent event{.data = data, .cure = cure};
  for (BSMBuffBase* buff : CopyWalk(unit, OnBeforeTakeCure)) buff->OnBeforeTakeCure(event);
}

// -- Casts

void HandleBuffOnCastSkill(LogicCharacter* caster, RPGBattleSkill* skill) {
  for (BSMBuffBase* buff : FixedWalk(caster, OnCastSkill)) buff->OnCastSkill(skill);
}

void HandleBuffOnCastSkillAfter(LogicCharacter* caster, RPGBattleSkill* skill) {
  for (BSMBuffBase* buff : FixedWalk(caster, OnCastSkillAfter)) buff->OnCastSkillAfter(skill);
}

void HandleBuffOnTeammateCastSkill(LogicCharacter* caster, RPGBattleSkill* skill) {
  // The buffs told are those of the listed units, but the caster is passed on, so a buff can see
  // whose cast it was.
  for (const LogicCharacter* unit : caster->mLogicBattleManager->GetSelfCampCharacterList(caster, false)) {
    for (BSMBuffBase* buff : CopyWalk(unit, OnTeammateCastSkill)) buff->OnTeammateCastSkill(caster, skill);
  }
}

// -- Deaths and revivals

void HandleBuffOnDead(LogicCharacter* dead) {
  const BuffEvent event{.dead_character = dead};
  for (const LogicCharacter* unit : UnitWalk(*dead->mLogicBattleManager)) {
    for (BSMBuffBase* buff : FixedWalk(unit, OnDead)) buff->OnDead(event);
  }
}

void HandleBuffOnRevive(LogicCharacter* revived) {
  const BuffEvent event{.revive_character = revived};
  for (const LogicCharacter* unit : UnitWalk(*revived->mLogicBattleManager)) {
    for (BSMBuffBase* buff : CopyWalk(unit, OnRevive)) buff->OnRevive(event);
  }
}

void TriggerBuffOnHPChange(LogicCharacter* changed, int32_t change) {
  // Units other than the changed one hear this too, so a buff has to look at change_hp_character
  // to know whose HP moved. The change is passed on as it came, even if it is zero.
  const BuffEvent event{.change_hp_character = changed, .change_hp = change};
  for (const LogicCharacter* unit : UnitWalk(*changed->mLogicBattleManager)) {
    for (BSMBuffBase* buff : CopyWalk(unit, OnHPChange)) buff->OnHPChange(event);
  }
}

void HandleAttackerBuffOnKillEnemy(LogicCharacter* killer, RPGBattleSkill* skill) {
  // The event names the killer and the skill but not the one who was killed.
  const BuffEvent event{.attacker = killer, .skill = skill};
  for (BSMBuffBase* buff : LiveWalk(killer, OnKillEnemy)) buff->OnKillEnemy(event);
}

// -- The rest

void TriggerBuffOnWaveEnd(LogicCharacter* unit) {
  // The event is empty, so a buff learns from it only that the wave is over.
  for (BSMBuffBase* buff : CopyWalk(unit, OnWaveEnd)) buff->OnWaveEnd({});
}

void HandleBuffOnCharacterAttackBegin(LogicCharacter* unit) {
  for (BSMBuffBase* buff : FixedWalk(unit, OnCharacterAttackBegin)) buff->OnCharacterAttackBegin();
}

void HandleBuffOnLinked(LogicCharacter* unit) {
  for (BSMBuffBase* buff : FixedWalk(unit, OnLinked)) buff->OnLinked();
}

void HandleBuffOnLinkBroken(LogicCharacter* unit) {
  for (BSMBuffBase* buff : FixedWalk(unit, OnLinkBroken)) buff->OnLinkBroken();
}

void HandleBuffOnTotemShow(LogicCharacter* unit) {
  for (BSMBuffBase* buff : FixedWalk(unit, OnTotemShow)) buff->OnTotemShow();
}

void HandleBuffOnTotemDisappear(LogicCharacter* unit) {
  for (BSMBuffBase* buff : FixedWalk(unit, OnTotemDisappear)) buff->OnTotemDisappear();
}

void HandleBuffOnAutoBattleChange(bool auto_battle, LogicBattleManager* manager) {
  // The list is a copy, so adding the right side leaves the manager's own list alone. Buffs of the
  // current left wave hear first, then those on the right.
  CharacterList units = manager->m_cur_left_wave_character;
  std::ranges::copy(manager->GetRightCharacters(false, false), std::back_inserter(units));
  for (const LogicCharacter* unit : units) {
    for (BSMBuffBase* buff : FixedWalk(unit, OnAutoBattleChange)) buff->OnAutoBattleChange(auto_battle);
  }
}

}  // namespace BSMBuffUtil
