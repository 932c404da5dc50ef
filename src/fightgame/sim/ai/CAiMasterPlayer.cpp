/*
 * Plays the local hero in a solo fight. Stage events arrive through ListenEvent and set the forced
 * point, the usable skills and the scripted operations; the state handlers read these in each
 * frame while IsAiMode is on. A forced point comes before fighting: until Arrive clears it,
 * CheckSendSkill fires no skill and sends the hero on walking. Init has to run first, since it
 * sets the scan range, the start point and IsAiMode.
 */
#include "fightgame/sim/ai/CAiMasterPlayer.h"

#include <algorithm>

#include "fightgame/sim/creatures/CMasterPlayer.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/stage/FightStage.h"
#include "fightgame/sim/stage/SpecialCases.h"

namespace MavoGame {
namespace {

// Within one unit of the forced point the hero counts as arrived.
constexpr int64_t mReachEndDis = FixedMath::One;
constexpr float kOpeningSpeed = 1.8f;
constexpr int32_t kOpeningShootMs = 250;

}  // namespace

CAiMasterPlayer::CAiMasterPlayer(CPlayer& localHero)
    : CAiCreature(localHero), m_hero(static_cast<CMasterPlayer&>(localHero)) {}

void CAiMasterPlayer::Init() {
  if (!m_stage.IsSolo()) return;
  const int32_t mapId = m_stage.Map().GetSceneId();
  mForceMoveToPos =
      mapId == SpecialCases::kOpeningMap ? SpecialCases::kOpeningStartPoint : mSerialOperation.ParseAICfg(mapId);
  // Taken after the forced point is set, so it records whether this map has a start point, even
  // once the hero has arrived there.
  m_hasStartPoint = HasForcedMove();
  const SkillCsvInfo* first = m_stage.Tables().Skill(m_hero.GetSkillIdByIndex(0));
  // A first skill that costs energy, or has no row, leaves a scan range of 0.
  mSkillRange = first && !first->isCostEnergy ? FixedMath::Create(first->MaxRange) : 0;
  ToIdle();
  IsAiMode = m_stage.Switches().autoPlay;
  isFirstIdle = true;
}

void CAiMasterPlayer::ListenEvent(int32_t eventId) {
  if (m_hero.IsDie() || !m_stage.IsSolo()) return;
  if (SpecialCases::PausesTeammates(eventId)) m_stage.Players().PausePlayerAi(true);
  if (m_stage.Map().GetSceneId() == SpecialCases::kOpeningMap) TakeOpeningStep(eventId);
  mSerialOperation.Start(eventId);
}

void CAiMasterPlayer::TakeOpeningStep(int32_t eventId) {
  const std::optional<SpecialCases::OpeningStep> step = SpecialCases::FindOpeningStep(eventId);
  if (!step) return;
  // CanExitShoot is set by each step that is found. The destination, facing and skills are
  // optional, and one that is absent leaves the earlier value in force; a skill list replaces the
  // old one as a whole.
  CanExitShoot = !step->keepsShooting;
  if (step->keepsShooting) m_hero.EnterShootCombat(kOpeningShootMs);
  if (step->fillsEnergy) {
    PauseWithFullEnergy();
    m_stage.Tell(&StageHost::OnEnergyFilled);
  }
  if (step->destination) mForceMoveToPos = step->destination;
  if (step->facing) m_hero.SetDir(CAlgo::DirOfAngle(*step->facing), false, true);
  if (step->skills) mCurCanUseSkillIdList = *step->skills;
}

void CAiMasterPlayer::PauseWithFullEnergy() {
  m_stage.PauseOrResume(true);
  m_hero.SetPropNum(CREATURE_PROPID_ENERGY, 1000);
}

void CAiMasterPlayer::ForceChangeEnemy(int64_t monsterUid) {
  CAiCreature::ForceChangeEnemy(monsterUid);
  m_hero.ForgetAim(true);
}

void CAiMasterPlayer::SetForceMoveToPos(Vector2d pos, bool sprint) {
  mForceMoveToPos = pos;
  mSprint = sprint;
}

bool CAiMasterPlayer::ScanEnemy() {
  const CCreature* enemy = m_hero.IsDie() ? nullptr : m_stage.Map().ScanEnemy(m_hero, mSkillRange);
  if (!enemy) return false;
  // A paused monster is no target unless its id is among the exceptions. The cast is reached only
  // after IsPausedMonster has said yes. A failed scan leaves the remembered enemy unchanged.
  if (IsPausedMonster(*enemy) && !SpecialCases::IsAttackedWhilePaused(static_cast<const CMonster*>(enemy)->m_MonsterID))
    return false;
  TakeEnemy(*enemy);
  return true;
}

void CAiMasterPlayer::ToApproach(int32_t frameId) {
  if (m_hero.IsDie()) return;
  if (!HasEnemy()) DelEnemy();
  // The walk is ordered anew only when the last order is more than s_RePlanInterval old, so a
  // forced point that changes in between is taken up with a delay. Until the first arrival the
  // hero moves at 1.8 times his speed.
  if (IsPlanOld(mLastApproachPlanTime, frameId) && mForceMoveToPos && !m_hero.IsLimitMove()) {
    const int64_t speed =
        isFirstIdle ? Engine::ToInteger<int64_t>(static_cast<float>(m_hero.GetSpeed()) * kOpeningSpeed) : 0;
    m_hero.MoveTo(*mForceMoveToPos, speed, mSprint ? kMoveSprinting : kMoveByAi);
    mLastApproachPlanTime = m_stage.Frame();
    m_hero.SetState(State_Approach, true);
  }
  // The state changes even when no walk was ordered, so that AiLogicApproach goes on trying and
  // watches for the arrival.
  ChangeState(EAiState::AiState_Approach);
}

void CAiMasterPlayer::CheckSendSkill(int32_t frameId) {
  if (!HasEnemy()) DelEnemy();
  const bool hasEnemy = HasEnemy() || ScanEnemy();
  // Where the hero can shoot while moving, an enemy only updates the view, and not even that
  // during a sprint. Elsewhere he fires, but only without a forced point.
  if (hasEnemy && m_stage.Map().IsMasterCanMoveShoot()) {
    if (!mSprint) m_stage.Tell(&StageView::UpdateMasterBattle, true);
  } else if (hasEnemy && !mForceMoveToPos) {
    FireSkill();
  }
  if (mForceMoveToPos) {
    ToApproach(frameId);
  } else if (!hasEnemy) {
    ToIdle();
  }
}

void CAiMasterPlayer::FireSkill() {
  // Searches from the back, so with {1, 2, 3} and 3 cooling down, 2 is used. With none ready,
  // nothing happens in this frame.
  const auto ready = std::find_if(mCurCanUseSkillIdList.rbegin(), mCurCanUseSkillIdList.rend(),
                                  [this](int32_t skillId) { return m_hero.SkillIsSkillCooldowned(skillId); });
  if (ready == mCurCanUseSkillIdList.rend()) return;
  const int32_t skillId = *ready;
  CCreature* target = m_hero.GetTarget(skillId, FixedMath::ToFloat(*RangeOf(skillId)));
  // On these maps a boss gives way to an ordinary monster close by; if none is found, the boss
  // stays the target.
  if (target && target->IsBoss() && SpecialCases::PrefersOrdinaryMonsters(m_stage.Map().GetSceneId())) {
    CCreature* near = m_stage.TargetSelection().OnFindNearMonster(SpecialCases::kOrdinaryMonsterRange, true);
    if (near && !near->IsBoss()) target = near;
  }
  if (const auto command = m_hero.AimSkill(skillId, target)) m_stage.QueueAiSkill(m_hero, *command);
}

void CAiMasterPlayer::AiLogicIdle(int32_t frameId) {
  if (!IsAiMode) return;
  if (mForceMoveToPos) {
    ToApproach(frameId);
  } else if (!HasEnemy()) {
    DelEnemy();
    if (ScanEnemy()) ToAttack();
  }
  // Runs even when this step has just left the idle state, so the scripted operations miss no
  // frame.
  mSerialOperation.Update(frameId);
}

void CAiMasterPlayer::AiLogicCombat(int32_t frameId) {
  if (!IsAiMode) return;
  CheckSendSkill(frameId);
  mSerialOperation.Update(frameId);
}

void CAiMasterPlayer::AiLogicApproach(int32_t frameId) {
  if (!IsAiMode) return;
  if (mForceMoveToPos && m_hero.GetPos().Distance(*mForceMoveToPos) > mReachEndDis) {
    ToApproach(frameId);
  } else if (mForceMoveToPos) {
    Arrive();
  }
  // Runs in each case. After Arrive the hero can thus fire or look for an enemy in the same frame;
  // while the point remains, CheckSendSkill calls ToApproach again, and the plan's age keeps that
  // from ordering a second walk.
  AiLogicCombat(frameId);
}

void CAiMasterPlayer::Arrive() {
  mForceMoveToPos.reset();
  mSprint = false;
  m_hero.SetState(State_Approach, false);
  ToAttack();
  // The exchange lets the warning appear only at the first arrival after Init. It also ends the
  // faster opening walk.
  if (std::exchange(isFirstIdle, false)) m_stage.Tell(&StageView::ShowEnemyWarning, true);
}

void CAiMasterPlayer::AddTo(Hash& hash) const {
  CAiCreature::AddTo(hash);
  hash.Add(IsAiMode, CanExitShoot, isFirstIdle, mSprint, mLastApproachPlanTime, Vector2d(mAiPatrolOriginPos));
  // Only a forced point that exists is hashed, so having none and having one at the origin feed
  // the hash differently.
  if (mForceMoveToPos) hash.Add(*mForceMoveToPos);
  for (int32_t skillId : mCurCanUseSkillIdList) hash.Add(skillId);
  mSerialOperation.AddTo(hash);
}

}  // namespace MavoGame
