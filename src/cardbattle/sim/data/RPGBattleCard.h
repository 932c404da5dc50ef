#pragma once

#include <optional>

#include "cardbattle/sim/BSMBuffImpact.h"
#include "cardbattle/sim/core/FixedVectors.h"
#include "cardbattle/sim/data/SkillRecords.h"

struct RPGBattleDataStruct;

// The sheet of one unit: who it is, its base attributes, its skills, its buffs and what they add up to. The game tables
// and the battle's input fill it; then every number that decides a fight is read through it. Totals are worked out at
// each call, so a change by a buff counts at once. Ratios are per ten thousand.
//
// The m_real_… fields are the base attributes; what the buffs add stands in round_buff_impact.
class RPGBattleCard {
 public:
  explicit RPGBattleCard(LogicBattleManager* manager) : mLogicBattleManager(manager) {}

  // The suppression ratio is -1 when none applies. The tree skills are lists of ids, one for each profession.
  void AssignAttributeByDataStruct(const RPGBattleDataStruct& data,
                                   const std::vector<std::vector<int32_t>>& tree_skill_list,
                                   fp battle_for_suppress_ratio, bool attribute_factor_active);
  // Turns a fresh card into a copy of another unit at its present strength. Its skills are left to the caller.
  void CloneFrom(const RPGBattleCard& source);

  // -- Totals
  int32_t MaxHp() const {
    int32_t sum = 0;
    return __builtin_add_overflow(m_real_max_hp, round_buff_impact.m_max_hp, &sum) ? INT32_MAX : sum;
  }
  int32_t MinHp() const { return round_buff_impact.m_min_hp; }
  int32_t TotalPower() const;
  int32_t TotalAgile() const;
  int32_t TotalIntelligence() const;
  int32_t MainPropertyValue() const;
  int32_t TotalPhysicalAttack() const;
  int32_t TotalMagicAttack() const;
  int32_t TotalPhysicalDefense() const;
  int32_t TotalMagicDefense() const;
  int32_t TotalDodge() const;
  int32_t TotalHit() const;
  int32_t TotalCritical() const;
  int32_t TotalCriticalDamage() const;
  int32_t StealLifeRatio() const;
  int32_t TotalSpellPenetration() const;
  int32_t TotalArmorPenetration() const;
  int32_t TotalAccelerateSkill() const;
  int32_t TotalAttack(EnumBSMDamageCalculateMode mode) const;
  int32_t TotalDefense(EnumBSMDamageCalculateMode mode) const;
  int32_t TotalPenetration(EnumBSMDamageCalculateMode mode) const;
  fp TotalPhysicalDamageDecrease() const;
  fp TotalMagicDamageDecrease() const;
  fp GetSumDamageMultiple(EnumBSMDamageCalculateMode mode) const;
  fp GetReceiveSumDamageMultiple(EnumBSMDamageCalculateMode mode) const;

  // -- Ranges, speeds and positions
  fp MoveAttackRangeX() const { return m_attack_range_x + round_buff_impact.normal_extra_attack_range_x; }
  fp MoveAttackRangeZ() const { return m_attack_range_y + round_buff_impact.normal_extra_attack_range_z; }
  fp TotalAttackRangeX() const;
  fp TotalAttackRangeZ() const;
  fp TotalSputteringRangeX() const { return m_sputtering_range_x; }
  fp TotalSputteringRangeZ() const { return m_sputtering_range_z; }
  fp MoveSpeed() const;
  fp TotalMoveSpeedX() const;
  fp TotalMoveSpeedY() const;
  fp TotalOutsideBattleMoveSpeedX() const;
  fp TotalOutsideBattleMoveSpeedY() const;
  fp GetInitialPosOffsetX() const { return is_player ? mInitialPosOffsetX : -mInitialPosOffsetX; }
  fp GetFindTargetPosOffsetX() const { return is_player ? mFindTargetPosOffsetX : -mFindTargetPosOffsetX; }

  // -- Checks
  bool Controlled() const;
  bool Moveable() const { return !is_boss && !round_buff_impact.m_cant_move; }
  bool CanMoveNow() const { return !is_dead && !Controlled() && Moveable(); }
  bool Rotatable() const { return !round_buff_impact.m_cant_rotate; }
  bool EnergyChangeable() const { return !IsCrystal() && !IsSpecialObject(); }
  bool IsCrystal() const {
    return character_type == EnumCharacterType::LeftCrystal || character_type == EnumCharacterType::RightCrystal;
  }
  bool IsUndergroundBoss() const { return character_type == EnumCharacterType::UndergroundBoss; }
  bool IsSpecialObject() const { return character_type == EnumCharacterType::SpecialObject; }
  bool IsWatermarked() const { return round_buff_impact.is_watermarked; }
  bool HasTwin() const { return m_twin_id != -1; }
  bool HasTwinSkill() const { return !m_twin_skill_list.empty(); }
  bool HalfEnergyReachFull() const;
  bool IsEnergyFull() const;
  bool IsEnergyEmty() const { return m_cur_energy < 1; }
  bool IsAttackByNormalAttack() const { return m_damage_skill_idx == 0; }
  // They draw a random number when the rate is above 0.
  bool CanImmuneControllDebuff() const;
  bool CanImmuneDebuff() const;
  int32_t GetCurTypeId() const { return round_buff_impact.change_to_twin ? m_twin_id : type_id; }
  // Before and after a target query: a charmed unit takes its own side for the enemy.
  void ReverseCampIfCharmed() {
    if (round_buff_impact.is_charmed_mute > 0) is_player = !is_player;
  }

  // -- Skills and gains
  RPGBattleSkill* GetFirstCastSkill() const;
  int32_t GetSkillCD(const RPGBattleSkill* skill) const;  // frames at the unit's present speed
  int32_t FinalAttackAddEnergy() const { return FinalEnergyOf(m_attack_add_energy); }
  int32_t FinalSkill1AddEnergy() const { return FinalEnergyOf(m_skill1_add_energy); }
  int32_t FinalSkill2AddEnergy() const { return FinalEnergyOf(m_skill2_add_energy); }
  int32_t FinalSkill3AddEnergy() const { return FinalEnergyOf(m_skill3_add_energy); }
  int32_t FinalSkill4AddEnergy() const { return FinalEnergyOf(m_skill4_add_energy); }
  int32_t GetFinalAddEnergy(int32_t energy) const;
  int32_t GetFinalAddHp(int32_t hp) const;

  // -- Damage
  // What the unit's buffs add to a hit, and the factor that they give it. Segment and skill may be absent.
  int32_t GetExtraDamage(LogicCharacter* attacker, LogicCharacter* target, BSMSkillSegment* segment,
                         RPGBattleSkill* skill);
  fp GetDamageMutiple(LogicCharacter* attacker, LogicCharacter* target, BSMSkillSegment* segment,
                      RPGBattleSkill* skill);
  void SetDamageInfo(EnumBSMAttackEffect effect, EnumBSMDamageCalculateMode mode);
  void ResetDamageInfo() { m_damage_skill_segment_idx = m_damage_skill_idx = -1; }
  void AddAttackTotalDamage(int32_t amount, int32_t skill_index);
  int32_t GetAttackTotalDamage(int32_t skill_index) const;
  int32_t TotalAttackDamage() const { return m_total_damage; }
  void AddSustainTotalDamage(int32_t amount) { m_total_sustain_damage += amount; }
  int32_t TotalSustainDamage() const;  // as the battle's statistics have it
  void SetNormalAttackDamage(int32_t amount);
  int32_t HighestNormalAttackDamage() const { return m_highest_damage < 0 ? 0 : m_highest_damage; }

  int32_t id = 0;       // in this battle
  int32_t type_id = 0;  // the key of its table rows
  bool is_player = false;
  bool is_dead = false;
  bool is_boss = false;
  bool is_summon_hero = false;
  int32_t m_star = 0;
  int32_t m_fetal_star = 0;
  bool is_auto_battle = false;
  fp mInitialPosOffsetX, mFindTargetPosOffsetX;  // as seen from the left side
  bool is_titan = false;
  EnumTitanElementType m_titan_element = EnumTitanElementType::None;
  ShapeType range_type{};
  fp main_scale = fp::_1, twin_scale = fp::_1;
  BattleLine m_battle_line{};
  int32_t m_position_priority = 0;
  fp m_attack_range_x, m_attack_range_y;
  fp m_sputtering_range_x, m_sputtering_range_z;
  fp m_real_attack_range_x;
  fp m_move_speed, m_outside_battle_move_speed;
  int32_t m_pos = 0;  // the slot, from 1
  std::optional<Vector3Fix> m_init_pos;
  int32_t mModelAngle = 0, mfaceAngle = 0;
  Vector3Fix mFaceDir;
  EnumProfession professions{};
  std::optional<Vector3Fix> mFindTargetPos;
  fp m_warning_range;
  fp m_soldier_factor;
  bool is_teleporting = false;
  EnumCharacterType character_type{};
  EnumMainProperty m_main_property{};
  int32_t m_real_start_health_percent = 0;
  int32_t m_real_power = 0, m_real_agile = 0, m_real_intelligence = 0;
  int32_t m_real_max_hp = 0;
  int32_t m_max_energy = 0;
  int32_t m_real_physical_attack = 0, m_real_magic_attack = 0;
  int32_t m_real_physical_defense = 0, m_real_magic_defense = 0;
  int32_t m_real_dodge = 0;
  int32_t m_real_critical = 0;
  int32_t m_real_steal_life_ratio = 0;
  int32_t m_real_spell_penetration = 0, m_real_armor_penetration = 0;
  int32_t m_accelerate_skill = 0;
  int32_t m_critical_damage = 0;
  int32_t m_physical_damage_decrease_ratio = 0, m_magic_damage_decrease_ratio = 0;
  int32_t m_hit_ratio = 0;
  fp mInjuryRecoveryEnergyAddition = fp::_1;
  int32_t mCritDamageAdditon = 0;
  int32_t m_normal_attack_max_target_num = 0;
  int32_t m_attack_add_energy = 0;
  int32_t m_skill1_add_energy = 0, m_skill2_add_energy = 0, m_skill3_add_energy = 0, m_skill4_add_energy = 0;
  int32_t interrupt_damage_hp_percent = 0, interrupt_chance = 0;  // of the normal attack, in percent
  fp m_attack_energy_factor = fp::_1;
  LogicBattleManager* const mLogicBattleManager;
  int32_t m_loss_hp_add_energy = 0;
  int32_t m_kill_enemy_add_energy = 0;
  EnumCampType m_camp_type{};
  std::vector<RPGBattleSkill*> m_skill_list;  // the first is the ultimate
  RPGBattleSkill* m_normal_attack = nullptr;
  RPGBattleSkill* mEquipSkill = nullptr;  // may be absent
  RPGBattleSkill* m_die_skill = nullptr;
  std::vector<RPGBattleSkill*> m_tree_skill;
  std::vector<BSMBuffBase*> buff_list;  // in the order of adding
  BSMBuffImpact round_buff_impact;
  int32_t m_real_cur_hp = 0;
  int32_t m_cur_energy = 0;
  int32_t m_die_energy = 0;  // what it had when it died
  std::string m_icon_name, m_camp_icon, m_stage_bg_icon;
  int32_t m_star_num = 0;
  int32_t m_level = 0;
  int32_t m_force = 0;
  bool m_reviving = false;
  std::string m_deform;  // a boss's changed form
  int32_t m_twin_id = -1;
  RPGBattleSkill* m_twin_normal_attack = nullptr;
  std::vector<RPGBattleSkill*> m_twin_skill_list;
  std::vector<RPGBattleSkill*> m_main_artifact_skill_list;
  bool is_force_moving = false;
  EnumBSMAttackEffect LastDamageAttackEffect{};  // of the damage it took last
  EnumBSMDamageCalculateMode LastDamageCalculateMode{};
  fp m_battle_for_suppress_ratio = fp::minus_one;
  int32_t cd_speed_up_factor = 10000;
  int32_t m_total_sustain_damage = 0;
  int32_t m_total_damage = 0;
  Engine::Dictionary<int32_t, int32_t> m_skill_idx_2_total_damage_dict;
  int32_t m_damage_skill_segment_idx = -1;  // of the damage that is being dealt to it
  int32_t m_damage_skill_idx = -1;
  int32_t AttackCount = 0, BeAttackCount = 0, ReleaseAtiveSkillCount = 0;
  int32_t m_highest_damage = -1;

 private:
  int32_t FinalEnergyOf(int32_t energy) const;
};
