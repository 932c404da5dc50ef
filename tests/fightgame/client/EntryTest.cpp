/*
 * Drives the client's entry code from start-up to the end of a stage, mostly through the same Lua
 * calls and events that game scripts use. The fixture supplies a loaded world, and most cases
 * start the sample stage, step frames and then look at the managers. Lua globals set by one Run
 * are read by later ones, which is how results come back from callbacks. The helpers at the end,
 * for times, timed events, the joystick and timelines, need no stage and use a bare world or none.
 */
#include "ClientWorld.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/canvas/Image.h"
#include "engine/content/Resources.h"
#include "engine/device/Clock.h"
#include "engine/device/InputControl.h"
#include "engine/device/Preferences.h"
#include "fightgame/client/entry/CGlobalCommonMgr.h"
#include "fightgame/client/entry/CTimeEventMgr.h"
#include "fightgame/client/entry/ClientInit.h"
#include "fightgame/client/entry/ClientStageHost.h"
#include "fightgame/client/entry/JoystickComponent.h"
#include "fightgame/client/entry/ResPreloadChecker.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/client/entry/Stat.h"
#include "fightgame/client/entry/TimelineParts.h"
#include "framework/runtime/stage/SceneMgr.h"

namespace MavoGame {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using FightEntry = ClientTest;

TEST_F(FightEntry, LoadingEndsWithTheLastPanelAndTestModeStartsTheDefaultStage) {
  // With hasPanels the screens keep the loading callback instead of finishing at once, so the test
  // can report each panel itself.
  screens.hasPanels = client->isTestMode = true;
  world.Run("starts = 0 MavoGame.FG_EventSystemMgr.Instance:AddListener(0, function() starts = starts + 1 end)");
  client->Init();
  StepsUntil([&] { return bool(screens.panelLoaded); });
  for (int32_t panel = 1; panel <= 5; ++panel) {
    EXPECT_TRUE(ClientInit::isFirstLoading);
    screens.panelLoaded(panel, 5);
    // Panels fill the last 60 percent: each of five adds 0.12 to 0.4, and the fifth reaches 1.
    EXPECT_NEAR(client->m_gameinit->targetPercent, 0.4 + 0.12 * panel, 1e-6);
  }
  // The fifth panel ends the loading within its own call, so no frame is stepped before these
  // checks.
  EXPECT_FALSE(ClientInit::isFirstLoading);
  EXPECT_EQ(world.Run("return starts"), "1");
  EXPECT_TRUE(client->needPlayStartTimeline && Server().IsRunning());
}

TEST_F(FightEntry, TheScriptsRoadLoadsTheTablesToo) {
  CsvMgr::InstanceClear();
  // Without tables the answer is 3, with them 2. Asserting the 3 first proves that the tables are
  // gone, so the 2 below can only come from the script's loading.
  ASSERT_EQ(ClientInit::GetValidOcc(2), 3);
  world.Run("MavoGame.Client.Inst().m_gameinit:OnResInfoLoaded()");
  StepsUntil([] { return !ClientInit::isFirstLoading; });
  EXPECT_EQ(ClientInit::GetValidOcc(2), 2);
}

TEST_F(FightEntry, AnArchiveNodeWithoutAFightStartsAStageWithoutHeroes) {
  // This node runs a PvE stage with no master, so code that runs then must cope with a null
  // GetMaster.
  world.Run("MavoGame.GameArchiveMgr.Instance:Load(MavoGame.GameArchiveNode.EnterSLG1)");
  EXPECT_TRUE(Server().IsRunning() && Server().m_bPve && !CPlayerMgr::GetMaster());
  world.Run("MavoGame.GameArchiveMgr.Instance:Load(MavoGame.GameArchiveNode.Stage3_Timeline4)");
  EXPECT_TRUE(CPlayerMgr::GetMaster());

  // An unknown scene also ends the stage that was running and takes its map down.
  client->m_gameinit->StartLoadRes(77);
  EXPECT_FALSE(Server().IsRunning() || CMapMgr::Get());
  EXPECT_TRUE(Logged("场景配置找不到！sceneId:77"));
}

TEST_F(FightEntry, ThePilotWinsTheSampleStageWithoutAnError) {
  world.Run("Fight.PlaySolo(function(isWon) result = isWon end)");
  // The script sets result only when the fight ends, so a null means it is still going on.
  StepsUntil([&] { return !world.Evaluate("return result").IsNull(); });
  EXPECT_EQ(world.Run("return result"), "True");
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error), IsEmpty());
  EXPECT_EQ(TakeStatistics(), "RPG_KILL_MONSTER_1");
  // Blocked ground comes from the scene's own grid, which shows that the map was read and not
  // replaced by an open field.
  EXPECT_FALSE(CMapMgr::Get()->IsCanGo(Vector2d(30, 65))) << "the wall of the scene's grid";
}

TEST_F(FightEntry, AStoryHearsTheEndOfAStageThatDoesNotExistOrIsLeft) {
  // The listener appends to one text, so both the number and the order of its calls can be
  // checked.
  world.Run(R"(
    heard, bus, Event = "", MavoGame.FG_EventSystemMgr.Instance, MavoGame.FG_GameEvent
    bus:AddListener(Event.GameOver, function(isWon) heard = heard .. tostring(isWon) .. " " end)
    bus:DispatchEvent(Event.StartGame, 99)
  )");
  // Stage 99 does not exist, and the story hears false inside the dispatch itself, with no frame
  // between.
  EXPECT_EQ(world.Run("return heard"), "false ");
  world.Run("bus:DispatchEvent(Event.StartGame, 1)");
  StepsUntil([] { return Server().IsRunning(); });
  // Starting a solo fight leaves the story's stage, which counts as lost for the story.
  world.Run("Fight.PlaySolo()");
  EXPECT_EQ(world.Run("return heard"), "false false ");
  world.Run("bus:DispatchEvent(Event.StartGame, 1) bus:DispatchEvent(Event.ExitFightGame, nil)");
  EXPECT_EQ(world.Run("return heard"), "false false ") << "its story has gone";
}

TEST_F(FightEntry, AStopInAFrameWaitsForItsEndAndLeavesTheMapOnView) {
  StartSolo();
  // Stop is called from within a frame. IsRunning must stay true until that frame ends, as the
  // rest of the frame still uses the stage.
  world.Run("server.OnFrameDone:Add(function() server:Stop(true) wasRunning = server.IsRunning end)");
  Steps(1);
  EXPECT_EQ(world.Run("return wasRunning"), "True");
  EXPECT_FALSE(Server().IsRunning() || Server().m_bPve);
  // Stopping keeps the map, the heroes and the scene so that the last picture can stay; only
  // Destroy lets them go, all together.
  EXPECT_TRUE(CMapMgr::Get() && CPlayerMgr::GetMaster() && SceneMgr::Instance()->IsLoaded());
  CMapMgr::Destroy();
  EXPECT_FALSE(CMapMgr::Get() || CPlayerMgr::GetMaster() || SceneMgr::Instance()->IsLoaded());
}

TEST_F(FightEntry, AStageThatIsStoppedWhileItLoadsNeverBegins) {
  // Both calls run in one script, so the stop arrives before a single frame of loading.
  world.Run("Fight.PlaySolo() server:Stop(true)");
  StepsUntil([] { return SceneMgr::Instance()->IsLoaded(); });
  // The scene still finishes loading; the extra frames give a wrongly surviving start the chance
  // to show itself.
  Steps(2);
  EXPECT_FALSE(Server().Context()->isBeignControl);
}

TEST_F(FightEntry, ScriptsMayKeepThingsBeyondTheirStage) {
  StartSolo();
  // The globals hold a hero and the list of players across the next start, which replaces the
  // stage beneath them.
  world.Run("hero, heroes = MavoGame.CPlayerMgr.GetMaster(), MavoGame.CPlayerMgr.GetAllPlayers()");
  StartSolo();
  // Collecting garbage first would expose a handle that no longer keeps its object. Killing the
  // old hero must not touch the new master, checked next.
  EXPECT_EQ(world.Run("collectgarbage() hero:KillSelf() return heroes[2]:GetHeroID()"), "2");
  EXPECT_FALSE(CPlayerMgr::GetMaster()->IsDie());
  EXPECT_THAT(world.ErrorOf("MavoGame.CPlayerMgr.Add(9, hero)"), testing::HasSubstr("earlier stage"));
}

TEST_F(FightEntry, OnlyTheEventsOfScriptsAreHandedToTheStage) {
  StartSolo();
  // An event the host raises goes to listeners but is not fed back into the stage, so the shots
  // stay open.
  ClientStageHost::Instance().RaiseEvent(FG_GameEvent::BossDead, 3);
  EXPECT_FALSE(Server().Stage()->Shots().CurShotsOver());
  // Also one that is raised inside an event of the stage.
  world.Run(R"(local bus, event = MavoGame.FG_EventSystemMgr.Instance, MavoGame.FG_GameEvent
               bus:AddListener(event.ShowTips, function(value) bus:DispatchEvent(event.BossDead, value) end))");
  // The host's ShowTips reaches the script, whose BossDead with the same value then counts as an
  // event of scripts and ends the shots.
  ClientStageHost::Instance().RaiseEvent(FG_GameEvent::ShowTips, 3);
  EXPECT_TRUE(Server().Stage()->Shots().CurShotsOver());
}

TEST_F(FightEntry, TheSharedTimerStepsTwiceInAFrameAndOnceInAPause) {
  StartSolo();
  // 9000 is far beyond the few steps taken here, so the timer stays registered while its clock is
  // read.
  const auto timer = CFrameTimeMgr::Instance()->GetEventData(CFrameTimeMgr::Instance()->RegisterEvent(9000, [] {}));
  Steps(3);
  // Three frames with two steps of 63 each make 378.
  EXPECT_EQ(timer->curTime, 6 * 63);

  world.Run("MavoGame.FspGameResult():OnRecv()");
  EXPECT_TRUE(Server().IsPause());
  // In a pause each frame adds a single 63: 47 frames make 2961 and 48 make 3024, and the result
  // screen falls due between them. Two steps a frame would bring it in half the time.
  Steps(47);
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  Steps(1);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("result"));
}

TEST_F(FightEntry, TheClientsSwitchesReachASoloStage) {
  StartSolo();
  // The fixture turned m_cd on, so the stage can only report false if it follows the client while
  // it runs.
  world.Run("MavoGame.Client.Inst().m_cd = false MavoGame.Client.Inst().isFreeMode = false");
  Steps(1);
  EXPECT_FALSE(Server().Stage()->Switches().cooldowns || Server().Stage()->Switches().freeMode);
}

TEST_F(FightEntry, AnEditorLoadsTheModeAndFollowsItsStage) {
  const EditClient* editor = world.Make("editor")->Add<EditClient>();
  // The editor loads on its own, and the stage may begin only once it says Loaded.
  StepsUntil([&] { return editor->Procedure == EditClient::ProcedureType::Loaded; });
  StartSolo();
  EXPECT_EQ(editor->Procedure, EditClient::ProcedureType::Combat);
  // Under an editor the shots do not check their conditions.
  EXPECT_FALSE(Server().Stage()->Shots().IsCheckCondition());
}

TEST_F(FightEntry, ADeveloperKeyFiresAStageEvent) {
  StartSolo();
  client->TestPara = "301";
  // The key is set and a frame stepped before MyTestUpdate is called by hand; TestPara then names
  // the event, whose effect is a boss.
  Engine::InputControl::SetKey(Engine::Key::F10, true);
  Steps(1);
  client->MyTestUpdate();
  EXPECT_TRUE(CMonsterMgr::GetBoss());
}

TEST_F(FightEntry, AReloadEndsTheStageAndItsForcedPause) {
  StartSolo();
  Server().PauseOrResume(true, true);
  // Asserted so that the scale of 1 at the end is known to come from the reload.
  ASSERT_EQ(Engine::Clock::TimeScale(), 0);
  // The scripts are torn down first, then the client reloads; the stage and its pause must both be
  // gone after that.
  world.Run("MavoGame.FGLua.OnLuaDestroy()");
  CGlobalCommonMgr::OnReload();
  EXPECT_FALSE(Server().Stage());
  EXPECT_EQ(Engine::Clock::TimeScale(), 1);
}

TEST_F(FightEntry, ReleasesOfSkillsAreCountedForEachCreature) {
  StartSolo();
  // The statistics depend on the map's id, so it is set straight into the running context.
  Server().Context()->param.mapId = 7;
  StageHost& host = ClientStageHost::Instance();
  // Skill 5 gives no event and takes no number, so the next one is the second. 1000032 adds a cure
  // event each time, but its repeat gets no numbered event of its own.
  for (const int32_t skill : {1000012, 5, 1000032, 1000022, 1000032}) host.OnSkillReleased(*CPlayerMgr::Get(1), skill);
  // The other creature starts again from 1.
  host.OnSkillReleased(*CPlayerMgr::Get(2), 1000022);
  EXPECT_EQ(TakeStatistics(),
            "RPG2_RELEASE_ATTACK_ENERGY_1 RPG2_RELEASE_ASSISTANT_ENERGY_2 RPG2_CURE_RELEASE_ENERGY "
            "RPG2_RELEASE_DEFENCE_ENERGY_3 RPG2_CURE_RELEASE_ENERGY RPG2_RELEASE_DEFENCE_ENERGY_1");
}

TEST_F(FightEntry, StoryStatisticsComeAfterTheirDelays) {
  client->StatVideo1Event();
  // Ten seconds bring the first two events and four more seconds the rest; taking them in between
  // proves the delays, not only the order.
  world.Step(100, 0.1);
  EXPECT_EQ(TakeStatistics(), "VIDEO1_SHOT1_MASK VIDEO1_SHOT2_KILL");
  world.Step(40, 0.1);
  EXPECT_EQ(TakeStatistics(), "VIDEO1_SHOT3_OPEN VIDEO1_SHOT4_CASH");
  EXPECT_EQ(Stat::GetKey(StatEvent::WAREHOUSE_MEETING_TALKING_END), "statIndex_137");
}

TEST_F(FightEntry, TestGroupsAndTheDeviceIdAreDrawnOnce) {
  // A fixed test group is answered directly and not saved; -1 turns the drawing on.
  client->test_ABTest = 0;
  EXPECT_EQ(Stat::GetABTest(), 0);
  EXPECT_FALSE(Engine::Preferences::Has("ABTest"));
  client->test_ABTest = -1;
  int differing = 0;
  for (int device = 0; device < 40; ++device) {
    // Deleting the saved groups makes each round a new device.
    for (const char* key : {"ABTest", "RPG2Boss"}) Engine::Preferences::Delete(key);
    // One round could agree by chance, so forty are drawn. At least one difference shows that the
    // two groups do not come from the same draw.
    differing += Stat::GetABTest() != Stat::IsRPG2Boss();
    // The second call must return the saved group and not draw again.
    EXPECT_EQ(Stat::GetABTest(), Engine::Preferences::GetInt("ABTest", -1));
  }
  EXPECT_GT(differing, 0);

  Stat::InitUID();
  const std::string uid = Stat::GetUID();
  EXPECT_THAT(uid, testing::MatchesRegex("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}"));
  // A second start must keep the stored id, or the device would count as a new one.
  Stat::InitUID();
  EXPECT_EQ(Stat::GetUID(), uid);
}

TEST_F(FightEntry, ThePreloadCheckerListsEachResourceOnce) {
  ResPreloadChecker* checker = world.Make("checker")->Add<ResPreloadChecker>();
  // 300001 is reported twice but listed once. The ids are grouped by kind, and 100001 falls under
  // the heading for those without one.
  for (const int32_t id : {300001, 600001, 300001, 100001}) FightSession::Current().StatisticResId(id);
  checker->DisplayAllResInfo();
  EXPECT_TRUE(Logged("类型:effectInfo 列表:300001;600001;") && Logged("类型:未分类资源 列表:100001;"));
}

TEST(FightHelpers, WriteTimes) {
  GameWorld world;
  // Hours do not wrap at a day: 90061 seconds are 25:01:01. Frames last 63 ms, so 15 make 945 ms,
  // still second 0, and 16 make 1008. Spans are in ticks of 100 ns, and 93784 seconds are one day
  // and 2:03:04. Server times are shown eight hours ahead of UTC, so 16 hours after the epoch is
  // already the next day.
  const std::pair<const char*, const char*> cases[] = {
      {"CGlobalCommonMgr.GetTimeStringFromSeconds(3599)", "59:59"},
      {"CGlobalCommonMgr.GetTimeStringFromSeconds(90061)", "25:01:01"},
      {"CGlobalCommonMgr.GetTimeStringFromFrameCount(15)", "00:00"},
      {"CGlobalCommonMgr.GetTimeStringFromFrameCount(16)", "00:01"},
      {"CGlobalCommonMgr.Span2Str(93784 * 10000000)", "1天 02:03:04"},
      {"CGlobalCommonMgr.Span2Str(3540 * 10000000)", "00:59:00"},
      {"CTimeEventMgr.ChangeServerTime2Data(0)", "1970-01-01 08:00:00"},
      {"CTimeEventMgr.ChangeServerTime2DataSimple(16 * 3600)", "1970-01-02"}};
  for (const auto& [call, text] : cases) EXPECT_EQ(world.Run(std::string("return MavoGame.") + call), text);
  // In Lua 0 counts as true, so the text "0" means that has was true and the value 0.
  EXPECT_EQ(world.Run("local has, value = MavoGame.CGlobalCommonMgr.TrygetSystemParamByInt('x') return has and value"),
            "0");
}

TEST(CTimeEventMgr, FiresThroughLifeTimesAndCycles) {
  // With frames of 0.25, the first case is due at 2, frame 8, and its interval of 0.9 takes four
  // frames. The second fires in every frame of its life of 0.6, which spans three. The third
  // repeats every 1.5, six frames, and would fire next at 22.
  const struct {
    float due, life, interval;
    int32_t cycles;
    std::vector<int> frames;
  } cases[] = {{2, 0, 0.9f, 3, {8, 12, 16}}, {0, 0.6f, 0, 1, {1, 2, 3}}, {1, 0, 1.5f, 0, {4, 10, 16}}};
  for (const auto& [due, life, interval, cycles, expected] : cases) {
    CTimeEventMgr events;
    std::vector<int> frames;
    int frame = 0;
    const uint32_t id =
        events.RegisterEvent(due, life, interval, cycles, [&](const Engine::Value&) { frames.push_back(frame); }, {});
    while (++frame <= 20) events.Update(0, 0.25f);
    EXPECT_EQ(frames, expected);
    // Zero cycles means without end, so only that event is left after 20 frames.
    EXPECT_EQ(events.GetEvent(id) != nullptr, cycles == 0);
  }
}

// In a float, numbers near 96 hours lie 1/32 apart and those near a week 1/16. Taking off 1/60 at
// a time would run the first about twice too fast and leave the second standing still, so the
// remaining time needs care over its precision.
TEST(CTimeEventMgr, CountsDaysInSmallFrames) {
  CTimeEventMgr events;
  events.SetServerTime(0, 0);
  const uint32_t fourDays = events.RegisterEvent(96 * 3600, 0, 0, 1, nullptr, {});
  const uint32_t week = events.RegisterEvent(7 * 24 * 3600, 0, 0, 1, nullptr, {});
  for (int frame = 0; frame < 3600 * 60; ++frame) events.Update(0, 1 / 60.0f);
  EXPECT_NEAR(events.GetEvent(fourDays)->m_fDueTime, 95 * 3600, 0.01);
  EXPECT_NEAR(events.GetEvent(week)->m_fDueTime, (7 * 24 - 1) * 3600, 0.01);
  EXPECT_NEAR(events.GetServerTickCountTime(), 3600 * 1000, 10);
}

TEST(CTimeEventMgr, SkipsIdsInUseAndRemovesWithTheNextUpdate) {
  CTimeEventMgr events;
  // Id 1 is taken by hand, so the next registration must pass over it. Its callback removes the
  // event while Update is still going through them.
  events.ResetEvent(1, 0, 0, 0, 0, [&](const Engine::Value&) { events.UnRegisterEvent(1); }, {});
  EXPECT_EQ(events.RegisterEvent(9, 0, 0, 1, nullptr, {}), 2u);
  // Only the low 32 bits of the server time are kept: 5, and after two updates of half a second
  // 1005.
  events.SetServerTime(0x1'0000'0005, 0);
  events.Update(0, 0.5f);
  // The event is merely marked at first, so it can still be found until the next update.
  EXPECT_TRUE(events.GetEvent(1));
  events.Update(0, 0.5f);
  EXPECT_FALSE(events.GetEvent(1));
  EXPECT_EQ(events.GetServerTickCountTime(), 1005);
}

TEST(JoystickComponent, ForwardsInputAndFadesBothPictures) {
  GameWorld world;
  Engine::Node* node = world.Make("stick");
  auto* stick = node->Add<JoystickComponent>();
  Engine::Joystick* inner = stick->JoystickScript = node->Add<Engine::Joystick>();
  inner->background = world.Make("background", node);
  inner->knob = world.Make("knob", node);
  inner->background->Add<Engine::Image>();
  Engine::Image* knob = inner->knob->Add<Engine::Image>();
  // A colour other than white and a low alpha show that fading changes alpha alone.
  knob->SetColour({1, 0, 0, 0.25f});
  world.SetGlobal("stick", stick);
  // The callback is set before ActiveJoystick, which links the inner stick to it.
  world.Run("stick.JoystickExecuted = function(way) x = way.x end stick:ActiveJoystick() stick:FadeJoystick(0.5, 0.1)");
  // Called directly in place of a touch; the script receives the direction.
  inner->executed(inner, {0.5f, 0});
  world.Step(10);
  EXPECT_EQ(world.Run("return x"), "0.5");
  EXPECT_EQ(knob->GetColour(), Engine::Colour(1, 0, 0, 0.5f));
  stick->HideJoystick();
  // Hiding unlinks the inner stick, so late input cannot reach the script.
  EXPECT_FALSE(inner->executed);
}

TEST(TimelineParts, ClipsRaiseEventsAndMarkersJumpToActiveDestinations) {
  GameWorld world;
  // The clip begins at 1, and the jump at 2 leads back to 0.5, before the clip, so each round
  // raises the event once more.
  world.Write("resources/loop.timeline", R"(<Timeline>
    <MavoGame.TimelineEventTrack name="events"><MavoGame.EventPlaybelAsset start="1" duration="4" timelineEvent="7"/></MavoGame.TimelineEventTrack>
    <MavoGame.DestinationMarker name="back" time="0.5"/>
    <MavoGame.JumpMarker name="jump" time="2" destinationMarker="back"/></Timeline>)");
  int events = 0;
  FG_EventSystemMgr::Instance()->AddListener(FG_GameEvent::TimelineEvent,
                                             [&](const Engine::Value& number) { events += number.AsInt32() == 7; });
  Engine::Node* node = world.Make("player");
  node->Add<JumpReceiver>();
  auto* player = node->Add<Engine::TimelinePlayer>();
  player->SetTimeline(Engine::Resources::Load<Engine::Timeline>("loop"));
  // Three seconds: the event at 1, the jump at 2, the event again at 2.5, and the player ends near
  // 1.5.
  world.Step(12, 0.25);
  EXPECT_EQ(events, 2);
  // Markers are ordered by time, so the first is the destination at 0.5. The plan shares it with
  // the player, and switching it off disables the jump.
  dynamic_cast<DestinationMarker&>(*player->GetTimeline()->MakePlan().markers[0].marker).active = false;
  world.Step(6, 0.25);
  // A jump would have kept the time below 2; without a destination it plays on.
  EXPECT_GT(player->Time(), 2);
}

}  // namespace
}  // namespace MavoGame
