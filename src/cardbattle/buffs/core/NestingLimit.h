#pragma once

#include "cardbattle/sim/BattleTypes.h"

// Damage can cause buffs, and these damage, without an end. Whoever deals one of them holds this meanwhile; too deep down
// it reads false, and he must leave it.
//
//   const NestingLimit nesting(*manager);
//   if (!nesting) return;
class NestingLimit {
 public:
  explicit NestingLimit(LogicBattleManager& battle);
  ~NestingLimit();
  NestingLimit(const NestingLimit&) = delete;
  NestingLimit& operator=(const NestingLimit&) = delete;

  explicit operator bool() const { return m_is_allowed; }

 private:
  static constexpr int32_t kMostCalls = 100;

  LogicBattleManager& m_battle;
  const bool m_is_allowed;
};
