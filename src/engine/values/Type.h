#pragma once

#include <cstdint>
#include <vector>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

namespace Engine {

class ClassInfo;
class EnumInfo;

// What can be done with a C++ value by those who know its type only from a description: templates, copying, records as
// JSON, scripts. There is one constant Type for each C++ type, made by the compiler (Conversion.h).
struct Type {
  enum class Kind : uint8_t {
    Void,
    Bool,
    Integer,
    Float,
    Text,
    Bytes,
    Enumeration,
    Vector2,
    Vector3,
    Vector4,
    Quaternion,
    Colour,
    Object,  // a reference to a node, component or asset
    Record,  // a described class or struct, by value or shared
    Value,   // any kind
    List,
    Dictionary,
    Table,
    Function,
    ScriptTable,
    Listeners,  // an event: scripts add and remove functions
    Unknown     // C++ only
  };

  Kind kind = Kind::Unknown;
  uint8_t size = 0;  // of numbers, in bytes
  bool isSigned = true;
  bool isPlain = false;                       // the storage is a bare bool, number or std::string, with no wrapper
  bool isShared = false;                      // a record held by pointer: reading gives the same one, not a copy
  bool isArray = false;                       // a list that scripts get as a table of their own
  bool isOwner = false;                       // the storage is a shared_ptr to a record
  bool takesNumber = false;                   // a Flag: a bool for which a number may stand
  const ClassInfo& (*classInfo)() = nullptr;  // of Object and Record
  const EnumInfo& (*enumInfo)() = nullptr;
  const Type* key = nullptr;
  const Type* element = nullptr;
  const Type* const* signature = nullptr;  // of callbacks and events: the types that they name, null-terminated

  // The value as a Value, and back; write throws InvalidCast or RangeError when it does not fit.
  Engine::Value (*read)(const void* place) = nullptr;
  void (*write)(void* place, const Engine::Value& value) = nullptr;
  // Copies from another value of this type directly, without going through a Value.
  void (*copy)(void* place, const void* from) = nullptr;

  // Of List and Dictionary.
  size_t (*count)(const void* place) = nullptr;

  // For List: element addresses are valid until the list changes. Lists of bools have none, only read and write.
  void* (*at)(void* place, size_t index) = nullptr;
  void (*resize)(void* place, size_t count) = nullptr;

  // For Dictionary, in iteration order.
  std::vector<Engine::Value> (*keys)(const void* place) = nullptr;
  void* (*find)(void* place, const Engine::Value& key) = nullptr;  // the value's address, or null
  void* (*add)(void* place, const Engine::Value& key) = nullptr;   // default-constructs the value of a new key
  bool (*remove)(void* place, const Engine::Value& key) = nullptr;

  // Of Listeners.
  void (*addListener)(void* place, const ScriptFunction& function) = nullptr;
  void (*removeListener)(void* place, const ScriptFunction& function) = nullptr;
  std::vector<ScriptFunction> (*scriptListeners)(const void* place) = nullptr;
};

// Defined in Conversion.h.
template <class T>
constexpr const Type& TypeOf();

template <class... Types>
inline constexpr const Type* kTypes[] = {&TypeOf<std::remove_cvref_t<Types>>()..., nullptr};

}  // namespace Engine
