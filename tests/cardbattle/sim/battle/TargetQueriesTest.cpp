/*
 * Checks which units a battle offers as targets, and in what order. The fixture only sets the
 * battle up and places everybody on a line, so nobody moves and the distances stay whole numbers.
 * The queries sort by distance, cut by shape and range, and give way to the player's chosen kinds,
 * which later tests combine with deaths and with the alert range.
 */
#include "cardbattle/sim/battle/Battle.h"

namespace {

using enum EnumCharacterType;

// Five against five; the first unit of the left side stands at the origin, the enemies at the given places.
struct TargetQueriesTest : Battle {
  TargetQueriesTest() {
    SetUp("two_waves");
    hero = Left();
    for (int i = 0; i < 5; ++i) Left(i)->SetPosition(At(-i));
    for (int i = 0; i < 5; ++i) Right(i)->SetPosition(At(i + 1));
    // A little over 3, so that of the two crystals below the one at distance 2 is inside and the
    // one at 5 is outside.
    hero->m_card->m_warning_range = fp(3) + fp::_0_10;
  }
  static Vector3Fix At(int32_t x, int32_t z = 0) { return {fp(x), fp::_0, fp(z)}; }
  // Places in the list of their side, from 0.
  static std::vector<int> Places(const CharacterList& units) {
    std::vector<int> places;
    for (const LogicCharacter* unit : units) places.push_back(unit->m_card->m_pos - 1);
    return places;
  }
  using P = std::vector<int>;

  LogicCharacter* hero;
};

}  // namespace

TEST_F(TargetQueriesTest, SortsByDistanceThenByCard) {
  Right(4)->SetPosition(At(0, 1));
  // Enemies 0, 2 and 4 are now all at distance 1, so their cards decide; 1 and 3 follow at 2 and
  // 4.
  Right(2)->SetPosition(At(0, -1));
  EXPECT_EQ(Places(battle->GetAliveEnemiesSortByDis(hero)), P({0, 2, 4, 1, 3}));
  Kill(Right(2));
  EXPECT_EQ(Places(battle->GetAliveEnemiesSortByDis(hero)), P({0, 4, 1, 3}));
  EXPECT_EQ(Places(battle->GetEnemyCampCharacterList(hero, true)), P({0, 1, 2, 3, 4}));
}

TEST_F(TargetQueriesTest, FindsUnitsInARange) {
  constexpr ShapeType box = ShapeType::Rectangle;
  constexpr fp one = fp::_1 + fp::half, two = fp::_2 + fp::half, three = fp::_3 + fp::half;
  EXPECT_EQ(Places(battle->GetEnemiesInDis(hero, box, three, three, true, false)), P({0, 1, 2}));
  EXPECT_EQ(Places(battle->GetFriendsInDis(hero, box, two, two, true, true, false)), P({0, 1, 2}));
  EXPECT_EQ(Places(battle->GetFriendsInDis(hero, box, two, two, false, true, false)), P({1, 2}));
  // Measured from a point instead of a unit: places 4 and 3 stand 0 and 1 away, and place 2, at
  // distance 2, is beyond 1.5.
  EXPECT_EQ(Places(battle->GetTeamatesInDis(At(-4), true, box, one, one, true, false, EnumTarget::TargetRight)),
            P({4, 3}));
  EXPECT_TRUE(battle->GetEnemiesInDis(hero, ShapeType::Ellipse, fp(9), fp(0), true, false).empty());
}

TEST_F(TargetQueriesTest, ThePlayersPriorityComesFirstWithinTheAlertRange) {
  Right(1)->m_card->character_type = RightCrystal;
  Right(4)->m_card->character_type = RightCrystal;
  EXPECT_FALSE(battle->IsHavePriority(hero));
  battle->m_player_inputs.action_change_priority({RightCrystal, UndergroundBoss});

  EXPECT_TRUE(battle->IsHavePriority(hero));
  EXPECT_EQ(Places(battle->GetAliveEnemiesWithPriority(hero, false)), P({1}));  // the other one is out of range
  EXPECT_EQ(Places(battle->GetAliveEnemiesWithPriority(hero, true)), P({1, 4}));
  // The choice belongs to the player, so an enemy that asks still gets the whole left side.
  EXPECT_EQ(Places(battle->GetAliveEnemiesWithPriority(Right(), false)), P({0, 1, 2, 3, 4}));

  // With nobody in range, the whole side is.
  hero->m_card->m_warning_range = fp::_0_10;
  EXPECT_FALSE(battle->IsHavePriority(hero));
  EXPECT_EQ(Places(battle->GetAliveEnemiesWithPriority(hero, false)), P({1, 4}));

  // This list wins over the chosen kinds and narrows even the plain search by distance.
  battle->m_cur_right_wave_character_priority_without_distance = {Right(3)};
  EXPECT_EQ(Places(battle->GetAliveEnemiesWithPriority(hero, false)), P({3}));
  EXPECT_EQ(Places(battle->GetAliveEnemiesSortByDis(hero)), P({3}));
  Kill(Right(3));
  Kill(Right(1));
  Kill(Right(4));
  // With the preferred targets dead, the search falls back to the living.
  EXPECT_EQ(Places(battle->GetAliveEnemiesWithPriority(hero, false)), P({0, 2}));
}
