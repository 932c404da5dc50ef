/*
 * Loads named parameters, each with a number and a text, and answers lookups by name with the
 * caller's default when the name is absent. One parameter, TIMEEXPUNIT, is also parsed while its
 * row is loaded, into the steps that GetTimeUpExpUnit searches by battle time.
 */
#include "framework/config/stage/SystemParamCsv.h"

#include "engine/device/ContentMistakes.h"
#include "engine/values/Text.h"
#include "framework/config/csv/Shapes.h"

namespace MavoGame {

void SystemParam::Describe(Engine::TypeInfo<SystemParam>& type) {
  using R = SystemParam;
  Columns(type).Read<&R::strParamName, &R::nNumValue, &R::strStrValue>(0);
}

void SystemParamCsv::SNumPair::Describe(Engine::TypeInfo<SNumPair>& type) {
  using R = SNumPair;
  // These pairs come from pieces of one cell, not from columns of their own, so the fields are
  // described without a column number.
  Columns(type).Also<&R::nNum1, &R::nNum2>();
}

std::string SystemParamCsv::GetSystemParamStrValue(std::string_view strParamName,
                                                   std::string_view strDefaultValue) const {
  const std::shared_ptr<SystemParam> parameter = FindRecord(&m_systemParamCSV, strParamName);
  // The default stands in for a missing row only: a row with an empty text returns that empty
  // text.
  return parameter ? parameter->strStrValue : std::string(strDefaultValue);
}

int32_t SystemParamCsv::GetSystemParamNumValue(std::string_view strParamName, int32_t nDefaultValue) const {
  const std::shared_ptr<SystemParam> parameter = FindRecord(&m_systemParamCSV, strParamName);
  return parameter ? parameter->nNumValue : nDefaultValue;
}

int32_t SystemParamCsv::GetTimeUpExpUnit(int32_t nBattleTime) const {
  // Searches from the back for the last step already reached, so the steps must be written with
  // rising nNum2. With "2+60|3+120", a time of 90 passes over 120 and gives 2; a time of 30
  // reaches no step and gives 1.
  const auto step = std::find_if(m_vecTimeUpExpUnit.rbegin(), m_vecTimeUpExpUnit.rend(),
                                 [&](const SNumPair& pair) { return pair.nNum2 <= nBattleTime; });
  return step == m_vecTimeUpExpUnit.rend() ? 1 : step->nNum1;
}

bool SystemParamCsv::ParseTimeUpExpUnit(std::string_view strInfo) {
  m_vecTimeUpExpUnit.clear();
  for (const std::string_view part : Engine::Split(strInfo, "|")) {
    const std::vector<std::string_view> pieces = Engine::Split(part, "+");
    // Each part needs exactly two pieces, the unit and then the time from which it holds. Pairs
    // read before a bad part stay in the list.
    if (pieces.size() != 2) {
      Engine::ReportMistake("systemParam.csv 中 TIMEEXPUNIT 格式配置出错！！！");
      return false;
    }
    m_vecTimeUpExpUnit.push_back({ReadStrictInt(pieces[0]), ReadStrictInt(pieces[1])});
  }
  return true;
}

void SystemParamCsv::_Load() {
  constexpr RepeatedKey repeated{RepeatedKey::FirstWins, "systemparamcsv重复键值{0}。。"};
  ForEachRow(*this, [&](const CsvRow& row) {
    const std::shared_ptr<SystemParam> parameter = ReadRecord<SystemParam>(row);
    if (m_systemParamCSV.Contains(parameter->strParamName)) {
      repeated.Report(row, parameter->strParamName);
    } else {
      m_systemParamCSV.Add(parameter->strParamName, parameter);
    }
    // ReadStrictInt can throw on a malformed number. Catching it here lets the row name the cell
    // at fault, column 2, where strStrValue is read.
    try {
      if (parameter->strParamName == "TIMEEXPUNIT") ParseTimeUpExpUnit(parameter->strStrValue);
    } catch (const Engine::FormatError& error) {
      row.RefuseCell(2, error.Message());
    }
  });
}

void SystemParamCsv::Clear() {
  CsvExWrapper::Clear();
  m_systemParamCSV.Clear();
}

void SystemParamCsv::Describe(Engine::TypeInfo<SystemParamCsv>& type) {
  using T = SystemParamCsv;
  DescribeTable<&T::m_vecTimeUpExpUnit, &T::m_systemParamCSV, &T::GetSystemParamStrValue, &T::GetSystemParamNumValue,
                &T::GetTimeUpExpUnit, &T::ParseTimeUpExpUnit>(type);
}

}  // namespace MavoGame
