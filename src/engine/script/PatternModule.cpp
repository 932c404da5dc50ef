#include <lauxlib.h>

#include <algorithm>
#include <cstdlib>
#include <initializer_list>
#include <utility>

#include "engine/script/Modules.h"
#include "engine/script/ScriptObjects.h"

extern "C" {

int luaopen_lpeg(lua_State* lua);

// LPeg calls this in place of lua_pushlstring. It pushes the text of a capture onto the values of those inside, and has
// made room for the innermost alone.
const char* PushCapturedText(lua_State* lua, const char* text, size_t size) {
  if (!lua_checkstack(lua, LUA_MINSTACK)) luaL_error(lua, "too many captures");
  return lua_pushlstring(lua, text, size);
}

}  // extern "C"

// LPeg for scripts. They are downloaded, and it trusts its callers.
namespace Engine {
namespace {

// LPeg counts the nodes of a pattern in 32 bits, and writes behind one that has more. A character takes two. The code
// of so many stays far below ScriptMemory's limit, at which LPeg would keep a part of it, and run that.
constexpr lua_Integer kMostNodes = 1 << 22;

void CheckSize(lua_State* lua, lua_Integer nodes) {
  if (nodes > kMostNodes) luaL_error(lua, "the pattern is longer than %d characters", static_cast<int>(kMostNodes / 2));
}

lua_Integer Magnitude(lua_State* lua, int index) {
  return std::abs(std::clamp(lua_tointeger(lua, index), -kMostNodes, kMostNodes));
}

// At least as many nodes as LPeg makes of a value.
lua_Integer CountNodes(lua_State* lua, int index) {
  constexpr lua_Integer kNodeSize = 8;
  switch (lua_type(lua, index)) {
    case LUA_TNUMBER:
      return 2 * Magnitude(lua, index);
    case LUA_TSTRING:
      return 2 * lua_rawlen(lua, index);
    case LUA_TUSERDATA:
      return lua_rawlen(lua, index) / kNodeSize;
    default:
      return 2;
  }
}

// Counts the nodes of a grammar, and replaces it by a copy: while LPeg reads it, finalizers could add rules to it.
lua_Integer CopyGrammar(lua_State* lua, int index) {
  lua_Integer nodes = 0;
  lua_newtable(lua);
  lua_pushnil(lua);
  while (lua_next(lua, index)) {
    nodes += 1 + CountNodes(lua, -1);
    lua_pushvalue(lua, -2);
    lua_insert(lua, -2);
    lua_rawset(lua, -4);
  }
  lua_replace(lua, index);
  return nodes;
}

lua_Integer ReadPattern(lua_State* lua, int index) {
  return lua_istable(lua, index) ? CopyGrammar(lua, index) : CountNodes(lua, index);
}

// Makes a pattern from one or two others.
template <int patterns>
int Combine(lua_State* lua) {
  lua_Integer nodes = 0;
  for (int i = 1; i <= patterns; ++i) nodes += ReadPattern(lua, i);
  CheckSize(lua, nodes);
  return CallReplaced(lua);
}

// Makes -(-p) of #p. LPeg's own forgets what match-time captures have left on the stack, and then ends the program.
int LookAhead(lua_State* lua) {
  Combine<1>(lua);
  lua_replace(lua, 1);
  return Combine<1>(lua);
}

int Repeat(lua_State* lua) {
  constexpr int kNodesBetween = 3;
  CheckSize(lua, (Magnitude(lua, 2) + 1) * (ReadPattern(lua, 1) + kNodesBetween));
  return CallReplaced(lua);
}

// The patterns that are being matched, the last one first. Their functions may run the collector.
struct RunningMatch {
  explicit RunningMatch(const void* pattern) : pattern(pattern), before(std::exchange(last, this)) {}
  ~RunningMatch() { last = before; }
  RunningMatch(const RunningMatch&) = delete;
  RunningMatch& operator=(const RunningMatch&) = delete;

  const void* const pattern;
  const RunningMatch* const before;
  static inline const RunningMatch* last = nullptr;
};

int Match(lua_State* lua) {
  const RunningMatch match(lua_touserdata(lua, 1));
  if (!match.pattern) return Combine<1>(lua);
  FinalizeAgain(lua);  // matching compiles it anew after its finalizer has run
  return CallReplaced(lua);
}

int EndPattern(lua_State* lua) {
  for (const RunningMatch* match = RunningMatch::last; match; match = match->before) {
    if (match->pattern != lua_touserdata(lua, 1)) continue;
    FinalizeAgain(lua);
    return 0;
  }
  return CallReplaced(lua);
}

}  // namespace

// Scripts see the operators of LPeg's patterns, but not their finalizer.
int OpenPatterns(lua_State* lua) {
  if (luaL_getmetatable(lua, "lpeg-pattern") == LUA_TTABLE) {  // opened before
    lua_getfield(lua, -1, "__index");
    return 1;
  }
  luaopen_lpeg(lua);
  ReplaceFunctions(lua, {{"match", Match},
                         {"P", Combine<1>},
                         {"B", Combine<1>},
                         {"C", Combine<1>},
                         {"Cf", Combine<1>},
                         {"Cg", Combine<1>},
                         {"Cmt", Combine<1>},
                         {"Cs", Combine<1>},
                         {"Ct", Combine<1>},
                         {"ptree", Combine<1>}});
  luaL_getmetatable(lua, "lpeg-pattern");
  const std::initializer_list<luaL_Reg> operators = {
      {"__mul", Combine<2>}, {"__add", Combine<2>}, {"__sub", Combine<2>}, {"__div", Combine<1>},
      {"__unm", Combine<1>}, {"__len", LookAhead},  {"__pow", Repeat}};
  lua_getfield(lua, -1, "__unm");  // which LookAhead calls
  lua_setfield(lua, -2, "__len");
  ReplaceFunctions(lua, operators);
  ReplaceFunctions(lua, {{"__gc", EndPattern}});
  lua_newtable(lua);
  lua_getfield(lua, -2, "__index");
  lua_setfield(lua, -2, "__index");
  for (const luaL_Reg& shown : operators) {
    lua_getfield(lua, -2, shown.name);
    lua_setfield(lua, -2, shown.name);
  }
  lua_setfield(lua, -2, "__metatable");
  lua_pop(lua, 1);
  return 1;
}

}  // namespace Engine
