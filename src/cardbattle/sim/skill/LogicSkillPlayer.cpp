#include "cardbattle/sim/skill/LogicSkillPlayer.h"

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

using LogicBattleUtil::TimeToFrame;

namespace {

void CallAll(const std::vector<std::function<void()>>& callbacks) {
  for (const auto& callback : std::vector(callbacks)) {
    if (callback) callback();
  }
}

}  // namespace

// -- The clocks

// A cast may end inside any of its own actions: its damage comes back and kills the caster. From then on nothing of it
// may happen any more, or its notifications would reach the caster's next cast.
// A cast that was broken earlier in this frame still fires the action that is due, so two deadly blows of one frame
// both land. Its other clocks stop: the notice of the wind-up's end would reach the caster's next cast.
void LogicSkillPlayer::FrameUpdate() {
  LogicFrameUpdateObject::FrameUpdate();
  UpdateActions();
  if (!m_isDestroyed) UpdateAnimationTime();
  if (!m_isDestroyed) UpdateSpellTime();
}

fp LogicSkillPlayer::TotalAccerate() const {
  return m_skill->affectedByAccelerate ? fp(m_attacker->m_card->TotalAccelerateSkill()) / fp::_10000 : fp::_0;
}

// At most one action in a step. What the clock has run past its moment counts toward the next one.
void LogicSkillPlayer::UpdateActions() {
  const auto& actions = m_skillShow->action_list;
  if (mCurActionIndex >= static_cast<int32_t>(actions.size())) return;
  mCurActionElapseFrame += fp::_1 + TotalAccerate();
  const RPGBattleEffectAction& action = actions[mCurActionIndex];
  const int32_t due = TimeToFrame(action.FixTriggerTime());
  if (mCurActionElapseFrame.AsInt() < due) return;
  ++mCurActionIndex;
  mCurActionElapseFrame -= fp(due);
  DisplayAction(action);
  if (m_isDestroyed || mCurActionIndex < static_cast<int32_t>(actions.size())) return;
  if (action.action_type != EnumRPGBattleEffectActionType::Bullet || !action.bullet) return EffectEnd();
  const fp landing = action.bullet->FixBulletFlyTime() + action.bullet->FixWaitingTimeBeforeDamage();
  mLogicBattleManager->mLogicFrameTimer->DelayFrame(
      TimeToFrame(landing), [this] { EffectEnd(); }, this);
}

void LogicSkillPlayer::UpdateAnimationTime() {
  if (m_animation_end) return;
  mAnimationElapseFrame += fp::_1 + TotalAccerate();
  if (mAnimationElapseFrame.AsInt() >= TimeToFrame(mAnimationTime)) AnimationEnd();
}

void LogicSkillPlayer::UpdateSpellTime() {
  if (mSpellEnd) return;
  mSpellElapseFrame += fp::_1 + TotalAccerate();
  if (mSpellElapseFrame.AsInt() < TimeToFrame(mSpellTime)) return;
  mSpellEnd = true;
  if (!_mExtraData || !_mExtraData->cant_display_skill_action) m_attacker->ForepartAttackEnd();
}

// An action without its payload does nothing and keeps its place in time.
void LogicSkillPlayer::DisplayAction(const RPGBattleEffectAction& action) {
  switch (action.action_type) {
    using enum EnumRPGBattleEffectActionType;
    case Effect:
      if (action.effect) DisplayEffect(action.effect, false);
      break;
    case Bullet:
      if (action.bullet) DisplayBullet(action.bullet);
      break;
    case Damage:
      DisplayDamage(action.effect);  // which need not be seen
      break;
    case Laser:
      if (action.effect) DisplayLaser(action.effect);
      break;
    case Bump:
      if (action.bump) DisplayBump(action.bump);
      break;
    case Move:
      if (action.move) DisplayMove(*action.move);
      break;
    case CanReleaseNextSkill:
      if (m_can_release_next_skill_callback && m_is_callback_enable) m_can_release_next_skill_callback(m_has_bump);
      break;
    case ReleaseSkill:
      if (action.release_skill) DisplayReleaseSkill(*action.release_skill);
      break;
    case Teleport:
      if (action.teleport) DisplayTeleport(action.teleport);
      break;
    case FaceSkillSegmentTarget:
      LookAtSkillSegmentTarget(m_attacker);
      break;
    case None:
      break;
  }
}

// -- The end

void LogicSkillPlayer::BumpEnd() {
  m_bump_end = true;
  SkillEnd();
}

void LogicSkillPlayer::AnimationEnd() {
  m_animation_end = true;
  SkillEnd();
}

void LogicSkillPlayer::EffectEnd() {
  m_effect_end = true;
  SkillEnd();
}

void LogicSkillPlayer::SkillEnd() {
  if (m_isDestroyed || !m_animation_end || !m_effect_end || (m_has_bump && !m_bump_end)) return;
  if (!m_is_callback_enable) {
    mLogicBattleManager->mSkillPlayerMgr->EndLater(Id, &LogicSkillPlayer::Leave);
  } else if (m_end_callback) {
    m_end_callback(m_has_bump);
  }
  InvokeEndCallback();
}

void LogicSkillPlayer::InvokeEndCallback() {
  CallAll(m_end_callback_list);
  // The caster may be casting the same skill again, and buffs look for that cast there.
  if (m_skill->m_temp_skill_player.lock().get() == this) m_skill->m_temp_skill_player.reset();
}

void LogicSkillPlayer::StopMoveAction() {
  m_stop_move_action = true;
  BumpEnd();
}

void LogicSkillPlayer::Break() {
  const auto self = Self();  // the manager may be the last to hold it
  CallAll(m_break_callback_list);
  if (m_attacker->m_card->is_teleporting) {
    m_attacker->m_card->is_teleporting = m_hidesCaster = false;
    mLogicBattleManager->View().Play(m_attacker, UnitCue::TeleportBreak);
  }
  Destroy();
  InvokeEndCallback();
}

void LogicSkillPlayer::Destroy() {
  ClearSkillSegmentTarget();
  Leave();
}

void LogicSkillPlayer::Leave() {
  const auto self = Self();
  mLogicBattleManager->mLogicFrameTimer->RemoveObjectAllDelayFrame(this);
  EndFrameUpdate();
  // An arrival that was still to come does not any more.
  if (std::exchange(m_hidesCaster, false)) mLogicBattleManager->View().Play(m_attacker, UnitCue::TeleportBreak);
  m_isDestroyed = true;
  m_is_callback_enable = false;
  m_skill_segment_targets_dict.Clear();
  m_skill_segment_one_targets_dict->Clear();
  m_previousPositions.clear();
  for (const auto& object : std::exchange(m_frame_update_obj_list, {})) object->EndFrameUpdate();
  if (mSpellEnd) {
    mLogicBattleManager->AnyView().DestroyEffectsWhichNeedToDelete(this);
  } else {
    mLogicBattleManager->AnyView().DestroyAllEffects(this);
  }
  if (DestroyCallback) DestroyCallback(Id);
}

void LogicSkillPlayer::Pause() {
  LogicFrameUpdateObject::Pause();
  for (const auto& object : m_frame_update_obj_list) object->Pause();
}

void LogicSkillPlayer::Resume() {
  LogicFrameUpdateObject::Resume();
  for (const auto& object : m_frame_update_obj_list) object->Resume();
}
