/*
 * Loads, looks up and partly saves the tables that stage a fight: skill shows and their steps,
 * effects, sounds, animator parameters, sprite animations and atlas sprites. A record's Describe
 * binds its fields to column numbers, and the table's _Load reads rows by that layout into a
 * dictionary, or into a plain list for the steps. Getters then hand out shared pointers to the
 * records. Steps belong to a skill show by equal skillID and are found by scanning the list. The
 * Describe of a table exposes its container and lookups to scripts.
 */
#include "framework/config/show/PresentationTables.h"

#include "base/math/CustomMath.h"
#include "framework/config/csv/Shapes.h"

namespace MavoGame {

// ---- The staging of skills ----

void SkillShowCsvData::Describe(Engine::TypeInfo<SkillShowCsvData>& type) {
  using R = SkillShowCsvData;
  // The number is the column of the first field in a list and the others follow it: showType is
  // column 2, lifeTime column 3. The order of the fields is therefore part of the file format.
  Columns(type).Read<&R::skillID>(0).Note<&R::skillName>(1).Read<&R::showType, &R::lifeTime>(2).Also<&R::Clone>();
}

void CsvSkillShowCfg::_Load() {
  // The first row of an id stays in the table; the message names the repeated id in place of {0}.
  LoadByKey(*this, m_dicData, &SkillShowCsvData::skillID, {RepeatedKey::FirstWins, "CsvSkillShowCfg表中有重复id:{0}"});
}

void CsvSkillShowCfg::_Save() {
  // Sorted by skillID, so that the saved order does not depend on how the dictionary orders its
  // values.
  SaveRecords(*this, SortedBy(m_dicData.Values(), &SkillShowCsvData::skillID));
}

void CsvSkillShowCfg::Describe(Engine::TypeInfo<CsvSkillShowCfg>& type) {
  using T = CsvSkillShowCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

// ---- Its steps ----

void SkillShowStepCsvData::Describe(Engine::TypeInfo<SkillShowStepCsvData>& type) {
  using R = SkillShowStepCsvData;
  // The eight fields from column 3 end with angle in column 10, and vAngle is read from that same
  // cell, so one text is kept both raw and as a vector. SaveBy formats the column from vAngle, not
  // from angle. For server_needFly only the integer 1 counts as true.
  Columns(type)
      .Read<&R::skillID>(0)
      .Note<&R::name, &R::skillName>(1)
      .Read<&R::step, &R::animId, &R::effectId, &R::bindPoint, &R::startTime, &R::endTime, &R::flySpeed, &R::angle>(3)
      .Read<&R::vAngle>(10, kUnderscoreVector)
      .SaveBy<[](const R& step) { return CustomMath::Vectro3ToStr(step.vAngle); }>(10)
      .Read<&R::server_needFly>(11, {.flag = CellRule::Flag::IntegerIsOne})
      .Read<&R::stayTime, &R::curveVal, &R::mustPlayAni, &R::effectIdOnMetal, &R::correctPos>(12)
      .Also<&R::effectDic, &R::Clone>();
}

RecordList<SkillShowStepCsvData>& CsvSkillShowStepCfg::GetStep(int32_t skillId) {
  // The list belongs to the table and is returned by reference, so a result that a caller still
  // holds changes with the next call. Copy it to keep it.
  temp_list.clear();
  for (const auto& data : m_dicData) {
    if (data && data->skillID == skillId) temp_list.push_back(data);
  }
  return temp_list;
}

std::shared_ptr<SkillShowStepCsvData> CsvSkillShowStepCfg::FindStep(int32_t skillId, int32_t step) const {
  // If several rows share a skill and a step, the first in list order is taken. No match gives
  // null, which callers have to expect.
  return FindFirst(&m_dicData,
                   [&](const SkillShowStepCsvData& data) { return data.skillID == skillId && data.step == step; });
}

std::shared_ptr<SkillShowStepCsvData> CsvSkillShowStepCfg::GetCasterData(int32_t skillId, int32_t /*skin*/) const {
  return FindStep(skillId, SkillShowStepCsvData::kCaster);
}

std::shared_ptr<SkillShowStepCsvData> CsvSkillShowStepCfg::GetHitData(int32_t skillId, int32_t /*skin*/) const {
  return FindStep(skillId, SkillShowStepCsvData::kHit);
}

std::shared_ptr<SkillShowStepCsvData> CsvSkillShowStepCfg::GetFlyHitData(int32_t skillId, int32_t /*skin*/) const {
  // Looks for step 4 only. A skill that has just a step 2 row is found by GetHitData and gives
  // null here.
  return FindStep(skillId, SkillShowStepCsvData::kFlightHit);
}

RecordList<SkillShowStepCsvData>& CsvSkillShowStepCfg::GetFlyData(RecordList<SkillShowStepCsvData>& list,
                                                                  int32_t skillId, int32_t /*skin*/) const {
  // Without this a list reused for a second skill would still hold the flight steps of the first.
  // Unlike FindStep, the loop takes every matching row, so a skill can have several flight steps.
  list.clear();
  for (const auto& data : m_dicData) {
    if (data && data->skillID == skillId && data->step == SkillShowStepCsvData::kFlight) list.push_back(data);
  }
  return list;
}

std::vector<int32_t>& CsvSkillShowStepCfg::GetEffectResBySkillId(std::vector<int32_t>& list, int32_t skillId,
                                                                 int32_t /*skin*/) const {
  for (const auto& data : m_dicData) {
    // Zero or less means that the step has no effect to collect. Repeats stay: effect ids 12, 0
    // and 12 append 12 twice. effectIdOnMetal is not collected.
    if (data && data->skillID == skillId && data->effectId > 0) list.push_back(data->effectId);
  }
  return list;
}

void CsvSkillShowStepCfg::_Load() {
  // A list and not a dictionary, because the steps of one skill share their skillID and no single
  // column is a unique key.
  LoadList(*this, m_dicData);
}

void CsvSkillShowStepCfg::_Save() {
  SaveRecords(*this, m_dicData);
}

void CsvSkillShowStepCfg::Describe(Engine::TypeInfo<CsvSkillShowStepCfg>& type) {
  using T = CsvSkillShowStepCfg;
  DescribeTable<&T::m_dicData, &T::GetStep>(type);
  // Default arguments are not part of a function's type, so the 0 for skin has to be given again
  // for calls that leave it out.
  DescribeMembers<&T::GetCasterData>(type).Defaults(0);
  DescribeMembers<&T::GetHitData>(type).Defaults(0);
  DescribeMembers<&T::GetFlyHitData>(type).Defaults(0);
  // By value, because the list that a script's call fills ends with the call.
  constexpr auto getFlyData = [](const T& table, RecordList<SkillShowStepCsvData>& list, int32_t skillId) {
    // The lambda names no return type, so deduction drops the reference and returns a copy of the
    // list.
    return table.GetFlyData(list, skillId);
  };
  constexpr auto getEffects = [](const T& table, std::vector<int32_t>& list, int32_t skillId) {
    return table.GetEffectResBySkillId(list, skillId);
  };
  type.Extension<getFlyData>("GetFlyData").Extension<getEffects>("GetEffectResBySkillId");
}

// ---- Effects ----

void EffectCsvData::Describe(Engine::TypeInfo<EffectCsvData>& type) {
  using R = EffectCsvData;
  Columns(type)
      .Read<&R::Id, &R::resId, &R::resName, &R::lifeTime, &R::soundId, &R::shakeCamera>(0)
      .Note<&R::remark>(6)
      .Also<&R::Clone>();
}

void CsvEffectCfg::_Load() {
  // A repeated Id keeps its first row, as in the other tables with FirstWins, but no message is
  // given for it here.
  LoadByKey(*this, m_dicData, &EffectCsvData::Id, {RepeatedKey::FirstWins});
}

void CsvEffectCfg::_Save() {
  // Not sorted, unlike the skill shows: the rows are written in the order in which the dictionary
  // yields them.
  SaveRecords(*this, m_dicData.Values());
}

void CsvEffectCfg::Describe(Engine::TypeInfo<CsvEffectCfg>& type) {
  using T = CsvEffectCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

// ---- Sounds ----

void SoundCsvData::Describe(Engine::TypeInfo<SoundCsvData>& type) {
  using R = SoundCsvData;
  Columns(type).Read<&R::csvId, &R::type, &R::ResourceID, &R::Loop>(0).Note<&R::describe>(4).Also<&R::Clone>();
}

void CsvSoundCfg::_Load() {
  LoadByKey(*this, m_dicData, &SoundCsvData::csvId, {RepeatedKey::FirstWins, "重复ID：{0}"});
}

void CsvSoundCfg::_Save() {
  SaveRecords(*this, m_dicData.Values());
}

void CsvSoundCfg::Describe(Engine::TypeInfo<CsvSoundCfg>& type) {
  using T = CsvSoundCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

// ---- Animator parameters ----

void AnimatorParaCSV::Describe(Engine::TypeInfo<AnimatorParaCSV>& type) {
  using R = AnimatorParaCSV;
  // Here any integer but 0 sets CanInterrupt, so a 2 is true, where server_needFly above takes
  // only 1. Empty parts of StateNames are kept so that later names do not move up. Remark has no
  // column.
  Columns(type)
      .Read<&R::AnimaId, &R::ParaName, &R::ParaType>(0)
      .Read<&R::CanInterrupt>(3, {.flag = CellRule::Flag::IntegerIsNotZero})
      .Read<&R::StateNames>(4, {.keepsEmptyParts = true})
      .Read<&R::StateNamesType>(5)
      .Also<&R::Remark>();
}

void CsvAnimatorParaCfg::_Load() {
  LoadByKey(*this, m_CSV, &AnimatorParaCSV::AnimaId, {RepeatedKey::Error});
}

void CsvAnimatorParaCfg::Clear() {
  // The records live in a member of this class, so it has to be emptied as well; otherwise GetCSV
  // would still find those of an earlier load. A record that someone holds stays alive through its
  // shared pointer.
  CsvExWrapper::Clear();
  m_CSV.Clear();
}

void CsvAnimatorParaCfg::Describe(Engine::TypeInfo<CsvAnimatorParaCfg>& type) {
  using T = CsvAnimatorParaCfg;
  DescribeTable<&T::m_CSV, &T::GetCSV>(type);
}

// ---- Sprite animations ----

void SpriteAnimationCsv::Describe(Engine::TypeInfo<SpriteAnimationCsv>& type) {
  using R = SpriteAnimationCsv;
  Columns(type).Read<&R::animationID, &R::name, &R::loop>(0);
}

void CsvSpriteAnimation::_Load() {
  LoadByKey(*this, _dict, &SpriteAnimationCsv::animationID, {RepeatedKey::Error});
}

void CsvSpriteAnimation::Describe(Engine::TypeInfo<CsvSpriteAnimation>& type) {
  using T = CsvSpriteAnimation;
  DescribeTable<&T::_dict, &T::GetAnimationCsvById>(type);
}

// ---- Sprites ----

void TextureCsvData::Describe(Engine::TypeInfo<TextureCsvData>& type) {
  using R = TextureCsvData;
  Columns(type).Read<&R::Index, &R::AtlasName, &R::SpriteName>(0);
}

void CsvTextureCfg::_Load() {
  // Reading ends at the first repeated Index: rows 1, 2, 2, 3 leave only 1 and 2 in the table.
  LoadByKey(*this, m_dicData, &TextureCsvData::Index, {RepeatedKey::StopReading, "CsvTextureCfg表中有重复字段:{0}"});
}

void CsvTextureCfg::Describe(Engine::TypeInfo<CsvTextureCfg>& type) {
  using T = CsvTextureCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

}  // namespace MavoGame
