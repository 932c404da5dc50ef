/*
 * Moves cells between a CSV row and the fields of a record, using each column's functions and
 * field offset. A cell that does not convert ends the load, unless a CellCheck is active: then
 * Read collects the mistake and goes on with the next column. A repeated key ends the load in both
 * cases.
 */
#include "framework/config/csv/RecordLayout.h"

#include "engine/values/Format.h"
#include "framework/config/csv/CellCheck.h"
#include "framework/config/csv/CsvEx.h"

namespace MavoGame {

void CsvRow::RefuseCell(int32_t column, std::string_view reason) const {
  throw Engine::FormatError(Engine::Format("{0}, data row {1}, column {2}: {3}", m_table, m_number, column, reason));
}

void CsvRow::RefuseKey(std::string_view key) const {
  if (CellCheck* check = CellCheck::Current()) {
    check->mistakes.push_back({m_number, 0, Engine::Format("the key {0} is repeated", key)});
  }
  throw Engine::DuplicateKey(Engine::Format("{0}, data row {1}: the key {2} is repeated", m_table, m_number, key));
}

void RecordLayout::Read(const CsvRow& row, void* record) const {
  CellCheck* const check = CellCheck::Current();
  if (check) check->isReadingRecord = true;
  for (const Column& column : m_columns) {
    const std::string_view text = row.Text(column.index);
    // Skipping leaves the field with the value that the record already had.
    if (!column.read || (text.empty() && column.rule.isOptional)) continue;
    try {
      column.read(text, column.rule, static_cast<char*>(record) + column.offset);
    } catch (const Engine::FormatError& error) {
      // RefuseCell does not return, so past this line check is not null.
      if (!check) row.RefuseCell(column.index, error.Message());
      check->mistakes.push_back({row.Number(), column.index, error.Message()});
    }
  }
  if (check) check->isReadingRecord = false;
}

void RecordLayout::Write(const void* record, CsvEx& rows) const {
  const int32_t row = rows.AddRow();
  for (const Column& column : m_columns) {
    if (!column.write) continue;
    rows.SetData(row, column.index, column.write(static_cast<const char*>(record) + column.offset, column.rule));
  }
  // Labels go last and so win over a column of the same index.
  for (const auto& [column, text] : m_labels) rows.SetData(row, column, std::string(text));
}

}  // namespace MavoGame
