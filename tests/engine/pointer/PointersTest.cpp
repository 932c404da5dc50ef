/*
 * Feeds touches, mouse moves and keys in through InputControl and checks which nodes hear of them,
 * and in what order. The tracer components note a line in the World for each event they get, and a
 * test compares the trace with the lines it expects. Input is acted on in world.Step(), and taking
 * the trace empties it for the next check. Three tests skip the input and call RunEvent,
 * FindHandler or HitsAt themselves.
 */
#include "engine/pointer/Pointers.h"

#include <gtest/gtest.h>

#include "engine/device/InputControl.h"
#include "engine/physics/Collider.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/pointer/PointerKind.h"
#include "engine/pointer/Presses.h"
#include "engine/pointer/Receivers.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"
#include "support/EngineClasses.h"
#include "support/World.h"

using namespace Engine;

namespace {

using Lines = std::vector<std::string>;

class PressTracer : public Component, public PointerDownHandler, public PointerUpHandler, public PointerClickHandler {
 public:
  void OnPointerDown(PointerEvent&) override { Note("down"); }
  void OnPointerUp(PointerEvent&) override { Note("up"); }
  void OnPointerClick(PointerEvent& event) override { Note(event.isDragging ? "click while dragging" : "click"); }

 protected:
  void Note(std::string_view text) const { World::Note(std::string(DisplayName()) + " " + std::string(text)); }
};

class DragTracer : public Component, public BeginDragHandler, public DragHandler, public EndDragHandler {
 public:
  bool followsAtOnce = false;
  // Asked before a drag starts: with dragsAtOnce set one pixel of movement is enough, while
  // without it 10 are too few.
  void OnMayDrag(PointerEvent& event) override { event.dragsAtOnce = followsAtOnce; }
  void OnBeginDrag(PointerEvent&) override { Note("begin drag"); }
  void OnDrag(PointerEvent& event) override { Note("drag " + ToText(event.delta.x)); }
  void OnEndDrag(PointerEvent&) override { Note("end drag"); }

 private:
  void Note(std::string_view text) const { World::Note(std::string(DisplayName()) + " " + std::string(text)); }
};

class HoverTracer : public Component, public PointerEnterHandler, public PointerExitHandler {
 public:
  void OnPointerEnter(PointerEvent&) override { World::Note("enter " + std::string(DisplayName())); }
  void OnPointerExit(PointerEvent&) override { World::Note("exit " + std::string(DisplayName())); }
};

class SelectTracer : public Component, public SelectHandler, public DeselectHandler, public CancelHandler {
 public:
  void OnSelect() override { World::Note("select " + std::string(DisplayName())); }
  void OnDeselect() override { World::Note("deselect " + std::string(DisplayName())); }
  void OnCancel() override { World::Note("cancel " + std::string(DisplayName())); }
};

// Ends a node, and maybe its own, in the middle of its event.
class Wrecker : public Component, public PointerDownHandler {
 public:
  Ref<Node> victim;
  // The note goes first, since the victim may be this node or one above it, and the component may
  // be gone once DestroyNow returns.
  void OnPointerDown(PointerEvent&) override {
    World::Note("wreck");
    DestroyNow(victim);
  }
};

// Runs a function of the test inside an event and then still reads the event, to show that it
// outlives what the function did to the pointers.
class Caller : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  std::function<void()> onDown, onUp;
  void OnPointerDown(PointerEvent& event) override { Run(onDown, event); }
  void OnPointerUp(PointerEvent& event) override { Run(onUp, event); }

 private:
  static void Run(const std::function<void()>& function, PointerEvent& event) {
    if (function) function();
    World::Note(std::to_string(event.pointerId));  // it lives on
  }
};

class Thrower : public Component, public PointerDownHandler {
 public:
  void OnPointerDown(PointerEvent&) override { throw std::runtime_error("broken handler"); }
};

// A camera that sees one unit as 100 pixels, and boxes of one unit before it.
class PointersTest : public testing::Test {
 protected:
  PointersTest() {
    Node* eye = World::Make("eye");
    camera = eye->Add<Camera>();
    camera->isOrthographic = true;
    // The size is half the height: 7.2 units on 720 pixels make 100 pixels for each unit.
    camera->orthographicSize = 3.6f;
    eye->Add<ColliderReceiver>();
  }

  // Positions hold for the world even under a parent: a door at 5 under a house at 10 lies in
  // front of it, not at 15.
  static Node* MakeBox(std::string_view name, Vector3 position, Node* parent = nullptr) {
    Node* box = World::Make(name, parent);
    box->SetPosition(position);
    box->Add<BoxCollider>();
    return box;
  }
  // Counts in units from the middle of the screen: 2 gives the pixel 840, 360. A box at x 0 covers
  // 590 to 690.
  static Vector2 Pixel(float x, float y = 0) { return {640 + x * 100, 360 + y * 100}; }

  void Touch(TouchPhase phase, Vector2 position, int32_t id = 0) {
    InputControl::SetTouch(id, phase, position);
    world.Step();
  }
  Lines Tap(Vector2 position) {
    Touch(TouchPhase::Began, position);
    Touch(TouchPhase::Ended, position);
    return world.TakeTrace();
  }

  World world;
  Camera* camera;
};

// An event climbs from the node that is hit to the first one with an enabled handler. The house
// hears of taps on the door while the door has no tracer, or a disabled one.
TEST_F(PointersTest, ATapIsDownUpAndClickOnTheNearestNodeThatHandlesEach) {
  Node* house = MakeBox("house", {0, 0, 10});
  house->Add<PressTracer>();
  Node* door = MakeBox("door", {0, 0, 5}, house);
  EXPECT_EQ(Tap(Pixel(0)), Lines({"house down", "house up", "house click"}));
  door->Add<PressTracer>();
  EXPECT_EQ(Tap(Pixel(0)), Lines({"door down", "door up", "door click"}));
  EXPECT_EQ(Tap(Pixel(2)), Lines());
  door->Get<PressTracer>()->SetEnabled(false);
  EXPECT_EQ(Tap(Pixel(0)), Lines({"house down", "house up", "house click"}));
}

// The up goes to the node that was pressed, wherever the finger is by then, and right hears
// nothing. A cancelled touch gives no click even in place.
TEST_F(PointersTest, AClickNeedsTheReleaseOverTheSameNode) {
  MakeBox("left", {0, 0, 5})->Add<PressTracer>();
  MakeBox("right", {2, 0, 5})->Add<PressTracer>();
  Touch(TouchPhase::Began, Pixel(0));
  Touch(TouchPhase::Ended, Pixel(2));
  EXPECT_EQ(world.TakeTrace(), Lines({"left down", "left up"}));
  Touch(TouchPhase::Began, Pixel(0));
  Touch(TouchPhase::Cancelled, Pixel(0));
  EXPECT_EQ(world.TakeTrace(), Lines({"left down", "left up"}));
}

// The press survives, as the pressed node is also the dragged one. The delta counts from the last
// move, not from the press: 12 - 10 = 2.
TEST_F(PointersTest, ADragOfTheSameNodeStillEndsInAClick) {
  Node* hero = MakeBox("hero", {0, 0, 5});
  hero->Add<PressTracer>();
  hero->Add<DragTracer>();
  Touch(TouchPhase::Began, Pixel(0));
  Touch(TouchPhase::Moved, Pixel(0.1f));  // 10 pixels are no drag yet
  EXPECT_EQ(world.TakeTrace(), Lines({"hero down"}));
  Touch(TouchPhase::Moved, Pixel(0.12f));
  Touch(TouchPhase::Ended, Pixel(0.12f));
  EXPECT_EQ(world.TakeTrace(),
            Lines({"hero begin drag", "hero drag 2", "hero up", "hero click while dragging", "hero end drag"}));
}

// Once the drag starts on another node than the pressed one, the button gets its up at once and
// loses the click. The deltas are 12 and 30 - 12 = 18.
TEST_F(PointersTest, ADragOfAnotherNodeTakesTheClickAway) {
  Node* list = MakeBox("list", {0, 0, 10});
  auto* drag = list->Add<DragTracer>();
  MakeBox("button", {0, 0, 5}, list)->Add<PressTracer>();
  Touch(TouchPhase::Began, Pixel(0));
  Touch(TouchPhase::Moved, Pixel(0.12f));
  Touch(TouchPhase::Moved, Pixel(0.3f));
  Touch(TouchPhase::Ended, Pixel(0.3f));
  const Lines rest = {"button up", "list begin drag", "list drag 12", "list drag 18", "list end drag"};
  Lines whole = {"button down"};
  whole.insert(whole.end(), rest.begin(), rest.end());
  EXPECT_EQ(world.TakeTrace(), whole);

  drag->followsAtOnce = true;
  Touch(TouchPhase::Began, Pixel(0));
  Touch(TouchPhase::Moved, Pixel(0.01f));
  EXPECT_EQ(world.TakeTrace(), Lines({"button down", "button up", "list begin drag", "list drag 1"}));
}

// Pointers are listed under the ids of their fingers, with gaps allowed. Finger 4 leaves the list
// in the frame of its release, while 7 stays.
TEST_F(PointersTest, EachFingerIsAPointerOfItsOwn) {
  MakeBox("left", {0, 0, 5})->Add<PressTracer>();
  MakeBox("right", {2, 0, 5})->Add<PressTracer>();
  Touch(TouchPhase::Began, Pixel(0), 4);
  Touch(TouchPhase::Began, Pixel(2), 7);
  ASSERT_EQ(Pointers::All().Count(), 2);
  EXPECT_EQ(Pointers::All().At(4)->pressed->Name(), "left");
  EXPECT_EQ(Pointers::All().At(7)->entered->Name(), "right");
  EXPECT_EQ(Pointers::All().At(7)->EnterCamera(), camera);
  Touch(TouchPhase::Ended, Pixel(0), 4);
  EXPECT_EQ(world.TakeTrace(), Lines({"left down", "right down", "left up", "left click"}));
  EXPECT_EQ(Pointers::All().Keys(), std::vector<int32_t>({7}));
}

// Enter runs from the hit node up through its parents. Between door and window the house hears
// nothing, as it is above both; its exit comes when the mouse leaves them all.
TEST_F(PointersTest, TheMouseEntersANodeAndAllAboveIt) {
  Node* house = MakeBox("house", {0, 0, 10});
  house->Add<HoverTracer>();
  MakeBox("door", {0, 0, 5}, house)->Add<HoverTracer>();
  MakeBox("window", {1, 0, 5}, house)->Add<HoverTracer>();
  const auto move = [&](float x) {
    InputControl::MoveMouse(Pixel(x));
    world.Step();
    return world.TakeTrace();
  };
  EXPECT_EQ(move(0), Lines({"enter door", "enter house"}));
  EXPECT_EQ(move(1), Lines({"exit door", "enter window"}));
  // A finger takes the mouse away, and leaves nothing behind itself.
  EXPECT_EQ(Tap(Pixel(5)), Lines({"exit window", "exit house"}));
  world.Step();
  EXPECT_TRUE(Pointers::All().IsEmpty());
}

// The wall has no handler, and still a press on it takes the selection from the field. Cancel
// reaches the selected node and leaves it selected.
TEST_F(PointersTest, APressSelectsAndDeselects) {
  MakeBox("field", {0, 0, 5})->Add<SelectTracer>();
  MakeBox("wall", {2, 0, 5});
  EXPECT_EQ(Tap(Pixel(0)), Lines({"select field"}));
  EXPECT_EQ(Pointers::Selected()->Name(), "field");
  InputControl::SetKey(Key::Escape, true);
  world.Step();
  EXPECT_EQ(world.TakeTrace(), Lines({"cancel field"}));
  EXPECT_EQ(Tap(Pixel(2)), Lines({"deselect field"}));
  EXPECT_EQ(Pointers::Selected(), nullptr);
}

// The order on the door matters: the exception is logged and must not stop Wrecker, which ends the
// house and the door with it before PressTracer is reached. The later move and release then find
// no node to tell.
TEST_F(PointersTest, HandlersMayEndTheirNodeAndThoseAboveIt) {
  Node* house = MakeBox("house", {0, 0, 10});
  house->Add<DragTracer>();
  Node* door = MakeBox("door", {0, 0, 5}, house);
  door->Add<Thrower>();
  door->Add<Wrecker>()->victim = house;
  door->Add<PressTracer>();
  Touch(TouchPhase::Began, Pixel(0));
  Touch(TouchPhase::Moved, Pixel(0.5f));
  Touch(TouchPhase::Ended, Pixel(0.5f));
  EXPECT_EQ(world.TakeTrace(), Lines({"wreck"}));
  EXPECT_EQ(world.log.Texts(LogType::Exception).size(), 1u);
}

// Destroy leaves the node in place for now. Down and click are held back from it, but up still
// goes through.
TEST_F(PointersTest, WhatIsToBeDestroyedHearsNoMoreClicks) {
  PointerEvent event;
  Node* button = World::Make("button");
  button->Add<PressTracer>();
  Destroy(button);
  for (const PointerKind kind : {PointerKind::Down, PointerKind::Click, PointerKind::Up}) RunEvent(button, kind, event);
  EXPECT_EQ(world.TakeTrace(), Lines{"button up"});
}

// Losing the focus sends the up in the next step. The real release later finds nothing pressed, so
// there is no second up and no click.
TEST_F(PointersTest, WithoutFocusWhatIsHeldIsReleasedWithoutAClick) {
  MakeBox("door", {0, 0, 5})->Add<PressTracer>();
  Touch(TouchPhase::Began, Pixel(0));
  Pointers::SetFocus(false);
  world.Step();
  Pointers::SetFocus(true);
  Touch(TouchPhase::Ended, Pixel(0));
  EXPECT_EQ(world.TakeTrace(), Lines({"door down", "door up"}));
}

// The hit of the second camera comes first because of its depth 1; within one camera the nearer
// box leads. The masks split the boxes, so that hidden, on layer 4, is listed once, through the
// second camera.
TEST_F(PointersTest, HitsComeByDepthThenByDistance) {
  MakeBox("far", {0, 0, 10});
  MakeBox("near", {0, 0, 5});
  MakeBox("hidden", {0, 0, 3})->SetLayer(4);
  camera->eventMask = ~(1 << 4);
  Node* over = World::Make("over");
  auto* second = over->Add<Camera>();
  over->Add<ColliderReceiver>();
  second->depth = 1;
  second->clear = CameraClear::Depth;
  second->cullingMask = 1 << 4;
  Lines names;
  for (const PointerHit& hit : Pointers::HitsAt(Pixel(0))) names.push_back(hit.node->Name());
  EXPECT_EQ(names, Lines({"hidden", "near", "far"}));
}

// RunEvent does not climb, and tells by its result whether this one node had a handler.
// FindHandler is what looks upwards.
TEST_F(PointersTest, AKindRunsOnOneNodeAlone) {
  Node* house = MakeBox("house", {0, 0, 10});
  house->Add<PressTracer>();
  Node* door = MakeBox("door", {0, 0, 5}, house);
  PointerEvent event;
  EXPECT_FALSE(RunEvent(door, PointerKind::Click, event));
  EXPECT_EQ(FindHandler(door, PointerKind::Click), house);
  EXPECT_TRUE(RunEvent(house, PointerKind::Click, event));
  EXPECT_EQ(world.TakeTrace(), Lines({"house click"}));
}

// The pointer is taken out at three moments: within its down, within its up, and between two
// frames. After the first and the last no up may follow, and a plain tap at the end must work as
// before.
TEST_F(PointersTest, ScriptsMayTakeAPointerOutOrStoreNil) {
  EngineClasses();
  const auto scripts = ScriptState::Make();
  auto* box = MakeBox("box", {0, 0, 5})->Add<Caller>();
  for (const char* change : {"Engine.Pointers.All()[0] = nil", "Engine.Pointers.All():Set(0, nil)"}) {
    // Holds change by reference, so no copy may stay in the box after this round; both functions
    // are emptied before it ends.
    const auto run = [&] {
      EXPECT_EQ(scripts->Run(change, "change"), "");
      EXPECT_FALSE(Presses::IsOnAny() || Presses::IsOn(box->GetNode())) << "as lists ask at each refresh";
    };
    box->onDown = run, box->onUp = {};
    EXPECT_EQ(Tap(Pixel(0)), Lines({"0"})) << change;
    box->onDown = {}, box->onUp = run;
    EXPECT_EQ(Tap(Pixel(0)), Lines({"0", "0"})) << change;
    box->onUp = {};
    Touch(TouchPhase::Began, Pixel(0));
    run();
    Touch(TouchPhase::Ended, Pixel(0));
    EXPECT_EQ(world.TakeTrace(), Lines({"0"})) << change;
    EXPECT_EQ(Tap(Pixel(0)), Lines({"0", "0"})) << change;
  }
}

}  // namespace
