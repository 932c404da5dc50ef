/*
 * Recomputes the stored value and the digest whenever one property's terms are written.
 */
#include "fightgame/sim/creatures/CreatureProperties.h"

#include "base/math/Hash.h"

namespace MavoGame {

void CreatureProperties::Set(int32_t id, Terms terms) {
  // XOR cancels equal pairs, so only a property's default and current terms count, not the writes
  // between.
  for (const Terms& toggled : {m_terms[id], terms}) {
    Hash hash;
    hash.Add(id, toggled.base, toggled.bonus, toggled.factor);
    m_digest ^= hash.Result();
  }
  m_terms[id] = terms;
  const int64_t raised =
      FixedMath::Mul(FixedMath::One + FixedMath::Create(terms.bonus, 1000), FixedMath::Create(terms.base));
  m_values[id] = FixedMath::ToInt(FixedMath::Mul(raised, FixedMath::Create(terms.factor, 1000)));
}

}  // namespace MavoGame
