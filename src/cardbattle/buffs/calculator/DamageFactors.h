#pragma once

#include "cardbattle/sim/BattleCalculator.h"

// What decides about a blow before anybody takes it. Each step of a formula rounds, so all stand as the rules have them.

// Draws once or twice, or not at all.
EnumBSMAttackEffect CalculateAttackSpecial(LogicCharacter* attacker, LogicCharacter* target,
                                           EnumBSMDamageCalculateMode mode);
bool IsImmune(const LogicCharacter* attacker, const LogicCharacter* target, EnumBSMDamageCalculateMode mode);
bool IsCrit(const LogicCharacter* attacker);  // draws

// Factors
fp GetCritFactor(const LogicCharacter* attacker);
bool IsCanImmuneDefense(const LogicCharacter* attacker, const RPGBattleSkill* skill);
fp GetDecreaseDamageFactor(const LogicCharacter* attacker, const LogicCharacter* target,
                           EnumBSMDamageCalculateMode mode, EnumBSMAttackEffect attack_effect,
                           const RPGBattleSkill* skill);
int32_t GetCampRestrainFactor(const LogicCharacter* attacker, const LogicCharacter* target);
// Worked out once in the life of the program, by the first battle that needs it.
fp GetCampRestrainRatio(const LogicCharacter* attacker, const LogicCharacter* target);

// Amounts, as the attacker and both sides make them. What the target makes of them is up to DoDamage.
int32_t CalculateDamage(LogicCharacter* attacker, LogicCharacter* target, BSMSkillSegment* segment,
                        EnumBSMAttackEffect attack_effect, RPGBattleSkill* skill);
BattleCalculator::BuffDamage CalculateBuffDamage(int32_t damage, const LogicCharacter* attacker,
                                                 const LogicCharacter* target, EnumBSMDamageCalculateMode mode,
                                                 bool consider_critical);
int32_t CalculateCure(LogicCharacter* attacker, LogicCharacter* target, RPGBattleSkill* skill,
                      const BSMSkillSegment* segment);
