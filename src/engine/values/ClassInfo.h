#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <string_view>
#include <typeindex>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "engine/values/EnumInfo.h"
#include "engine/values/Type.h"

namespace Engine {

class Call;

// A type-erased C++ function, and the thunk that calls functions of its type with the arguments of a Call.
struct BoundFunction {
  void (*caller)(const BoundFunction& operation, void* object, Call& call) = nullptr;
  std::array<void*, 2> function{};  // as wide as a pointer to a method

  BoundFunction() = default;
  template <class Function>
  BoundFunction(Function callee, decltype(caller) caller) : caller(caller) {
    static_assert(sizeof(Function) <= sizeof(function));
    std::memcpy(function.data(), &callee, sizeof(Function));
  }
  template <class Function>
  Function As() const {
    Function callee;
    std::memcpy(&callee, function.data(), sizeof(Function));
    return callee;
  }

  explicit operator bool() const { return caller; }
  void operator()(void* object, Call& call) const { caller(*this, object, call); }
};

// A field or property of a described class. Static ones ignore the object.
struct FieldInfo {
  std::string name;
  const Type* type = nullptr;
  // A property's getter and setter; `write` is empty when it is read-only.
  BoundFunction read, write;
  bool isProperty = false;  // it has no storage, or storage that only templates and copies use
  bool isStatic = false;
  bool isStored = false;  // templates and copies carry it
  bool isReadOnly = false;
  bool isHidden = false;           // from scripts
  bool emptyObjectIsList = false;  // JSON: `{}` reads as an empty list
  int32_t baseOffset = 0;          // from the object to the base class that declares it
  std::ptrdiff_t offset = 0;       // from there to the field
  void* address = nullptr;         // of a static one

  void* PlaceIn(void* object) const { return isStatic ? address : static_cast<char*>(object) + baseOffset + offset; }
  void Read(void* object, Call& call) const { read(static_cast<char*>(object) + baseOffset, call); }
  void Write(void* object, Call& call) const { write(static_cast<char*>(object) + baseOffset, call); }
};

struct ParameterInfo {
  const Type* type;
  bool isOut;  // an out parameter; its argument may be omitted
  bool isOptional;
  bool isFilled;  // the caller's list or table gets its content back
};

// A function's parameter and result types.
struct FunctionSignature {
  std::span<const ParameterInfo> parameters;
  const Type* result;
  bool isRoutine;
};

// One overload of a method; overloads of one name are adjacent, in the order of description.
struct MethodInfo {
  std::string name;
  // Invokes the overload, for C++ and scripts alike. Static methods ignore the object.
  BoundFunction operation;
  std::span<const ParameterInfo> parameters;
  std::vector<Value> defaults;  // of the last parameters
  const Type* result = nullptr;
  bool isStatic = false;
  bool isRoutine = false;
  bool isRaw = false;      // it reads the call itself
  bool isHidden = false;   // from scripts
  bool allowsNil = false;  // for its shared_ptr parameters
  uint8_t inputs = 0;      // the number of parameters that are not out parameters
  uint64_t outs = 0;       // the out parameters, a bit for each
  int32_t baseOffset = 0;

  // Whether the parameter is a shared_ptr that must not be null.
  bool RefusesNil(size_t index) const;
  bool HasSameSignature(const MethodInfo& other) const;  // name and parameters
  void Invoke(void* object, Call& call) const { operation(static_cast<char*>(object) + baseOffset, call); }
};

// What a class is called, what it derives from, which fields are stored and what can be called.
// Made once, at its first use, from the class's own Describe(TypeInfo<Class>&).
class ClassInfo {
 public:
  std::string_view Name() const { return m_name; }          // "CameraMgr"
  std::string_view FullName() const { return m_fullName; }  // "MavoGame.CameraMgr"

  int32_t Number() const { return m_number; }  // a dense index among this run's classes, for lookup tables

  struct Base {
    const ClassInfo* info;
    int32_t offset;  // from the object to this base subobject
  };
  std::span<const Base> Bases() const { return m_bases; }
  bool Is(const ClassInfo& other) const { return this == &other || FindBase(other); }
  // Casts the object to one of its bases, or gives null.
  void* Cast(void* object, const ClassInfo& base) const;

  const FieldInfo* FindField(std::string_view name) const;
  std::span<const MethodInfo> FindMethods(std::string_view name) const;  // all overloads
  std::span<const FieldInfo> Fields() const { return m_fields; }  // those of the bases first, each in declared order
  std::span<const MethodInfo> Methods() const {
    return m_methods;
  }  // by name; a class's own overloads before its bases'
  std::span<const MethodInfo> Constructors() const { return m_constructors; }

  const std::type_info* type = nullptr;

  // An instance made without arguments, or null when the class has no such constructor: an Object (not yet owned), or
  // memory that `destroy` frees.
  void* (*create)() = nullptr;
  void (*destroy)(void* object) = nullptr;
  // For engine objects: the pointer that create gives, as an Object, and back.
  Object* (*asObject)(void* object) = nullptr;
  void* (*fromObject)(Object* object) = nullptr;
  // Component hooks that the class has (Component.h); the frame skips the others.
  uint32_t hooks = 0;
  bool onePerNode = false;   // a node may have only one component of this kind
  bool isDescribed = false;  // it has a description, not just a name
  // Converts an object to a string; null when the description has no such function.
  std::string (*text)(const void* object) = nullptr;

 private:
  friend class ClassBuilder;
  friend class ClassRegistry;

  const Base* FindBase(const ClassInfo& base) const;
  void SortMethods();

  std::string m_name, m_fullName;
  int32_t m_number = 0;
  std::vector<Base> m_bases;
  std::vector<Base> m_allBases;  // those of the bases, too
  std::vector<FieldInfo> m_fields;
  std::vector<MethodInfo> m_methods;
  std::vector<MethodInfo> m_constructors;
};

// All classes that can be found by name. Each folder's module.cpp adds its own; nothing registers itself. The
// classes and enumerations that a member names come with it, and so do the bases.
class ClassRegistry {
 public:
  static ClassRegistry& Instance();

  // A class or an enumeration (TypeInfo.h). Throws ArgumentError when another one has its full name, or when its
  // description lacks a base that is registered.
  template <class T>
  void Add();
  void Add(const ClassInfo& info);
  void Add(const EnumInfo& info);

  // Lets a later folder give more methods to a class that is already described, and to those derived from it. It
  // belongs in a module.cpp: script states that exist by then may not see the methods.
  //
  //   registry.Extend<BehaviourTree>([](TypeInfo<BehaviourTree>& type) { type.Extension<&FindPlot>("FindPlot"); });
  template <class T>
  void Extend(void (*describe)(TypeInfo<T>& type));

  // By full name, else the first one added of that short name; one that was only named by a member comes last.
  const ClassInfo* Find(std::string_view name) const;
  const ClassInfo* Find(const std::type_info& type) const;
  const EnumInfo* FindEnumeration(std::string_view name) const;
  std::span<const ClassInfo* const> Classes() const { return m_classes; }
  std::span<const EnumInfo* const> Enumerations() const { return m_enumerations; }

 private:
  struct AddedMethod {
    const ClassInfo* owner;
    MethodInfo method;
  };

  [[noreturn]] static void ThrowTwoDescriptions(const ClassInfo& info);
  void Insert(const ClassInfo& info);
  void CheckBases(const ClassInfo& info);
  void AddNamedBy(const Type& type);
  void AddNamedBy(const MethodInfo& method);
  void AddMethods(const ClassInfo& owner, std::span<const MethodInfo> methods);
  void Apply(const AddedMethod& added, const ClassInfo& info);

  std::vector<const ClassInfo*> m_classes;
  std::vector<const EnumInfo*> m_enumerations;
  // The keys point into the descriptions, which never move.
  std::unordered_map<std::string_view, const ClassInfo*> m_byFullName, m_byName, m_namedByMembers;
  std::unordered_map<std::type_index, const ClassInfo*> m_byType;
  std::unordered_map<std::string_view, const EnumInfo*> m_enumerationsByName;
  std::unordered_map<std::type_index, const ClassInfo*> m_omittedBases;  // to a class whose description omits it
  std::vector<AddedMethod> m_addedMethods;
  std::vector<std::vector<MethodInfo>> m_replacedMethods;  // kept, because somebody may still point into them
};

}  // namespace Engine
