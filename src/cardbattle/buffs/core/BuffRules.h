#pragma once

#include "cardbattle/sim/BattleRules.h"

// The rules of buffs as battles call them: each question goes on to BSMBuffUtil. The program plugs one in before the first
// battle.
class BuffRules : public BattleRules {
 public:
  std::shared_ptr<BattleSpeedUp> MakeSpeedUp(LogicBattleManager* manager) override;

  void RemoveBuff(BSMBuffBase* buff, LogicCharacter* target, bool is_challenge_again) override;
  void RemoveBuffByType(LogicCharacter* unit, int32_t effect_id) override;
  void ClearAllBuff(LogicCharacter* unit, bool clear_eff_from_passive_skill, bool clear_artifact_buff,
                    bool is_challenge_again) override;
  void ClearAllBuffEffect(LogicCharacter* unit) override;
  void ClearBuffWhenGiverDie(LogicCharacter* giver) override;
  void ClearBuffWhenSkillStop(LogicCharacter* giver, RPGBattleSkill* skill) override;

  void TriggerPassiveSkillEffect(LogicCharacter* unit, BSMEffectTriggerCondition trigger,
                                 BSMEffectDurationType duration_type, bool force_trigger_twin_effect) override;
  void TriggerSkillPassivePartEffect(LogicCharacter* unit, RPGBattleSkill* skill,
                                     BSMEffectTriggerCondition trigger) override;
  std::vector<BSMEffect*> GetAllPassiveSkillEffectListByFilterCondition(const std::vector<RPGBattleSkill*>& skills,
                                                                        BSMEffectTriggerCondition trigger,
                                                                        BSMEffectDurationType duration_type) override;
  void TriggerEffectList(const std::vector<BSMEffect*>& effects, LogicCharacter* giver) override;
  bool CardCanCastSkill(LogicCharacter* unit, RPGBattleSkill* skill) override;
  bool IsSkillSegmentContainsBuff(const BSMSkillSegment* segment, int32_t effect_id) override;

  void HandleBuffOnAutoBattleChange(bool auto_battle, LogicBattleManager* manager) override;
  void TriggerBuffOnHPChange(LogicCharacter* unit, int32_t change) override;
  void TriggerBuffOnWaveEnd(LogicCharacter* unit) override;
  void HandleAttackerBuffOnKillEnemy(LogicCharacter* attacker, RPGBattleSkill* skill) override;
  void HandleBuffOnDead(LogicCharacter* dead) override;
  void HandleBuffOnRevive(LogicCharacter* revived) override;
  void HandleBuffOnCharacterAttackBegin(LogicCharacter* unit) override;
  void HandleBuffOnTeammateCastSkill(LogicCharacter* attacker, RPGBattleSkill* skill) override;
  void HandleBuffOnCastSkill(LogicCharacter* attacker, RPGBattleSkill* skill) override;
  void HandleBuffOnCastSkillAfter(LogicCharacter* attacker, RPGBattleSkill* skill) override;
  void TriggerFriendDead(LogicCharacter* dead) override;
  void TriggerSelfDead(LogicCharacter* dead) override;
  void TriggerEnemyDead(LogicCharacter* dead) override;
  void TriggerCharacterDead(LogicCharacter* dead) override;
};
