#pragma once

#include "framework/config/csv/CsvMgr.h"

namespace MavoGame {

// A table that CsvMgr makes, that travels in the blob and that scripts can name.
struct RegisteredTable {
  eAllCSV id;
  std::string_view name;
  std::string_view className;  // its file is "<className>.csv"
  std::shared_ptr<CsvExWrapper> (*create)();
  const Engine::ClassInfo& (*classInfo)();
};

std::span<const RegisteredTable> RegisteredTables();

}  // namespace MavoGame
