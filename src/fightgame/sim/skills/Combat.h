#pragma once

#include <cstdint>

namespace MavoGame {

class CCreature;
class CImpact;

// The damage formula. Every step truncates, and their order is part of the result: attack 100 against defence 50
// gives 59, not 60.
class Combat {
 public:
  // Hands the damage to the impact's logic. False for an impact that deals none, or without attacker or skill data.
  static bool GetResultImpact(const CCreature* attacker, const CCreature& defencer, CImpact& impact, int32_t skillId,
                              bool criticalFlag);
  static bool isCriticalHit(const CCreature* me, const CCreature* obj, int32_t rand);
};

}  // namespace MavoGame
