#pragma once

#include <memory>
#include <string_view>

#include "data/servertables/BinDatabase.h"

// A version of a table, as all who read it share it. A reader that has parsed the bytes releases them and keeps the
// sequence number, so that the next call brings only newer ones.
struct TableItem {
  int64_t m_data_seq = 0;
  TableBytes m_data;         // null when the table never came, or was read
  int32_t m_generation = 0;  // of its number, as in BinDatabase

  static void Describe(Engine::TypeInfo<TableItem>& type);
};

// The versions of tables that the game works with.
class Database {
 public:
  // Forgets the versions that were taken. Those that BinDatabase holds stay there.
  static void Init();
  // The same as Init.
  static void UnInit() { Init(); }

  // With `needPop` the latest version, and all that were held are taken. Those that come late, after a newer one, are
  // dropped. Without it the oldest version, and all stay; nothing changes while the item has that or a newer one
  // already. Never null.
  static std::shared_ptr<TableItem> GetTable(std::string_view name, bool needPop);
  // The bytes of the latest version that came, which stay where they are; or null.
  static TableBytes Newest(std::string_view name);
  // GetTable without taking the table out.
  static std::shared_ptr<TableItem> GetTableRPG(std::string_view name) { return GetTable(name, false); }

  static void Describe(Engine::TypeInfo<Database>& type);
};
