#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <vector>

#include "engine/values/Error.h"

namespace MavoGame {

// Helpers for bits and array slots.
class Shortcuts {
 public:
  // Moves the items from min up to max by an offset within the array; all else keeps what it holds.
  template <class T>
  static void Shift(std::vector<T>& array, int32_t min, int32_t max, int32_t shiftAmount) {
    if (shiftAmount == 0 || min == max) return;
    const int64_t size = static_cast<int64_t>(array.size());
    if (min < 0 || max < min || max > size || int64_t{min} + shiftAmount < 0 || int64_t{max} + shiftAmount > size) {
      throw Engine::RangeError();
    }
    const auto first = array.begin() + min;
    const auto last = array.begin() + max;
    if (shiftAmount < 0) {
      std::copy(first, last, first + shiftAmount);
    } else {
      std::copy_backward(first, last, last + shiftAmount);
    }
  }

  template <class T>
  static void ClearArray(std::vector<T>& array) {
    std::fill(array.begin(), array.end(), T());
  }

  // Masks have 32 or 64 bits; an index beyond them wraps to bit 0.
  template <std::unsigned_integral Mask>
  static void SetBitTrue(Mask& mask, int32_t bitIndex) {
    mask |= BitOf<Mask>(bitIndex);
  }
  template <std::unsigned_integral Mask>
  static void SetBitFalse(Mask& mask, int32_t bitIndex) {
    mask &= ~BitOf<Mask>(bitIndex);
  }
  template <std::unsigned_integral Mask>
  static bool GetBit(Mask mask, int32_t bitIndex) {
    return (mask & BitOf<Mask>(bitIndex)) != 0;
  }

 private:
  template <class Mask>
  static constexpr Mask BitOf(int32_t bitIndex) {
    static_assert(sizeof(Mask) >= 4);
    return Mask{1} << (bitIndex & (sizeof(Mask) * 8 - 1));
  }
};

}  // namespace MavoGame
