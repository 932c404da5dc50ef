#pragma once

#include <algorithm>
#include <cstdint>

#include "engine/values/Numbers.h"
#include "engine/values/TypeInfoFwd.h"

namespace MavoGame {

// The fight's deterministic generator: a 32-bit linear congruence, of which each draw takes 15 bits. All arithmetic is
// in 32-bit floats, in this order, on every peer.
class FSPRandom {
 public:
  static constexpr int32_t PrimeA = 214013, PrimeB = 2531011, Mask15Bit = 32767;
  static constexpr float Mask15Bit_1 = 3.0518509447574615e-05f;

  static FSPRandom Default;  // for scripts; no stage draws from it

  // The state: the same one gives the same numbers.
  int32_t GetSeed() const { return m_Value; }
  void SetSeed(int32_t seed) { m_Value = seed; }

  // From -1/32767 to 32766/32767, so a range can give a little less than its minimum.
  float Rnd() { return std::min(static_cast<float>(NextBits() - 1) * Mask15Bit_1, 0.99999f); }
  // A number from `min`, or rarely a little less, to below `max`.
  float Range(float min, float max) { return (max - min) * Rnd() + min; }
  // A number from `min` to below `max`, rounded towards 0. One draw in 32768 gives less than a `min` above 0.
  int32_t Range(int32_t min, int32_t max) {
    return Engine::ToInteger(Rnd() * static_cast<float>(max - min) + static_cast<float>(min));
  }
  // A number from 0, or rarely a little less, to below `max`.
  float Range(float max) { return Rnd() * max; }
  int32_t Range(int32_t max) { return Engine::ToInteger(Rnd() * static_cast<float>(max)); }

  // A draw without floats, strictly within [min, max); min for an empty range.
  int32_t Below(int32_t min, int32_t max) {
    const int64_t bits = NextBits();
    return max <= min ? min : static_cast<int32_t>(min + (bits * (int64_t{max} - min) >> 15));
  }

  static void Describe(Engine::TypeInfo<FSPRandom>& type);

 private:
  int32_t NextBits() {
    m_Value = static_cast<int32_t>(static_cast<uint32_t>(m_Value) * PrimeA + PrimeB);
    return m_Value >> 16 & Mask15Bit;
  }

  int32_t m_Value = 0;
};

inline FSPRandom FSPRandom::Default;

}  // namespace MavoGame
