#pragma once

#include "cardbattle/sim/BattleTypes.h"

// Base of the parts of a battle: each has its own fields and operations, and a reference to the battle for the rest.
class BattlePart {
 protected:
  explicit BattlePart(LogicBattleManager& battle) : m_battle(battle) {}
  ~BattlePart() = default;

  LogicBattleManager& m_battle;
};
