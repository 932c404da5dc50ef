/*
 * Reads a CSV file once, in the constructor, and keeps with each data row the number of its line,
 * so that a row index from a reader can be turned back into a place in the file. Cells are split
 * at every comma, without any quoting.
 */
#include "assets/publish/DesignerTable.h"

#include "engine/device/Files.h"
#include "engine/values/Characters.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"

namespace Assets {

DesignerTable::DesignerTable(const std::string& path) : m_path(path) {
  if (!Engine::Files::Exists(path)) return;
  const std::string text = Engine::Replace(Engine::Files::ReadText(path), "\r\n", "\n");
  constexpr size_t headerLines = 3;
  size_t number = 0;
  bool hasEnded = false;
  for (const std::string_view line : Engine::Split(Engine::WithoutByteOrderMark(text), "\n")) {
    const std::vector<std::string_view> cells = Engine::Split(line, ",");
    if (++number == 1) m_keys.assign(cells.begin(), cells.end());
    if (number <= headerLines) continue;
    if (line.empty()) hasEnded = true;
    if (Engine::Trim(cells[0], " ").empty()) continue;  // no data row
    if (hasEnded) {
      m_lineBehindEnd = number;
      return;
    }
    m_rows.push_back({number, {cells.begin(), cells.end()}});
  }
}

std::string DesignerTable::PlaceOfLine(size_t line) const {
  return Engine::Format("{0}:{1}", m_path, line);
}

std::string DesignerTable::PlaceOfRow(size_t row) const {
  // An index beyond the rows gives the bare path.
  return row < m_rows.size() ? PlaceOfLine(m_rows[row].line) : m_path;
}

std::string DesignerTable::PlaceOfCell(size_t row, size_t column) const {
  const std::string place = Engine::Format("{0}, column {1}", PlaceOfRow(row), column + 1);
  return column < m_keys.size() ? place + " (" + m_keys[column] + ")" : place;
}

}  // namespace Assets
