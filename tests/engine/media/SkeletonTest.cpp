/*
 * Checks how skeleton animations count time and tell of their ends. The fixture writes a skeleton
 * with three animations, loads it and collects the name of each completed pass in ends. Tests
 * choose an animation, step the world and compare that text, so both the number and the order of
 * the calls count.
 */
#include "engine/device/Files.h"
#include "engine/media/MediaWorld.h"
#include "engine/media/SkeletonAnimation.h"

namespace Engine {
namespace {

class SkeletonTest : public MediaTest {
 protected:
  SkeletonTest() {
    Files::Write(world.folder / "hero.skeleton", R"(<SkeletonData>
  <animations><item name="wave" length="2"/><item name="bow" length="0.5"/><item name="blink" length="1e-30"/></animations>
</SkeletonData>)");
    ReadResources();
    animation = Add<SkeletonAnimation>();
    animation->skeleton = Resources::Load<SkeletonData>("hero");
    ended = animation->completed.Add([this](const SkeletonTrack& track) { ends += track.name + " "; });
  }
  SkeletonAnimation* animation;
  Listeners<const SkeletonTrack&>::Listener ended;
  std::string ends;
};

TEST_F(SkeletonTest, TellsTheEndOfEachPass) {
  animation->loop = true;
  animation->SetAnimationName("bow");
  world.Step(4, 0.1);
  EXPECT_EQ(ends, "");
  world.Step(1, 0.1);
  EXPECT_EQ(ends, "bow ");
  // One step may hold several passes, and each is told: 0.5 to 1.5 contains two more ends. The
  // time of the track runs on and does not return to 0.
  world.Step(1, 1);
  EXPECT_EQ(ends, "bow bow bow ");
  EXPECT_NEAR(animation->Track()->time, 1.5, 1e-5);

  ends.clear();
  animation->loop = false;
  // Choosing the same name again starts it anew. Without a loop its end is told once, however long
  // it goes on.
  animation->SetAnimationName("bow");
  EXPECT_EQ(animation->Track()->time, 0);
  world.Step(3, 1);
  EXPECT_EQ(ends, "bow ");
}

TEST_F(SkeletonTest, ALoopOfNearlyNoLengthGoesOn) {
  animation->loop = true;
  animation->SetAnimationName("blink");
  // A step holds about 1e29 passes of this length. Telling each one would never finish, so the
  // step has to return early.
  world.Step(2, 0.1);
  EXPECT_TRUE(ends.starts_with("blink blink "));
}

TEST_F(SkeletonTest, AListenerMayStartTheNextAnimation) {
  animation->completed.Add([this](const SkeletonTrack& track) {
    if (track.name == "bow") animation->SetAnimation(0, "wave", true);
  });
  // Bow would end ten times in five seconds, but its listener replaces it at the first end. The
  // new animation gets nothing of the rest of that step and stands at 0.
  animation->SetAnimation(0, "bow", true);
  animation->SetAnimation(1, "wave", false);
  world.Step(1, 5);
  EXPECT_EQ(ends, "bow wave ");
  EXPECT_EQ(animation->AnimationName(), "wave");
  EXPECT_EQ(animation->Track()->time, 0);
}

TEST_F(SkeletonTest, AnUnknownAnimationChangesNothing) {
  animation->SetAnimationName("wave");
  animation->SetAnimationName("fly");
  EXPECT_EQ(animation->AnimationName(), "wave");
  EXPECT_TRUE(world.log.Has(LogType::Warning, "Skeleton \"hero\" has no animation \"fly\""));
  // Unlike an unknown name, an empty one clears the track.
  animation->SetAnimationName("");
  EXPECT_FALSE(animation->Track());
}

}  // namespace
}  // namespace Engine
