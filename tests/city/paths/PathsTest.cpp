/*
 * Pins down the routes, line tests and failure codes of the grid searches in City. Small grids
 * with one straight wall are searched, and the cells are compared as text, so a change in how ties
 * are broken shows up even if the new route is as good. Where a fixed text is not enough, results
 * are checked against independent means: a plain shortest-path search on random grids, and a probe
 * that finds which cells a line test reads. The finders themselves hold the walls, so a grid is
 * prepared first and then searched.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <queue>

#include "city/paths/CBHAStar.h"
#include "city/paths/GridLines.h"
#include "city/paths/SpatialAStar.h"
#include "city/paths/WanderSearch.h"
#include "engine/values/Numbers.h"

namespace City {
namespace {

using MavoGame::CBHAStar;
using ErrorCode = CBHAStar::eErrorCode;

// Writes cells as "x,y" with spaces between them; an empty route gives an empty text, which the
// tests read as "no way".
std::string TextOfCells(const CellRoute& cells) {
  std::string text;
  for (const Cell cell : cells)
    text += (text.empty() ? "" : " ") + std::to_string(cell.x) + "," + std::to_string(cell.y);
  return text;
}

// A square with a wall along x = `column`.
template <class Grid>
Grid WithWall(int side, int column, int from, int to) {
  Grid grid(side, side);
  // Both ends are walls: WithWall(10, 4, 1, 7) blocks seven cells and leaves gaps at y = 0, 8 and
  // 9.
  for (int y = from; y <= to; ++y) grid.SetIsWall(column, y, true);
  return grid;
}

// Overrides the weight of the request, which is a copy, and checks on each call that FindPath
// returns true exactly when it filled the route.
std::string RouteOf(CBHAStar& finder, SearchRequest request) {
  CellRoute route;
  request.weight = 4;
  const bool isFound = finder.FindPath(request, route);
  EXPECT_EQ(isFound, !route.empty());
  return TextOfCells(route);
}

// The queue writes an item's place in the heap into `index`, which is -1 while the item is
// outside. Update relies on that place to find an item whose priority has changed.
struct Ranked {
  float priority;
  int32_t index = -1;
};
// Handles are compared by what they point to, so the items must stay where they are in memory
// while they are queued.
struct RankedHandle {
  Ranked* item;
  bool operator<(const RankedHandle& other) const { return item->priority < other.item->priority; }
  int32_t Index() const { return item->index; }
  void SetIndex(int32_t index) { item->index = index; }
};

TEST(PriorityQueue, BreaksTiesAndKeepsPositions) {
  PriorityQueue<RankedHandle> queue;
  EXPECT_THROW(queue.Pop(), Engine::RangeError);
  Ranked equal[3] = {{1}, {1}, {1}};
  for (Ranked& item : equal) queue.Push({&item});
  // Equal items don't come out in order of arrival. After 0 leaves, the last one, 2, takes its
  // place at the top and isn't moved below its equal, so 1 comes last.
  for (const int expected : {0, 2, 1}) EXPECT_EQ(queue.Pop().item, &equal[expected]);
  EXPECT_EQ(equal[1].index, -1);

  Ranked items[] = {{1}, {5}, {2}, {6}, {7}, {3}, {4}};
  for (Ranked& item : items) queue.Push({&item});
  // Pushed in this order, the items already form a heap. Lowering the 7 at position 4 to 0.5 swaps
  // it with the 5 at position 1 and then with the 1 at the top, which gives the list expected
  // below.
  items[4].priority = 0.5f;
  queue.Update({&items[4]});
  std::vector<float> heap;
  for (const RankedHandle handle : queue.InnerList()) {
    EXPECT_EQ(handle.Index(), std::ssize(heap));
    heap.push_back(handle.item->priority);
  }
  EXPECT_EQ(heap, (std::vector<float>{0.5f, 1, 2, 6, 5, 3, 4}));
}

// Repeating the search on one finder shows that nothing is left over from the search before. The
// current search walks 3,7 3,8 4,8 around the end of the wall, while the older one steps
// diagonally from 3,7 to 4,8 past the wall cell 4,7.
TEST(CityPaths, EachSearchHasItsOwnWayRoundAWall) {
  auto current = WithWall<CBHAStar>(10, 4, 1, 7);
  for (int repeat = 0; repeat < 70; ++repeat) {
    ASSERT_EQ(RouteOf(current, {{1, 3}, {8, 7}}), "1,3 2,4 3,5 3,6 3,7 3,8 4,8 5,8 6,7 7,7 8,7");
  }
  EXPECT_EQ(TextOfCells(WithWall<SpatialAStar_old>(10, 4, 1, 7).SearchTotal({{1, 3}, {8, 7}}, true)),
            "1,3 2,4 2,5 3,6 3,7 4,8 5,8 6,8 7,7 8,7");
  // On the same grid the older search finds a way of 4 + 3√2, about 8.24, and the newer one a
  // longer way of 6 + 2√2, about 8.83.
  EXPECT_EQ(TextOfCells(WithWall<SpatialAStar_old>(6, 2, 1, 4).SearchTotal({{0, 0}, {5, 5}}, true)),
            "0,0 1,0 2,0 3,1 4,2 4,3 5,4 5,5");
  EXPECT_EQ(TextOfCells(WithWall<SpatialAStar>(6, 2, 1, 4).SearchTotal({{0, 0}, {5, 5}, false, 4}, true)),
            "0,0 1,1 1,2 1,3 1,4 2,5 3,5 4,5 5,5");
}

template <class Finder>
void CheckSpatialFinder() {
  // A single wall at (2, 2) lies between start and goal. With the third entry of the request false
  // the route passes it diagonally; with true it goes around in straight steps.
  auto finder = WithWall<Finder>(5, 2, 2, 2);
  EXPECT_EQ(TextOfCells(finder.SearchTotal({{1, 2}, {3, 2}, false, 4}, true)), "1,2 2,1 3,2");
  EXPECT_EQ(TextOfCells(finder.SearchTotal({{1, 2}, {3, 2}, true, 4}, true)), "1,2 1,1 2,1 3,1 3,2");
  // Just the second argument differs from the next call: true leaves out the cell in between,
  // false keeps all three.
  EXPECT_EQ(TextOfCells(finder.SearchTotal({{0, 0}, {1, 1}, true, 4}, true)), "0,0 1,1");
  EXPECT_EQ(finder.SearchTotal({{0, 0}, {1, 1}, true, 4}, false).size(), 3u);
  // A start that equals the goal is a route of one cell, even on a wall. A wall as a distant goal
  // gives an empty route, and a start outside the grid throws.
  EXPECT_EQ(TextOfCells(finder.SearchTotal({{2, 2}, {2, 2}}, true)), "2,2");
  EXPECT_EQ(TextOfCells(finder.SearchTotal({{0, 0}, {2, 2}}, true)), "");
  EXPECT_THROW(finder.SearchTotal({{-1, 0}, {1, 1}}, true), Engine::RangeError);
}

TEST(CityPaths, BothSpatialSearchesAgreeOnTheSimpleCases) {
  CheckSpatialFinder<SpatialAStar_old>();
  CheckSpatialFinder<SpatialAStar>();
}

TEST(CityPaths, TheCurrentSearchSaysWhyItFailed) {
  auto finder = WithWall<CBHAStar>(10, 4, 1, 7);
  // A goal inside the wall still yields a cell, the free one beside it, together with eErrParam. A
  // route that isn't empty is therefore no proof that the error code is clear.
  EXPECT_EQ(RouteOf(finder, {{1, 3}, {4, 3}}), "3,3");
  EXPECT_EQ(finder.GetErrorType(), ErrorCode::eErrParam);
  EXPECT_EQ(RouteOf(finder, {{4, 2}, {4, 3}}), "");
  EXPECT_EQ(RouteOf(finder, {.start = {1, 3}, .end = {8, 7}, .budget = 3}), "");
  EXPECT_EQ(finder.GetErrorType(), ErrorCode::eErrMaxTry);
  // INT32_MIN checks that arithmetic on a start far outside the grid ends in an error code, not in
  // an overflow.
  EXPECT_EQ(RouteOf(finder, {{INT32_MIN, 3}, {8, 7}}), "");
  EXPECT_EQ(finder.GetErrorType(), ErrorCode::eErrCannotFind);
  // A start inside the wall is allowed as long as the goal is free.
  EXPECT_EQ(RouteOf(finder, {{4, 3}, {6, 3}}), "4,3 5,3 6,3");

  finder.SetIsBlock(1, 0, true);
  finder.SetIsWall(0, 1, true);
  EXPECT_EQ(RouteOf(finder, {{0, 0}, {0, 3}}), "") << "it doesn't squeeze between two corners";
}

// Dijkstra's algorithm as the yardstick: costs are 1 or √2 per step, and the first time the goal
// is taken from the queue its cost is final. Returns -1 if the goal can't be reached.
double ShortestLength(const FlagGrid& grid, Cell from, Cell to) {
  std::vector<bool> isDone(grid.CellCount());
  // std::priority_queue hands out the largest entry first, so costs are stored negated.
  std::priority_queue<std::pair<double, int32_t>> open;
  for (open.push({0, grid.IndexOf(from)}); !open.empty();) {
    const auto [negatedCost, index] = open.top();
    open.pop();
    if (grid.CellOf(index) == to) return -negatedCost;
    // A cell may be queued several times at different costs; the first one taken was the cheapest.
    if (isDone[index]) continue;
    isDone[index] = true;
    for (const Cell step : ShortestRouteRules::kSteps) {
      const Cell next = grid.CellOf(index) + step;
      if (grid.IsFree(next)) open.push({negatedCost - std::hypot(step.x, step.y), grid.IndexOf(next)});
    }
  }
  return -1;
}

// The seed is fixed, so a failure can be repeated. Some of the 350 draws hit the same cell, hence
// there are at most 350 walls among the 600 cells.
TEST(CityPaths, TheOlderSearchFindsAShortestRouteOnRandomGrids) {
  Engine::Random random(7);
  const auto anyCell = [&] { return Cell{random.Below(0, 30), random.Below(0, 20)}; };
  for (int round = 0; round < 20; ++round) {
    SpatialAStar_old finder(30, 20);
    for (int wall = 0; wall < 350; ++wall) finder.SetIsWall(anyCell().x, anyCell().y, true);
    for (int search = 0; search < 10; ++search) {
      const Cell from = anyCell(), to = anyCell();
      const CellRoute route = finder.SearchTotal({from, to}, false);
      // -1 for an empty route matches what ShortestLength returns for an unreachable goal, so both
      // must also agree on which goals have no way.
      double length = route.empty() ? -1 : 0;
      for (size_t i = 1; i < route.size(); ++i)
        length += std::hypot(route[i].x - route[i - 1].x, route[i].y - route[i - 1].y);
      ASSERT_NEAR(length, ShortestLength(finder, from, to), 1e-9);
    }
  }
}

TEST(CityLines, StraightLinesVisitTheirCells) {
  const FlagGrid grid(9, 9);
  const auto cellsOf = [&](auto walk, Cell from, Cell to) {
    CellRoute cells;
    EXPECT_TRUE(walk(grid, from, to, cells));
    return TextOfCells(cells);
  };
  // Halfway from (0, 0) to (2, 1) the line is exactly between y = 0 and y = 1. WalkStraightLine
  // moves over at such a tie, in either direction, while LineTest3 stays on its row.
  EXPECT_EQ(cellsOf(WalkStraightLine, {0, 0}, {2, 1}), "0,0 1,1 2,1");
  EXPECT_EQ(cellsOf(WalkStraightLine, {0, 0}, {1, 2}), "0,0 1,1 1,2");
  EXPECT_EQ(cellsOf(WalkStraightLine, {2, 2}, {0, 1}), "2,2 1,1 0,1");
  EXPECT_EQ(cellsOf(WalkStraightLine, {4, 4}, {4, 4}), "4,4");
  EXPECT_EQ(cellsOf(LineTest3, {0, 0}, {2, 1}), "0,0 1,0 2,1");
  EXPECT_EQ(cellsOf(LineTest3, {3, 2}, {3, 0}), "3,2 3,1 3,0");
}

// The cells that a test reads, found by making each one a wall in turn.
template <class IsClear>
std::string CellsThatMatter(const IsClear& isClear) {
  // Tries 81 grids of 9 x 9 with one wall each. A cell is listed if the wall on it makes the test
  // fail, and the list is ordered by x and then y, not along the line.
  CellRoute cells;
  for (int index = 0; index < 81; ++index) {
    const Cell cell{index / 9, index % 9};
    if (!isClear(WithWall<FlagGrid>(9, cell.x, cell.y, cell.y))) cells.push_back(cell);
  }
  return TextOfCells(cells);
}

// ValidateLine leaves out the start, so a line of no length reads nothing; CheckLineLegal reads
// both ends and gives the same cells in either direction.
TEST(CityLines, LineTestsReadTheCellsThatTheSegmentCrosses) {
  const auto cast = [](Cell from, Cell to) {
    return CellsThatMatter([&](const FlagGrid& grid) { return ValidateLine(grid, from, to); });
  };
  const auto band = [](Engine::Vector2 from, Engine::Vector2 to) {
    return CellsThatMatter([&](const FlagGrid& grid) { return CheckLineLegal(grid, from, to); });
  };
  // With cells centred on whole numbers, this line changes rows in the middle of column 2, so both
  // 2,1 and 2,2 are read. The line to (4, 2) changes rows exactly at the corner (2.5, 1.5) and
  // touches no further cell.
  EXPECT_EQ(cast({1, 1}, {3, 2}), "2,1 2,2 3,2");
  EXPECT_EQ(cast({1, 1}, {4, 2}), "2,1 3,2 4,2");
  EXPECT_EQ(cast({4, 4}, {3, 1}), "3,1 3,2 4,3");
  EXPECT_EQ(cast({2, 2}, {2, 2}), "");
  EXPECT_EQ(band({1, 1}, {5, 3}), "1,1 2,1 2,2 3,2 4,2 4,3 5,3");
  EXPECT_EQ(band({5, 3}, {1, 1}), "1,1 2,1 2,2 3,2 4,2 4,3 5,3");
  EXPECT_EQ(band({1, 1}, {1, 4}), "1,1 1,2 1,3 1,4");
  EXPECT_EQ(band({2, 3}, {2, 3}), "2,3");
}

TEST(CityLines, SmoothingKeepsTheTurnsAndStopsBeforeTheOutermostRing) {
  CellRoute row;
  WalkStraightLine(FlagGrid(7, 7), {0, 3}, {6, 3}, row);
  // The straight run is joined up to x = 5 and not to the goal at x = 6, which is on the outermost
  // ring; the goal is added as a last step.
  EXPECT_EQ(TextOfCells(LinearizePath(FlagGrid(7, 7), row)), "0,3 5,3 6,3");
  EXPECT_EQ(TextOfCells(LinearizePath(WithWall<FlagGrid>(5, 2, 2, 2), CellRoute{{1, 2}, {2, 1}, {3, 2}})),
            "1,2 2,1 3,2");
  EXPECT_EQ(TextOfCells(LinearizePath(FlagGrid(7, 7), {})), "");
}

TEST(WanderSearch, EscapesFromWallsOnlyUntilItFindsAFreeCell) {
  // Everything is a wall but the three cells freed below. The first search may cross the wall 5,4
  // to reach 6,4, and from there goes on over free cells alone.
  FlagGrid grid(9, 9);
  for (int index = 0; index < 81; ++index) grid.SetIsWall(index % 9, index / 9, true);
  grid.ChangeToWalk(6, 4);
  grid.ChangeToWalk(7, 4);
  grid.ChangeToWalk(8, 5);
  WanderSearch search(grid);
  const Engine::IntRectangle all{0, 0, 9, 9};
  EXPECT_EQ(TextOfCells(*search.Run({{4, 4}, 250, all})), "4,4 5,4 6,4 7,4 8,5");
  // With both trailing flags false the search neither leaves a wall nor takes the diagonal step
  // from 7,4 to 8,5.
  EXPECT_EQ(TextOfCells(*search.Run({{4, 4}, 250, all, false, false})), "4,4");
  EXPECT_EQ(TextOfCells(*search.Run({{6, 4}, 250, all, false, false})), "6,4 7,4");
  // The area ends before x = 8, which rules out 8,5; in the next line a budget of 1 allows just
  // the start.
  EXPECT_EQ(TextOfCells(*search.Run({{6, 4}, 250, {0, 0, 8, 8}})), "6,4 7,4");
  EXPECT_EQ(TextOfCells(*search.Run({{6, 4}, 1, all})), "6,4");

  EXPECT_FALSE(search.Run({{9, 4}, 250, all}));
  // The unlisted cell is a diagonal neighbour of 7,4. Meeting it gives no result at all, where a
  // wall would merely shorten the route.
  search.MarkUnlisted({8, 3});
  EXPECT_FALSE(search.Run({{6, 4}, 250, all}));
}

}  // namespace
}  // namespace City
