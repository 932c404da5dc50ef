// What a frame costs beside the calls that it makes.

#include <benchmark/benchmark.h>

#include <chrono>
#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/TypeInfo.h"

namespace {

using namespace Engine;

int64_t steps = 0;

// Two of a kind, or the compiler would see that only one can be meant and call none virtually.
struct Plain {
  virtual ~Plain() = default;
  virtual void OnFrame() = 0;
};
struct Counting : Plain {
  void OnFrame() override { steps += m_step; }
  int64_t m_step = 1;
};
struct Resting : Plain {
  void OnFrame() override {}
};

struct Walker : Component {
  void OnFrame() override { steps += m_step; }
  int64_t m_step = 1;
};

template <class Call>
double SecondsOf(const Call& call) {
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < 100; ++i) call();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() / 100;
}

// Both in turn, so that a busy machine slows both.
void FrameBesideVirtualCalls(benchmark::State& state) {
  for (int i = 0; i < 10'000; ++i) {
    Node* node = Node::Make("node");
    if (i % 10 == 0) node->Add<Walker>();
  }
  std::vector<std::unique_ptr<Plain>> plain;
  plain.push_back(std::make_unique<Resting>());
  while (plain.size() < 1'000) plain.push_back(std::make_unique<Counting>());
  FrameLoop::Run(0.001, 0.001);

  double frames = 0, calls = 0;
  for (auto _ : state) {
    frames += SecondsOf([] { FrameLoop::Run(0.001, 0.001); });
    calls += SecondsOf([&] {
      for (const auto& each : plain) each->OnFrame();
      benchmark::ClobberMemory();
    });
  }
  benchmark::DoNotOptimize(steps);
  state.counters["frame (us)"] = 1e6 * frames / state.iterations();
  state.counters["virtual calls (us)"] = 1e6 * calls / state.iterations();
  state.counters["ratio (at most 3)"] = frames / calls;
  SceneControl::Reset();
}
BENCHMARK(FrameBesideVirtualCalls)->Unit(benchmark::kMicrosecond)->Name("a frame: 10,000 nodes, 1,000 frame hooks");

}  // namespace
