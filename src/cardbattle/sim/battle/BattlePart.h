#pragma once

#include "cardbattle/sim/BattleTypes.h"

// One idea of a battle: its fields and operations, with the battle at hand for everything else.
class BattlePart {
 protected:
  explicit BattlePart(LogicBattleManager& battle) : m_battle(battle) {}
  ~BattlePart() = default;

  LogicBattleManager& m_battle;
};
