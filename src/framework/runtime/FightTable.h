#pragma once

#include "framework/config/csv/CsvMgr.h"

namespace MavoGame {

// The registered table of that id. In place of one that a script has removed stands an empty one, so lookups just miss.
template <class Table>
std::shared_ptr<Table> FightTable(eAllCSV id) {
  std::shared_ptr<Table> table = CsvMgr::Instance()->GetCsv<Table>(id);
  return table ? table : Table::CreateCSV();
}

}  // namespace MavoGame
