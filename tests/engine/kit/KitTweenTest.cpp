/*
 * Checks how tweens move a value over time, turn round, repeat and report their end. All steps go
 * through the fixture's Step, which passes no game time, so the tweens have to run on the screen's
 * time. A tween writes its value while it is enabled and switches itself off at its end;
 * KitPlayTween starts several and reports once the last is done.
 */
#include "engine/kit/KitTween.h"

#include <gtest/gtest.h>

#include "engine/kit/KitPanel.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitPlayTween.h"
#include "engine/scene/Scene.h"
#include "support/World.h"

namespace Engine {
namespace {

class KitTweenTest : public testing::Test {
 protected:
  // The game stands still: screens move all the same.
  void Step(double seconds, int frames = 1) { world.Step(frames, 0, seconds); }

  World world;
  Node* node = world.Make("node");
  KitTexture* widget = node->Add<KitTexture>();
};

TEST_F(KitTweenTest, RunsFromTheCurrentValueToItsEnd) {
  widget->SetAlpha(0.5f);
  KitAlphaTween* tween = BeginAlphaTween(*node, 1, 1);
  int finished = 0;
  tween->Finished().Add([&] { ++finished; });
  // Half of the way from 0.5 to 1 is 0.75.
  Step(0.5);
  EXPECT_FLOAT_EQ(widget->Alpha(), 0.75f);
  // The first of these steps reaches the end and the second goes beyond it, yet the end is told
  // once.
  Step(0.5, 2);
  EXPECT_EQ(widget->Alpha(), 1);
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(tween->IsEnabled());
  widget->SetAlpha(0.2f);
  Step(0.5, 2);
  EXPECT_FLOAT_EQ(widget->Alpha(), 0.2f) << "it has let go";
  // The finished tween on the node is started again instead of adding a second one.
  EXPECT_EQ(BeginAlphaTween(*node, 1, 0), tween);
}

TEST_F(KitTweenTest, PlaysBothWays) {
  auto* tween = node->Add<KitScaleTween>();
  tween->to = {3, 3, 3};
  tween->SetDuration(2);
  tween->PlayForward();
  // A quarter of the two seconds: 1 + 2 * 0.25 is 1.5. Going back for an eighth of them then
  // leaves 1.25.
  Step(0.5);
  EXPECT_EQ(node->LocalScale(), Vector3(1.5f, 1.5f, 1.5f));
  tween->PlayBackward();
  Step(0.25);
  EXPECT_EQ(node->LocalScale(), Vector3(1.25f, 1.25f, 1.25f)) << "it turns where it stands";
  Step(0.25, 2);
  EXPECT_EQ(node->LocalScale(), Vector3::One);
  // The tween already stands at its start, so it jumps to 3 and comes back by a quarter, to 2.5.
  tween->PlayBackward();
  Step(0.5);
  EXPECT_EQ(node->LocalScale(), Vector3(2.5f, 2.5f, 2.5f)) << "with nowhere to go it begins at the end";
}

TEST_F(KitTweenTest, SwingsUntilItIsStopped) {
  auto* tween = node->Add<KitPositionTween>();
  tween->to = {100, 0, 0};
  tween->SetStyle(KitTweenStyle::PingPong);
  tween->PlayForward();
  std::vector<float> places;
  for (int i = 0; i < 5; ++i) {
    Step(0.5);
    places.push_back(node->LocalPosition().x);
  }
  // One way takes a second here, so it turns at 100 and again at 0.
  EXPECT_EQ(places, (std::vector<float>{50, 100, 50, 0, 50}));
  tween->SetEnabled(false);
  Step(0.5);
  EXPECT_EQ(node->LocalPosition().x, 50);
  DestroyNow(tween);
  Step(0.5);
  EXPECT_EQ(node->LocalPosition().x, 50);
}

TEST_F(KitTweenTest, FollowsItsCurve) {
  auto* tween = node->Add<KitColourTween>();
  tween->to = {0, 0, 0, 1};
  // The curve falls from 1 to 0, so at the end of its time the tween is back at the first colour,
  // the widget's white.
  tween->SetCurve(std::make_shared<Curve>(std::vector<CurveKey>{{0, 1}, {1, 0}}));
  tween->PlayForward();
  Step(1);
  EXPECT_EQ(widget->GetColour(), Colour::White);
}

TEST_F(KitTweenTest, AlphaBelongsToThePanelOrToAllBelow) {
  Node* bar = world.Make("bar");
  auto* background = world.Make("background", bar)->Add<KitTexture>();
  BeginAlphaTween(*bar, 0.1f, 0);
  Step(0.2);
  EXPECT_EQ(background->Alpha(), 0);
  // Without a panel the tween reached the widget below. From now on the panel takes the alpha, and
  // the widget keeps its 0.
  auto* panel = bar->Add<KitPanel>();
  BeginAlphaTween(*bar, 1, 0.5f);
  Step(1);
  EXPECT_EQ(panel->Alpha(), 0.5f);
  EXPECT_EQ(background->Alpha(), 0);
}

TEST_F(KitTweenTest, TheTriggerWaitsForTheLastOne) {
  auto* alpha = node->Add<KitAlphaTween>();
  alpha->from = 0;
  alpha->SetDuration(1);
  auto* scale = world.Make("below", node)->Add<KitScaleTween>();
  scale->SetDuration(2);
  auto* trigger = node->Add<KitPlayTween>();
  trigger->SetIncludesBelow(true);
  for (const bool forward : {true, false}) {
    int finished = 0;
    trigger->Play(forward);
    // Set replaces the listener of the first round, which holds a reference to a counter that is
    // gone by now.
    trigger->Finished().Set([&] { ++finished; });
    // After 1.5 seconds the alpha tween of one second is done but the scale tween of two isn't, so
    // the trigger stays silent.
    Step(0.5, 3);
    EXPECT_EQ(widget->Alpha(), forward ? 1 : 0);
    EXPECT_EQ(finished, 0);
    Step(0.5, 3);
    EXPECT_EQ(finished, 1);
  }
}

TEST_F(KitTweenTest, ATriggerWithoutTweensFinishesToo) {
  auto* trigger = node->Add<KitPlayTween>();
  int finished = 0;
  trigger->Play(true);
  // Added after Play: the end is told in the next step and not within Play, so a listener that
  // comes now still hears it.
  trigger->Finished().Set([&] { ++finished; });
  EXPECT_EQ(finished, 0);
  Step(0.1);
  EXPECT_EQ(finished, 1);
}

}  // namespace
}  // namespace Engine
