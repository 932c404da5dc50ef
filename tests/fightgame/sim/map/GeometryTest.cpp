/*
 * Checks the geometry helpers and the map grids on small cases that can be worked out by hand. The
 * angle and collision tests call CAlgo directly, and the grids are loaded from streams built in
 * the test. The zone test needs no object, as the id follows from the position alone. What lies
 * outside a grid must still give an answer.
 */
#include <gtest/gtest.h>

#include "base/containers/JGameStream.h"
#include "fightgame/sim/map/CAlgo.h"
#include "fightgame/sim/map/Grids.h"
#include "fightgame/sim/map/ZoneGrid.h"
#include "support/LogCapture.h"

namespace MavoGame {
namespace {

TEST(Geometry, AnglesAreWholeDegreesAndStraightBehindIs360) {
  // Fractions are cut off: (-4, 1) is 75.96 degrees from straight ahead and gives 75. Left and
  // right are not told apart.
  const std::pair<Engine::Vector2, int32_t> cases[] = {{{0, 4}, 0},    {{4, 0}, 90},   {{-4, 1}, 75},
                                                       {{3, -4}, 143}, {{0, -4}, 360}, {{0, 0}, 0}};
  for (const auto& [target, degrees] : cases) {
    EXPECT_EQ(CAlgo::angle(Vector2d::zero, Vector2d(target), 0, FixedMath::One), degrees);
    EXPECT_EQ(CAlgo::angle(Engine::Vector2(), target, 0, 1), degrees);
  }
  EXPECT_EQ(CAlgo::angle(-1.0f, 0, -2.0f, 0, 0), 233);
  EXPECT_EQ(CAlgo::AngleBetween(Vector2d::zero, Vector2d::up), 0);
}

TEST(Geometry, ASegmentHitsTheNearestEdgeAndSlidesOrBounces) {
  const Vector2d a(0, 0), b(4, 0), c(4, 4), d(0, 4);
  Vector2d edge;
  ASSERT_TRUE(CAlgo::isCollision(a, b, c, d, {-1, 1}, {8, 1}, edge));
  EXPECT_EQ(edge, a - d);
  // Sliding gives the edge (0, -4) at its full length, turned to go up as the move does. Bouncing
  // only reverses x.
  EXPECT_EQ(CAlgo::caclCollisionDirMove(Vector2d(8, 1), edge), Vector2d(0, 4));
  EXPECT_EQ(CAlgo::caclCollisionDir(Vector2d(8, 1), edge), Vector2d(-8, 1));
  EXPECT_FALSE(CAlgo::isCollision(a, b, c, d, {-1, 5}, {8, 0}, edge));
  // The last vector is a displacement, not an end point: from (-3, 1) it reaches (-1, 1), short of
  // the edge at x = 0.
  EXPECT_FALSE(CAlgo::isCollision(a, b, c, d, {-3, 1}, {2, 0}, edge));

  // (2, 2) lies on the slanted side, which counts as inside. A triangle without area contains
  // nothing, not even its own corner.
  EXPECT_TRUE(CAlgo::isContain(a, b, d, {2, 2}));
  EXPECT_FALSE(CAlgo::isContain(a, b, d, {3, 2}));
  EXPECT_FALSE(CAlgo::isContain(a, a, a, a));
  EXPECT_EQ(CAlgo::CalcDir(Vector2d::zero), Vector2d::zero);
}

TEST(Grids, ReadTheirCells) {
  JGameStream cells(Engine::Bytes{1, 0, 0, 0, 0x01 | 0x04});
  CStaticBlock block;
  ASSERT_TRUE(block.Load(cells));
  EXPECT_FALSE(block.Isblock(0, 0));
  EXPECT_TRUE(block.Isblock(0, 1));
  EXPECT_FALSE(block.Isblock(1, 0));
  EXPECT_FALSE(block.Isblock(-1, 3));

  JGameStream heights(24);
  for (int32_t number : {1, 1, 0, 0, 250, 0}) heights.WriteInt(number);
  heights.Seek(0);
  CHeightBlock height;
  ASSERT_TRUE(height.Load(heights));
  // Heights are stored in hundredths, so 250 reads as 2.5. A cell off the grid has height 0.
  EXPECT_EQ(height.GetHeight(1, 0), 2.5f);
  EXPECT_EQ(height.GetHeight(2, 0), 0);
}

TEST(Grids, ADamagedOneIsAnErrorAndNoGrid) {
  // 65536 squared is 2^32, which is 0 in 32 bits, so a size worked out that way would seem to fit.
  for (int32_t half : {2, -1, 65536, INT32_MAX}) {
    const LogCapture log;
    JGameStream stream(Engine::Bytes(7, 0xff));
    stream.WriteInt(half);
    stream.Seek(0);
    CStaticBlock block;
    EXPECT_FALSE(block.Load(stream));
    EXPECT_FALSE(block.Isblock(0, 0));

    JGameStream heights(24);
    heights.WriteInt(half);
    heights.WriteInt(half);
    heights.Seek(0);
    EXPECT_FALSE(CHeightBlock().Load(heights));
    EXPECT_EQ(log.Texts(Engine::LogType::Error).size(), 2u);
  }
}

TEST(Zones, WhatLiesOutsideCountsToTheNearest) {
  // A row has 26 zones, so 28 is row 1, column 2. Positions outside are held to columns and rows 0
  // to 25, which makes 25 × 26 + 25 = 675 the last id.
  EXPECT_EQ(ZoneGrid::CalcZoneId({25.5, 13.0}), 28);
  EXPECT_EQ(ZoneGrid::CalcZoneId({-30, 13}), 26);
  EXPECT_EQ(ZoneGrid::CalcZoneId({300, 13}), 51);
  EXPECT_EQ(ZoneGrid::CalcZoneId({INT64_MAX, INT64_MAX}), 675);
}

}  // namespace
}  // namespace MavoGame
