#pragma once

#include <string_view>

#include "cardbattle/sim/BSMBuffBase.h"
#include "cardbattle/sim/data/SkillShow.h"

// The life of buffs: how effects become buffs on units, how these are told of events, and how they go. Everything that
// happens to a buff passes through here. A unit knows its battle, so nobody has to name it.
namespace BSMBuffUtil {

// -- Adding (BuffAdding.cpp)

// Rolls the effect's chance and works out its value. A debuff does not land where the blow has missed.
void AddEffectToTarget(LogicCharacter* giver, LogicCharacter* target, BSMEffect* effect, bool is_no_hit);
void AddBuffToTarget(LogicCharacter* giver, LogicCharacter* target, BSMEffect* effect, int32_t effect_value);

// A buff that no skill's effect describes. Only the first four are needed.
struct BuffOrder {
  int32_t type = 0;  // EnumBSMBuffType
  LogicCharacter* giver = nullptr;
  LogicCharacter* target = nullptr;
  int32_t duration = 0;  // frames; 0 until the next segment, -1 without end
  int32_t interval = 0;  // frames
  int32_t effect_value = 0;
  EnumBSMEffectFrom effect_from = EnumBSMEffectFrom::Other;
  int32_t effect_value_type = 0;
  RPGBattleSkill* source_skill = nullptr;
  bool show_icon = false;
};
void AddBuffToTargetNotBySkill(const BuffOrder& order);

bool IsBuffExceedMaxCount(const BSMEffect& effect, const LogicCharacter* giver, const LogicCharacter* target);
int32_t GetBuffCount(const LogicCharacter* unit, int32_t effect_id);
bool CanTwoBuffExistAtSameTime(const BSMBuffBase& old_buff, const BSMBuffBase& new_buff);
bool IsControlTypeBuff(int32_t effect_id);
bool BuffCanBeDispeled(const BSMBuffBase& buff);
bool IsSkillSegmentContainsBuff(const BSMSkillSegment* segment, int32_t effect_id);

// -- Removing (BuffRemoving.cpp)

// Does nothing for a buff that has gone or is just going.
void RemoveBuff(BSMBuffBase* buff, LogicCharacter* unit, bool is_challenge_again = false);
void RemoveBuffByType(LogicCharacter* unit, int32_t effect_id);
void ClearAllBuff(LogicCharacter* unit, bool clear_eff_from_passive_skill, bool clear_artifact_buff,
                  bool is_challenge_again);
void ClearAllShieldBuff(LogicCharacter* unit);
void ClearAllDeBuff(LogicCharacter* unit);
void ClearAllEnBuff(LogicCharacter* unit);
void ClearNoRoundCardBuff(LogicCharacter* unit);  // those that live through one segment only
void ClearBuffWhenGiverDie(LogicCharacter* giver);
void ClearBuffWhenSkillStop(LogicCharacter* giver, const RPGBattleSkill* skill);
void ClearAllBuffEffect(LogicCharacter* unit);  // the visual effects; the buffs stay, as with the next function
void RemoveBuffEffect(BSMBuffBase* buff, LogicCharacter* unit);
bool HasDeBuff(const LogicCharacter* unit);

// -- Passive effects of skills, which wait for an event (PassiveEffects.cpp)

using EffectList = std::vector<BSMEffect*>;

// Of all the unit's skills, or of one. The unit gives the buffs; each effect finds its own targets.
void TriggerPassiveSkillEffect(LogicCharacter* unit, BSMEffectTriggerCondition trigger,
                               BSMEffectDurationType duration_type = BSMEffectDurationType::All,
                               bool force_trigger_twin_effect = false);
void TriggerEquipSkillEffect(LogicCharacter* unit, BSMEffectTriggerCondition trigger);
bool TriggerSkillPassivePartEffect(LogicCharacter* unit, const RPGBattleSkill* skill,
                                   BSMEffectTriggerCondition trigger);  // false when it has none, or there is no skill
void TriggerEffectList(EffectList effects, LogicCharacter* unit);
void TriggerEffectListToTarget(EffectList effects, LogicCharacter* giver, LogicCharacter* target,
                               bool is_no_hit = false);
// Those of them that a segment applies when it is used.
void TriggerSkillUsed(LogicCharacter* giver, LogicCharacter* target, const EffectList& effects, bool is_no_hit);

EffectList GetPassiveSkillEffectListByTriggerCondition(const RPGBattleSkill* skill, BSMEffectTriggerCondition trigger);
EffectList GetAllPassiveSkillEffectListByFilterCondition(const std::vector<RPGBattleSkill*>& skills,
                                                         BSMEffectTriggerCondition trigger,
                                                         BSMEffectDurationType duration_type);
EffectList GetSkillSegmentEffectListByTriggerCondition(const BSMSkillSegment* segment,
                                                       BSMEffectTriggerCondition trigger);
EffectList FilterEffectListByCondition(const EffectList& effects, BSMEffectTriggerCondition trigger);

void TriggerFriendDead(LogicCharacter* dead);
void TriggerSelfDead(LogicCharacter* dead);
void TriggerEnemyDead(LogicCharacter* dead);
void TriggerCharacterDead(LogicCharacter* dead);

// Fires the effects that come before a cast; they may control the caster.
bool CardCanCastSkill(LogicCharacter* unit, RPGBattleSkill* skill);
// Whether these effects would free the unit from all that controls it.
bool FreesBeforeCast(const LogicCharacter* unit, const RPGBattleSkill* skill);

// The visual effect that the tables have for a buff, for its giver's type if there is one of its own. None: null.
EffectInfo GetBuffEffectInfoByBuff(const BSMBuffBase* buff, std::string_view suffix = {});

// -- Events (BuffEvents.cpp). Those with a BuffEvent pass on what the caller has filled in.

void HandleBuffOnSkillSegmentUsed(LogicCharacter* attacker, RPGBattleSkill* skill, BSMSkillSegment* segment);
void HandleBuffOnAttackSpeical(EnumBSMAttackEffect attack_effect, LogicCharacter* attacker, LogicCharacter* target,
                               RPGBattleSkill* skill);
void HandleBuffOnAttack(const BuffEvent& event);           // to the target's buffs, then to the attacker's
void HandleBuffOnSegDamageBefore(const BuffEvent& event);  // to the attacker's, as the next one
void HandleBuffOnSegDamageAfter(const BuffEvent& event);
void HandleBuffOnCriticalStrike(LogicCharacter* attacker, LogicCharacter* target);
void HandleBuffOnBeforeTakeCure(int32_t cure, LogicCharacter* unit, const DisPlaySkillExtraData* data);
void HandleBuffOnCastSkill(LogicCharacter* caster, RPGBattleSkill* skill);
void HandleBuffOnCastSkillAfter(LogicCharacter* caster, RPGBattleSkill* skill);
void HandleBuffOnTeammateCastSkill(LogicCharacter* caster, RPGBattleSkill* skill);
void HandleBuffOnDead(LogicCharacter* dead);
void HandleBuffOnRevive(LogicCharacter* revived);
void TriggerBuffOnHPChange(LogicCharacter* unit, int32_t change);
void TriggerBuffOnWaveEnd(LogicCharacter* unit);
void HandleAttackerBuffOnKillEnemy(LogicCharacter* killer, RPGBattleSkill* skill);
void HandleBuffOnCharacterAttackBegin(LogicCharacter* unit);
void HandleBuffOnLinked(LogicCharacter* unit);
void HandleBuffOnLinkBroken(LogicCharacter* unit);
void HandleBuffOnTotemShow(LogicCharacter* unit);
void HandleBuffOnTotemDisappear(LogicCharacter* unit);
void HandleBuffOnAutoBattleChange(bool auto_battle, LogicBattleManager* manager);

}  // namespace BSMBuffUtil
