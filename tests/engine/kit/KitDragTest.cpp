/*
 * Checks how content is dragged, glides on and springs back, both when a camera moves over it and
 * when a panel scrolls under its clipping region. Tests of the camera call MakeList first, since
 * content and list are null until then. A relay on the content passes drags to the camera, and
 * pulling the content up moves the camera down, so Place falls.
 */
#include "engine/kit/KitConstraint.h"
#include "engine/kit/KitDragRelay.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitScreen.h"
#include "engine/kit/KitSpring.h"

using namespace Engine;

// A camera that sees 100 × 100 units of a content, one for each pixel.
class KitDragTest : public KitScreen {
 protected:
  // The camera sees y from -50 to 50, so a top of 50 lies flush with the view, while a top of 30
  // leaves a gap of 20 that closes when the camera goes down to -20.
  void MakeList(float height, float top) {
    Node* root = World::Make("root");
    content = MakeArea("content", {-50, top - height, 100, height}, 1, root);
    list = camera->GetNode().Add<KitDraggableCamera>();
    list->SetBoundsRoot(root);
    list->scale = {0, 1};
    camera->rectangle = {590.0f / 1280, 310.0f / 720, 100.0f / 1280, 100.0f / 720};
    camera->orthographicSize = 50;
    content->Add<KitCameraDragRelay>()->target = list;
  }
  float Place() const { return camera->GetNode().Position().y; }

  Node* content = nullptr;
  KitDraggableCamera* list = nullptr;
};

TEST_F(KitDragTest, ListenersMeasureThePullBeforeItSpringsBack) {
  // One content is higher than the view and one is lower; both have to line up at the top.
  for (const float height : {300.0f, 40.0f}) {
    MakeList(height, 30);
    float pull = 0;
    list->Pressed().Add([&](bool isPressed) {
      if (!isPressed) pull = list->CameraOffset().y;
    });
    // With game time standing still, the spring must move the camera all the same.
    Clock::SetTimeScale(0);
    Press({0, 10});
    EXPECT_TRUE(list->IsPressing());
    Release();
    EXPECT_NEAR(pull, 20, 0.01);
    auto* spring = camera->GetNode().Get<KitSpringPosition>();
    ASSERT_TRUE(spring && spring->IsEnabled());
    int finished = 0;
    spring->onFinished = [&] { ++finished; };
    world.Step(1);
    EXPECT_LT(Place(), 0);
    EXPECT_GT(Place(), -20);
    world.Step(100);
    EXPECT_NEAR(Place(), -20, 0.001);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(list->CameraOffset(), Vector3());

    DestroyNow(content->Parent());
    DestroyNow(&camera->GetNode());
    camera = AddCamera(0);
  }
}

TEST_F(KitDragTest, ThePullIsMeasuredInTheUnitsOfTheScreen) {
  MakeList(300, 30);
  Node* screen = World::Make("screen");
  screen->SetLocalScale({0.5f, 0.5f, 0.5f});
  camera->GetNode().SetParent(screen, false);
  camera->GetNode().SetPosition({0, 0, -100});
  // The gap of 20 units of the world is 40 in a screen scaled by 0.5, while the camera still
  // travels 20.
  EXPECT_NEAR(list->CameraOffset().y, 40, 0.01);
  EXPECT_TRUE(list->ConstrainToBounds(false));
  EXPECT_FALSE(list->ConstrainToBounds(false));  // on its way already
  world.Step(100);
  EXPECT_NEAR(Place(), -20, 0.001);
}

TEST_F(KitDragTest, TheContentFollowsThePointerAndGlidesOn) {
  MakeList(1000, 50);
  Press({0, 0});
  Move({0, 40});
  EXPECT_NEAR(Place(), -40, 0.01);
  EXPECT_TRUE(list->HasDragStarted());
  Release();
  world.Step(200);
  const float glided = Place();
  // The drag alone reached -40; the rest is momentum, which has run out when one more step changes
  // nothing.
  EXPECT_LT(glided, -60);
  world.Step();
  EXPECT_EQ(Place(), glided);

  // A pointer that rests before it goes leaves no momentum.
  Press({0, 0});
  EXPECT_FALSE(list->HasDragStarted());
  Move({0, 40});
  world.Step(30);
  const float held = Place();
  Release();
  world.Step(100);
  EXPECT_NEAR(Place(), held, 0.5);
}

TEST_F(KitDragTest, OnlySpringsLetItBePulledPastItsEnds) {
  MakeList(1000, 50);
  Press({0, 20});
  Move({0, -20});
  EXPECT_NEAR(list->CameraOffset().y, 40, 0.01);
  Release();
  world.Step(100);
  EXPECT_NEAR(Place(), 0, 0.01);

  list->effect = KitDragEffect::None;
  Press({0, 20});
  Move({0, -20});
  EXPECT_NEAR(Place(), 0, 0.01);
  // The pull of 40 past the end was swallowed and is not owed back: the camera follows the whole
  // way from -20 to 30, which is 50, and then stays without gliding.
  Move({0, 30});
  Release();
  const float released = Place();
  EXPECT_NEAR(released, -50, 0.01);
  world.Step(10);
  EXPECT_EQ(Place(), released);
}

TEST_F(KitDragTest, OneOfSeveralFingersMovesIt) {
  MakeList(1000, 50);
  const auto touch = [&](int32_t finger, TouchPhase phase, float y) {
    InputControl::SetTouch(finger, phase, {640, 360 + y});
    world.Step();
  };
  touch(0, TouchPhase::Began, 0);
  touch(1, TouchPhase::Began, -40);
  touch(0, TouchPhase::Moved, 20);
  touch(1, TouchPhase::Moved, -10);
  EXPECT_NEAR(Place(), -20, 0.01);
  touch(0, TouchPhase::Cancelled, 20);
  EXPECT_TRUE(list->IsPressing());
  // So far only the 20 of finger 0 counted, not the 30 of finger 1. Now finger 1 takes over from
  // where it is, -10, so its move to 0 adds just 10 and the camera does not jump.
  touch(1, TouchPhase::Moved, 0);
  EXPECT_NEAR(Place(), -30, 0.01);
  touch(1, TouchPhase::Ended, 0);
  EXPECT_FALSE(list->IsPressing());
}

TEST_F(KitDragTest, ADragOutlivesTheNodeThatItBeganOn) {
  MakeList(1000, 50);
  Press({0, 20});
  Move({0, -20});
  content->SetActive(false);  // as lists do with items that leave the view
  Move({0, 0});
  EXPECT_TRUE(list->IsPressing());
  // An inactive node keeps its drag, but destroying it ends the press.
  DestroyNow(content);
  EXPECT_FALSE(list->IsPressing());
}

TEST_F(KitDragTest, PanelsScrollUnderTheirStandingRegion) {
  Node* node = World::Make("panel");
  auto* panel = node->Add<KitPanel>();
  panel->SetClipping(KitClipping::Soft);
  panel->SetBaseRegion({0, 0, 100, 100});
  auto* view = node->Add<KitScrollView>();
  view->movement = KitMovement::Vertical;
  view->effect = KitDragEffect::Momentum;
  MakeArea("content", {-50, -250, 100, 300}, 1, node);
  Node* zone = MakeArea("zone", {-50, -50, 100, 100});
  zone->Add<KitScrollDragRelay>()->target = view;

  // The zone takes the drags that no item takes.
  DestroyNow(node->Child(0)->Get<BoxCollider>());
  Press({0, -40});
  // Only the vertical 50 of this move counts. The clip offset goes the other way by as much, which
  // keeps the region in place on the screen.
  Move({30, 10});
  EXPECT_EQ(node->LocalPosition(), Vector3(0, 50));
  EXPECT_EQ(panel->ClipOffset(), Vector2(0, -50));
  // The content is 300 high and the region 100, so the panel stops at 200 however far the pointer
  // goes.
  Move({0, 400});
  EXPECT_NEAR(node->LocalPosition().y, 200, 0.01);  // its last part fills the view
  Release();

  view->contentPivot = KitPivot::TopLeft;
  view->ResetPosition();
  EXPECT_NEAR(node->LocalPosition().y, 0, 0.01);
  EXPECT_FALSE(view->ConstrainToBounds(true));

  // A short row springs back to its beginning.
  view->movement = KitMovement::Horizontal;
  view->effect = KitDragEffect::MomentumAndSpring;
  node->Child(0)->Get<KitWidget>()->SetWidth(40);
  // A width of 40 around -30 reaches from -50 to -10, so the row begins at the left edge of the
  // region.
  node->Child(0)->SetLocalPosition({-30, -100});
  Press({-40, 0});
  Move({0, 0});
  EXPECT_NEAR(node->LocalPosition().x, 40, 0.01);
  Release();
  world.Step(100);
  EXPECT_NEAR(node->LocalPosition().x, 0, 0.01);
}

TEST_F(KitDragTest, APartIsMovedJustIntoTheArea) {
  const Rectangle area = {0, 0, 100, 100};
  // A part smaller than the area moves sideways no further than needed, but up or down until it
  // touches the top: in the second case the left edge goes from -30 to 0 and the top from 40 to
  // 100. A larger part moves only to close gaps.
  const struct {
    Rectangle part;
    Vector2 offset;
  } cases[] = {
      {{10, 60, 20, 40}, {0, 0}},       // at the top, anywhere from left to right
      {{-30, 0, 20, 40}, {30, 60}},     // cut off at the left, too low
      {{90, 80, 20, 40}, {-10, -20}},   // cut off at the right, too high
      {{-50, -20, 200, 130}, {0, 0}},   // fills it
      {{20, 10, 200, 130}, {-20, -10}}  // leaves a gap at the left and at the bottom
  };
  for (const auto& [part, offset] : cases) EXPECT_EQ(KitConstraint::OfPart(part, area), offset) << part.x;
}

TEST_F(KitDragTest, TheSpringThatBeganLastPulls) {
  Node* node = World::Make("panel");
  KitSpringPosition::Begin(*node, {10, 0, 0});
  KitSpringPanel::Begin(*node, {0, 20, 0});
  // Both springs would pull the same node, so beginning the second leaves only that one, and
  // nothing remains of the 10 along x.
  EXPECT_EQ(node->GetAll<KitSpring>().size(), 1);
  world.Step(300);
  EXPECT_NEAR(Vector3::Distance(node->LocalPosition(), {0, 20, 0}), 0, 0.01);
}
