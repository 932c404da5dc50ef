/*
 * Picks effects out of skills by their trigger condition and gives them to targets through
 * AddEffectToTarget. The finders build new lists in the order of the skills and segments, and the
 * firing functions walk such a list from front to back. TriggerPassiveSkillEffect joins both for a
 * whole unit, and the functions for deaths call it for the units on either side of the dead one.
 * The checks before a cast use the same lists: one fires them, the other only looks into them.
 */
#include <algorithm>

#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffTypes.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// The effects of skills' passive segments. Each waits for one condition; the code that fulfils it calls here.

namespace BSMBuffUtil {

// -- Finding them

EffectList FilterEffectListByCondition(const EffectList& effects, BSMEffectTriggerCondition trigger) {
  EffectList fitting;
  for (BSMEffect* effect : effects) {
    if (effect->trigger_condition == trigger) fitting.push_back(effect);
  }
  return fitting;
}

EffectList GetSkillSegmentEffectListByTriggerCondition(const BSMSkillSegment* segment,
                                                       BSMEffectTriggerCondition trigger) {
  return FilterEffectListByCondition(segment->effect_list, trigger);
}

// Doesn't ask whether the skill is unlocked. The function for several skills does so before it
// calls this one; those that pass a single skill get the effects of a locked one, too.
EffectList GetPassiveSkillEffectListByTriggerCondition(const RPGBattleSkill* skill, BSMEffectTriggerCondition trigger) {
  EffectList fitting;
  for (const BSMSkillSegment* segment : skill->passive_skill) {
    for (BSMEffect* effect : segment->effect_list) {
      if (effect->trigger_condition == trigger) fitting.push_back(effect);
    }
  }
  return fitting;
}

EffectList GetAllPassiveSkillEffectListByFilterCondition(const std::vector<RPGBattleSkill*>& skills,
                                                         BSMEffectTriggerCondition trigger,
                                                         BSMEffectDurationType duration_type) {
  EffectList fitting;
  for (const RPGBattleSkill* skill : skills) {
    if (!skill->UnLock()) continue;
    const EffectList effects = GetPassiveSkillEffectListByTriggerCondition(skill, trigger);
    fitting.insert(fitting.end(), effects.begin(), effects.end());
  }
  // All means no filter. With another type only the effects of exactly that type stay, still in
  // their order.
  if (duration_type != BSMEffectDurationType::All) {
    std::erase_if(fitting, [=](const BSMEffect* effect) { return effect->duration_type != duration_type; });
  }
  return fitting;
}

// -- Firing them

void TriggerEffectList(EffectList effects, LogicCharacter* unit) {
  BattleCalculator& calculator = unit->mLogicBattleManager->mSkillPlayerMgr->Calculator();
  for (BSMEffect* effect : effects) {
    // An effect that comes from no skill seeks its targets in a rectangle.
    const ShapeType shape = effect->source_skill ? effect->source_skill->range_type : ShapeType::Rectangle;
    // Targets are sought anew for each effect, after the earlier ones have been given. So what an
    // earlier effect changes in the battle can already count for the next.
    const CharacterList targets =
        calculator.GetTargetCardList(unit, effect->target_type, shape, effect->range_x, effect->range_y);
    for (LogicCharacter* target : targets) AddEffectToTarget(unit, target, effect, false);
  }
}

// The caller has chosen the target, so the target type and range of the effects play no part here.
void TriggerEffectListToTarget(EffectList effects, LogicCharacter* giver, LogicCharacter* target, bool is_no_hit) {
  for (BSMEffect* effect : effects) AddEffectToTarget(giver, target, effect, is_no_hit);
}

void TriggerSkillUsed(LogicCharacter* giver, LogicCharacter* target, const EffectList& effects, bool is_no_hit) {
  TriggerEffectListToTarget(FilterEffectListByCondition(effects, BSMEffectTriggerCondition::SkillUsed), giver, target,
                            is_no_hit);
}

// Tells whether the skill has effects for this condition, not whether they reached somebody: it is
// true even when no target was found. A null skill is allowed and gives false, which
// TriggerEquipSkillEffect relies on for units without equipment.
bool TriggerSkillPassivePartEffect(LogicCharacter* unit, const RPGBattleSkill* skill,
                                   BSMEffectTriggerCondition trigger) {
  if (!skill) return false;
  const EffectList effects = GetPassiveSkillEffectListByTriggerCondition(skill, trigger);
  TriggerEffectList(effects, unit);
  return !effects.empty();
}

void TriggerEquipSkillEffect(LogicCharacter* unit, BSMEffectTriggerCondition trigger) {
  TriggerSkillPassivePartEffect(unit, unit->m_card->mEquipSkill, trigger);
}

// What one source brings about may change the unit's form before the next.
void TriggerPassiveSkillEffect(LogicCharacter* unit, BSMEffectTriggerCondition trigger,
                               BSMEffectDurationType duration_type, bool force_trigger_twin_effect) {
  const RPGBattleCard& card = *unit->m_card;
  // A reference, so that both conditions below read the form as it is by then. A unit that is a
  // twin at first and loses that form while its twin skills fire goes on to fire m_skill_list as
  // well. With force_trigger_twin_effect a unit in its first form fires both lists, the twin
  // skills first.
  const bool& is_twin = card.round_buff_impact.change_to_twin;
  const auto fire = [&](const std::vector<RPGBattleSkill*>& skills) {
    TriggerEffectList(GetAllPassiveSkillEffectListByFilterCondition(skills, trigger, duration_type), unit);
  };
  // The equipment comes first, and neither duration_type nor UnLock filters its effects, unlike
  // those of the lists that follow.
  TriggerEquipSkillEffect(unit, trigger);
  fire(card.m_tree_skill);
  if (card.HasTwin() && (force_trigger_twin_effect || is_twin)) fire(card.m_twin_skill_list);
  if (!is_twin) fire(card.m_skill_list);
}

// -- Deaths

namespace {

void TriggerAll(const CharacterList& units, BSMEffectTriggerCondition trigger) {
  for (LogicCharacter* unit : units) TriggerPassiveSkillEffect(unit, trigger);
}

}  // namespace

void TriggerFriendDead(LogicCharacter* dead) {
  TriggerAll(dead->mLogicBattleManager->GetSelfCampCharacterList(dead, true), BSMEffectTriggerCondition::FriendDie);
}

void TriggerSelfDead(LogicCharacter* dead) {
  TriggerPassiveSkillEffect(dead, BSMEffectTriggerCondition::SelfDie);
}

// The condition is named from the hearers' side: the units that are enemies of the dead one hear
// EnemyDie.
void TriggerEnemyDead(LogicCharacter* dead) {
  TriggerAll(dead->mLogicBattleManager->GetEnemyCampCharacterList(dead, false), BSMEffectTriggerCondition::EnemyDie);
}

void TriggerCharacterDead(LogicCharacter* dead) {
  LogicBattleManager& battle = *dead->mLogicBattleManager;
  // The dead unit's own side is served completely before the other side is even listed, so the
  // second list reflects what the first effects have done.
  TriggerAll(battle.GetSelfCampCharacterList(dead, false), BSMEffectTriggerCondition::CharacterDie);
  TriggerAll(battle.GetEnemyCampCharacterList(dead, false), BSMEffectTriggerCondition::CharacterDie);
}

// -- Casts

bool CardCanCastSkill(LogicCharacter* unit, RPGBattleSkill* skill) {
  const bool is_active = skill->IsActiveSkill();
  // An active skill that fails here is refused before its effects fire. For other skills no such
  // check comes first.
  if (is_active) {
    const bool is_over = unit->mLogicBattleManager->m_battle_end || unit->m_card->is_dead;
    if (is_over || !unit->CheckCanCastActiveSkill()) return false;
  }
  // Asking has consequences: the effects fire even if the answer turns out to be no. They must
  // come before the look at Controlled, because one of them may remove the control that would
  // forbid the cast.
  TriggerSkillPassivePartEffect(unit, skill, BSMEffectTriggerCondition::BeforeSkillUsed);
  if (unit->m_card->Controlled()) return false;
  return is_active || unit->CheckCanCastPassiveSkill(skill);
}

// Foretells, without firing anything, whether the effects that CardCanCastSkill fires before a
// cast would rid the caster of control. A forced move, an interruption or an imprisonment rules
// that out from the start.
bool FreesBeforeCast(const LogicCharacter* unit, const RPGBattleSkill* skill) {
  const RPGBattleCard& card = *unit->m_card;
  const BSMBuffImpact& impact = card.round_buff_impact;
  if (card.is_force_moving || impact.is_interrupt || impact.m_imprison) return false;
  const EffectList effects =
      GetPassiveSkillEffectListByTriggerCondition(skill, BSMEffectTriggerCondition::BeforeSkillUsed);
  return std::ranges::any_of(effects, [](const BSMEffect* effect) {
    // A removal that goes to other targets doesn't help the caster, so only these two target types
    // count.
    const bool reaches_caster =
        effect->target_type == EnumBSMTargetType::Oneself || effect->target_type == EnumBSMTargetType::OneselfCamp;
    return effect->effect_id == EnumBSMBuffType::RemoveControlled && reaches_caster && effect->CanTrigger();
  });
}

// -- Visual effects

EffectInfo GetBuffEffectInfoByBuff(const BSMBuffBase* buff, std::string_view suffix) {
  // The giver's own variant wins over the general one. For effect 38, a giver of type 12 and the
  // suffix "hit" this looks for "38-12-hit", then for "38-hit"; without a suffix the last hyphen
  // is left out, too.
  const std::string id = std::to_string(buff->effect_id);
  const std::string tail = suffix.empty() ? "" : "-" + std::string(suffix);
  const std::string type = std::to_string(buff->giver_card->m_card->type_id);
  if (EffectInfo own = RPGBattleSkillShowModel::GetBuffEffectInfoById(id + "-" + type + tail)) return own;
  return RPGBattleSkillShowModel::GetBuffEffectInfoById(id + tail);
}

}  // namespace BSMBuffUtil
