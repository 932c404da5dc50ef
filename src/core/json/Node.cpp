/*
 * Implements a JSON value as a kind with either a number in place or a pointer to counted storage
 * for a text, list or table. Copying a node shares that storage, which is why even const methods
 * can change a list or table, and why every holder sees it. Typed reads check the kind and throw
 * on a mismatch, while Item answers a miss with the empty node. The holder count is atomic but the
 * contents have no lock, so threads sharing a tree must keep changes apart from other access.
 */
#include "core/json/Node.h"

#include <atomic>
#include <cmath>

#include "core/json/Printer.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

namespace TinyJSON {

// Lets Item return a reference even when there is nothing to refer to.
const Node Node::empty;

// The storage that several nodes share. Reference-counted by hand, so that a node is just a kind and one pointer.
struct Node::Shared {
  // Starts at one for the node that creates the storage.
  std::atomic<int32_t> holders = 1;
  // There is no virtual destructor, so Drop relies on this to delete the right type.
  Kind kind;
  // Links storage that waits in Drop to be freed, so queuing needs no allocation.
  Shared* nextDead = nullptr;
  explicit Shared(Kind kind) : kind(kind) {}
};
struct Node::SharedText : Shared {
  std::string text;
  explicit SharedText(std::string text) : Shared(Kind::STRING), text(std::move(text)) {}
};
struct Node::SharedList : Shared {
  NodeList items;
  explicit SharedList(NodeList items) : Shared(Kind::ARRAY), items(std::move(items)) {}
};
struct Node::SharedTable : Shared {
  NodeTable members;
  explicit SharedTable(NodeTable members) : Shared(Kind::TABLE), members(std::move(members)) {}
};

// Call only for a text, list or table. Relaxed order is enough, since the caller's own node
// already keeps the storage alive.
void Node::Hold() const {
  m_value.shared->holders.fetch_add(1, std::memory_order_relaxed);
}

// Gives up one holder and frees the storage with the last. fetch_sub returns the count from
// before, so 2 means that someone else remains and 1 that this was the last. The acquire and
// release order makes the writes of earlier holders visible before the storage is deleted.
void Node::Drop() {
  Shared* shared = m_value.shared;
  // The sole owner can skip the atomic decrement.
  if (shared->holders.load(std::memory_order_acquire) != 1 &&
      shared->holders.fetch_sub(1, std::memory_order_acq_rel) != 1) {
    return;
  }
  // A text has no children and needs no queue.
  if (shared->kind == Kind::STRING) {
    delete static_cast<SharedText*>(shared);
    return;
  }
  // Children that are freed with their parent are queued, not freed recursively: a deep tree must not overflow the
  // stack.
  thread_local Shared* dead = nullptr;
  // Deleting a container drops its children, which enter Drop again. Those inner calls only queue
  // their storage and return, and the outermost loop frees it, so the stack stays flat at any
  // depth.
  thread_local bool isBurying = false;
  shared->nextDead = dead;
  dead = shared;
  if (isBurying) return;
  isBurying = true;
  while (Shared* next = dead) {
    // Unlinked before the delete, which frees this link and may put children at the head of the
    // queue.
    dead = next->nextDead;
    if (next->kind == Kind::ARRAY) {
      delete static_cast<SharedList*>(next);
    } else {
      delete static_cast<SharedTable*>(next);
    }
  }
  isBurying = false;
}

Node Node::NewNumber(double value) {
  Node node(Kind::DOUBLE, int64_t{0});
  node.m_value.number = value;
  return node;
}
Node Node::NewString(std::string value) {
  return {Kind::STRING, new SharedText(std::move(value))};
}
Node Node::NewArray() {
  return NewArray({});
}
Node Node::NewArray(NodeList items) {
  return {Kind::ARRAY, new SharedList(std::move(items))};
}
Node Node::NewTable() {
  return NewTable({});
}
Node Node::NewTable(NodeTable members) {
  return {Kind::TABLE, new SharedTable(std::move(members))};
}

namespace {

const char* NameOf(Node::Kind kind) {
  static const char* const names[] = {"nothing",        "null",     "a boolean",     "a whole number",
                                      "a whole number", "a number", "a long number", "an unsigned long number",
                                      "a text",         "a list",   "a table"};
  return names[static_cast<int>(kind)];
}

[[noreturn]] void ThrowMisread(Node::Kind kind, const char* wanted) {
  throw Engine::InvalidCast(std::string("JSON: ") + NameOf(kind) + " cannot be read as " + wanted);
}

[[noreturn]] void ThrowNoContainer(Node::Kind kind) {
  throw Engine::NotImplemented(std::string("JSON: ") + NameOf(kind) + " has no such items");
}

void RefuseNegative(int32_t index) {
  if (index < 0) throw Engine::RangeError("JSON: negative index");
}

}  // namespace

bool Node::IsBeyondLong() const {
  // An unsigned long keeps its bits in the signed field, so a negative content means a number
  // above INT64_MAX: 18446744073709551615 is held as -1.
  return m_kind == Kind::ULONG && m_value.whole < 0;
}
bool Node::IsWhole() const {
  return IsNumber() && m_kind != Kind::DOUBLE;
}
bool Node::IsInt() const {
  // Without the IsBeyondLong check, the largest unsigned long would pass for the int -1.
  return m_kind == Kind::DOUBLE || (IsWhole() && !IsBeyondLong() && std::in_range<int32_t>(m_value.whole));
}
bool Node::IsUInt() const {
  return IsWhole() && !IsBeyondLong() && std::in_range<uint32_t>(m_value.whole);
}
bool Node::IsLong() const {
  return IsNumber() && !IsBeyondLong();
}
bool Node::IsULong() const {
  return IsWhole() && (m_kind == Kind::ULONG || m_value.whole >= 0);
}

bool Node::AsBool() const {
  if (!IsBool()) ThrowMisread(m_kind, "a boolean");
  return m_value.whole != 0;
}
int32_t Node::AsInt() const {
  if (!IsInt()) ThrowMisread(m_kind, "an int");
  // A plain cast of a float outside the target's range is undefined, hence ToInteger.
  return m_kind == Kind::DOUBLE ? Engine::ToInteger<int32_t>(m_value.number) : static_cast<int32_t>(m_value.whole);
}
uint32_t Node::AsUInt() const {
  if (!IsUInt()) ThrowMisread(m_kind, "an unsigned int");
  return static_cast<uint32_t>(m_value.whole);
}
int64_t Node::AsLong() const {
  // Asks for any number rather than IsLong, because an unsigned long above INT64_MAX is clamped
  // below and not refused.
  if (!IsNumber()) ThrowMisread(m_kind, "a long");
  if (m_kind == Kind::DOUBLE) return Engine::ToInteger<int64_t>(m_value.number);
  return IsBeyondLong() ? INT64_MAX : m_value.whole;
}
uint64_t Node::AsULong() const {
  if (!IsULong()) ThrowMisread(m_kind, "an unsigned long");
  return static_cast<uint64_t>(m_value.whole);
}
double Node::AsNumber() const {
  if (!IsNumber()) ThrowMisread(m_kind, "a number");
  if (m_kind == Kind::DOUBLE) return m_value.number;
  // An unsigned long must be converted as unsigned, or its upper half would come out negative.
  return m_kind == Kind::ULONG ? static_cast<double>(AsULong()) : static_cast<double>(m_value.whole);
}
// The reference lasts only as long as some node holds the text.
const std::string& Node::AsString() const {
  if (!IsString()) ThrowMisread(m_kind, "a text");
  return static_cast<SharedText*>(m_value.shared)->text;
}
NodeList& Node::AsArray() const {
  if (!IsArray()) ThrowMisread(m_kind, "a list");
  return static_cast<SharedList*>(m_value.shared)->items;
}
NodeTable& Node::AsTable() const {
  if (!IsTable()) ThrowMisread(m_kind, "a table");
  return static_cast<SharedTable*>(m_value.shared)->members;
}

// A value that is neither a list nor a table throws instead of counting as 0, and the same goes
// for Clear.
int32_t Node::Count() const {
  if (IsTable()) return AsTable().Count();
  if (!IsArray()) ThrowNoContainer(m_kind);
  return static_cast<int32_t>(AsArray().size());
}

void Node::Clear() const {
  if (IsTable()) return AsTable().Clear();
  if (!IsArray()) ThrowNoContainer(m_kind);
  AsArray().clear();
}

const Node& Node::Item(int32_t index) const {
  // The reference points into the list, so adding or removing elements can invalidate it; copy the
  // node to keep it.
  return IsArray() && index >= 0 && index < Count() ? AsArray()[index] : empty;
}

const Node& Node::Item(std::string_view key) const {
  const Node* member = IsTable() ? AsTable().Find(key) : nullptr;
  return member ? *member : empty;
}

// The value is taken by copy, so it stays valid even if it came from this very list and resizing
// moves the elements.
void Node::SetItem(int32_t index, Node value) const {
  if (!IsArray()) ThrowNoContainer(m_kind);
  RefuseNegative(index);
  // Setting index 3 in a list of one resizes it to four, with nulls at 1 and 2. The sum is made in
  // size_t because the largest index plus one would overflow an int32_t.
  if (index >= Count()) AsArray().resize(size_t{1} + index, NewNull());
  AsArray()[index] = std::move(value);
}

void Node::SetItem(std::string_view key, Node value) const {
  if (!IsTable()) ThrowNoContainer(m_kind);
  AsTable()[key] = std::move(value);
}

void Node::Remove(int32_t index) const {
  if (!IsArray()) ThrowNoContainer(m_kind);
  RefuseNegative(index);
  // An index past the end removes nothing.
  if (index < Count()) AsArray().erase(AsArray().begin() + index);
}

void Node::Remove(std::string_view key) const {
  if (!IsTable()) ThrowNoContainer(m_kind);
  AsTable().Remove(key);
}

namespace {

// Trees deeper than a document can be are never equal: one of them may contain itself.
bool AreEqual(const Node& left, const Node& right, int depth) {
  // The same number may be held in different ways: the 5 of a text and that of a script are.
  if (left.IsWhole() && right.IsWhole()) {
    // Compared as signed if both fit, otherwise as unsigned if both are at least 0. So -1 and
    // 18446744073709551615 differ, although their bits are the same.
    if (left.IsLong() && right.IsLong()) return left.AsLong() == right.AsLong();
    return left.IsULong() && right.IsULong() && left.AsULong() == right.AsULong();
  }
  if (left.GetKind() != right.GetKind() || depth > kMaximumDepth) return false;
  switch (left.GetKind()) {
    case Node::Kind::NULL_:
      return true;
    case Node::Kind::BOOLEAN:
      return left.AsBool() == right.AsBool();
    case Node::Kind::DOUBLE:
      // The first test is needed for infinities, whose difference is NaN. The tolerance is
      // absolute, so 0.000001 and 0.000002 count as equal.
      return left.AsNumber() == right.AsNumber() || std::abs(left.AsNumber() - right.AsNumber()) < 0.00001;
    case Node::Kind::STRING:
      return left.AsString() == right.AsString();
    case Node::Kind::ARRAY: {
      const NodeList &items = left.AsArray(), &others = right.AsArray();
      // Given both ends, std::equal also returns false for lists of different length.
      return std::equal(items.begin(), items.end(), others.begin(), others.end(),
                        [&](const Node& item, const Node& other) { return AreEqual(item, other, depth + 1); });
    }
    case Node::Kind::TABLE:
      if (left.Count() != right.Count()) return false;
      for (const auto& [key, value] : left.AsTable()) {
        // The order of members does not matter. A key missing on the right gives the empty node,
        // which equals nothing, and with equal counts one direction is enough.
        if (!AreEqual(value, right.Item(key), depth + 1)) return false;
      }
      return true;
    default:
      return false;
  }
}

}  // namespace

bool Node::ValueEquals(const Node& other) const {
  return AreEqual(*this, other, 1);
}

std::string Node::ToString() const {
  switch (m_kind) {
    case Kind::NONE:
      return "";
    case Kind::BOOLEAN:
      return Engine::ToText(AsBool());
    case Kind::STRING:
      // A text comes out bare, without the quotes and escapes that printing adds.
      return AsString();
    default:
      return Printer().String(*this).value_or("");
  }
}

// Only a list or table with several holders can stand in two places of one tree; for anything else
// the answer is null. A result that is not null proves no repetition, since a handle outside the
// tree counts as a holder too.
const void* Node::SharedIdentity() const {
  const bool isContainer = IsArray() || IsTable();
  return isContainer && m_value.shared->holders.load(std::memory_order_relaxed) > 1 ? m_value.shared : nullptr;
}

}  // namespace TinyJSON
