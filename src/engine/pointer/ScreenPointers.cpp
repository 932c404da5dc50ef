/*
 * Brings touches and mouse buttons into one list of ScreenPointers for the current frame. Touches
 * come first, and the mouse is added if there are none. Whether the mouse counts as present is
 * remembered between frames, so that it goes on hovering while it rests.
 */
#include "engine/pointer/ScreenPointers.h"

#include "engine/device/Input.h"
#include "engine/scene/FreshState.h"

namespace Engine {
namespace {

struct MouseState {
  bool isPresent = false;
};
MouseState& Mouse() {
  return FreshState<MouseState>();
}

bool MouseIsUsed() {
  for (int32_t button = 0; button < 3; ++button) {
    // A release counts as use too, so a button that goes down and up between two frames isn't
    // missed.
    if (Input::IsButtonHeld(button) || Input::ButtonWentUp(button)) return true;
  }
  return Input::Axis("Mouse X") != 0 || Input::Axis("Mouse Y") != 0 || Input::Axis("Mouse ScrollWheel") != 0;
}

}  // namespace

std::vector<ScreenPointer> ScreenPointers::Now() {
  std::vector<ScreenPointer> pointers;
  for (const Touch& touch : Input::Touches()) {
    const bool wentUp = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
    pointers.push_back({.id = touch.id,
                        .position = touch.position,
                        .isHeld = !wentUp,
                        .wentDown = touch.phase == TouchPhase::Began,
                        .wentUp = wentUp,
                        .wasCancelled = touch.phase == TouchPhase::Cancelled});
  }
  // Any touch, even one that ends in this frame, makes the mouse absent. After that it has to
  // move, scroll or use a button before it is back.
  Mouse().isPresent = pointers.empty() && (Mouse().isPresent || MouseIsUsed());
  for (int32_t button = 0; Mouse().isPresent && button < 3; ++button) {
    // Buttons 0, 1 and 2 get the ids -1, -2 and -3, which keeps them apart from the fingers.
    pointers.push_back({.id = -1 - button,
                        .button = static_cast<PointerButton>(button),
                        .position = Input::MousePosition(),
                        .isHeld = Input::IsButtonHeld(button),
                        .wentDown = Input::ButtonWentDown(button),
                        .wentUp = Input::ButtonWentUp(button)});
  }
  return pointers;
}

}  // namespace Engine
