/*
 * Checks how timelines play: the order in which clips and markers come, pausing, jumping and
 * stopping, and what tracks do to the nodes bound to them. A test loads a timeline from text with
 * Begin, binds names to nodes where it needs to, and moves time with world.Step. Clips, receivers
 * and the stopped event write lines into the world's trace. TakeTrace also empties it, so each
 * comparison covers only what came since the last one.
 */
#include "engine/animation/Timeline.h"

#include <cmath>

#include "engine/animation/AnimationWorld.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/animation/TimelineTracks.h"
#include "engine/content/Instantiate.h"
#include "engine/media/AudioSource.h"
#include "engine/media/module.h"

namespace Engine {
namespace {

using Lines = std::vector<std::string>;

// A clip of the game's own kind.
class Shot : public TimelineClip {
 public:
  static void Describe(TypeInfo<Shot>& type) { type.Base<TimelineClip>().Field<&Shot::number>("number"); }
  // The number is copied, so a behaviour needs no pointer back to its clip. The played time isn't
  // reset on entering: a clip entered again after a jump reports both stays together.
  std::unique_ptr<ClipBehaviour> MakeBehaviour() const override {
    struct Behaviour : ClipBehaviour {
      int32_t number = 0;
      double played = 0;
      void OnEntered() override { World::Note("enter " + std::to_string(number)); }
      void OnPlayed(double seconds) override { played += seconds; }
      void OnLeft() override {
        // Rounded hundredths, so that a hundred steps of 0.01 s and a single step over the whole
        // clip both give 100.
        World::Note("leave " + std::to_string(number) + " after " + std::to_string(std::lround(played * 100)));
      }
    };
    auto behaviour = std::make_unique<Behaviour>();
    behaviour->number = number;
    return behaviour;
  }
  int32_t number = 0;
};

// Adds nothing to a plain marker, but as a kind of its own it can be what a Jump refers to.
class Goal : public TimelineMarker {
 public:
  static void Describe(TypeInfo<Goal>& type) { type.Base<TimelineMarker>(); }
};
// Only carries where to go; Jumper is what reads the goal and moves the player.
class Jump : public TimelineMarker {
 public:
  static void Describe(TypeInfo<Jump>& type) {
    // Content uses these names: once="true" sets isOnce, and goal takes the name of a marker such
    // as "middle".
    type.Base<TimelineMarker>().Field<&Jump::goal>("goal").Field<&Jump::isOnce>("once");
  }
  bool IsEmittedOnce() const override { return isOnce; }
  Ref<Goal> goal;
  bool isOnce = false;
};

// Sits on the player's own node and turns a Jump that reaches it into a move in time.
class Jumper : public Component, public TimelineReceiver {
 public:
  static void Describe(TypeInfo<Jumper>& type) { type.Base<Component>(); }
  void OnMarker(TimelinePlayer& player, TimelineMarker& marker) override {
    World::Note(marker.Name());
    // A marker of another kind, or a Jump without a goal, is only noted. SetTime is called from
    // within the player's step, so the player has to bear a change of time while it hands out
    // markers.
    if (const auto* jump = dynamic_cast<Jump*>(&marker); jump && jump->goal) player.SetTime(jump->goal->Time());
  }
};

class TimelineTest : public AnimationTest {
 protected:
  // Timelines name these classes as elements, so they are registered before any content is loaded.
  TimelineTest() {
    ClassRegistry& registry = ClassRegistry::Instance();
    DescribeMedia(registry);
    registry.Add<Shot>();
    registry.Add<Goal>();
    registry.Add<Jump>();
    registry.Add<Jumper>();
    node->Add<Jumper>();
    player = node->Add<TimelinePlayer>();
    player->stopped.Add([](TimelinePlayer*) { World::Note("stopped"); });
  }
  // Doesn't call Play: the first step after it sets the timeline going.
  void Begin(const std::string& content) {
    Write("intro.timeline", "<Timeline>" + content + "</Timeline>");
    player->SetTimeline(Load<Timeline>("intro"));
  }

  TimelinePlayer* player;
};

// Shots 1 and 2 touch at 1 s, a gap follows from 1.5 to 2 s, and shot 3 ends at 3 s, which is the
// whole duration. The marker falls inside shot 2.
constexpr const char* kShots = R"(
  <TimelineTrack name="shots">
    <Shot start="0" duration="1" number="1"/><Shot start="1" duration="0.5" number="2"/>
    <Shot start="2" duration="1" number="3"/>
  </TimelineTrack>
  <Goal name="middle" time="1.2"/>)";

TEST_F(TimelineTest, ClipsAndMarkersComeInOrderOfTime) {
  const Lines all = {"enter 1",          "leave 1 after 100", "enter 2",           "middle",
                     "leave 2 after 50", "enter 3",           "leave 3 after 100", "stopped"};
  Begin(kShots);
  EXPECT_EQ(player->Duration(), 3);
  // One step far longer than the timeline still has to report each clip and marker, and gives a
  // clip no more than its own length: shot 2 gets 0.5 s of the 10.
  world.Step(1, 10);
  EXPECT_EQ(world.TakeTrace(), all);
  EXPECT_FALSE(player->IsPlaying());
  EXPECT_EQ(player->Time(), 0);

  // Playing again takes fresh behaviours; with the old ones shot 1 would leave after 200.
  player->Play();
  world.Step(300, 0.01);
  EXPECT_EQ(world.TakeTrace(), all);
}

TEST_F(TimelineTest, PausesWithoutNotice) {
  Begin(kShots);
  world.Step(1, 0.5);
  player->Pause();
  world.Step(1, 0.5);
  EXPECT_EQ(player->Time(), 0.5);
  player->Resume();
  world.Step(1, 0.25);
  EXPECT_EQ(player->Time(), 0.75);
  EXPECT_EQ(world.TakeTrace(), Lines{"enter 1"});
  // Stopping leaves the current clip, so shot 1 reports its 0.75 s. The second Stop is silent, and
  // Resume wakes a paused player, not a stopped one.
  player->Stop();
  player->Stop();
  player->Resume();
  world.Step(1, 0.5);
  EXPECT_EQ(world.TakeTrace(), (Lines{"leave 1 after 75", "stopped"}));

  // It begins where it is set to, and goes on where it was while its node is hidden.
  player->SetTime(2.5);
  player->Play();
  // 2.5 + 0.25 + 0.25 reaches the end at 3 s, as the 5 s spent hidden don't count. Shot 3 was
  // entered halfway and so reports 50.
  world.Step(1, 0.25);
  node->SetActive(false);
  world.Step(1, 5);
  node->SetActive(true);
  EXPECT_EQ(world.TakeTrace(), Lines{"enter 3"});
  world.Step(1, 0.25);
  EXPECT_EQ(world.TakeTrace(), (Lines{"leave 3 after 50", "stopped"}));
}

TEST_F(TimelineTest, ReceiversMayJump) {
  Begin(std::string(kShots) + R"(<Jump name="again" time="2.5" goal="middle" once="true"/>)");
  // The step gets to the marker at 2.5 s, jumps to 1.2 s and ends there; the 0.1 s left over is
  // dropped.
  world.Step(1, 2.6);
  EXPECT_FLOAT_EQ(player->Time(), 1.2f);
  world.TakeTrace();
  world.Step(1, 1.4);
  // Shot 3 is left only in the step after the jump. Shot 2 is entered again by the same behaviour,
  // which adds 0.3 s to its earlier 0.5 s. At 2.5 s "again" stays silent, as it is emitted once.
  EXPECT_EQ(world.TakeTrace(), (Lines{"leave 3 after 50", "enter 2", "middle", "leave 2 after 80", "enter 3"}));
  EXPECT_FLOAT_EQ(player->Time(), 2.6f);

  // With the first timeline unloaded, the jump can work only if the copy's marker refers to the
  // goal within the copy.
  Timeline* copy = Instantiate(*player->GetTimeline());
  Resources::Unload(player->GetTimeline());
  player->SetTimeline(copy);
  player->Play();
  world.TakeTrace();
  // The step ends exactly on the marker, which still counts as reached.
  world.Step(1, 2.5);
  EXPECT_EQ(world.TakeTrace().back(), "again");
  EXPECT_FLOAT_EQ(player->Time(), 1.2f);
}

// The sums of such times are not exact, so a clip may seem to end after the next one has begun.
TEST_F(TimelineTest, ATracksNodeIsShownAndHeardAsLongAsAnyClipLasts) {
  Node* door = World::Make("door");
  // The third clip lies wholly within the second, which lasts from 0.3 to 1.3 s. Neither its end
  // nor the first clip's may hide or silence the door while the second goes on.
  Begin(R"(
    <ActivationTrack name="door">
      <ActivationClip start="0.1" duration="0.2"/><ActivationClip start="0.3" duration="1"/>
      <ActivationClip start="0.5" duration="0.2"/>
    </ActivationTrack>
    <AudioTrack name="door">
      <SoundClip start="0.1" duration="0.2"/><SoundClip start="0.3" duration="1"/><SoundClip start="0.5" duration="0.2"/>
    </AudioTrack>)");
  player->Bind("door", door);
  AudioClip* noise = New<AudioClip>(5);
  // The cast relies on the audio track being the second in the text.
  for (TimelineClip* clip : player->GetTimeline()->Tracks()[1]->Clips()) static_cast<SoundClip*>(clip)->sound = noise;
  world.Step(1, 0.05);
  // Looks from 0.15 to 1.15 s, so past the ends at 0.3 and 0.7 s but before the one at 1.3 s.
  for (int step = 0; step < 11; ++step) {
    world.Step(1, 0.1);
    EXPECT_TRUE(door->IsActive()) << step;
    // The door was made without a source, so the track has to supply one.
    EXPECT_TRUE(door->Get<AudioSource>() && door->Get<AudioSource>()->IsPlaying()) << step;
  }
}

TEST_F(TimelineTest, TracksActOnTheirNodes) {
  Node* door = World::Make("door");
  door->Add<Listener>();
  auto* animator = door->Add<Animator>();
  Write("door.controller", R"(<AnimatorController><layers><Layer name="Base">
    <states><State name="Idle"/><State name="Open" length="2"/></states></Layer></layers></AnimatorController>)");
  animator->SetController(Load<AnimatorController>("door"));
  Begin(R"(
    <ActivationTrack name="door"><ActivationClip start="1" duration="3"/></ActivationTrack>
    <AnimatorTrack name="gate"><AnimatorClip start="1" duration="1" state="Open"/></AnimatorTrack>
    <SignalTrack name="gate"><Signal time="1.5" method="Hear" text="creak"/></SignalTrack>
    <AudioTrack name="sound"><SoundClip start="1" duration="1"/></AudioTrack>
    <Signal time="1.5" method="Hear" text="own"/>)");
  player->Bind("door", door);
  player->Bind("gate", door);
  player->Bind("sound", door);
  TimelineClip* noise = player->GetTimeline()->FindTrack("sound")->Clips().front();
  static_cast<SoundClip*>(noise)->sound = New<AudioClip>(5);
  world.Step(1, 0.5);
  // Outside its clips an activation track hides its node, and at 0.5 s the clip hasn't begun.
  EXPECT_FALSE(door->IsActive());
  world.Step(1, 1);
  EXPECT_TRUE(door->IsActive());
  // The empty line is Jumper noting the name of a marker that has none.
  EXPECT_EQ(world.TakeTrace(), (Lines{"creak", "own", ""}));
  EXPECT_TRUE(animator->CurrentState().IsName("Open"));
  // The state began at 1 s and is 2 s long: 0.5 / 2.
  EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, 0.25f);
  auto* source = door->Get<AudioSource>();
  ASSERT_NE(source, nullptr);
  EXPECT_TRUE(source->IsPlaying());

  player->Pause();
  world.Step(1, 1);
  EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, 0.25f);
  EXPECT_FALSE(source->IsPlaying());
  player->Resume();
  EXPECT_TRUE(source->IsPlaying());
  // At 2.5 s the sound has ended with its clip, but the state runs on past the clip's end at 2 s:
  // 1.5 / 2.
  world.Step(2, 0.5);
  EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, 0.75f);
  EXPECT_FALSE(source->IsPlaying());
  player->Stop();
  EXPECT_TRUE(door->IsActive());
}

// A hero walks on one layer and waves on the other. Each has its own pace, whoever else drives the animator.
TEST_F(TimelineTest, TracksAndTimelinesShareAnAnimator) {
  Write("hero.controller", R"(<AnimatorController><layers>
    <Layer name="Legs"><states>
      <State name="Stand"/><State name="Walk" length="10"/><State name="Run" length="10"/></states></Layer>
    <Layer name="Arms"><states><State name="Rest" length="10"/><State name="Wave" length="10"/></states></Layer>
    </layers></AnimatorController>)");
  auto* hero = world.Make("actor")->Add<Animator>();
  hero->SetController(Load<AnimatorController>("hero"));
  // The states checked here are 10 s long, so the normalised time times 10 gives seconds.
  const auto expect = [&](std::string_view state, int32_t layer, float seconds) {
    EXPECT_TRUE(hero->CurrentState(layer).IsName(state));
    EXPECT_NEAR(hero->CurrentState(layer).normalizedTime * 10, seconds, 1e-4f) << state;
  };
  Begin(R"(
    <AnimatorTrack name="legs"><AnimatorClip start="1" duration="6" state="Walk"/></AnimatorTrack>
    <AnimatorTrack name="arms"><AnimatorClip start="2" duration="2" state="Wave" layer="1"/></AnimatorTrack>)");
  player->Bind("legs", &hero->GetNode());
  player->Bind("arms", &hero->GetNode());
  // At 2.5 s Walk has run since 1 s and Wave since 2 s.
  world.Step(5, 0.5);
  expect("Walk", 0, 1.5f);
  expect("Wave", 1, 0.5f);
  player->Pause();
  world.Step(2, 0.5);
  expect("Wave", 1, 0.5f);
  player->Resume();

  // A second cutscene begins before the first has ended, and ends earlier.
  Write("second.timeline", R"(<Timeline>
    <AnimatorTrack name="legs"><AnimatorClip start="0" duration="1" state="Run"/></AnimatorTrack></Timeline>)");
  auto* second = world.Make("second")->Add<TimelinePlayer>();
  second->SetTimeline(Load<Timeline>("second"));
  second->Bind("legs", &hero->GetNode());
  second->Play();
  world.Step(1, 0.5);
  expect("Run", 0, 0.5f);
  expect("Wave", 1, 1);
  // Run's clip is over, and the legs return to where Walk would be without the interruption: 4 - 1
  // = 3 s.
  world.Step(2, 0.5);
  expect("Walk", 0, 3);
  world.Step(2, 0.5);
  expect("Wave", 1, 3);  // it goes on by itself
  // The first timeline's last clip ended at 7 s, yet Walk goes on to 10 - 1 = 9 s.
  world.Step(10, 0.5);
  expect("Walk", 0, 9);
}

TEST_F(TimelineTest, SoundsStandStillWhileThePlayerIsHidden) {
  Node* speaker = World::Make("speaker");
  Begin(R"(
    <AudioTrack name="speaker"><SoundClip start="0" duration="20" loops="true"/></AudioTrack>
    <AudioTrack name="own"><SoundClip start="0" duration="20"/></AudioTrack>)");
  // The track "own" stays unbound, so its sound comes from the player's own node.
  player->Bind("speaker", speaker);
  for (TimelineTrack* track : player->GetTimeline()->Tracks()) {
    static_cast<SoundClip*>(track->Clips().front().Get())->sound = New<AudioClip>(10);
  }
  // A step of no length starts the clips, so that the sources exist before they are fetched.
  world.Step(1, 0);
  const AudioSource* sources[] = {speaker->Get<AudioSource>(), node->Get<AudioSource>()};
  const auto expectTime = [&](float time) {
    for (const AudioSource* source : sources) {
      EXPECT_TRUE(source->IsPlaying());
      EXPECT_FLOAT_EQ(source->Time(), time);
    }
  };
  world.Step(1, 3);
  expectTime(3);
  node->SetActive(false);
  world.Step(1, 4);
  // The speaker's node is still active; it is silent because the player's node is hidden.
  for (const AudioSource* source : sources) EXPECT_FALSE(source->IsPlaying());

  // Whoever pauses and resumes it meanwhile doesn't start them.
  player->Pause();
  player->Resume();
  EXPECT_FALSE(sources[0]->IsPlaying());
  node->SetActive(true);
  world.Step(1, 0);
  expectTime(3);
  // Once stopped, showing the node again must not bring the sounds back.
  player->Stop();
  node->SetActive(false);
  node->SetActive(true);
  for (const AudioSource* source : sources) EXPECT_FALSE(source->IsPlaying());
}

TEST_F(TimelineTest, ClipsThatCannotBePlayedAreNamed) {
  Write("door.controller", R"(<AnimatorController><layers><Layer name="Base">
    <states><State name="Idle"/></states></Layer></layers></AnimatorController>)");
  node->Add<Animator>()->SetController(Load<AnimatorController>("door"));
  // Binding goes by name and may come before the timeline is set.
  player->Bind("gate", node);
  Begin(R"(
    <TimelineTrack name="shots"><Shot start="1" duration="-2" number="1"/></TimelineTrack>
    <AnimatorTrack name="gate"><AnimatorClip start="0.5" duration="1" state="Opne"/></AnimatorTrack>)");
  world.Step(1, 3);
  EXPECT_EQ(world.TakeTrace(), Lines{"stopped"});
  EXPECT_EQ(
      world.log.Texts(),
      (Lines{"intro.timeline:2: the clip has a negative duration, and isn't played",
             "The timeline \"intro\" plays the state \"Opne\" at 0.5 s, which the animator of \"hero\" doesn't have"}));
}

}  // namespace
}  // namespace Engine
