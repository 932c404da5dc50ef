#pragma once

#include <cstdint>
#include <memory>
#include <span>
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

 protected:
  std::shared_ptr<ScriptAnchor> m_anchor;
};

// A script function. An error inside it is thrown as ScriptError; a dead one does nothing and gives no results.
class ScriptFunction : public ScriptReference {
 public:
  using ScriptReference::ScriptReference;
  std::vector<Value> Call(std::span<const Value> arguments) const;
  // The first result, or null.
  Value operator()(std::span<const Value> arguments = {}) const;
};

// A script's own table, read and written in place.
class ScriptTable : public ScriptReference {
 public:
  using ScriptReference::ScriptReference;
  Value Get(const Value& key) const;  // also what the table inherits
  void Set(const Value& key, const Value& value) const;
  int64_t Length() const;
  // Numbers first, then texts, each in their order: the table's own order would differ from run to run.
  std::vector<std::pair<Value, Value>> Entries() const;
};

}  // namespace Engine
