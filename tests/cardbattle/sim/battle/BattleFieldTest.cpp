/*
 * Checks the rectangle that CalcBattleFieldRect lays around a centre: 10 long from side to side
 * and 20 wide, turned by an angle in degrees. The other tests use the field at 90 degrees, where
 * left and right follow the x axis, to check how points are held inside and drawn at random.
 */
#include "cardbattle/sim/battle/Battle.h"

namespace {

// The tables of sine and root are coarse.
void ExpectNear(fp value, int expected) {
  EXPECT_NEAR(value.AsDouble(), expected, 0.15);
}

}  // namespace

TEST(BattleFieldTest, LiesAroundItsCentreAtAnyAngle) {
  const Vector3Fix centre(fp(3), fp::_0, fp(-2));
  for (int32_t angle : {0, 30, 90, 135, 270, -45}) {
    LogicBattleManager battle;
    battle.CalcBattleFieldRect(centre, angle);
    // Measures a corner along the field's own two axes instead of in world coordinates, so the
    // same four expectations hold at any angle.
    const auto expectAt = [&](const Vector3Fix& corner, int forward, int across) {
      ExpectNear(Vector3Fix::Dot(corner - centre, battle.battleFieldNormal), forward);
      ExpectNear(Vector3Fix::Dot(corner - centre, battle.battleFieldCrossNormal), across);
    };
    expectAt(battle.leftTopPos, -5, 10);
    expectAt(battle.leftBottomPos, -5, -10);
    expectAt(battle.rightTopPos, 5, 10);
    expectAt(battle.rightBottomPos, 5, -10);
  }
}

TEST(BattleFieldTest, LeadsFromTheLeftToTheRightAtNinetyDegrees) {
  LogicBattleManager battle;
  battle.CalcBattleFieldRect(Vector3Fix::zero, 90);
  // Raw values of about 1.004 and -0.006 instead of 1 and 0. They are compared exactly, so a
  // change in the sine table or the rounding shows up here.
  EXPECT_EQ(battle.battleFieldNormal, Vector3Fix(fp::FromRaw(65789), fp::_0, fp::FromRaw(-420)));
}

TEST(BattleFieldTest, OnlyTheEdgesOfTheSidesHoldAPointBack) {
  LogicBattleManager battle;
  battle.CalcBattleFieldRect(Vector3Fix::zero, 90);
  const auto restrict = [&](int32_t x, int32_t z) {
    return battle.RestrictToBattleFieldRect({fp(x), fp::_0, fp(z)}).ToVector3();
  };
  // 50 is far beyond the 10 that the field reaches across, yet the point stays. Only the direction
  // from side to side is limited: -9 becomes -5 and 9 becomes 5, while z is kept.
  EXPECT_EQ(restrict(4, 50), Engine::Vector3(4, 0, 50));
  const Engine::Vector3 left = restrict(-9, 3), right = restrict(9, -3);
  EXPECT_NEAR(left.x, -5, 0.1);
  EXPECT_NEAR(left.z, 3, 0.1);
  EXPECT_NEAR(right.x, 5, 0.1);
  EXPECT_NEAR(right.z, -3, 0.1);
}

TEST(BattleFieldTest, ARandomPointTakesTwoDrawsAndLiesInItsHalf) {
  LogicBattleManager battle;
  battle.CalcBattleFieldRect(Vector3Fix::zero, 90);
  for (EnumTarget half : {EnumTarget::TargetLeft, EnumTarget::TargetRight}) {
    // A copy of the generator, moved on by two draws. Equal seeds afterwards prove that the point
    // cost exactly two, on which all later random numbers of the battle depend.
    RandomGeneraotr twice = battle.m_random_generator;
    twice.GenRandNum();
    twice.GenRandNum();
    const Vector3Fix point = battle.GetRandomPointInHalfBattleField(half);
    EXPECT_EQ(point.x > fp::_0, half == EnumTarget::TargetRight);
    EXPECT_EQ(battle.m_random_generator.m_seed, twice.m_seed);
  }
}
