#pragma once

#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// Something that stands on the field like a unit but never acts. Its card says so: EnumCharacterType::SpecialObject.
class LogicCharacterObject : public LogicCharacter {
 public:
  using LogicCharacter::LogicCharacter;
};

// A bomb. It goes off at the first hit, however small, or when the buff that has laid it hits it after its time.
class LogicBossBomb : public LogicCharacterObject {
 public:
  using LogicCharacterObject::LogicCharacterObject;

  void SetBombValue(int32_t damage_value, fp dis_x);
  void SetDestroyEffect(EffectInfo effect) { destroy_effect = std::move(effect); }

  void AddHP(int32_t hp, LogicCharacter* attacker, bool force) override;
  int32_t DecreaseHP(int32_t hp, LogicCharacter* attacker, EnumRPGBattleHudType hudType) override;
  void Die(LogicCharacter* killer) override;

 private:
  int32_t damage_value = 0;  // to each enemy
  fp dis_x;                  // how far it reaches
  EffectInfo destroy_effect;
  bool m_hasGoneOff = false;
};
