#pragma once

#include "cardbattle/sim/data/RPGBattleCard.h"

// The skills that factor tables name by number. From 1 on they are those of the skill list; what the other numbers mean
// is up to the kind of buff, so it says which of them it knows. Other numbers, and skills that a unit lacks, give none.
//
// This is the list of the unit's first form, whichever it has now. For the present form ask GetSkillByTypeAndIndex.
namespace SkillNumber {

constexpr unsigned kNormalAttack = 1;  // 0
constexpr unsigned kEquipSkill = 2;    // 5
constexpr unsigned kEquipOrFifth = 4;  // 5, and for a unit without one the fifth skill of its list

}  // namespace SkillNumber

// `source` is what -1 means, where it means something.
RPGBattleSkill* FindSkill(const RPGBattleCard& card, int32_t number, unsigned known = 0,
                          RPGBattleSkill* source = nullptr);

// What a skill of one form changes: the skills of that same form.
const std::vector<RPGBattleSkill*>& SkillListOfForm(const RPGBattleCard& card, const RPGBattleSkill& skill);
RPGBattleSkill* NormalAttackOfForm(const RPGBattleCard& card, const RPGBattleSkill& skill);
