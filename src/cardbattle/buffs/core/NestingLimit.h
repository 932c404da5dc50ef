#pragma once

#include "cardbattle/sim/BattleTypes.h"

// Limits recursion: damage can cause buffs, and buffs damage, without end. Code that applies either holds this
// meanwhile; beyond the limit it tests false, and the caller must skip the action. When each causes several others,
// their number grows exponentially long before that, so a frame has a limit, too, and with it the battle ends.
//
//   const NestingLimit nesting(*manager, skill);
//   if (!nesting) return;
class NestingLimit {
 public:
  NestingLimit(LogicBattleManager& battle, const RPGBattleSkill* skill);  // from which the action comes, or null
  ~NestingLimit();
  NestingLimit(const NestingLimit&) = delete;
  NestingLimit& operator=(const NestingLimit&) = delete;

  explicit operator bool() const { return m_isAllowed; }

 private:
  static constexpr int32_t kMostCalls = 100;           // at a time
  static constexpr int32_t kMostCallsInFrame = 10000;  // real battles have a few dozen

  LogicBattleManager& m_battle;
  const bool m_isAllowed;
};
