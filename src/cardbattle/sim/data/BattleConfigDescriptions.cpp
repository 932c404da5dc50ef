/*
 * Ties the configuration structs to the text they are read from. Two conversions come first, one
 * for fixed-point numbers and one for sets of ids; the Describe functions then list the members of
 * each struct. No key is written out as a string: the member's own name serves, so renaming a
 * member changes the key it is read from. The conversions have to stand above the functions that
 * use them, because a template specialisation must be declared before the first use that would
 * instantiate the general one.
 */
#include <cmath>

#include "cardbattle/sim/data/BattleConfig.h"
#include "engine/values/Fields.h"

// The keys of the text "rpg_battle_config". What becomes of a value follows from the member that takes it.

namespace Engine {

// Distances and times stand there as whole ten-thousandths.
template <>
struct Conversion<fp> {
  // The text holds an integer although the member is a fraction, so the kind names what stands in
  // the text.
  static constexpr Type::Kind kind = Type::Kind::Integer;
  // Rounds to the nearest ten-thousandth. A value stored just under 0.29 gives about 2899.99 and
  // is written as 2900, where a plain cast would cut it to 2899. The result has to fit into 32
  // bits, which limits values to about 214748 on either side of 0.
  static Value To(fp value) { return static_cast<int32_t>(std::lround(value.AsDouble() * 10000)); }
  // The number becomes fp before the division, so the fraction survives: 12500 gives 1.25, where
  // an integer division would give 1. The bounds passed along are those of a 32-bit integer, the
  // same type that To writes.
  static fp From(const Value& value) { return fp(IntegerFrom(value, INT32_MIN, INT32_MAX)) / fp::_10000; }
};

// Ids stand there as numbers. Skills know theirs as strings.
template <>
struct Conversion<std::unordered_set<std::string>> {
  static constexpr Type::Kind kind = Type::Kind::List;
  // The ids come out in the set's own order, which is unspecified, so two texts written from equal
  // sets may differ in their order.
  static Value To(const std::unordered_set<std::string>& ids) { return List({ids.begin(), ids.end()}); }
  static std::unordered_set<std::string> From(const Value& value) {
    std::unordered_set<std::string> ids;
    // A null counts as an empty set, and returning here keeps the lines below from asking it for a
    // list.
    if (value.IsNull()) return ids;
    // Each id is stored as text, so the number 1001 is found as "1001". An id that appears twice
    // is kept once.
    for (const Value& id : value.Get<List>().Items()) ids.insert(id.Text());
    return ids;
  }
};

}  // namespace Engine

// Both coordinates are fp, so a position of 35000 and -5000 in the text becomes 3.5 and -0.5 map
// units. The members are passed as template arguments, so a name that the struct does not have
// fails to compile.
void RPGBattleArmyPos::Describe(Engine::TypeInfo<RPGBattleArmyPos>& type) {
  using R = RPGBattleArmyPos;
  Engine::DescribeFields<&R::x, &R::y>(type);
}
// Both members are integers and are taken unscaled. The type is not compared with the enum here.
void RPGBattlePVEMapType::Describe(Engine::TypeInfo<RPGBattlePVEMapType>& type) {
  using R = RPGBattlePVEMapType;
  Engine::DescribeFields<&R::map_id, &R::type>(type);
}
// Both are fp and therefore scaled: -35000 becomes -3.5.
void RPGBattleMapLeftDownPoint::Describe(Engine::TypeInfo<RPGBattleMapLeftDownPoint>& type) {
  using R = RPGBattleMapLeftDownPoint;
  Engine::DescribeFields<&R::left_loc, &R::down_loc>(type);
}
// Ids, so they are integers and stay as they are in the text.
void RPGBattlePlayIdleWhenDie::Describe(Engine::TypeInfo<RPGBattlePlayIdleWhenDie>& type) {
  using R = RPGBattlePlayIdleWhenDie;
  Engine::DescribeFields<&R::floor_id, &R::card_id>(type);
}
// Makes a row an object with the single key "list". RPGBattleAttackPositionConfig has the same
// form in the text, but its numbers are fp, so 5 stays 5 in this one and becomes 0.0005 in the
// other.
void RPGBattleAttackPointLists::Describe(Engine::TypeInfo<RPGBattleAttackPointLists>& type) {
  using R = RPGBattleAttackPointLists;
  Engine::DescribeFields<&R::list>(type);
}
// The members are lists of RPGBattleAttackPointLists, whose own Describe covers the rows inside
// them.
void RPGBattleAttackPoints::Describe(Engine::TypeInfo<RPGBattleAttackPoints>& type) {
  using R = RPGBattleAttackPoints;
  Engine::DescribeFields<&R::no_front, &R::one_to_three_front, &R::four_to_five_front>(type);
}
// Follows the order of the declarations in the struct, which makes the two lists easy to compare
// when a member is added or removed. The compiler notices a removed member that is still listed
// here, but not a new one that is left out.
void RPGBattleMapData::Describe(Engine::TypeInfo<RPGBattleMapData>& type) {
  using R = RPGBattleMapData;
  // One list mixes integers, fractions, strings, lists and nested structs. The type of each member
  // selects its conversion, so nothing here has to say which numbers are scaled.
  Engine::DescribeFields<
      &R::pve_map_type_list, &R::pve_map_left_down_point, &R::pvp_map_left_down_point,
      &R::great_arena_map_left_down_point, &R::unit_length, &R::unit_width, &R::move_spped,
      &R::outside_battle_move_spped, &R::titan_move_spped, &R::pve_map_horizontal_unit_num,
      &R::pvp_map_horizontal_unit_num, &R::pve_camera_init_pos_x, &R::pvp_camera_init_pos_x, &R::map_vertical_unit_num,
      &R::army_matrix_horizontal_unit_num, &R::area_horizontal_unit_num, &R::area_vertical_unit_num,
      &R::z_axis_conversion_radio, &R::alert_begin_distance, &R::alert_distance, &R::move_attack_begin_distance,
      &R::backgroud_parallax_scale_outside, &R::backgroud_parallax_reduction_factor_outside,
      &R::backgroud_parallax_smoothing_outside, &R::backgroud_parallax_scale_inside,
      &R::backgroud_parallax_reduction_factor_inside, &R::backgroud_parallax_smoothing_inside,
      &R::pvp_waves_reference_centre_points, &R::pve_waves_reference_centre_points,
      &R::foreign_land_master__waves_reference_centre_points, &R::pvp_waves_camera_wait_time,
      &R::pve_waves_camera_wait_time, &R::pvp_waves_camera_move_interval, &R::pve_waves_camera_move_interval,
      &R::pvp_waves_camera_move_curve, &R::pve_waves_camera_move_curve, &R::pvp_right_move_to_init_wait_time,
      &R::pve_right_move_to_init_wait_time, &R::left_initial_position, &R::foreign_land_master_left_initial_position,
      &R::right_initial_position, &R::alliance_hunt_right_initial_position,
      &R::foreign_land_master_right_initial_position, &R::left_alert_position, &R::right_alert_position,
      &R::left_alert_random_relative_pos, &R::right_alert_random_relative_pos, &R::pvp_right_inital_coordinate_pos,
      &R::pve_right_initial_coordinate_pos, &R::dont_alert_num, &R::multiple_attack_range_front_line_addition,
      &R::multiple_attack_range_middle_line_addition, &R::multiple_attack_range_middle_line_addition_with_front,
      &R::multiple_attack_range_back_line_addition, &R::multiple_attack_range_back_line_addition_with_front,
      &R::multiple_attack_range_back_line_addition_with_middle,
      &R::multiple_attack_range_back_line_addition_with_front_and_middle, &R::left_attack_point_y_front_line_single,
      &R::left_attack_point_y_front_line_multiple, &R::left_attack_point_y_middle_line_single,
      &R::left_attack_point_y_middle_line_multiple, &R::left_attack_point_y_back_line_single,
      &R::left_attack_point_y_back_line_multiple, &R::right_attack_point_y_front_line_single,
      &R::right_attack_point_y_front_line_multiple, &R::right_attack_point_y_middle_line_single,
      &R::right_attack_point_y_middle_line_multiple, &R::right_attack_point_y_back_line_single,
      &R::right_attack_point_y_back_line_multiple, &R::front_line_need_update_attack_point_num,
      &R::middle_line_need_update_attack_point_num, &R::back_line_need_update_attack_point_num, &R::adjust_times_limit,
      &R::adjust_find_friends_x_distance_limit, &R::adjust_find_friends_y_distance_expect,
      &R::adjust_find_friends_y_distance_expect_to_close, &R::adjust_second_ruler_enemy_dis_limit,
      &R::wave_end_play_show_action_wait_time, &R::wave_end_begin_adjust_wait_time,
      &R::wave_end_finish_adjust_wait_time, &R::wave_end_move_xtoz, &R::refresh_show_cur_wave_wait_time,
      &R::battle_end_win_show_time, &R::battle_end_defeated_show_time, &R::battle_end_quit_show_time,
      &R::battle_end_time_out_show_time, &R::battle_end_win_wait_time, &R::battle_end_defeated_wait_time,
      &R::battle_end_quit_wait_time, &R::battle_end_time_out_wait_time, &R::battle_end_release_wait_time,
      &R::round_wait_time, &R::round_anim_name, &R::avtar_skill_can_press_effect_weak, &R::avtar_skill_can_press_effect,
      &R::avtar_skill_press_effect, &R::avatar_skill_none, &R::avatar_skill_full_to_weak, &R::avatar_skill_weak_to_full,
      &R::avatar_skill_cast, &R::avatar_skill_none_to_full, &R::avtar_skill_guide_effect, &R::boss_appear_pos,
      &R::boss_appear_wait_time, &R::other_wave_boss_appear_wait_time, &R::attack_points_new,
      &R::guide_special_role_list, &R::delay_show_victory_animation_after_win_action, &R::follow_range_x,
      &R::follow_range_y, &R::follow_delay, &R::special_use_energy_card_list, &R::attack_point_gap,
      &R::attackPointOffsetLeft, &R::attackPointOffsetRight, &R::allianceHuntAttackPointOffsetRight,
      &R::pvpLeftAttackPointOriginOffsetX, &R::pvpRightAttackPointOriginOffsetX>(type);
}
// An offset is a row of fp, so 10000 in the text is 1.
void RPGBattleAttackPositionConfig::Describe(Engine::TypeInfo<RPGBattleAttackPositionConfig>& type) {
  using R = RPGBattleAttackPositionConfig;
  Engine::DescribeFields<&R::list>(type);
}
// Three of the four are lists of integers. The start offsets are rows of their own, each an object
// with the key "list".
void RPGBattleHudConfig::Describe(Engine::TypeInfo<RPGBattleHudConfig>& type) {
  using R = RPGBattleHudConfig;
  Engine::DescribeFields<&R::hudLayer, &R::hudPos, &R::layerStartPosOffset, &R::layerHudMaxCount>(type);
}
// The last entry is the one member that uses the conversion for sets of ids.
// cannot_stop_skill_list also holds skills, but as a list of integers, so it keeps its order and
// its duplicates.
void RPGBattleAttackConfig::Describe(Engine::TypeInfo<RPGBattleAttackConfig>& type) {
  using R = RPGBattleAttackConfig;
  Engine::DescribeFields<
      &R::shake_camera_skills, &R::attack_extra_range_x, &R::status_bar_continue_duration, &R::status_bar_fade_duration,
      &R::status_bar_fade_ease, &R::status_bar_hp_wait_tween_time, &R::status_bar_hp_tween_speed,
      &R::status_bar_hp_tween_ease, &R::status_bar_position, &R::shield_bar_position, &R::shield_bar_continue_duration,
      &R::shield_bar_in_delay, &R::shield_bar_fade_in_delay, &R::shield_bar_fade_in_duration,
      &R::shield_bar_fade_in_ease, &R::shield_bar_out_delay, &R::shield_bar_fade_out_delay,
      &R::shield_bar_fade_out_duration, &R::shield_bar_fade_out_ease, &R::character_redden_duration,
      &R::character_redden_ease, &R::hero_focus_speed, &R::hero_scale_large_value, &R::hero_scale_large_duration,
      &R::hero_scale_large_ease, &R::hero_scale_small_duration, &R::hero_scale_small_ease,
      &R::penetrating_bullet_fly_distance, &R::hud_fade_out_duration, &R::hud_fade_out_ease, &R::hud_fade_in_duration,
      &R::hud_fade_in_ease, &R::hero_scale_delay_time, &R::hero_begin_active_skill_delay, &R::other_hero_resume_delay,
      &R::hero_scale_small_delay, &R::hud_fade_in_delay, &R::pvp_hero_scale_delay_time,
      &R::pvp_hero_begin_active_skill_delay, &R::pvp_hero_scale_small_delay, &R::hud_position, &R::bump_speed,
      &R::bump_ease, &R::bump_in_place_distance, &R::bump_in_place_duration, &R::bump_after_distance,
      &R::bump_after_speed, &R::bump_after_ease, &R::bump_after_in_place_duration, &R::bumped_back_distance,
      &R::bumped_back_speed, &R::bumped_back_ease, &R::bumped_back_duration, &R::bumpFollowTargetSpace,
      &R::blow_up_range_x, &R::blow_up_range_y, &R::blow_up_ease, &R::revive_delay_up, &R::revive_up_distance,
      &R::revive_up_duration, &R::revive_up_ease, &R::revive_stay_duration, &R::revive_down_duration,
      &R::revive_down_ease, &R::screen_half_length, &R::bump_screen_half_length, &R::buff_icon_column,
      &R::buff_icon_list_offset, &R::cannot_stop_skill_list, &R::right_main_artifact_buff_column, &R::focus_time_out,
      &R::double_speed_ultimate_skill_time_scale, &R::hudConfig, &R::ultimateSkillStartEffectDelay, &R::shineValue,
      &R::openSkillFaceDir, &R::ultimateSkillDarkColor, &R::ultimateSkillCharacterDarkValue,
      &R::ultimateSkillCharacterImprisonDelay, &R::skillInterruptedByDead>(type);
}
// Four lists of integer ids, all unscaled.
void RPGBattleGuideConfig::Describe(Engine::TypeInfo<RPGBattleGuideConfig>& type) {
  using R = RPGBattleGuideConfig;
  Engine::DescribeFields<&R::need_send_begin_move_camera_floor, &R::need_send_can_cast_skill_all_floor,
                         &R::need_send_move_camera_end_can_cast_skill_floor, &R::need_show_effect_avatar_role>(type);
}
// The starting point for reading the whole text: the three sections are structs with a Describe of
// their own, and the structs nested in those follow in the same way. The two numbers beside them
// are integers, so the version and the longest battle time are taken as written.
void RPGBattleConfigData::Describe(Engine::TypeInfo<RPGBattleConfigData>& type) {
  using R = RPGBattleConfigData;
  Engine::DescribeFields<&R::battle_map, &R::attack, &R::battle_guide, &R::version, &R::battle_end_last_most_time>(
      type);
}
