#include <gmock/gmock.h>

#include "app/GameProgram.h"
#include "app/Options.h"
#include "engine/device/Files.h"
#include "support/Repository.h"
#include "support/World.h"

namespace {

// The first runs of the scripts reload while an army marches and both kinds of job run; the last one is the example.
TEST(WorldMapSample, PlaysAfterReloadsInTheMiddleOfItsWork) {
  World world;
  std::filesystem::copy(InRepository("content"), world.folder / "content",
                        std::filesystem::copy_options::recursive | std::filesystem::copy_options::copy_symlinks);
  Engine::Files::Append(world.folder / "content/resources/Lua/Main.lua", R"(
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
  )");
  Options options;
  options.content = world.folder / "content";
  options.data = world.folder / "data";
  options.offline = true;
  options.frames = 100000;
  options.step = 0.02;
  testing::internal::CaptureStdout();
  testing::internal::CaptureStderr();
  EXPECT_EQ(GameProgram::Run(options), 0);
  const std::string errors = testing::internal::GetCapturedStderr(), output = testing::internal::GetCapturedStdout();

  EXPECT_THAT(output,
              testing::HasSubstr("the old army stands\nthe fog has lifted: true\n2 border loops\n4 border loops\n"
                                 "the army has arrived\n"))
      << errors;
  EXPECT_THAT(errors, testing::Not(testing::ContainsRegex("Exception|WorldMap/|Kawase_Blur")));
}

}  // namespace
