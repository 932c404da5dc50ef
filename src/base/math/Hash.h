#pragma once

#include <cstdint>

#include "base/math/Vector2d.h"

namespace MavoGame {

// The state hash of the simulations: 64-bit FNV-1a that takes integers instead of bytes. Its upper half is well
// mixed, so it is folded in at the end.
class Hash {
 public:
  template <class... Numbers>
  void Add(Numbers... numbers) {
    (AddOne(numbers), ...);
  }
  uint64_t Result() const { return m_state ^ m_state >> 32; }

 private:
  template <class Number>
  void AddOne(Number number) {
    m_state = (m_state ^ static_cast<uint64_t>(number)) * 0x100000001b3;
  }
  void AddOne(Vector2d vector) { Add(vector.x, vector.y); }

  uint64_t m_state = 0xcbf29ce484222325;
};

}  // namespace MavoGame
