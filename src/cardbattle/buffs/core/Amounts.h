#pragma once

#include <algorithm>

#include "cardbattle/sim/data/RPGBattleCard.h"

// Amounts of HP and damage, with the steps of their formulas in the order that the rules want.

namespace Buffs {

// A share of a number, per ten thousand. The product of two fp wraps from 2^31 on, which strong units reach.
constexpr int32_t ShareOf(int32_t whole, fp share) {
  return fp::FromRaw(static_cast<int64_t>(static_cast<__int128>(whole) * share.m_rawValue / 10000)).AsInt();
}
// The same where the rule divides first, which loses a little: a half of 300 is 149.
constexpr int32_t PartsOf(int32_t whole, int32_t share) {
  return fixmath::Times(fp(whole) / fp::_10000, fp(share)).AsInt();
}

// What a unit has of its present maximum, up to 1.
inline fp HpLeft(const RPGBattleCard& card) {
  return fp(card.m_real_cur_hp) / fp(card.MaxHp());
}

// Sets a unit's HP without a blow or a heal. That kills nobody.
inline void SetCurrentHp(RPGBattleCard& card, int32_t hp) {
  const bool is_alive = !card.is_dead && card.MaxHp() > 0;
  card.m_real_cur_hp = std::max(hp, is_alive ? 1 : 0);
}

}  // namespace Buffs
