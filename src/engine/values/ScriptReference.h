#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace Engine {

class Value;
struct ScriptAnchor;  // what keeps one Lua object alive, until the last reference goes or the state is closed

// A counted reference to an object of a script state. Two are equal when they name the same Lua object.
// It may be dropped on any thread; it is called and read on the main one.
class ScriptReference {
 public:
  ScriptReference() = default;
  explicit ScriptReference(std::shared_ptr<ScriptAnchor> anchor) : m_anchor(std::move(anchor)) {}

  bool IsEmpty() const { return !m_anchor; }
  bool IsDead() const;  // it was set, and its state has been closed since
  explicit operator bool() const { return !IsEmpty() && !IsDead(); }
  bool operator==(const ScriptReference&) const = default;
  const std::shared_ptr<ScriptAnchor>& Anchor() const { return m_anchor; }
  // Says that this reference lives in a shared block, so that each owner of the block counts as one of its holders.
  void NoteSharedBlock(std::weak_ptr<void> block) const;

 protected:
  std::shared_ptr<ScriptAnchor> m_anchor;
};

// An argument on its way to a script function, without a Value around plain ones.
struct ScriptArgument {
  enum class Kind : uint8_t { Bool, Integer, Number, Text, Any };

  template <class T>
  ScriptArgument(const T& argument) {
    if constexpr (std::is_same_v<T, bool>) {
      kind = Kind::Bool;
      integer = argument;
    } else if constexpr (std::is_integral_v<T>) {
      kind = Kind::Integer;
      integer = static_cast<int64_t>(argument);
    } else if constexpr (std::is_floating_point_v<T>) {
      kind = Kind::Number;
      number = argument;
    } else if constexpr (std::is_same_v<T, Value>) {
      kind = Kind::Any;
      any = &argument;
    } else {
      kind = Kind::Text;
      text = argument;
    }
  }

  Kind kind;
  union {
    int64_t integer;
    double number;
    std::string_view text;
    const Value* any;
  };
};

// A script function. An error inside it is thrown as ScriptError; a dead one does nothing and gives no results.
class ScriptFunction : public ScriptReference {
 public:
  using ScriptReference::ScriptReference;
  std::vector<Value> Call(std::span<const Value> arguments) const;
  // The first result, or null.
  Value operator()(std::span<const Value> arguments = {}) const;
  // With arguments and a result of any described types: Invoke<double>(1, "x"). A function that returns nothing means
  // the default. Needs Conversion.h.
  template <class Result = void, class... Args>
  Result Invoke(const Args&... arguments) const;

 private:
  Value InvokeForValue(std::span<const ScriptArgument> arguments) const;
  double InvokeForNumber(std::span<const ScriptArgument> arguments) const;
};

// A script's own table, read and written in place.
class ScriptTable : public ScriptReference {
 public:
  using ScriptReference::ScriptReference;
  Value Get(const Value& key) const;  // includes inherited keys
  void Set(const Value& key, const Value& value) const;
  int64_t Length() const;
  // Numbers first, then texts, each in their order: the table's own order would differ from run to run.
  std::vector<std::pair<Value, Value>> Entries() const;
};

}  // namespace Engine
