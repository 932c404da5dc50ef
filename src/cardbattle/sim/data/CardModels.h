#pragma once

#include "cardbattle/sim/BattleArena.h"
#include "cardbattle/sim/data/SkillRecords.h"

// Makes units' cards from the game tables. The battle's input then fills them (RPGBattleCard).
class RPGBattleCardModel {
 public:
  static RPGBattleCard* GetCardById(int32_t type_id, bool is_titan, LogicBattleManager* manager);
  // `melee` is -1 for a hero, whose attack is built, or the skill that is a titan's attack.
  static RPGBattleSkill* CreateNormalAttack(BattleArena& arena, int32_t type_id, int32_t melee,
                                            EnumBSMDamageCalculateMode calc_mode, int32_t cool_down,
                                            ShapeType range_shape, int32_t failure_probability);
  static RPGBattleSkill* CreateDieSkill(BattleArena& arena, int32_t type_id);
};

// Makes skills from the game tables.
class RPGBattleCardSkillModel {
 public:
  // A blank, locked skill for an unknown id.
  static RPGBattleSkill* GetSkillByIdAndLevel(BattleArena& arena, int32_t skill_id, int32_t skill_level);
};

// An entry in a hero's list of skills.
struct MergedSkill {
  int32_t skill_id = 0;
  int32_t combo_skill_index = 0;  // the position, from 1, that its partner had; 0: it has none
};
// Some skills don't stand alone: they merge into the one whose position their row names, which thereby gets a new id.
std::vector<MergedSkill> MergeCombos(const std::vector<int32_t>& skill_id_list);
// The skills that a unit gets for those of the input. A titan's never merge.
std::vector<MergedSkill> SkillsOfUnit(const std::vector<int32_t>& skill_id_list, bool is_titan);
// Puts them at the end of a card's list. The cooldowns are those of the unit's row, by position.
void AddSkills(RPGBattleCard& card, const std::vector<MergedSkill>& skills, const std::vector<int32_t>& first,
               const std::vector<int32_t>& general);

// What the game tables say of effects. The buffs ask here, too.
BSMEffectDurationType GetEffectDurationType(int32_t duration);
void SetEffectFixedProperty(BSMEffect& effect);
