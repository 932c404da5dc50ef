/*
 * Opens the table classes to scripts. DescribeServerTables adds the four classes to the registry,
 * and the Describe function of a class lists the fields, properties and methods that scripts can
 * use. The Conversion stands before those functions, because a specialization has to be declared
 * before the first use that would instantiate the general template.
 */
#include "data/module.h"

#include "data/servertables/Database.h"
#include "engine/values/Fields.h"

// Scripts read the bytes as a string, and release them by setting nil.
template <>
struct Engine::Conversion<TableBytes> {
  static constexpr Type::Kind kind = Type::Kind::Bytes;
  // Only a null pointer becomes nil; a table of zero bytes is still passed on as bytes.
  static Value To(const TableBytes& bytes) { return bytes ? Value(*bytes) : Value(); }
  static TableBytes From(const Value& value) {
    if (value.IsNull()) return nullptr;
    // Makes a new buffer, so other holders of the former one keep their bytes unchanged.
    return std::make_shared<const Bytes>(Conversion<Bytes>::From(value));
  }
};

void BinTableItem::Describe(Engine::TypeInfo<BinTableItem>& type) {
  using B = BinTableItem;
  // m_generation is left out, so numbers that scripts compare are meaningful only within one
  // generation: 50 of the first and 50 of the second look alike to them.
  Engine::DescribeFields<&B::m_data_seq, &B::m_update_type, &B::m_data>(type);
}

void TableItem::Describe(Engine::TypeInfo<TableItem>& type) {
  // Setting m_data to nil empties the item that Database shares among all readers of the table.
  Engine::DescribeFields<&TableItem::m_data_seq, &TableItem::m_data>(type);
}

void BinDatabase::Describe(Engine::TypeInfo<BinDatabase>& type) {
  using B = BinDatabase;
  // While no sample is held, m_sync_precise_time_cost reads as kNoSample, the greatest int64_t,
  // and not as 0.
  Engine::DescribeFields<&B::m_sync_precise_game_time_func, &B::m_set_table_seq_cbk, &B::onDataTableUpdate,
                         &B::m_sync_precise_time, &B::m_sync_precise_timestamp, &B::m_sync_precise_time_cost,
                         &B::funcParsePb, &B::funcParseJson>(type);
  // Receive and Store are not listed, so scripts add versions through AddTable, which gives no
  // sender.
  type.Property<&ServerId, &SetServerId>("ServerId")
      .Property<&UserId, &SetUserId>("UserId")
      .Property<&LoginOver, &SetLoginOver>("LoginOver")
      .Method<&Init>("Init")
      .Method<&UnInit>("UnInit")
      .Method<&AddTable>("AddTable")
      .Method<&PopTable>("PopTable")
      .Method<&GetTable>("GetTable")
      .Method<&GetSeqNo>("GetSeqNo")
      .Method<&SetTableSeqCbk>("SetTableSeqCbk")
      .Method<&ParseTable>("ParseTable")
      .Method<&UpdateJsonTableName>("UpdateJsonTableName")
      .Method<&FinishOneNetProtocol>("FinishOneNetProtocol")
      .Method<&AddDataTableUpdate>("AddDataTableUpdate")
      .Method<&DelDataTableUpdate>("DelDataTableUpdate")
      .Method<&RemoveTableNameListByNodeType>("RemoveTableNameListByNodeType")
      .Method<&ClearTableNameListSeqByNodeType>("ClearTableNameListSeqByNodeType")
      .Method<&GetUpdateTableNameList>("GetUpdateTableNameList")
      .Method<&ClearUpdateTableNameList>("ClearUpdateTableNameList")
      .Method<&SyncGameTime>("SyncGameTime");
}

void Database::Describe(Engine::TypeInfo<Database>& type) {
  type.Method<&Init>("Init")
      .Method<&UnInit>("UnInit")
      .Method<&GetTable>("GetTable")
      .Method<&GetTableRPG>("GetTableRPG");
}

void DescribeServerTables(Engine::ClassRegistry& registry) {
  registry.Add<BinTableItem>();
  registry.Add<TableItem>();
  registry.Add<BinDatabase>();
  registry.Add<Database>();
}
