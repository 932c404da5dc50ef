#pragma once

#include "cardbattle/sim/BSMBuffImpact.h"

// How much is left of a unit's shields, as a share of what they began with. Without shields 0.
fp GetRemainingShieldPercent(const std::vector<BSMBuffShield*>& shields,
                             const std::vector<BSMBuffShield*>& further_shields = {});
fp RemainingShieldPercent(const BSMBuffImpact& impact, EnumShieldType type);
