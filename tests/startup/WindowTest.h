/*
 * Builds the UI root with its plugins inside a GameWorld and gives tests short ways to send
 * messages, tap nodes and listen to replies. The constructor first puts a private copy of the
 * resources in place, then starts the managers and registers the plugins, and last clears the log.
 * Messages go out through MsgManager and are followed by a few frames, after which a test reads
 * the window, `heard` or the log.
 */
#pragma once

#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <initializer_list>
#include <string>
#include <vector>

#include "assets/legacy/ResourceManager.h"
#include "core/bus/Manager.h"
#include "core/bus/MsgManager.h"
#include "core/settings/ConfigUtil.h"
#include "engine/content/Resources.h"
#include "engine/device/Files.h"
#include "startup/LoadingRecords.h"
#include "startup/NativeWindow.h"
#include "support/GameWorld.h"
#include "support/Repository.h"
#include "support/ScopedPort.h"
#include "telemetry/ServerLog.h"
#include "ui/root/windows/RootPluginWindows.h"
#include "ui/widgets/WidgetsOfRoot.h"

// The UI root with the five native plugins, on a copy of the sample's resources.
class WindowTest : public testing::Test, ServerLog {
 protected:
  WindowTest() {
    namespace fs = std::filesystem;
    fs::create_directories(world.folder / "resources");
    // The copy lies in the world's own folder, so ChangeResource can rewrite files without
    // touching the repository.
    for (const std::string part : {"/prefab", "/Config", "/fonts", "/texture", "/animation"}) {
      fs::copy(InRepository("content/resources" + part), world.folder / ("resources" + part),
               fs::copy_options::recursive | fs::copy_options::copy_symlinks);
    }
    Engine::Resources::SetFolder(world.folder / "resources");
    HoldBehaviourRecords();
    ConfigUtil::Init();
    Manager::MakeManagerObj();
    ResourceManager::Init();
    MVUIManager::Init();
    GamePlugin::PluginRegister();
    Manager::PluginRegister();
    world.Run("heard = {}");
    // What the setup logged is dropped, so the destructor and CountErrors judge what happens from
    // here on.
    world.log.Clear();
  }
  // Runs before the members are destroyed, so the log can still be read. An exception logged at
  // any point of a test fails it, even if the test does not look for one.
  ~WindowTest() override { EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::IsEmpty()); }

  void ChangeResource(const std::string& file, std::string_view what, std::string_view by) {
    const std::string text = Engine::Files::ReadText(world.folder / ("resources/" + file));
    // Guards against a resource that no longer holds the text: the replacement would change
    // nothing and the test would prove nothing. ASSERT leaves this function only, and the calling
    // test goes on.
    ASSERT_THAT(text, testing::HasSubstr(std::string(what)));
    world.Write("resources/" + file, Engine::Replace(text, what, by));
  }
  void Send(std::string_view key, const Engine::Table& parameters = {}) {
    MsgManager::Broadcast(key, parameters);
    world.Step(3);
  }
  void Tap(const NativeWindow& window, const std::string& name) {
    window.Touch(name);
    world.Step(5);
  }

  // `body` is that of a script function, which gets the message's table as `t`.
  void Handle(const std::string& key, const std::string& body) {
    // The script is evaluated to a function value first, and that is what gets registered.
    MsgManager::AddScriptListener(key, world.Evaluate("return function(t) " + body + " end"));
  }
  // Keys are put between single quotes in the script, so they must not contain one themselves.
  void Hear(std::initializer_list<std::string> keys) {
    for (const std::string& key : keys) Handle(key, "table.insert(heard, '" + key + "')");
  }
  std::string TakeHeard() { return world.Run("local text = table.concat(heard, ' ') heard = {} return text"); }
  int CountErrors(std::string_view words) const {
    return std::ranges::count_if(world.log.Texts(Engine::LogType::Error),
                                 [&](const std::string& line) { return line.find(words) != line.npos; });
  }

  // The order of the members matters. The log and the objects that the ports point to are built
  // before the ports, and the ports before `world`, so they are in place when the world starts and
  // outlast it at the end.
  std::vector<std::string> operationLog;
  ScopedPort<ServerLog> serverLog{this};
  RootPluginWindows pluginWindows;
  WidgetsOfRoot widgets;
  ScopedPort<PluginWindows> windowsPort{&pluginWindows};
  ScopedPort<RootWidgets> widgetsPort{&widgets};
  GameWorld world;
  const NativeWindow dialog{"Error"};

 private:
  int32_t Send(std::string_view content, int32_t, const Answer&, const Answer&) override {
    operationLog.emplace_back(content);
    return 0;
  }
};
