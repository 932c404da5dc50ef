/*
 * Lets a Call, whose arguments carry no static type, reach a C++ function or method through one
 * static Run for each pointer type. Run gets the typed pointer back from the BoundFunction, casts
 * the untyped object if one is needed and makes an Argument for each parameter. PassAll then
 * calls, stores the result in the Call and has the arguments hand back. The runners differ in what
 * they do with the object: ignore it, call the method on it, or pass it as first parameter.
 */
#pragma once

#include <type_traits>
#include <utility>

#include "engine/values/Call.h"
#include "engine/values/ClassInfo.h"

// The thunks behind BoundFunction: one for each function type, not for each function, so that thousands of methods
// compile fast.
namespace Engine {

class Routine;

// The type is looked up without const and reference, but Argument is asked about the full
// parameter, because int and int& share one plain type.
template <class Parameter>
constexpr ParameterInfo DescribeParameter() {
  using Plain = std::remove_cvref_t<Parameter>;
  return {&TypeOf<Plain>(), Argument<Parameter>::isOut, kIsOptional<Plain>, Argument<Parameter>::isFilled};
}
// The extra empty entry keeps the array legal for a function without parameters; the count in
// kSignature leaves it out.
template <class... Parameters>
inline constexpr ParameterInfo kParameters[sizeof...(Parameters) + 1] = {DescribeParameter<Parameters>()..., {}};

// A reference to an engine object is returned like a pointer to it.
template <class Plain>
using ResultType = std::conditional_t<std::is_base_of_v<Object, Plain>, Plain*, Plain>;

template <class Result, class... Args>
inline constexpr FunctionSignature kSignature = {{kParameters<Args...>, sizeof...(Args)},
                                                 &TypeOf<ResultType<std::remove_cvref_t<Result>>>(),
                                                 std::is_same_v<Result, Routine>};

// The result is stored before the arguments hand back, which they do from left to right. If the
// function throws, neither happens.
template <class Function, class... Arguments>
void PassAll(const Function& function, Call& call, Arguments&&... arguments) {
  using Result = decltype(function(arguments.Pass()...));
  if constexpr (std::is_void_v<Result>) {
    function(arguments.Pass()...);
    call.ReturnNothing();
  } else {
    call.Return(function(arguments.Pass()...));
  }
  (arguments.HandBack(call), ...);
}

template <class Function>
struct FunctionRunner;

template <class Result, class... Args>
struct FunctionRunner<Result (*)(Args...)> {
  using Function = Result (*)(Args...);
  static constexpr const FunctionSignature& signature = kSignature<Result, Args...>;
  static void Run(const BoundFunction& operation, void*, Call& call) {
    Pass(operation.As<Function>(), call, std::index_sequence_for<Args...>());
  }

 private:
  template <size_t... I>
  static void Pass(Function function, Call& call, std::index_sequence<I...>) {
    PassAll(function, call, Argument<Args>(call, I)...);
  }
};

// The object must point to exactly a Class: a cast from void* can't adjust the address for a base
// at another offset.
template <class Method, class Class, class Result, class... Args>
struct MethodRunner {
  static constexpr const FunctionSignature& signature = kSignature<Result, Args...>;
  static void Run(const BoundFunction& operation, void* object, Call& call) {
    Pass(operation.As<Method>(), *static_cast<Class*>(object), call, std::index_sequence_for<Args...>());
  }

 private:
  template <size_t... I>
  static void Pass(Method method, Class& self, Call& call, std::index_sequence<I...>) {
    // The explicit Result keeps a returned reference a reference; a deduced type would drop it and
    // return a copy.
    PassAll([&](auto&&... args) -> Result { return (self.*method)(std::forward<decltype(args)>(args)...); }, call,
            Argument<Args>(call, I)...);
  }
};
template <class Class, class Result, class... Args>
struct FunctionRunner<Result (Class::*)(Args...)> : MethodRunner<Result (Class::*)(Args...), Class, Result, Args...> {};
template <class Class, class Result, class... Args>
struct FunctionRunner<Result (Class::*)(Args...) const>
    : MethodRunner<Result (Class::*)(Args...) const, Class, Result, Args...> {};

// A function whose first parameter is the object.
template <class Function>
struct ExtensionRunner;

// Self is missing from the signature and the indexes: for f(Self&, int) the int is argument 0.
template <class Result, class Self, class... Args>
struct ExtensionRunner<Result (*)(Self&, Args...)> {
  using Function = Result (*)(Self&, Args...);
  static constexpr const FunctionSignature& signature = kSignature<Result, Args...>;
  static void Run(const BoundFunction& operation, void* object, Call& call) {
    Pass(operation.As<Function>(), *static_cast<Self*>(object), call, std::index_sequence_for<Args...>());
  }

 private:
  template <size_t... I>
  static void Pass(Function function, Self& self, Call& call, std::index_sequence<I...>) {
    PassAll([&](auto&&... args) -> Result { return function(self, std::forward<decltype(args)>(args)...); }, call,
            Argument<Args>(call, I)...);
  }
};

// Converts a pointer to a base's method into one to a method of the described class.
template <class Class, class Result, class Owner, class... Args>
constexpr auto AsOwn(Result (Owner::*method)(Args...)) -> Result (Class::*)(Args...) {
  // The conversion accounts for where Owner lies within Class, so the method fits Run's cast to
  // Class. It compiles only if Owner is Class or a base of it.
  return method;
}
template <class Class, class Result, class Owner, class... Args>
constexpr auto AsOwn(Result (Owner::*method)(Args...) const) -> Result (Class::*)(Args...) const {
  return method;
}
template <class Class, class Result, class... Args>
constexpr auto AsOwn(Result (*function)(Args...)) -> Result (*)(Args...) {
  return function;
}

}  // namespace Engine
