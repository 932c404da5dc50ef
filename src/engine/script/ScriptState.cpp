#include "engine/script/ScriptState.h"

#include <lauxlib.h>
#include <lua.h>
#include <lualib.h>

namespace Engine {
namespace {

int AddStack(lua_State* lua) {
  const char* message = luaL_tolstring(lua, 1, nullptr);
  luaL_traceback(lua, lua, message, 1);
  return 1;
}

}  // namespace

ScriptState::ScriptState() : m_lua(luaL_newstate()) {
  luaL_openlibs(m_lua);
}

ScriptState::~ScriptState() {
  lua_close(m_lua);
}

std::string ScriptState::Run(std::string_view chunk, const std::string& name) {
  const int top = lua_gettop(m_lua);
  lua_pushcfunction(m_lua, AddStack);
  std::string error;
  // Text only: a precompiled chunk could break out of the interpreter.
  if (luaL_loadbufferx(m_lua, chunk.data(), chunk.size(), ("@" + name).c_str(), "t") != LUA_OK ||
      lua_pcall(m_lua, 0, 0, top + 1) != LUA_OK) {
    error = luaL_tolstring(m_lua, -1, nullptr);
  }
  lua_settop(m_lua, top);
  return error;
}

}  // namespace Engine
