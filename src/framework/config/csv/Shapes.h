#pragma once

#include <algorithm>
#include <functional>

#include "framework/config/csv/Columns.h"
#include "framework/config/csv/CsvExWrapper.h"

// The shapes of tables: the few ways in which rows are filed in a store and written back. A table's _Load and _Save
// each call one of them.
namespace MavoGame {

// What a table does with a row whose key it already has.
struct RepeatedKey {
  enum Action { Error, LaterWins, FirstWins, StopReading };
  Action action;
  std::string_view logText{};  // a pattern for the key, if it is logged

  // Logs or throws; true when the load goes on.
  bool Report(const CsvRow& row, const Engine::Value& key) const;
};

template <class Record>
std::shared_ptr<Record> ReadRecord(const CsvRow& row) {
  auto record = std::make_shared<Record>();
  Columns<Record>::Layout().Read(row, record.get());
  return record;
}

template <class Visit>
void ForEachRow(CsvExWrapper& table, Visit visit) {
  for (int32_t row = 0; row < table.GetFileNums(); ++row) visit(table.RowAt(row));
}

template <class Record, class Key>
void LoadByKey(CsvExWrapper& table, RecordsByKey<Record, Key>& store, Key Record::*key, RepeatedKey repeated) {
  for (int32_t number = 0; number < table.GetFileNums(); ++number) {
    const CsvRow row = table.RowAt(number);
    std::shared_ptr<Record> record = ReadRecord<Record>(row);
    std::shared_ptr<Record>& filed = store[(*record).*key];
    if (!filed || repeated.action == RepeatedKey::LaterWins) {
      filed = std::move(record);
    } else if (!repeated.Report(row, (*record).*key)) {
      return;
    }
  }
}

template <class Record>
void LoadList(CsvExWrapper& table, RecordList<Record>& list) {
  ForEachRow(table, [&](const CsvRow& row) { list.push_back(ReadRecord<Record>(row)); });
}

// The key of a row's list is its first column.
template <class Record>
void LoadListsByKey(CsvExWrapper& table, ListsByKey<Record>& store) {
  ForEachRow(table, [&](const CsvRow& row) {
    std::shared_ptr<Record> record = ReadRecord<Record>(row);
    store[row.Int(0)].push_back(std::move(record));
  });
}

// The list holds every record, the map the last one of each key.
template <class Record, class Key>
void AddToMapAndList(std::shared_ptr<Record> record, Key Record::*key, RecordsByKey<Record, Key>& map,
                     RecordList<Record>& list) {
  if (!record) return;
  map.Set((*record).*key, record);
  list.push_back(std::move(record));
}

// For tables that file a record with a method of their own.
template <class Table, class Record>
void LoadThrough(Table& table, void (Table::*add)(std::shared_ptr<Record>)) {
  ForEachRow(table, [&](const CsvRow& row) { (table.*add)(ReadRecord<Record>(row)); });
}

// Stable; null records are dropped.
template <class Record, class Key, class Order = std::less<>>
RecordList<Record> SortedBy(RecordList<Record> list, Key Record::*key, Order order = {}) {
  std::erase(list, nullptr);
  std::stable_sort(list.begin(), list.end(), [&](auto& a, auto& b) { return order((*a).*key, (*b).*key); });
  return list;
}

template <class Record>
void LoadSortedListsByKey(CsvExWrapper& table, ListsByKey<Record>& store, int32_t Record::*order) {
  LoadListsByKey(table, store);
  for (auto& [key, list] : store) list = SortedBy(std::move(list), order);
}

// A table in which a head row opens a group and the rows up to the next head are its members.
template <class Group>
struct GroupedRows {
  std::function<bool(const CsvRow&, const Group* open)> isHead;
  std::function<std::shared_ptr<Group>(const CsvRow&)> readHead;
  std::function<void(const CsvRow&, Group&)> readMember{};
  std::function<void(std::shared_ptr<Group>)> file{};  // when the group is complete
  std::function<bool(const CsvRow&)> orphan{};         // a member before the first head; false stops reading

  void Load(CsvExWrapper& table) const {
    std::shared_ptr<Group> open;
    for (int32_t number = 0; number < table.GetFileNums(); ++number) {
      const CsvRow row = table.RowAt(number);
      if (isHead(row, open.get())) {
        if (open && file) file(open);
        open = readHead(row);
      } else if (open) {
        readMember(row, *open);
      } else if (orphan && !orphan(row)) {
        return;
      }
    }
    if (open && file) file(open);
  }
};

// ---- Saving ----

void AddRow(CsvExWrapper& table, std::initializer_list<std::string> cells);

template <class Record>
void AddRows(CsvExWrapper& table, const RecordList<Record>& records) {
  for (const std::shared_ptr<Record>& record : records) {
    if (record) Columns<Record>::Layout().Write(record.get(), table.Rows());
  }
}

template <class Record>
void SaveRecords(CsvExWrapper& table, const RecordList<Record>& records) {
  table.ClearCsvEx();
  AddRows(table, records);
}

// Only the stage that SaveKey names.
template <class Record>
void SaveStage(CsvExWrapper& table, const ListsByKey<Record>& store) {
  table.ClearCsvEx();
  if (const RecordList<Record>* records = store.Find(table.SaveKey)) AddRows(table, *records);
}

// ---- For scripts ----

// A table class with its stores and lookups.
template <auto... Members, class Table>
Engine::TypeInfo<Table>& DescribeTable(Engine::TypeInfo<Table>& type) {
  type.template Base<CsvExWrapper>().template Method<&Table::CreateCSV>("CreateCSV");
  return DescribeMembers<Members...>(type);
}

void ReturnStoreEntry(Engine::Call& call, const Engine::Type& type, void* store);

// The raw method of a lookup that gives a list or map of the store, or nil. The script gets the live entry, which reads
// as empty once it has left the store.
template <class Table, auto Store>
void EntryLookup(void* table, Engine::Call& call) {
  auto& store = static_cast<Table*>(table)->*Store;
  ReturnStoreEntry(call, Engine::TypeOf<std::remove_reference_t<decltype(store)>>(), &store);
}

}  // namespace MavoGame
