/*
 * Steers a bullet along its path and reports whom it hits. Shoot gives the path to a mover, whose
 * steps come back to HandleMoveUpdate, which tests the remembered enemies and passes new hits on.
 * The mover's callbacks own the bullet while the bullet holds the mover only weakly, so the two
 * form no cycle.
 */
#include "cardbattle/sim/skill/PenetratingBullet.h"

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/unit/LogicCharacter.h"
#include "cardbattle/sim/unit/ReversedCamp.h"

fp PenetratingBullet::GetFlyTime() const {
  // With a way back each leg takes half the time: 2 seconds become 1 out and 1 home.
  const fp time = BulletInfo->FixBulletFlyTime();
  return HasReentry() ? time / fp::_2 : time;
}

void PenetratingBullet::Shoot() {
  const auto mover = std::make_shared<LogicMoveObject>(StartPos, mLogicBattleManager);
  m_mover = mover;
  mover->name = "PenetrateBullet_" + Attacker->mName;
  mover
      ->Move(PathList, GetFlyTime(),
             BulletInfo->IsCurved() ? EnumLogicMovePathType::CatmullRom : EnumLogicMovePathType::Linear)
      ->OnStart([self = Self()] { self->HandleMoveUpdate(); })
      ->OnStep([self = Self()] { self->HandleMoveUpdate(); })
      ->OnWaypointChange([self = Self()](int32_t way_point) { self->HandleWaypoint(way_point); })
      ->OnComplete([self = Self()] { self->HandleFlightEnd(*self->m_mover.lock()); });
  mover->StartFrameUpdate();
  if (m_bullet_entity) {
    mLogicBattleManager->View().FlyPenetratingBullet(m_player, m_bullet_entity, *BulletInfo, m_target, PathList,
                                                     GetFlyTime());
  }
  RememberEnemies();
}

// All of them count as far ahead. So the first test also hits those who stand behind the shooter.
void PenetratingBullet::RememberEnemies() {
  const ReversedCamp reversed(Attacker->m_card);
  m_enemy_list = mLogicBattleManager->GetEnemyCampCharacterList(Attacker, true);
  // A distance is the bullet's x minus the enemy's, so in a flight to the right it is negative for
  // an enemy ahead.
  const fp ahead = FlyDir.x > fp::_0 ? -fp::_10000 : fp::_10000;
  for (const LogicCharacter* enemy : m_enemy_list) m_last_frame_bullet_distance.Set(enemy->m_card->id, ahead);
}

void PenetratingBullet::HandleMoveUpdate() {
  const CharacterList hits = GetBulletHitCharacterList();
  // The callback gets the count from before this step: steps with two hits and then one pass 0 and
  // then 2. The turn does not reset it.
  if (!hits.empty() && HitCallback) HitCallback(hits, hit_count);
  hit_count += static_cast<int32_t>(hits.size());
}

CharacterList PenetratingBullet::GetBulletHitCharacterList() {
  CharacterList hits;
  const fp place = m_mover.lock()->GetPosition().x;
  for (LogicCharacter* enemy : m_enemy_list) {
    const int32_t id = enemy->m_card->id;
    fp& lastDistance = m_last_frame_bullet_distance.At(id);
    const fp distance = place - enemy->GetPosition().x;
    if (!enemy->m_card->is_dead) {
      // The distance of a hit enemy rests at its value from the step of the hit. When hitted_id is
      // cleared, the next test starts from there, so the bullet has to come near anew.
      if (hitted_id.contains(id)) continue;
      if (IsHit(lastDistance, distance)) {
        hits.push_back(enemy);
        hitted_id.insert(id);
      }
    }
    lastDistance = distance;
  }
  return hits;
}

bool PenetratingBullet::IsHit(fp last_distance, fp distance) const {
  // Flying right with a reach of 0.3, a step from -0.5 to -0.2 hits by reach and one from -0.5 to
  // 0.4 by the jump. A step that starts at 0.2 does not hit, as the bullet was near already.
  if (fixmath::Abs(last_distance) <= DistanceToDest) return false;
  if (fixmath::Abs(distance) <= DistanceToDest) return true;
  return last_distance > fp::_0 ? distance < fp::_0 && FlyDir.x < fp::_0 : distance > fp::_0 && FlyDir.x > fp::_0;
}

void PenetratingBullet::HandleWaypoint(int32_t way_point) {
  if (ReentryPointIdx == -1 || way_point != ReentryPointIdx + 1) return;
  hitted_id.clear();
  if (ReentryCallback) ReentryCallback();
}

void PenetratingBullet::HandleFlightEnd(LogicMoveObject& mover) {
  if (!HasReentry()) return Complete();
  hitted_id.clear();
  // Taken at the turn, so a shooter that has moved since the shot is still met. The new sign of
  // FlyDir.x lets IsHit notice jumps on the way home.
  const Vector3Fix home = Attacker->GetWeaponPosition();
  FlyDir = home - mover.GetPosition();
  mover.Move(home, GetFlyTime())
      ->OnStart([self = Self()] { self->HandleMoveUpdate(); })
      ->OnStep([self = Self()] { self->HandleMoveUpdate(); })
      ->OnComplete([self = Self()] { self->Complete(); });
  if (m_bullet_entity) {
    mLogicBattleManager->View().FlyBullet(m_player, m_bullet_entity, *BulletInfo, Attacker, home, GetFlyTime());
  }
}

void PenetratingBullet::Complete() {
  if (const auto mover = m_mover.lock()) mover->EndFrameUpdate();
  if (OnCompleteCallback) OnCompleteCallback();
}

void PenetratingBullet::Destroy() {
  EndFrameUpdate();
  if (m_bullet_entity) mLogicBattleManager->View().HideBullet(m_bullet_entity);
}

void PenetratingBullet::Pause() {
  LogicFrameUpdateObject::Pause();
  if (const auto mover = m_mover.lock()) mover->Pause();
}

void PenetratingBullet::Resume() {
  LogicFrameUpdateObject::Resume();
  if (const auto mover = m_mover.lock()) mover->Resume();
}

void PenetratingBullet::EndFrameUpdate() {
  LogicFrameUpdateObject::EndFrameUpdate();
  // The locked pointer keeps the mover alive through both calls below.
  const auto mover = m_mover.lock();
  if (!mover) return;
  mover->StopMove();
  mover->EndFrameUpdate();
}
