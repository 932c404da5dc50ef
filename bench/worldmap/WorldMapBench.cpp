/*
 * Sets the map's borders, fog and marches against plain work on a comparable amount of data, or
 * against a tenth of their own, so that the results are ratios and depend little on the machine.
 * Most benchmarks hand both sides to Compare, which runs them by turns. The one for the main
 * thread's share of the fog keeps its own times, because it has to wait for the workers between
 * two steps. The flood fill and the blur only give a scale, and their results are thrown away.
 * Benchmarks that make nodes reset the scene at the end.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <vector>

#include "engine/device/WorkControl.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/Texture.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Node.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/TypeInfo.h"
#include "support/Allocations.h"
#include "support/Compare.h"
#include "worldmap/borders/Outline.h"
#include "worldmap/fog/RhombusGridFog.h"
#include "worldmap/fog/RhombusRaster.h"
#include "worldmap/fog/WorldMapFog.h"
#include "worldmap/fog/WorldMapFogState.h"
#include "worldmap/march/ArmyMove.h"
#include "worldmap/march/ArmyMoveMgr.h"
#include "worldmap/march/RTSBattlePath.h"
#include "worldmap/march/TextureOffsetAnimation.h"

namespace {

constexpr int32_t kMapWidth = 340, kMapHeight = 160;

// 20 x 15 territories.
int64_t OwnerInPatchwork(int32_t x, int32_t y) {
  // The division must come before the multiplication by 20, as it cuts y down to one of 15 rows.
  // For x = 18 and y = 11 that is 165 / 160 = 1, then 20 + 1 = 21. The owners run from 0 to 299.
  return y * 15 / kMapHeight * 20 + x / 17;
}

int64_t OwnerOnChessboard(int32_t x, int32_t y) {
  // No block shares its owner with a neighbour at one of its sides, so each is a territory of its
  // own and there is as much border as possible.
  return (x + y) % 2;
}

WorldMap::BlockDict BlocksOfRows(int32_t rows, int64_t (*ownerOf)(int32_t, int32_t)) {
  WorldMap::BlockDict blocks;
  // The ids count row by row, so 341 is x = 1, y = 1. Fewer rows cut the map off at the bottom and
  // leave its width.
  for (int32_t id = 0; id < rows * kMapWidth; ++id) {
    blocks.Set(id % kMapWidth, id / kMapWidth, {ownerOf(id % kMapWidth, id / kMapWidth), 1});
  }
  return blocks;
}

void TraceLoops(const WorldMap::BlockDict& blocks) {
  WorldMap::Outline outline(blocks);
  benchmark::DoNotOptimize(outline);
}

void LabelTerritories(const std::vector<int64_t>& owners) {
  // A label of 0 means not yet visited, which is why labels are start + 1. The stack replaces
  // recursion, which would go as deep as a territory is large.
  std::vector<int32_t> labels(owners.size()), stack;
  for (int32_t start = 0; start < std::ssize(owners); ++start) {
    const auto visit = [&](bool isOnMap, int32_t id) {
      // isOnMap has to be tested first, since an id beyond the map would be used as an index. At x
      // = 0 the id before belongs to the end of another row, so the id alone doesn't tell.
      if (!isOnMap || labels[id] || owners[id] != owners[start]) return;
      // Labelled when it is pushed and not when it is popped, so a block gets onto the stack only
      // once.
      labels[id] = start + 1;
      stack.push_back(id);
    };
    // For a block that already has a label the first visit pushes nothing, and the loop ends at
    // once.
    for (visit(true, start); !stack.empty();) {
      const int32_t id = stack.back(), x = id % kMapWidth, y = id / kMapWidth;
      stack.pop_back();
      visit(x > 0, id - 1);
      visit(y < kMapHeight - 1, id + kMapWidth);
      visit(x < kMapWidth - 1, id + 1);
      visit(y > 0, id - kMapWidth);
    }
  }
  benchmark::DoNotOptimize(labels);
}

void WorldMapBorders(benchmark::State& state) {
  const WorldMap::BlockDict blocks = BlocksOfRows(kMapHeight, OwnerInPatchwork);
  std::vector<int64_t> owners;
  // LabelTerritories takes an index for an id, so this relies on Order giving the ids in the
  // ascending order in which BlocksOfRows sets them.
  for (const int32_t id : blocks.Order()) owners.push_back(blocks.Find(id)->Aid);
  Compare(
      state, "of a flood fill", [&] { TraceLoops(blocks); }, [&] { LabelTerritories(owners); });
}
BENCHMARK(WorldMapBorders)->UseManualTime()->Iterations(50);

template <auto OwnerOf>
void WorldMapBordersTenfold(benchmark::State& state) {
  // The same width with 16 rows instead of 160, so tracing that is linear in the blocks gives a
  // ratio of about 10.
  const WorldMap::BlockDict all = BlocksOfRows(kMapHeight, OwnerOf), tenth = BlocksOfRows(kMapHeight / 10, OwnerOf);
  Compare(
      state, "of a tenth of the blocks", [&] { TraceLoops(all); }, [&] { TraceLoops(tenth); });
}
BENCHMARK(WorldMapBordersTenfold<OwnerInPatchwork>)->UseManualTime()->Iterations(50);
BENCHMARK(WorldMapBordersTenfold<OwnerOnChessboard>)->UseManualTime()->Iterations(50);

void PlainRhombusBlur() {
  constexpr int32_t kWidth = WorldMap::RhombusRaster::TextureWidth, kHeight = WorldMap::RhombusRaster::TextureHeight;
  std::vector<float> alphas(kWidth * kHeight, 1);
  // Positions beyond the edge take the nearest pixel. Weak alphas lose 0.2 and may fall below
  // zero, 0.1 to -0.1 for instance, which is why the sum below is limited.
  const auto weight = [&](int32_t x, int32_t y) {
    const float alpha = alphas[std::clamp(y, 0, kHeight - 1) * kWidth + std::clamp(x, 0, kWidth - 1)];
    return alpha > 0.5f ? alpha : alpha - 0.2f;
  };
  for (int32_t y = 0; y < kHeight; ++y) {
    for (int32_t x = 0; x < kWidth; ++x) {
      float& own = alphas[y * kWidth + x];
      // Written in place, so the neighbours above and to the left already have their new values.
      // Nine alphas of 1 give 9 / 9 = 1 again, so the texture stays full and all pixels take the
      // same branch. Nine of 0.4 would give (0.4 + 8 * 0.2) / 9, about 0.22.
      own = std::max(0.0f, own + weight(x - 1, y) + weight(x + 1, y) + weight(x, y - 1) + weight(x, y + 1) +
                               weight(x - 1, y - 1) + weight(x + 1, y - 1) + weight(x - 1, y + 1) +
                               weight(x + 1, y + 1)) /
            9;
    }
  }
  benchmark::DoNotOptimize(alphas);
}

void WorldMapRhombusStep(benchmark::State& state) {
  std::vector<WorldMap::RhombusRaster::Cell> cells;
  // A square of 10,201 cells, with both coordinates from 0 to 100.
  for (int32_t i = 0; i < 101 * 101; ++i) cells.push_back({WorldMap::RhombusRaster::KeyOf(i / 101, i % 101), 0});
  Compare(
      state, "of a plain blur", [&] { benchmark::DoNotOptimize(WorldMap::RhombusRaster::Draw(cells)); },
      PlainRhombusBlur);
}
BENCHMARK(WorldMapRhombusStep)->UseManualTime()->Iterations(30);

// Taking the last result, recording all cells and starting the next step. The wait for the worker doesn't count.
void WorldMapRhombusMainThread(benchmark::State& state) {
  auto* fog = Engine::Node::Make("fog")->Add<RhombusGridFog>();
  WorldMap::Integers xs, ys;
  for (int32_t i = 0; i < 101 * 101; ++i) xs.push_back(i / 101), ys.push_back(i % 101);
  const auto step = [&] {
    fog->SetGridXYListVisible(xs, ys, true);
    Engine::FrameLoop::Run(0.02, 0.02);
  };
  double own = 1e9, plain = 1e9;
  const auto secondsOf = [](const auto& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  };
  for (auto _ : state) {
    own = std::min(own, secondsOf(step));
    // Stands between the two timings, so neither includes the wait, the blur has no worker beside
    // it, and the next step finds the result finished.
    Engine::WorkControl::WaitForWorkers();
    plain = std::min(plain, secondsOf(PlainRhombusBlur));
    state.SetIterationTime(own);
  }
  state.counters["of a plain blur"] = own / plain;
  Engine::SceneControl::Reset();
}
BENCHMARK(WorldMapRhombusMainThread)->UseManualTime()->Iterations(30);

void WorldMapProvinceMask(benchmark::State& state) {
  auto* fog = Engine::Node::Make("fog")->Add<WorldMapFog>();
  auto* plain = Engine::New<Engine::Texture2D>(680, 320, Engine::TextureFormat::Alpha8);
  const std::vector<uint8_t>& fogged = WorldMapFogState::Instance()->Buffer();
  // OnFrame is called directly instead of running a frame, so nothing else that a frame does gets
  // into the time.
  const auto rewrite = [&] {
    fog->SetRectVisible(0, 0, 0, 0, true);
    fog->OnFrame();
  };
  // Writes all 217,600 pixels one by one, two for each block of the map in either direction. Only
  // the alpha is of use, as the texture's format holds nothing else.
  Compare(state, "of SetPixel", rewrite, [&] {
    for (int32_t i = 0; i < 680 * 320; ++i) plain->SetPixel(i % 680, i / 680, {0, 0, 0, fogged[i] ? 0.5f : 0});
  });
  Engine::SceneControl::Reset();
}
BENCHMARK(WorldMapProvinceMask)->UseManualTime()->Iterations(50);

void WorldMapFrameOfMarches(benchmark::State& state) {
  constexpr int32_t kSoldiers = 20;
  Engine::Node* map = Engine::Node::Make("map");
  std::vector<Engine::Node*> nodes;
  const ArmyMove::Points way{{}, {1000, 0, 1000}};
  ArmyMove::Points slots;
  // Five abreast and four deep: soldier 7 stands at (2, 0, 1).
  for (int32_t i = 0; i < kSoldiers; ++i) slots.emplace_back(static_cast<float>(i % 5), 0, static_cast<float>(i / 5));
  for (int32_t march = 0; march < 300; ++march) {
    Engine::Node* soldiers = Engine::Node::Make("soldiers", map);
    ArmyMove& move = *ArmyMoveMgr::Instance()->CreateArmyMove();
    Engine::Node* line = Engine::Node::Make("line", map);
    line->Add<Engine::LineRenderer>();
    line->Add<TextureOffsetAnimation>();
    auto* path = line->Add<RTSBattlePath>();
    path->SetPathSegment(0);
    path->SetWayPoint(way);
    // The centre is collected in nodes, like the soldiers below, so there are 300 * 21 = 6,300
    // nodes for the plain side to set.
    move.Init(1000, path, 360, nodes.emplace_back(Engine::Node::Make("centre", map)), nullptr, soldiers, {}, {}, {},
              {});
    move.SetSpeed(1);
    move.SetSoldierSpeed(1);
    move.AddLayoutFollowPoint(0, slots);
    move.InitSoldierData(kSoldiers);
    for (int32_t i = 0; i < kSoldiers; ++i)
      move.AddSoldierTrans(i, nodes.emplace_back(Engine::Node::Make("soldier", soldiers)));
    // The way begins at the origin, so the length of its second point, about 1,414, is the length
    // of the whole way.
    move.StartMove(1, way, way, way[1].Length(), 0);
  }
  // Only this update is timed, while the allocations are counted over entire frames.
  const auto step = [] { ArmyMoveMgr::Instance()->Update(); };
  // Over whole frames, in which the lines scroll and their gradients move.
  const auto allocationsOfFrames = [&](int32_t count) {
    const int64_t before = AllocationCount();
    for (int32_t frame = 0; frame < count; ++frame) {
      Engine::FrameLoop::Run(0.02, 0.02);
      step();
    }
    return AllocationCount() - before;
  };
  allocationsOfFrames(2);  // the first ones make the gradients and the property blocks
  // The sum of 20 frames, not an average, and counted before Compare runs. Allocations of other
  // threads aren't in it.
  state.counters["allocations"] = static_cast<double>(allocationsOfFrames(20));
  // The least that moving the marches can take: one position for each node, without working out
  // where it should be.
  Compare(state, "of setting the positions", step, [&] {
    for (Engine::Node* node : nodes) node->SetPosition({1, 0, 1});
  });
  Engine::SceneControl::Reset();
}
BENCHMARK(WorldMapFrameOfMarches)->UseManualTime()->Iterations(100);

}  // namespace
