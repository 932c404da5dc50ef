#include <algorithm>

#include "base/runtime/Debuger.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/BattleConfig.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/skill/PenetratingBullet.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// How a cast shoots a bullet through the enemy line, and what it does to those whom the bullet hits.

using BulletTarget = EnumBSMBulletTargetType;

void LogicSkillPlayer::ShootPenetratingBullet(const std::shared_ptr<RPGBattleEffectBullet>& bullet_info) {
  int32_t targetPoint = -1;
  LogicCharacter* target = nullptr;
  std::vector<Vector3Fix> path = GetPenetrateBulletPathList(*bullet_info, targetPoint, target);
  if (path.empty()) return;
  const Vector3Fix weapon = m_attacker->GetWeaponPosition();
  if (bullet_info->target_type == BulletTarget::Forward) path[0] = path[0] + (weapon - m_attacker->GetPosition());

  const auto bullet = std::make_shared<PenetratingBullet>(mLogicBattleManager);
  bullet->m_player = this;
  bullet->m_target = target;
  bullet->StartPos = weapon;
  bullet->PathList = std::move(path);
  bullet->BulletInfo = bullet_info;
  bullet->FlyDir = m_attacker->FaceForward();
  bullet->TargetPointIdx = targetPoint;
  bullet->Attacker = m_attacker;
  // The bullet ends with the cast, so it needs no share of it, and both can be freed. One that is shot in the frame of
  // the break has missed that end: it flies on, and keeps the cast in memory meanwhile.
  bullet->OnCompleteCallback = [this, bullet = bullet.get(), share = m_isDestroyed ? Self() : nullptr] {
    DisplayBullet(bullet->BulletInfo, bullet->BulletInfo->ejection_count, nullptr, false);
    if (bullet->m_bullet_entity) mLogicBattleManager->View().HideBullet(bullet->m_bullet_entity);
  };
  bullet->ReentryCallback = [this] { ++m_attack_segment; };
  bullet->HitCallback = [this, bullet = bullet.get()](const CharacterList& units, int32_t hits_before) {
    PenetrateBulletHitCallback(units, *bullet->BulletInfo, hits_before, *bullet);
  };
  bullet->m_bullet_entity = DisplayEffect(bullet_info->bullet_effect, true);
  bullet->Shoot();
  if (!m_isDestroyed) m_frame_update_obj_list.push_back(bullet);
}

std::vector<Vector3Fix> LogicSkillPlayer::GetPenetrateBulletPathList(const RPGBattleEffectBullet& bullet_info,
                                                                     int32_t& target_point_idx,
                                                                     LogicCharacter*& target) {
  const Vector3Fix direction = m_attacker->FaceForward().normalized();
  if (bullet_info.target_type == BulletTarget::EnemyCenter) return {};
  if (bullet_info.target_type == BulletTarget::Forward) {
    fp length = bullet_info.FixFlyDistance();
    if (length == fp::_0) length = RPGBattleConfig::GetAttackConfig().penetrating_bullet_fly_distance;
    return {m_attacker->GetPosition() + direction * length};
  }
  const EnumBSMTargetType rule = bullet_info.GetTargetType(NextAttackSegement()->skill_damage->target_type);
  const CharacterList targets = GetTargetCardList(m_attacker, rule);
  if (targets.empty()) {
    Debuger::LogError("GetBulletPathList target count = 0!!!!!!!");
    return {};
  }
  std::vector<Vector3Fix> path;
  target = targets.front();
  const Vector3Fix goal = target->GetWeaponPosition();
  for (const EnumRPGBattleEffectRoutineType point : bullet_info.routine_list) {
    if (point != EnumRPGBattleEffectRoutineType::AfterTarget) continue;
    target_point_idx = static_cast<int32_t>(path.size());
    path.push_back(goal);
    path.push_back(goal + direction * bullet_info.FixTargetOverMoveDistance());
  }
  return path;
}

// With a number of hits, each of them takes the next segment. Without one, all take the current one; 0 counts as one
// hit in each report.
void LogicSkillPlayer::PenetrateBulletHitCallback(const CharacterList& hit_character_list,
                                                  const RPGBattleEffectBullet& bullet_info, int32_t hitted_count,
                                                  PenetratingBullet& bullet) {
  const bool wasDestroyed = m_isDestroyed;
  const int32_t most = bullet_info.penetratation_count;
  if ((most >= 1 && hitted_count >= most) || NoNextAttackSegement()) return;
  for (LogicCharacter* unit : hit_character_list) {
    ++hitted_count;
    BSMSkillSegment* segment = NextAttackSegement();
    if (bullet_info.target_type == BulletTarget::SkillSegmentTarget) {
      const CharacterList targets = GetTargetCardList(m_attacker, segment);
      if (std::ranges::find(targets, unit) == targets.end()) continue;
    }
    if (most >= 1) ++m_attack_segment;
    mLogicBattleManager->View().DisplayBulletHit(this, bullet.m_bullet_entity, bullet_info, unit);
    mLogicBattleManager->m_battle_data.CurrentSkillSegmentTarget = unit;
    DamageSkillSegmentTargets(segment);
    if (m_isDestroyed != wasDestroyed) return;  // and the bullet with it
    if ((most != -1 && hitted_count >= most) || NoNextAttackSegement()) {
      if (bullet_info.penetrate_end_destroy) bullet.Destroy();
      return;
    }
  }
}
