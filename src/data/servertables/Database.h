#pragma once

#include <memory>
#include <string_view>

#include "data/servertables/BinDatabase.h"

// A version of a table, as all who read it share it. A reader that has parsed the bytes releases them and keeps the
// sequence number, so that the next call brings only newer ones.
struct TableItem {
  int64_t m_data_seq = 0;
  TableBytes m_data;  // null when the table never came, or was read

  static void Describe(Engine::TypeInfo<TableItem>& type);
};

// The versions of tables that the game works with.
class Database {
 public:
  static void Init();
  static void UnInit() { Init(); }

  // With `needPop` the latest version, and all that were held are taken; else the oldest one, and all stay. Nothing new
  // is looked at while the item has that number already. Never null.
  static std::shared_ptr<TableItem> GetTable(std::string_view name, bool needPop);
  static std::shared_ptr<TableItem> GetTableRPG(std::string_view name) { return GetTable(name, false); }

  static void Describe(Engine::TypeInfo<Database>& type);
};
