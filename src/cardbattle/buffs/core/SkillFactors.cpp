/*
 * Reads one factor row by column, settles whose attribute counts and which, and works out the
 * value in fixed point. Rows may be short: a column that is lacking reads as 0.
 */
#include "cardbattle/buffs/core/SkillFactors.h"

#include "base/runtime/GameMistakes.h"
#include "cardbattle/buffs/core/Amounts.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

using enum EnumBSMDamageCalculateMode;

namespace {

// The columns of a row.
constexpr size_t kRatio = 0, kFlat = 2, kExtraRatio = 4, kAttribute = 6;

fp AttributeOf(const RPGBattleCard& card, EnumBSMDamageCalculateMode mode) {
  switch (mode) {
    case PhysicalDamage:
      return fp(card.TotalPhysicalAttack());
    case MagicDamage:
      return fp(card.TotalMagicAttack());
    case PhysicalDefense:
      return fp(card.TotalPhysicalDefense());
    case MagicDefense:
      return fp(card.TotalMagicDefense());
    case MaxHP:
      return fp(card.MaxHp());
    case CurrentHP:
      return fp(card.m_real_cur_hp);
    // A share rather than an amount, unlike the attributes above.
    case CurrentLoseHPPercent:
      return fp::_1 - Buffs::HpLeft(card);
    default:
      return fp::_0;
  }
}

}  // namespace

fp CalculateSkillSegmentValue(const LogicCharacter* unit, const RPGBattleSkill* skill, int32_t row,
                              EnumBSMDamageCalculateMode mode, bool use_extra_ratio, const LogicCharacter* target) {
  if (!skill) return fp::_0;
  if (row < 0 || row >= static_cast<int32_t>(skill->skill_factor_list.size())) {
    LogMistake("CalculateSkillSegmentValue invalue skill " + skill->skill_id + " index " + std::to_string(row));
    return fp::_0;
  }
  const std::vector<int32_t>& factors = skill->skill_factor_list[row];
  const auto column = [&factors](size_t index) { return index < factors.size() ? factors[index] : 0; };

  // 1 to 9 name an attribute of the target, 11 to 19 one of the unit.
  const int32_t attribute = column(kAttribute);
  const LogicCharacter* base = unit;
  // A row with this column overrides the caller's mode, whatever number it holds. Both 2 and 12
  // choose mode 2, the first of the target, the second of the unit; without a target both use the
  // unit.
  if (factors.size() > kAttribute) {
    mode = static_cast<EnumBSMDamageCalculateMode>(attribute % 10);
    if (target && (attribute < 10 || attribute > 19)) base = target;
  }
  // Ratios are per ten thousand: 15000 with an attribute of 200 and a flat part of 30 gives 1.5 *
  // 200 + 30 = 330.
  const fp ratio = fp(column(use_extra_ratio ? kExtraRatio : kRatio)) / fp::_10000;
  const fp value = fixmath::Times(ratio, AttributeOf(*base->m_card, mode)) + fp(column(kFlat));
  // Keeps the result within what an int32_t can hold.
  return fixmath::Clamp(value, fp(INT32_MIN), fp(INT32_MAX));
}
