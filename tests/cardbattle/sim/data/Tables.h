/*
 * Answers the battle's table lookups from dictionaries that a test fills by hand. The getters hand
 * out pointers into this object, so it has to outlive the battle that reads from it. AddSkill
 * returns the stored row by reference, for the test to go on changing it.
 */
#pragma once

#include "cardbattle/sim/BattleTables.h"
#include "engine/values/Dictionary.h"
#include "support/ScopedPort.h"

// Game tables that a test fills as it needs them. Make them before the battle.
class TestTables : public BattleTables {
 public:
  const GameMaxHero* GetMaxHeroByID(int32_t id) const override { return heroes.Find(id); }
  const BattleTitan* GetTitanByID(int32_t id) const override { return titans.Find(id); }
  const CardSkillCobra* GetCardSkillCobraByID(int32_t id) const override { return skills.Find(id); }
  const SkillEffectCobra* GetSkillEffectCobraByID(int32_t id) const override { return effects.Find(id); }
  const std::vector<int32_t>* GetBasicCobra() const override { return &basic; }
  const BattleConstCobra* GetBattleConstCobra() const override { return &constants; }

  // A skill that does nothing yet.
  CardSkillCobra& AddSkill(int32_t id, int32_t combo = 0) {
    CardSkillCobra& skill = skills[id];
    skill.combo = combo;
    skill.a.resize(12);
    return skill;
  }

  Engine::Dictionary<int32_t, GameMaxHero> heroes;
  Engine::Dictionary<int32_t, BattleTitan> titans;
  Engine::Dictionary<int32_t, CardSkillCobra> skills;
  Engine::Dictionary<int32_t, SkillEffectCobra> effects;
  std::vector<int32_t> basic = std::vector<int32_t>(193);
  BattleConstCobra constants;
  // Declared last, so that the port gets an object whose tables exist already, and is gone before
  // they are destroyed.
  ScopedPort<BattleTables> plug{this};
};
