#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <memory>
#include <vector>

#include "engine/content/Instantiate.h"
#include "engine/module.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Destruction.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/ClassInfo.h"

// Copying a window against the bare allocation of its objects.
namespace Engine {
namespace {

using Seconds = std::chrono::duration<double>;

template <class Action>
double Measure(const Action& act) {
  const auto start = std::chrono::steady_clock::now();
  act();
  return Seconds(std::chrono::steady_clock::now() - start).count();
}

// As many objects of these sizes, filled with zeros as a constructor would.
double MeasureAllocation(int nodes) {
  struct NodeSized {
    std::byte bytes[sizeof(Node)] = {};
  };
  struct ComponentSized {
    std::byte bytes[sizeof(BoxCollider)] = {};
  };
  std::vector<std::unique_ptr<NodeSized>> nodeSized(nodes);
  std::vector<std::unique_ptr<ComponentSized>> componentSized(nodes);
  return Measure([&] {
    for (int i = 0; i < nodes; ++i) {
      nodeSized[i] = std::make_unique<NodeSized>();
      componentSized[i] = std::make_unique<ComponentSized>();
    }
    benchmark::DoNotOptimize(nodeSized.data());
  });
}

void CopyWindow(benchmark::State& state) {
  ClassRegistry& registry = ClassRegistry::Instance();
  if (registry.Classes().empty()) DescribeEngine(registry);
  // Freed memory stays with the program, or both sides would mostly measure how the system hands out pages.
  mallopt(M_TRIM_THRESHOLD, 256 << 20);
  constexpr int kRows = 40, kCells = 24;  // with their rows and the window about a thousand nodes
  Node* window = Node::Make("Shop_uiwindow");
  window->SetActive(false);
  window->Add<BoxCollider>();
  for (int row = 0; row < kRows; ++row) {
    Node* line = Node::Make("row_" + std::to_string(row), window);
    line->Add<BoxCollider>();
    for (int cell = 0; cell < kCells; ++cell) Node::Make("item_icon", line)->Add<BoxCollider>();
  }
  constexpr int kNodes = 1 + kRows + kRows * kCells;
  double copying = 1, allocating = 1;  // the best of each, so that what else the machine does counts little
  for (auto _ : state) {
    Node* copy = nullptr;
    const double seconds = Measure([&] { copy = Instantiate(*window); });
    state.SetIterationTime(seconds);
    copying = std::min(copying, seconds);
    allocating = std::min(allocating, MeasureAllocation(kNodes));
    DestroyNow(copy);
    Destruction::Run();
  }
  state.counters["times_allocating"] = copying / allocating;
  SceneControl::Reset();
}
BENCHMARK(CopyWindow)->UseManualTime();

}  // namespace
}  // namespace Engine
