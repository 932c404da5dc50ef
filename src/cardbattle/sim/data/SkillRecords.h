#pragma once

#include <memory>
#include <string>

#include "cardbattle/sim/BattleTypes.h"
#include "cardbattle/sim/core/FixedPoint.h"

// A skill and its parts. Each unit has its own copies: buffs change them in place for the rest of the battle, and the
// fields marked "running" belong to the cast in progress.

struct BSMDamageInfo {
  EnumBSMDamageCalculateMode damage_calculate_mode{};
};

// What a segment does to its targets, apart from its effects.
struct RPGBattleSkillDamage {
  EnumBSMTargetType target_type{};
  std::vector<BSMDamageInfo> damage_info_list;  // the calculator adds them up
  EnumBSMDamageType damage_type{};
  fp damage_range_x, damage_range_y;
};

// One effect that a segment applies. It becomes a buff.
struct BSMEffect {
  BSMEffectTriggerCondition trigger_condition{};
  EnumBSMTargetType target_type{};   // who receives it
  EnumBSMTargetType affect_range{};  // whom the buff then affects
  bool is_buff = false;              // a good one
  int32_t rate = 0;                  // per ten thousand
  int32_t effect_id = 0;
  int32_t duration = 0;  // frames; -1 without end
  BSMEffectDurationType duration_type{};
  bool is_accumulation = false;
  bool is_accumulation_with_same_skill = false;
  bool is_trigger_in_controlled = false;
  EnumBSMEffectFrom effect_from{};
  bool is_passive_segment = false;
  bool can_be_dispel = false;
  int32_t order = 0;
  RPGBattleSkill* source_skill = nullptr;
  BSMSkillSegment* source_skill_segment = nullptr;
  bool ignore_resist = false;
  bool show_icon = false;
  bool affected_by_enemey_lv = false;
  int32_t factor_index = 0;  // its row of the skill's factors
  fp range_x, range_y;
  int32_t main_artifact_value = 0;
  int32_t take_effect_interval = 0;  // frames
  int32_t effect_value_type = 0;
  int32_t trigger_count = 0;  // buffs it may make in a battle; 0: no limit
  int32_t has_trigger_count = 0;
  bool is_controll_buff = false;
  bool can_add_to_dead = false;
  std::vector<int32_t> buff_icon_list;

  bool CanTrigger() const { return trigger_count == 0 || has_trigger_count < trigger_count; }
  void AddTriggerCount() {
    if (trigger_count != 0) ++has_trigger_count;
  }
};

// One step of a skill.
struct BSMSkillSegment {
  // Shared, because the parts into which the rules split a segment for each target refer to the same one.
  std::shared_ptr<RPGBattleSkillDamage> skill_damage = std::make_shared<RPGBattleSkillDamage>();
  std::vector<BSMEffect*> effect_list;
  int32_t index = 0;              // in its skill's passive or cast segments
  int32_t calc_damage_index = 0;  // the row of the skill's factors for its damage
  // State of the cast in progress:
  LogicCharacter* random_target = nullptr;
  CharacterList random_target_list;
  LogicCharacter* bump_target = nullptr;
  RPGBattleSkill* source_skill = nullptr;
  CharacterList segment_targets;
};

struct RPGBattleSkill {
  std::string skill_id;     // decimal; "a-" + type id for a normal attack, type id + "-die" for a die skill
  int32_t skill_level = 0;  // 0 or less: locked
  int32_t skill_index = 0;  // 0 normal attack, 1 ultimate, 2… further ones, 5 equipment, 6 main artifact, -1 die skill
  int32_t combo_skill_index = 0;
  EnumRPGBattleSkillType skill_type{};
  EnumBSMTargetCamp target_camp{};
  EnumBSMDamageCalculateMode calc_mode{};
  ShapeType range_type{};
  bool is_continous_cast = false;
  std::vector<std::vector<int32_t>> skill_factor_list;
  std::vector<BSMSkillSegment*> passive_skill;
  std::vector<BSMSkillSegment*> normal_skill;  // in playing order
  int32_t recover_enemy_energy = 0;
  bool is_artifact_skill = false;
  bool is_die_skill = false;
  bool affectedByAccelerate = true;
  bool mustWalkToNormalAttackRange = true;
  LogicCharacter* random_target = nullptr;  // running
  CharacterList attacked_targets;           // running
  bool m_start_cd = false;
  int32_t m_init_cd = 0;     // frames
  int32_t m_general_cd = 0;  // frames
  int32_t cd_factor = 10000;
  int32_t failure_probability = 0;  // per ten thousand
  bool is_failure = false;          // running
  int32_t m_cur_cd = 0;             // the cooldown that runs now, at normal speed
  bool m_in_cast_first_cast_init_cd = false;
  int32_t m_cur_cd_elpase_time = 0;
  bool m_cur_wave_has_casted = false;
  bool m_have_cd = false;
  bool m_cast_at_first = false;
  std::weak_ptr<LogicSkillPlayer> m_temp_skill_player;  // running
  int32_t m_muted_num = 0;                              // how many effects forbid it
  bool is_twin_skill = false;
  bool is_real_active_skill = false;
  std::string skill_action_id_suffix;
  std::string skill_show_id_suffix;
  int32_t interrupt_damage_hp_percent = 0;
  int32_t interrupt_chance = 0;
  int32_t skill_cd = 0;  // the cooldown at the unit's speed, for the order of ready skills

  int32_t FinalInitCD() const { return UnderFactor(m_init_cd); }
  int32_t FinalGeneralCD() const { return UnderFactor(m_general_cd); }
  bool CanUseNow() const { return m_muted_num < 1; }
  bool UnLock() const { return skill_level > 0; }
  bool IsActiveSkill() const { return skill_index == 1; }
  bool IsNormalAttack() const { return skill_index == 0; }

 private:
  int32_t UnderFactor(int32_t frames) const { return (fp(cd_factor) / fp::_10000 * fp(frames)).AsInt(); }
};

// What a buff that casts a skill on its own wants of that cast.
struct DisPlaySkillExtraData {
  bool can_trigger_self = false;
  int32_t damage_percent = 0;  // per ten thousand; 0: unchanged
  std::string extra_skill_show_suffix;
  std::string extra_trigger_suffix;
  bool cant_display_skill_action = false;
};
