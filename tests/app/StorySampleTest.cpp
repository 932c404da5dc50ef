/*
 * Runs stories in the real program by adding Lua to a copy of its main script, then judges them by
 * the printed text. One test reloads in the middle of the tutorial, the other ends a story and its
 * fight stage together from either side. Both go through RunStoryScript, which also checks that
 * the error output has no trace of a failed story.
 */
#include <gmock/gmock.h>

#include <string>

#include "app/ProgramRun.h"
#include "engine/device/Files.h"
#include "support/Repository.h"
#include "support/World.h"

namespace {

// Runs the real program with this text behind its main script, and gives what it printed.
std::string RunStoryScript(const World& world, const std::string& script, const std::string& graph = "") {
  const Options options = OfflineOptions(world, 1500, script);
  // Has to come after OfflineOptions, which makes the copy of the content that this graph goes
  // into.
  if (!graph.empty()) world.Write("content/resources/Story/T.graph", graph);
  const auto [output, errors] = RunProgram(options);
  EXPECT_THAT(errors, testing::Not(testing::ContainsRegex("Exception|story node|Story/.*:[0-9]")));
  return output;
}

TEST(StorySample, PlaysAfterAReloadInTheMiddleOfTheTutorial) {
  const World world;
  // The script runs anew in each state, so its frame count starts again while NormalId goes on. At
  // frame 20 nothing of a former story may be left. The first state reloads as soon as the farm
  // appears, the second plays to the end.
  const std::string output = RunStoryScript(world, R"(
    local fight = MavoGame.FGLua
    fight.NormalId = fight.NormalId + 1  -- it outlives the script state
    local frames = 0
    local function Example()
  )" + Engine::Files::ReadText(InRepository("content/examples/story.lua")) +
                                                       R"(
    end
    table.insert(OnUpdate, function()
      frames = frames + 1
      if frames == 20 then
        assert(not (StoryGameMgr.instance or Engine.Scene.Find('Ground(Clone)')))
        Example()
      end
      if fight.NormalId == 1 and Engine.Scene.Find('Farm(Clone)') then MVUINew.Reload() end
    end)
  )");
  // StoryGraph completes twice, once in each state, but Tutorial only once, because the reload cut
  // off its first pass.
  EXPECT_THAT(output, testing::HasSubstr("Story/StoryGraph is complete\nStory/StoryGraph is complete\n"
                                         "Story/Tutorial is complete\nguide step 1:praise the farm\n"
                                         "guide step 4:ask for more buildings\nguide 1 is done\n"));
}

TEST(StorySample, AStoryAndItsStageOfTheFightGameEndTogether) {
  // The story is skipped in one round and the fight is left in the other. Either call has to stop
  // both and clear the current graph, which gives "false false nil" straight afterwards.
  for (const std::string end : {"StoryGameMgr.instance:Skip()", "require('Fight').Leave()"}) {
    const World world;
    const std::string output =
        RunStoryScript(world, R"(
    local frames = 0
    table.insert(OnUpdate, function()
      frames = frames + 1
      if frames == 20 then require("Fight").Prepare(function() StoryGameMgr.Play("Story/T") end) end
      if MavoGame.FGLua.IsRunning then
        print("map " .. MavoGame.FGLua.MapId)
)" + end + R"(
        print(MavoGame.FGLua.IsRunning, MavoGame.GameServerManager.Instance.IsRunning, StoryGameMgr.instance.curGraph)
        Engine.Application.Quit()
      end
    end)
  )",
                       R"(<StoryGraph><StartNode name="a"/><FightGameNode name="b" mapId="1"/><EndNode name="c"/>
        <Link from="a/exit" to="b/enter"/><Link from="b/exit" to="c/enter"/></StoryGraph>)");
    EXPECT_THAT(output, testing::HasSubstr("map 1\nfalse\tfalse\tnil\n")) << end;
  }
}

}  // namespace
