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

// A row of the skill table. An unknown skill has none, nor has a CSkillInfo before the skill's first use: then each
// accessor answers a default, such as -1, 0 or false.
class CSkillBase {
 public:
  CSkillBase() = default;
  explicit CSkillBase(std::shared_ptr<SkillCsvInfo> row) : m_row(std::move(row)) {}

  // Its row in the skill table; nil without one.
  const std::shared_ptr<SkillCsvInfo>& GetDataBlock() const { return m_row; }
  // Its row in the skill table; -1 without one.
  int32_t GetSkillId() const { return Column(&SkillCsvInfo::Id, -1); }
  // 2 is channelled, 3 at once, 4 passive. 1 is as 3, but with a charge time only the caster's impacts act.
  int32_t GetSkillType() const { return Column(&SkillCsvInfo::Type, -1); }
  // The highest level that it can have.
  int32_t GetMaxLevel() const { return Column(&SkillCsvInfo::MaxLevel, -1); }
  // What is seen of it; see SkillShowCsvData.
  int32_t GetShowId() const { return Column(&SkillCsvInfo::ShowId, -1); }
  int32_t GetClass() const { return Column(&SkillCsvInfo::Class, -1); }
  // A stun prevents it.
  bool GetFaintFlag() const { return Column(&SkillCsvInfo::Faint, false); }
  // A silence prevents it.
  bool GetSilentFlag() const { return Column(&SkillCsvInfo::Silent, false); }
  // It doesn't interrupt what the creature does.
  bool IsNotForceAction() const { return Column(&SkillCsvInfo::NotForceAction, false); }
  // A number of its kind, for scripts.
  int32_t GetKindId() const { return Column(&SkillCsvInfo::KindId, -1); }
  // Its projectile follows the target.
  bool IsSkillReach() const { return Column(&SkillCsvInfo::IsFlyReach, false); }
  // Skills with the same id share their cooldown; -1 is none.
  int32_t GetCooldownId() const { return Column(&SkillCsvInfo::CdId, -1); }
  // A second cooldown that has to be over, by its id. Using the skill doesn't start it; -1 is none.
  int32_t GetCommonCdType() const { return Column(&SkillCsvInfo::CommonCdType, -1); }
  // It doesn't wait for a common cooldown.
  bool IsNoCommonCd() const { return GetCommonCdType() == -1; }
  // How it is aimed: 1 not, 2 at a creature, 3 at a position, 4 in a direction, 5 at oneself, 6 at a hero.
  int32_t GetSelectType() const { return Column(&SkillCsvInfo::ClickType, -1); }
  // Whom it acts on: 1 the caster, 2 all around the caster, 3 the target, 4 all around the target, 5 all around the
  // position.
  int32_t GetTargetingLogic() const { return Column(&SkillCsvInfo::TargetingLogic, -1); }
  // Milliseconds for which it keeps the creature from acting.
  int32_t GetPlayActionTime() const { return Column(&SkillCsvInfo::ActionTime, 0); }
  // Map units.
  int32_t GetOptimalRangeMin() const { return Column(&SkillCsvInfo::MinRange, 0); }
  // Map units.
  int32_t GetOptimalRangeMax() const { return Column(&SkillCsvInfo::MaxRange, 0); }
  int32_t GetChargesOrInterval() const { return Column(&SkillCsvInfo::ChargesOrInterval, 1); }
  // Map units.
  float GetRadius() const { return Column(&SkillCsvInfo::Radius, 0.0f); }
  // It acts on friends.
  bool IsTargetingSelfCamp() const { return Column(&SkillCsvInfo::TargetingSelfCamp, false); }
  // Half the angle of its area in degrees; 0 is a circle, 180 a rectangle ahead.
  int32_t GetAngle() const { return Column(&SkillCsvInfo::Angle, 0); }
  // Milliseconds until it goes off.
  int32_t GetDelayTime() const { return Column(&SkillCsvInfo::DelayTime, 0); }
  // It takes all energy.
  bool GetCostEnergy() const { return Column(&SkillCsvInfo::isCostEnergy, false); }
  // The energy that a hit earns.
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
  // Milliseconds.
  int32_t m_cooldownTime = 0, m_chargeTime = 0, m_channelTime = 0;
  std::shared_ptr<CSkillObjectBase> m_skillObject;
  // True from the activation to the first tick, hit or going-off. A skill that has none of these leaves it true.
  bool m_skillState = false;

  static void Describe(Engine::TypeInfo<CSkillInfo>& type);

 private:
  const SkillDataCsvInfo* m_data = nullptr;
};

// The aim of a skill's current use. The error code isn't always set: take a request's result from DoUseSkill.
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
