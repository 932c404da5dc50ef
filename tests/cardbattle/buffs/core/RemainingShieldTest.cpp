/*
 * Tests what share of a type of shield is left, including types without any shield.
 */
#include "cardbattle/buffs/core/RemainingShield.h"

#include <gtest/gtest.h>

#include "cardbattle/buffs/calculator/BSMBuffShield.h"

TEST(RemainingShield, AllShieldsOfATypeCountTogether) {
  using enum EnumShieldType;
  BSMBuffImpact impact;
  EXPECT_EQ(RemainingShieldPercent(impact, Physical), fp::_0);
  BSMBuffShield small(Physical), large(Physical), empty(Universal);
  small.m_initial_shield_value = 100, small.m_remaining_shield_value = 50;
  large.m_initial_shield_value = large.m_remaining_shield_value = 300;
  // The sums are compared, 50 + 300 of 100 + 300, which is 0.875; the mean of the two shares would
  // be 0.75.
  impact.m_physical_shield_list = {&small, &large};
  impact.m_universal_shield_list = {&empty};
  EXPECT_EQ(RemainingShieldPercent(impact, Physical), fp(350) / fp(400));
  // This shield began with 0, so a plain division would be by 0.
  EXPECT_EQ(RemainingShieldPercent(impact, Universal), fp::_0);
  EXPECT_EQ(RemainingShieldPercent(impact, None), fp::_0);
  EXPECT_EQ(GetRemainingShieldPercent(impact.m_universal_shield_list, impact.m_physical_shield_list),
            fp(350) / fp(400));
}
