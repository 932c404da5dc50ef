#include "engine/script/ScriptReferences.h"

#include <lauxlib.h>
#include <lua.h>

#include <algorithm>

#include "engine/device/Work.h"
#include "engine/script/Handle.h"
#include "engine/script/ScriptState.h"

namespace Engine {

ScriptAnchor::~ScriptAnchor() {
  state->References().Drop(number);
}

ScriptReferences::ScriptReferences(ScriptState& state) : m_state(state) {
  lua_newtable(state.Lua());
  m_numbers = luaL_ref(state.Lua(), LUA_REGISTRYINDEX);
}

std::shared_ptr<ScriptAnchor> ScriptReferences::Hold(lua_State* lua, int index) {
  DropWaiting();
  index = lua_absindex(lua, index);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, m_numbers);
  lua_pushvalue(lua, index);
  const bool isKnown = lua_rawget(lua, -2) == LUA_TNUMBER;
  int number = static_cast<int>(lua_tointeger(lua, -1));
  lua_pop(lua, 1);
  if (isKnown) {
    if (std::shared_ptr<ScriptAnchor> anchor = m_held[number].anchor.lock()) {
      lua_pop(lua, 1);
      return anchor;
    }
  } else {
    lua_pushvalue(lua, index);
    number = luaL_ref(lua, LUA_REGISTRYINDEX);
    lua_pushvalue(lua, index);
    lua_pushinteger(lua, number);
    lua_rawset(lua, -3);
  }
  lua_pop(lua, 1);

  std::string madeAt;
  if (lua_istable(lua, index)) {
    luaL_where(lua, 1);
    madeAt = lua_tostring(lua, -1);
    lua_pop(lua, 1);
  }
  auto anchor = std::make_shared<ScriptAnchor>(&m_state, number, std::move(madeAt));
  if (m_held.size() <= static_cast<size_t>(number)) m_held.resize(number + 1);
  if (!m_held[number].isTaken) ++m_count;
  m_held[number] = {anchor, {}, true};
  if (m_receiver && m_receiver->keeper) {
    // Who gives something to a view gives it to the record behind it.
    const std::shared_ptr<RecordKeeper>& container = m_receiver->keeper->container;
    m_held[number].receiver = container ? container : m_receiver->keeper;
  }
  return anchor;
}

void ScriptReferences::Drop(int number) {
  if (IsMainThread()) return Release(number);
  const std::lock_guard lock(m_waitingMutex);
  if (m_waiting.empty()) {
    // The main thread may come by earlier, and the state end with that.
    Post([this, life = std::weak_ptr<void>(m_life)] {
      if (!life.expired()) DropWaiting();
    });
  }
  m_waiting.push_back(number);
  m_hasWaiting = true;
}

void ScriptReferences::DropAll() {
  std::vector<int> waiting;
  {
    const std::lock_guard lock(m_waitingMutex);
    waiting.swap(m_waiting);
    m_hasWaiting = false;
  }
  m_state.Enter();
  for (const int number : waiting) Release(number);
  m_state.Leave();
}

void ScriptReferences::Release(int number) {
  // The object may have been taken up again since, or its number have gone to another one.
  Held& held = m_held[number];
  if (!held.isTaken || !held.anchor.expired()) return;
  m_state.Enter();
  held = {};
  --m_count;
  if (lua_State* lua = m_state.Lua()) {
    lua_rawgeti(lua, LUA_REGISTRYINDEX, m_numbers);
    lua_rawgeti(lua, LUA_REGISTRYINDEX, number);
    lua_pushnil(lua);
    lua_rawset(lua, -3);
    lua_pop(lua, 1);
    luaL_unref(lua, LUA_REGISTRYINDEX, number);
  }
  m_state.Leave();  // the state may end here
}

bool ScriptReferences::IsHeldOutside() const {
  return std::ranges::any_of(m_held, [](const Held& held) {
    const std::shared_ptr<ScriptAnchor> anchor = held.anchor.lock();
    if (!anchor) return false;
    const std::shared_ptr<RecordKeeper> receiver = held.receiver.lock();
    const bool hasOneHolder = anchor.use_count() == 2;  // and this function
    return !receiver || receiver->record.use_count() > 1 || !hasOneHolder;
  });
}

std::string ScriptReferences::Report() const {
  lua_State* lua = m_state.Lua();
  std::string report;
  for (size_t number = 0; number < m_held.size(); ++number) {
    const std::shared_ptr<ScriptAnchor> anchor = m_held[number].anchor.lock();
    if (!anchor) continue;
    lua_rawgeti(lua, LUA_REGISTRYINDEX, static_cast<lua_Integer>(number));
    if (lua_isfunction(lua, -1)) {
      lua_Debug place;
      lua_getinfo(lua, ">S", &place);
      report += std::string("function ") + place.short_src + ":" + std::to_string(place.linedefined) + "\n";
    } else {
      lua_pop(lua, 1);
      report += "table " + anchor->madeAt + "\n";
    }
  }
  return report;
}

}  // namespace Engine
