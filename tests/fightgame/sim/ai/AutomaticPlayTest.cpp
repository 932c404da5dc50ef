/*
 * Checks the script that plays the local hero when autoPlay is on. Row adds operations under an
 * event id; once the stage raises that event they run, serial ones one after another and parallel
 * groups beside them. Energy operations serve as markers: each changes the hero's energy, so
 * FramesOfEnergy tells in which frame the script got that far.
 */
#include "fightgame/sim/StageTest.h"
#include "fightgame/sim/ai/CAiMasterPlayer.h"

namespace MavoGame {
namespace {

class AutomaticPlay : public StageTest {
 protected:
  static constexpr bool kSerial = true, kParallel = false;

  AutomaticPlay() { switches.autoPlay = true; }

  void Row(int32_t eventId, bool isSerial, AIOperation kind, std::vector<std::string> parameters = {}) {
    // Parameters left out become empty strings, so the four reads below stay in range.
    parameters.resize(4);
    Append(tables->operations.m_Data[mapId][1]) = {
        mapId,        1, eventId, isSerial, static_cast<int32_t>(kind), parameters[0], parameters[1], parameters[2],
        parameters[3]};
  }
  std::vector<int32_t> FramesOfEnergy(int frames) {
    return FramesThatChange(frames, [&] { return hero->GetEnergy(); });
  }
};

TEST_F(AutomaticPlay, TeammatesWaitWhileItWalksToTheStartPoint) {
  // Places in a script are half the map's numbers, so 20;0;10 is (40, 20).
  Row(0, kSerial, AIOperation::None, {"20;0;10"});
  Learn(2, kHit, 0);
  Hero(2);
  Start({PlayerOf(7), PlayerOf(8, 2, true)});
  const CMonster& monster = Spawn(1, 20, 22);
  Step(20);
  EXPECT_NEAR(FixedMath::ToDouble(hero->GetMoveSpeed()), 10.8, 0.001);
  Step(20);
  EXPECT_EQ(monster.GetHP(), 1000);
  EXPECT_THAT(view.notes, IsEmpty());
  Step(10);
  EXPECT_NEAR(X(*hero), 40, 1);
  EXPECT_THAT(view.notes, ElementsAre("enemy warning"));
  Step(20);
  EXPECT_LT(monster.GetHP(), 1000);
}

TEST_F(AutomaticPlay, SerialOperationsWaitForEachOtherAndGroupsRunBeside) {
  using enum AIOperation;
  // The first group waits 0.2 seconds, 3 frames from frame 2, and adds its energy in 5. The serial
  // second ends in 17, where the second group adds 10 beside the walk; the serial 100 has to wait
  // until the walk arrives.
  Row(5, kParallel, Time, {"0.2"});
  Row(5, kParallel, Energy, {"1"});
  Row(5, kSerial, Time, {"1"});
  Row(5, kSerial, MasterMove, {"13;0;10", "0"});
  Row(5, kParallel, Energy, {"10"});
  Row(5, kSerial, Energy, {"100"});
  Row(5, kSerial, TriggerWaitShot);
  Event(5, GameEventType::PatrolSpawnMonster, {});
  Shot(1, ConditionalTypeId::WaitTrigger, {5});
  Start();
  // The event comes at the end of frame 1. A second is 15 frames; the walk begins in frame 18 and arrives in 26.
  EXPECT_THAT(FramesOfEnergy(30), ElementsAre(5, 17, 26));
  EXPECT_TRUE(stage->Shots().CurShotsOver());
  EXPECT_FALSE(hero->GetAiMaster()->IsAiMode);
}

TEST_F(AutomaticPlay, NothingAdvancesWhileItIsOff) {
  Row(5, kSerial, AIOperation::Energy, {"1"});
  switches.autoPlay = false;
  Start();
  stage->OnEventId(5);
  EXPECT_THAT(FramesOfEnergy(5), IsEmpty());
  hero->GetAiMaster()->IsAiMode = true;
  // The operation was held while the mode was off, not lost: it runs in frame 6, the first after
  // the switch.
  EXPECT_THAT(FramesOfEnergy(5), ElementsAre(6));
}

TEST_F(AutomaticPlay, APatrolLandsOnItsCircleAndAWarningEndsAfterItsTime) {
  using enum AIOperation;
  Row(5, kSerial, ShowBossWaring, {"1.5"});
  Row(5, kSerial, SetPatrolOrigin, {"15;0;15"});
  Row(5, kSerial, MasterPatrol, {"10", "10", "0", "360"});
  Row(5, kSerial, SetDir, {"90"});
  Start();
  stage->OnEventId(5);
  EXPECT_THAT(FramesThatChange(26, [&] { return std::ranges::count(view.notes, "boss warning ends"); }),
              ElementsAre(25));
  Step(80);
  EXPECT_NEAR(FixedMath::ToDouble(hero->GetPos().Distance({30, 30})), 10, 2);
  EXPECT_EQ(hero->GetDir(), CAlgo::DirOfAngle(90));
}

TEST_F(AutomaticPlay, ABadRowEndsTheParsingAndNothingElse) {
  using enum AIOperation;
  for (const auto& [kind, parameter] : {std::pair(Pause, "1"), {Time, "soon"}, {MasterMove, "1;x;1"}}) {
    // Row appends, so the rows of the previous case would otherwise come first.
    tables->operations.m_Data.Clear();
    log.Clear();
    Row(5, kSerial, PlayAnim, {"name", "2"});
    Row(5, kSerial, Energy, {"1"});
    Row(5, kSerial, kind, {parameter});
    Row(5, kSerial, Energy, {"10"});
    Start();
    stage->OnEventId(5);
    Step(10);
    // Row 3 is the bad one: the 1 from row 2 still arrives, the 10 from row 4 does not.
    EXPECT_EQ(hero->GetEnergy(), 1);
    EXPECT_THAT(log.Texts(), ElementsAre("PlayerAIOperationCSV类型为是实现" + std::to_string(static_cast<int>(kind)),
                                         testing::HasSubstr("CsvPlayerAIOperationCfg: row 3 of stage 1"), "未实现"));
  }
}

TEST_F(AutomaticPlay, TheOpeningMapHasItsScriptBuiltIn) {
  // The number has to change before Map and Shot are called, because both write under the current
  // mapId.
  mapId = 3;
  Map().m_createPos = {101, 160};
  Shot(1, ConditionalTypeId::WaitTrigger);
  Learn(1, Skill(1000011).Id, 1);
  Start();
  const CMonster& monster = Spawn(1, 103, 166);
  Step(40);
  EXPECT_NEAR(Y(*hero), 166, 1);
  EXPECT_EQ(monster.GetHP(), 1000);
  stage->OnEventId(301104);
  Step(5);
  EXPECT_EQ(monster.GetHP(), 941);

  stage->OnEventId(301107);
  Step(10);
  EXPECT_FALSE(hero->GetAiMaster()->CanExitShoot);
  stage->OnEventId(300002);
  EXPECT_TRUE(stage->IsPause());
  EXPECT_EQ(hero->GetEnergy(), 1000);
}

}  // namespace
}  // namespace MavoGame
