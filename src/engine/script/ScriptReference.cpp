/*
 * Lets C++ call Lua functions and read or write Lua tables through references whose anchors keep
 * them reachable. An empty reference does nothing and gives an empty or zero result. Otherwise a
 * visit to the anchor's state is opened, the anchored object is pushed, and results are converted
 * while the visit still lasts. The function calls share CallHeld for this, the table methods
 * TableVisit.
 */
#include "engine/values/ScriptReference.h"

#include <lua.h>

#include "engine/script/ScriptReferences.h"
#include "engine/script/ScriptState.h"
#include "engine/script/ScriptValues.h"
#include "engine/script/ScriptVisit.h"
#include "engine/values/Conversion.h"
#include "engine/values/Error.h"

namespace Engine {

// An empty reference isn't dead. A closed state is noticed first, so it is not asked for its
// references.
bool ScriptReference::IsDead() const {
  return m_anchor && (m_anchor->state->IsClosed() || m_anchor->state->References().IsSilent());
}

void ScriptReference::NoteSharedBlock(std::weak_ptr<void> block) const {
  std::vector<std::weak_ptr<void>>& blocks = m_anchor->sharedBlocks;
  // Expired blocks are swept only when the vector is full. With 8 of 8 alive the room grows to 16;
  // with 3 alive it stays at 8, and 5 more fit before the next sweep.
  if (blocks.size() == blocks.capacity()) {
    std::erase_if(blocks, [](const std::weak_ptr<void>& old) { return old.expired(); });
    blocks.reserve(2 * blocks.size());
  }
  blocks.push_back(std::move(block));
}

namespace {

void Push(lua_State* lua, const Value& argument) {
  PushValue(lua, argument);
}

void Push(lua_State* lua, const ScriptArgument& argument) {
  switch (argument.kind) {
    case ScriptArgument::Kind::Bool:
      return lua_pushboolean(lua, argument.integer != 0);
    case ScriptArgument::Kind::Integer:
      return lua_pushinteger(lua, argument.integer);
    case ScriptArgument::Kind::Number:
      return lua_pushnumber(lua, argument.number);
    case ScriptArgument::Kind::Text:
      // The length is passed along, so the text may contain zero bytes and needs no terminator.
      lua_pushlstring(lua, argument.text.data(), argument.text.size());
      return;
    case ScriptArgument::Kind::Any:
      return PushValue(lua, *argument.any);
  }
}

// Calls the function and takes the results from where the stack ends; `first` is where they begin.
template <class Argument, class Take>
auto CallHeld(const ScriptFunction& function, std::span<const Argument> arguments, int results, const Take& take)
    -> decltype(take(nullptr, 0)) {
  // Gives an empty list, an empty Value or 0, depending on what `take` returns.
  if (!function) return {};
  const ScriptVisit visit(*function.Anchor()->state, arguments.size());
  function.Anchor()->Push(visit.lua);
  for (const Argument& argument : arguments) Push(visit.lua, argument);
  visit.Call(static_cast<int>(arguments.size()), results);
  return take(visit.lua, visit.First());
}

}  // namespace

std::vector<Value> ScriptFunction::Call(std::span<const Value> arguments) const {
  return CallHeld(*this, arguments, LUA_MULTRET, [](lua_State* lua, int first) {
    std::vector<Value> results;
    for (int i = first; i <= lua_gettop(lua); ++i) results.push_back(ToValue(lua, i));
    return results;
  });
}

Value ScriptFunction::operator()(std::span<const Value> arguments) const {
  return CallHeld(*this, arguments, 1, [](lua_State* lua, int first) { return ToValue(lua, first); });
}

Value ScriptFunction::InvokeForValue(std::span<const ScriptArgument> arguments) const {
  return CallHeld(*this, arguments, 1, [](lua_State* lua, int first) { return ToValue(lua, first); });
}

double ScriptFunction::InvokeForNumber(std::span<const ScriptArgument> arguments) const {
  return CallHeld(*this, arguments, 1, [](lua_State* lua, int first) {
    int isNumber;
    const double number = lua_tonumberx(lua, first, &isNumber);
    // Lua gives 0 for nil, so a function that returns nothing counts as 0. Numeric strings are
    // converted by Lua, and the rest is left to DoubleFrom.
    return isNumber || lua_isnil(lua, first) ? number : DoubleFrom(ToValue(lua, first));
  });
}

namespace {

// A visit with the table on the stack. Finalizers may drop this very reference meanwhile.
struct TableVisit : ScriptVisit {
  // The index is worked out before the push that fills it, and later steps use it instead of the
  // reference.
  explicit TableVisit(const ScriptTable& reference)
      : ScriptVisit(*reference.Anchor()->state), table(lua_gettop(lua) + 1) {
    reference.Anchor()->Push(lua);
  }
  const int table;
};

int ReadInherited(lua_State* lua) {
  lua_gettable(lua, 1);
  return 1;
}

}  // namespace

Value ScriptTable::Get(const Value& key) const {
  if (!*this) return {};
  const TableVisit visit(*this);
  PushValue(visit.lua, key);
  // The raw read replaces this copy with the value, so the key itself stays just above the table
  // for the inherited read. Without a metatable nothing more is pushed, and the nil on top is the
  // answer.
  lua_pushvalue(visit.lua, -1);
  const bool isOwn = lua_rawget(visit.lua, visit.table) != LUA_TNIL;
  if (isOwn || !lua_getmetatable(visit.lua, visit.table)) return ToValue(visit.lua, -1);
  // An inherited key may run a script's __index function.
  lua_pushcfunction(visit.lua, ReadInherited);
  lua_pushvalue(visit.lua, visit.table);
  lua_pushvalue(visit.lua, visit.table + 1);
  visit.Call(2, 1);
  return ToValue(visit.lua, -1);
}

void ScriptTable::Set(const Value& key, const Value& value) const {
  // Only NaN differs from itself. Lua raises an error for NaN or nil as a key in a raw write, so
  // both are turned away.
  if (!*this || key.AsDouble() != key.AsDouble()) return;
  const TableVisit visit(*this);
  PushValue(visit.lua, key);
  if (lua_isnil(visit.lua, -1)) return;  // also what was destroyed, or belongs to another state
  PushValue(visit.lua, value);
  lua_rawset(visit.lua, visit.table);
}

std::vector<std::pair<Value, Value>> ScriptTable::Entries() const {
  std::vector<std::pair<Value, Value>> entries;
  if (!*this) return entries;
  const TableVisit visit(*this);
  for (const Value& key : SortedKeys(visit.lua, visit.table)) {
    PushValue(visit.lua, key);
    lua_rawget(visit.lua, visit.table);
    entries.emplace_back(key, ToValue(visit.lua, -1));
    lua_pop(visit.lua, 1);
  }
  return entries;
}

// The raw length, without any __len; in a table with holes it may be any border.
int64_t ScriptTable::Length() const {
  if (!*this) return 0;
  const TableVisit visit(*this);
  return static_cast<int64_t>(lua_rawlen(visit.lua, visit.table));
}

}  // namespace Engine
