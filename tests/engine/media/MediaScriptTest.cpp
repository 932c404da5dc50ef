/*
 * Takes a template with particles, a skeleton, a video and a sound through loading, and then
 * steers all of them from Lua. The files come first, then ReadResources, then scripts that
 * alternate with steps of the world. What later scripts need, such as fire and ends, is global,
 * because locals end with their Run.
 */
#include "engine/device/Files.h"
#include "engine/media/MediaWorld.h"

namespace Engine {
namespace {

TEST_F(MediaTest, TemplatesAndScriptsReachAllOfIt) {
  Files::Write(world.folder / "fire.template", R"(<Node name="fire">
  <ParticleSystem duration="3" playOnAwake="false">
    <startSize mode="TwoConstants" constant="2" constantMin="1"/>
    <velocity isOn="true"><x constant="4"/></velocity>
  </ParticleSystem>
  <SkeletonAnimation skeleton="flame" firstAnimation="burn" loop="true"/>
  <VideoPlayer clip="sparks"/>
  <AudioSource loop="true" volume="0.5" rolloff="Linear"/>
</Node>)");
  Files::Write(world.folder / "sparks.video", "<VideoClip frameCount=\"30\"/>");
  Files::Write(world.folder / "flame.skeleton",
               "<SkeletonData><animations><item name=\"burn\" length=\"1\"/></animations></SkeletonData>");
  ReadResources();
  // The expected text mixes values from the template (1.0 and 0.5), values set by the script
  // (angle 30, velocity 4 * 2) and the simulated second. The source was given no clip and does not
  // play.
  EXPECT_EQ(Run(R"(
    fire = Engine.Resources.Instantiate(Engine.Resources.Load("fire"))
    local particles = fire:GetComponent("ParticleSystem")
    particles.shape.angle = 30
    particles.velocity.x:Scale(2)
    particles:Simulate(1)
    ends = 0
    fire:GetComponent("SkeletonAnimation").completed:Add(function(track) ends = ends + 1 end)
    fire:GetComponent("VideoPlayer").endReached:Add(function(player) ends = ends + player.frameCount end)
    local source = fire:GetComponent("AudioSource")
    return table.concat({particles.time, particles.startSize.constantMin, particles.shape.angle,
                         particles.velocity.x.constant, source.volume, tostring(source.isPlaying)}, " "))"),
            "1.0 1.0 30.0 8.0 0.5 false");
  world.Step();
  // By now the one-second animation has ended once and the video has reached its end: 1 + 30
  // frames make the 31 below.
  world.Step(1, 1);
  // A new path has to be prepared first, which takes a step, so isPrepared is false straight after
  // setting it.
  EXPECT_EQ(Run(R"(
    local player = fire:GetComponent("VideoPlayer")
    player.path = ")" +
                (world.folder / "sparks.mp4").string() + R"("
    return player.path:match("sparks") .. tostring(player.isPrepared))"),
            "sparksfalse");
  EXPECT_EQ(Run("return ends .. fire:GetComponent('SkeletonAnimation'):Track().name"), "31burn");
}

}  // namespace
}  // namespace Engine
