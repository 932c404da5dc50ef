#include "cardbattle/sim/skill/PenetratingBullet.h"

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/unit/LogicCharacter.h"
#include "cardbattle/sim/unit/ReversedCamp.h"

fp PenetratingBullet::GetFlyTime() const {
  const fp time = BulletInfo->FixBulletFlyTime();
  return HasReentry() ? time / fp::_2 : time;
}

// The mover's callbacks know the bullet by a plain pointer: its owner ends a bullet before releasing it, and the
// schedule keeps it until the frame is over.
void PenetratingBullet::Shoot() {
  m_move_obj = std::make_shared<LogicMoveObject>(StartPos, mLogicBattleManager);
  m_move_obj->name = "PenetrateBullet_" + Attacker->mName;
  m_move_obj
      ->Move(PathList, GetFlyTime(),
             BulletInfo->IsCurved() ? EnumLogicMovePathType::CatmullRom : EnumLogicMovePathType::Linear)
      ->OnStart([this] { HandleMoveUpdate(); })
      ->OnStep([this] { HandleMoveUpdate(); })
      ->OnWaypointChange([this](int32_t way_point) { HandleWaypoint(way_point); })
      ->OnComplete([this] { HandleFlightEnd(); });
  m_move_obj->StartFrameUpdate();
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
  const fp ahead = FlyDir.x > fp::_0 ? -fp::_10000 : fp::_10000;
  for (const LogicCharacter* enemy : m_enemy_list) m_last_frame_bullet_distance.Set(enemy->m_card->id, ahead);
}

void PenetratingBullet::HandleMoveUpdate() {
  const CharacterList hits = GetBulletHitCharacterList();
  if (!hits.empty() && HitCallback) HitCallback(hits, hit_count);
  hit_count += static_cast<int32_t>(hits.size());
}

CharacterList PenetratingBullet::GetBulletHitCharacterList() {
  CharacterList hits;
  for (LogicCharacter* enemy : m_enemy_list) {
    const int32_t id = enemy->m_card->id;
    fp& lastDistance = m_last_frame_bullet_distance.At(id);
    const fp distance = m_move_obj->GetPosition().x - enemy->GetPosition().x;
    if (!enemy->m_card->is_dead) {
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
  if (fixmath::Abs(last_distance) <= DistanceToDest) return false;
  if (fixmath::Abs(distance) <= DistanceToDest) return true;
  return last_distance > fp::_0 ? distance < fp::_0 && FlyDir.x < fp::_0 : distance > fp::_0 && FlyDir.x > fp::_0;
}

void PenetratingBullet::HandleWaypoint(int32_t way_point) {
  if (ReentryPointIdx == -1 || way_point != ReentryPointIdx + 1) return;
  hitted_id.clear();
  if (ReentryCallback) ReentryCallback();
}

void PenetratingBullet::HandleFlightEnd() {
  if (!HasReentry()) return Complete();
  hitted_id.clear();
  const Vector3Fix home = Attacker->GetWeaponPosition();
  FlyDir = home - m_move_obj->GetPosition();
  m_move_obj->Move(home, GetFlyTime())
      ->OnStart([this] { HandleMoveUpdate(); })
      ->OnStep([this] { HandleMoveUpdate(); })
      ->OnComplete([this] { Complete(); });
  if (m_bullet_entity) {
    mLogicBattleManager->View().FlyBullet(m_player, m_bullet_entity, *BulletInfo, Attacker, home, GetFlyTime());
  }
}

void PenetratingBullet::Complete() {
  if (OnCompleteCallback) OnCompleteCallback();
}

void PenetratingBullet::Destroy() {
  EndFrameUpdate();
  if (m_bullet_entity) mLogicBattleManager->View().HideBullet(m_bullet_entity);
}

void PenetratingBullet::Pause() {
  LogicFrameUpdateObject::Pause();
  m_move_obj->Pause();
}

void PenetratingBullet::Resume() {
  LogicFrameUpdateObject::Resume();
  m_move_obj->Resume();
}

void PenetratingBullet::EndFrameUpdate() {
  LogicFrameUpdateObject::EndFrameUpdate();
  m_move_obj->StopMove();
  m_move_obj->EndFrameUpdate();
}
