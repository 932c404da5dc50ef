#pragma once

#include <memory>

#include "base/math/Vector2d.h"
#include "fightgame/sim/stage/Enumerations.h"
#include "framework/config/combat/SkillTables.h"

// What a creature keeps about its skills. All times are milliseconds.
namespace MavoGame {

class CCreature;
class CSkillObjectBase;

// The key of a level's row in the skill-data table.
inline int32_t SkillDataIdOf(const SkillCsvInfo& skill, int32_t level) {
  return (skill.SkillLv.empty() ? 0 : skill.SkillLv[0]) + level - 1;
}

// A row of the skill table, or none; each accessor names what it answers then.
class CSkillBase {
 public:
  CSkillBase() = default;
  explicit CSkillBase(std::shared_ptr<SkillCsvInfo> row) : m_row(std::move(row)) {}

  const std::shared_ptr<SkillCsvInfo>& GetDataBlock() const { return m_row; }
  int32_t GetSkillId() const { return Column(&SkillCsvInfo::Id, -1); }
  int32_t GetSkillType() const { return Column(&SkillCsvInfo::Type, -1); }
  int32_t GetMaxLevel() const { return Column(&SkillCsvInfo::MaxLevel, -1); }
  int32_t GetShowId() const { return Column(&SkillCsvInfo::ShowId, -1); }
  int32_t GetClass() const { return Column(&SkillCsvInfo::Class, -1); }
  bool GetFaintFlag() const { return Column(&SkillCsvInfo::Faint, false); }
  bool GetSilentFlag() const { return Column(&SkillCsvInfo::Silent, false); }
  bool IsNotForceAction() const { return Column(&SkillCsvInfo::NotForceAction, false); }
  int32_t GetKindId() const { return Column(&SkillCsvInfo::KindId, -1); }
  bool IsSkillReach() const { return Column(&SkillCsvInfo::IsFlyReach, false); }
  int32_t GetCooldownId() const { return Column(&SkillCsvInfo::CdId, -1); }
  int32_t GetCommonCdType() const { return Column(&SkillCsvInfo::CommonCdType, -1); }
  bool IsNoCommonCd() const { return GetCommonCdType() == -1; }
  int32_t GetSelectType() const { return Column(&SkillCsvInfo::ClickType, -1); }
  int32_t GetTargetingLogic() const { return Column(&SkillCsvInfo::TargetingLogic, -1); }
  int32_t GetPlayActionTime() const { return Column(&SkillCsvInfo::ActionTime, 0); }
  int32_t GetOptimalRangeMin() const { return Column(&SkillCsvInfo::MinRange, 0); }
  int32_t GetOptimalRangeMax() const { return Column(&SkillCsvInfo::MaxRange, 0); }
  int32_t GetChargesOrInterval() const { return Column(&SkillCsvInfo::ChargesOrInterval, 1); }
  float GetRadius() const { return Column(&SkillCsvInfo::Radius, 0.0f); }
  bool IsTargetingSelfCamp() const { return Column(&SkillCsvInfo::TargetingSelfCamp, false); }
  int32_t GetAngle() const { return Column(&SkillCsvInfo::Angle, 0); }
  int32_t GetDelayTime() const { return Column(&SkillCsvInfo::DelayTime, 0); }
  bool GetCostEnergy() const { return Column(&SkillCsvInfo::isCostEnergy, false); }
  int32_t GetGainEnergyNum() const { return Column(&SkillCsvInfo::GainEnergyNum, 0); }
  int32_t GetCriticalType() const { return Column(&SkillCsvInfo::CriticalType, 0); }

  static void Describe(Engine::TypeInfo<CSkillBase>& type);

 protected:
  std::shared_ptr<SkillCsvInfo> m_row;

 private:
  template <class T>
  T Column(T SkillCsvInfo::*column, T withoutRow) const {
    return m_row ? *m_row.*column : withoutRow;
  }
};

// A skill that a creature has learned.
class CSkill : public CSkillBase {
 public:
  using CSkillBase::CSkillBase;

  int32_t mSkillLevel = 0;
  bool mActive = false;  // for scripts

  static void Describe(Engine::TypeInfo<CSkill>& type);
};

// A skill at the level of its last use by one creature.
class CSkillInfo : public CSkillBase {
 public:
  void Cleanup();  // leaves the skill object and the state
  void AssignSkill(std::shared_ptr<SkillCsvInfo> skill);
  void AssignSkillData(const SkillDataCsvInfo& data);
  const SkillDataCsvInfo* Data() const { return m_data; }
  int32_t GetLogicId() const { return m_data ? m_data->LogicId : -1; }  // of its data logic
  int32_t GetDescriptorByIndex(int32_t index) const;  // a parameter of its data: -1 without data, 0 beyond the list

  int32_t m_instanceId = -1;  // the row of its data
  int32_t m_Width = 0;
  int32_t m_cooldownTime = 0, m_chargeTime = 0, m_channelTime = 0;
  std::shared_ptr<CSkillObjectBase> m_skillObject;
  bool m_skillState = false;  // from the activation to the first tick, hit or going-off

  static void Describe(Engine::TypeInfo<CSkillInfo>& type);

 private:
  const SkillDataCsvInfo* m_data = nullptr;
};

// The aim of a skill's current use, and the result of its last request.
struct CTarDepParams {
  void Cleanup() { *this = {}; }
  void SetTargetObj(const CCreature* obj);

  int32_t m_activatedSkill = -1, m_SkillLevel = -1;
  EThingType m_margetObjType = THINGCLASS_NONE;
  int64_t m_targetObjId = -1;
  Vector2d m_targetPosition, m_startPosition, m_direction;
  SystemMessageKey m_errCode{};

  static void Describe(Engine::TypeInfo<CTarDepParams>& type);
};

}  // namespace MavoGame
