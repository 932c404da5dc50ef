#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/values/ScriptReference.h"
#include "engine/values/Vectors.h"

namespace Engine {

using Bytes = std::vector<uint8_t>;

class Value;
class ClassInfo;
template <class K, class V>
class Dictionary;

// Values under names, shared by reference: the holder of a copy of the Table sees later changes.
// A key with a null value is present. Table(nullptr) is "no table"; Table() is a new, empty one.
class Table {
 public:
  using Entries = Dictionary<std::string, Value>;

  Table();
  Table(std::nullptr_t) {}
  Table(std::initializer_list<std::pair<std::string_view, Value>> entries);

  explicit operator bool() const { return m_entries != nullptr; }
  bool operator==(const Table&) const = default;  // the same table, not the same content

  // A missing key reads as null; "no table" reads as an empty one and refuses writes with NullReference.
  const Value& Get(std::string_view key) const;
  const Value* Find(std::string_view key) const;
  bool Contains(std::string_view key) const { return Find(key) != nullptr; }
  void Set(std::string_view key, Value value) const;
  bool Remove(std::string_view key) const;
  int32_t Count() const;
  Table Copy() const;  // a shallow copy

  // For iteration; include Dictionary.h.
  Entries& Items() const;
  const std::shared_ptr<Entries>& Storage() const { return m_entries; }

 private:
  std::shared_ptr<Entries> m_entries;
};

// A sequence of values, shared by reference like a Table.
class List {
 public:
  List();
  List(std::nullptr_t) {}
  List(std::initializer_list<Value> items);
  explicit List(std::vector<Value> items);
  explicit operator bool() const { return m_items != nullptr; }
  bool operator==(const List&) const = default;
  std::vector<Value>& Items() const;
  const std::shared_ptr<std::vector<Value>>& Storage() const { return m_items; }

 private:
  std::shared_ptr<std::vector<Value>> m_items;
};

// An instance of a described class that is no engine object: a request, a JSON document, a fixed-point vector.
struct Record {
  const ClassInfo* type = nullptr;
  std::shared_ptr<void> object;
  bool operator==(const Record& other) const { return object == other.object; }
};

// A value whose kind is known only at run time: for the bus, the scripts and calls by name. Inside a subsystem prefer
// a struct. The kinds stay apart: Is<int32_t>() is false for a double that happens to be whole, while the As... readers
// take every number kind that holds the value without loss.
class Value {
 public:
  enum class Kind : uint8_t {  // in the order of the variant below
    Null,
    Bool,
    Int32,
    Int64,
    Float,
    Double,
    Text,
    Bytes,
    Vector2,
    Vector3,
    Vector4,
    Quaternion,
    Colour,
    Object,
    Record,
    List,
    Table,
    ScriptFunction,
    ScriptTable
  };

  Value() noexcept;
  Value(std::nullptr_t) noexcept;
  template <std::same_as<bool> Bool>  // no pointer may become a bool
  Value(Bool value) : Value(FromBool{}, value) {}
  template <std::integral Integer>
  requires(!std::same_as<Integer, bool>) Value(Integer value)
      : Value(std::conditional_t<(sizeof(Integer) < 4 || std::same_as<Integer, int32_t>), FromInt32, FromInt64>{},
              static_cast<int64_t>(value)) {}
  Value(float value);
  Value(double value);
  Value(const char* text) : Value(std::string(text)) {}
  Value(std::string_view text) : Value(std::string(text)) {}
  Value(std::string text);
  Value(Bytes bytes);
  Value(Vector2 value);
  Value(Vector3 value);
  Value(Vector4 value);
  Value(Quaternion value);
  Value(Colour value);
  Value(Ref<Object> object);
  template <std::derived_from<Object> T>
  Value(T* object) : Value(Ref<Object>(object)) {}
  template <std::derived_from<Object> T>
  Value(const Ref<T>& object) : Value(Ref<Object>(object.Get())) {}
  Value(Record record);
  Value(List list);
  Value(Table table);
  Value(ScriptFunction function);
  Value(ScriptTable table);

  Value(const Value& other);
  Value(Value&& other) noexcept;
  Value& operator=(const Value& other);
  Value& operator=(Value&& other) noexcept;
  ~Value();

  Kind GetKind() const { return static_cast<Kind>(m_value.index()); }
  const char* KindName() const;                            // from one table of names
  bool IsNull() const { return GetKind() == Kind::Null; }  // an object that was destroyed is not null, it reads as none

  // Exact kinds. Texts and bytes are asked for as std::string and Bytes.
  template <class T>
  bool Is() const {
    return Find<T>() != nullptr;
  }
  // The value, or null when it is of another kind.
  template <class T>
  const T* Find() const {
    if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, Engine::Bytes> ||
                  std::is_same_v<T, Engine::Record>) {
      const auto* shared = std::get_if<std::shared_ptr<const T>>(&m_value);
      return shared ? shared->get() : nullptr;
    } else {
      return std::get_if<T>(&m_value);
    }
  }
  // The value; throws InvalidCast when it is of another kind.
  template <class T>
  const T& Get() const {
    if (const T* value = Find<T>()) return *value;
    ThrowInvalidCast();
  }

  // A fraction is rounded to the nearest float, as scripts know only doubles; an integer must be held exactly.
  std::optional<bool> AsBool() const;  // bools alone
  std::optional<int32_t> AsInt32() const;
  std::optional<int64_t> AsInt64() const;
  std::optional<float> AsFloat() const;
  std::optional<double> AsDouble() const;
  Object* AsObject() const;  // null for every other kind and for a destroyed object

  // "True" and "False", numbers in their default text, an object's name and type; a missing value is the empty text.
  std::string Text() const;

  // Same kind and same value; shared things are equal when they are the same thing.
  bool operator==(const Value& other) const;

 private:
  struct FromBool {};
  struct FromInt32 {};
  struct FromInt64 {};
  Value(FromBool, bool value);
  Value(FromInt32, int64_t value);
  Value(FromInt64, int64_t value);
  [[noreturn]] void ThrowInvalidCast() const;

  std::variant<std::monostate, bool, int32_t, int64_t, float, double, std::shared_ptr<const std::string>,
               std::shared_ptr<const Engine::Bytes>, Engine::Vector2, Engine::Vector3, Engine::Vector4,
               Engine::Quaternion, Engine::Colour, Ref<Engine::Object>, std::shared_ptr<const Engine::Record>,
               Engine::List, Engine::Table, Engine::ScriptFunction, Engine::ScriptTable>
      m_value;
};

}  // namespace Engine
