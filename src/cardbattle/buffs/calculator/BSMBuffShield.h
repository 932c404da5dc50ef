#pragma once

#include "cardbattle/buffs/core/Buff.h"

// A buff that takes damage in place of the units that it covers, until it is used up. It stands in the shield lists of
// all of them (BSMBuffImpact) and on the buff list of its holder. A used-up shield stays until the next tick and breaks
// again at each further blow of that frame.
class BSMBuffShield : public Buff {
 public:
  explicit BSMBuffShield(EnumShieldType type, bool bomb = false) : ShieldType(type), Bomb(bomb) {}

  bool IsShield() const override { return true; }
  void OnAdded(const BuffEvent& event) override;
  void OnRemoved(const BuffEvent& event) override;

  int32_t AbsorbDamage(int32_t damage);  // returns the damage that gets through
  virtual void OnShieldBroken() {}
  virtual int32_t GetInitShieldValue() const { return effect_value; }
  virtual CharacterList GetAffectCharacterList() const;

  EnumShieldType ShieldType;
  bool Bomb;  // when it breaks it goes off and starts anew
  bool is_show_progress_bar = true;
  int32_t m_initial_shield_value = 0;
  int32_t m_remaining_shield_value = 0;
  int32_t absorb_damage_percent = 10000;  // of each blow, per ten thousand
  CharacterList m_affect_character_list;  // stays as it was at the add

 private:
  void Explode();
  std::vector<BSMBuffShield*>& ShieldsOf(LogicCharacter* unit) const;
  bool HasRow(int32_t row) const;  // of the source skill's factors
  void ShowShieldBar() const;
  void ShowShieldDecreasedHud(int32_t amount) const;
};
