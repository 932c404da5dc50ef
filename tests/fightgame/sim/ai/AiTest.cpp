/*
 * Checks whom the computer-led fighters choose, how they move and which skills they cast, and also
 * the hero's aiming and the sharing of places around a target. The tests write table rows, start
 * the stage, spawn monsters around the hero at (20, 20) and step a fixed number of frames, 15 to
 * the second. Then they compare released skills, hit points and positions.
 */
#include "fightgame/sim/StageTest.h"
#include "fightgame/sim/ai/CAiMonster.h"
#include "fightgame/sim/ai/CAiPlayer.h"

namespace MavoGame {
namespace {

using MonsterAi = StageTest;

TEST_F(MonsterAi, ChasesTheMostTauntingHeroAndAttacksWithoutMessages) {
  Ai(1);
  Hero(2).TauntRatio = 5;
  Start({PlayerOf(7), PlayerOf(8, 2)});
  CPlayer& taunter = *stage->Players().Get(8);
  taunter.SetPos({20, 60});
  const CMonster& monster = Spawn(1, 22, 20);
  Step(2);
  EXPECT_EQ(monster.GetMoveSpeed(), FixedMath::Create(4));
  // The taunter is about 40 away. 200 frames are 13 seconds, enough at speed 4 to walk the 36 or
  // so into the skill's range of 5 and still attack.
  Step(200);
  EXPECT_NEAR(FixedMath::ToDouble(monster.DistanceTo(taunter)), 4.5, 0.6);
  EXPECT_LT(taunter.GetHP(), 1000);
  EXPECT_EQ(hero->GetHP(), 1000);
  EXPECT_TRUE(stage->Executor().GetReplayFspFrameMap().IsEmpty());
}

TEST_F(MonsterAi, PlacedMonstersStartPaused) {
  Ai(1);
  Place(1, 22, 20);
  Start();
  Step(20);
  EXPECT_EQ(hero->GetHP(), 1000);
  // The monster stood 2 from the hero, well in range, for 20 frames without a hit, so the hit in
  // frame 23 comes from this release. The cooldown of one second allows no other within the ten
  // frames.
  stage->Monsters().PauseMonsterAiByType(false, 1);
  EXPECT_THAT(FramesThatChange(10, [&] { return hero->GetHP(); }), ElementsAre(23));
}

TEST_F(MonsterAi, WalksHomeBeyondItsLeash) {
  Ai(1).ResetTargetDist = 10;
  Start();
  const CMonster& monster = Spawn(1, 50, 20);
  Step(120);
  hero->SetPos({0, 20});
  // Exactly two flips mean that State_Revert ends as it began; a monster wavering between chase
  // and return would flip it more often.
  EXPECT_EQ(FramesThatChange(120, [&] { return monster.CheckState(State_Revert); }).size(), 2u);
  EXPECT_GT(X(monster), 30);
}

TEST_F(MonsterAi, WithoutALeashDropsATargetOutOfReachAndWanders) {
  MonsterAICSV& ai = Ai(1);
  ai.ResetTargetDist = 0;
  ai.ScanInterval = 5000;
  ai.RandMoveTime = 500;
  ai.MoveDistance = 4;
  Start();
  const CMonster& monster = Spawn(1, 50, 50);
  EXPECT_GT(FramesThatChange(300, [&] { return monster.LastRandMoveTime; }).size(), 6u);
  EXPECT_NEAR(X(monster), 50, 5);
  EXPECT_NEAR(Y(monster), 50, 5);
}

TEST_F(MonsterAi, ChoosesTheLastSkillThatReachesAndIsReady) {
  Ai(1);
  Skill(2).MaxRange = 30;
  Skill(3).MaxRange = 2;
  Monster(1).lSkill = {1, 2, 3};
  Start();
  Spawn(1, 24, 20);
  Step(10);
  // At a distance of 4, skill 3 with its range of 2 falls short, so skill 2, the later of the
  // other two, goes first. Its cooldown of a second outlasts the 10 frames, which leaves skill 1.
  EXPECT_THAT(host.released, ElementsAre(2, 1));
}

TEST_F(MonsterAi, ABossFollowsItsRotationAndRagesOnce) {
  for (bool hasRotation : {true, false}) {
    Boss(2).RageHpPercent = 50;
    Boss(2).RageSkillId = 4;
    Ai(2);
    for (int32_t id : {1, 2, 3, 4}) {
      Skill(id).ActionTime = 300;
      Data(id).CdTime = 0;
    }
    // The tables outlive each round, so the rotation of the first has to go before the second.
    tables->rotations._bossSkillSeqDict.Clear();
    if (hasRotation)
      Append(tables->rotations._bossSkillSeqDict[2]) = {2, CsvBossSkillSequence::Condition::Default, {2, 3}};
    host = {};
    Start();
    CMonster& boss = Spawn(2, 22, 20);
    Step(14);
    boss.SetHp(499);
    Step(15);
    // 499 is below 50 percent of 1000, so skill 4 comes once. The rotation then goes on where it
    // was: 2 came before the rage, and 3 follows it.
    EXPECT_EQ(host.released, hasRotation ? std::vector({2, 3, 2, 4, 3, 2}) : std::vector({1, 1, 1, 4, 1, 1}));
  }
}

TEST_F(MonsterAi, APatrolRaisesItsPointsAndEndsWithoutThem) {
  Ai(1);
  Monster(1).PatrolId = 7;
  for (int32_t index : {1, 2}) {
    tables->patrolPoints.m_Data[1][7].Add(index, std::make_shared<PointsCsvData>(PointsCsvData{1, 7, index, {}, {}}));
  }
  Start();
  std::vector<int32_t> points;
  CAiMonster* first = nullptr;
  for (int32_t patrolId : {7, 8}) {
    CMonster& monster = Spawn(1, 50, 50);
    if (!first) first = monster.GetAiMonster();
    monster.m_PatrolId = patrolId;
    monster.PatrolPosEvent = [&](int32_t, int32_t index) { points.push_back(index); };
    monster.PatrolEndEvent = [&](int32_t, int32_t index) { points.push_back(-index); };
    Step(5);
    EXPECT_EQ(monster.GetAiMonster()->GetAiState(), EAiState::AiState_Approach);
  }
  // Patrol 8 has no points, so its monster adds nothing to the list; -2 marks the end of patrol 7
  // at its second point.
  EXPECT_THAT(points, ElementsAre(1, 2, -2));

  first->Stop();
  first->StartPatrol();
  Step(5);
  EXPECT_EQ(first->GetAiState(), EAiState::AiState_Approach);
  EXPECT_THAT(points, ElementsAre(1, 2, -2, 1, 2, -2)) << "a patrol that has ended begins anew";
}

using TeammateAi = StageTest;

TEST_F(TeammateAi, FightsInManualPlayAndComesBackToItsSlot) {
  Hero(2).FollowPos1 = {-4, 0, -4};
  Learn(2, kHit, 0);
  Monster(1).lMaxHp = 100;
  Start({PlayerOf(7), PlayerOf(8, 2, true)});
  const CPlayer& mate = *stage->Players().Get(8);
  const CMonster& monster = Spawn(1, 16, 40);
  Step(120);
  EXPECT_TRUE(monster.IsDie());
  hero->SetPos({60, 20});
  Step(200);
  // The slot is the hero's place plus FollowPos1: 60 - 4 = 56 and 20 - 4 = 16.
  EXPECT_NEAR(X(mate), 56, 3);
  EXPECT_NEAR(Y(mate), 16, 3);
}

TEST_F(TeammateAi, UsesItsPassiveSkillAfterEnoughBulletsAndNeverItsEnergySkill) {
  Hero(2).TriggerPassiveCount = {4};
  Skill(kHit).CostBulletNum = 1;
  Data(kHit).CdTime = 200;
  Skill(3).isCostEnergy = true;
  // Slots 0, 1 and 2 get skills 1, 3 and 2, so the energy skill sits in slot 1 and the passive one
  // in slot 2.
  for (int32_t slot : {0, 1, 2}) Learn(2, Skill(std::array{1, 3, 2}[slot]).Id, slot);
  Learn(2, 99, 4).IsAttrSkill = true;
  Start({PlayerOf(7), PlayerOf(8, 2, true)});
  Spawn(1, 22, 20);
  Step(25);
  EXPECT_THAT(host.released, ElementsAre(1, 1, 1, 1, 2, 1));
  EXPECT_EQ(stage->Players().Get(8)->GetBulletNum(), -2);
  stage->Players().Get(8)->GetAiPlayer()->ToUltimateSkill();
  Step();
  EXPECT_EQ(host.released.back(), 3);
}

TEST_F(TeammateAi, TakesTheFocusMonster) {
  Learn(2, kHit, 0);
  Hero(2);
  Start({PlayerOf(7), PlayerOf(8, 2, true)});
  Spawn(1, 22, 20);
  CMonster& far = Spawn(1, 40, 20);
  Step(5);
  stage->Monsters().SetSelectMonster(far.GetUid());
  EXPECT_EQ(stage->Players().Get(8)->GetAiPlayer()->GetCurEnemy(), &far);
  EXPECT_EQ(hero->GetTarget(kHit, 30), &far);
}

using Aim = StageTest;

TEST_F(Aim, WeighsDistanceAgainstAngle) {
  struct Case {
    int32_t firstAngle;
    double firstDistance;
    int32_t secondAngle;
    double secondDistance;
    bool nearMonster;
    // The expected uid. Monsters count from 1 in each new stage, so 1 is the first of the case.
    int64_t chosen;
  };
  for (const Case& with :
       {Case{30, 2, 20, 9, false, 2}, {30, 2, 20, 9, true, 1}, {10, 5, 0, 5.5, false, 2}, {10, 5, 0, 6.5, false, 1}}) {
    Start();
    for (const auto& [angle, distance] :
         {std::pair(with.firstAngle, with.firstDistance), {with.secondAngle, with.secondDistance}}) {
      Spawn(1, 0, 0).SetPos(hero->GetPos() + CAlgo::DirOfAngle(angle) * FixedMath::Create(distance));
    }
    Step();
    EXPECT_EQ(stage->TargetSelection().OnFindNearMonster(20, with.nearMonster)->GetUid(), with.chosen);
  }
}

TEST_F(Aim, KeepsItsCandidatesForASecondAndFacesWithAUnitVector) {
  Start();
  Spawn(1, 28, 20);
  Step();
  ASSERT_TRUE(hero->GetTarget(kHit, 20));
  Spawn(1, 20, 22);
  // The search after frame 1 keeps its result for a second, 15 frames, so the closer monster that
  // came later is found only in frame 17.
  EXPECT_THAT(FramesThatChange(20, [&] { return stage->TargetSelection().OnFindNearMonster(20, false); }),
              ElementsAre(17));
  hero->UpdateFaceToTarget();
  Step();
  EXPECT_EQ(hero->GetDir(), Vector2d::right);
}

using Crowding = StageTest;

TEST_F(Crowding, AnAttackerGetsTheDirectionOfItsSide) {
  Start();
  CAvoidOverlap& avoid = hero->GetAvoid();
  // There are 32 directions, 11.25 degrees apart, and the index is rounded up: 250 / 11.25 = 22.2
  // gives 23.
  for (const auto& [degrees, index] : {std::pair(100, 9), {0, 0}, {180, 16}, {250, 23}, {300, 27}}) {
    const Engine::Vector2 place = avoid.getDirPos(Vector2d::CreateRotation(degrees).ToVector2() * 20, {}, 0, 4, 1);
    EXPECT_EQ(avoid.GetDirCount(index, false), 1) << degrees;
    EXPECT_NEAR(place.Length(), 4, 0.01);
  }
  // It gives its direction back in the ring in which it took it.
  avoid.getDirPos({20, 0}, {}, 0, 11, 1);
  EXPECT_EQ(avoid.GetDirCount(27, false), 0);
  EXPECT_EQ(avoid.getDirPos({}, {}, 0, 11, 1), Engine::Vector2());
  EXPECT_EQ(avoid.GetDirCount(0, true), 0);
}

TEST_F(Crowding, AttackersFromOneSideSpreadBeforeTheyShare) {
  Start();
  CAvoidOverlap& avoid = hero->GetAvoid();
  // The offset points at 99.9 degrees, which is direction 9. Three attackers take 9 and its
  // neighbours 8 and 10 at the full distance; the fourth finds them taken, shares 9 and is placed
  // closer in.
  const auto approach = [&](int32_t attacker) { return avoid.getDirPos({-3.5f, 20}, {}, 0, 9, attacker).Length(); };
  for (int32_t attacker : {1, 2, 3}) EXPECT_NEAR(approach(attacker), 9, 0.01);
  for (int32_t index : {8, 9, 10}) EXPECT_EQ(avoid.GetDirCount(index, false), 1);
  EXPECT_LT(approach(4), 5);
  EXPECT_EQ(avoid.GetDirCount(9, false), 2);
}

}  // namespace
}  // namespace MavoGame
