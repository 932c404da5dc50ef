/*
 * Steps a linear congruential sequence and scales its states to whole numbers in a range.
 */
#include "cardbattle/sim/core/RandomGenerator.h"

#include <algorithm>

#include "cardbattle/sim/core/FixedPoint.h"

int64_t RandomGeneraotr::GenRandNum() {
  constexpr int64_t kStates = int64_t{1} << 31;
  // From a state below 2^31 the product stays below 2^62, so it fits into 64 bits before the
  // remainder is taken.
  return m_seed = (m_seed * 1103515245 + 12345) % kStates;
}

int32_t RandomGeneraotr::RandRangeInt(int32_t min, int32_t max) {
  const fp share = fp(GenRandNum()) / fp(INT32_MAX);
  return (fp(min) + (fp(max) - fp(min)) * share).AsInt();
}

// The clamp catches the one state that yields `count` itself.
int32_t RandomGeneraotr::PickIndex(int32_t count) {
  return std::clamp(RandRangeInt(0, count), 0, count - 1);
}
