#pragma once

#include <cstdint>
#include <vector>

#include "engine/values/Value.h"

namespace Engine {

class ClassInfo;
class EnumInfo;
template <class Class>
class TypeInfo;
template <class E>
class EnumDescription;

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
  bool isPlain = false;                       // the place holds a bool, number or std::string itself, nothing around it
  bool isShared = false;                      // a record held by pointer: reading gives the same one, not a copy
  bool isArray = false;                       // a list that scripts get as a table of their own
  bool isOwner = false;                       // the place holds a shared_ptr to a record
  bool takesNumber = false;                   // a Flag: a bool for which a number may stand
  const ClassInfo& (*classInfo)() = nullptr;  // of Object and Record
  const EnumInfo& (*enumInfo)() = nullptr;
  const Type* key = nullptr;
  const Type* element = nullptr;
  const Type* const* signature = nullptr;  // of callbacks and events: the types that they name, ended by null

  // The value as a Value, and back; write throws InvalidCast or RangeError when it does not fit.
  Engine::Value (*read)(const void* place) = nullptr;
  void (*write)(void* place, const Engine::Value& value) = nullptr;
  // Takes what another place of this type holds, without the way through a Value.
  void (*copy)(void* place, const void* from) = nullptr;

  // Of List and Dictionary.
  size_t (*count)(const void* place) = nullptr;

  // Of List: places are valid until the list changes. Lists of bools have no places, only read and write.
  void* (*at)(void* place, size_t index) = nullptr;
  void (*resize)(void* place, size_t count) = nullptr;

  // Of Dictionary, in the order of its places.
  std::vector<Engine::Value> (*keys)(const void* place) = nullptr;
  void* (*find)(void* place, const Engine::Value& key) = nullptr;  // the value's place, or null
  void* (*add)(void* place, const Engine::Value& key) = nullptr;   // made afresh when there is none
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
