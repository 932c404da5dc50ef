/*
 * Connects the battle simulation to the buff code: battles call the BattleRules interface, and
 * each method here passes its arguments on to the function of the same name in BSMBuffUtil. The
 * two Make methods are the exception and build the helpers for one battle. The class adds no
 * fields, so what a call works on comes in through its arguments. The BSMBuffUtil prefix is needed
 * in each body, since the bare name would find the method itself and call it without end.
 */
#pragma once

#include "cardbattle/buffs/calculator/RPGBattleCalculator.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/RPGBattleSpeedUp.h"

// The rules of buffs as battles call them; BSMBuffUtil has the answers. The program plugs one in before the first
// battle.
class BuffRules : public BattleRules {
 public:
  // Each call builds a new calculator for the given manager, and the caller becomes its only
  // owner.
  std::unique_ptr<BattleCalculator> MakeCalculator(LogicBattleManager* manager) override {
    return std::make_unique<RPGBattleCalculator>(manager);
  }
  // Unlike the calculator, this one is returned as shared, so several holders can keep it alive.
  std::shared_ptr<BattleSpeedUp> MakeSpeedUp(LogicBattleManager* manager) override {
    return std::make_shared<RPGBattleSpeedUp>(manager);
  }

  // Removing
  void RemoveBuff(BSMBuffBase* buff, LogicCharacter* target, bool is_challenge_again) override {
    // The challenge flag changes nothing in the removal itself; it is only handed to the buff's
    // OnRemoved.
    BSMBuffUtil::RemoveBuff(buff, target, is_challenge_again);
  }
  // Takes off every buff of this id, whoever gave it and whether or not it can be dispelled.
  void RemoveBuffByType(LogicCharacter* unit, int32_t effect_id) override {
    BSMBuffUtil::RemoveBuffByType(unit, effect_id);
  }
  void ClearAllBuff(LogicCharacter* unit, bool clear_eff_from_passive_skill, bool clear_artifact_buff,
                    bool is_challenge_again) override {
    BSMBuffUtil::ClearAllBuff(unit, clear_eff_from_passive_skill, clear_artifact_buff, is_challenge_again);
  }
  // The buffs stay on the unit's list; only their effects end, in the rules and in the view.
  void ClearAllBuffEffect(LogicCharacter* unit) override { BSMBuffUtil::ClearAllBuffEffect(unit); }
  void ClearBuffWhenGiverDie(LogicCharacter* giver) override { BSMBuffUtil::ClearBuffWhenGiverDie(giver); }
  // Reaches the units of the whole battle, not just the giver, and matches the skill by skill_id.
  void ClearBuffWhenSkillStop(LogicCharacter* giver, RPGBattleSkill* skill) override {
    BSMBuffUtil::ClearBuffWhenSkillStop(giver, skill);
  }

  // Passive effects of skills
  void TriggerPassiveSkillEffect(LogicCharacter* unit, BSMEffectTriggerCondition trigger,
                                 BSMEffectDurationType duration_type, bool force_trigger_twin_effect) override {
    BSMBuffUtil::TriggerPassiveSkillEffect(unit, trigger, duration_type, force_trigger_twin_effect);
  }
  bool TriggerSkillPassivePartEffect(LogicCharacter* unit, RPGBattleSkill* skill,
                                     BSMEffectTriggerCondition trigger) override {
    return BSMBuffUtil::TriggerSkillPassivePartEffect(unit, skill, trigger);
  }
  bool FreesBeforeCast(const LogicCharacter* unit, const RPGBattleSkill* skill) override {
    return BSMBuffUtil::FreesBeforeCast(unit, skill);
  }
  // The list holds plain pointers, so dropping it frees no effect. It has the type that
  // TriggerEffectList takes.
  std::vector<BSMEffect*> GetAllPassiveSkillEffectListByFilterCondition(const std::vector<RPGBattleSkill*>& skills,
                                                                        BSMEffectTriggerCondition trigger,
                                                                        BSMEffectDurationType duration_type) override {
    return BSMBuffUtil::GetAllPassiveSkillEffectListByFilterCondition(skills, trigger, duration_type);
  }
  void TriggerEffectList(const std::vector<BSMEffect*>& effects, LogicCharacter* giver) override {
    BSMBuffUtil::TriggerEffectList(effects, giver);
  }
  bool CardCanCastSkill(LogicCharacter* unit, RPGBattleSkill* skill) override {
    return BSMBuffUtil::CardCanCastSkill(unit, skill);
  }
  // Asks about the effects listed in the segment, not about buffs that a unit already has.
  bool IsSkillSegmentContainsBuff(const BSMSkillSegment* segment, int32_t effect_id) override {
    return BSMBuffUtil::IsSkillSegmentContainsBuff(segment, effect_id);
  }

  // Events
  void HandleBuffOnAutoBattleChange(bool auto_battle, LogicBattleManager* manager) override {
    BSMBuffUtil::HandleBuffOnAutoBattleChange(auto_battle, manager);
  }
  // The unit is the one whose HP changed, but the buffs of the other units are told as well.
  void TriggerBuffOnHPChange(LogicCharacter* unit, int32_t change) override {
    BSMBuffUtil::TriggerBuffOnHPChange(unit, change);
  }
  void TriggerBuffOnWaveEnd(LogicCharacter* unit) override { BSMBuffUtil::TriggerBuffOnWaveEnd(unit); }
  // Only the attacker's own buffs hear of the kill.
  void HandleAttackerBuffOnKillEnemy(LogicCharacter* attacker, RPGBattleSkill* skill) override {
    BSMBuffUtil::HandleAttackerBuffOnKillEnemy(attacker, skill);
  }
  void HandleBuffOnDead(LogicCharacter* dead) override { BSMBuffUtil::HandleBuffOnDead(dead); }
  void HandleBuffOnRevive(LogicCharacter* revived) override { BSMBuffUtil::HandleBuffOnRevive(revived); }
  void HandleBuffOnCharacterAttackBegin(LogicCharacter* unit) override {
    BSMBuffUtil::HandleBuffOnCharacterAttackBegin(unit);
  }
  // The attacker is the one who casts; the buffs told are those of its camp.
  void HandleBuffOnTeammateCastSkill(LogicCharacter* attacker, RPGBattleSkill* skill) override {
    BSMBuffUtil::HandleBuffOnTeammateCastSkill(attacker, skill);
  }
  void HandleBuffOnCastSkill(LogicCharacter* attacker, RPGBattleSkill* skill) override {
    BSMBuffUtil::HandleBuffOnCastSkill(attacker, skill);
  }
  void HandleBuffOnCastSkillAfter(LogicCharacter* attacker, RPGBattleSkill* skill) override {
    BSMBuffUtil::HandleBuffOnCastSkillAfter(attacker, skill);
  }
  // This and the three below are separate from HandleBuffOnDead. No method here calls another, so
  // the battle decides which of them a death sets off and in what order.
  void TriggerFriendDead(LogicCharacter* dead) override { BSMBuffUtil::TriggerFriendDead(dead); }
  void TriggerSelfDead(LogicCharacter* dead) override { BSMBuffUtil::TriggerSelfDead(dead); }
  void TriggerEnemyDead(LogicCharacter* dead) override { BSMBuffUtil::TriggerEnemyDead(dead); }
  void TriggerCharacterDead(LogicCharacter* dead) override { BSMBuffUtil::TriggerCharacterDead(dead); }
};
