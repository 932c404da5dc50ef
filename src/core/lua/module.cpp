/*
 * Lists which members of the Lua host, the module loader and the coroutine waits are described
 * under which names, and adds these classes to a registry. Each Describe fills the TypeInfo of its
 * own class, and DescribeLua is the entry point that DescribeCore calls. A member left out of
 * these lists gets no description here.
 */
#include "core/module.h"
#include "core/lua/LuaManager.h"
#include "core/lua/LuaResourceLoader.h"
#include "core/lua/LuaWaitSeconds.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Fields.h"

void LuaManager::Describe(Engine::TypeInfo<LuaManager>& type) {
  using L = LuaManager;
  Engine::DescribeFields<&L::Instance, &L::LuaNeedDispose, &L::debugDelegateBridgeRelease, &L::OpenLuaEnvTick,
                         &L::osDir>(type);
  // GameLua is a property backed by a function, so it can turn null after UnInit. Init, UnInit and
  // LuaDispose are left out of the list.
  type.Property<&GameLua>("GameLua")
      .Method<&GetLuaTable>("GetLuaTable")
      .Method<&GetLuaFunction>("GetLuaFunction")
      .Method<&GetDebugTraceback>("GetDebugTraceback")
      .Method<&GetLuaMem>("GetLuaMem")
      .Method<&SetLuaNeedDispose>("SetLuaNeedDispose")
      .Method<&SetDebugBridgeRelease>("SetDebugBridgeRelease")
      .Method<&ReleaseCachedLuaEnv>("ReleaseCachedLuaEnv")
      .Method<&L::LoadLuaFiles>("LoadLuaFiles")
      .Method<&L::AddSearchPath>("AddSearchPath")
      .Method<&ToPackagePath>("ToPackagePath");
}

void LuaResourceLoader::Describe(Engine::TypeInfo<LuaResourceLoader>& type) {
  using L = LuaResourceLoader;
  // Instance returns a reference, so a small lambda turns it into a pointer to the one loader.
  type.Property<[]() { return &Instance(); }>("Instance")
      .Method<&L::AddSearchPath>("AddSearchPath")
      .Method<&L::RemoveSearchPath>("RemoveSearchPath")
      .Method<&L::ReadFile>("ReadFile")
      .Method<&L::ReadDownLoadFile>("ReadDownLoadFile")
      .Method<&L::ReadResourceFile>("ReadResourceFile")
      .Method<&L::ReadLocalFile>("ReadLocalFile")
      .Method<&L::FindFile>("FindFile")
      .Method<&L::ReadFileStr>("ReadFileStr")
      .Method<&L::ReadDownLoadFileStr>("ReadDownLoadFileStr")
      .Method<&L::ReadResourceFileStr>("ReadResourceFileStr")
      .Method<&L::ReadLocalFileStr>("ReadLocalFileStr");
}

void LuaWaitSeconds::Describe(Engine::TypeInfo<LuaWaitSeconds>& type) {
  type.Method<&Init>("Init")
      .Method<&AddWaitSeconds>("AddWaitSeconds")
      .Method<&RemoveWait>("RemoveWait")
      .Method<&CheckWait>("CheckWait");
}

void LuaWaitSecondsHelper::Describe(Engine::TypeInfo<LuaWaitSecondsHelper>& type) {
  // OnFrame and the private routine CheckAtEndOfFrame are not listed.
  type.Method<&LuaWaitSecondsHelper::CheckForEndOfFrame>("CheckForEndOfFrame");
}

// A further class needs both a Describe of its own and a line here.
void DescribeLua(Engine::ClassRegistry& registry) {
  registry.Add<LuaManager>();
  registry.Add<LuaResourceLoader>();
  registry.Add<LuaWaitSeconds>();
  registry.Add<LuaWaitSecondsHelper>();
}
