/*
 * Picks the enemy that a unit fights and moves the unit step by step, either toward that enemy or
 * to a spot beside a friend. UpdateTargetAndFreshDir stores m_cur_target, which the range checks
 * and FindTargetStep read; IsFollowTargetInRange refreshes mFollowTargetPos, which FollowStep then
 * walks to. Both step methods switch to Attack once in range. To get out of Attack again,
 * m_need_break must be set before SwitchState, or the switch is only parked.
 */
#include <algorithm>
#include <utility>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/core/ShapeUtil.h"
#include "cardbattle/sim/unit/LogicCharacter.h"
#include "cardbattle/sim/unit/ReversedCamp.h"

// Whom a unit fights, and how it walks to that target, or to the friend that a buff makes it follow.

// -- The target

void LogicCharacter::UpdateTargetAndFreshDir(bool goToTarget) {
  m_cur_target = ChooseTarget();
  if (IsPlayingSkill() || !goToTarget || !m_cur_target) return;

  if (!m_card->round_buff_impact.is_exile) Face(m_cur_target->GetPosition());
  const bool is_held = m_card->Controlled() || m_card->round_buff_impact.m_cant_move;
  if (m_cur_state != EnumCharacterState::Attack || IsHaveTargetInRange() || is_held) return;
  m_need_break = true;
  SwitchState(EnumCharacterState::FindTarget);
  if (!m_need_stop) View().PlayWalkAction(this, EnumWalkActionType::Walk);
}

LogicCharacter* LogicCharacter::ChooseTarget() {
  if (mLogicBattleManager->m_wave_end) return nullptr;
  const ReversedCamp reversed(m_card);
  // The first selectable enemy in the list's order wins. When all are barred, there is no target
  // although enemies live.
  const CharacterList enemies = mLogicBattleManager->GetAliveEnemiesWithPriority(this, true);
  const auto target = std::ranges::find_if(enemies, [](const LogicCharacter* enemy) {
    const BSMBuffImpact& impact = enemy->m_card->round_buff_impact;
    return !impact.m_forbid_selected && !impact.m_forbid_single_attack;
  });
  return target == enemies.end() ? nullptr : *target;
}

bool LogicCharacter::IsHaveTargetInRange() const {
  return IsTargetInRange(m_card->MoveAttackRangeZ());
}

// No target counts as out of range. The depth limit is a parameter because FindTargetStep tests a
// second one.
bool LogicCharacter::IsTargetInRange(fp range_z) const {
  return m_cur_target &&
         ShapeUtil::CheckInRange(m_card->m_normal_attack->range_type, GetPosition(), m_cur_target->GetPosition(),
                                 m_card->MoveAttackRangeX(), range_z, m_cur_target_dir, *mLogicBattleManager);
}

bool LogicCharacter::CheckSkillMustWalkToNormalAttackRange(const RPGBattleSkill* skill) const {
  return !skill->mustWalkToNormalAttackRange || IsHaveTargetInRange();
}

void LogicCharacter::FindTargetStep() {
  if (mLogicBattleManager->m_in_guide) return View().Play(this, UnitCue::Idle);
  if (!m_card->Moveable()) return SwitchState(EnumCharacterState::Attack);
  if (!HasEnemies()) return SwitchState(EnumCharacterState::WaveOrBattleEnd);
  // The target can be null although HasEnemies is true, since ChooseTarget skips enemies that
  // can't be selected.
  if (!m_cur_target || IsHaveTargetInRange()) return SwitchState(EnumCharacterState::Attack);

  // Within this other depth range the unit stands still but stays in FindTarget, so the next call
  // checks everything again.
  if (IsTargetInRange(m_card->m_attack_range_y)) return;
  const Vector3Fix place = StepToward(m_cur_target->GetPosition());
  View().Rotate(this, place - GetPosition());
  SetPosition(place);
  // Spread looks for room around this position, so it has to keep up with the steps.
  m_pos_dic[EnumCharacterState::Adjust] = place;
}

bool LogicCharacter::HasEnemies() {
  const ReversedCamp reversed(m_card);
  return !mLogicBattleManager->GetAliveEnemiesSortByDis(this).empty();
}

Vector3Fix LogicCharacter::StepToward(const Vector3Fix& place) const {
  const Vector3Fix direction = (place - GetPosition()).normalized();
  return GetPosition() + direction * LogicBattleUtil::FrameToTime(1) * m_card->TotalMoveSpeedX();
}

// -- The friend to follow

// Of two who follow each other the stronger one leads. Otherwise they would run away together, for ever.
bool LogicCharacter::HasFollowTarget() const {
  // The lower id wins when the force is equal: with 500 each, ids 3 and 7 give (500, -3) and (500,
  // -7), so 7 is weaker and follows, while 3 gets false and leads.
  const auto strength = [](const LogicCharacter* unit) { return std::pair(unit->m_card->m_force, -unit->m_card->id); };
  const LogicCharacter* followed = GetFollowTarget();
  return followed && (followed->GetFollowTarget() != this || strength(this) < strength(followed));
}

void LogicCharacter::FollowStep() {
  // Must come first, as the range test below dereferences the friend.
  if (!HasFollowTarget()) return SwitchState(EnumCharacterState::FindTarget);
  if (IsFollowTargetInRange()) return SwitchState(EnumCharacterState::Attack);
  if (m_card->Controlled()) {
    // Remembers the hold, so that the walk animation starts again once on release and not at every
    // step.
    _mCantFollowFlag = true;
    return;
  }
  if (std::exchange(_mCantFollowFlag, false)) View().PlayWalkAction(this, EnumWalkActionType::Walk);
  SetPosition(StepToward(mFollowTargetPos));
}

// A unit that fights lets its friend go for a while before it sets out after it.
void LogicCharacter::JudgeAttackToFollow() {
  if (m_cur_state != EnumCharacterState::Attack || IsPlayingSkill() || IsFollowTargetInRange()) {
    CancelDelay(m_delay_follow_timer_id);
  } else if (m_delay_follow_timer_id == -1) {
    m_delay_follow_timer_id = DelayOwn(RPGBattleConfig::GetMapConfig().follow_delay, [this] {
      m_delay_follow_timer_id = -1;
      m_need_break = true;
      SwitchState(EnumCharacterState::Follow);
    });
  }
}

void LogicCharacter::UpdateFollowFaceDir() {
  if (m_cur_state == EnumCharacterState::Follow) {
    Face(mFollowTargetPos);
  } else if (m_cur_state == EnumCharacterState::Attack && !IsPlayingSkill()) {
    SetFaceDir(GetFollowTarget()->m_cur_target_dir);
  }
}

bool LogicCharacter::IsFollowTargetInRange() {
  UpdateFollowTargetPosition();
  return RPGBattleMapUtil::GetDistanceX(GetPosition(), mFollowTargetPos, *mLogicBattleManager) <= fp::_0_10 &&
         RPGBattleMapUtil::GetDistanceZ(GetPosition(), mFollowTargetPos, *mLogicBattleManager) <= fp::_0_10;
}

void LogicCharacter::UpdateFollowTargetPosition() {
  const RPGBattleMapData& settings = RPGBattleConfig::GetMapConfig();
  const Vector3Fix friend_place = GetFollowTarget()->GetPosition();
  const fp side = m_card->round_buff_impact.followAtRight ? fp::_1 : fp::minus_one;
  // The spot lies on the unit's own side in depth: a friend at z 4, the unit at 6, follow_range_y
  // 0.5 and a unit width of 1 give 4.5. At equal z the sign is negative.
  const fp depth_side = friend_place.z < GetPosition().z ? fp::_1 : fp::minus_one;
  mFollowTargetPos =
      friend_place + Vector3Fix(mLogicBattleManager->GetUnitLength() * (side * settings.follow_range_x), fp::_0,
                                depth_side * settings.follow_range_y * mLogicBattleManager->GetUnitWidth());
}
