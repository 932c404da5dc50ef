#pragma once

#include <string>
#include <string_view>

struct lua_State;

namespace Engine {

// One Lua state with the standard library, in which the game's scripts live.
class ScriptState {
 public:
  ScriptState();
  ~ScriptState();
  ScriptState(const ScriptState&) = delete;
  ScriptState& operator=(const ScriptState&) = delete;

  // Runs a chunk under a name. The answer is empty after success, else the message with the stack.
  std::string Run(std::string_view chunk, const std::string& name);

  lua_State* Lua() const { return m_lua; }

 private:
  lua_State* m_lua;
};

}  // namespace Engine
