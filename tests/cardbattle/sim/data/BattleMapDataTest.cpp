/*
 * Checks the lookups that the map settings offer: corners by map type, waiting times by wave,
 * range additions by line, attack depths by number of units, and the idle exception for named
 * enemies. The tests fill the settings directly, without reading a text. Most lookups choose one
 * member from several similar ones, so the tests give those members different values or compare
 * addresses.
 */
#include <gtest/gtest.h>

#include "cardbattle/sim/data/BattleConfig.h"

using enum BattleLine;
using Map = EnumMapType;

TEST(BattleMapData, CornersFollowTheTypeOfTheMap) {
  RPGBattleMapData settings;
  settings.pve_map_left_down_point = {fp(1), fp(2)};
  settings.pvp_map_left_down_point = {fp(3), fp(4)};
  settings.great_arena_map_left_down_point = {fp(5), fp(6)};
  EXPECT_EQ(settings.GetMapLeftDownPoint(Map::PVE), Vector3Fix(fp(1), fp(0), fp(2)));
  // Tower shares the corner of the PvP maps. The second number of a point becomes z, and y stays
  // 0.
  EXPECT_EQ(settings.GetMapLeftDownPoint(Map::Tower), Vector3Fix(fp(3), fp(0), fp(4)));
  EXPECT_EQ(settings.GetMapLeftDownPoint(Map::GreatArena), Vector3Fix(fp(5), fp(0), fp(6)));
  // A number that stands for no known map type gives None instead of an exception.
  EXPECT_EQ(settings.GetPVEMapType(99), EnumPVEMapType::None);
}

TEST(BattleMapData, WavesCountFromOne) {
  RPGBattleMapData settings;
  settings.pve_waves_camera_wait_time = {fp(7), fp(8)};
  settings.pvp_right_move_to_init_wait_time = {fp(9)};
  EXPECT_EQ(settings.GetCurCameraWaitTime(Map::PVE, 1), fp(7));
  EXPECT_EQ(settings.GetCurRightWaitTime(Map::Tower, 1), fp(9));
  // Wave n reads entry n - 1: with two entries, wave 3 asks for index 2, and wave 0 for an index
  // before the first. Both must throw instead of reading outside the list.
  EXPECT_THROW(settings.GetCurCameraWaitTime(Map::PVE, 3), std::out_of_range);
  EXPECT_THROW(settings.GetCurCameraWaitTime(Map::PVE, 0), std::out_of_range);
}

TEST(BattleMapData, LinesLookAtThoseBeforeThem) {
  const RPGBattleMapData settings;
  const struct {
    BattleLine line;
    int32_t front, middle;
    // A reference and not a copy, because the test compares addresses: lists with equal contents
    // would otherwise hide a wrong choice.
    const std::vector<fp>& expected;
  } cases[] = {
      {FrontLine, 3, 3, settings.multiple_attack_range_front_line_addition},
      {MiddleLine, 0, 3, settings.multiple_attack_range_middle_line_addition},
      {MiddleLine, 1, 0, settings.multiple_attack_range_middle_line_addition_with_front},
      {BackLine, 0, 0, settings.multiple_attack_range_back_line_addition},
      {BackLine, 0, 2, settings.multiple_attack_range_back_line_addition_with_middle},
      {BackLine, 1, 0, settings.multiple_attack_range_back_line_addition_with_front},
      {BackLine, 1, 1, settings.multiple_attack_range_back_line_addition_with_front_and_middle},
  };
  // Only lines further forward count, and only whether they have anyone. The front line ignores
  // both numbers, the middle line ignores its own, and the back line has a list for each of the
  // four combinations.
  for (const auto& [line, front, middle, expected] : cases) {
    EXPECT_EQ(&settings.GetMutipleAttackRangeAddition(line, front, middle), &expected);
  }
}

TEST(BattleMapData, ALoneUnitHasADepthOfItsOwn) {
  RPGBattleMapData settings;
  settings.left_attack_point_y_middle_line_single = 4;
  settings.left_attack_point_y_middle_line_multiple = {1, 2};
  settings.right_attack_point_y_back_line_multiple = {5, 6};
  // The arguments after the line are the number of units and the index from 0: one unit takes the
  // single value 4, while index 1 of two units takes the second entry of the list.
  EXPECT_EQ(settings.GetLeftAttackPointY(MiddleLine, 1, 0), 4);
  EXPECT_EQ(settings.GetLeftAttackPointY(MiddleLine, 2, 1), 2);
  EXPECT_EQ(settings.GetRightAttackPointY(BackLine, 2, 1), 6);
}

TEST(BattleMapData, OnlyNamedEnemiesStandOnAtAFloorsEnd) {
  RPGBattleMapData settings;
  settings.guide_special_role_list = {{10, 2001}};
  // Both numbers of the pair must match, and the first argument must be false; a true there
  // refuses even a listed pair.
  EXPECT_TRUE(settings.CheckNeedPlayIdleInstead(false, 10, 2001));
  EXPECT_FALSE(settings.CheckNeedPlayIdleInstead(false, 11, 2001));
  EXPECT_FALSE(settings.CheckNeedPlayIdleInstead(true, 10, 2001));
}
