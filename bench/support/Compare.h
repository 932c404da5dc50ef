#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

// Measures two ways of doing a thing by turns and tells how many times as long the first one takes. The best time of
// each counts, so that what else the machine does counts little.
template <class Own, class Other>
void Compare(benchmark::State& state, const char* ratio, const Own& own, const Other& other) {
  const auto secondsOf = [](const auto& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  };
  double ownSeconds = 1e9, otherSeconds = 1e9;
  for (auto _ : state) {
    const double seconds = secondsOf(own);
    state.SetIterationTime(seconds);
    ownSeconds = std::min(ownSeconds, seconds);
    otherSeconds = std::min(otherSeconds, secondsOf(other));
  }
  state.counters[ratio] = ownSeconds / otherSeconds;
}
