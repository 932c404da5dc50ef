#pragma once

#include <set>

#include "cardbattle/sim/core/Mover.h"
#include "cardbattle/sim/data/SkillShow.h"

// A bullet that flies through the enemy line and hits everybody whom it passes once. One with a way back turns round at
// the end of its path, flies to its shooter and may hit each of them once more.
//
// A mover carries it and keeps it in memory until the flight ends. It hits whoever comes within its reach along the
// field, and whoever it has jumped over since the step before. The skill player that shoots it deals the damage, and
// ends it with the cast.
class PenetratingBullet : public LogicFrameUpdateObject {
 public:
  using LogicFrameUpdateObject::LogicFrameUpdateObject;

  static constexpr fp DistanceToDest = fp(3) / fp(10);

  void Shoot();
  void Destroy();  // it hits nobody any more
  bool HasReentry() const { return BulletInfo->is_reentry; }
  fp GetFlyTime() const;  // seconds, one way

  void Pause() override;  // with the mover, as the next two
  void Resume() override;
  void EndFrameUpdate() override;

  Vector3Fix FlyDir;  // only the sign of x counts
  LogicCharacter* Attacker = nullptr;
  std::function<void(const CharacterList& hits, int32_t hits_before)> HitCallback;
  std::function<void()> OnCompleteCallback;  // at the end of the flight, there and back
  Vector3Fix StartPos;
  Shown m_bullet_entity;
  std::vector<Vector3Fix> PathList;  // without the start
  std::shared_ptr<RPGBattleEffectBullet> BulletInfo;
  int32_t TargetPointIdx = -1;   // in the path
  int32_t ReentryPointIdx = -1;  // the point behind which everybody may be hit again; -1: none
  std::function<void()> ReentryCallback;
  LogicSkillPlayer* m_player = nullptr;  // the skill player whose view shows it
  LogicCharacter* m_target = nullptr;    // the unit that the shown bullet flies through, if any

 private:
  std::shared_ptr<PenetratingBullet> Self() { return std::static_pointer_cast<PenetratingBullet>(shared_from_this()); }
  void RememberEnemies();
  void HandleMoveUpdate();
  void HandleWaypoint(int32_t way_point);
  CharacterList GetBulletHitCharacterList();
  bool IsHit(fp last_distance, fp distance) const;
  void HandleFlightEnd(LogicMoveObject& mover);
  void Complete();

  CharacterList m_enemy_list;
  Engine::Dictionary<int32_t, fp> m_last_frame_bullet_distance;  // by card id: how far the bullet was past the enemy
  std::set<int32_t> hitted_id;
  int32_t hit_count = 0;
  std::weak_ptr<LogicMoveObject> m_mover;  // in the battle's schedule during the flight
};
