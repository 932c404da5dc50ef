#pragma once

#include <functional>
#include <string_view>
#include <type_traits>

#include "engine/scene/Hooks.h"
#include "engine/scene/Ref.h"
#include "engine/values/FunctionRunner.h"

namespace Engine {

class Node;

// Puts a ClassInfo together: the part of TypeInfo that needs no templates.
class ClassBuilder {
 public:
  explicit ClassBuilder(std::string_view cppName);  // "MavoGame::CameraMgr"
  void AddBase(const ClassInfo& info, int32_t offset);
  void AddField(FieldInfo field);
  MethodInfo& AddMethod(std::string_view name, const BoundFunction& operation, const FunctionSignature& signature,
                        bool isStatic);
  void AddConstructor(const BoundFunction& operation, const FunctionSignature& signature);
  // Sets defaults for the last parameters of the method or constructor described last.
  void SetDefaults(std::vector<Value> values);
  void AllowNil() { m_last->allowsNil = true; }
  void Rename(std::string_view fullName);
  void HideLast() { *m_isLastHidden = true; }
  FieldInfo& LastField() { return m_info.m_fields.back(); }
  ClassInfo& Info() { return m_info; }
  // Joins the members of the bases and sorts the methods.
  ClassInfo Finish();

 private:
  void JoinBase(const ClassInfo::Base& base);
  void Fill(MethodInfo& method, const BoundFunction& operation, const FunctionSignature& signature, bool isStatic);

  ClassInfo m_info;
  MethodInfo* m_last = nullptr;
  bool* m_isLastHidden = nullptr;
};

template <class T>
constexpr bool IsDescribed();

// Selects one overload: .Method<Pick<int(int)>(&Class::Add)>("Add").
template <class Signature, class Class>
constexpr auto Pick(Signature Class::*method) {
  return method;
}
template <class Signature>
constexpr auto Pick(Signature* function) {
  return function;
}

// Lambdas without captures may stand wherever a function does.
template <auto Function>
constexpr auto Callable() {
  if constexpr (std::is_class_v<decltype(Function)>) {
    return +Function;
  } else {
    return Function;
  }
}

// What a class says of itself, once, in its .cpp file:
//
//   void ItemGrid::Describe(TypeInfo<ItemGrid>& type) {
//     type.Base<Component>()
//         .Field<&ItemGrid::m_columns>("columns")
//         .Method<&ItemGrid::UpdateView>("UpdateView");
//   }
//
// A class that cannot have the member gets a free function Describe(TypeInfo<Class>&) in its namespace, declared beside
// it: where one file sees the function and another doesn't, the program would have two descriptions. The name comes
// from C++: MavoGame::CameraMgr is "MavoGame.CameraMgr".
template <class Class>
class TypeInfo {
 public:
  TypeInfo() : m_builder(CppName<Class>()) {}

  TypeInfo& Named(std::string_view fullName) {
    m_builder.Rename(fullName);
    return *this;
  }

  template <class Parent>
  TypeInfo& Base() {
    // Any non-null address gives the base's offset; it is never dereferenced.
    auto* probe = reinterpret_cast<Class*>(uintptr_t{4096});
    const auto offset = reinterpret_cast<char*>(static_cast<Parent*>(probe)) - reinterpret_cast<char*>(probe);
    m_builder.AddBase(ClassOf<Parent>(), static_cast<int32_t>(offset));
    return *this;
  }

  // A field that templates, copies and JSON carry and scripts reach; a static one (&Const::VERSION) is only reached.
  template <auto Member>
  TypeInfo& Field(std::string_view name) {
    return AddField<Member>(name, std::is_member_object_pointer_v<decltype(Member)>);
  }
  // A field of Class::current, the only instance: scripts reach it as a static one.
  template <auto Member>
  TypeInfo& CurrentField(std::string_view name) {
    return AddStaticField(name, &(Class::current.*Member));
  }
  // A field that is part of the running state: scripts reach it, nothing stores it.
  template <auto Member>
  TypeInfo& State(std::string_view name) {
    return AddField<Member>(name, false);
  }
  // Makes the field described last read-only.
  TypeInfo& ReadOnly() {
    m_builder.LastField().isReadOnly = true;
    return *this;
  }
  // Templates and copies write the member directly, before the object's first hook; everybody else goes through these
  // methods, which may have more to do.
  template <auto Getter, auto Setter>
  TypeInfo& Accessors() {
    FieldInfo& field = m_builder.LastField();
    field.read = BindFunction<Getter>();
    field.write = BindFunction<Setter>();
    field.isProperty = true;
    return *this;
  }
  TypeInfo& EmptyObjectIsList() {
    m_builder.LastField().emptyObjectIsList = true;
    return *this;
  }

  // A value behind two methods, or static functions; without a setter it can only be read.
  template <auto Getter, auto Setter = nullptr>
  TypeInfo& Property(std::string_view name) {
    const auto getter = AsOwn<Class>(Callable<Getter>());
    FieldInfo field;
    field.name = name;
    field.type = FunctionRunner<std::remove_const_t<decltype(getter)>>::signature.result;
    field.read = BindFunction<Getter>();
    if constexpr (!std::is_null_pointer_v<decltype(Setter)>) field.write = BindFunction<Setter>();
    field.isProperty = true;
    field.isReadOnly = !field.write;
    field.isStatic = !std::is_member_function_pointer_v<decltype(Getter)>;
    m_builder.AddField(std::move(field));
    return *this;
  }

  // A method, or a static function of the class. Several of one name are overloads in this order. Those named like
  // Lua's metamethods are operators: "__add" of two values; "__index" of an object and a key that is no member's name.
  // A list, dictionary or record that comes back by reference stays where it is, and scripts change it there; by value
  // or const reference they get a copy. Nil is refused for a T& and for a shared_ptr; it is null for a plain pointer.
  template <auto Function>
  TypeInfo& Method(std::string_view name) {
    const auto function = AsOwn<Class>(Callable<Function>());
    m_builder.AddMethod(name, BindFunction<Function>(),
                        FunctionRunner<std::remove_const_t<decltype(function)>>::signature,
                        !std::is_member_function_pointer_v<decltype(Function)>);
    return *this;
  }
  // For what no signature can express: the function reads its arguments from the Call itself.
  TypeInfo& Raw(std::string_view name, void (*function)(void* object, Call& call), bool isStatic = false) {
    const auto run = [](const BoundFunction& operation, void* object, Call& call) {
      operation.As<void (*)(void*, Call&)>()(object, call);
    };
    m_builder.AddMethod(name, {function, run}, kSignature<Value>, isStatic).isRaw = true;
    return *this;
  }
  // A free function whose first parameter is the object: what scripts see but C++ callers don't need.
  template <auto Function>
  TypeInfo& Extension(std::string_view name) {
    using Run = ExtensionRunner<decltype(Callable<Function>())>;
    m_builder.AddMethod(name, {Callable<Function>(), &Run::Run}, Run::signature, false);
    return *this;
  }

  // The same for a value behind one or two free functions.
  template <auto Getter, auto Setter = nullptr>
  TypeInfo& ExtensionProperty(std::string_view name) {
    using Read = ExtensionRunner<decltype(Callable<Getter>())>;
    FieldInfo field;
    field.name = name;
    field.type = Read::signature.result;
    field.read = {Callable<Getter>(), &Read::Run};
    if constexpr (!std::is_null_pointer_v<decltype(Setter)>) {
      field.write = {Callable<Setter>(), &ExtensionRunner<decltype(Callable<Setter>())>::Run};
    }
    field.isProperty = true;
    field.isReadOnly = !field.write;
    m_builder.AddField(std::move(field));
    return *this;
  }

  // The field or method named last is for templates, messages and calls by name alone: scripts don't see it. A record
  // describes its private callbacks as hidden state, so that the scripts' collector can free a cycle through them.
  TypeInfo& Hidden() {
    m_builder.HideLast();
    return *this;
  }

  // Default values for the last parameters of the method or constructor described last.
  template <class... Values>
  TypeInfo& Defaults(Values&&... values) {
    m_builder.SetDefaults({Value(std::forward<Values>(values))...});
    return *this;
  }
  // The shared_ptr parameters of the method or constructor named last take nil, as those with a default always do.
  TypeInfo& AllowsNil() {
    m_builder.AllowNil();
    return *this;
  }
  // Converts an object to a string, for logs and the scripts' tostring.
  template <auto Method>
  TypeInfo& Text() {
    m_builder.Info().text = [](const void* object) -> std::string {
      return std::string(std::invoke(Method, *static_cast<const Class*>(object)));
    };
    return *this;
  }

  template <class... Parameters>
  TypeInfo& Constructor() {
    return Maker<&Make<Parameters...>>();
  }
  // A factory function, used as a constructor.
  template <auto Function>
  TypeInfo& Maker() {
    m_builder.AddConstructor(BindFunction<Function>(), FunctionRunner<decltype(Callable<Function>())>::signature);
    return *this;
  }

  // A node may have only one component of this kind.
  TypeInfo& OnePerNode() {
    m_builder.Info().onePerNode = true;
    return *this;
  }

  ClassInfo Finish() {
    ClassInfo& info = m_builder.Info();
    info.isDescribed = IsDescribed<Class>();
    info.type = &typeid(Class);
    if constexpr (std::is_default_constructible_v<Class> && !std::is_abstract_v<Class>) {
      if constexpr (std::is_base_of_v<Object, Class>) {
        info.create = []() -> void* { return New<Class>(); };
      } else if constexpr (std::is_destructible_v<Class>) {
        info.create = []() -> void* { return new Class(); };
        info.destroy = [](void* object) { delete static_cast<Class*>(object); };
      }
    }
    if constexpr (std::is_base_of_v<Object, Class>) {
      info.asObject = [](void* object) -> Object* { return static_cast<Class*>(object); };
      info.fromObject = [](Object* object) -> void* { return static_cast<Class*>(object); };
      info.hooks = HooksOf<Class>();
      using Parent = std::conditional_t<std::is_base_of_v<Component, Class>, Component, Object>;
      if constexpr (!std::is_same_v<Class, Parent>) {
        if (!info.Is(ClassOf<Parent>())) Base<Parent>();
      }
    }
    return m_builder.Finish();
  }

 private:
  friend class ClassRegistry;

  template <class... Parameters>
  static std::shared_ptr<Class> Make(Parameters... parameters) {
    return std::make_shared<Class>(std::forward<Parameters>(parameters)...);
  }

  template <auto Function>
  static BoundFunction BindFunction() {
    const auto function = AsOwn<Class>(Callable<Function>());
    return {function, &FunctionRunner<std::remove_const_t<decltype(function)>>::Run};
  }

  template <auto Member>
  TypeInfo& AddField(std::string_view name, bool isStored) {
    if constexpr (std::is_member_object_pointer_v<decltype(Member)>) {
      FieldInfo field;
      field.name = name;
      field.isStored = isStored;
      using Value = std::remove_reference_t<decltype(std::declval<Class&>().*Member)>;
      static_assert(!kIsOptional<Value> || Conversion<std::remove_const_t<Value>>::kind != Type::Kind::Record,
                    "a record that may be missing stands behind a shared_ptr");
      static_assert(!kHoldsObjectPointers<std::remove_const_t<Value>>,
                    "a described field holds objects as Ref<T>, not T*");
      Value Class::*const own = Member;
      static_assert(sizeof(own) == sizeof(field.offset));  // which is what it is made of
      std::memcpy(&field.offset, &own, sizeof(own));
      field.type = &TypeOf<std::remove_const_t<Value>>();
      field.isReadOnly = std::is_const_v<Value>;
      m_builder.AddField(std::move(field));
      return *this;
    } else {
      return AddStaticField(name, Member);
    }
  }

  template <class Value>
  TypeInfo& AddStaticField(std::string_view name, Value* address) {
    static_assert(!kHoldsObjectPointers<std::remove_const_t<Value>>,
                  "a described field holds objects as Ref<T>, not T*");
    FieldInfo field;
    field.name = name;
    field.type = &TypeOf<std::remove_const_t<Value>>();
    field.address = const_cast<std::remove_const_t<Value>*>(address);
    field.isStatic = true;
    field.isReadOnly = std::is_const_v<Value>;
    m_builder.AddField(std::move(field));
    return *this;
  }

  ClassBuilder m_builder;
};

// Descriptions of classes whose headers are to stay light.
void Describe(TypeInfo<Object>& type);
void Describe(TypeInfo<Component>& type);
void Describe(TypeInfo<Node>& type);
void Describe(TypeInfo<class Scene>& type);
void Describe(TypeInfo<EnumMember>& type);
void Describe(TypeInfo<ClassInfo>& type);
void Describe(TypeInfo<Vector2>& type);
void Describe(TypeInfo<Vector3>& type);
void Describe(TypeInfo<Vector4>& type);
void Describe(TypeInfo<Quaternion>& type);
void Describe(TypeInfo<Colour>& type);
void Describe(TypeInfo<Colour32>& type);
void Describe(TypeInfo<Rectangle>& type);
void Describe(TypeInfo<Bounds>& type);
void Describe(TypeInfo<Matrix4>& type);
void Describe(TypeInfo<Ray>& type);
void Describe(TypeInfo<Plane>& type);
void Describe(TypeInfo<class Random>& type);

template <class T>
constexpr bool IsDescribed() {
  return requires(TypeInfo<T> & type) {
    T::Describe(type);
  }
  || requires(TypeInfo<T> & type) {
    Describe(type);
  };
}

// Not inlined, so that the object file of the class's folder has it for all who only know the declaration.
template <class T>
[[gnu::noinline]] const ClassInfo& ClassOf() {
  static ClassInfo info = [] {  // not const: ClassRegistry::Extend adds to it
    TypeInfo<T> type;
    if constexpr (requires { T::Describe(type); }) {
      T::Describe(type);
    } else if constexpr (requires { Describe(type); }) {
      Describe(type);
    }
    return type.Finish();
  }();
  return info;
}

template <class T>
void ClassRegistry::Add() {
  if constexpr (std::is_enum_v<T>) {
    Add(EnumOf<T>());
  } else {
    static_assert(IsDescribed<T>(), "the class doesn't say what it is");
    Add(ClassOf<T>());
    if (!ClassOf<T>().isDescribed) ThrowTwoDescriptions(ClassOf<T>());
  }
}

template <class T>
void ClassRegistry::Extend(void (*describe)(TypeInfo<T>& type)) {
  TypeInfo<T> type;
  describe(type);
  AddMethods(ClassOf<T>(), type.m_builder.Info().Methods());
}

}  // namespace Engine
