/*
 * Plays cutscenes, dialogue lines, guides and the opening's archive in a client world that is
 * stepped by hand. A test first puts its own rows into the tables, then starts a cutscene with
 * Begin and steps until a callback leaves a note in the world's trace. Several tests turn on
 * shared state: the pause of the scripts, the pause of the stage and the time scale of the clock.
 * Cutscenes, dialogue and forced guides can hold these at the same time, so the tests end them in
 * different orders and check that nothing stays paused or resumes too early.
 */
#include "ClientWorld.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "core/account/UtilUserData.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/canvas/Canvas.h"
#include "engine/controls/Button.h"
#include "engine/device/Preferences.h"
#include "engine/render/Camera.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/values/Format.h"
#include "fightgame/client/story/ChatMgr.h"
#include "fightgame/client/story/GameArchiveMgr.h"
#include "fightgame/client/story/GuideMgr.h"
#include "fightgame/client/story/TimelineManager.h"
#include "fightgame/sim/TestTables.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/EntityMgr.h"

namespace MavoGame {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The notes member keeps what the last StepsUntilNote took out of the world's trace, since taking
// the trace empties it.
class FightStory : public ClientTest {
 protected:
  static TimelineManager& Timelines() { return TimelineManager::Required(); }
  // The start is the third field and the length the fourth, the reverse of the parameters. Row(6,
  // 120, 30) gives 6,700001,30,120,0,0,0,,0,,,,0,0,5.
  static std::string Row(int32_t id, int32_t frames, int32_t start = 0, std::string_view bgm = "") {
    return Engine::Format("{0},700001,{1},{2},0,0,0,{3},0,,,,0,0,5\n", id, start, frames, bgm);
  }
  // Plays the cutscene until it has loaded.
  void Begin(int32_t id, float startTime = 0) {
    bool hasBegun = false;
    // Set before the call that plays, so that a load that ends at once is not missed. It refers to
    // a local variable and is therefore taken away again below.
    Timelines().AllResLoadedHandler = [&] { hasBegun = true; };
    Timelines().PlayTimeLineWithStartTime(
        id, [] { World::Note("ended"); }, startTime);
    StepsUntil([&] { return hasBegun; });
    Timelines().AllResLoadedHandler = nullptr;
  }
  // Returns the number of steps taken, which the tests use as the measure of time.
  int StepsUntilNote() {
    return StepsUntil([&] { return !(notes = world.TakeTrace()).empty(); });
  }
  // Of the newest instance below the UI root whose name begins so.
  static Engine::Node* Part(std::string_view panel, std::string_view path = "") {
    Engine::Node* found = nullptr;
    // The loop does not stop at the first match, so the last child with that prefix wins. The
    // result is null when no panel matches, so callers wait for a panel before they use its parts.
    for (Engine::Node* child : Engine::Scene::Find("ui_root")->Children()) {
      if (child->Name().starts_with(panel)) found = child->Find(path);
    }
    return found;
  }
  static std::string TextOf(std::string_view panel, std::string_view path) {
    return Part(panel, path)->Get<Engine::Text>()->GetText();
  }
  static void Tap(std::string_view panel, std::string_view path) {
    Part(panel, path)->Get<Engine::Button>()->clicked();
  }

  std::vector<std::string> notes;
};

TEST_F(FightStory, ACutscenePausesTheScriptsUntilItsTimeIsOver) {
  SetRows(eAC_CsvTimelineCfg, Row(5, 150) + Row(6, 120, 30));
  Begin(5);
  // A second cutscene does not replace the one that plays: the id stays 5.
  Timelines().PlayTimeLine(6, nullptr);
  EXPECT_EQ(Timelines().GetCurTimelineId(), 5);
  EXPECT_TRUE(FGLua::IsPause);
  EXPECT_EQ(Engine::Scene::FindAll<Engine::Camera>().at(0)->cullingMask, 5);
  // 150 frames in 40 steps make 3.75 frames a step. The other step counts for cutscenes from their
  // beginning follow from this.
  EXPECT_EQ(StepsUntilNote(), 40);
  EXPECT_FALSE(FGLua::IsPause || Timelines().IsPlaying());
  EXPECT_EQ(EntityMgr::Instance()->GetEntitysNum(), 0u);

  Begin(6, 1.5f);
  EXPECT_EQ(StepsUntilNote(), 16);
}

TEST_F(FightStory, EventsFireAtTheirFramesFromWhereItStarts) {
  SetRows(eAC_CsvTimelineCfg, Row(5, 150));
  // The first two rows also hold damaged entries. 13 without a value and 13:1:1 open nothing,
  // while 13:x opens -1; none of them keeps the later entries from running.
  SetRows(eAC_CsvTimelineEventCfg, "5,1,30,13:1|13|13:1:1,-1\n5,2,30,13:2|13:x,-1\n5,3,60,13:3,-1\n");
  Begin(5);
  // Frame 30 at 3.75 frames a step.
  EXPECT_EQ(StepsUntilNote(), 8);
  EXPECT_THAT(notes, ElementsAre("open 1"));
  StepsUntil([] { return !Timelines().IsPlaying(); });
  EXPECT_THAT(world.TakeTrace(), ElementsAre("open 2", "open -1", "open 3", "ended"));

  // Starting later passes over the first event, so the first note is that of the second.
  Begin(5, 0.75f);
  EXPECT_EQ(StepsUntilNote(), 4);
  EXPECT_EQ(notes[0], "open 2");
  Timelines().PauseCurTimeline();
  // The skip also sets the paused cutscene going again, or no note would follow.
  Timelines().SkipCurTimelineByTime(1.9f);
  EXPECT_EQ(StepsUntilNote(), 2);
}

TEST_F(FightStory, PausingAndContinuingLosesNoEvent) {
  SetRows(eAC_CsvTimelineCfg, Row(5, 150));
  SetRows(eAC_CsvTimelineEventCfg, "5,1,30,13:1|4:1003,-1\n5,2,30,13:2|1:0,-1\n5,3,30,13:3,-1\n");
  Begin(5);
  Timelines().PauseCurTimeline();
  Steps(100);
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  Timelines().ContinueTimeline();
  // 100 steps are 375 frames, more than the whole cutscene. That the third event is still missing
  // shows that 1:0 in the second has stopped it until the next ContinueTimeline.
  Steps(100);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("open 1", "open 2"));
  Timelines().ContinueTimeline();
  Steps(100);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("open 3", "ended"));
}

TEST_F(FightStory, ACutsceneKeepsItsTimersThroughAStartAndACityTimeline) {
  SetRows(eAC_CsvTimelineCfg, Row(5, 150) + Row(6, 600));
  Begin(5);
  Steps(10);
  // Ten of the cutscene's 40 steps are over. The start of the city must neither drop its end timer
  // nor begin it anew, so 30 remain.
  Server().StartSLG();
  Server().PauseOrResume(true);
  // It has the id that the cutscene's end timer had.
  for (int timer = 0; timer < 3; ++timer) CFrameTimeMgr::Instance()->RegisterEvent(2500, [] { World::Note("other"); });
  Timelines().PlayTimeLineByLua(6, {}, {});
  EXPECT_EQ(StepsUntilNote(), 30);
  EXPECT_THAT(notes, ElementsAre("ended"));
  EXPECT_TRUE(Timelines().ShowSLGTimeline(6));
  StepsUntilNote();
  // The three other timers fire together in one step, so none of them was lost or taken for the
  // cutscene's end.
  EXPECT_EQ(notes.size(), 3u);
}

TEST_F(FightStory, ATimelineOfTheCityEndsNoCutscene) {
  SetRows(eAC_CsvTimelineCfg, Row(5, 150) + Row(6, 30) + "7,100001,0,30,0,0,0,,0,,,,0,0,5\n");
  Begin(5);
  for (const int32_t id : {6, 7}) Timelines().PlayTimeLineByLua(id, {}, {});
  // Both timelines of the city last 30 frames and would be over after 8 steps. The cutscene must
  // keep its full 40.
  EXPECT_EQ(StepsUntilNote(), 40);
  Begin(5);
  // The event does end the cutscene when it comes without the id of a timeline.
  FG_EventSystemMgr::Instance()->DispatchEvent(FG_GameEvent::TimelineEnd, {});
  EXPECT_FALSE(Timelines().IsPlaying());
}

TEST_F(FightStory, BoundObjectsAreWaitedForAndOutliveTheCutscene) {
  // The row with the id -1 belongs to the cutscene above it and names an object to bind, here
  // below EventPosRoot.
  SetRows(eAC_CsvTimelineCfg, Row(5, 60) + "-1,0,0,0,0,0,0,,100001,gate,EventPosRoot,,0,0,0\n");
  Timelines().PlayTimeLine(5, [] { World::Note("gave up"); });
  // The 60 frames alone would take 16 steps. Nobody delivers the object, so the cutscene gives up
  // waiting after 80 and still calls its end callback.
  EXPECT_EQ(StepsUntilNote(), 80);
  EXPECT_EQ(EntityMgr::Instance()->GetEntitysNum(), 0u);

  // The scripts now deliver the object: they put it into LoadBindGos and report that the loading
  // is done.
  world.Run(R"(local timelines = MavoGame.TimelineManager.Instance
               timelines.PlayTimeLineHandler = function()
                 actor = Engine.Scene.MakeNode("actor")
                 timelines.LoadBindGos[0] = actor
                 timelines:OnResLoad()
               end)");
  Begin(5);
  EXPECT_EQ(world.Run("return actor.parent.name"), "EventPosRoot");
  StepsUntilNote();
  Steps(2);
  // The object belongs to the scripts, so the end of the cutscene takes it off its parent instead
  // of destroying it.
  EXPECT_EQ(world.Run("return actor.parent == nil"), "True");
}

TEST_F(FightStory, ALoadThatEndsAfterItsReleaseDoesNotTouchTheNextCutscene) {
  SetRows(eAC_CsvTimelineCfg, Row(5, 600) + Row(6, 150));
  Timelines().PlayTimeLine(5, nullptr);
  // Released before its load could end. When that load does end, it must not add a second player
  // beside that of cutscene 6.
  Timelines().ReleaseTimeline();
  Begin(6);
  EXPECT_EQ(Engine::Scene::FindAll<Engine::TimelinePlayer>().size(), 1u);
  EXPECT_EQ(StepsUntilNote(), 40);
}

TEST_F(FightStory, SoundsOfTheRowStartAndStopOnce) {
  SetRows(eAC_CsvTimelineCfg, Row(5, 30, 0, "0:400002|0:400002|1:400002|1:9|0:x"));
  Begin(5);
  EXPECT_EQ(EntityMgr::Instance()->GetEntitysNum(), 2u);
  StepsUntilNote();
  EXPECT_EQ(EntityMgr::Instance()->GetEntitysNum(), 0u);
  // The repeated 0:400002 is logged as already playing, 1:9 as an unknown sound and 0:x as a
  // faulty entry. None of them stops the rest.
  EXPECT_TRUE(Logged("已经播放BGM:400002") && Logged("没有BGM:9") && Logged("BGMParam配置有问题"));
}

TEST_F(FightStory, TheSampleCutsceneWaitsForItsLineAndItsGuide) {
  // Both calls come before the panel is there, and both callbacks must run. The call after the
  // wait finds it loaded and calls back at once, which puts its note behind the two others.
  for (int calls = 0; calls < 2; ++calls) Timelines().PreloadSubtitlePanel([] { World::Note("panel"); });
  StepsUntilNote();
  Timelines().PreloadSubtitlePanel([&] { notes.push_back("again"); });
  EXPECT_THAT(notes, ElementsAre("panel", "panel", "again"));
  Begin(1);
  StepsUntil([] { return Part("panel_subtitle")->IsActive(); });
  EXPECT_EQ(TextOf("panel_subtitle", "SubTitle"), "Something stirs in the arena.");
  // The panel is asked for first, because Part gives null until it exists.
  StepsUntil([] { return Part("panel_chat") && Part("panel_chat", "panel/dynamic/EndEffect")->IsActive(); });
  EXPECT_FALSE(Part("panel_subtitle")->IsActive());
  EXPECT_TRUE(Engine::Scene::Find("Gate"));
  // Without a tap the line stays open however long it takes, and the guide comes only after the
  // tap.
  Steps(100);
  Tap("panel_chat", "panel/dynamic");
  StepsUntil([] { return Part("panel_guide"); });
  Tap("panel_guide", "PosRoot/ClickEventNode");
  EXPECT_LT(StepsUntilNote(), 12);
  Steps(80);
  EXPECT_FALSE(Part("panel_guide"));
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error), IsEmpty());
}

TEST_F(FightStory, TheOpeningChainMovesTheArchiveOn) {
  SetRows(eAC_CsvTimelineCfg, Row(1003, 6) + Row(1008, 6) + Row(1017, 6));
  GameArchiveMgr& archive = GameArchiveMgr::Required();
  archive.EnableArchive(true);
  archive.PlayStage3_Timeline2();
  StepsUntil([&] { return archive.CurGameArchiveNode == GameArchiveNode::EnterSLG1; });
  // Init reads the archive again, so the node must have been saved and not just be held in memory.
  archive.Init();
  EXPECT_EQ(archive.TargetLoadGameArchiveNode(), GameArchiveNode::EnterSLG1);
  // The scripts say only later that another account plays.
  UtilUserData::SetUserId(UtilUserData::GetUserId() + 1);
  EXPECT_EQ(archive.TargetLoadGameArchiveNode(), GameArchiveNode::None);
}

TEST_F(FightStory, TheGuideTimelineIsSteppedAndReports) {
  SetRows(eAC_CsvTimelineCfg, Row(1027, 6000));
  world.Run(R"(reports = ""
               MsgManager.SetMsgToLuaCbk(function(_, text) reports = reports .. text .. " " end))");
  Engine::Node* axis = world.Make("axis");
  axis->SetPosition({10, 0, 0});
  Timelines().SetSLGTimelineRoot(axis, nullptr);
  Timelines().PlayTimeLineByLua(1027, {1, 0, 0}, {});
  StepsUntil([] { return Timelines().GetDirectorByTimelineId(1027); });
  // The root stands at x = 10 and the call adds 1.
  EXPECT_EQ(Timelines().ShowSLGTimeline(1027)->Position(), Engine::Vector3(11, 0, 0));
  EXPECT_EQ(StepsUntil([] { return Timelines().GetDirectorByTimelineId(1027)->IsPaused(); }), 16);

  Timelines().isTest = true;
  Timelines().OnGuideInfo(1001);
  // The reports are gathered in one text, so each comparison also shows that no other report came
  // between. The second number comes 48 steps after the first.
  EXPECT_EQ(StepsUntil([&] { return world.Run("return reports") == "1002 "; }), 64);
  EXPECT_EQ(StepsUntil([&] { return world.Run("return reports") == "1002 1004 "; }), 112 - 64);
  StepsUntil([] { return !Timelines().ShowSLGTimeline(1027); });
  EXPECT_EQ(world.Run("return reports"), "1002 1004 1006 1008 1010 1012 1014 ");
  EXPECT_EQ(GameArchiveMgr::Required().CurGameArchiveNode, GameArchiveNode::FightWithABTEnd);
}

TEST_F(FightStory, ALineIsTypedWithoutCuttingACharacter) {
  SetRows(eAC_CsvChatCfg, "101,0,0,,2,0,0,,1,-1,30,0,0,800001,0\n102,0,0,,2,0,0,,3,-1,0,0,0,5,100\n");
  // Replaces the text lookup: id 1 is the first line, 2 the speaker's name and 3 the second line.
  world.Run("function DataDocm.GetFieldCustom(_, id) return ({'Hello', 'Ann', 'a😀b'})[id] end");
  ChatMgr& chat = ChatMgr::Required();
  const auto line = [] { return TextOf("panel_chat", "panel/dynamic/ChatText"); };
  chat.ShowChat(101, [&] { chat.ShowChat(102, [] { World::Note("closed"); }); });
  // From here time passes for the typing only through the test's own calls of Update.
  chat.SetAutoUpdate(false);
  Steps(40);
  EXPECT_EQ(Part("panel_chat", "panel/dynamic")->Child(0)->Rect()->AnchoredPosition().x, 30);
  chat.Update(0, 0.25f);
  // The rest of the line is there but fully transparent, so the words do not move while they
  // appear.
  EXPECT_EQ(line(), "He<color=#FFFFFF00>llo</color>");
  // The first tap on a line that is still being typed completes it; the next one goes on.
  chat.OnClickChatPanel();
  EXPECT_EQ(line(), "Hello");

  // The second line has no portrait.
  chat.OnClickChatPanel();
  chat.Update(0, 0.25f);
  // In the same time two letters of Hello had appeared. The emoji takes more than one code unit,
  // so it stays hidden until it can be shown whole.
  EXPECT_EQ(line(), "a<color=#FFFFFF00>😀b</color>");
  chat.Update(0, 0.2f);
  // The line was fully typed by now, so a single tap closes it.
  chat.OnClickChatPanel();
  EXPECT_THAT(world.TakeTrace(), ElementsAre("closed"));
  EXPECT_FALSE(Part("panel_chat")->IsActive());
  EXPECT_EQ(TakeStatistics(), "DESTROY_BAR_DESTROY_SHOW DESTROY_BAR_TALKING_1 DESTROY_BAR_TALKING_2");
}

TEST_F(FightStory, APointingGuideTimesOutAndASecondOneReplacesIt) {
  GuideMgr& guides = GuideMgr::Required();
  guides.ShowGuideBtn(991, {}, 1006, 3);
  StepsUntil([] { return Part("panel_guide"); });
  Engine::Button* closing = Part("panel_guide", "PosRoot/ClickEventNode")->Get<Engine::Button>();
  guides.ShowGuideBtn(991, {40, 50}, 1015, 6);
  // The button belongs to the first guide, which has been replaced. A late click on it must not
  // close the second.
  closing->clicked();
  Steps(1);
  EXPECT_EQ(Part("panel_guide", "PosRoot")->Rect()->AnchoredPosition(), Engine::Vector2(40, 50));
  // The second guide's time of 6 takes 48 steps. The first one's 3 would have run out after 24, so
  // its timer is gone too.
  EXPECT_EQ(StepsUntil([&] { return !neighbours.statistics.empty(); }), 48);
  Steps(100);
  EXPECT_EQ(TakeStatistics(), "FIX_BAR_CLICK_FIX_BUTTON_2 PLAY_END");
}

TEST_F(FightStory, TheForcedGuideUsesTheSkillAndWaitsAtAMissingCount) {
  // There are rows for the first and the third time, but none for the second.
  SetRows(eAC_CsvSkillGuideCfg, "1,32,1,0,,2\n1,32,3,0,,2\n");
  StartSolo();
  GuideMgr& guides = GuideMgr::Required();
  guides.CheckShowSkillGuide(32);
  StepsUntil([] { return Part("panel_force_guide"); });
  EXPECT_TRUE(Server().IsPause());
  EXPECT_EQ(TextOf("panel_force_guide", "PosRoot/Tips/TipText"), "Medic");
  guides.HideForceGuide();
  // Hiding it again must not use the skill a second time.
  guides.HideForceGuide();
  EXPECT_THAT(world.TakeTrace(), ElementsAre("skill 32"));
  // The second check finds no row and the count stays there, so the third check does not reach the
  // row for 3 either.
  for (int moment = 2; moment <= 3; ++moment) guides.CheckShowSkillGuide(32);
  EXPECT_FALSE(Server().IsPause() || Part("panel_force_guide")->IsActive());
}

TEST_F(FightStory, TheWordsOfAForcedGuideStayOnTheScreenAndBesideTheirButton) {
  Engine::Node& root = *FightScreens::Current().TimelineRoot();
  auto* canvas = root.GetOrAdd<Engine::Canvas>();
  canvas->SetMode(Engine::CanvasMode::BeforeCamera);
  Steps(1);  // it takes its place
  const Engine::Rectangle screen = root.Rect()->Rect();
  // The nine points are the corners, the middles of the edges and the centre of the screen. At the
  // edges the words have to move to the other side of the point.
  for (const float x : {0.0f, 0.5f, 1.0f}) {
    for (const float y : {0.0f, 0.5f, 1.0f}) {
      const Engine::Vector2 point = screen.Min() + Engine::Vector2(x * screen.width, y * screen.height);
      GuideMgr::Required().ShowForceGuide(root.ToWorld({point.x, point.y, 0}), "Tap here", nullptr);
      StepsUntil([] { return Part("panel_force_guide"); });
      const Engine::Rectangle words = canvas->RectangleOf(*Part("panel_force_guide", "PosRoot/Tips"));
      // The tenth leaves room for rounding between world and canvas coordinates.
      EXPECT_TRUE(words.x > screen.x - 0.1f && words.Max().x < screen.Max().x + 0.1f) << x << ", " << y;
      EXPECT_TRUE(words.y > screen.y - 0.1f && words.Max().y < screen.Max().y + 0.1f) << x << ", " << y;
      EXPECT_FALSE(words.Contains(point)) << x << ", " << y;
    }
  }
}

TEST_F(FightStory, AStageThatIsLeftTakesItsPauseAndItsScreensWithIt) {
  SetRows(eAC_CsvTimelineCfg, Row(5, 150) + Row(6, 6000));
  SetRows(eAC_CsvSkillGuideCfg, "1,32,1,1,,2\n");
  // This one was there before, and goes on.
  Begin(6);
  StartSolo();
  EXPECT_TRUE(Timelines().IsPlaying());
  Timelines().ReleaseTimeline();
  EXPECT_THAT(world.TakeTrace(), ElementsAre("ended"));

  ChatMgr& chat = ChatMgr::Required();
  GuideMgr& guides = GuideMgr::Required();
  Begin(6);
  chat.ShowChat(1, [] { World::Note("closed"); });
  guides.ShowGuideBtn(991, {}, 0, 0);
  StepsUntil([] { return Part("panel_chat") && Part("panel_guide"); });
  guides.CheckShowSkillGuide(32);
  // The clock stands still as soon as the guide is asked for, before its panel has loaded.
  EXPECT_EQ(Engine::Clock::TimeScale(), 0);

  world.Run("MavoGame.CMapMgr.Destroy()");
  world.Step();
  EXPECT_EQ(Engine::Clock::TimeScale(), 1);
  EXPECT_FALSE(Timelines().IsPlaying() || Part("panel_chat")->IsActive() || Part("panel_guide") || FGLua::IsPause);
  // Time for the forced guide's load to end. Its panel must not show on a stage that is gone, and
  // neither the cutscene nor the line may call back.
  Steps(100);
  EXPECT_FALSE(Part("panel_force_guide") && Part("panel_force_guide")->IsActive()) << "it was still loading";
  EXPECT_THAT(world.TakeTrace(), IsEmpty());

  // Between two stages it is nobody's, as before the first.
  Begin(6);
  StartSolo();
  EXPECT_TRUE(Timelines().IsPlaying());
  Timelines().ReleaseTimeline();
  Begin(5);
  EXPECT_EQ(Timelines().GetCurTimelineId(), 5);
}

TEST_F(FightStory, AMissingLineCountsAsClosed) {
  SetRows(eAC_CsvTimelineCfg, Row(5, 150));
  // The entry 1:0 stops the cutscene until something continues it. The note of its end can come
  // only if the missing line does so.
  SetRows(eAC_CsvTimelineEventCfg, "5,1,30,2:999|1:0,-1\n");
  Begin(5);
  StepsUntilNote();
  EXPECT_TRUE(Logged("The dialogue table has no line 999."));
}

TEST_F(FightStory, OnlyItsOwnHerosEnergyClosesAForcedGuideAndTheNextOneFollows) {
  SetRows(eAC_CsvSkillGuideCfg, "1,32,1,0,,2\n1,33,1,0,,2\n1,34,1,0,,2\n");
  StartSolo();
  GuideMgr& guides = GuideMgr::Required();
  for (const int32_t heroType : {32, 33, 34}) guides.CheckShowSkillGuide(heroType);
  StepsUntil([] { return Part("panel_force_guide"); });
  // The guide on the screen is that of 32, so the energy of 33 does not close it. It does take the
  // waiting guide of 33 out of the queue, which is why 34 comes next.
  guides.OnEnergyLost(33);
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  Tap("panel_force_guide", "PosRoot");
  EXPECT_THAT(world.TakeTrace(), ElementsAre("skill 32"));
  EXPECT_TRUE(Server().IsPause() && Part("panel_force_guide")->IsActive());
  guides.OnEnergyLost(34);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("skill 34"));
  EXPECT_FALSE(Server().IsPause() || Part("panel_force_guide")->IsActive());
}

TEST_F(FightStory, TheFightStandsStillUntilBothItsCutsceneAndItsForcedGuideAreOver) {
  SetRows(eAC_CsvTimelineCfg, Row(5, 6000));
  SetRows(eAC_CsvSkillGuideCfg, "1,32,1,1,,2\n1,33,1,0,,2\n");
  StartSolo();
  GuideMgr& guides = GuideMgr::Required();
  Begin(5);
  guides.CheckShowSkillGuide(32);
  // The guide is done and has given the clock back, but the cutscene still holds the pause of the
  // stage.
  guides.PerformForceGuide();
  EXPECT_TRUE(Server().IsPause());
  EXPECT_EQ(Engine::Clock::TimeScale(), 1);
  Timelines().ReleaseTimeline();
  EXPECT_FALSE(Server().IsPause());

  Begin(5);
  guides.CheckShowSkillGuide(33);
  // Now the other way round: the cutscene ends first and the guide holds the pause.
  Timelines().ReleaseTimeline();
  EXPECT_TRUE(Server().IsPause());
  guides.PerformForceGuide();
  EXPECT_FALSE(Server().IsPause());
}

TEST_F(FightStory, TheClosingLineOfACutsceneAndAForcedGuideWaitForEachOther) {
  // This row differs from those of Row in its third field from the end, which is 1 here and gives
  // the cutscene a closing line.
  SetRows(eAC_CsvTimelineCfg, "5,700001,0,6000,0,0,0,,0,,,,1,0,5\n");
  // Two rows, as the loop below asks for the guide of 32 twice and the second time looks for the
  // count 2.
  SetRows(eAC_CsvSkillGuideCfg, "1,32,1,0,,2\n1,32,2,0,,2\n");
  StartSolo();
  GuideMgr& guides = GuideMgr::Required();
  const auto closeLine = [this] {
    StepsUntil([] { return Part("panel_chat") && Part("panel_chat", "panel/dynamic")->ChildCount() > 0; });
    Steps(20);
    // The first tap may do no more than complete the typed text; the second then closes the line.
    for (int tap = 0; tap < 2; ++tap) ChatMgr::Required().OnClickChatPanel();
  };
  for (const bool isLineFirst : {true, false}) {
    Begin(5);
    guides.CheckShowSkillGuide(32);
    Timelines().ReleaseTimeline();
    isLineFirst ? closeLine() : guides.PerformForceGuide();
    // One of the two is over and the other still holds the pause, whichever came first.
    EXPECT_TRUE(Server().IsPause()) << isLineFirst;
    isLineFirst ? guides.PerformForceGuide() : closeLine();
    EXPECT_FALSE(Server().IsPause()) << isLineFirst;
  }
}

TEST_F(FightStory, ARoomHasNoForcedGuidesAlsoAfterASoloStageThatHad) {
  SetRows(eAC_CsvSkillGuideCfg, "1,32,1,1,,2\n");
  StartSolo();
  Server().Start(StartRecord({PlayerOf(1)}, 7));
  // If the room did not run, the expectation below would hold for the wrong reason.
  ASSERT_TRUE(Server().IsRunning());
  GuideMgr::Required().CheckShowSkillGuide(32);
  EXPECT_FALSE(GuideMgr::Required().IsForcing() || Server().IsPause());
}

}  // namespace
}  // namespace MavoGame
