#include <lauxlib.h>

#include "engine/script/Modules.h"

// `load`, `loadfile` and `dofile` for text alone, because a precompiled chunk could break out of the interpreter. Lua's
// own functions run them. So those aren't called here: `debug.getinfo` would give them to a reader function.
namespace Engine {
namespace {

constexpr const char* kTextAlone = "t";

// The stack of `load`: its arguments, and the piece that Lua is reading.
constexpr int kChunk = 1, kName = 2, kEnvironment = 4, kPiece = 5;

const char* ReadPiece(lua_State* lua, void*, size_t* size) {
  luaL_checkstack(lua, 2, "too many nested functions");
  lua_pushvalue(lua, kChunk);
  lua_call(lua, 0, 1);
  if (!lua_isnil(lua, -1) && !lua_isstring(lua, -1)) luaL_error(lua, "reader function must return a string");
  lua_replace(lua, kPiece);
  *size = 0;
  return lua_tolstring(lua, kPiece, size);
}

// A function with the environment at that index, if any; or nil and a message.
int ReturnChunk(lua_State* lua, int status, int environment) {
  if (status != LUA_OK) {
    lua_pushnil(lua);
    lua_insert(lua, -2);
    return 2;
  }
  if (environment) {
    lua_pushvalue(lua, environment);
    if (!lua_setupvalue(lua, -2, 1)) lua_pop(lua, 1);
  }
  return 1;
}

int Load(lua_State* lua) {
  const int environment = lua_isnone(lua, kEnvironment) ? 0 : kEnvironment;
  lua_settop(lua, kPiece);
  int status;
  if (size_t size; const char* text = lua_tolstring(lua, kChunk, &size)) {
    status = luaL_loadbufferx(lua, text, size, luaL_optstring(lua, kName, text), kTextAlone);
  } else {
    luaL_checktype(lua, kChunk, LUA_TFUNCTION);
    status = lua_load(lua, ReadPiece, nullptr, luaL_optstring(lua, kName, "=(load)"), kTextAlone);
  }
  return ReturnChunk(lua, status, environment);
}

int LoadFile(lua_State* lua) {
  const int environment = lua_isnone(lua, 3) ? 0 : 3;
  return ReturnChunk(lua, luaL_loadfilex(lua, luaL_optstring(lua, 1, nullptr), kTextAlone), environment);
}

int ReturnResults(lua_State* lua, int, lua_KContext) {
  return lua_gettop(lua) - 1;
}

int RunFile(lua_State* lua) {
  lua_settop(lua, 1);
  if (luaL_loadfilex(lua, luaL_optstring(lua, 1, nullptr), kTextAlone) != LUA_OK) return lua_error(lua);
  lua_callk(lua, 0, LUA_MULTRET, 0, ReturnResults);  // the file may yield
  return ReturnResults(lua, LUA_OK, 0);
}

}  // namespace

void LoadTextAlone(lua_State* lua) {
  lua_register(lua, "load", Load);
  lua_register(lua, "loadfile", LoadFile);
  lua_register(lua, "dofile", RunFile);
}

}  // namespace Engine
