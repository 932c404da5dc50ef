#include "engine/script/Modules.h"

#include <lauxlib.h>

#include <string>

#include "engine/script/Collections.h"
#include "engine/values/Error.h"

extern "C" int luaopen_lpeg(lua_State* lua);

namespace Engine {
namespace {

// Runs before all scripts, with the iterator over lists and the searcher for modules as its arguments.
constexpr std::string_view kPrelude = R"(
local iterateItems, findModule = ...
local ipairsOfTable, loadAny, loadAnyFile = ipairs, load, loadfile

function ipairs(list)
  if type(list) == "userdata" then return iterateItems(list) end
  return ipairsOfTable(list)
end

-- Text only: a precompiled chunk could break out of the interpreter.
function load(chunk, name, mode, ...) return loadAny(chunk, name, "t", ...) end
function loadfile(name, mode, ...) return loadAnyFile(name, "t", ...) end
function dofile(name) return assert(loadAnyFile(name, "t"))() end

local function refuse() error("scripts cannot run programs or native code", 2) end
os.execute, io.popen, package.loadlib = refuse, refuse, refuse
package.searchers = { package.searchers[1], findModule }
)";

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
  luaL_loadbufferx(lua, kPrelude.data(), kPrelude.size(), "=Engine", "t");
  lua_pushcfunction(lua, IterateItems);
  lua_pushcfunction(lua, findModule);
  lua_call(lua, 2, 0);
}

}  // namespace Engine
