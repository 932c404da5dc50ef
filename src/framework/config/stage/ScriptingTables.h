#pragma once

#include "framework/config/csv/CsvExWrapper.h"

// What happens on a stage and what the player is told: shots (waves), events, guides, dialogue lines, combat factors.
namespace MavoGame {

// A shot, which is a part of a stage: a row of CsvGameShotCfg. docs/fights.md explains the columns.
struct GameShotCSV {
  int32_t StageId = 0, WaveId = 0, CompleteContionalId = 0;
  std::string CompleteArg;
  std::optional<Engine::Array<int32_t>> StartEvents, EndEvents;

  static void Describe(Engine::TypeInfo<GameShotCSV>& type);
};

// The shots of each stage.
class CsvGameShotCfg : public CsvTable<CsvGameShotCfg> {
 public:
  std::shared_ptr<GameShotCSV> GetCSVData(int32_t stage, int32_t waveId, int32_t casterResId = 0) const;
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvGameShotCfg>& type);

  ListsByKey<GameShotCSV> m_Data;  // by stage

 private:
  void _Load() override;
};

// Something that a stage can do: a row of CsvGameEventCfg. docs/fights.md explains the kinds.
struct GameEventCSV {
  int32_t StageId = 0, Id = 0, GameEventType = 0;
  Engine::Array<std::string> EventParas;

  static void Describe(Engine::TypeInfo<GameEventCSV>& type);
};

// What each stage can do.
class CsvGameEventCfg : public CsvTable<CsvGameEventCfg> {
 public:
  std::shared_ptr<GameEventCSV> GetCSVData(int32_t stageId, int32_t eventId) const;
  void _Save() override;
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvGameEventCfg>& type);

  ListsByKey<GameEventCSV> m_Data;  // by stage

 private:
  void _Load() override;
};

// How long a hint stays.
struct GuideCsvData {
  int32_t Index = 0, DestroyTime = 0;

  static void Describe(Engine::TypeInfo<GuideCsvData>& type);
};

// How long hints stay.
class CsvGuideCfg : public CsvTable<CsvGuideCfg> {
 public:
  std::shared_ptr<GuideCsvData> GetData(int32_t csvId) const { return FindRecord(&m_dicData, csvId); }
  static void Describe(Engine::TypeInfo<CsvGuideCfg>& type);

  RecordsByKey<GuideCsvData> m_dicData;

 private:
  void _Load() override;
};

// A place to which a map is to lead the player. Only kept for the scripts.
struct MapGuideData {
  int32_t guideIndex = 0;
  Engine::Vector3 targetPos;
  float radius = 0, delayTime = 0;

  static void Describe(Engine::TypeInfo<MapGuideData>& type);
};

// The places to which each map is to lead the player. Only kept for the scripts.
class CsvMapGuideCfg : public CsvTable<CsvMapGuideCfg> {
 public:
  const RecordList<MapGuideData>* GetGuideDataList(int32_t key) const { return allGuideDic.Find(key); }
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvMapGuideCfg>& type);

  ListsByKey<MapGuideData> allGuideDic;  // each sorted by guideIndex

 private:
  void _Load() override;
};

// A place to which a map of the story is to lead the player, and when. Only kept for the scripts.
struct ExploreMapGuideData {
  int32_t guideIndex = 0;
  Engine::Vector3 targetPos;
  float angle = 0;
  int32_t RequireType = 0, RequireValue = 0;

  static void Describe(Engine::TypeInfo<ExploreMapGuideData>& type);
};

// The places to which each map of the story is to lead the player. Only kept for the scripts.
class CsvExploreMapGuideCfg : public CsvTable<CsvExploreMapGuideCfg> {
 public:
  const RecordList<ExploreMapGuideData>* GetGuideDataList(int32_t mapId) const { return allGuideDic.Find(mapId); }
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvExploreMapGuideCfg>& type);

  ListsByKey<ExploreMapGuideData> allGuideDic;  // each sorted by guideIndex

 private:
  void _Load() override;
};

// A line of a dialogue, with who says it and where he is shown.
struct ChatCsvData {
  int32_t Index = 0, NamePosX = 0, NamePosY = 0;
  std::string NameStr;
  int32_t NameStrIndex = 0, ChatPosX = 0, ChatPosY = 0;
  std::string ChatStr;
  int32_t ChatStrIndex = 0;  // the text that is shown
  int32_t SoundId = 0, CharacterPosX = 0, CharacterPosY = 0, AriseDir = 0, CharacterRes = 0;
  int32_t PlaySpeed = 0;  // milliseconds for each character

  static void Describe(Engine::TypeInfo<ChatCsvData>& type);
};

// The lines of dialogues.
class CsvChatCfg : public CsvTable<CsvChatCfg> {
 public:
  std::shared_ptr<ChatCsvData> GetData(int32_t csvId) const { return FindRecord(&m_dicData, csvId); }
  static void Describe(Engine::TypeInfo<CsvChatCfg>& type);

  RecordsByKey<ChatCsvData> m_dicData;

 private:
  void _Load() override;
};

// Numbers for formulas. The fight reads two: 0 multiplies all damage, and 1 says what part passes of the attack that
// the defence meets.
class CsvFactorCfg : public CsvTable<CsvFactorCfg> {
 public:
  float GetData(int32_t index) const;  // 0 when there is none
  static void Describe(Engine::TypeInfo<CsvFactorCfg>& type);

  Engine::Dictionary<int32_t, float> m_dicData;

 private:
  void _Load() override;
};

}  // namespace MavoGame
