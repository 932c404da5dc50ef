#pragma once

#include "framework/config/csv/CsvExWrapper.h"

namespace MavoGame {

// A parameter for the scripts: a row of SystemParamCsv.
struct SystemParam {
  std::string strParamName;
  int32_t nNumValue = 0;
  std::string strStrValue;

  static void Describe(Engine::TypeInfo<SystemParam>& type);
};

// Named parameters, each with a number and a text. The text of "TIMEEXPUNIT" is a step table: "unit+time|unit+time".
class SystemParamCsv : public CsvTable<SystemParamCsv> {
 public:
  // A value that applies from some battle time on.
  struct SNumPair {
    int32_t nNum1 = 0;  // the experience unit
    int32_t nNum2 = 0;  // the battle time from which it applies

    static void Describe(Engine::TypeInfo<SNumPair>& type);
  };

  std::string GetSystemParamStrValue(std::string_view strParamName, std::string_view strDefaultValue) const;
  int32_t GetSystemParamNumValue(std::string_view strParamName, int32_t nDefaultValue) const;
  int32_t GetTimeUpExpUnit(int32_t nBattleTime) const;  // 1 before the first step
  // False at the first part that is no pair; throws FormatError for a piece that is no integer.
  bool ParseTimeUpExpUnit(std::string_view strInfo);
  void Clear() override;
  static void Describe(Engine::TypeInfo<SystemParamCsv>& type);

  std::vector<SNumPair> m_vecTimeUpExpUnit;
  RecordsByKey<SystemParam, std::string> m_systemParamCSV;

 private:
  void _Load() override;
};

}  // namespace MavoGame
