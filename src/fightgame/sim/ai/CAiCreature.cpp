/*
 * Holds what the fight AIs share: the step that runs the handler of the current state, the
 * remembered enemy, and the helpers for approaching it and using skills on it. The enemy is kept
 * as a class and a uid and looked up in the stage at each request, so no pointer to it is carried
 * from frame to frame. Subclasses supply the state handlers and change state through ChangeState.
 */
#include "fightgame/sim/ai/CAiCreature.h"

#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/creatures/CPlayer.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {

CAiCreature::CAiCreature(CCreature& creature) : StagePart(creature.Stage()), mCreature(creature) {}

void CAiCreature::AiLogic(int32_t frameId) {
  // An AI that went on idling with its creature dead would draw numbers and call its team for nothing.
  if (mCreature.IsDie()) return;
  switch (mState) {
    case EAiState::AiState_Idle:
      return AiLogicIdle(frameId);
    case EAiState::AiState_Combat:
      return AiLogicCombat(frameId);
    case EAiState::AiState_Approach:
      return AiLogicApproach(frameId);
    case EAiState::AiState_Patrol:
      return AiLogicPatrol(frameId);
    case EAiState::AiState_Follow:
      return AiLogicFollow(frameId);
    case EAiState::AiState_Invalid:
      return;
  }
}

// The result says whether the requested state differs from the present one, not whether it was
// taken: AiState_Invalid gives true and leaves mState alone.
bool CAiCreature::ChangeState(EAiState state) {
  if (state == mState) return false;
  if (state > EAiState::AiState_Invalid && state <= EAiState::AiState_Follow) mState = state;
  return true;
}

void CAiCreature::ToIdle() {
  mCreature.SetState(State_Approach, false);
  ChangeState(EAiState::AiState_Idle);
}

SystemMessageKey CAiCreature::ObjUseSkill(int32_t skillId, const CCreature* target, Vector2d targetPos,
                                          Vector2d targetDir) {
  // A skill that can't be used now is dropped, not kept for later, and the result doesn't tell the
  // caller.
  if (mCreature.CanUseSkillNow(0)) m_stage.QueueAiSkill(mCreature, {skillId, target, targetPos, targetDir});
  return SYSMSG_OK;
}

SystemMessageKey CAiCreature::UseSkillOn(int32_t skillId, const CCreature& target) {
  // Position and direction are those of this moment; a target that moves afterwards doesn't change
  // them.
  return ObjUseSkill(skillId, &target, target.GetPos(), mCreature.DirTo(target));
}

SystemMessageKey CAiCreature::Stop() {
  mCreature.DoStop();
  return SYSMSG_OK;
}

CCreature* CAiCreature::GetCurEnemy() const {
  return mCreature.IsDie() ? nullptr : m_stage.GetCreature(mCurEnemyType, mCurEnemyId);
}

CCreature* CAiCreature::LivingEnemy() const {
  CCreature* enemy = GetCurEnemy();
  return enemy && !enemy->IsDie() ? enemy : nullptr;
}

void CAiCreature::TakeEnemy(const CCreature& enemy) {
  mCurEnemyType = enemy.GetClassId();
  mCurEnemyId = enemy.GetUid();
}

void CAiCreature::SetCurEnemy(const CCreature* enemy) {
  if (enemy && !enemy->IsDie()) TakeEnemy(*enemy);
}

void CAiCreature::DelEnemy() {
  mCurEnemyType = THINGCLASS_NONE;
  mCurEnemyId = kNoEnemy;
}

// A uid that belongs to no monster leaves the present enemy in place.
void CAiCreature::ForceChangeEnemy(int64_t monsterUid) {
  if (const CMonster* monster = m_stage.Monsters().Get(monsterUid)) TakeEnemy(*monster);
}

bool CAiCreature::MustPlanAgain(int32_t planFrame, int32_t frameId, Vector2d plannedFor, const CCreature& target) {
  constexpr int64_t kLeastMove = 10;  // raw, so any move at all
  // Both conditions are needed: a target that stands still keeps the old plan however old it is.
  return IsPlanOld(planFrame, frameId) && target.GetPos().Distance(plannedFor) >= kLeastMove;
}

std::optional<int64_t> CAiCreature::RangeOf(int32_t skillId) const {
  const SkillCsvInfo* skill = m_stage.Tables().Skill(skillId);
  return skill ? std::optional(FixedMath::Create(skill->MaxRange)) : std::nullopt;
}

Vector2d CAiCreature::PointTowards(const CCreature& target, int64_t range) const {
  // Measured from the creature, not back from the target: a range of 10 gives a point 8 units
  // ahead. CAiMonster asks for it only when the target is at least the range away, so the point
  // lies short of the target.
  return mCreature.GetPos() + mCreature.DirTo(target) * range * 4 / 5;
}

Vector2d CAiCreature::PlaceAround(CCreature& hero, float distance) {
  // The cast is unchecked, so the caller must make sure that `hero` is a CPlayer.
  return Vector2d(static_cast<CPlayer&>(hero).GetAvoid().getDirPos(mCreature.GetPos().ToVector2(),
                                                                   hero.GetPos().ToVector2(), 0, distance,
                                                                   static_cast<int32_t>(mCreature.GetUid())));
}

void CAiCreature::AddTo(Hash& hash) const {
  // Packs three values into one: the pause in bit 0, the enemy's class from bit 1, the state from
  // bit 8. AiState_Combat (2) with class 3 and a pause gives 512 + 6 + 1 = 519. A class of 128 or
  // more would run into the state's bits.
  hash.Add(static_cast<int32_t>(mState) << 8 | mCurEnemyType << 1 | IsPause, mCurEnemyId);
}

}  // namespace MavoGame
