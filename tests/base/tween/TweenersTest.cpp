/*
 * Moves values over time in two ways and checks where they are after known steps. ScaleTweener
 * ties a tweener to its node's scale, so the node shows the progress, while TweenCurve is stepped
 * by hand through OnUpdate.
 */
#include <gtest/gtest.h>

#include "base/tween/MVTweener.h"
#include "base/tween/TweenCurve.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using Engine::Vector3;

namespace {

struct ScaleTweener : MVTweener<Vector3> {
  Engine::Getter<Vector3> Getter() override {
    return [this] { return GetNode().LocalScale(); };
  }
  Engine::Setter<Vector3> Setter() override {
    return [this](Vector3 value) { GetNode().SetLocalScale(value); };
  }
  void valueStartSet(const Vector3& value) override { GetNode().SetLocalScale(value); }

  static void Describe(Engine::TypeInfo<ScaleTweener>& type) { type.Base<MVTweener<Vector3>>(); }
};

TEST(MVTweener, PlaysWheneverItIsEnabled) {
  World world;
  Engine::Node* node = world.Make("button");
  node->SetActive(false);
  auto* tweener = node->Add<ScaleTweener>();
  tweener->startValue = {1, 1, 1};
  tweener->endValue = {3, 3, 3};
  tweener->duration = 1;
  node->SetActive(true);
  EXPECT_EQ(node->LocalScale().x, 1);
  world.Step(2, 0.25);
  EXPECT_EQ(node->LocalScale().x, 2);
  node->SetActive(false);
  world.Step(2, 0.25);
  EXPECT_EQ(node->LocalScale().x, 2);
  tweener->style = TweenerStyle::Loop;
  node->SetActive(true);
  EXPECT_EQ(node->LocalScale().x, 1);
  // Six steps of 0.25 make 1.5 s, so a loop of 1 s is halfway through its second pass: 1 + 0.5 * 2
  // = 2.
  world.Step(6, 0.25);
  EXPECT_EQ(node->LocalScale().x, 2);
  world.Step(2, 0.25);
  EXPECT_TRUE(tweener->tween->IsAlive());
  EXPECT_EQ(tweener->animationCurve, DefaultAnimationCurve());
}

TEST(TweenCurve, ReachesItsEndInItsTime) {
  MavoGame::TweenCurve curve;
  curve.duration = 2;
  curve.from = {1, 0, 0};
  curve.to = {5, 0, 0};
  // These are offsets from the two ends to the inner points of a cubic Bézier curve. Halfway, x is
  // (1 + 3 * 1 + 3 * 5 + 5) / 8 = 3 and y is (3 * 4 + 3 * 4) / 8 = 3.
  curve.front = curve.back = {0, 4, 0};
  EXPECT_EQ(curve.OnUpdate(0), Vector3());
  curve.Play(true);
  EXPECT_EQ(curve.OnUpdate(1), Vector3(3, 3, 0));
  EXPECT_EQ(curve.OnUpdate(1), curve.to);
  EXPECT_EQ(curve.OnUpdate(1), curve.to);
}

TEST(TweenCurve, TheDurationMayChangeOnTheWay) {
  MavoGame::TweenCurve curve;
  curve.to = {8, 0, 0};
  curve.front = {8 / 3.0f, 0, 0};
  curve.back = {-8 / 3.0f, 0, 0};
  curve.duration = 4;
  curve.Play(true);
  EXPECT_EQ(curve.OnUpdate(1), Vector3(2, 0, 0));
  curve.duration = 2;
  // Progress adds up as a share, not as time: 1 / 4 + 0.5 / 2 = 0.5, hence 4. Elapsed time over
  // the new duration would give 1.5 / 2 and so 6.
  EXPECT_EQ(curve.OnUpdate(0.5f), Vector3(4, 0, 0));
  MavoGame::TweenCurve atOnce;
  atOnce.duration = 0;
  atOnce.to = {1, 0, 0};
  atOnce.Play(true);
  EXPECT_EQ(atOnce.OnUpdate(0.01f), atOnce.to);
}

}  // namespace
