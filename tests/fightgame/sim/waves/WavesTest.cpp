/*
 * Runs stages frame by frame and checks the frame in which spawners, shots and events act. The
 * tests write table rows before Start(), then step and compare the frames in which a value changed
 * or the host was notified. A shot starts its events, waits for its condition, runs its end events
 * and gives way to the next shot or the end of the game. A frame lasts 63 ms.
 */
#include "fightgame/sim/StageTest.h"
#include "fightgame/sim/ai/CAiMonster.h"

namespace MavoGame {
namespace {

class Waves : public StageTest {
 protected:
  // LastUid() moves on with a new monster, so a change marks a spawn. The numbers count from the
  // stage's start, not from the call: a call made after ten frames can give 11.
  std::vector<int32_t> FramesOfSpawns(int frames) {
    return FramesThatChange(frames, [&] { return stage->Monsters().LastUid(); });
  }
};

TEST_F(Waves, AGroupSpawnsItsMonstersAndTheirDeathEndsTheStage) {
  MonsterSpawnerCSV& spawner = Spawner(5, 1, 2);
  spawner.SpawnDelay = 200;
  spawner.SpawnInterval = 63;
  Event(6, GameEventType::ShowTips, {"won"});
  Shot(1, ConditionalTypeId::NoMonster, {5}).EndEvents = {{6}};
  Start();
  EXPECT_THAT(FramesOfSpawns(6), ElementsAre(3, 5));
  // From here no monster is left: the end event goes out in frame 8, the shots are over in frame
  // 10 and the result follows in frame 26, which is 16 frames or 1008 ms later.
  stage->Spawners().UnSpawnMonsterByShot(1);
  EXPECT_THAT(FramesThatChange(30, [&] { return stage->Shots().CurShotsOver(); }), ElementsAre(10));
  EXPECT_THAT(host.Raised(FG_GameEvent::EventID), ElementsAre("1:5", "8:6"));
  EXPECT_THAT(host.Raised(FG_GameEvent::ShowTips), ElementsAre("8:won"));
  EXPECT_THAT(host.Raised(FG_GameEvent::GameOver), ElementsAre("26:True"));
  EXPECT_THAT(log.Texts(), IsEmpty());
}

TEST_F(Waves, WhatLiesOutsideTheMapIsNamed) {
  Block(5, 5);
  Spawner(5, 1, 2, 1000, 1000);
  Spawner(6, 1, 1);
  Area(3, 1000, 1000);
  Event(7, GameEventType::ShowMapAreaObj, {"3"});
  Shot(1, ConditionalTypeId::NoMonster, {5, 6, 7});
  Start();
  Step(10);
  EXPECT_EQ(Logged("the monster 1 of spawner 5 appears outside the map"), 2);
  EXPECT_EQ(Logged("Stage 1, event 7: no hero can enter an area outside the map: 3"), 1);
  // The total of 3 is the two monsters of spawner 5 and event 7, so spawner 6 inside the map logs
  // nothing.
  EXPECT_EQ(Logged("outside the map"), 3);
}

TEST_F(Waves, ShotsPlayInTheOrderOfTheirIdsSixFramesEach) {
  // The rows go in as 9, 1, 4 and play as 1, 4, 9.
  for (int32_t id : {9, 1, 4}) Shot(id, ConditionalTypeId::Default);
  Start();
  EXPECT_THAT(FramesThatChange(13, [&] { return stage->Shots().GetCurShotID(); }), ElementsAre(6, 12));
  EXPECT_EQ(stage->Shots().GetPreShotID(), 4);
  EXPECT_FALSE(stage->Shots().PlayShot(5));
  stage->Shots().Stop();
  Step(20);
  // Stop() freezes both the shot and its clock: the 20 frames add nothing to the 13 already
  // played.
  EXPECT_EQ(stage->Shots().GetCurShotID(), 9);
  EXPECT_EQ(stage->Shots().DurationTime(), 13 * 63);
}

TEST_F(Waves, EachConditionHoldsInItsFrame) {
  using enum ConditionalTypeId;
  struct Case {
    ConditionalTypeId condition;
    std::string argument;
    int32_t monsterType;  // of one that is killed after frame 20
    int32_t frame;
  };
  // Frame 21 means that the shot waited for the kill or the trigger, frame 4 that nothing held it.
  // 1000 ms are reached in frame 16, as 16 * 63 = 1008. 630 ms are exactly ten frames, which
  // separates the two combined conditions: one ends in frame 11, the other in frame 10. A time of
  // 0 sets no limit, and a text that is no number is logged and ends the shot as early as an
  // unknown condition does.
  const Case cases[] = {{ConditionalTypeId(77), "", 1, 4},
                        {DurationTime, "|1000|5", 1, 16},
                        {DurationTime, "soon", 1, 4},
                        {NoMonster, "", 1, 21},
                        {NoMonster, "", 7, 4},
                        {NoMonsterOrDurationTime, "630", 1, 11},
                        {NoMonsterOrDurationTime, "0", 5, 21},
                        {NoMonsterAndLimitDuration, "630", 2, 10},
                        {NoMonsterAndLimitDuration, "630", 6, 21},
                        {NoOilDrum, "", 6, 21},
                        {NoOilDrum, "", 1, 4},
                        {NoTreasureChest, "", 7, 21},
                        {WaitTrigger, "", 2, 21}};
  Event(6, GameEventType::PatrolSpawnMonster, {});
  for (const Case& with : cases) {
    Monster(1).Type = with.monsterType;
    GameShotCSV& shot = Shot(1, with.condition);
    shot.CompleteArg = with.argument;
    shot.EndEvents = {{6}};
    host = {};
    Start();
    CMonster& monster = Spawn(1, 40, 40);
    Step(20);
    monster.KillSelf();
    stage->Shots().SetWaitTrigger(false);
    Step();
    EXPECT_THAT(host.Raised(FG_GameEvent::EventID), ElementsAre(std::to_string(with.frame) + ":6"))
        << static_cast<int>(with.condition);
  }
  // The host is reset for each case but the log runs on, so a count of one shows that the other
  // cases did not log this line.
  EXPECT_EQ(Logged("Stage 1, shot 1: the condition needs a time"), 1);
  EXPECT_EQ(Logged("Stage 1, shot 1: the condition 77 is unknown"), 1);
}

TEST_F(Waves, AnEventWithATableErrorIsLoggedAndCompletes) {
  using enum GameEventType;
  Area(4, 60, 60);
  Event(1, SpawnMonster, {"99"});
  Event(2, SpawnMonster, {});
  Event(3, ShowCaption, {});
  Event(4, MonsterAiActive, {"true"});
  Event(5, ShowMapAreaObj, {"x"});
  Event(6, ShowMapAreaObj, {"5"});
  Event(7, ShowMapAreaObj, {"4", "maybe"});
  Spawner(8, 99, 1);
  Spawner(9, 1, 2).SpawnType = 7;
  Event(11, static_cast<GameEventType>(99), {});
  Shot(1, ConditionalTypeId::NoMapAreaObj, {1, 2, 3, 4, 5, 6, 7, 8, 9, 0, 10, 11});
  Start();
  Step(30);
  // The stage still reaches its end, so no failed event keeps the shot waiting.
  EXPECT_EQ(host.Raised(FG_GameEvent::GameOver).size(), 1u);
  EXPECT_EQ(Logged("Stage 1, "), 9);
  EXPECT_EQ(Logged("Stage 1, event 6: 不存在对应的区域Id: 5"), 1);
  for (const char* line : {"不是整数", "不存在对应的区域Id", "展示区域参数错误", "EventId 10 is Not Exist"})
    EXPECT_EQ(Logged(line), 1) << line;
  EXPECT_EQ(Logged("生成怪物错误 spawn type=7"), 2);
}

TEST_F(Waves, EventsWakeMonstersShowCaptionsAndStopTheTeam) {
  Ai(1);
  Spawner(1, 1, 1, 3, -4).IsPauseAi = true;
  Event(2, GameEventType::MonsterAiActive, {"False", "1"});
  Event(3, GameEventType::ShowCaption, {"Hello"});
  Event(4, GameEventType::PlayTimeline, {"x"});
  Shot(1, ConditionalTypeId::Default, {1}).EndEvents = {{2, 3, 4}};
  Start({PlayerOf(7), PlayerOf(8)});
  CPlayer& other = *stage->Players().Get(8);
  // The second player is set moving so that the timeline has something to stop.
  other.MoveTo({60, 20}, 0, kMoveByAi);
  Step(3);
  const CMonster& monster = *stage->Monsters().Get(1);
  EXPECT_EQ(monster.GetPos(), Vector2d(3, -4));
  EXPECT_TRUE(monster.GetAiMonster()->IsPause);
  Step();
  EXPECT_FALSE(monster.GetAiMonster()->IsPause);
  EXPECT_THAT(view.notes, ElementsAre("Hello"));
  EXPECT_THAT(host.Raised(FG_GameEvent::PlayTimeline), ElementsAre("4:0"));
  EXPECT_FALSE(other.IsMoving());
  EXPECT_EQ(other.GetDir(), hero->GetDir());
}

TEST_F(Waves, ASingleGroupWaitsForItsMonstersDeath) {
  MonsterSpawnerCSV& spawner = Spawner(5, 1, 3);
  spawner.IsSingle = true;
  spawner.SpawnArea = 1;
  Shot(1, ConditionalTypeId::Default, {5});
  Start();
  EXPECT_THAT(FramesOfSpawns(10), ElementsAre(2));
  EXPECT_EQ(stage->Monsters().Get(1)->GetPos(), Vector2d(37, 40));
  EXPECT_TRUE(stage->Spawners().IsExistGroupByShotAndGroupAndCamp(1, 5, 2));
  stage->Monsters().Get(1)->KillSelf();
  EXPECT_THAT(FramesOfSpawns(10), ElementsAre(11));
  EXPECT_FALSE(stage->Shots().CurShotsOver());
}

TEST_F(Waves, AGroupReportsOnceHoweverItEnds) {
  Spawner(1, 1, 0);
  Spawner(2, 1, 2);
  Spawner(3, 1, 50);
  Start();
  std::vector<int32_t> reports;
  for (int32_t id : {1, 2, 3})
    stage->Spawners().SpawnGroup({id, 1, 1, id}, [&](int32_t serial) { reports.push_back(serial); });
  // A group of no monsters reports inside SpawnGroup(), before a frame has run.
  EXPECT_THAT(reports, ElementsAre(1));
  Step(5);
  stage->Spawners().ClearAllGrounp();
  EXPECT_THAT(FramesOfSpawns(5), IsEmpty());
  EXPECT_THAT(reports, ElementsAre(1, 2, 3));
}

TEST_F(Waves, TheResultWaitsForAPauseAndOtherTimersDont) {
  Shot(1, ConditionalTypeId::NoMonster);
  Start();
  while (!stage->Shots().CurShotsOver()) Step();
  bool hasRung = false;
  stage->Timers().RegisterEvent(1000, [&] { hasRung = true; });
  stage->PauseOrResume(true, false);
  // 100 frames are 6300 ms, well past the timer's 1000.
  Step(100);
  EXPECT_TRUE(hasRung);
  EXPECT_THAT(host.Raised(FG_GameEvent::GameOver), IsEmpty());
  stage->PauseOrResume(false, false);
  EXPECT_THAT(FramesThatChange(40, [&] { return host.Raised(FG_GameEvent::GameOver).size(); }), testing::SizeIs(1));
}

}  // namespace
}  // namespace MavoGame
