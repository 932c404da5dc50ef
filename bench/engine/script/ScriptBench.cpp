/*
 * Times three ways of crossing between Lua and C++, each once through the engine's bindings and
 * once through the bare Lua API. A Scripts object makes one Lua state with two globals that start
 * with the same weight: an engine component and a userdata whose metatable is built by hand. For
 * calls from Lua, Loop compiles a body into a counted loop for each side; for calls into Lua, the
 * loops are in C++. Compare gets both sides as callables.
 */
#include <lauxlib.h>
#include <lua.h>

#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneControl.h"
#include "engine/script/ScriptState.h"
#include "engine/values/TypeInfo.h"
#include "support/Compare.h"

// What crossing between scripts and C++ costs beside the Lua library used by hand.
namespace Engine {
namespace {

constexpr int kCalls = 2000;

struct Scale : Component {
  double m_weight = 3;
  double Weigh(double a, double b) { return m_weight + a * b; }
  static void Describe(TypeInfo<Scale>& type) { type.Field<&Scale::m_weight>("weight").Method<&Scale::Weigh>("Weigh"); }
};

struct PlainScale {
  double weight = 3;
};

// Raises a Lua error unless argument 1 is a userdata with this metatable, so the reference is
// valid for the callers. The check is part of what each call by hand costs.
PlainScale& PlainSelf(lua_State* lua) {
  return *static_cast<PlainScale*>(luaL_checkudata(lua, 1, "PlainScale"));
}

// The colon in plain:Weigh(4, 2.5) passes the object first, so the numbers are arguments 2 and 3;
// the result is 3 + 4 * 2.5 = 13.
int PlainWeigh(lua_State* lua) {
  const PlainScale& scale = PlainSelf(lua);
  const double a = luaL_checknumber(lua, 2);
  const double b = luaL_checknumber(lua, 3);
  lua_pushnumber(lua, scale.weight + a * b);
  return 1;
}

int PlainWeight(lua_State* lua) {
  lua_pushnumber(lua, PlainSelf(lua).weight);
  return 1;
}

class Scripts {
 public:
  // The pointer is taken from the state, so state has to stay declared before lua.
  Scripts() : state(ScriptState::Make()), lua(state->Lua()) {
    state->SetGlobal("scale", Node::Make("scale")->Add<Scale>());
    constexpr luaL_Reg functions[] = {{"Weigh", PlainWeigh}, {"Weight", PlainWeight}, {nullptr, nullptr}};
    luaL_newmetatable(lua, "PlainScale");
    luaL_newlib(lua, functions);
    lua_setfield(lua, -2, "__index");
    // Lua hands out raw memory, so the object is constructed in place. It needs no __gc, as its
    // destructor does nothing.
    new (lua_newuserdatauv(lua, sizeof(PlainScale), 0)) PlainScale;
    luaL_setmetatable(lua, "PlainScale");
    lua_setglobal(lua, "plain");
  }
  ~Scripts() { SceneControl::Reset(); }

  // The body, over and over.
  ScriptFunction Loop(const std::string& body) {
    // Locals spare the loop a look into the globals on each pass, which would blur the cost of the
    // crossing.
    return state->Load(
        "local scale, plain = scale, plain for i = 1, " + std::to_string(kCalls) + " do " + body + " end", "bench");
  }

  std::shared_ptr<ScriptState> state;
  lua_State* lua;
};

void MethodFromScript(benchmark::State& state) {
  Scripts scripts;
  const ScriptFunction own = scripts.Loop("local w = scale:Weigh(i, 2.5)");
  const ScriptFunction plain = scripts.Loop("local w = plain:Weigh(i, 2.5)");
  Compare(
      state, "ratio (at most 1)", [&] { own(); }, [&] { plain(); });
}

void FieldFromScript(benchmark::State& state) {
  Scripts scripts;
  const ScriptFunction own = scripts.Loop("local w = scale.weight");
  const ScriptFunction plain = scripts.Loop("local w = plain:Weight()");
  Compare(
      state, "ratio (at most 1)", [&] { own(); }, [&] { plain(); });
}

void ScriptFromCpp(benchmark::State& state) {
  Scripts scripts;
  lua_State* lua = scripts.lua;
  scripts.state->Run("function add(a, b) return a + b end", "bench");
  const ScriptFunction add = scripts.state->Global("add").Get<ScriptFunction>();
  lua_getglobal(lua, "add");
  // Takes the function off the stack and keeps it in the registry, so that the loop fetches it by
  // number and not by name.
  const int number = luaL_ref(lua, LUA_REGISTRYINDEX);
  double sum = 0;
  const auto own = [&] {
    for (int i = 0; i < kCalls; ++i) sum += add.Invoke<double>(double(i), 2.5);
  };
  const auto plain = [&] {
    for (int i = 0; i < kCalls; ++i) {
      lua_rawgeti(lua, LUA_REGISTRYINDEX, number);
      lua_pushnumber(lua, i);
      lua_pushnumber(lua, 2.5);
      // A call leaves one value either way, the result or the error message, so the single pop
      // below keeps the stack level.
      if (lua_pcall(lua, 2, 1, 0) == LUA_OK) sum += lua_tonumber(lua, -1);
      lua_pop(lua, 1);
    }
  };
  Compare(state, "ratio (at most 1.3)", own, plain);
  benchmark::DoNotOptimize(sum);
}

BENCHMARK(MethodFromScript)->UseManualTime()->Unit(benchmark::kMicrosecond)->Name("a script calls a method");
BENCHMARK(FieldFromScript)->UseManualTime()->Unit(benchmark::kMicrosecond)->Name("a script reads a field");
BENCHMARK(ScriptFromCpp)->UseManualTime()->Unit(benchmark::kMicrosecond)->Name("C++ calls a script function");

}  // namespace
}  // namespace Engine
