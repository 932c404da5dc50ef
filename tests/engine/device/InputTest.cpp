/*
 * Checks how raw device events turn into the state that one frame sees. InputControl plays the
 * device: its calls queue key presses, touches and mouse moves, and BeginFrame takes over what
 * fits in one frame, after which Input and Keystrokes answer for that frame. Events that would
 * hide one another, such as a press and its release, are spread over successive frames. This state
 * is shared by the whole process, so the fixture resets it before and after a test.
 */
#include "engine/device/Input.h"

#include <gtest/gtest.h>

#include "engine/device/InputControl.h"
#include "engine/device/Keystrokes.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/Error.h"

using namespace Engine;

namespace {

class InputTest : public testing::Test {
 protected:
  InputTest() { SceneControl::Reset(); }
  ~InputTest() override { SceneControl::Reset(); }

  // "down held up" as far as they hold.
  static std::string StateOf(Key key) {
    // Only the first two words end in a space: a fresh press reads "down held ", a release "up",
    // and a key at rest gives an empty string.
    return std::string(Input::WentDown(key) ? "down " : "") + (Input::IsHeld(key) ? "held " : "") +
           (Input::WentUp(key) ? "up" : "");
  }
  static std::string NextFrame(Key key) {
    InputControl::BeginFrame();
    return StateOf(key);
  }
};

TEST_F(InputTest, AShortPressIsSeenDownAndThenUp) {
  InputControl::SetKey(Key('q'), true);
  // A second press without a release in between adds no frame of its own; the release still shows
  // in the frame after the press.
  InputControl::SetKey(Key('q'), true);
  InputControl::SetKey(Key('q'), false);
  EXPECT_EQ(StateOf(Key('q')), "");
  EXPECT_EQ(NextFrame(Key('q')), "down held ");
  EXPECT_EQ(NextFrame(Key('q')), "up");
  EXPECT_EQ(NextFrame(Key('q')), "");
}

TEST_F(InputTest, TypedTextAndKeysKeepTheirOrder) {
  const auto frame = [] {
    InputControl::BeginFrame();
    std::string typed;
    for (const Keystroke& stroke : Keystrokes::Now()) {
      // A stroke without text shows its key number, with S before it when Shift was held and +
      // after it when it is a repeat.
      typed += stroke.text.empty() ? (stroke.withShift ? "S" : "") + std::to_string(static_cast<int32_t>(stroke.key))
                                   : stroke.text;
      typed += stroke.isRepeat ? "+ " : " ";
    }
    return typed;
  };
  const auto strike = [](Key key) {
    InputControl::SetKey(key, true);
    InputControl::SetKey(key, false);
  };
  Keystrokes::Type("ab");
  // Both strikes reach a single frame as "8 8", although Input needs separate frames to show a
  // press and its release.
  strike(Key::Backspace);
  strike(Key::Backspace);
  InputControl::SetKey(Key::Shift, true);
  InputControl::SetKey(Key::Left, true);
  InputControl::SetKey(Key::Left, true);
  Keystrokes::Type("c");
  EXPECT_EQ(frame(), "ab 8 8 208 S202 S202+ c ");

  // A tap may choose another field.
  Keystrokes::Type("d");
  // The touch splits the typing: "d" comes first, while "e" waits behind the touch.
  InputControl::SetTouch(0, TouchPhase::Began, {});
  Keystrokes::Type("e");
  EXPECT_EQ(frame(), "d ");
  EXPECT_TRUE(Input::Touches().empty());
  std::string typed;
  // The key changes queued above may use up several frames before the touch gets its turn, hence
  // the bounded loop. As typed keeps just the last frame's text, "e" has to arrive together with
  // the touch.
  for (int i = 0; i < 10 && Input::Touches().empty(); ++i) typed = frame();
  EXPECT_FALSE(Input::Touches().empty());
  EXPECT_EQ(typed, "e ");
}

TEST_F(InputTest, MouseButtonsAreKeys) {
  InputControl::SetButton(1, true);
  InputControl::BeginFrame();
  EXPECT_TRUE(Input::ButtonWentDown(1));
  EXPECT_FALSE(Input::IsButtonHeld(0));
  // Button 1 and key 324 are one state, so a press reported through SetButton also answers for the
  // key.
  EXPECT_TRUE(Input::IsHeld(Key(324)));
  EXPECT_THROW(InputControl::SetKey(Key(100000), true), RangeError);
}

TEST_F(InputTest, AxesTellTheMovementOfTheFrame) {
  InputControl::MoveMouse({10, 5});
  InputControl::MoveMouse({12, 1});
  InputControl::Scroll(-1);
  InputControl::BeginFrame();
  EXPECT_EQ(Input::MousePosition(), (Vector2{12, 1}));
  // Both moves add up within the frame: 10 + 2 = 12 for x and 5 - 4 = 1 for y.
  EXPECT_EQ(Input::Axis("Mouse X"), 12);
  EXPECT_EQ(Input::Axis("Mouse Y"), 1);
  EXPECT_EQ(Input::Axis("Mouse ScrollWheel"), -1);
  InputControl::BeginFrame();
  EXPECT_EQ(Input::Axis("Mouse X"), 0);
  EXPECT_EQ(Input::Axis("Mouse ScrollWheel"), 0);
  EXPECT_THROW(Input::Axis("Mouse Z"), ArgumentError);
}

TEST_F(InputTest, AFingerPassesThroughItsPhases) {
  InputControl::SetTouch(7, TouchPhase::Began, {100, 100}, 2);
  InputControl::SetTouch(7, TouchPhase::Ended, {110, 100});
  InputControl::BeginFrame();
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Began);
  EXPECT_EQ(Input::Touches()[0].tapCount, 2);
  InputControl::BeginFrame();
  // The release was reported before the first frame began, yet it waits for the second, and the
  // touch leaves the list in the third.
  EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Ended);
  EXPECT_EQ(Input::Touches()[0].position, (Vector2{110, 100}));
  InputControl::BeginFrame();
  EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(InputTest, APressCountsWhereItCameDownAndTheMovementFollows) {
  InputControl::MoveMouse({100, 100});
  InputControl::SetTouch(0, TouchPhase::Began, {100, 100});
  InputControl::SetButton(0, true);
  InputControl::MoveMouse({400, 100});
  InputControl::SetTouch(0, TouchPhase::Moved, {400, 100});
  InputControl::BeginFrame();
  EXPECT_TRUE(Input::ButtonWentDown(0));
  // The move to 400 came after the press and is held back, so the press counts at 100; the next
  // frame brings 400 - 100 = 300.
  EXPECT_EQ(Input::MousePosition(), (Vector2{100, 100}));
  EXPECT_EQ(Input::Touches()[0].position, (Vector2{100, 100}));
  InputControl::BeginFrame();
  EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Moved);
  EXPECT_EQ(Input::Touches()[0].position, (Vector2{400, 100}));
  EXPECT_EQ(Input::Axis("Mouse X"), 300);
}

TEST_F(InputTest, TheMouseFollowsTheFirstFinger) {
  InputControl::SetTouch(1, TouchPhase::Began, {100, 100});
  InputControl::SetTouch(2, TouchPhase::Began, {500, 500});
  InputControl::BeginFrame();
  EXPECT_EQ(Input::MousePosition(), (Vector2{100, 100}));
  EXPECT_EQ(Input::Axis("Mouse X"), 0);  // coming down is no movement
  InputControl::SetTouch(1, TouchPhase::Moved, {130, 90});
  InputControl::SetTouch(2, TouchPhase::Moved, {0, 0});
  InputControl::BeginFrame();
  // Finger 1 alone moves the mouse: 130 - 100 = 30 and 90 - 100 = -10. The jump of finger 2 adds
  // nothing.
  EXPECT_EQ(Input::Axis("Mouse X"), 30);
  EXPECT_EQ(Input::Axis("Mouse Y"), -10);
  EXPECT_FALSE(Input::IsButtonHeld(0));
  InputControl::BeginFrame();
  EXPECT_EQ(Input::Touches()[1].phase, TouchPhase::Stationary);
}

}  // namespace
