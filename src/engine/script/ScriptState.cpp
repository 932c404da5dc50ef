#include "engine/script/ScriptState.h"

#include <lauxlib.h>
#include <lua.h>
#include <lualib.h>

#include <algorithm>
#include <new>
#include <random>
#include <utility>

#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/device/Work.h"
#include "engine/script/Listing.h"
#include "engine/script/Modules.h"
#include "engine/script/ScriptMemory.h"
#include "engine/script/ScriptObjects.h"
#include "engine/script/ScriptReferences.h"
#include "engine/script/ScriptValues.h"
#include "engine/script/ScriptVisit.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

ScriptState& ScriptState::Of(lua_State* lua) {
  return **static_cast<ScriptState**>(lua_getextraspace(lua));
}

namespace {

// States that were set aside and still live. The list outlives all that may close one of them.
std::vector<ScriptState*>& Aside() {
  static std::vector<ScriptState*>& states = *new std::vector<ScriptState*>;
  return states;
}

std::vector<ScriptState*>& All() {
  static std::vector<ScriptState*>& states = *new std::vector<ScriptState*>;
  return states;
}

int g_closingStates = 0;  // their finalizers may be running

bool IsAnyScriptRunning() {
  const auto isRunning = [](const ScriptState* state) {
    lua_Debug function;
    return state->Lua() && lua_getstack(state->Lua(), 0, &function);
  };
  return g_closingStates > 0 || std::ranges::any_of(All(), isRunning);
}

// C++ may since have dropped a record that it shared with the scripts, and there is no notification of that.
void EndAside() {
  for (ScriptState* state : std::vector<ScriptState*>(Aside())) {
    state->Enter();
    state->Leave();
  }
}

// The random numbers of scripts follow the program's, so that a run with a known seed repeats them.
void SeedRandomNumbers(lua_State* lua) {
  lua_getglobal(lua, "math");
  lua_getfield(lua, -1, "randomseed");
  lua_pushinteger(lua, Random::Shared().Below(0, INT32_MAX));
  lua_call(lua, 1, 0);
  lua_pop(lua, 1);
}

}  // namespace

std::shared_ptr<ScriptState> ScriptState::Make() {
  EndAside();
  const std::shared_ptr<ScriptState> state(new ScriptState, SetAside);
  state->OpenLibraries();
  return state;
}

ScriptState::ScriptState()
    : m_memory(std::make_unique<ScriptMemory>()), m_lua(lua_newstate(ScriptMemory::Resize, m_memory.get())) {
  if (!m_lua) throw std::bad_alloc();
  All().push_back(this);
  lua_atpanic(m_lua, Panic);
  lua_setwarnf(m_lua, Warn, this);
  if (g_handleMark == 0) g_handleMark = std::random_device()() | uint64_t{std::random_device()()} << 32 | 1;
  // Coroutines inherit it.
  *static_cast<ScriptState**>(lua_getextraspace(m_lua)) = this;
  luaL_openlibs(m_lua);
  SeedRandomNumbers(m_lua);
  m_references = std::make_unique<ScriptReferences>(*this);
  m_objects = std::make_unique<ScriptObjects>(m_lua);
}

ScriptState::~ScriptState() {
  std::erase(Aside(), this);
  std::erase(All(), this);
}

// For errors in what C++ does in a state outside of any call. The program ends after this.
int ScriptState::Panic(lua_State* lua) {
  const char* const message = lua_tostring(lua, -1);
  Log::Error(std::string("An error of a script was not caught: ") + (message ? message : "no message"));
  return 0;
}

// Lua's `warn` writes to the log, a line in pieces. Like Lua's own it is silent until a script calls warn("@on").
void ScriptState::Warn(void* state, const char* piece, int isContinued) {
  std::optional<std::string>& line = static_cast<ScriptState*>(state)->m_warning;
  const std::string_view text = piece;
  if (!isContinued && (!line || line->empty()) && text.starts_with('@')) {
    if (text == "@on") line.emplace();
    if (text == "@off") line.reset();
  } else if (line) {
    line->append(text);
    if (!isContinued) Log::Warning(std::exchange(*line, {}));
  }
}

void ScriptState::OpenLibraries() {
  m_objects->AddClasses(m_lua);
  luaL_getsubtable(m_lua, LUA_REGISTRYINDEX, LUA_PRELOAD_TABLE);
  lua_pushcfunction(m_lua, OpenSupport);
  lua_setfield(m_lua, -2, kSupportModule);
  lua_pop(m_lua, 1);
  CloseDoors(m_lua, Guarded<FindModule>);
}

// ---- Running ----

ScriptFunction ScriptState::Load(std::string_view chunk, const std::string& name) {
  if (!m_lua) throw ScriptError("the script state was closed");
  const ScriptVisit visit(*this);
  // Text only: a precompiled chunk could break out of the interpreter.
  if (luaL_loadbufferx(m_lua, chunk.data(), chunk.size(), ("@" + name).c_str(), "t") != LUA_OK) {
    throw ScriptError(lua_tostring(m_lua, -1));
  }
  return ScriptFunction(m_references->Hold(m_lua, -1));
}

std::string ScriptState::Run(std::string_view chunk, const std::string& name) {
  try {
    Load(chunk, name)();
  } catch (const ScriptError& error) {
    return error.Message() + (error.Stack().empty() ? "" : "\n" + error.Stack());
  }
  return {};
}

Value ScriptState::Global(std::string_view path) const {
  if (!m_lua) return {};
  const ScriptVisit visit(Of(m_lua));
  const size_t dot = path.find('.');
  lua_pushglobaltable(m_lua);
  lua_pushlstring(m_lua, path.data(), std::min(dot, path.size()));
  lua_rawget(m_lua, -2);
  const Value value = ToValue(m_lua, -1);
  if (dot == path.npos) return value;
  const ScriptTable* table = value.Find<ScriptTable>();
  return table ? table->Get(path.substr(dot + 1)) : Value();
}

void ScriptState::SetGlobal(const std::string& name, const Value& value) {
  if (!m_lua) return;
  const ScriptVisit visit(*this);
  lua_pushglobaltable(m_lua);
  PushText(m_lua, name);
  PushValue(m_lua, value);
  lua_rawset(m_lua, -3);
}

// ---- Modules ----

// Lua's `require` asks this for a module that isn't loaded. It answers with the chunk, or a text for the error message.
int ScriptState::FindModule(lua_State* lua) {
  ScriptState& state = Of(lua);
  const std::string asked = luaL_checkstring(lua, 1);
  for (const Loader& loader : state.m_loaders) {
    std::string name = asked;
    const std::optional<std::string> source = loader(name);
    if (!source) continue;
    if (luaL_loadbufferx(lua, source->data(), source->size(), ("@" + name).c_str(), "t") != LUA_OK) {
      throw ScriptError(lua_tostring(lua, -1));
    }
    lua_pushstring(lua, name.c_str());
    return 2;
  }
  lua_pushfstring(lua, "no module '%s' in the content", asked.c_str());
  return 1;
}

void ScriptState::AddNativeModule(std::string_view name) {
  const ScriptVisit visit(*this);
  luaL_getsubtable(m_lua, LUA_REGISTRYINDEX, LUA_PRELOAD_TABLE);
  PushText(m_lua, name);
  lua_pushcfunction(m_lua, NativeModule(name));
  lua_rawset(m_lua, -3);
}

// ---- The collector ----

int32_t ScriptState::Kilobytes() const {
  return m_lua ? lua_gc(m_lua, LUA_GCCOUNT) : 0;
}
int32_t ScriptState::CollectorPause() const {
  if (!m_lua) return 0;
  // Lua returns the pause only when it is set.
  const int percent = lua_gc(m_lua, LUA_GCSETPAUSE, 0);
  lua_gc(m_lua, LUA_GCSETPAUSE, percent);
  return percent;
}
void ScriptState::SetCollectorPause(int32_t percent) {
  if (m_lua) lua_gc(m_lua, LUA_GCSETPAUSE, percent);
}
void ScriptState::SetCollectorStep(int32_t percent) {
  if (m_lua) lua_gc(m_lua, LUA_GCSETSTEPMUL, percent);
}
void ScriptState::CollectGarbage() {
  if (!m_lua) return;
  m_references->Weaken(m_lua);
  const ScriptVisit visit(*this);  // finalizers may ask for the state's end
  lua_gc(m_lua, LUA_GCCOLLECT);
}
void ScriptState::Tick() {
  m_references->DropWaiting();
  if (m_lua) m_references->WeakenIfDue(m_lua);
  EndAside();
}

// ---- Closing and setting aside ----

void ScriptState::Close(std::function<void(const std::string&)> report) {
  if (!m_lua || m_isClosing) return;
  m_report = std::move(report);
  Enter();
  m_isEnding = m_isClosing = true;
  Leave();
}

void ScriptState::SetAside(ScriptState* state) {
  if (!IsMainThread() || IsAnyScriptRunning()) return Post([state] { SetAside(state); });
  Aside().push_back(state);
  state->Enter();
  state->m_isEnding = state->m_isAbandoned = true;
  // Garbage may hold references, and the collector of a state that nobody calls never runs.
  if (state->m_lua && !state->m_references->IsSilent() && state->m_references->IsHeldOutside()) state->CollectGarbage();
  state->Leave();
}

// Runs when C++ leaves a state that is to be closed, and again at each later exit until it is closed.
//
// Its finalizers run then. When a script of another state has dropped the last reference, C++ may be in the middle of
// changing the list that held it, which they could change as well. So a state set aside ends when no script runs.
void ScriptState::End() {
  if (m_isAbandoned && m_lua && IsAnyScriptRunning()) return Post(EndAside);
  ++m_visits;  // destructors that run with the state's end may re-enter it
  if (m_lua && (m_isClosing || m_references->IsSilent() || !m_references->IsHeldOutside())) {
    // References that only garbage holds must not be reported.
    if (m_report) CollectGarbage();
    const std::string held = m_report ? m_references->Report() : "";
    CloseNow();
    if (m_report) std::exchange(m_report, nullptr)(held);
  }
  --m_visits;
  if (m_isAbandoned && m_references->Count() == 0) delete this;
}

void ScriptState::CheckThread() {
  if (IsMainThread()) return;
  Log::Error("A script was called outside the main thread");
  std::abort();
}

void ScriptState::CloseNow() {
  // Finalizers may still drop references, and must not call back into the state.
  lua_State* lua = std::exchange(m_lua, nullptr);
  ++g_closingStates;
  lua_close(lua);
  --g_closingStates;
  m_memory.reset();
}

namespace {

Array<std::string> SearchReference(std::string_view word) {
  const std::string path = Application::current.dataPath + "/reference/members.txt";
  if (!Files::Exists(path)) throw InputOutputError("The build has not written the reference: there is no " + path);
  return FindInReference(Files::ReadText(path), word);
}

}  // namespace

void ScriptState::Describe(TypeInfo<ScriptState>& type) {
  type.Property<&ScriptState::Kilobytes>("kilobytes")
      .Method<&ScriptState::CollectGarbage>("CollectGarbage")
      // A line for each class and member that scripts reach, in a form for tools.
      .Method<[] { return Array<std::string>(ListMembers(ClassRegistry::Instance())); }>("ListMembers")
      // What the reference says of a class, or of all members that have the word in their line or comment.
      .Method<&SearchReference>("ListMembers");
}

}  // namespace Engine
