#include "engine/script/CollectorPause.h"

#include <algorithm>

#include "engine/script/ScriptState.h"

namespace Engine {
namespace {

constexpr int64_t kKilobyte = 1024, kBytesPerStep = 400 * kKilobyte;

int64_t BytesInUse(lua_State* lua) {
  return lua_gc(lua, LUA_GCCOUNT) * kKilobyte + lua_gc(lua, LUA_GCCOUNTB);
}

}  // namespace

// Lua forgets at a restart how much the scripts could still allocate before the collector's next step, and takes that
// step as soon as they allocate anything. Each takes up to a millisecond, and a script may change thousands of elements
// in a frame. So pauses start no more than one for so many bytes, which is about how often the collector works by
// itself. One that is due stays so until it was taken: scripts may allocate nothing between two pauses.
void CollectorPause::Begin() const {
  lua_gc(m_lua, LUA_GCSTOP);
  ScriptState::CollectorSteps& steps = ScriptState::Of(m_lua).StepsAfterPauses();
  if (!steps.isDue) return;
  const int64_t used = BytesInUse(m_lua);
  if (used != steps.usedAtEnd) steps.next = used + kBytesPerStep;
}

void CollectorPause::End() const {
  lua_gc(m_lua, LUA_GCRESTART);
  ScriptState::CollectorSteps& steps = ScriptState::Of(m_lua).StepsAfterPauses();
  steps.usedAtEnd = BytesInUse(m_lua);
  steps.next = std::min(steps.next, steps.usedAtEnd + kBytesPerStep);
  const auto kilobytesLeft = static_cast<int>((steps.next - steps.usedAtEnd) / kKilobyte);
  steps.isDue = kilobytesLeft <= 0;
  if (!steps.isDue) lua_gc(m_lua, LUA_GCSTEP, -kilobytesLeft);  // a negative number puts the step off
}

}  // namespace Engine
