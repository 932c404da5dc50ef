#pragma once

#include <cstdint>

// A battle's only source of random numbers. Every draw advances the same sequence, so the order of draws is part of the
// result: a battle that is replayed or skipped must draw the same numbers at the same points. The view uses another
// generator.
class RandomGeneraotr {
 public:
  // Only the lower 31 bits of a seed count. The others could make the states negative, and with that every roll fail.
  explicit RandomGeneraotr(int64_t seed = 0) : m_seed(seed & INT32_MAX) {}

  void SetSeed(int64_t seed) { m_seed = seed; }
  int64_t GenRandNum();
  // From `min` to `max`; one state in 2^31 gives `max`. Chances per ten thousand are tested against (0, 10000).
  int32_t RandRangeInt(int32_t min, int32_t max);
  // A random index into a list of `count`, which must not be empty.
  int32_t PickIndex(int32_t count);

  int64_t m_seed;
};
