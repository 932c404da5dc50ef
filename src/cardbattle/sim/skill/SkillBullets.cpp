/*
 * Runs a bullet as a chain of timed steps. DisplayBullet takes a segment and makes one path per
 * destination; FollowPath then leads each path through PrepareBullet, FlyBullet and LandBullet,
 * and the landing strikes, hides the bullet and calls DisplayBullet again for the next hop. The
 * paths of a hop share one BulletHop, while m_attack_segment and m_livePathCount are shared by all
 * paths of the cast. The delays run whether or not there is a bullet to show, so hidden battles
 * keep the same timing.
 */
#include "base/runtime/Debuger.h"
#include "base/runtime/GameMistakes.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// Bullets that fly to their targets, strike with a segment of the skill and hop on. The simulation keeps only the time
// of a flight; the view computes the path. All of it goes on when the cast is over, until the battle is decided.

using BulletTarget = EnumBSMBulletTargetType;

// What the paths of one hop have in common. The segment is fixed at the start of the hop, because
// m_attack_segment may have moved on when the bullet strikes.
struct LogicSkillPlayer::BulletHop {
  std::shared_ptr<RPGBattleEffectBullet> info;
  int32_t left_ejection_count;
  BSMSkillSegment* segment;
  CharacterList targets;
};

struct LogicSkillPlayer::BulletPath {
  std::shared_ptr<const BulletHop> hop;
  LogicCharacter* target;  // none: the point
  Vector3Fix point;
  Shown bullet;
};

void LogicSkillPlayer::DisplayBullet(const std::shared_ptr<RPGBattleEffectBullet>& bullet_info) {
  if (NoNextAttackSegement()) return;
  if (bullet_info->IsPenetrate()) return ShootPenetratingBullet(bullet_info);
  DisplayBullet(bullet_info, bullet_info->ejection_count, nullptr, true);
}

void LogicSkillPlayer::DisplayBullet(const std::shared_ptr<RPGBattleEffectBullet>& bullet_info,
                                     int32_t left_ejection_count, const Shown& last_bullet, bool is_first) {
  // Zero hops left ends the chain, but the first flight is still made. An ejection count of 2
  // gives three flights: the first passes 2 on, the next two leave 1 and 0, and the landing after
  // that stops here. A negative count is not used up, so such a chain runs until one of the other
  // conditions or the limit on paths ends it.
  if (!m_damage_enabled || NoNextAttackSegement() || (left_ejection_count == 0 && !is_first)) return;
  // Fetched before the counter moves on, so this hop strikes with the current segment and the next
  // hop gets the following one. Bullets with a negative count or without damage leave the counter
  // alone.
  BSMSkillSegment* segment = NextAttackSegement();
  if (left_ejection_count >= 0 && !bullet_info->cant_damage) ++m_attack_segment;
  if (left_ejection_count > 0 && !is_first) --left_ejection_count;

  const auto hop = std::make_shared<BulletHop>(bullet_info, left_ejection_count, segment, CharacterList());
  std::vector<BulletPath> paths = GetBulletPaths(hop);
  if (!HasRoomForPaths(paths.size())) return;
  for (BulletPath& path : paths) {
    path.bullet =
        is_first ? DisplayEffect(bullet_info->bullet_effect, true) : DisplayNextBullet(*bullet_info, last_bullet);
    BattleView& view = mLogicBattleManager->View();
    if (path.bullet && !bullet_info->IsCurved())
      view.TurnBullet(path.bullet, *bullet_info, path.target, path.point, fp::_0);
    if (is_first || !bullet_info->is_turn) {
      PrepareBullet(path);
    } else {
      if (path.bullet) view.TurnBullet(path.bullet, *bullet_info, path.target, path.point, bullet_info->FixTurnTime());
      // A later bullet that has to turn first starts its preparation only after the turn.
      FollowPath(path, bullet_info->FixTurnTime(), &LogicSkillPlayer::PrepareBullet);
    }
  }
}

// One for each target. A bullet that goes straight ahead has none, and the hop of a penetrating one only counts.
std::vector<LogicSkillPlayer::BulletPath> LogicSkillPlayer::GetBulletPaths(const std::shared_ptr<BulletHop>& hop) {
  const RPGBattleEffectBullet& info = *hop->info;
  if (info.IsPenetrate()) return {};
  switch (info.target_type) {
    case BulletTarget::SkillSegmentTarget:
      hop->targets = GetSkillEffectTargetList(hop->segment, true, false);
      break;
    case BulletTarget::ClosestEnemy:
    case BulletTarget::FarestEnemy:
      hop->targets = GetTargetCardList(m_attacker, info.GetTargetType(hop->segment->skill_damage->target_type));
      break;
    case BulletTarget::EnemyCenter:
      // One path without a target, to the centre as it is at this moment.
      return {{hop, nullptr, GetEnemyCenter(m_attacker), nullptr}};
    case BulletTarget::Forward:
      break;
  }
  std::vector<BulletPath> paths;
  for (LogicCharacter* target : hop->targets) paths.push_back({hop, target, target->GetPosition(), nullptr});
  return paths;
}

// Every arrival starts another hop. With several targets and no end to the hops that would grow exponentially.
bool LogicSkillPlayer::HasRoomForPaths(size_t count) {
  constexpr int32_t kMostPaths = 1000;
  if (m_tooManyPaths) return false;
  // The hop is refused as a whole: with 998 live paths two more fit, three do not. After that the
  // flag refuses every later hop of this cast, even when landings have made room, and the mistake
  // is logged only once.
  if (m_livePathCount + static_cast<int32_t>(count) > kMostPaths) {
    m_tooManyPaths = true;
    LogMistake("Too many bullets in one cast of skill " + m_skill->skill_id);
    return false;
  }
  m_livePathCount += static_cast<int32_t>(count);
  return true;
}

Shown LogicSkillPlayer::DisplayNextBullet(const RPGBattleEffectBullet& bullet_info, const Shown& last_bullet) {
  if (mLogicBattleManager->m_skip_show) return nullptr;
  // A missing last bullet is only logged; the view is asked all the same.
  if (!last_bullet) {
    Debuger::LogError("DisplayBullet last_bullet_transform==null bullet_info.bullet_effect " +
                      (bullet_info.bullet_effect ? bullet_info.bullet_effect->fileName : "") + " skill_id " +
                      m_skill->skill_id);
  }
  return mLogicBattleManager->View().DisplayNextBullet(this, bullet_info, last_bullet);
}

void LogicSkillPlayer::FollowPath(const BulletPath& path, fp seconds, PathStep next) {
  // The callback holds the player and a copy of the path, and through it the hop and the shown
  // bullet, so all of them live until the step has run.
  mLogicBattleManager->mLogicFrameTimer->DelayFrame(LogicBattleUtil::TimeToFrame(seconds),
                                                    [self = Self(), path, next] { (self.get()->*next)(path); });
}

void LogicSkillPlayer::PrepareBullet(const BulletPath& path) {
  // The acceleration counts in ten-thousandths: 5000 gives a speed of 1.5 and cuts a wait of 0.3
  // seconds to 0.2. The flight and the other waits are not shortened.
  const fp speed = fp::_1 + fp(m_attacker->m_card->TotalAccelerateSkill()) / fp::_10000;
  FollowPath(path, path.hop->info->FixWaitingTimeBeforeFly() / speed, &LogicSkillPlayer::FlyBullet);
}

void LogicSkillPlayer::FlyBullet(const BulletPath& path) {
  const RPGBattleEffectBullet& info = *path.hop->info;
  if (path.bullet) {
    BattleView& view = mLogicBattleManager->View();
    view.FlyBullet(this, path.bullet, info, path.target, path.point, info.FixBulletFlyTime());
    view.PlaySound(BattleSound::SkillFire, m_attacker, m_skill->skill_index);
  }
  FollowPath(path, info.FixBulletFlyTime(), &LogicSkillPlayer::LandBullet);
}

void LogicSkillPlayer::LandBullet(const BulletPath& path) {
  const RPGBattleEffectBullet& info = *path.hop->info;
  // Given back before the next hop asks for room, so a chain with one target holds one place
  // however long it runs.
  --m_livePathCount;
  // Without a wait the damage is done before the next hop looks for its targets, so that search
  // sees its results.
  if (info.waiting_time_before_damage < 1) {
    HitByBullet(path);
  } else {
    FollowPath(path, info.FixWaitingTimeBeforeDamage(), &LogicSkillPlayer::HitByBullet);
  }
  if (info.waiting_time_after_fly < 1) {
    HideBullet(path);
  } else {
    FollowPath(path, info.FixWaitingTimeAfterFly(), &LogicSkillPlayer::HideBullet);
  }
  // Each landing starts its own hop and takes its own segment from the common counter, so three
  // bullets that land together may use up three segments.
  DisplayBullet(path.hop->info, path.hop->left_ejection_count, path.bullet, false);
}

void LogicSkillPlayer::HideBullet(const BulletPath& path) {
  if (path.bullet) mLogicBattleManager->View().HideBullet(path.bullet);
}

void LogicSkillPlayer::HitByBullet(const BulletPath& path) {
  const RPGBattleEffectBullet& info = *path.hop->info;
  // The damage is given to the hop's segment and not to this path's target alone.
  if (!info.cant_damage) DamageSkillSegmentTargets(path.hop->segment);
  // Only bullets at the segment's targets hit somebody; the others hit a point.
  LogicCharacter* target = info.IsDamageTarget() ? path.target : nullptr;
  mLogicBattleManager->View().DisplayBulletHit(this, path.bullet, info, target);
  if (!target || !info.bullet_delete_effect) return;
  // The place is forgotten together with the effect, or later moves would still find it by its
  // name.
  m_effectPlaces.Remove(info.bullet_delete_effect->fileName);
  mLogicBattleManager->View().DestroyEffect(this, info.bullet_delete_effect.get());
}
