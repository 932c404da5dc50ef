/*
 * Puts a forgiving document interface over nodes. Constructors turn text, bytes or a type into a
 * node, while m_holds tells apart no document, a document without a value and a real value.
 * Methods that change members are const because they write to the storage the node shares, not to
 * the handle; Merge is not const, as it may exchange the node itself. Adding something missing, or
 * adding to the wrong kind of container, is logged and ignored, and a lookup by name that finds
 * nothing gives nil.
 */
#include "core/json/JSONObject.h"

#include "core/json/Parser.h"
#include "core/json/Printer.h"
#include "engine/device/Log.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"

using TinyJSON::Node;
using TinyJSON::Parser;

namespace {

constexpr const char* kNoObject = "tried to add a field to a non-object JSONObject1.";
constexpr const char* kBroken = "JSON FORMAT ERROR2!";

Node FirstValueOf(JSONObject::Type type) {
  switch (type) {
    case JSONObject::Type::STRING:
      return Node::NewString("");
    case JSONObject::Type::NUMBER:
      return Node::NewNumber(0);
    case JSONObject::Type::OBJECT:
      return Node::NewTable();
    case JSONObject::Type::ARRAY:
      return Node::NewArray();
    case JSONObject::Type::BOOL:
      return Node::NewBool(true);
    default:
      return Node::NewNull();
  }
}

}  // namespace

JSONObject::JSONObject(Type type) : m_node(FirstValueOf(type)) {
  // A number cast to a Type outside the enum gives a null without a value: it tests true but
  // prints as the empty text.
  if (type < Type::NULL_ || type > Type::BOOL) m_holds = Holds::NoValue;
}

JSONObject::JSONObject(std::string_view text) {
  std::optional<Node> root = Parser::Load(text);
  m_node = root ? std::move(*root) : Node::NewString(std::string(text));
}

JSONObject::JSONObject(const char* text) {
  // A null pointer leaves the members at their defaults, which is a document of type NULL and not
  // nil.
  if (text) *this = JSONObject(std::string_view(text));
}

JSONObject::JSONObject(std::span<const uint8_t> json, bool isBinary) {
  // Empty input keeps the initial null, which counts as a value, unlike text that fails to parse.
  if (json.empty()) return;
  if (!isBinary) {
    std::optional<Node> root = Parser::Load(Engine::TextOf(json));
    if (root) {
      m_node = std::move(*root);
    } else {
      m_holds = Holds::NoValue;
    }
    return;
  }
  try {
    m_node = Parser::LoadBinary(json);
  } catch (const Engine::Error&) {
    // Stays a null.
  }
}

JSONObject::JSONObject(const Engine::Dictionary<std::string, std::string>& texts) : m_node(Node::NewTable()) {
  for (const auto& [key, text] : texts) m_node.SetItem(key, Node::NewString(text));
}

JSONObject JSONObject::StringJson(std::string_view text) {
  return Node::NewString(std::string(text));
}

JSONObject::Type JSONObject::TinyType2JsonType(Node::Kind kind) {
  // One entry for each Node::Kind, in the order of that enum. NameOf in Node.cpp has a table in
  // the same order, so a new kind needs an entry in both.
  static constexpr Type kTypes[] = {Type::NULL_,  Type::NULL_,  Type::BOOL,   Type::NUMBER, Type::NUMBER, Type::NUMBER,
                                    Type::NUMBER, Type::NUMBER, Type::STRING, Type::ARRAY,  Type::OBJECT};
  return kTypes[static_cast<int>(kind)];
}

bool JSONObject::HasField(std::string_view name) const {
  return m_node.IsTable() && m_node.AsTable().Contains(name);
}

JSONObject JSONObject::Item(std::string_view name) const {
  const Node* member = m_node.IsTable() ? m_node.AsTable().Find(name) : nullptr;
  // Only a missing member gives nil. A member that is null gives a document that tests true.
  return member ? JSONObject(*member) : nullptr;
}

std::vector<std::string> JSONObject::keys() const {
  return m_node.IsTable() ? m_node.AsTable().Keys() : std::vector<std::string>();
}

std::string JSONObject::keys_at(int32_t index) const {
  if (m_node.IsTable()) {
    for (const auto& [key, value] : m_node.AsTable()) {
      // Counts down to the wanted member: for index 1 in {a, b}, a lowers it to 0 and b matches.
      // Each call walks from the start, so keys() is cheaper for going through all names.
      if (index-- == 0) return key;
    }
  }
  return "";
}

// True when the value is nil, and then logs it. A document of type NULL passes, and so does one
// without a value; since callers store only the node, the latter becomes an ordinary null.
bool JSONObject::RefusesMissing(const JSONObject& value) {
  if (!value) Engine::Log::Error("ERROR! OBJ IS NULL,DO NOT TRY TO ADD A NULL VALUE.");
  return !value;
}

void JSONObject::AddField(std::string_view name, const JSONObject& value) const {
  if (RefusesMissing(value)) return;
  if (!m_node.IsTable()) return Engine::Log::Warning(kNoObject);
  m_node.SetItem(name, value.m_node);
}

void JSONObject::RemoveField(std::string_view name) const {
  if (!m_node.IsTable()) return Engine::Log::Warning(kNoObject);
  m_node.Remove(name);
}

void JSONObject::AddTotalField(const JSONObject& other) const {
  TakeFields(other, false);
}

void JSONObject::MergeTotalField(const JSONObject& other) const {
  TakeFields(other, true);
}

// With {a: 1} here and {a: 2, b: 3} in the other, the result is {a: 1, b: 3}, or {a: 2, b: 3} when
// it replaces. An other that is not an object has no keys and changes nothing.
void JSONObject::TakeFields(const JSONObject& other, bool replaces) const {
  if (!other || !m_node.IsTable()) return Engine::Log::Error("cur JSONObject can't merge");
  // keys() returns a copy of the names, so the loop still works when both handles share one table.
  for (const std::string& key : other.keys()) {
    if (replaces || !HasField(key)) m_node.SetItem(key, other.m_node.Item(key));
  }
}

bool JSONObject::Merge(std::span<const uint8_t> increment) {
  if (increment.empty()) return false;
  try {
    // A table increment changes the shared table, which other handles see. Any other increment
    // gives this handle a new node, and the other handles keep the old one. If loading throws,
    // neither member is assigned.
    m_node = Parser::LoadBinary(increment, m_node);
    m_holds = Holds::Value;
    return true;
  } catch (const Engine::Error&) {
    Engine::Log::Error(kBroken);
    return false;
  }
}

JSONObject JSONObject::GetListAt(int32_t index) const {
  if (m_node.IsArray()) return m_node.Item(index);
  // Counts in the same order as keys_at, so the same index gives a member's name there and its
  // value here.
  if (m_node.IsTable()) {
    for (const auto& [key, value] : m_node.AsTable()) {
      if (index-- == 0) return value;
    }
  }
  return nullptr;
}

void JSONObject::Add(const JSONObject& value) const {
  if (RefusesMissing(value)) return;
  if (!m_node.IsArray()) return Engine::Log::Error("tried to add an object to a non-array JSONObject1.");
  m_node.AsArray().push_back(value.m_node);
}

void JSONObject::SetField(int32_t index, const JSONObject& value) const {
  if (RefusesMissing(value)) return;
  if (!m_node.IsArray()) return Engine::Log::Warning("tried to add a field to a non-ARRAY JSONObject1.");
  // An index past the end fills the gap with nulls. A negative one throws, while the checks above
  // only log.
  m_node.SetItem(index, value.m_node);
}

std::string JSONObject::print(bool pretty) const {
  return TryPrint(pretty).value_or("");
}

std::optional<std::string> JSONObject::TryPrint(bool pretty) const {
  // Nil and a document without a value give the empty text here; nullopt comes only from the
  // printer.
  if (m_holds != Holds::Value) return "";
  return TinyJSON::Printer(pretty).String(m_node);
}

JSONObject JSONObject::Copy() const {
  // A document without a value becomes nil. The copy shares its list or table with this one.
  return m_holds == Holds::Value ? *this : nullptr;
}
