/*
 * Runs the motions of two similar tween families, MVTweenExtend and cctween, and pins down where
 * they agree and where they differ. Some tests give a motion to Tween::Run and let the World step
 * frames; others call Start and Update themselves to look at a single motion. In both cases the
 * first update only begins the motion at progress 0, so the frame counts here are one higher than
 * the duration alone suggests.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/tween/MVTweenExtend.h"
#include "base/tween/cctween.h"
#include "engine/canvas/Graphic.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "support/World.h"

using Engine::Vector3;
using testing::ElementsAre;

namespace {

struct TweenActionsTest : testing::Test {
  World world;
  Engine::Node* node = world.Make("list");
  std::string calls;

  // Makes a callback that appends its text to calls, from which the tests read what fired and in
  // which order.
  auto Say(std::string text) {
    return [this, text] { calls += text; };
  }
  // Runs the motion and tells in which frame it ends.
  template <class Tween, class Motion>
  int FramesOf(Motion motion, double seconds = 0.25) {
    Tween::Run(node, motion);
    // The limit turns a motion that does not end into a result of -1 instead of an endless loop.
    for (int frame = 1; frame < 1000; ++frame) {
      world.Step(1, seconds);
      if (!Tween::IsRunning(node)) return frame;
    }
    return -1;
  }
};

TEST_F(TweenActionsTest, ACallbackBehindAMoveFiresTwoFramesAfterIt) {
  using namespace MVTweenExtend;
  Tween::Run(node, Sequence::Create(Move::Create(0.5f, {4, 0, 0}, PosType::Local), {CallFunc::create(Say("done"))}),
             "scroll");
  std::vector<std::string> frames;
  for (int frame = 0; frame < 5; ++frame) {
    world.Step(1, 0.25);
    frames.push_back(Engine::ToText(node->LocalPosition().x) + calls);
  }
  // The move starts in frame 1 and arrives in frame 3. The callback gets its own starting frame,
  // the 4th, and fires in the 5th.
  EXPECT_THAT(frames, ElementsAre("0", "2", "4", "4", "4done"));
  EXPECT_FALSE(Tween::IsRunning(node, "scroll"));
}

TEST_F(TweenActionsTest, Durations) {
  using namespace MVTweenExtend;
  const auto wait = [this](float seconds) { return CallFunc::create(seconds, Say("")); };
  // A sequence adds the durations up, 1 + 2 + 3, a spawn lasts as long as its longest part, and a
  // repeat multiplies.
  EXPECT_EQ(Sequence::Create(wait(1), {wait(2), wait(3)})->GetDuration(), 6);
  EXPECT_EQ(Spawn::Create(wait(1), {wait(2), wait(3)})->GetDuration(), 3);
  EXPECT_EQ(Repeat::Create(wait(2), 3)->GetDuration(), 6);
  EXPECT_THROW(Sequence::Create(wait(1), {nullptr}), Engine::NullReference);
}

TEST_F(TweenActionsTest, RepeatRunsItsMotionSoManyTimes) {
  const auto count = [this](auto& motion) {
    calls.clear();
    // Starting the same motion again must reset its count, otherwise the second run of three would
    // end at once.
    motion->Start(node);
    for (int frame = 0; frame < 50 && !motion->IsDone(); ++frame) motion->Update(0.25f);
    return calls.size();
  };
  auto three = MVTweenExtend::Repeat::Create(MVTweenExtend::CallFunc::create(0.25f, Say("x")), 3);
  EXPECT_EQ(count(three), 3u);
  EXPECT_EQ(count(three), 3u);
  auto twice = std::make_shared<cctween::Repeat>(std::make_shared<cctween::Callback>(0.25f, Say("x")), 2);
  EXPECT_EQ(count(twice), 2u);
  // Zero repetitions mean without end: of the 50 updates the first only starts, and the other 49
  // call.
  auto endless = MVTweenExtend::Repeat::Create(MVTweenExtend::CallFunc::create(Say("x")), 0);
  EXPECT_EQ(count(endless), 49u);
}

TEST_F(TweenActionsTest, ACallbackMayReplaceTheMotionThatCallsIt) {
  using namespace MVTweenExtend;
  Tween::Run(node, CallFunc::create([this] {
               calls += "first ";
               // Runs inside the update of the motion on the same node, so the tween has to cope
               // with a new motion while it is still calling the old one.
               Tween::Run(node, CallFunc::create(Say("second")), "next");
             }));
  world.Step(2, 0.25);
  EXPECT_TRUE(Tween::IsRunning(node, "next"));
  world.Step(2, 0.25);
  EXPECT_EQ(calls, "first second");
  EXPECT_FALSE(Tween::IsRunning(node, "next"));
}

TEST_F(TweenActionsTest, StoppedMotionsStayWhereTheyAre) {
  using namespace MVTweenExtend;
  Tween::Run(node, Move::Create(1, {4, 0, 0}, PosType::World));
  // A motion started without a name is found under the empty name.
  EXPECT_TRUE(Tween::IsRunning(node, ""));
  world.Step(2, 0.25);
  Tween::Stop(node);
  world.Step(2, 0.25);
  // Of the two frames the second covers a quarter of the way, 4 * 0.25 = 1. Stopping neither jumps
  // to the end nor goes back.
  EXPECT_EQ(node->Position(), Vector3(1, 0, 0));
  const auto late = CallFunc::create(0.5, Say("late"));
  Tween::Run(node, late);
  // Stopping the motion itself also keeps its callback from firing.
  late->Stop();
  world.Step(5, 0.25);
  EXPECT_EQ(calls, "");
  // A missing node or motion is ignored.
  Tween::Run(nullptr, CallFunc::create(Say("")));
  Tween::Run(node, nullptr);
  EXPECT_FALSE(Tween::IsRunning(node));
}

TEST_F(TweenActionsTest, CurvesOfBothFamilies) {
  using MV = MVTweenExtend::SmoothType;
  const auto mv = MVTweenExtend::Family::Smooth;
  // The curves ease in and out: 2 * 0.25 * 0.25 = 0.125 here, and 8 * 0.25^4 = 0.03125 for Quart
  // below.
  EXPECT_FLOAT_EQ(mv(MV::Quadratic, 0.25f), 0.125f);
  EXPECT_FLOAT_EQ(mv(MV::Sin, 0.5f), 0.5f);
  EXPECT_FLOAT_EQ(mv(MV::Expo, 0.5f), 0.5f);
  EXPECT_FLOAT_EQ(mv(MV::Quart, 0.25f), 0.03125f);
  EXPECT_EQ(mv(MV::Expo, 0), 0);
  // An unknown type falls back to the plain linear progress.
  EXPECT_EQ(mv(static_cast<MV>(9), 0.3f), 0.3f);
  using CC = cctween::SmoothType;
  const auto cc = cctween::Family::Smooth;
  EXPECT_EQ(cc(CC::Back, 0), 0);
  EXPECT_EQ(cc(CC::Back, 1), 1);
  // Back runs past the target before it settles, so progress above 1 is valid here.
  EXPECT_NEAR(cc(CC::Back, 0.75f), 1.064f, 0.001f);
  EXPECT_FLOAT_EQ(cc(CC::Quarters, 0.25f), 0.03125f);
  for (int type = 0; type < 6; ++type) EXPECT_NEAR(mv(static_cast<MV>(type), 1), 1, 1e-6f) << type;
}

TEST_F(TweenActionsTest, AnOvershootEndsOnlyTheOneFamily) {
  const auto mv = MVTweenExtend::Move::Create(1, {1, 0, 0}, MVTweenExtend::PosType::Local);
  // This family ends as soon as the curve reaches 1, which Back does early on its way to the
  // overshoot: frame 65 at 0.01 seconds each. cctween goes by time and needs the full 100 frames
  // and the starting one.
  EXPECT_EQ(FramesOf<MVTweenExtend::Tween>(mv->Smoothness(MVTweenExtend::SmoothType::Back), 0.01), 65);
  const auto cc = std::make_shared<cctween::Move>(1, Vector3(1, 0, 0), cctween::PosType::local);
  EXPECT_NEAR(FramesOf<cctween::Tween>(cc->Smoothness(cctween::SmoothType::Back), 0.01), 101, 1);
}

TEST_F(TweenActionsTest, JumpsBezierTurnsAndScales) {
  std::vector<float> heights;
  const auto jump = std::make_shared<cctween::Jump>(1, Vector3(8, 0, 0), 3, 2, cctween::PosType::local);
  jump->Start(node);
  for (int frame = 0; frame < 5; ++frame) {
    jump->Update(0.25f);
    heights.push_back(node->LocalPosition().y);
  }
  // Two jumps of height 3 in one second: the tops are at 0.25 and 0.75, and the node is on the
  // ground at the start, middle and end.
  EXPECT_THAT(heights, ElementsAre(0, 3, 0, 3, 0));
  EXPECT_EQ(node->LocalPosition(), Vector3(8, 0, 0));

  // The end comes first, then the two control points, all as offsets from the start. Halfway the
  // weights are 3/8, 3/8 and 1/8, so y = 3/8 * 4 + 3/8 * 4 = 3 and z = 3/8 * 8 + 1/8 * 8 = 4.
  const cctween::ccBezierConfig config{{0, 0, 8}, {0, 4, 0}, {0, 4, 8}};
  const auto show = [this](std::shared_ptr<cctween::Motion> motion) {
    motion->Start(node);
    // Uses up the starting update, so that the next one lands exactly in the middle.
    motion->Update(0);
    motion->Update(0.5f);
  };
  show(std::make_shared<cctween::Bezier>(1, config));
  EXPECT_EQ(node->LocalPosition(), Vector3(8, 3, 4));
  show(std::make_shared<cctween::Scale>(1, Vector3(3, 3, 3)));
  // The given scale is the target and not an addition: halfway from 1 to 3 is 2.
  EXPECT_EQ(node->LocalScale(), Vector3(2, 2, 2));
  show(std::make_shared<cctween::Rotate>(1, Vector3(0, 90, 0)));
  EXPECT_NEAR(node->LocalEuler().y, 45, 0.001f);
}

TEST_F(TweenActionsTest, FadesGraphicsAndMaterials) {
  const auto halfway = [](cctween::Motion& motion, Engine::Node* target) {
    motion.Start(target);
    motion.Update(0);
    motion.Update(0.5f);
  };
  auto* own = node->Add<Engine::Graphic>();
  Engine::Node* child = world.Make("item", node);
  child->SetActive(false);
  auto* below = child->Add<Engine::Graphic>();
  // Both fade to 0 in one second, from 0.5 and from 1; the last argument decides whether the
  // children are included.
  cctween::Alpha2D alone(1, 0.5f, 0, false), all(1, 1, 0, true);
  EXPECT_EQ(alone.alpha(), 1);
  halfway(alone, node);
  EXPECT_EQ(own->CanvasAlpha(), 0.25f);
  EXPECT_EQ(below->CanvasAlpha(), 1);
  halfway(all, node);
  // The child is inactive, yet it is faded with the rest.
  EXPECT_EQ(below->CanvasAlpha(), 0.5f);
  // Another node changes nothing about who is faded.
  auto* other = world.Make("other")->Add<Engine::Graphic>();
  halfway(alone, &other->GetNode());
  // own stood at 0.5 after the second fade, so 0.25 proves that alone still works on the graphic
  // found at its first start.
  EXPECT_EQ(own->CanvasAlpha(), 0.25f);
  EXPECT_EQ(other->CanvasAlpha(), 1);

  auto* renderer = world.Make("chest")->Add<Engine::SpriteRenderer>();
  auto* shared = Engine::New<Engine::Material>();
  shared->SetMainColour(Engine::Colour::Red);
  renderer->SetSharedMaterial(shared);
  cctween::Alpha3D solid(1, 1, 0, true);
  halfway(solid, &renderer->GetNode());
  // The fade changes the renderer's own material and keeps the colour; the shared one must stay
  // untouched, as other renderers may use it.
  EXPECT_EQ(renderer->OwnMaterial()->MainColour(), Engine::Colour(1, 0, 0, 0.5f));
  EXPECT_EQ(shared->MainColour(), Engine::Colour::Red);
  EXPECT_EQ(solid.alpha(), 0.5f);
}

TEST_F(TweenActionsTest, WithoutItsNode) {
  const auto move = std::make_shared<cctween::Move>(1, Vector3(1, 0, 0), cctween::PosType::local);
  const auto scale = std::make_shared<cctween::Scale>(1, Vector3(3, 3, 3));
  move->Start(node);
  scale->Start(node);
  // The node goes away under two started motions: Move then does nothing, while Scale reports the
  // missing node.
  Engine::DestroyNow(node);
  EXPECT_NO_THROW(move->Update(1));
  EXPECT_THROW(scale->Update(1), Engine::NullReference);
}

TEST_F(TweenActionsTest, MovesARectangleFromItsAnchors) {
  node->MakeRect().SetAnchoredPosition({5, 5});
  // Even a duration of 0 takes the starting frame and one more.
  EXPECT_EQ(FramesOf<MVTweenExtend::Tween>(MVTweenExtend::Move::Create(0, {1, 2, 3}, MVTweenExtend::PosType::Rect)), 2);
  // The offset adds to the anchored position, 5 + 1 and 5 + 2, while z, which anchors do not have,
  // goes to the local position.
  EXPECT_EQ(node->Rect()->AnchoredPosition(), (Engine::Vector2{6, 7}));
  EXPECT_EQ(node->LocalPosition().z, 3);
}

}  // namespace
