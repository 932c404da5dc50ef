/*
 * Fits a Lua state for downloaded scripts and supplies the modules they can require without a
 * file. CloseDoors first wraps Lua's loading and reading functions, then runs the prelude, which
 * swaps or removes library functions, and last puts a filter around debug.getinfo that needs the
 * prelude's result. The wrappers share one convention: ReplaceFunctions stores the earlier
 * function as the first upvalue of the new one, and CallReplaced runs it from there on the same
 * stack. NativeModule and OpenSupport stand apart from this and serve `require`.
 */
#include "engine/script/Modules.h"

#include <lauxlib.h>
#include <unistd.h>

#include <string>
#include <utility>

#include "engine/device/Application.h"
#include "engine/device/SaveFiles.h"
#include "engine/script/Collections.h"
#include "engine/script/ScriptObjects.h"
#include "engine/script/ScriptReferences.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

// Runs before all scripts, with C functions as its arguments.
constexpr std::string_view kPrelude = R"(
local iterateItems, findModule, weakenAnchors, makeTemporaryFile = ...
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

-- Lua's own make them in /tmp, where the game may not write unless it was started with a script.
local open, remove, tmpname, tmpfile = io.open, os.remove, os.tmpname, io.tmpfile
function os.tmpname() return makeTemporaryFile() or tmpname() end
function io.tmpfile()
  local name = makeTemporaryFile()
  if not name then return tmpfile() end
  local file, message, number = open(name, "w+b")
  remove(name) -- what is open stays until it is closed
  return file, message, number
end

-- Lua's own iterators of lines read without `read`, which keeps the file open meanwhile.
local files, pack, unpack = getmetatable(io.stdout).__index, table.pack, table.unpack
local function linesOf(file, isClosedAtEnd, ...)
  local formats = pack(...)
  local function check(first, message, ...)
    if first == nil and message then error(message, 0) end
    if first == nil and isClosedAtEnd then file:close() end
    return first, message, ...
  end
  return function()
    return check(files.read(file, unpack(formats, 1, formats.n)))
  end
end
function files:lines(...) return linesOf(self, false, ...) end
function io.lines(name, ...)
  if name == nil then return linesOf(io.input(), false, ...) end
  local file, message = io.open(name)
  if not file then error(message, 2) end
  return linesOf(file, true, ...), nil, nil, file
end

-- The rest of `debug` changes the variables of C++ functions, the metatables of its objects and Lua's own registry.
local harmless = { traceback = true, getinfo = true, sethook = true, gethook = true }
for name in pairs(debug) do
  if not harmless[name] then debug[name] = nil end
end

local libraryFunctions = {}
for _, library in pairs(package.loaded) do
  for _, value in pairs(library) do
    if type(value) == "function" then libraryFunctions[value] = true end
  end
end
libraryFunctions[debug.getinfo] = nil -- the function below calls it
return libraryFunctions
)";

// Lua's `debug.getinfo`, which is the first upvalue. Of the functions in C++ it gives only those of Lua's libraries,
// which are in the second one. The others trust their callers, and a script could call them with anything.
int TellOfFunction(lua_State* lua) {
  int isLevel;
  const lua_Integer level = lua_tointegerx(lua, 1, &isLevel);
  // A script's getinfo(1), which means its own function, becomes level 2: level 0 is Lua's getinfo
  // and level 1 is this one. Anything that isn't a level, such as a function, goes on unchanged.
  if (isLevel && level >= 0) {
    lua_pushinteger(lua, level + 1);  // this function stands on the stack, too
    lua_replace(lua, 1);
  }
  // lua_call wants the function below its arguments, so it is moved to the bottom; the rest of the
  // stack are the arguments.
  lua_pushvalue(lua, lua_upvalueindex(1));
  lua_insert(lua, 1);
  lua_call(lua, lua_gettop(lua) - 1, 1);
  // A level beyond the stack gives no table, so there is nothing to filter.
  if (!lua_istable(lua, -1)) return 1;
  lua_getfield(lua, -1, "func");
  // This must come before lua_rawget, which puts what it finds in the function's place. A Lua
  // function stays visible, and so does `print`, which is in the set. If the options left out "f",
  // the field is nil and nothing is hidden.
  const bool isOfCpp = lua_iscfunction(lua, -1);
  const bool isHidden = lua_rawget(lua, lua_upvalueindex(2)) == LUA_TNIL && isOfCpp;
  lua_pop(lua, 1);
  if (isHidden) {
    lua_pushnil(lua);
    lua_setfield(lua, -2, "func");
  }
  return 1;
}

// Reading may run scripts, in finalizers and hooks, so whoever closes the file meanwhile is refused. Writing runs none.
int RefuseToClose(lua_State* lua) {
  // Lua clears closef before it calls it, and a file without it counts as closed. Putting it back
  // keeps the file open and refuses the next attempt, too.
  static_cast<luaL_Stream*>(lua_touserdata(lua, 1))->closef = RefuseToClose;
  FinalizeAgain(lua);
  luaL_pushfail(lua);
  lua_pushliteral(lua, "the file is being read");
  return 2;
}

// Swaps the file's closing function for RefuseToClose as long as the guard lives. With no file, or
// one already closed, it does nothing. Guards may nest: the inner one saves and restores
// RefuseToClose, the outer one the real function.
class FileInUse {
 public:
  explicit FileInUse(luaL_Stream* file) : m_file(file && file->closef ? file : nullptr) {
    if (m_file) m_close = std::exchange(m_file->closef, RefuseToClose);
  }
  ~FileInUse() {
    if (m_file) m_file->closef = m_close;
  }
  FileInUse(const FileInUse&) = delete;
  FileInUse& operator=(const FileInUse&) = delete;

 private:
  luaL_Stream* const m_file;
  lua_CFunction m_close = nullptr;
};

// The file isn't among the arguments of io.read: Lua keeps the default input in its registry. The
// pop leaves just the arguments for the replaced function.
int Read(lua_State* lua) {
  lua_getfield(lua, LUA_REGISTRYINDEX, "_IO_input");
  const FileInUse input(static_cast<luaL_Stream*>(luaL_testudata(lua, -1, LUA_FILEHANDLE)));
  lua_pop(lua, 1);
  return CallReplaced(lua);
}

// If the first argument is no file, the guard stays empty and Lua's own function reports the
// misuse.
int ReadFile(lua_State* lua) {
  const FileInUse file(static_cast<luaL_Stream*>(luaL_testudata(lua, 1, LUA_FILEHANDLE)));
  return CallReplaced(lua);
}

// io.read and the method `read` of files are separate functions, so both are wrapped. Each
// ReplaceFunctions needs its table on top; the three values popped are io, the metatable and its
// __index.
void KeepFilesOpenWhileReading(lua_State* lua) {
  lua_getglobal(lua, "io");
  ReplaceFunctions(lua, {{"read", Read}});
  luaL_getmetatable(lua, LUA_FILEHANDLE);
  lua_getfield(lua, -1, "__index");
  ReplaceFunctions(lua, {{"read", ReadFile}});
  lua_pop(lua, 3);
}

// Makes an empty file in the data folder and returns its path, or nil. What scripts leave there goes in a later run.
int MakeTemporaryFile(lua_State* lua) {
  const std::string& folder = Application::current.persistentDataPath;
  std::string path;
  // Without a folder or a file the function returns nothing, and the prelude falls back to Lua's
  // own.
  const int file = folder.empty() ? -1 : CreateSaveFile(folder + "/temporary", path);
  if (file < 0) return 0;
  close(file);
  lua_pushlstring(lua, path.data(), path.size());
  return 1;
}

int WeakenAnchors(lua_State* lua) {
  ScriptState::Of(lua).References().Weaken(lua);
  return 0;
}

}  // namespace

// Gives the function that opens the module, without calling it. Names must match exactly.
lua_CFunction NativeModule(std::string_view name) {
  constexpr std::pair<std::string_view, lua_CFunction> modules[] = {
      {"rapidjson", OpenJson}, {"lpeg", OpenPatterns}, {"pb", OpenMessages}, {"ffi", OpenArrays}};
  for (const auto& [known, open] : modules) {
    if (known == name) return open;
  }
  throw ArgumentError("there is no native module " + std::string(name));
}

int OpenSupport(lua_State* lua) {
  lua_getglobal(lua, "Engine");
  return 1;
}

// Each round leaves the table on top again: the old function is pushed, taken in as the upvalue,
// and the closure stored under the same name. That name must already hold a C function, or
// CallReplaced has nothing to call.
void ReplaceFunctions(lua_State* lua, std::initializer_list<luaL_Reg> functions) {
  for (const luaL_Reg& function : functions) {
    lua_getfield(lua, -1, function.name);
    lua_pushcclosure(lua, function.func, 1);
    lua_setfield(lua, -2, function.name);
  }
}

// A direct call, not lua_call: the earlier function runs in the wrapper's frame, with its
// arguments and also its upvalues. So it suits functions that need no upvalues of their own; a
// wrapper wrapped again would find itself there.
int CallReplaced(lua_State* lua) {
  return lua_tocfunction(lua, lua_upvalueindex(1))(lua);
}

void CloseDoors(lua_State* lua, lua_CFunction findModule) {
  LoadTextAlone(lua);
  KeepFilesOpenWhileReading(lua);
  luaL_loadbufferx(lua, kPrelude.data(), kPrelude.size(), "=Engine", "t");
  // The order must match the names in the prelude's first line. Its one result, the set of library
  // functions, stays on the stack for the closure below.
  lua_pushcfunction(lua, IterateItems);
  lua_pushcfunction(lua, findModule);
  lua_pushcfunction(lua, WeakenAnchors);
  lua_pushcfunction(lua, MakeTemporaryFile);
  lua_call(lua, 4, 1);

  lua_getglobal(lua, "debug");
  lua_getfield(lua, -1, "getinfo");
  // The stack holds the set, `debug` and getinfo, so -3 is the set. The closure takes getinfo as
  // its first upvalue and the set as its second, as TellOfFunction expects.
  lua_pushvalue(lua, -3);
  lua_pushcclosure(lua, TellOfFunction, 2);
  lua_setfield(lua, -2, "getinfo");
  lua_pop(lua, 2);
}

}  // namespace Engine
