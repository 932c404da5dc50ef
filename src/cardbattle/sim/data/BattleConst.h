#pragma once

#include <optional>
#include <utility>

#include "cardbattle/sim/core/FixedPoint.h"

// The tuning numbers of the battle, read from the game tables at every call: a battle that runs when the tables change
// goes on with the new ones.
class RPGBattleConst {
 public:
  static int32_t EnergyUpperLimit();
  static fp CriticalDamage();
  static int32_t ReduceDamageFactor();
  static int32_t CountdownTime();  // whole seconds
  static fp DecreaseHPCauseDizzy();
  static fp DecreaseHPCauseDizzyDuration();
  static int32_t BasicSpeedUpFactor();  // per ten thousand
  static fp BeforeLargeDamagePercent();
  static int32_t HalfEnergyCardId();
  static int32_t BasicAttributeRestraintFactor();
  static int32_t InterruptCdFrame();  // the first answer stays for the life of the program
  static int32_t NumericalBattleVersion();
  static fp DefenseDecreaseFactor();
  static int32_t CriticalDamageBase();
  static fp DodgeFactor();
  static fp MinDodgeRate();
  static std::vector<int32_t> GetFrontLinePosAttackRange();
  static std::vector<int32_t> GetBackLinePosAttackRange();
  static int32_t GetSlowDownSpeedLowerLimit();
  static fp GetExtraAttackRangeX();
  static fp GetExtraAttackRangeY();
  static std::vector<int32_t> GetLevelSurpress();
  static int32_t InterruptStopTime();  // frames
  static fp GetBattleForceSuppressAttackRatio();
  static fp GetBattleForceSuppressDefenseRatio();
  static fp GetBattleForceSuppressHpRatio();
  // The two numbers of the bracket that a force falls into.
  static std::optional<std::pair<fp, fp>> GetBattleForceRatio(fp force);
  // The recovery time after a skill, in seconds.
  static fp HardStraightTime(bool after_normal_attack);
};
