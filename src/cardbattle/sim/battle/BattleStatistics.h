#pragma once

#include <span>

#include "cardbattle/sim/battle/BattlePart.h"
#include "cardbattle/sim/core/FixedPoint.h"
#include "cardbattle/sim/data/BattleInput.h"
#include "engine/values/Dictionary.h"

struct RPGBattleStatus {
  int32_t type_id = 0;
  int32_t harm = 0;
  int32_t sustain = 0;
  int32_t cure = 0;
  int32_t lv = 0;
  int32_t force = 0;
  int32_t pos = 0;
  int32_t star = 0;
};

// Who dealt, took and healed how much, and how strong the sides were to begin with. Summoned units are not counted.
class BattleStatistics : public BattlePart {
 public:
  using BattlePart::BattlePart;

  void StatusAddDamage(LogicCharacter* attacker, LogicCharacter* target, int32_t damage);
  void AddCure(LogicCharacter* attacker, int32_t cure);
  void ForgetStatus(const LogicCharacter* character);
  int32_t GetSustainDamage(const RPGBattleCard* target) const;
  void AddNoDamage();  // adds an entry for each unit that has none
  fp GetEnergyRecoveryAddition() const;

  static fp GetBattleForce(const RPGBattleDataStruct& card);
  // The left and the right side's ratio; empty when the player is not the weaker one.
  static std::vector<fp> CalBattleForceSuppressRatio(std::span<const RPGBattleDataStruct> players,
                                                     std::span<const RPGBattleInputWaveMonster> enemies);
  void SetIsPVE();

  std::vector<fp> m_battle_force_suppress_ratio_list;
  Engine::Dictionary<int32_t, RPGBattleStatus> m_left_battle_info, m_right_battle_info;  // by card id
  bool m_is_pve = false;
  int32_t _mEnergyRecoveryAddition = 0;

 private:
  RPGBattleStatus* StatusOf(const LogicCharacter* character);
};
