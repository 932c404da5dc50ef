/*
 * Ships small files as test content and reads them back through the script functions of MVMapUtil.
 * Each file contains its own path or name, so a function that opens the wrong one returns the
 * wrong text. The content has to be shipped before Start, and the static map files also need
 * ResMgr::Init before the first call.
 */
#include <gmock/gmock.h>

#include "assets/TestContent.h"
#include "assets/resources/ResMgr.h"
#include "support/GameWorld.h"

using testing::HasSubstr;

TEST(MapFiles, EachOperationReadsItsOwnFile) {
  const std::pair<std::string, std::string> calls[] = {
      {"GetVillagePosData(12)", "village_pos_data_12.txt"},
      {"GetBarrierPosData(3)", "border_checkpoint_pos_data_3.txt"},
      {"GetOutAreaData(-1)", "out_area_data_-1.txt"},
      {"GetMapAreaData('area')", "area.txt"},
      {"GetMidLandData(4)", "mid_data_4.bytes"},
      {"GetLandData('land')", "land.bytes"},
  };
  GameWorld world;
  TestContent content{world};
  for (const auto& [call, file] : calls) content.Ship("static_files/" + file, "in " + file);
  content.Ship("mapdata/MapData/Expedition/BlockData/out_data_a.assetbundle/out_data_a.bytes", "expedition");
  content.Start();
  ResMgr::Init();

  for (const auto& [call, file] : calls) EXPECT_EQ(world.Run("return MVMapUtil." + call), "in " + file);
  // A missing text file reads as an empty string and a missing binary one as nil, so joining the
  // two gives just "nil".
  EXPECT_EQ(world.Run("return MVMapUtil.GetCavePosData(1) .. tostring(MVMapUtil.GetOutLandData(1))"), "nil");
  EXPECT_EQ(world.Run("return MVMapUtil.GetExpeditionOutLandData('a')"), "expedition");
  // Here a missing file is an error and not an empty result.
  EXPECT_THAT(world.ErrorOf("MVMapUtil.GetMapLandData('b')"), HasSubstr("\"MapData/b\" is missing"));
}

TEST(MapFiles, BlockSamplesAreAskedForByPositionAndTellTheirNumber) {
  GameWorld world;
  TestContent content{world};
  for (const std::string name : {"BlockData7", "BlockData12", "Odd"})
    content.Ship("blocksample/" + name + ".bytes", name);
  content.Start();
  // GetSampleBytes returns the number at the end of the sample's name and leaves the content in
  // MVMapUtil.bytes. Sample joins both, so one string checks them together.
  world.Run(R"(
    MVMapUtil.InitSamples('["BlockData7", "BlockData12"]')
    function Sample(index) return MVMapUtil.GetSampleBytes(index) .. ' ' .. tostring(MVMapUtil.bytes) end)");
  EXPECT_EQ(world.Run("return Sample(1)"), "12 BlockData12");
  // Positions count from 0, so 2 is just past the two samples and gives -1 with no bytes, while a
  // negative position raises an error.
  EXPECT_EQ(world.Run("return Sample(2)"), "-1 nil");
  EXPECT_THAT(world.ErrorOf("Sample(-1)"), HasSubstr("no block sample at -1"));
  EXPECT_THAT(world.ErrorOf("MVMapUtil.InitSamples('[\"Odd\"]') Sample(2)"), HasSubstr("has no number"));
  EXPECT_THAT(world.ErrorOf("MVMapUtil.InitSamples('{')"), HasSubstr("no JSON array"));
  // Releasing empties the list too, so even position 0 finds nothing.
  EXPECT_EQ(world.Run("MVMapUtil.ReleaseSampleBytes() return Sample(0)"), "-1 nil");
}
