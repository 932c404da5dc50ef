/*
 * Runs the world map sample while its work is under way: once with two reloads in the middle of a
 * march, and once with six short runs that quit while jobs are still busy. The first test judges
 * the printed text and the errors. The second repeats the whole program in one process and varies
 * what happens to the worker threads between its end and the reset of the scene.
 */
#include <gmock/gmock.h>

#include <string>

#include "app/GameProgram.h"
#include "app/ProgramRun.h"
#include "engine/device/Files.h"
#include "engine/device/WorkControl.h"
#include "engine/scene/SceneControl.h"
#include "support/Repository.h"
#include "support/SavedStatics.h"
#include "support/World.h"

namespace {

constexpr int kFrames = 100000;  // more than either run takes

// The first runs of the scripts reload while an army marches and both kinds of job run; the last one is the example.
TEST(WorldMapSample, PlaysAfterReloadsInTheMiddleOfItsWork) {
  World world;
  // NormalId numbers the script states. States 1 and 2 open the map at frame 20, start the fog and
  // the sand, and reload at frame 25; state 3 runs the example instead. The army's place is taken
  // at frame 5 and compared at frame 15, before the new state opens anything, so an equal place
  // shows that the old march ended with its state. The first state finds no map and prints nothing
  // there.
  const std::string script = R"(
    local fight = MavoGame.FGLua
    fight.NormalId = fight.NormalId + 1  -- it outlives the script state
    local frames, Sample = 0, require("SampleWorldMap")
    local function Example()
  )" + Engine::Files::ReadText(InRepository("content/examples/worldmap.lua")) +
                             R"(
    end
    table.insert(OnUpdate, function()
      frames = frames + 1
      local old = Engine.Scene.Find("SampleWorldMap")
      if frames == 5 then place = old and old:Find("army").position end
      if frames == 15 and place then print(place == old:Find("army").position and "the old army stands" or "it walks") end
      if frames == 20 and fight.NormalId == 3 then return Example() end
      if frames == 20 then
        Sample.Open()
        local masks = Engine.Scene.Find("SampleWorldMap"):Find("other_masks")
        masks:SetActive(true)
        masks:Find("rhombus_fog"):GetComponent("RhombusGridFog"):SetGridXYListVisible({ 5 }, { 5 }, true, true, 0)
        MVUINew.TweenCitySandUnlock({ 2 }, masks, "sand", 1)
      end
      if frames == 25 and fight.NormalId < 3 then
        Sample.ChangeBorders()
        MVUINew.Reload()
      end
    end)
  )";
  const auto [output, errors] = RunProgram(OfflineOptions(world, kFrames, script));

  EXPECT_THAT(output,
              testing::HasSubstr("the old army stands\nthe fog has lifted: true\n2 border loops\n4 border loops\n"
                                 "the army has arrived\n"))
      << errors;
  EXPECT_THAT(errors, testing::Not(testing::ContainsRegex("Exception|WorldMap/|Kawase_Blur")));
}

// The border generator takes one update a frame from a long queue, so the last frame always leaves a job behind.
TEST(WorldMapSample, QuitsWhileJobsRun) {
  World world;
  Options options = OfflineOptions(world, kFrames);
  options.script = world.folder / "quit.lua";
  for (int round = 0; round < 6; ++round) {
    // The program runs six times in one process, so the statics are put back after each run for
    // the next one to start alike.
    const SavedStatics statics;
    // The count starts at the round's number and quits once it is below 0: round 0 quits in the
    // first update, round 5 in the sixth. The jobs are thus caught at different stages.
    Engine::Files::Write(options.script, "local frames = " + std::to_string(round) + R"(
      require("SampleWorldMap").Open()
      local map = Engine.Scene.Find("SampleWorldMap")
      map:Find("other_masks"):SetActive(true)
      local fog = map:Find("other_masks/rhombus_fog"):GetComponent("RhombusGridFog")
      fog:SetGridXYListVisible({ 5, 6 }, { 5, 6 }, true, true, 0)
      local borders = map:Find("borders"):GetComponent("AllianceTerritoryBorderGenerator")
      for n = 1, 50 do borders:SetBuildingData(0, 0, { n }, { n }, { 999 }, { 1 }, { 1 }, { 1 }, { 2 }, {}, {}) end
      table.insert(OnUpdate, function()
        frames = frames - 1
        if frames < 0 then Engine.Application.Quit() end
      end))");
    testing::internal::CaptureStderr();
    EXPECT_EQ(GameProgram::Run(options), 0);
    // The six rounds go through three endings twice: waiting for the jobs, ending the workers, and
    // doing neither before the reset.
    if (round % 3 == 0) {
      Engine::WorkControl::WaitForWorkers();
      // Makes sure that the round did quit in the middle of its work; otherwise the test would
      // prove nothing.
      EXPECT_GT(Engine::WorkControl::PostedCount(), 0) << "no job outlived the game";
    } else if (round % 3 == 1) {
      Engine::WorkControl::EndWorkers();  // as main does
    }
    Engine::SceneControl::Reset();  // in every third round under the running jobs
    // Read only after the reset, so that an exception from a late job or from the reset itself is
    // caught as well.
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::Not(testing::HasSubstr("Exception")));
    statics.Restore();
  }
}

}  // namespace
