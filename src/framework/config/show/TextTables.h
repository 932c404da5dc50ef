#pragma once

#include "framework/config/csv/CsvExWrapper.h"

// Game texts, the labels that point into the scripts' documents, and skill guides.
namespace MavoGame {

// A text for the scripts: a row of CsvTextCfg.
struct GameTextCsvInfo {
  int32_t nTextId = 0;
  std::string strid, text;

  static void Describe(Engine::TypeInfo<GameTextCsvInfo>& type);
};

// Texts for the scripts. The fight game itself finds its texts through CsvTextInfoCfg.
class CsvTextCfg : public CsvTable<CsvTextCfg> {
 public:
  std::shared_ptr<GameTextCsvInfo> GetGameTextInfoCSV(int32_t nTextID) const {
    return FindRecord(&m_mapBuffInfo, nTextID);
  }
  std::string GetData(std::string_view strId) const;       // empty for an unknown key
  static std::string GetGameText(std::string_view strId);  // from the registered table
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvTextCfg>& type);

  RecordsByKey<GameTextCsvInfo> m_mapBuffInfo;

 private:
  void _Load() override;
};

// Where a text of the fight game stands among those of the scripts.
struct TextCsvData {
  int32_t Index = 0, DocIndex = 0, FieldIndex = 0, TextIndex = 0;

  static void Describe(Engine::TypeInfo<TextCsvData>& type);
};

// Where texts of the fight game stand among those of the scripts.
class CsvTextInfoCfg : public CsvTable<CsvTextInfoCfg> {
 public:
  std::shared_ptr<TextCsvData> GetData(int32_t csvId) const { return FindRecord(&m_dicData, csvId); }
  static void Describe(Engine::TypeInfo<CsvTextInfoCfg>& type);

  RecordsByKey<TextCsvData> m_dicData;

 private:
  void _Load() override;
};

// A text that explains a hero's skill the first times.
struct SkillGuideSingleData {
  int32_t HeroType = 0;
  int32_t Times = 0;  // which showing of the hero's guide, from 1
  bool StopAll = false;
  std::string GuideText;
  int32_t TextID = 0;

  static void Describe(Engine::TypeInfo<SkillGuideSingleData>& type);
};

// The texts that explain skills on one map.
struct SkillGuideCsvData {
  std::string MapId;  // not set by the load
  RecordList<SkillGuideSingleData> GuideDataList;

  std::shared_ptr<SkillGuideSingleData> GetSingleData(int32_t heroType, int32_t times) const;

  static void Describe(Engine::TypeInfo<SkillGuideCsvData>& type);
};

// The texts that explain skills, by map.
class CsvSkillGuideCfg : public CsvTable<CsvSkillGuideCfg> {
 public:
  std::shared_ptr<SkillGuideCsvData> GetData(int32_t mapId) const { return FindRecord(&m_dicData, mapId); }
  static void Describe(Engine::TypeInfo<CsvSkillGuideCfg>& type);

  RecordsByKey<SkillGuideCsvData> m_dicData;

 private:
  void _Load() override;
};

}  // namespace MavoGame
