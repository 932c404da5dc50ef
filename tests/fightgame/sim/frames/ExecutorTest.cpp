/*
 * Drives a stage in a room with server frames fed in by hand and checks which client frames run,
 * when the stage waits and which commands take effect. Receive hands over one server frame with
 * its commands, and Step then lets the stage work through what has arrived. Server frame n falls
 * on client frame 2n, so a command in server frame 5 acts in client frame 10. The last test plays
 * solo, where commands go straight into the next client frame.
 */
#include "fightgame/sim/StageTest.h"

namespace MavoGame {
namespace {

class Executor : public StageTest {
 protected:
  void StartRoom() {
    stage = FightStage::Create(tables, host, view);
    stage->Start(StartRecord({PlayerOf(7), PlayerOf(8)}, 5), {.localActorId = 7});
    hero = stage->Players().GetMaster();
  }
  void Receive(int32_t serverFrame, NetMessages commands = {}) {
    FspPlayerFrame message;
    message.m_listframe = {{serverFrame, std::move(commands)}};
    stage->AddServerFrameMsg(message);
  }
  std::vector<int32_t> FramesRunInSteps(int steps) {
    std::vector<int32_t> counts;
    while (steps-- > 0) {
      const int32_t before = stage->Frame();
      Step();
      counts.push_back(stage->Frame() - before);
    }
    return counts;
  }
  // Needs StartRoom first: in a room Walk sends its move to the host, while a solo walk leaves
  // host.sent as it was, and back() must not be called on an empty list.
  std::shared_ptr<NetMessage> MoveMessage() {
    Walk(Vector2d::right);
    return host.sent.back();
  }
};

TEST_F(Executor, CatchesUpAndWaitsAtTheNewestFrame) {
  StartRoom();
  Step();
  for (int32_t frame = 1; frame <= 5; ++frame) Receive(frame);
  // Five server frames allow ten client frames. With 10, 8, 6 and 4 left a step runs two, and the
  // last two run one at a time.
  EXPECT_THAT(FramesRunInSteps(8), ElementsAre(0, 2, 2, 2, 2, 1, 1, 0));
  EXPECT_EQ(stage->Executor().GetServerFrameID(), 5);
  EXPECT_FALSE(stage->Executor().HasFrameToRun());
  Receive(80);
  // Server frame 80 puts the goal at client frame 160. With 150 and 118 frames left a step runs
  // 32, and with 86 left it is back to two.
  EXPECT_THAT(FramesRunInSteps(4), ElementsAre(0, 32, 32, 2));
}

TEST_F(Executor, TheControlStartWaitsForTheSceneAndCountsOnce) {
  Area(4, 60, 60);
  StartRoom();
  Receive(1, {MoveMessage()});
  Receive(2, {FspControlStart::CreateMessage()});
  Receive(3, {FspControlStart::CreateMessage()});
  Step(10);
  // The first control start belongs to client frame 4, so the stage holds at 3 until the map is
  // loaded.
  EXPECT_EQ(stage->Frame(), 3);
  stage->MapLoaded();
  EXPECT_EQ(host.sent.back()->GetMsgId(), FspControlStart::kId);
  stage->Shots().BeginShot();
  EXPECT_FALSE(stage->Context().isBeignControl);
  Step(10);
  EXPECT_EQ(stage->Frame(), 6);
  EXPECT_EQ(stage->Shots().GetCurShotID(), 1);
  EXPECT_EQ(stage->Areas().All().Count(), 1);
  EXPECT_FALSE(hero->IsMoving());
}

TEST_F(Executor, FrameZeroNeverStepsAndOldFramesAreDropped) {
  StartRoom();
  stage->MapLoaded();
  Receive(2, {FspControlStart::CreateMessage()});
  Step(10);
  const uint64_t hash = stage->StateHash();
  const auto progress = FspPlayerLoadingProcess::CreateMessage();
  progress->InitMasterMsg(*stage, 0.5f);
  // Progress reaches the host although frame 0 runs no client frame. Its move is kept, and as
  // those of server frames 1 and 2 are dropped, it is the one that sets the hero walking in frame
  // 6.
  Receive(0, {progress, MoveMessage()});
  Receive(1, {MoveMessage()});
  Receive(2, {MoveMessage()});
  stage->AddServerFrameMsg(FspGameEnd());
  Step(10);
  EXPECT_EQ(host.progress, 0.5f);
  EXPECT_EQ(stage->StateHash(), hash);
  EXPECT_EQ(stage->Executor().GetClientLockedFrame(), 5);
  EXPECT_THAT(log.Texts(),
              ElementsAre(testing::EndsWith("frameId=2"), testing::EndsWith("frameId=4"), "错误的消息进入桢消息"));
  Receive(3);
  EXPECT_THAT(FramesThatChange(5, [&] { return hero->IsMoving(); }), ElementsAre(6));
}

TEST_F(Executor, AFrameThatOthersHaveOvertakenStillCounts) {
  StartRoom();
  stage->MapLoaded();
  Receive(1, {FspControlStart::CreateMessage()});
  Step(10);
  Receive(6);
  // Frame 5 arrives after frame 6 but has not been run yet, so its move still acts, in client
  // frame 10.
  Receive(5, {MoveMessage()});
  EXPECT_EQ(stage->Executor().GetServerFrameID(), 6);
  EXPECT_THAT(FramesThatChange(12, [&] { return hero->IsMoving(); }), ElementsAre(10));
  EXPECT_THAT(log.Texts(), testing::IsEmpty());
}

TEST_F(Executor, APauseInARoomHoldsTheTimersToo) {
  StartRoom();
  stage->MapLoaded();
  Receive(1, {FspControlStart::CreateMessage()});
  Step(5);
  // The callback fails the test if it runs. Server frame 1 allows no client frame beyond 2, so
  // time must stand still in the next five steps too.
  stage->Timers().RegisterEvent(100, [] { ADD_FAILURE(); });
  Step(5);
  Receive(9);
  stage->PauseOrResume(true);
  EXPECT_THAT(FramesRunInSteps(3), ElementsAre(0, 0, 0));
}

TEST_F(Executor, SoloCommandsShareTheNextFrameAndNoServerFrameCounts) {
  Start();
  Step(40);
  Receive(21, {FspGameEnd::CreateMessage()});
  Walk({40000.0, 0.0});
  Walk(Vector2d::left);
  CmdFspLogicRotation turn(Vector2d::CreateRotation(90), false, true);
  turn.m_needRato = true;
  hero->SendRotationMessage(turn);
  stage->SendMessage(FspGameResult::CreateMessage());
  Step(5);
  const FSPManager::FrameBuffer& frames = stage->Executor().GetReplayFspFrameMap();
  ASSERT_EQ(frames.Count(), 1);
  // Frame 41 follows the 40 steps already made. One of the two walks is left beside the rotation,
  // and server frame 21 adds nothing.
  EXPECT_EQ(frames.At(41).ToString(), "{frameId:41, vkeys:[FspPlayerMove,FspPlayerRotation]}");
  EXPECT_EQ(hero->GetDir(), Vector2d::right);
  EXPECT_EQ(host.sent.size(), 1u);
}

}  // namespace
}  // namespace MavoGame
