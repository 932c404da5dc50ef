#pragma once

#include <algorithm>

#include "cardbattle/sim/data/RPGBattleCard.h"

// Amounts of HP and damage where the plain steps of a formula would go wrong.

// A share of a number, per ten thousand. The product of two fp wraps from 2^31 on, which strong units reach.
constexpr int32_t ShareOf(int32_t whole, fp share) {
  return fp::FromRaw(static_cast<int64_t>(static_cast<__int128>(whole) * share.m_rawValue / 10000)).AsInt();
}

// Gives a unit other HP without a blow or a heal. That kills nobody.
inline void SetCurrentHp(RPGBattleCard& card, int32_t hp) {
  const bool is_alive = !card.is_dead && card.MaxHp() > 0;
  card.m_real_cur_hp = std::max(hp, is_alive ? 1 : 0);
}
