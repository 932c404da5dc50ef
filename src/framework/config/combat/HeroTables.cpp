/*
 * Loads the tables about heroes: their basic data, initial skills, values by level and star, the
 * operations of computer-controlled players and the display screen. The Describe functions of the
 * records tie fields to columns, and the _Load methods file the records under the keys that the
 * lookups use. In the level and star tables one row unfolds into many records, with StepValues
 * splitting the cells that hold one number for each step.
 */
#include "framework/config/combat/HeroTables.h"

#include "base/runtime/GameMistakes.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "framework/config/csv/Shapes.h"

namespace MavoGame {
namespace {

// A cell with one number for each level or star of a hero.
class StepValues {
 public:
  // A cell "100|120|150" gives three entries. The object keeps a reference to the row and views of
  // the tag and complaint, so it must not outlive them.
  StepValues(const CsvRow& row, int32_t column, std::string_view tag, std::string_view complaint)
      : m_row(row),
        m_column(column),
        m_entries(Engine::Split(row.Text(column), "|")),
        m_tag(tag),
        m_complaint(complaint) {}

  int32_t Count() const { return static_cast<int32_t>(m_entries.size()); }

  // Counted from 1. A missing entry ends the load; one that is no integer is logged and reads 0.
  int32_t At(int32_t step) const {
    // Has to come before the read below, which would otherwise go past the end. Steps start at 1:
    // with "100|120", step 2 reads m_entries[1], which is 120. A step below 1 is not checked for.
    if (step > Count()) m_row.RefuseCell(m_column, "entry " + std::to_string(step) + " is missing");
    const std::optional<int32_t> value = Engine::ReadInt32(m_entries[step - 1]);
    if (!value) LogMistake(m_tag, "英雄:{0}{1}", {m_row.Int(0), m_complaint});
    return value.value_or(0);
  }

 private:
  const CsvRow& m_row;
  int32_t m_column;
  std::vector<std::string_view> m_entries;
  std::string_view m_tag, m_complaint;
};

}  // namespace

// ---- Heroes ----

void HeroCsvData::Describe(Engine::TypeInfo<HeroCsvData>& type) {
  using R = HeroCsvData;
  // Each Read names its first column and its fields take the following ones: Id to TauntRatio fill
  // columns 0 to 4, so FollowPos starts at 5. A field added in the middle shifts those after it in
  // the same Read.
  Columns(type)
      .Read<&R::Id, &R::Name, &R::IconRes, &R::SkinID, &R::TauntRatio>(0)
      .Read<&R::FollowPos>(5, {.isStrict = true, .keepsEmptyParts = true, .isDoubled = true})
      .Read<&R::ToFollowDis, &R::ScanDis>(6, {.isDoubled = true})
      .Read<&R::HeadType, &R::CriticalRate, &R::Speed, &R::EnergyMax, &R::EnergyHitEarn>(8)
      .Read<&R::CriticalAddPer, &R::EnergyUnderAttack>(13)
      .Read<&R::TriggerPassiveCount>(15, {.separator = '|'})
      .Read<&R::DeadSound, &R::SpeedCardBattle>(16)
      .Also<&R::FollowPos1, &R::GetTriggerPassiveCountBySkillLv>();
}

void CsvPlayerCfg::_Load() {
  LoadByKey(*this, m_dicData, &HeroCsvData::Id, {RepeatedKey::Error});
}

void CsvPlayerCfg::Describe(Engine::TypeInfo<CsvPlayerCfg>& type) {
  using T = CsvPlayerCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

// ---- Initial skills ----

void PlayerInitSkillCsvInfo::Describe(Engine::TypeInfo<PlayerInitSkillCsvInfo>& type) {
  using R = PlayerInitSkillCsvInfo;
  // Columns 2 and 6 are not read. The list of actor levels is a single cell split at '|', so the
  // next field is in column 10.
  Columns(type)
      .Read<&R::nOccuId, &R::nSkillId>(0)
      .Read<&R::nSkillLv, &R::nSkillIndx, &R::nPreSkillId>(3)
      .Read<&R::nPreSkillLv, &R::nOpenSkillLv>(7)
      .Read<&R::listOpenNeedActorLv>(9,
                                     {.separator = '|', .isStrict = true, .keepsEmptyParts = true, .isOptional = true})
      .Read<&R::IsAttrSkill>(10)
      .Also<&R::GetMaxLv>();
}

std::shared_ptr<PlayerInitSkillCsvInfo> CsvPlayerInitSkillCfg::GetPlayerInitSkillBySkillId(int32_t nOccupID,
                                                                                           int32_t nSkillId) const {
  return FindRecord(GetPlayerSkill(nOccupID), nSkillId);
}

std::shared_ptr<PlayerInitSkillCsvInfo> CsvPlayerInitSkillCfg::GetPlayerInitSkillByIndex(int32_t nOccupID,
                                                                                         int32_t nSkillIndex) const {
  // The index is no key of the map, so this tests the hero's skills one by one instead of looking
  // up a key.
  return FindFirst(GetPlayerSkill(nOccupID),
                   [&](const PlayerInitSkillCsvInfo& skill) { return skill.nSkillIndx == nSkillIndex; });
}

int32_t CsvPlayerInitSkillCfg::GetPlayeSkillIndexBySkillId(int32_t nOccupID, int32_t nSkillId) const {
  const std::shared_ptr<PlayerInitSkillCsvInfo> skill = GetPlayerInitSkillBySkillId(nOccupID, nSkillId);
  // Returns -1 for an unknown hero or skill, so that a missing skill differs from one at index 0.
  return skill ? skill->nSkillIndx : -1;
}

void CsvPlayerInitSkillCfg::_Load() {
  ForEachRow(*this, [&](const CsvRow& row) {
    const std::shared_ptr<PlayerInitSkillCsvInfo> skill = ReadRecord<PlayerInitSkillCsvInfo>(row);
    // Filed by hero first and by skill id within the hero, the order in which
    // GetPlayerInitSkillBySkillId looks them up.
    m_mapOccupationInitSkills[skill->nOccuId].Set(skill->nSkillId, skill);
  });
}

void CsvPlayerInitSkillCfg::Clear() {
  CsvExWrapper::Clear();
  // Without this, skills from an earlier load would stay in the map.
  m_mapOccupationInitSkills.Clear();
}

void CsvPlayerInitSkillCfg::Describe(Engine::TypeInfo<CsvPlayerInitSkillCfg>& type) {
  using T = CsvPlayerInitSkillCfg;
  DescribeTable<&T::m_mapOccupationInitSkills, &T::GetPlayerInitSkillBySkillId, &T::GetPlayerInitSkillByIndex,
                &T::GetPlayeSkillIndexBySkillId>(type)
      // The initial skills of a hero, by their ids; nil when he has none.
      .Raw("GetPlayerSkill", EntryLookup<T, &T::m_mapOccupationInitSkills>);
}

// ---- Levels ----

void SHeroLevelPropConfor::Describe(Engine::TypeInfo<SHeroLevelPropConfor>& type) {
  using R = SHeroLevelPropConfor;
  // Columns 1, 3, 5 and 6 are left out because CsvPlayerLevelPropCfg::_Load reads them itself: the
  // number of levels, then health, attack and defence as lists. The members under Also are the
  // ones it sets for each level.
  Columns(type)
      .Read<&R::nHeroID>(0)
      .Read<&R::nNormalSkillLevel>(2)
      .Read<&R::nSpeed>(4)
      .Read<&R::nExp, &R::nEnergyMax, &R::nOnHitEarn, &R::nBulletMax>(7)
      .Also<&R::nHerolevel, &R::nMaxHP, &R::nAttack, &R::nDefence>();
}

std::shared_ptr<SHeroLevelPropConfor> CsvPlayerLevelPropCfg::GetHeroLevelPropConfor(int32_t nHeroID,
                                                                                    int32_t nLevel) const {
  const RecordList<SHeroLevelPropConfor>* levels = m_map.Find(nHeroID);
  if (!levels || levels->empty()) {
    LogMistake("RPG战斗玩家等级属性", "玩家类型:{0}不存在 请检查配表", {nHeroID});
    return nullptr;
  }
  // Level n is at index n - 1. With three levels, level 2 gives index 1, while level 0 or 9 is
  // logged and gives the third record, the highest. Only a hero without levels gives null.
  if (nLevel >= 1 && nLevel <= std::ssize(*levels)) return (*levels)[nLevel - 1];
  LogMistake("RPG战斗玩家等级属性:", "获取英雄类型:{0} 等级:{1} 失败，请检查配置表", {nHeroID, nLevel});
  return levels->back();
}

// Stores a copy, so the caller can go on changing its record. The place in the list stands for the
// level, so a hero's levels have to be added in rising order from 1.
void CsvPlayerLevelPropCfg::AddHeroLevelPropCfg(const SHeroLevelPropConfor& level) {
  m_map[level.nHeroID].push_back(std::make_shared<SHeroLevelPropConfor>(level));
}

void CsvPlayerLevelPropCfg::_Load() {
  constexpr std::string_view kTag = "PlayerLevelPropCfg";
  ForEachRow(*this, [&](const CsvRow& row) {
    const int32_t count = row.Int(1);
    const StepValues health(row, 3, kTag, " 的血量配置有问题,请检查配置表!!!");
    const StepValues attack(row, 5, kTag, " 的攻击配置有问题,请检查配置表!!!");
    const StepValues defence(row, 6, kTag, " 的防御配置有问题,请检查配置表!!!");
    // A mismatch is only logged here. With a count of 3, a fourth entry is ignored, but a cell
    // with two entries ends the load when At asks for the third.
    if (health.Count() != count || attack.Count() != count || defence.Count() != count) {
      LogMistake(kTag, "英雄的等级属性个数和总等级不匹配，请检查配置表!!!");
    }
    // Read once for each row: speed, energy and the other plain columns are the same at all
    // levels, and the loop replaces only the level and its three values.
    SHeroLevelPropConfor level = *ReadRecord<SHeroLevelPropConfor>(row);
    for (level.nHerolevel = 1; level.nHerolevel <= count; ++level.nHerolevel) {
      level.nMaxHP = health.At(level.nHerolevel);
      level.nAttack = attack.At(level.nHerolevel);
      level.nDefence = defence.At(level.nHerolevel);
      AddHeroLevelPropCfg(level);
    }
  });
}

void CsvPlayerLevelPropCfg::Describe(Engine::TypeInfo<CsvPlayerLevelPropCfg>& type) {
  using T = CsvPlayerLevelPropCfg;
  DescribeTable<&T::m_map, &T::GetHeroLevelPropConfor>(type);
}

// ---- Stars ----

void PlayerExtraCsvData::Describe(Engine::TypeInfo<PlayerExtraCsvData>& type) {
  using R = PlayerExtraCsvData;
  Columns(type).Also<&R::Id, &R::StarNum, &R::HPAdditional, &R::AtkAdditional, &R::DefAdditional>();
}

std::shared_ptr<PlayerExtraCsvData> CsvPlayerExtraCfg::GetData(int32_t id, int32_t starNum) const {
  // Only an unknown hero is logged; a star missing from a known hero is not reported here.
  const RecordsByKey<PlayerExtraCsvData>* stars = m_dicData.Find(id);
  if (!stars) LogMistake("PlayerExtraCfg", "获取英雄星级失败 id:{0} 星级:{1}", {id, starNum});
  return FindRecord(stars, starNum);
}

void CsvPlayerExtraCfg::SaveCsvData(std::shared_ptr<PlayerExtraCsvData> record) {
  if (!record) return;
  // The reference points into the map, where a new key starts as a null pointer. The first record
  // for a hero and star is kept, and later ones are dropped.
  std::shared_ptr<PlayerExtraCsvData>& filed = m_dicData[record->Id][record->StarNum];
  if (!filed) filed = std::move(record);
}

void CsvPlayerExtraCfg::_Load() {
  constexpr std::string_view kTag = "CsvPlayerExtraCfg";
  ForEachRow(*this, [&](const CsvRow& row) {
    const int32_t hero = row.Int(0), count = row.Int(1);
    const StepValues health(row, 2, kTag, " 的HPAdditional配置有问题，请检查配置表!!!");
    const StepValues attack(row, 3, kTag, " 的AtkAdditional配置有问题，请检查配置表!!!");
    const StepValues defence(row, 4, kTag, " 的DefAdditional配置有问题，请检查配置表!!!");
    // A row for hero 5 with a count of 3 files the keys (5, 1), (5, 2) and (5, 3); a count of 0
    // files none. Cell lengths are not compared with the count, so surplus entries go unnoticed.
    for (int32_t star = 1; star <= count; ++star) {
      // The values are matched to the fields by position, so they must keep the order in which
      // PlayerExtraCsvData declares them.
      const PlayerExtraCsvData bonus{hero, star, health.At(star), attack.At(star), defence.At(star)};
      SaveCsvData(std::make_shared<PlayerExtraCsvData>(bonus));
    }
  });
}

void CsvPlayerExtraCfg::Describe(Engine::TypeInfo<CsvPlayerExtraCfg>& type) {
  using T = CsvPlayerExtraCfg;
  DescribeTable<&T::m_dicData, &T::GetData, &T::SaveCsvData>(type);
}

// ---- Operations of computer-controlled players ----

void PlayerAIOperationCSV::Describe(Engine::TypeInfo<PlayerAIOperationCSV>& type) {
  using R = PlayerAIOperationCSV;
  Columns(type)
      .Read<&R::StageId, &R::PlayerId, &R::ListenEventId>(0)
      .Read<&R::IsQueue>(3, {.flag = CellRule::Flag::IntegerIsOne})
      .Read<&R::OperationType, &R::Para1, &R::Para2, &R::Para3, &R::Para4>(4);
}

std::shared_ptr<PlayerAIOperationCSV> CsvPlayerAIOperationCfg::GetCSVData(int32_t stageId, int32_t playerId,
                                                                          int32_t eventId) const {
  // Narrows the search by stage, then by player, and tests only the remaining operations for the
  // event.
  const ListsByKey<PlayerAIOperationCSV>* players = m_Data.Find(stageId);
  if (!players) return nullptr;
  return FindFirst(players->Find(playerId),
                   [&](const PlayerAIOperationCSV& operation) { return operation.ListenEventId == eventId; });
}

void CsvPlayerAIOperationCfg::_Load() {
  ForEachRow(*this, [&](const CsvRow& row) {
    const std::shared_ptr<PlayerAIOperationCSV> operation = ReadRecord<PlayerAIOperationCSV>(row);
    m_Data[operation->StageId][operation->PlayerId].push_back(operation);
  });
}

void CsvPlayerAIOperationCfg::_Save() {
  // Writes only the operations filed under the stage SaveKey. When there are none, no rows are
  // added after the clearing.
  ClearCsvEx();
  if (const ListsByKey<PlayerAIOperationCSV>* players = m_Data.Find(SaveKey)) {
    for (const auto& [player, operations] : *players) AddRows(*this, operations);
  }
}

void CsvPlayerAIOperationCfg::Clear() {
  CsvExWrapper::Clear();
  m_Data.Clear();
}

void CsvPlayerAIOperationCfg::Describe(Engine::TypeInfo<CsvPlayerAIOperationCfg>& type) {
  using T = CsvPlayerAIOperationCfg;
  DescribeTable<&T::m_Data, &T::GetCSVData>(type);
}

// ---- The display screen ----

void HeroShowCsvData::Describe(Engine::TypeInfo<HeroShowCsvData>& type) {
  using R = HeroShowCsvData;
  // A vector takes one cell, so position, rotation and scale fill columns 2 to 4 and EnterTime
  // follows in column 5.
  Columns(type)
      .Read<&R::Index, &R::ResId>(0)
      .Read<&R::ResPosition, &R::ResRotation, &R::ResScale>(2, kUnderscoreVector)
      .Read<&R::EnterTime, &R::EnterAnimaton, &R::ExitTime>(5)
      .Read<&R::CamPos, &R::CamRotation>(8, kUnderscoreVector)
      .Read<&R::CamFarPlane, &R::CamFOV, &R::CamProjection>(10)
      .Read<&R::CamFarPos, &R::CamFarRotation, &R::CamNearPos, &R::CamNearRotation>(13, kUnderscoreVector)
      .Read<&R::CamTurnDuration, &R::BG_ResId, &R::BG_TexResId>(17);
}

void CsvHeroShowCfg::_Load() {
  // Unlike CsvPlayerCfg, this table treats a repeated key with StopReading and brings its own
  // message.
  LoadByKey(*this, m_dicData, &HeroShowCsvData::Index, {RepeatedKey::StopReading, "CsvHeroShowCfg表中有重复字段:{0}"});
}

void CsvHeroShowCfg::Describe(Engine::TypeInfo<CsvHeroShowCfg>& type) {
  using T = CsvHeroShowCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

}  // namespace MavoGame
