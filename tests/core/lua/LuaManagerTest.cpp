/*
 * Runs small Lua scripts through a real LuaManager and reads what they did from the Lua global
 * log, which Say appends to. Scripts come from resource files of a temporary world or from a map
 * that plays the part of downloaded packages. The later tests follow a state through its shutdown,
 * where functions still held must go dead, and drive script waits by setting the clock and
 * stepping frames. Much of this is reached through static members, so a test has to create its
 * manager before it asks for globals.
 */
#include "core/lua/LuaManager.h"

#include <gmock/gmock.h>

#include "core/bus/Manager.h"
#include "core/files/PackageFiles.h"
#include "core/lua/LuaResourceLoader.h"
#include "core/lua/LuaWaitSeconds.h"
#include "core/settings/Const.h"
#include "engine/device/ClockControl.h"
#include "engine/device/Files.h"
#include "engine/scene/FrameLoop.h"
#include "engine/script/ScriptState.h"
#include "support/GameWorld.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The fixture is itself the PackageFiles port, so modules the loader asks for are answered from
// the map downloaded.
class LuaTest : public testing::Test, PackageFiles {
 protected:
  std::optional<std::vector<uint8_t>> LoadBytes(std::string_view package, std::string_view asset) override {
    const auto found = downloaded.find(std::string(package) + "/" + std::string(asset));
    if (found == downloaded.end()) return {};
    return std::vector<uint8_t>(found->second.begin(), found->second.end());
  }

  // Both files have to exist before the manager is added, because adding it already runs them: a
  // missing Main is reported without any frame being stepped. MockLua.lua defines log and Say,
  // which Main.lua then uses.
  LuaManager* Run(const std::string& mock, const std::string& main) {
    world.Write("resources/Lua/MockLua.lua", "log = '' function Say(what) log = log .. what .. ' ' end " + mock);
    world.Write("resources/Lua/Main.lua", main);
    return World::Make("Game")->Add<LuaManager>();
  }
  static std::string Global(std::string_view name) { return LuaManager::GameLua()->Global(name).Text(); }

  GameWorld world;
  std::map<std::string, std::string> downloaded;
  // Declared after downloaded, so it is destroyed first and the port is unplugged while the map
  // still exists.
  ScopedPort<PackageFiles> plug{this};
};

TEST_F(LuaTest, ScriptsStartInOrderAndGetFrames) {
  Run("function Update(delta, unscaled) Say(delta .. '/' .. unscaled) end function LateUpdate() Say('late') end",
      "function Main() Say('main') end function FixedUpdate() Say('too late') end "
      "function OnApplicationPause(paused) Say(tostring(paused)) end");
  world.Step(1, 0.5, 0.25);
  Engine::FrameLoop::SetPaused(true);
  world.Step(1, 0.5, 0.25);
  EXPECT_EQ(Global("log"), "main 0.5/0.25 late true 0.5/0.25 late ");
}

TEST_F(LuaTest, AMissingMainIsOneLine) {
  Run("", "");
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error), ElementsAre("The scripts have no function Main."));
}

TEST_F(LuaTest, DownloadedModulesWinOverBuiltInOnes) {
  world.Write("resources/Lua/a/b/c.lua", "Say('built in') return ...");
  world.Write("resources/Lua/a/b/d.lua", "Say('built in')");
  downloaded["lua/a%b%c.lua"] = "\xEF\xBB\xBFSay('downloaded') error('here')";
  Run("", "function Main() require 'a.b.d' local ok, text = pcall(require, 'a.b.c') Say(text) end");
  EXPECT_THAT(Global("log"), HasSubstr("built in downloaded a/b/c:1: here"));
  // ReadFile changes its argument to the path form even when it finds nothing.
  std::string name = "no.such";
  EXPECT_FALSE(LuaResourceLoader::Instance().ReadFile(name));
  EXPECT_EQ(name, "no/such");
}

TEST_F(LuaTest, FunctionsAreFoundByPath) {
  Run("tbl = { fn = function() return 1 end } function fn() return 2 end", "function Main() end");
  // The path ends at the first function it meets, so the surplus ".x" is ignored and tbl.fn is
  // returned.
  EXPECT_EQ(LuaManager::GetLuaFunction("tbl.fn.x")().AsInt32(), 1);
  EXPECT_EQ(LuaManager::GetLuaFunction("fn")().AsInt32(), 2);
  EXPECT_TRUE(LuaManager::GetLuaFunction("tbl.none").IsEmpty());
  EXPECT_TRUE(LuaManager::GetLuaTable("fn").IsEmpty());
  EXPECT_THAT(LuaManager::GetDebugTraceback().value_or(""), HasSubstr("stack traceback"));
  EXPECT_GT(LuaManager::GetLuaMem(), 0);
}

TEST_F(LuaTest, LocalFilesAreFoundByPatterns) {
  // Backslashes become slashes and one at the end is dropped before "/?.lua" is added. An empty
  // folder gets no slash, as that would turn the pattern into an absolute path.
  EXPECT_EQ(LuaManager::ToPackagePath("\\x\\"), "/x/?.lua");
  EXPECT_EQ(LuaManager::ToPackagePath("/x"), "/x/?.lua");
  EXPECT_EQ(LuaManager::ToPackagePath(""), "?.lua");

  world.Write("second/ui/a.lua", "two");
  LuaResourceLoader& loader = LuaResourceLoader::Instance();
  const std::string first = LuaManager::ToPackagePath((world.folder / "first").string());
  const std::string second = LuaManager::ToPackagePath((world.folder / "second").string());
  EXPECT_TRUE(loader.AddSearchPath(second, false));
  // The flag true puts a pattern in front of the others, so first is asked before second. Adding a
  // known pattern again returns false.
  EXPECT_TRUE(loader.AddSearchPath(first, true));
  EXPECT_FALSE(loader.AddSearchPath(second, true));
  EXPECT_EQ(loader.ReadLocalFileStr("ui/a.lua"), "two");
  // The same name gives "two" before this file exists and "one" after it, so the search is made
  // anew for each reading.
  world.Write("first/ui/a.lua", "one");
  EXPECT_EQ(loader.ReadLocalFileStr("ui/a"), "one");
  // FindFile completes an absolute path without checking that the file exists; only reading it
  // fails.
  EXPECT_EQ(loader.FindFile("/none"), "/none.lua");
  EXPECT_EQ(loader.FindFile(""), "");
  EXPECT_FALSE(loader.ReadLocalFile("/none"));
  EXPECT_TRUE(loader.RemoveSearchPath(first));
  EXPECT_EQ(loader.ReadLocalFileStr("ui/a"), "two");
}

// The way of a restart in place, with a function of the old scripts still held.
class LuaEndTest : public LuaTest, public testing::WithParamInterface<bool> {};

TEST_P(LuaEndTest, NobodyCallsTheOldStateThatWaitsForTheNextLoading) {
  Const::IS_RELEASE = false;
  LuaManager::LuaNeedDispose = GetParam();
  LuaManager* old = Run("",
                        "function Main() end function UnInitGame() Say('end') error('still') end "
                        "function Held() return 5 end");
  Engine::ScriptFunction held = LuaManager::GetLuaFunction("Held");
  EXPECT_EQ(held().AsInt32(), 5);
  const Engine::ScriptState* scripts = LuaManager::GameLua();
  // UnInit runs UnInitGame, and the error raised there is logged without stopping the shutdown.
  // The state itself lives on, so scripts can still be read, but GameLua gives null and the held
  // function answers null instead of entering it.
  old->UnInit();
  EXPECT_EQ(scripts->Global("log").Text(), "end ");
  EXPECT_TRUE(held.IsDead() && held().IsNull());
  EXPECT_EQ(LuaManager::GameLua(), nullptr);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), ElementsAre(HasSubstr("still")));
  old->LuaDispose();
  Engine::Destroy(old);
  world.Step();
  EXPECT_EQ(LuaManager::GameLua(), nullptr);
  EXPECT_EQ(LuaManager::GetLuaMem(), 0);

  // This call finally lets go of the old state. Only with LuaNeedDispose set does a report file
  // appear.
  LuaManager::ReleaseCachedLuaEnv();
  EXPECT_TRUE(held.IsDead());
  const auto reports = [&] { return Engine::Files::ListFiles(world.folder.Path(), ".txt"); };
  if (GetParam()) {
    EXPECT_THAT(reports(), ElementsAre("reloadData_20200913122640.txt"));
  } else {
    EXPECT_THAT(reports(), IsEmpty());
  }
}

INSTANTIATE_TEST_SUITE_P(DisposeOrForget, LuaEndTest, testing::Bool());

TEST_F(LuaTest, ScriptsThatWaitTooEarlyGetAnError) {
  Run("", "function Main() ok, error = pcall(LuaWaitSeconds.Init, LuaManager.GameLua) end");
  EXPECT_THAT(Global("error"), HasSubstr("The managers have not started."));
}

TEST_F(LuaTest, WaitsOfScriptsComeBackByNumber) {
  Manager::MakeManagerObj();
  Run("", "function Main() LuaWaitSeconds.Init(LuaManager.GameLua) end function CheckCoroutine(i) Say(i) end");
  // The clock is set first, then five frames run, so one with a number divisible by five is among
  // them, the same boundary the loop further down steps to.
  const auto stepTo = [&](double time) {
    Engine::ClockControl::SetRealTime(time);
    world.Step(5);
  };
  EXPECT_EQ(LuaWaitSeconds::AddWaitSeconds(1), 0);
  EXPECT_EQ(LuaWaitSeconds::AddWaitSeconds(2), 1);
  EXPECT_EQ(LuaWaitSeconds::AddWaitSeconds(9), 2);
  // Only 1 is a wait in use; -1 and 3 lie outside the three slots and must be ignored. The next
  // wait then gets the free number 1.
  for (const int32_t index : {1, -1, 3}) LuaWaitSeconds::RemoveWait(index);
  EXPECT_EQ(LuaWaitSeconds::AddWaitSeconds(3), 1);
  stepTo(0.9);
  EXPECT_EQ(Global("log"), "");
  // The removed wait of 2 seconds would be due by now. Only 0 is reported, so number 1 stands for
  // the new wait of 3 seconds.
  stepTo(2.5);
  EXPECT_EQ(Global("log"), "0 ");
  stepTo(4);
  EXPECT_EQ(Global("log"), "0 1 ");

  // A wait for nothing ends with the frame, when the clock has moved on.
  while (Engine::Clock::FrameNumber() % 5 != 0) world.Step();
  // Number 0 is free again because its wait has been reported.
  EXPECT_EQ(LuaWaitSeconds::AddWaitSeconds(0), 0);
  Engine::ClockControl::SetRealTime(4.5);
  world.Step();
  EXPECT_EQ(Global("log"), "0 1 0 ");
}

}  // namespace
