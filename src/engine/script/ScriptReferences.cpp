#include "engine/script/ScriptReferences.h"

#include <lauxlib.h>
#include <lua.h>

#include <algorithm>

#include "engine/device/Work.h"
#include "engine/script/Handle.h"
#include "engine/script/OwnershipGraph.h"
#include "engine/script/ScriptClass.h"
#include "engine/script/ScriptState.h"

namespace Engine {
namespace {

constexpr int kFewestStepsToWeaken = 128;
// Lua doesn't know of the memory behind a handle, and a cycle takes it two rounds to free. Without being told of it the
// collector would fall further behind with each round.
constexpr int kKilobytesOfHolder = 1;

const std::shared_ptr<RecordKeeper>& OwnerOf(const Place& place) {
  // A reference that is given to a view belongs to the record behind it.
  return place.keeper && place.keeper->container ? place.keeper->container : place.keeper;
}

// Where the script is that calls C++, as "file:7: ". Unlike `luaL_where` it makes no string in Lua, which could run
// finalizers.
std::string PlaceOf(lua_State* lua) {
  lua_Debug place;
  if (!lua_getstack(lua, 1, &place) || !lua_getinfo(lua, "Sl", &place) || place.currentline <= 0) return {};
  return std::string(place.short_src) + ":" + std::to_string(place.currentline) + ": ";
}

}  // namespace

ScriptAnchor::~ScriptAnchor() {
  state->References().Drop(number);
}

// C++ has reached the record without its handle, by a plain or weak pointer.
void ScriptAnchor::ReplaceWeak(lua_State* lua) const {
  lua_pop(lua, 1);
  state->References().StrengthenAll(lua);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, number);
}

long ScriptReferences::Held::Holders() const {
  long holders = anchor.use_count();
  if (const std::shared_ptr<ScriptAnchor> living = anchor.lock()) {
    for (const std::weak_ptr<void>& block : living->sharedBlocks) holders += std::max(block.use_count() - 1, 0L);
  }
  return holders;
}

ScriptReferences::ScriptReferences(ScriptState& state) : m_state(state) {
  lua_State* lua = state.Lua();
  lua_newtable(lua);
  lua_createtable(lua, 0, 1);
  lua_pushstring(lua, "k");
  lua_setfield(lua, -2, "__mode");
  lua_setmetatable(lua, -2);
  m_holders = luaL_ref(lua, LUA_REGISTRYINDEX);
}

std::shared_ptr<ScriptAnchor> ScriptReferences::Hold(lua_State* lua, int index) {
  DropWaiting();
  const void* object = lua_topointer(lua, index);
  const auto [entry, isNew] = m_numbers.try_emplace(object);
  lua_pushvalue(lua, index);
  if (isNew) {
    entry->second = luaL_ref(lua, LUA_REGISTRYINDEX);
  } else {
    lua_rawseti(lua, LUA_REGISTRYINDEX, entry->second);  // it may have been weak
    if (std::shared_ptr<ScriptAnchor> anchor = m_held[entry->second].anchor.lock()) return anchor;
  }
  const int number = entry->second;
  auto anchor = std::make_shared<ScriptAnchor>(&m_state, number, lua_istable(lua, index) ? PlaceOf(lua) : "");
  if (m_held.size() <= static_cast<size_t>(number)) m_held.resize(number + 1);
  m_held[number] = {anchor, m_receiver ? OwnerOf(*m_receiver) : nullptr, object};
  return anchor;
}

void ScriptReferences::SetReceiver(lua_State* lua, int index, const Place& record) {
  const auto found = m_numbers.find(lua_topointer(lua, index));
  if (found != m_numbers.end() && m_held[found->second].receiver.expired()) {
    m_held[found->second].receiver = record.keeper;
  }
}

void ScriptReferences::Drop(int number) {
  if (IsMainThread()) return Release(number);
  const std::lock_guard lock(m_waitingMutex);
  if (m_waiting.empty()) {
    // The main thread may handle the drop earlier, which may close the state.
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
  // The object may have been anchored again since, or its registry number reused.
  Held& held = m_held[number];
  if (!held.object || !held.anchor.expired()) return;
  m_state.Enter();
  m_numbers.erase(held.object);
  held = {};
  if (lua_State* lua = m_state.Lua()) luaL_unref(lua, LUA_REGISTRYINDEX, number);
  m_state.Leave();  // the state may end here
}

// ---- Cycles through records ----

void ScriptReferences::AddHolder(lua_State* lua) {
  // The user value is made now, so that Weaken allocates nothing that could start the collector.
  lua_newtable(lua);
  lua_setiuservalue(lua, -2, 1);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, m_holders);
  lua_pushvalue(lua, -2);
  lua_pushboolean(lua, true);
  lua_rawset(lua, -3);
  lua_pop(lua, 1);
  ++m_newHolders;
}

// Handles that wait for their finalizer are still among the keys.
template <class Visit>
void ScriptReferences::ForEachHolder(lua_State* lua, const Visit& visit) const {
  lua_checkstack(lua, LUA_MINSTACK);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, m_holders);
  lua_pushnil(lua);
  while (lua_next(lua, -2)) {
    lua_pop(lua, 1);
    Handle& handle = *static_cast<Handle*>(lua_touserdata(lua, -1));
    if (handle.place.keeper) visit(handle);
  }
  lua_pop(lua, 1);
}

void ScriptReferences::Weaken(lua_State* lua) {
  // A finalizer may run in the middle of any call; the collector answers -1 then.
  if (m_state.IsClosed() || m_state.IsReentered() || lua_gc(lua, LUA_GCISRUNNING) < 0) return;
  StrengthenAll(lua);
  OwnershipGraph graph;
  int holders = 0;
  ForEachHolder(lua, [&](const Handle& handle) {
    ++holders;
    // Otherwise a view or a part keeps the record too, and may outlive this handle.
    if (handle.place.keeper.use_count() == 1) graph.AddRoot(handle.place.keeper->record, handle.scriptClass->Info());
  });
  for (const int number : AttachToHolders(lua, graph)) {
    lua_pushboolean(lua, false);
    lua_rawseti(lua, LUA_REGISTRYINDEX, number);
  }
  m_steps = m_newHolders = 0;
  m_stepsToWeaken = kFewestStepsToWeaken + holders / 2;
}

// Returns the numbers of the anchors that now stand in user values.
std::vector<int> ScriptReferences::AttachToHolders(lua_State* lua, const OwnershipGraph& graph) {
  std::vector<int> numbers;
  // Thousands of records may share a callback, and counting its holders walks them all.
  std::unordered_map<const ScriptAnchor*, bool> decisions;
  const auto isInternal = [&](const ScriptAnchor& anchor) {
    const auto [decision, isNew] = decisions.try_emplace(&anchor);
    if (isNew) decision->second = graph.InternalHolders(anchor) == m_held[anchor.number].Holders();
    return decision->second;
  };
  ForEachHolder(lua, [&](Handle& handle) {
    lua_getiuservalue(lua, -1, 1);
    lua_Integer count = 0;
    for (const ScriptAnchor* anchor : graph.AnchorsOf(handle.place.keeper->record)) {
      if (anchor->state != &m_state || !isInternal(*anchor)) continue;
      lua_rawgeti(lua, LUA_REGISTRYINDEX, anchor->number);
      lua_rawseti(lua, -2, ++count);
      numbers.push_back(anchor->number);
    }
    handle.hasWeakAnchors = count > 0;
    lua_pop(lua, 1);
  });
  return numbers;
}

void ScriptReferences::WeakenAndStep(lua_State* lua) {
  const int newHolders = m_newHolders;
  Weaken(lua);
  if (m_newHolders == newHolders || lua_gc(lua, LUA_GCISRUNNING) != 1) return;
  m_state.Enter();
  lua_gc(lua, LUA_GCSTEP, newHolders * kKilobytesOfHolder);
  m_state.Leave();
}

void ScriptReferences::Strengthen(lua_State* lua, int handleIndex) {
  static_cast<Handle*>(lua_touserdata(lua, handleIndex))->hasWeakAnchors = false;
  lua_checkstack(lua, 2);
  lua_getiuservalue(lua, handleIndex, 1);
  for (lua_Integer i = 1; lua_rawgeti(lua, -1, i) != LUA_TNIL; ++i) {
    // The anchor may have been dropped since.
    if (const auto found = m_numbers.find(lua_topointer(lua, -1)); found != m_numbers.end()) {
      lua_rawseti(lua, LUA_REGISTRYINDEX, found->second);
    } else {
      lua_pop(lua, 1);
    }
    lua_pushnil(lua);
    lua_rawseti(lua, -2, i);
  }
  lua_pop(lua, 2);
}

void ScriptReferences::StrengthenAll(lua_State* lua) {
  ForEachHolder(lua, [&](const Handle& handle) {
    if (handle.hasWeakAnchors) Strengthen(lua, -1);
  });
}

// ---- The end of the state ----

bool ScriptReferences::IsHeldOutside() const {
  OwnershipGraph graph;
  ForEachHolder(m_state.Lua(),
                [&](const Handle& handle) { graph.AddRoot(handle.place.keeper->record, handle.scriptClass->Info()); });
  return std::ranges::any_of(m_held, [&](const Held& held) {
    const long holders = held.Holders();
    const std::shared_ptr<ScriptAnchor> anchor = held.anchor.lock();
    if (!anchor || graph.InternalHolders(*anchor) == holders) return false;
    // A holder that no description shows is taken to be the record that got the reference.
    const std::shared_ptr<RecordKeeper> receiver = held.receiver.lock();
    return holders > 1 || !receiver || (receiver->record.use_count() > 1 && !graph.IsInternal(receiver->record));
  });
}

std::string ScriptReferences::Report() const {
  lua_State* lua = m_state.Lua();
  std::string report;
  for (size_t number = 0; number < m_held.size(); ++number) {
    const std::shared_ptr<ScriptAnchor> anchor = m_held[number].anchor.lock();
    if (!anchor) continue;
    anchor->Push(lua);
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
