/*
 * Compares the engine's Dictionary with standard containers: finding keys against unordered_map,
 * and walking all entries against a vector of pairs. Both benchmarks fill the two containers with
 * the same keys and default values, then repeat the work in rounds, more of them for small tables,
 * so that one measurement is long enough to time. The sums go to DoNotOptimize, which keeps the
 * compiler from dropping the loops.
 */
#include <benchmark/benchmark.h>

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/values/Dictionary.h"
#include "engine/values/Numbers.h"
#include "engine/values/Value.h"
#include "support/Compare.h"

namespace Engine {
namespace {

// Different indices give different keys, so no Add meets a duplicate: index 3 becomes 21 or
// "key_21".
template <class K>
K KeyOf(int index) {
  if constexpr (std::is_same_v<K, std::string>) {
    return "key_" + std::to_string(index * 7);
  } else {
    return index * 7;
  }
}

// All keys in a random order, so that neither table is asked in the order of its memory.
template <class K>
std::vector<K> ShuffledKeys(int count) {
  std::vector<K> keys;
  for (int i = 0; i < count; ++i) keys.push_back(KeyOf<K>(i));
  Random random(1);
  // Swapping within the vector only reorders the keys, so each one is still looked up once a
  // round.
  for (int i = count - 1; i > 0; --i) std::swap(keys[i], keys[random.Between(0, i)]);
  return keys;
}

template <class K, class V>
void Dictionary_Find(benchmark::State& state) {
  const int count = static_cast<int>(state.range(0));
  Dictionary<K, V> own;
  std::unordered_map<K, V> other;
  for (int i = 0; i < count; ++i) own.Add(KeyOf<K>(i), V()), other.emplace(KeyOf<K>(i), V());
  const std::vector<K> keys = ShuffledKeys<K>(count);
  // 100 keys give 201 rounds, or 20,100 lookups; with 300,000 the division gives 0 and the 1
  // leaves a single round. The count must not be 0.
  const int rounds = 1 + 20000 / count;
  const auto findAll = [&](auto find) {
    size_t sum = 0;
    for (int round = 0; round < rounds; ++round) {
      for (const K& key : keys) sum += find(key);
    }
    benchmark::DoNotOptimize(sum);
  };
  Compare(
      state, "times_unordered_map",
      [&] { findAll([&](const K& key) { return reinterpret_cast<size_t>(own.Find(key)); }); },
      [&] { findAll([&](const K& key) { return reinterpret_cast<size_t>(&other.find(key)->second); }); });
}

template <class K, class V>
void Dictionary_Walk(benchmark::State& state) {
  const int count = static_cast<int>(state.range(0));
  Dictionary<K, V> own;
  std::vector<std::pair<K, V>> other;
  for (int i = 0; i < count; ++i) own.Add(KeyOf<K>(i), V()), other.emplace_back(KeyOf<K>(i), V());
  // As above, for about 100,000 entries at least: 100 entries are walked 1001 times, 300,000 once.
  const int rounds = 1 + 100000 / count;
  const auto walk = [rounds](auto& entries, auto read) {
    size_t sum = 0;
    for (int round = 0; round < rounds; ++round) {
      for (const auto& entry : entries) sum += read(entry);
      benchmark::DoNotOptimize(sum);
    }
  };
  // A Value cannot be summed, so its kind stands in for it; that still makes the walk read each
  // entry.
  const auto valueOf = [](const V& value) {
    if constexpr (std::is_same_v<V, Value>) {
      return static_cast<size_t>(value.GetKind());
    } else {
      return static_cast<size_t>(value);
    }
  };
  Compare(
      state, "times_vector", [&] { walk(own, [&](const auto& entry) { return valueOf(entry.value); }); },
      [&] { walk(other, [&](const auto& entry) { return valueOf(entry.second); }); });
}

BENCHMARK_TEMPLATE(Dictionary_Find, int32_t, int64_t)->Arg(100)->Arg(10000)->Arg(300000)->UseManualTime();
BENCHMARK_TEMPLATE(Dictionary_Find, std::string, Value)->Arg(10)->Arg(1000)->Arg(100000)->UseManualTime();
BENCHMARK_TEMPLATE(Dictionary_Walk, int32_t, int64_t)->Arg(100)->Arg(10000)->Arg(300000)->UseManualTime();
BENCHMARK_TEMPLATE(Dictionary_Walk, std::string, Value)->Arg(10)->Arg(1000)->Arg(100000)->UseManualTime();

}  // namespace
}  // namespace Engine
