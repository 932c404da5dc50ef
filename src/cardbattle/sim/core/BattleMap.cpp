/*
 * Turns the map settings into positions and measures distances between them. InitMap works out,
 * for each wave, where both sides start, close in and attack, by passing columns of the grid
 * through ConvertArmyPosToMapPos. The other functions go back from positions to cells and areas,
 * or give distances in units. GetDistanceX and GetDistanceZ divide by the sizes stored in the
 * manager's map model, so InitMap has to come first.
 */
#include "cardbattle/sim/core/BattleMap.h"

#include "cardbattle/sim/battle/LogicBattleManager.h"

// Starts from an empty model, so a second call doesn't append to the waves of the first.
// rightWaves must be at least 1, since entry 0 is read at the end, and the settings need a centre
// and a right start for each wave.
void RPGBattleMapModel::InitMap(const RPGBattleMapData& settings, EnumMapType mapType, int32_t map_id,
                                int32_t rightWaves) {
  const bool isPve = mapType == EnumMapType::PVE;
  *this = RPGBattleMapModel();
  m_map_type = mapType;
  m_map_id = map_id;
  m_right_waves = rightWaves;
  m_unit_length = settings.unit_length;
  m_unit_width = settings.unit_width;
  m_army_matrix_horizontal_unit_num = settings.army_matrix_horizontal_unit_num;
  m_area_horizontal_unit_num = settings.area_horizontal_unit_num;
  m_area_vertical_unit_num = settings.area_vertical_unit_num;
  m_map_vertial_unit_num = settings.map_vertical_unit_num;
  m_map_horizontal_unit_num = settings.GetMapHorizontalUnitNum(mapType);
  m_waves_reference_centre_points = settings.GetWavesReferenceCentrePoints(mapType);
  m_camera_move_interval = settings.GetWavesCameraMoveInterval(mapType);
  m_camera_move_ease = settings.GetWavesCameraMoveCurve(mapType);
  m_right_initial_coordinate_pos = settings.GetRightInitalPos(mapType);
  m_map_coordinate_origin = settings.GetMapLeftDownPoint(mapType);
  if (isPve) m_pve_map_type = settings.GetPVEMapType(map_id);

  // Gives the position of a column in row 0. It reads the map's origin, which therefore has to be
  // set above.
  const auto placeAt = [&](fp x) {
    return RPGBattleMapUtil::ConvertArmyPosToMapPos(settings, {x, fp::_0}, m_map_coordinate_origin);
  };
  const fp formation(m_army_matrix_horizontal_unit_num);
  // An offset of 1 on both sides puts them next to each other: with centre 20 and a formation of
  // 6, left starts at column 15 and right at 21.
  const fp leftOffset = isPve ? fp::_1 : settings.pvpLeftAttackPointOriginOffsetX;
  const fp rightOffset = isPve ? fp::_1 : settings.pvpRightAttackPointOriginOffsetX;
  const struct {
    fp distance;  // between the sides
    std::vector<Vector3Fix>&left, &right;
  } stages[] = {
      {settings.alert_begin_distance, m_left_move_alert_coordinate_origin, m_right_move_alert_coordinate_origin},
      {settings.alert_distance, m_left_alert_coordinate_origin, m_right_alert_coordinate_origin},
      {settings.move_attack_begin_distance, m_left_move_attack_coordinate_origin,
       m_right_move_attack_coordinate_origin},
  };
  for (int32_t wave = 0; wave < rightWaves; ++wave) {
    const fp centre = m_waves_reference_centre_points.at(wave);
    // The left side enters the first wave at column 0 and each later one a column past the
    // previous centre, so after a centre of 20 at 21.
    m_left_init_coordinate_origin.push_back(
        placeAt(wave == 0 ? fp::_0 : m_waves_reference_centre_points[wave - 1] + fp::_1));
    m_right_init_coordinate_origin.push_back(placeAt(m_right_initial_coordinate_pos.at(wave)));
    m_camera_pos_x.push_back(placeAt(centre).x);
    for (const auto& [distance, left, right] : stages) {
      // The distance is split evenly around the centre, and the left origin lies a whole formation
      // further back. With centre 20, formation 6 and distance 8 the origins are 11 and 25; the
      // left formation ends at 17, which leaves the gap of 8.
      left.push_back(placeAt(centre - formation - distance / fp::_2 + fp::_1));
      right.push_back(placeAt(centre + distance / fp::_2 + fp::_1));
    }
    m_left_attack_coordinate_origin.push_back(placeAt(centre - formation + leftOffset));
    m_right_attack_coordinate_origin.push_back(placeAt(centre + rightOffset));
  }
  m_left_coordinate_origin = m_left_init_coordinate_origin.at(0);
  m_right_coordinate_origin = m_right_init_coordinate_origin.at(0);
}

// The y of an army position runs along the map's z. With units of 2 by 3 and an origin of (1, 0,
// 1), the cell (4, 2) lies at (9, 0, 7).
Vector3Fix RPGBattleMapUtil::ConvertArmyPosToMapPos(const RPGBattleMapData& settings, const RPGBattleArmyPos& pos,
                                                    const Vector3Fix& coordinate_origin) {
  return coordinate_origin + Vector3Fix(pos.x * settings.unit_length, fp::_0, pos.y * settings.unit_width);
}

RPGBattleArmyPos RPGBattleMapUtil::ConvertMapPosToArmyPosInt(const RPGBattleMapData& settings, const Vector3Fix& pos,
                                                             const Vector3Fix& coordinate_origin) {
  const Vector3Fix way = pos - coordinate_origin;
  return {(way.x / settings.unit_length).AsInt(), (way.z / settings.unit_width).AsInt()};
}

bool RPGBattleMapUtil::InSameArea(const RPGBattleMapData& settings, const Vector3Fix& a, const Vector3Fix& b,
                                  const Vector3Fix& coordinate_origin) {
  // Goes from the position to a whole cell and from there to a whole area, so places within one
  // cell share their area.
  const auto areaOf = [&](const Vector3Fix& place) {
    const RPGBattleArmyPos cell = ConvertMapPosToArmyPosInt(settings, place, coordinate_origin);
    return std::pair((cell.x / fp(settings.area_horizontal_unit_num)).AsInt(),
                     (cell.y / fp(settings.area_vertical_unit_num)).AsInt());
  };
  return areaOf(a) == areaOf(b);
}

fp RPGBattleMapUtil::GetDistanceX(const Vector3Fix& a, const Vector3Fix& b, const LogicBattleManager& manager) {
  return fixmath::Abs(a.x - b.x) / manager.m_map_model.m_unit_length;
}

fp RPGBattleMapUtil::GetDistanceZ(const Vector3Fix& a, const Vector3Fix& b, const LogicBattleManager& manager) {
  return fixmath::Abs(a.z - b.z) / manager.m_map_model.m_unit_width;
}

namespace {

// Sums up the squares of all gaps that are too small, or too large: between the position and its friends and among
// them.
template <class IsOff>
int64_t SumOfGaps(const RPGBattleMapData& settings, const Vector3Fix& centre, std::span<const Vector3Fix> friends,
                  fp range, const LogicBattleManager& manager, IsOff isOff) {
  // The expected gap is given in units and turned into map length here, as the z differences below
  // are. The range stays in units, like the result of GetDistanceZ.
  const fp expected = settings.adjust_find_friends_y_distance_expect * manager.m_map_model.m_unit_width;
  fp sum;
  const auto add = [&](const Vector3Fix& a, const Vector3Fix& b) {
    // Negative when two stand closer than expected, positive when they are further apart.
    const fp gap = fixmath::Abs(a.z - b.z) - expected;
    if (isOff(gap)) sum += gap * gap;
  };
  for (size_t i = 0; i < friends.size(); ++i) {
    if (RPGBattleMapUtil::GetDistanceZ(centre, friends[i], manager) > range) continue;
    add(centre, friends[i]);
    // Starting behind i counts each pair once. The range is tested for the earlier friend of a
    // pair only, so the order of the friends can matter.
    for (const Vector3Fix& later : friends.subspan(i + 1)) add(friends[i], later);
  }
  // Scaled up before it becomes whole, so small gaps still show: one gap of 0.5 gives 0.25 and
  // thus 2500.
  return (sum * fp::_10000).AsInt();
}

}  // namespace

int64_t RPGBattleMapUtil::CalVarianceByDisZBelowRange(const RPGBattleMapData& settings, const Vector3Fix& centre,
                                                      std::span<const Vector3Fix> friends, fp range,
                                                      const LogicBattleManager& manager) {
  return SumOfGaps(settings, centre, friends, range, manager, [](fp gap) { return gap <= -fp::_0_01; });
}

int64_t RPGBattleMapUtil::CalVarianceByDisZOverRange(const RPGBattleMapData& settings, const Vector3Fix& centre,
                                                     std::span<const Vector3Fix> friends, fp range,
                                                     const LogicBattleManager& manager) {
  return SumOfGaps(settings, centre, friends, range, manager, [](fp gap) { return gap >= fp::_0_01; });
}
