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
// made through any handle is seen through all. A tree that has the same object or array in two places cannot be
// printed.
//
// "No document" is what a missing member gives, and nil for scripts. In C++ it tests false and reads like a document of
// type NULL, which itself tests true:
//
//   if (JSONObject name = player.GetField("name")) Greet(name.str());
class JSONObject {
 public:
  static constexpr bool isHandle = true;  // scripts see "no document" as nil

  // What a document is.
  enum class Type { NULL_, STRING, NUMBER, OBJECT, ARRAY, BOOL };

  JSONObject() : JSONObject(TinyJSON::Node::NewNull()) {}
  JSONObject(std::nullptr_t) : m_holds(Holds::Nothing) {}  // no document
  JSONObject(Type type);                                   // {}, [], "", 0, true
  JSONObject(TinyJSON::Node node) : m_node(std::move(node)) {}
  JSONObject(double number) : m_node(TinyJSON::Node::NewNumber(number)) {}
  template <std::integral Number>
  JSONObject(Number number) : m_node(FromWhole(number)) {}
  // The text is parsed as JSON: "12" is the number 12. Invalid JSON becomes a string value, but a list or object whose
  // end is missing may give what came before. StringJson never parses.
  JSONObject(std::string_view text);
  JSONObject(const std::string& text) : JSONObject(std::string_view(text)) {}
  JSONObject(const char* text);
  // JSON text in UTF-8, or its binary form. What cannot be read leaves a document without a value.
  JSONObject(std::span<const uint8_t> json, bool isBinary);
  // An object with these texts as its members.
  explicit JSONObject(const Engine::Dictionary<std::string, std::string>& texts);
  // A text value that is never parsed: "12" stays a text.
  static JSONObject StringJson(std::string_view text);

  explicit operator bool() const { return m_holds != Holds::Nothing; }
  // What kind of value it is.
  Type type() const { return TinyType2JsonType(m_node.GetKind()); }
  static Type TinyType2JsonType(TinyJSON::Node::Kind kind);
  // Whether it holds any value but `null`.
  static bool IsValid(const JSONObject& json) { return json.type() != Type::NULL_; }
  // Whether it has members by name.
  static bool IsObject(const JSONObject& json) { return json.type() == Type::OBJECT; }

  // Whether there is a value at all, also `null`. False for what an array gives outside of its elements.
  bool IsAny() const { return m_node.IsAny(); }
  // The value is `null`.
  bool IsNull() const { return m_node.IsNull(); }
  // The value is true or false.
  bool IsBool() const { return m_node.IsBool(); }
  // The value is a whole number that fits into 32 bits, or any float; such a one is also a long and a number.
  bool IsInt() const { return m_node.IsInt(); }
  // The value is a whole number of 64 bits or any float.
  bool IsLong() const { return m_node.IsLong(); }
  // The value is a whole number of 64 bits from 0 up.
  bool IsULong() const { return m_node.IsULong(); }
  // The value is a whole number of 32 bits from 0 up.
  bool IsUInt() const { return m_node.IsUInt(); }
  // The value is a number of any kind.
  bool IsNumber() const { return m_node.IsNumber(); }
  // The value is a text.
  bool IsString() const { return m_node.IsString(); }
  // The value is a list.
  bool IsArray() const { return m_node.IsArray(); }
  // The value has members by name.
  bool IsTable() const { return m_node.IsTable(); }

  // The string, or `other` for any value that is not a string.
  std::string TextOr(const char* other) const { return IsString() ? str() : other; }
  // The text. A value of another kind is an error, as for all members that read a value.
  std::string str() const { return m_node.AsString(); }
  // The number as a float of double precision.
  double n() const { return m_node.AsNumber(); }
  // The whole number of 32 bits, as AsInt gives it.
  int32_t n1() const { return m_node.AsInt(); }
  // The whole number of 64 bits, as AsLong gives it.
  int64_t l() const { return m_node.AsLong(); }
  // True or false.
  bool b() const { return m_node.AsBool(); }
  // The text; a value of another kind is an error.
  std::string AsString() const { return m_node.AsString(); }
  // The number; a value of another kind is an error.
  double AsDouble() const { return m_node.AsNumber(); }
  // The number in single precision; a value of another kind is an error.
  float AsFloat() const { return static_cast<float>(m_node.AsNumber()); }
  // The whole number of 32 bits; a larger one or a value of another kind is an error. A float is no error: it loses its
  // fraction, and one beyond 32 bits becomes the largest or smallest number.
  int32_t AsInt() const { return m_node.AsInt(); }
  // The whole number of 64 bits; a value that is no number is an error. A float loses its fraction, and a number beyond
  // 64 bits becomes the largest or smallest one.
  int64_t AsLong() const { return m_node.AsLong(); }
  // The whole number of 64 bits from 0 up; a value of another kind is an error.
  uint64_t AsULong() const { return m_node.AsULong(); }
  // The whole number of 32 bits from 0 up; a value of another kind is an error.
  uint32_t AsUInt() const { return m_node.AsUInt(); }
  // True or false; a value of another kind is an error.
  bool AsBool() const { return m_node.AsBool(); }
  TinyJSON::NodeList& AsArray() const { return m_node.AsArray(); }
  TinyJSON::NodeTable& AsTable() const { return m_node.AsTable(); }

  // Whether there is a member of that name.
  bool HasField(std::string_view name) const;
  // The member of that name, or nil.
  JSONObject Item(std::string_view name) const;
  // The member of that name, or nil.
  JSONObject GetField(std::string_view name) const { return Item(name); }
  // The names of all members, in their order.
  std::vector<std::string> keys() const;
  // How many members or elements there are.
  int32_t keys_count() const { return m_node.Count(); }
  // The name of the member at an index from 0.
  std::string keys_at(int32_t index) const;
  // Adds the member or replaces it in its position: AddField("age", 5), AddField("tags", list).
  void AddField(std::string_view name, const JSONObject& value) const;
  // Adds the member or replaces it in its place.
  void SetField(std::string_view name, const JSONObject& value) const { AddField(name, value); }
  // Removes the member of that name, if there is one.
  void RemoveField(std::string_view name) const;
  void AddTotalField(const JSONObject& other) const;    // adds only the members that this object lacks
  void MergeTotalField(const JSONObject& other) const;  // everything; the other's members win
  // Applies an increment in the binary form: members replace, null members remove. False when it cannot be read.
  bool Merge(std::span<const uint8_t> increment);
  // Removes all members or elements.
  void Clear() const { m_node.Clear(); }

  // How many members or elements there are.
  int32_t list_count() const { return m_node.Count(); }
  // The element at an index from 0, or the value of the member at that place. Outside, an array gives a document of
  // type NULL, which is not nil; everything else gives nil.
  JSONObject GetListAt(int32_t index) const;
  // The same as GetListAt.
  JSONObject list_at(int32_t index) const { return GetListAt(index); }
  JSONObject Item(int32_t index) const { return GetListAt(index); }
  // The same as GetListAt.
  JSONObject GetIndex(int32_t index) const { return GetListAt(index); }
  // Appends an element to a list.
  void Add(const JSONObject& value) const;
  void AddField(const JSONObject& value) const { Add(value); }
  void SetField(int32_t index, const JSONObject& value) const;

  // JSON text; the empty text when there is no value or the tree cannot be printed.
  std::string print(bool pretty = false) const;
  // The JSON text, on several lines with `pretty`. Nil when it has the same object or array in two places.
  std::optional<std::string> TryPrint(bool pretty = false) const;
  std::string ToString(bool pretty = false) const { return print(pretty); }

  JSONObject Copy() const;  // a second handle on the same value
  // Whether both hold the same value. A float is never a whole number: 5.0 is not 5.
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
