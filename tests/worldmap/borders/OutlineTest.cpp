/*
 * Checks how stored blocks become closed outline loops and how those become lines and bands.
 * Blocks go into a BlockDict, an Outline is built from it, and the corners of a loop feed the
 * border shapes. Fixed cases pin the starting corner and the order of the loops, and random ones
 * are compared with a plain dictionary of owners. A server map is 340 by 160 blocks, which is why
 * these numbers recur.
 */
#include "worldmap/borders/Outline.h"

#include <gmock/gmock.h>

#include <set>
#include <tuple>

#include "engine/values/Dictionary.h"
#include "engine/values/Numbers.h"
#include "worldmap/borders/BorderShapes.h"

namespace {

using testing::ElementsAre;
using WorldMap::BlockDict;
using WorldMap::DisplayType;
using WorldMap::Outline;

BlockDict StoreOf(std::initializer_list<std::pair<int, int>> blocks) {
  BlockDict store;
  for (const auto& [x, y] : blocks) store.Set(x, y, {7, 1, DisplayType::Occupied});
  return store;
}

std::vector<std::string> LoopsOf(const BlockDict& store) {
  const Outline outline(store);
  std::vector<std::string> loops;
  for (const Outline::Loop& loop : outline.loops) {
    std::string& text = loops.emplace_back();
    for (const auto corner : outline.CornersOf(loop))
      text += "(" + std::to_string(corner.x) + "," + std::to_string(corner.y) + ")";
  }
  return loops;
}

TEST(Outline, LoopsBeginAndTurnInAFixedOrder) {
  // The occupied side lies on the right of each line: the outer loop runs clockwise with y
  // upwards, the hole the other way round.
  EXPECT_THAT(LoopsOf(StoreOf({{10, 5}, {11, 5}, {12, 5}, {10, 6}, {12, 6}, {10, 7}, {11, 7}, {12, 7}})),
              ElementsAre("(10,8)(13,8)(13,5)(10,5)", "(12,7)(11,7)(11,6)(12,6)"));
  EXPECT_THAT(LoopsOf(StoreOf({{1, 1}, {0, 0}})), ElementsAre("(1,2)(2,2)(2,1)(1,1)", "(0,1)(1,1)(1,0)(0,0)"));
  // The hole touches the outside at (2,2), where the upward line would go first and the rightward one goes before the
  // leftward.
  EXPECT_THAT(LoopsOf(StoreOf({{0, 0}, {1, 0}, {2, 0}, {0, 1}, {2, 1}, {0, 2}, {1, 2}})),
              ElementsAre("(0,3)(2,3)(2,2)(3,2)(3,0)(0,0)", "(2,2)(1,2)(1,1)(2,1)"));
  // x = 340 belongs to the next server map and comes out as column 0, so it doesn't join its
  // neighbour at 339. x = -1 gives no loop.
  EXPECT_THAT(LoopsOf(StoreOf({{339, 159}, {340, 159}, {-1, 3}})),
              ElementsAre("(339,160)(340,160)(340,159)(339,159)", "(0,160)(1,160)(1,159)(0,159)"));
}

TEST(Outline, EveryEdgeBetweenDifferingBlocksLiesOnOneLoopOfEachOccupiedSide) {
  Engine::Random random(3);
  for (int round = 0; round < 40; ++round) {
    BlockDict store;
    Engine::Dictionary<int32_t, std::pair<int64_t, DisplayType>> blocks;
    // The rounds take turns at the lowest and the highest corner of the map, 328 + 12 = 340 and
    // 148 + 12 = 160, to reach its edges.
    const int left = round % 2 ? 328 : 0, bottom = round % 2 ? 148 : 0;
    for (int step = 1; step < 400; ++step) {
      const int x = left + random.Below(0, 12), y = bottom + random.Below(0, 12);
      const WorldMap::BlockValue value{random.Below(0, 1 + round % 3), step, DisplayType{random.Below(0, 9) ? 2 : 1}};
      if (random.Below(0, 5) == 0) {
        EXPECT_EQ(store.Remove(x, y), blocks.Remove(y * 340 + x));
      } else {
        store.Set(x, y, value);
        blocks.Set(y * 340 + x, {value.Aid, value.displayType});
      }
    }
    std::vector<int32_t> order = store.Order();
    std::erase(order, BlockDict::kFreeSlot);
    EXPECT_EQ(order, blocks.Keys());

    // By direction: a line's step, its start in the block on its right, and the block on its left.
    constexpr int kSides[4][6] = {{0, 1, 0, 0, -1, 0}, {1, 0, 0, 1, 0, 1}, {0, -1, 1, 1, 1, 0}, {-1, 0, 1, 0, 0, -1}};
    std::multiset<std::tuple<int, int, int, int64_t, DisplayType>> wanted, found;
    for (const auto& [id, owner] : blocks) {
      for (int side = 0; side < 4; ++side) {
        const int x = id % 340, y = id / 340, otherX = x + kSides[side][4];
        // Without the check of otherX, column -1 would become the last block of the row before.
        // Rows need none, as their ids fall outside the keys.
        const auto* other = otherX >= 0 && otherX < 340 ? blocks.Find((y + kSides[side][5]) * 340 + otherX) : nullptr;
        if (!other || *other != owner)
          wanted.insert({x + kSides[side][2], y + kSides[side][3], side, owner.first, owner.second});
      }
    }
    const Outline outline(store);
    for (const Outline::Loop& loop : outline.loops) {
      const WorldMap::BlockValue& owner = *store.Find(loop.block);
      const auto corners = outline.CornersOf(loop);
      for (size_t i = 0; i < corners.size(); ++i) {
        const auto from = corners[i], to = corners[(i + 1) % corners.size()];
        const int side = static_cast<int>(from.out), length = std::abs(to.x - from.x) + std::abs(to.y - from.y);
        EXPECT_EQ(from.out, to.in);
        // A line between corners may span several blocks, so it is cut into unit edges like the
        // wanted ones. As the sets allow repeats, an edge walked twice would show.
        for (int n = 0; n < length; ++n) {
          found.insert(
              {from.x + n * kSides[side][0], from.y + n * kSides[side][1], side, owner.Aid, owner.displayType});
        }
      }
    }
    EXPECT_EQ(found, wanted) << round;
  }
}

TEST(BlockDict, AreasAreClippedToTheServerMapOfTheirCentre) {
  // Half the size, rounded down, extends to each side: 3 and 2 both give 3 * 3 = 9. At (340, 165)
  // the local centre is (0, 5), where clipping leaves 2 * 3 = 6.
  const std::tuple<int, int, int, int> cases[] = {{10, 5, 3, 9},
                                                  {10, 5, 2, 9},
                                                  {0, 0, 3, 4},
                                                  {340, 165, 3, 6},
                                                  {-1, 5, 9, 0},
                                                  {10, 5, -4, 0},
                                                  {5, 5, 2000000000, 54400}};
  for (const auto& [x, y, size, count] : cases) {
    BlockDict store;
    EXPECT_EQ(store.SetArea(x, y, size, {1, 5}), count > 0);
    EXPECT_EQ(store.Count(), count) << x << " " << size;
    EXPECT_FALSE(store.SetArea(x, y, size, {2, 5}));
  }
}

TEST(BorderShapes, ABandRunsAlongTheInside) {
  const Outline outline(StoreOf({{3, 4}}));
  const auto loop = outline.CornersOf(outline.loops.at(0));
  using V = Engine::Vector3;
  EXPECT_THAT(WorldMap::BorderPoints(loop, {}),
              ElementsAre(V(0.9f, 0, 1.5f), V(1.2f, 0, 1.5f), V(1.2f, 0, 1.2f), V(0.9f, 0, 1.2f)));
  // Column 2 adds 2 * 340 * 0.3 = 204 to x, and row 1 adds 160 * 0.3 = 48 to z.
  EXPECT_EQ(WorldMap::BorderPoints(loop, {.row = 1, .col = 2})[0], V(204.9f, 0, 49.5f));

  // Odd vertices lie 0.1 inside the outline. 1 and 3 share a place but not their UV, and the last
  // triangles go back to 0 and 1 to close the band.
  const WorldMap::OverviewMeshData band = WorldMap::BorderBand(loop, {}, 0.1f);
  ASSERT_EQ(band.Vertices.size(), 14u);
  EXPECT_THAT((std::vector{band.Vertices[1], band.Vertices[3], band.Vertices[5], band.Vertices[9], band.Vertices[13]}),
              ElementsAre(V(1, 0, 1.4f), V(1, 0, 1.4f), V(1.1f, 0, 1.4f), V(1.1f, 0, 1.3f), V(1, 0, 1.3f)));
  EXPECT_THAT(band.Triangles,
              ElementsAre(4, 3, 2, 5, 3, 4, 8, 7, 6, 9, 7, 8, 12, 11, 10, 13, 11, 12, 0, 13, 12, 1, 13, 0));
  EXPECT_EQ(std::vector(band.UV.begin(), band.UV.begin() + 6),
            (std::vector<Engine::Vector2>{{1, 0}, {1, 1}, {0, 0}, {0, 1}, {1, 0}, {1, 1}}));
}

}  // namespace
