/*
 * Decodes the binary form of a JSON document into a tree of nodes, and applies such a document as
 * an increment to an existing tree. The reader keeps a span of the bytes still unread and cuts
 * each piece from its front, so everything must be taken in exactly the order in which it lies. A
 * value is a tag byte followed by its content; lists and tables recurse into ReadValue. Malformed
 * input leaves by an exception, and merging starts only after the whole increment is decoded, so
 * unreadable bytes change nothing in the target.
 */
#include <algorithm>
#include <bit>
#include <cstring>

#include "core/json/Parser.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"

static_assert(std::endian::native == std::endian::little, "numbers are read as they lie in the bytes");

namespace TinyJSON {

namespace {

// The position in this list is the byte in the data, from 0 for Int8 to 15 for Table, so a tag put
// in the middle would shift all that follow.
enum class Tag : uint8_t {
  Int8,
  UInt8,
  Int16,
  UInt16,
  Int32,
  UInt32,
  Int64,
  UInt64,
  Float,  // never written
  Double,
  True,
  False,
  Null,
  String,
  Array,
  Table
};

class BinaryReader {
 public:
  explicit BinaryReader(std::span<const uint8_t> bytes) : m_rest(bytes) {}

  Node ReadValue(int depth = 1) {
    switch (const auto tag = Take<Tag>()) {
      case Tag::Int8:
        return Node::NewInt(Take<int8_t>());
      case Tag::UInt8:
        return Node::NewUInt(Take<uint8_t>());
      case Tag::Int16:
        return Node::NewInt(Take<int16_t>());
      case Tag::UInt16:
        return Node::NewUInt(Take<uint16_t>());
      case Tag::Int32:
        return Node::NewInt(Take<int32_t>());
      case Tag::UInt32:
        return Node::NewUInt(Take<uint32_t>());
      case Tag::Int64:
        return Node::NewLong(Take<int64_t>());
      case Tag::UInt64:
        return Node::NewULong(Take<uint64_t>());
      case Tag::Double:
        return Node::NewNumber(Take<double>());
      case Tag::True:
      case Tag::False:
        return Node::NewBool(tag == Tag::True);
      case Tag::Null:
        return Node::NewNull();
      case Tag::String:
        return Node::NewString(TakeText());
      case Tag::Array:
      case Tag::Table:
        // The root has depth 1, so kMaximumDepth nested containers pass and one more is refused.
        // This bounds the recursion here and in MergeInto, which descends only where the increment
        // has tables.
        if (depth > kMaximumDepth) throw Engine::ArgumentError("Binary JSON: too many levels");
        return tag == Tag::Array ? ReadArray(depth) : ReadTable(depth);
      default:
        throw Engine::ArgumentError("Binary JSON: unknown kind of value");
    }
  }

 private:
  Node ReadArray(int depth) {
    // Enclosing lists may have counted the same bytes, so a large list grows as its items are read instead of
    // reserving.
    constexpr size_t kMostAtOnce = 1024;
    size_t left = TakeCount(1);
    NodeList items;
    items.reserve(std::min(left, kMostAtOnce));
    for (; left > 0; --left) items.push_back(ReadValue(depth + 1));
    return Node::NewArray(std::move(items));
  }

  Node ReadTable(int depth) {
    NodeTable members;
    // Two bytes are a lower bound for a member, the tags of its key and its value: with 10 bytes
    // left, a count of 6 is refused.
    for (size_t left = TakeCount(2); left > 0; --left) {
      if (Take<Tag>() != Tag::String) throw Engine::ArgumentError("Binary JSON: a key is not a string");
      // The key needs its own statement: an assignment evaluates its right side first, which would
      // read the value before the key. A repeated key keeps the last value.
      const std::string key = TakeText();
      members[key] = ReadValue(depth + 1);
    }
    return Node::NewTable(std::move(members));
  }

  // A negative count means none. Each item takes at least so many bytes.
  size_t TakeCount(size_t bytesForEach) {
    const auto count = Take<int32_t>();
    if (count <= 0) return 0;
    if (static_cast<size_t>(count) > m_rest.size() / bytesForEach) ThrowShort();
    return count;
  }

  std::string TakeText() {
    const auto length = Take<uint32_t>();
    return std::string(Engine::TextOf(TakeBytes(length)));
  }

  template <class T>
  T Take() {
    T value;
    // Copied because a number may lie at an unaligned address. The bytes 2C 01 give the int16_t
    // 300.
    std::memcpy(&value, TakeBytes(sizeof value).data(), sizeof value);
    return value;
  }

  std::span<const uint8_t> TakeBytes(size_t count) {
    // Must come first, as cutting a span beyond its size is undefined.
    if (count > m_rest.size()) ThrowShort();
    const auto bytes = m_rest.first(count);
    m_rest = m_rest.subspan(count);
    return bytes;
  }

  [[noreturn]] static void ThrowShort() { throw Engine::RangeError("Binary JSON: the bytes end too early"); }

  std::span<const uint8_t> m_rest;
};

// Changes the table in place: {a: {x: 1, y: 2}} with {a: {x: null, z: 3}} becomes {a: {y: 2, z:
// 3}}. A table that is new to the target is linked as it is, including any null members inside it.
void MergeInto(const Node& table, const NodeTable& increment) {
  for (const auto& [key, value] : increment) {
    // Checked for each member, so an empty increment is accepted for any target.
    if (!table.IsTable()) throw Engine::ArgumentError("Binary JSON: the target of an increment is not a table");
    const Node* old = table.AsTable().Find(key);
    if (old && old->IsTable() && value.IsTable()) {
      MergeInto(*old, value.AsTable());
    } else if (value.IsNull()) {
      table.Remove(key);
    } else {
      table.SetItem(key, value);
    }
  }
}

}  // namespace

Node Parser::LoadBinary(std::span<const uint8_t> bytes) {
  if (bytes.empty()) throw Engine::ArgumentError("Binary JSON: no bytes");
  return BinaryReader(bytes).ReadValue();
}

Node Parser::LoadBinary(std::span<const uint8_t> bytes, const Node& root) {
  Node increment = LoadBinary(bytes);
  // An increment that is no table, even a null, takes the place of the whole root.
  if (!increment.IsTable()) return increment;
  MergeInto(root, increment.AsTable());
  return root;
}

}  // namespace TinyJSON
