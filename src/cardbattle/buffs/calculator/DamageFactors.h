#pragma once

#include "cardbattle/sim/BattleCalculator.h"

// What decides a blow before it is applied. Each step of a formula rounds, so the order of operations must stay as it
// is.

// Draws zero, one or two random numbers.
EnumBSMAttackEffect CalculateAttackSpecial(LogicCharacter* attacker, LogicCharacter* target,
                                           EnumBSMDamageCalculateMode mode);
bool IsImmune(const LogicCharacter* attacker, const LogicCharacter* target, EnumBSMDamageCalculateMode mode);
bool IsCrit(const LogicCharacter* attacker);  // draws a random number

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
