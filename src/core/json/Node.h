#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Engine {
template <class K, class V>
class Dictionary;
}

namespace TinyJSON {

class Node;
using NodeList = std::vector<Node>;
using NodeTable = Engine::Dictionary<std::string, Node>;  // include Dictionary.h to iterate over it

// A document has no more levels than this; deeper ones are neither read nor printed.
inline constexpr int kMaximumDepth = 512;

// One JSON value. Numbers and booleans lie in the node itself; texts, lists and tables are shared: a copy of the node
// is a second reference to the same list, and a change is seen through both. Nodes may be handed to other threads; a
// list or table that several threads hold may be read by them and changed by none.
//
// Readers throw InvalidCast for a node of another kind, operations of lists and tables throw NotImplemented for one
// that is neither.
class Node {
 public:
  // `NONE` is what a look-up that misses gives; it is never part of a document that was read.
  enum class Kind { NONE, NULL_, BOOLEAN, INT, UINT, DOUBLE, LONG, ULONG, STRING, ARRAY, TABLE };

  static const Node empty;

  Node() = default;  // of kind NONE
  static Node NewNull() { return Node(Kind::NULL_, int64_t{0}); }
  static Node NewBool(bool value) { return Node(Kind::BOOLEAN, int64_t{value}); }
  static Node NewInt(int32_t value) { return Node(Kind::INT, int64_t{value}); }
  static Node NewUInt(uint32_t value) { return Node(Kind::UINT, int64_t{value}); }
  static Node NewLong(int64_t value) { return Node(Kind::LONG, value); }
  static Node NewULong(uint64_t value) { return Node(Kind::ULONG, static_cast<int64_t>(value)); }
  static Node NewNumber(double value);
  static Node NewString(std::string value);
  static Node NewArray();
  static Node NewArray(NodeList items);
  static Node NewTable();
  static Node NewTable(NodeTable members);

  Node(const Node& other) : m_kind(other.m_kind), m_value(other.m_value) {
    if (IsShared()) Hold();
  }
  Node(Node&& other) noexcept : m_kind(other.m_kind), m_value(other.m_value) { other.m_kind = Kind::NONE; }
  Node& operator=(Node other) noexcept {
    std::swap(m_kind, other.m_kind);
    std::swap(m_value, other.m_value);
    return *this;
  }
  ~Node() {
    if (IsShared()) Drop();
  }

  Kind GetKind() const { return m_kind; }
  // What the number can be read as, not what it was written as: 5 is an int, a long and a number.
  bool IsAny() const { return m_kind != Kind::NONE; }
  bool IsNull() const { return m_kind == Kind::NULL_; }
  bool IsBool() const { return m_kind == Kind::BOOLEAN; }
  bool IsInt() const;
  bool IsLong() const;
  bool IsULong() const;
  bool IsUInt() const;
  bool IsWhole() const;  // an integer of any size, and no float
  bool IsNumber() const { return m_kind >= Kind::INT && m_kind <= Kind::ULONG; }
  bool IsString() const { return m_kind == Kind::STRING; }
  bool IsArray() const { return m_kind == Kind::ARRAY; }
  bool IsTable() const { return m_kind == Kind::TABLE; }
  // Everything but a missing value, null and false.
  explicit operator bool() const { return IsAny() && !IsNull() && !(IsBool() && m_value.whole == 0); }

  bool AsBool() const;
  int32_t AsInt() const;
  int64_t AsLong() const;
  uint64_t AsULong() const;
  uint32_t AsUInt() const;
  double AsNumber() const;
  const std::string& AsString() const;
  NodeList& AsArray() const;   // the node's own list
  NodeTable& AsTable() const;  // the node's own table

  int32_t Count() const;
  void Clear() const;
  // A miss gives `empty`. A write past the end pads the list with nulls.
  const Node& Item(int32_t index) const;
  const Node& Item(std::string_view key) const;
  void SetItem(int32_t index, Node value) const;
  void SetItem(std::string_view key, Node value) const;
  void Remove(int32_t index) const;
  void Remove(std::string_view key) const;

  bool ValueEquals(const Node& other) const;
  // "True", "null", digits, the text itself; lists and tables as JSON.
  std::string ToString() const;

  // An identity of the list or table, for cycle checks in tree walks; null when it has no other owner.
  const void* SharedIdentity() const;

 private:
  struct Shared;
  struct SharedText;
  struct SharedList;
  struct SharedTable;
  union Payload {
    int64_t whole;
    double number;
    Shared* shared;
  };

  Node(Kind kind, int64_t whole) : m_kind(kind) { m_value.whole = whole; }
  Node(Kind kind, Shared* shared) : m_kind(kind) { m_value.shared = shared; }
  bool IsShared() const { return m_kind >= Kind::STRING; }
  bool IsBeyondLong() const;
  void Hold() const;
  void Drop();

  Kind m_kind = Kind::NONE;
  Payload m_value = {0};
};

}  // namespace TinyJSON
