/*
 * Writes the results and logs of a battle to files through the host, and turns the state of a unit
 * into text. The Print methods hand their text and a file ending to WriteFile, which puts the
 * ending behind a common base name. A dump starts at LogCharacter, which lets AddCard, AddSkill
 * and AddImpact append to one string. These give AddLines a list of member pointers, and TextOf
 * turns each value into text. CalculateResult sets StaticLogName, which belongs to the thread, so
 * battles on different threads keep their own names.
 */
#include "cardbattle/sim/BattleHost.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/unit/LogicCharacter.h"
#include "core/json/JSONObject.h"
#include "engine/values/Fields.h"
#include "engine/values/RecordJson.h"

// The files that developers read, and the dump of a unit.

thread_local std::string LogicBattleManager::StaticLogName;

// -- Files

std::string LogicBattleManager::GetLogFileName() const {
  // Without a name the host's time is asked for anew at each call, so files of one battle that are
  // written at different moments can get different base names. A set name holds them together.
  return StaticLogName.empty() ? BattleHost::Current().LocalTime() : StaticLogName;
}

// Once m_log_closed is set, the text is dropped without a message, for results as well as logs.
void LogicBattleManager::WriteFile(std::string_view ending, std::string_view text, bool append) const {
  // GetLogFileName returns a copy, so appending the ending leaves StaticLogName as it was.
  if (!m_log_closed) BattleHost::Current().WriteResultFile(GetLogFileName().append(ending), text, append);
}

void LogicBattleManager::PrintBattleResult(const RPGBattleEndDataModel& result) const {
  // Results are written without append, unlike the logs, as each text is a complete JSON document
  // and two in a row would not parse. The other overload uses a different ending, so the two forms
  // can lie side by side.
  WriteFile("_resultKing.json", Engine::ToJson(result), false);
}

void LogicBattleManager::PrintBattleResult(const JSONObject& result) const {
  WriteFile("_result.json", result.print(), false);
}

void LogicBattleManager::PrintLog() const {
  // The builder keeps its text after this, so a second call appends everything again, including
  // what the first call wrote.
  WriteFile("_log.txt", m_log_builder, true);
}

void LogicBattleManager::PrintDetailLog() const {
  WriteFile("_detail_log.txt", m_detail_log_builder, true);
}

// -- The dump

namespace {

// Picks the text form at compile time. Only the branch that fits is instantiated, so the last one
// has to accept just those types that convert to a string by themselves.
std::string TextOf(const auto& value) {
  using Value = std::remove_cvref_t<decltype(value)>;
  // This has to come before the integral branch, because bool is an integral type too and would be
  // printed as 1 or 0. Enums need their own branch, since an enum class does not convert to a
  // number implicitly; a value of 3 is printed as "3".
  if constexpr (std::is_same_v<Value, bool>)
    return value ? "True" : "False";
  else if constexpr (std::is_same_v<Value, fp>)
    return value.ToString();
  else if constexpr (std::is_enum_v<Value>)
    return std::to_string(static_cast<int32_t>(value));
  else if constexpr (std::is_integral_v<Value>)
    return std::to_string(value);
  else
    return value;
}

// "m_pos: 3" for each member.
template <auto... Members>
void AddLines(std::string& text, const auto& record) {
  ((text.append(Engine::MemberName<Members>()) += ": " + TextOf(record.*Members) + "\n"), ...);
}

// The fold in AddLines runs from left to right, so the order of this list is the order of the
// lines. A new field of the card shows up in the dump only after it is added here.
void AddCard(std::string& text, const RPGBattleCard& card) {
  using C = RPGBattleCard;
  // Numbers of type fp go through their own ToString and not through a float, so the dump shows
  // the fixed-point value that the battle calculates with.
  AddLines<&C::id, &C::type_id, &C::is_player, &C::is_dead, &C::is_boss, &C::is_summon_hero, &C::m_star,
           &C::m_fetal_star, &C::is_auto_battle, &C::mInitialPosOffsetX, &C::mFindTargetPosOffsetX, &C::is_titan,
           &C::m_titan_element, &C::range_type, &C::main_scale, &C::twin_scale, &C::m_battle_line,
           &C::m_position_priority, &C::m_attack_range_x, &C::m_attack_range_y, &C::m_sputtering_range_x,
           &C::m_sputtering_range_z, &C::m_real_attack_range_x, &C::m_move_speed, &C::m_outside_battle_move_speed,
           &C::m_pos, &C::mModelAngle, &C::mfaceAngle, &C::professions, &C::m_warning_range, &C::m_soldier_factor,
           &C::is_teleporting, &C::character_type, &C::m_main_property, &C::m_real_start_health_percent,
           &C::m_real_power, &C::m_real_agile, &C::m_real_intelligence, &C::m_real_max_hp, &C::m_max_energy,
           &C::m_real_physical_attack, &C::m_real_magic_attack, &C::m_real_physical_defense, &C::m_real_magic_defense,
           &C::m_real_dodge, &C::m_real_critical, &C::m_real_steal_life_ratio, &C::m_real_spell_penetration,
           &C::m_real_armor_penetration, &C::m_accelerate_skill, &C::m_critical_damage,
           &C::m_physical_damage_decrease_ratio, &C::m_magic_damage_decrease_ratio, &C::m_hit_ratio,
           &C::mInjuryRecoveryEnergyAddition, &C::mCritDamageAdditon, &C::m_normal_attack_max_target_num,
           &C::m_attack_add_energy, &C::m_skill1_add_energy, &C::m_skill2_add_energy, &C::m_skill3_add_energy,
           &C::m_skill4_add_energy, &C::interrupt_damage_hp_percent, &C::interrupt_chance, &C::m_attack_energy_factor,
           &C::m_loss_hp_add_energy, &C::m_kill_enemy_add_energy, &C::m_camp_type, &C::m_real_cur_hp, &C::m_cur_energy,
           &C::m_die_energy>(text, card);
}

// Takes a single skill, and LogCharacter calls it once for the normal attack and once for each
// entry of the skill list.
void AddSkill(std::string& text, const RPGBattleSkill& skill) {
  using S = RPGBattleSkill;
  AddLines<&S::skill_id, &S::skill_level, &S::skill_index, &S::combo_skill_index, &S::skill_type, &S::target_camp,
           &S::calc_mode, &S::range_type, &S::is_continous_cast, &S::recover_enemy_energy, &S::is_artifact_skill,
           &S::is_die_skill, &S::affectedByAccelerate, &S::mustWalkToNormalAttackRange, &S::m_start_cd, &S::m_init_cd,
           &S::m_general_cd, &S::cd_factor, &S::failure_probability, &S::is_failure, &S::m_cur_cd,
           &S::m_in_cast_first_cast_init_cd, &S::m_cur_cd_elpase_time, &S::m_cur_wave_has_casted, &S::m_have_cd,
           &S::m_cast_at_first, &S::m_muted_num, &S::is_twin_skill, &S::is_real_active_skill>(text, skill);
  // The blank line parts one skill from the next, as they all have the same member names.
  text += "\n";
}

// Prints switches that are off and values of zero as well, so two dumps have the same lines in the
// same order and can be compared line by line.
void AddImpact(std::string& text, const BSMBuffImpact& impact) {
  using I = BSMBuffImpact;
  AddLines<&I::disable_ultimate_skill, &I::enhance_totem_cure_value, &I::shelter_hp_least_friend,
           &I::shelter_decrease_damage_ratio, &I::shelter_transfer_damage_ratio, &I::is_immune_debuff,
           &I::is_immune_controll_debuff, &I::is_immune_damage, &I::is_immune_magic_damage,
           &I::is_immune_physical_damage, &I::is_immune_remote_damage, &I::is_immune_close_damage, &I::is_forbidon_heal,
           &I::immune_debuff_rate, &I::immune_controll_debuff_rate, &I::damage_reduction, &I::add_received_damage,
           &I::decrease_attaker_damage, &I::decrease_attacker_physical_damage, &I::decrease_attacker_magical_damage,
           &I::normal_extra_attack_range_x, &I::normal_extra_attack_range_z, &I::water_mask_damage,
           &I::water_mask_damage_percent, &I::friend_add_energy_count, &I::change_to_twin, &I::is_blowed_up,
           &I::is_dizzy, &I::is_frozen, &I::is_hypnosis, &I::is_exile, &I::is_interrupt, &I::is_watermarked,
           &I::is_sleep, &I::ignore_shield, &I::ignore_defence, &I::ignore_immune_damage, &I::immune_defence,
           &I::m_magic_damage_decrease_ratio, &I::m_power, &I::m_agile, &I::m_intelligence, &I::m_physical_attack,
           &I::m_physical_attack_value, &I::m_magic_attack, &I::m_magic_attack_value, &I::m_physical_defense,
           &I::m_physical_defense_value, &I::m_sum_physical_damage_multiple, &I::m_sum_magical_damage_multiple,
           &I::m_sum_receive_physical_damage_multiple, &I::m_sum_receive_magical_damage_multiple, &I::m_magic_defense,
           &I::m_magic_defense_value, &I::m_dodge, &I::m_spell_penetration, &I::m_armor_penetration, &I::m_critical,
           &I::m_steal_life_ratio, &I::m_fox_fire_flag, &I::m_slow_down_move_speed, &I::m_max_hp,
           &I::m_skill_speed_increase_value, &I::m_skill_speed_slowdown_value, &I::is_blind, &I::m_taunt_id,
           &I::m_forbid_selected, &I::m_forbid_single_attack, &I::m_imprison, &I::m_cant_move, &I::m_cant_attack,
           &I::m_cant_rotate, &I::m_form, &I::followAtRight, &I::m_loss_hp_add_energy_rate,
           &I::evil_atk_interval_decrease_to, &I::evil_atk_decrease_energy, &I::evil_interrupt_target_rate,
           &I::evil_select_target_again, &I::increase_evil_duration, &I::m_revive_type, &I::weakness_value,
           &I::skill_use_count, &I::skill_use_trigger_buff_count, &I::is_charmed, &I::is_charmed_mute,
           &I::is_weakness_marked_mute, &I::cure_improve, &I::addContinousDamageAndSuckDamage, &I::cant_destroy_totem,
           &I::sucking_blood_continue_to_exist_when_die, &I::sucked_mute, &I::m_decrease_energy_recover_factor,
           &I::m_decrease_physical_damage_factor, &I::m_decrease_magical_damage_factor, &I::m_min_hp,
           &I::m_normal_attack_target, &I::ignore_dodge, &I::cant_dodge, &I::m_critical_damage,
           &I::m_add_hp_increase_factor, &I::m_hit_ratio>(text, impact);
}

}  // namespace

// Builds three sections, headed in Chinese: attributes of the unit, attributes of its skills, and
// the influence of its buffs. The card, its normal attack and the entries of the skill list are
// dereferenced without a check, so the unit has to be fully set up before it is dumped.
std::string LogicBattleManager::LogCharacter(const LogicCharacter* character) {
  const RPGBattleCard& card = *character->m_card;
  std::string text = "角色属性\n";
  AddCard(text, card);
  text += "技能属性\n";
  // The normal attack is a field of its own on the card, so it is added apart from m_skill_list
  // and comes first.
  AddSkill(text, *card.m_normal_attack);
  for (const RPGBattleSkill* skill : card.m_skill_list) AddSkill(text, *skill);
  text += "buff影响\n";
  // Shows the combined round_buff_impact of the card, not the single buffs that are in its
  // buff_list.
  AddImpact(text, card.round_buff_impact);
  return text;
}

// Joins the three numbers with commas and no spaces, each in the form that FloatToIntString gives
// it.
std::string LogicBattleManager::Vector3ToString(const Vector3Fix& vec3) {
  using LogicBattleUtil::FloatToIntString;
  return FloatToIntString(vec3.x) + "," + FloatToIntString(vec3.y) + "," + FloatToIntString(vec3.z);
}

std::string LogicBattleManager::Vec3ListToString(const std::vector<Vector3Fix>& vec3_list) {
  std::string text;
  // A semicolon follows each point, the last one too: two points give "x,y,z;x,y,z;". A reader
  // that splits at semicolons gets an empty piece at the end. An empty list gives an empty text.
  for (const Vector3Fix& vec3 : vec3_list) text += Vector3ToString(vec3) + ";";
  return text;
}
