#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/ScriptReference.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class ScriptState;
}  // namespace Engine

// Hosts the game's scripts. Being added to a node, it makes a script state, runs the modules "MockLua" and "Main" and
// the function Main, and from then on calls the scripts' Update, LateUpdate and FixedUpdate, which "MockLua" must have
// defined, and OnApplicationPause.
//
// A restart in place asks the scripts to end (UnInit), after which nobody calls them any more. It sets their state
// aside (LuaDispose), and lets go of it when the next loading is over (ReleaseCachedLuaEnv).
class LuaManager : public Engine::Component {
 public:
  // The host of the scripts.
  static inline Engine::Ref<LuaManager> Instance;
  // After a reload, report who still held functions of the old scripts.
  static inline bool LuaNeedDispose = false;
  // Only kept.
  static inline bool debugDelegateBridgeRelease = false;
  // Let the script state clean up in each frame.
  static inline bool OpenLuaEnvTick = false;
  // LuaResourceLoader::FindFile also looks in "Lua" of this folder in "AssetBundles". Read when the scripts start.
  static inline std::string osDir = "Android";

  static Engine::ScriptState* GameLua();  // null without a live host, and once UnInit has run
  // A table of the scripts by its name; for scripts nil when there is none. "Shop.prices" is one in a global table.
  static Engine::ScriptTable GetLuaTable(std::string_view tableName);
  // A function of the scripts by its name, or nil. "DataDocm.GetFieldCustom" is one in a global table.
  static Engine::ScriptFunction GetLuaFunction(std::string_view funcName);
  // The scripts' present stack as text, or nil when none runs.
  static std::optional<std::string> GetDebugTraceback();
  static int32_t GetLuaMem();  // in kilobytes
  // Sets `LuaNeedDispose`.
  static void SetLuaNeedDispose(bool value) { LuaNeedDispose = value; }
  // Sets `debugDelegateBridgeRelease`.
  static void SetDebugBridgeRelease(bool value) { debugDelegateBridgeRelease = value; }

  void Init();
  bool HasStarted() const { return m_hasStarted; }  // Init has run to its end, without a script error
  void InitLoader();
  // Runs the modules with which scripts start, unless they have run, and calls Main. The program does so by itself.
  void LoadLuaFiles() { OnLoadFinished(); }
  // Each of these calls the next.
  void OnLoadFinished();
  void StartMain();
  void CallMain();
  // Lets LuaResourceLoader.FindFile and ReadLocalFile look in this folder, too. `require` doesn't.
  void AddSearchPath(const std::string& fullPath);
  // The pattern by which modules are looked for in a folder: "a/b" gives "a/b/?.lua".
  static std::string ToPackagePath(std::string_view path);

  void UnInit();
  void LuaDispose();
  // Lets go of the scripts from before a reload, as MVUINew.LoadingOver does.
  static void ReleaseCachedLuaEnv();
  // Reports the script references that were still held when the state closed. Only development builds write it down.
  static void LuaReleaseInfo(const std::string& content);
  void Destroy() { m_applicationPause = {}; }

  void OnCreated() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnFixedStep() override;
  void OnPaused(bool paused) override;
  void OnQuitting() override { Destroy(); }

  static void Describe(Engine::TypeInfo<LuaManager>& type);

 private:
  std::shared_ptr<Engine::ScriptState> m_luaEnv;
  Engine::ScriptFunction m_update, m_lateUpdate, m_fixedUpdate, m_applicationPause;
  bool m_hasStarted = false;
};
