/*
 * Plays short scenes on a small stage and checks movement, the lists of things on the map and the
 * ways a stage ends. A test fills the tables first, then calls Start, gives orders and lets Step
 * pass the frames. Results are read from the creatures themselves and from what the recording host
 * and view were told. In this solo setting the hero starts at x = 20, y = 20, facing up.
 */
#include "fightgame/sim/StageTest.h"

namespace MavoGame {
namespace {

using BattleMap = StageTest;

TEST_F(BattleMap, AHeroWalksWithoutTurningUntilAMoveOfDirectionZero) {
  Start();
  Walk(Vector2d::right);
  Step(10);
  EXPECT_EQ(hero->GetPos().x, 1558400);
  EXPECT_EQ(hero->GetDir(), Vector2d::up);
  EXPECT_EQ(ViewOf(*hero).pos, CMap::ToWorldPos(hero->GetPos()));
  Walk(Vector2d::zero);
  Step(10);
  EXPECT_EQ(hero->GetPos().x, 1558400);
  // Ten steps of walking show the view one move, not one per frame, and the stop follows as its
  // last entry.
  EXPECT_EQ(ViewOf(*hero).Count(CmdFspEnum::eFspMove), 1);
  EXPECT_EQ(ViewOf(*hero).kinds.back(), CmdFspEnum::eFspStopMove);
}

TEST_F(BattleMap, AMoveEndsNearItsTargetAtAnySpeed) {
  Start();
  // The way is 10 long, so the fast speeds would carry the monster past its target if the last
  // step were not cut short.
  for (int32_t speed : {6, 20, 45, 100, 1000}) {
    CMonster& monster = Spawn(1, 50, 50);
    int arrivals = 0;
    monster.MoveTo({60, 50}, FixedMath::Create(speed), kMoveByAi);
    // Adds 1 only if the monster still counts as moving when the callback runs. The sum of 1 below
    // therefore also shows that arrival is reported before the move is cleared.
    monster.SetMoveCallBack([&] { arrivals += monster.IsMoving(); });
    Step(40);
    EXPECT_FALSE(monster.IsMoving()) << speed;
    EXPECT_NEAR(X(monster), 60, 1) << speed;
    EXPECT_EQ(arrivals, 1);
  }
}

TEST_F(BattleMap, TheGridStopsAWalkAndABarrierDeflectsIt) {
  Block(23, 20);
  Monster(2).bIsBarrier = true;
  Start();
  Walk(Vector2d::right);
  Step(30);
  EXPECT_NEAR(X(*hero), 22.8, 0.2);
  EXPECT_EQ(Y(*hero), 20);

  // The rectangle reaches from (20, 28) to (24, 32): the hero slides along its lower edge and goes on behind its
  // corner.
  const CMonster& barrier = Spawn(2, 22, 30);
  // The slight lean to the left decides which way he slides: toward the corner at x = 20, and from
  // there up past y = 32.
  Walk({-0.1, 0.995});
  for (int frame = 0; frame < 60; ++frame) {
    Step();
    EXPECT_FALSE(barrier.IsContain(hero->GetPos())) << frame;
  }
  EXPECT_LT(X(*hero), 20);
  EXPECT_GT(Y(*hero), 33);
}

TEST_F(BattleMap, NobodyLosesHisFacingWhereHeCannotGo) {
  Block(23, 40);
  // The second player keeps the stage going when the hero is killed below, as it is lost only with
  // the last of them.
  Start({PlayerOf(7), PlayerOf(8, 1, true)});
  CMonster& monster = Spawn(1, 20, 40);
  // The blocked cell at x = 23 lies before the target, so the monster spends many of the 60 steps
  // pushing against it without moving.
  monster.MoveTo({30, 40}, 0, 0);
  Step(60);
  EXPECT_LT(X(monster), 23);
  EXPECT_EQ(monster.GetDir(), Vector2d::right);

  hero->KillSelf();
  hero->OnRelive();  // he is there already
  EXPECT_EQ(hero->GetDir(), Vector2d::up);
}

TEST_F(BattleMap, AnIdInUseIsSkippedAndWhatIsRemovedLeavesTheMap) {
  Start();
  CMonster& chosen = *stage->Monsters().Create(1, 2);
  stage->Map().Enter(chosen);
  // Id 2 is taken by the call above, so numbering goes 1, 3.
  EXPECT_EQ(Spawn(1, 40, 40).GetUid(), 1);
  EXPECT_EQ(Spawn(1, 40, 40).GetUid(), 3);
  Step();
  stage->RemoveThing(THINGCLASS_MONSTER, 2);
  // Still read after the removal, so RemoveThing must take the monster off the map without
  // destroying it at once.
  EXPECT_FALSE(chosen.IsOnMap());
  EXPECT_EQ(stage->Map().GetObjList(THINGCLASS_MONSTER).Count(), 2);
  stage->CleanUpThings();
  EXPECT_TRUE(stage->Map().GetObjList(THINGCLASS_MONSTER).IsEmpty());
}

TEST_F(BattleMap, FindsFreePointsRingByRing) {
  // The order of the search is part of the result: a changed order would put things elsewhere.
  // Each round blocks the point just found and so forces the next one.
  const Vector2d order[] = {{0, 1},   {1, 0},  {0, -1}, {-1, 0}, {1, 1}, {1, -1},
                            {-1, -1}, {-1, 1}, {0, 2},  {1, 2},  {2, 0}, {2, -1}};
  Block(10, 10);
  for (Vector2d offset : order) {
    Start();
    Vector2d pos(10, 10);
    ASSERT_TRUE(stage->Map().FindEmptyPos(pos, 3));
    EXPECT_EQ(pos - Vector2d(10, 10), offset);
    Block(FixedMath::ToInt(pos.x), FixedMath::ToInt(pos.y));
  }
  Vector2d pos(10, 10);
  // The limit itself is not searched. With 3, points two cells away were found; with 2, only the
  // eight neighbours count, and they are blocked by now, although (10, 8) is still free.
  EXPECT_FALSE(stage->Map().FindEmptyPos(pos, 2));
}

TEST_F(BattleMap, ARandomPointDrawsXFirstAndOnlyWhenAskedTo) {
  Start();
  const uint64_t hash = stage->StateHash();
  Vector2d pos(600, 600);
  stage->Map().findRandomPos(pos, 500, false);
  // Without the flag no random number may be drawn, since a draw would change the hash.
  EXPECT_EQ(stage->StateHash(), hash);
  pos = {600, 600};
  stage->Map().findRandomPos(pos, 500, true);
  // The offsets are -499 and 63, within the range of 500. The exact point holds only while x is
  // drawn before y.
  EXPECT_EQ(pos, Vector2d(101, 663));
}

TEST_F(BattleMap, ScansFindThingsInTheFirstZoneAndOffTheGridOnce) {
  Skill(2).TargetingLogic = Target_AeAroundPosition;
  Skill(2).Radius = 12;
  Start();
  CMonster& monster = Spawn(1, 15, 15);
  for (Vector2d pos : {Vector2d(5, 5), Vector2d(-20, -20), Vector2d(15, 15), Vector2d(400, 5)}) {
    monster.SetPos(pos);
    // The scan is centred 9 to the right of the monster, within the radius of 12 but possibly in
    // another zone. ElementsAre also fails if the monster is found twice.
    EXPECT_THAT(CSkillDataLogic::ScanUnitForTarget(Skill(2), *hero, pos + Vector2d(9, 0)), ElementsAre(&monster));
  }
}

TEST_F(BattleMap, AnEventShowsAnAreaAndWalkingIntoItEndsTheShot) {
  Area(4, 26, 20);
  Event(1, GameEventType::ShowMapAreaObj, {"4"});
  Shot(1, ConditionalTypeId::NoMapAreaObj, {1});
  Start();
  Step(10);
  EXPECT_EQ(view.effects.size(), 3u);  // the area, its arrow and the guide arrow
  EXPECT_EQ(hero->GetAreaId(), -1);
  Walk(Vector2d::right);
  Step(11);
  EXPECT_EQ(hero->GetAreaId(), 4);
  EXPECT_THAT(view.effects, IsEmpty());
  Step(20);
  EXPECT_EQ(host.Raised(FG_GameEvent::MapAreaGuard).size(), 2u);
  EXPECT_EQ(host.Raised(FG_GameEvent::GameOver).size(), 1u);
}

TEST_F(BattleMap, TheStageIsLostWhenTheLastHeroDiesWhoeverThatIs) {
  Start({PlayerOf(7), PlayerOf(8, 1, true)});
  hero->KillSelf();
  Step(20);
  // The hero's own death does not decide the stage while player 8 lives.
  EXPECT_TRUE(stage->Map().IsWinGame);
  stage->Players().Get(8)->KillSelf();
  Step(40);
  EXPECT_THAT(host.Raised(FG_GameEvent::GameOver), ElementsAre("36:False"));
  EXPECT_EQ(host.Raised(FG_GameEvent::PlayerDead).size(), 1u);
}

TEST_F(BattleMap, ABossDeathKillsAllMonstersAndEndsTheStageOnce) {
  mapId = 3;  // which ends without a delay
  Map();
  Shot(1, ConditionalTypeId::WaitTrigger);
  Boss(2);
  Start();
  // Two of the three have the boss's id, so one boss dies while the death of the other is being
  // handled. Three deaths and one GameOver show that this does not start the ending again.
  for (int32_t monsterId : {2, 1, 2}) Spawn(monsterId, 40, 40);
  stage->Monsters().GetBoss()->KillSelf();
  EXPECT_EQ(host.deaths, 3);
  EXPECT_THAT(host.Raised(FG_GameEvent::GameOver), ElementsAre("1:True"));
  Step(40);
  EXPECT_EQ(host.Raised(FG_GameEvent::GameOver).size(), 1u);
}

TEST_F(BattleMap, AnEditorGetsNoPlacedMonstersAndNoEnd) {
  Place(1, 30, 30);
  Shot(1, ConditionalTypeId::Default);
  // Must be set before Start, which would otherwise place the monster from the table.
  switches.hasEditor = true;
  Start();
  Step(40);
  EXPECT_TRUE(stage->Monsters().All().IsEmpty());
  EXPECT_EQ(stage->Shots().GetCurShotID(), 1);
}

}  // namespace
}  // namespace MavoGame
