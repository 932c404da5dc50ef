// The scripts of content/examples/, started as their opening comments say. What they show has tests of its own.

#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <string>
#include <vector>

#include "app/GameProcess.h"
#include "engine/device/Files.h"
#include "engine/values/Format.h"
#include "server/FrameServer.h"
#include "server/GameServer.h"
#include "support/LogCapture.h"
#include "support/Repository.h"
#include "support/TemporaryFolder.h"

namespace {

std::string ExampleText(const std::string& name) {
  return Engine::Files::ReadText(InRepository("content/examples/" + name + ".lua"));
}

// Each script in the folder becomes a test without a change here. fight_room is left out because
// it takes two games, which TwoGamesMeetInTheRoom starts.
std::vector<std::string> ExamplesForOnePlayer() {
  std::vector<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator(InRepository("content/examples"))) {
    if (file.path().stem() != "fight_room") names.push_back(file.path().stem());
  }
  // directory_iterator gives no fixed order; sorting keeps that of the tests the same everywhere.
  std::ranges::sort(names);
  return names;
}

void ExpectCleanEnd(GameProcess& game) {
  // Wait comes first, so the game has ended when its log is searched.
  EXPECT_EQ(game.Wait(), 0) << game.Log();
  EXPECT_THAT(game.Log(), testing::Not(testing::ContainsRegex("\nException: |stack traceback")));
}

class Example : public testing::TestWithParam<std::string> {};

TEST_P(Example, RunsToItsEnd) {
  const std::string script = ExampleText(GetParam());
  std::string options = "--step 0.063";
  // The options follow from the script's own text: one that mentions ./run --offline is started
  // that way, and one without Application.Quit gets a limit of 50 frames, 50 * 0.063 = 3.15 in
  // game time.
  if (script.find("./run --offline") != script.npos) options += " --offline";
  if (script.find("Application.Quit") == script.npos) options += " --frames 50";
  GameProcess game(script, options);
  ExpectCleanEnd(game);
}

// The file's stem becomes part of the test's name, where googletest takes just letters, digits and
// underscores, so a new script has to be named accordingly.
INSTANTIATE_TEST_SUITE_P(Scripts, Example, testing::ValuesIn(ExamplesForOnePlayer()),
                         [](const auto& info) { return info.param; });

TEST(Examples, TwoGamesMeetInTheRoom) {
  const LogCapture log;
  const FrameServer server({.robots = {2}, .frameMs = 10});
  // The port is set in front of the example's text, so it is in place before the example's first
  // line runs.
  const std::string script =
      Engine::Format("MavoGame.GlobleConfig.s_frameServerPort = {0}\n", server.Port()) + ExampleText("fight_room");
  // The second pair meets in a room of its own.
  for (int pair = 0; pair < 2; ++pair) {
    GameProcess first(script), second(script);
    const std::vector<std::string> result = first.ReadAll();
    EXPECT_THAT(result, testing::Contains(testing::StartsWith("won"))) << first.Log();
    // Both games must print the same lines, so they have to agree on how the fight went.
    EXPECT_EQ(second.ReadAll(), result);
    ExpectCleanEnd(first);
    ExpectCleanEnd(second);
  }
}

// The other server knows no command and has no content, so the game cannot load from it.
TEST(Examples, AGameWhosePortIsTakenLoadsFromAServerOfItsOwn) {
  const LogCapture log;
  const TemporaryFolder folder;
  Engine::Files::Write(folder / "answers.json", R"({"ports": [], "commands": {}})");
  const auto other = GameServer::StartFor("127.0.0.1", 27500, folder.Path());
  GameProcess game("print(require('sample.Greeting').words)", "--step 0.02 --frames 1");
  // The updated module can't come from the other server, which has nothing to give, so the game
  // must have found another source.
  EXPECT_THAT(game.ReadLine(), testing::HasSubstr("updated"));
  ExpectCleanEnd(game);
}

}  // namespace
