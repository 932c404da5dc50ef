#pragma once

#include "framework/config/csv/CsvExWrapper.h"

// The playable heroes. A hero id is the occupation id of its creature.
namespace MavoGame {

// A hero of the fight game: a row of CsvPlayerCfg. `Speed` is in hundredths of a map unit per second.
struct HeroCsvData {
  int32_t Id = 0;
  std::string Name;
  int32_t IconRes = 0;
  int32_t SkinID = 0;  // the model's resource
  int32_t TauntRatio = 0;
  Engine::Vector3 FollowPos;
  Engine::Vector3 FollowPos1;  // not in the table: zero unless a script sets it
  float ToFollowDis = 0, ScanDis = 0;
  int32_t HeadType = 0, CriticalRate = 0, Speed = 0, EnergyMax = 0, EnergyHitEarn = 0, CriticalAddPer = 0,
          EnergyUnderAttack = 0;
  Engine::Array<int32_t> TriggerPassiveCount;
  int32_t DeadSound = 0, SpeedCardBattle = 0;

  int32_t GetTriggerPassiveCountBySkillLv(int32_t skillLv) const {
    return ValueOfLevel(TriggerPassiveCount, skillLv, INT32_MAX);
  }

  static void Describe(Engine::TypeInfo<HeroCsvData>& type);
};

// The heroes of the fight game by their ids.
class CsvPlayerCfg : public CsvTable<CsvPlayerCfg> {
 public:
  std::shared_ptr<HeroCsvData> GetData(int32_t csvId) const { return FindRecord(&m_dicData, csvId); }
  static void Describe(Engine::TypeInfo<CsvPlayerCfg>& type);

  RecordsByKey<HeroCsvData> m_dicData;

 private:
  void _Load() override;
};

// A skill that a hero has from the start, and its place in the skill bar.
struct PlayerInitSkillCsvInfo {
  int32_t nOccuId = 0, nSkillId = 0, nSkillLv = 0;
  int32_t nSkillIndx = 0;  // the slot in the skill bar
  int32_t nPreSkillId = 0, nPreSkillLv = 0, nOpenSkillLv = 0;
  std::vector<int32_t> listOpenNeedActorLv;  // the hero level that each skill level from 2 on needs
  bool IsAttrSkill = false;

  int32_t GetMaxLv() const { return static_cast<int32_t>(listOpenNeedActorLv.size()); }

  static void Describe(Engine::TypeInfo<PlayerInitSkillCsvInfo>& type);
};

// The skills that heroes have from the start.
class CsvPlayerInitSkillCfg : public CsvTable<CsvPlayerInitSkillCfg> {
 public:
  const RecordsByKey<PlayerInitSkillCsvInfo>* GetPlayerSkill(int32_t nOccupID) const {
    return m_mapOccupationInitSkills.Find(nOccupID);
  }
  std::shared_ptr<PlayerInitSkillCsvInfo> GetPlayerInitSkillBySkillId(int32_t nOccupID, int32_t nSkillId) const;
  std::shared_ptr<PlayerInitSkillCsvInfo> GetPlayerInitSkillByIndex(int32_t nOccupID, int32_t nSkillIndex) const;
  int32_t GetPlayeSkillIndexBySkillId(int32_t nOccupID, int32_t nSkillId) const;  // -1 when there is none
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvPlayerInitSkillCfg>& type);

  Engine::Dictionary<int32_t, RecordsByKey<PlayerInitSkillCsvInfo>> m_mapOccupationInitSkills;  // by hero and skill

 private:
  void _Load() override;
};

// What a hero is on one level.
struct SHeroLevelPropConfor {
  int32_t nHeroID = 0, nHerolevel = 0, nNormalSkillLevel = 0;
  int32_t nMaxHP = 0, nSpeed = 0, nAttack = 0, nDefence = 0;
  int32_t nExp = 0, nEnergyMax = 0, nOnHitEarn = 0, nBulletMax = 0;

  static void Describe(Engine::TypeInfo<SHeroLevelPropConfor>& type);
};

// One row for each hero, expanded into one record for each level.
class CsvPlayerLevelPropCfg : public CsvTable<CsvPlayerLevelPropCfg> {
 public:
  // An unknown hero is logged and gives null; a level outside the list is logged and gives the last one.
  std::shared_ptr<SHeroLevelPropConfor> GetHeroLevelPropConfor(int32_t nHeroID, int32_t nLevel) const;
  static void Describe(Engine::TypeInfo<CsvPlayerLevelPropCfg>& type);

  ListsByKey<SHeroLevelPropConfor> m_map;

 private:
  void _Load() override;
  void AddHeroLevelPropCfg(const SHeroLevelPropConfor& level);
};

// What a hero gains by one count of stars.
struct PlayerExtraCsvData {
  int32_t Id = 0, StarNum = 0, HPAdditional = 0, AtkAdditional = 0, DefAdditional = 0;

  static void Describe(Engine::TypeInfo<PlayerExtraCsvData>& type);
};

// One row for each hero, expanded into one record for each count of stars.
class CsvPlayerExtraCfg : public CsvTable<CsvPlayerExtraCfg> {
 public:
  std::shared_ptr<PlayerExtraCsvData> GetData(int32_t id, int32_t starNum) const;  // only an unknown hero is logged
  void SaveCsvData(std::shared_ptr<PlayerExtraCsvData> record);
  static void Describe(Engine::TypeInfo<CsvPlayerExtraCfg>& type);

  Engine::Dictionary<int32_t, RecordsByKey<PlayerExtraCsvData>> m_dicData;  // by hero and stars

 private:
  void _Load() override;
};

// Something that the player's hero does in automatic play at an event of a stage.
struct PlayerAIOperationCSV {
  int32_t StageId = 0, PlayerId = 0, ListenEventId = 0;
  bool IsQueue = false;
  int32_t OperationType = 0;
  std::string Para1, Para2, Para3, Para4;

  static void Describe(Engine::TypeInfo<PlayerAIOperationCSV>& type);
};

// What the player's hero does in automatic play at the events of a stage. Only the rows of player 1 are used.
class CsvPlayerAIOperationCfg : public CsvTable<CsvPlayerAIOperationCfg> {
 public:
  std::shared_ptr<PlayerAIOperationCSV> GetCSVData(int32_t stageId, int32_t playerId, int32_t eventId) const;
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvPlayerAIOperationCfg>& type);

  Engine::Dictionary<int32_t, ListsByKey<PlayerAIOperationCSV>> m_Data;  // by stage and player

 private:
  void _Load() override;
};

// How a hero stands on the display screen.
struct HeroShowCsvData {
  int32_t Index = 0, ResId = 0;
  Engine::Vector3 ResPosition, ResRotation, ResScale;
  float EnterTime = 0;
  std::string EnterAnimaton;
  float ExitTime = 0;
  Engine::Vector3 CamPos, CamRotation;
  float CamFarPlane = 0, CamFOV = 0;
  int32_t CamProjection = 0;
  Engine::Vector3 CamFarPos, CamFarRotation, CamNearPos, CamNearRotation;
  float CamTurnDuration = 0;
  int32_t BG_ResId = 0, BG_TexResId = 0;

  static void Describe(Engine::TypeInfo<HeroShowCsvData>& type);
};

// How heroes stand on the display screen.
class CsvHeroShowCfg : public CsvTable<CsvHeroShowCfg> {
 public:
  std::shared_ptr<HeroShowCsvData> GetData(int32_t csvId) const { return FindRecord(&m_dicData, csvId); }
  static void Describe(Engine::TypeInfo<CsvHeroShowCfg>& type);

  RecordsByKey<HeroShowCsvData> m_dicData;

 private:
  void _Load() override;
};

}  // namespace MavoGame
