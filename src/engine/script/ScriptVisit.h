#pragma once

#include <lua.h>

#include "engine/script/ScriptState.h"

namespace Engine {

// C++ at work in a script state from outside, on the stack of its main thread. The state stays open meanwhile, and the
// top of the stack is put back at the end.
//
// Scripts run only inside of Call, which catches their errors. Any other error would end the innermost call that Lua
// knows of, perhaps that of a coroutine, and leave variables of this stack open for functions that run later. So nobody
// makes the text of an error here, or reads a table in a way that could call a metamethod.
class ScriptVisit {
 public:
  // With room for so many values.
  explicit ScriptVisit(ScriptState& state, size_t values = LUA_MINSTACK)
      : lua(state.Lua()), m_state(state), m_top(lua_gettop(lua)) {
    constexpr size_t kAlwaysThere = 4;
    const int needed = static_cast<int>(values) + LUA_MINSTACK;
    if (values > kAlwaysThere && !lua_checkstack(lua, needed)) ThrowNoRoom();
    m_state.Enter();
    lua_pushcfunction(lua, AddStack);
  }
  ~ScriptVisit() {
    lua_settop(lua, m_top);
    m_state.Leave();  // the state may end here
  }
  ScriptVisit(const ScriptVisit&) = delete;
  ScriptVisit& operator=(const ScriptVisit&) = delete;

  // Calls the function below its arguments, which are on top of the stack, and leaves the results in their place. An
  // error of the scripts is thrown as ScriptError, with its stack.
  void Call(int arguments, int results) const {
    if (lua_pcall(lua, arguments, results, m_top + 1) != LUA_OK) ThrowError();
  }

  int First() const { return m_top + 2; }  // the index of the first value that is pushed

  lua_State* const lua;

 private:
  static int AddStack(lua_State* lua);  // the message handler
  [[noreturn]] static void ThrowNoRoom();
  [[noreturn]] void ThrowError() const;

  ScriptState& m_state;
  const int m_top;
};

}  // namespace Engine
