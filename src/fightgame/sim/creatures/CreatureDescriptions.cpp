#include "fightgame/sim/Describing.h"
#include "fightgame/sim/ai/CAiMasterPlayer.h"
#include "fightgame/sim/ai/CAiMonster.h"
#include "fightgame/sim/ai/CAiPlayer.h"
#include "fightgame/sim/creatures/CMasterData.h"
#include "fightgame/sim/creatures/CMasterPlayer.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/skills/CImpact.h"
#include "fightgame/sim/stage/StageTables.h"

namespace MavoGame {
namespace {

using Engine::Pick;

void DescribePropertiesAndView(Engine::TypeInfo<CCreature>& type) {
  using T = CCreature;
  DescribeMembers<&T::GetModelID, &T::GetPropNum, &T::SetPropNum, &T::InitPropNum, &T::AddPropNum, &T::AddPropPercenet,
                  &T::SetHp, &T::GetMaxHP, &T::GetHP, &T::GetHPPct, &T::GetEnergy, &T::GetEnergyMax, &T::GetBulletNum,
                  &T::GetBulletMax, &T::getCampId, &T::GetSpeed, &T::SetState, &T::isUnbreakable, &T::IsLimitMove,
                  &T::isEnemy, &T::isFriend, &T::isEnemyCamp, &T::IsCanSeeObj, &T::SetActionTime, &T::GetActionTime,
                  &T::IsCanDoAction, &T::GetAcceleratedTime, &T::GetName, &T::SetName, &T::m_Distance, &T::m_ViewAngle,
                  &T::m_specialLevel, &T::m_BornAnimId, &T::m_soundUid>(type)
      .Extension<&SetField<&T::m_Distance>>("SetDistance")
      .Extension<&SetField<&T::m_ViewAngle>>("SetViewAngle")
      .Method<Pick<bool(int32_t) const>(&T::CheckState)>("CheckState")
      .Extension<[](T&, int32_t value, int32_t stateId) { return T::CheckState(value, stateId); }>("CheckState");
  DescribeMembers<&T::CreateHeadInitOk, &T::UpdateHeadHP, &T::UpdateHeroHeadLv, &T::UpdateCamp, &T::SetHeadVisible,
                  &T::ShowStateHud, &T::ShowHeadShotHud, &T::CreateEffect, &T::ShowHeadPointer, &T::SetVisble,
                  &T::IsVisible, &T::PushStateCmd, &T::ClearShootSound>(type);
}

void DescribeCommandsAndSkills(Engine::TypeInfo<CCreature>& type) {
  using T = CCreature;
  DescribeMembers<&T::PushCommand, &T::SendMoveMessage, &T::SendRotationMessage, &T::SendUseSkillMessage, &T::MoveTo,
                  &T::Teleport, &T::DoIdle, &T::SetCreatureLogic, &T::GetCreatureLogic, &T::IsCreatureLogicStopped,
                  &T::StopCreatureLogic, &T::EnableCreatureLogic, &T::CreatureLogicEnabled, &T::EnableMoveLogic,
                  &T::IsMoveLogicEnabled, &T::EnterShootCombat, &T::LeaveShootCombat, &T::SendSkill>(type)
      .Defaults(nullptr);
  DescribeMembers<&T::skillAddSkill, &T::SkillAddAttrSkill, &T::ClearAllSkill, &T::GetSkillIndexBySkillId,
                  &T::GetSkillLvBySkillId, &T::GetSkillInfo, &T::GetTarDepParams, &T::checkTargetValid,
                  &T::IsCooldowned, &T::SkillIsSkillCooldowned, &T::GetCanUseSkillList, &T::GetNoCanUseSkillList,
                  &T::ClearAllSkillCD, &T::CanUseSkillNow, &T::skillCanUseThisSkillInThisStatus, &T::StartUseSkill,
                  &T::DoUseSkill, &T::skillGetSkill>(type)
      .Defaults(0)
      .Extension<[](T&, int32_t index) { return T::IsNormalAttack(index); }>("IsNormalAttack")
      .Extension<[](T& me, int32_t cdId, int32_t cdTm, int32_t, bool isRefresh) {
        me.SetCooldown(cdId, cdTm, isRefresh);
      }>("SetCooldown");
}

void DescribeCombat(Engine::TypeInfo<CCreature>& type) {
  using T = CCreature;
  DescribeMembers<&T::OnCauseDamage, &T::CalculateShield, &T::OnDie, &T::KillSelf, &T::BeHit, &T::SetTauntRatio,
                  &T::ImpactRegisterImpact, &T::ImpactAddNewImpact, &T::ImpactReplaceMutuallyExclusiveImpact,
                  &T::ImpactReplaceImpact, &T::ImpactOnImpactActived, &T::OnDamageTarget,
                  &T::ImpactCleanupAllFadeOutImpacts, &T::ImpactOnFaintDisplay, &T::ImpactOnDieDisplay,
                  &T::ImpactDispelSpecificImpactByTypeId, &T::ImpactGetSize, &T::ImpactGetFirstImpactOfSpecificImpactId,
                  &T::ImpactHaveImpactOfSpecificImpactId, &T::ImpactGetFirstImpactOfSpecificTypeId,
                  &T::ImpactOnImpactFadeOut>(type)
      .Defaults(true)
      .Extension<&ReadField<&T::m_sNSeedOfImpacts>>("ImpactGetSNSeed")
      .Extension<&SetField<&T::m_sNSeedOfImpacts>>("ImpactSetSNSeed")
      // Counts the serial number of its impacts on by one.
      .Extension<[](T& me) { ++me.m_sNSeedOfImpacts; }>("ImpactAddSNSeed")
      .Property<&T::CurTauntId>("CurTauntId")
      .Method<Pick<void()>(&T::ClearTaunt)>("ClearTaunt")
      .Method<Pick<void(int64_t)>(&T::ClearTaunt)>("ClearTaunt")
      // How many impacts it can have at once: 40.
      .Extension<[](T&) { return T::GetMaxImpactNum(); }>("GetMaxImpactNum")
      // A copy of the list of its impacts, also those that have ended in this frame.
      .Extension<[](T& me) { return ShareAll(me.ImpactGetImpactList()); }>("ImpactGetImpactList")
      // Hurts it: first its shield, then its HP. The attacker may be nil; `flag` and `headShot` have no effect.
      .Extension<[](T& me, int32_t damage, T* attacker, bool critical, int32_t skillId, CImpact* impact, bool,
                    bool headShot) { me.OnDamage(damage, attacker, critical, skillId, impact, headShot); }>("OnDamage")
      .Defaults(nullptr, false, 0, nullptr, false, false)
      // Changes its HP without asking shield and impacts. Below 0 it hurts, and may kill; above 0 it heals, but not the
      // dead. Unless it is its own `sender`, the number is shown for a healing, and for damage that the local hero
      // deals or takes. `flag`, `number` and `headShot` have no effect.
      .Extension<[](T& me, int32_t increment, T* sender, bool critical, bool, int32_t, bool headShot) {
        me.HealthIncrement(increment, sender, critical, headShot);
      }>("HealthIncrement")
      .Defaults(nullptr, false, false, 0, false);
}

template <auto Column>
auto MonsterColumn(CMonster& monster) {
  return monster.Row().*Column;
}

}  // namespace

void CCreature::Describe(Engine::TypeInfo<CCreature>& type) {
  type.Base<CObject>();
  DescribePropertiesAndView(type);
  DescribeCommandsAndSkills(type);
  DescribeCombat(type);
  // IsAi is always false, and InitSkillList has no effect.
  type.Extension<[](CCreature&) { return false; }>("IsAi").Extension<[](CCreature&, int32_t) {}>("InitSkillList");
}

void CPlayer::Describe(Engine::TypeInfo<CPlayer>& type) {
  using T = CPlayer;
  type.Base<CCreature>();
  DescribeMembers<&T::SetLevel, &T::SetStarNum, &T::SetRobot, &T::IsRobot, &T::SetPlayerHeadIcon, &T::GetPlayerHeadIcon,
                  &T::SetSkillLv, &T::SetPublicPropList, &T::HandleLevelChange, &T::OnSkillActiveOrUpdate,
                  &T::GetHeroID, &T::GetDBID, &T::GetSkillIdByIndex, &T::GetIndexBySkillId, &T::GetSkillLvByIndex,
                  &T::GetSkillValid, &T::IsSkillCDByIndex, &T::GetAiPlayer, &T::GetAiMaster, &T::GetTarget,
                  &T::CanUsePassiveSkill, &T::ResetUseBulletCount, &T::OnReloadFinish, &T::OnRelive, &T::m_iniPos,
                  &T::m_skillVelocity, &T::AutoSkillCostBulletCount, &T::useBulletCount, &T::DeadSoundId, &T::m_level,
                  &T::m_StarNum, &T::m_HeadIcon, &T::PlayerUseSkill>(type)
      .Defaults(nullptr)
      .Method<&T::PlayerUseSkillByIndex>("PlayerUseSkillByIndex")
      .Defaults(nullptr)
      .Extension<[](T& hero) { return &hero.GetAvoid(); }>("GetAvoid")
      .Extension<[](T&, int32_t) {}>("AddExp");  // heroes earn none
}

void CMasterPlayer::Describe(Engine::TypeInfo<CMasterPlayer>& type) {
  using T = CMasterPlayer;
  type.Base<CPlayer>().Property<&T::GetCurTarget, &T::SetTarget>("m_target");
  DescribeMembers<&T::SetTarget, &T::GetInteractTarget, &T::UpdateFaceToTarget, &T::SetUiCd, &T::PlayPassiveSkill,
                  &T::PlayReloadBullet, &T::PlayWalk, &T::ChangeWeapon, &T::needReScan>(type);
}

void CMasterData::Describe(Engine::TypeInfo<CMasterData>& type) {
  using T = CMasterData;
  type.Base<BaseSingleton>().Property<&T::Instance>("Instance");
  DescribeMembers<&T::CreateInstance, &T::GetPropNum, &T::SetPropNum, &T::AddPropNum, &T::ApplyAttrs, &T::GetName,
                  &T::SetName>(type);
}

void MiniMapObjectInfo::Describe(Engine::TypeInfo<MiniMapObjectInfo>& type) {
  using T = MiniMapObjectInfo;
  DescribeMembers<&T::uid, &T::ObjectType, &T::eventType, &T::curPos>(type);
}

void CMonster::Describe(Engine::TypeInfo<CMonster>& type) {
  using T = CMonster;
  type.Base<CCreature>();
  DescribeMembers<&T::SetPublicPropList, &T::GetMonsterType, &T::GetMonsterID, &T::GetAi, &T::GetAiId, &T::IsCanKill,
                  &T::SetCanFocus, &T::SetBarrierData, &T::CheckNearMaster, &T::OnPatrolEnd,
                  &T::InitCanAddAtkAfterSeconds, &T::CheckAddAtkAfterSeconds, &T::AddAtkAfterSeconds, &T::m_MonsterID,
                  &T::m_DefaultPos, &T::SpawnGroupId, &T::ShotId, &T::TeamId, &T::TeamTauntTargetId,
                  &T::LastRandMoveTime, &T::m_PatrolId, &T::PatrolType, &T::m_CreateObjFrameIndex, &T::IsSummon,
                  &T::CanFocus, &T::PauseAi, &T::PatrolPosEvent, &T::PatrolEndEvent, &T::onViewLoadEvent,
                  &T::mCheckNearDis, &T::mDelayDieFrameMs, &T::mInteractBuildEffectHid>(type)
      .Property<&T::GetAiMonster>("m_AiMonster")
      // Has no effect: nobody walks unless a script's listener does it.
      .Extension<[](T&, int32_t, int32_t) {}>("OnPatrolReachPoint")
      // Has no effect.
      .Extension<[](T&) {}>("CreateBarrierEnd")
      .Property<&T::Row>("m_monsterCsv")
      // The ids of the skills that its row of the monster table names.
      .Extension<&MonsterColumn<&MonsterCSV::lSkill>>("GetSkills")
      // The column `FaintPercent` of its row. Nothing in the fight reads it.
      .Extension<&MonsterColumn<&MonsterCSV::FaintPercent>>("GetFaintPercent")
      // The skill that it uses once, when few HP are left; 0 is none.
      .Extension<&MonsterColumn<&MonsterCSV::RageSkillId>>("GetRageSkillId")
      // The column `RageAttackID` of its row. Nothing in the fight reads it.
      .Extension<&MonsterColumn<&MonsterCSV::RageAttackID>>("GetRageAttackID")
      // Whether the mini map shows it.
      .Extension<&MonsterColumn<&MonsterCSV::ShowInMipMap>>("GetShowInMipMap")
      // Its speed without bonuses, in hundredths of a map unit per second.
      .Extension<&MonsterColumn<&MonsterCSV::lMoveSpeed>>("GetDefaultSpeed")
      .Extension<&ReadField<&T::m_DefaultPos>>("GetDefaultPos")
      .Extension<&ReadField<&T::m_PatrolId>>("GetPatrolId")
      .Extension<&SetField<&T::m_PatrolId>>("SetPatrolId")
      .Extension<&SetField<&T::SpawnGroupId>>("SetSpawnGroupId")
      .Extension<&SetField<&T::ShotId>>("SetShotId")
      .Extension<&SetField<&T::TeamId>>("SetTeamId")
      .Extension<&SetField<&T::TeamTauntTargetId>>("SetTeamTaunt")
      .Extension<&SetField<&T::IsSummon>>("SetIsSummon")
      .Extension<&SetField<&T::PauseAi>>("SetPauseAi")
      .Extension<&SetField<&T::LastRandMoveTime>>("SetLastRandTime")
      .Extension<&SetField<&T::PatrolPosEvent>>("RegisterPatrolPosEvent")
      .Extension<&SetField<&T::PatrolEndEvent>>("RegisterPatrolEndEvent")
      // Forgets the function that RegisterPatrolPosEvent has set.
      .Extension<[](T& monster) { monster.PatrolPosEvent = nullptr; }>("UnRegisterPatrolPosEvent")
      // Forgets the function that RegisterPatrolEndEvent has set.
      .Extension<[](T& monster) { monster.PatrolEndEvent = nullptr; }>("UnRegisterPatrolEndEvent");
}

void DescribeCreatures(Engine::ClassRegistry& registry) {
  RegisterAll<CCreature, CPlayer, CMasterPlayer, CMasterData, MiniMapObjectInfo, CMonster>(registry);
}

}  // namespace MavoGame
