/*
 * Tests fog made of bricks, first on a bare BrickLayer and then through WorldMapFogNew with a rule
 * file. Unlocking a cell looks up its brick, rules replace the shapes of that brick and its
 * neighbours, and the outcome is read from the offset texture. Cell (x, y) lies in brick (x / 4 +
 * 3, y / 4 + 6), and a brick covers 4 by 4 pixels. In a brick's pixel the first two channels hold
 * the shape before and the last two the shape now.
 */
#include <gmock/gmock.h>

#include "engine/content/Resources.h"
#include "engine/render/SpriteRenderer.h"
#include "worldmap/MapWorld.h"
#include "worldmap/fog/BrickLayer.h"
#include "worldmap/fog/LegaoPatchManager.h"
#include "worldmap/fog/WorldMapFogNew.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using WorldMap::BrickLayer;
using WorldMap::BrickRule;

// Turns a fogged brick, type 3, into an open one, type 4, whatever its neighbours are.
const BrickRule kOpenBrick{3, 0, {}, 0, {{3, 0, {0, 0}}}, {{4, 0, {0, 0}}}};

std::vector<int> BrickPixel(const BrickLayer& layer, int x, int y) {
  return MapWorld::Channels(layer.Pixels()[y * BrickLayer::offsetTextureWidth + x]);
}

void UnlockCell(BrickLayer& layer, int x, int y) {
  layer.Unlock(std::vector<Engine::IntVector2>{{x, y}});
}

TEST(BrickLayer, EachRotationOfAShapeIsAQuarterTurnOfTheOneBefore) {
  for (int type = 0; type < 3; ++type) {
    // One number runs through four rotations of 16 cells: 27 is rotation 1, x 3, y 2.
    for (int cell = 0; cell < 4 * 16; ++cell) {
      const int turns = cell / 16, x = cell % 4, y = cell / 4 % 4;
      const LegaoGradual brick{type, turns, {}}, turned{type, (turns + 1) % 4, {}}, mirror = brick.GetMirror(1);
      // A quarter turn takes (x, y) to (y, 3 - x), so (0, 0) goes to (0, 3). For the mirrored
      // brick just the visibility is compared, since its relative index may differ.
      EXPECT_EQ(brick.GetRelativeIndex({x, y}), turned.GetRelativeIndex({y, 3 - x})) << type << " " << cell;
      EXPECT_EQ(brick.IsPosVisible(brick.GetRelativeIndex({x, y})),
                mirror.IsPosVisible(mirror.GetRelativeIndex({3 - x, y})));
    }
  }
}

TEST(BrickLayer, PatternsAreTurnedAndPixelsKeepTheShapeBefore) {
  BrickLayer layer;
  // A fogged brick becomes an edge, turned once. Its hidden half then opens it, and makes a corner of a neighbour.
  layer.SetRules(
      {{3, 0, {}, 1, {{3, 0, {0, 0}}}, {{2, 0, {0, 0}}}},
       {2, 1, {}, 0, {{2, 0, {0, 0}}}, {{3, 0, {5, 5}}}},  // wants another rotation
       {2, 1, {1, 0}, 1, {{2, 0, {-1, 0}}, {3, 2, {0, 0}}}, {{4, 0, {-1, 0}}, {1, 1, {0, 0}}, {4, 0, {90, 0}}}}});
  UnlockCell(layer, 1, 1);  // the first cell of brick (3, 6), which the edge shows
  EXPECT_TRUE(layer.BrickAt({3, 6}).Equals({2, 1, {3, 6}}));
  // The pixels of brick (3, 6) begin at (12, 24). The pair before is still that of full fog, 255
  // and 60, and the edge's pair follows it.
  EXPECT_THAT(BrickPixel(layer, 13, 27), ElementsAre(255, 60, 2 * 11 + 5 + 60, 71));
  EXPECT_THAT(BrickPixel(layer, 12, 27), ElementsAre(255, 255, 255, 60));

  UnlockCell(layer, 1, 3);
  EXPECT_EQ(layer.BrickAt({3, 6}).type, 4);
  // The rule is written for an unturned edge with the neighbour to its right. Turned once, right
  // becomes one row lower, hence (3, 5), and the corner's rotation 1 becomes 2. The result 90
  // bricks away lands off the grid and is dropped.
  EXPECT_TRUE(layer.BrickAt({3, 5}).Equals({1, 2, {3, 5}}));
  EXPECT_THAT(BrickPixel(layer, 13, 27), ElementsAre(87, 71, 120, 71));
  EXPECT_THAT(BrickPixel(layer, 14, 21), ElementsAre(255, 60, 4 * 11 + 3 + 60, 72));

  // A cell far away is enough: at the next unlock the corner's old pair is replaced by its new
  // one, so both are equal.
  UnlockCell(layer, 75, 0);
  EXPECT_THAT(BrickPixel(layer, 14, 21), ElementsAre(107, 72, 107, 72));
}

TEST(BrickLayer, CellsWaitForTheNeighboursThatTheirRuleNeeds) {
  BrickLayer layer;
  // A brick opens when its right neighbour is open; the first to open is 4 bricks from the grid's right edge.
  layer.SetRules(
      {{3, 0, {}, 0, {{4, 0, {1, 0}}}, {{4, 0, {0, 0}}}}, {3, 0, {}, 0, {{3, 0, {-20, 0}}}, {{4, 0, {0, 0}}}}});
  // These are bricks 18, 19 and 3 of row 6. The second rule wants fog 20 bricks to the left, which
  // is off the grid for all three, so they wait.
  layer.Unlock(std::vector<Engine::IntVector2>{{61, 1}, {65, 1}, {1, 1}});
  EXPECT_EQ(layer.BrickAt({18, 6}).type, 3);
  // Cell 69 is in brick 20, and 20 to its left is brick 0, still fogged. So it opens, and the
  // waiting cells are tried again: 19 opens beside it, then 18. Brick 3 still has a closed
  // neighbour.
  UnlockCell(layer, 69, 1);
  EXPECT_EQ(layer.BrickAt({18, 6}).type, 4);
  EXPECT_EQ(layer.BrickAt({3, 6}).type, 3);
}

TEST(BrickLayer, TheCampIsShiftedWhileItsAreaIsTheLatest) {
  BrickLayer layer;
  layer.SetRules({kOpenBrick});
  UnlockCell(layer, 30, 30);
  UnlockCell(layer, 30, 1);  // area 3, beside the camp; brick (10, 6)
  EXPECT_EQ(layer.currentAreaID, 2);
  EXPECT_THAT(BrickPixel(layer, 41, 25), ElementsAre(255, 255, 255, 60));
  // Unshifted, the brick would show at (41, 25). The shift of 4 and 5 pixels puts it here.
  EXPECT_THAT(BrickPixel(layer, 45, 30), ElementsAre(255, 60, 120, 71));
  UnlockCell(layer, 30, 21);
  EXPECT_FALSE(layer.showCampOffset);
  EXPECT_THAT(BrickPixel(layer, 41, 25), ElementsAre(120, 71, 120, 71)) << "it is retired at its unshifted pixel";
}

struct BrickFog : testing::Test {
  MapWorld world;
  Engine::Node* map = world.MakeShown("map");

  LegaoPatchManager* Load(const std::string& parts) {
    world.Write("resources/rules.patches", "<LegaoPatchManager>" + parts + "</LegaoPatchManager>");
    return Engine::Resources::Load<LegaoPatchManager>("rules");
  }
  void Add(LegaoPatchManager* rules) {
    world.AddTo<WorldMapFogNew>(world.Make("fog"),
                                [&](WorldMapFogNew& fog) { fog.baseMap = map, fog.legaoPatchManager = rules; });
  }
  std::vector<int> Pixel(const char* texture, int x, int y) {
    return MapWorld::Channels(MapWorld::TextureOf(map, texture).GetPixel(x, y));
  }
};

TEST_F(BrickFog, ScriptsUnlockCellsByTheRulesOfAFile) {
  Add(Load(R"(<LegaoPattern name="fog"><datas><Item type="3"/></datas></LegaoPattern>
              <LegaoPattern name="clear"><datas><Item type="4"/></datas></LegaoPattern>
              <patchInfos><Item condition="fog" result="clear"><patchs><Item type="3"/></patchs></Item></patchInfos>)"));
  const auto dissolveStart = [] { return Engine::ShaderGlobals::Values().GetFloat("_StartExploreTime"); };
  world.Run("it:SetGridXYListVisible({0, 75}, {0, 0}, true, false)");
  world.Step(1, 0.25);
  EXPECT_EQ(dissolveStart(), -2);
  EXPECT_THAT(Pixel("_ExploredTex", 0, 0), ElementsAre(255, 255, 255, 0));
  EXPECT_THAT(Pixel("_ExploredTex", 0, 1), ElementsAre(255, 255, 255, 255));
  EXPECT_THAT(Pixel("_ExploredOffset", 12, 24), ElementsAre(255, 60, 120, 71));

  world.Run("it:SetGridXYListVisible({1}, {0}, true, true) it:SetGridXYListVisible({0, 9}, {0, 9}, false, false)");
  world.Run("it:SetGridXYListVisible(nil, {1}, true, true)");
  world.Step();
  // A fourth argument of true sets the start to the clock, which stood at 0.25 after the first
  // step; the call with false had left it at -2.
  EXPECT_EQ(dissolveStart(), 0.25f);
  // Hiding cell (0, 0) again has brought alpha back from 0 to 255.
  EXPECT_THAT(Pixel("_ExploredTex", 0, 0), ElementsAre(255, 255, 0, 255));
  EXPECT_THAT(Pixel("_ExploredOffset", 21, 33), ElementsAre(255, 60, 120, 71)) << "hidden cells open bricks too";
  EXPECT_THAT(world.log.Texts(), ElementsAre(HasSubstr("WorldMapFogError：传入的解锁数据为空")));
  // A missing list is just logged, while a bad edge mask raises an error in the script.
  EXPECT_THAT(world.ErrorOf("it:SetEdgeMask(0)"), HasSubstr("no entry 0"));

  world.Run("it:Reset()");
  EXPECT_THAT(Pixel("_ExploredTex", 1, 0), ElementsAre(255, 255, 255, 255));
  EXPECT_THAT(Pixel("_ExploredOffset", 21, 33), ElementsAre(255, 255, 255, 60));
}

TEST_F(BrickFog, BrokenPatchesAreReportedAndLeftOut) {
  const auto rules = Load(R"(
      <LegaoPattern name="mirror" isMirror="true" mirrorTarget="corner" targetWidth="3"/>
      <LegaoPattern name="corner"><datas><Item type="0" rotate="1" min="0 5"/></datas></LegaoPattern>
      <LegaoPattern name="odd"><datas><Item type="5"/></datas></LegaoPattern>
      <LegaoPattern name="a" isMirror="true" mirrorTarget="b"/><LegaoPattern name="b" isMirror="true" mirrorTarget="a"/>
      <patchInfos>
        <Item condition="corner" result="mirror"><patchs><Item type="0" relativeIndex="7"/><Item type="0" relativeIndex="9"/></patchs></Item>
        <Item condition="odd" result="corner"><patchs><Item type="3"/></patchs></Item>
        <Item condition="corner" result="a"><patchs><Item type="3"/></patchs></Item>
      </patchInfos>)")
                         ->Rules();
  // The patch with relative index 7 is the one left. Index 9, type 5 and the mirrors a and b,
  // which point at each other, cost one message each.
  ASSERT_EQ(rules.size(), 1u);
  // In a width of 3, x 0 is mirrored to 3 - 1 - 0 = 2, and rotation 1 of this shape becomes 2.
  EXPECT_TRUE(rules[0].result.at(0).Equals({0, 2, {2, 5}}));
  EXPECT_THAT(world.log.Texts(), testing::AllOf(testing::SizeIs(3), testing::Each(HasSubstr("rules.patches"))));
}

TEST_F(BrickFog, AllRaisedBuildingsGoBackBelowTheFog) {
  Add(nullptr);
  // A second farm takes over the name below, yet both must be lowered in the end, so a building
  // can't be remembered by its name.
  const auto* namesake = world.MakeShown("farm")->Add<Engine::SpriteRenderer>();
  world.Run("it:SetBuildSpriteOrderProtrude(farm, true)");
  Engine::Node *mill = world.MakeShown("mill"), *farm = world.MakeShown("farm");
  mill->Add<Engine::SpriteRenderer>();
  // The sprite sits on a child, so the search has to go below the building.
  const auto* sprite = world.Make("picture", farm)->Add<Engine::SpriteRenderer>();
  world.Run("for _, building in ipairs{map, mill, farm} do it:SetBuildSpriteOrderProtrude(building, true) end");
  EXPECT_EQ(sprite->SortingOrder(), 4);
  EXPECT_THAT(world.log.Texts(), ElementsAre(HasSubstr("GetSpriteRenderer: map 子节点下无spriterenderer")));
  // The mill is destroyed while it is raised, and lowering them all must pass over it.
  Engine::DestroyNow(mill);
  world.Run("it:DisProtrudeAllTmpDic()");
  EXPECT_EQ(sprite->SortingOrder(), 1);
  EXPECT_EQ(namesake->SortingOrder(), 1);
}

}  // namespace
