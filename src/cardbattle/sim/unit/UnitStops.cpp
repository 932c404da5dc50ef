#include <algorithm>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/BattleConst.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// How casts end before their time. Either all of a cast ends, or only the caster's part in it: then what is on its way
// still arrives.

using enum EnumStopSkillType;

// True when the cast was stopped and the unit is free.
bool LogicCharacter::StopCastCurrentSkill(EnumStopSkillType stop_type) {
  RemoveWaitUntil(m_waitToSwitchId);
  if (!IsPlayingSkill()) return false;
  const RPGBattleSkill& skill = *m_displayer->m_skill;
  if ((stop_type == ByMove || stop_type == ByActiveSkill) && IsCannotStopSkill(&skill)) return false;

  const bool is_winding_up = m_cur_skill_stage == EnumSkillStage::ForepartAttack;
  const bool has_target = HasSkillTargetNow();  // called in every case: the query may draw random numbers
  switch (stop_type) {
    case ByMove:
      return StopByMove(skill.is_continous_cast, is_winding_up, has_target);
    case ByInterrupt:
      if (!is_winding_up) return false;
      StopSkill(true);
      break;
    case ByActiveSkill:
      StopSkill(is_winding_up || skill.is_continous_cast);
      break;
    case ByForce:
      StopSkill(m_card->type_id != kScriptedBoss);
      break;
    case ByDizzy:
    case ByDead:
      StopSkill(true);
      for (UnitCue cue : {UnitCue::StopFocusEffect, UnitCue::StopAllTrigger, UnitCue::Idle}) View().Play(this, cue);
      break;
  }
  View().StopCurCharacterMusicSource(this);
  return true;
}

// A blow that still has somebody to hit is wound up first, and a continuous cast goes on to its end. The switch for
// which the cast shall stop waits that long.
bool LogicCharacter::StopByMove(bool is_continuous, bool is_winding_up, bool has_target) {
  const bool has_struck = !is_continuous && !is_winding_up;
  if (has_struck || !has_target) {
    StopSkill(!has_struck);
    return true;
  }
  const auto is_free = [this, is_continuous] {
    return !IsPlayingSkill() || (!is_continuous && m_cur_skill_stage != EnumSkillStage::ForepartAttack);
  };
  m_waitToSwitchId = WaitUntil(is_free, [this] {
    StopSkill(false);
    SwitchToReadyState();
  });
  return false;
}

void LogicCharacter::StopSkill(bool with_effects) {
  const std::shared_ptr<LogicSkillPlayer> cast = m_displayer;
  if (!cast) return;
  if (cast->m_skill->IsActiveSkill()) {
    if (m_in_active_skill_forpart) FinishActiveSkillForepart();
    if (NeedFocus()) View().FadeOutSkillName();
  }
  StopCurMove();
  if (m_displayer != cast) return;  // it waited only for the end of its move
  if (with_effects) {
    cast->Break();
  } else {
    cast->m_is_callback_enable = false;
    cast->StopAttackForepartEndEvent();
    cast->StopMoveAction();
    cast->Resume();  // it may stand still for a focus, and its caster doesn't take it along any more
  }
  m_displayer = nullptr;
  View().Play(this, UnitCue::Idle);
}

bool LogicCharacter::HasSkillTargetNow() {
  if (!IsPlayingSkill()) return false;
  if (m_displayer->m_skill->is_continous_cast) return m_displayer->HasTargetNow();
  return !mLogicBattleManager->GetEnemyCampCharacterList(this, false).empty();
}

bool LogicCharacter::IsCannotStopSkill(const RPGBattleSkill* skill) const {
  return std::ranges::any_of(RPGBattleConfig::GetAttackConfig().cannot_stop_skill_list,
                             [skill](int32_t id) { return std::to_string(id) == skill->skill_id; });
}

// Some skills end with their caster even when it has gone on to the next one.
void LogicCharacter::StopSkillWhenDie() {
  const auto stop = [this](RPGBattleSkill* skill) {
    if (skill && RPGBattleConfig::GetAttackConfig().skillInterruptedByDead.contains(skill->skill_id)) {
      mLogicBattleManager->mSkillPlayerMgr->StopSkill(this, skill);
    }
  };
  stop(m_card->m_normal_attack);
  std::ranges::for_each(m_card->m_skill_list, stop);
  if (!m_card->HasTwin()) return;
  stop(m_card->m_twin_normal_attack);
  std::ranges::for_each(m_card->m_twin_skill_list, stop);
}

void LogicCharacter::Interrupt() {
  if (m_cur_frame - _mLastInterruptedFrame < RPGBattleConst::InterruptCdFrame()) return;
  StopCurMove();
  if (!StopCastCurrentSkill(ByInterrupt)) return;
  _mLastInterruptedFrame = m_cur_frame;
  m_card->round_buff_impact.is_interrupt = true;
  DelayBattle(RPGBattleConst::InterruptStopTime(), [this] { m_card->round_buff_impact.is_interrupt = false; });
  View().Play(this, UnitCue::Interrupted);
}
