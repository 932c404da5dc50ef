/*
 * Feeds touches and mouse input to a World and checks what ScreenPointers::Now() lists after each
 * step.
 */
#include "engine/pointer/ScreenPointers.h"

#include <gtest/gtest.h>

#include "engine/device/InputControl.h"
#include "support/World.h"

using namespace Engine;

TEST(ScreenPointersTest, TheMouseIsOnlyThereWhileNoFingerMovesIt) {
  World world;
  InputControl::SetTouch(3, TouchPhase::Began, {10, 20});
  world.Step();
  ASSERT_EQ(ScreenPointers::Now().size(), 1u);
  EXPECT_EQ(ScreenPointers::Now()[0].id, 3);
  EXPECT_TRUE(ScreenPointers::Now()[0].wentDown);

  InputControl::SetTouch(3, TouchPhase::Cancelled, {15, 20});
  world.Step();
  EXPECT_TRUE(ScreenPointers::Now()[0].wentUp && ScreenPointers::Now()[0].wasCancelled);
  // A cancelled touch stays listed for the one frame that reports its end.
  world.Step();
  EXPECT_TRUE(ScreenPointers::Now().empty());

  InputControl::MoveMouse({30, 40});
  InputControl::SetButton(1, true);
  world.Step();
  const auto buttons = ScreenPointers::Now();
  // The mouse gives one pointer for each of three buttons; button 1 has the id -2.
  ASSERT_EQ(buttons.size(), 3u);
  EXPECT_EQ(buttons[1].id, -2);
  EXPECT_EQ(buttons[1].position, Vector2(30, 40));
  EXPECT_TRUE(buttons[1].wentDown && !buttons[0].isHeld);
}
