/*
 * Decides when a unit changes state and what happens on entry. SwitchState asks
 * CheckCanLeaveAttackState first; a refused switch is parked with its callback, and
 * SwitchToReadyState later carries it out by force. Even with no cast running, an unforced switch
 * from Attack to another state is refused unless m_need_break is set.
 */
#include <algorithm>
#include <utility>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// A unit's state machine. A unit that casts leaves Attack only when its cast lets it: until then the
// switch waits, and a later one replaces it.

using enum EnumCharacterState;

bool LogicCharacter::IsInOutsideBattleState() const {
  switch (m_cur_state) {
    case None:
    case Load:
    case MoveInitPos:
    case MoveAlertPos:
    case Alert:
    case WaveOrBattleEnd:
    case WaveEndIdle:
      return true;
    default:
      return false;
  }
}

void LogicCharacter::SwitchState(EnumCharacterState state, Callback call_back, bool is_force_when_adjust) {
  if (state == WaveEndIdle) m_need_break = true;
  if (!is_force_when_adjust && !CheckCanLeaveAttackState(state)) {
    m_ready_switch_state = state;
    m_ready_switch_callback = std::move(call_back);
    return;
  }
  // After the wave's end these switches are dropped, not parked, and their callback doesn't run.
  if ((state == Adjust || state == Attack) && mLogicBattleManager->m_wave_end) return;

  if (state == WaveOrBattleEnd) {
    View().Play(this, UnitCue::Idle);
  } else if (state == Follow) {
    _mCantFollowFlag = false;
    View().PlayWalkAction(this, EnumWalkActionType::Walk);
  } else if (state == Attack) {
    m_need_break = false;
    OnAttackStateEnter();
  }
  m_cur_state = state;
  m_ready_switch_state = None;
  m_ready_switch_callback = nullptr;
  if (call_back) call_back(this);
}

void LogicCharacter::SwitchToReadyState() {
  if (m_ready_switch_state == None) return;
  // Forced, because the check could park the same switch again.
  SwitchState(m_ready_switch_state, std::exchange(m_ready_switch_callback, nullptr), true);
}

bool LogicCharacter::CheckCanLeaveAttackState(EnumCharacterState state) {
  if (state == Attack || m_cur_state != Attack) return true;
  // The wish to break counts once. IsPlayingSkill decides the result, since StopCastCurrentSkill
  // also returns false when there was no cast to stop.
  if (std::exchange(m_need_break, false)) {
    StopCastCurrentSkill(EnumStopSkillType::ByMove);
    return !IsPlayingSkill();
  }
  if (!HasSkillTargetNow()) StopCastCurrentSkill(EnumStopSkillType::ByMove);
  return false;
}

void LogicCharacter::OnAttackStateEnter() {
  LogicBattleManager& battle = *mLogicBattleManager;
  if (!std::exchange(m_cur_wave_entered_attack_state, true)) {
    Rules().HandleBuffOnCharacterAttackBegin(this);
    if (m_card->is_player && m_card->IsEnergyFull()) {
      const std::vector<int32_t>& floors = RPGBattleConfig::GetGuideConfig().need_send_can_cast_skill_all_floor;
      const bool is_guided = std::ranges::find(floors, battle.m_floor_id) != floors.end();
      if (is_guided && battle.CheckNewhandAllCanCastSkill()) View().PlayGuideAnim();
    }
  }
  battle.BeginFight(this);
  View().Play(this, UnitCue::Idle);
}

void LogicCharacter::FindOrFollowTarget() {
  // Another first skill brings the entry effects forward, before the unit walks. While
  // m_cur_wave_entered_attack_state stays set, the real entry doesn't handle the begin buffs
  // again.
  if (m_card->GetFirstCastSkill()->skill_type != EnumRPGBattleSkillType::NormalAttack) OnAttackStateEnter();
  SwitchState(HasFollowTarget() ? Follow : FindTarget);
}
