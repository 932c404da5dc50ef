/*
 * Turns the bytes of a table into a protobuf message and an index of its rows, each when first
 * needed. StaticTable belongs to the main thread and decides which bytes count; the parsing sits
 * in a Load, whose mutex lets a worker do it ahead. Read and Find go through Loaded and Take,
 * which fetch a Load from the database if there is none or the last one failed.
 */
#include "data/tables/StaticTable.h"

#include <google/protobuf/message.h>

#include <mutex>
#include <optional>

#include "data/servertables/Database.h"
#include "engine/device/ContentMistakes.h"
#include "engine/values/Dictionary.h"

using google::protobuf::Message;

std::string ReadMessage(const Engine::Bytes& bytes, Message& message) {
  // The partial parse accepts a message that lacks required fields, so that the check below can
  // name them in the error.
  if (!message.ParsePartialFromArray(bytes.data(), static_cast<int>(bytes.size()))) {
    return "the bytes are no " + message.GetTypeName();
  }
  return message.IsInitialized() ? "" : "missing fields: " + message.InitializationErrorString();
}

class StaticTable::Load {
 public:
  Load(const Message& kind, TableBytes bytes) : m_table(kind.New()), m_bytes(std::move(bytes)) {}

  const Message* Read() {
    std::lock_guard lock(m_mutex);
    return ReadOnce();
  }

  const Message* Find(int32_t id) {
    std::lock_guard lock(m_mutex);
    const Message* const* row = RowsOnce().Find(id);
    return row ? *row : nullptr;
  }

  void Prepare() {
    std::lock_guard lock(m_mutex);
    RowsOnce();
  }

  bool HasFailed() {
    std::lock_guard lock(m_mutex);
    // A Load that has not been parsed yet still has its empty message and counts as not failed.
    return !m_table;
  }

 private:
  using Rows = Engine::Dictionary<int32_t, const Message*>;

  // The caller holds m_mutex, which is not recursive. m_bytes also marks that the parse is still
  // due: it is cleared even after an error, so a damaged table is reported once per Load.
  const Message* ReadOnce() {
    if (!m_bytes) return m_table.get();
    const std::string error = ReadMessage(*m_bytes, *m_table);
    m_bytes = nullptr;
    if (!error.empty()) {
      Engine::ReportMistake("parse game card data failed:" + error);
      m_table = nullptr;
    }
    return m_table.get();
  }

  const Rows& RowsOnce() {
    if (m_rows) return *m_rows;
    const Message* table = ReadOnce();
    if (!table) throw Engine::KeyMissing("The table has no rows: it could not be read.");
    // Works for any table by reflection, provided that its message has a repeated field "list"
    // whose rows have an int32 "id".
    const auto* list = table->GetDescriptor()->FindFieldByName("list");
    const auto* id = list->message_type()->FindFieldByName("id");
    const auto& access = *table->GetReflection();
    Rows rows;
    for (int place = 0; place < access.FieldSize(*table, list); ++place) {
      const Message& row = access.GetRepeatedMessage(*table, list, place);
      // The index points into m_table, which is not changed after the parse and lives as long as
      // the Load. If an id occurs twice, Add throws and m_rows stays empty.
      rows.Add(row.GetReflection()->GetInt32(row, id), &row);
    }
    return m_rows.emplace(std::move(rows));
  }

  std::mutex m_mutex;
  std::unique_ptr<Message> m_table;  // null when the bytes could not be parsed
  TableBytes m_bytes;                // until they are read
  std::optional<Rows> m_rows;
};

std::shared_ptr<StaticTable::Load> StaticTable::Take() {
  // A failed Load is not kept for good: the next call looks whether new bytes have come.
  if (m_load && !m_load->HasFailed()) return m_load;
  const std::shared_ptr<TableItem> item = Database::GetTableRPG(m_kind.GetDescriptor()->name());
  // Nothing else reads these bytes, so they are released once parsed. After Forget the stored version still has them.
  TableBytes bytes = std::exchange(item->m_data, nullptr);
  // The stored version is asked for only after Forget. Bytes that were just pushed go first.
  if (!bytes && m_isForgotten) bytes = Database::Newest(m_kind.GetDescriptor()->name());
  m_load = bytes ? std::make_shared<Load>(m_kind, bytes) : nullptr;
  // Without bytes the mark stays, so later calls try the stored version again.
  if (m_load) m_isForgotten = false;
  return m_load;
}

void StaticTable::Forget() {
  // Whoever still shares the Load, such as a worker, keeps it alive; otherwise its rows are freed
  // here.
  m_load = nullptr;
  m_isForgotten = true;
}

StaticTable::Load& StaticTable::Loaded() {
  if (!Take()) throw Engine::KeyMissing("There is no table " + m_kind.GetDescriptor()->name() + ".");
  return *m_load;
}

const Message* StaticTable::Read() {
  return Loaded().Read();
}

const Message* StaticTable::Find(int32_t id) {
  return Loaded().Find(id);
}

void StaticTable::Prepare(Load& load) {
  load.Prepare();
}
