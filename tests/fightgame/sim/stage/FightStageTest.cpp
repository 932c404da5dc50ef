/*
 * Covers the stage as a whole: how it starts or refuses to, counts frames, pauses, ends and lets
 * go of what it made, along with the bytes of the start record and the animation of a move. What
 * leaves the stage is recorded in host, view and log, and much is checked there. Events reach
 * host.listener in the middle of a frame, which the release and error tests rely on.
 */
#include "base/containers/JGameStream.h"
#include "fightgame/sim/StageTest.h"
#include "fightgame/sim/skills/SkillObjects.h"

namespace MavoGame {
namespace {

using Stage = StageTest;

TEST_F(Stage, AHeroKillsAMonsterAndTheGameIsOver) {
  Monster(1).lMaxHp = 100;
  Spawner(5, 1, 1, 22, 20);
  Shot(1, ConditionalTypeId::NoMonster, {5});
  Start();
  Step();
  // The spawner's monster is there only after a first frame, hence the first hit in frame 2. Two
  // hits of 59 exceed its health of 100.
  const CMonster& monster = *stage->Monsters().GetMonster(1);
  EXPECT_THAT(FramesThatChange(
                  60, [&] { return monster.GetHP(); }, [&] { Use(kHit, monster); }),
              ElementsAre(2, 18));
  EXPECT_THAT(host.Raised(FG_GameEvent::GameOver), ElementsAre("36:True"));
  EXPECT_FALSE(monster.IsOnMap());
  EXPECT_THAT(log.Texts(), IsEmpty());
}

TEST_F(Stage, DrawsFromItsSeed) {
  Start();
  for (int32_t expected : {1, 563, 193}) EXPECT_EQ(stage->GetRand(0, 1000), expected);
  // An empty or a reversed range gives its first bound.
  EXPECT_EQ(stage->GetRand(5, 5), 5);
  EXPECT_EQ(stage->GetRand(5, -5), 5);

  FSPRandom random;
  EXPECT_EQ(random.Rnd(), 37 * FSPRandom::Mask15Bit_1);
  // The state before one whose 15 bits are all zero.
  for (int32_t seed = 0;; ++seed) {
    // The shift binds tighter than the mask, so seeds are passed over until the masked bits of the
    // next state are zero.
    if ((seed * FSPRandom::PrimeA + FSPRandom::PrimeB) >> 16 & FSPRandom::Mask15Bit) continue;
    random.SetSeed(seed);
    break;
  }
  EXPECT_EQ(random.Range(5, 10), 4);
}

TEST_F(Stage, DoesNotStartWithoutItsRows) {
  EXPECT_FALSE(FightStage::Create(tables, host, view)->Start(StartRecord({}, 0, 9), {}));
  EXPECT_EQ(Logged("场景配置找不到！sceneId:9"), 1);
  Map().m_CId = 9;
  EXPECT_FALSE(FightStage::Create(tables, host, view)->Start(StartRecord({}), {}));
  EXPECT_EQ(Logged("加載場景失敗"), 1);
}

TEST_F(Stage, LeavesOutPlayersThatItCannotPlace) {
  Map().m_createDir = 90;
  Hero(2).FollowPos1 = {2, 0, -3};
  Start({PlayerOf(8, 2, true), PlayerOf(7), PlayerOf(7, 2), PlayerOf(9, 99)});
  EXPECT_THAT(stage->Players().All().Keys(), ElementsAre(8, 7));
  // The second entry for 7 and the one with the unknown hero 99 drop out. The direction of 90
  // turns the robot's offset (2, -3) clockwise to (-3, -2), so he stands at (17, 18).
  EXPECT_EQ(Logged("is left out"), 2);
  EXPECT_EQ(hero->GetPos(), Vector2d(20, 20));
  EXPECT_NEAR(X(*stage->Players().Get(8)), 17, 0.001);
  EXPECT_NEAR(Y(*stage->Players().Get(8)), 18, 0.001);
}

TEST_F(Stage, AServerMayNamePlayersByItsOwnNumbers) {
  Start({PlayerOf((int64_t{1} << 32) + 7), PlayerOf(3'000'000'001)});
  // Ids are cut to 32 signed bits: 2^32 + 7 becomes 7, and 3000000001 - 2^32 is -1294967295.
  EXPECT_THAT(stage->Players().All().Keys(), ElementsAre(7, -1'294'967'295));
  EXPECT_TRUE(hero);
}

TEST_F(Stage, SoloNothingRunsOrCountsBeforeTheSceneHasLoaded) {
  stage = FightStage::Create(tables, host, view);
  stage->Start(StartRecord({PlayerOf(7)}), {.localActorId = 7});
  hero = stage->Players().GetMaster();
  Walk(Vector2d::right);
  Step(5);
  EXPECT_EQ(stage->Frame(), 0);
  // The walk sent before this is dropped, not kept for the first frame: five frames later the hero
  // stands still.
  stage->MapLoaded();
  Step(5);
  EXPECT_EQ(stage->Frame(), 5);
  EXPECT_FALSE(hero->IsMoving());
}

TEST_F(Stage, TimersGoOnAtHalfSpeedInASoloPause) {
  Start();
  int fired = 0;
  // A running step moves timers by 126 and a paused one by 63, so this is due on the second step
  // of the pause, while Frame stays at 1.
  stage->Timers().RegisterEvent(126 + 63 + 63, [&] { ++fired; });
  Step();
  stage->PauseOrResume(true);
  Step();
  EXPECT_EQ(fired, 0);
  Step();
  EXPECT_EQ(fired, 1);
  EXPECT_EQ(stage->Frame(), 1);
  EXPECT_THAT(host.Raised(FG_GameEvent::PauseGame), ElementsAre("2:True"));
}

TEST_F(Stage, AReleaseInAFrameWaitsForItsEnd) {
  Event(1, GameEventType::ShowTips, {"tip"});
  Spawner(2, 1, 1);
  Shot(1, ConditionalTypeId::Default, {1, 2});
  Start();
  host.listener = [&](FG_GameEvent, const Engine::Value&) {
    // Called inside a frame, this leaves the stage running until the frame is over. No other frame
    // follows, so lastFrame is 1 despite Step(3).
    stage->Release();
    EXPECT_TRUE(stage->IsRunning());
  };
  Step(3);
  EXPECT_FALSE(stage->IsRunning());
  EXPECT_EQ(host.lastFrame, 1);
  // Also the monster that had not joined its list yet has left.
  ASSERT_EQ(view.creatures.size(), 2u);
  for (const auto& creature : view.creatures) EXPECT_EQ(creature->Count(CmdFspEnum::eMtBaseDestory), 1);
}

TEST_F(Stage, AnErrorBehindAPortIsLoggedAndTheFrameGoesOn) {
  Event(1, GameEventType::ShowTips, {"tip"});
  Spawner(2, 1, 1);
  Shot(1, ConditionalTypeId::Default, {1, 2});
  Start();
  host.listener = [](FG_GameEvent, const Engine::Value&) { throw Engine::ArgumentError("a broken listener"); };
  Step();
  EXPECT_EQ(Logged("a broken listener"), 3);
  // The spawner comes after the tip in the shot, so its monster shows that the throwing listener
  // did not cut the frame short.
  EXPECT_TRUE(stage->Monsters().IsExistMonster());
}

TEST_F(Stage, AThingKeptFromOutsideKeepsItsStageAndNoLonger) {
  Start();
  Use(kHit, Spawn(1, 22, 20));
  Step();
  auto marker = Share(*hero->GetSkillInfo(kHit).m_skillObject);
  auto monster = Share(*stage->Monsters().GetMonster(1));
  // A callback of its own must not keep it either.
  monster->PatrolEndEvent = [monster](int32_t, int32_t) {};
  const std::weak_ptr<FightStage> weak = stage;
  // The test gives up its own pointer, so that marker and monster alone hold the stage. The
  // monster's callback holds the monster, a cycle that would outlive monster.reset() if Release
  // did not break it.
  std::exchange(stage, nullptr)->Release();

  const size_t events = host.events.size();
  monster->KillSelf();
  monster->SendSkill(kHit, {}, {}, nullptr);
  EXPECT_EQ(marker->GetOwner(), nullptr);
  EXPECT_EQ(host.deaths, 0);
  EXPECT_EQ(host.events.size(), events);
  monster.reset();
  EXPECT_FALSE(weak.expired());
  marker.reset();
  EXPECT_TRUE(weak.expired());
}

TEST_F(Stage, ASkillObjectEndsWhenItHasLeftAndNothingNamesIt) {
  Start();
  const CMonster& monster = Spawn(1, 22, 20);
  Use(kHit, monster);
  Step();
  // The hero's skill info still names the object after it has left the map. That keeps it alive
  // until the next cast puts another in its place.
  const std::weak_ptr<CSkillObjectBase> first = hero->GetSkillInfo(kHit).m_skillObject;
  Step(40);
  EXPECT_FALSE(first.lock()->IsOnMap());
  Use(kHit, monster);
  Step();
  EXPECT_TRUE(first.expired());
}

TEST(StartRecordBytes, RoundTripAndRefuseAWrongCount) {
  PVPStartParam record = StartRecord({PlayerOf(int64_t{1} << 40, 2, true)}, 5);
  record.players[0].SetName(std::string(33, 'x'));
  // 22 bytes for the record itself and 51 for its one player, filled to the last byte.
  JGameStream stream(22 + 51);
  record.Write(stream);
  EXPECT_EQ(stream.GetRest(), 0);

  PVPStartParam read;
  stream.Seek(0);
  read.Read(stream);
  ASSERT_EQ(read.players.size(), 1u);
  EXPECT_EQ(read.gameParam.id, 5);
  EXPECT_EQ(read.players[0].userId, int64_t{1} << 40);
  EXPECT_TRUE(read.players[0].bRobot);
  EXPECT_EQ(read.players[0].GetName(), std::string(32, 'x'));

  stream.Seek(18);
  // Overwrites the player count. Multiplied by 51 in 32 bits it wraps to 26, fewer than the 51
  // bytes that are left, so only a wider calculation finds it too large.
  stream.WriteInt(2105376126);
  stream.Seek(0);
  read.Read(stream);
  EXPECT_THAT(read.players, IsEmpty());
}

TEST(CommandRecords, TheAngleOfAMovePicksItsAnimation) {
  using enum MoveEnum;
  // Each bound belongs to the range that begins there, except 315, which is still left.
  const std::pair<float, MoveEnum> cases[] = {{44.9f, eFront}, {45, eRight}, {134.9f, eRight}, {135, eBack},
                                              {224.9f, eBack}, {225, eLeft}, {315, eLeft},     {315.1f, eFront}};
  for (const auto& [angle, expected] : cases) EXPECT_EQ(CmdFspLogicMove({1, 0, 0}, angle).m_moveDir, expected) << angle;
}

}  // namespace
}  // namespace MavoGame
