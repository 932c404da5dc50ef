#include "engine/script/ScriptVisit.h"

#include <lauxlib.h>
#include <lua.h>

#include <string>
#include <string_view>

#include "engine/values/Error.h"

namespace Engine {
namespace {

constexpr std::string_view kStackHead = "\nstack traceback:\n";

}  // namespace

// Lua calls it at the point of an error, before the stack unwinds.
int ScriptVisit::AddStack(lua_State* lua) {
  const char* message = luaL_tolstring(lua, 1, nullptr);
  // An error that came through C++ has its stack already.
  if (std::string_view(message).find(kStackHead) == std::string_view::npos) luaL_traceback(lua, lua, message, 1);
  return 1;
}

void ScriptVisit::ThrowNoRoom() {
  throw ScriptError("stack overflow");
}

void ScriptVisit::ThrowError() const {
  // The handler has made a string of it, unless that failed as well.
  const char* const message = lua_tostring(lua, -1);
  const std::string text = message ? message : "an error without a text";
  const size_t stack = text.find(kStackHead);
  ScriptError error(text.substr(0, stack));
  if (stack != text.npos) error.SetStack(text.substr(stack + 1));
  throw error;
}

}  // namespace Engine
