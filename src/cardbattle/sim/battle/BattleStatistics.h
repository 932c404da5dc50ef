#pragma once

#include "cardbattle/sim/BattleTypes.h"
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

// Who dealt, took and healed how much. Summoned units are not counted.
class BattleStatistics {
 public:
  using Side = Engine::Dictionary<int32_t, RPGBattleStatus>;  // by card id

  void StatusAddDamage(const LogicCharacter* attacker, const LogicCharacter* target, int32_t damage);
  void AddCure(const LogicCharacter* attacker, int32_t cure);
  void AddNoDamage(const CharacterList& characters);  // adds an entry for each who has none
  void ForgetStatus(const LogicCharacter* character);
  int32_t GetSustainDamage(const RPGBattleCard* target) const;
  const Side& Left() const { return m_left_battle_info; }
  const Side& Right() const { return m_right_battle_info; }

 private:
  RPGBattleStatus* StatusOf(const LogicCharacter* character);

  Side m_left_battle_info, m_right_battle_info;
};
