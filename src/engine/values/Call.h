#pragma once

#include <bit>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/values/ClassInfo.h"
#include "engine/values/Conversion.h"
#include "engine/values/ObjectPointers.h"

namespace Engine {

// The facts about an argument that overload resolution needs.
struct GivenArgument {
  Type::Kind kind = Type::Kind::Void;  // Void also stands for null
  int64_t integer = 0;                 // of Integer, and of a Float that isWhole
  bool isWhole = false;
  bool isWide = true;       // a 64-bit number; the integers of scripts may be either
  bool isSequence = false;  // of a script's table: its keys begin with 1
  const ClassInfo* classInfo = nullptr;
  const EnumInfo* enumInfo = nullptr;
};
// The overload penalty for passing this argument to a parameter of this type.
int MisfitOf(const GivenArgument& given, const Type& wanted);

// One call of a described method: where its arguments come from and where its results go, either values or the stack of
// a script. The templates end in these few virtual functions, so that a thousand methods compile in seconds.
// Arguments are asked for by the index of their parameter.
class Call {
 public:
  // The penalty that rules an overload out.
  static constexpr int kMisfit = 1 << 16;

  virtual bool GetBool(size_t index) = 0;
  virtual int64_t GetInteger(size_t index, int64_t least, int64_t most) = 0;
  virtual double GetDouble(size_t index) = 0;
  virtual std::string_view GetText(size_t index) = 0;                    // valid during the call
  virtual Object* GetObject(size_t index, const ClassInfo& info) = 0;    // may be null
  virtual void* GetRecord(size_t index, const ClassInfo& info) = 0;      // in place; may be null
  virtual void Fill(size_t index, const Type& wanted, void* place) = 0;  // every other kind
  // Copies a changed container back into the caller's own list or table after the call.
  virtual void PutBack(size_t index, const Type& type, const void* place) = 0;

  virtual void ReturnNothing() {}
  virtual void ReturnBool(bool value) = 0;
  virtual void ReturnInteger(int64_t value, bool isWide) = 0;  // more than 32 bits
  virtual void ReturnDouble(double value, bool isWide) = 0;
  virtual void ReturnText(std::string_view value) = 0;
  virtual void ReturnObject(Object* object) = 0;
  virtual void ReturnMember(const EnumMember& member) = 0;
  virtual void ReturnValue(const Value& value) = 0;
  // A list, dictionary or record that goes out by value.
  virtual void ReturnCopy(const Type& type, std::shared_ptr<void> copy) = 0;
  // Returns an object by reference: its owner keeps it, and scripts read and change it in place.
  virtual void ReturnPlace(const Type& type, void* place) = 0;

  // Inspects the argument at this position of the call.
  virtual GivenArgument Look(size_t place) const = 0;
  size_t Count() const { return m_count; }
  bool Suits(size_t index, const Type& wanted) const { return MisfitOf(Look(PlaceOf(index)), wanted) < kMisfit; }
  // Nothing was given, or null, and the description has no other default.
  bool IsNull(size_t index) const {
    return Has(index) ? Look(PlaceOf(index)).kind == Type::Kind::Void : !DefaultOf(index);
  }
  bool Has(size_t index) const { return !(m_leftOut >> index & 1) && PlaceOf(index) < m_count; }

  // The first of the overloads that match the arguments best; throws ArgumentError when none matches.
  const MethodInfo& Choose(std::span<const MethodInfo> forms);
  // Calls that overload.
  void Run(const MethodInfo& method, void* object) {
    m_method = &method;
    m_leftOut = m_count <= method.inputs ? method.outs : 0;
    method.Invoke(object, *this);
  }
  // The same for an overload without out parameters, on the fast path.
  void RunPlain(const MethodInfo& method, void* object) {
    m_method = &method;
    method.Invoke(object, *this);
  }

  template <class T>
  T Get(size_t index) {
    if constexpr (kIsOptional<T>) {
      return IsNull(index) ? T() : T(Get<typename T::value_type>(index));
    } else if constexpr (std::is_same_v<T, bool>) {
      return GetBool(index);
    } else if constexpr (std::is_integral_v<T>) {
      return static_cast<T>(GetInteger(index, Conversion<T>::least, Conversion<T>::most));
    } else if constexpr (std::is_floating_point_v<T>) {
      return static_cast<T>(GetDouble(index));
    } else if constexpr (std::is_enum_v<T>) {
      return static_cast<T>(GetInteger(index, INT32_MIN, UINT32_MAX));
    } else if constexpr (std::is_same_v<T, std::string_view>) {
      return GetText(index);
    } else if constexpr (std::is_same_v<T, std::string>) {
      return GetString(index);
    } else if constexpr (Conversion<T>::kind == Type::Kind::Object) {
      return static_cast<typename Conversion<T>::Pointer>(GetObject(index, Conversion<T>::Class()));
    } else if constexpr (kIsRecord<T>) {
      return RecordAt<T>(index);
    } else if constexpr (std::is_pointer_v<T> && Conversion<T>::kind == Type::Kind::Record) {
      return static_cast<T>(GetRecord(index, Conversion<T>::Class()));
    } else {
      T value{};
      Fill(index, TypeOf<T>(), &value);
      if constexpr (kIsSharedPointer<T>) {
        if (!value) CheckNullAllowed(index);
      }
      return value;
    }
  }

  std::string GetString(size_t index);
  template <class T>
  T& RecordAt(size_t index) {
    return *static_cast<T*>(RequireRecord(index, ClassOf<std::remove_const_t<T>>()));
  }

  template <class T>
  void Return(T&& result) {
    using Plain = std::remove_cvref_t<T>;
    if constexpr (kIsOptional<Plain>) {
      if (!result) return ReturnValue({});
      return Return(*std::forward<T>(result));
    } else {
      ReturnPlain(std::forward<T>(result));
    }
  }

 protected:
  template <class T>
  void ReturnPlain(T&& result) {
    using Plain = std::remove_cvref_t<T>;
    constexpr Type::Kind kind = Conversion<Plain>::kind;
    constexpr bool hasParts = kind == Type::Kind::List || kind == Type::Kind::Dictionary || kIsRecord<Plain>;
    constexpr bool isInPlace =
        hasParts && std::is_lvalue_reference_v<T> && !std::is_const_v<std::remove_reference_t<T>>;
    if constexpr (std::is_same_v<Plain, bool>) {
      ReturnBool(result);
    } else if constexpr (std::is_integral_v<Plain>) {
      ReturnInteger(static_cast<int64_t>(result), sizeof(Plain) + std::is_unsigned_v<Plain> > 4);
    } else if constexpr (std::is_floating_point_v<Plain>) {
      ReturnDouble(result, sizeof(Plain) > 4);
    } else if constexpr (std::is_enum_v<Plain>) {
      ReturnMember(EnumOf<Plain>().At(static_cast<int64_t>(result)));
    } else if constexpr (std::is_same_v<Plain, std::string> || std::is_same_v<Plain, std::string_view>) {
      ReturnText(result);
    } else if constexpr (kind == Type::Kind::Object) {
      const Object* object = static_cast<typename Conversion<Plain>::Pointer>(result);
      ReturnObject(const_cast<Object*>(object));
    } else if constexpr (std::is_base_of_v<Object, Plain>) {
      ReturnPlain(&result);
    } else if constexpr (hasParts && kHoldsObjectPointers<Plain>) {
      ReturnPlain(WithRefs::Copy(result));
    } else if constexpr (isInPlace && KnowsItsOwner<Plain>) {
      if (result.weak_from_this().expired()) return ReturnPlace(TypeOf<Plain>(), &result);
      ReturnPlain(&result);
    } else if constexpr (isInPlace) {
      ReturnPlace(TypeOf<Plain>(), &result);
    } else if constexpr (hasParts) {
      ReturnCopy(TypeOf<Plain>(), std::make_shared<Plain>(std::forward<T>(result)));
    } else {
      ReturnValue(Conversion<Plain>::To(result));
    }
  }

  explicit Call(size_t count) : m_count(count) {}
  ~Call() = default;

  // The position of a parameter's argument, given that out parameters before it may have been omitted.
  size_t PlaceOf(size_t index) const {
    return m_leftOut ? index - std::popcount(m_leftOut & ((uint64_t{1} << index) - 1)) : index;
  }
  // The described default for an argument that was not given, or null.
  const Value* DefaultOf(size_t index) const;
  // Throws ArgumentError.
  [[noreturn]] void ThrowMissing(size_t index) const;

  size_t m_count;
  uint64_t m_leftOut = 0;  // parameters without an argument, a bit for each
  const MethodInfo* m_method = nullptr;

 private:
  int MisfitOfOverload(const MethodInfo& overload, bool mayDropArguments) const;
  // Both throw ArgumentError for a null that the parameter doesn't take.
  void CheckNullAllowed(size_t index) const;
  void* RequireRecord(size_t index, const ClassInfo& info);
};

// How one parameter of a C++ method gets its argument, and what goes back after the call.
template <class Parameter>
struct Argument {  // by value, or a const reference to a plain value
  using Plain = std::remove_cvref_t<Parameter>;
  static constexpr bool isOut = false, isFilled = false;
  Plain value;
  Argument(Call& call, size_t index) : value(call.Get<Plain>(index)) {}
  Plain&& Pass() { return std::move(value); }
  void HandBack(Call&) {}
};

template <class T>
requires kIsRecord<std::remove_const_t<T>>
struct Argument<T&> {  // a record, const or not: the object itself
  static constexpr bool isOut = false, isFilled = false;
  T& value;
  Argument(Call& call, size_t index) : value(call.RecordAt<T>(index)) {}
  T& Pass() { return value; }
  void HandBack(Call&) {}
};

template <class T>
requires(!kIsRecord<std::remove_const_t<T>> && !std::is_const_v<T>) struct Argument<T&> {
  static constexpr Type::Kind kind = Conversion<T>::kind;
  // A list or table is filled in place; any other out value is returned as an extra result.
  static constexpr bool isFilled = kind == Type::Kind::List || kind == Type::Kind::Dictionary;
  static constexpr bool isOut = !isFilled;
  T value{};
  size_t index;
  Argument(Call& call, size_t index) : index(index) {
    if (isFilled || call.Has(index)) value = Given(call);
  }
  T& Pass() { return value; }
  void HandBack(Call& call) {
    if constexpr (isFilled) {
      call.PutBack(index, TypeOf<T>(), &value);
    } else {
      call.Return(std::move(value));
    }
  }

 private:
  // An argument passed for an out parameter is its initial value when the type matches, else only a placeholder.
  T Given(Call& call) const {
    if (isOut && !call.Suits(index, TypeOf<T>())) return T{};
    return call.Get<T>(index);
  }
};

// A call from C++, with its arguments and results as values.
class ValueCall final : public Call {
 public:
  explicit ValueCall(std::span<const Value> arguments) : Call(arguments.size()), m_arguments(arguments) {}
  std::vector<Value>& Results() { return m_results; }

  bool GetBool(size_t index) override;
  int64_t GetInteger(size_t index, int64_t least, int64_t most) override;
  double GetDouble(size_t index) override;
  std::string_view GetText(size_t index) override;
  Object* GetObject(size_t index, const ClassInfo& info) override;
  void* GetRecord(size_t index, const ClassInfo& info) override;
  void Fill(size_t index, const Type& wanted, void* place) override;
  void PutBack(size_t index, const Type& type, const void* place) override;
  void ReturnBool(bool value) override { m_results.emplace_back(value); }
  void ReturnInteger(int64_t value, bool isWide) override;
  void ReturnDouble(double value, bool isWide) override;
  void ReturnText(std::string_view value) override { m_results.emplace_back(value); }
  void ReturnObject(Object* object) override;
  void ReturnMember(const EnumMember& member) override;
  void ReturnValue(const Value& value) override { m_results.push_back(value); }
  void ReturnCopy(const Type& type, std::shared_ptr<void> copy) override;
  void ReturnPlace(const Type& type, void* place) override;
  GivenArgument Look(size_t place) const override;

 private:
  const Value& ArgumentAt(size_t index) const;  // throws ArgumentError

  std::span<const Value> m_arguments;
  std::vector<Value> m_results;
  std::vector<std::unique_ptr<std::string>> m_texts;  // strings converted from non-string arguments
};

// Calls the overload of the method that suits these arguments best. Throws ArgumentError when there is none.
std::vector<Value> CallMethod(const ClassInfo& info, void* object, std::string_view method,
                              std::span<const Value> arguments);

// Read and write a field or property; writing a read-only one throws ArgumentError.
Value ReadField(const FieldInfo& field, void* object);
void WriteField(const FieldInfo& field, void* object, const Value& value);

}  // namespace Engine
