#pragma once

#include <span>
#include <string>

#include "cardbattle/sim/data/BattleConfig.h"

// The field as a grid of cells, one unit length wide (x) and one unit width deep (z), and for each wave the positions
// from which both sides' formations are laid out.
class RPGBattleMapModel {
 public:
  // The settings hold an entry for each wave in their per-wave lists.
  void InitMap(const RPGBattleMapData& settings, EnumMapType mapType, int32_t map_id, int32_t rightWaves);

  fp GetCameraPosXByIndex(int32_t index) const { return m_camera_pos_x.at(index) + fp::_0_50; }

  EnumMapType m_map_type{};
  int32_t m_map_id = 0;
  EnumPVEMapType m_pve_map_type{};
  Vector3Fix m_map_coordinate_origin;
  int32_t m_map_horizontal_unit_num = 0;
  int32_t m_map_vertial_unit_num = 0;
  int32_t m_army_matrix_horizontal_unit_num = 0;
  fp m_unit_length, m_unit_width;
  int32_t m_area_horizontal_unit_num = 0, m_area_vertical_unit_num = 0;
  std::vector<fp> m_waves_reference_centre_points;
  std::vector<fp> m_right_initial_coordinate_pos;
  int32_t m_right_waves = 0;
  std::vector<Vector3Fix> m_left_init_coordinate_origin, m_right_init_coordinate_origin;
  std::vector<Vector3Fix> m_left_move_alert_coordinate_origin, m_right_move_alert_coordinate_origin;
  std::vector<Vector3Fix> m_left_alert_coordinate_origin, m_right_alert_coordinate_origin;
  std::vector<Vector3Fix> m_left_move_attack_coordinate_origin, m_right_move_attack_coordinate_origin;
  std::vector<Vector3Fix> m_left_attack_coordinate_origin, m_right_attack_coordinate_origin;
  std::vector<fp> m_camera_pos_x;
  std::vector<fp> m_camera_move_interval;
  std::vector<std::string> m_camera_move_ease;
  Vector3Fix m_left_coordinate_origin, m_right_coordinate_origin;  // of the first wave
};

// Positions on the grid, and the names of the map's assets.
namespace RPGBattleMapUtil {

// Also moves a position by some cells.
Vector3Fix ConvertArmyPosToMapPos(const RPGBattleMapData& settings, const RPGBattleArmyPos& pos,
                                  const Vector3Fix& coordinate_origin);
RPGBattleArmyPos ConvertMapPosToArmyPosInt(const RPGBattleMapData& settings, const Vector3Fix& pos,
                                           const Vector3Fix& coordinate_origin);  // whole cells, toward zero
bool InSameArea(const RPGBattleMapData& settings, const Vector3Fix& a, const Vector3Fix& b,
                const Vector3Fix& coordinate_origin);

// In cells.
fp GetDistanceX(const Vector3Fix& a, const Vector3Fix& b, const LogicBattleManager& manager);
fp GetDistanceZ(const Vector3Fix& a, const Vector3Fix& b, const LogicBattleManager& manager);

// How crowded a position is: for the friends within the range in depth, the more the closer they stand (below) or the
// further apart (over) than they should. The friends are given by their positions in the formation.
int64_t CalVarianceByDisZBelowRange(const RPGBattleMapData& settings, const Vector3Fix& centre,
                                    std::span<const Vector3Fix> friends, fp range, const LogicBattleManager& manager);
int64_t CalVarianceByDisZOverRange(const RPGBattleMapData& settings, const Vector3Fix& centre,
                                   std::span<const Vector3Fix> friends, fp range, const LogicBattleManager& manager);

int32_t GetMapId(EnumRPGBattleType battleType, int32_t map_id);
std::string GetMapPrefabName(EnumMapType mapType, int32_t map_id);
std::string GetMapPrefabPath(EnumMapType mapType, int32_t map_id);  // always that of map 10
std::string GetDefaultMapPath(EnumMapType mapType);
std::string GetMapEffectPath(std::string_view map_name);
std::string GetMapEffectName(EnumMapType mapType, int32_t type_id);
std::string GetCharacterName(int32_t type_id, bool is_titan);  // a plain model until the unit's own is on the device
std::string GetRoundAnimName(int32_t cur_wave);
std::string GetBossComeEffectName(int32_t type_id);
std::string GetBossComeShadowEffectName(int32_t type_id);

}  // namespace RPGBattleMapUtil
