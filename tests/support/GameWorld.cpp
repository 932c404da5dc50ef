/*
 * Adds scripts and resources to the plain world. Script calls go through Scripts(), which picks
 * the state they run in, so the same test code works with and without a LuaManager.
 */
#include "support/GameWorld.h"

#include "engine/content/Resources.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Error.h"
#include "support/LinkedFolders.h"
#include "support/Repository.h"

GameWorld::GameWorld() {
  LinkedFolders::LoadSecrets();
  Engine::Resources::SetFolder(folder / "resources");
}

// Runs before the base class resets the scene, so the world's own state is closed while the nodes
// still exist.
GameWorld::~GameWorld() {
  if (m_scripts) m_scripts->Close();
}

Engine::ScriptState& GameWorld::Scripts() {
  // The reference doesn't keep the hosted state alive: it is good only while something else owns
  // that state.
  if (const auto hosted = LinkedFolders::HostedScripts()) return *hosted;
  if (!m_scripts) {
    m_scripts = Engine::ScriptState::Make();
    for (const char* module : {"rapidjson", "lpeg", "pb", "ffi"}) m_scripts->AddNativeModule(module);
  }
  return *m_scripts;
}

void GameWorld::StartScripts(std::string_view main) {
  const Engine::ClassInfo* host = Engine::ClassRegistry::Instance().Find("LuaManager");
  if (!host) throw Engine::ArgumentError("StartScripts needs a test program that links core/.");
  // Both modules are on disk before the component is added, so it can find them from its first
  // moment.
  Write("resources/Lua/MockLua.lua", "function Main() end");
  Write("resources/Lua/Main.lua", main);
  Make("Game")->Add(*host);
}

Engine::Value GameWorld::Evaluate(std::string_view lua) {
  return Scripts().Load(lua, "test")();
}

std::string GameWorld::ErrorOf(std::string_view lua) {
  const std::string error = Scripts().Run(lua, "test");
  // Without a line break find gives npos, and substr then keeps the whole text.
  return error.substr(0, error.find('\n'));
}

void GameWorld::UseResourcesOfGame() {
  Engine::Resources::SetFolder(InRepository("content/resources"));
}
