#pragma once

#include <lua.h>

namespace Engine {

// While it lives, the collector rests. Otherwise it may run a script's finalizer whenever C++ makes a string or a table
// for Lua. That finalizer could close the very file that is being read, or clear the list to one of whose elements C++
// has the address.
class CollectorPause {
 public:
  // Where the scripts have stopped the collector themselves, and in a finalizer, there is nothing to do.
  explicit CollectorPause(lua_State* lua, bool isNeeded = true)
      : m_lua(isNeeded && lua_gc(lua, LUA_GCISRUNNING) == 1 ? lua : nullptr) {
    if (m_lua) Begin();
  }
  ~CollectorPause() {
    if (m_lua) End();
  }
  CollectorPause(const CollectorPause&) = delete;
  CollectorPause& operator=(const CollectorPause&) = delete;

 private:
  void Begin() const;
  void End() const;

  lua_State* const m_lua;
};

}  // namespace Engine
