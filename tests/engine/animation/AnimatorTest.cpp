/*
 * Checks the state machine of Animator: transitions, conditions, triggers, layers, clip events and
 * the fields that clips move. A test writes a controller as markup, plays it on the hero node,
 * steps the world and reads the current state as short text such as "Idle 40 fading". Times in
 * that text are hundredths of the state's length, so the same step adds more to a short state than
 * to a long one. Called methods show up in the world's trace, which is emptied when taken, so the
 * order of these checks matters.
 */
#include "engine/animation/Animator.h"

#include "engine/animation/Animation.h"
#include "engine/animation/AnimationWorld.h"
#include "engine/animation/AnimatorRecord.h"
#include "engine/content/Instantiate.h"
#include "engine/device/Clock.h"
#include "engine/motion/Tweens.h"

namespace Engine {
namespace {

using Lines = std::vector<std::string>;

class AnimatorTest : public AnimationTest {
 protected:
  // Writes the content as the controller "hero" and plays it on a new animator. Tests that call
  // this in a loop destroy the animator and unload the controller at the end of each round,
  // because name and node are the same every time.
  Animator* Play(const std::string& content) {
    Write("hero.controller", "<AnimatorController>" + content + "</AnimatorController>");
    controller = Load<AnimatorController>("hero");
    auto* animator = node->Add<Animator>();
    animator->SetController(controller);
    return animator;
  }
  // The state's name is one of these; its time in hundredths.
  static std::string Show(const Animator& animator, int32_t layer = 0) {
    // Adding a half before cutting rounds to the nearest hundredth, so a float just below 0.4
    // still reads 40. Whole passes stay in the number: 2.4 passes read 240. A state with another
    // name or a missing layer gives "none".
    const AnimatorState state = animator.CurrentState(layer);
    for (const char* name : {"Idle", "Show", "Walk", "Hit", "Die"}) {
      if (!state.IsName(name)) continue;
      return std::string(name) + " " + std::to_string(static_cast<int>(state.normalizedTime * 100 + 0.5f)) +
             (animator.IsInTransition(layer) ? " fading" : "");
    }
    return "none";
  }

  AnimatorController* controller = nullptr;
};

// Idle lasts one second, so 0.1 s adds 10 to its time; Show lasts half as long, so 0.1 s adds 20.
// Show doesn't loop, and its event lies exactly at its end.
constexpr const char* kIdleAndShow = R"(
  <AnimationClip name="Idle" length="1" loops="true"/>
  <AnimationClip name="Show" length="0.5"><events><Event time="0.5" method="Hear" text="shown"/></events></AnimationClip>
  <parameters>
    <Parameter name="go"/><Parameter name="Show_speed" kind="Float" value="1"/><Parameter name="gun" kind="Int"/>
    <Parameter name="dead" kind="Bool"/>
  </parameters>
  <layers>
    <Layer name="Base Layer">
      <states><State name="Idle" clip="Idle"/><State name="Show" clip="Show"/></states>
      <transitions><Transition from="Idle" to="Show" when="go" duration="0.2"/></transitions>
    </Layer>
  </layers>)";

TEST_F(AnimatorTest, ATriggerLeadsThroughATransitionToTheNextState) {
  Animator* animator = Play(kIdleAndShow);
  world.Step(1, 0.3);
  EXPECT_EQ(Show(*animator), "Idle 30");

  // A waiting trigger reads as true until a transition uses it up.
  animator->SetTrigger("go");
  EXPECT_TRUE(animator->GetBool("go"));
  world.Step(1, 0.1);
  // Halfway through the fade of 0.2 s the state left behind still counts as the current one.
  EXPECT_EQ(Show(*animator), "Idle 40 fading");
  EXPECT_FALSE(animator->GetBool("go"));
  world.Step(1, 0.1);
  // The next state has been running since the fade began: 0.2 s of its 0.5 s are 40.
  EXPECT_EQ(Show(*animator), "Show 40");
  EXPECT_TRUE(animator->CurrentState().IsName("Base Layer.Show"));
  EXPECT_EQ(world.TakeTrace(), Lines{});
  world.Step(1, 0.3);
  // Another 0.3 s reaches exactly 0.5 s, which is enough to call the event at the end.
  EXPECT_EQ(Show(*animator), "Show 100");
  EXPECT_EQ(world.TakeTrace(), Lines{"shown"});
  world.Step(1, 0.05);
  // The time of a state that doesn't loop goes on counting past its end, but the event isn't
  // called a second time.
  EXPECT_EQ(Show(*animator), "Show 110");
  EXPECT_EQ(world.TakeTrace(), Lines{});

  animator->Play("Idle");
  EXPECT_EQ(Show(*animator), "Idle 0");
}

TEST_F(AnimatorTest, WhatIsAskedForAfterItsStageIsSeenInThatFrame) {
  Animator* animator = nullptr;
  // The late callback runs after the animators had their turn in this frame. The new animator must
  // still take up its trigger before the frame ends, with no time passed yet.
  Tweens::Wait(0)->SetLate()->OnComplete([&] {
    animator = Play(kIdleAndShow);
    animator->SetTrigger("go");
  });
  world.Step(1, 0.1);
  EXPECT_EQ(Show(*animator), "Idle 0 fading");
}

// The same game in frames of any length ends the same: in the middle of the third Show after 2.5 seconds.
TEST_F(AnimatorTest, LongFramesLeadToWhereShortOnesDo) {
  // One round takes 0.9 s: Idle runs 0.5 s, then Show runs 0.4 s with the fade inside it. Show
  // therefore starts at 0.5, 1.4 and 2.3 s, and 2.5 s lies 0.2 s into the third. A single frame of
  // 2.5 s has to pass through all these changes and call their events in order.
  for (const int frames : {1, 7, 50, 2500}) {
    Animator* animator = Play(R"(
      <AnimationClip name="Idle" length="0.5" loops="true"/>
      <AnimationClip name="Show" length="0.4">
        <events><Event time="0" method="Hear" text="in"/><Event time="0.4" method="Hear" text="out"/></events>
      </AnimationClip>
      <layers><Layer name="Base Layer">
        <states><State name="Idle" clip="Idle"/><State name="Show" clip="Show"/></states>
        <transitions>
          <Transition from="Idle" to="Show" exitTime="1" duration="0.1"/><Transition from="Show" to="Idle"/>
        </transitions>
      </Layer></layers>)");
    world.Step(frames, 2.5 / frames);
    EXPECT_EQ(Show(*animator), "Show 50") << frames;
    EXPECT_EQ(world.TakeTrace(), (Lines{"in", "out", "in", "out", "in"})) << frames;
    DestroyNow(animator);
    Resources::Unload(controller);
  }
}

TEST_F(AnimatorTest, PlayGoesOnOrRestarts) {
  Animator* animator = Play(kIdleAndShow);
  world.Step(1, 0.25);
  // Without a time, Play lets a state that is already running go on; with time 0 it starts over.
  animator->Play("Idle");
  EXPECT_EQ(Show(*animator), "Idle 25");
  animator->Play("Idle", 0, 0);
  EXPECT_EQ(Show(*animator), "Idle 0");
  animator->Play("Base Layer.Show", 0, 0.5f);
  EXPECT_EQ(Show(*animator), "Show 50");
  // An unknown state and a layer that doesn't exist leave everything as it was.
  animator->Play("Nowhere");
  animator->Play("Idle", 3);
  EXPECT_EQ(Show(*animator), "Show 50");
  animator->Play(Animator::Hash("Idle"));
  EXPECT_EQ(Show(*animator), "Idle 0");

  // A transition ends where somebody plays a state, unless it leads there.
  animator->SetTrigger("go");
  world.Step(1, 0.1);
  // The fade already leads to Show, so it goes on. Asking for Idle ends the fade, and Idle keeps
  // the time it had.
  animator->Play("Show");
  EXPECT_EQ(Show(*animator), "Idle 10 fading");
  animator->Play("Idle");
  EXPECT_EQ(Show(*animator), "Idle 10");
}

TEST_F(AnimatorTest, SpeedsMultiplyAndClocksDiffer) {
  Animator* animator = Play(kIdleAndShow);
  // The parameter named after the state scales it without being mentioned there. Here 2 times 0.5
  // gives normal speed, so 0.1 s of Show is 20.
  animator->SetFloat("Show_speed", 0.5f);
  animator->speed = 2;
  animator->Play("Show");
  world.Step(1, 0.1);
  EXPECT_EQ(Show(*animator), "Show 20");
  animator->SetFloat("Show_speed", 0);
  world.Step(1, 0.1);
  EXPECT_EQ(Show(*animator), "Show 20");

  animator->speed = 0;
  // At speed 0 an explicit time is still set; the state just doesn't move on from it.
  animator->Play("Idle", 0, 0);
  world.Step(1, 0.1);
  EXPECT_EQ(Show(*animator), "Idle 0");
  animator->speed = 1;
  animator->SetEnabled(false);
  world.Step(1, 0.1);
  EXPECT_EQ(Show(*animator), "Idle 0");
  // While disabled the animator ignores the world's frames, but Advance moves it by hand.
  animator->Advance(0.1f);
  EXPECT_EQ(Show(*animator), "Idle 10");
  animator->SetEnabled(true);

  // The third argument is the time that passes for unscaled clocks. With no game time the animator
  // stands still, until Unscaled mode lets the same step add 30.
  world.Step(1, 0.0, 0.3);
  EXPECT_EQ(Show(*animator), "Idle 10");
  animator->updateMode = AnimatorUpdateMode::Unscaled;
  world.Step(1, 0.0, 0.3);
  EXPECT_EQ(Show(*animator), "Idle 40");
  animator->updateMode = AnimatorUpdateMode::Physics;
  // Physics mode follows the fixed clock, which needn't move by exactly 0.2 s in this frame, so
  // the expected time comes from what that clock really did.
  const float before = Clock::FixedTime();
  world.Step(1, 0.2);
  EXPECT_NEAR(animator->CurrentState().normalizedTime, 0.4f + Clock::FixedTime() - before, 1e-4f);
}

TEST_F(AnimatorTest, PlaysBackwardsAtANegativeSpeed) {
  Animator* animator = Play(kIdleAndShow);
  animator->speed = -1;
  // Going back 0.25 s from the start of a loop leads to 75 in the pass before.
  world.Step(1, 0.25);
  EXPECT_EQ(Show(*animator), "Idle 75") << "a loop goes on from its end";
  animator->Play("Show", 0, 1);
  world.Step(1, 0.25);
  EXPECT_EQ(Show(*animator), "Show 50");
  // A clip that doesn't loop stops at 0 and gets no negative time.
  world.Step(1, 1);
  EXPECT_EQ(Show(*animator), "Show 0");
}

TEST_F(AnimatorTest, ConditionsChooseAmongTransitions) {
  struct Case {
    const char* when;
    bool begins;
  };
  // Each condition is judged with gun at 2, speed at 0.7 and dead false. Commas join parts that
  // must all hold, and spaces around them don't matter. An unknown parameter or a comparison with
  // something other than a number makes the condition false.
  for (const Case& test : {Case{"dead", false},
                           {"!dead", true},
                           {"gun = 2", true},
                           {"gun != 2", false},
                           {"speed > 0.5", true},
                           {"speed < 0.7", false},
                           {"speed = 0.7, gun = 2 , !dead", true},
                           {"gun = 2, dead", false},
                           {"nothing", false},
                           {"gun > much", false}}) {
    Animator* animator = Play(std::string(R"(
      <parameters>
        <Parameter name="dead" kind="Bool"/><Parameter name="gun" kind="Int"/><Parameter name="speed" kind="Float"/>
      </parameters>
      <layers><Layer name="Base">
        <states><State name="Idle"/><State name="Hit"/></states><transitions><Transition to="Hit" when=")") +
                              test.when + R"("/></transitions></Layer></layers>)");
    animator->SetInt("gun", 2);
    animator->SetFloat("speed", 0.7f);
    // Setting a parameter the controller lacks doesn't log an error; the list checked at the end
    // has no entry for it.
    animator->SetFloat("unknown", 1);
    world.Step(2, 0.1);
    // Compares just the start of the name, since the time isn't of interest here.
    EXPECT_EQ(Show(*animator).substr(0, 3), test.begins ? "Hit" : "Idl") << test.when;
    DestroyNow(animator);
    Resources::Unload(controller);
  }
  // Each faulty condition is reported once, although two frames were stepped.
  EXPECT_EQ(world.log.Texts(LogType::Error),
            (Lines{R"(Animator controller "hero": there is no parameter "nothing")",
                   R"(Animator controller "hero": "gun > much" does not compare with a number)"}));
}

TEST_F(AnimatorTest, ATriggerRestartsTheStateThatPlays) {
  // A transition without "from" starts in any state, the one it leads to included.
  Animator* animator = Play(R"(
    <parameters><Parameter name="hit"/><Parameter name="dead" kind="Bool"/></parameters>
    <layers><Layer name="Base">
      <states><State name="Idle"/><State name="Hit"/><State name="Die"/></states>
      <transitions><Transition to="Hit" when="hit"/><Transition to="Die" when="dead"/></transitions>
    </Layer></layers>)");
  animator->SetTrigger("hit");
  world.Step(1, 0.5);
  // Hit has run for 0.5 s; the second trigger starts it again, so 0.25 s later it reads 25 and not
  // 75.
  animator->SetTrigger("hit");
  world.Step(1, 0.25);
  EXPECT_EQ(Show(*animator), "Hit 25");
  // A bool stays true, yet it doesn't restart Die in every frame: two frames of 0.25 s add up to
  // 50.
  animator->SetBool("dead", true);
  world.Step(2, 0.25);
  EXPECT_EQ(Show(*animator), "Die 50");
}

TEST_F(AnimatorTest, LoopingClipsCallTheirEventsInEveryPass) {
  Animator* animator = Play(R"(
    <AnimationClip name="Walk" length="0.5" loops="true"><events>
      <Event time="0.5" method="Wink"/><Event time="0.25" method="Count" integer="3"/>
      <Event time="0.3" method="Weigh" number="0.5"/><Event time="0.1" method="Nobody"/>
    </events></AnimationClip>
    <layers><Layer name="Base"><states><State name="Walk" clip="Walk"/></states></Layer></layers>)");
  // Passes only the event at 0.1 s, whose method nobody has; that gives a warning and the clip
  // plays on.
  world.Step(1, 0.2);
  EXPECT_EQ(world.log.Texts(LogType::Warning), Lines{R"("hero" has nothing that answers to "Nobody")"});
  // From 0.2 to 1.2 s the loop passes 0.25, 0.3, 0.5, 0.75, 0.8 and 1.0. The calls come in order
  // of time, not in the order they were written.
  world.Step(1, 1);
  EXPECT_EQ(world.TakeTrace(), (Lines{"count 3", "weigh 50", "wink", "count 3", "weigh 50", "wink"}));
  EXPECT_EQ(Show(*animator), "Walk 240");

  // Replaced events count for those who play the clip already.
  controller->Clips().front()->events = {{{.method = "Hear", .text = "new"}, 0.5f}};
  // The step goes from 1.2 to 1.5 s, the end of the third pass, where the new event lies.
  world.Step(1, 0.3);
  EXPECT_EQ(world.TakeTrace(), Lines{"new"});
  // The first event destroys the node that holds both the animator and the listener. The second
  // lies at the same time and must no longer be called.
  controller->Clips().front()->events = {{{.method = "Vanish", .text = ""}, 0.5f},
                                         {{.method = "Hear", .text = "late"}, 0.5f}};
  world.Step(1, 0.5);
  EXPECT_EQ(world.TakeTrace(), Lines{});
}

TEST_F(AnimatorTest, LayersPlayApart) {
  Animator* animator = Play(R"(
    <layers>
      <Layer name="Base"><states><State name="Idle" length="2"/><State name="Die"/></states></Layer>
      <Layer name="Upper" weight="0" start="Walk"><states><State name="Hit"/><State name="Walk"/></states></Layer>
    </layers>)");
  EXPECT_EQ(animator->LayerCount(), 2);
  EXPECT_TRUE(animator->HasState(1, Animator::Hash("Hit")));
  EXPECT_FALSE(animator->HasState(0, Animator::Hash("Hit")));
  // Asking for a layer that doesn't exist gives false.
  EXPECT_FALSE(animator->HasState(2, Animator::Hash("Hit")));
  world.Step(1, 0.5);
  // A state without a clip takes its length from the markup, so 0.5 of 2 s is 25; Walk has none
  // given and lasts one second.
  EXPECT_EQ(Show(*animator), "Idle 25");
  EXPECT_EQ(Show(*animator, 1), "Walk 50");
  // Without a layer, Play finds the one that has the state; here that is the upper layer, although
  // its weight is 0.
  animator->Play("Hit");
  EXPECT_EQ(Show(*animator, 1), "Hit 0");
  EXPECT_EQ(animator->LayerWeight(1), 0);
  animator->SetLayerWeight(1, 1);
  EXPECT_EQ(animator->LayerWeight(1), 1);
  // Neither current state has a clip, so the list is empty.
  EXPECT_TRUE(animator->CurrentClips().empty());
  EXPECT_EQ(Show(*animator, 7), "none");
}

// The lower layer runs from 0 to 10 in a second, the upper one holds 20.
TEST_F(AnimatorTest, ALayerBlendsWithWhatThoseBelowGiveInTheSameFrame) {
  Node* hand = World::Make("hand", node);
  Animator* animator = Play(R"(
    <AnimationClip name="Walk" length="1"><moves>
      <Move node="hand" field="localPosition.x"><keys><Key time="0" value="0"/><Key time="1" value="10"/></keys></Move>
    </moves></AnimationClip>
    <AnimationClip name="Hit" length="0.1"><moves>
      <Move node="hand" field="localPosition.x"><keys><Key time="0" value="20"/></keys></Move>
    </moves></AnimationClip>
    <layers>
      <Layer name="Base"><states><State name="Walk" clip="Walk"/></states></Layer>
      <Layer name="Upper" weight="0.5"><states><State name="Hit" clip="Hit"/></states></Layer>
    </layers>)");
  // Brings Walk to 2.5; the first round of the loop then reaches 5, halfway to 20 from there is
  // 12.5.
  world.Step(1, 0.25);
  for (const float x : {12.5f, 15.0f, 15.0f}) {  // halfway between 5, 10, 10 and 20
    world.Step(1, x < 15 ? 0.25f : 0.5f);
    // The last two rounds must both give 15. Blending with the result of the frame before would
    // give 17.5 in the last one.
    EXPECT_NEAR(hand->LocalPosition().x, x, 1e-4);
  }
  // Without the upper layer the value drops back to the lower layer's own 10, so the blend never
  // leaked into it.
  animator->SetLayerWeight(1, 0);
  world.Step(1, 0.1);
  EXPECT_NEAR(hand->LocalPosition().x, 10, 1e-4);
}

TEST_F(AnimatorTest, AnglesBlendTheShortWayAndClipsTurnAsWritten) {
  Node* head = World::Make("head", node);
  head->SetLocalEuler({0, 0, -20});
  Animator* animator = Play(R"(
    <AnimationClip name="Lean" length="1"><moves>
      <Move node="head" field="localEuler.z"><keys><Key time="0" value="-20"/></keys></Move>
      <Move node="head" field="localEuler.y"><keys><Key time="0" value="0"/><Key time="1" value="240"/></keys></Move>
    </moves></AnimationClip>
    <parameters><Parameter name="go"/></parameters>
    <layers><Layer name="Base">
      <states><State name="Idle"/><State name="Lean" clip="Lean"/></states>
      <transitions><Transition to="Lean" when="go" duration="0.25"/></transitions>
    </Layer></layers>)");
  world.Step(1, 0.1);
  animator->SetTrigger("go");
  world.Step(1, 0.125);
  // An angle of -20 reads back as 340. Halfway through the fade it must still be there, as a plain
  // mean of 340 and -20 would give 160.
  EXPECT_NEAR(head->LocalEuler().z, 340, 1e-3);
  world.Step(1, 0.375);
  // Half of the clip gives 120. Between keys the turn follows the numbers as written, and the
  // short way to 240 would lead through 300 instead.
  EXPECT_NEAR(head->LocalEuler().y, 120, 1e-3);
}

// Each frame changes one angle and reads back the others.
TEST_F(AnimatorTest, ALidOpensBeyondARightAngle) {
  // Both Animator and Animation play these moves, so the loop below can compare them frame by
  // frame.
  constexpr const char* kMoves = R"(<moves>
    <Move node="lid" field="localEuler.x"><keys><Key time="0" value="0"/><Key time="1" value="300"/></keys></Move>
  </moves>)";
  Node *lid = World::Make("lid", node), *other = World::Make("other");
  Play("<AnimationClip name='Open' length='1'>" + std::string(kMoves) +
       "</AnimationClip><layers><Layer name='Base'><states><State name='Open' clip='Open'/></states></Layer></layers>");
  Write("open.clip", "<AnimationClip length='1'>" + std::string(kMoves) + "</AnimationClip>");
  Node* otherLid = World::Make("lid", other);
  other->Add<Animation>()->AddClip(Load<AnimationClip>("open"));
  // Each step of 0.05 s adds 15 degrees, and the loop runs until the lid is at 300. The assertion
  // inside also keeps it finite: if the angle stopped growing, the test would end there.
  for (float before = 0; before < 299; before = lid->LocalEuler().x) {
    world.Step(1, 0.05);
    ASSERT_GT(lid->LocalEuler().x, before);
    EXPECT_EQ(otherLid->LocalEuler(), lid->LocalEuler());
    // The right axis stays put only if y and z remain 0. Past 90 degrees the same rotation can
    // also be read as other angles, and mixing those with the written x would tip the lid.
    for (const Node* each : {lid, otherLid}) EXPECT_NEAR(each->Right().x, 1, 1e-5f) << "it turns around x alone";
  }
}

TEST_F(AnimatorTest, ClipsMoveFieldsBelow) {
  Node* door = World::Make("door", node);
  door->SetLocalPosition({1, 2, 3});
  Animator* animator = Play(R"(
    <AnimationClip name="Show" length="1"><moves>
      <Move node="door" field="localPosition.y"><keys><Key time="0" value="4"/><Key time="1" value="8"/></keys></Move>
      <Move node="door" field="localScale"><keys><Key time="0" value="3"/></keys></Move>
      <Move node="door" component="Listener" field="enabled"><keys><Key time="0" value="0"/></keys></Move>
      <Move node="missing" field="localScale"><keys><Key time="0" value="3"/></keys></Move>
    </moves></AnimationClip>
    <parameters><Parameter name="go"/></parameters>
    <layers><Layer name="Base">
      <states><State name="Idle"/><State name="Show" clip="Show"/></states>
      <transitions><Transition to="Show" when="go" duration="0.5"/></transitions>
    </Layer></layers>)");
  // The listener is added after the controller was set, and the clip still finds it by its type
  // name.
  auto* listener = door->Add<Listener>();
  world.Step(1, 0.1);
  // Idle has no clip, so nothing moves the door yet.
  EXPECT_EQ(door->LocalPosition(), Vector3(1, 2, 3));
  animator->SetTrigger("go");
  world.Step(1, 0.25);
  EXPECT_EQ(door->LocalScale(), Vector3(2, 2, 2));  // half faded in
  world.Step(1, 0.25);
  // Half of the clip puts y between 4 and 8; x and z aren't named in the clip and stay as they
  // were. The move for the missing node is passed over.
  EXPECT_EQ(door->LocalPosition(), Vector3(1, 6, 3));
  EXPECT_EQ(door->LocalScale(), Vector3(3, 3, 3));
  EXPECT_FALSE(listener->IsEnabled());
  // At its end the clip lets go.
  world.Step(1, 2);
  EXPECT_EQ(door->LocalPosition(), Vector3(1, 8, 3));
  // The clip is past its end, so a position set by somebody else stays.
  door->SetLocalPosition({});
  world.Step(1, 0.1);
  EXPECT_EQ(door->LocalPosition(), Vector3());
  // Even at speed 0 the pose of the given time is applied: y becomes 6 while x and z keep the
  // zeros set above.
  animator->speed = 0;
  animator->Play("Show", 0, 0.5f);
  world.Step(1, 0.1);
  EXPECT_EQ(door->LocalPosition(), Vector3(0, 6, 0));
}

TEST_F(AnimatorTest, AHiddenNodeBeginsAnew) {
  Animator* animator = Play(kIdleAndShow);
  animator->SetBool("dead", true);
  animator->Play("Show");
  // Hiding and showing the node resets both the state and the parameters, and Rebind returns to
  // the first state as well.
  node->SetActive(false);
  node->SetActive(true);
  EXPECT_EQ(Show(*animator), "Idle 0");
  EXPECT_FALSE(animator->GetBool("dead"));
  animator->Play("Show");
  animator->Rebind();
  EXPECT_EQ(Show(*animator), "Idle 0");
}

TEST_F(AnimatorTest, CopiesKeepTheControllerAndCopiedControllersTheirClips) {
  Animator* animator = Play(kIdleAndShow);
  // The copy shares the controller but starts in the first state with its own time.
  auto* copy = Instantiate(*node)->Get<Animator>();
  EXPECT_EQ(copy->Controller(), controller);
  EXPECT_EQ(Show(*copy), "Idle 0");

  // A copied controller gets clips of its own, so clearing their events leaves the original's
  // untouched. Both animators play Show, yet "shown" is heard once.
  AnimatorController* other = Instantiate(*controller);
  ASSERT_EQ(other->Clips().size(), 2u);
  EXPECT_EQ(other->Clips()[1]->Name(), "Show");
  other->Clips()[1]->events.clear();
  copy->SetController(other);
  copy->Play("Show");
  animator->Play("Show");
  world.Step(1, 1);
  EXPECT_EQ(world.TakeTrace(), Lines{"shown"});
  // Only the animator that used this controller loses its state. The copy plays the other one and
  // goes on: 2 s of a 0.5 s state are 400.
  Resources::Unload(controller);
  world.Step(1, 1);
  EXPECT_EQ(Show(*animator), "none");
  EXPECT_EQ(Show(*copy), "Show 400");
}

TEST_F(AnimatorTest, ARecordShowsWhatWasAskedFor) {
  Animator* animator = Play(kIdleAndShow);
  animator->Play("Show");
  // Calls made before Begin aren't part of the record, so the first "Show" is missing below.
  AnimatorRecord::Begin();
  animator->Play("Walk");
  animator->Play(Animator::Hash("Base Layer.Idle"), 0, 0);
  animator->SetTrigger("go");
  animator->ResetTrigger("3");
  using Kind = AnimatorRecord::Kind;
  // The record holds what was asked for, not what came of it: there is no state "Walk" and no
  // parameter "3". A hash is written as the state's name without its layer.
  EXPECT_EQ(AnimatorRecord::Of(Kind::Play, animator), (Lines{"Walk", "Idle"}));
  EXPECT_EQ(AnimatorRecord::Of(Kind::SetTrigger), Lines{"go"});
  EXPECT_EQ(AnimatorRecord::Of(Kind::ResetTrigger), Lines{"3"});
}

}  // namespace
}  // namespace Engine
