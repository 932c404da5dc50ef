#pragma once

#include <string>
#include <string_view>

#include "engine/device/Files.h"
#include "engine/values/Text.h"
#include "framework/config/csv/CsvExWrapper.h"
#include "support/TemporaryFolder.h"

// Three header lines of that many columns, then the rows.
inline std::string TableText(std::string_view rows, int columns = 1) {
  std::string keys, types;
  for (int column = 0; column < columns; ++column) {
    keys += (column ? ",c" : "c") + std::to_string(column);
    types += column ? ",int" : "int";
  }
  return keys + '\n' + keys + '\n' + types + '\n' + std::string(rows);
}

// A table with these rows, and as many columns as the first of them.
template <class Table>
std::shared_ptr<Table> TableOf(std::string_view rows) {
  const std::shared_ptr<Table> table = Table::CreateCSV();
  const int columns = static_cast<int>(Engine::Split(rows.substr(0, rows.find('\n')), ",").size());
  if (!table->Load(Engine::BytesOf(TableText(rows, columns))))
    throw Engine::FormatError("the test's rows do not parse");
  return table;
}

// What a save writes behind the header lines.
inline std::string SavedRows(MavoGame::CsvExWrapper& table) {
  const TemporaryFolder folder;
  const std::string path = folder / "saved.csv";
  if (!table.Save(path, true)) return "not saved";
  std::string text = Engine::Files::ReadText(path);
  for (int line = 0; line < 3; ++line) text.erase(0, text.find('\n') + 1);
  return text;
}
