/*
 * Tests the factor by which a battle speeds up, in ten-thousandths, as it follows a list of points
 * in time. FactorAfter drives an object of its own frame by frame, while the last two tests look
 * at the one that each battle owns.
 */
#include "cardbattle/buffs/BuffBattle.h"

namespace {

struct SpeedUp : BuffBattle {
  // The factor some frames after the start.
  int32_t FactorAfter(int32_t frames, std::vector<CDSpeedUp> points) {
    RPGBattleSpeedUp speed_up(battle.get());
    speed_up.ChangeCallback = [this](int32_t factor) { changes.push_back(factor); };
    speed_up.Init(std::move(points));
    speed_up.StartSpeedUp();
    // The battle runs on from case to case, so the factor has to count from StartSpeedUp, not from
    // the battle's beginning.
    for (int32_t frame = 0; frame < frames; ++frame) {
      Step();
      speed_up.FrameUpdate();
    }
    return speed_up.CurrentSpeedUp();
  }
  std::vector<int32_t> changes;
};

}  // namespace

TEST_F(SpeedUp, TheFactorFollowsItsPoints) {
  struct Case {
    int32_t frames;
    std::vector<CDSpeedUp> points;
    int32_t factor;
  };
  // Between two points the factor moves evenly: 300 of 600 frames give 15000. After the last point
  // it stays, two points at frame 10 make a jump, and no points mean 10000.
  for (const Case& test : {Case{300, {{0, 10000}, {600, 20000}}, 15000}, Case{601, {{0, 10000}, {600, 20000}}, 20000},
                           Case{1, {{0, 12000}}, 12000}, Case{9, {{0, 10000}, {10, 10000}, {10, 30000}}, 10000},
                           Case{10, {{0, 10000}, {10, 10000}, {10, 30000}}, 30000}, Case{5, {}, 10000}}) {
    EXPECT_EQ(FactorAfter(test.frames, test.points), test.factor) << test.frames;
  }
}

TEST_F(SpeedUp, OnlyChangesAreTold) {
  FactorAfter(20, {{0, 10000}, {10, 10000}, {10, 30000}});
  // The starting 10000 isn't told, nor the frames without a change.
  EXPECT_EQ(changes, std::vector<int32_t>{30000});
}

TEST_F(SpeedUp, TheBattleHasTheNewSpeedAtOnce) {
  battle->m_is_pve = false;
  dynamic_cast<RPGBattleSpeedUp&>(battle->m_time.WholeSpeedUp()).Init({{0, 10000}, {10, 10000}, {10, 30000}});
  battle->m_time.StartSkillCdSpeedUp();
  Step(20);
  EXPECT_EQ(battle->m_time.GetCurTimeScale(), fp::_3);
}

TEST_F(SpeedUp, ABattleHasOneThatStandsStill) {
  EXPECT_NE(dynamic_cast<RPGBattleSpeedUp*>(&battle->m_time.WholeSpeedUp()), nullptr);
  EXPECT_FALSE(battle->m_time.WholeSpeedUp().Started());
}
