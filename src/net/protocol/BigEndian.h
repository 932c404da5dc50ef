/*
 * Converts integers to and from bytes by shifting, so the machine's own byte order and alignment
 * don't matter. The caller provides sizeof(Integer) bytes.
 */
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <type_traits>

// Big-endian integers, as packets have them.

template <std::integral Integer>
Integer ReadBigEndian(const uint8_t* bytes) {
  std::make_unsigned_t<Integer> value = 0;
  // The bytes 1 and 2 become 1 << 8 | 2 = 258.
  for (size_t i = 0; i < sizeof(Integer); ++i) value = static_cast<decltype(value)>(value << 8 | bytes[i]);
  return static_cast<Integer>(value);
}

template <std::integral Integer>
void WriteBigEndian(uint8_t* bytes, Integer value) {
  for (size_t i = 0; i < sizeof(Integer); ++i) {
    // With four bytes the shifts are 24, 16, 8 and 0; the cast keeps the lowest eight bits.
    bytes[i] = static_cast<uint8_t>(value >> (8 * (sizeof(Integer) - 1 - i)));
  }
}
