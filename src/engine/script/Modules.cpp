#include "engine/script/Modules.h"

#include <lauxlib.h>

#include <string>

#include "engine/script/Collections.h"
#include "engine/script/ScriptReferences.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Error.h"

extern "C" int luaopen_lpeg(lua_State* lua);

namespace Engine {
namespace {

// Runs before all scripts, with three C functions as its arguments.
constexpr std::string_view kPrelude = R"(
local iterateItems, findModule, weakenAnchors = ...
local ipairsOfTable, collect = ipairs, collectgarbage

-- A full collection also frees the cycles that lead through records.
function collectgarbage(option, ...)
  if option == nil or option == "collect" then weakenAnchors() end
  return collect(option, ...)
end

function ipairs(list)
  if type(list) == "userdata" then return iterateItems(list) end
  return ipairsOfTable(list)
end

local function refuse() error("scripts cannot run programs or native code", 2) end
os.execute, io.popen, package.loadlib = refuse, refuse, refuse
package.searchers = { package.searchers[1], findModule }

-- The rest of `debug` changes the variables of C++ functions, the metatables of its objects and Lua's own registry.
local harmless = { traceback = true, getinfo = true, sethook = true, gethook = true }
for name in pairs(debug) do
  if not harmless[name] then debug[name] = nil end
end
)";

int WeakenAnchors(lua_State* lua) {
  ScriptState::Of(lua).References().Weaken(lua);
  return 0;
}

}  // namespace

lua_CFunction NativeModule(std::string_view name) {
  constexpr std::pair<std::string_view, lua_CFunction> modules[] = {
      {"rapidjson", OpenJson}, {"lpeg", luaopen_lpeg}, {"pb", OpenMessages}, {"ffi", OpenArrays}};
  for (const auto& [known, open] : modules) {
    if (known == name) return open;
  }
  throw ArgumentError("there is no native module " + std::string(name));
}

int OpenSupport(lua_State* lua) {
  lua_getglobal(lua, "Engine");
  return 1;
}

void CloseDoors(lua_State* lua, lua_CFunction findModule) {
  LoadTextAlone(lua);
  luaL_loadbufferx(lua, kPrelude.data(), kPrelude.size(), "=Engine", "t");
  lua_pushcfunction(lua, IterateItems);
  lua_pushcfunction(lua, findModule);
  lua_pushcfunction(lua, WeakenAnchors);
  lua_call(lua, 3, 0);
}

}  // namespace Engine
