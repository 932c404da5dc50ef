/*
 * Checks how an object travels along points in a given time, and which callbacks it calls on the
 * way. Move sets the path and returns something on which callbacks and a delay are chained; each
 * FrameUpdate then advances it by one frame. Most tests step the mover by hand, without the
 * scheduler, so their step counts are exact. The last one leaves the stepping to the battle.
 */
#include "cardbattle/sim/core/Mover.h"

#include <gtest/gtest.h>

#include "cardbattle/sim/RecordingView.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"

namespace {

using enum EnumLogicMovePathType;

Vector3Fix At(int32_t x) {
  return {fp(x), fp::_0, fp::_0};
}

struct Mover : testing::Test {
  void Step(int frames) {
    for (int i = 0; i < frames; ++i) mover->FrameUpdate();
  }
  // A division alone is cut too low: 1 / 60 is raw 1092, which makes 0 frames. One raw unit more
  // gives 1093 * 60 = 65580, just over one frame.
  static fp Frames(int32_t frames) { return fp(frames) / fp(60) + fp::FromRaw(1); }

  RecordingView view;
  LogicBattleManager battle;
  // Declared after the battle it points to, so it is destroyed first.
  std::shared_ptr<LogicMoveObject> mover = std::make_shared<LogicMoveObject>(At(0), &battle);
};

}  // namespace

TEST_F(Mover, PassesEachPointByItsShareOfTheWay) {
  std::vector<int32_t> wayPoints;
  int completed = 0;
  // 30 frames for a way of 4. The first point lies at a quarter, 7.5 frames, and is reached in
  // frame 7; the other 23 frames go to the rest.
  mover->Move({At(1), At(4)}, fp::_0_50)
      ->OnWaypointChange([&](int32_t point) { wayPoints.push_back(point); })
      ->OnComplete([&] { ++completed; });
  Step(7);
  EXPECT_EQ(mover->GetPosition(), At(1));
  Step(22);
  EXPECT_LT(mover->GetPosition().x, fp(4));
  EXPECT_EQ(completed, 0);
  Step(1);
  EXPECT_EQ(mover->GetPosition(), At(4));
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(wayPoints, (std::vector<int32_t>{0, 1, 2}));
  Step(5);
  EXPECT_EQ(completed, 1);
  EXPECT_FALSE(mover->IsMoving());
}

TEST_F(Mover, AMoveOfNoFramesCompletesWhereItStands) {
  int completed = 0;
  // Raw 1000 * 60 = 60000 is less than one frame.
  mover->Move(At(9), fp::FromRaw(1000))->OnComplete([&] { ++completed; });
  Step(1);
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(mover->GetPosition(), At(0));

  mover->Move(At(9), Frames(1));
  Step(1);
  EXPECT_EQ(mover->GetPosition(), At(9));
}

TEST_F(Mover, StartsLaterFromWhereItStandsThen) {
  mover->Move(At(10), Frames(10))->SetDelay(Frames(5));
  Step(4);
  EXPECT_EQ(mover->GetPosition(), At(0));
  // Moved during the delay. Had the start been taken at the call, the mover would be halfway
  // between 0 and 10 after the next 6 steps.
  mover->SetPosition(At(10));
  Step(6);
  EXPECT_EQ(mover->GetPosition(), At(10));
}

TEST_F(Mover, CurvesPassTheirPointsExactly) {
  // Both legs are equally long, so each takes 10 of the 20 frames.
  const Vector3Fix up(fp(1), fp(3), fp(0));
  for (const EnumLogicMovePathType type : {CatmullRom, Parabola}) {
    mover->SetPosition(At(0));
    mover->Move({up, At(2)}, Frames(20), type);
    Step(10);
    EXPECT_EQ(mover->GetPosition(), up);
    Step(5);
    EXPECT_GT(mover->GetPosition().y, fp(3) / fp(2)) << "above the straight line";
    Step(5);
    EXPECT_EQ(mover->GetPosition(), At(2));
  }
}

TEST_F(Mover, AStoppedOrReplacedMoveIsLost) {
  std::string told;
  const auto start = [&] {
    mover->Move(At(5), Frames(10))
        ->OnComplete([&] { told += "complete "; })
        ->OnKill([&] { told += "kill "; })
        ->OnLost([&] { told += "lost "; });
  };
  start();
  mover->StopMove();
  // With nothing left to stop, the second call tells nobody.
  mover->StopMove();
  EXPECT_EQ(std::exchange(told, ""), "kill lost ");
  start();
  start();
  EXPECT_EQ(std::exchange(told, ""), "lost ") << "a new move drops the callbacks of the old one";
  Step(10);
  EXPECT_EQ(std::exchange(told, ""), "complete ");
  // The move before is complete, so nothing is lost by replacing it.
  mover->Move(At(0), Frames(1));
  EXPECT_EQ(told, "");
}

TEST_F(Mover, ACallbackMayStartTheNextMove) {
  mover->Move(At(1), Frames(1))->OnComplete([&] { mover->Move(At(2), Frames(1)); });
  Step(2);
  EXPECT_EQ(mover->GetPosition(), At(2));
}

TEST_F(Mover, OnlyWhatIsShownFollows) {
  int steps = 0, updates = 0;
  const auto move = [&] {
    // OnStep follows the simulation and runs without an entity; OnUpdate and the view need one.
    // Skipping the show silences the view but not the steps.
    mover->Move(At(5), Frames(3))->OnStep([&] { ++steps; })->OnUpdate([&] { ++updates; });
    Step(3);
  };
  move();
  EXPECT_EQ(steps, 3);
  EXPECT_EQ(updates, 0);
  mover->mEntity = std::make_shared<ShownObject>();
  move();
  EXPECT_EQ(updates, 3);
  EXPECT_EQ(view.Count("SetPosition"), 3);
  battle.m_skip_show = true;
  move();
  EXPECT_EQ(steps, 9);
  EXPECT_EQ(view.Count("SetPosition"), 3);
}

TEST_F(Mover, AOneShotMoverLeavesTheScheduleWhenItArrives) {
  // Held weakly, so that the schedule alone keeps it alive. It joins in the first frame and
  // arrives with its second step in the third.
  std::weak_ptr<LogicMoveObject> oneShot = LogicMoveObject::StartOneShot(At(0), &battle);
  oneShot.lock()->Move(At(1), Frames(2));
  for (int frame = 0; frame < 2; ++frame) battle.mLogicFrameUpdateMgr.FrameUpdate();
  EXPECT_FALSE(oneShot.expired());
  battle.mLogicFrameUpdateMgr.FrameUpdate();
  EXPECT_TRUE(oneShot.expired());
}
