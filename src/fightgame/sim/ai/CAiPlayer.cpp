/*
 * Moves a teammate between idle, follow, approach and combat, one state step at a time. The idle
 * step first takes the living leader as `mFollowTarget`; scanning and following need him.
 * ScanEnemy records an enemy and hands over to ToApproachtar, which asks ChangeSkillFromDistance
 * whether he can attack at once or has to walk. That choice also sets `mSkillMaxRange`, against
 * which the approach step measures the target. Approach and follow share `mLastApproachPlanTime`,
 * so a plan made in one state counts in the other.
 */
#include "fightgame/sim/ai/CAiPlayer.h"

#include "base/math/PortableMath.h"
#include "fightgame/sim/ai/CAiMasterPlayer.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/creatures/CPlayer.h"
#include "fightgame/sim/stage/FightStage.h"
#include "fightgame/sim/stage/SpecialCases.h"

namespace MavoGame {
namespace {

constexpr int32_t s_CheckToFollowInterval = 300;
constexpr int64_t kShortestApproach = FixedMath::Create(5);
constexpr int64_t kInSlot = FixedMath::Create(3);
constexpr float kAlignedDegrees = 10;
// An index into `mSkillIdList`, not into the hero's initial skills: energy skills and skipped rows
// don't count. From initial skills 11, 12 and 13, of which 12 costs energy, the list is {11, 13},
// and 13 stands at index 1.
constexpr size_t kPassiveSkillIndex = 1;

}  // namespace

CAiPlayer::CAiPlayer(CPlayer& hero) : CAiCreature(hero), m_hero(hero) {}

void CAiPlayer::Init() {
  ToIdle();
  const StageTables& tables = m_stage.Tables();
  if (const HeroCsvData* row = tables.Hero(m_hero.GetHeroID())) {
    const bool isWide = SpecialCases::IsWideMap(m_stage.Map().GetSceneId());
    TakeSlot(row->FollowPos1, isWide ? SpecialCases::kWideFollowDistance : row->ToFollowDis);
    maxScanDis = row->ScanDis;
  }
  mSkillIdList.clear();
  for (const PlayerInitSkillCsvInfo* initial : tables.InitialSkills(m_hero.GetHeroID())) {
    const SkillCsvInfo* skill = tables.Skill(initial->nSkillId);
    // An attribute skill needs no row there, and a skill without one would stop every choice.
    if (!skill && initial->IsAttrSkill) continue;
    if (skill && skill->isCostEnergy) {
      mUltimateSkillId = skill->Id;
    } else {
      mSkillIdList.push_back(initial->nSkillId);
    }
  }
}

void CAiPlayer::TakeSlot(Engine::Vector3 followPos, float toFollowDis) {
  mFollowPos = followPos;
  // The slot's distance from the leader is the length of its offset: (3, 0, 4) gives 5.
  // AiLogicFollow lets him stop anywhere that near to the leader.
  mFollowDis = Portable::Root(followPos.SquaredLength());
  maxToFollowDis = toFollowDis;
}

void CAiPlayer::ChangeFollowPos() {
  const int32_t rowId = SpecialCases::SwappedSlotRow(m_hero.GetPropNum(CREATURE_PROPID_INDEX));
  if (const HeroCsvData* row = rowId != 0 ? m_stage.Tables().Hero(rowId) : nullptr)
    TakeSlot(row->FollowPos, row->ToFollowDis);
}

Vector2d CAiPlayer::GetFollowPos() const {
  if (!mFollowTarget || mFollowTarget->IsDie()) return {};
  return mFollowTarget->GetPos() + CAlgo::TurnOffset(mFollowPos, mFollowTarget->GetDir());
}

bool CAiPlayer::CheckNeedFollow(int32_t frameId) {
  // An enemy holds him in the fight however far the leader has gone. These refusals leave the
  // timer alone; only a check that measures the distance starts the 300 ms again.
  if (!mFollowTarget || HasEnemy() || (frameId - mLastCheckToFollowFrame) * kFrameMs < s_CheckToFollowInterval)
    return false;
  mLastCheckToFollowFrame = frameId;
  return m_hero.DistanceTo(*mFollowTarget) > FixedMath::Create(maxToFollowDis);
}

void CAiPlayer::ToFollow() {
  DelEnemy();
  m_hero.SetState(State_Approach, false);
  mIsFollowMode = true;
  ChangeState(EAiState::AiState_Follow);
}

bool CAiPlayer::ScanEnemy() {
  const CCreature* enemy = mFollowTarget ? m_stage.Map().ScanEnemy(m_hero, FixedMath::Create(maxScanDis)) : nullptr;
  if (!enemy || IsPausedMonster(*enemy)) return false;
  TakeEnemy(*enemy);
  ToApproachtar();
  return true;
}

std::optional<CAiPlayer::SkillChoice> CAiPlayer::ChangeSkillFromDistance(const CCreature& target) {
  // Leaving here keeps the `mSkillMaxRange` of an earlier choice; past this line it is -1 until a
  // ready skill is found.
  if (mSkillIdList.empty() || !m_hero.CanUseSkillNow(0)) return std::nullopt;
  mSkillMaxRange = -1;
  const int64_t distance = m_hero.DistanceTo(target);
  // From the last skill to the first, so later ones take precedence. At distance 4, a ready last
  // skill with range 3 is passed over, and the one before it, ready with range 6, is returned. A
  // range equal to the distance isn't enough.
  for (size_t index = mSkillIdList.size(); index-- > 0;) {
    const SkillChoice choice{mSkillIdList[index], index == kPassiveSkillIndex};
    const std::optional<int64_t> range = RangeOf(choice.skillId);
    if (!range) return std::nullopt;
    if (!(choice.isPassive ? m_hero.CanUsePassiveSkill() : m_hero.SkillIsSkillCooldowned(choice.skillId))) continue;
    mSkillMaxRange = distance;
    if (distance >= *range) continue;
    if (choice.isPassive) m_hero.ResetUseBulletCount();
    return choice;
  }
  return std::nullopt;
}

bool CAiPlayer::ToApproachtar() {
  if (m_hero.IsDie()) return false;
  CCreature* target = LivingEnemy();
  if (!target) {
    DelEnemy();
    ToIdle();
    return false;
  }
  const bool hasSkill = ChangeSkillFromDistance(*target).has_value();
  m_hero.SetState(State_Approach, true);
  if (hasSkill) {
    ToAttack();
    return true;
  }
  const Vector2d pos = target->IsPlayer() ? PlaceAround(*target, FixedMath::ToFloat(mSkillMaxRange))
                                          : PointTowards(*target, mSkillMaxRange);
  if (m_hero.IsCanDoAction() && m_hero.GetPos().Distance(pos) >= kShortestApproach) m_hero.MoveTo(pos, 0, kMoveByAi);
  mCurApproachPos = target->GetPos();
  mLastApproachPlanTime = m_stage.Frame();
  ChangeState(EAiState::AiState_Approach);
  return true;
}

SystemMessageKey CAiPlayer::ToUltimateSkill() {
  if (m_hero.IsDie()) return SYSMSG_DIE;
  if (mUltimateSkillId < 1) return SYSMSG_INVALIDSKILL;
  const CCreature* target = LivingEnemy();
  if (!target) return SYSMSG_InvalidTarget;
  // A skill without a range gives an empty optional, which compares as less than any number, so it
  // ends here as out of range. Unlike in ChangeSkillFromDistance, a target exactly at the range is
  // reached.
  if (m_hero.DistanceTo(*target) > RangeOf(mUltimateSkillId)) return SYSMSG_OUTRANGE;
  return m_hero.SkillIsSkillCooldowned(mUltimateSkillId) ? UseSkillOn(mUltimateSkillId, *target) : SYSMSG_COOLDOWNING;
}

// Needs `mFollowTarget`, which AiLogicIdle and AiLogicFollow test before they get here.
bool CAiPlayer::IsInOpeningWalk() const {
  return m_stage.IsSolo() && mFollowTarget->GetAiMaster() && mFollowTarget->GetAiMaster()->IsWalkingToStartPoint();
}

void CAiPlayer::AiLogicIdle(int32_t frameId) {
  if (!mFollowTarget) {
    const CPlayer* leader = m_stage.Players().GetLeader();
    if (leader && !leader->IsDie()) mFollowTarget = leader;
    return;
  }
  if (IsInOpeningWalk()) return;
  // Without an enemy, this step leads to an approach or to following; with one, it changes
  // nothing.
  if (CheckNeedFollow(frameId) || (!HasEnemy() && !ScanEnemy())) ToFollow();
}

// The start of a step in combat or on the approach.
bool CAiPlayer::LeavesFight(int32_t frameId) {
  if (!mFollowTarget) {
    ToIdle();
    return true;
  }
  if (!CheckNeedFollow(frameId)) return false;
  ToFollow();
  return true;
}

void CAiPlayer::AiLogicCombat(int32_t frameId) {
  if (LeavesFight(frameId)) return;
  const CCreature* target = LivingEnemy();
  if (!target) {
    if (!ScanEnemy()) ToIdle();
  } else if (const std::optional<SkillChoice> choice = ChangeSkillFromDistance(*target)) {
    UseSkillOn(choice->skillId, *target);
  } else {
    ToApproachtar();
  }
}

void CAiPlayer::AiLogicApproach(int32_t frameId) {
  if (LeavesFight(frameId)) return;
  const CCreature* target = LivingEnemy();
  if (!target) return ToIdle();
  // With `mSkillMaxRange` at -1 no distance passes, so he can't attack from here until a later
  // choice finds a ready skill.
  if (m_hero.DistanceTo(*target) <= mSkillMaxRange) return ToAttack();
  if (m_hero.IsWalking() ? MustPlanAgain(mLastApproachPlanTime, frameId, mCurApproachPos, *target)
                         : !m_hero.IsLimitMove()) {
    ToApproachtar();
  }
}

void CAiPlayer::AiLogicFollow(int32_t frameId) {
  if (!mFollowTarget || !mIsFollowMode) return ToIdle();
  if (!IsPlanOld(mLastApproachPlanTime, frameId)) return;
  if (ScanEnemy()) {
    mIsFollowMode = false;
    return;
  }
  Vector2d pos = GetFollowPos();
  // A slot where he can't go is replaced by his own place, at distance 0, so the next test takes
  // him as arrived.
  if (!m_stage.Map().IsCanGo(pos)) pos = m_hero.GetPos();
  if (m_hero.GetPos().Distance(pos) <= kInSlot || m_hero.DistanceTo(*mFollowTarget) <= FixedMath::Create(mFollowDis)) {
    // Facing 30 degrees away from the leader, he stays in follow mode and is turned; a later step
    // that finds less than 10 ends the mode, and the one after it goes to idle.
    mIsFollowMode = CAlgo::AngleBetween(m_hero.GetDir(), mFollowTarget->GetDir()) >= kAlignedDegrees;
    if (mIsFollowMode) m_hero.SetDir(mFollowTarget->GetDir());
    return;
  }
  mLastApproachPlanTime = frameId;
  if (pos.EqualsZero()) return;
  m_hero.MoveTo(pos, FollowSpeed(), kMoveByAi);
  mCurApproachPos = pos;
}

int64_t CAiPlayer::FollowSpeed() const {
  if (IsInOpeningWalk()) return 2 * m_hero.GetSpeed();
  if (!SpecialCases::IsWideMap(m_stage.Map().GetSceneId())) return m_hero.GetSpeed();
  return Engine::ToInteger<int64_t>(static_cast<double>(m_hero.GetSpeed()) * SpecialCases::kWideFollowSpeed);
}

void CAiPlayer::AddTo(Hash& hash) const {
  CAiCreature::AddTo(hash);
  // The leader counts as present or absent, since a pointer's value would differ from run to run.
  hash.Add(mFollowTarget != nullptr, mIsFollowMode, mLastCheckToFollowFrame, mLastApproachPlanTime,
           Vector2d(mFollowPos), mSkillMaxRange, mCurApproachPos);
}

}  // namespace MavoGame
