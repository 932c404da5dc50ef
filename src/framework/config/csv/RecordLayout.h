#pragma once

#include "framework/config/csv/Cells.h"

namespace MavoGame {

class CsvEx;

// One data row of a table that is being loaded.
class CsvRow {
 public:
  CsvRow(std::string_view table, int32_t number, std::span<const std::string_view> cells)
      : m_table(table), m_number(number), m_cells(cells) {}

  int32_t Number() const { return m_number; }
  std::string_view Text(int32_t column) const {
    return static_cast<size_t>(column) < m_cells.size() ? m_cells[column] : std::string_view();
  }
  int32_t Int(int32_t column) const { return CellAs<int32_t>(Text(column)); }

  // Both end the load, with an error that names the table and the row.
  [[noreturn]] void RefuseCell(int32_t column, std::string_view reason) const;
  [[noreturn]] void RefuseKey(std::string_view key) const;

 private:
  std::string_view m_table;
  int32_t m_number;
  std::span<const std::string_view> m_cells;
};

// Which column goes into which field of a record, and how. Columns.h builds one for each class of record.
class RecordLayout {
 public:
  struct Column {
    int32_t index;
    std::ptrdiff_t offset;  // of the field in the record
    // Null when the column is not read, or not saved.
    void (*read)(std::string_view text, const CellRule& rule, void* field);
    std::string (*write)(const void* field, const CellRule& rule);
    CellRule rule;
  };

  void Add(const Column& column) { m_columns.push_back(column); }
  void AddLabel(int32_t column, std::string_view text) { m_labels.emplace_back(column, text); }

  void Read(const CsvRow& row, void* record) const;
  void Write(const void* record, CsvEx& rows) const;  // as a new row

 private:
  std::vector<Column> m_columns;
  std::vector<std::pair<int32_t, std::string_view>> m_labels;
};

}  // namespace MavoGame
