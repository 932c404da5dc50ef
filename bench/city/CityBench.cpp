/*
 * Times the city's two route finders against a plain A* written here, then on a large grid against
 * a small one, and finally a crowd of walkers against plain tweens. The OwnRoute overloads give
 * both finders one form of call, so the templates work with either. One finder serves all searches
 * of a benchmark, so whatever it keeps between searches counts in its time, while the textbook
 * search allocates its tables anew.
 */
#include <benchmark/benchmark.h>

#include <queue>

#include "city/paths/CBHAStar.h"
#include "city/paths/SpatialAStar.h"
#include "city/paths/WanderSearch.h"
#include "city/walkers/Walker.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Node.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"
#include "support/Compare.h"

namespace {

using City::Cell;
using City::CellRoute;
using MavoGame::CBHAStar;

// CBHAStar and the textbook's estimate both get this weight, so that they are compared under the
// same pull towards the target.
constexpr int32_t kCityWeight = 4;

// The estimate is the distance along the axes, times the straight cost and the weight. An offset
// of (3, 4) with weight 4 gives 280, though three diagonal steps and a straight one cost only 52.
// It overestimates, so the search is quick but its route need not be the shortest.
struct TextbookWeightedRules : City::ShortestRouteRules {
  using Cost = int32_t;
  static constexpr Cost kStraight = 10, kDiagonal = 14;
  static constexpr bool kCutsCorners = false;
  static Cost Estimate(Cell offset, int32_t weight) { return (std::abs(offset.x) + std::abs(offset.y)) * 10 * weight; }
};

// Returns the route from the target back to the start. When the target cannot be reached, its
// parent stays -1 and the route holds the target alone.
template <class Rules>
CellRoute TextbookRoute(const City::FlagGrid& grid, Cell from, Cell to) {
  using Cost = typename Rules::Cost;
  std::vector<Cost> costs(grid.CellCount(), std::numeric_limits<Cost>::max());
  std::vector<int32_t> parents(grid.CellCount(), -1);
  std::vector<bool> isClosed(grid.CellCount());
  std::priority_queue<std::pair<Cost, int32_t>, std::vector<std::pair<Cost, int32_t>>, std::greater<>> open;
  costs[grid.IndexOf(from)] = 0;
  open.push({0, grid.IndexOf(from)});
  while (!open.empty() && open.top().second != grid.IndexOf(to)) {
    const int32_t index = open.top().second;
    open.pop();
    // A cheaper way to a cell is pushed as a second entry, because a priority_queue cannot change
    // one it already holds. The dearer entry surfaces later and is dropped here.
    if (isClosed[index]) continue;
    isClosed[index] = true;
    const Cell cell = grid.CellOf(index);
    for (const Cell step : Rules::kSteps) {
      const Cell next = cell + step;
      if (!grid.IsFree(next) || isClosed[grid.IndexOf(next)]) continue;
      // A diagonal from (0, 0) to (1, 1) needs both (1, 0) and (0, 1) to be walkable. For a
      // straight step these two cells are the current and the next one, so the same test serves
      // both.
      if (!Rules::kCutsCorners && !(grid.CanWalk(next.x, cell.y) && grid.CanWalk(cell.x, next.y))) continue;
      const Cost cost = costs[index] + (step.x && step.y ? Rules::kDiagonal : Rules::kStraight);
      if (cost >= costs[grid.IndexOf(next)]) continue;
      costs[grid.IndexOf(next)] = cost;
      parents[grid.IndexOf(next)] = index;
      open.push({cost + Rules::Estimate(to - next, kCityWeight), grid.IndexOf(next)});
    }
  }
  CellRoute route;
  for (int32_t index = grid.IndexOf(to); index >= 0; index = parents[index]) route.push_back(grid.CellOf(index));
  return route;
}

CellRoute OwnRoute(CBHAStar& finder, Cell from, Cell to) {
  CellRoute route;
  finder.FindPath({from, to, false, kCityWeight}, route);
  return route;
}

CellRoute OwnRoute(SpatialAStar_old& finder, Cell from, Cell to) {
  return finder.SearchTotal({from, to}, true);
}

template <class Finder, class Rules>
void CityRoutes(benchmark::State& state) {
  // The fixed seed gives the same walls and ends in each run.
  Engine::Random random(1);
  Finder finder(200, 200);
  CellRoute ends;
  for (int32_t index = 0; index < finder.CellCount(); ++index) {
    // Roughly one cell in four becomes a wall, which leaves many detours and perhaps some ends
    // that cannot be reached.
    finder.SetIsWall(index % 200, index / 200, random.Below(0, 4) == 0);
  }
  // 101 free cells make 100 routes, each starting where the one before ended.
  while (ends.size() < 101) {
    if (const Cell cell{random.Below(0, 200), random.Below(0, 200)}; finder.IsFree(cell)) ends.push_back(cell);
  }
  const auto allRoutes = [&](auto search) {
    // The search is a parameter of the outer lambda and would be gone when the inner one runs, so
    // it is copied. The finder and the ends live in the enclosing function and can be referenced.
    return [&, search] {
      for (size_t i = 1; i < ends.size(); ++i) benchmark::DoNotOptimize(search(finder, ends[i - 1], ends[i]));
    };
  };
  Compare(state, "of a textbook A*", allRoutes([](Finder& own, Cell from, Cell to) { return OwnRoute(own, from, to); }),
          allRoutes(&TextbookRoute<Rules>));
}
BENCHMARK(CityRoutes<CBHAStar, TextbookWeightedRules>)->UseManualTime()->Iterations(10);
BENCHMARK(CityRoutes<SpatialAStar_old, City::ShortestRouteRules>)->UseManualTime()->Iterations(10);

// The same searches run on both sizes, and all fixed coordinates fit into 100 x 100. A ratio near
// 1 means that a search pays for the cells it visits and not for the size of the grid.
template <class Finder>
struct DetourGrid {
  explicit DetourGrid(int32_t side) : finder(side, side), wander(finder) {
    // Seven wall cells stand across the straight line from (46, 50) to (54, 50), so the route has
    // to bend around them.
    for (int32_t y = 47; y <= 53; ++y) finder.SetIsWall(50, y, true);
  }

  void Search() {
    for (int repeat = 0; repeat < 100; ++repeat) {
      benchmark::DoNotOptimize(OwnRoute(finder, {46, 50}, {54, 50}));
      benchmark::DoNotOptimize(wander.Run({{30, 30}, 250, {0, 0, finder.Width(), finder.Height()}}));
    }
  }

  // Declared before the wander search, which is constructed from it.
  Finder finder;
  City::WanderSearch wander;
};

template <class Finder>
void CityDetourAndWander(benchmark::State& state) {
  DetourGrid<Finder> large(1000), small(100);
  Compare(
      state, "of 100 x 100", [&] { large.Search(); }, [&] { small.Search(); });
}
BENCHMARK(CityDetourAndWander<CBHAStar>)->UseManualTime()->Iterations(20);
BENCHMARK(CityDetourAndWander<SpatialAStar_old>)->UseManualTime()->Iterations(20);

// Its empty hook gives the baseline the bare cost of calling one component per figure in each
// frame.
struct EmptyCityHook : Engine::Component {
  void OnFrame() override {}
};

// Of 100 frames with 500 figures.
template <class SetUp>
double SecondsOfCrowd(const SetUp& setUp) {
  for (int figure = 0; figure < 500; ++figure) {
    // Speeds run from 0.5 to 0.999, so the figures do not move in step.
    setUp(*Engine::Node::Make("figure"), 0.5f + static_cast<float>(figure) / 1000);
  }
  // The first frame stays outside the clock, so that starting to move is not counted.
  Engine::FrameLoop::Run(0.02, 0.02);
  const auto start = std::chrono::steady_clock::now();
  for (int frame = 0; frame < 100; ++frame) Engine::FrameLoop::Run(0.02, 0.02);
  const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
  Engine::SceneControl::Reset();
  return seconds.count();
}

void CityFrameOfWalkers(benchmark::State& state) {
  City::Route route;
  // Twenty cells, half a unit apart, end at 10, the same place to which the tweens move. At the
  // highest speed a tween takes just over 10 seconds, and the 101 frames cover 2.02, so none ends
  // while it is timed.
  for (int32_t x = 1; x <= 20; ++x) route.push_back({{x, 0}, {static_cast<float>(x) / 2, 0, 0}});
  double own = 1e9, plain = 1e9;
  for (auto _ : state) {
    own = std::min(own, SecondsOfCrowd([&](Engine::Node& node, float speed) {
                     node.Add<NpcCtl>()->WalkToTarget(route, speed, true, false, 1);
                   }));
    plain = std::min(plain, SecondsOfCrowd([](Engine::Node& node, float speed) {
                       node.Add<EmptyCityHook>();
                       Engine::Tweens::MoveLocalTo(&node, {10, 0, 0}, 10 / speed)->SetEase(Engine::Ease::Linear);
                     }));
    state.SetIterationTime(own / 100);
  }
  state.counters["of tweens and hooks"] = own / plain;
}
BENCHMARK(CityFrameOfWalkers)->UseManualTime()->Iterations(10);

}  // namespace
