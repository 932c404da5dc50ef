/*
 * Adds up all shields before dividing, so large ones weigh more: 50 of 100 and 300 of 300 left
 * give 350 / 400 = 0.875, not the mean of 0.75.
 */
#include "cardbattle/buffs/core/RemainingShield.h"

#include "cardbattle/buffs/calculator/BSMBuffShield.h"

fp GetRemainingShieldPercent(const std::vector<BSMBuffShield*>& shields,
                             const std::vector<BSMBuffShield*>& further_shields) {
  int32_t initial = 0, remaining = 0;
  for (const auto* list : {&shields, &further_shields}) {
    for (const BSMBuffShield* shield : *list) {
      initial += shield->m_initial_shield_value;
      remaining += shield->m_remaining_shield_value;
    }
  }
  // Also keeps the division from a divisor of 0.
  return initial < 1 ? fp::_0 : fp(remaining) / fp(initial);
}

fp RemainingShieldPercent(const BSMBuffImpact& impact, EnumShieldType type) {
  const std::vector<BSMBuffShield*>* shields = impact.GetShieldListByType(type);
  return shields ? GetRemainingShieldPercent(*shields) : fp::_0;
}
