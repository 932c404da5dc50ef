#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>

#include "engine/scene/FreshState.h"
#include "engine/values/Value.h"

namespace google::protobuf {
class Message;
}

// Parses the bytes into the message. Returns the error, or an empty string on success.
std::string ReadMessage(const Engine::Bytes& bytes, google::protobuf::Message& message);

// A table of the static data, by the name of its message. It is read at the first use, and its rows are indexed by id
// at the first lookup. Main thread only; a worker may do both ahead of time with the Load.
class StaticTable {
 public:
  // The bytes of a table and the result of parsing them, once. Any thread may ask; a second caller waits.
  class Load;

  explicit StaticTable(const google::protobuf::Message& anyOfItsKind) : m_kind(anyOfItsKind) {}

  // Valid until the table is forgotten. Null when the bytes could not be parsed, and without such a row. Both throw
  // KeyMissing when the server tables have no bytes for it, Find also DuplicateKey when two rows have one id.
  const google::protobuf::Message* Read();
  const google::protobuf::Message* Find(int32_t id);
  void Forget();  // the next call reads the table again

  std::shared_ptr<Load> Take();     // null when there are no bytes
  static void Prepare(Load& load);  // for Find; throws what that throws

 private:
  Load& Loaded();

  const google::protobuf::Message& m_kind;
  std::shared_ptr<Load> m_load;
  bool m_isForgotten = false;
};

namespace Data {

// The single table of a message type, and its content:
//
//   const doc_main::doc_card::NameDescStruct* row = FindRow<doc_main::doc_card>(id);
template <class Table>
StaticTable& TableOf() {
  struct Kept {
    std::unique_ptr<StaticTable> table = std::make_unique<StaticTable>(Table::default_instance());
  };
  return *Engine::FreshState<Kept>().table;
}
template <class Table>
const Table* ReadTable() {
  return static_cast<const Table*>(TableOf<Table>().Read());
}
template <class Table>
auto FindRow(int32_t id) {
  using Row = typename std::remove_cvref_t<decltype(std::declval<Table>().list())>::value_type;
  return static_cast<const Row*>(TableOf<Table>().Find(id));
}
template <class... Table>
void ForgetTables() {
  (TableOf<Table>().Forget(), ...);
}

}  // namespace Data
