#pragma once

#include "data/tables/BattleRecords.h"
#include "engine/values/PluggedIn.h"

// A titan's row, as far as battles read it.
struct BattleTitan {
  int32_t element = 0;                           // EnumTitanElementType
  int32_t attack_mode = 0;                       // EnumBSMDamageCalculateMode of the normal attack
  int32_t twin_id = -1;                          // the type of the twin titan
  int32_t melee = 0;                             // the skill that is the normal attack
  std::vector<int32_t> cooldown_init, cooldown;  // seconds × 10000, by skill index
  std::vector<std::vector<int32_t>> skills;
  std::vector<int32_t> player_initial_sequence, enemy_initial_sequence;  // seconds × 10000, by attack order
};

// The game tables that battles read. No battle keeps a copy: one that runs when a table changes goes on with the new
// rows, which is why nobody keeps these pointers over a frame either. Missing rows are null.
class BattleTables : public Engine::PluggedIn<BattleTables> {
 public:
  virtual ~BattleTables() = default;

  virtual const GameMaxHero* GetMaxHeroByID(int32_t /*id*/) const { return nullptr; }
  virtual const BattleTitan* GetTitanByID(int32_t /*id*/) const { return nullptr; }
  virtual const CardSkillCobra* GetCardSkillCobraByID(int32_t /*id*/) const { return nullptr; }
  virtual const SkillEffectCobra* GetSkillEffectCobraByID(int32_t /*id*/) const { return nullptr; }
  virtual const std::vector<int32_t>* GetBasicCobra() const { return nullptr; }
  virtual const BattleConstCobra* GetBattleConstCobra() const { return nullptr; }
};
