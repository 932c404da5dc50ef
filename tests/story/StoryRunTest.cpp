/*
 * Checks how a story runs as a whole: the order in which nodes are entered and events go out, when
 * it completes, and how it is replaced or abandoned. Small graphs are built from event gates,
 * waits and talks, and a gate passes once its events have come and then sends its own. Several
 * tests deal with events that came too early, can no longer come or may come from a script, which
 * a story answers by going on, by reporting a mistake or by waiting. Others cover circles, dead
 * ends, nodes that lack a field, and fights that are reported over a second bus. After most
 * stories the listeners, graphs, completions and errors are counted, because leftovers would
 * disturb the next story.
 */
#include "StoryTest.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "story/graph/FlowNodes.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using StoryRun = StoryTest;

// First removes itself while the bus is calling it, and Second must still hear that same event.
// "123" is First's "1" followed by Second's 2 and 3, and a skipped listener would give "13".
TEST_F(StoryRun, TheBusReportsMistakesAndWalksItsLiveList) {
  world.Run(R"(
    bus, heard = EventManager.GetInstance(), ""
    function First() heard = heard .. "1" bus:RemoveListener(GameEvent.Stat, First) end
    function Second(value) heard = heard .. value end
    bus:RemoveListener(GameEvent.Stat, First)
    bus:DispatchEvent(GameEvent.Stat)
    for _, listener in ipairs({ First, First, Second }) do bus:AddListener(GameEvent.Stat, listener) end
    bus:DispatchEvent(GameEvent.Stat, 2)
    bus:DispatchEvent(GameEvent.Stat, 3)
    for _, listener in ipairs({ First, Second }) do bus:RemoveListener(GameEvent.Stat, listener) end
    bus:DispatchEvent(GameEvent.Stat)
  )");
  EXPECT_EQ(world.Run("return heard"), "123");
  EXPECT_TRUE(world.log.Has(Engine::LogType::Log, "派发事件:Stat  值为:null"));
  // The last dispatch adds no fifth error: an event whose listeners have all gone is not a
  // mistake, unlike one that never had any.
  EXPECT_THAT(TakeErrors(), ElementsAre("尚未注册，检查是否注册过", "派发没有监听事件",
                                        "已注册方法,检查是否重复注册:Stat", "尚未注册，检查是否注册过:Stat"));
}

// The listener notes what runs while the event of A goes out, and B has to be there already.
// Otherwise B would miss an event sent by the node that leads to it.
TEST_F(StoryRun, SuccessorsAreEnteredBeforeEventsGoOutAndTheEndIsReportedOnce) {
  std::string runningAtEvent;
  EventManager::GetInstance()->AddListener(GameEvent::Global_Event,
                                           [&](const Engine::Value&) { runningAtEvent = Running(); });
  Play(Event("A", {}, {"x"}) + Wait("B", 0.25), "start>A A>B B>end");
  EXPECT_EQ(runningAtEvent, "B");
  Step(2);
  // Two frames are 0.2 of 0.25 seconds, which is 80 percent, and the third one ends the wait.
  EXPECT_EQ(NodeOf<WaitNode>("B").data->Progress(), 80);
  EXPECT_THAT(completions, IsEmpty());
  Step();
  EXPECT_EQ(World::CountOf<StoryGraph>(), 0);
  // More frames show that the completion isn't sent again.
  Step(5);
  EXPECT_THAT(completions, ElementsAre(R"(user:action_play_story_graph_complete {"path":"Story/T"})"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

// The running nodes are walked by index. When "short" ends, "long" moves to index 0 while the walk
// goes on at index 1, where "next" now stands. So "long" gets no time in this frame, and "next"
// already gets 0.1 of its 1 second.
TEST_F(StoryRun, ANodeThatMovesIntoAFinishedOnesPlaceMissesAFrame) {
  Play(Wait("short", 0.05) + Wait("next", 1) + Wait("long", 1) + R"(<StartNode name="second"/>)",
       "start>short second>long short>next");
  EXPECT_EQ(Running(), "short long");
  Step();
  EXPECT_EQ(Running(), "long next");
  EXPECT_EQ(NodeOf<WaitNode>("long").data->progress, 0);
  EXPECT_EQ(NodeOf<WaitNode>("next").data->progress, 10);
}

// Both gates pass on the same "x" and lead to "meet", which must be entered once and show one
// screen. The two talks then end singly, each by its own tap.
TEST_F(StoryRun, BranchesThatMeetInATalkShowItOnceAndTalksSideBySideEndOneByOne) {
  const auto talk = [](const std::string& name, const std::string& screen) {
    return "<TalkNode name=\"" + name + R"(" talkContext="Story/Screens/)" + screen + R"("/>)";
  };
  // A listener that fails must not keep the event from the story's nodes.
  world.Run(R"(EventManager.GetInstance():AddListener(GameEvent.Global_Event, function() error("broken") end))");
  Play(talk("meet", "Welcome") + talk("beside", "Knock") + talk("next", "Knock") + Event("left", {"x"}) +
           Event("right", {"x"}) + Wait("after"),
       "start>left start>right left>meet right>meet right>beside meet>next next>after");
  Send("x");
  EXPECT_EQ(Running(), "meet beside");
  Step();
  TapNode("Knock(Clone)");  // it lies over the other one
  EXPECT_EQ(Running(), "meet");
  EXPECT_FALSE(Find("Knock(Clone)"));
  TapNode("Welcome(Clone)");
  EXPECT_EQ(Running(), "next");
  // A second copy of the screen would still be found here.
  EXPECT_FALSE(Find("Welcome(Clone)"));
}

// The "a" that lets "first" pass also enters "twice", and must not count there. From then on
// "twice" needs two more, and because it leads back to itself, its count starts at zero in each
// round.
TEST_F(StoryRun, AGateCountsEachEventSinceItsEntryAndMayLeadBackToItself) {
  Play(Event("first", {"a"}) + Event("twice", {"a", "a"}, {"out"}), "start>first first>twice twice>twice");
  Send("a");
  for (int round = 0; round < 2; ++round) {
    world.log.Clear();
    Send("a");
    // A value that is not the name of an event must be passed over without an error.
    Send(GameEvent::Global_Event, 5);
    EXPECT_FALSE(WasSent("out"));
    Send("a");
    EXPECT_TRUE(WasSent("out"));
  }
  EXPECT_EQ(ListenerCount(), 1);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

// The pause leads to "ui", which has nothing to wait for and goes on to the end at once. The links
// after that one, to a second end and to a talk, must do nothing, and the gate that still waits
// gives up its listener without sending "old".
TEST_F(StoryRun, AStoppedGraphEntersNothingAndItsNodesSendNothing) {
  Play(Event("waiting", {"late"}, {"old"}) + Wait("pause", 0.1) + R"(<EndNode name="again"/>
       <EventUINode name="ui" UIPrefab="Story/Screens/BuildHint"/>
       <TalkNode name="beside" talkContext="Story/Screens/Welcome"/>)",
       "start>waiting start>pause pause>ui ui>end ui>again ui>beside");
  Step();
  EXPECT_EQ(completions.size(), 1u);
  EXPECT_FALSE(Find("BuildHint(Clone)") || Find("Welcome(Clone)"));
  EXPECT_EQ(ListenerCount(), 0);
  Send("late");
  EXPECT_FALSE(WasSent("old"));
}

// "before" enters its successors first and sends "over" afterwards, when the new graph is already
// running and its first node can hear it. The link to "beside" comes after the change and must
// enter nothing.
TEST_F(StoryRun, AChangeOfGraphAbandonsTheOldOneAndCompletesWithAnEmptyPath) {
  WriteGraph("Story/Next", Event("hears", {"over"}) + Wait("last", 0.1), "start>hears hears>last last>end");
  Play(
      R"(<TalkNode name="talk" talkContext="Story/Screens/Welcome"/><ChangeGraphNode name="change" GraphPrefab="Story/Next"/>)" +
          Event("before", {}, {"over"}) + Wait("beside"),
      "start>talk start>before before>change before>beside");
  EXPECT_EQ(Running(), "last");
  EXPECT_FALSE(Find("Welcome(Clone)"));
  EXPECT_EQ(ListenerCount(), 0);
  // The old graph is only marked for removal, so both are there until the next frame.
  EXPECT_EQ(World::CountOf<StoryGraph>(), 2);
  Step();
  EXPECT_THAT(completions, ElementsAre(HasSubstr(R"({"path":""})")));
  EXPECT_EQ(World::CountOf<StoryGraph>(), 0);
}

// None of these nodes waits for anything, so going round would hang the game within one frame. The
// three circles run through links, through a graph that changes to itself, and through a fight
// that is over while it is being started.
TEST_F(StoryRun, ACircleOfInstantNodesEndsTheStory) {
  const std::pair<std::string, const char*> circles[] = {
      {Event("a", {}) + Event("b", {}), "start>a a>b b>a b>b"},
      {R"(<ChangeGraphNode name="a" GraphPrefab="Story/T"/>)", "start>a"},
      {R"(<FightGameNode name="a" mapId="1"/>)", "start>a a>a"},
  };
  // A stage that is over at once, as one on a missing map.
  world.Run(R"(
    local bus, Event = MavoGame.FG_EventSystemMgr.Instance, MavoGame.FG_GameEvent
    bus:AddListener(Event.StartGame, function() bus:DispatchEvent(Event.GameOver, true) end)
  )");
  for (const auto& [nodes, links] : circles) {
    completions.clear();
    Play(nodes, links);
    // One error and one completion are expected, with no listener or graph left over.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("\"Story/T\" runs in a circle")));
    EXPECT_EQ(completions.size(), 1u);
    EXPECT_EQ(ListenerCount(), 0);
    EXPECT_EQ(World::CountOf<StoryGraph>(), 0);
  }
}

// The map's id goes out as an integer with StartGame. A second GameOver finds nobody waiting and
// must do no harm.
TEST_F(StoryRun, AFightNodeStartsItsStageAndWaitsForItsEnd) {
  auto& bus = *MavoGame::FG_EventSystemMgr::Instance();
  Engine::Value started;
  bus.AddListener(MavoGame::FG_GameEvent::StartGame, [&](const Engine::Value& map) { started = map; });
  Play(R"(<FightGameNode name="fight" mapId="3"/>)" + Wait("after"), "start>fight fight>after");
  EXPECT_EQ(started, Engine::Value(3));
  EXPECT_EQ(Running(), "fight");
  for (int time = 0; time < 2; ++time) bus.DispatchEvent(MavoGame::FG_GameEvent::GameOver, true);
  EXPECT_EQ(Running(), "after");
}

// Replacing the first story during its fight sends ExitFightGame. The second story's fight is
// already over when it is skipped, so the count stays at 1.
TEST_F(StoryRun, AStoryThatEndsDuringItsFightLeavesIt) {
  int32_t exits = 0;
  MavoGame::FG_EventSystemMgr::Instance()->AddListener(MavoGame::FG_GameEvent::ExitFightGame,
                                                       [&](const Engine::Value&) { ++exits; });
  // Does nothing, but without a listener the node would take the fight for one that no script can
  // start, and go on.
  MavoGame::FG_EventSystemMgr::Instance()->AddListener(MavoGame::FG_GameEvent::StartGame, [](const Engine::Value&) {});
  const std::string fight = R"(<FightGameNode name="fight" mapId="3"/>)";
  Play(fight, "start>fight");
  Play(fight + Wait("after"), "start>fight fight>after");
  EXPECT_EQ(exits, 1);
  MavoGame::FG_EventSystemMgr::Instance()->DispatchEvent(MavoGame::FG_GameEvent::GameOver, true);
  StoryGameMgr::instance->Skip();
  EXPECT_EQ(exits, 1);
}

// Each node lacks something that it needs, has to name it in one error, and must then let the
// story go on.
TEST_F(StoryRun, ANodeThatLacksSomethingSaysSoAndTheStoryGoesOn) {
  const std::string option = "<exitList><Item/></exitList></OptionNode>";
  const std::pair<std::string, const char*> cases[] = {
      {R"(<TalkNode name="n"/>)", "has no talkContext"},
      {R"(<TalkNode name="n" talkContext="Story/Screens/BuildHint"/>)", "has a talkContext that can't be tapped"},
      {R"(<OptionNode name="n">)" + option, "has no UIPrefab"},
      {R"(<OptionNode name="n" UIPrefab="Story/Screens/BuildHint">)" + option,
       "has a UIPrefab on which nothing can be chosen"},
      {R"(<EventUINode name="n"/>)", "has no UIPrefab"},
      {R"(<LoadResNode name="n"/>)", "has no ResPrefab"},
      {R"(<TimelineNode name="n"><TimelineInfo TimelinePrefab="Story/Screens/Wall"/></TimelineNode>)",
       "has no TimelinePlayer"},
      {R"(<AVProVideoNode name="n"/>)", "has no data: 视频数据不存在"},
      {R"(<AVProVideoNode name="n"><data path="Gone.video"/></AVProVideoNode>)", "can't play its video \"Gone.video\""},
      {R"(<SoundEffectNode name="n"/>)", "has no data: 音频数据不存在"},
      {R"(<WaitNode name="n"/>)", "has no data"},
      {R"(<FightGameNode name="n" mapId="1"/>)", "has no script that starts its stage"},
      {R"(<FightGameNode name="n"/>)", "has no mapId"},
      {R"(<SLG_BuildNode name="n" BuildPrefab="Story/Screens/Wall"/>)", "has no SceneEventListener2"},
      {R"(<SLG_BuildNode name="n" BuildPrefab="Story/Village/Farm"/>)", "has no SLG_Ground"},
      {R"(<SLG_CombineNode name="n" TargetId1="4" CombineNewPrefab="Story/Village/Farm"/>)",
       "has no building with the id 4"},
      {R"(<SLG_GuideNode name="n" GuidePrefab="Story/Screens/Wall"/>)", "has no pop-up with a confirm button"},
      {R"(<SLG_ForceGuideNode name="n"/>)", "has no SLG_ForceGuide"},
      {R"(<SLG_LoadUINode name="n"/>)", "has no UIPrefab"},
  };
  for (const auto& [node, error] : cases) {
    SCOPED_TRACE(node);
    const bool isOption = node.starts_with("<Option"), builds = node.starts_with("<SLG_Build");
    // An option node is followed by its first option and a build node by BuildSuccess, so these
    // are the exits that a failing node has to take.
    Play(node + Wait("after"), std::string("start>n ") + (isOption ? "n/exitList#0>after"
                                                          : builds ? "n/BuildSuccess>after"
                                                                   : "n>after"));
    Step(3);
    // Other errors may come along, but this one must be there exactly once, not in each frame.
    EXPECT_THAT(
        TakeErrors(),
        testing::Contains(HasSubstr(R"(In the story graph "Story/T" the node "n" )" + std::string(error))).Times(1));
    EXPECT_EQ(Running(), "after");
  }
}

// Nodes without a link don't end the story while another one still has to run. Only the last,
// "beside", is named, and the story counts as complete so that whoever waits for it goes on.
TEST_F(StoryRun, AStoryThatLeadsNowhereIsCompleteAndSaysWhere) {
  const std::tuple<std::string, const char*, const char*> cases[] = {
      {Event("a", {}) + Event("beside", {}), "start>a start>beside", "the node \"beside\" ends the story"},
      {R"(<ChangeGraphNode name="change"/>)", "start>change", "the node \"change\" has no GraphPrefab"},
  };
  for (const auto& [nodes, links, mistake] : cases) {
    completions.clear();
    Play(nodes, links);
    Step();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(mistake)));
    EXPECT_THAT(completions, ElementsAre(HasSubstr("Story/T")));
    EXPECT_EQ(Running(), "no graph");
  }
}

// "birds" leads back to itself and keeps the story moving, so a gate can't be freed by waiting for
// everything to stand still. The event that was sent before "keeper" was entered has to count for
// it, without an error.
TEST_F(StoryRun, AnEventThatCameTooEarlyOrCannotComeHoldsNobodyUp) {
  // While the player reads, "call" is sent; the keeper is entered only then.
  Play(R"(<TalkNode name="read" talkContext="Story/Screens/Welcome"/>)" + Event("caller", {}, {"call"}) +
           Event("keeper", {"call"}) + Wait("after") + Wait("birds", 0.1),
       "start>read start>caller start>birds birds>birds read>keeper keeper>after");
  Step(5);
  TapNode("Welcome(Clone)");
  Step(3);
  EXPECT_THAT(Running(), HasSubstr("after"));
  EXPECT_THAT(TakeErrors(), IsEmpty());

  // Each waits for the other.
  Play(Event("one", {"b"}, {"a"}) + Event("two", {"a"}, {"b"}), "start>one start>two one>end");
  // Neither gate can pass, so one of them goes on without its event and is named. That leads to
  // the end, and "two" is no longer of interest.
  Step(3);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("the node \"one\" goes on without the event \"b\"")));
  EXPECT_THAT(completions, ElementsAre(HasSubstr("Story/T")));
}

// Only the branch that was not taken sends "sneaks". The praise leads nowhere, so it simply stays
// unseen until the walk ends the story, and this is no mistake.
TEST_F(StoryRun, WhatBelongsToABranchThatWasNotTakenStaysAway) {
  Play(R"(<OptionNode name="choice" UIPrefab="Story/Screens/Choice"><exitList><Item/><Item/></exitList></OptionNode>
          <TalkNode name="praise" talkContext="Story/Screens/Sneak">)" +
           Items("EnterEvents", {"sneaks"}) + "</TalkNode>" + Event("sneak", {}, {"sneaks"}) + Wait("walk", 2),
       "start>choice start>praise choice/exitList#0>walk choice/exitList#1>sneak sneak>walk walk>end");
  TapNode("Choice(Clone)/knock");
  Step(10);
  EXPECT_EQ(Running(), "praise walk");
  EXPECT_FALSE(Find("Sneak(Clone)"));
  Step(20);
  EXPECT_EQ(completions.size(), 1u);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

// The gates lie on the way to the end and lack events that only the other branch sends, so they go
// on with an error each. The praise lacks the same event but leads nowhere, so it keeps waiting in
// silence.
TEST_F(StoryRun, WhenAnEventIsMissingOnlyTheWayToTheEndGoesOn) {
  Play(R"(<OptionNode name="choice" UIPrefab="Story/Screens/Choice"><exitList><Item/><Item/></exitList></OptionNode>
          <TalkNode name="praise" talkContext="Story/Screens/Sneak">)" +
           Items("EnterEvents", {"sneaks"}) + "</TalkNode>" + Event("sneak", {}, {"sneaks", "opens"}) +
           Event("gate", {"opens"}) + Event("yard", {"sneaks"}) + Wait("walk", 2),
       "start>choice start>praise start>gate choice/exitList#1>sneak gate>yard yard>walk walk>end");
  TapNode("Choice(Clone)/knock");
  Step(10);
  EXPECT_EQ(Running(), "praise walk");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("\"gate\" goes on"), HasSubstr("\"yard\" goes on")));
}

// An earlier event may free a gate that comes late, but a gate that leads back to itself must not
// be freed by the "ring" that it has already answered, or it would send "hello" without end.
TEST_F(StoryRun, AStepThatWaitsForEachCallAnswersOnlyThese) {
  Play(Event("call", {}, {"ring"}) + Event("answer", {"ring"}, {"hello"}) + Wait("after", 3),
       "start>answer answer>answer start>call call>after after>end");
  EXPECT_TRUE(WasSent("hello"));
  world.log.Clear();
  Step(20);
  EXPECT_FALSE(WasSent("hello"));
  EXPECT_EQ(Running(), "after answer");
}

// No node sends "shop_closed", so it may still come from a script, and the story waits. Nine
// seconds pass without a word, and later each waiting node has been named once.
TEST_F(StoryRun, AnEventOfAScriptIsWaitedForAndNamed) {
  Play(Event("shop", {"shop_closed"}, {"thanks"}) + Event("clerk", {"thanks"}), "start>shop start>clerk clerk>end");
  Step(90);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Warning), IsEmpty());
  Step(300);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Warning),
              ElementsAre(HasSubstr("its node \"shop\" waits for the event \"shop_closed\""), HasSubstr("\"clerk\"")));
  EXPECT_EQ(Running(), "shop clerk");
  // The warning changes nothing in the story: the late event still frees the shop, whose "thanks"
  // frees the clerk.
  Send("shop_closed");
  EXPECT_EQ(completions.size(), 1u);

  // This listener hears the start but does nothing, so no stage begins, and the node is named
  // after 11 seconds.
  MavoGame::FG_EventSystemMgr::Instance()->AddListener(MavoGame::FG_GameEvent::StartGame, [](const Engine::Value&) {});
  Play(R"(<FightGameNode name="fight" mapId="1"/>)", "start>fight fight>end");
  Step(110);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Warning),
              testing::Contains(HasSubstr("\"fight\" waits for its stage, which no script has started")));

  Play(R"(<TalkNode name="talk" talkContext="Story/Screens/Welcome"/>)", "start>talk talk>end");
  // A hidden screen still exists, so the step isn't over as it would be for a destroyed one, yet
  // nobody can tap it.
  Find("Welcome(Clone)")->SetActive(false);
  Step(110);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Warning),
              testing::Contains(HasSubstr("\"talk\" waits for \"Welcome(Clone)\", which is hidden")));
}

// The callback asks for the next story while the completion is being reported. Exactly one graph
// in each frame shows that the old one goes and the new one comes without a gap or an overlap.
TEST_F(StoryRun, WhatAStorysEndAsksForFollowsWithoutAnEmptyFrame) {
  WriteGraph("Story/Next", Wait("B"), "start>B");
  MsgManager::SetMsgToLuaCbk([](const std::string&, const std::string&) { StoryGameMgr::Play("Story/Next"); });
  Play(Wait("A", 0.15), "start>A A>end");
  for (int frame = 0; frame < 5; ++frame) {
    EXPECT_EQ(World::CountOf<StoryGraph>(), 1) << frame;
    Step();
  }
  EXPECT_EQ(Running(), "B");
}

// The first request is replaced before it is played, and both are served by one player. A path
// without a graph still ends the running story, but gives an error and no completion.
TEST_F(StoryRun, TheLastRequestCountsAndAWrongPathEndsTheOldStorySilently) {
  WriteGraph("Story/T", Wait("mine"), "start>mine");
  StoryGameMgr::Play("Story/Tutorial");
  Start("Story/T");
  EXPECT_EQ(Running(), "mine");
  EXPECT_EQ(Engine::Scene::FindAll<StoryGameMgr>().size(), 1u);
  Start("Story/Nothing");
  EXPECT_EQ(Running(), "no graph");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Story/Nothing")));
  EXPECT_THAT(completions, IsEmpty());
}

// UnInit right after a request must drop the request too, so that the next frame creates no player
// and logs nothing.
TEST_F(StoryRun, APlayerWithoutARequestPlaysTheDefaultStoryButNotAfterAReload) {
  StoryGameMgr::Play("Story/Tutorial");
  StoryGameMgr::UnInit();
  Step();
  EXPECT_THAT(Engine::Scene::FindAll<StoryGameMgr>(), IsEmpty());
  EXPECT_THAT(world.log.Texts(), IsEmpty());

  // A player placed in the scene by hand has no request, so it begins the default story, and not
  // the one asked for before UnInit.
  Engine::Instantiate(*Engine::Resources::Load<Engine::Template>("Story/StoryGameMgr"));
  Step();
  EXPECT_EQ(Running(), "welcome");
}

}  // namespace
