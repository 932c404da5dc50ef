/*
 * Tests the fog of provinces, the twinkles on and near it, and the mask of an explored range.
 * Scripts change cells, the changes gather in a shared state, and the next step uploads them to a
 * texture whose pixels the tests read. The province grid has 340 by 160 cells of 2 by 2 pixels,
 * and a cell's map index is y * 340 + x. Twinkles run on real time, so the tests set that clock
 * and step without game time.
 */
#include <gmock/gmock.h>

#include "assets/TestContent.h"
#include "engine/device/ClockControl.h"
#include "engine/values/Curve.h"
#include "worldmap/MapWorld.h"
#include "worldmap/fog/FogExploreRange.h"
#include "worldmap/fog/FogNearTwinkle.h"
#include "worldmap/fog/WorldMapFog.h"
#include "worldmap/fog/WorldMapFogState.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct ProvinceFog : testing::Test {
  MapWorld world;
  Engine::Node* node = world.MakeShown("fog");
  WorldMapFog* fog = world.AddTo<WorldMapFog>(node, [](WorldMapFog& made) {
    // A straight line from 0 to 1, so the strength of a twinkle equals its phase and can be worked
    // out by hand.
    made.curve = std::make_shared<Engine::Curve>(std::vector<Engine::CurveKey>{{0, 0, 1, 1}, {1, 1, 1, 1}});
    // An entry has the first colour, the last colour and the seconds of one round; with 0 seconds
    // the first colour stays.
    made.color_list = {{{0, 0, 0, 1}, {1, 0, 0, 1}, 4}, {{0, 1, 0, 1}, {0, 0, 1, 1}, 0}};
    made.no_twinkle_color = {1, 1, 1, 0};
  });
  Engine::Texture2D& mask = MapWorld::TextureOf(node, "_MaskTex");
  Engine::Texture2D& flash = MapWorld::TextureOf(node, "_FlashTex1");

  void StepAt(double realTime) {
    Engine::ClockControl::SetRealTime(realTime);
    world.Step(1, 0);
  }
  std::vector<int> Flash(int x, int y) const { return MapWorld::Channels(flash.GetPixel(x, y)); }
};

TEST_F(ProvinceFog, ManyChangesCostOneUploadAndAreClippedToTheGrid) {
  EXPECT_EQ(MapWorld::CountBytes(mask, 128), 680 * 320);
  const int uploads = mask.Uploads();
  // A rectangle that ends before it starts and empty lists change nothing, so they cause no
  // upload.
  world.Run(
      "it:SetRectVisible(5, 5, 4, 9, true) it:SetGridXYListVisible({1}, {}, true) it:SetProvinceVisible(1, {}, true)");
  EXPECT_THAT(world.ErrorOf("it:SetGridXYListVisible({7, 8}, {7}, true)"), HasSubstr("parallel"));
  // Index 341 is cell (1, 1). It is cleared in the state alone, which brings no upload until the
  // fog itself changes something.
  world.Run("WorldMapFogState.Instance:SetBufferByMapIndex(341, false)");
  world.Step();
  EXPECT_EQ(mask.Uploads(), uploads);

  // Far ends are cut to the grid: the first rectangle leaves (0, 0), the second (339, 158) and
  // (339, 159). In the list, 340 and -1 are dropped and don't wrap into another row. The last call
  // fogs (339, 158) again.
  world.Run(
      R"(it:SetRectVisible(-2000000000, -5, 0, 0, true, false, -1) it:SetRectVisible(339, 158, 2147483647, 2000000000, true)
               it:SetGridXYListVisible({3, 340, -1, 339}, {0, 0, 1, 158}, true) it:SetGridXYListVisible({339}, {158}, false))");
  world.Step(3);
  EXPECT_EQ(mask.Uploads(), uploads + 1);
  // Four cells of 4 pixels: (0, 0), (3, 0), (339, 159) and the (1, 1) that was cleared in the
  // state before.
  EXPECT_EQ(MapWorld::CountBytes(mask, 0), 4 * 4);
  EXPECT_THAT(MapWorld::AlphaRow(mask, 0, 1, 9), ElementsAre(0, 0, 128, 128, 128, 128, 0, 0, 128));
  EXPECT_EQ(world.Run("local s = WorldMapFogState.Instance return s:GetFogIsClearByXy(339, 159) and not "
                      "s:GetFogIsClearByXy(340, 0)"),
            "True");
  world.Run("it:Reset()");
  EXPECT_EQ(MapWorld::CountBytes(mask, 0), 0);
}

TEST_F(ProvinceFog, AreasComeFromTheMapFilesAndDamagedOnesChangeNothing) {
  TestContent content{world};
  // 54400 is 340 * 160, the first index past the grid, and is dropped like -1. Province 3 is
  // damaged by a text among its numbers.
  content.Ship("static_files/fog_info_1.txt", R"({"1": [0, 341, -1, 54400], "2": [5], "3": [7, "x"]})");
  content.Ship("static_files/center_area_coords_1.txt", R"({"1": [9]})");
  content.Ship("static_files/fog_info_2.txt", R"({"1": [3)");
  content.Start();
  // Province 9 doesn't exist, but 1 beside it is still cleared. The call with the sound province 2
  // and the damaged 3 changes nothing, so cell 5 stays fogged. Map 2 has a file that breaks off
  // and map 3 has none.
  world.Run(
      R"(it:SetProvinceVisible(1, {9, 1}, true) it:SetInnerAreaVisible(1, {1}, true) it:SetProvinceVisible(1, {2, 3}, true)
               it:SetProvinceVisible(2, {1}, true) it:SetProvinceVisible(3, {1}, true))");
  world.Step();
  EXPECT_EQ(MapWorld::CountBytes(mask, 0), 3 * 4);
  const WorldMapFogState& state = *WorldMapFogState::Instance();
  EXPECT_TRUE(state.GetFogIsClearByXy(0, 0) && state.GetFogIsClearByXy(1, 1) && state.GetFogIsClearByXy(9, 0));
}

TEST_F(ProvinceFog, TheLastRuleThatAppliesChoosesTheEdgeTile) {
  // The fogged cells around (10, 10), as the keys of a number pad.
  const std::pair<std::string, std::string> cases[] = {{"", "nil"},
                                                       {"5", "Fog_middle"},
                                                       {"123456789", "Fog_down_left_corner"},
                                                       {"4", "Fog_right_middle"},
                                                       {"6", "Fog_left_middle"},
                                                       {"8", "Fog_down_middle"},
                                                       {"2", "Fog_up_middle"},
                                                       {"147", "Fog_right_middle"},
                                                       {"142", "Fog_up_right_corner"},
                                                       {"26", "Fog_up_left_corner"},
                                                       {"48", "Fog_down_right_corner"},
                                                       {"1", "Fog_up_right"},
                                                       {"3", "Fog_up_left"},
                                                       {"7", "Fog_down_right"},
                                                       {"9", "Fog_down_left"},
                                                       {"429", "Fog_down_left"},
                                                       {"46", "Fog_left_middle"}};
  for (const auto& [fogged, tile] : cases) {
    // Clears the block of 3 by 3, so no fog of the case before is left.
    fog->SetRectVisible(9, 9, 11, 11, true);
    // Key 1 is (9, 9) and key 6 is (11, 10). With 4, 2 and 9 fogged, the corner rule for 4 and 2
    // applies and so does that for 9, which comes later and wins.
    for (const char key : fogged) WorldMapFogState::Instance()->SetCell(9 + (key - '1') % 3, 9 + (key - '1') / 3, true);
    EXPECT_EQ(world.Run("return tostring(WorldMapFogState.Instance:GetFogTypeList(10, 10)[1])"), tile) << fogged;
  }
}

TEST_F(ProvinceFog, ATwinkleReplacesThatOfItsTypeAndUploadsEndWithTheLastOne) {
  // The lists give the first and last cell: x 3 to 4 and y 10 to 10. The extra 99 is ignored.
  world.Run("it:SetGridXYRangeTwinkle({3, 4, 99}, {10, 10}, 7, 1, true)");
  StepAt(6);
  // The round began at 1 and lasts 4 s, so at 6 it is at 5 / 4, or 0.25 of the second round, and
  // 0.25 * 255 rounds to 64.
  EXPECT_THAT(Flash(6, 20), ElementsAre(64, 0, 0, 255));
  EXPECT_EQ(Flash(9, 21), Flash(6, 20));
  EXPECT_THAT(Flash(10, 21), ElementsAre(255, 255, 255, 0));

  // Type 7 is in use, so its cell 3 goes dark, and cell 4 now counts from 4: (7 - 4) / 4 = 0.75,
  // or 191. Column 400 is off the grid.
  world.Run("it:SetGridXYListTwinkle({4, 400}, {10, 0}, 7, 4, true) it:SetGridXYListTwinkle({0}, {0}, 1, 0, true)");
  world.Run("it:SetGridXYRangeTwinkle({-2000000000, 2000000000}, {0, 2000000000}, 2, 0, true)");
  StepAt(7);
  EXPECT_THAT(Flash(6, 20), ElementsAre(255, 255, 255, 0));
  EXPECT_THAT(Flash(8, 20), ElementsAre(191, 0, 0, 255));
  EXPECT_THAT(Flash(1, 1), ElementsAre(0, 255, 0, 255)) << "a speed of 0 stands at the start";
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error), ElementsAre(HasSubstr("twinkle type 2")));

  world.Run("it:SetGridXYRangeTwinkle({}, {}, 7, 0, false) it:ClearTwink(1)");
  const int uploads = flash.Uploads();
  world.Step(5);
  // One last upload writes the colour for no twinkle; the frames after it upload nothing.
  EXPECT_EQ(flash.Uploads(), uploads + 1);
  EXPECT_EQ(MapWorld::CountBytes(flash, 0), 680 * 320);
}

TEST_F(ProvinceFog, ObjectsNearItTwinkleInItsColours) {
  Engine::Node* tower = world.MakeShown("tower");
  Engine::Node* flag = world.MakeShown("flag", tower);
  // The village has no renderer of its own, so its child is coloured instead. The tower has one,
  // and its flag is left alone.
  Engine::Node* village = world.Make("village");
  Engine::Node* hut = world.MakeShown("hut", village);
  world.SetGlobal("village", village);
  world.AddTo<FogNearTwinkle>(world.Make("near"));
  EXPECT_THAT(world.ErrorOf("it:SetGridTwinkle({tower}, 0, {0}, {1}, {}, true)"), HasSubstr("parallel"));
  world.Run("it:SetGridTwinkle({tower, village}, 0, {0, 1}, {1, 2}, {3, 4}, true)");
  StepAt(2);
  // At 2 s the tower's round, begun at 0, is at 2 / 4, and the village's, begun at 1, at 1 / 4.
  EXPECT_EQ(MapWorld::MaterialOf(tower).MainColour(), Engine::Colour(0.5f, 0, 0));
  EXPECT_EQ(MapWorld::MaterialOf(hut).MainColour(), Engine::Colour(0.25f, 0, 0));
  EXPECT_EQ(MapWorld::MaterialOf(hut).GetVector("_FlashOffset"), (Engine::Vector4{2, 4, 0, 0}));
  EXPECT_FALSE(MapWorld::MaterialOf(flag).IsSet("_Color"));

  // The village goes in the middle of its twinkle, and the next step must do without it and log
  // nothing.
  Engine::DestroyNow(village);
  world.Run("it:SetGridTwinkle({tower}, 0, nil, nil, nil, false)");
  StepAt(3);
  EXPECT_EQ(MapWorld::MaterialOf(tower).MainColour(), Engine::Colour(1, 1, 1, 0));
  EXPECT_THAT(world.log.Texts(), testing::IsEmpty());
}

TEST(FogExploreRange, BothFormsGoByTheRealSizeOfTheOneMask) {
  MapWorld world;
  Engine::Node* range = world.Make("range");
  Engine::Node *cover = world.MakeShown("cover", range), *background = world.MakeShown("background", range);
  world.AddTo<FogExploreRange>(range);
  const auto mask = [&]() -> Engine::Texture2D& { return MapWorld::TextureOf(cover, "_MaskTex"); };
  // The grid is 4 by 3 with 5 by 5 pixels to a cell. Of the four pairs just (1, 2) lies on it,
  // which clears pixels 5 to 9 in the rows from 10 on. Reset must also work before there is a
  // mask.
  world.Run("it:Reset() it:SetGridXYListVisible(4, 3, {1, -1, 4, 0}, {2, 0, 0, 2000000000})");
  // Follows the texture without keeping it alive, which tells a mask that is used again from one
  // that is replaced.
  const Engine::Ref<Engine::Texture2D> first = &mask();
  EXPECT_EQ(MapWorld::CountBytes(mask(), 255), 20 * 15 - 25);
  EXPECT_THAT(MapWorld::AlphaRow(mask(), 4, 10, 7), ElementsAre(255, 0, 0, 0, 0, 0, 255));
  EXPECT_FALSE(MapWorld::MaterialOf(background).IsSet("_MaskTex"));

  world.Run("it:SetGridXYListVisible(4, 3, {}, {})");
  EXPECT_THAT(world.ErrorOf("it:SetGridXYListVisible(2000000000, {}, {})"), HasSubstr("cannot be"));
  EXPECT_EQ(&mask(), first.Get());
  // One number means a square, here 6 by 6 cells. The new size needs a new mask, and the old one
  // is destroyed.
  world.Run("it:SetGridXYListVisible(6, {}, {}) it:Reset()");
  EXPECT_FALSE(first);
  EXPECT_EQ(MapWorld::CountBytes(mask(), 0), 30 * 30);
  world.Run("it:SetGridXYListVisible(4, 3, {}, {})");
  EXPECT_EQ(MapWorld::CountBytes(mask(), 255), 20 * 15);
}

TEST(FogExploreRange, TheMaskEndsWithANodeThatWasNeverShown) {
  MapWorld world;
  // The mask is made by a direct call although the node is never active, so destroying the node
  // must still free it and bring the count back.
  const int textures = World::CountOf<Engine::Texture2D>();
  Engine::Node* range = world.Make("range");
  range->SetActive(false);
  range->Add<FogExploreRange>()->SetGridXYListVisible(2, {}, {});
  Engine::DestroyNow(range);
  EXPECT_EQ(World::CountOf<Engine::Texture2D>(), textures);
}

}  // namespace
