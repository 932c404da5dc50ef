/*
 * Loads the tables about opponents: monsters, their AI values, spawners, bosses with skill
 * sequences and chat lines, and multipliers by difficulty. Monsters, AI values, bosses and
 * difficulties have one record for each id. Spawners, skill sequences and chat lines are lists
 * under a key, in which a second value such as an id or a condition picks the record. Difficulties
 * are read by a loop of their own, since ten cells of a row become entries of a nested dictionary.
 * Monsters and spawners can also be saved.
 */
#include "framework/config/stage/MonsterTables.h"

#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"
#include "framework/config/csv/Shapes.h"
#include "framework/config/csv/StringCfgUtility.h"

namespace MavoGame {
namespace {

// At least one id, and none of them empty.
constexpr CellRule kSkillIdsRule{.separator = '|', .isStrict = true, .keepsEmptyParts = true};

// The column number is the difficulty: a cell "1.5|2|1" in column 3 becomes the entry for
// difficulty 3 with the multipliers 1.5, 2 and 1. The index must already be in the record, because
// the complaint names it.
void ReadPassLevels(const CsvRow& row, PassLevelData& data) {
  constexpr int32_t kDifficulties = 10;
  for (int32_t difficulty = 1; difficulty <= kDifficulties; ++difficulty) {
    const std::string_view text = row.Text(difficulty);
    // An empty cell is no mistake; the difficulty just gets no entry, so whoever reads the
    // dictionary must expect gaps.
    if (text.empty()) continue;
    // The three numbers are passed on by position, so their order in the cell must match that of
    // the members of PassLevel. A cell that does not hold three is reported and skipped, and the
    // remaining difficulties are still read.
    if (float factors[3]; ReadNumbers(text, {.separator = '|', .keepsEmptyParts = true}, factors)) {
      data.dicPassLevel.Set(difficulty, std::make_shared<PassLevel>(PassLevel{factors[0], factors[1], factors[2]}));
    } else {
      Engine::ReportMistake(
          Engine::Format("CsvPassLevelCfg, index {0}, difficulty {1}: \"{2}\" is not three multipliers", data.Index,
                         difficulty, text));
    }
  }
}

}  // namespace

// ---- Monsters ----

void MonsterCSV::Describe(Engine::TypeInfo<MonsterCSV>& type) {
  using R = MonsterCSV;
  // The lists join without a gap from ID in column 0 to Level in column 39. A field put into the
  // middle of a list would shift those behind it onto the wrong cells. For bIsBarrier only the
  // integer 1 is true.
  Columns(type)
      .Read<&R::ID>(0)
      .Note<&R::Name>(1)
      .Read<&R::strRemark, &R::Type, &R::VolRatio, &R::lai, &R::lCamp, &R::nNpcModelID, &R::lMaxHp, &R::lMoveSpeed>(2)
      .Read<&R::lSkill>(10, kSkillIdsRule)
      .Read<&R::Length, &R::Width, &R::PatrolId>(11)
      .Read<&R::bIsBarrier>(14, {.flag = CellRule::Flag::IntegerIsOne})
      .Read<&R::Attack, &R::Defence, &R::DieEffect, &R::DieSkill, &R::DieLeaveTime, &R::EnergyWorth, &R::HPHeight>(15)
      .Read<&R::IsBoss, &R::CriticalRate, &R::CriticalAddPer, &R::EnergyMax, &R::EnergyHitEarn>(22)
      .Read<&R::RageHpPercent, &R::RageSkillId, &R::BossFightSec, &R::BossFightAtk, &R::CanBeLock, &R::ShowInMipMap>(27)
      .Read<&R::RageAttackID, &R::BornAction, &R::FaintPercent, &R::RunSpeed, &R::Accelerate, &R::CampIconId,
            &R::Level>(33);
}

void CsvMonsterCfg::_Load() {
  LoadByKey(*this, m_monsterCSV, &MonsterCSV::ID, {RepeatedKey::Error});
}

void CsvMonsterCfg::_Save() {
  // Sorted by ID, so that saving unchanged data keeps the rows in a fixed order.
  SaveRecords(*this, SortedBy(m_monsterCSV.Values(), &MonsterCSV::ID));
}

void CsvMonsterCfg::Clear() {
  CsvExWrapper::Clear();
  // The base class is cleared first, then the records here, which GetMonsterCSV would otherwise
  // still find.
  m_monsterCSV.Clear();
}

void CsvMonsterCfg::Describe(Engine::TypeInfo<CsvMonsterCfg>& type) {
  using T = CsvMonsterCfg;
  DescribeTable<&T::m_monsterCSV, &T::GetMonsterCSV>(type).Defaults(0);
}

// ---- Their AI ----

void MonsterAICSV::Describe(Engine::TypeInfo<MonsterAICSV>& type) {
  using R = MonsterAICSV;
  Columns(type)
      .Read<&R::ID, &R::RandMoveTime, &R::MoveDistance, &R::ScanInterval, &R::ScanEnemyDist, &R::ScanEnemyAngle>(0)
      .Read<&R::ResetTargetDist, &R::EscapeRadius, &R::IsEvade>(6);
}

void CsvMonsterAICfg::_Load() {
  LoadByKey(*this, m_monsterAICSV, &MonsterAICSV::ID, {RepeatedKey::Error});
}

void CsvMonsterAICfg::Clear() {
  CsvExWrapper::Clear();
  m_monsterAICSV.Clear();
}

void CsvMonsterAICfg::Describe(Engine::TypeInfo<CsvMonsterAICfg>& type) {
  using T = CsvMonsterAICfg;
  DescribeTable<&T::m_monsterAICSV, &T::GetAICSV>(type).Defaults(0);
}

// ---- Spawners ----

void MonsterSpawnerCSV::Describe(Engine::TypeInfo<MonsterSpawnerCSV>& type) {
  using R = MonsterSpawnerCSV;
  // RefreshPos has its own reader for column 4, because its text is parsed by StringCfgUtility and
  // not by a cell rule.
  Columns(type)
      .Read<&R::StageId, &R::Id, &R::MonsterId, &R::SpawnType>(0)
      .Note<&R::RefreshPos>(4)
      .ReadBy<[](std::string_view text, R& spawner) { spawner.RefreshPos = StringCfgUtility::ParseVector3(text); }>(4)
      .Read<&R::Dir, &R::MonsterNumber, &R::SpawnDelay, &R::SpawnInterval, &R::IsSingle, &R::SpawnArea, &R::IsPauseAi>(
          5);
}

std::shared_ptr<MonsterSpawnerCSV> CsvMonsterSpawnerCfg::GetCSVData(int32_t key, int32_t id) const {
  // The key picks the list and the id is compared only within it, so two keys may use the same
  // ids. The first match wins.
  return FindFirst(m_Data.Find(key), [&](const MonsterSpawnerCSV& spawner) { return spawner.Id == id; });
}

void CsvMonsterSpawnerCfg::_Load() {
  // Several spawners share a key, so repeated keys extend a list here and are not treated as
  // mistakes.
  LoadListsByKey(*this, m_Data);
}

void CsvMonsterSpawnerCfg::_Save() {
  SaveStage(*this, m_Data);
}

void CsvMonsterSpawnerCfg::Clear() {
  CsvExWrapper::Clear();
  m_Data.Clear();
}

void CsvMonsterSpawnerCfg::Describe(Engine::TypeInfo<CsvMonsterSpawnerCfg>& type) {
  using T = CsvMonsterSpawnerCfg;
  DescribeTable<&T::m_Data, &T::GetCSVData>(type);
}

// ---- Bosses ----

void BossInfoCsvData::Describe(Engine::TypeInfo<BossInfoCsvData>& type) {
  using R = BossInfoCsvData;
  Columns(type).Read<&R::Index, &R::IconId, &R::Level, &R::Name, &R::NameIndex>(0);
}

void CsvBossInfoCfg::_Load() {
  // Reading ends at the first repeated Index, so bosses in later rows are not loaded.
  LoadByKey(*this, m_dicData, &BossInfoCsvData::Index, {RepeatedKey::StopReading, "CsvBossInfoCfg表中有重复字段:{0}"});
}

void CsvBossInfoCfg::Describe(Engine::TypeInfo<CsvBossInfoCfg>& type) {
  using T = CsvBossInfoCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

// ---- Their skill sequences ----

void CsvBossSkillSequence::BossSkillSequence::Describe(Engine::TypeInfo<BossSkillSequence>& type) {
  using R = BossSkillSequence;
  // The sequence follows the same rule as a monster's skills: ids separated by '|', with at least
  // one and none empty.
  Columns(type).Read<&R::monsterId, &R::condition>(0).Read<&R::skillSequence>(2, kSkillIdsRule);
}

std::shared_ptr<std::vector<int32_t>> CsvBossSkillSequence::GetSkillSequence(int32_t monsterId,
                                                                             Condition condition) const {
  const std::shared_ptr<BossSkillSequence> found = FindFirst(
      _bossSkillSeqDict.Find(monsterId), [&](const BossSkillSequence& any) { return any.condition == condition; });
  if (!found) return nullptr;
  // This pointer shares ownership of the whole record but points at its list. Nothing is copied,
  // the record lives as long as the pointer does, and a change to the list changes the table.
  return {found, &found->skillSequence};
}

void CsvBossSkillSequence::_Load() {
  LoadListsByKey(*this, _bossSkillSeqDict);
}

void CsvBossSkillSequence::Describe(Engine::TypeInfo<CsvBossSkillSequence>& type) {
  using T = CsvBossSkillSequence;
  // The script gets the record's own list.
  const auto getSkillSequence = [](void* table, Engine::Call& call) {
    // Arguments are taken by position from the raw call, so the count is checked before they are
    // read. More than two are accepted and the rest ignored.
    if (call.Count() < 2) throw Engine::ArgumentError("a monster id and a condition are expected");
    auto sequence = static_cast<T*>(table)->GetSkillSequence(call.Get<int32_t>(0), call.Get<Condition>(1));
    // A monster without a sequence for this condition gives the script an empty result, not an
    // error.
    if (!sequence) return call.ReturnValue({});
    call.ReturnCopy(Engine::TypeOf<std::vector<int32_t>>(), std::move(sequence));
  };
  DescribeTable<&T::_bossSkillSeqDict>(type).Raw("GetSkillSequence", getSkillSequence);
}

// ---- Their chat lines ----

void BossChatData::Describe(Engine::TypeInfo<BossChatData>& type) {
  using R = BossChatData;
  // Starts at column 1; column 0 is not bound to a field.
  Columns(type).Read<&R::chatIndex, &R::triggerType, &R::triggerValue, &R::textId, &R::duration>(1);
}

void CsvBossChatCfg::_Load() {
  // Each list is ordered by chatIndex, so the order of the rows in the file does not matter.
  LoadSortedListsByKey(*this, allGuideDic, &BossChatData::chatIndex);
}

void CsvBossChatCfg::Clear() {
  CsvExWrapper::Clear();
  allGuideDic.Clear();
}

void CsvBossChatCfg::Describe(Engine::TypeInfo<CsvBossChatCfg>& type) {
  using T = CsvBossChatCfg;
  DescribeTable<&T::allGuideDic>(type).Raw("GetChatDataList", EntryLookup<T, &T::allGuideDic>);
}

// ---- Difficulties ----

void PassLevel::Describe(Engine::TypeInfo<PassLevel>& type) {
  using R = PassLevel;
  // No columns of its own: ReadPassLevels builds these objects from single cells.
  Columns(type).Also<&R::MaxHp, &R::Attack, &R::Deffence>();
}

void PassLevelData::Describe(Engine::TypeInfo<PassLevelData>& type) {
  using R = PassLevelData;
  // Only column 0 is bound here. Columns 1 to 10 are left to ReadPassLevels, which fills
  // dicPassLevel.
  Columns(type).Read<&R::Index>(0).Also<&R::dicPassLevel>();
}

void CsvPassLevelCfg::_Load() {
  constexpr RepeatedKey repeated{RepeatedKey::StopReading, "CsvPassLevelCfg表中有重复字段:{0}"};
  for (int32_t number = 0; number < GetFileNums(); ++number) {
    const CsvRow row = RowAt(number);
    const std::shared_ptr<PassLevelData> data = ReadRecord<PassLevelData>(row);
    // Checked before the multipliers are read, so the cells of a refused row raise no complaints.
    // When Report returns false the load ends, and the rows read so far stay.
    if (m_dicData.Contains(data->Index) && !repeated.Report(row, data->Index)) return;
    ReadPassLevels(row, *data);
    // Added last, when the record already has its multipliers.
    m_dicData.Add(data->Index, data);
  }
}

void CsvPassLevelCfg::Describe(Engine::TypeInfo<CsvPassLevelCfg>& type) {
  using T = CsvPassLevelCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

}  // namespace MavoGame
