/*
 * Checks how single kinds of story nodes show their content, wait and end: talks, choices,
 * timelines, music, videos and pop-ups that pass taps on. A test writes a small graph as node XML
 * and links, starts it with Play, and drives it with events, taps and frames of a tenth of a
 * second. It then reads which nodes run, what the log took and how many stories completed.
 * StoryVideos adds content that can be shipped or served for download. Many tests end in a node
 * named "after" or "rest", which runs only when the node before it has let go.
 */
#include "StoryTest.h"
#include "assets/TestContent.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "core/settings/Const.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/canvas/Image.h"
#include "engine/content/Template.h"
#include "engine/media/AudioSource.h"
#include "engine/media/VideoPlayer.h"
#include "engine/render/RenderTexture.h"
#include "engine/text/Text.h"
#include "story/graph/MediaNodes.h"
#include "story/graph/TimelineNode.h"
#include "story/screens/SwitchGameMgr.h"
#include "story/screens/UIClickListner.h"
#include "story/screens/UITalk.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using StoryNodes = StoryTest;

// The text appears by UTF-16 units, one each 0.2 seconds, also when the speed is zero or negative.
// The emoji takes two units: 0.65 seconds give 3 units, which would cut it, so "ab" stays, and
// 0.85 seconds give 4 and show it whole. The tiny speed asks for far more units than an integer
// holds and must still show the full text.
TEST_F(StoryNodes, ATalkTypesToItsEndWithoutCuttingACharacter) {
  const struct {
    float speed;
    double seconds;
    const char* shown;
  } cases[] = {{0, 0.45, "ab"}, {-1, 0.65, "ab"}, {0.2f, 0.85, "ab😀"}, {0.2f, 5, "ab😀c"}, {1e-40f, 0.1, "ab😀c"}};
  for (const auto& [speed, seconds, shown] : cases) {
    Engine::Node* screen = world.Make("talk");
    auto* label = world.Make("Context", screen)->Add<Engine::Text>();
    label->SetText("ab😀c");
    screen->Add<UITalk>()->SpreadSpeed = speed;
    world.Step(1, seconds);
    EXPECT_EQ(label->GetText(), shown) << speed << " " << seconds;
  }
  Engine::Node* coloured = world.Make("coloured");
  auto* label = coloured->Add<Engine::Text>();
  label->SetText("a <color=red>coin</color>!");
  coloured->Add<UITalk>()->ContextText = label;
  world.Step(1, 0.85);
  // Tags take no time and stay closed while the text grows. The 4 units of 0.85 seconds are "a",
  // the space, "c" and "o".
  EXPECT_EQ(label->GetText(), "a <color=red>co</color>");
  world.Step(1, 1);
  EXPECT_EQ(label->GetText(), "a <color=red>coin</color>!");
  // Without a text to type into, the component reports its node by name and does nothing else.
  world.Make("bare")->Add<UITalk>();
  Step();
  EXPECT_THAT(TakeErrors(), ElementsAre("prefab:bare 上的UITalkEventListener的ContextText未赋值"));
}

// The early Talk_End has to be ignored, since the talk still waits for "go". The later tap ends
// "one" and enters "two" in the same call, and it must not count for "two" as well.
TEST_F(StoryNodes, OneTapEndsOneTalkAndOnlyWhenItsGateIsOpen) {
  Play(R"(<TalkNode name="one" talkContext="Story/Screens/Welcome">)" + Items("EnterEvents", {"go"}) +
           R"(</TalkNode><TalkNode name="two" talkContext="Story/Screens/Knock"/>)",
       "start>one one>two two>end");
  Send(GameEvent::Talk_End);
  Send("go");
  Step();
  TapNode("Welcome(Clone)");
  EXPECT_EQ(Running(), "two");
  EXPECT_FALSE(Find("Welcome(Clone)"));
  TapNode("Knock(Clone)");
  EXPECT_EQ(completions.size(), 1u);
}

// Option 0 leads back to the same node, so the first button makes it ask again and the second
// moves on to "two".
TEST_F(StoryNodes, AChoiceAnswersOneOptionNodeWhichMayAskAgain) {
  const auto option = [](const std::string& name) {
    return "<OptionNode name=\"" + name +
           R"(" UIPrefab="Story/Screens/Choice"><exitList><Item/><Item/></exitList></OptionNode>)";
  };
  Play(option("one") + option("two") + Wait("out"),
       "start>one one/exitList#0>one one/exitList#1>two two/exitList#1>out");
  // An answer has to be an integer within the list. With two options, 2 and -1 are out of range,
  // and the string "1" and the floating-point 1.0 have the wrong type.
  for (const Engine::Value& wrong : {Engine::Value(2), Engine::Value(-1), Engine::Value("1"), Engine::Value(1.0)}) {
    Send(GameEvent::SELECT_OPTION, wrong);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("\"one\" has no option")));
  }
  for (const char* button : {"knock", "sneak"}) {
    EXPECT_EQ(Running(), "one");
    TapNode(std::string("Choice(Clone)/") + button);
    Step(2);
  }
  EXPECT_EQ(Running(), "two");
  // A script's integer sent over the bus works like a tap on the button.
  Send(GameEvent::SELECT_OPTION, int64_t{1});
  Step();
  EXPECT_EQ(Running(), "out");
  EXPECT_FALSE(Find("Choice(Clone)"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

// The film stops itself halfway and goes on once both events have come, in whatever order.
TEST_F(StoryNodes, ATimelinePausesUntilItsEventsHaveArrived) {
  Play(
      R"(<TimelineNode name="film"><TimelineInfo TimelinePrefab="Story/Screens/Arrival" Duration="2"/><ContinueList><Item>)" +
          Items("ContinueNeedsEvents", {"x", "y"}) + "</Item></ContinueList></TimelineNode>",
      "start>film film>end");
  Step(2);
  // Held as a Ref, which turns false when the film is destroyed, as the last check needs.
  const Engine::Ref<Engine::TimelinePlayer> director = Find("Arrival(Clone)")->Get<Engine::TimelinePlayer>();
  // The value is an index into the ContinueList, which has one item here, so only "0" would be
  // valid. A wrong one is reported and doesn't pause the film.
  for (const char* wrong : {"abc", "1", "-1"}) Send(GameEvent::Timeline_Stop, wrong);
  EXPECT_THAT(TakeErrors(), ElementsAre("Timeline上配置的StopTimeline数据不对 不是整数:abc", HasSubstr("配置的长度:1"),
                                        HasSubstr("配置的长度:-1")));
  EXPECT_TRUE(director->IsPlaying());
  // Three seconds are longer than the whole film of two, so a progress near 50 shows that it is
  // held.
  Step(30);
  EXPECT_NEAR(NodeOf<TimelineNode>("film").TimelineInfo.Progress(), 50, 5);
  Send("y");
  EXPECT_TRUE(director->IsPaused());
  Send("x");
  // The remaining second needs ten frames, and one more lets the node finish.
  Step(11);
  EXPECT_EQ(completions.size(), 1u);
  EXPECT_FALSE(director);
}

// The event comes after half a second, before the film reaches its pause at about one second. It
// must be remembered, or the film would stop there and wait for an event that has already gone by.
TEST_F(StoryNodes, AQuickTapBeforeThePauseCounts) {
  Play(
      R"(<TimelineNode name="film"><TimelineInfo TimelinePrefab="Story/Screens/Arrival" Duration="2"/><ContinueList><Item>)" +
          Items("ContinueNeedsEvents", {"open"}) + "</Item></ContinueList></TimelineNode>",
      "start>film film>end");
  Step(5);
  Send("open");
  Step(20);
  EXPECT_EQ(completions.size(), 1u);
}

// Both films and both choices listen to the same bus. The stop signal of one film must not pause
// the other, and a tap on one choice must leave the other open.
TEST_F(StoryNodes, TimelinesAndChoicesSideBySideObeyTheirOwnEvents) {
  Write("Late.timeline", R"(<Timeline duration="3"/>)");
  Write("Late.template", R"(<Node name="Late"><TimelinePlayer timeline="Late" playsAtStart="false"/></Node>)");
  const auto film = [](const std::string& name, const std::string& prefab) {
    return "<TimelineNode name=\"" + name + "\"><TimelineInfo TimelinePrefab=\"" + prefab + "\"/><ContinueList><Item>" +
           Items("ContinueNeedsEvents", {name}) + "</Item></ContinueList></TimelineNode>";
  };
  Play(film("pauses", "Story/Screens/Arrival") + film("plays", "Late"), "start>pauses start>plays");
  // After two seconds the first film has passed its pause, while the second, three seconds long
  // and without one, still plays.
  Step(20);
  EXPECT_TRUE(Find("Arrival(Clone)")->Get<Engine::TimelinePlayer>()->IsPaused());
  EXPECT_TRUE(Find("Late(Clone)")->Get<Engine::TimelinePlayer>()->IsPlaying());

  const std::string fields = R"(" UIPrefab="Story/Screens/Choice"><exitList><Item/><Item/></exitList></OptionNode>)";
  Play(R"(<OptionNode name="one)" + fields + R"(<OptionNode name="two)" + fields + Wait("after"),
       "start>one start>two one/exitList#0>after two/exitList#0>after");
  TapNode("Choice(Clone)/knock");
  Step(3);
  // The two choices lie at the same place, and the test leaves open which of them is on top.
  EXPECT_THAT(Running(), testing::AnyOf("one after", "two after", "after one", "after two"));
}

// The bus calls those that came while it speaks, too.
TEST_F(StoryNodes, ATapAnswersOnlyTheChoiceThatItHits) {
  // All three nodes use this screen, so the screen's name can't tell whose tap it was.
  Write("Left.template",
        R"(<Node name="Left" size="100 100"><Image/><OptionEventListener root="." eventIndex="0"/></Node>)");
  const auto ask = [](const std::string& name, const std::string& screen) {
    return "<OptionNode name=\"" + name + "\" UIPrefab=\"" + screen + "\"><exitList><Item/></exitList></OptionNode>";
  };
  // "one" and "two" are entered while the tap on "asked" is still being sent, so their new
  // listeners hear it too. Both must see that it came from another screen.
  Play(ask("asked", "Left") + ask("one", "Left") + ask("two", "Left") + Wait("after"),
       "start>asked asked/exitList#0>one asked/exitList#0>two one/exitList#0>after two/exitList#0>after");
  TapNode("Left(Clone)");
  Step(2);
  EXPECT_EQ(Running(), "one two");
}

// The old story's second talk and both talks of the new story are listening while Talk_End goes
// round. The new ones show screens of the same names, yet the tap belongs to a screen of the old
// story and may end neither.
TEST_F(StoryNodes, ATapThatLeadsToAnotherStoryEndsNoTalkThere) {
  const auto talk = [](const std::string& name, const std::string& screen) {
    return "<TalkNode name=\"" + name + R"(" talkContext="Story/Screens/)" + screen + R"("/>)";
  };
  WriteGraph("Story/Next", talk("left", "Welcome") + talk("right", "Knock"), "start>left start>right");
  Play(talk("one", "Welcome") + talk("two", "Knock") + R"(<ChangeGraphNode name="change" GraphPrefab="Story/Next"/>)",
       "start>one start>two one>change");
  Send(GameEvent::Talk_End, Find("Welcome(Clone)"));  // as its tap does
  EXPECT_EQ(Running(), "left right");
}

// A step must not wait for a screen that something else has destroyed. Only option 1 of the choice
// has a link, so the closed choice has to leave by it for the film to follow.
TEST_F(StoryNodes, AStepWhoseScreenSomebodyClosesIsOver) {
  Play(R"(<TalkNode name="talk" talkContext="Story/Screens/Welcome"/>
          <OptionNode name="choice" UIPrefab="Story/Screens/Choice"><exitList><Item/><Item/></exitList></OptionNode>
          <TimelineNode name="film"><TimelineInfo TimelinePrefab="Story/Screens/Arrival"/></TimelineNode>)",
       "start>talk talk>choice choice/exitList#1>film film>end");
  for (const char* screen : {"Welcome(Clone)", "Choice(Clone)", "Arrival(Clone)"}) {
    ASSERT_TRUE(Find(screen)) << screen;
    Engine::Destroy(Find(screen));
    Step(2);
  }
  EXPECT_EQ(completions.size(), 1u);
}

// The first "turn" lets "cue" pass and starts "new", and the second one ends "old", which needs
// two. Both use the same clip, so "old" can't tell from the clip that the music playing is no
// longer its own.
TEST_F(StoryNodes, AStepEndsOnlyItsOwnMusic) {
  const std::string clip = R"(Clip="Music/Click_Common">)";
  Play(R"(<EventSoundNode name="old" )" + clip + Items("EnterEvents", {"turn", "turn"}) + "</EventSoundNode>" +
           Event("cue", {"turn"}) + R"(<EventSoundNode name="new" )" + clip + Items("EnterEvents", {"hush"}) +
           "</EventSoundNode>",
       "start>old start>cue cue>new");
  for (int time = 0; time < 2; ++time) Send("turn");
  EXPECT_EQ(Running(), "new");
  EXPECT_TRUE(Player().audio->IsPlaying());
  Send("hush");
  EXPECT_FALSE(Player().audio->IsPlaying());
}

// Music with an event holds the story until the event comes and stops then. Music without one lets
// the story pass at once and plays on under later nodes.
TEST_F(StoryNodes, MusicPlaysUntilItsEventOrOnWithoutOne) {
  const std::string clip = R"(Clip="Music/Click_Common">)";
  Play(R"(<EventSoundNode name="gated" )" + clip + Items("EnterEvents", {"hush"}) + "</EventSoundNode>" +
           R"(<SoundEffectNode name="silent"><data/></SoundEffectNode><EventSoundNode name="open" )" + clip +
           "</EventSoundNode>" + Wait("rest"),
       "start>gated gated>silent silent>open open>rest");
  Step(30);
  EXPECT_TRUE(Player().audio->IsPlaying());
  Send("hush");
  // The silent node holds the story for a moment, so the gap between the two pieces can be seen
  // before the next frame starts the second.
  EXPECT_FALSE(Player().audio->IsPlaying());
  Step();
  EXPECT_EQ(Running(), "rest");
  EXPECT_TRUE(Player().audio->IsPlaying());
  // Ending the story stops music that no node waits for any more.
  Player().Skip();
  EXPECT_FALSE(Player().audio->IsPlaying());
}

// Setting the clip or the prefab from a script must fill in the duration as well. The script
// returns the film's 2 seconds only if the sound has a length, and "false" otherwise.
TEST_F(StoryNodes, AssignedMediaBringTheirDurations) {
  EXPECT_EQ(world.Run(R"(
    local sound, timeline, clip = SoundEffectData(), TimelineData(), Engine.Resources.Load("Music/Click_Common")
    sound.clip, timeline.TimelinePrefab = clip, Engine.Resources.Load("Story/Screens/Arrival")
    return sound.Duration > 0 and timeline.Duration
  )"),
            "2");
}

// The event starts the closing animation, and the node ends when it is over. With a state that the
// controller lacks there is nothing to wait for, and the node ends at once.
TEST_F(StoryNodes, AClosingScreenPlaysItsAnimationAtEachEntry) {
  Write("close.clip", R"(<AnimationClip length="0.5"/>)");
  Write("closing.controller", R"(<AnimatorController><layers><Layer name="Base Layer"><states>
      <State name="Idle"/><State name="Close" clip="close"/></states></Layer></layers></AnimatorController>)");
  for (const std::string state : {"Close", "Unknown"}) {
    Write(state + "Screen.template",
          R"(<Node name="Screen"><Animator controller="closing"/><CloseAnimation Animator="." StateName=")" + state +
              "\"/></Node>");
    Play("<EventUINode name=\"ui\" UIPrefab=\"" + state + "Screen\">" + Items("EnterEvents", {"close"}) +
             "</EventUINode>" + Event("between", {"again"}),
         "start>ui ui>between between>ui");
    // The second round shows that a node entered again starts afresh and doesn't take its earlier
    // closing as done.
    for (int entry = 0; entry < 2; ++entry) {
      Send("close");
      // Four frames are 0.4 seconds, short of the clip's 0.5, and the next four take it past the
      // end.
      Step(4);
      EXPECT_EQ(Running(), state == "Close" ? "ui" : "between");
      Step(4);
      EXPECT_EQ(Running(), "between");
      EXPECT_FALSE(Find("Screen(Clone)"));
      Send("again");
    }
  }

  for (const bool isDestroyed : {false, true}) {
    Play(R"(<EventUINode name="ui" UIPrefab="CloseScreen">)" + Items("EnterEvents", {"close"}) + "</EventUINode>" +
             Wait("after"),
         "start>ui ui>after");
    Send("close");
    Step(2);
    Engine::Node* screen = Find("Screen(Clone)");
    // A screen that is destroyed or hidden in the middle of its animation will not finish it, so
    // the node must go on without that.
    isDestroyed ? Engine::Destroy(screen) : screen->SetActive(false);
    Step(8);
    EXPECT_EQ(Running(), "after");
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

// Adds a video of 10 frames at 10 frames a second, so it lasts one second, or ten steps. The log
// is cleared after the content has started, which leaves a test only its own messages.
class StoryVideos : public StoryTest {
 protected:
  StoryVideos() {
    content.Ship("video/intro.video", R"(<VideoClip frameCount="10" frameRate="10" width="64" height="32"/>)");
    content.Start();
    world.log.Clear();
  }
  // The path is written with a capital letter although the file was shipped in lower case, so
  // these tests also rely on that being accepted.
  static std::string Video(const std::string& name, const std::string& loop = "false") {
    return "<AVProVideoNode name=\"" + name + R"(" HideVideoOnEnd="true"><data path="Intro.video" loop=")" + loop +
           "\"/></AVProVideoNode>";
  }

  TestContent content{world};
};

// The second round uses the same player and image again, so anything left from the first one would
// show.
TEST_F(StoryVideos, AVideoPlaysTwiceOnOnePlayer) {
  for (int time = 0; time < 2; ++time) {
    Play(Video("video") + Wait("after"), "start>video video>after");
    Step(7);
    const Engine::Texture* shown = Player().AVProImage->Get<Engine::RawImage>()->GetTexture();
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown, Player().videoPlayer->target.Get());
    EXPECT_TRUE(Player().AVProImage->IsActive());
    // Two of the seven frames go by before the video moves, and the other five are half of its
    // ten.
    EXPECT_EQ(NodeOf<AVProVideoNode>("video").data->Progress(), 50);
    Step(5);
    EXPECT_EQ(Running(), "after");
    EXPECT_FALSE(Player().AVProImage->IsActive());
    Player().Skip();
    // The picture is drawn into a temporary texture, which has to be given back when the story is
    // over.
    EXPECT_EQ(Engine::RenderTexture::TemporaryCount(), 0);
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

// Without HideVideoOnEnd the last picture stays up after the video. A waiting node leaves it
// there, but an upgrade happens in the village behind it, so the picture has to go, whether the
// upgrade follows the video or was entered beside it.
TEST_F(StoryVideos, TheLastPictureGoesWhenAStepNeedsTheSceneBehindIt) {
  const std::string video = R"(<AVProVideoNode name="video"><data path="Intro.video"/></AVProVideoNode>)";
  const std::string ground = R"(<LoadResNode name="ground" ResPrefab="Story/Village/Ground"/>)";
  const std::string upgrade = R"(<SLG_UpLevelNode name="step" TargetId="1" TargetNewPrefab="Story/Village/Manor"/>)";
  for (const std::string& step : {Wait("step"), upgrade}) {
    for (const std::string links : {"video>step", "ground>step"}) {  // after the video, and beside it
      Play(ground + video + step + Wait("after"), "start>ground ground>video video>after " + links);
      // The video needs about twelve frames in all, so after seven it still plays and after
      // seventeen it is over.
      Step(7);
      EXPECT_TRUE(Player().AVProImage->IsActive()) << "it still plays";
      Step(10);
      EXPECT_EQ(Player().AVProImage->IsActive(), step != upgrade) << links;
    }
  }
}

// The file is served and not shipped, so the node has to fetch it before playing. It keeps running
// meanwhile, and the wait is not reported as a mistake.
TEST_F(StoryVideos, AnOptionalVideoIsFetchedAndThenPlayed) {
  content.Serve("video/later.video---.option", R"(<VideoClip frameCount="10" frameRate="10" width="64" height="32"/>)");
  content.Start();
  const std::string later = R"(<AVProVideoNode name="later"><data path="Later.video"/></AVProVideoNode>)";
  Play(later + Wait("after"), "start>later later>after");
  content.FinishDownloads();
  EXPECT_EQ(Running(), "later");
  EXPECT_TRUE(Player().videoPlayer->IsPlaying());
  Step(12);
  EXPECT_EQ(Running(), "after");
  EXPECT_FALSE(world.log.Has(Engine::LogType::Error, "In the story graph"));
}

// One file is refused with a 404, the other arrives but holds no video. In both cases the node is
// named in an error and the story goes on.
TEST_F(StoryVideos, AVideoThatCannotBeFetchedOrReadIsNamedAndOver) {
  content.Serve("video/refused.video---.option", "x");
  content.Serve("video/damaged.video", "x");
  content.Start();
  content.SetFault([](const std::string& path, HttpResponse& response) {
    if (path.find("refused") != path.npos) response = {404};
  });
  for (const std::string name : {"refused", "damaged"}) {
    Play("<AVProVideoNode name=\"n\"><data path=\"" + name + ".video\"/></AVProVideoNode>" + Wait("after"),
         "start>n n>after");
    // Waits for the node itself, since the number of frames until a fetch has failed is not fixed
    // here.
    content.StepUntil([] { return Running() == "after"; });
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("\"n\" can't play its video \"" + name)));
  }
}

// A looping video ends in two ways. "cut" starts the second video, which takes the player and so
// ends the first, and "last" switches the loop off, so that the second one runs out.
TEST_F(StoryVideos, ALoopEndsByTheNextVideoOrWhenItIsSwitchedOff) {
  Play(Video("first", "true") + Video("second", "true") + Wait("after") + Event("cut", {"cut"}) +
           Event("last", {"last"}) +
           R"(<VideoLoopNode name="once" Loop="false"/><VideoPlayNode name="fast" Speed="5"/>)",
       "start>first first>after start>cut cut>second cut>last last>once once>fast second>end");
  Step(30);
  EXPECT_EQ(Running(), "first cut");
  Send("cut");
  EXPECT_EQ(Running(), "after second last");
  Step(3);
  Send("last");
  EXPECT_EQ(Player().videoPlayer->speed, 5);
  // At five times the speed even the whole second of video takes only 0.2 seconds, which is two
  // frames.
  Step(2);
  EXPECT_EQ(completions.size(), 1u);
  // The speed belongs to the story and must not carry over to the next one.
  EXPECT_EQ(Player().videoPlayer->speed, 1);
}

// A loop and a speed of 0 both keep a video from ending. After 12 seconds the node must still be
// running and must have been named once, not again and again.
TEST_F(StoryVideos, AnEndlessVideoIsNamedWhenTheStoryWaitsForIt) {
  for (const auto& [loop, speed] : {std::pair("true", "1"), std::pair("false", "0")}) {
    world.log.Clear();
    Play(Video("film", loop) + "<VideoPlayNode name=\"pace\" Speed=\"" + speed + "\"/>",
         "start>film start>pace film>end");
    Step(120);
    EXPECT_EQ(Running(), "film");
    EXPECT_THAT(world.log.Texts(Engine::LogType::Warning),
                ElementsAre(HasSubstr("\"film\" waits for the end of a video")));
  }
}

// "third" cuts off "first", whose end enters "second" at that same moment. Neither of the two new
// videos may take the start of the other for its own end.
TEST_F(StoryVideos, AVideoThatFollowsAnInterruptedOneRunsBesideTheNewOne) {
  Play(Video("first") + Video("second") + Video("third") + Event("cut", {"cut"}),
       "start>first first>second start>cut cut>third");
  Send("cut");
  EXPECT_EQ(Running(), "second third");
}

// The video needs a second, but only half of one has passed at the check, so it was the loaded
// content that ended it and not its own last frame.
TEST_F(StoryVideos, AVideoEndsWhenLoadedContentTakesTheScreen) {
  Play(Video("video") + Wait("after") + R"(<LoadResNode name="load" ResPrefab="Story/Screens/Arrival"/>)" +
           Event("cut", {"cut"}),
       "start>video video>after start>cut cut>load");
  Step(3);
  Send("cut");
  Step(2);
  EXPECT_EQ(Running(), "after");
}

// After 17 frames the first video is over and the second is partly through. If the end of the
// first were counted for both, the story would be complete by now.
TEST_F(StoryVideos, OneEndDoesNotEndTheNextVideoToo) {
  Play(Video("first") + Video("second"), "start>first first>second second>end");
  Step(17);
  EXPECT_EQ(Running(), "second");
  EXPECT_TRUE(Player().AVProImage->IsActive());
  Step(8);
  EXPECT_EQ(completions.size(), 1u);
}

// The hole sits inside the pop-up, with the pop-up's own images around and behind it. The root
// tells the listener which nodes belong to the pop-up and are to be passed over.
TEST_F(StoryNodes, ATapPassesThroughAPopUpToWhatLiesBehindIt) {
  Write("Pierced.template",
        R"(<Node name="Pierced" size="2000 2000"><Image/><Node name="frame" size="200 200"><Image/></Node>
      <Node name="hole" size="100 100"><Image/><UIClickListner PassEventDown="true"/></Node></Node>)");
  Play(R"(<TalkNode name="talk" talkContext="Story/Screens/Welcome"/>)" + Wait("after"), "start>talk talk>after");
  Engine::Node* popUp = Player().LoadUIPrefab(*Engine::Resources::Load<Engine::Template>("Pierced"));
  auto* hole = popUp->GetBelow<UIClickListner>();
  int taps = 0;
  hole->SetCallBack([&] { ++taps; });
  Step();
  TapNode("hole");
  // The callback has run, but without a root the tap goes no further, so the talk behind is still
  // open.
  EXPECT_EQ(Running(), "talk") << "it has no root yet";
  hole->SetRoot(popUp);
  TapNode("hole");
  EXPECT_EQ(taps, 2);
  EXPECT_EQ(Running(), "after");
  EXPECT_TRUE(world.log.Has(Engine::LogType::Warning, "点击事件到了:Welcome(Clone)"));
}

// The tap's callback hides or destroys the guide before the tap is passed on, so the listener must
// not depend on its own node after the call. Below the guide the tap meets an icon that handles
// nothing, and it has to reach the talk on the icon's parent.
TEST_F(StoryNodes, AGuideThatClosesAtItsTapStillPressesTheButtonUnderTheIconBehindIt) {
  Write("Labelled.template", R"(<Node name="Labelled" size="400 400"><Image/><UITalk/>
      <Node name="icon" size="300 300"><Image/></Node></Node>)");
  Write("Guide.template", R"(<Node name="Guide" size="100 100"><Image/><UIClickListner PassEventDown="true"/></Node>)");
  for (const bool isHidden : {true, false}) {
    Play(R"(<TalkNode name="talk" talkContext="Labelled"/>)" + Wait("after"), "start>talk talk>after");
    Engine::Node* guide = Player().LoadUIPrefab(*Engine::Resources::Load<Engine::Template>("Guide"));
    guide->Get<UIClickListner>()->SetRoot(guide);
    guide->Get<UIClickListner>()->SetCallBack([=] { isHidden ? guide->SetActive(false) : Engine::DestroyNow(guide); });
    Step();
    TapNode("Guide(Clone)");
    EXPECT_EQ(Running(), "after") << isHidden;
  }
}

// The shadow is hidden from the start, as the first round shows. The release round comes first, so
// that the second leaves the fight showing for the GameOver check below.
TEST_F(StoryNodes, TheTestersKeyShowsAFightInDevelopmentBuildsOnly) {
  const Engine::Node* shadow = world.Make("fastshadow");
  world.Make("switch")->Add<SwitchGameMgr>();
  for (const bool isRelease : {true, false}) {
    Const::IS_RELEASE = isRelease;
    // Pressed and released before the next frame, which must still count as a press.
    Engine::InputControl::SetKey(Engine::Key('h'), true);
    Engine::InputControl::SetKey(Engine::Key('h'), false);
    Step(2);
    EXPECT_EQ(shadow->IsActive(), !isRelease);
  }
  MavoGame::FG_EventSystemMgr::Instance()->DispatchEvent(MavoGame::FG_GameEvent::GameOver, true);
  EXPECT_FALSE(shadow->IsActive());
}

}  // namespace
