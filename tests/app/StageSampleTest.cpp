/*
 * Plays the stage example twice within one run of the program, with a reload in between, and
 * compares what both passes print. Also checks that nothing of the stage is listed as still open
 * in either pass.
 */
#include <gmock/gmock.h>

#include "app/ProgramRun.h"
#include "engine/device/Files.h"
#include "engine/values/Text.h"
#include "support/Repository.h"
#include "support/World.h"

namespace {

using testing::HasSubstr;
using testing::Not;

// The sample is part of the main script here, so that it plays again after the reload that takes the place of its first
// quit.
TEST(StageSample, PlaysAndLeavesNothingOpenBeforeAndAfterAReload) {
  World world;
  // NormalId tells the passes apart. At 1 the replaced Quit prints "reload" and reloads, once even
  // if it is called again; at 2 it really quits.
  const std::string script = R"(
    local fight = MavoGame.FGLua
    fight.NormalId = fight.NormalId + 1  -- it outlives the script state
    local hasAsked = false
    local function Quit()
      if fight.NormalId == 2 then return Engine.Application.Quit() end
      if hasAsked then return end
      hasAsked = true
      print("reload")
      MVUINew.Reload()
    end
  )" + Engine::Replace(Engine::Files::ReadText(InRepository("content/examples/stage.lua")), "Engine.Application.Quit",
                       "Quit");
  const auto [output, errors] = RunProgram(OfflineOptions(world, 1000, script));

  const std::vector<std::string_view> runs = Engine::Split(output, "reload\n");
  ASSERT_EQ(runs.size(), 2u) << output << errors;
  // Compares only the text before the "still open" lines. Without such a line, find gives npos and
  // the whole pass is compared.
  const auto played = [](std::string_view run) { return run.substr(0, run.find("still open")); };
  EXPECT_EQ(played(runs[0]), played(runs[1])) << errors;
  EXPECT_THAT(output, HasSubstr("progress 1.00\nfx_slash(Clone) sits on r_attack01\nthe strike has ended\n"));
  for (const char* ofTheStage : {"arena", "knight", "slash", "coin", "guide", "gold"}) {
    EXPECT_THAT(output, Not(testing::ContainsRegex(std::string("still open: [^\n]*") + ofTheStage)));
  }
}

}  // namespace
