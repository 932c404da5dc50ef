#pragma once

#include "framework/config/csv/CsvExWrapper.h"

// The opponents: monsters, their AI, spawners, bosses and the difficulties of field stages.
namespace MavoGame {

// A kind of monster: a row of CsvMonsterCfg. docs/fights.md explains the columns.
struct MonsterCSV {
  int32_t ID = 0;
  std::string Name;
  std::string strRemark;  // the name that its view gets, which no head bar shows
  int32_t Type = 2;
  float VolRatio = 0;
  int32_t lai = 0;  // the key of CsvMonsterAICfg
  int32_t lCamp = 0, nNpcModelID = 0, lMaxHp = 0, lMoveSpeed = 0;
  std::vector<int32_t> lSkill;
  float Length = 0, Width = 0;
  int32_t PatrolId = 0;
  bool bIsBarrier = false;
  int32_t Attack = 0, Defence = 0, DieEffect = 0, DieSkill = 0, DieLeaveTime = 0, EnergyWorth = 0;
  float HPHeight = 0;
  bool IsBoss = false;
  int32_t CriticalRate = 0, CriticalAddPer = 0, EnergyMax = 0, EnergyHitEarn = 0;
  int32_t RageHpPercent = 0, RageSkillId = 0, BossFightSec = 0, BossFightAtk = 0;
  bool CanBeLock = false, ShowInMipMap = false;
  int32_t RageAttackID = 0, BornAction = 0, FaintPercent = 0, RunSpeed = 0, Accelerate = 0, CampIconId = 0, Level = 0;

  static void Describe(Engine::TypeInfo<MonsterCSV>& type);
};

// The kinds of monsters.
class CsvMonsterCfg : public CsvTable<CsvMonsterCfg> {
 public:
  std::shared_ptr<MonsterCSV> GetMonsterCSV(int32_t key, int32_t /*casterResId*/ = 0) const {
    return FindRecord(&m_monsterCSV, key);
  }
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvMonsterCfg>& type);

  RecordsByKey<MonsterCSV> m_monsterCSV;

 private:
  void _Load() override;
};

// How a monster finds its enemy and walks about: a row of CsvMonsterAICfg.
struct MonsterAICSV {
  int32_t ID = 0;
  int32_t RandMoveTime = 0;     // milliseconds between its walks around its place; 0: it stays
  int32_t MoveDistance = 0;     // how far those lead, in map units
  int32_t ScanInterval = 0;     // milliseconds between its looks for a hero, whom it finds wherever he is
  int32_t ResetTargetDist = 0;  // how far from its place it follows him, in map units; 0: it never walks up to him
  // Only kept for the scripts: no monster looks at it.
  int32_t ScanEnemyDist = 0, ScanEnemyAngle = 0, EscapeRadius = 0;
  // Only kept for the scripts.
  bool IsEvade = false;

  static void Describe(Engine::TypeInfo<MonsterAICSV>& type);
};

// How monsters find their enemies and walk about.
class CsvMonsterAICfg : public CsvTable<CsvMonsterAICfg> {
 public:
  std::shared_ptr<MonsterAICSV> GetAICSV(int32_t key, int32_t /*casterResId*/ = 0) const {
    return FindRecord(&m_monsterAICSV, key);
  }
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvMonsterAICfg>& type);

  RecordsByKey<MonsterAICSV> m_monsterAICSV;

 private:
  void _Load() override;
};

// Puts monsters on a map: a row of CsvMonsterSpawnerCfg. docs/fights.md explains the columns.
struct MonsterSpawnerCSV {
  int32_t StageId = 0, Id = 0, MonsterId = 0, SpawnType = 0;
  Engine::Vector3 RefreshPos;
  float Dir = 0;
  int32_t MonsterNumber = 0, SpawnDelay = 0, SpawnInterval = 0;
  bool IsSingle = false;
  int32_t SpawnArea = 0;
  bool IsPauseAi = false;

  static void Describe(Engine::TypeInfo<MonsterSpawnerCSV>& type);
};

// What puts monsters on the map, by stage.
class CsvMonsterSpawnerCfg : public CsvTable<CsvMonsterSpawnerCfg> {
 public:
  std::shared_ptr<MonsterSpawnerCSV> GetCSVData(int32_t key, int32_t id) const;
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvMonsterSpawnerCfg>& type);

  ListsByKey<MonsterSpawnerCSV> m_Data;  // by stage

 private:
  void _Load() override;
};

// How a boss is presented.
struct BossInfoCsvData {
  int32_t Index = 0;  // a monster id
  int32_t IconId = 0;
  std::string Level, Name;
  int32_t NameIndex = 0;

  static void Describe(Engine::TypeInfo<BossInfoCsvData>& type);
};

// The bosses, by their rows in the monster table.
class CsvBossInfoCfg : public CsvTable<CsvBossInfoCfg> {
 public:
  std::shared_ptr<BossInfoCsvData> GetData(int32_t csvId) const { return FindRecord(&m_dicData, csvId); }
  static void Describe(Engine::TypeInfo<CsvBossInfoCfg>& type);

  RecordsByKey<BossInfoCsvData> m_dicData;

 private:
  void _Load() override;
};

// The order in which bosses with a RageHpPercent use their skills.
class CsvBossSkillSequence : public CsvTable<CsvBossSkillSequence> {
 public:
  // When an order of skills holds. Monsters only follow that of Default.
  enum class Condition { Default = 1, AfterRage = 2 };

  // The order in which a boss uses its skills.
  struct BossSkillSequence {
    int32_t monsterId = 0;
    Condition condition{};
    std::vector<int32_t> skillSequence;

    static void Describe(Engine::TypeInfo<BossSkillSequence>& type);
  };

  // Null when the monster has no sequence for that condition.
  std::shared_ptr<std::vector<int32_t>> GetSkillSequence(int32_t monsterId, Condition condition) const;
  static void Describe(Engine::TypeInfo<CsvBossSkillSequence>& type);

  ListsByKey<BossSkillSequence> _bossSkillSeqDict;

 private:
  void _Load() override;
};

// Something for a boss to say, and when. Only kept for the scripts.
struct BossChatData {
  int32_t chatIndex = 0, triggerType = 0;
  float triggerValue = 0;
  int32_t textId = 0;
  float duration = 0;

  static void Describe(Engine::TypeInfo<BossChatData>& type);
};

// What bosses are to say. Only kept for the scripts.
class CsvBossChatCfg : public CsvTable<CsvBossChatCfg> {
 public:
  const RecordList<BossChatData>* GetChatDataList(int32_t key) const { return allGuideDic.Find(key); }
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvBossChatCfg>& type);

  ListsByKey<BossChatData> allGuideDic;  // each sorted by chatIndex

 private:
  void _Load() override;
};

// The multipliers of a monster's values.
struct PassLevel {
  float MaxHp = 0, Attack = 0, Deffence = 0;

  static void Describe(Engine::TypeInfo<PassLevel>& type);
};

// How much stronger the monsters of a stage are on each difficulty.
struct PassLevelData {
  int32_t Index = 0;
  RecordsByKey<PassLevel> dicPassLevel;  // by difficulty, 1 to 10

  static void Describe(Engine::TypeInfo<PassLevelData>& type);
};

// How much stronger monsters are on each difficulty.
class CsvPassLevelCfg : public CsvTable<CsvPassLevelCfg> {
 public:
  std::shared_ptr<PassLevelData> GetData(int32_t csvId) const { return FindRecord(&m_dicData, csvId); }
  static void Describe(Engine::TypeInfo<CsvPassLevelCfg>& type);

  RecordsByKey<PassLevelData> m_dicData;

 private:
  void _Load() override;
};

}  // namespace MavoGame
