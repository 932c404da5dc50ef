/*
 * Tries the special numbers first, then takes the number as a position in the skill list, counted
 * from 1.
 */
#include "cardbattle/buffs/core/SkillLookup.h"

RPGBattleSkill* FindSkill(const RPGBattleCard& card, int32_t number, unsigned known, RPGBattleSkill* source) {
  constexpr int32_t kSource = -1, kNormal = 0, kEquip = 5;
  if (number == kSource) return source;
  if (number == kNormal) return known & SkillNumber::kNormalAttack ? card.m_normal_attack : nullptr;
  // With kEquipSkill the answer is final, even if it is null. With kEquipOrFifth a unit without
  // equipment falls through to the list, and with neither flag 5 is an ordinary position.
  if (number == kEquip) {
    if (known & SkillNumber::kEquipSkill) return card.mEquipSkill;
    if (known & SkillNumber::kEquipOrFifth && card.mEquipSkill) return card.mEquipSkill;
  }
  const bool is_in_list = number > 0 && number <= static_cast<int32_t>(card.m_skill_list.size());
  return is_in_list ? card.m_skill_list[number - 1] : nullptr;
}

const std::vector<RPGBattleSkill*>& SkillListOfForm(const RPGBattleCard& card, const RPGBattleSkill& skill) {
  return skill.is_twin_skill ? card.m_twin_skill_list : card.m_skill_list;
}

RPGBattleSkill* NormalAttackOfForm(const RPGBattleCard& card, const RPGBattleSkill& skill) {
  return skill.is_twin_skill ? card.m_twin_normal_attack : card.m_normal_attack;
}
