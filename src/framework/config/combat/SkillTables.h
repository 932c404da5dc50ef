#pragma once

#include "framework/config/csv/CsvExWrapper.h"

// Skills, their data for each level, impacts (buffs and debuffs) and attribute skills.
namespace MavoGame {

// A skill: a row of CsvSkillCfg. docs/fights.md explains the columns.
struct SkillCsvInfo {
  int32_t Id = 0, Class = 0;
  std::string Name;
  int32_t Icon = 0, ShowId = 0, ChargeShowId = 0, MaxLevel = 0;
  bool Faint = false, Silent = false;  // whether a stun prevents it, and whether a silence prevents it
  bool NotForceAction = false;
  int32_t KindId = 0;
  bool IsFlyReach = false;
  int32_t Type = 0, CdId = 0;
  int32_t CommonCdType = 0;  // -1 is exempt from the common cooldown
  int32_t ClickType = 0;
  bool CanBeStopBySkill = false;
  int32_t TargetingLogic = 0, ActionTime = 0, MinRange = 0, MaxRange = 0, ChargesOrInterval = 0, Width = 0;
  float Radius = 0;
  int32_t Angle = 0, DelayTime = 0;
  Engine::Array<int32_t> SkillLv{0, 0, 0, 0};  // ids of skill data; from the first on, each level has the next id
  Engine::Array<int32_t> data{0, 0, 0, 0, 0};  // -1, then SkillLv
  std::string Desc;
  bool isFlySub = false, isFlyDelaySub = false, isBarrierSkill = false;
  int32_t LogicId = 0;
  Engine::Array<int32_t> Param{0, 0};
  bool isEneterShoot = false, isCostEnergy = false;
  int32_t GainEnergyNum = 0, CostBulletNum = 0, CriticalType = 0, HeadShotRate = 0;
  bool isShowCastProgress = false, TargetingSelfCamp = false;
  int32_t BloodNum = 0;  // life steal in percent
  bool IsSkill = false;

  std::shared_ptr<SkillCsvInfo> Clone() const { return std::make_shared<SkillCsvInfo>(*this); }

  static void Describe(Engine::TypeInfo<SkillCsvInfo>& type);
};

// The skills of heroes and monsters.
class CsvSkillCfg : public CsvTable<CsvSkillCfg> {
 public:
  std::shared_ptr<SkillCsvInfo> GetSkillInfo(int32_t skillId) const { return FindRecord(&m_fileInfoCSV, skillId); }
  std::shared_ptr<SkillCsvInfo> GetSkillInfoByCdId(int32_t nCdId) const;
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvSkillCfg>& type);

  RecordsByKey<SkillCsvInfo> m_fileInfoCSV;

 private:
  void _Load() override;
};

// What a skill does on one level: a row of CsvSkillDataCfg. docs/fights.md explains the columns.
struct SkillDataCsvInfo {
  int32_t Id = 0;
  std::string Name = "未命名";
  std::string Desc;
  int32_t LogicId = 0, CdTime = 0, ChargeTime = 0, ChannelTime = 0;
  bool IsNormalAttack = false;
  int32_t DamageFactor = 0;
  Engine::Array<int32_t> SkillLvDamageFactorList, SkillLvCureFactorList, SkillLvCureIntervalFactorList;
  int32_t ParamValue1 = 0, ParamValue2 = 0, ParamValue3 = 0, ParamValue4 = 0, ParamValue5 = 0, ParamValue6 = 0;
  std::vector<int32_t> Param;  // the six values again

  int32_t GetDamageFactorBySkillLv(int32_t skillLv) const {
    return ValueOfLevel(SkillLvDamageFactorList, skillLv, DamageFactor);
  }
  int32_t GetCureFactorBySkillLv(int32_t skillLv) const { return ValueOfLevel(SkillLvCureFactorList, skillLv, 100); }
  int32_t GetCureIntervalFactorBySkillLv(int32_t skillLv) const {
    return ValueOfLevel(SkillLvCureIntervalFactorList, skillLv, 100);
  }
  std::shared_ptr<SkillDataCsvInfo> Clone() const { return std::make_shared<SkillDataCsvInfo>(*this); }

  static void Describe(Engine::TypeInfo<SkillDataCsvInfo>& type);
};

// What skills do on each of their levels.
class CsvSkillDataCfg : public CsvTable<CsvSkillDataCfg> {
 public:
  std::shared_ptr<SkillDataCsvInfo> GetSkillData(int32_t dataId) const { return FindRecord(&m_skillDataCSV, dataId); }
  int32_t GetSkillCoolTime(int32_t dataId) const;  // -1 for an unknown id
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvSkillDataCfg>& type);

  RecordsByKey<SkillDataCsvInfo> m_skillDataCSV;

 private:
  void _Load() override;
};

// An effect that skills have on creatures, good or bad: a row of CsvStdImpactCfg. docs/fights.md explains the columns.
struct CImpactBuffCsvInfo {
  int32_t Id = 0;
  std::string Name = "未命名";
  int32_t LogicId = 0;
  std::string LogicIdDesc, Icon;
  bool IsCont = false, IsInterval = false;
  int32_t KindId = 0, EffectId = 0;
  int32_t EffectTime = -1;
  int32_t EffectBind = 0;
  bool IsLoop = false;
  int32_t Stand = 0, ContinuanceTime = 0, Interval = 0;
  Engine::Array<int32_t> SkillLvValue;
  std::string ParamDesc1, ParamDesc2, ParamDesc3, ParamDesc4, ParamDesc5;
  int32_t ParamValue1 = 0, ParamValue2 = 0, ParamValue3 = 0, ParamValue4 = 0, ParamValue5 = 0;
  std::string Desc;
  std::vector<int32_t> _params;  // the five values again

  int32_t GetValueBySkilllv(int32_t skillLv, int32_t defaultValue) const {
    return ValueOfLevel(SkillLvValue, skillLv, defaultValue);
  }
  std::shared_ptr<CImpactBuffCsvInfo> Clone() const { return std::make_shared<CImpactBuffCsvInfo>(*this); }

  static void Describe(Engine::TypeInfo<CImpactBuffCsvInfo>& type);
};

// The effects that skills have on creatures.
class CsvStdImpactCfg : public CsvTable<CsvStdImpactCfg> {
 public:
  std::shared_ptr<CImpactBuffCsvInfo> GetImpactInfo(int32_t nId, int32_t casterResId = 0) const;
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvStdImpactCfg>& type);

  RecordList<CImpactBuffCsvInfo> m_skillBuffCSV;

 private:
  void _Load() override;
};

// Whether a skill adds to a property, or raises it by a part.
enum class AttrEffectType { Value, Percent };

// A skill that raises a property of its hero for good.
struct AttrSkillCsvInfo {
  int32_t SkillId = 0;
  int32_t Prop = 0;  // the attribute that it raises
  AttrEffectType Type = AttrEffectType::Value;
  Engine::Array<int32_t> Value;  // for each level

  static void Describe(Engine::TypeInfo<AttrSkillCsvInfo>& type);
};

// The skills that raise a property of their hero for good.
class CsvAttrSkillCfg : public CsvTable<CsvAttrSkillCfg> {
 public:
  std::shared_ptr<AttrSkillCsvInfo> GetSkillInfo(int32_t SkillId) const { return FindRecord(&m_fileInfoCSV, SkillId); }
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvAttrSkillCfg>& type);

  RecordsByKey<AttrSkillCsvInfo> m_fileInfoCSV;

 private:
  void _Load() override;
};

}  // namespace MavoGame
