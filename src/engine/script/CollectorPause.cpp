#include "engine/script/CollectorPause.h"

#include <algorithm>

#include "engine/script/ScriptState.h"

namespace Engine {

// Lua forgets at a restart how much the scripts could still allocate before the collector's next step, and takes that
// step at once. Each takes up to a millisecond, and a script may change thousands of elements in a frame. So pauses
// start no more than one for so many kilobytes, which is about how often the collector works by itself.
void CollectorPause::Resume() const {
  constexpr int kKilobytesPerStep = 400;
  lua_gc(m_lua, LUA_GCRESTART);
  const int used = lua_gc(m_lua, LUA_GCCOUNT);
  int& next = ScriptState::Of(m_lua).NextCollectorStep();
  const bool isDue = used >= next;
  next = isDue ? used + kKilobytesPerStep : std::min(next, used + kKilobytesPerStep);
  if (!isDue) lua_gc(m_lua, LUA_GCSTEP, used - next);  // a negative number puts the step off
}

}  // namespace Engine
