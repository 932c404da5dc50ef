/*
 * Casts one chosen skill for the left side, unit after unit, and stops at the first one that is
 * refused. CastTestSkill makes all its checks before it stops the skill that is running, so a
 * refusal leaves that skill going.
 */
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// A developer lets units cast a skill at once.

void LogicBattleManager::action_trigger_test_code(int32_t skill_index) {
  for (LogicCharacter* character : CharacterList(m_cur_left_wave_character)) {
    // Where a unit has summoned heroes, the last of them casts in its place.
    LogicCharacter* caster = character->summon_hero.empty() ? character : character->summon_hero.back();
    if (!CastTestSkill(caster, skill_index)) return;
  }
}

bool LogicBattleManager::CastTestSkill(LogicCharacter* character, int32_t skill_index) {
  const RPGBattleCard& card = *character->m_card;
  // -1 means the normal attack. With three skills, -1 to 2 pass, and 3 is refused before it can
  // index the list.
  if (skill_index < -1 || skill_index >= static_cast<int32_t>(card.m_skill_list.size())) return false;
  const RPGBattleSkill* chosen = skill_index == -1 ? card.m_normal_attack : card.m_skill_list[skill_index];
  const bool is_normal_attack = chosen->skill_type == EnumRPGBattleSkillType::NormalAttack;
  RPGBattleSkill* skill = character->GetSkillByTypeAndIndex(is_normal_attack, skill_index);
  if (!skill) return false;
  // There is nothing to cast, but it counts as done, so the loop goes on to the next unit.
  if (skill->skill_type == EnumRPGBattleSkillType::PurePassive) return true;
  if (character->IsPlayingSkill() && character->IsCannotStopSkill(character->m_displayer->m_skill)) return false;
  if (!character->CheckSkillMustWalkToNormalAttackRange(skill)) return false;
  if (!Rules().CardCanCastSkill(character, skill)) return false;

  character->StopCastCurrentSkill(EnumStopSkillType::ByForce);
  Rules().TriggerSkillPassivePartEffect(character, skill, BSMEffectTriggerCondition::BeforeSkillUsed);
  if (!skill->IsActiveSkill()) {
    character->CastPassiveSkill(skill, skill);
    return true;
  }
  character->StopCurMove();
  character->SwitchState(EnumCharacterState::Attack);
  View().Play(character, UnitCue::Idle);
  character->CastActiveSkill();
  return true;
}
