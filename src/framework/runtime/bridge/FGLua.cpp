/*
 * Passes events of the fight game to script functions and finds script tables and functions for
 * the program. Init must run first: it looks up one function for each event and keeps them in a
 * shared state, from which RaiseLuaEvent takes them. Without a function an event does nothing and
 * yields nil. GetLuaTable and GetLuaFun keep what they find in the same state, so the next Init
 * drops their caches as well.
 */
#include "framework/runtime/bridge/FGLua.h"

#include <array>
#include <chrono>
#include <optional>

#include "base/runtime/GameMistakes.h"
#include "core/lua/LuaManager.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/config/stage/MonsterTables.h"
#include "framework/runtime/entities/KeyMgr.h"

namespace MavoGame {
namespace {

using LuaEvent = FGLua::EnumLuaFunction;

struct CachedLuaFunctions {
  Engine::ScriptTable table;  // keeps the key's address from being used again
  Engine::Dictionary<std::string, Engine::ScriptFunction> byName;
};

struct FGLuaState {
  Engine::Ref<LuaManager> host;  // whose state the table belongs to
  Engine::ScriptTable _FGCSharpCallLuaTable;
  // Has a slot for End too, 12 in all, because Init goes through all enumerators and uses their
  // numbers as indexes.
  std::array<Engine::ScriptFunction, static_cast<size_t>(LuaEvent::End) + 1> _dicLuaFunc;
  std::optional<Engine::Random> m_rand;
  Engine::Dictionary<std::string, Engine::ScriptTable> luaTableDic;
  Engine::Dictionary<const Engine::ScriptAnchor*, CachedLuaFunctions> luaFunctionDic;
};

FGLuaState& Bridge() {
  return Engine::FreshState<FGLuaState>();
}

// A field that is missing or holds something else gives an empty function, which callers test for.
Engine::ScriptFunction FunctionOfTable(const Engine::ScriptTable& table, std::string_view name) {
  const Engine::Value field = table.Get(name);
  return field.Is<Engine::ScriptFunction>() ? field.Get<Engine::ScriptFunction>() : Engine::ScriptFunction();
}

Engine::Value RaiseLuaEvent(LuaEvent event, std::initializer_list<Engine::Value> arguments = {}) {
  // A copy, because the script may end the bridge while it runs.
  const Engine::ScriptFunction function = Bridge()._dicLuaFunc[static_cast<size_t>(event)];
  if (!function) return {};
  return Engine::Guarded(Engine::Value(), [&] { return function({arguments.begin(), arguments.size()}); });
}

Engine::ScriptTable FollowTablePath(std::string_view path) {
  const std::vector<std::string_view> segments = Engine::Split(path, ":");
  // Only the first name is looked up as a table. If it is missing, that is logged and the result
  // is nil, while a later step that fails throws.
  Engine::ScriptTable table = LuaManager::GetLuaTable(segments[0]);
  if (!table) {
    LogMistake("GetLuaTable", "Lua中不存{0} table", {segments[0]});
    return {};
  }
  for (const std::string_view name : std::span(segments).subspan(1)) {
    const Engine::ScriptFunction method = FunctionOfTable(table, name);
    const Engine::Value self = table;
    // The table is passed as the only argument, as Lua's colon call does. For "a:b:c", b gets a,
    // and c gets the table that b returned.
    const Engine::Value result = method ? method({&self, 1}) : Engine::Value();
    if (!result.Is<Engine::ScriptTable>()) {
      throw Engine::NullReference(std::string(path) + ": \"" + std::string(name) +
                                  "\" is no function that returns a table");
    }
    table = result.Get<Engine::ScriptTable>();
  }
  return table;
}

}  // namespace

void FGLua::Init() {
  if (!LuaManager::Instance) return;
  FGLuaState& state = Bridge();
  // A new LuaManager may run Init again without OnLuaDestroy; under the same one, OnLuaDestroy
  // must have cleared the table first.
  if (state._FGCSharpCallLuaTable && state.host == LuaManager::Instance) {
    throw Engine::DuplicateKey("FGLua.Init has already run in this script state");
  }
  // Checked before the state is reset, so a failed Init leaves the earlier state as it was.
  const Engine::ScriptTable table = LuaManager::GetLuaTable("FGCSharpCallLua");
  if (!table) throw Engine::NullReference("the scripts have no table FGCSharpCallLua");

  state = {};
  state.host = LuaManager::Instance;
  state._FGCSharpCallLuaTable = table;
  // Seeded from the clock, so the numbers differ from run to run and cannot be replayed.
  state.m_rand.emplace(std::chrono::system_clock::now().time_since_epoch().count());
  for (const Engine::EnumMember& event : Engine::EnumOf<LuaEvent>().Members()) {
    // The enumerator's name is the key in the script table, so renaming one changes which function
    // is called.
    state._dicLuaFunc[event.number] = FunctionOfTable(table, event.name);
  }
}

void FGLua::OnLuaDestroy() {
  // This callback is kept outside the bridge's state, so it has to be dropped separately.
  if (KeyMgr* keys = KeyMgr::Instance()) keys->Updatefunc = nullptr;
  Bridge()._dicLuaFunc = {};
  Bridge()._FGCSharpCallLuaTable = {};
  // From here until the next Init, GetRand throws.
  Bridge().m_rand.reset();
}

void FGLua::OnBattleEnd() {
  MapId = 0;
  IsPause = false;
}

void FGLua::FixedUpdate() {
  RaiseLuaEvent(LuaEvent::FixedUpdate);
}

void FGLua::LateUpdate() {
  RaiseLuaEvent(LuaEvent::LateUpdate);
}

void FGLua::PauseOrResume(bool isPause, bool isForce) {
  RaiseLuaEvent(LuaEvent::PauseOrResume, {isPause, isForce});
}

void FGLua::ForceLeaveMapDestroy(bool bForce, bool needSwitchGame) {
  RaiseLuaEvent(LuaEvent::ForceLeaveMapDestroy, {bForce, needSwitchGame});
}

void FGLua::EnterFightGame() {
  RaiseLuaEvent(LuaEvent::EnterFightGame);
}

void FGLua::BeginShot() {
  RaiseLuaEvent(LuaEvent::BeginShot);
}

void FGLua::StartGame() {
  RaiseLuaEvent(LuaEvent::StartGame);
}

void FGLua::StartEditClient() {
  RaiseLuaEvent(LuaEvent::StartEditClient);
}

bool FGLua::CurShotsOver() {
  const Engine::Value result = RaiseLuaEvent(LuaEvent::CurShotsOver);
  // Scripts may answer with a boolean or a number: true and 1 count as over, while 0, nil and a
  // failed call do not.
  return result.AsBool().value_or(result.AsDouble().value_or(0) != 0);
}

void FGLua::SetPlayer(std::shared_ptr<HeroCsvData> csv, int32_t hp, Engine::Vector3 pos) {
  RaiseLuaEvent(LuaEvent::SetPlayer, {Engine::ForScript(csv), hp, pos});
}

void FGLua::AddMonster(std::shared_ptr<MonsterCSV> csv, int32_t hp, Engine::Vector3 pos) {
  RaiseLuaEvent(LuaEvent::AddMonster, {Engine::ForScript(csv), hp, pos});
}

int32_t FGLua::GetRand(int32_t nMin, int32_t nMax) {
  if (!Bridge().m_rand) throw Engine::NullReference("FGLua.GetRand needs FGLua.Init");
  if (nMax < nMin) throw Engine::RangeError("FGLua.GetRand: the maximum is less than the minimum");
  // 3 and 6 can give 3, 4 or 5.
  return Bridge().m_rand->Below(nMin, nMax);
}

Engine::ScriptTable FGLua::GetLuaTable(std::string_view className, bool mulLayerFun) {
  // A cached table that no longer tests as valid is looked up again. A cached path is returned
  // without calling its methods once more.
  if (const Engine::ScriptTable* cached = Bridge().luaTableDic.Find(className); cached && *cached) return *cached;
  const Engine::ScriptTable table = mulLayerFun ? FollowTablePath(className) : LuaManager::GetLuaTable(className);
  // Only tables that were found are kept, so one that the scripts define later is still picked up.
  if (table) return Bridge().luaTableDic.Set(std::string(className), table);
  // FollowTablePath has already logged a missing first table, so this avoids a second report.
  if (!mulLayerFun) LogMistake("DoLuaFun", "Lua中不存{0}类", {className});
  return {};
}

Engine::ScriptFunction FGLua::GetLuaFun(const Engine::ScriptTable& luaTable, std::string_view functionName) {
  if (luaTable) {
    // Functions are cached by table and then by name, since two tables can have different
    // functions of the same name.
    const CachedLuaFunctions* known = Bridge().luaFunctionDic.Find(luaTable.Anchor().get());
    if (const Engine::ScriptFunction* cached = known ? known->byName.Find(functionName) : nullptr) return *cached;
    if (const Engine::ScriptFunction function = FunctionOfTable(luaTable, functionName)) {
      CachedLuaFunctions& functions = Bridge().luaFunctionDic[luaTable.Anchor().get()];
      functions.table = luaTable;
      // Once cached, the function is returned even if the script later puts another into that
      // field.
      return functions.byName[functionName] = function;
    }
  }
  // Reached for a nil table as well as for a missing function.
  LogMistake("DoLuaFun", "Lua中 不存{0}函数", {functionName});
  return {};
}

}  // namespace MavoGame
