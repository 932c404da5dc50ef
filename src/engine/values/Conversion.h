#pragma once

#include <concepts>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/values/Dictionary.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Type.h"

// How each C++ type becomes a Value and comes back, and the constant Type made of that.
// Only files that describe classes or call by name need this header.
namespace Engine {

// These throw InvalidCast: "Vector3 expected, got Text abc".
[[noreturn]] void ThrowMisfit(const Value& value, const char* wanted);
[[noreturn]] void ThrowMisfit(const Value& value, const ClassInfo& wanted);
[[noreturn]] void ThrowMisfit(const Value& value, Type::Kind wanted);
// The name of a kind in messages and listings.
const char* KindName(Type::Kind kind);
// Takes a whole float, a text that is a number and a member of an enumeration.
int64_t IntegerFrom(const Value& value, int64_t least, int64_t most);
double DoubleFrom(const Value& value);
std::string TextFrom(const Value& value);                       // converts numbers too; empty for null
void* RecordFrom(const Value& value, const ClassInfo& info);    // the object in place, or null
Object* ObjectFrom(const Value& value, const ClassInfo& info);  // null for null; throws for another class
// An object that C++ knows by a base goes to scripts as its dynamic type, when that class is registered: `real` is its
// type and `whole` the address of the complete object.
Record RealRecord(const ClassInfo& known, const std::shared_ptr<void>& object, const std::type_info& real, void* whole);
template <class T>
Record RecordOf(const std::shared_ptr<T>& object) {
  using Plain = std::remove_const_t<T>;
  const auto plain = std::const_pointer_cast<Plain>(object);
  if constexpr (std::is_polymorphic_v<T>) {
    return RealRecord(ClassOf<Plain>(), plain, typeid(*plain), dynamic_cast<void*>(plain.get()));
  } else {
    return {&ClassOf<Plain>(), plain};
  }
}
Value MemberValue(const EnumMember& member);
const EnumMember* MemberFrom(const Value& value);  // or null

// The value, which must be of exactly this kind.
template <class T>
const T& ValueAs(const Value& value, Type::Kind kind) {
  if (const T* found = value.Find<T>()) return *found;
  ThrowMisfit(value, kind);
}

// A class that derives from enable_shared_from_this.
template <class T>
concept KnowsItsOwner = requires(T& record) {
  record.weak_from_this();
};

// A vector that scripts get as a table of their own, counted from 1; a plain one goes to them as a list object.
template <class T>
struct Array : std::vector<T> {
  using std::vector<T>::vector;
  Array(std::vector<T> items) : std::vector<T>(std::move(items)) {}
};

struct PlainRecord {};

// The primary template: a described class or struct by value. A copy goes out, a copy comes in.
template <class T>
struct Conversion : PlainRecord {
  static constexpr Type::Kind kind = Type::Kind::Record;
  static Value To(const T& value) { return Record{&ClassOf<T>(), std::make_shared<T>(value)}; }
  static T From(const Value& value) {
    if (void* record = RecordFrom(value, ClassOf<T>())) return *static_cast<T*>(record);
    ThrowMisfit(value, ClassOf<T>());
  }
  static constexpr void Fill(Type& type) { type.classInfo = &ClassOf<T>; }
};

// A handle class: it refers to something shared, or to nothing, which reads as null. It declares `static constexpr bool
// isHandle = true;`, can be constructed from nullptr, and then converts to false.
template <class T>
requires(T::isHandle) struct Conversion<T> {
  static constexpr Type::Kind kind = Type::Kind::Record;
  static Value To(const T& value) { return value ? Value(Record{&ClassOf<T>(), std::make_shared<T>(value)}) : Value(); }
  static T From(const Value& value) {
    if (value.IsNull()) return nullptr;
    if (void* record = RecordFrom(value, ClassOf<T>())) return *static_cast<T*>(record);
    ThrowMisfit(value, ClassOf<T>());
  }
  static constexpr void Fill(Type& type) {
    type.classInfo = &ClassOf<T>;
    type.isShared = true;
  }
};

// Kinds that Value holds as they are.
template <class T, Type::Kind Kind>
struct PlainConversion {
  static constexpr Type::Kind kind = Kind;
  static Value To(const T& value) { return value; }
  static T From(const Value& value) {
    if (const T* plain = value.Find<T>()) return *plain;
    if constexpr (std::is_constructible_v<T, std::nullptr_t>) {
      if (value.IsNull()) return T(nullptr);
    }
    ThrowMisfit(value, Kind);
  }
};
// Vector2 and Vector3 convert to each other: z is 0, or dropped.
template <>
struct Conversion<Vector3> : PlainConversion<Vector3, Type::Kind::Vector3> {
  static Vector3 From(const Value& value) {
    const Vector2* flat = value.Find<Vector2>();
    return flat ? Vector3(*flat) : PlainConversion::From(value);
  }
};
template <>
struct Conversion<Vector2> : PlainConversion<Vector2, Type::Kind::Vector2> {
  static Vector2 From(const Value& value) {
    const Vector3* deep = value.Find<Vector3>();
    return deep ? Vector2(*deep) : PlainConversion::From(value);
  }
};
template <>
struct Conversion<Vector4> : PlainConversion<Vector4, Type::Kind::Vector4> {};
template <>
struct Conversion<Quaternion> : PlainConversion<Quaternion, Type::Kind::Quaternion> {};
template <>
struct Conversion<Colour> : PlainConversion<Colour, Type::Kind::Colour> {};
template <>
struct Conversion<Bytes> : PlainConversion<Bytes, Type::Kind::Bytes> {
  // Strings are accepted as bytes, as in Lua.
  static Bytes From(const Value& value) {
    if (const std::string* text = value.Find<std::string>()) return {text->begin(), text->end()};
    return PlainConversion::From(value);
  }
};
template <>
struct Conversion<List> : PlainConversion<List, Type::Kind::List> {};
template <>
struct Conversion<Table> : PlainConversion<Table, Type::Kind::Table> {};

template <class T, Type::Kind Kind>
struct ScriptConversion {
  static constexpr Type::Kind kind = Kind;
  static Value To(const T& value) { return value.IsEmpty() ? Value() : Value(value); }
  static T From(const Value& value) {
    if (value.IsNull()) return T();
    return ValueAs<T>(value, Kind);
  }
};
template <>
struct Conversion<ScriptFunction> : ScriptConversion<ScriptFunction, Type::Kind::Function> {};
template <>
struct Conversion<ScriptTable> : ScriptConversion<ScriptTable, Type::Kind::ScriptTable> {};

template <>
struct Conversion<Value> {
  static constexpr Type::Kind kind = Type::Kind::Value;
  static Value To(const Value& value) { return value; }
  static Value From(const Value& value) { return value; }
};

template <>
struct Conversion<void> {
  static constexpr Type::Kind kind = Type::Kind::Void;
};

template <>
struct Conversion<bool> {
  static constexpr Type::Kind kind = Type::Kind::Bool;
  static Value To(bool value) { return value; }
  static bool From(const Value& value) { return ValueAs<bool>(value, kind); }
};

template <std::integral T>
struct Conversion<T> {
  static constexpr Type::Kind kind = Type::Kind::Integer;
  // Unsigned 64-bit numbers travel as the same bits.
  static constexpr bool isWide = std::is_unsigned_v<T> && sizeof(T) == 8;
  static constexpr int64_t least = isWide ? INT64_MIN : static_cast<int64_t>(std::numeric_limits<T>::min());
  static constexpr int64_t most = isWide ? INT64_MAX : static_cast<int64_t>(std::numeric_limits<T>::max());
  static Value To(T value) { return value; }
  static T From(const Value& value) { return static_cast<T>(IntegerFrom(value, least, most)); }
  static constexpr void Fill(Type& type) { type.isSigned = std::is_signed_v<T>; }
};

template <std::floating_point T>
struct Conversion<T> {
  static constexpr Type::Kind kind = Type::Kind::Float;
  static Value To(T value) { return value; }
  static T From(const Value& value) { return static_cast<T>(DoubleFrom(value)); }
};

template <class T>
requires std::is_enum_v<T>
struct Conversion<T> {
  static constexpr Type::Kind kind = Type::Kind::Enumeration;
  static Value To(T value) { return MemberValue(EnumOf<T>().At(static_cast<int64_t>(value))); }
  static T From(const Value& value) { return static_cast<T>(IntegerFrom(value, INT32_MIN, UINT32_MAX)); }
  static constexpr void Fill(Type& type) { type.enumInfo = &EnumOf<T>; }
};

template <>
struct Conversion<std::string> {
  static constexpr Type::Kind kind = Type::Kind::Text;
  static Value To(const std::string& value) { return value; }
  static std::string From(const Value& value) { return TextFrom(value); }
};
template <>
struct Conversion<std::string_view> {
  static constexpr Type::Kind kind = Type::Kind::Text;
  static Value To(std::string_view value) { return value; }
};
template <>
struct Conversion<const char*> {
  static constexpr Type::Kind kind = Type::Kind::Text;
  static Value To(const char* value) { return value ? Value(value) : Value(); }
};

// Pointers: engine objects by reference. A record that knows its shared_ptr is shared with the receiver; any other one
// stays where its owner keeps it, and so must outlive the scripts (singletons, rows of tables).
template <class T>
struct Conversion<T*> {
  static constexpr bool isObject = std::derived_from<T, Object>;
  using Pointer = T*;
  static const ClassInfo& Class() { return ClassOf<std::remove_const_t<T>>(); }
  static constexpr Type::Kind kind = isObject ? Type::Kind::Object : Type::Kind::Record;
  static Value To(T* value) {
    if (!value) return {};
    if constexpr (isObject) {
      return const_cast<std::remove_const_t<T>*>(value);
    } else if constexpr (KnowsItsOwner<T>) {
      return RecordOf(std::shared_ptr<T>(value->weak_from_this().lock(), value));
    } else {
      return RecordOf(std::shared_ptr<T>(std::shared_ptr<void>(), value));
    }
  }
  static T* From(const Value& value) {
    if constexpr (isObject) {
      return static_cast<T*>(ObjectFrom(value, Class()));
    } else {
      if (value.IsNull()) return nullptr;
      if (void* record = RecordFrom(value, Class())) return static_cast<T*>(record);
      ThrowMisfit(value, Class());
    }
  }
  static constexpr void Fill(Type& type) {
    type.classInfo = &Class;
    type.isShared = true;
  }
};
template <class T>
struct Conversion<Ref<T>> : Conversion<T*> {
  static Value To(const Ref<T>& value) { return Conversion<T*>::To(value.Get()); }
  static Ref<T> From(const Value& value) { return Conversion<T*>::From(value); }
};

template <class T>
struct Conversion<std::shared_ptr<T>> {
  static constexpr Type::Kind kind = Type::Kind::Record;
  static Value To(const std::shared_ptr<T>& value) { return value ? Value(RecordOf(value)) : Value(); }
  static std::shared_ptr<T> From(const Value& value) {
    if (value.IsNull()) return nullptr;
    const ClassInfo& info = ClassOf<std::remove_const_t<T>>();
    void* record = RecordFrom(value, info);
    if (!record) ThrowMisfit(value, info);
    return {value.Get<Record>().object, static_cast<T*>(record)};
  }
  static constexpr void Fill(Type& type) {
    type.classInfo = &ClassOf<std::remove_const_t<T>>;
    type.isOwner = true;
    type.isShared = true;
  }
};

template <class T>
struct Conversion<std::optional<T>> : Conversion<T> {
  static Value To(const std::optional<T>& value) { return value ? Conversion<T>::To(*value) : Value(); }
  static std::optional<T> From(const Value& value) {
    if (value.IsNull()) return std::nullopt;
    return Conversion<T>::From(value);
  }
  // The elements of an optional list cannot be accessed in place; it is read and written as a whole.
  static constexpr void Fill(Type& type) {
    Type plain;
    if constexpr (requires { Conversion<T>::Fill(plain); }) Conversion<T>::Fill(plain);
    type.isSigned = plain.isSigned;
    type.isShared = plain.isShared;
    type.isArray = plain.isArray;
    type.takesNumber = plain.takesNumber;
    type.signature = plain.signature;
    type.classInfo = plain.classInfo;
    type.enumInfo = plain.enumInfo;
    type.key = plain.key;
    type.element = plain.element;
  }
};
template <class T>
constexpr bool kIsOptional = false;
template <class T>
constexpr bool kIsOptional<std::optional<T>> = true;
template <class T>
constexpr bool kIsSharedPointer = false;
template <class T>
constexpr bool kIsSharedPointer<std::shared_ptr<T>> = true;

// Lists, except vectors of bytes, which have a kind of their own.
template <class T>
requires(!std::same_as<T, uint8_t>) struct Conversion<std::vector<T>> {
  using Items = std::vector<T>;
  static constexpr Type::Kind kind = Type::Kind::List;
  static Value To(const Items& items) {
    std::vector<Value> values;
    values.reserve(items.size());
    for (const auto& item : items) values.push_back(Conversion<T>::To(item));
    return List(std::move(values));
  }
  static Items From(const Value& value) {
    Items items;
    if (value.IsNull()) return items;
    for (const Value& item : ValueAs<List>(value, kind).Items()) items.push_back(Conversion<T>::From(item));
    return items;
  }
  static constexpr void Fill(Type& type) {
    type.element = &TypeOf<T>();
    type.count = [](const void* place) { return static_cast<const Items*>(place)->size(); };
    type.resize = [](void* place, size_t count) { static_cast<Items*>(place)->resize(count); };
    if constexpr (!std::same_as<T, bool>) {
      type.at = [](void* place, size_t index) -> void* { return &(*static_cast<Items*>(place))[index]; };
    }
  }
};
template <class T>
struct Conversion<Array<T>> : Conversion<std::vector<T>> {
  static Array<T> From(const Value& value) { return {Conversion<std::vector<T>>::From(value)}; }
  static constexpr void Fill(Type& type) {
    Conversion<std::vector<T>>::Fill(type);
    type.isArray = true;
  }
};

template <class K, class V>
struct Conversion<Dictionary<K, V>> {
  using Entries = Dictionary<K, V>;
  static constexpr Type::Kind kind = Type::Kind::Dictionary;
  static Value To(const Entries& entries) {
    Table table;
    for (const auto& [key, value] : entries) table.Set(Conversion<K>::To(key).Text(), Conversion<V>::To(value));
    return table;
  }
  static Entries From(const Value& value) {
    Entries entries;
    if (value.IsNull()) return entries;
    for (const auto& [key, item] : ValueAs<Table>(value, kind).Items()) {
      entries.Set(Conversion<K>::From(key), Conversion<V>::From(item));
    }
    return entries;
  }
  static constexpr void Fill(Type& type) {
    type.key = &TypeOf<K>();
    type.element = &TypeOf<V>();
    type.count = [](const void* place) -> size_t { return static_cast<const Entries*>(place)->Count(); };
    type.keys = [](const void* place) {
      std::vector<Value> keys;
      for (const auto& entry : *static_cast<const Entries*>(place)) keys.push_back(Conversion<K>::To(entry.key));
      return keys;
    };
    type.find = [](void* place, const Value& key) -> void* {
      return static_cast<Entries*>(place)->Find(Conversion<K>::From(key));
    };
    type.add = [](void* place, const Value& key) -> void* {
      return &(*static_cast<Entries*>(place))[Conversion<K>::From(key)];
    };
    type.remove = [](void* place, const Value& key) {
      return static_cast<Entries*>(place)->Remove(Conversion<K>::From(key));
    };
  }
};

// A described class or struct that is held by value, not behind a pointer.
template <class T>
constexpr bool kIsRecord = std::is_class_v<T>&& std::is_base_of_v<PlainRecord, Conversion<T>> && !kIsOptional<T>;

template <class T>
constexpr Type MakeType() {
  using Rules = Conversion<T>;
  Type type;
  type.kind = Rules::kind;
  if constexpr (!std::is_void_v<T>) {
    type.size = sizeof(T) < 256 ? sizeof(T) : 0;
    type.isPlain = std::is_arithmetic_v<T> || std::is_same_v<T, std::string>;
    // What can be neither copied nor pointed to stays with its owner.
    constexpr bool canCopy = std::is_copy_constructible_v<T> && std::is_copy_assignable_v<T>;
    if constexpr (canCopy) {
      type.read = [](const void* place) -> Value { return Rules::To(*static_cast<const T*>(place)); };
      type.copy = [](void* place, const void* from) { *static_cast<T*>(place) = *static_cast<const T*>(from); };
    }
    if constexpr (canCopy && requires(const Value& value) { Rules::From(value); }) {
      type.write = [](void* place, const Value& value) { *static_cast<T*>(place) = Rules::From(value); };
    }
    if constexpr (requires { Rules::Fill(type); }) Rules::Fill(type);
  }
  return type;
}

template <class T>
inline constexpr Type kType = MakeType<T>();

template <class T>
constexpr const Type& TypeOf() {
  return kType<T>;
}

// Plain values as they are, all others as a Value.
template <class T>
decltype(auto) ForScript(const T& argument) {
  if constexpr (std::is_arithmetic_v<T>) {
    return argument;
  } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
    return std::string_view(argument);
  } else if constexpr (std::is_base_of_v<Object, T>) {
    return Conversion<const T*>::To(&argument);
  } else {
    return Conversion<T>::To(argument);
  }
}

template <class Result, class... Args>
Result ScriptFunction::Invoke(const Args&... arguments) const {
  const auto invoke = [&](const auto&... sent) {
    const ScriptArgument all[] = {ScriptArgument(sent)..., ScriptArgument(0)};
    const std::span<const ScriptArgument> given(all, sizeof...(Args));
    if constexpr (std::is_floating_point_v<Result>) {
      return static_cast<Result>(InvokeForNumber(given));
    } else {
      return InvokeForValue(given);
    }
  };
  if constexpr (std::is_void_v<Result> || std::is_floating_point_v<Result>) {
    return static_cast<Result>(invoke(ForScript(arguments)...));
  } else {
    const Value result = invoke(ForScript(arguments)...);
    return result.IsNull() ? Result() : Conversion<Result>::From(result);
  }
}

}  // namespace Engine
