#pragma once

#include <concepts>
#include <memory>
#include <type_traits>
#include <typeinfo>
#include <utility>

#include "engine/values/Type.h"

namespace Engine {

template <class T>
struct Conversion;

// Empty for null; throws InvalidCast for everything but a script function.
ScriptFunction FunctionFrom(const Value& value);

// The part of a callback's target that doesn't depend on the signature.
class CallbackTarget {
 public:
  virtual ~CallbackTarget() = default;
  virtual bool IsDead() const { return false; }
  virtual bool IsSame(const CallbackTarget& other) const = 0;  // asked only for one of the same class
  virtual const ScriptFunction* Script() const { return nullptr; }
};

template <class Signature>
class Callback;

// Holds one function: Callback<void(int32_t)>, or Callback<bool(std::string)> with a result.
//
// It is empty, alive or dead: dead when the engine object that it belongs to was destroyed or its script state was
// closed. Calling an empty or dead one does nothing and gives the result's default; a caller that must log this checks
// IsDead() first.
//
// Two callbacks are equal when they lead to the same method of the same object, to the same function, or to the same
// script function. Any other lambda is equal to copies of its own callback alone, so a copy serves to remove it.
template <class Result, class... Args>
class Callback<Result(Args...)> {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}
  // A function or lambda.
  template <class Function>
  requires(!std::same_as<Function, Callback> && !std::same_as<Function, ScriptFunction> &&
           std::is_invocable_r_v<Result, Function&, Args...>) Callback(Function function)
      : m_target(std::make_shared<FunctionTarget<Function>>(std::move(function))) {}
  // A method of an object, or a lambda that belongs to one. Other objects than the engine's must outlive the callback.
  template <class Owner, class Function>
  Callback(Owner* owner, Function function)
      : m_target(std::make_shared<OwnedTarget<Owner, Function>>(owner, std::move(function))) {}
  // A script's function. Needs Conversion.h.
  template <std::same_as<ScriptFunction> Script>
  explicit Callback(const Script& function) {
    if (function.IsEmpty()) return;
    m_target = std::make_shared<ScriptTarget<Script>>(function);
    function.NoteSharedBlock(m_target);
  }

  bool IsEmpty() const { return !m_target; }
  bool IsDead() const { return m_target && m_target->IsDead(); }
  explicit operator bool() const { return m_target && !m_target->IsDead(); }
  bool operator==(const Callback& other) const {
    if (m_target == other.m_target) return true;
    return m_target && other.m_target && typeid(*m_target) == typeid(*other.m_target) &&
           m_target->IsSame(*other.m_target);
  }
  // Null unless it is a script's.
  const ScriptFunction* Script() const { return m_target ? m_target->Script() : nullptr; }

  Result operator()(Args... args) const {
    // The function may replace this very callback.
    const std::shared_ptr<Target> target = m_target;
    if (!target || target->IsDead()) return Result();
    return target->Call(std::forward<Args>(args)...);
  }

  // Scripts see a C++ callback as an object with this method.
  template <class Info>
  static void Describe(Info& type) {
    type.Named("Engine.Callback")
        .template Method<&Callback::operator()>("Invoke")
        .template Method<&Callback::operator()>("__call");
  }

 private:
  struct Target : CallbackTarget {
    virtual Result Call(Args... args) = 0;
  };

  template <class Function>
  struct FunctionTarget final : Target {
    Function function;
    explicit FunctionTarget(Function function) : function(std::move(function)) {}
    Result Call(Args... args) override { return static_cast<Result>(function(std::forward<Args>(args)...)); }
    bool IsSame(const CallbackTarget& other) const override {
      if constexpr (std::equality_comparable<Function>) {
        return function == static_cast<const FunctionTarget&>(other).function;
      } else {
        return false;
      }
    }
  };

  template <class Owner, class Function>
  struct OwnedTarget final : Target {
    static constexpr bool isObject = std::derived_from<Owner, Object>;
    std::conditional_t<isObject, Ref<Owner>, Owner*> owner;
    Function function;
    OwnedTarget(Owner* owner, Function function) : owner(owner), function(std::move(function)) {}
    bool IsDead() const override { return static_cast<Owner*>(owner) == nullptr; }
    Result Call(Args... args) override {
      if constexpr (std::is_member_function_pointer_v<Function>) {
        return static_cast<Result>((static_cast<Owner*>(owner)->*function)(std::forward<Args>(args)...));
      } else {
        return static_cast<Result>(function(std::forward<Args>(args)...));
      }
    }
    bool IsSame(const CallbackTarget& otherTarget) const override {
      const auto& other = static_cast<const OwnedTarget&>(otherTarget);
      if constexpr (!std::equality_comparable<Function>) {
        return false;
      } else if constexpr (isObject) {
        return owner.IsSame(other.owner) && function == other.function;
      } else {
        return owner == other.owner && function == other.function;
      }
    }
  };

  template <class Function>
  struct ScriptTarget final : Target {
    Function function;
    explicit ScriptTarget(Function function) : function(std::move(function)) {}
    bool IsDead() const override { return function.IsDead(); }
    Result Call(Args... args) override { return function.template Invoke<Result>(args...); }
    bool IsSame(const CallbackTarget& other) const override {
      return function == static_cast<const ScriptTarget&>(other).function;
    }
    const ScriptFunction* Script() const override { return &function; }
  };

  std::shared_ptr<Target> m_target;
};

// Script functions become callbacks of every kind, and go back to scripts as themselves.
template <class Result, class... Args>
struct Conversion<Callback<Result(Args...)>> {
  using Signature = Result(Args...);
  static constexpr Type::Kind kind = Type::Kind::Function;
  static Value To(const Callback<Signature>& callback) {
    if (callback.IsEmpty()) return {};
    if (const ScriptFunction* script = callback.Script()) return *script;
    return Record{&ClassOf<Callback<Signature>>(), std::make_shared<Callback<Signature>>(callback)};
  }
  static Callback<Signature> From(const Value& value) {
    if (value.IsNull()) return {};
    const Record* record = value.Find<Record>();
    if (record && record->type == &ClassOf<Callback<Signature>>()) {
      return *static_cast<const Callback<Signature>*>(record->object.get());
    }
    return Callback<Signature>(FunctionFrom(value));
  }
  static constexpr void Fill(Type& type) { type.signature = kTypes<Result, Args...>; }
};

}  // namespace Engine
