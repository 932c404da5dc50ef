#include <string_view>
#include <utility>

#include "base/runtime/Debuger.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// Moves that take a given time: those that casts and buffs do to a unit, and its walks between the fights.

using enum EnumCharacterState;

namespace {

std::string_view NameOf(EnumCharacterState state) {
  switch (state) {
    case None:
      return "None";
    case Load:
      return "Load";
    case MoveInitPos:
      return "MoveInitPos";
    case MoveAlertPos:
      return "MoveAlertPos";
    case Alert:
      return "Alert";
    case MoveAttackPoint:
      return "MoveAttackPoint";
    case AttackPoint:
      return "AttackPoint";
    case FindTarget:
      return "FindTarget";
    case Adjust:
      return "Adjust";
    case Attack:
      return "Attack";
    case Follow:
      return "Follow";
    case InAdjust:
      return "InAdjust";
    case WaveEndAdjust:
      return "WaveEndAdjust";
    case WaveOrBattleEnd:
      return "WaveOrBattleEnd";
    case WaveEndIdle:
      return "WaveEndIdle";
  }
  return "";
}

// On the ground.
fp DistanceBetween(const Vector3Fix& a, const Vector3Fix& b) {
  return Vector2Fix::Distance(Vector2Fix(a.x, a.z), Vector2Fix(b.x, b.z));
}

}  // namespace

// -- By casts and buffs

LogicMoveObject* LogicCharacter::Move(std::vector<Vector3Fix> path_list, fp duration, EnumLogicMovePathType path_type) {
  return m_move_obj->Move(std::move(path_list), duration, path_type);
}

LogicMoveObject* LogicCharacter::Move(const Vector3Fix& end_pos, fp duration, EnumLogicMovePathType path_type) {
  return m_move_obj->Move(end_pos, duration, path_type);
}

LogicMoveObject* LogicCharacter::Move(const Vector3Fix& end_pos, fp duration, EnumLogicMovePathType path_type,
                                      bool is_force_move, std::function<void()> complete) {
  if (is_force_move && (m_card->round_buff_impact.is_immune_controll_debuff || m_card->CanImmuneControllDebuff())) {
    View().Play(this, UnitCue::ImmuneControllHud);
    return nullptr;
  }
  if (!m_card->Moveable()) return nullptr;
  return Move(std::vector<Vector3Fix>{end_pos}, duration, path_type, is_force_move, std::move(complete));
}

LogicMoveObject* LogicCharacter::Move(std::vector<Vector3Fix> path_list, fp duration, EnumLogicMovePathType path_type,
                                      bool is_force_move, std::function<void()> complete) {
  if (!is_force_move) return Move(std::move(path_list), duration, path_type)->OnComplete(std::move(complete));

  m_card->is_force_moving = true;
  StopByControlled(false);
  LogicMoveObject* mover = Move(std::move(path_list), duration, path_type);
  m_card->is_force_moving = true;  // the end of an earlier forced move may just have cleared it
  mover->OnLost([this] { m_card->is_force_moving = false; });
  return mover->OnComplete([this, complete = std::move(complete)] {
    m_card->is_force_moving = false;
    if (complete) complete();
  });
}

void LogicCharacter::StopCurMove() {
  m_move_obj->StopMove();
  if (m_card->round_buff_impact.is_blowed_up) Rules().RemoveBuffByType(this, kBlowUpBuff);
}

void LogicCharacter::StopByControlled(bool play_dizzy_action) {
  StopCurMove();
  StopCastCurrentSkill(EnumStopSkillType::ByDizzy);
  View().Play(this, play_dizzy_action ? UnitCue::Dizzy : UnitCue::Idle);
}

// Back, up and forward to where it stood.
void LogicCharacter::BlowedUp(fp duration) {
  const RPGBattleAttackConfig& settings = RPGBattleConfig::GetAttackConfig();
  const Vector3Fix place = GetPosition();
  const fp forward = FaceForward().x, height = settings.blow_up_range_y;
  const auto at = [&](fp x, fp y) { return place + Vector3Fix(settings.blow_up_range_x * x, y, fp::_0); };
  Move({at(-forward / fp::_2, height / fp::_2), at(fp::_0, height), at(forward / fp::_2, height / fp::_2), place},
       duration, EnumLogicMovePathType::CatmullRom);
}

void LogicCharacter::PlayAnimation(std::string_view name) {
  m_card->round_buff_impact.m_cant_attack = true;
  View().PlayAnimation(this, name);
  const fp length = RPGBattleSkillShowModel::GetAnimatonLength(m_card->type_id, name);
  DelayBattle(LogicBattleUtil::TimeToFrame(length), [this] { m_card->round_buff_impact.m_cant_attack = false; });
}

// -- To the position of the unit's state

// A state without a position is logged and gets the middle of the map.
Vector3Fix LogicCharacter::PlaceOfState() const {
  const Vector3Fix* place = m_pos_dic.Find(m_cur_state == WaveEndAdjust ? Adjust : m_cur_state);
  if (place) return *place;
  Debuger::LogError("NOW STATE IS " + std::string(NameOf(m_cur_state)) + " WITHOUT TARGET VECTOR!");
  return Vector3Fix::zero;
}

fp LogicCharacter::GetForwardDistance(const Vector3Fix& place) const {
  const fp way = place.x - GetPosition().x;
  return m_card->is_player ? way : -way;
}

void LogicCharacter::DoMove(Callback on_complete, Callback after_domove, bool need_random,
                            EnumWalkActionType action_type) {
  RemoveWaitUntil(m_waitToWalkId);
  Vector3Fix target = PlaceOfState();
  if (!m_card->is_dead && IsHaveTargetInRange()) {  // the dead still have the target of their last fight
    on_complete(this);
    m_pos_dic[Adjust] = GetPosition();
    return;
  }
  if (!m_card->Moveable()) return on_complete(this);
  const auto again = [=, this] { DoMove(on_complete, after_domove, need_random, action_type); };
  if (!m_card->CanMoveNow()) return WaitToWalk(again);

  const Vector3Fix own = GetPosition();
  if (GetForwardDistance(target) < fp::_0) target.x = own.x;  // never backwards
  if (m_cur_state == MoveAlertPos || m_cur_state == MoveAttackPoint) target.z = own.z;
  if (DistanceBetween(own, target) / CurrentMoveSpeedX() == fp::_0) return on_complete(this);

  if (action_type != EnumWalkActionType::None) View().PlayWalkAction(this, action_type);
  View().Rotate(this, target - own);
  Walk(target, need_random)
      ->OnComplete([this, on_complete] { on_complete(this); })
      ->OnLost([this, again, state = m_cur_state] {
        if (m_cur_state == state) WaitToWalk(again);
      });
  RemoveWaitUntil(m_waitToWalkId);  // an earlier walk has just been replaced by this one
  if (after_domove) after_domove(this);
}

// Straight, or by way of the state's other position.
LogicMoveObject* LogicCharacter::Walk(const Vector3Fix& target, bool need_random) {
  const Vector3Fix own = GetPosition();
  const fp speed = CurrentMoveSpeedX();
  if (!need_random) return Move(target, DistanceBetween(own, target) / speed, EnumLogicMovePathType::Linear);
  const Vector3Fix* place = m_random_pos_dic.Find(m_cur_state);
  const Vector3Fix between = place ? *place : Vector3Fix::zero;
  const fp length = DistanceBetween(own, between) + DistanceBetween(between, target);
  return Move(std::vector{between, target}, length / speed, EnumLogicMovePathType::Linear);
}

// A unit that is held when it should set out, or on its way, walks once it is free, if it still wants to. Otherwise a
// side that is stunned at the beginning would never come to fight.
void LogicCharacter::WaitToWalk(std::function<void()> walk) {
  const EnumCharacterState state = m_cur_state;
  const auto is_over = [this, state] {
    return m_cur_state != state || (!m_move_obj->IsMoving() && (!m_card->Moveable() || m_card->CanMoveNow()));
  };
  m_waitToWalkId = WaitUntil(is_over, [this, state, walk = std::move(walk)] {
    if (m_cur_state == state) walk();
  });
}

// -- To the next wave's position

// All shall arrive together, so the battle is told how long the way takes.
void LogicCharacter::ModifyInitPos(fp& duration, fp& extra_wait_time) {
  Vector3Fix& place = m_pos_dic[MoveInitPos];
  const fp ahead = GetForwardDistance(place), speed = m_card->TotalOutsideBattleMoveSpeedX();
  const fp way = fixmath::Abs(place.x - GetPosition().x), depth = fixmath::Abs(place.z - GetPosition().z);
  const fp side = m_card->is_player ? fp::_1 : fp::minus_one;
  const fp shift = RPGBattleConfig::GetMapConfig().wave_end_move_xtoz * (side * depth);
  duration = way / speed;
  extra_wait_time = ahead >= fp::_0 ? fp::_0 : way * fp::_2 / speed;
  place.x += ahead >= fp::_0 ? shift - way : shift;
}

void LogicCharacter::DelayDoMove(fp wait_time, Callback call_back, bool need_goback_addition) {
  const int32_t wave = mLogicBattleManager->m_cur_right_wave;
  // When the fight begins before, it fetches the unit from where it is; so it does with one that its last cast still
  // holds.
  const auto is_void = [this, wave] { return !mLogicBattleManager->IsOnWayTo(wave) || m_cur_state == Attack; };
  DelayOwn(wait_time, [=, this] {
    if (is_void()) return;
    Vector3Fix target = PlaceOfState();
    if (!m_card->Moveable()) return call_back(this);
    if (!m_card->CanMoveNow()) return;

    fp duration = fixmath::Abs(target.x - GetPosition().x) / CurrentMoveSpeedX();
    if (GetForwardDistance(target) < fp::_0) {
      target.x = GetPosition().x;
      if (!need_goback_addition) duration = fp::_0;
    }
    View().PlayWalkAction(this, EnumWalkActionType::Walk);
    if (duration == fp::_0) return call_back(this);
    LogicMoveObject* mover = Move(target, duration, EnumLogicMovePathType::Linear);
    mover->OnStep([this, is_void] {
      if (is_void()) StopCurMove();
    });
    mover->OnComplete([this, call_back] { call_back(this); });
  });
}
