/*
 * Drives a scroll rectangle with hand-made pointer events and whole frames, then compares the
 * anchored position of its content. Make builds a viewport with content in it, Drag plays press,
 * begin and moves through one event kept in the fixture, and Release ends the drag with that same
 * event. Inertia, the way back from outside the limits and the moved notice are awaited with
 * world.Step. Where an exact place counts after letting go, StopMovement first takes away the
 * speed that the drag left.
 */
#include "engine/controls/ScrollRectangle.h"

#include <gtest/gtest.h>

#include "engine/pointer/PointerEvent.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using namespace Engine;

namespace {

// Without a camera a pixel is a unit.
class ScrollRectangleTest : public testing::Test {
 protected:
  // A viewport of 100 by 100 with a content that hangs from its top left corner.
  static ScrollRectangle* Make(std::string_view name, Vector2 contentSize, Node* parent = nullptr) {
    Node* view = World::Make(name, parent);
    view->MakeRect();
    auto* scroll = view->Add<ScrollRectangle>();
    Node* content = World::Make("content", view);
    // With both anchors and the pivot in one point, the size delta is the size itself and the
    // content rests at (0, 0). Y grows as the content moves up, so content 300 high scrolls from 0
    // to 200 in a viewport of 100.
    for (const auto set : {&NodeRectangle::SetAnchorMin, &NodeRectangle::SetAnchorMax, &NodeRectangle::SetPivot}) {
      (content->Rect()->*set)({0, 1});
    }
    content->Rect()->SetAnchoredPosition({});
    content->Rect()->SetSizeDelta(contentSize);
    scroll->content = content;
    return scroll;
  }
  static Vector2 Place(const ScrollRectangle* scroll) { return scroll->content->Rect()->AnchoredPosition(); }

  // A drag in steps of a frame each; the finger stays down.
  void Drag(ScrollRectangle* scroll, Vector2 by, int frames = 1) {
    event.pressPosition = event.position = {};
    scroll->OnMayDrag(event);
    event.position = by * 0.01f;  // the first movement tells the direction
    scroll->OnBeginDrag(event);
    for (int i = 1; i <= frames; ++i) {
      // Movement counts from the place where the drag began, so the content moves by exactly the
      // vector given: for 100 in 10 frames the drag begins at 1 and its last event is at 101.
      event.position = by * 0.01f + by * (static_cast<float>(i) / static_cast<float>(frames));
      scroll->OnDrag(event);
      world.Step();
    }
  }
  void Release(ScrollRectangle* scroll) { scroll->OnEndDrag(event); }

  World world;
  // Keeps its last position after Drag, so a test can move the same finger on from there.
  PointerEvent event;
};

TEST_F(ScrollRectangleTest, TheContentFollowsTheFingerAlongItsAxes) {
  ScrollRectangle* scroll = Make("list", {300, 300});
  Drag(scroll, {-30, 20});
  EXPECT_EQ(Place(scroll), Vector2(-30, 20));
  Release(scroll);
  // Otherwise the speed of the first drag could carry the content on during the next one.
  scroll->StopMovement();
  scroll->isHorizontal = false;
  Drag(scroll, {-30, 20});
  // With sideways movement off, x keeps its -30 while y goes from 20 to 40.
  EXPECT_EQ(Place(scroll), Vector2(-30, 40));
}

TEST_F(ScrollRectangleTest, TellsOfEachFrameInWhichTheContentMoved) {
  ScrollRectangle* scroll = Make("list", {100, 300});
  world.Step();
  scroll->moved.Add([](Vector2 part) { World::Note(ToText(part.y)); });
  // A frame with a listener but without movement, which must leave no note.
  world.Step();
  scroll->content->Rect()->SetAnchoredPosition({0, 50});  // by code
  world.Step(2);
  scroll->content->Rect()->SetAnchoredPosition({0, 200});
  world.Step();
  // The part is 1 at the top and 0 at the end. Content of 300 has 200 to scroll, so 50 gives 1 -
  // 50 / 200 = 0.75 and 200 gives 0. The second frame after the first move adds nothing.
  EXPECT_EQ(world.TakeTrace(), std::vector<std::string>({"0.75", "0"}));
}

TEST_F(ScrollRectangleTest, TellsWhenItIsOpenedFurtherDown) {
  ScrollRectangle* scroll = Make("list", {100, 300});
  scroll->moved.Add([](Vector2 part) { World::Note(ToText(part.y)); });
  // Moved before the first frame has passed, which has to count as a movement too, and only once
  // in two frames.
  scroll->content->Rect()->SetAnchoredPosition({0, 50});
  world.Step(2);
  EXPECT_EQ(world.TakeTrace(), std::vector<std::string>({"0.75"}));
}

TEST_F(ScrollRectangleTest, PulledOutItComesBackWhileTheGameStandsStill) {
  // At time scale zero the way back cannot depend on scaled time.
  Clock::SetTimeScale(0);
  ScrollRectangle* scroll = Make("list", {100, 300});
  Drag(scroll, {0, -40});
  EXPECT_LT(Place(scroll).y, 0);
  EXPECT_GT(Place(scroll).y, -40);  // it resists
  Release(scroll);
  world.Step(60);
  EXPECT_EQ(Place(scroll), Vector2(0, 0));

  scroll->limit = ScrollLimit::Clamped;
  Drag(scroll, {0, -40});
  EXPECT_EQ(Place(scroll), Vector2(0, 0));
  Release(scroll);
  // Without a limit nothing may pull the content back: -400 is far outside 0 to 200 and has to
  // last through ten frames.
  scroll->limit = ScrollLimit::None;
  Drag(scroll, {0, -400});
  Release(scroll);
  scroll->StopMovement();
  world.Step(10);
  EXPECT_EQ(Place(scroll), Vector2(0, -400));
}

TEST_F(ScrollRectangleTest, ASmallContentRestsWhereItsPivotIs) {
  // Content smaller than the viewport has no room to scroll, so this offset counts as pulled out
  // and is undone on both axes.
  ScrollRectangle* scroll = Make("list", {40, 30});
  Drag(scroll, {20, -30}, 3);
  Release(scroll);
  world.Step(60);
  EXPECT_EQ(Place(scroll), Vector2(0, 0));
}

TEST_F(ScrollRectangleTest, ReleasedInMotionItGoesOnUntilItIsTouched) {
  ScrollRectangle* scroll = Make("list", {100, 5000});
  Drag(scroll, {0, 100}, 10);  // 500 units per second
  Release(scroll);
  world.Step(10);
  const float after = Place(scroll).y;
  // Ten frames at an unchanged speed would add another 100 to the 100 of the drag. The bound of
  // 150 leaves room for slowing down.
  EXPECT_GT(after, 150);
  // The press alone has to stop the content, before any drag begins.
  scroll->OnMayDrag(event);
  world.Step(10);
  EXPECT_EQ(Place(scroll).y, after);

  scroll->hasInertia = false;
  Drag(scroll, {0, 100}, 10);
  Release(scroll);
  world.Step(10);
  EXPECT_FLOAT_EQ(Place(scroll).y, after + 100);
}

TEST_F(ScrollRectangleTest, FollowsOneFingerAndThenTheOther) {
  ScrollRectangle* scroll = Make("list", {100, 5000});
  PointerEvent second;
  second.pointerId = 7;
  second.position = {0, 300};
  Drag(scroll, {0, 100});
  // The first finger still holds the content, so the second one's way from 300 to 350 moves
  // nothing.
  scroll->OnBeginDrag(second);
  second.position.y = 350;
  scroll->OnDrag(second);
  EXPECT_FLOAT_EQ(Place(scroll).y, 100);
  event.position.y += 1;
  scroll->OnDrag(event);
  EXPECT_FLOAT_EQ(Place(scroll).y, 101);

  Release(scroll);
  scroll->StopMovement();
  // Once the first finger is gone, the second takes over. Its event at 360 only sets the new
  // start, and the one at 365 moves the content by 5, from 101 to 106.
  for (const float y : {360.0f, 365.0f}) {
    second.position.y = y;
    scroll->OnDrag(second);
  }
  EXPECT_FLOAT_EQ(Place(scroll).y, 106);
  scroll->OnEndDrag(event);  // of a finger that has gone
  second.position.y = 370;
  scroll->OnDrag(second);
  EXPECT_FLOAT_EQ(Place(scroll).y, 111);
}

TEST_F(ScrollRectangleTest, WhatCodeMovesUnderAFingerIsNoDrag) {
  ScrollRectangle* scroll = Make("chat", {100, 500});
  Drag(scroll, {0, 100});
  world.Step(60);  // the finger rests
  // The content grows and jumps to its new end, 2600 - 100 = 2500, as when a chat shows its newest
  // line.
  scroll->content->Rect()->SetSizeDelta({100, 2600});
  scroll->content->Rect()->SetAnchoredPosition({0, 2500});
  world.Step();
  event.position.y -= 1;
  scroll->OnDrag(event);
  Release(scroll);
  EXPECT_NEAR(Place(scroll).y, 2499, 0.01);
  world.Step(100);
  // The jump of 2400 must not be taken for speed, or the release would fling the content far away.
  EXPECT_NEAR(Place(scroll).y, 2499, 5);

  // Pulled out of the viewport, it goes on from there, too.
  Drag(scroll, {0, 60});
  // 2520 lies 20 beyond the end. The tiny move that follows must go on from there instead of
  // returning to where the finger had the content before.
  scroll->content->Rect()->SetAnchoredPosition({0, 2520});
  event.position.y += 0.01f;
  scroll->OnDrag(event);
  EXPECT_NEAR(Place(scroll).y, 2520, 0.1);
}

TEST_F(ScrollRectangleTest, DragsThatOnlyTheOuterOneCanFollowGoToIt) {
  // The longer side of the drag decides: {-20, 5} is sideways, {-5, 20} is upright. The outer one
  // moves only if the inner one cannot follow that direction and the outer one can. In the last
  // case neither can, so nothing is handed over.
  struct {
    bool innerSideways, innerUp, outerSideways, outerUp;
    Vector2 drag;
    bool isOuterMoved;
  } cases[] = {
      {false, false, true, true, {-20, 5}, true},  {false, false, true, true, {5, 20}, true},
      {true, false, false, true, {-20, 5}, false}, {true, false, false, true, {-5, 20}, true},
      {false, true, true, false, {-20, 5}, true},  {false, true, true, false, {-5, 20}, false},
      {false, true, false, true, {-5, 20}, false}, {true, true, false, true, {-5, 20}, false},
      {true, false, true, false, {-5, 20}, false},
  };
  for (const auto& c : cases) {
    ScrollRectangle* outer = Make("outer", {300, 300});
    ScrollRectangle* inner = Make("inner", {300, 300}, outer->content);
    inner->isHorizontal = c.innerSideways;
    inner->isVertical = c.innerUp;
    outer->isHorizontal = c.outerSideways;
    outer->isVertical = c.outerUp;
    Drag(inner, c.drag);
    Release(inner);
    const int number = static_cast<int>(&c - cases);
    EXPECT_EQ(Place(outer) != Vector2(), c.isOuterMoved) << number;
    if (c.isOuterMoved) {
      EXPECT_EQ(Place(inner), Vector2()) << number;
    }
    // Takes the inner one along, so the next case starts without either.
    DestroyNow(&outer->GetNode());
  }
}

TEST_F(ScrollRectangleTest, AnOuterOneIsLetGoWhenTheInnerOneIsHidden) {
  ScrollRectangle* outer = Make("outer", {100, 300});
  ScrollRectangle* inner = Make("inner", {300, 100}, outer->content);
  inner->isVertical = false;
  Drag(inner, {0, -40});
  EXPECT_LT(Place(outer).y, 0);
  // No Release comes before this: hiding the inner one must itself end the drag it passed on, or
  // the outer content would stay pulled out.
  inner->GetNode().SetActive(false);
  world.Step(60);
  EXPECT_EQ(Place(outer), Vector2());
}

}  // namespace
