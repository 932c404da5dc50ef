#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/script/ScriptState.h"
#include "support/ScopedPort.h"
#include "support/World.h"

// A World in which the game can run: the secrets are loaded, and there is a script state with the classes of all
// folders that the test links. The built-in resources are the files that the test writes below "resources/".
//
//   GameWorld world;
//   Plugged<RecordingSink> sink;
//   world.SetGlobal("door", world.Make("door")->Add<Door>());
//   EXPECT_EQ(world.Run("door:Open() return door.isOpen"), "True");
class GameWorld : public World {
 public:
  GameWorld();
  ~GameWorld();

  // The state of the LuaManager while one lives, else the world's own, which is made at its first use.
  Engine::ScriptState& Scripts();
  // Adds a LuaManager to a new node "Game", with this text as the module "Main": for code that calls script functions
  // by name. Only in tests that link core/.
  void StartScripts(std::string_view main = "");

  // The chunk's first result. An error in the script is thrown, and so fails the test.
  Engine::Value Evaluate(std::string_view lua);
  std::string Run(std::string_view lua) { return Evaluate(lua).Text(); }
  // The first line of the chunk's error; empty when it has none.
  std::string ErrorOf(std::string_view lua);
  void SetGlobal(const std::string& name, const Engine::Value& value) { Scripts().SetGlobal(name, value); }

  static void UseResourcesOfGame();  // content/resources in place of the test's own

 private:
  std::shared_ptr<Engine::ScriptState> m_scripts;
};
