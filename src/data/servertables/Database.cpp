/*
 * Keeps one shared item per table name and refills it in place from the versions that BinDatabase
 * holds, so whoever has the pointer sees the new bytes.
 */
#include "data/servertables/Database.h"

#include <string>
#include <utility>

#include "engine/scene/FreshState.h"
#include "engine/values/Dictionary.h"

namespace {

struct TakenTables {
  Engine::Dictionary<std::string, std::shared_ptr<TableItem>> items;
};
TakenTables& Taken() {
  return Engine::FreshState<TakenTables>();
}

// Shares the bytes instead of copying them. The generation must go along, because AgeOf compares
// it before the number.
void Take(TableItem& item, const BinTableItem& version) {
  item.m_data_seq = version.m_data_seq;
  item.m_data = version.m_data;
  item.m_generation = version.m_generation;
}

}  // namespace

void Database::Init() {
  Taken().items.Clear();
}

std::shared_ptr<TableItem> Database::GetTable(std::string_view name, bool needPop) {
  std::shared_ptr<TableItem>& item = Taken().items[name];
  if (!item) item = std::make_shared<TableItem>();
  if (needPop) {
    // Of two with the same number the one that came last counts, here as in BinDatabase.
    const std::shared_ptr<BinTableItem> newest = BinDatabase::FindNewest(name);
    if (newest && AgeOf(*item) <= AgeOf(*newest)) Take(*item, *newest);
    while (BinDatabase::PopTable(name)) continue;
  } else if (const int64_t number = BinDatabase::GetSeqNo(name); number != 0) {
    // Not null here: a number is kept only while versions of the table are held.
    const std::shared_ptr<BinTableItem> oldest = BinDatabase::GetTable(name);
    // At equal age the item is left alone, so bytes that a reader has released stay released. An
    // item at (1, 30) ignores (1, 30) but gives way to (2, 10).
    if (AgeOf(*item) < std::pair(oldest->m_generation, number)) Take(*item, *oldest);
  }
  return item;
}

TableBytes Database::Newest(std::string_view name) {
  const std::shared_ptr<TableItem>* taken = Taken().items.Find(name);
  const std::shared_ptr<BinTableItem> held = BinDatabase::FindNewest(name);
  if (held && !(taken && AgeOf(**taken) > AgeOf(*held))) return held->m_data;
  return taken ? (*taken)->m_data : nullptr;
}
