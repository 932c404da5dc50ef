/*
 * Feeds touches to the gestures and the joystick through the same input state a device would fill,
 * one phase per frame, and checks what they report. Touch() sets a finger's phase and steps the
 * world, Tap() makes a whole tap from two such frames, and Count() counts finished taps.
 * Recognised gestures depend on time, distance, area and on which others are under way.
 */
#include "engine/phone/Gesture.h"

#include <gtest/gtest.h>

#include "engine/device/InputControl.h"
#include "engine/phone/Joystick.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "support/World.h"

using namespace Engine;

namespace {

struct GestureTest : testing::Test {
  World world;

  void Touch(TouchPhase phase, Vector2 position, int32_t finger = 0) {
    InputControl::SetTouch(finger, phase, position);
    // Gestures see the touch during the step. Setting two phases without a step between them would
    // hide the first one.
    world.Step();
  }
  void Tap(Vector2 position) {
    Touch(TouchPhase::Began, position);
    Touch(TouchPhase::Ended, position);
  }
  template <class Kind>
  std::shared_ptr<Kind> Await() {
    // Callers may drop the returned handle, as the first test does, so the registration in
    // Gestures has to keep the gesture alive.
    auto gesture = std::make_shared<Kind>();
    Gestures::Add(gesture);
    return gesture;
  }
  // Counts the ends of a tap.
  static void Count(Gesture& gesture, int& count) {
    // The callback hears of other states too, so just the ended one adds to the count. The counter
    // is held by reference and must outlive the gesture.
    gesture.updated = [&count](const Gesture* tap) { count += tap->State() == GestureState::Ended; };
  }
};

TEST_F(GestureTest, TapsAreShortAndStayInPlace) {
  int taps = 0;
  Count(*Await<TapGesture>(), taps);
  Tap({100, 100});
  EXPECT_EQ(taps, 1);
  Touch(TouchPhase::Began, {100, 100});
  Touch(TouchPhase::Moved, {300, 100});
  Touch(TouchPhase::Ended, {300, 100});
  EXPECT_EQ(taps, 1);
  Touch(TouchPhase::Began, {100, 100});
  // Held for more than 0.6 seconds without moving, the touch is too long for a tap.
  world.Step(1, 0.6);
  Touch(TouchPhase::Ended, {100, 100});
  EXPECT_EQ(taps, 1);
}

TEST_F(GestureTest, OnlyFingersInTheAreaCount) {
  auto* camera = world.Make("camera")->Add<Camera>();
  camera->isOrthographic = true;
  camera->orthographicSize = 360;  // a unit is a pixel
  camera->GetNode().SetPosition({0, 0, -10});
  auto* area = world.Make("area")->Add<PolygonCollider>();
  // World 0 lies at the middle of the screen, so the area reaches from there 100 pixels to the
  // right and up. A tap at x = 600 falls to its left, one at x = 700 inside.
  area->SetPoints({{0, 0}, {100, 0}, {100, 100}, {0, 100}});

  int taps = 0;
  const auto tap = Await<TapGesture>();
  tap->area = area;
  Count(*tap, taps);
  Tap({600, 400});
  EXPECT_EQ(taps, 0);
  Tap({700, 400});
  EXPECT_EQ(taps, 1);
  // Without an area a tap counts anywhere.
  tap->area = nullptr;
  Tap({600, 400});
  EXPECT_EQ(taps, 2);
}

TEST_F(GestureTest, ATapBesideAPanNeedsLeave) {
  const auto pan = Await<PanGesture>();
  const auto tap = Await<TapGesture>();
  int taps = 0;
  Count(*tap, taps);
  const auto tapWithSecondFinger = [&] {
    Touch(TouchPhase::Began, {900, 100}, 1);
    Touch(TouchPhase::Ended, {900, 100}, 1);
  };
  Touch(TouchPhase::Began, {100, 100});
  // The first finger stays down from here on, so the pan is still running during both taps of the
  // second finger.
  Touch(TouchPhase::Moved, {200, 100});
  EXPECT_TRUE(pan->IsUnderWay());
  tapWithSecondFinger();
  EXPECT_EQ(taps, 0);
  tap->runsWithOthers = true;
  tapWithSecondFinger();
  EXPECT_EQ(taps, 1);
  // Removing a gesture ends it, although its finger has not been lifted.
  Gestures::Remove(pan);
  EXPECT_FALSE(pan->IsUnderWay());
}

TEST_F(GestureTest, TheJoystickFollowsTheFinger) {
  auto* stick = world.Make("stick")->Add<Joystick>();
  stick->knob = world.Make("knob", &stick->GetNode());
  stick->knob->SetLocalPosition({5, 0, 0});
  stick->reach = 50;
  std::vector<Vector2> ways;
  stick->executed = [&](Joystick*, Vector2 way) { ways.push_back(way); };

  Touch(TouchPhase::Began, {100, 100});
  EXPECT_TRUE(ways.empty());
  // The offset counts from where the finger went down, and the knob moves from its own resting
  // place: 25 pixels of a reach of 50 give the way 0.5 and the knob at 5 + 25 = 30.
  Touch(TouchPhase::Moved, {125, 100});
  EXPECT_EQ(stick->knob->LocalPosition(), Vector3(30, 0, 0));
  // The finger is 200 pixels up, but the knob stops at the reach of 50 and the way at length 1.
  Touch(TouchPhase::Moved, {100, 300});
  EXPECT_EQ(stick->knob->LocalPosition(), Vector3(5, 50, 0));
  // A resting finger still reports its way each frame, hence the second {0, 1} below.
  world.Step();
  Touch(TouchPhase::Ended, {100, 300});
  EXPECT_EQ(stick->knob->LocalPosition(), Vector3(5, 0, 0));
  EXPECT_EQ(ways, std::vector<Vector2>({{0.5f, 0}, {0, 1}, {0, 1}, {0, 0}}));

  Touch(TouchPhase::Began, {100, 100});
  Touch(TouchPhase::Moved, {125, 100});
  // Switching the stick off in mid-drag must send a last zero way, or whoever steers by it would
  // keep moving.
  stick->GetNode().SetActive(false);
  EXPECT_EQ(ways.back(), Vector2(0, 0));
  EXPECT_EQ(stick->knob->LocalPosition(), Vector3(5, 0, 0));
}

}  // namespace
