#include "cardbattle/sim/battle/BattleStatistics.h"

#include <algorithm>
#include <limits>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/BattleConst.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

namespace {

// The result has whole numbers of 32 bits. A figure that has reached the largest one stays there.
void Count(int32_t& figure, int32_t amount) {
  figure = static_cast<int32_t>(std::min<int64_t>(int64_t{figure} + amount, std::numeric_limits<int32_t>::max()));
}

}  // namespace

// -- Damage and healing

void BattleStatistics::StatusAddDamage(LogicCharacter* attacker, LogicCharacter* target, int32_t damage) {
  if (RPGBattleStatus* status = StatusOf(attacker)) Count(status->harm, damage);
  if (RPGBattleStatus* status = StatusOf(target)) Count(status->sustain, damage);
}

void BattleStatistics::AddCure(LogicCharacter* attacker, int32_t cure) {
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

void BattleStatistics::AddNoDamage() {
  for (const LogicCharacter* character : m_battle.m_cur_left_wave_character) StatusOf(character);
  for (const CharacterList& wave : m_battle.m_right_character) {
    for (const LogicCharacter* character : wave) StatusOf(character);
  }
}

RPGBattleStatus* BattleStatistics::StatusOf(const LogicCharacter* character) {
  const RPGBattleCard& card = *character->m_card;
  if (card.is_summon_hero) return nullptr;
  auto& side = card.is_player ? m_left_battle_info : m_right_battle_info;
  if (!side.Contains(card.id)) {
    side.Add(
        card.id,
        {.type_id = card.type_id, .lv = card.m_level, .force = card.m_force, .pos = card.m_pos, .star = card.m_star});
  }
  return side.Find(card.id);
}

// -- The strength of the sides

fp BattleStatistics::GetBattleForce(const RPGBattleDataStruct& card) {
  const fp attack(std::max(card.a.at(6), card.a.at(7)));
  const fp defence(std::max(card.a.at(8), card.a.at(9)));
  const fp hp(card.a.at(5));
  return RPGBattleConst::GetBattleForceSuppressAttackRatio() * attack +
         defence * RPGBattleConst::GetBattleForceSuppressDefenseRatio() +
         hp * RPGBattleConst::GetBattleForceSuppressHpRatio();
}

std::vector<fp> BattleStatistics::CalBattleForceSuppressRatio(std::span<const RPGBattleDataStruct> players,
                                                              std::span<const RPGBattleInputWaveMonster> enemies) {
  fp player_force, enemy_force;
  for (const RPGBattleDataStruct& card : players) player_force += GetBattleForce(card);
  for (const RPGBattleInputWaveMonster& wave : enemies) {
    for (const RPGBattleDataStruct& card : wave.monster_list) enemy_force += GetBattleForce(card);
  }
  if (player_force >= enemy_force) return {};
  const auto bracket = RPGBattleConst::GetBattleForceRatio(player_force);
  if (!bracket) return {};
  const fp advantage = enemy_force / player_force - fp::_1;
  return {bracket->first / (bracket->first + advantage), fp::_1 + advantage / bracket->second};
}

void BattleStatistics::SetIsPVE() {
  switch (m_battle.m_battle_type) {
    case EnumRPGBattleType::Tower:
    case EnumRPGBattleType::ForeignLandMaster:
    case EnumRPGBattleType::UndergroundHero:
    case EnumRPGBattleType::UndergroundTitan:
      m_is_pve = true;
      break;
    default:
      m_is_pve = LogicBattleManager::GetMapType(m_battle.m_battle_type) == EnumMapType::PVE;
  }
}

fp BattleStatistics::GetEnergyRecoveryAddition() const {
  return fp::_1 + fp(_mEnergyRecoveryAddition) / fp::_10000;
}
