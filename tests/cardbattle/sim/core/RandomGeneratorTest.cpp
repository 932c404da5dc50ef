/*
 * Pins the exact numbers of the battle's random generator, so that a changed step or rounding
 * shows at once. One group of tests compares states and rolls with fixed values from seed 0; the
 * others set chosen seeds to reach the edges of a range and of the seed type.
 */
#include "cardbattle/sim/core/RandomGenerator.h"

#include <gtest/gtest.h>

#include <vector>

TEST(RandomGenerator, TheSequenceIsThatOfAllDevices) {
  RandomGeneraotr states(0);
  for (const int64_t state : {12345, 1406932606, 654583775, 1449466924}) EXPECT_EQ(states.GenRandNum(), state);

  RandomGeneraotr rolls(0);
  EXPECT_EQ(rolls.RandRangeInt(0, 10000), 0);
  EXPECT_EQ(rolls.RandRangeInt(0, 10000), 6551);

  // From high to low the result is rounded down, not the distance: the second state is 0.655 of
  // INT32_MAX, and 10 - 6.55 = 3.45 gives 3, where cutting the distance to 6 would give 4.
  RandomGeneraotr down(0);
  std::vector<int32_t> drawn;
  for (int i = 0; i < 5; ++i) drawn.push_back(down.RandRangeInt(10, 0));
  EXPECT_EQ(drawn, (std::vector<int32_t>{10, 3, 6, 3, 8}));
}

TEST(RandomGenerator, AnEmptySpanStillDraws) {
  RandomGeneraotr generator(0);
  EXPECT_EQ(generator.RandRangeInt(5, 5), 5);
  // The state has moved from 0 to 12345, so even a span of one value uses up a draw.
  EXPECT_EQ(generator.m_seed, 12345);
}

TEST(RandomGenerator, APickStaysInItsList) {
  // The state before the largest one, the only one that rolls the upper bound.
  RandomGeneraotr generator(0);
  constexpr int64_t kInverse = 1857678181;  // of 1103515245, to the base 2^31
  // Undoes one step: the increment goes first, then the factor, and the mask keeps 31 bits. The
  // next state is then INT32_MAX itself.
  const int64_t before = (INT32_MAX - int64_t{12345}) * kInverse & INT32_MAX;
  generator.SetSeed(before);
  EXPECT_EQ(generator.RandRangeInt(0, 3), 3);
  generator.SetSeed(before);
  // The same state that rolls 3 from 0 to 3 must still give a valid index, so the pick ends at 2.
  EXPECT_EQ(generator.PickIndex(3), 2);
}

// Seeds may be anything: a hash, or the time in milliseconds.
TEST(RandomGenerator, NegativeAndHugeSeedsRollLikeAnyOther) {
  for (const int64_t seed : {int64_t{-5}, int64_t{9'000'000'000}, int64_t{1'700'000'000'000}, INT64_MAX}) {
    // A step modulo 2^31 depends on the low 31 bits alone, so -5 has to roll like 2147483643.
    RandomGeneraotr generator(seed), sameBits(seed & INT32_MAX);
    EXPECT_GE(generator.GenRandNum(), 0) << seed;
    EXPECT_EQ(generator.m_seed, sameBits.GenRandNum()) << seed;
  }
}
