/*
 * Plays clips by name through the Animation component and checks time, motion, events and the end
 * of play. Each clip has a state whose speed scales its progress, and that speed stays set until
 * somebody changes it. The clips are written and loaded through the fixture, whose listening node
 * notes the events.
 */
#include "engine/animation/Animation.h"

#include "engine/animation/AnimationWorld.h"

namespace Engine {
namespace {

using Lines = std::vector<std::string>;

TEST_F(AnimationTest, PlaysClipsByTheirNames) {
  Write("rise.clip", R"(<AnimationClip length="0.5">
    <events><Event time="0.5" method="Hear" text="up"/></events>
    <moves><Move field="localPosition.y"><keys><Key time="0" value="0"/><Key time="0.5" value="2"/></keys></Move></moves>
  </AnimationClip>)");
  Write("spin.clip", R"(<AnimationClip length="1" loops="true"/>)");
  auto* animation = node->Add<Animation>();
  animation->AddClip(Load<AnimationClip>("rise"));
  animation->AddClip(Load<AnimationClip>("spin"));
  EXPECT_EQ(animation->ClipCount(), 2);
  EXPECT_EQ(animation->Clip("rise")->length, 0.5f);
  EXPECT_FALSE(animation->Play("fall"));

  // The first one begins by itself.
  world.Step(1, 0.25);
  // Half of the 0.5 s clip has passed, so y is halfway from 0 to 2.
  EXPECT_TRUE(animation->IsPlaying("rise"));
  EXPECT_EQ(node->LocalPosition(), Vector3(0, 1, 0));
  // Speed 0 holds the pose without ending the clip. It is set on every state, so "spin" needs its
  // speed back before it is stepped below.
  for (const auto& state : animation->States()) state->speed = 0;
  world.Step(1, 1);
  EXPECT_EQ(node->LocalPosition(), Vector3(0, 1, 0));
  animation->State("rise")->speed = 0.5f;
  // At half speed 0.5 s moves the clip by 0.25, just to its end: the event there is called, y
  // stays at 2 and play stops.
  world.Step(1, 0.5);
  EXPECT_EQ(world.TakeTrace(), Lines{"up"});
  EXPECT_FALSE(animation->IsPlaying());
  EXPECT_EQ(node->LocalPosition(), Vector3(0, 2, 0));

  EXPECT_TRUE(animation->Play("spin"));
  animation->State("spin")->speed = 1;
  world.Step(1, 3.5);
  EXPECT_TRUE(animation->IsPlaying("spin"));
  animation->Stop();
  EXPECT_FALSE(animation->IsPlaying());

  // With a negative speed Play starts at the clip's end: 0.25 s later y is 1, and at 0 the clip is
  // over.
  animation->State("rise")->speed = -1;
  animation->Play("rise");
  world.Step(1, 0.25);
  EXPECT_EQ(node->LocalPosition(), Vector3(0, 1, 0));
  world.Step(1, 0.25);
  EXPECT_FALSE(animation->IsPlaying());
  EXPECT_EQ(node->LocalPosition(), Vector3());
}

TEST_F(AnimationTest, BeginsAnewWhenItsNodeIsShownAgain) {
  Write("rise.clip", R"(<AnimationClip length="0.5"/>)");
  auto* animation = node->Add<Animation>();
  animation->AddClip(Load<AnimationClip>("rise"));
  // Covers a clip hidden midway and one that had already finished; both begin at 0 again.
  for (const float seconds : {0.25f, 1.0f}) {
    world.Step(1, seconds);
    node->SetActive(false);
    EXPECT_FALSE(animation->IsPlaying());
    node->SetActive(true);
    EXPECT_TRUE(animation->IsPlaying()) << "after " << seconds;
    EXPECT_EQ(animation->Time(), 0);
  }
  world.Step(1, 0.25);
  animation->SetEnabled(false);
  world.Step(1, 0.25);
  animation->SetEnabled(true);
  EXPECT_EQ(animation->Time(), 0.25f) << "switched off it only stands still";
}

}  // namespace
}  // namespace Engine
