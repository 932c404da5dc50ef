#pragma once

#include "cardbattle/sim/BattleTypes.h"
#include "cardbattle/sim/core/FixedPoint.h"

// Where every damage, heal, shield and strength of a buff begins: a row of a skill's factors, worked out for a unit. It
// is a ratio of one of the unit's attributes plus a flat part. The row may name the attribute itself, and whether it is
// that of the unit or of the target; otherwise `mode` does.
//
// The value is 0 without a skill, and for a row that it lacks, which is logged.
fp CalculateSkillSegmentValue(const LogicCharacter* unit, const RPGBattleSkill* skill, int32_t row,
                              EnumBSMDamageCalculateMode mode, bool use_extra_ratio, const LogicCharacter* target);
