#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/json/Node.h"
#include "engine/values/TypeInfoFwd.h"

// A JSON document, or a member of one: a light handle on a node, copied freely. Documents never copy what they hold: a
// field taken out of an object is the very value inside it, and adding a document to another links it there. A change
// made through any handle is seen through all. A document that was linked into two places of one tree cannot be printed.
//
// "No document" is what a missing member gives. It tests false and reads like a document of type NULL, which itself
// tests true:
//
//   if (JSONObject name = player.GetField("name")) Greet(name.str());
class JSONObject {
 public:
  static constexpr bool isHandle = true;  // scripts see "no document" as nil

  enum class Type { NULL_, STRING, NUMBER, OBJECT, ARRAY, BOOL };

  JSONObject() : JSONObject(TinyJSON::Node::NewNull()) {}
  JSONObject(std::nullptr_t) : m_holds(Holds::Nothing) {}  // no document
  JSONObject(Type type);                                   // {}, [], "", 0, true
  JSONObject(TinyJSON::Node node) : m_node(std::move(node)) {}
  JSONObject(double number) : m_node(TinyJSON::Node::NewNumber(number)) {}
  template <std::integral Number>
  JSONObject(Number number) : m_node(FromWhole(number)) {}
  // The text is parsed as JSON: "12" is the number 12. Invalid JSON becomes a string value. StringJson never parses.
  JSONObject(std::string_view text);
  JSONObject(const std::string& text) : JSONObject(std::string_view(text)) {}
  JSONObject(const char* text);
  // JSON text in UTF-8, or its binary form. What cannot be read leaves a document without a value.
  JSONObject(std::span<const uint8_t> json, bool isBinary);
  explicit JSONObject(const Engine::Dictionary<std::string, std::string>& texts);
  static JSONObject StringJson(std::string_view text);

  explicit operator bool() const { return m_holds != Holds::Nothing; }
  Type type() const { return TinyType2JsonType(m_node.GetKind()); }
  static Type TinyType2JsonType(TinyJSON::Node::Kind kind);
  static bool IsValid(const JSONObject& json) { return json.type() != Type::NULL_; }
  static bool IsObject(const JSONObject& json) { return json.type() == Type::OBJECT; }

  // What the value can be read as: a 5 is an int, a long and a number.
  bool IsAny() const { return m_node.IsAny(); }
  bool IsNull() const { return m_node.IsNull(); }
  bool IsBool() const { return m_node.IsBool(); }
  bool IsInt() const { return m_node.IsInt(); }
  bool IsLong() const { return m_node.IsLong(); }
  bool IsULong() const { return m_node.IsULong(); }
  bool IsUInt() const { return m_node.IsUInt(); }
  bool IsNumber() const { return m_node.IsNumber(); }
  bool IsString() const { return m_node.IsString(); }
  bool IsArray() const { return m_node.IsArray(); }
  bool IsTable() const { return m_node.IsTable(); }

  // The string, or `other` for any value that is not a string.
  std::string TextOr(const char* other) const { return IsString() ? str() : other; }
  // The other readers throw InvalidCast for a value of another type.
  std::string str() const { return m_node.AsString(); }
  double n() const { return m_node.AsNumber(); }
  int32_t n1() const { return m_node.AsInt(); }
  int64_t l() const { return m_node.AsLong(); }
  bool b() const { return m_node.AsBool(); }
  std::string AsString() const { return m_node.AsString(); }
  double AsDouble() const { return m_node.AsNumber(); }
  float AsFloat() const { return static_cast<float>(m_node.AsNumber()); }
  int32_t AsInt() const { return m_node.AsInt(); }
  int64_t AsLong() const { return m_node.AsLong(); }
  uint64_t AsULong() const { return m_node.AsULong(); }
  uint32_t AsUInt() const { return m_node.AsUInt(); }
  bool AsBool() const { return m_node.AsBool(); }
  TinyJSON::NodeList& AsArray() const { return m_node.AsArray(); }
  TinyJSON::NodeTable& AsTable() const { return m_node.AsTable(); }

  // Members of an object. A missing one is no document.
  bool HasField(std::string_view name) const;
  JSONObject Item(std::string_view name) const;
  JSONObject GetField(std::string_view name) const { return Item(name); }
  std::vector<std::string> keys() const;
  int32_t keys_count() const { return m_node.Count(); }
  std::string keys_at(int32_t index) const;
  // Adds the member or replaces it in its position: AddField("age", 5), AddField("tags", list).
  void AddField(std::string_view name, const JSONObject& value) const;
  void SetField(std::string_view name, const JSONObject& value) const { AddField(name, value); }
  void RemoveField(std::string_view name) const;
  void AddTotalField(const JSONObject& other) const;    // adds only the members that this object lacks
  void MergeTotalField(const JSONObject& other) const;  // everything; the other's members win
  // Applies an increment in the binary form: members replace, null members remove. False when it cannot be read.
  bool Merge(std::span<const uint8_t> increment);
  void Clear() const { m_node.Clear(); }

  // Elements of an array, or the values of an object in the order of its keys.
  int32_t list_count() const { return m_node.Count(); }
  JSONObject GetListAt(int32_t index) const;
  JSONObject list_at(int32_t index) const { return GetListAt(index); }
  JSONObject Item(int32_t index) const { return GetListAt(index); }
  JSONObject GetIndex(int32_t index) const { return GetListAt(index); }
  void Add(const JSONObject& value) const;
  void AddField(const JSONObject& value) const { Add(value); }
  void SetField(int32_t index, const JSONObject& value) const;

  // JSON text; the empty text when there is no value or the tree cannot be printed.
  std::string print(bool pretty = false) const;
  std::optional<std::string> TryPrint(bool pretty = false) const;  // nothing when the tree cannot be printed
  std::string ToString(bool pretty = false) const { return print(pretty); }

  JSONObject Copy() const;  // a second handle on the same value
  bool ValueEquals(const JSONObject& other) const { return other && m_node.ValueEquals(other.m_node); }
  const TinyJSON::Node& GetNode() const { return m_node; }

  static void Describe(Engine::TypeInfo<JSONObject>& type);

 private:
  // A document without a value holds a null that does not print.
  enum class Holds : uint8_t { Nothing, NoValue, Value };

  template <std::integral Number>
  static TinyJSON::Node FromWhole(Number number) {
    if constexpr (std::same_as<Number, bool>)
      return TinyJSON::Node::NewBool(number);
    else if constexpr (sizeof(Number) < 4 || std::same_as<Number, int32_t>)
      return TinyJSON::Node::NewInt(number);
    else if constexpr (std::signed_integral<Number> || sizeof(Number) == 4)
      return TinyJSON::Node::NewLong(number);
    else
      return TinyJSON::Node::NewULong(number);
  }
  static bool RefusesMissing(const JSONObject& value);
  void TakeFields(const JSONObject& other, bool replaces) const;

  TinyJSON::Node m_node = TinyJSON::Node::NewNull();
  Holds m_holds = Holds::Value;
};

void Describe(Engine::EnumDescription<JSONObject::Type>& type);
