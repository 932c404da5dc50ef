/*
 * Carries out the two ways in which a cast brings its caster to a target, the bump and the
 * teleport. A bump is a chain of moves: DisplayBump starts the run, its arrival calls BumpTarget,
 * and the move after the blow leads to BumpEnd, which the early exits for a missing segment or
 * target call as well. A teleport hides the caster, waits and sets the new position in one step.
 * It leaves the old position in m_previousPositions, from which a later teleport can go back.
 */
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/data/BattleConfig.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// The caster runs into its target: up to it, the blow, and on past it, while the target is pushed back.
struct LogicSkillPlayer::Bump {
  // Copied into the callback of the run, so the blow still has its data after DisplayBump has
  // returned.
  std::shared_ptr<RPGBattleEffectBump> info;
  BSMSkillSegment* segment;
  LogicCharacter* target;
  Vector3Fix direction;
  bool isInPlace;  // they stood close enough from the start
};

void LogicSkillPlayer::DisplayBump(const std::shared_ptr<RPGBattleEffectBump>& info) {
  const Vector3Fix direction = mLogicBattleManager->GetBattleField3D(m_attacker);
  if (NoNextAttackSegement()) return BumpEnd();
  DisplayEffect(info->bump_effect, false);
  BSMSkillSegment* segment = NextAttackSegement();
  const CharacterList targets = GetCurrentTargets();
  if (targets.empty()) return BumpEnd();

  LogicCharacter* target = targets.front();
  const Vector3Fix goal = target->GetPosition();
  if (info->firstTeleportToSameLine && m_attacker->m_card->Moveable()) {
    const Vector3Fix place = m_attacker->GetPosition();
    // Only z is taken over, so the caster keeps its distance along the field and runs straight at
    // the target.
    m_attacker->SetPosition({place.x, place.y, goal.z});
  }
  const RPGBattleAttackConfig& config = RPGBattleConfig::GetAttackConfig();
  const fp unitLength = mLogicBattleManager->GetUnitLength();
  const fp gap = fixmath::Abs(goal.x - m_attacker->GetPosition().x);
  // In units of the field: a configured distance of 2 with a unit length of 0.5 gives 1, so a gap
  // of 0.8 counts as in place.
  const fp near = config.bump_in_place_distance * unitLength;
  const bool isInPlace = gap <= near;
  const auto strike = [self = Self(), bump = Bump{info, segment, target, direction, isInPlace}] {
    self->BumpTarget(bump);
  };
  if (isInPlace) {
    // A move to where the caster stands serves as the delay before the blow.
    MoveInBump(m_attacker->GetPosition(), config.bump_in_place_duration, strike);
  } else {
    MoveInBump(mLogicBattleManager->RestrictToBattleFieldRect(goal + direction * gap),
               (gap - near) / (config.bump_speed * unitLength), strike);
  }
}

// A unit that may not move counts as arrived where it stands. A caster that is stopped or sent elsewhere has done with
// its bump, or it would never cast again.
void LogicSkillPlayer::MoveInBump(const Vector3Fix& destination, fp duration, std::function<void()> arrive) {
  // The callback must not be moved into this call, as the next line may still need it. In that
  // case the following stage of the bump runs at once, inside the caller.
  LogicMoveObject* mover = m_attacker->Move(destination, duration, EnumLogicMovePathType::Linear, false, arrive);
  if (!mover) return arrive();
  mover->OnLost([self = Self()] { self->BumpEnd(); });
}

void LogicSkillPlayer::BumpTarget(const Bump& bump) {
  if (m_isDestroyed) return;
  const LogicBattleManager& battle = *mLogicBattleManager;
  const RPGBattleAttackConfig& config = RPGBattleConfig::GetAttackConfig();
  const fp unitLength = battle.GetUnitLength();
  Vector3Fix destination = m_attacker->GetPosition();
  fp duration = config.bump_after_in_place_duration;
  if (!bump.isInPlace) {
    const fp distance = config.bump_after_distance * unitLength;
    // The unit length cancels out: a distance of 3 at a speed of 6 takes half a second on any
    // field. The edge of the field may shorten the way afterwards, but not the time.
    duration = distance / (config.bump_after_speed * unitLength);
    destination = battle.RestrictToBattleFieldRect(destination + bump.direction * distance);
  }

  // The damage comes before the push, so a target that it kills is neither moved nor followed.
  if (bump.info->doDamage) DisplayDamage(bump.info->bumped_effect);
  if (m_isDestroyed) return;  // the damage came back and killed the caster

  LogicCharacter* target = bump.target;
  // A distance of 0 is a real value and means no push; only a negative one falls back to the
  // configuration.
  const fp back =
      bump.info->bumpedDistance >= 0 ? bump.info->FixBumpedDistance() : config.bumped_back_distance * unitLength;
  const Vector3Fix goal = battle.RestrictToBattleFieldRect(target->GetPosition() + bump.direction * back);
  if (!target->m_card->is_dead && target->m_card->Moveable()) {
    mLogicBattleManager->View().Play(target, UnitCue::Hit);
    LogicMoveObject* mover =
        target->Move(goal, config.bumped_back_duration, EnumLogicMovePathType::Linear, true, nullptr);
    // Turned at each step, so the target keeps facing the caster while it slides away.
    if (mover) mover->OnStep([target, attacker = m_attacker] { target->LookAt(attacker); });
    bump.segment->bump_target = target;
  }
  if (!target->m_card->is_dead && bump.info->followBumpedTarget) {
    // The caster stops short of the target's goal, on the side from which the target comes: pushed
    // from x 5 to 7 with a space of 1, the target has the caster at 6. Both moves take the same
    // time.
    destination = goal + (target->GetPosition() - goal).normalized() * config.bumpFollowTargetSpace;
    duration = config.bumped_back_duration;
  }
  mLogicBattleManager->View().Play(m_attacker, UnitCue::BumpEnd);
  MoveInBump(destination, duration, [self = Self()] { self->BumpEnd(); });
}

// -- Teleports

void LogicSkillPlayer::DisplayTeleport(const std::shared_ptr<RPGBattleActionTeleport>& teleport) {
  if (m_isDestroyed) return;  // it takes no more steps, so the caster would never arrive
  // Two flags, because ArriveByTeleport may show the caster again while the card still counts as
  // teleporting.
  m_attacker->m_card->is_teleporting = m_hidesCaster = true;
  DisplayEffect(teleport->teleport_before_effect, false);
  mLogicBattleManager->View().Play(m_attacker, UnitCue::TeleportBefore);
  // The callback holds the bare player and not Self(), so it must not run after the player is
  // gone.
  mLogicBattleManager->mLogicFrameTimer->DelayFrame(
      LogicBattleUtil::TimeToFrame(teleport->FixDisappearTime()), [this, teleport] { ArriveByTeleport(*teleport); },
      this);
}

// Without a segment left the card stays between two positions until a cast is broken, but the player sees the caster.
void LogicSkillPlayer::ArriveByTeleport(const RPGBattleActionTeleport& teleport) {
  if (teleport.target_type == EnumRPGBattleTeleportTargetType::PreviousPosition) {
    TeleportBack(teleport);
    m_attacker->m_card->is_teleporting = false;
  } else if (teleport.target_type == EnumRPGBattleTeleportTargetType::SkillSegmentTarget && !NoNextAttackSegement()) {
    TeleportToTarget(teleport);
    m_attacker->m_card->is_teleporting = false;
  }
  m_hidesCaster = false;
  mLogicBattleManager->View().Play(m_attacker, UnitCue::TeleportAfter);
}

void LogicSkillPlayer::TeleportToTarget(const RPGBattleActionTeleport& teleport) {
  const CharacterList targets = GetTargetCardList(m_attacker, NextAttackSegement());
  // Done before the caster is moved and also when there is no target, so a jump that finds nobody
  // still replaces the remembered positions.
  RememberOnlyCaster();
  if (targets.empty()) {
    DisplayEffect(teleport.teleport_after_effect, false);
    return;
  }
  LogicCharacter* target = targets.front();
  // For a target at x 5 that faces left and a distance of 2, the front is at 3 and the back at 7.
  const fp side = teleport.teleport_place == TeleportPlace::TargetFront ? fp::one : fp::minus_one;
  m_attacker->SetPosition(target->GetPosition() + target->FaceForward() * side * teleport.FixDistanceFromTarget());
  // Shown only after the caster has its new position, so that an effect on the caster appears
  // there.
  DisplayEffect(teleport.teleport_after_effect, false);
  m_attacker->LookAt(target);
}

void LogicSkillPlayer::TeleportBack(const RPGBattleActionTeleport& teleport) {
  // Read before the next line overwrites it. The two places are thereby exchanged: from 3 back to
  // 8 leaves 3 remembered, and another teleport back would return there.
  const Vector3Fix destination = GetPreviousPosition({m_attacker});
  RememberOnlyCaster();
  m_attacker->SetPosition(destination);
  DisplayEffect(teleport.teleport_after_effect, false);
  if (m_attacker->m_cur_target) {
    m_attacker->LookAt(m_attacker->m_cur_target);
  } else {
    // Without a current target the caster faces as its side does, players to the right.
    m_attacker->SetFaceDir(m_attacker->m_card->is_player ? EnumTarget::TargetRight : EnumTarget::TargetLeft);
  }
}

void LogicSkillPlayer::RememberOnlyCaster() {
  // Replaces the whole list, so the positions that the last move left for other units and effects
  // are forgotten.
  m_previousPositions = {{{m_attacker}, m_attacker->GetPosition()}};
}
