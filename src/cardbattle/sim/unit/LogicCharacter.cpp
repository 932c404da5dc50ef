/*
 * Sets a unit up from its card, runs its frame and answers where it stands and faces. FrameUpdate
 * settles the dead first, then handles target and facing, the ultimate and the cooldowns, and last
 * takes the step of the current state. Pausing, resuming, starting and ending are passed on to the
 * mover, so Init must have made it before.
 */
#include "cardbattle/sim/unit/LogicCharacter.h"

#include <algorithm>
#include <functional>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"

// -- Construction

LogicCharacter::LogicCharacter(LogicBattleManager* manager) : LogicFrameUpdateObject(manager) {
  using enum EnumCharacterState;
  m_pos_dic = {{MoveInitPos, {}}, {MoveAlertPos, {}}, {Alert, {}}, {MoveAttackPoint, {}}, {Attack, {}}, {Adjust, {}}};
  m_random_pos_dic = {{Alert, {}}};
}

void LogicCharacter::SetCard(RPGBattleCard* card) {
  m_card = card;
  mName = "card_" + std::to_string(card->type_id) + ". is_player: " + (card->is_player ? "1" : "0");
  m_all_passive_skill_list.clear();
  for (RPGBattleSkill* skill : card->m_skill_list) {
    if (skill->UnLock() && skill->m_have_cd) m_all_passive_skill_list.push_back(skill);
  }
  m_all_passive_skill_list.push_back(card->m_normal_attack);
  // Highest skill_index first, so indices 1, 3 and 2 become 3, 2, 1. The sort is stable: skills
  // with equal indices keep the card's order, and the normal attack, added last, stays behind
  // them.
  std::ranges::stable_sort(m_all_passive_skill_list, std::greater(), &RPGBattleSkill::skill_index);
}

void LogicCharacter::Init() {
  m_need_break = false;
  m_move_obj = std::make_shared<LogicMoveObject>(Vector3Fix::zero, mLogicBattleManager);
  m_move_obj->name = mName;
  m_move_obj->m_logic_character = this;
  if (m_card->IsCrystal()) m_card->m_normal_attack->m_muted_num = 1;
}

void LogicCharacter::InitTargetDirection(bool is_player) {
  m_cur_target_dir = is_player ? EnumTarget::TargetRight : EnumTarget::TargetLeft;
}

// Needs the mover from Init. The copy is taken first, because the next line moves the argument
// away.
void LogicCharacter::SetShowCharacter(Shown view) {
  m_show_character = view;
  m_move_obj->mEntity = std::move(view);
}

BattleView& LogicCharacter::View() const {
  return mLogicBattleManager->View();
}

BattleRules& LogicCharacter::Rules() const {
  return mLogicBattleManager->Rules();
}

// -- Frames

void LogicCharacter::FrameUpdate() {
  LogicFrameUpdateObject::FrameUpdate();
  // A dead unit is laid to rest only when it isn't reviving and its last buff is gone. Until then
  // it gets the base update and nothing more.
  if (m_card->is_dead && !Reviving() && m_card->buff_list.empty()) return mLogicBattleManager->LayToRest(this);
  if (m_card->is_dead || Reviving() || m_card->IsSpecialObject() || !IsOnField()) return;

  if (HasFollowTarget()) {
    UpdateTargetAndFreshDir(false);
    JudgeAttackToFollow();
    UpdateFollowFaceDir();
  } else {
    CancelDelay(m_delay_follow_timer_id);
    UpdateTargetAndFreshDir(true);
  }
  if (IsAutoBattle()) CheckCastActiveSkill(mLogicBattleManager->CurrentFrame());
  if (!View().IsTest() && !m_need_stop) UpdateAllSkillCD();

  // The state is read only now, because the targeting and casting above may have switched it in
  // this same frame.
  if (m_cur_state == EnumCharacterState::Follow) {
    FollowStep();
  } else if (m_cur_state == EnumCharacterState::FindTarget) {
    FindTargetStep();
  }
}

// The units of waves to come stand by, and so does what is left of an ended one.
bool LogicCharacter::IsOnField() const {
  const CharacterList& side = mLogicBattleManager->GetAwake(m_card->is_player);
  return std::ranges::find(side, this) != side.end();
}

void LogicCharacter::Pause() {
  LogicFrameUpdateObject::Pause();
  m_move_obj->Pause();
  if (m_displayer) m_displayer->Pause();
}

void LogicCharacter::Resume() {
  LogicFrameUpdateObject::Resume();
  m_move_obj->Resume();
  if (m_displayer) m_displayer->Resume();
}

void LogicCharacter::StartFrameUpdate() {
  LogicFrameUpdateObject::StartFrameUpdate();
  m_move_obj->StartFrameUpdate();
}

void LogicCharacter::EndFrameUpdate() {
  LogicFrameUpdateObject::EndFrameUpdate();
  m_move_obj->EndFrameUpdate();
}

// Takes seconds and registers this unit as the owner of the delay, while DelayBattle takes frames
// and names no owner.
int32_t LogicCharacter::DelayOwn(fp seconds, std::function<void()> callback) {
  return mLogicBattleManager->mLogicFrameTimer->DelayFrame(LogicBattleUtil::TimeToFrame(seconds), std::move(callback),
                                                           this);
}

int32_t LogicCharacter::DelayBattle(int32_t frames, std::function<void()> callback) {
  return mLogicBattleManager->mLogicFrameTimer->DelayFrame(frames, std::move(callback));
}

void LogicCharacter::CancelDelay(int32_t& timer_id) {
  // The id is reset to -1, which means no timer, before the removal runs, so cancelling twice does
  // no harm.
  if (timer_id != -1) mLogicBattleManager->mLogicFrameTimer->RemoveDelayFrame(std::exchange(timer_id, -1));
}

// -- Positions and directions

fp LogicCharacter::UpdateSqrDistance(const Vector3Fix& pos) {
  // Stores the square as well as returning it, so that a sort can compare stored values. Offsets
  // of 3 and 4 give 25.
  return SqrDistance = Vector3Fix::SqrDistance(pos, GetPosition());
}

fp LogicCharacter::CurrentMoveSpeedX() const {
  return IsInOutsideBattleState() ? m_card->TotalOutsideBattleMoveSpeedX() : m_card->TotalMoveSpeedX();
}

fp LogicCharacter::CurrentMoveSpeedY() const {
  return IsInOutsideBattleState() ? m_card->TotalOutsideBattleMoveSpeedY() : m_card->TotalMoveSpeedY();
}

void LogicCharacter::Face(const Vector3Fix& place) {
  const bool is_at_right = LogicBattleUtil::IsAtRight(GetPosition(), place, *mLogicBattleManager);
  SetFaceDir(is_at_right ? EnumTarget::TargetRight : EnumTarget::TargetLeft);
}

// A card that can't rotate keeps its direction both here and in the view. Looking at itself still
// runs Face, but the view isn't asked to turn.
void LogicCharacter::LookAt(LogicCharacter* target) {
  if (!m_card->Rotatable()) return;
  Face(target->GetPosition());
  if (target != this) View().LookAt(this, target);
}

Vector3Fix LogicCharacter::FaceForward() const {
  return m_cur_target_dir == EnumTarget::TargetLeft ? Vector3Fix::left : Vector3Fix::right;
}

bool LogicCharacter::IsAtFront(const LogicCharacter* target) const {
  // Only x counts. A unit at x = 5 that faces left has a target at x = 2 in front, since both
  // signs are negative.
  return fixmath::Sign(FaceForward().x) == fixmath::Sign(target->GetPosition().x - GetPosition().x);
}

BSMBuffBase* LogicCharacter::GetBuff(int32_t effect_id) const {
  const std::vector<BSMBuffBase*>& buffs = m_card->buff_list;
  // Searches from the back, so of two buffs with the same effect_id the one added to the list
  // later is found.
  const auto buff = std::find_if(buffs.rbegin(), buffs.rend(),
                                 [effect_id](const BSMBuffBase* buff) { return buff->effect_id == effect_id; });
  return buff == buffs.rend() ? nullptr : *buff;
}
