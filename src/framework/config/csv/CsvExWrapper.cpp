/*
 * Takes a table from CSV to records and back. Each load calls Clear, parses into m_csv and lets
 * _Load build the records from the rows there; bytes that do not parse never reach _Load. Each
 * save calls _Save first to turn the records into rows, which m_csv then writes.
 */
#include "framework/config/csv/CsvExWrapper.h"

#include <algorithm>

#include "base/containers/JGameStream.h"
#include "base/runtime/FightDebuger.h"
#include "engine/values/Text.h"
#include "framework/config/csv/RecordLayout.h"

namespace MavoGame {

bool CsvExWrapper::Load(std::span<const uint8_t> bytes) {
  if (m_bLoaded) return true;
  Clear();
  const bool isParsed = m_csv.Load(bytes);
  if (isParsed) _Load();
  ClearCsvEx();
  // Set last: when _Load throws, the table still counts as unloaded, and the next call starts
  // again with Clear.
  m_bLoaded = isParsed;
  return isParsed;
}

bool CsvExWrapper::Load(JGameStream& stream) {
  if (m_bLoaded) return true;
  // A negative rest would turn into a huge size.
  Engine::Bytes bytes(std::max(stream.GetRest(), 0));
  stream.Read(bytes);
  return Load(bytes);
}

bool CsvExWrapper::Load(const std::string& path) {
  m_strOpenPath = path;
  Clear();
  const bool isParsed = m_csv.Load(path);
  _Load();
  return isParsed;
}

bool CsvExWrapper::Save(const std::string& path, bool bNewCreate) {
  const std::string& target = path.empty() ? m_strOpenPath : path;
  if (target.empty()) {
    Debuger::LogError("CSV_Save", "请传入保存路径，因为运行时load方式为 bytes");
    return false;
  }
  _Save();
  return m_csv.Save(target, bNewCreate);
}

bool CsvExWrapper::Save(JGameStream& stream) {
  _Save();
  return m_csv.Save(stream);
}

void CsvExWrapper::SetTitle(std::vector<std::string> captions, std::vector<std::string> keys,
                            std::vector<CsvEx::eTypes> types) {
  m_csv.SetCNameENameType(std::move(captions), std::move(keys), std::move(types));
}

std::string CsvExWrapper::LoadStringWithComma(std::string_view text) {
  return Engine::Replace(Engine::Replace(text, ";", ","), "；", ",");
}

std::string CsvExWrapper::SaveStringWithComma(std::string_view text) {
  return Engine::Replace(text, ",", ";");
}

CsvRow CsvExWrapper::RowAt(int32_t row) const {
  return {m_className, row, m_csv.GetRow(row)};
}

int32_t ValueOfLevel(std::span<const int32_t> values, int32_t level, int32_t fallback) {
  if (values.empty()) return fallback;
  // For the values 10, 20, 30, level 2 gives 20, while levels 0 and 4 give 10.
  return level >= 1 && level <= std::ssize(values) ? values[level - 1] : values.front();
}

}  // namespace MavoGame
