#include <algorithm>
#include <tuple>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/data/BattleConst.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// Which skill a unit casts by itself, and when.

bool LogicCharacter::IsAutoBattle() const {
  const LogicBattleManager& battle = *mLogicBattleManager;
  return (!m_card->is_player && !battle.mIsPvpTest) || battle.m_is_auto_battle || m_card->is_auto_battle;
}

// Dead, or with nobody left to fight for the moment. The effects that come before a cast can bring that about.
bool LogicCharacter::IsFightOver() const {
  return m_card->is_dead || mLogicBattleManager->m_wave_end || mLogicBattleManager->m_battle_end;
}

void LogicCharacter::EnterAttackToCast() {
  if (m_cur_state == EnumCharacterState::Attack) return;
  StopCurMove();
  SwitchState(EnumCharacterState::Attack);
}

// -- The ultimate

bool LogicCharacter::CheckCastActiveSkill(int32_t battle_frame) {
  if (!IsUltimateReady()) return false;
  // It may free the unit from control, and has acted also when the cast then fails.
  const bool has_acted = m_before_ultimate_frame != battle_frame &&
                         Rules().TriggerSkillPassivePartEffect(this, m_card->m_skill_list.front(),
                                                               BSMEffectTriggerCondition::BeforeSkillUsed);
  if (has_acted) m_before_ultimate_frame = battle_frame;
  if (IsFightOver() || m_card->Controlled() || !MayBreakOffCast()) return has_acted;
  EnterAttackToCast();
  CastActiveSkill();
  return true;
}

bool LogicCharacter::CanCastUltimate() const {
  return IsUltimateReady() && MayBreakOffCast() &&
         (!m_card->Controlled() || Rules().FreesBeforeCast(this, m_card->m_skill_list.front()));
}

bool LogicCharacter::IsUltimateReady() const {
  return m_card->IsEnergyFull() && !IsFightOver() && CheckCanCastActiveSkill() &&
         m_card->m_skill_list.front()->is_real_active_skill;
}

bool LogicCharacter::MayBreakOffCast() const {
  if (!IsPlayingSkill()) return true;
  // The player may cut short what the unit by itself would first wind up.
  const bool is_winding_up = m_cur_skill_stage == EnumSkillStage::ForepartAttack;
  return !IsCannotStopSkill(m_displayer->m_skill) && !(IsAutoBattle() && is_winding_up);
}

bool LogicCharacter::CheckCanCastActiveSkill() const {
  if (m_card->m_skill_list.empty() || mLogicBattleManager->m_wave_end) return false;
  if (IsPlayingSkill() && m_displayer->m_skill->IsActiveSkill()) return false;
  const bool is_in_fight = m_cur_state > EnumCharacterState::AttackPoint || mLogicBattleManager->m_special_can_cast;
  return is_in_fight && !m_card->round_buff_impact.disable_ultimate_skill &&
         m_card->m_skill_list.front()->CanUseNow() && !m_finishing_active_skill_forepart &&
         !m_in_active_skill_forpart && CheckSkillMustWalkToNormalAttackRange(GetSkillByTypeAndIndex(false, 0));
}

// -- The others

void LogicCharacter::UpdateAllSkillCD() {
  for (RPGBattleSkill* skill : m_all_passive_skill_list) {
    if (skill->m_start_cd) ++skill->m_cur_cd_elpase_time;
  }
  std::vector<RPGBattleSkill*> ready = FindReadySkills();
  for (RPGBattleSkill* skill : ready) skill->skill_cd = m_card->GetSkillCD(skill);
  // The one that has waited longest comes first.
  std::ranges::stable_sort(ready, std::greater(), [](const RPGBattleSkill* skill) {
    return std::tuple(skill->m_cur_cd_elpase_time - skill->skill_cd, skill->skill_index);
  });

  if (m_card->round_buff_impact.is_charmed_mute >= 1 &&
      mLogicBattleManager->GetSelfCampCharacterList(this, false).size() == 1) {
    return View().Play(this, UnitCue::Idle);  // there is nobody whom it could take for an enemy
  }
  if (!m_cur_wave_first_attack && (m_card->IsCrystal() || !ready.empty())) BeginSkillInitCD();
  if (ready.empty() || IsFightOver()) return;

  EnterAttackToCast();
  // The skill of the present form is cast, the cooldown is that of the listed one.
  RPGBattleSkill* skill = ready.front();
  const bool is_normal_attack = skill->skill_type == EnumRPGBattleSkillType::NormalAttack;
  CastPassiveSkill(GetSkillByTypeAndIndex(is_normal_attack, skill->skill_index - 1), skill);
}

// What comes before a cast acts for each ready skill, also for those that are not cast then. It may free the unit from
// control or put it under control.
std::vector<RPGBattleSkill*> LogicCharacter::FindReadySkills() {
  std::vector<RPGBattleSkill*> ready;
  for (RPGBattleSkill* skill : m_all_passive_skill_list) {
    const bool has_cooled_down = skill->m_start_cd && skill->m_cur_cd_elpase_time >= m_card->GetSkillCD(skill);
    if (!has_cooled_down || IsPlayingSkill() || !CheckCanCastPassiveSkill(skill)) continue;
    const bool was_controlled = m_card->Controlled();
    Rules().TriggerSkillPassivePartEffect(this, skill, BSMEffectTriggerCondition::BeforeSkillUsed);
    if (m_card->Controlled()) continue;
    ready.push_back(skill);
    if (was_controlled) break;
  }
  return ready;
}

bool LogicCharacter::CheckCanCastPassiveSkill(const RPGBattleSkill* skill) {
  if (mLogicBattleManager->m_wave_end || mLogicBattleManager->m_battle_end || !skill->CanUseNow()) return false;
  if (HasFollowTarget() && m_cur_state != EnumCharacterState::Attack) return false;
  return CheckSkillMustWalkToNormalAttackRange(skill);
}

// -- Cooldowns

// The skill that is cast first has its own beginning, which the battle gives to everybody at once.
void LogicCharacter::BeginSkillInitCD() {
  m_cur_wave_first_attack = true;
  for (RPGBattleSkill* skill : m_all_passive_skill_list) {
    if (skill == m_card->GetFirstCastSkill()) continue;
    skill->m_cur_cd = skill->FinalInitCD();
    skill->m_start_cd = true;
  }
}

void LogicCharacter::ResetSkillCD() {
  for (RPGBattleSkill* skill : m_all_passive_skill_list) skill->m_cur_cd_elpase_time = 0;
}

void LogicCharacter::ResetCurWaveFirstAttackFlag() {
  m_cur_wave_first_attack = false;
  for (RPGBattleSkill* skill : m_all_passive_skill_list) {
    skill->m_cur_wave_has_casted = false;
    skill->m_start_cd = false;
    skill->m_cur_cd_elpase_time = 0;
  }
}

int32_t LogicCharacter::GetHardStraightTime() const {
  if (!m_last_cast_complete_skill) return 0;
  const fp seconds = RPGBattleConst::HardStraightTime(m_last_cast_complete_skill->IsNormalAttack());
  const int32_t speed = 10000 + m_card->TotalAccelerateSkill();
  return speed < 1 ? INT32_MAX : LogicBattleUtil::TimeToFrame(seconds) * 10000 / speed;
}
