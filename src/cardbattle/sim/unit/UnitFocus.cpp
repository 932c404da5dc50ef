/*
 * Carries an ultimate from its wind-up to the point where the next one is allowed. TakeFocus
 * starts it, ForepartAttackEnd or the time-out leads to FinishActiveSkillForepart, and
 * GiveFocusBack and ShrinkBack follow by timer. CheckCanCastActiveSkill reads the two flags that
 * ShrinkBack clears last, so a lost timer would keep the unit from its ultimate.
 */
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/LogicCharacter.h"
#include "engine/device/Log.h"

// The wind-up of a cast, and the focus of an ultimate: everybody else stands still for that long. Then the focus goes
// back, the unit's view shrinks back, and only after that the next ultimate may come.
//
// The focus is timed by the battle's frames, since the unit itself may stand still; the rest by the unit's own.

bool LogicCharacter::NeedFocus() const {
  return !mLogicBattleManager->IsOnHookBattle() && (!mLogicBattleManager->m_is_pve || m_card->is_player);
}

void LogicCharacter::TakeFocus(const RPGBattleSkill* skill) {
  m_in_focus = true;
  mLogicBattleManager->m_time.UpdateTimeScale(true);
  Resume();
  mLogicBattleManager->m_time.PauseCharacterDisplayerNotInFocus();
  CancelDelay(m_focus_time_out_timer_id);
  // If the focus is still held by then, the wind-up is finished without waiting for
  // ForepartAttackEnd.
  m_focus_time_out_timer_id =
      DelayBattle(LogicBattleUtil::TimeToFrame(RPGBattleConfig::GetAttackConfig().focus_time_out), [this] {
        m_focus_time_out_timer_id = -1;
        FinishActiveSkillForepart();
      });
  View().FocusBegin(this, skill);
}

void LogicCharacter::ForepartAttackEnd() {
  if (!IsPlayingSkill()) return Engine::Log::Error("---------------->>>前摇结束.但是技能已被销毁!!!");
  const RPGBattleSkill* skill = m_displayer->m_skill;
  AddEnergy(EnergyOfCast(*skill), false, EnumEnergyChangeType::General, false);
  // From here on MayBreakOffCast no longer holds back a unit on auto battle because of its
  // wind-up.
  m_cur_skill_stage = EnumSkillStage::AfterpartAttack;
  if (skill->IsActiveSkill()) FinishActiveSkillForepart();
  View().DisplayForepartAttackEnd(this, skill);
}

// Listed skills count from 1: index 3 is the entry at 2 of the skill list. Other indices give no
// energy.
int32_t LogicCharacter::EnergyOfCast(const RPGBattleSkill& skill) const {
  switch (skill.skill_index) {
    case 0:
      return m_card->FinalAttackAddEnergy();
    case 1:
      return m_card->FinalSkill1AddEnergy();
    case 2:
      return m_card->FinalSkill2AddEnergy();
    case 3:
      return m_card->FinalSkill3AddEnergy();
    case 4:
      return m_card->FinalSkill4AddEnergy();
    default:
      return 0;
  }
}

void LogicCharacter::FinishActiveSkillForepart() {
  // The end of the wind-up and the time-out can both come here, so pending steps are dropped and
  // begin anew instead of running twice.
  CancelDelay(m_delay_end_focus_timer_id);
  CancelDelay(m_scale_back_timer_id);
  m_finishing_active_skill_forepart = true;
  if (!m_in_focus) return ShrinkBack(false);
  const fp delay = RPGBattleConfig::GetAttackConfig().other_hero_resume_delay;
  m_delay_end_focus_timer_id = DelayBattle(LogicBattleUtil::TimeToFrame(delay), [this] { GiveFocusBack(); });
}

void LogicCharacter::GiveFocusBack() {
  m_delay_end_focus_timer_id = -1;
  m_in_focus = false;
  mLogicBattleManager->m_time.UpdateTimeScale(true);
  mLogicBattleManager->m_time.ReleaseFocus();
  // The unit has paused itself if its cast ended during the focus, see CastActiveSkill.
  Resume();
  // Left running, it would finish the wind-up a second time.
  CancelDelay(m_focus_time_out_timer_id);
  View().Play(this, UnitCue::FocusEnd);
  ShrinkBack(true);
}

void LogicCharacter::ShrinkBack(bool had_focus) {
  const auto finish = [this] {
    m_scale_back_timer_id = -1;
    m_in_active_skill_forpart = m_finishing_active_skill_forepart = false;
  };
  if (!had_focus) {
    m_scale_back_timer_id = DelayOwn(RPGBattleConfig::GetAttackConfig().pvp_hero_scale_small_delay, finish);
    return;
  }
  // Both delays use the same id in turn, so one cancel catches whichever is pending.
  m_scale_back_timer_id = DelayOwn(RPGBattleConfig::GetAttackConfig().hero_scale_small_delay, [this, finish] {
    m_scale_back_timer_id = DelayOwn(RPGBattleConfig::GetAttackConfig().hud_fade_in_delay, finish);
  });
}
