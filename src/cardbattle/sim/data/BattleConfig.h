/*
 * Declares the shape of the battle configuration as plain structs, with a few lookups on top.
 * RPGBattleConfigData is the root and holds three sections: the map, the attacks and the guide.
 * Each struct has a Describe that lists its members for the reader of the text, and a member's
 * type decides how its number is converted: fp is scaled, int32_t is taken as it stands.
 * RPGBattleConfig hands out the loaded root and its sections by const reference, so callers share
 * one copy and cannot change it through them.
 */
#pragma once

#include <string>
#include <unordered_set>

#include "cardbattle/sim/BattleTypes.h"
#include "cardbattle/sim/core/FixedVectors.h"
#include "engine/values/TypeInfoFwd.h"

// The battle's layout, times and distances from the text "rpg_battle_config", converted from its integers: positions
// and distances in map units, times in seconds. The misspelt names are those of the text's keys.

// A position in map units: x across, y in depth.
struct RPGBattleArmyPos {
  fp x, y;

  constexpr RPGBattleArmyPos() = default;
  constexpr RPGBattleArmyPos(fp x, fp y) : x(x), y(y) {}
  // Lets positions be written with whole map units: (3, 2) means 3 and 2 units, not
  // ten-thousandths. The scaling belongs to reading the text alone.
  constexpr RPGBattleArmyPos(int32_t x, int32_t y) : x(x), y(y) {}
  // Compares both coordinates exactly. With fixed-point numbers no tolerance comes into it.
  constexpr bool operator==(const RPGBattleArmyPos&) const = default;

  // Lists the members for the reader of the text. A member added to the struct has to be added to
  // that list too, or no value reaches it.
  static void Describe(Engine::TypeInfo<RPGBattleArmyPos>& type);
};

// One entry of pve_map_type_list. The type is kept as a bare number, so nothing in the struct
// keeps it within the enum.
struct RPGBattlePVEMapType {
  int32_t map_id = 0;
  int32_t type = 0;  // EnumPVEMapType

  static void Describe(Engine::TypeInfo<RPGBattlePVEMapType>& type);
};

// A corner of the map in map units. The map section holds one each for PVE, PVP and the great
// arena.
struct RPGBattleMapLeftDownPoint {
  fp left_loc, down_loc;

  static void Describe(Engine::TypeInfo<RPGBattleMapLeftDownPoint>& type);
};

// A pair of floor and card, as held by guide_special_role_list.
struct RPGBattlePlayIdleWhenDie {
  int32_t floor_id = 0;
  int32_t card_id = 0;

  static void Describe(Engine::TypeInfo<RPGBattlePlayIdleWhenDie>& type);
};

// A row wrapped in a struct of its own, because in the text each row is an object with the key
// "list" and not a bare array.
struct RPGBattleAttackPointLists {
  std::vector<int32_t> list;

  static void Describe(Engine::TypeInfo<RPGBattleAttackPointLists>& type);
};
// Lists of rows, so a number is reached as no_front[i].list[k]. The numbers are integers and are
// not scaled.
struct RPGBattleAttackPoints {
  std::vector<RPGBattleAttackPointLists> no_front, one_to_three_front, four_to_five_front;

  static void Describe(Engine::TypeInfo<RPGBattleAttackPoints>& type);
};

// The fp members have no initialiser here and rely on fp's own default, while the integers are set
// to 0 explicitly. Changing a member between fp and int32_t changes its meaning by a factor of
// 10000: 20000 in the text is 2 as fp and 20000 as int32_t.
struct RPGBattleMapData {
  std::vector<RPGBattlePVEMapType> pve_map_type_list;
  RPGBattleMapLeftDownPoint pve_map_left_down_point, pvp_map_left_down_point, great_arena_map_left_down_point;
  fp unit_length, unit_width, move_spped, outside_battle_move_spped, titan_move_spped;
  int32_t pve_map_horizontal_unit_num = 0, pvp_map_horizontal_unit_num = 0;
  fp pve_camera_init_pos_x, pvp_camera_init_pos_x;
  int32_t map_vertical_unit_num = 0, army_matrix_horizontal_unit_num = 0, area_horizontal_unit_num = 0,
          area_vertical_unit_num = 0;
  fp z_axis_conversion_radio, alert_begin_distance, alert_distance, move_attack_begin_distance,
      backgroud_parallax_scale_outside, backgroud_parallax_reduction_factor_outside,
      backgroud_parallax_smoothing_outside, backgroud_parallax_scale_inside, backgroud_parallax_reduction_factor_inside,
      backgroud_parallax_smoothing_inside;
  // The double underscore in the foreign land list belongs to its key, so it has to stay.
  std::vector<fp> pvp_waves_reference_centre_points, pve_waves_reference_centre_points,
      foreign_land_master__waves_reference_centre_points, pvp_waves_camera_wait_time, pve_waves_camera_wait_time,
      pvp_waves_camera_move_interval, pve_waves_camera_move_interval;
  // Curves are kept as text and are not interpreted here, unlike the times and distances around
  // them.
  std::vector<std::string> pvp_waves_camera_move_curve, pve_waves_camera_move_curve;
  std::vector<fp> pvp_right_move_to_init_wait_time, pve_right_move_to_init_wait_time;
  std::vector<RPGBattleArmyPos> left_initial_position, foreign_land_master_left_initial_position,
      right_initial_position, alliance_hunt_right_initial_position, foreign_land_master_right_initial_position,
      left_alert_position, right_alert_position, left_alert_random_relative_pos, right_alert_random_relative_pos;
  // Plain rows of numbers, not positions, although the names resemble those of the lists above.
  std::vector<fp> pvp_right_inital_coordinate_pos, pve_right_initial_coordinate_pos;
  int32_t dont_alert_num = 0;
  std::vector<fp> multiple_attack_range_front_line_addition, multiple_attack_range_middle_line_addition,
      multiple_attack_range_middle_line_addition_with_front, multiple_attack_range_back_line_addition,
      multiple_attack_range_back_line_addition_with_front, multiple_attack_range_back_line_addition_with_middle,
      multiple_attack_range_back_line_addition_with_front_and_middle;
  // From here the members come in pairs for each side and line, one number and one list. They are
  // integers, so the text gives them as they are, whereas the range additions above are scaled.
  int32_t left_attack_point_y_front_line_single = 0;
  std::vector<int32_t> left_attack_point_y_front_line_multiple;
  int32_t left_attack_point_y_middle_line_single = 0;
  std::vector<int32_t> left_attack_point_y_middle_line_multiple;
  int32_t left_attack_point_y_back_line_single = 0;
  std::vector<int32_t> left_attack_point_y_back_line_multiple;
  int32_t right_attack_point_y_front_line_single = 0;
  std::vector<int32_t> right_attack_point_y_front_line_multiple;
  int32_t right_attack_point_y_middle_line_single = 0;
  std::vector<int32_t> right_attack_point_y_middle_line_multiple;
  int32_t right_attack_point_y_back_line_single = 0;
  std::vector<int32_t> right_attack_point_y_back_line_multiple;
  // Counts, taken unscaled from the text.
  int32_t front_line_need_update_attack_point_num = 0, middle_line_need_update_attack_point_num = 0,
          back_line_need_update_attack_point_num = 0, adjust_times_limit = 0;
  fp adjust_find_friends_x_distance_limit, adjust_find_friends_y_distance_expect,
      adjust_find_friends_y_distance_expect_to_close, adjust_second_ruler_enemy_dis_limit,
      wave_end_play_show_action_wait_time, wave_end_begin_adjust_wait_time, wave_end_finish_adjust_wait_time,
      wave_end_move_xtoz;
  std::vector<fp> refresh_show_cur_wave_wait_time;
  // Seconds after the conversion: a show time of 1.5 stands in the text as 15000.
  fp battle_end_win_show_time, battle_end_defeated_show_time, battle_end_quit_show_time, battle_end_time_out_show_time,
      battle_end_win_wait_time, battle_end_defeated_wait_time, battle_end_quit_wait_time, battle_end_time_out_wait_time,
      battle_end_release_wait_time;
  std::vector<fp> round_wait_time;
  // RPGBattleConfig::GetAvatarEffectName hands out the five that start with avatar_skill. Those
  // that start with avtar_skill have to be read from here directly.
  std::string round_anim_name, avtar_skill_can_press_effect_weak, avtar_skill_can_press_effect,
      avtar_skill_press_effect, avatar_skill_none, avatar_skill_full_to_weak, avatar_skill_weak_to_full,
      avatar_skill_cast, avatar_skill_none_to_full, avtar_skill_guide_effect;
  std::vector<fp> boss_appear_pos;
  fp boss_appear_wait_time, other_wave_boss_appear_wait_time;
  RPGBattleAttackPoints attack_points_new;
  std::vector<RPGBattlePlayIdleWhenDie> guide_special_role_list;
  fp delay_show_victory_animation_after_win_action, follow_range_x, follow_range_y, follow_delay;
  // Card ids, so integers: as fp they would be divided by 10000.
  std::vector<int32_t> special_use_energy_card_list;
  fp attack_point_gap;
  // These keys are written in camel case in the text as well, so the mixed style has to stay.
  std::vector<fp> attackPointOffsetLeft, attackPointOffsetRight, allianceHuntAttackPointOffsetRight;
  fp pvpLeftAttackPointOriginOffsetX, pvpRightAttackPointOriginOffsetX;

  // Chooses between two of the three speeds; outside_battle_move_spped has to be read directly.
  fp GetMoveSpeed(bool is_titan) const { return is_titan ? titan_move_spped : move_spped; }
  EnumPVEMapType GetPVEMapType(int32_t map_id) const;  // an unknown map logs an error and gives None

  // What depends on the type of the map. Waves count from 1.
  Vector3Fix GetMapLeftDownPoint(EnumMapType map_type) const;
  // The lists come back by reference. Binding the result to a plain `auto` would copy the whole
  // list.
  const std::vector<RPGBattleArmyPos>& GetLeftInitialPosition(EnumMapType map_type) const;
  const std::vector<RPGBattleArmyPos>& GetRightInitialPosition(EnumMapType map_type) const;
  int32_t GetMapHorizontalUnitNum(EnumMapType map_type) const;
  fp GetCameraInitPosX(EnumMapType map_type) const;
  const std::vector<fp>& GetWavesReferenceCentrePoints(EnumMapType map_type) const;
  const std::vector<fp>& GetWavesCameraMoveInterval(EnumMapType map_type) const;
  const std::vector<std::string>& GetWavesCameraMoveCurve(EnumMapType map_type) const;
  const std::vector<fp>& GetRightInitalPos(EnumMapType map_type) const;
  fp GetCurCameraWaitTime(EnumMapType map_type, int32_t wave) const;
  fp GetCurRightWaitTime(EnumMapType map_type, int32_t wave) const;

  // What depends on a unit's position. `i` counts from 0; other lines than the first two are the back line.
  int32_t GetNeedUpdateNum(BattleLine line) const;
  int32_t GetLeftAttackPointY(BattleLine line, int32_t count, int32_t i) const;
  int32_t GetRightAttackPointY(BattleLine line, int32_t count, int32_t i) const;
  const RPGBattleArmyPos& GetAlertRandomRelativePos(bool is_player, int32_t i) const;
  const std::vector<fp>& GetMutipleAttackRangeAddition(BattleLine line, int32_t front, int32_t middle) const;
  // An enemy of this type that shall stand on at the end of this floor, for the sake of the guide.
  bool CheckNeedPlayIdleInstead(bool is_player, int32_t floor_id, int32_t card_id) const;

  static void Describe(Engine::TypeInfo<RPGBattleMapData>& type);
};

// An offset as a row of numbers.
struct RPGBattleAttackPositionConfig {
  // The type sets no length, so code that indexes the row has to know or check how many numbers it
  // has.
  std::vector<fp> list;

  static void Describe(Engine::TypeInfo<RPGBattleAttackPositionConfig>& type);
};

// Layers, places and counts are integers; only the rows in layerStartPosOffset are scaled.
struct RPGBattleHudConfig {
  std::vector<int32_t> hudLayer, hudPos;
  std::vector<RPGBattleAttackPositionConfig> layerStartPosOffset;
  std::vector<int32_t> layerHudMaxCount;

  static void Describe(Engine::TypeInfo<RPGBattleHudConfig>& type);
};

// Timings, distances and easings for showing attacks. Many durations have an easing beside them,
// which is kept as text and not checked here.
struct RPGBattleAttackConfig {
  std::vector<std::string> shake_camera_skills;
  fp attack_extra_range_x, status_bar_continue_duration, status_bar_fade_duration;
  std::string status_bar_fade_ease;
  fp status_bar_hp_wait_tween_time, status_bar_hp_tween_speed;
  std::string status_bar_hp_tween_ease;
  // The status bar has a single offset, the shield bar a list of them.
  RPGBattleAttackPositionConfig status_bar_position;
  std::vector<RPGBattleAttackPositionConfig> shield_bar_position;
  fp shield_bar_continue_duration, shield_bar_in_delay, shield_bar_fade_in_delay, shield_bar_fade_in_duration;
  std::string shield_bar_fade_in_ease;
  fp shield_bar_out_delay, shield_bar_fade_out_delay, shield_bar_fade_out_duration;
  std::string shield_bar_fade_out_ease;
  fp character_redden_duration;
  std::string character_redden_ease;
  fp hero_focus_speed, hero_scale_large_value, hero_scale_large_duration;
  std::string hero_scale_large_ease;
  fp hero_scale_small_duration;
  std::string hero_scale_small_ease;
  fp penetrating_bullet_fly_distance, hud_fade_out_duration;
  std::string hud_fade_out_ease;
  fp hud_fade_in_duration;
  std::string hud_fade_in_ease;
  fp hero_scale_delay_time, hero_begin_active_skill_delay, other_hero_resume_delay, hero_scale_small_delay,
      hud_fade_in_delay, pvp_hero_scale_delay_time, pvp_hero_begin_active_skill_delay, pvp_hero_scale_small_delay;
  std::vector<RPGBattleAttackPositionConfig> hud_position;
  fp bump_speed;
  std::string bump_ease;
  fp bump_in_place_distance, bump_in_place_duration, bump_after_distance, bump_after_speed;
  std::string bump_after_ease;
  fp bump_after_in_place_duration, bumped_back_distance, bumped_back_speed;
  std::string bumped_back_ease;
  fp bumped_back_duration, bumpFollowTargetSpace, blow_up_range_x, blow_up_range_y;
  std::string blow_up_ease;
  fp revive_delay_up, revive_up_distance, revive_up_duration;
  std::string revive_up_ease;
  fp revive_stay_duration, revive_down_duration;
  std::string revive_down_ease;
  fp screen_half_length, bump_screen_half_length;
  int32_t buff_icon_column = 0;
  std::vector<fp> buff_icon_list_offset;
  // Skill ids as integers, unlike skillInterruptedByDead below, which holds them as strings. An id
  // has to be converted before it is looked up in the other one.
  std::vector<int32_t> cannot_stop_skill_list;
  int32_t right_main_artifact_buff_column = 0;
  // Factors are scaled like times and distances: a time scale of 0.5 stands in the text as 5000.
  fp focus_time_out, double_speed_ultimate_skill_time_scale;
  RPGBattleHudConfig hudConfig;
  fp ultimateSkillStartEffectDelay, shineValue;
  bool openSkillFaceDir = false;
  std::string ultimateSkillDarkColor;
  fp ultimateSkillCharacterDarkValue, ultimateSkillCharacterImprisonDelay;
  // A set, so duplicates in the text collapse and the order of the ids is lost. Looking up a skill
  // does not walk through a list.
  std::unordered_set<std::string> skillInterruptedByDead;

  static void Describe(Engine::TypeInfo<RPGBattleAttackConfig>& type);
};

// The floors and roles for which a battle helps a beginner.
struct RPGBattleGuideConfig {
  std::vector<int32_t> need_send_begin_move_camera_floor;
  std::vector<int32_t> need_send_can_cast_skill_all_floor;
  std::vector<int32_t> need_send_move_camera_end_can_cast_skill_floor;
  std::vector<int32_t> need_show_effect_avatar_role;

  static void Describe(Engine::TypeInfo<RPGBattleGuideConfig>& type);
};

// The root of the text; the names of its members are the top-level keys.
struct RPGBattleConfigData {
  RPGBattleMapData battle_map;
  RPGBattleAttackConfig attack;
  RPGBattleGuideConfig battle_guide;
  int32_t version = 0;
  // An integer, unlike the other times: 90 seconds are written as 90 here, but as 900000 for an fp
  // member.
  int32_t battle_end_last_most_time = 0;  // whole seconds

  static void Describe(Engine::TypeInfo<RPGBattleConfigData>& type);
};

// The configuration is loaded at the first use and stays. Battles on other threads need it loaded before.
class RPGBattleConfig {
 public:
  static const RPGBattleConfigData& GetConfig();
  // Loads the text again and returns the result. Code that copied values out of the configuration
  // keeps the old ones.
  static const RPGBattleConfigData& ReloadConfig();
  static std::optional<std::string> FindFault();  // why it counts as empty
  // Goes through GetConfig, as the other two sections do, so asking for any section also causes
  // the first load.
  static const RPGBattleMapData& GetMapConfig() { return GetConfig().battle_map; }
  static const RPGBattleAttackConfig& GetAttackConfig() { return GetConfig().attack; }
  static const RPGBattleGuideConfig& GetGuideConfig() { return GetConfig().battle_guide; }

  static const std::string& GetAvatarEffectName(EnumAvatarEffectType type);
};
