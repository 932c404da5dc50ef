/*
 * Checks the helpers that measure, play, restart and strip effects below a node. A door with an
 * animator hangs hidden under a root, and tests add particles, a timeline or panels to the same
 * tree. Lengths are compared with clip and particle times chosen so that each rule gives a
 * different number. Some helpers look at hidden nodes and others skip them, which is why the door
 * starts inactive.
 */
#include "core/scene/Effects.h"

#include <gtest/gtest.h>

#include "core/scene/SortingOrder.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/content/Resources.h"
#include "engine/device/Screen.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitRoot.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/MeshRenderer.h"
#include "support/GameWorld.h"

using Engine::Animator;
using Engine::Node;
using Engine::ParticleSystem;

namespace {

class EffectsTest : public testing::Test {
 protected:
  EffectsTest() {
    // The clip is called "Open " with a blank at the end, while callers ask for "Open" and must
    // still find it. The speed parameter belongs to the state "Fast" through its name, Fast_speed.
    world.Write("resources/door.controller", R"(
        <AnimatorController>
          <AnimationClip name="Open " length="2"/><AnimationClip name="Close" length="3"/>
          <parameters><Parameter name="Open"/><Parameter name="Fast_speed" kind="Float" value="2"/></parameters>
          <layers><Layer name="Base Layer">
            <states><State name="Close" clip="Close"/><State name="Open" clip="Open "/>
                    <State name="Back" clip="Open " speed="-4"/></states>
          </Layer></layers>
        </AnimatorController>)");
    world.Write("resources/story.timeline",
                R"(<Timeline><ActivationTrack><TimelineClip start="1" duration="2.5"/></ActivationTrack></Timeline>)");
    door->SetActive(false);
    animator->SetController(Engine::Resources::Load<Engine::AnimatorController>("door"));
  }

  ParticleSystem* MakeSparks(float delay, float duration, float life) {
    auto* sparks = world.Make("sparks", root)->Add<ParticleSystem>();
    sparks->loop = false;
    sparks->startDelay = delay;
    sparks->duration = duration;
    sparks->startLifetime = life;
    return sparks;
  }

  // The world comes first because the initialisers below create their nodes in it. They all run
  // before the constructor body, which can therefore use door and animator.
  GameWorld world;
  Node* root = world.Make("root");
  Node* door = world.Make("door", root);
  Animator* animator = door->Add<Animator>();
};

TEST_F(EffectsTest, TheLongestEffectCounts) {
  // The longer clip, Close, gives 3 although the door is hidden.
  EXPECT_FLOAT_EQ(GetAnimtorLength(root), 3);
  ParticleSystem* sparks = MakeSparks(1, 4, 2.5f);
  // Delay and duration count, 1 + 4 = 5; the lifetime is not added on top, which would make 7.5.
  EXPECT_FLOAT_EQ(GetAnimtorLength(root), 5);
  sparks->emissionRate = 0;  // all are born at the beginning
  // Without emission over time the duration no longer matters: 1 + 2.5 = 3.5.
  EXPECT_FLOAT_EQ(GetAnimtorLength(root), 3.5f);
  sparks->emits = false;
  EXPECT_FLOAT_EQ(GetAnimtorLength(root), 3);
  sparks->emits = sparks->loop = true;
  // A looping system has no end and is left out, so the clip's 3 counts again.
  EXPECT_FLOAT_EQ(GetAnimtorLength(root), 3);
  EXPECT_EQ(GetAnimtorLength(nullptr), 0);
}

TEST_F(EffectsTest, AClipIsShorterInAFastState) {
  EXPECT_FLOAT_EQ(GetAnimationClipLength(animator, "Open", ""), 2);
  // The clip's 2 seconds are divided by the speed 2 of Fast_speed. For "Back" the state's own
  // speed -4 counts without its sign, 2 / 4 = 0.5.
  EXPECT_FLOAT_EQ(GetAnimationClipLength(animator, "Open", "Fast"), 1);
  EXPECT_FLOAT_EQ(GetAnimationClipLength(animator, "Open", "Back"), 0.5f);
  EXPECT_FLOAT_EQ(GetAnimationClipLength(animator, "None", "Fast"), 0);
  animator->SetFloat("Fast_speed", 0);
  // A speed of 0 cannot divide the length, so the plain 2 seconds are returned.
  EXPECT_FLOAT_EQ(GetAnimationClipLength(animator, "Open", "Fast"), 2);
}

TEST_F(EffectsTest, AnimatorsPlayAndBeginAnew) {
  door->SetActive(true);
  // Playing has to switch a disabled animator on again, which the check after it shows.
  SetAnimatorStatus(door, false);
  EXPECT_TRUE(PlayAnimatorClip(door, "Open"));
  EXPECT_TRUE(animator->IsEnabled());
  // One second is half of the clip, so the 0 after the restart shows that the state really began
  // anew.
  animator->Advance(1);
  EXPECT_TRUE(animator->CurrentState().IsName("Open"));
  ReStartAnimtor(root);
  EXPECT_TRUE(animator->CurrentState().IsName("Open"));
  EXPECT_EQ(animator->CurrentState().normalizedTime, 0);
  PlayAnimatorClip(door, "Close", 0.5f);
  EXPECT_TRUE(animator->CurrentState().IsName("Close"));
  EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, 0.5f);
  // The root has no animator of its own, and the one on its child is not used.
  EXPECT_FALSE(PlayAnimatorClip(root, "Open"));
}

TEST_F(EffectsTest, WeakDevicesShowNoEffects) {
  // A Ref turns null when its component is destroyed, which a plain pointer could not show.
  // Animators are only switched off, but particle systems are removed.
  const Engine::Ref<ParticleSystem> sparks = MakeSparks(0, 1, 1);
  SetLowProfile(root);
  EXPECT_FALSE(animator->IsEnabled());
  EXPECT_EQ(sparks.Get(), nullptr);
}

TEST_F(EffectsTest, ATimelineTellsItsLength) {
  door->Add<Engine::TimelinePlayer>()->SetTimeline(Engine::Resources::Load<Engine::Timeline>("story"));
  // Unlike GetAnimtorLength, this skips hidden nodes. Once shown, the timeline ends where its clip
  // does, 1 + 2.5 = 3.5.
  EXPECT_EQ(GetTimelineDuration(root), 0);
  door->SetActive(true);
  EXPECT_EQ(GetTimelineDuration(root), 3.5);
  EXPECT_EQ(GetTimelineDuration(nullptr), 0);
}

TEST_F(EffectsTest, ParticlesFitIntoOlderWindows) {
  Engine::Screen::current.width = 375;
  Engine::Screen::current.height = 1334;  // half as wide as the design, so units are half as large
  ParticleSystem* sparks = MakeSparks(0, 1, 1);
  // Stopped here so that IsPlaying at the end proves that AdaptParticles starts the system again.
  sparks->Stop();
  auto* renderer = sparks->GetNode().Add<Engine::MeshRenderer>();
  renderer->SetSharedMaterial(Engine::New<Engine::Material>());
  // Nothing changes while there is no UI_root with a KitRoot. With it, the start size 1 is scaled
  // by 0.5.
  AdaptParticles(root);
  EXPECT_EQ(sparks->startSize.constant, 1);

  Node* windows = world.Make("UI_root");
  windows->Add<Engine::KitRoot>();
  AdaptParticles(root);
  EXPECT_EQ(sparks->startSize.constant, 0.5f);
  EXPECT_EQ(renderer->SharedMaterial()->RenderQueue(), 4000);
  EXPECT_TRUE(sparks->IsPlaying());
}

TEST_F(EffectsTest, OlderPanelsLieInOrderWithTheRest) {
  auto* panel = door->Add<Engine::KitPanel>();
  RealAdjustSortingOrder(root, 7);
  EXPECT_EQ(panel->SortingOrder(), 7);
}

}  // namespace
