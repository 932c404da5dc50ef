/*
 * Works out a unit's effective numbers from its base attributes and what its buffs add up to in
 * round_buff_impact. Most totals follow one pattern, base plus buff with a lower limit, and the
 * variants that take a damage mode choose between the physical and the magical total. Cooldowns,
 * energy gains and damage factors build on these totals or on the buff sums directly. Map sizes,
 * random numbers and statistics come from the battle manager, so those methods need one that is
 * set up. The damage methods ask the buffs one by one, and the last few keep the unit's damage
 * tallies.
 */
#include "cardbattle/sim/data/RPGBattleCard.h"

#include <algorithm>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/BattleConst.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

using enum EnumBSMDamageCalculateMode;

namespace {

// What buffs add may be negative and outweigh the base: 100 with -150 gives 0, not -50.
int32_t NotBelowZero(int32_t value) {
  return std::max(value, 0);
}

// An attack or defence: what buffs add to it counts before their factor.
int32_t Strength(int32_t base, int32_t added, fp factor) {
  // A base of 1000 with 200 added and a factor of 1.5 gives 1800; adding after the factor would
  // give 1700.
  return NotBelowZero(fixmath::Times(fp(base) + fp(added), factor).AsInt());
}

// The share of damage that is left, not the share taken off: a ratio of 2500 with factors 0.8 and
// 1 gives 0.75 * 0.8 = 0.6. A ratio above 10000 would turn the first term negative, hence the
// limit at 0.
fp DamageFactor(int32_t decrease_ratio, fp of_all, fp of_kind) {
  return fixmath::Max(fp::_0, (fp::_1 - fp(decrease_ratio) / fp::_10000) * of_all * of_kind);
}

// Modes that are neither physical nor magical get `other`, so callers pass the value that has no
// effect: 0 for a sum, 1 for a factor.
template <class T>
T OfMode(EnumBSMDamageCalculateMode mode, T physical, T magical, T other) {
  return mode == PhysicalDamage ? physical : mode == MagicDamage ? magical : other;
}

}  // namespace

// -- Totals

int32_t RPGBattleCard::TotalPower() const {
  return NotBelowZero(m_real_power + round_buff_impact.m_power);
}
int32_t RPGBattleCard::TotalAgile() const {
  return NotBelowZero(m_real_agile + round_buff_impact.m_agile);
}
int32_t RPGBattleCard::TotalIntelligence() const {
  return NotBelowZero(m_real_intelligence + round_buff_impact.m_intelligence);
}

int32_t RPGBattleCard::MainPropertyValue() const {
  switch (m_main_property) {
    case EnumMainProperty::Power:
      return TotalPower();
    case EnumMainProperty::Agile:
      return TotalAgile();
    case EnumMainProperty::Intelligence:
      return TotalIntelligence();
    default:
      return 0;
  }
}

int32_t RPGBattleCard::TotalPhysicalAttack() const {
  return Strength(m_real_physical_attack, round_buff_impact.m_physical_attack_value,
                  round_buff_impact.m_physical_attack);
}
int32_t RPGBattleCard::TotalMagicAttack() const {
  return Strength(m_real_magic_attack, round_buff_impact.m_magic_attack_value, round_buff_impact.m_magic_attack);
}
int32_t RPGBattleCard::TotalPhysicalDefense() const {
  return Strength(m_real_physical_defense, round_buff_impact.m_physical_defense_value,
                  round_buff_impact.m_physical_defense);
}
int32_t RPGBattleCard::TotalMagicDefense() const {
  return Strength(m_real_magic_defense, round_buff_impact.m_magic_defense_value, round_buff_impact.m_magic_defense);
}
int32_t RPGBattleCard::TotalDodge() const {
  return NotBelowZero(m_real_dodge + round_buff_impact.m_dodge);
}
int32_t RPGBattleCard::TotalHit() const {
  return NotBelowZero(m_hit_ratio + round_buff_impact.m_hit_ratio);
}
int32_t RPGBattleCard::TotalCritical() const {
  return NotBelowZero(m_real_critical + round_buff_impact.m_critical);
}
int32_t RPGBattleCard::TotalCriticalDamage() const {
  return NotBelowZero(mCritDamageAdditon + round_buff_impact.m_critical_damage);
}
int32_t RPGBattleCard::StealLifeRatio() const {
  return NotBelowZero(m_real_steal_life_ratio + round_buff_impact.m_steal_life_ratio);
}
int32_t RPGBattleCard::TotalSpellPenetration() const {
  return NotBelowZero(m_real_spell_penetration + round_buff_impact.m_spell_penetration);
}
int32_t RPGBattleCard::TotalArmorPenetration() const {
  return NotBelowZero(m_real_armor_penetration + round_buff_impact.m_armor_penetration);
}
// May be negative, unlike the other totals, since it is an offset to the normal speed of 10000.
// With a lower limit of 2000 it stops at -8000, which leaves GetSkillCD a speed of 2000 when
// cd_speed_up_factor is 10000.
int32_t RPGBattleCard::TotalAccelerateSkill() const {
  const int32_t sum = m_accelerate_skill + round_buff_impact.m_skill_speed_increase_value -
                      round_buff_impact.m_skill_speed_slowdown_value;
  return std::max(sum, RPGBattleConst::GetSlowDownSpeedLowerLimit() - 10000);
}

int32_t RPGBattleCard::TotalAttack(EnumBSMDamageCalculateMode mode) const {
  return OfMode(mode, TotalPhysicalAttack(), TotalMagicAttack(), 0);
}
int32_t RPGBattleCard::TotalDefense(EnumBSMDamageCalculateMode mode) const {
  return OfMode(mode, TotalPhysicalDefense(), TotalMagicDefense(), 0);
}
int32_t RPGBattleCard::TotalPenetration(EnumBSMDamageCalculateMode mode) const {
  return OfMode(mode, TotalArmorPenetration(), TotalSpellPenetration(), 0);
}

fp RPGBattleCard::TotalPhysicalDamageDecrease() const {
  return DamageFactor(m_physical_damage_decrease_ratio, round_buff_impact.damage_reduction,
                      round_buff_impact.m_decrease_physical_damage_factor);
}
fp RPGBattleCard::TotalMagicDamageDecrease() const {
  return DamageFactor(m_magic_damage_decrease_ratio, round_buff_impact.damage_reduction,
                      round_buff_impact.m_decrease_magical_damage_factor);
}
// The limit keeps buffs from reducing the factor to nothing, whereas DamageFactor may reach 0.
fp RPGBattleCard::GetSumDamageMultiple(EnumBSMDamageCalculateMode mode) const {
  return fixmath::Max(fp::_0_10, OfMode(mode, round_buff_impact.m_sum_physical_damage_multiple,
                                        round_buff_impact.m_sum_magical_damage_multiple, fp::_1));
}
fp RPGBattleCard::GetReceiveSumDamageMultiple(EnumBSMDamageCalculateMode mode) const {
  return fixmath::Max(fp::_0_10, OfMode(mode, round_buff_impact.m_sum_receive_physical_damage_multiple,
                                        round_buff_impact.m_sum_receive_magical_damage_multiple, fp::_1));
}

// -- Ranges and speeds

fp RPGBattleCard::TotalAttackRangeX() const {
  // MoveAttackRangeX leaves out the constant extra range, so the two differ by exactly that. A
  // change to one range has to be weighed against the other.
  return m_attack_range_x + RPGBattleConst::GetExtraAttackRangeX() + round_buff_impact.normal_extra_attack_range_x;
}
fp RPGBattleCard::TotalAttackRangeZ() const {
  // The range along Z is stored in m_attack_range_y.
  return m_attack_range_y + RPGBattleConst::GetExtraAttackRangeY() + round_buff_impact.normal_extra_attack_range_z;
}
fp RPGBattleCard::MoveSpeed() const {
  const int32_t slow_down = round_buff_impact.m_slow_down_move_speed;
  // The slowdown divides instead of being subtracted: 10000 halves the speed and 30000 leaves a
  // quarter, so a growing slowdown never brings it to a stop.
  return slow_down == 0 ? m_move_speed : m_move_speed / (fp::_1 + fp(slow_down) / fp::_10000);
}
fp RPGBattleCard::TotalMoveSpeedX() const {
  // Speeds are kept in map units; the X direction is scaled by a unit's length, the Y direction by
  // its width.
  return MoveSpeed() * mLogicBattleManager->m_map_model.m_unit_length;
}
fp RPGBattleCard::TotalMoveSpeedY() const {
  return MoveSpeed() * mLogicBattleManager->m_map_model.m_unit_width;
}
fp RPGBattleCard::TotalOutsideBattleMoveSpeedX() const {
  // Taken from its own field and not through MoveSpeed, so slowdowns by buffs don't count here.
  return m_outside_battle_move_speed * mLogicBattleManager->m_map_model.m_unit_length;
}
fp RPGBattleCard::TotalOutsideBattleMoveSpeedY() const {
  return m_outside_battle_move_speed * mLogicBattleManager->m_map_model.m_unit_width;
}

// -- Checks

bool RPGBattleCard::Controlled() const {
  // Any one of these states is enough, and CanMoveNow then refuses too. Forced movement is kept on
  // the card itself, not in the buff sums.
  const BSMBuffImpact& impact = round_buff_impact;
  return impact.is_frozen || impact.is_dizzy || impact.is_sleep || impact.is_blowed_up || is_force_moving ||
         impact.m_cant_attack || impact.is_hypnosis || impact.is_exile || impact.is_interrupt;
}
bool RPGBattleCard::HalfEnergyReachFull() const {
  const int32_t half_energy_id = RPGBattleConst::HalfEnergyCardId();
  // The twin's id counts as well, so the rule holds for either form of the unit.
  return type_id == half_energy_id || m_twin_id == half_energy_id;
}
bool RPGBattleCard::IsEnergyFull() const {
  // For a unit under the half rule, a maximum of 1000 is reached at 500.
  return m_cur_energy >= (HalfEnergyReachFull() ? (fp(m_max_energy) / fp::_2).AsInt() : m_max_energy);
}
bool RPGBattleCard::CanImmuneControllDebuff() const {
  const int32_t rate = round_buff_impact.immune_controll_debuff_rate;
  // The rate is tested first so that a unit without immunity draws nothing; the generator belongs
  // to the whole battle, and an extra draw would shift the later ones. Each call draws anew, so
  // ask once per debuff and keep the answer.
  return rate > 0 && rate >= mLogicBattleManager->m_random_generator.RandRangeInt(0, 10000);
}
bool RPGBattleCard::CanImmuneDebuff() const {
  const int32_t rate = round_buff_impact.immune_debuff_rate;
  return rate > 0 && rate >= mLogicBattleManager->m_random_generator.RandRangeInt(0, 10000);
}

// -- Skills and gains

RPGBattleSkill* RPGBattleCard::GetFirstCastSkill() const {
  // List order decides when several skills are marked. Without a marked one the normal attack is
  // returned, which is null until it has been set.
  for (RPGBattleSkill* skill : m_skill_list) {
    if (skill->m_cast_at_first) return skill;
  }
  return m_normal_attack;
}
int32_t RPGBattleCard::GetSkillCD(const RPGBattleSkill* skill) const {
  // At a speed of 15000 a cooldown of 300 becomes 300 * 10000 / 15000 = 200. Below 1 the division
  // would fail or turn negative, so the skill counts as practically never ready. The product is 64
  // bits wide because cooldowns above 214748 would overflow 32.
  const int32_t speed = cd_speed_up_factor + TotalAccelerateSkill();
  return speed < 1 ? INT32_MAX : static_cast<int32_t>(int64_t{skill->m_cur_cd} * 10000 / speed);
}
int32_t RPGBattleCard::FinalEnergyOf(int32_t energy) const {
  return (mLogicBattleManager->GetEnergyRecoveryAddition() * m_attack_energy_factor * fp(energy)).AsInt();
}
int32_t RPGBattleCard::GetFinalAddEnergy(int32_t energy) const {
  const fp factor = round_buff_impact.m_decrease_energy_recover_factor;
  // At factor 1 the energy passes unchanged, even a negative amount; with another factor the
  // result stops at 0.
  return factor == fp::_1 ? energy : NotBelowZero((factor * fp(energy)).AsInt());
}
int32_t RPGBattleCard::GetFinalAddHp(int32_t hp) const {
  const fp factor = round_buff_impact.m_add_hp_increase_factor;
  // Not limited at 0, unlike the energy above.
  return factor == fp::_1 ? hp : fixmath::Times(factor, fp(hp)).AsInt();
}

// -- Damage

int32_t RPGBattleCard::GetExtraDamage(LogicCharacter* attacker, LogicCharacter* target, BSMSkillSegment* segment,
                                      RPGBattleSkill* skill) {
  BuffEvent event{.attacker = attacker, .target = target, .skill = skill, .skill_segment = segment};
  int32_t sum = 0;
  // Buffs that are added meanwhile don't count, and some may go.
  const size_t count = buff_list.size();
  // The list is walked by index because a buff's answer may change it, which could invalidate an
  // iterator.
  for (size_t i = 0; i < count && i < buff_list.size(); ++i) sum += buff_list[i]->OnCalculateDamage(event);
  return sum;
}

fp RPGBattleCard::GetDamageMutiple(LogicCharacter* attacker, LogicCharacter* target, BSMSkillSegment* segment,
                                   RPGBattleSkill* skill) {
  BuffEvent event{.attacker = attacker, .target = target, .skill = skill, .skill_segment = segment};
  // The card may belong to either side of the hit, and this tells the buffs which. The attacker
  // must therefore be present.
  event.is_attacker = attacker->m_card->id == id;
  fp product = fp::_1;
  // The size is read anew each time, so buffs added during the loop do take part here, unlike in
  // GetExtraDamage.
  for (size_t i = 0; i < buff_list.size(); ++i) {
    product = fixmath::Times(product, buff_list[i]->OnCalculateDamageMutiple(event));
  }
  // Buffs can only raise damage through this factor: 1.5 * 1.2 gives 1.8, but 1.5 * 0.5 = 0.75
  // becomes 1.
  return fixmath::Max(fp::_1, product);
}

void RPGBattleCard::SetDamageInfo(EnumBSMAttackEffect effect, EnumBSMDamageCalculateMode mode) {
  LastDamageAttackEffect = effect;
  LastDamageCalculateMode = mode;
}
void RPGBattleCard::AddAttackTotalDamage(int32_t amount, int32_t skill_index) {
  // An index of -1 stands for damage without a skill. It enters the total alone, so the sums by
  // skill may stay below the total.
  if (skill_index != -1) m_skill_idx_2_total_damage_dict[skill_index] += amount;
  m_total_damage += amount;
}
int32_t RPGBattleCard::GetAttackTotalDamage(int32_t skill_index) const {
  // Looked up with Find, so asking about a skill without recorded damage gives 0 and adds no
  // entry.
  const int32_t* damage = m_skill_idx_2_total_damage_dict.Find(skill_index);
  return damage ? *damage : 0;
}
int32_t RPGBattleCard::TotalSustainDamage() const {
  return mLogicBattleManager->m_statistics.GetSustainDamage(this);
}
void RPGBattleCard::SetNormalAttackDamage(int32_t amount) {
  // Keeps the highest amount so far, not the latest. The field starts at -1, which
  // HighestNormalAttackDamage reports as 0.
  m_highest_damage = std::max(m_highest_damage, amount);
}
