/*
 * Decides for one monster whether it patrols, wanders, chases, attacks or returns home. Idle finds
 * a target and passes it to ToApproachtar, which picks a skill, stores its range in mSkillMaxRange
 * and either starts combat or walks; combat goes back to ToApproachtar when the target is out of
 * that range. Monsters with the same TeamId share a target through TeamTauntTargetId. Init must
 * run before the first step, because it resets the target, the timers and the skill sequence.
 */
#include "fightgame/sim/ai/CAiMonster.h"

#include "base/runtime/GameMistakes.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/creatures/CPlayer.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

constexpr int64_t s_ResetApproachDis = FixedMath::Create(100);  // a target beyond it is given up
// A returning monster counts as home within this distance.
constexpr int64_t kNearHome = FixedMath::Create(3);
constexpr int32_t kSirenSound = 400002;

}  // namespace

CAiMonster::CAiMonster(CMonster& monster) : CAiCreature(monster), m_monster(monster) {}

void CAiMonster::Init() {
  // Comes before InitTarget, because it forgets the enemy that InitTarget then chooses.
  CleanUp();
  ToIdle();
  InitTarget();
  // What comes before the first shot waits for an event to wake it.
  IsPause = m_monster.PauseAi || m_stage.Shots().GetCurShotID() < 0;
  const auto rotation =
      m_stage.Tables().rotations.GetSkillSequence(m_monster.GetMonsterID(), CsvBossSkillSequence::Condition::Default);
  // Without a default rotation the sequence is empty, and skills are chosen by distance instead.
  _fixedSkillSeq = rotation ? *rotation : std::vector<int32_t>();
  _skillSeqIndex = 0;
}

void CAiMonster::CleanUp() {
  // Names the base version on purpose of scope: the override would also clear the team's target.
  CAiCreature::DelEnemy();
  mContinuePatrol = mPatrolEnd = false;
  // A timer below zero makes the first ScanEnemy search at once.
  mScanTimer = -1;
  mIndexOfMoveTo = 1;
  mSkillMaxRange = 0;
}

void CAiMonster::InitTarget() {
  if (!m_monster.IsDie() && m_stage.Players().GetLeader()) TargetMostTaunting();
}

bool CAiMonster::TargetMostTaunting() {
  const CPlayer* hero = m_stage.Players().GetMaxTauntPlayer();
  if (!hero) return false;
  TakeEnemy(*hero);
  for (const auto& [uid, other] : m_stage.Monsters().All()) {
    // Each monster of the team gets the uid, so those without an enemy of their own join in from
    // their idle step.
    if (other->TeamId == m_monster.TeamId) other->TeamTauntTargetId = mCurEnemyId;
  }
  return true;
}

bool CAiMonster::ScanEnemy() {
  // Counts down only when called. With a ScanInterval of 500 and frames of, say, 50 ms, the tenth
  // call after a search searches again; the calls between return false, as does a search that
  // finds no hero.
  mScanTimer -= kFrameMs;
  if (mScanTimer > 0) return false;
  mScanTimer = m_monster.GetAi().ScanInterval;
  if (!TargetMostTaunting()) return false;
  // A ResetTargetDist below 1 means that the monster doesn't chase, so it goes straight to combat.
  if (m_monster.GetAi().ResetTargetDist < 1) {
    ToAttack();
  } else {
    ToApproachtar();
  }
  return true;
}

void CAiMonster::ToIdle() {
  CAiCreature::ToIdle();
  // Undoes the doubling that ToApproachtar applies.
  m_monster.SetPropNum(CREATURE_PROPID_MOVESPEEDLEVEL, m_monster.Row().lMoveSpeed);
}

void CAiMonster::DelEnemy() {
  // Has to come before the base call, which resets the mCurEnemyId compared here.
  if (m_monster.TeamTauntTargetId == mCurEnemyId) m_monster.TeamTauntTargetId = kNoEnemy;
  CAiCreature::DelEnemy();
}

void CAiMonster::GiveUp() {
  DelEnemy();
  ToIdle();
}

void CAiMonster::AiLogicIdle(int32_t frameId) {
  if (m_monster.m_PatrolId >= 1 && !mPatrolEnd) return StartPatrol();
  // The team's target comes without its class, so the planning drops it again: a monster only attacks whom it has
  // found.
  const bool takesTeamTarget = mCurEnemyId == kNoEnemy && m_monster.TeamTauntTargetId >= 0;
  if (takesTeamTarget) mCurEnemyId = m_monster.TeamTauntTargetId;
  if (takesTeamTarget || HasEnemy()) {
    ToApproachtar();
  } else if (!ScanEnemy()) {
    Wander(frameId);
  }
}

void CAiMonster::Wander(int32_t frameId) {
  const MonsterAICSV& row = m_monster.GetAi();
  if (row.RandMoveTime < 1 || m_monster.IsWalking() ||
      (frameId - m_monster.LastRandMoveTime) * kFrameMs <= row.RandMoveTime)
    return;
  m_monster.LastRandMoveTime = frameId;
  // Starts from the home place, not from where the monster stands, so repeated walks don't carry
  // it farther and farther away.
  Vector2d pos = m_monster.m_DefaultPos;
  m_stage.Map().findRandomPos(pos, row.MoveDistance, true);
  m_monster.MoveTo(pos, 0, kMoveByAi);
}

bool CAiMonster::IsBeyondLeash() const {
  const int32_t leash = m_monster.GetAi().ResetTargetDist;
  return leash >= 1 && !m_monster.CheckState(State_Revert) &&
         m_monster.GetPos().Distance(m_monster.m_DefaultPos) > FixedMath::Create(leash);
}

bool CAiMonster::ToApproachtar() {
  if (m_monster.IsDie()) return false;
  m_monster.SetState(State_Approach, true);
  m_monster.SetPropNum(CREATURE_PROPID_MOVESPEEDLEVEL, 2 * m_monster.Row().lMoveSpeed);
  if (IsBeyondLeash()) {
    // Too far from home: the monster walks back without its enemy. State_Revert keeps
    // IsBeyondLeash from answering true again, and the approach state lets AiLogicApproach watch
    // over the return.
    m_monster.MoveTo(m_monster.m_DefaultPos, 0, kMoveByAi);
    DelEnemy();
    m_monster.SetState(State_Revert, true);
    ChangeState(EAiState::AiState_Approach);
    return false;
  }
  CCreature* target = LivingEnemy();
  if (!target) {
    GiveUp();
    return false;
  }
  // Only looks at the sequence; the index advances in GetSkillFromFixedSkillSeq, when the skill is
  // really taken.
  const int32_t skillId = _fixedSkillSeq.empty() ? ChangeSkillFromDistance(*target) : _fixedSkillSeq[_skillSeqIndex];
  const std::optional<int64_t> range = RangeOf(skillId);
  if (!range) {
    LogMistake("", "找不到对应的技能数据:{0}", {skillId});
    return false;
  }
  mSkillMaxRange = *range;
  // Strictly less here, while AiLogicApproach also accepts equality: a monster at exactly the
  // range gets a walk order now and attacks in its next step.
  if (m_monster.DistanceTo(*target) < mSkillMaxRange) {
    ToAttack();
  } else if (m_monster.GetAi().ResetTargetDist < 1) {
    GiveUp();
  } else {
    m_monster.MoveTo(GetBestPos(*target), 0, kMoveByAi);
    // Keeps where the target stood, not where the monster is going, because MustPlanAgain measures
    // how far the target has moved since.
    m_CurApproachPos = target->GetPos();
    ChangeState(EAiState::AiState_Approach);
  }
  return true;
}

Vector2d CAiMonster::GetBestPos(CCreature& target) {
  // Ordinary monsters spread around a hero, one unit inside their range: a range of 5 puts them at
  // 4. Bosses, and monsters whose target is no hero, go straight ahead.
  if (!target.IsPlayer() || m_monster.IsBoss()) return PointTowards(target, mSkillMaxRange);
  return PlaceAround(target, FixedMath::ToFloat(mSkillMaxRange) - 1);
}

// Taunt counts only without a living target. A taunter that has died is answered this one last time.
CCreature* CAiMonster::EnemyOrTaunter() {
  CCreature* enemy = LivingEnemy();
  const int64_t tauntId = m_monster.CurTauntId();
  if (enemy || tauntId == TauntTable::kNobody) return enemy;
  CCreature* taunter = m_stage.GetCreature(mCurEnemyType, tauntId);
  if (taunter && !taunter->IsDie()) {
    mCurEnemyId = tauntId;
  } else {
    m_monster.ClearTaunt(tauntId);
  }
  return taunter;
}

void CAiMonster::AiLogicApproach(int32_t frameId) {
  // On its way home the monster ignores targets. If it has stopped too early, it is sent off
  // again; once near home it drops the flag, and the next step deals with targets as usual.
  if (m_monster.CheckState(State_Revert)) {
    if (m_monster.GetPos().Distance(m_monster.m_DefaultPos) < kNearHome) {
      m_monster.SetState(State_Revert, false);
    } else if (!m_monster.IsWalking()) {
      m_monster.MoveTo(m_monster.m_DefaultPos, 0, kMoveByAi);
    }
    return;
  }
  const CCreature* target = EnemyOrTaunter();
  if (!target) return ToIdle();
  const int64_t distance = m_monster.DistanceTo(*target);
  // With a range of 5, a target at 5 is attacked, one at 60 is pursued and one beyond 100 is given
  // up.
  if (distance <= mSkillMaxRange) return ToAttack();
  if (distance > s_ResetApproachDis) return GiveUp();
  if (m_monster.IsWalking()) {
    // A walking monster keeps its course until the plan is old and the target has moved; one that
    // stands plans at once.
    if (!MustPlanAgain(mRePlanTime, frameId, m_CurApproachPos, *target)) return;
    mRePlanTime = frameId;
  }
  ToApproachtar();
}

void CAiMonster::AiLogicCombat(int32_t) {
  if (const CCreature* target = EnemyOrTaunter()) {
    ToSkill(*target);
  } else if (!ScanEnemy()) {
    ToIdle();
  }
}

SystemMessageKey CAiMonster::ToSkill(const CCreature& target) {
  const int32_t skillId = SelectSkill(target);
  // Only rows with rage take the range of the skill just selected; others keep the one from
  // ToApproachtar. A skill without a row leaves the range as it was.
  if (m_monster.Row().RageHpPercent != 0) mSkillMaxRange = RangeOf(skillId).value_or(mSkillMaxRange);
  const int64_t distance = m_monster.DistanceTo(target);
  // In range but cooling down, the monster waits where it is.
  if (distance <= mSkillMaxRange)
    return m_monster.SkillIsSkillCooldowned(skillId) ? UseSkillOn(skillId, target) : SYSMSG_OK;
  if (distance > s_ResetApproachDis) {
    GiveUp();
  } else {
    ToApproachtar();
  }
  return SYSMSG_OK;
}

int32_t CAiMonster::SelectSkill(const CCreature& target) {
  const MonsterCSV& row = m_monster.Row();
  if (row.RageHpPercent == 0) return ChangeSkillFromDistance(target);
  const bool canAct = m_monster.CanUseSkillNow(0);
  const float threshold = static_cast<float>(row.RageHpPercent) / 100 * static_cast<float>(m_monster.GetMaxHP());
  // With a RageHpPercent of 50 and 1000 maximum HP the threshold is 500: the rage skill is chosen
  // at 499 HP but not at 500, and no more once _triggerRage is set.
  if (!_triggerRage && threshold > static_cast<float>(m_monster.GetHP()) && canAct && row.RageSkillId != 0)
    return row.RageSkillId;
  if (_fixedSkillSeq.empty()) return ChangeSkillFromDistance(target);
  // The sequence must not advance while the monster can't act, or that entry would be lost.
  return canAct ? GetSkillFromFixedSkillSeq() : 0;
}

int32_t CAiMonster::GetSkillFromFixedSkillSeq() {
  if (_fixedSkillSeq.empty()) return 0;
  // Returns the present entry and moves on, wrapping at the end: with {7, 8, 9} and index 2 it
  // gives 9 and sets the index to 0.
  return _fixedSkillSeq[std::exchange(_skillSeqIndex, (_skillSeqIndex + 1) % std::ssize(_fixedSkillSeq))];
}

int32_t CAiMonster::ChangeSkillFromDistance(const CCreature& target) const {
  const std::vector<int32_t>& skills = m_monster.Row().lSkill;
  const int64_t distance = m_monster.DistanceTo(target);
  // Later skills come first. At distance 6, with ranges 4, 8 and 10 and the third cooling down,
  // the second is chosen. If none fits, the first is returned even when it is cooling down or too
  // short; -1 means an empty list or a skill without a row.
  for (auto skillId = skills.rbegin(); skillId != skills.rend(); ++skillId) {
    const std::optional<int64_t> range = RangeOf(*skillId);
    if (!range) return -1;
    if (*range > distance && m_monster.SkillIsSkillCooldowned(*skillId)) return *skillId;
  }
  return skills.empty() ? -1 : skills.front();
}

void CAiMonster::StartPatrol() {
  // A finished patrol starts over at point 1; one that was interrupted goes on from its index.
  if (std::exchange(mPatrolEnd, false)) mIndexOfMoveTo = 1;
  mContinuePatrol = true;
  ChangeState(EAiState::AiState_Patrol);
  m_monster.TellView(&ThingView::PlayAnima, CMonster::ANIMA_RUN);
  if (m_monster.IsPoliceCar()) m_stage.Tell(&StageView::PlaySound, kSirenSound, std::nullopt);
}

void CAiMonster::AiLogicPatrol(int32_t) {
  // Acts only when the monster has come to rest, so each point is reported once. With points 1 to
  // 3, the stop for 3 raises its index to 4, finds no point there and ends the patrol.
  if (m_monster.IsMoving() || m_monster.IsLimitMove() || mPatrolEnd) return;
  const auto pointAt = [this](int32_t index) {
    return m_stage.Tables().patrolPoints.GetCSVData(m_stage.Map().GetSceneId(), m_monster.m_PatrolId, index);
  };
  const auto passed = pointAt(mIndexOfMoveTo);
  if (!passed) return PatrolEnd();
  Engine::Guarded([&] { m_monster.PatrolPosEvent(passed->Id, passed->Index); });
  if (pointAt(++mIndexOfMoveTo)) return;
  // Comes before the end event, so whatever that event triggers already sees the patrol as ended.
  PatrolEnd();
  Engine::Guarded([&] { m_monster.PatrolEndEvent(passed->Id, passed->Index); });
}

void CAiMonster::PatrolEnd() {
  mContinuePatrol = false;
  mPatrolEnd = true;
  // Other monsters stay in the patrol state, where mPatrolEnd makes each further step return at
  // once.
  if (m_monster.IsNormalMonster()) ToIdle();
}

void CAiMonster::AddTo(Hash& hash) const {
  CAiCreature::AddTo(hash);
  // Rage is bit 0, the patrol's end bit 1, the sequence index starts at bit 2 and the patrol index
  // at bit 16. Patrol index 2, sequence index 1 and an ended patrol give 131072 + 4 + 2 = 131078.
  const int32_t progress = mIndexOfMoveTo << 16 | _skillSeqIndex << 2 | mPatrolEnd << 1 | _triggerRage;
  hash.Add(progress, mScanTimer, mRePlanTime, mSkillMaxRange, m_CurApproachPos);
}

}  // namespace MavoGame
