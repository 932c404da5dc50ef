#pragma once

#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/values/Conversion.h"

namespace Engine {

// One call of a described method: where its arguments come from and where its results go, either values or the stack of
// a script. The templates end in these few virtual functions, so that a thousand methods compile in seconds.
class Call {
 public:
  virtual ~Call() = default;

  virtual size_t Count() const = 0;
  virtual bool GetBool(size_t index) = 0;
  virtual int64_t GetInteger(size_t index, int64_t least, int64_t most) = 0;
  virtual double GetDouble(size_t index) = 0;
  virtual std::string_view GetText(size_t index) = 0;  // valid during the call
  virtual Object* GetObject(size_t index, const ClassInfo& info) = 0;
  virtual void* GetRecord(size_t index, const ClassInfo& info) = 0;  // in place; throws for anything else
  virtual Value GetValue(size_t index, const Type& wanted) = 0;
  // The caller's own list or table, filled anew after the call that changed it.
  virtual void PutBack(size_t index, const Value& value) = 0;

  virtual void ReturnNothing() {}
  virtual void ReturnBool(bool value) = 0;
  virtual void ReturnInteger(int64_t value) = 0;
  virtual void ReturnDouble(double value) = 0;
  virtual void ReturnText(std::string_view value) = 0;
  virtual void ReturnValue(const Value& value, const Type& type) = 0;

  template <class T>
  void Return(const T& value) {
    if constexpr (std::is_same_v<T, bool>) {
      ReturnBool(value);
    } else if constexpr (std::is_integral_v<T>) {
      ReturnInteger(static_cast<int64_t>(value));
    } else if constexpr (std::is_floating_point_v<T>) {
      ReturnDouble(value);
    } else if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, std::string_view>) {
      ReturnText(value);
    } else {
      ReturnValue(Conversion<T>::To(value), TypeOf<T>());
    }
  }

  template <class T>
  T Get(size_t index) {
    if constexpr (std::is_same_v<T, bool>) {
      return GetBool(index);
    } else if constexpr (std::is_integral_v<T>) {
      return static_cast<T>(GetInteger(index, Conversion<T>::least, Conversion<T>::most));
    } else if constexpr (std::is_floating_point_v<T>) {
      return static_cast<T>(GetDouble(index));
    } else if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, std::string_view>) {
      return T(GetText(index));
    } else {
      return Conversion<T>::From(GetValue(index, TypeOf<T>()));
    }
  }
};

// How one parameter of a C++ method gets its argument, and what goes back after the call.
template <class Parameter>
struct Argument {  // by value, or a const reference to a plain value
  using Plain = std::remove_cvref_t<Parameter>;
  static constexpr bool isOut = false;
  Plain value;
  Argument(Call& call, size_t index) : value(call.Get<Plain>(index)) {}
  Plain&& Pass() { return std::move(value); }
  void HandBack(Call&) {}
};

template <class T>
constexpr bool kIsRecord =
    Conversion<std::remove_const_t<T>>::kind == Type::Kind::Record&& std::is_class_v<T> && !requires(T value) {
  value.use_count();
};

template <class T>
requires kIsRecord<T>
struct Argument<T&> {  // a record, const or not: the object itself
  static constexpr bool isOut = false;
  T& value;
  Argument(Call& call, size_t index)
      : value(*static_cast<T*>(call.GetRecord(index, ClassOf<std::remove_const_t<T>>()))) {}
  T& Pass() { return value; }
  void HandBack(Call&) {}
};

template <class T>
requires(!kIsRecord<T> && !std::is_const_v<T>) struct Argument<T&> {
  static constexpr Type::Kind kind = Conversion<T>::kind;
  // A list or table of the caller's is filled; anything else is handed back as a further result.
  static constexpr bool isFilled = kind == Type::Kind::List || kind == Type::Kind::Dictionary;
  static constexpr bool isOut = !isFilled;
  T value{};
  size_t index;
  Argument(Call& call, size_t index) : index(index) {
    if (index >= call.Count()) return;
    if constexpr (isFilled) value = call.Get<T>(index);
  }
  T& Pass() { return value; }
  void HandBack(Call& call) {
    if constexpr (isFilled) {
      call.PutBack(index, Conversion<T>::To(value));
    } else {
      call.Return(value);
    }
  }
};

template <class Function, class... Arguments>
void PassAll(const Function& function, Call& call, Arguments&&... arguments) {
  using Result = decltype(function(arguments.Pass()...));
  if constexpr (std::is_void_v<Result>) {
    function(arguments.Pass()...);
    call.ReturnNothing();
  } else {
    call.Return<std::remove_cvref_t<Result>>(function(arguments.Pass()...));
  }
  (arguments.HandBack(call), ...);
}

// A call from C++, with its arguments and results as values.
class ValueCall final : public Call {
 public:
  explicit ValueCall(std::span<const Value> arguments) : m_arguments(arguments) {}
  const std::vector<Value>& Results() const { return m_results; }

  size_t Count() const override { return m_arguments.size(); }
  bool GetBool(size_t index) override;
  int64_t GetInteger(size_t index, int64_t least, int64_t most) override;
  double GetDouble(size_t index) override;
  std::string_view GetText(size_t index) override;
  Object* GetObject(size_t index, const ClassInfo& info) override;
  void* GetRecord(size_t index, const ClassInfo& info) override;
  Value GetValue(size_t index, const Type& wanted) override;
  void PutBack(size_t index, const Value& value) override;
  void ReturnBool(bool value) override;
  void ReturnInteger(int64_t value) override;
  void ReturnDouble(double value) override;
  void ReturnText(std::string_view value) override;
  void ReturnValue(const Value& value, const Type& type) override;

 private:
  const Value& ArgumentAt(size_t index) const;  // throws ArgumentError
  std::span<const Value> m_arguments;
  std::vector<Value> m_results;
};

// Calls the first form of the method that takes these arguments. Throws ArgumentError when there is none.
std::vector<Value> CallMethod(const ClassInfo& info, void* object, std::string_view method,
                              std::span<const Value> arguments);

}  // namespace Engine
