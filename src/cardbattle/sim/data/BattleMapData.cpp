/*
 * Picks map settings for a battle by map type, line, side or wave, from fields the config object
 * already holds. The lookups change nothing, so they can be called in any order. A list returned
 * by reference is the config's own and stays valid no longer than that object. Single entries are
 * read with at(), so an index outside the list throws std::out_of_range.
 */
#include "base/runtime/GameMistakes.h"
#include "cardbattle/sim/data/BattleConfig.h"

namespace {

// The three lines' values, in the order that all these lookups share.
template <class T>
const T& OfLine(BattleLine line, const T& front, const T& middle, const T& back) {
  // The back line is also the fallback: a value that is neither MiddleLine nor FrontLine gets it.
  // The result refers to an argument, so callers should pass fields and not temporaries.
  return line == BattleLine::MiddleLine ? middle : line == BattleLine::FrontLine ? front : back;
}

}  // namespace

// Searches from the start, so the first of two entries with the same map_id wins. An unknown id is
// logged and gives None, which callers have to expect.
EnumPVEMapType RPGBattleMapData::GetPVEMapType(int32_t map_id) const {
  for (const RPGBattlePVEMapType& map : pve_map_type_list) {
    if (map.map_id == map_id) return static_cast<EnumPVEMapType>(map.type);
  }
  LogMistake("ERROR!!! Dont have such map id!!!");
  return EnumPVEMapType::None;
}

// Types other than PVE and GreatArena, ForeignLandMaster among them, use the PVP corner. The
// height, y, is 0.
Vector3Fix RPGBattleMapData::GetMapLeftDownPoint(EnumMapType map_type) const {
  const RPGBattleMapLeftDownPoint& corner = map_type == EnumMapType::PVE          ? pve_map_left_down_point
                                            : map_type == EnumMapType::GreatArena ? great_arena_map_left_down_point
                                                                                  : pvp_map_left_down_point;
  return {corner.left_loc, fp::_0, corner.down_loc};
}

const std::vector<RPGBattleArmyPos>& RPGBattleMapData::GetLeftInitialPosition(EnumMapType map_type) const {
  return map_type == EnumMapType::ForeignLandMaster ? foreign_land_master_left_initial_position : left_initial_position;
}

const std::vector<RPGBattleArmyPos>& RPGBattleMapData::GetRightInitialPosition(EnumMapType map_type) const {
  return map_type == EnumMapType::ForeignLandMaster ? foreign_land_master_right_initial_position
                                                    : right_initial_position;
}

int32_t RPGBattleMapData::GetMapHorizontalUnitNum(EnumMapType map_type) const {
  return map_type == EnumMapType::PVE ? pve_map_horizontal_unit_num : pvp_map_horizontal_unit_num;
}

fp RPGBattleMapData::GetCameraInitPosX(EnumMapType map_type) const {
  return map_type == EnumMapType::PVE ? pve_camera_init_pos_x : pvp_camera_init_pos_x;
}

const std::vector<fp>& RPGBattleMapData::GetWavesReferenceCentrePoints(EnumMapType map_type) const {
  // ForeignLandMaster has to be tested first, since the PVE test below would send it to the PVP
  // list.
  if (map_type == EnumMapType::ForeignLandMaster) return foreign_land_master__waves_reference_centre_points;
  return map_type == EnumMapType::PVE ? pve_waves_reference_centre_points : pvp_waves_reference_centre_points;
}

const std::vector<fp>& RPGBattleMapData::GetWavesCameraMoveInterval(EnumMapType map_type) const {
  return map_type == EnumMapType::PVE ? pve_waves_camera_move_interval : pvp_waves_camera_move_interval;
}

const std::vector<std::string>& RPGBattleMapData::GetWavesCameraMoveCurve(EnumMapType map_type) const {
  return map_type == EnumMapType::PVE ? pve_waves_camera_move_curve : pvp_waves_camera_move_curve;
}

const std::vector<fp>& RPGBattleMapData::GetRightInitalPos(EnumMapType map_type) const {
  return map_type == EnumMapType::PVE ? pve_right_initial_coordinate_pos : pvp_right_inital_coordinate_pos;
}

fp RPGBattleMapData::GetCurCameraWaitTime(EnumMapType map_type, int32_t wave) const {
  // Waves count from 1, so wave 1 reads entry 0. Wave 0 would become the largest size_t, and at()
  // throws for it.
  return (map_type == EnumMapType::PVE ? pve_waves_camera_wait_time : pvp_waves_camera_wait_time).at(wave - 1);
}

fp RPGBattleMapData::GetCurRightWaitTime(EnumMapType map_type, int32_t wave) const {
  return (map_type == EnumMapType::PVE ? pve_right_move_to_init_wait_time : pvp_right_move_to_init_wait_time)
      .at(wave - 1);
}

int32_t RPGBattleMapData::GetNeedUpdateNum(BattleLine line) const {
  return OfLine(line, front_line_need_update_attack_point_num, middle_line_need_update_attack_point_num,
                back_line_need_update_attack_point_num);
}

int32_t RPGBattleMapData::GetLeftAttackPointY(BattleLine line, int32_t count, int32_t i) const {
  // A lone unit on a line has a value of its own, and i is ignored. For other counts i is the
  // place in the line's list, from 0: i 2 needs a list of at least three entries.
  return count == 1 ? OfLine(line, left_attack_point_y_front_line_single, left_attack_point_y_middle_line_single,
                             left_attack_point_y_back_line_single)
                    : OfLine(line, left_attack_point_y_front_line_multiple, left_attack_point_y_middle_line_multiple,
                             left_attack_point_y_back_line_multiple)
                          .at(i);
}

int32_t RPGBattleMapData::GetRightAttackPointY(BattleLine line, int32_t count, int32_t i) const {
  return count == 1 ? OfLine(line, right_attack_point_y_front_line_single, right_attack_point_y_middle_line_single,
                             right_attack_point_y_back_line_single)
                    : OfLine(line, right_attack_point_y_front_line_multiple, right_attack_point_y_middle_line_multiple,
                             right_attack_point_y_back_line_multiple)
                          .at(i);
}

const RPGBattleArmyPos& RPGBattleMapData::GetAlertRandomRelativePos(bool is_player, int32_t i) const {
  return (is_player ? left_alert_random_relative_pos : right_alert_random_relative_pos).at(i);
}

const std::vector<fp>& RPGBattleMapData::GetMutipleAttackRangeAddition(BattleLine line, int32_t front,
                                                                       int32_t middle) const {
  // The middle line looks at front, the back line at both counts. With front 0 and middle 2, the
  // back line gets the list with_middle; with 1 and 1, the one with_front_and_middle.
  if (line == BattleLine::FrontLine) return multiple_attack_range_front_line_addition;
  if (line == BattleLine::MiddleLine) {
    return front >= 1 ? multiple_attack_range_middle_line_addition_with_front
                      : multiple_attack_range_middle_line_addition;
  }
  if (front >= 1) {
    return middle >= 1 ? multiple_attack_range_back_line_addition_with_front_and_middle
                       : multiple_attack_range_back_line_addition_with_front;
  }
  return middle >= 1 ? multiple_attack_range_back_line_addition_with_middle : multiple_attack_range_back_line_addition;
}

bool RPGBattleMapData::CheckNeedPlayIdleInstead(bool is_player, int32_t floor_id, int32_t card_id) const {
  // Player units are ruled out before the search. For others an entry must match both the floor
  // and the card.
  if (is_player) return false;
  for (const RPGBattlePlayIdleWhenDie& role : guide_special_role_list) {
    if (role.floor_id == floor_id && role.card_id == card_id) return true;
  }
  return false;
}
