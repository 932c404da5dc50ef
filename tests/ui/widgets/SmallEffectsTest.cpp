/*
 * Checks three independent effects: a sprite animation, a controller that turns a model by
 * dragging, and an outline made of shifted copies of a mesh. The animation is driven from Lua and
 * watched through the names of the sprites on its renderer. The controller gets its drags by
 * direct calls, and the outline is read from the vertices of the finished mesh.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/widgets/effects/MVSpriteAnimation.h"
#include "ui/widgets/effects/ModelController.h"
#include "ui/widgets/effects/Outline8.h"

namespace {

using Engine::Node;
using Engine::Vector3;

class UiSpriteAnimation : public testing::Test {
 protected:
  // The three clips cover a looping one, one that stops, and one without frames.
  UiSpriteAnimation() {
    AddClip("walk", 4, true);
    AddClip("wave", 2, false);
    AddClip("none", 0, true);
    world.SetGlobal("animation", animation);
  }
  void AddClip(const std::string& name, int frames, bool loop) {
    // Names and sprite lists are matched by position, so both have to grow together.
    animation->clipNames.push_back(name);
    animation->allSprites.push_back({{}, loop, 8});
    for (int frame = 0; frame < frames; ++frame) {
      animation->allSprites.back().sprites.push_back(Engine::New<Engine::Sprite>());
      // The sprite's name holds clip and frame, such as "walk2", which lets Frames tell what is on
      // the renderer.
      animation->allSprites.back().sprites.back()->SetName(name + std::to_string(frame));
    }
  }
  // What is shown now and after each further step of a little more than a frame.
  std::string Frames(int count) {
    std::string shown = renderer->GetSprite()->Name();
    while (--count > 0) {
      // At 8 frames a second a frame lasts 0.125, so a step of 0.13 moves on by exactly one. The
      // surplus of 0.005 a step stays far below a frame for the few steps taken here.
      world.Step(1, 0.13);
      shown += " " + renderer->GetSprite()->Name();
    }
    return shown;
  }

  GameWorld world;
  Engine::SpriteRenderer* renderer = world.Make("walker")->Add<Engine::SpriteRenderer>();
  MVSpriteAnimation* animation = renderer->GetNode().Add<MVSpriteAnimation>();
};

TEST_F(UiSpriteAnimation, LoopsUnlessSomebodyWaitsForTheEnd) {
  EXPECT_EQ(animation->GetLength("walk"), 0.5f);
  // The start is counted in lengths of the clip. 1.5 wraps to 0.5 in a loop, and half of four
  // frames is walk2.
  world.Run("animation:Play('walk', 1.5)");
  EXPECT_EQ(Frames(4), "walk2 walk3 walk0 walk1");
  // With a callback the looping clip runs only to its end: it stays on walk3, the callback is
  // called once, and no clip counts as playing any more.
  world.Run("ends = 0 animation:Play('walk', 0.5, function() ends = ends + 1 end)");
  EXPECT_EQ(Frames(4), "walk2 walk3 walk3 walk3");
  EXPECT_EQ(world.Run("return ends .. tostring(animation:GetPlayingAnimation())"), "1nil");

  world.Run("animation:Play('none', 0, function() ends = ends + 1 end)");
  // A clip without frames ends at once, with no step in between: `ends` is 2 and the length adds
  // 0.
  EXPECT_EQ(world.Run("return ends + animation:GetLength('none')"), "2");

  world.Run("animation.speed = 0 animation:Play('walk')");
  EXPECT_EQ(Frames(2), "walk0 walk0");
  // The clip is not played anew here; a speed of 0 only held it.
  world.Run("animation.speed = 1");
  EXPECT_EQ(Frames(2), "walk0 walk1");
}

TEST_F(UiSpriteAnimation, ACirclePlaysItsClipsInTurn) {
  // The number is a Lua position, so 2 starts with 'wave'. Within a circle 'walk' plays just once
  // before the turn passes on, although it is a looping clip.
  world.Run("animation:SetCircleAnim({'walk', 'wave'}) animation:PlayCircleAnim(2)");
  EXPECT_EQ(Frames(8), "wave0 wave1 walk0 walk1 walk2 walk3 wave0 wave1");
  // A plain Play leaves the circle, so 'wave' stays on its last frame instead of handing over to
  // 'walk'.
  world.Run("animation:Play('wave')");
  EXPECT_EQ(Frames(4), "wave0 wave1 wave1 wave1");

  // A circle in which no clip has a frame must return and leave the last sprite in place.
  world.Run("animation:SetCircleAnim({'none'}) animation:PlayCircleAnim(1)");
  EXPECT_EQ(Frames(2), "wave1 wave1");
  world.Run("animation:SetCircleAnim(nil) animation:PlayCircleAnim(1)");
  EXPECT_TRUE(world.log.Has(Engine::LogType::Error, "walker not set circleanim"));
}

class UiModelController : public testing::Test {
 protected:
  UiModelController() { world.Step(1, 0.1); }  // a unit of drag is now one degree

  GameWorld world;
  Node* model = world.Make("model");
  ModelController* controller = world.Make("area")->Add<ModelController>();
};

TEST_F(UiModelController, DragsSpinAndTiltTheModelWithinItsLimits) {
  Vector3 told;
  controller->SetModel(model, false, [&](Vector3 degrees) { told = degrees; });
  // Dragging 30 to the right turns the model by -30, told as 330. The 20 upwards have no effect
  // while both limits are 0.
  controller->OnDrag(nullptr, {30, 20});
  EXPECT_NEAR(told.y, 330, 0.01);
  EXPECT_NEAR(model->Up().y, 1, 1e-5) << "without limits it only spins";

  controller->rotateLimitUp = 18;
  controller->rotateLimitDown = 45;
  // This undoes the spin, so the model faces forward again. 5 against 30 sideways is too little to
  // count as a tilt.
  controller->OnDrag(nullptr, {-30, 5});
  EXPECT_NEAR(model->Forward().z, 1, 1e-5) << "a nearly level drag doesn't tilt";
  // 60 would go past the lower limit and is held at 45. The scale follows the tilt: 1.25 at this
  // end, 0.95 at the upper one.
  controller->OnDrag(nullptr, {1, 60});
  EXPECT_NEAR(Vector3::Angle(model->Up(), Vector3::Up), 45, 0.01);
  EXPECT_NEAR(model->LocalScale().x, 1.25, 1e-3);
  controller->OnDrag(nullptr, {0, -500});
  EXPECT_NEAR(Vector3::Angle(model->Up(), Vector3::Up), 18, 0.01);
  EXPECT_NEAR(model->LocalScale().x, 0.95, 1e-3);
}

TEST_F(UiModelController, ItsOwnCameraOrbitsTheModel) {
  controller->rotateLimitDown = 10;
  controller->SetModel(model, true);
  const Engine::Ref<Node> camera = model->Find("ModelCamera");
  // INT32_MIN has only bit 31 set, so the camera sees just layer 31, the layer the model is moved
  // to.
  EXPECT_EQ(camera->Get<Engine::Camera>()->cullingMask, INT32_MIN);
  EXPECT_EQ(model->Layer(), 31);
  // A quarter turn takes the camera to the model's side at a distance of 3, from where it looks
  // back along -x.
  controller->OnDrag(nullptr, {90, 0});
  EXPECT_LT(Vector3::Distance(camera->LocalPosition(), {3, 0, 0}), 1e-3) << "an upper limit of 0 gives no height";
  EXPECT_NEAR(camera->Forward().x, -1, 1e-4);

  controller->Reset();
  // The camera is counted only after a frame, when its removal has taken effect.
  world.Step();
  EXPECT_EQ(model->ChildCount(), 0);
}

TEST(UiOutline8, DrawsEightMovedCopiesBehindTheGraphic) {
  GameWorld world;
  Node* canvas = world.Make("canvas");
  canvas->Add<Engine::Canvas>();
  auto* image = world.Make("image", canvas)->Add<Engine::Image>();
  image->GetNode().Add<Outline8>()->SetDistance({2, 3});
  world.Step();

  const auto& vertices = image->GetMesh().Vertices();
  // Nine quads of six vertices: the eight copies come first and the graphic itself last, so it is
  // drawn over them.
  ASSERT_EQ(vertices.size(), 9 * 6u);
  const Vector3 plain = vertices[8 * 6].position;
  EXPECT_EQ(vertices[8 * 6].colour, Engine::Colour32(255, 255, 255));
  // Copies 0, 4 and 7 fit a walk from left to right and from bottom to top that skips the middle:
  // (-2, -3), (0, 3) and (2, 3).
  EXPECT_EQ(vertices[0].position - plain, Vector3(-2, -3));
  EXPECT_EQ(vertices[4 * 6].position - plain, Vector3(0, 3));
  EXPECT_EQ(vertices[7 * 6].position - plain, Vector3(2, 3));
}

}  // namespace
