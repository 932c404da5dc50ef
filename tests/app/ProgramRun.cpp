/*
 * Runs the game program inside a test, offline, with its data below the world's folder. Each set
 * of options builds on the one before: first the basic ones, then a frame count and a step, then a
 * copied content folder with a longer main script. PlayExample joins such options with an example
 * script and a player component, and hands back the trace that was left in the world.
 */
#include "app/ProgramRun.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "app/GameProgram.h"
#include "engine/device/Files.h"
#include "engine/device/WebControl.h"
#include "server/GameServer.h"  // what Start returns
#include "support/Repository.h"

namespace {

Options BasicOptions(const World& world) {
  Options options;
  options.content = InRepository("content");
  options.data = world.folder / "data";
  options.offline = true;
  return options;
}

}  // namespace

void StartProgram(const World& world) {
  // Nobody listens there, and a busy machine takes long to say so.
  Engine::WebControl::SetFake("http://127.0.0.1:27500/get_ip", {200, R"({"ip":"10.0.0.7"})"});
  GameProgram::Start(BasicOptions(world));
}

Options OfflineOptions(const World& world, int frames) {
  Options options = BasicOptions(world);
  options.frames = frames;
  options.step = 0.02;
  return options;
}

Options OfflineOptions(const World& world, int frames, std::string_view mainScript) {
  Options options = OfflineOptions(world, frames);
  options.content = world.folder / "content";
  // The next step appends to Main.lua, and the repository's own file must stay as it is. Without
  // copy_symlinks the copy would follow links and duplicate what they lead to. A file that already
  // exists makes the copy throw, so a world can take this overload once.
  std::filesystem::copy(InRepository("content"), options.content,
                        std::filesystem::copy_options::recursive | std::filesystem::copy_options::copy_symlinks);
  Engine::Files::Append(options.content + "/resources/Lua/Main.lua", mainScript);
  return options;
}

Printed RunProgram(const Options& options) {
  testing::internal::CaptureStdout();
  testing::internal::CaptureStderr();
  // An expectation and not an assertion, so that after a failure both captures are still ended and
  // their text reaches the caller.
  EXPECT_EQ(GameProgram::Run(options), 0);
  return {testing::internal::GetCapturedStdout(), testing::internal::GetCapturedStderr()};
}

std::vector<std::string> PlayExample(const std::string& example, const std::function<void(Engine::Node&)>& addPlayer) {
  World world;
  Engine::Node* player = world.Make("player");
  Engine::Scene::KeepThroughScenes(*player);
  addPlayer(*player);
  // The frame count is a limit for a player that gets stuck; otherwise the player quits the
  // program itself.
  Options options = OfflineOptions(world, 5000);
  options.script = InRepository("content/examples/" + example);
  EXPECT_EQ(GameProgram::Run(options), 0);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::IsEmpty());
  return world.TakeTrace();
}
