// Hidden battles beside real time, and on eight threads beside one.

#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>
#include <vector>

#include "cardbattle/buffs/core/BuffRules.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/BattleFiles.h"
#include "engine/device/Files.h"

namespace {

// Not read from the battle: it turns measured time into the times_real_time counter, so it has to
// follow if the battle's length changes. Eight battles simulate 712 seconds, and finishing them in
// 2 would give 356.
constexpr double kSimulatedSeconds = 89;
constexpr int kBattlesPerThread = 8;

// Five against five who cannot fall, so that the battle takes its whole time.
RPGBattleInput LongBattle() {
  RPGBattleInput input =
      LogicBattleUtil::FromJsonToBattleInput(Engine::Files::ReadText("content/battle/two_waves.json"));
  constexpr int kHealth = 5;
  for (auto& unit : input.players) unit.a[kHealth] = 1'000'000'000;
  for (auto& wave : input.enemies) {
    for (auto& unit : wave.monster_list) unit.a[kHealth] = 1'000'000'000;
  }
  return input;
}

double SecondsFor(int threads, const RPGBattleInput& input) {
  const auto start = std::chrono::steady_clock::now();
  std::vector<std::jthread> workers;
  for (int i = 0; i < threads; ++i) {
    workers.emplace_back([&] {
      for (int k = 0; k < kBattlesPerThread; ++k)
        LogicBattleManager::PlayHidden(std::make_shared<RPGBattleInput>(input));
    });
  }
  // Destroying a jthread joins it, so the clock is read after the last worker has finished.
  workers.clear();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void HiddenBattle(benchmark::State& state) {
  const BattleFiles files("content");
  BuffRules rules;
  // The rules are plugged in by the address of a local, so they are unplugged at the end, before
  // that local goes away.
  BattleRules::PlugIn(&rules);
  const RPGBattleInput input = LongBattle();
  double alone = 1e9, together = 1e9;
  for (auto _ : state) {
    alone = std::min(alone, SecondsFor(1, input));
    together = std::min(together, SecondsFor(8, input));
  }
  state.counters["times_real_time"] = kSimulatedSeconds * kBattlesPerThread / alone;
  // Eight threads play eight times as many battles, so perfect scaling gives 8. With 2 seconds
  // alone and 4 together it is 4.
  state.counters["eight_threads_to_one"] = 8 * alone / together;
  BattleRules::PlugIn(nullptr);
}
BENCHMARK(HiddenBattle)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
