/*
 * Gives bullets their effects and moves them, and plays the effect of a hit. DisplayNext takes a
 * new effect at the place of the last one, Turn, Fly and FlyThrough steer it, and DisplayHit plays
 * the hit on the target or where the bullet is. Nothing is stored here: the caller keeps the
 * HeldEffect between the calls, and each function asks it for its entity again, so a bullet that
 * has been returned meanwhile is no longer moved.
 */
#include "cardbattle/view/effects/Bullets.h"

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "cardbattle/sim/core/FixedVectors.h"
#include "cardbattle/sim/data/SkillRecords.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/effects/CardBattleEntity.h"
#include "cardbattle/view/effects/RPGBattleAttackDisplayerMgr.h"
#include "engine/motion/Tween.h"

namespace CardView::Bullets {
namespace {

// Prefers the mount point on the target's node, then the weapon position that the simulation
// knows, and takes the point only when there is no target.
Vector3 GoalOf(const LogicCharacter* target, std::string_view mountPoint, Vector3 point) {
  if (Node* node = NodeOf(target)) return RPGBattleAttackDisplayerMgr::FindMountPoint(*node, mountPoint).Position();
  return target ? target->GetWeaponPosition().ToVector3() : point;
}

// A zero direction has no rotation to look along, so the bullet then keeps the one it has. Without
// seconds the turn is set at once instead of tweened.
void TurnToward(CardBattleEntity& bullet, Vector3 direction, float seconds) {
  if (direction == Vector3()) return;
  const Engine::Quaternion rotation = Engine::Quaternion::LookRotation(direction);
  seconds > 0 ? bullet.DoRotate(rotation.Euler(), seconds) : bullet.SetRot(rotation);
}

// The simulation goes on during a focus, while game time stands still.
void FollowPath(CardBattleEntity& bullet, const Info& info, std::vector<Vector3> points, float seconds) {
  const Engine::PathType type = info.IsCurved() ? Engine::PathType::CatmullRom : Engine::PathType::Linear;
  // Ease and time scale are set in the callback because DoPath makes the tween only when the
  // object has loaded. The focus is asked once, at that moment, and not again during the flight.
  bullet.DoPath({std::move(points), type, 10}, seconds,
                [](Engine::Tween& tween) { tween.SetEase(Engine::Ease::Linear)->SetUnscaled(IsAnybodyInFocus()); });
}

}  // namespace

HeldEffect DisplayNext(LogicSkillPlayer& cast, const Info& info, const HeldEffect& last) {
  if (!info.bullet_effect) return {};
  const CardBattleEntity* before = last.Get();
  if (!before) {
    Debuger::LogError("DisplayBullet last_bullet_transform==null bullet_info.bullet_effect " +
                      info.bullet_effect->fileName + " skill_id " + cast.m_skill->skill_id);
  }
  // Passing true marks the effect as a bullet, so DestroyEffectsWhichNeedToDelete does not return
  // it in mid-flight. Without a previous bullet it starts at the zero point, unrotated.
  const HeldEffect bullet = RPGBattleAttackDisplayerMgr::DisplayerOf(cast)->PlayEffectOnWorld(
      before ? before->GetPos() : Vector3(), info.bullet_effect.get(), true);
  if (bullet) bullet.Get()->SetRot(before ? before->GetRotateQua() : Engine::Quaternion());
  return bullet;
}

void Turn(const HeldEffect& bullet, const Info& info, const LogicCharacter* target, Vector3 point, float seconds) {
  CardBattleEntity* entity = bullet.Get();
  if (entity) TurnToward(*entity, GoalOf(target, info.enemy_mount_point, point) - entity->GetPos(), seconds);
}

void Fly(const LogicSkillPlayer& cast, const HeldEffect& bullet, const Info& info, const LogicCharacter* target,
         Vector3 point, float seconds) {
  CardBattleEntity* entity = bullet.Get();
  if (!entity) return;
  // The goal is then the attacker, at the mount point named by the bullet's own effect; the target
  // is not used.
  if (info.IsPenetrate()) {  // on its way back
    entity->DoMove(GoalOf(cast.m_attacker, info.bullet_effect->mount_point, point), seconds);
    return;
  }
  const Vector3 start = entity->GetPos(), goal = GoalOf(target, info.enemy_mount_point, point);
  if (info.track_type != EnumRPGBattleEffectTrackType::Parabola) return FollowPath(*entity, info, {goal}, seconds);
  // The path gets a middle point, halfway between the ends and ParabolaHeight above the higher
  // one. From (0, 2, 0) to (10, 5, 0) with a height of 3 it is (5, 8, 0).
  Vector3 top = (start + goal) / 2;
  top.y = std::max(start.y, goal.y) + info.ParabolaHeight().AsFloat();
  FollowPath(*entity, info, {top, goal}, seconds);
}

void FlyThrough(const LogicSkillPlayer& cast, const HeldEffect& bullet, const Info& info, const LogicCharacter* target,
                const std::vector<Vector3Fix>& path, float seconds) {
  CardBattleEntity* entity = bullet.Get();
  if (!entity || path.empty()) return;
  const LogicCharacter& attacker = *cast.m_attacker;
  TurnToward(*entity, attacker.FaceForward().ToVector3(), 0);
  // The simulation's path lies at the height of a weapon; the shown one goes through the mount points.
  const Vector3 shift = target ? GoalOf(target, info.enemy_mount_point, {}) - path.front().ToVector3()
                               : entity->GetPos() - attacker.GetWeaponPosition().ToVector3();
  // One shift for all points keeps the shape of the path. If it begins at (0, 1, 0) and the
  // target's mount point is at (0, 3, 0), the shift is (0, 2, 0), and a later point (6, 1, 2)
  // becomes (6, 3, 2).
  std::vector<Vector3> points;
  for (const Vector3Fix& point : path) points.push_back(point.ToVector3() + shift);
  FollowPath(*entity, info, std::move(points), seconds);
}

void DisplayHit(LogicSkillPlayer& cast, const HeldEffect& bullet, const Info& info, const LogicCharacter* target) {
  const CardBattleEntity* entity = bullet.Get();
  // A place is needed for the hit: the target's, or that of a bullet that is still held.
  if (!target && !entity) return;
  const auto displayer = RPGBattleAttackDisplayerMgr::DisplayerOf(cast);
  const RPGBattleEffectInfo* record = info.bullet_hit_effect.get();
  const HeldEffect hit = target ? displayer->PlayEffectOnCharacter(target, record, false)
                                : displayer->PlayEffectOnWorld(entity->GetPos(), record, false);
  if (hit && entity && info.is_hit_effect_rotate) hit.Get()->SetRot(entity->GetRotateQua());
}

}  // namespace CardView::Bullets
