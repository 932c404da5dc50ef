#include "engine/values/ScriptReference.h"

#include <lauxlib.h>
#include <lua.h>

#include "engine/script/ScriptReferences.h"
#include "engine/script/ScriptState.h"
#include "engine/script/ScriptValues.h"
#include "engine/values/Conversion.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

constexpr std::string_view kStackHead = "\nstack traceback:\n";

// The message handler: Lua calls it at the point of an error, before the stack unwinds.
int AddStack(lua_State* lua) {
  const char* message = luaL_tolstring(lua, 1, nullptr);
  // An error that came through C++ has its stack already.
  if (std::string_view(message).find(kStackHead) == std::string_view::npos) luaL_traceback(lua, lua, message, 1);
  return 1;
}

[[noreturn]] void ThrowError(lua_State* lua) {
  const std::string text = luaL_tolstring(lua, -1, nullptr);
  const size_t stack = text.find(kStackHead);
  ScriptError error(text.substr(0, stack));
  if (stack != text.npos) error.SetStack(text.substr(stack + 1));
  throw error;
}

// Keeps the state open for a scope, and restores the top of its stack afterwards.
struct StackMark {
  explicit StackMark(ScriptState& state) : state(state), top(lua_gettop(state.Lua())) { state.Enter(); }
  ~StackMark() {
    lua_settop(state.Lua(), top);
    state.Leave();
  }

  ScriptState& state;
  const int top;
};

// For the length of one use of a table.
struct TableOnStack : StackMark {
  explicit TableOnStack(const ScriptTable& table) : StackMark(*table.Anchor()->state), lua(state.Lua()) {
    lua_checkstack(lua, LUA_MINSTACK);
    table.Anchor()->Push(lua);
  }
  lua_State* const lua;
};

}  // namespace

bool ScriptReference::IsDead() const {
  return m_anchor && (m_anchor->state->IsClosed() || m_anchor->state->References().IsSilent());
}

void ScriptReference::NoteSharedBlock(std::weak_ptr<void> block) const {
  std::vector<std::weak_ptr<void>>& blocks = m_anchor->sharedBlocks;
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
  if (!function) return {};
  ScriptState& state = *function.Anchor()->state;
  const StackMark mark(state);
  lua_State* lua = state.Lua();
  if (arguments.size() > LUA_MINSTACK / 2 && !lua_checkstack(lua, static_cast<int>(arguments.size()) + LUA_MINSTACK)) {
    throw ScriptError("stack overflow");
  }
  lua_pushcfunction(lua, AddStack);
  function.Anchor()->Push(lua);
  for (const Argument& argument : arguments) Push(lua, argument);
  if (lua_pcall(lua, static_cast<int>(arguments.size()), results, mark.top + 1) != LUA_OK) ThrowError(lua);
  return take(lua, mark.top + 2);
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
    return isNumber || lua_isnil(lua, first) ? number : DoubleFrom(ToValue(lua, first));
  });
}

Value ScriptTable::Get(const Value& key) const {
  if (!*this) return {};
  const TableOnStack table(*this);
  PushValue(table.lua, key);
  if (lua_rawget(table.lua, -2) != LUA_TNIL || !lua_getmetatable(table.lua, -2)) return ToValue(table.lua, -1);
  // Reading an inherited key may run a script's __index function.
  lua_pushcfunction(table.lua, [](lua_State* lua) {
    lua_gettable(lua, 1);
    return 1;
  });
  m_anchor->Push(table.lua);
  PushValue(table.lua, key);
  if (lua_pcall(table.lua, 2, 1, 0) != LUA_OK) throw ScriptError(luaL_tolstring(table.lua, -1, nullptr));
  return ToValue(table.lua, -1);
}

void ScriptTable::Set(const Value& key, const Value& value) const {
  if (!*this || key.IsNull() || key.AsDouble() != key.AsDouble()) return;
  const TableOnStack table(*this);
  PushValue(table.lua, key);
  PushValue(table.lua, value);
  lua_rawset(table.lua, -3);
}

std::vector<std::pair<Value, Value>> ScriptTable::Entries() const {
  std::vector<std::pair<Value, Value>> entries;
  if (!*this) return entries;
  const TableOnStack table(*this);
  for (const Value& key : SortedKeys(table.lua, lua_gettop(table.lua))) entries.emplace_back(key, Get(key));
  return entries;
}

int64_t ScriptTable::Length() const {
  if (!*this) return 0;
  const TableOnStack table(*this);
  return static_cast<int64_t>(lua_rawlen(table.lua, -1));
}

}  // namespace Engine
