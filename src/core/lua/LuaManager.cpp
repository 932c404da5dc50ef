/*
 * Starts a script state, passes frame events and pauses on to functions looked up in it, and
 * retires it on a restart. OnCreated leads through Init to the modules and the function Main.
 * Static lookups go through Instance and GameLua, which yields null once UnInit has silenced the
 * state. The retiring calls belong in the order UnInit, LuaDispose, ReleaseCachedLuaEnv, so that
 * the old state stays alive until the last of them. The retired state and the traceback function
 * lie outside the component, in State.
 */
#include "core/lua/LuaManager.h"

#include "core/lua/LuaResourceLoader.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Files.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/script/ScriptReferences.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Characters.h"
#include "engine/values/Conversion.h"
#include "engine/values/DateTime.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"

using Engine::Application;
using Engine::ScriptFunction;
using Engine::ScriptTable;
using Engine::Value;

namespace {

// Reached from static functions, which have no component at hand.
struct State {
  std::shared_ptr<Engine::ScriptState> cachedLastEnv;
  ScriptFunction debugTraceback;
};

State& GetState() {
  return Engine::FreshState<State>();
}

// The global of that name when it has the kind, else an empty one.
template <class Kind>
Kind Global(const Engine::ScriptState* scripts, std::string_view name) {
  // Null scripts count as nil, so a missing host, an unknown name and a value of another kind all
  // give the same empty result.
  const Value value = scripts ? scripts->Global(name) : Value();
  const Kind* found = value.Find<Kind>();
  return found ? *found : Kind();
}

std::optional<std::string> LoadModule(std::string& name) {
  // ReadFile rewrites the name in place, and the caller of this loader sees it: "ui.login" becomes
  // "ui/login".
  const LuaResourceLoader::Bytes source = LuaResourceLoader::Instance().ReadFile(name);
  if (!source) return {};
  // A byte order mark is not Lua syntax, so it is cut off before the source is handed over.
  return std::string(Engine::WithoutByteOrderMark(Engine::TextOf(*source)));
}

void Require(const std::shared_ptr<Engine::ScriptState>& scripts, std::string_view module) {
  if (!scripts) throw Engine::NullReference("the scripts have not started");
  // The name is pasted between single quotes, giving require 'Main' for Main, so it must not
  // contain a quote itself. As require runs a module once per state, repeating this is harmless to
  // modules already loaded.
  scripts->Load("require '" + std::string(module) + "'", "chunk")();
}

}  // namespace

// ---- What others ask ----

Engine::ScriptState* LuaManager::GameLua() {
  Engine::ScriptState* scripts = Instance ? Instance->m_luaEnv.get() : nullptr;
  // A silenced state counts as none. UnInit therefore has to fetch UnInitGame before it silences
  // the references; afterwards the lookup would come back empty.
  return scripts && !scripts->References().IsSilent() ? scripts : nullptr;
}

ScriptTable LuaManager::GetLuaTable(std::string_view tableName) {
  return Global<ScriptTable>(GameLua(), tableName);
}

ScriptFunction LuaManager::GetLuaFunction(std::string_view funcName) {
  const std::vector<std::string_view> steps = Engine::Split(funcName, ".");
  // Keeps at most two steps of the name: "A.B.C" has three, so the length is 1 + 1 + 1 = 3 and
  // "A.B" is looked up. Names with one or two steps stay whole.
  const size_t length = steps.size() > 2 ? steps[0].size() + 1 + steps[1].size() : funcName.size();
  return Global<ScriptFunction>(GameLua(), funcName.substr(0, length));
}

std::optional<std::string> LuaManager::GetDebugTraceback() {
  const ScriptFunction& traceback = GetState().debugTraceback;
  return traceback ? std::optional(traceback.Invoke<std::string>()) : std::nullopt;
}

int32_t LuaManager::GetLuaMem() {
  const Engine::ScriptState* scripts = GameLua();
  return scripts ? scripts->Kilobytes() : 0;
}

// ---- The start ----

void LuaManager::OnCreated() {
  // Must come before Init, because GetLuaFunction finds the new state through Instance. Without it
  // the lookups during the start would be empty, and CallMain would report a missing Main.
  Instance = this;
  Init();
}

void LuaManager::Init() {
  InitLoader();
  m_luaEnv = Engine::ScriptState::Make();
  for (const char* module : {"rapidjson", "lpeg", "pb", "ffi"}) m_luaEnv->AddNativeModule(module);
  // Native modules and the loader are added before OnLoadFinished, whose first step is already a
  // require.
  m_luaEnv->AddLoader(LoadModule);
  OnLoadFinished();
  // An exception in a step above skips this line, so HasStarted stays false.
  m_hasStarted = true;
}

void LuaManager::InitLoader() {
  const Application& application = Application::current;
  // The order counts: FindFile takes the first folder with a match, so the two under dataPath win
  // over the one under persistentDataPath.
  AddSearchPath(application.dataPath + "/Lua");
  AddSearchPath(application.dataPath + "/Engine/Lua");
  AddSearchPath(application.persistentDataPath + "/AssetBundles/" + osDir + "/Lua");
}

void LuaManager::OnLoadFinished() {
  Require(m_luaEnv, Engine::ScriptState::kSupportModule);
  Require(m_luaEnv, "MockLua");
  // Looked up after MockLua has run and before Main does, so these must exist by now;
  // OnApplicationPause is fetched later and may come from Main.
  m_update = GetLuaFunction("Update");
  m_lateUpdate = GetLuaFunction("LateUpdate");
  m_fixedUpdate = GetLuaFunction("FixedUpdate");
  GetState().debugTraceback = GetLuaFunction("debug.traceback");
  StartMain();
}

void LuaManager::StartMain() {
  Require(m_luaEnv, "Main");
  m_applicationPause = GetLuaFunction("OnApplicationPause");
  CallMain();
}

void LuaManager::CallMain() {
  const ScriptFunction main = GetLuaFunction("Main");
  // A missing Main is reported rather than thrown, so Init still runs to its end.
  if (main.IsEmpty()) return Engine::ReportMistake("The scripts have no function Main.");
  main();
}

void LuaManager::AddSearchPath(const std::string& fullPath) {
  LuaResourceLoader::Instance().AddSearchPath(ToPackagePath(fullPath), false);
}

std::string LuaManager::ToPackagePath(std::string_view path) {
  std::string pattern = Engine::Replace(path, "\\", "/");
  // "C:\game\Lua" gives "C:/game/Lua/?.lua". An empty path gets no slash, which would turn the
  // pattern "?.lua" into one from the root.
  if (!pattern.empty() && !pattern.ends_with('/')) pattern += '/';
  return pattern + "?.lua";
}

// ---- Frames ----

void LuaManager::OnFrame() {
  m_update.Invoke(Engine::Clock::Delta(), Engine::Clock::UnscaledDelta());
  if (OpenLuaEnvTick && m_luaEnv) m_luaEnv->Tick();
}

void LuaManager::OnLateFrame() {
  m_lateUpdate.Invoke();
}

void LuaManager::OnFixedStep() {
  m_fixedUpdate.Invoke(Engine::Clock::FixedStep());
}

void LuaManager::OnPaused(bool paused) {
  m_applicationPause.Invoke(paused);
}

// ---- The end ----

void LuaManager::UnInit() {
  // Scripts that fail to end must not keep the game from starting anew.
  Engine::Guarded([] { GetLuaFunction("UnInitGame").Invoke(); });
  // Tweens, timers and loads that the scripts have started go on, and must not reach into the next session.
  if (m_luaEnv) m_luaEnv->References().Silence();
  // This function belongs to the old scripts; without it GetDebugTraceback answers with nothing
  // until OnLoadFinished fetches a new one.
  GetState().debugTraceback = {};
}

void LuaManager::LuaDispose() {
  // Shares ownership, so the state outlives this component.
  GetState().cachedLastEnv = m_luaEnv;
}

void LuaManager::ReleaseCachedLuaEnv() {
  // Emptying the slot first makes a second call do nothing. Without LuaNeedDispose the state is
  // not closed here, and just this reference to it is dropped.
  const auto scripts = std::exchange(GetState().cachedLastEnv, nullptr);
  if (scripts && LuaNeedDispose) scripts->Close(LuaReleaseInfo);
}

void LuaManager::LuaReleaseInfo(const std::string& content) {
  if (content.empty() || Const::IS_RELEASE) return;
  const std::string time = Engine::DateTime::LocalNow().Text("yyyyMMddHHmmss");
  Engine::Files::Write(Application::current.persistentDataPath + "/reloadData_" + time + ".txt", content);
}
