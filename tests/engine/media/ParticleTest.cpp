/*
 * Checks the clock, the life cycle and the scaling of particle systems. The tests set a system up,
 * move it on either with world.Step or with its own Simulate, and compare its time and its number
 * of particles. Counts are compared with a tolerance of one where the exact moment of a birth
 * matters.
 */
#include "engine/media/MediaWorld.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/EffectRenderers.h"
#include "engine/values/Curve.h"

namespace Engine {
namespace {

class ParticleTest : public MediaTest {
 protected:
  // Lasts for 0.5 + 2 + 1 seconds, and gives birth to 10 particles a second.
  ParticleSystem* AddEffect(Node* parent = nullptr) {
    // A system starts playing as soon as it is added, so the settings only take full effect after
    // the Stop and Play below.
    auto* system = world.Make("effect", parent)->Add<ParticleSystem>();
    system->loop = false;
    system->duration = 2;
    system->startDelay = 0.5;
    system->startLifetime = 1;
    system->Stop(false);  // it began with its defaults
    system->Play(false);
    return system;
  }
};

TEST_F(ParticleTest, EndsAfterDelayDurationAndLifetime) {
  ParticleSystem* system = AddEffect();
  // These steps use up the delay, during which the time stays 0 and nothing is born.
  world.Step(5, 0.1);
  EXPECT_NEAR(system->Time(), 0, 1e-5);
  EXPECT_EQ(system->ParticleCount(), 0);
  world.Step(20, 0.1);
  EXPECT_NEAR(system->Time(), 2, 1e-5);
  // Ten births a second and a life of one second keep about ten alive.
  EXPECT_NEAR(system->ParticleCount(), 10, 1);
  // The last particles were born just before the end of the duration, so the system counts as
  // playing for almost one more second.
  world.Step(9, 0.1);
  EXPECT_TRUE(system->IsPlaying());
  world.Step(1, 0.1);
  EXPECT_FALSE(system->IsPlaying());
  EXPECT_EQ(system->ParticleCount(), 0);
  system->Play();
  EXPECT_EQ(system->Time(), 0);
  EXPECT_TRUE(system->IsPlaying());
}

TEST_F(ParticleTest, StoppedOnesLetTheirParticlesLive) {
  ParticleSystem* system = AddEffect();
  // Half a second of delay and half a second of births, so the oldest particle is about 0.5 old.
  // It survives the next 0.1 but not the second after that.
  world.Step(10, 0.1);
  const int32_t count = system->ParticleCount();
  EXPECT_GT(count, 0);
  system->Stop();
  EXPECT_FALSE(system->IsPlaying());
  world.Step(1, 0.1);
  EXPECT_EQ(system->ParticleCount(), count);
  world.Step(10, 0.1);
  EXPECT_EQ(system->ParticleCount(), 0);
}

TEST_F(ParticleTest, SimulatesToAMomentAndPlaysOnFromThere) {
  ParticleSystem* system = AddEffect();
  ParticleSystem* child = AddEffect(&system->GetNode());
  // Without a delay, the simulated time and the time of the system are the same.
  for (ParticleSystem* each : {system, child}) each->startDelay = 0;
  system->Simulate(1.5);
  EXPECT_FALSE(system->IsPlaying());
  // Simulate leaves the system and its child paused, so this step must change nothing.
  world.Step(1, 0.1);
  EXPECT_NEAR(system->Time(), 1.5, 1e-5);
  EXPECT_NEAR(child->Time(), 1.5, 1e-5);
  EXPECT_NEAR(child->ParticleCount(), 10, 1);
  // With both arguments false it goes on from 1.5 instead of starting anew, and leaves the child
  // where it is.
  system->Simulate(0.25, false, false);
  EXPECT_NEAR(system->Time(), 1.75, 1e-5);
  EXPECT_NEAR(child->Time(), 1.5, 1e-5);
  // Play takes the child along, so both gain the next 0.1.
  system->Play();
  world.Step(1, 0.1);
  EXPECT_NEAR(system->Time(), 1.85, 1e-5);
  EXPECT_NEAR(child->Time(), 1.6, 1e-5);
}

TEST_F(ParticleTest, RunsOnTheTimeThatItIsTold) {
  struct Case {
    bool unscaled;
    float speed, time;
  };
  for (const Case& each : {Case{false, 1, 0.5}, Case{true, 1, 1}, Case{true, 0.5, 0.5}, Case{false, 0, 0}}) {
    auto* system = Add<ParticleSystem>();
    system->usesUnscaledTime = each.unscaled;
    system->playbackSpeed = each.speed;
    // Half a second of game time and one second of real time: a system on real time at speed 0.5
    // also gets to 0.5.
    world.Step(1, 0.5, 1);
    EXPECT_NEAR(system->Time(), each.time, 1e-5) << each.unscaled << " " << each.speed;
  }
}

TEST_F(ParticleTest, PlaysFromTheStartWhenShownAgain) {
  auto* system = Add<ParticleSystem>();
  world.Step(1, 1);
  system->GetNode().SetActive(false);
  EXPECT_FALSE(system->IsPlaying());
  system->GetNode().SetActive(true);
  EXPECT_TRUE(system->IsPlaying());
  EXPECT_EQ(system->Time(), 0);
  // What somebody did with it while it was hidden holds.
  system->GetNode().SetActive(false);
  // Being shown normally starts a system from 0, but a Simulate and Play in between must not be
  // lost.
  system->Simulate(2);
  system->Play();
  system->GetNode().SetActive(true);
  EXPECT_EQ(system->Time(), 2);
}

TEST_F(ParticleTest, ScalesEveryLength) {
  ParticleSystem* system = AddEffect();
  system->startSize = 0.5;
  system->startSpeed.mode = ParticleValueMode::TwoConstants;
  system->startSpeed.constantMin = 1;
  system->startSpeed.constant = 3;
  system->gravity.mode = ParticleValueMode::Curve;
  system->gravity.curve = std::make_shared<Curve>(std::vector<CurveKey>{{0, 2}});
  system->force.x = 4;
  auto* renderer = system->GetNode().Add<ParticleRenderer>();
  world.Step(10, 0.1);
  system->Scale(2);
  EXPECT_EQ(system->startSize.constant, 1);
  // The second argument picks between the two constants: 0 gives the lower, 1 * 2, and 1 the
  // upper, 3 * 2.
  EXPECT_EQ(system->startSpeed.At(0, 0), 2);
  EXPECT_EQ(system->startSpeed.At(0, 1), 6);
  EXPECT_EQ(system->gravity.At(0.5, 0), 4);
  // The value doubles while the curve itself keeps its 2, so others that share the curve are not
  // changed.
  EXPECT_EQ(system->gravity.curve->At(0), 2);
  EXPECT_EQ(system->force.x.constant, 8);
  EXPECT_EQ(system->shape.angle, 50);
  EXPECT_EQ(system->shape.scale, Vector3(2, 2, 2));
  // Particles born before the change are removed, not resized.
  EXPECT_EQ(system->ParticleCount(), 0);
  EXPECT_EQ(renderer->lengthScale, 2);  // it stretches nothing
  renderer->isStretched = true;
  system->Scale(2);
  EXPECT_EQ(renderer->lengthScale, 4);
}

TEST_F(ParticleTest, ParticlesFlyAndFall) {
  ParticleSystem* system = AddEffect();
  system->startDelay = 0;
  system->startLifetime = 10;
  system->emissionRate = 0;
  system->burst = 5;
  system->startSpeed = 3;
  // With neither angle nor radius, all particles fly straight along z, 3 units in the second.
  system->shape.angle = system->shape.radius = 0;
  system->gravity = 1;
  system->Simulate(1);
  ASSERT_EQ(system->ParticleCount(), 5);
  for (const Particle& particle : system->Particles()) {
    EXPECT_NEAR(particle.position.z, 3, 0.2);
    // Half of 9.81 is the exact fall. The tolerance allows for a fall added up in steps: ten steps
    // of 0.1 that change the speed first would give -5.40.
    EXPECT_NEAR(particle.position.y, -9.81 / 2, 0.5);
  }
}

}  // namespace
}  // namespace Engine
