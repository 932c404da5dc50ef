#pragma once

#include <array>

#include "base/math/FixedMath.h"
#include "fightgame/sim/stage/Enumerations.h"

namespace MavoGame {

// The 34 numbers of a creature. Each has a base, a bonus and a factor (both per mille), and reads as
// base × (1 + bonus) × factor in fixed point, truncated: 100 with a bonus of 200 reads 119.
// They are read far more often than written, so a write computes the result and its share of the hash.
class CreatureProperties {
 public:
  static constexpr bool IsValid(int32_t id) { return id >= 0 && id < CREATURE_PROPID_MAX; }

  int32_t Value(int32_t id) const { return m_values[id]; }
  int32_t Base(int32_t id) const { return m_terms[id].base; }
  void SetBase(int32_t id, int32_t base) { Set(id, {base, m_terms[id].bonus, m_terms[id].factor}); }
  void AddBonus(int32_t id, int32_t perMille) { Set(id, {Base(id), m_terms[id].bonus + perMille, m_terms[id].factor}); }

  // The same for the same numbers, in whatever order they were written.
  uint64_t Digest() const { return m_digest; }

 private:
  struct Terms {
    int32_t base = 0, bonus = 0, factor = 1000;
  };

  void Set(int32_t id, Terms terms);

  std::array<int32_t, CREATURE_PROPID_MAX> m_values{};
  uint64_t m_digest = 0;
  std::array<Terms, CREATURE_PROPID_MAX> m_terms;
};

}  // namespace MavoGame
