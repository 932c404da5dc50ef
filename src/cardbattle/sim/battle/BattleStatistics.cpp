/*
 * Adds up damage dealt, damage taken and healing for each card, with one dictionary for each side.
 * StatusOf finds the entry by the card's id and makes it on first use, so no set-up is needed. For
 * a summoned hero it gives null, and the callers then drop that share.
 */
#include "cardbattle/sim/battle/BattleStatistics.h"

#include <algorithm>
#include <limits>

#include "cardbattle/sim/unit/LogicCharacter.h"

namespace {

// The result has whole numbers of 32 bits. A figure that has reached the largest one stays there.
void Count(int32_t& figure, int32_t amount) {
  // The sum is made in 64 bits, since a signed overflow in 32 bits is undefined: 2147483000 + 1000
  // is stored as 2147483647.
  figure = static_cast<int32_t>(std::min<int64_t>(int64_t{figure} + amount, std::numeric_limits<int32_t>::max()));
}

}  // namespace

void BattleStatistics::StatusAddDamage(const LogicCharacter* attacker, const LogicCharacter* target, int32_t damage) {
  // The two ends are counted apart: a summoned hero's hit adds no harm but still raises its
  // target's sustain.
  if (RPGBattleStatus* status = StatusOf(attacker)) Count(status->harm, damage);
  if (RPGBattleStatus* status = StatusOf(target)) Count(status->sustain, damage);
}

void BattleStatistics::AddCure(const LogicCharacter* attacker, int32_t cure) {
  if (RPGBattleStatus* status = StatusOf(attacker)) Count(status->cure, cure);
}

void BattleStatistics::ForgetStatus(const LogicCharacter* character) {
  const RPGBattleCard& card = *character->m_card;
  (card.is_player ? m_left_battle_info : m_right_battle_info).Remove(card.id);
}

int32_t BattleStatistics::GetSustainDamage(const RPGBattleCard* target) const {
  const RPGBattleStatus* status = (target->is_player ? m_left_battle_info : m_right_battle_info).Find(target->id);
  return status ? status->sustain : 0;
}

void BattleStatistics::AddNoDamage(const CharacterList& characters) {
  for (const LogicCharacter* character : characters) StatusOf(character);
}

RPGBattleStatus* BattleStatistics::StatusOf(const LogicCharacter* character) {
  const RPGBattleCard& card = *character->m_card;
  if (card.is_summon_hero) return nullptr;
  auto& side = card.is_player ? m_left_battle_info : m_right_battle_info;
  if (!side.Contains(card.id)) {
    // Level, force, slot and star are copied now, and later changes of the card do not reach the
    // entry.
    side.Add(
        card.id,
        {.type_id = card.type_id, .lv = card.m_level, .force = card.m_force, .pos = card.m_pos, .star = card.m_star});
  }
  return side.Find(card.id);
}
