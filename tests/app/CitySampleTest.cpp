/*
 * Plays the city example inside a script that reloads itself once, and checks the printed lines of
 * both runs against one expected text.
 */
#include <gmock/gmock.h>

#include "app/ProgramRun.h"
#include "engine/device/Files.h"
#include "support/Repository.h"
#include "support/World.h"

namespace {

// The city is part of the main script here. The first run reloads while figures walk and a person waits in a building;
// the second one is the example.
TEST(CitySample, PlaysAfterAReloadInTheMiddleOfAWalk) {
  World world;
  // NormalId tells the runs apart: it is 1 in the first and 2 after the reload, so the steps at
  // frames 25 and 70 happen once. frames is a local of the script and counts from 0 again, so the
  // example starts at frame 20 of each run.
  const std::string script = R"(
    local fight = MavoGame.FGLua
    fight.NormalId = fight.NormalId + 1  -- it outlives the script state
    local frames = 0
    local function Example()
  )" + Engine::Files::ReadText(InRepository("content/examples/city.lua")) +
                             R"(
    end
    table.insert(OnUpdate, function()
      frames = frames + 1
      if frames == 20 then
        Example()
        local city = Engine.Scene.Find('SampleCity')
        print(city:Find('walkers').childCount .. " walkers, " .. city:Find("people/model_root").childCount .. " models")
      end
      local function Person()
        return Engine.Scene.Find('SampleCity'):Find('people/model_root'):Child(0):GetComponent('MainCityPeopleCtl')
      end
      if frames == 25 and fight.NormalId == 1 then Person():Terminate() end
      if frames == 70 and fight.NormalId == 1 then
        print(Person().enabled and 'nobody waits' or 'one waits')
        MVUINew.Reload()
      end
    end)
  )";
  const auto [output, errors] = RunProgram(OfflineOptions(world, 1000, script));

  // One unbroken text, so the order counts and no other line may come between. The counts after
  // the reload must equal those before it.
  EXPECT_THAT(output, testing::HasSubstr(
                          "4 walkers, 7 models\none waits\n4 walkers, 7 models\nthe worker has arrived at 15, 14\n"))
      << errors;
  EXPECT_THAT(errors, testing::Not(testing::ContainsRegex("refused|Exception|people")));
}

}  // namespace
