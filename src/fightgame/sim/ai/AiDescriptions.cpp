/*
 * Describes the fight AIs to the type registry, so that scripts can reach the listed methods and
 * fields by name. DescribeFightAis registers the classes, and each Describe here lists the members
 * of its own class; the monster, player and master AIs name CAiCreature as their base instead of
 * repeating its members. Small lambdas serve where a script name has no C++ method of its own.
 */
#include "fightgame/sim/Describing.h"
#include "fightgame/sim/ai/CAiMasterPlayer.h"
#include "fightgame/sim/ai/CAiMonster.h"
#include "fightgame/sim/ai/CAiPlayer.h"
#include "fightgame/sim/ai/CAvoidOverlap.h"
#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "framework/config/stage/MonsterTables.h"

namespace MavoGame {

void CAiCreature::Describe(Engine::TypeInfo<CAiCreature>& type) {
  using T = CAiCreature;
  DescribeMembers<&T::IsPause, &T::AiLogic, &T::ChangeState, &T::GetAiState, &T::GetCreature, &T::ToIdle, &T::ToAttack,
                  &T::ObjUseSkill, &T::Stop, &T::GetCurEnemy, &T::HasEnemy, &T::SetCurEnemy, &T::DelEnemy,
                  &T::ForceChangeEnemy>(type);
  // Has no effect: AIs move their creatures by MoveTo.
  type.Extension<[](T&, Vector2d) { return SYSMSG_OK; }>("ObjMove").Extension<[](T&, Vector2d) { return 0; }>(
      "MovePos");
}

void CAiMonster::Describe(Engine::TypeInfo<CAiMonster>& type) {
  using T = CAiMonster;
  type.Base<CAiCreature>();
  DescribeMembers<&T::Init, &T::CleanUp, &T::InitTarget, &T::ScanEnemy, &T::ToApproachtar, &T::ToSkill, &T::SelectSkill,
                  &T::ChangeSkillFromDistance, &T::StartPatrol, &T::PausePatrol, &T::PatrolEnd, &T::GetPatrolMoveTo,
                  &T::GetSkillFromFixedSkillSeq, &T::_triggerRage, &T::mContinuePatrol>(type);
  // Both script names give the whole skill list of the monster's row. The lambda returns by value,
  // so a script that changes the list leaves the row as it is.
  constexpr auto skills = [](T& ai) { return ai.m_monster.Row().lSkill; };
  type.Extension<skills>("GetSkills").Extension<skills>("GetSkillId");
}

void CAiPlayer::Describe(Engine::TypeInfo<CAiPlayer>& type) {
  using T = CAiPlayer;
  type.Base<CAiCreature>();
  DescribeMembers<&T::Init, &T::ChangeFollowPos, &T::GetFollowPos, &T::CheckNeedFollow, &T::ToFollow, &T::ScanEnemy,
                  &T::ToApproachtar, &T::ToUltimateSkill>(type);
}

void CAiMasterPlayer::Describe(Engine::TypeInfo<CAiMasterPlayer>& type) {
  using T = CAiMasterPlayer;
  // ToCombat is a further name for the inherited ToAttack, which the base also describes under its
  // own name.
  type.Base<CAiCreature>().Method<&T::ToAttack>("ToCombat");
  DescribeMembers<&T::Init, &T::ListenEvent, &T::SetForceMoveToPos, &T::ScanEnemy, &T::ToApproach, &T::CheckSendSkill,
                  &T::IsAiMode, &T::CanExitShoot, &T::isFirstIdle, &T::mAiPatrolOriginPos, &T::mCurCanUseSkillIdList>(
      type);
}

void CAvoidOverlap::Describe(Engine::TypeInfo<CAvoidOverlap>& type) {
  using T = CAvoidOverlap;
  DescribeMembers<&T::resetUsedDir, &T::GetDirCount, &T::haveMonsterNearly, &T::getPosIfNoMonster>(type);
}

void DescribeFightAis(Engine::ClassRegistry& registry) {
  // The classes are added in the order written, so the base comes before the AIs that name it.
  RegisterAll<CAiCreature, CAiMonster, CAiPlayer, CAiMasterPlayer, CAvoidOverlap, AIOperation>(registry);
}

}  // namespace MavoGame
