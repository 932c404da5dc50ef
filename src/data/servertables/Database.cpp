#include "data/servertables/Database.h"

#include <string>

#include "engine/scene/FreshState.h"
#include "engine/values/Dictionary.h"

namespace {

struct TakenTables {
  Engine::Dictionary<std::string, std::shared_ptr<TableItem>> items;
};
TakenTables& Taken() {
  return Engine::FreshState<TakenTables>();
}

bool IsBehind(const TableItem& item, std::string_view name) {
  return item.m_data_seq < BinDatabase::GetSeqNo(name);
}

// There may be no version although the item is behind: scripts can set its number.
bool Take(TableItem& item, const BinTableItem* version) {
  if (!version) return false;
  item.m_data_seq = version->m_data_seq;
  item.m_data = version->m_data;
  return true;
}

}  // namespace

void Database::Init() {
  Taken().items.Clear();
}

std::shared_ptr<TableItem> Database::GetTable(std::string_view name, bool needPop) {
  std::shared_ptr<TableItem>& item = Taken().items[name];
  if (!item) item = std::make_shared<TableItem>();
  if (needPop) {
    while (IsBehind(*item, name) && Take(*item, BinDatabase::PopTable(name).get())) continue;
  } else if (IsBehind(*item, name)) {
    Take(*item, BinDatabase::GetTable(name).get());
  }
  return item;
}
