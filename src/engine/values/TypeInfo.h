#pragma once

#include <functional>
#include <optional>
#include <string_view>
#include <type_traits>

#include "engine/scene/Component.h"
#include "engine/values/Call.h"
#include "engine/values/ClassInfo.h"

namespace Engine {

class Routine;

// Puts a ClassInfo together: the part of TypeInfo that needs no templates.
class ClassBuilder {
 public:
  explicit ClassBuilder(std::string_view cppName);  // "MavoGame::CameraMgr"
  void AddBase(const ClassInfo& info, int32_t offset);
  void AddField(FieldInfo field) { m_info.m_fields.push_back(std::move(field)); }
  void AddMethod(MethodInfo method) { m_last = &Add(m_info.m_methods, std::move(method)); }
  void AddConstructor(MethodInfo constructor) { m_last = &Add(m_info.m_constructors, std::move(constructor)); }
  // The last parameters of the method or constructor named last.
  void SetDefaults(std::vector<Value> values);
  void Rename(std::string_view fullName);
  FieldInfo& LastField() { return m_info.m_fields.back(); }
  ClassInfo& Info() { return m_info; }
  // Joins the members of the bases and sorts the methods.
  ClassInfo Finish();

 private:
  static MethodInfo& Add(std::vector<MethodInfo>& list, MethodInfo method);
  void JoinBase(const ClassInfo::Base& base);

  ClassInfo m_info;
  MethodInfo* m_last = nullptr;
};

template <class T>
constexpr bool IsDescribed();

template <class T>
constexpr bool kIsOptional = false;
template <class T>
constexpr bool kIsOptional<std::optional<T>> = true;

template <class Parameter>
constexpr ParameterInfo DescribeParameter() {
  using Plain = std::remove_cvref_t<Parameter>;
  return {&TypeOf<Plain>(), Argument<Parameter>::isOut, kIsOptional<Plain>};
}
template <class... Parameters>
inline constexpr ParameterInfo kParameters[sizeof...(Parameters) + 1] = {DescribeParameter<Parameters>()..., {}};

// One form of an overloaded method: .Method<Pick<int(int)>(&Class::Add)>("Add").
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
    // Any address but 0 tells where the base lies; nothing is read.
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
  // A field that is part of the running state: scripts reach it, nothing stores it.
  template <auto Member>
  TypeInfo& State(std::string_view name) {
    return AddField<Member>(name, false);
  }
  // Of the field named last.
  TypeInfo& ReadOnly() {
    m_builder.LastField().isReadOnly = true;
    return *this;
  }
  TypeInfo& EmptyObjectIsList() {
    m_builder.LastField().emptyObjectIsList = true;
    return *this;
  }

  // A value behind two methods, or static functions; without a setter it can only be read.
  template <auto Getter, auto Setter = nullptr>
  TypeInfo& Property(std::string_view name) {
    FieldInfo field;
    field.name = name;
    field.type = &ResultType<Getter>();
    field.read = &Invoke<Getter>;
    if constexpr (!std::is_null_pointer_v<decltype(Setter)>) field.write = &Invoke<Setter>;
    field.isReadOnly = !field.write;
    field.isStatic = !std::is_member_function_pointer_v<decltype(Getter)>;
    m_builder.AddField(std::move(field));
    return *this;
  }

  // A method, or a static function of the class. Several of one name are overloads in this order. Those named like Lua's
  // metamethods are operators: "__add" of two values; "__index" of an object and a key that is no member's name.
  template <auto Function>
  TypeInfo& Method(std::string_view name) {
    return AddMethod<Function>(name, !std::is_member_function_pointer_v<decltype(Function)>);
  }
  // For what no signature can say: the function reads the call itself.
  TypeInfo& Raw(std::string_view name, void (*invoke)(void* object, Call& call), bool isStatic = false) {
    MethodInfo method;
    method.name = name;
    method.invoke = invoke;
    method.result = &TypeOf<Value>();
    method.isStatic = isStatic;
    method.isRaw = true;
    m_builder.AddMethod(std::move(method));
    return *this;
  }
  // A free function whose first parameter is the object: what scripts see but C++ callers don't need.
  template <auto Function>
  TypeInfo& Extension(std::string_view name) {
    MethodInfo method = MakeMethod(name, Callable<Function>());
    method.invoke = &InvokeExtension<Function>;
    method.parameters = method.parameters.subspan(1);
    m_builder.AddMethod(std::move(method));
    return *this;
  }

  // What the last parameters of the method or constructor named last are when a call leaves them out.
  template <class... Values>
  TypeInfo& Defaults(Values&&... values) {
    m_builder.SetDefaults({Value(std::forward<Values>(values))...});
    return *this;
  }
  // How an object reads as text: in logs, and by the scripts' tostring.
  template <auto Method>
  TypeInfo& Text() {
    m_builder.Info().text = [](const void* object) -> std::string {
      return std::string(std::invoke(Method, *static_cast<const Class*>(object)));
    };
    return *this;
  }

  template <class... Parameters>
  TypeInfo& Constructor() {
    return AddConstructor<&Make<Parameters...>>();
  }
  // A function that makes one.
  template <auto Function>
  TypeInfo& Maker() {
    return AddConstructor<Function>();
  }

  // Only one on a node.
  TypeInfo& RefusesCompany() {
    m_builder.Info().refusesCompany = true;
    return *this;
  }

  ClassInfo Finish() {
    ClassInfo& info = m_builder.Info();
    info.isDescribed = IsDescribed<Class>();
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
  template <class... Parameters>
  static std::shared_ptr<Class> Make(Parameters... parameters) {
    return std::make_shared<Class>(std::forward<Parameters>(parameters)...);
  }

  template <class Result, class Owner, class... Args, size_t... I>
  static void InvokeMember(Result (Owner::*method)(Args...), Class& self, Call& call, std::index_sequence<I...>) {
    PassAll([&](auto&&... args) -> Result { return (self.*method)(std::forward<decltype(args)>(args)...); }, call,
            Argument<Args>(call, I)...);
  }
  template <class Result, class Owner, class... Args, size_t... I>
  static void InvokeMember(Result (Owner::*method)(Args...) const, Class& self, Call& call, std::index_sequence<I...>) {
    PassAll([&](auto&&... args) -> Result { return (self.*method)(std::forward<decltype(args)>(args)...); }, call,
            Argument<Args>(call, I)...);
  }
  template <class Result, class... Args, size_t... I>
  static void InvokeStatic(Result (*function)(Args...), Call& call, std::index_sequence<I...>) {
    PassAll([&](auto&&... args) -> Result { return function(std::forward<decltype(args)>(args)...); }, call,
            Argument<Args>(call, I)...);
  }
  template <class Result, class Self, class... Args, size_t... I>
  static void InvokeWithSelf(Result (*function)(Self&, Args...), Class& self, Call& call, std::index_sequence<I...>) {
    PassAll([&](auto&&... args) -> Result { return function(self, std::forward<decltype(args)>(args)...); }, call,
            Argument<Args>(call, I)...);
  }

  template <class Result, class Owner, class... Args>
  static constexpr size_t CountOf(Result (Owner::*)(Args...)) {
    return sizeof...(Args);
  }
  template <class Result, class Owner, class... Args>
  static constexpr size_t CountOf(Result (Owner::*)(Args...) const) {
    return sizeof...(Args);
  }
  template <class Result, class... Args>
  static constexpr size_t CountOf(Result (*)(Args...)) {
    return sizeof...(Args);
  }

  template <auto Function>
  static void Invoke(void* object, Call& call) {
    using Indices = std::make_index_sequence<CountOf(Callable<Function>())>;
    if constexpr (std::is_member_function_pointer_v<decltype(Function)>) {
      InvokeMember(Function, *static_cast<Class*>(object), call, Indices());
    } else {
      InvokeStatic(Callable<Function>(), call, Indices());
    }
  }
  template <auto Function>
  static void InvokeExtension(void* object, Call& call) {
    constexpr auto function = Callable<Function>();
    InvokeWithSelf(function, *static_cast<Class*>(object), call, std::make_index_sequence<CountOf(function) - 1>());
  }

  template <class Result, class Owner, class... Args>
  static void FillSignature(MethodInfo& method, Result (Owner::*)(Args...)) {
    FillTypes<Result, Args...>(method);
  }
  template <class Result, class Owner, class... Args>
  static void FillSignature(MethodInfo& method, Result (Owner::*)(Args...) const) {
    FillTypes<Result, Args...>(method);
  }
  template <class Result, class... Args>
  static void FillSignature(MethodInfo& method, Result (*)(Args...)) {
    FillTypes<Result, Args...>(method);
  }
  template <class Result, class... Args>
  static void FillTypes(MethodInfo& method) {
    method.parameters = {kParameters<Args...>, sizeof...(Args)};
    method.result = &TypeOf<std::remove_cvref_t<Result>>();
    method.isRoutine = std::is_same_v<Result, Routine>;
  }

  template <auto Function>
  static const Type& ResultType() {
    MethodInfo method;
    FillSignature(method, Callable<Function>());
    return *method.result;
  }

  template <class Signature>
  static MethodInfo MakeMethod(std::string_view name, Signature signature) {
    MethodInfo method;
    method.name = name;
    FillSignature(method, signature);
    return method;
  }
  template <auto Function>
  TypeInfo& AddMethod(std::string_view name, bool isStatic) {
    MethodInfo method = MakeMethod(name, Callable<Function>());
    method.invoke = &Invoke<Function>;
    method.isStatic = isStatic;
    m_builder.AddMethod(std::move(method));
    return *this;
  }
  template <auto Function>
  TypeInfo& AddConstructor() {
    MethodInfo method = MakeMethod("", Callable<Function>());
    method.invoke = &Invoke<Function>;
    method.isStatic = true;
    m_builder.AddConstructor(std::move(method));
    return *this;
  }

  template <auto Member>
  TypeInfo& AddField(std::string_view name, bool isStored) {
    FieldInfo field;
    field.name = name;
    field.isStored = isStored;
    if constexpr (std::is_member_object_pointer_v<decltype(Member)>) {
      using Value = std::remove_reference_t<decltype(std::declval<Class&>().*Member)>;
      field.type = &TypeOf<std::remove_const_t<Value>>();
      field.place = [](void* object) -> void* {
        return const_cast<std::remove_const_t<Value>*>(&(static_cast<Class*>(object)->*Member));
      };
      field.isReadOnly = std::is_const_v<Value>;
    } else {
      using Value = std::remove_pointer_t<decltype(Member)>;
      field.type = &TypeOf<std::remove_const_t<Value>>();
      field.place = [](void*) -> void* { return const_cast<std::remove_const_t<Value>*>(Member); };
      field.isStatic = true;
      field.isReadOnly = std::is_const_v<Value>;
    }
    m_builder.AddField(std::move(field));
    return *this;
  }

  ClassBuilder m_builder;
};

// Those of classes whose headers are to stay light.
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
  static const ClassInfo info = [] {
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

}  // namespace Engine
