#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

namespace Assets {

// A designers' CSV file as its readers count it, and where its rows and columns stand in the file as an editor counts
// them. A missing file is a table without rows.
class DesignerTable {
 public:
  explicit DesignerTable(const std::string& path);

  struct Row {
    size_t line;
    std::vector<std::string> cells;
  };
  const std::vector<Row>& Rows() const { return m_rows; }
  size_t ColumnCount() const { return m_keys.size(); }

  std::string PlaceOfRow(size_t row) const;                  // "tables/CsvMonsterCfg.csv:4"
  std::string PlaceOfCell(size_t row, size_t column) const;  // "tables/CsvMonsterCfg.csv:4, column 2 (Name)"
  std::string PlaceOfLine(size_t line) const;
  // The line of the first row that isn't read, because it stands behind an empty line.
  std::optional<size_t> LineBehindEnd() const { return m_lineBehindEnd; }

 private:
  std::string m_path;
  std::vector<std::string> m_keys;
  std::vector<Row> m_rows;
  std::optional<size_t> m_lineBehindEnd;
};

}  // namespace Assets
