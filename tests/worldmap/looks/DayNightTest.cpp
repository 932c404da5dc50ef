/*
 * Checks how the time of day and the camera's field of view turn into light intensities, scene
 * settings and global shader colours. The cycle tests either set the time and call UpdateCycle
 * directly or let world steps advance it. The results are read from the lights, from
 * SceneSettings::current and from the shader globals, which are state shared by all components.
 */
#include <gtest/gtest.h>

#include "core/settings/Const.h"
#include "engine/render/PropertyValues.h"
#include "support/World.h"
#include "worldmap/looks/DayNightController.h"
#include "worldmap/looks/ShaderGlobalColorCtl.h"

using Engine::Colour;

namespace {

Colour GlobalColourNamed(const char* name) {
  return Engine::ShaderGlobals::Values().GetColour(name);
}

}  // namespace

TEST(DayNight, EachPhaseHasItsOwnBlendAndIntensity) {
  World world;
  auto* cycle = world.Make("sky")->Add<DayNightController>();
  cycle->sun = world.Make("sun")->Add<Engine::Light>();
  cycle->fillLight = world.Make("fill")->Add<Engine::Light>();
  // The blend runs from night at 0 to day at 1 and mixes each colour on a scale up to 255. At time
  // 0.25 it is 0.3125, so the sun's red is 116 + 139 * 0.3125 = 159.4375.
  const struct {
    float time, blend, sun, fill;
  } moments[] = {{0, 0, 0.5f, 0.1f},
                 {0.25f, 0.3125f, 0.8515625f, 0.38125f},
                 {0.4f, 0.5f, 0.9625f, 0.4625f},
                 {0.6f, 0.9f, 1.2325f, 0.7325f},
                 {0.7f, 1, 1.3f, 0.8f}};
  for (const auto& moment : moments) {
    SCOPED_TRACE(moment.time);
    cycle->currentTimeOfDay = moment.time;
    cycle->UpdateCycle();
    EXPECT_FLOAT_EQ(cycle->sun->intensity, moment.sun);
    EXPECT_FLOAT_EQ(cycle->fillLight->intensity, moment.fill);
    EXPECT_FLOAT_EQ(cycle->sun->colour.r, 116 + 139 * moment.blend);
    EXPECT_FLOAT_EQ(Engine::SceneSettings::current.ambientColour.r, 39 + 117 * moment.blend);
    EXPECT_FLOAT_EQ(GlobalColourNamed("_DayNightColor").r, 15 + 200 * moment.blend);
  }
}

TEST(DayNight, TheTimeTurnsAfter241StepsAndStandsWhileDisabled) {
  World world;
  auto* cycle = world.Make("sky")->Add<DayNightController>();
  // The time moves once a second: in the first frame and then in every fourth, which makes 241
  // moves of 1/240.
  world.Step(1 + 240 * 4, 0.25);
  // The exact value holds the rounding of 241 float additions, as 241/240 itself is nearer
  // 1.0041667.
  EXPECT_EQ(cycle->currentTimeOfDay, 1.0041659f);
  EXPECT_EQ(cycle->flag, -1);
  cycle->SetEnabled(false);
  world.Step(20, 0.25);
  EXPECT_EQ(cycle->currentTimeOfDay, 1.0041659f);
  cycle->SetEnabled(true);
  world.Step(8, 0.25);
  // Eight frames take the time three moves back, from 241 to 238: two for the two seconds and one
  // more from being enabled again.
  EXPECT_NEAR(cycle->currentTimeOfDay, 238 / 240.0, 1e-5);

  cycle->updateAllDayRateInSeconds = -120;
  world.Step(8, 0.25);
  EXPECT_NEAR(cycle->currentTimeOfDay, 238 / 240.0, 1e-5);
  // A negative rate stops the time, but the colour of the day stays in place.
  EXPECT_GT(GlobalColourNamed("_DayNightColor").r, 200);
}

TEST(DayNight, ABakedSceneStaysWhiteUnlessTheBuildWantsNights) {
  World world;
  auto* plain = world.Make("sky")->Add<DayNightControllerBaked>();
  world.Step();
  plain->SetEnabled(false);
  plain->SetEnabled(true);
  world.Step(8, 0.25);
  EXPECT_EQ(GlobalColourNamed("_DayNightColor"), Colour::White);
  // Set before the second controller is made, which then applies the night colours.
  Const::NEED_DAYNIGHT = true;
  world.Make("sky")->Add<DayNightControllerBaked>();
  world.Step();
  EXPECT_EQ(Engine::SceneSettings::current.fogColour, Colour(15, 47, 80, 255));
}

TEST(ShaderGlobalColorCtl, TheFieldOfViewPicksTheTint) {
  World world;
  auto* camera = world.Make("camera")->Add<Engine::Camera>();
  camera->GetNode().Add<ShaderGlobalColorCtl>()->m_camera = camera;
  const auto tintAt = [&](float fieldOfView) {
    camera->fieldOfView = fieldOfView;
    world.Step();
    return GlobalColourNamed("GlobalColor");
  };
  EXPECT_EQ(tintAt(60), Colour::White);
  EXPECT_EQ(tintAt(4), Colour(0.9f, 0.9f, 0.9f));
  ShaderGlobalColorCtl::InitGlobalColorConfig(3, 3, "#FF0000", "none");
  // With 3 and 3 configured, a view of 4 gets the first colour instead of the grey it had before.
  EXPECT_EQ(tintAt(4), Colour::Red);
}
