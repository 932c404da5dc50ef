#pragma once

#include <set>

#include "cardbattle/sim/BattleTypes.h"
#include "cardbattle/sim/core/FixedPoint.h"
#include "engine/values/Dictionary.h"

// The sum of what a unit's buffs do to it. Buffs write their share when they are added and take it back when they are
// removed; the unit, its card and the damage rules read only this record, never the buffs. Without buffs each field has
// the value given here. Ratios are per ten thousand.
struct BSMBuffImpact {
  bool disable_ultimate_skill = false;
  int32_t enhance_totem_cure_value = 0;
  bool shelter_hp_least_friend = false;
  int32_t shelter_decrease_damage_ratio = 0;
  int32_t shelter_transfer_damage_ratio = 0;
  bool is_immune_debuff = false;
  bool is_immune_controll_debuff = false;
  bool is_immune_damage = false;
  bool is_immune_magic_damage = false;
  bool is_immune_physical_damage = false;
  bool is_immune_remote_damage = false;  // from attackers outside the front line
  bool is_immune_close_damage = false;   // from the front line
  bool is_forbidon_heal = false;
  int32_t immune_debuff_rate = 0;
  int32_t immune_controll_debuff_rate = 0;
  fp damage_reduction = fp::_1;
  fp add_received_damage = fp::_1;
  fp decrease_attaker_damage = fp::_1;
  fp decrease_attacker_physical_damage = fp::_1;
  fp decrease_attacker_magical_damage = fp::_1;
  fp normal_extra_attack_range_x;
  fp normal_extra_attack_range_z;
  bool water_mask_damage = false;
  int32_t water_mask_damage_percent = 0;
  int32_t friend_add_energy_count = 0;
  bool change_to_twin = false;
  bool is_blowed_up = false;
  bool is_dizzy = false;
  bool is_frozen = false;
  bool is_hypnosis = false;
  bool is_exile = false;
  bool is_interrupt = false;
  bool is_watermarked = false;
  bool is_sleep = false;
  bool ignore_shield = false;
  bool ignore_defence = false;
  bool ignore_immune_damage = false;
  EnumBSMSkillImmuneDefence immune_defence{};
  int32_t m_magic_damage_decrease_ratio = 0;
  int32_t m_power = 0;
  int32_t m_agile = 0;
  int32_t m_intelligence = 0;
  fp m_physical_attack = fp::_1;  // a factor; its _value is added first
  int32_t m_physical_attack_value = 0;
  fp m_magic_attack = fp::_1;
  int32_t m_magic_attack_value = 0;
  fp m_physical_defense = fp::_1;
  int32_t m_physical_defense_value = 0;
  fp m_sum_physical_damage_multiple = fp::_1;  // the battle's input changes these four, too
  fp m_sum_magical_damage_multiple = fp::_1;
  fp m_sum_receive_physical_damage_multiple = fp::_1;
  fp m_sum_receive_magical_damage_multiple = fp::_1;
  fp m_magic_defense = fp::_1;
  int32_t m_magic_defense_value = 0;
  int32_t m_dodge = 0;
  int32_t m_spell_penetration = 0;
  int32_t m_armor_penetration = 0;
  int32_t m_critical = 0;
  int32_t m_steal_life_ratio = 0;
  int32_t m_fox_fire_flag = 0;
  int32_t m_slow_down_move_speed = 0;
  int32_t m_max_hp = 0;
  int32_t m_skill_speed_increase_value = 0;
  int32_t m_skill_speed_slowdown_value = 0;
  bool is_blind = false;
  int32_t m_taunt_id = -1;  // the taunter's card id
  std::set<int32_t> m_normal_attack_priority_target_set;
  bool m_forbid_selected = false;
  bool m_forbid_single_attack = false;
  bool m_imprison = false;
  bool m_cant_move = false;
  bool m_cant_attack = false;
  bool m_cant_rotate = false;
  int32_t m_form = 0;
  LogicCharacter* follow_target = nullptr;
  bool followAtRight = false;
  fp m_loss_hp_add_energy_rate = fp::_1;
  int32_t evil_atk_interval_decrease_to = -1;
  int32_t evil_atk_decrease_energy = 0;
  int32_t evil_interrupt_target_rate = 0;
  bool evil_select_target_again = false;
  int32_t increase_evil_duration = 0;
  EnumReviveType m_revive_type{};
  Engine::Dictionary<int32_t, int32_t> buff_max_count_dict;  // by effect id: how many this unit may give one target
  int32_t weakness_value = 0;
  std::set<int32_t> displayer_flame;
  std::set<int32_t> be_affected_buff;
  int32_t skill_use_count = 0;
  int32_t skill_use_trigger_buff_count = 0;
  int32_t is_charmed = 0;
  int32_t is_charmed_mute = 0;  // above 0 the unit takes its own side for the enemy
  int32_t is_weakness_marked_mute = 0;
  int32_t cure_improve = 0;
  int32_t addContinousDamageAndSuckDamage = 0;
  bool cant_destroy_totem = false;
  bool sucking_blood_continue_to_exist_when_die = false;
  int32_t sucked_mute = 0;
  // The shields that cover the unit; one may cover several units.
  std::vector<BSMBuffShield*> m_physical_shield_list;
  std::vector<BSMBuffShield*> m_magical_shield_list;
  std::vector<BSMBuffShield*> m_universal_shield_list;
  std::vector<BSMBuffShield*> m_independent_shield_list;
  fp m_decrease_energy_recover_factor = fp::_1;
  fp m_decrease_physical_damage_factor = fp::_1;
  fp m_decrease_magical_damage_factor = fp::_1;
  int32_t m_min_hp = 0;
  EnumBSMTargetType m_normal_attack_target = EnumBSMTargetType::NormalAttackEnemy;
  bool ignore_dodge = false;
  bool cant_dodge = false;
  int32_t m_critical_damage = 0;
  fp m_add_hp_increase_factor = fp::_1;
  int32_t m_hit_ratio = 0;

  std::vector<BSMBuffShield*>* GetShieldListByType(EnumShieldType type) {
    switch (type) {
      case EnumShieldType::Physical:
        return &m_physical_shield_list;
      case EnumShieldType::Magical:
        return &m_magical_shield_list;
      case EnumShieldType::Universal:
        return &m_universal_shield_list;
      case EnumShieldType::Independent:
        return &m_independent_shield_list;
      default:
        return nullptr;
    }
  }
  const std::vector<BSMBuffShield*>* GetShieldListByType(EnumShieldType type) const {
    return const_cast<BSMBuffImpact*>(this)->GetShieldListByType(type);
  }
};
