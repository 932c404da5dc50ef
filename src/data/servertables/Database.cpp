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

auto Age(const auto& version) {
  return std::pair(version.m_generation, version.m_data_seq);
}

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
    const std::shared_ptr<BinTableItem> newest = BinDatabase::FindNewest(name);
    if (newest && Age(*item) < Age(*newest)) Take(*item, *newest);
    while (BinDatabase::PopTable(name)) continue;
  } else if (item->m_data_seq < BinDatabase::GetSeqNo(name)) {
    // There may be none although the item is behind: scripts can set its number.
    if (const std::shared_ptr<BinTableItem> oldest = BinDatabase::GetTable(name)) Take(*item, *oldest);
  }
  return item;
}

TableBytes Database::Newest(std::string_view name) {
  const std::shared_ptr<TableItem>* taken = Taken().items.Find(name);
  const std::shared_ptr<BinTableItem> held = BinDatabase::FindNewest(name);
  if (held && !(taken && Age(**taken) > Age(*held))) return held->m_data;
  return taken ? (*taken)->m_data : nullptr;
}
