/*
 * Describes the skill classes to the engine's type registry, through which scripts reach them.
 * Each Describe lists what its class offers, and DescribeFightSkills hands the classes to the
 * registry together. A member missing from these lists is not offered here, so a new one that
 * scripts need must be added by hand.
 */
#include "fightgame/sim/Describing.h"
#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/sim/skills/CImpact.h"
#include "fightgame/sim/skills/SkillObjects.h"

namespace MavoGame {

void CSkillBase::Describe(Engine::TypeInfo<CSkillBase>& type) {
  using T = CSkillBase;
  // Listed once for the base, and reached through Base by CSkill and CSkillInfo, which do not
  // repeat them.
  DescribeMembers<&T::GetDataBlock, &T::GetSkillId, &T::GetSkillType, &T::GetMaxLevel, &T::GetShowId, &T::GetClass,
                  &T::GetFaintFlag, &T::GetSilentFlag, &T::IsNotForceAction, &T::GetKindId, &T::IsSkillReach,
                  &T::GetCooldownId, &T::GetCommonCdType, &T::IsNoCommonCd, &T::GetSelectType, &T::GetTargetingLogic,
                  &T::GetPlayActionTime, &T::GetOptimalRangeMin, &T::GetOptimalRangeMax, &T::GetChargesOrInterval,
                  &T::GetRadius, &T::IsTargetingSelfCamp, &T::GetAngle, &T::GetDelayTime, &T::GetCostEnergy,
                  &T::GetGainEnergyNum, &T::GetCriticalType>(type);
}

void CSkill::Describe(Engine::TypeInfo<CSkill>& type) {
  // An Extension carries its script name as a string, so renaming the C++ field leaves scripts
  // working, while changing the string breaks those that use it. The mixed capitals are part of
  // the names.
  type.Base<CSkillBase>()
      .Extension<&ReadField<&CSkill::mSkillLevel>>("getSkillLevel")
      .Extension<&SetField<&CSkill::mSkillLevel>>("setSkillLevel")
      .Extension<&ReadField<&CSkill::mActive>>("isActive")
      .Extension<&SetField<&CSkill::mActive>>("SetActiveNew");
}

void CSkillInfo::Describe(Engine::TypeInfo<CSkillInfo>& type) {
  using T = CSkillInfo;
  type.Base<CSkillBase>();
  // The last entry passes out the bare pointer of the skill object. The info goes on holding it,
  // so a script gets no ownership, and it gets null when there is no object.
  DescribeMembers<&T::GetLogicId, &T::GetDescriptorByIndex>(type)
      .Extension<&ReadField<&T::m_instanceId>>("GetSkillDataId")
      .Extension<&ReadField<&T::m_cooldownTime>>("GetCooldownTime")
      .Extension<&ReadField<&T::m_chargeTime>>("GetChargeTime")
      .Extension<&ReadField<&T::m_channelTime>>("GetChannelTime")
      .Extension<&ReadField<&T::m_skillState>>("GetSkillState")
      .Extension<[](T& info) { return info.m_skillObject.get(); }>("GetSkillObjectBase");
}

void CTarDepParams::Describe(Engine::TypeInfo<CTarDepParams>& type) {
  using T = CTarDepParams;
  // Reading only: a script can see the aim and, through GetErrCode, why a request was refused, but
  // has no setter here.
  type.Extension<&ReadField<&T::m_activatedSkill>>("GetActivatedSkill")
      .Extension<&ReadField<&T::m_SkillLevel>>("GetSkillLevel")
      .Extension<&ReadField<&T::m_margetObjType>>("GetTargetObjType")
      .Extension<&ReadField<&T::m_targetObjId>>("GetTargetObjId")
      .Extension<&ReadField<&T::m_targetPosition>>("GetTargetPosition")
      .Extension<&ReadField<&T::m_startPosition>>("GetStartPosition")
      .Extension<&ReadField<&T::m_direction>>("GetDirection")
      .Extension<&ReadField<&T::m_errCode>>("GetErrCode");
}

void CImpact::Describe(Engine::TypeInfo<CImpact>& type) {
  using T = CImpact;
  // Methods and data fields stand side by side in this list. GetOwnParamByIndex lets a script read
  // the damage that DamageImpact keeps at index 0, while its setter is left out.
  DescribeMembers<&T::GetDataBlock, &T::GetLogicId, &T::IsOvertimed, &T::IsIntervaled, &T::GetInterval, &T::GetEffectId,
                  &T::GetImpactParam, &T::GetOwnParamByIndex, &T::GetCaster, &T::IsFadeOut, &T::IsCriticalHit,
                  &T::IsCreateByPlayer, &T::m_serialNo, &T::m_typeId, &T::m_kindId, &T::m_skillId, &T::m_skillDataId,
                  &T::m_continuance, &T::m_continuanceElapsed, &T::m_intervalElapsed, &T::m_beginTime,
                  &T::m_fadeResult>(type);
}

// Scripts know all five kinds by this class, and tell them apart by IsFlySkill and its like.
void CSkillObjectBase::Describe(Engine::TypeInfo<CSkillObjectBase>& type) {
  using T = CSkillObjectBase;
  // Tests such as IsFlySkill belong to CObject, so this base is what lets scripts tell the kinds
  // apart.
  type.Base<CObject>();
  DescribeMembers<&T::GetOwnTypeId, &T::GetOwnId, &T::GetSkillId, &T::IsCanOver>(type);
}

void DescribeFightSkills(Engine::ClassRegistry& registry) {
  // CSkillBase stands ahead of the two classes that name it as their base.
  RegisterAll<CSkillBase, CSkill, CSkillInfo, CTarDepParams, CImpact, CSkillObjectBase>(registry);
}

}  // namespace MavoGame
