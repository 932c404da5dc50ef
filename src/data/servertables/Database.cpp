#include "data/servertables/Database.h"

#include <string>

#include "engine/values/Dictionary.h"

namespace {

Engine::Dictionary<std::string, std::shared_ptr<TableItem>> items;

void Take(TableItem& item, const BinTableItem& version) {
  item.m_data_seq = version.m_data_seq;
  item.m_data = version.m_data;
}

}  // namespace

void Database::Init() {
  items.Clear();
}

std::shared_ptr<TableItem> Database::GetTable(std::string_view name, bool needPop) {
  std::shared_ptr<TableItem>& item = items[name];
  if (!item) item = std::make_shared<TableItem>();
  if (needPop) {
    while (item->m_data_seq < BinDatabase::GetSeqNo(name)) Take(*item, *BinDatabase::PopTable(name));
  } else if (item->m_data_seq < BinDatabase::GetSeqNo(name)) {
    Take(*item, *BinDatabase::GetTable(name));
  }
  return item;
}
