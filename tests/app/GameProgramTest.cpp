/*
 * Runs GameProgram::Run inside the test's own process on small Lua scripts and compares its exit
 * code, its captured output and its log. A test writes its script with SetScript, adjusts the
 * options and calls Run, which fills `output` and `errors` anew each time. Tests that expect an
 * exception call GameProgram::Run directly, so that no capture of the output is left open. Two of
 * the tests also start a GameServer and pass its port in the options.
 */
#include "app/GameProgram.h"

#include <gmock/gmock.h>

#include "app/FolderLock.h"
#include "app/ProgramRun.h"
#include "cardbattle/buffs/core/BuffRules.h"
#include "engine/device/Files.h"
#include "engine/values/Text.h"
#include "server/GameServer.h"
#include "support/Repository.h"
#include "support/World.h"

using testing::HasSubstr;

namespace {

// The options are made from the world, so `world` has to be declared before them. They belong to
// one test, and a change to them stays in force for each later run in that test.
class GameProgramTest : public testing::Test {
 protected:
  void SetScript(std::string_view text) {
    options.script = world.folder / "try.lua";
    Engine::Files::Write(options.script, text);
  }
  int Run() {
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    const int code = GameProgram::Run(options);
    errors = testing::internal::GetCapturedStderr();
    output = testing::internal::GetCapturedStdout();
    return code;
  }

  World world;
  Options options = OfflineOptions(world, 100);
  std::string output, errors;
};

TEST_F(GameProgramTest, AScriptRunsInTheGameAndLivesOn) {
  // The listener adds up the frame times and sets the sum to -1000 after it has printed, so the
  // line comes once within the 100 frames.
  SetScript(
      "print(LuaManager.GameLua ~= nil) "
      "local seconds = 0 "
      "table.insert(OnUpdate, function(delta) "
      "  seconds = seconds + delta "
      "  if seconds > 1 then print('a second') seconds = -1000 end "
      "end)");
  EXPECT_EQ(Run(), 0);
  EXPECT_EQ(output, "true\na second\n");
}

// Each Lua example of the documentation is a program of its own. It prints what its "-->" comments say. Only those of
// the page about servers have one.
TEST_F(GameProgramTest, TheExamplesOfTheDocumentationRun) {
  const GameServer server(InRepository("server"));
  constexpr struct {
    std::string_view page;
    int32_t frames;
  } kPages[] = {{"scripting", 100}, {"battles", 100}, {"city", 100}, {"fights", 1000}, {"server", 5000}};
  // The options carry over from page to page, so each pass sets the frames, the offline flag and
  // the server again.
  for (const auto& [page, frames] : kPages) {
    options.frames = frames;
    options.offline = page != "server";
    options.server = options.offline ? "" : "127.0.0.1:" + std::to_string(server.Port());
    const std::string text = Engine::Files::ReadText(InRepository("docs/" + std::string(page) + ".md"));
    const std::vector<std::string_view> pieces = Engine::Split(text, "```lua\n");
    // The first piece is the text before the first example. A page with no example gives one piece
    // and fails here, and the loop below skips that piece.
    EXPECT_GT(pieces.size(), 1u) << page;
    for (const std::string_view piece : std::span(pieces).subspan(1)) {
      // Cuts the piece at the closing fence, which leaves the Lua code alone.
      const std::string_view example = piece.substr(0, piece.find("```"));
      // Taken before the run and restored after the scene has been reset, so that one example does
      // not change the start of the next.
      const SavedStatics statics;
      SetScript(example);
      EXPECT_EQ(Run(), 0) << page << "\n" << example << errors;
      for (const std::string_view line : Engine::Split(example, "\n")) {
        const size_t mark = line.find("--> ");
        if (mark == line.npos) continue;
        // The mark is four characters long, so for `print(2) --> 2` the text sought is "2" with a
        // line feed. The words must therefore close a line of the output, but their order among
        // the other lines is not checked.
        EXPECT_NE(output.find(std::string(line.substr(mark + 4)) + "\n"), output.npos) << line << "\n" << output;
      }
      Engine::SceneControl::Reset();
      statics.Restore();
    }
  }
}

TEST_F(GameProgramTest, BattlesHaveTheRulesOfBuffs) {
  SetScript("Engine.Application.Quit()");
  EXPECT_EQ(Run(), 0);
  // The cast of a pointer gives null for rules of another type, so this checks which rules the run
  // has left in force.
  EXPECT_NE(dynamic_cast<BuffRules*>(&BattleRules::Current()), nullptr);
}

TEST_F(GameProgramTest, AFailingScriptEndsTheGameWithItsStack) {
  SetScript("local function Break() error('broken') end\nBreak()");
  // Without a limit on the frames, the run has to end through the script's error.
  options.frames.reset();
  EXPECT_EQ(Run(), 1);
  EXPECT_THAT(errors, HasSubstr("try.lua:1: broken\nstack traceback:"));
  EXPECT_THAT(errors, HasSubstr("try.lua:2: in main chunk"));
}

TEST_F(GameProgramTest, AFailingListenerOrUpdateIsLoggedAndTheOthersRun) {
  SetScript(R"(
    require('Messages').Listen('user:action_play_story_graph_complete', function() error('a broken listener') end)
    StoryGameMgr.Play('Story/StoryGraph')
    local frames = 0
    table.insert(OnUpdate, function() error('a broken update') end)
    table.insert(OnUpdate, function()
      frames = frames + 1
      if StoryGameMgr.instance then StoryGameMgr.instance:Skip() end
      if frames == 50 then print('fifty frames') end
    end))");
  EXPECT_EQ(Run(), 0);
  EXPECT_EQ(output, "fifty frames\n");
  const std::string logged = Engine::Join(world.log.Texts(), "\n");
  EXPECT_THAT(logged, HasSubstr("try.lua:2: a broken listener"));
  EXPECT_THAT(logged, HasSubstr("try.lua:5: a broken update"));
}

TEST_F(GameProgramTest, AScriptThatNeverRanIsAFailure) {
  SetScript("print('too late')");
  // With no frame the script does not get its turn, and that counts as a failure. A script file
  // that does not exist is an error of usage and is thrown instead.
  options.frames = 0;
  EXPECT_EQ(Run(), 1);
  EXPECT_EQ(output, "");
  options.script = "nowhere.lua";
  EXPECT_THROW(GameProgram::Run(options), UsageError);
}

TEST_F(GameProgramTest, OnlyALogThatWasAskedForIsNeeded) {
  options.log = options.data + "/game.log";
  // A folder at the log's path keeps the file from being opened. At game.log in the data folder
  // this costs the run only its log and a message; with the data folder itself as the log, Run
  // throws.
  Engine::Files::CreateFolder(options.log + "/in the way");
  EXPECT_EQ(Run(), 0);
  EXPECT_THAT(errors, HasSubstr("This run has no log file"));
  options.log = options.data;
  EXPECT_THROW(GameProgram::Run(options), Engine::Error);
}

TEST_F(GameProgramTest, ASecondCopyIsKeptOutOfTheDataFolder) {
  {
    // The lock lasts until the end of this block, so the run after it gets the folder. The message
    // has to name the option that the user can change.
    const FolderLock first(options.data);
    EXPECT_THAT([&] { GameProgram::Run(options); }, testing::ThrowsMessage<std::runtime_error>(HasSubstr("--data")));
  }
  EXPECT_EQ(Run(), 0);
  options.data = InRepository("run/data");  // below a file
  EXPECT_THAT([&] { GameProgram::Run(options); }, testing::ThrowsMessage<std::runtime_error>(HasSubstr("--data")));
}

TEST_F(GameProgramTest, ARunWithAStepIsRepeatable) {
  // Draws from the engine's generator and from Lua's own, so both have to begin alike in each run.
  SetScript("print(Engine.Random.Shared():Between(0, 1000000), math.random(1000000))");
  EXPECT_EQ(Run(), 0);
  const std::string first = output;
  Engine::SceneControl::Reset();
  EXPECT_EQ(Run(), 0);
  EXPECT_EQ(output, first);
}

TEST_F(GameProgramTest, ScriptsTalkToTheGivenServer) {
  const GameServer server(InRepository("server"));
  options.offline = false;
  options.server = "127.0.0.1:" + std::to_string(server.Port());
  // Only an upper limit: the answer comes in real time while frames go by, and the callback ends
  // the run as soon as it is there.
  options.frames = 5000;
  SetScript(
      "local request = NetReq('ping_network', 2005, 1) "
      "request.m_suc_callback = function() print('answered') Engine.Application.Quit() end "
      "NetSocketProtocol.AddRequest(request)");
  EXPECT_EQ(Run(), 0);
  EXPECT_EQ(output, "answered\n");
}

}  // namespace
