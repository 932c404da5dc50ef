/*
 * Checks the geometry of the battlefield and the conversion of times to frames. The fixture lays
 * out a small map whose cells are longer in z than in x, so a mix-up of the axes changes the
 * results. From it the tests read the origins of the waves, convert between cells and places,
 * measure crowding and test shapes. Distances come out in cells, not in units of the map. The
 * names of maps and models and the frame times need no map and stand in tests of their own.
 */
#include "cardbattle/sim/core/BattleMap.h"

#include <gtest/gtest.h>

#include "cardbattle/sim/BattleHost.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/core/ShapeUtil.h"
#include "support/ScopedPort.h"

namespace {

using enum EnumTarget;

Vector3Fix At(int32_t x, int32_t z) {
  return {fp(x), fp::_0, fp(z)};
}

// Cells of 2 by 3, the field's forward direction along x.
struct BattleMap : testing::Test {
  BattleMap() {
    settings.unit_length = fp(2);
    settings.unit_width = fp(3);
    settings.army_matrix_horizontal_unit_num = 5;
    settings.area_horizontal_unit_num = settings.area_vertical_unit_num = 2;
    settings.alert_begin_distance = fp(4);
    settings.alert_distance = fp(2);
    settings.pve_waves_reference_centre_points = {fp(10), fp(30)};
    settings.pve_right_initial_coordinate_pos = {fp(20), fp(40)};
    settings.pve_map_left_down_point = {fp(-7), fp(1)};
    settings.pve_map_type_list = {{3, 2}};
    settings.adjust_find_friends_y_distance_expect = fp(1);
    // Both directions must be set by hand, as no battle is started here that could supply them.
    battle.battleFieldNormal = Vector3Fix::right;
    battle.battleFieldCrossNormal = Vector3Fix::forward;
    // Comes last, since the layout is worked out from the settings filled in above.
    battle.m_map_model.InitMap(settings, EnumMapType::PVE, 3, 2);
  }

  RPGBattleMapData settings;
  LogicBattleManager battle;
};

}  // namespace

TEST_F(BattleMap, LaysOutEachWaveAroundItsCentre) {
  const RPGBattleMapModel& map = battle.m_map_model;
  EXPECT_EQ(map.m_pve_map_type, EnumPVEMapType::Outside);
  const struct {
    const std::vector<Vector3Fix>& origins;
    // Armies are 5 cells wide. On alert in the first wave the left one covers cells 5 to 9 and the
    // right one 12 to 16, which leaves the 2 cells of alert_distance. On the move there they cover
    // 4 to 8 and 13 to 17, which leaves the 4 of alert_begin_distance.
    int32_t first, second;  // in cells
  } cases[] = {
      {map.m_left_init_coordinate_origin, 0, 11},        {map.m_right_init_coordinate_origin, 20, 40},
      {map.m_left_move_alert_coordinate_origin, 4, 24},  {map.m_right_move_alert_coordinate_origin, 13, 33},
      {map.m_left_alert_coordinate_origin, 5, 25},       {map.m_right_alert_coordinate_origin, 12, 32},
      {map.m_left_move_attack_coordinate_origin, 6, 26}, {map.m_right_move_attack_coordinate_origin, 11, 31},
      {map.m_left_attack_coordinate_origin, 6, 26},      {map.m_right_attack_coordinate_origin, 11, 31},
  };
  for (const auto& [origins, first, second] : cases) {
    // A cell is 2 long and the map begins at x -7: cell 11 lies at 11 * 2 - 7 = 15.
    EXPECT_EQ(origins, (std::vector<Vector3Fix>{At(first * 2 - 7, 1), At(second * 2 - 7, 1)}));
  }
  // The first centre, cell 10, lies at 10 * 2 - 7 = 13; the camera stands half a unit further.
  EXPECT_EQ(map.GetCameraPosXByIndex(0), fp(13) + fp::_0_50);
  // The settings hold two centre points, and the fixture's call with 3 in place of the last 2 is
  // refused by an exception.
  EXPECT_THROW(battle.m_map_model.InitMap(settings, EnumMapType::PVE, 3, 3), std::out_of_range);
}

TEST_F(BattleMap, PlacesAndCells) {
  using namespace RPGBattleMapUtil;
  // x is 1 + 2 * 2 = 5 and z is 1 + 1 * 3 = 4.
  EXPECT_EQ(ConvertArmyPosToMapPos(settings, {2, 1}, At(1, 1)), At(5, 4));
  // (6 - 1) / 2 = 2.5 is cut to 2, and (2 - 1) / 3 to 0.
  EXPECT_EQ(ConvertMapPosToArmyPosInt(settings, At(6, 2), At(1, 1)), RPGBattleArmyPos(2, 0));
  EXPECT_EQ(ConvertMapPosToArmyPosInt(settings, At(0, 0), At(1, 1)), RPGBattleArmyPos(0, 0)) << "toward zero";
  // An area of 2 by 2 cells measures 4 by 6, so (3, 5) is still in the first one and x 4 opens the
  // next.
  EXPECT_TRUE(InSameArea(settings, At(0, 0), At(3, 5), At(0, 0)));
  EXPECT_FALSE(InSameArea(settings, At(0, 0), At(4, 0), At(0, 0)));
  // 4 units are 2 cells along x, and 9 units are 3 cells along z.
  EXPECT_EQ(GetDistanceX(At(1, 0), At(5, 9), battle), fp(2));
  EXPECT_EQ(GetDistanceZ(At(1, 0), At(5, 9), battle), fp(3));
}

TEST_F(BattleMap, CrowdsCountGapsThatAreTooSmallOrTooLarge) {
  using namespace RPGBattleMapUtil;
  // Expected is a gap of 3. From 0: 1 and 5 are off by 2 each; 1 and 5 stand 4 apart, off by 1; 30 is out of range.
  const Vector3Fix friends[] = {At(0, 30), At(0, 1), At(9, 5)};
  EXPECT_EQ(CalVarianceByDisZBelowRange(settings, At(0, 0), friends, fp(2), battle), 4 * 10000);
  EXPECT_EQ(CalVarianceByDisZOverRange(settings, At(0, 0), friends, fp(2), battle), (4 + 1) * 10000);
}

TEST_F(BattleMap, Shapes) {
  using enum ShapeType;
  // Places are measured in cells: x 4 is 2 cells away. The edge of an ellipse is outside, that of
  // a rectangle inside. Orientation matters to the half ellipse alone, whose dividing line belongs
  // to it; without a direction it holds nothing, and neither does an unknown shape.
  const struct {
    ShapeType shape;
    Vector3Fix place;
    int32_t x, z;
    EnumTarget orientation;
    bool isInside;
  } cases[] = {
      {Ellipse, At(4, 0), 3, 3, TargetRight, true},      {Ellipse, At(4, 0), 2, 2, TargetRight, false},
      {Ellipse, At(0, 0), 0, 3, TargetRight, false},     {Rectangle, At(2, 0), 1, 0, TargetLeft, true},
      {Rectangle, At(0, 2), 1, 0, TargetLeft, false},    {SemiEllipse, At(1, 0), 2, 2, TargetRight, true},
      {SemiEllipse, At(1, 0), 2, 2, TargetLeft, false},  {SemiEllipse, At(-1, 0), 2, 2, TargetLeft, true},
      {SemiEllipse, At(0, 1), 2, 2, TargetRight, true},  {SemiEllipse, At(0, 1), 2, 2, EnumTarget::None, false},
      {SemiEllipse, At(9, 0), 2, 2, TargetRight, false}, {ShapeType(7), At(0, 0), 9, 9, TargetRight, false},
  };
  for (const auto& [shape, place, x, z, orientation, isInside] : cases) {
    EXPECT_EQ(ShapeUtil::CheckInRange(shape, At(0, 0), place, fp(x), fp(z), orientation, battle), isInside)
        << static_cast<int>(shape) << " at " << place.x.ToString() << ", " << place.z.ToString();
  }
  // 3 units are 1.5 cells, given in hundredths.
  EXPECT_EQ(ShapeUtil::DimDistance(At(0, 0), At(3, 0), battle), 150);
  EXPECT_EQ(ShapeUtil::Distance(At(1, 1), At(1, 1), battle), fp::_0);
}

TEST(BattleMapNames, FollowTheMapsAndModelsOnTheDevice) {
  using namespace RPGBattleMapUtil;
  using enum EnumMapType;
  EXPECT_EQ(GetMapPrefabPath(PVE, 3), "ui/scene/rpgbattle/rpg_battle_map/rpg_battle_map_10");
  EXPECT_EQ(GetMapPrefabPath(PVP, 1), "ui/scene/rpgbattle/rpg_battle_map/pvp_map_010");
  EXPECT_EQ(GetMapPrefabName(Tower, 5), "tower_map_1");
  EXPECT_EQ(GetDefaultMapPath(AVA), GetMapPrefabPath(PVE, 0));
  EXPECT_EQ(GetDefaultMapPath(Tower), GetMapPrefabPath(PVP, 0));
  EXPECT_EQ(GetMapId(EnumRPGBattleType::GreatArena, 9), 2);
  EXPECT_EQ(GetMapId(EnumRPGBattleType::Campaign, 9), 9);

  // Has the model of character 7 and no other, so 8 falls back to T_1. With false as second
  // argument the name is card_1 even for 7.
  struct Host : BattleHost {
    bool IsAssetDownloaded(std::string_view package, std::string_view asset) override {
      return package == "3dui" && asset == "3dui%high%character%t_7.assetbundle";
    }
    ScopedPort<BattleHost> plug{this};
  } const host;
  EXPECT_EQ(GetCharacterName(7, true), "T_7");
  EXPECT_EQ(GetCharacterName(8, true), "T_1");
  EXPECT_EQ(GetCharacterName(7, false), "card_1");
}

TEST(BattleFrames, TimesAreCutToWholeFrames) {
  using LogicBattleUtil::TimeToFrame;
  // Takes ten-thousandths of a second. 12000 becomes 1.2, cut to raw 78643; times 60 that is just
  // below 72 frames, so 71 remain.
  const auto ofTable = [](int32_t time) { return TimeToFrame(fp(time) / fp::_10000); };
  EXPECT_EQ(ofTable(5000), 30);
  EXPECT_EQ(ofTable(12000), 71);
  EXPECT_EQ(ofTable(-5000), -30);
  // 1092 * 60 = 65520 falls short of 65536, the raw value of one frame.
  EXPECT_EQ(TimeToFrame(fp::FromRaw(1092)), 0);
  EXPECT_EQ(LogicBattleUtil::FrameToTime(30), fp::_0_50);
  EXPECT_EQ(LogicBattleUtil::FloatToIntString(fp(3) / fp(2)), "1500");
  // -32 / 65536 is about -0.49 thousandths, which leaves 0 without a sign.
  EXPECT_EQ(LogicBattleUtil::FloatToIntString(fp::FromRaw(-32)), "0");
}
