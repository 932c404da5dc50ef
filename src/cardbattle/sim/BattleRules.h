#pragma once

#include "cardbattle/sim/BSMBuffBase.h"
#include "cardbattle/sim/BattleCalculator.h"
#include "cardbattle/sim/core/FrameScheduler.h"
#include "engine/values/PluggedIn.h"

// Kinds of buffs that the simulation asks for by number.
constexpr int32_t kChangeTwinBuff = 61;
constexpr int32_t kBlowUpBuff = 63;

// Raises the speed of the whole battle with its length. This one never does.
class BattleSpeedUp : public LogicFrameUpdateObject {
 public:
  using LogicFrameUpdateObject::LogicFrameUpdateObject;

  virtual void StartSpeedUp() {}
  virtual void StopSpeedUp() {}
  virtual int32_t CurrentSpeedUp() const { return 10000; }
  virtual bool Started() const { return false; }

  std::function<void(int32_t)> ChangeCallback;  // told each new factor, per ten thousand
};

// What the simulation needs from the rules of buffs; cardbattle/buffs/ implements it. With this default a battle has no
// buffs and passive skills do nothing.
class BattleRules : public Engine::PluggedIn<BattleRules> {
 public:
  virtual ~BattleRules() = default;

  // None: the battle takes a DuelCalculator.
  virtual std::unique_ptr<BattleCalculator> MakeCalculator(LogicBattleManager*) { return nullptr; }
  virtual std::shared_ptr<BattleSpeedUp> MakeSpeedUp(LogicBattleManager* manager) {
    return std::make_shared<BattleSpeedUp>(manager);
  }

  // Removing
  virtual void RemoveBuff(BSMBuffBase*, LogicCharacter* /*target*/, bool /*is_challenge_again*/) {}
  virtual void RemoveBuffByType(LogicCharacter*, int32_t /*effect_id*/) {}
  virtual void ClearAllBuff(LogicCharacter*, bool /*clear_eff_from_passive_skill*/, bool /*clear_artifact_buff*/,
                            bool /*is_challenge_again*/) {}
  virtual void ClearAllBuffEffect(LogicCharacter*) {}  // the visual effects only
  virtual void ClearBuffWhenGiverDie(LogicCharacter* /*giver*/) {}
  virtual void ClearBuffWhenSkillStop(LogicCharacter* /*giver*/, RPGBattleSkill*) {}

  // Passive effects of skills
  virtual void TriggerPassiveSkillEffect(LogicCharacter*, BSMEffectTriggerCondition, BSMEffectDurationType,
                                         bool /*force_trigger_twin_effect*/) {}
  // False when the skill has no such effects.
  virtual bool TriggerSkillPassivePartEffect(LogicCharacter*, RPGBattleSkill*, BSMEffectTriggerCondition) {
    return false;
  }
  // Whether what acts before a cast of the skill would end the control that the unit is under.
  virtual bool FreesBeforeCast(const LogicCharacter*, const RPGBattleSkill*) { return false; }
  virtual std::vector<BSMEffect*> GetAllPassiveSkillEffectListByFilterCondition(
      const std::vector<RPGBattleSkill*>& /*skill_list*/, BSMEffectTriggerCondition, BSMEffectDurationType) {
    return {};
  }
  virtual void TriggerEffectList(const std::vector<BSMEffect*>&, LogicCharacter* /*giver*/) {}
  virtual bool CardCanCastSkill(LogicCharacter*, RPGBattleSkill*) { return true; }
  virtual bool IsSkillSegmentContainsBuff(const BSMSkillSegment*, int32_t /*effect_id*/) { return false; }

  // Events
  virtual void HandleBuffOnAutoBattleChange(bool /*auto_battle*/, LogicBattleManager*) {}
  virtual void TriggerBuffOnHPChange(LogicCharacter*, int32_t /*change*/) {}
  virtual void TriggerBuffOnWaveEnd(LogicCharacter*) {}
  virtual void HandleAttackerBuffOnKillEnemy(LogicCharacter* /*attacker*/, RPGBattleSkill*) {}
  virtual void HandleBuffOnDead(LogicCharacter*) {}
  virtual void HandleBuffOnRevive(LogicCharacter*) {}
  virtual void HandleBuffOnCharacterAttackBegin(LogicCharacter*) {}
  virtual void HandleBuffOnTeammateCastSkill(LogicCharacter* /*attacker*/, RPGBattleSkill*) {}
  virtual void HandleBuffOnCastSkill(LogicCharacter* /*attacker*/, RPGBattleSkill*) {}
  virtual void HandleBuffOnCastSkillAfter(LogicCharacter* /*attacker*/, RPGBattleSkill*) {}
  virtual void TriggerFriendDead(LogicCharacter* /*dead*/) {}
  virtual void TriggerSelfDead(LogicCharacter* /*dead*/) {}
  virtual void TriggerEnemyDead(LogicCharacter* /*dead*/) {}
  virtual void TriggerCharacterDead(LogicCharacter* /*dead*/) {}
};
