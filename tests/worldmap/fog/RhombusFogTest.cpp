/*
 * Drives a fog component by script and compares the bytes of its mask texture with what the raster
 * code draws for a list of cells. A cell is a key, x * 10000 + y, paired with the alpha it should
 * have, where 0 is lifted and 1 is full fog. A command only records the change, and the mask
 * follows in later world steps, so each test runs a script, steps, and then looks. AddTo also puts
 * the component into the script global "it", which the scripts use.
 */
#include <gmock/gmock.h>

#include "worldmap/MapWorld.h"
#include "worldmap/fog/RhombusGridFog.h"
#include "worldmap/fog/RhombusRaster.h"

namespace {

namespace Raster = WorldMap::RhombusRaster;

struct RhombusFog : testing::Test {
  MapWorld world;
  Engine::Node* node = world.MakeShown("fog");
  RhombusGridFog* fog = world.AddTo<RhombusGridFog>(node);
  Engine::Texture2D& mask = MapWorld::TextureOf(node, "_MaskTex");

  // Without any time passing.
  void ExpectDrawn(const std::vector<Raster::Cell>& cells) {
    // Steps of length zero let the drawing reach the mask while a fade keeps its progress, so a
    // test can check a fade midway.
    world.Step(3, 0);
    EXPECT_TRUE(mask.Bytes() == Raster::Draw(cells));
  }
};

TEST_F(RhombusFog, OneCellGivesTheseBytes) {
  world.Run("it:SetGridXYListVisible({50}, {50}, true, false, -1)");
  world.Step(2);
  // These literal bytes pin the raster itself. The other tests compare with Raster::Draw and would
  // not notice a change made there.
  EXPECT_THAT(MapWorld::AlphaRow(mask, 271, 160, 9), testing::ElementsAre(251, 203, 108, 31, 0, 64, 162, 235, 251));
  EXPECT_THAT(MapWorld::AlphaRow(mask, 271, 161, 9), testing::ElementsAre(249, 226, 159, 95, 78, 130, 202, 236, 250));
  const int uploads = mask.Uploads();
  // One x and no y make no cell, so not even a fade may cause another upload.
  world.Run("it:SetGridXYListVisible({1}, {}, true, true, 0)");
  world.Step(5);
  EXPECT_EQ(mask.Uploads(), uploads);
}

TEST_F(RhombusFog, WhatIsLiftedBelowAHiddenParentStaysLifted) {
  Engine::Node* hidden = world.Make("hidden");
  hidden->SetActive(false);
  Engine::Node* late = world.MakeShown("late", hidden);
  world.SetGlobal("it", late->Add<RhombusGridFog>());
  world.Run("it:SetGridXYListVisible({50}, {50}, true)");
  hidden->SetActive(true);
  world.Step(3, 0);
  EXPECT_TRUE(MapWorld::TextureOf(late, "_MaskTex").Bytes() == Raster::Draw({{Raster::KeyOf(50, 50), 0}}));
}

// A negative x is stored as 100 plus its size: -2 becomes 102, hence 1020007. Therefore 101 reads
// back as -1.
TEST_F(RhombusFog, NegativeCoordinatesShareTheirKeysWithThoseAbove100) {
  EXPECT_EQ(Raster::KeyOf(-2, 7), 1020007);
  EXPECT_EQ(Raster::CellOf(1020007), (Engine::IntVector2{-2, 7}));
  EXPECT_EQ(Raster::CellOf(Raster::KeyOf(101, 0)), (Engine::IntVector2{-1, 0}));
  // Coordinates far outside the map, up to the limits of int, must leave the mask untouched.
  world.Run("it:SetGridXYListVisible({-900, 2147483647, -2147483648, 5}, {0, 7, 2147483647, 9000}, true)");
  ExpectDrawn({});
  world.Run("it:SetGridXYListVisible({-14}, {-15}, true)");  // across the mask's left edge
  world.Step(2);
  EXPECT_LT(MapWorld::AlphaRow(mask, 0, 159, 1)[0], 200);
  EXPECT_EQ(MapWorld::AlphaRow(mask, 512, 158, 1)[0], 255);
}

TEST_F(RhombusFog, AFadeSpreadsFromItsStartCellAndTheNextOneCompletesIt) {
  world.Run("it:SetGridXYListVisible({10, 15, 20}, {10, 10, 10}, true, true, 100010)");
  world.Step(2, 0.25);
  // Half a second has passed. The start cell is 0.4 ahead, the farthest cell has no lead, and the
  // one halfway has 0.2.
  ExpectDrawn({{100010, 0.5f - 0.4f}, {150010, 0.5f - 0.2f}, {200010, 0.5f}});

  world.Run(
      "it:SetGridXYListVisible({30, 40}, {30, 30}, false, true, 300030) it:SetGridXYListVisible({70}, {70}, true, "
      "true, 700070)");
  world.Step(1, 0.25);
  // The new orders finish the first fade at once. The single cell 700070 gets no lead, so one step
  // of 0.25 leaves it at 0.75.
  ExpectDrawn({{100010, 0}, {150010, 0}, {200010, 0}, {300030, 0.6f}, {400030, 1}, {700070, 0.75f}});
}

TEST_F(RhombusFog, AFadeWithoutAStartCellChangesAllCellsAlike) {
  world.Run("it:SetGridXYListVisible({10, 20}, {10, 10}, true, true)");
  world.Step(2, 0.25);
  ExpectDrawn({{100010, 0.5f}, {200010, 0.5f}});
}

TEST_F(RhombusFog, ResetDropsTheStepUnderWayButForgetsNoCell) {
  world.Run("it:SetGridXYListVisible({3}, {4}, true)");
  world.Step();
  world.Run("it:Reset()");
  ExpectDrawn({});
  world.Run("it:SetGridXYListVisible({5}, {4}, true)");
  // The cell whose drawing was dropped by the reset returns together with the next one.
  ExpectDrawn({{30004, 0}, {50004, 0}});
}

TEST_F(RhombusFog, MayBeResetAndDestroyedWhileWorkersDraw) {
  Engine::WorkControl::SetWorkersInline(false);
  const int textures = World::CountOf<Engine::Texture2D>();
  for (int round = 0; round < 12; ++round) {
    Engine::Node* other = world.MakeShown("other");
    world.AddTo<RhombusGridFog>(other)->SetGridXYListVisible({1, 2}, {1, 2}, true, true, 0);
    world.Step(2);
    // Remainders by 2 and by 3 together cover all four mixes of resetting and waiting before the
    // node is destroyed.
    if (round % 2) world.Run("it:Reset()");
    if (round % 3) Engine::WorkControl::WaitForWorkers();
    Engine::DestroyNow(other);
  }
  // Work still under way must end, and one more step must pass, before the textures are counted.
  Engine::WorkControl::WaitForWorkers();
  world.Step();
  EXPECT_EQ(World::CountOf<Engine::Texture2D>(), textures);
  EXPECT_THAT(world.log.Texts(), testing::IsEmpty());
}

}  // namespace
