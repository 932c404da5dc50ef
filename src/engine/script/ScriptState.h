#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

struct lua_State;

namespace Engine {

class ClassInfo;
class ScriptMemory;
class ScriptObjects;
class ScriptReferences;

// One Lua state in which the game's scripts live, with all described classes in it. Main thread only.
//
// It ends in one of two ways. Whoever only lets go of it sets it aside: functions that C++ still holds go on working,
// and it closes when the last of them is dropped. Close() ends it at once: what is still held is dead from then on, and
// calling it does nothing.
class ScriptState : public std::enable_shared_from_this<ScriptState> {
 public:
  static std::shared_ptr<ScriptState> Make();
  ScriptState(const ScriptState&) = delete;
  ScriptState& operator=(const ScriptState&) = delete;

  // Runs a chunk under a name. The answer is empty after success, else the message with the stack.
  std::string Run(std::string_view chunk, const std::string& name);
  // The chunk as a function; throws ScriptError when it doesn't compile.
  ScriptFunction Load(std::string_view chunk, const std::string& name);

  // Looks up a global such as "Update", or a dotted path such as "debug.traceback". Null when there is none.
  Value Global(std::string_view path) const;
  void SetGlobal(const std::string& name, const Value& value);

  // Loaders are asked in order when a script requires a module. One answers with the source, or with nothing. It may
  // rewrite the name, which then names the chunk.
  using Loader = std::function<std::optional<std::string>(std::string& name)>;
  void AddLoader(Loader loader) { m_loaders.push_back(std::move(loader)); }
  // Lets scripts require a native module: "rapidjson", "lpeg", "pb" or "ffi". Throws ArgumentError for others.
  void AddNativeModule(std::string_view name);
  // What must be required before all other modules.
  static constexpr const char* kSupportModule = "Engine";

  // The memory that the scripts use, in kilobytes.
  int32_t Kilobytes() const;
  int32_t CollectorPause() const;  // percent
  void SetCollectorPause(int32_t percent);
  void SetCollectorStep(int32_t percent);
  // Frees all memory that the scripts no longer use, at once.
  void CollectGarbage();
  // Call periodically: releases references dropped on other threads, cycles through records, and states set aside that
  // nobody needs any more.
  void Tick();

  // The report names the references that are still held and where they were made; it is empty when there are none.
  // While a script runs, closing waits for its end.
  void Close(std::function<void(const std::string&)> report = {});
  bool IsClosed() const { return !m_lua; }

  // For those who build on the Lua library itself.
  lua_State* Lua() const { return m_lua; }
  static ScriptState& Of(lua_State* lua);
  ScriptObjects& Objects() const { return *m_objects; }
  ScriptReferences& References() const { return *m_references; }

  static void Describe(TypeInfo<ScriptState>& type);

  // Bracket everything that C++ does in the state, so that it isn't closed meanwhile.
  void Enter() {
#ifdef DEBUG_CHECKS
    CheckThread();
#endif
    ++m_visits;
  }
  void Leave() {
    if (--m_visits == 0 && m_isEnding) End();
  }
  // A script has called C++, which has come back into the state.
  bool IsReentered() const {
    return m_visits > 1;
  }

 private:
  ScriptState();
  ~ScriptState();
  static void SetAside(ScriptState* state);  // when nobody holds the state itself any more
  static int FindModule(lua_State* lua);
  void OpenLibraries();
  void End();
  static void CheckThread();
  void CloseNow();
  static int Panic(lua_State* lua);
  static void Warn(void* state, const char* piece, int isContinued);

  std::unique_ptr<ScriptMemory> m_memory;
  lua_State* m_lua;
  std::unique_ptr<ScriptReferences> m_references;
  std::unique_ptr<ScriptObjects> m_objects;
  std::vector<Loader> m_loaders;
  std::function<void(const std::string&)> m_report;
  std::optional<std::string> m_warning;  // the line that is being written; nothing while warnings are off
  int m_visits = 0;
  bool m_isEnding = false;     // set together with one of the next two
  bool m_isClosing = false;    // close at once
  bool m_isAbandoned = false;  // close when nothing outside needs it
};

// While set, it is called for each member that a script calls or reads.
using CallListener = std::function<void(const ClassInfo& info, std::string_view member)>;
void SetCallListener(CallListener listener);

}  // namespace Engine
