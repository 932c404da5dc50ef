/*
 * Binds the csv columns of skills, skill data, impacts and attribute skills to record fields, and
 * loads, finds, saves and empties the tables that hold them. Each record's Describe pairs fields
 * with column numbers and fills the fields derived from other columns, so a change in a csv layout
 * has to be made there too. Three tables keep their records by id, while impacts stay in a plain
 * list that is searched from the front. Clear first calls the base class and then drops the
 * records, which live in the derived class.
 */
#include "framework/config/combat/SkillTables.h"

#include "framework/config/csv/Shapes.h"

namespace MavoGame {

// ---- Skills ----

void SkillCsvInfo::Describe(Engine::TypeInfo<SkillCsvInfo>& type) {
  using R = SkillCsvInfo;
  // Shifts the ids by one so that a level can index `data` directly: SkillLv {501, 502, 503, 504}
  // gives data {-1, 501, 502, 503, 504}, and level 1 finds 501 at data[1].
  constexpr auto copyLevels = [](R& skill) {
    skill.data[0] = -1;
    // The copy does not check the room in `data`, which must have one element more than SkillLv.
    // The sizes 5 and 4 in the header and the 4 columns read below belong together.
    std::ranges::copy(skill.SkillLv, skill.data.begin() + 1);
  };
  // The number in a call is the column of its first field, and the others follow on: seven fields
  // from 3 take 3 to 9, so the next call starts at 10. A new column in the middle moves every
  // later number. `data` has no column, since copyLevels makes it from SkillLv.
  Columns(type)
      .Read<&R::Id, &R::Class>(0)
      .Note<&R::Name>(2)
      .Read<&R::Icon, &R::ShowId, &R::ChargeShowId, &R::MaxLevel, &R::Faint, &R::Silent, &R::NotForceAction>(3)
      .Read<&R::KindId, &R::IsFlyReach, &R::Type, &R::CdId, &R::CommonCdType, &R::ClickType, &R::CanBeStopBySkill>(10)
      .Read<&R::TargetingLogic, &R::ActionTime, &R::MinRange, &R::MaxRange, &R::ChargesOrInterval>(17)
      .Read<&R::Width, &R::Radius, &R::Angle, &R::DelayTime>(22)
      .Elements<&R::SkillLv>(26, 4)
      .Note<&R::Desc>(30)
      .Read<&R::isFlySub, &R::isFlyDelaySub, &R::isBarrierSkill, &R::LogicId>(31)
      .Elements<&R::Param>(35, 2)
      .Read<&R::isEneterShoot, &R::isCostEnergy, &R::GainEnergyNum, &R::CostBulletNum, &R::CriticalType>(37)
      .Read<&R::HeadShotRate, &R::isShowCastProgress, &R::TargetingSelfCamp, &R::BloodNum, &R::IsSkill>(42)
      .Then<copyLevels>()
      .Also<&R::data, &R::Clone>();
}

// Searches through the skills, because the map is keyed by Id and not by CdId. Skills may share a
// CdId, and then only one of them is returned.
std::shared_ptr<SkillCsvInfo> CsvSkillCfg::GetSkillInfoByCdId(int32_t nCdId) const {
  return FindFirst(&m_fileInfoCSV, [&](const SkillCsvInfo& skill) { return skill.CdId == nCdId; });
}

void CsvSkillCfg::_Load() {
  // A row that repeats an id replaces the earlier one, which is then also absent from what _Save
  // writes.
  LoadByKey(*this, m_fileInfoCSV, &SkillCsvInfo::Id, {RepeatedKey::LaterWins});
}

void CsvSkillCfg::_Save() {
  SaveRecords(*this, m_fileInfoCSV.Values());
}

void CsvSkillCfg::Clear() {
  CsvExWrapper::Clear();
  m_fileInfoCSV.Clear();
}

void CsvSkillCfg::Describe(Engine::TypeInfo<CsvSkillCfg>& type) {
  using T = CsvSkillCfg;
  DescribeTable<&T::m_fileInfoCSV, &T::GetSkillInfo, &T::GetSkillInfoByCdId>(type);
}

// ---- Skill data ----

void SkillDataCsvInfo::Describe(Engine::TypeInfo<SkillDataCsvInfo>& type) {
  using R = SkillDataCsvInfo;
  // The copy is made once, when the row is read. Code that changes ParamValue1 later has to change
  // Param[0] as well.
  constexpr auto listParameters = [](R& r) {
    r.Param = {r.ParamValue1, r.ParamValue2, r.ParamValue3, r.ParamValue4, r.ParamValue5, r.ParamValue6};
  };
  // Columns 9 to 11 hold lists with an entry for each level, such as "100|120|150". From 12 to 23
  // a fixed label and a value take turns, so the values are in the odd columns.
  Columns(type)
      .Read<&R::Id>(0)
      .Note<&R::Name, &R::Desc>(1)
      .Read<&R::LogicId, &R::CdTime, &R::ChargeTime, &R::ChannelTime, &R::IsNormalAttack, &R::DamageFactor>(3)
      .Read<&R::SkillLvDamageFactorList, &R::SkillLvCureFactorList, &R::SkillLvCureIntervalFactorList>(
          9, {.separator = '|'})
      .Label(12, "生效buff1")
      .Read<&R::ParamValue1>(13)
      .Label(14, "生效buff2")
      .Read<&R::ParamValue2>(15)
      .Label(16, "生效buff3")
      .Read<&R::ParamValue3>(17)
      .Label(18, "生效buff4")
      .Read<&R::ParamValue4>(19)
      .Label(20, "释放开始")
      .Read<&R::ParamValue5>(21)
      .Label(22, "释放开始")
      .Read<&R::ParamValue6>(23)
      .Then<listParameters>()
      .Also<&R::Param, &R::Clone>()
      .Also<&R::GetDamageFactorBySkillLv, &R::GetCureFactorBySkillLv, &R::GetCureIntervalFactorBySkillLv>();
}

int32_t CsvSkillDataCfg::GetSkillCoolTime(int32_t dataId) const {
  const std::shared_ptr<SkillDataCsvInfo> data = GetSkillData(dataId);
  // -1 keeps an unknown id apart from a skill whose cooldown is 0.
  return data ? data->CdTime : -1;
}

void CsvSkillDataCfg::_Load() {
  LoadByKey(*this, m_skillDataCSV, &SkillDataCsvInfo::Id, {RepeatedKey::LaterWins});
}

void CsvSkillDataCfg::_Save() {
  SaveRecords(*this, m_skillDataCSV.Values());
}

void CsvSkillDataCfg::Clear() {
  CsvExWrapper::Clear();
  m_skillDataCSV.Clear();
}

void CsvSkillDataCfg::Describe(Engine::TypeInfo<CsvSkillDataCfg>& type) {
  using T = CsvSkillDataCfg;
  DescribeTable<&T::m_skillDataCSV, &T::GetSkillData, &T::GetSkillCoolTime>(type);
}

// ---- Impacts ----

void CImpactBuffCsvInfo::Describe(Engine::TypeInfo<CImpactBuffCsvInfo>& type) {
  using R = CImpactBuffCsvInfo;
  constexpr auto listParameters = [](R& r) {
    r._params = {r.ParamValue1, r.ParamValue2, r.ParamValue3, r.ParamValue4, r.ParamValue5};
  };
  // ParamValue n is in column 15 + 2n, right after its description: the third is in 21 and its
  // text in 20.
  Columns(type)
      .Read<&R::Id>(0)
      .Note<&R::Name>(1)
      .Read<&R::LogicId>(2)
      .Note<&R::LogicIdDesc, &R::Icon>(3)
      .Read<&R::IsCont, &R::IsInterval, &R::KindId, &R::EffectId, &R::EffectTime, &R::EffectBind>(5)
      .Read<&R::IsLoop, &R::Stand, &R::ContinuanceTime, &R::Interval>(11)
      .Read<&R::SkillLvValue>(15, {.separator = '|'})
      .Note<&R::ParamDesc1>(16)
      .Read<&R::ParamValue1>(17)
      .Note<&R::ParamDesc2>(18)
      .Read<&R::ParamValue2>(19)
      .Note<&R::ParamDesc3>(20)
      .Read<&R::ParamValue3>(21)
      .Note<&R::ParamDesc4>(22)
      .Read<&R::ParamValue4>(23)
      .Note<&R::ParamDesc5>(24)
      .Read<&R::ParamValue5>(25)
      .Note<&R::Desc>(26)
      .Then<listParameters>()
      .Also<&R::_params, &R::GetValueBySkilllv, &R::Clone>();
}

// The caster has no influence on the result. The table is a list, so repeated ids stay in it and
// the first match is returned, unlike in the skill tables, where the later row wins.
std::shared_ptr<CImpactBuffCsvInfo> CsvStdImpactCfg::GetImpactInfo(int32_t nId, int32_t /*casterResId*/) const {
  return FindFirst(&m_skillBuffCSV, [&](const CImpactBuffCsvInfo& impact) { return impact.Id == nId; });
}

void CsvStdImpactCfg::_Load() {
  LoadList(*this, m_skillBuffCSV);
}

void CsvStdImpactCfg::_Save() {
  SaveRecords(*this, m_skillBuffCSV);
}

void CsvStdImpactCfg::Clear() {
  CsvExWrapper::Clear();
  m_skillBuffCSV.clear();
}

void CsvStdImpactCfg::Describe(Engine::TypeInfo<CsvStdImpactCfg>& type) {
  using T = CsvStdImpactCfg;
  // The default of casterResId is given again here, because a pointer to a method does not carry
  // default arguments.
  DescribeTable<&T::m_skillBuffCSV, &T::GetImpactInfo>(type).Defaults(0);
}

// ---- Attribute skills ----

void AttrSkillCsvInfo::Describe(Engine::TypeInfo<AttrSkillCsvInfo>& type) {
  using R = AttrSkillCsvInfo;
  Columns(type).Read<&R::SkillId, &R::Prop, &R::Type>(0).Read<&R::Value>(3, {.separator = '|'});
}

void CsvAttrSkillCfg::_Load() {
  // A repeated skill id counts as an error here and does not replace the earlier row.
  LoadByKey(*this, m_fileInfoCSV, &AttrSkillCsvInfo::SkillId, {RepeatedKey::Error});
}

void CsvAttrSkillCfg::Clear() {
  CsvExWrapper::Clear();
  m_fileInfoCSV.Clear();
}

void CsvAttrSkillCfg::Describe(Engine::TypeInfo<CsvAttrSkillCfg>& type) {
  using T = CsvAttrSkillCfg;
  DescribeTable<&T::m_fileInfoCSV, &T::GetSkillInfo>(type);
}

}  // namespace MavoGame
