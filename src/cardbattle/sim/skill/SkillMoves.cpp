/*
 * Turns a move action into movers for units and effects. DisplayMove first finds out who is moved,
 * then works out every destination and only then starts the moves, so no destination depends on a
 * move begun in the same action. Units are moved by their own Move, while an effect gets a mover
 * that is kept in its EffectPlace. The starting points stay in m_previousPositions, where a later
 * move or teleport can find the way back. Positions that cannot be found are zero.
 */
#include <algorithm>

#include "base/runtime/Debuger.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// Moves of a cast: whom or what it carries, and where to. A mount point counts as the position of its unit.

using MoveTarget = EnumRPGBattleMoveTargetType;
using MoveShifterType = EnumRPGBattleMoveShifterType;

// -- Centres

Vector3Fix LogicSkillPlayer::GetCharacterListCenter(const CharacterList& character_list) {
  // Keeps the division below from dividing by zero; callers get the origin for an empty list.
  if (character_list.empty()) return Vector3Fix::zero;
  if (character_list.size() == 1) return character_list.front()->GetPosition();
  Vector3Fix sum;
  for (const LogicCharacter* unit : character_list) sum = sum + unit->GetPosition();
  // The plain mean, in which each unit weighs the same: 2, 4 and 9 give 5.
  return sum / fp(character_list.size());
}

Vector3Fix LogicSkillPlayer::GetEnemyCenter(LogicCharacter* character) {
  return GetCharacterListCenter(character->mLogicBattleManager->GetEnemyCampCharacterList(character, false));
}

Vector3Fix LogicSkillPlayer::GetSelfCenter(LogicCharacter* character) {
  return GetCharacterListCenter(character->mLogicBattleManager->GetSelfCampCharacterList(character, false));
}

Vector3Fix LogicSkillPlayer::GetEnemyBackrowCenter(LogicCharacter* character) {
  CharacterList enemies = character->mLogicBattleManager->GetEnemyCampCharacterList(character, false);
  // With nobody in the back line the list becomes empty and the centre is zero. The units in front
  // do not stand in for it.
  std::erase_if(enemies,
                [](const LogicCharacter* unit) { return unit->m_card->m_battle_line != BattleLine::BackLine; });
  return GetCharacterListCenter(enemies);
}

// Halfway to each further one, so the later ones weigh more.
Vector3Fix LogicSkillPlayer::GetTransformsCenter(const std::vector<MoveShifter>& shifters) const {
  // Needs at least one shifter. For 0, 4 and 8 the result is 5 and not the mean 4: first 2, then
  // halfway from 2 to 8.
  Vector3Fix center = PositionOf(shifters.front());
  for (size_t i = 1; i < shifters.size(); ++i) center = (center + PositionOf(shifters[i])) / fp::_2;
  return center;
}

// -- Positions

Vector3Fix EffectPlace::Position() const {
  // The mover comes first: once an effect has been moved, it no longer follows the unit at which
  // it was shown.
  if (mover) return mover->GetPosition();
  return unit ? unit->GetPosition() : point;
}

Vector3Fix LogicSkillPlayer::PositionOf(const MoveShifter& shifter) const {
  // A unit takes precedence; the effect's name counts only when there is none.
  if (shifter.logic_character) return shifter.logic_character->GetPosition();
  const EffectPlace* place = m_effectPlaces.Find(shifter.effect_name);
  return place ? place->Position() : Vector3Fix::zero;
}

Vector3Fix LogicSkillPlayer::GetPreviousPosition(const MoveShifter& shifter) const {
  // Holds the last move or teleport only, so whoever took no part in it gets zero.
  for (const auto& [moved, position] : m_previousPositions) {
    if (moved.IsSame(shifter)) return position;
  }
  return Vector3Fix::zero;
}

Vector3Fix LogicSkillPlayer::GetMoveTargetPosition(const RPGBattleActionMove& move, const MoveShifter* shifter) {
  // Without a shifter this gives the general target of the move, which DisplayMove needs to find
  // out whom to carry.
  const Vector3Fix base = GetMoveBase(move, shifter);
  if (shifter && move.target_type == MoveTarget::EnemyCenter &&
      move.shifter_type == MoveShifterType::EnemiesAroundTarget) {
    const Vector3Fix position = PositionOf(*shifter);
    const fp distance = move.FixEndPosTargetDistance();
    // Enemies are drawn in up to a ring round the centre and not pushed out to it. With the centre
    // at 10 and a distance of 2, a unit at 16 goes to 12 and one at 11 stays. The early return
    // also spares the next line a vector without length when a unit stands on the centre.
    if (Vector3Fix::Distance(position, base) <= distance) return position;
    return base + (position - base).normalized() * distance;
  }
  const fp offset = GetMoveOffset(move, shifter);  // asks for targets, also when nobody is to be offset
  const LogicCharacter* unit = shifter ? shifter->logic_character : nullptr;
  // Only units have a facing direction, so an effect goes to the base itself.
  return unit ? base + unit->m_card->mFaceDir * offset : base;
}

Vector3Fix LogicSkillPlayer::GetMoveBase(const RPGBattleActionMove& move, const MoveShifter* shifter) {
  switch (move.target_type) {
    case MoveTarget::SkillSegmentTarget: {
      const CharacterList targets = GetCurrentTargets();
      return targets.empty() ? Vector3Fix::zero : targets.front()->GetPosition();
    }
    case MoveTarget::Effect:
      return PositionOf({nullptr, move.effect_name});
    case MoveTarget::SkillReleaser:
      return m_attacker->GetPosition();
    case MoveTarget::PreviousPosition:
      // DisplayMove must ask for this before it clears the old list.
      return shifter ? GetPreviousPosition(*shifter) : Vector3Fix::zero;
    case MoveTarget::MoveShifter:
      return shifter ? PositionOf(*shifter) : Vector3Fix::zero;
    case MoveTarget::EnemyCenter:
      return GetEnemyCenter(m_attacker);
    // Left at zero here, since DisplayMove puts the common centre in its place.
    case MoveTarget::MoveShiftersCenter:
      break;
  }
  return Vector3Fix::zero;
}

// Along the direction in which the moved unit faces.
fp LogicSkillPlayer::GetMoveOffset(const RPGBattleActionMove& move, const MoveShifter* shifter) {
  // The result is multiplied by the unit's facing direction, so a negative one leads against it.
  const fp distance = move.FixEndPosTargetDistance();
  if (move.is_face_target) {
    const CharacterList targets = GetCurrentTargets();
    if (targets.empty()) return fp::_0;
    // The sign follows the way the first target looks, not the moved unit.
    return targets.front()->m_cur_target_dir == EnumTarget::TargetLeft ? distance : -distance;
  }
  if (!shifter) return distance;
  if (move.shifter_type == MoveShifterType::SkillReleaser &&
      (move.target_type == MoveTarget::MoveShifter || move.target_type == MoveTarget::EnemyCenter)) {
    const LogicCharacter* unit = shifter->logic_character;
    // Here the caster's present direction decides, while the last line goes by the side to which
    // the shifter belongs.
    return unit && unit->m_cur_target_dir == EnumTarget::TargetRight ? distance : -distance;
  }
  return shifter->is_player ? distance : -distance;
}

// -- The move

std::vector<MoveShifter> LogicSkillPlayer::GetMoveShifters(const RPGBattleActionMove& move,
                                                           const Vector3Fix& target_position) {
  const auto enemiesAround = [&](const Vector3Fix& center) {
    const fp range = move.FixShifterInTargetRange();
    return mLogicBattleManager->GetEnemiesInDis(center, m_attacker->m_card->is_player, m_skill->range_type, range,
                                                range, true, false, EnumTarget::TargetLeft);
  };
  CharacterList units;
  switch (move.shifter_type) {
    case MoveShifterType::SkillReleaser:
      units = {m_attacker};
      break;
    case MoveShifterType::EnemiesAroundTarget:
      units = enemiesAround(target_position);
      break;
    case MoveShifterType::PreviousSkillSegmentTarget: {
      const int32_t last = static_cast<int32_t>(m_skill->normal_skill.size()) - 1;
      // Kept within the skill's segments: with three of them, a counter of 5 gives index 2 and a
      // counter of 0 gives index 0.
      units = GetPreviousSegmentTargets(std::max(std::min(m_attack_segment - 1, last), 0));
      break;
    }
    case MoveShifterType::Effect:
      // MoveEffect relies on this check, as it takes the place by name without looking whether it
      // exists.
      if (!m_effectPlaces.Contains(move.effect_name)) return {};
      // An effect has no card, so it takes the caster's side, which GetMoveOffset needs for the
      // sign.
      return {{nullptr, move.effect_name, m_attacker->m_card->is_player}};
    case MoveShifterType::SkillReleaserAroundEnemies:
      // Searched round the caster itself, whatever the target of the move is.
      units = enemiesAround(m_attacker->GetPosition());
      break;
    case MoveShifterType::SkillSegmentTargets:
      units = GetCurrentTargets();
      break;
  }
  std::vector<MoveShifter> shifters;
  for (LogicCharacter* unit : units) shifters.push_back({unit, "", unit->m_card->is_player});
  return shifters;
}

void LogicSkillPlayer::DisplayMove(const RPGBattleActionMove& move) {
  if (m_stop_move_action || !m_damage_enabled) return;
  const std::vector<MoveShifter> shifters = GetMoveShifters(move, GetMoveTargetPosition(move, nullptr));
  if (shifters.empty()) return Debuger::LogError(" skill " + m_skill->skill_id + " shifter_list count 0");

  const Vector3Fix center = GetTransformsCenter(shifters);
  std::vector<Vector3Fix> destinations;
  for (const MoveShifter& shifter : shifters) {
    // All destinations are worked out before the list is cleared, because a move to the previous
    // position still reads the old entries.
    destinations.push_back(move.target_type == MoveTarget::MoveShiftersCenter ? center
                                                                              : GetMoveTargetPosition(move, &shifter));
  }
  m_previousPositions.clear();
  for (size_t i = 0; i < shifters.size(); ++i) {
    // Noted before the move starts. A dead unit is noted too, though MoveUnit leaves it where it
    // lies.
    m_previousPositions.emplace_back(shifters[i], PositionOf(shifters[i]));
    if (shifters[i].logic_character) {
      MoveUnit(move, shifters[i].logic_character, destinations[i]);
    } else {
      MoveEffect(move, shifters[i].effect_name, destinations[i]);
    }
  }
}

void LogicSkillPlayer::MoveUnit(const RPGBattleActionMove& move, LogicCharacter* unit, const Vector3Fix& destination) {
  if (unit->m_card->is_dead) return;
  std::function<void()> arrive;
  if (move.is_face_target) {
    LookAtSkillSegmentTarget(unit);
    // Turned now and again on arrival, since the direction to the target may have changed on the
    // way.
    arrive = [self = Self(), unit] { self->LookAtSkillSegmentTarget(unit); };
  }
  const bool isParabola = move.track_type == EnumRPGBattleEffectTrackType::Parabola;
  // Units are kept inside the battlefield; MoveEffect does not limit its destination.
  LogicMoveObject* mover = unit->Move(mLogicBattleManager->RestrictToBattleFieldRect(destination), move.FixTime(),
                                      isParabola ? EnumLogicMovePathType::Parabola : EnumLogicMovePathType::Linear,
                                      unit != m_attacker, arrive);
  // There is no mover when the unit may not move.
  if (mover && isParabola) mover->SetParabolaHeight(move.FixParabolaTrackHeight());
}

void LogicSkillPlayer::MoveEffect(const RPGBattleActionMove& move, const std::string& name,
                                  const Vector3Fix& destination) {
  EffectPlace& place = m_effectPlaces.At(name);
  // The start is read while the old mover is still in place, so an effect that is carried off in
  // mid-flight goes on from where it is. The old mover is ended before it is replaced, or two
  // would drive the same effect.
  const auto mover = LogicMoveObject::StartOneShot(place.Position(), mLogicBattleManager);
  if (place.mover) place.mover->EndFrameUpdate();
  place.mover = mover;
  mover->mEntity = mLogicBattleManager->View().GetLoadedEffect(this, name);
  const bool isParabola = move.track_type == EnumRPGBattleEffectTrackType::Parabola;
  mover->Move(destination, move.FixTime(),
              isParabola ? EnumLogicMovePathType::Parabola : EnumLogicMovePathType::Linear);
  if (isParabola) mover->SetParabolaHeight(move.FixParabolaTrackHeight());
  m_frame_update_obj_list.push_back(mover);
}

void LogicSkillPlayer::LookAtSkillSegmentTarget(LogicCharacter* character) {
  // The targets are asked for anew, so the turn on arrival may be to another unit than the first.
  // With nobody left the character keeps its direction.
  const CharacterList targets = GetCurrentTargets();
  if (!targets.empty()) character->LookAt(targets.front());
}
