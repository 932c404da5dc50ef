#pragma once

#include "cardbattle/sim/data/SkillRecords.h"

// What decides about a blow before anybody takes it. Each step of a formula rounds, so all stand as the rules have them.

bool IsCrit(const LogicCharacter* attacker);  // draws
fp GetCritFactor(const LogicCharacter* attacker);
bool IsCanImmuneDefense(const LogicCharacter* attacker, const RPGBattleSkill* skill);
fp GetDecreaseDamageFactor(const LogicCharacter* attacker, const LogicCharacter* target,
                           EnumBSMDamageCalculateMode mode, EnumBSMAttackEffect attack_effect,
                           const RPGBattleSkill* skill);
int32_t GetCampRestrainFactor(const LogicCharacter* attacker, const LogicCharacter* target);
// Worked out once in the life of the program. Battles on several threads share it.
fp GetCampRestrainRatio(const LogicCharacter* attacker, const LogicCharacter* target);
bool IsImmune(const LogicCharacter* attacker, const LogicCharacter* target, EnumBSMDamageCalculateMode mode);
EnumBSMAttackEffect CalculateAttackSpecial(LogicCharacter* attacker, LogicCharacter* target,
                                           EnumBSMDamageCalculateMode mode);  // draws once or twice, or not at all
int32_t CalculateDamage(LogicCharacter* attacker, LogicCharacter* target, BSMSkillSegment* segment,
                        EnumBSMAttackEffect attack_effect, RPGBattleSkill* skill);
int32_t CalculateCure(LogicCharacter* attacker, LogicCharacter* target, RPGBattleSkill* skill,
                      const BSMSkillSegment* segment);
