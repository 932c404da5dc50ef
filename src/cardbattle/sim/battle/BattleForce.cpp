/*
 * Weighs both sides by their best attack, best defence and hp before the fight, and turns a
 * surplus of the enemy into a pair of ratios. The enemy's force is the sum over all waves, not
 * just the first. The battle type decides whether the battle counts as PVE.
 */
#include <algorithm>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/BattleConst.h"

// How strong the sides are to begin with.

fp LogicBattleManager::GetBattleForce(const RPGBattleDataStruct& card) {
  const fp attack(std::max(card.a.at(6), card.a.at(7)));
  const fp defence(std::max(card.a.at(8), card.a.at(9)));
  const fp hp(card.a.at(5));
  return RPGBattleConst::GetBattleForceSuppressAttackRatio() * attack +
         defence * RPGBattleConst::GetBattleForceSuppressDefenseRatio() +
         hp * RPGBattleConst::GetBattleForceSuppressHpRatio();
}

std::vector<fp> LogicBattleManager::CalBattleForceSuppressRatio(std::span<const RPGBattleDataStruct> players,
                                                                std::span<const RPGBattleInputWaveMonster> enemies) {
  fp player_force, enemy_force;
  for (const RPGBattleDataStruct& card : players) player_force += GetBattleForce(card);
  for (const RPGBattleInputWaveMonster& wave : enemies) {
    for (const RPGBattleDataStruct& card : wave.monster_list) enemy_force += GetBattleForce(card);
  }
  // Equal forces count as no surplus, and the caller gets an empty list instead of two neutral
  // ratios.
  if (player_force >= enemy_force) return {};
  const auto bracket = RPGBattleConst::GetBattleForceRatio(player_force);
  if (!bracket) return {};
  const fp advantage = enemy_force / player_force - fp::_1;
  // With forces of 100 against 150 the advantage is 0.5. A bracket of {1, 2} then gives 1 / 1.5 =
  // 0.67 and 1 + 0.5 / 2 = 1.25.
  return {bracket->first / (bracket->first + advantage), fp::_1 + advantage / bracket->second};
}

void LogicBattleManager::SetIsPVE() {
  switch (m_battle_type) {
    // These four count as PVE whatever GetMapType says about them.
    case EnumRPGBattleType::Tower:
    case EnumRPGBattleType::ForeignLandMaster:
    case EnumRPGBattleType::UndergroundHero:
    case EnumRPGBattleType::UndergroundTitan:
      m_is_pve = true;
      break;
    default:
      m_is_pve = GetMapType(m_battle_type) == EnumMapType::PVE;
  }
}

fp LogicBattleManager::GetEnergyRecoveryAddition() const {
  // An addition of 500 gives a factor of 1.05, and 0 leaves the recovery as it is.
  return fp::_1 + fp(_mEnergyRecoveryAddition) / fp::_10000;
}
