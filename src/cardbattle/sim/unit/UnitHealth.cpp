/*
 * Applies cures, harm and energy changes to a unit. AddHP and DecreaseHP meet in ChangeHP, which
 * clamps the amount, lets buffs and special battles react, counts it and, at zero HP, goes on
 * through FallTo to Die. Lost HP also turns into energy, which passes through ChangeEnergy like
 * every other gain or loss here. The steps of ChangeHP share the card's current HP, and several of
 * them may rewrite it, so their order matters.
 */
#include <algorithm>
#include <utility>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// HP and energy. The caller decides the amount; here it is clamped and announced.

namespace {

// The floating texts don't distinguish magic from other damage.
EnumRPGBattleHudType ShownAs(EnumRPGBattleHudType hudType) {
  switch (hudType) {
    case EnumRPGBattleHudType::MagicDamage:
      return EnumRPGBattleHudType::PhysicalDamage;
    case EnumRPGBattleHudType::MagicCritical:
      return EnumRPGBattleHudType::PhysicalCritical;
    default:
      return hudType;
  }
}

}  // namespace

// -- HP

void LogicCharacter::AddHP(int32_t hp, LogicCharacter* attacker, bool force) {
  // With force the cure also reaches a unit that is dead or can't be selected. It stays dead all
  // the same, since only ActualRevive clears that.
  ChangeHP(m_card->GetFinalAddHp(hp), EnumRPGBattleHudType::Cure, attacker, force);
}

// Takes the harm as a positive number and returns the signed change: 300 harm to a unit with 200
// HP and a MinHp of 0 gives -200. The attacker must not be null.
int32_t LogicCharacter::DecreaseHP(int32_t hp, LogicCharacter* attacker, EnumRPGBattleHudType hudType) {
  const int32_t change = ChangeHP(-hp, hudType, attacker, false);
  // The index is used up here, so a later hit doesn't count for the same skill unless it is set
  // again.
  attacker->m_card->AddAttackTotalDamage(-change, std::exchange(m_card->m_damage_skill_idx, -1));
  if (m_card->is_dead || !IsPlayingSkill()) return change;

  // A heavy blow can interrupt a cast. Only such a blow draws a random number.
  const RPGBattleSkill& skill = *m_displayer->m_skill;
  const bool is_normal_attack = skill.skill_type == EnumRPGBattleSkillType::NormalAttack;
  const int32_t percent = is_normal_attack ? m_card->interrupt_damage_hp_percent : skill.interrupt_damage_hp_percent;
  const int32_t chance = is_normal_attack ? m_card->interrupt_chance : skill.interrupt_chance;
  // The harm is measured against the maximum HP: 150 of 1000 is 0.15 and passes a threshold of 10
  // percent, while 50 fails it and leaves the random sequence untouched.
  if (fp(-change) / fp(m_card->MaxHp()) >= fp(percent) / fp::_100 &&
      mLogicBattleManager->m_random_generator.RandRangeInt(0, 100) <= chance) {
    Interrupt();
  }
  return change;
}

int32_t LogicCharacter::ChangeHP(int32_t hp, EnumRPGBattleHudType hudType, LogicCharacter* attacker, bool force) {
  hudType = ShownAs(hudType);
  if (m_card->is_dead && !force) {
    // A blow to a dead unit is still shown, but changes and counts nothing.
    if (hp < 0) View().ChangeHP(this, hp, hudType, 0, EnumShieldType::None);
    return 0;
  }
  if (m_card->round_buff_impact.m_forbid_selected && !force) return 0;

  int32_t& current = m_card->m_real_cur_hp;
  const int32_t before = current;
  // For example 2,000,000,000 + 500,000,000 doesn't fit into 32 bits. The sum is cut to
  // 2,147,483,647 and then to the maximum HP.
  const auto wanted = std::clamp<int64_t>(int64_t{before} + hp, INT32_MIN, INT32_MAX);  // strong units come near that
  // A MinHp of 1 keeps the unit standing: 300 HP less 500 leaves 1, a change of -299.
  current = std::min(m_card->m_real_max_hp, std::max(m_card->MinHp(), static_cast<int32_t>(wanted)));
  const int32_t change = current - before;
  // The change is settled by now. What the buffs and the next steps do to the current HP decides
  // about death, but not about statistics, energy or the result.
  Rules().TriggerBuffOnHPChange(this, change);
  HoldScriptedBoss();
  if (change < 0 && IsAllianceHuntEnemy()) current = m_card->m_real_max_hp;  // only the harm counts there
  CountChange(change, attacker);
  // A forced change can reach a unit that is already dead, and it must not die twice.
  if (current < 1 && !m_card->is_dead) FallTo(attacker);
  // A unit that is dead after the blow gets nothing, as ChangeEnergy turns it away.
  if (change < 0) AddEnergyForDamage(-change);
  View().ChangeHP(this, hp, hudType, change, EnumShieldType::None);
  return change;
}

// The scripted boss is not killed. When it is nearly down it halts everybody and plays its last skill, and with the end
// of that the battle is won.
void LogicCharacter::HoldScriptedBoss() {
  constexpr int32_t kLastSkillSeconds = 6;
  if (m_card->type_id != kScriptedBoss || m_card->is_player) return;
  if (fp(m_card->m_real_cur_hp) / fp(m_card->m_real_max_hp) * fp::_100 >= fp::_5) return;
  // Done at each blow, not only the first, and before ChangeHP looks for a death. Of 100,000 HP,
  // anything under 5,000 goes back to 5,000.
  m_card->m_real_cur_hp = m_card->m_real_max_hp / 20;
  if (!std::exchange(just_one_shot, false)) return;

  LogicBattleManager& battle = *mLogicBattleManager;
  battle.StopAllCharacter();
  battle.ForceStopCurrentSkill();
  battle.NeedToStop = true;
  RPGBattleSkill* last_skill = GetSkillByTypeAndIndex(false, 2);
  CastPassiveSkill(last_skill, last_skill);
  // The win comes by the battle's frames after this fixed time, whether or not the cast has ended.
  DelayBattle(LogicBattleUtil::TimeToFrame(fp(kLastSkillSeconds)),
              [&battle] { battle.BattleEnd(true, EnumRPGBattleResult::Win, true); });
}

void LogicCharacter::CountChange(int32_t change, LogicCharacter* attacker) {
  if (change > 0) mLogicBattleManager->m_statistics.AddCure(attacker, change);
  if (change >= 0) return;
  mLogicBattleManager->m_statistics.StatusAddDamage(attacker, this, -change);
  const bool is_hunt = mLogicBattleManager->m_battle_type == EnumRPGBattleType::AllianceHunt;
  if (is_hunt && attacker->m_card->is_player) View().UpdateAllianceHuntHarm();
}

void LogicCharacter::FallTo(LogicCharacter* attacker) {
  // The player's units don't die in on-hook battles, so the attacker gets no kill either.
  if (mLogicBattleManager->IsOnHookBattle() && m_card->is_player) {
    m_card->m_real_cur_hp = 1;
    return;
  }
  const std::shared_ptr<LogicSkillPlayer> cast = attacker->m_displayer;  // the last death of a wave can end it
  Die(attacker);
  // These two need a cast that was running at the blow, and a unit that brings itself down doesn't
  // set them off. The trigger after them comes in any case.
  if (cast && attacker != this) {
    Rules().TriggerSkillPassivePartEffect(attacker, cast->m_skill, BSMEffectTriggerCondition::KillEnemy);
    Rules().HandleAttackerBuffOnKillEnemy(attacker, cast->m_skill);
  }
  Rules().TriggerPassiveSkillEffect(attacker, BSMEffectTriggerCondition::SelfKillEnemy, BSMEffectDurationType::All,
                                    false);
}

bool LogicCharacter::IsAllianceHuntEnemy() const {
  return mLogicBattleManager->m_battle_type == EnumRPGBattleType::AllianceHunt && !m_card->is_player;
}

// -- Energy

// Each step rounds, so their order counts.
void LogicCharacter::AddEnergyForDamage(int32_t damage) {
  const fp percent = fp(damage) / fp(m_card->m_real_max_hp) * fp::_100;
  const fp base((percent * fp(m_card->m_loss_hp_add_energy)).AsInt());
  const fp raised =
      mLogicBattleManager->GetEnergyRecoveryAddition() * (m_card->round_buff_impact.m_loss_hp_add_energy_rate * base);
  AddEnergy((m_card->mInjuryRecoveryEnergyAddition * raised).AsInt(), false, EnumEnergyChangeType::General, false);
}

void LogicCharacter::AddEnergy(int32_t energy, bool is_show_hud, EnumEnergyChangeType change_type,
                               bool ignoreAddition) {
  ChangeEnergy(ignoreAddition ? energy : m_card->GetFinalAddEnergy(energy), is_show_hud, change_type);
}

void LogicCharacter::DecreaseEnergy(int32_t energy, bool is_show_hud, EnumEnergyChangeType change_type) {
  // A loss is taken as given, without the card's additions that a gain may get.
  ChangeEnergy(-energy, is_show_hud, change_type);
}

void LogicCharacter::ChangeEnergy(int32_t energy, bool is_show_hud, EnumEnergyChangeType change_type) {
  if (!m_card->EnergyChangeable() || m_card->is_dead || m_card->round_buff_impact.m_forbid_selected) return;
  const int32_t last = m_card->m_cur_energy;
  // At 900 of 1000, a gain of 200 stops at 1000. The view still gets the 200, along with the old
  // value.
  m_card->m_cur_energy = std::min(m_card->m_max_energy, std::max(0, last + energy));
  View().ChangeEnergy(this, energy, last, is_show_hud, change_type);
}

// -- The flash of a unit that an ultimate hits

void LogicCharacter::ShineSelf() {
  // Several hits during one flash show it only once.
  if (!need_to_light || !mLogicBattleManager->m_time.HasFocusCharacter()) return;
  need_to_light = false;  // until the flash has faded
  View().Play(this, UnitCue::ShowLight);
}

void LogicCharacter::NormalSelf(bool battle_end) {
  // While somebody has the focus the light stays on, unless the battle ends.
  if (battle_end || !mLogicBattleManager->m_time.HasFocusCharacter()) View().Play(this, UnitCue::ShowNormal);
}
