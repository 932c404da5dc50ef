/*
 * Checks the components that move things over time: labels that count or show a text for a while,
 * a move along a curve, and tweeners for position, rotation and scale. Each test starts a motion
 * from script or markup, advances the world by frames of a set length, mostly 0.25 seconds, and
 * compares the node with the value expected at that moment. The tests share one node, "thing", and
 * the same component may be asked again while it still runs.
 */
#include "ui/legacy/KitWorld.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class KitMotion : public KitWorld {
 protected:
  KitMotion() {
    BuildScreen("<Node name='thing'><KitLabel/></Node>");
    world.Run("thing = screen:Find('thing') V = Engine.Vector3");
  }
  std::string Shown() const { return At("thing")->Get<Engine::KitLabel>()->Text(); }
  // The arguments are the first number, the last number, the scale while counting and the duration
  // in seconds. Each call adds a component of its own.
  void Count(const std::string& arguments) {
    world.Run("thing:AddComponent('MVTweenLabel'):TweenNum(thing, " + arguments + ")");
  }
};

TEST_F(KitMotion, ALabelCountsAndRemovesItsComponent) {
  Count("0, 99, 2, 1");
  EXPECT_EQ(Shown(), "0");
  // Halfway through the one second: 49.5 is shown as 50, at twice the size.
  world.Step(2, 0.25);
  EXPECT_EQ(Shown(), "50");
  EXPECT_EQ(At("thing")->LocalScale().x, 2);
  world.Step(4, 0.25);
  EXPECT_EQ(Shown(), "99");
  EXPECT_EQ(At("thing")->LocalScale().x, 1);

  // The two ends lie 4294967295 apart, more than an int32_t can hold, and the count still has to
  // arrive at the last number.
  Count("-2147483648, 2147483647, 1, 0.5");
  world.Step(3, 0.25);
  EXPECT_EQ(Shown(), "2147483647");
  // Without a duration the last number is there at once. The next call would count downwards and
  // changes nothing, so 7 stays.
  Count("1, 7, 1, 0");
  Count("3, 1, 1, 5");
  EXPECT_EQ(Shown(), "7");
  EXPECT_FALSE(At("thing")->Get("MVTweenLabel"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(KitMotion, ALabelThatIsAskedAgainForgetsWhatItShowed) {
  world.Run("MVTweenLabel.Begin(thing, 'long', 3, 8)");
  world.Step(1, 0.25);
  world.Run("MVTweenLabel.Begin(thing, 'short', 1, 0.25)");
  // Four seconds, far past the end of the second text but within the 8 of the first, which must
  // neither return nor leave its scale behind.
  world.Step(16, 0.25);
  EXPECT_EQ(Shown(), "short");
  EXPECT_EQ(At("thing")->LocalScale().x, 1);

  world.Run("label = thing:GetComponent('MVTweenLabel') label:TweenNum(thing, 0, 9, 1, 0.5)");
  world.Step(1, 0.25);
  world.Run("label:TweenNum(thing, 0, 99, 1, 4)");
  // Two of the four seconds since the second call give 49.5, shown as 50. Time from the earlier
  // count must not be added.
  world.Step(8, 0.25);
  EXPECT_EQ(Shown(), "50");
}

TEST_F(KitMotion, ALabelShowsATextForItsTime) {
  world.Run(
      "ends = 0 MVTweenLabel.Begin(thing, 'one', 2, 1) MVTweenLabel.Begin(thing, 'two', 2, 1):SetOnFinished(function() "
      "ends = ends + 1 end)");
  // 0.75 of the second text's one second, so it has not ended. After 1.5 seconds it has ended
  // exactly once.
  world.Step(3, 0.25);
  EXPECT_EQ(Shown() + world.Run("return ends"), "two0");
  world.Step(3, 0.25);
  EXPECT_EQ(world.Run("return ends"), "1");
}

TEST_F(KitMotion, ACurveMoveKeepsThePaceOfItsCurve) {
  world.Run(
      "ends = 0 function count() ends = ends + 1 end move = thing:AddComponent('MVCurveMove') "
      "move:Begin({ V(0, 0, 0), V(100, 200, 0), V(200, 0, 0) }, 1, count)");
  world.Step(1, 0.25);
  // At an even pace x would be 50 after a quarter of the time.
  EXPECT_NEAR(At("thing")->Position().x, 31, 1) << "the curve begins slowly";
  world.Step(1, 0.25);
  // Halfway, the curve is at half the height of its middle point: 100 of 200.
  EXPECT_NEAR(At("thing")->Position().y, 100, 0.1);
  world.Step(4, 0.25);
  EXPECT_THAT(At("thing")->Position(), IsAt(200, 0));

  // A single point is refused with an error and does not call back. A move without duration jumps
  // to its end and does, so ends is 2 with the first move.
  world.Run("move:Begin({ V(0, 0, 0) }, 1, count) move:Begin({ V(0, 0, 0), V(5, 5, 0) }, 0, count)");
  world.Step();
  EXPECT_THAT(At("thing")->Position(), IsAt(5, 5));
  EXPECT_EQ(world.Run("return ends"), "2");
  EXPECT_THAT(TakeErrors(), ElementsAre("point not enough, can't start!!!!!!!!"));
}

TEST_F(KitMotion, WithoutThePacingCurveTheMoveIsEven) {
  AddResource("nothing.txt", "");
  world.Run("thing:AddComponent('MVCurveMove'):Begin({ V(0, 0, 0), V(199, 0, 0) }, 1)");
  world.Step(1, 0.25);
  EXPECT_THAT(At("thing")->Position(), IsAt(50, 0));
  // Drops what was reported up to here, to show that the following frames report nothing more.
  TakeErrors();
  world.Step(2, 0.25);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(KitMotion, TweenersPlayWhenTheyAreEnabled) {
  // No script starts these; being built into the active screen is enough. Halfway through their
  // second each stands in the middle of its range.
  const Node* node = Build(R"(<Node name='all'><MVTweenPosition endValue='8 0 0' duration='1'/>
    <MVTweenRotation endValue='0 0 90' duration='1'/><MVTweenScale startValue='1 1 1' endValue='3 3 3' duration='1'/></Node>)",
                           screen);
  world.Step(2, 0.25);
  EXPECT_NEAR(node->LocalPosition().x, 4, 0.01);
  EXPECT_NEAR(node->LocalEuler().z, 45, 0.01);
  EXPECT_NEAR(node->LocalScale().x, 2, 0.01);
}

}  // namespace
