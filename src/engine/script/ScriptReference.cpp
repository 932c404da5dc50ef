#include "engine/values/ScriptReference.h"

#include <lauxlib.h>
#include <lua.h>

#include "engine/script/ScriptReferences.h"
#include "engine/script/ScriptState.h"
#include "engine/script/ScriptValues.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

constexpr std::string_view kStackHead = "\nstack traceback:\n";

// Lua calls it where an error happened, while the stack is still there.
int AddStack(lua_State* lua) {
  const char* message = luaL_tolstring(lua, 1, nullptr);
  // An error that came through C++ has its stack already.
  if (std::string_view(message).find(kStackHead) == std::string_view::npos) luaL_traceback(lua, lua, message, 1);
  return 1;
}

[[noreturn]] void ThrowError(lua_State* lua, int top) {
  const std::string text = luaL_tolstring(lua, -1, nullptr);
  lua_settop(lua, top);
  const size_t stack = text.find(kStackHead);
  ScriptError error(text.substr(0, stack));
  if (stack != text.npos) error.SetStack(text.substr(stack + 1));
  throw error;
}

// Calls the function of that number and leaves its results above `top`.
void CallHeld(lua_State* lua, int top, int number, std::span<const Value> arguments, int results) {
  if (!lua_checkstack(lua, static_cast<int>(arguments.size()) + LUA_MINSTACK)) throw ScriptError("stack overflow");
  lua_pushcfunction(lua, AddStack);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, number);
  for (const Value& argument : arguments) PushValue(lua, argument);
  if (lua_pcall(lua, static_cast<int>(arguments.size()), results, top + 1) != LUA_OK) ThrowError(lua, top);
}

// For the length of one use of a table: the table is on the stack, and the stack is as before in the end.
class TableOnStack {
 public:
  explicit TableOnStack(const ScriptTable& table)
      : m_visit(*table.Anchor()->state), lua(table.Anchor()->state->Lua()), m_top(lua_gettop(lua)) {
    lua_checkstack(lua, LUA_MINSTACK);
    lua_rawgeti(lua, LUA_REGISTRYINDEX, table.Anchor()->number);
  }
  ~TableOnStack() { lua_settop(lua, m_top); }

 private:
  ScriptState::Visit m_visit;

 public:
  lua_State* lua;

 private:
  int m_top;
};

}  // namespace

bool ScriptReference::IsDead() const {
  return m_anchor && m_anchor->state->IsClosed();
}

std::vector<Value> ScriptFunction::Call(std::span<const Value> arguments) const {
  if (!*this) return {};
  ScriptState& state = *m_anchor->state;
  const ScriptState::Visit visit(state);
  lua_State* lua = state.Lua();
  const int top = lua_gettop(lua);
  CallHeld(lua, top, m_anchor->number, arguments, LUA_MULTRET);
  std::vector<Value> results;
  for (int i = top + 2; i <= lua_gettop(lua); ++i) results.push_back(ToValue(lua, i));
  lua_settop(lua, top);
  return results;
}

Value ScriptFunction::operator()(std::span<const Value> arguments) const {
  if (!*this) return {};
  ScriptState& state = *m_anchor->state;
  const ScriptState::Visit visit(state);
  lua_State* lua = state.Lua();
  const int top = lua_gettop(lua);
  CallHeld(lua, top, m_anchor->number, arguments, 1);
  Value result = ToValue(lua, -1);
  lua_settop(lua, top);
  return result;
}

Value ScriptTable::Get(const Value& key) const {
  if (!*this) return {};
  const TableOnStack table(*this);
  PushValue(table.lua, key);
  if (lua_rawget(table.lua, -2) != LUA_TNIL || !lua_getmetatable(table.lua, -2)) return ToValue(table.lua, -1);
  // Reading what is inherited may run a function of the script.
  lua_pushcfunction(table.lua, [](lua_State* lua) {
    lua_gettable(lua, 1);
    return 1;
  });
  lua_rawgeti(table.lua, LUA_REGISTRYINDEX, m_anchor->number);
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
