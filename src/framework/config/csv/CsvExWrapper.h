#pragma once

#include <memory>

#include "engine/values/Conversion.h"
#include "framework/config/csv/CsvEx.h"

namespace MavoGame {

class CsvRow;

// The base of every table. It parses the text, lets the table build its records from the rows in _Load and drops the
// rows. From then on the program only reads the table, from any thread. Records are shared: they outlive their table
// for whoever holds one.
class CsvExWrapper {
 public:
  // A new table is a record that lists its columns (Columns.h), a class that says how the records are stored (Shapes.h)
  // and a row in Registry.cpp. CsvSoundCfg in show/PresentationTables.h is a small example.

  virtual ~CsvExWrapper() = default;

  // A table that is loaded ignores further bytes. A strict cell or a refused key throws, and the table stays unloaded.
  bool Load(std::span<const uint8_t> bytes);
  bool Load(JGameStream& stream);
  // For tools: it can be repeated, and the rows stay.
  bool Load(const std::string& path);
  // An empty path means the file that was loaded last; a table that was loaded from bytes has none. A failed save
  // leaves the old file.
  bool Save(const std::string& path, bool bNewCreate);
  bool Save(JGameStream& stream);

  // Turns the records into rows. A table without its own saves only its headers.
  virtual void _Save() { ClearCsvEx(); }
  virtual void Clear() { ClearCsvEx(); }
  void ClearCsvEx() { m_csv.Clear(); }
  void SetTitle(std::vector<std::string> captions, std::vector<std::string> keys, std::vector<CsvEx::eTypes> types);
  int32_t GetFileNums() const { return m_csv.GetRows(); }

  // For text cells that must carry commas.
  static std::string LoadStringWithComma(std::string_view text);
  static std::string SaveStringWithComma(std::string_view text);

  // The rows, for the functions of Shapes.h.
  CsvRow RowAt(int32_t row) const;
  CsvEx& Rows() { return m_csv; }

  static void Describe(Engine::TypeInfo<CsvExWrapper>& type);

  int32_t SaveKey = -1;  // the stage that a table keyed by stage saves

 protected:
  explicit CsvExWrapper(std::string_view className) : m_className(className) {}
  virtual void _Load() {}

 private:
  CsvEx m_csv;
  bool m_bLoaded = false;
  std::string m_strOpenPath;
  std::string_view m_className;  // for messages
};

// Derive as `class CsvSoundCfg : public CsvTable<CsvSoundCfg>`.
template <class Table>
class CsvTable : public CsvExWrapper {
 public:
  static std::shared_ptr<Table> CreateCSV() { return std::make_shared<Table>(); }
  static constexpr std::string_view ClassName() {
    const std::string_view name = Engine::CppName<Table>();
    return name.substr(name.rfind(':') + 1);
  }

 protected:
  CsvTable() : CsvExWrapper(ClassName()) {}
};

// The stores of the tables. Scripts can put nil into any of them, so whoever walks one skips null records.
template <class Record>
using RecordList = std::vector<std::shared_ptr<Record>>;
template <class Record, class Key = int32_t>
using RecordsByKey = Engine::Dictionary<Key, std::shared_ptr<Record>>;
template <class Record>
using ListsByKey = Engine::Dictionary<int32_t, RecordList<Record>>;

// The record of the key, or null; also when there is no store.
template <class Record, class Key>
std::shared_ptr<Record> FindRecord(const RecordsByKey<Record, Key>* store,
                                   typename RecordsByKey<Record, Key>::Lookup key) {
  const std::shared_ptr<Record>* record = store ? store->Find(key) : nullptr;
  return record ? *record : nullptr;
}

// The first record that satisfies the condition, or null; also when there is no store.
template <class Record, class Condition>
std::shared_ptr<Record> FindFirst(const RecordList<Record>* list, Condition condition) {
  if (!list) return nullptr;
  for (const std::shared_ptr<Record>& record : *list) {
    if (record && condition(*record)) return record;
  }
  return nullptr;
}
template <class Record, class Key, class Condition>
std::shared_ptr<Record> FindFirst(const RecordsByKey<Record, Key>* store, Condition condition) {
  if (!store) return nullptr;
  for (const auto& [key, record] : *store) {
    if (record && condition(*record)) return record;
  }
  return nullptr;
}

// The entry of a level, counted from 1. A level outside the list gives the first entry, an empty list the fallback.
int32_t ValueOfLevel(std::span<const int32_t> values, int32_t level, int32_t fallback);

}  // namespace MavoGame
