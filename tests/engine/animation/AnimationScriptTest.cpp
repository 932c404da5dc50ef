/*
 * Runs animators, timelines and clip animations from scripts and compares the text the scripts
 * return. Content is written into the world's folder and Resources is pointed there before a
 * script loads it. Script globals such as the player live on between runs, so later scripts build
 * on earlier ones while the world steps in between.
 */
#include "engine/content/Resources.h"
#include "engine/device/Files.h"
#include "engine/script/ScriptFixture.h"
#include "support/World.h"

namespace {

class AnimationScriptTest : public ScriptTest {
 protected:
  World world;
};

TEST_F(AnimationScriptTest, DrivesAnimatorsAndTimelines) {
  Engine::Files::Write(world.folder / "hero.controller", R"(<AnimatorController>
    <AnimationClip name="Show" length="2"/>
    <parameters><Parameter name="go"/><Parameter name="gun" kind="Int"/></parameters>
    <layers><Layer name="Base"><states><State name="Idle"/><State name="Show" clip="Show"/></states></Layer></layers>
  </AnimatorController>)");
  Engine::Files::Write(world.folder / "intro.timeline", R"(<Timeline duration="3"/>)");
  Engine::Resources::SetFolder(world.folder.Path());
  World::Make("hero");
  // Play acts at once, so the state can be read without a frame. Lists count from 0, which makes
  // the parameter at 1 "gun". Floats keep their ".0" when joined to text, integers don't.
  EXPECT_EQ(Run(R"(
    hero = Engine.Scene.Find("hero")
    animator = hero:AddComponent("Animator")
    animator.controller = Engine.Resources.Load("hero")
    animator:Play("Show", 0, 0.5)
    animator:SetInt("gun", 2)
    local state = animator:CurrentState()
    return state.normalizedTime .. " " .. state.length .. " " .. tostring(state:IsName("Base.Show")) .. " " ..
      animator:GetInt("gun") .. " " .. animator.controller:Clips()[0].name .. " " .. animator:Parameters()[1].name
  )"),
            "0.5 2.0 true 2 Show gun");
  // Play also takes a hash. A boolean returned directly reads "True", while tostring in the script
  // gives "true".
  EXPECT_EQ(Run(R"(
    animator:Play(Engine.Animator.Hash("Idle"))
    animator.updateMode = 2
    return animator:CurrentState():IsName("Idle")
  )"),
            "True");
  // Nothing calls Play here: the player starts by itself, and the handler leaves the duration in a
  // global when it stops.
  Run(R"(
    player = hero:AddComponent("TimelinePlayer")
    player.timeline = Engine.Resources.Load("intro")
    player.stopped:Add(function() ended = player.duration end)
  )");
  // Four seconds carry the timeline past its end at three.
  world.Step(4, 1);
  EXPECT_EQ(Run("return ended"), "3");
  // Taking the timeline away while it plays also calls the handler, and the duration can still be
  // read at that moment.
  EXPECT_EQ(Run(R"(
    ended = nil
    player:Play()
    player.timeline = nil
    return tostring(ended) .. " " .. tostring(player:IsPlaying())
  )"),
            "3.0 false");
}

TEST_F(AnimationScriptTest, AClipKeepsItsStateWhenOthersAreRemoved) {
  for (const char* name : {"rise.clip", "spin.clip"}) {
    Engine::Files::Write(world.folder / name, R"(<AnimationClip length="1"/>)");
  }
  Engine::Resources::SetFolder(world.folder.Path());
  World::Make("hero");
  // Assigning a list that lacks "rise" removes that clip, but the state of "spin" isn't made anew:
  // its speed is still 3.
  EXPECT_EQ(Run(R"(
    local animation = Engine.Scene.Find("hero"):AddComponent("Animation")
    animation:AddClip(Engine.Resources.Load("rise"))
    animation:AddClip(Engine.Resources.Load("spin"))
    animation:State("spin").speed = 3
    animation.clips = {animation:Clip("spin")}
    local states = animation:States()
    return states.Count .. " " .. states[0].name .. " " .. states[0].speed
  )"),
            "1 spin 3.0");
}

}  // namespace
